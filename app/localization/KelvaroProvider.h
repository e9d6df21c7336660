#pragma once

#include <optional>
#include <string>
#include <typeinfo>

#include "engine/core/Value.h"

namespace Kelvaro {

/// Formats the names of notes within texts.
class KelvaroProvider {
public:
    bool useDoReMi = false;

    virtual ~KelvaroProvider() = default;

    /// Itself for whoever looks for a formatter of this class, else none.
    virtual const KelvaroProvider* GetFormat(const std::type_info& formatType) const;
    /// "note" and "note_with_addon" are for notes; any other format is one for numbers, such as ".1f".
    virtual std::string Format(const std::optional<std::string>& format, const engine::Value& argument,
                               const KelvaroProvider* formatProvider) const;
};

}  // namespace Kelvaro

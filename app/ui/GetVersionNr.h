#pragma once

#include "engine/core/DateTime.h"
#include "engine/scene/Component.h"

namespace Kelvaro {

/// Writes the app's version, and when it was built, on the label beside it.
class GetVersionNr : public engine::Component {
public:
    std::string shortFormat = "dd.MM.HHmm";

    static const std::string& Version();
    /// Of the program's file, in UTC; the smallest date where that can't be read.
    static engine::DateTime Date();
    static std::string ToVersionDateString(const std::string& format) { return Date().text(format); }

    void onStart() override;

    FIELDS(shortFormat)
};

}  // namespace Kelvaro

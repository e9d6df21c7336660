#pragma once

#include <string>
#include <vector>

#include "engine/core/Describe.h"

namespace Kelvaro {

struct LocalizationItem {
    std::string key;
    std::string value;  // may be empty: not translated yet

    FIELDS(key, value)
};

/// A dictionary file: all texts of one language. Of entries with the same key the first counts.
struct LocalizationData {
    std::vector<LocalizationItem> items;

    FIELDS(items)
};

}  // namespace Kelvaro

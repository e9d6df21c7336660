#pragma once

#include <string>

#include <fmt/format.h>

namespace Kelvaro::SharedUtil {

/// From a lowest to a highest value, both included.
template <class T>
class Range {
public:
    bool empty = true;  // nothing added since the last reset; the bounds keep their values
    T Minimum{};
    T Maximum{};

    std::string ToString() const { return fmt::format("[{} - {}]", Minimum, Maximum); }
    bool IsValid() const { return Minimum <= Maximum; }
    bool IsEmpty() const { return empty || !IsValid(); }
    void Reset() { empty = true; }

    /// By the bounds alone, even when the range is empty.
    bool ContainsValue(const T& value) const { return Minimum <= value && value <= Maximum; }
    bool IsInsideRange(const Range& other) const { return other.ContainsRange(*this); }
    bool ContainsRange(const Range& other) const {
        return IsValid() && other.IsValid() && ContainsValue(other.Minimum) && ContainsValue(other.Maximum);
    }

    /// Widens the range to hold the value; true when that changed it.
    bool AddValue(const T& value) {
        if (empty) {
            Minimum = Maximum = value;
            empty = false;
            return true;
        }
        if (ContainsValue(value)) return false;
        if (value < Minimum) Minimum = value;
        if (value > Maximum) Maximum = value;
        return true;
    }
};

using RangeInt = Range<int>;

}  // namespace Kelvaro::SharedUtil

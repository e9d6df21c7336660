#pragma once

#include <cstdint>
#include <utility>
#include <vector>

namespace engine {

/// The app's one source of chance; the same seed gives the same run.
class Random {
public:
    static void seed(std::uint64_t value);
    /// From 0 up to but not including 1.
    static double value();
    /// Both ends included.
    static int whole(int low, int high);
    static float real(float low, float high);

    template <class T>
    static T& pick(std::vector<T>& items) {
        return items[whole(0, int(items.size()) - 1)];
    }
    template <class T>
    static void shuffle(std::vector<T>& items) {
        for (int i = int(items.size()) - 1; i > 0; --i) std::swap(items[i], items[whole(0, i)]);
    }
};

}  // namespace engine

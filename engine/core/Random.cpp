#include "engine/core/Random.h"

#include <random>

namespace engine {

namespace {
std::mt19937_64 source;
}

void Random::seed(std::uint64_t value) { source.seed(value); }

// The standard distributions differ between libraries; these are the same everywhere.
double Random::value() { return double(source() >> 11) * 0x1p-53; }

int Random::whole(int low, int high) { return low + int(value() * (double(high) - low + 1)); }

float Random::real(float low, float high) { return low + float(value()) * (high - low); }

}  // namespace engine

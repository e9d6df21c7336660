#pragma once

namespace Kelvaro::Product {

/// This is the reading app, not one of its musical siblings.
constexpr bool isReading = true;
/// As the cloud knows it.
constexpr const char* appType = "fablink";

}  // namespace Kelvaro::Product

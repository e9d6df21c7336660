#pragma once

namespace Kelvaro {

/// The platforms that the app can be built for.
struct KelvaroManagerHelper {
    enum class BuildTarget { UNKNOWN, iOS, Android, MacOS, Windows, Linux, WebGL };

    static constexpr BuildTarget GetBuildTarget() { return BuildTarget::Android; }
    static constexpr bool IsWebGL(BuildTarget target) { return target == BuildTarget::WebGL; }
    static constexpr bool IsIos(BuildTarget target) { return target == BuildTarget::iOS; }
};

}  // namespace Kelvaro

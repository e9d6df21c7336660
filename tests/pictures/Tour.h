#pragma once

#include <functional>
#include <set>
#include <string>

#include "courses/content/KelvaroCourseSO.h"
#include "tests/play.h"

/// Goes to each level and each screen, about an hour of the app's own time.
class Tour : public Play {
public:
    /// Is given the app, and the name of what is to be seen.
    using Visitor = std::function<void(Play& app, const std::string& name)>;

    /// Passes by what hasn't `wanted` in its name.
    Tour(int width, int height, Visitor visitor, std::string wanted = {});

    void seeAll();

private:
    void seeLevels(const std::string& courseId);
    void seeLevel(Kelvaro::KelvaroCourseSO& map, Kelvaro::KelvaroLevelSO& level, int nr);
    void seeScene(const std::string& name);

    const Visitor visitor_;
    const std::string wanted_;
    std::set<std::string> seenScenes_;
};

#pragma once

#include <string>

#include "engine/assets/ContentAsset.h"
#include "engine/core/Describe.h"

namespace Kelvaro {

/// "Settings/KelvaroLinks": where parents are sent outside the app.
class KelvaroLinksSO : public engine::ContentAsset {
public:
    std::string termsPage, privacyPage;  // empty: those that come with the app
    std::string introFilm;               // a web address, or an asset
    std::string dashboardPage;           // where schools edit their groups; empty: they do it in the app
    std::string readingAppPage, musicAppPage;  // where they are installed from

    static const KelvaroLinksSO& get();

    FIELDS(termsPage, privacyPage, dashboardPage, introFilm, readingAppPage, musicAppPage)
};

}  // namespace Kelvaro

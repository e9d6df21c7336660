/*
 * Finds the outside links in the settings; an asset of another type throws `std::bad_cast`.
 */
#include "app/outside/KelvaroLinksSO.h"

#include "engine/assets/Assets.h"

namespace Kelvaro {

REGISTER(KelvaroLinksSO);

const KelvaroLinksSO& KelvaroLinksSO::get() {
    return dynamic_cast<KelvaroLinksSO&>(engine::assets().content("Settings/KelvaroLinks.json"));
}

}  // namespace Kelvaro

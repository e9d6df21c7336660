/*
 * Gives other code the one tagged manager and lets it switch the music.
 */
#include "challenges/JUserManager.h"

#include "engine/scene/World.h"

namespace Kelvaro {

REGISTER(JUserManager);

JUserManager* JUserManager::find() {
    const engine::SceneObject* object = engine::world().findByTag("JUserManager");
    // Callers must expect null, either for a missing tag or for a tagged object without this
    // component.
    return object ? object->get<JUserManager>() : nullptr;
}

void JUserManager::setMusic(bool isOn) {
    music_ = isOn;
    if (audioSource) audioSource->setEnabled(isOn);
}

}  // namespace Kelvaro

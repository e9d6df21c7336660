/*
 * Spreads the three pictures of an item, middle, behind and front, over the layers of a figure,
 * and sets how these overlap and turn. A costume goes to body, cape and hat, an instrument to the
 * instrument, arms and hands. Depths must be set before an instrument is shown, because
 * showInstrument may replace three of them.
 */
#include "courses/musicians/CharacterLayers.h"

#include "courses/musicians/ItemScript.h"
#include "engine/graphics/SpriteRenderer.h"

using namespace engine;

namespace Kelvaro {

namespace {

void setDepth(const Ref<SceneObject>& layer, float z) {
    // Only z changes; x and y stay where the figure has them. A lower z is nearer to the viewer.
    if (layer) layer->transform.setPosition(Vec3(Vec2(layer->transform.position()), z));
}

void showOn(const Ref<SceneObject>& layer, const ItemScript::Sprite& picture, const SpriteAtlas& atlas) {
    if (!layer) return;
    // A null picture empties the layer. The atlas follows, since its first picture, if it has one,
    // replaces this one.
    if (auto* sprite = layer->get<SpriteRenderer>()) sprite->picture = picture;
    if (auto* animation = layer->get<AtlasAnimationScript>()) {
        animation->spriteAtlas = atlas;
        animation->updateSpriteAtlas();
    }
}

// An upright layer loses its own angle but still follows its parent; any other takes the rotation
// of the layer it belongs to.
void turnLike(const Ref<SceneObject>& layer, const Ref<SceneObject>& other, bool staysUpright) {
    if (!layer) return;
    if (staysUpright)
        layer->transform.setLocalAngle(0);
    else if (other)
        layer->transform.setRotation(other->transform.rotation());
}

}  // namespace

void CharacterLayers::holdAtlases() {
    for (const auto& layer : {instrument, arms, hands})
        if (auto* animation = layer ? layer->get<AtlasAnimationScript>() : nullptr)
            animation->setEnabled(false);
}

void CharacterLayers::setDepths() {
    setDepth(headBase, -1);
    setDepth(hat, -1.2f);
    setDepth(instrument, -1.3f);
    setDepth(arms, -1.5f);
    setDepth(hands, -1.7f);
}

/// A hat alone leaves the clothes as they are.
void CharacterLayers::showCostume(const ItemScript& item) {
    if (item.sprite) {
        showOn(body, item.sprite, item.spriteAtlas);
        turnLike(body, cape, item.doNotRotateInstrument);
        // The bare body is shown only if the item asks for it and there is a head base whose
        // rotation it can take.
        if (bodyBase) bodyBase->setActive(item.showBaseBody && headBase);
        turnLike(bodyBase, headBase, /*staysUpright=*/false);
    }
    // A costume without a cape has to clear the cape of the one before, so a null picture is
    // passed on here. A hat, in contrast, stays until another replaces it.
    if (item.sprite || item.behindSprite) showOn(cape, item.behindSprite, item.behindAtlas);
    if (item.frontSprite) showOn(hat, item.frontSprite, item.frontAtlas);
}

void CharacterLayers::showInstrument(const ItemScript& item) {
    showOn(instrument, item.sprite, item.spriteAtlas);
    showOn(arms, item.behindSprite, item.behindAtlas);
    showOn(hands, item.frontSprite, item.frontAtlas);
    turnLike(instrument, arms, item.doNotRotateInstrument);
    // Normally the hands at -1.7 cover the instrument at -1.3. Here it moves to -1.85, in front of
    // both, with the hands at -1.5 still before the arms at -1.4.
    if (!item.putInstrumentInFront) return;
    setDepth(arms, -1.4f);
    setDepth(hands, -1.5f);
    setDepth(instrument, -1.85f);
}

}  // namespace Kelvaro

#pragma once

// All of `NotationHelper`: what screens need around a notation.

#include <string>

#include "notation/Attributes.h"
#include "notation/Measuring.h"
#include "notation/MidiLinking.h"
#include "notation/Pitches.h"

namespace Kelvaro::Notation::NotationHelper {

/// A notation view from the app's template. Below a box on a canvas it fits itself into that box.
SceneObject& loadNotationLayoutPrefab(SceneObject* parent);
/// An object with a controller and nothing else.
SceneObject& createNotation();
/// On that very object; none where it has none, or there is no object.
INotationView* findNotationControllerInGameObject(const SceneObject* object);
inline INotationView* findNotationControllerFromNotation(const SceneObject* notation) {
    return findNotationControllerInGameObject(notation);
}

/// Without descriptions, styles and definitions, and with "href" for "xlink:href".
std::string SimplifyVerovioSVGContent(std::string svg);

}  // namespace Kelvaro::Notation::NotationHelper

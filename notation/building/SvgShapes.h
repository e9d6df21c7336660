#pragma once

#include <string>

#include "notation/Attributes.h"
#include "notation/Types.h"

// What an SVG element draws, as a new child of `parent`. Each throws a `NotationError` where a number is
// missing or isn't whole.
namespace Kelvaro::Notation::NotationBuilder {

/// A straight line; or with a "C" in it a filled outline, as of a tie.
SceneObject& SVGSimplePathToObject(const Attributes& element, SceneObject& parent);
/// A beam.
SceneObject& SVGPolygonPointsToObject(const Attributes& element, SceneObject& parent);
/// A tuplet's bracket, a hairpin.
SceneObject& SVGPolylinePointsToObject(const Attributes& element, SceneObject& parent);
SceneObject& SVGRectToObject(const Attributes& element, SceneObject& parent);
/// A dot.
SceneObject& SVGEllipseToObject(const Attributes& element, SceneObject& parent);
SceneObject& SVGUseToObject(const Attributes& element, SceneObject& parent);
SceneObject& SVGTextToObject(const Attributes& element, SceneObject& parent);
SceneObject& SVGTspanToObject(const Attributes& element, SceneObject& parent);

}  // namespace Kelvaro::Notation::NotationBuilder

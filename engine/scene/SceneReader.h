#pragma once

#include <memory>
#include <string>

#include "engine/core/Type.h"

namespace engine {

class SceneObject;

// Scene and template files are JSON. A scene is a list of objects, a template is one:
//
//     { "name": "Close", "tag": "", "active": true,
//       "position": [0, 40], "rotation": 15, "scale": 1.2,
//       "Image": { "picture": "pictures/ui/cross.svg" },
//       "Button": { "onClick": ["panel:SceneObject.hide", "AudioSource.play"] },
//       "children": [ … ] }
//
// A member named after a class is a component and its fields ("AudioSource#2" is a
// second one of that class; "enabled" switches any of them off).
//
// Another object or component is referred to by where it is:
//   "/Canvas/Panel"   from the top of the file; in a template "/" is its own object
//   "./Icon", "../Title", "."   from the object that refers
//   "Panel/Icon"      from an object whose name is the only one of its kind in the file
//   "Panel:Button"    the component of that class there; ":Button" the only one in the file
// and content assets by their path, such as "courses/animals.json".
//
// An object may be an instance of a template, with changes to it:
//     { "template": "templates/RoundButton.json", "name": "Home",
//       "set": { "Icon:Image.picture": "pictures/ui/house.svg", ":Button.onClick": "…" } }

/// Builds what the file describes below `root`. No hooks run until that is in the world. Throws a
/// `ReadError` that names file and place.
void readScene(const Json& file, const std::string& path, SceneObject& root);
std::unique_ptr<SceneObject> readTemplate(const Json& file, const std::string& path);

}  // namespace engine

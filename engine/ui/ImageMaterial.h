#pragma once

#include <memory>

#include "engine/graphics/Material.h"
#include "engine/scene/Component.h"

namespace engine {

/// The material that the image of its object wears. An image without one looks as its picture does.
class ImageMaterial final : public Component {
public:
    std::shared_ptr<Material> material;

    FIELDS(material)
};

}  // namespace engine

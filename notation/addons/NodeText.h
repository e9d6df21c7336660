#pragma once

#include <string>

#include "engine/text/WorldLabel.h"
#include "notation/addons/NoteAddOn.h"

namespace Kelvaro::Notation {

/// A note's name beside its head; in karaoke its syllable, below its length bar.
class NodeText final : public NoteAddOn {
public:
    std::string GetNodeText() const;
    std::string GetDefaultNodeText() const;
    void updateText();
    void UpdatePositionVX();

    void onStart() override;
    void onFrame() override;

private:
    bool isKaraoke() const;
    void initTextMesh();

    Ref<engine::WorldLabel> label_;
};

}  // namespace Kelvaro::Notation

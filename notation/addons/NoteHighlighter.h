#pragma once

#include <optional>

#include "engine/graphics/shapes/LineStrip.h"
#include "notation/addons/NoteAddOn.h"
#include "shared/IGameManagerScript.h"
#include "shared/IPianoKeyScript.h"
#include "shared/LevelTypeEnum.h"

namespace Kelvaro::Notation {

/// A ring of light around a note's head. In the piano game it also lights the note's key.
class NoteHighlighter final : public NoteAddOn {
public:
    bool showNoteKeyLine = false;  // a line leads from the note to its key
    bool highlightPianoKey = false;
    float rotationSpeed = 0;  // degrees a second
    Ref<engine::SpriteRenderer> spriteRenderer;
    Ref<engine::LineStrip> lineRenderer;

    /// In the piano game a beginner is shown every key, the next better player the first of each measure, the
    /// best none. None where there are no keys to show.
    static std::optional<bool> isKeyShown(const Note& note, SharedInterfaces::IGameManagerScript& game);

    /// Until the next frame, when it takes its note's `highlightColor` again.
    void SetSpriteColor(const Color& color);

    // It may be made just before a picture, so it doesn't wait for its start.
    void onCreate() override;
    void onFrame() override;
    void onDestroy() override;

private:
    void initSprite(SharedUtil::LevelTypeEnum levelType);
    void initLineRenderer();
    void initLevelTypeSpecific(SharedUtil::LevelTypeEnum levelType);
    void UpdateLineRenderer();
    void UpdatePianoKey();

    // Its note is out of reach when it has been destroyed.
    Ref<SharedInterfaces::IPianoKeyScript> heldKey_;
    int holderId_ = 0;
};

}  // namespace Kelvaro::Notation

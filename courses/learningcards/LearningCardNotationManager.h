#pragma once

#include "courses/learningcards/LearningCardAssets.h"
#include "courses/musicians/CharacterScript.h"
#include "playalong/NotationController.h"

namespace Kelvaro {

/// Draws the notes of a card into a box, and has a musician play them.
class LearningCardNotationManager : public engine::Component {
public:
    engine::Ref<engine::SceneObject> panel;
    engine::Ref<LearningCardNotesSO> learningCardNotation;
    engine::Ref<CharacterScript> characterScript;                  // none: it stays silent
    engine::Ref<Notation::NotationController> notationController;  // made with the first drawing
    engine::Event<> onDrawn;

    /// Draws it anew and loads its sound. Notes that have no page yet are engraved first.
    void DrawAndPlay();
    /// From the start; where it isn't drawn yet, as soon as it is.
    void Midi_PlayMidi();

    void onStart() override {
        if (learningCardNotation && !notationController) DrawAndPlay();
    }

    FIELDS(panel, learningCardNotation, characterScript, onDrawn)
    OPERATIONS(DrawAndPlay, Midi_PlayMidi)

private:
    engine::Routine engraveAndDraw();
    void draw(const LearningCardNotesSO::Text& page, const std::string& midi);
    void afterDrawing();
    void CleanUpNotationController();
    void convertNotes();

    engine::RoutineHandle engraving_;
    bool isDrawn_ = false, isToPlay_ = false;
};

}  // namespace Kelvaro

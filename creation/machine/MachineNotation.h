#pragma once

#include <vector>

#include "courses/learningcards/LearningCardNotationManager.h"
#include "creation/machine/MusicMachine.h"

namespace Kelvaro {

/// A channel as written notes, up to the end of its last bar that holds any.
std::vector<LearningCardNote> learningCardNotes(const Machine::Tune& tune, int channel);

/// The channel that is shown, as notation on a card that plays it.
class MachineNotation : public engine::Component {
public:
    engine::Ref<MusicMachine> musicMachine;
    engine::Ref<engine::SceneObject> grid, view;
    engine::Ref<LearningCardNotationManager> learningCard;

    void changeNotationView(bool changeToNotation);
    /// Says how to hear the notes again, but not over them.
    void remind();

    void onStart() override;

    FIELDS(musicMachine, grid, view, learningCard)
    OPERATIONS(changeNotationView, remind)

private:
    LearningCardNotesSO learningCardNotation_;
};

}  // namespace Kelvaro

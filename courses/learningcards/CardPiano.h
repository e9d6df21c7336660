#pragma once

#include <vector>

#include "courses/learningcards/LearningCardNote.h"
#include "engine/graphics/shapes/RoundedBox.h"

// The one octave of a piano-key card: how it looks, and how it sounds.
namespace Kelvaro {

class Educard_PianoHighlight : public engine::Component {
public:
    std::vector<engine::Ref<engine::RoundedBox>>
        pianoKeys;                 // twelve, from C; the first child of each is its name
    engine::Color highlightColor;  // for a note that has none of its own

    void HighlightNote(const LearningCardNote& note, bool withName);

    FIELDS(pianoKeys, highlightColor)
};

class KelvaroLearningCardPlayNotes : public engine::Component {
public:
    /// For a second.
    void playNote(int noteNr);
    void stopNote(int noteToStop);

    void onEnable() override;
    void onDisable() override;

    OPERATIONS(playNote)

private:
    std::vector<int> arrayOfStartedNotes;
};

}  // namespace Kelvaro

#pragma once

#include "courses/learningcards/LearningCardAssets.h"
#include "engine/tasks/Task.h"
#include "notation/engraving/Engraving.h"

/// From the notes of a card to its page and its MIDI file.
namespace Kelvaro::ScorewrightNotationManager {

/// One staff with a treble clef. A sign stands in it as a quarter note.
MusicXml::Score MultipleNotes(const LearningCardNotesSO& card);
/// Off the frame. It fails with the engraver's reason.
engine::Task<Notation::Engraving> initVerivo(const LearningCardNotesSO& card);

}  // namespace Kelvaro::ScorewrightNotationManager

/*
 * Registers the card assets and finds the written pitch of a single-note card.
 */
#include "courses/learningcards/LearningCardAssets.h"

namespace Kelvaro {

REGISTER(LearningCardInstrumentSO);
REGISTER(LearningCardInformationSO);
REGISTER(LearningCardNotationSO);
REGISTER(LearningCardNotesSO);

MusicXml::Pitch LearningCardNotationSO::noteAsPitch() const {
    // The cast below goes by position, and the place of `Bb` here is that of `C5Sharp` there, so
    // it is answered first.
    if (note == NoteNames::Bb) return {'B', -1, 3};
    return LearningCardNote{.note = LearningCardNote::NoteNames(note)}.noteAsPitch();
}

}  // namespace Kelvaro

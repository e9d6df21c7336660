// From the piano game's notes to its points and stars.

#include <algorithm>

#include "playalong/karaoke/KaraokeController.h"
#include "skillgames/piano/SkillGameManagerPiano.h"

namespace Kelvaro::SkillGame {

std::optional<JLevelProgress> SkillGameManagerPiano::singing() const {
    if (!_isKaraokeGame) return {};
    const float points = scoreScript ? float(scoreScript->score) : 0;
    const int stars = starLimits().starsFor(points / Notation::KaraokeController::MaxScore);
    return JLevelProgress{.star1 = stars > 0, .star2 = stars > 1, .star3 = stars > 2};
}

int SkillGameManagerPiano::totalNoteCount() const {
    return int(std::ranges::count_if(mainNotationController->notationData().FindNoteList(),
                                     &Notation::Note::midiEventNoteOnValid));
}

void SkillGameManagerPiano::UpdateNoteHitScoreCount(bool useStars) {
    const int total = totalNoteCount(), right = std::max(0, _correctNoteCount - strayStrokeCount);
    UpdateNoteHitScoreCount(total > 0 ? float(right) / float(total) : 0, useStars,
                            fmt::format("{} / {}", right, total));
}

void SkillGameManagerPiano::UpdateNoteHitScoreCount(float score, bool useStars,
                                                    const std::string& scoreText) {
    if (!hitScore_.isSetUp() && canvasUI().pianoGameHitScore)
        hitScore_.SetupNoteHitScoreCount(*canvasUI().pianoGameHitScore, starLimits());
    if (!hitScore_.isSetUp()) return;
    const int stars = useStars ? starLimits().starsFor(score) : 0;
    if (stars > shownStars_) scoreHandler().keepStars(shownStars_ = stars);
    hitScore_.show(score, stars, scoreText);
    if (scoreHandler().starCount < stars) addScore();
}

void SkillGameManagerPiano::wrongKey() {
    ++_wrongNoteCount;
    manager().wrongAnswer();
}

/// The pieces of I-play-you-play share the way to three stars.
void SkillGameManagerPiano::scorePiece() {
    const int starsLeft = 3 - scoreHandler().starCount;
    if (pianoGameType == PianoGameType::IPlayYouPlay && starsLeft > 0 &&
        pianoSkillGameProgression >= pianoSkillGameProgressionTotal / starsLeft)
        SkillGameManagerBase::addScore();
    if (useCharacter && pianoSkillGameProgression < pianoSkillGameProgressionTotal) letCharactersReact(true);
    if (pianoSkillGameProgression >= pianoSkillGameProgressionTotal) settleStars();
}

/// Points come one by one, and a short level has too few chances for them. So at its end it is given the
/// stars that the bar has shown, or that its share of right keys is worth.
void SkillGameManagerPiano::settleStars() {
    int earned = shownStars_;
    if (pianoGameType == PianoGameType::IPlayYouPlay && _correctNoteCount > 0)
        earned = starLimits().starsFor(float(_correctNoteCount) / float(_correctNoteCount + _wrongNoteCount));
    while (!_isKaraokeGame && scoreHandler().starCount < earned) SkillGameManagerBase::addScore();
}

void SkillGameManagerPiano::addScore() {
    if (useCharacter) letCharactersReact(true);
    SkillGameManagerBase::addScore();
}

void SkillGameManagerPiano::letCharactersReact(bool wasRight) {
    for (auto* rig : GetCharacterScripts()->rigs()) wasRight ? rig->RightAnswer() : rig->WrongAnswer();
}

}  // namespace Kelvaro::SkillGame

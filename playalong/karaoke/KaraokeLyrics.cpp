#include "playalong/karaoke/KaraokeLyrics.h"

#include <cmath>

#include "engine/ui/Box.h"

namespace Kelvaro::Notation {

REGISTER(KaraokeLyrics);

void KaraokeLyrics::follow(MidiSeqKaraokeScript& player, double delaytime) {
    delaytime_ = delaytime;
    static_cast<KaraokeWords&>(*this) = {player.words(), long(player.TimeToTicks(delaytime))};
    karaokeSentencePlane->SetupLyrics(lyrics);
    if (midiSeq_) {
        midiSeq_->OnPlay.disconnect(*this);
        midiSeq_->OnWord.disconnect(*this);
    }
    midiSeq_ = &player;
    player.OnPlay.connect(*this, [this] { ShowFirstSentence(); });
    player.OnWord.connect(*this, [this](const WordText&) { OnMidiWord(); });
}

void KaraokeLyrics::ShowFirstSentence() {
    lineNr = -1;
    sentenceChangeTweener_.stop();
    karaokeSentencePlane->StartChangeToSentence(0, 0.001f);
    if (!words.empty()) onNextLane(words.front().pitchHeight, 0);
}

void KaraokeLyrics::OnMidiWord() {
    midiSeq_->whenHeard(0, [self = engine::Ref(this), wordNr = midiSeq_->wordPos] {
        if (self) self->run(self->ColorWord(wordNr));
    });
}

engine::Routine KaraokeLyrics::ColorWord(int wordNr) {
    if (delaytime_ > 0) co_await engine::seconds(delaytime_);
    const WordData *word = TryGetWordData(wordNr), *next = TryGetWordData(wordNr + 1);
    if (!word || !midiSeq_) co_return;
    KaraokeSentence& line = *karaokeSentencePlane->senctenceB;
    if (line.sentenceNr == word->lineNr)
        line.ColorWordPart(word->linkNr, 1, line.defaultColor, engine::Color::white());
    if (!next) co_return;
    const auto gap = float(midiSeq_->TicksToTime(double(next->startTicks - word->endTicks)));
    if (next->lineNr != word->lineNr) ChangeSentence(next->lineNr, gap);
    if (next->pitchHeight != word->pitchHeight) onNextLane(next->pitchHeight, gap);
}

void KaraokeLyrics::ChangeSentence(int nextLineNr, float nextWordDuration) {
    constexpr float slideSeconds = 0.125f;
    lineNr = nextLineNr;
    sentenceChangeTweener_.stop();
    const auto present = karaokeSentencePlane->senctenceB->lineBounds();
    const auto next = karaokeSentencePlane->senctenceC->lineBounds();
    ballGO2->setActive(present && next);
    if (!present || !next) return karaokeSentencePlane->StartChangeToSentence(nextLineNr, slideSeconds);

    const engine::Bounds plane = karaokeSentencePlane->get<engine::Box>()->worldBounds();
    const float left = plane.min().x, right = plane.max().x;
    const float wayOut = std::max(0.f, right - present->max().x), wayIn = std::max(0.f, next->min().x - left);
    const auto move = [=, this, hasSwitched = false](float way) mutable {
        if (way >= wayOut / 2 && !std::exchange(hasSwitched, true))
            karaokeSentencePlane->StartChangeToSentence(nextLineNr, slideSeconds);
        const float x = way < wayOut ? present->max().x + way : left + way - wayOut;
        ballGO2->transform.setPosition({x, present->center.y, present->center.z});
    };
    sentenceChangeTweener_ =
        engine::tween(*this).value(0.f, wayOut + wayIn, std::max(nextWordDuration, 0.f), move).then([this] {
            ballGO2->hide();
        });
}

}  // namespace Kelvaro::Notation

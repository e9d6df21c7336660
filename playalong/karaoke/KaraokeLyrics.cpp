/*
 * Turns the player's word events into white words, line changes and lane announcements. `follow`
 * builds the word list, hands the lines to the sentence plane and hooks the player's events, so it
 * has to come first. From then on each word event waits until the word is heard and starts a
 * `ColorWord` routine, which colours the word, sleeps while it is held and then begins the change
 * to the next line or lane.
 */
#include "playalong/karaoke/KaraokeLyrics.h"

#include <cmath>

#include "engine/ui/Box.h"

namespace Kelvaro::Notation {

REGISTER(KaraokeLyrics);

void KaraokeLyrics::follow(MidiSeqKaraokeScript& player, int melodyTrackNr, double delaytime) {
    delaytime_ = delaytime;
    const engine::MidiTrack* melody = player.GetTrackMidiEvents(melodyTrackNr);
    // Replaces only the `KaraokeWords` part of this object. The delay goes in as ticks, so the
    // words' ticks are already late by it.
    static_cast<KaraokeWords&>(*this) = {player.words(), long(player.TimeToTicks(delaytime)),
                                         melody ? *melody : engine::MidiTrack()};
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
    // Routines of an earlier run may still be asleep, and would change the line in the middle of
    // the new one.
    stopRoutines();
    lineNr = -1;
    sentenceChangeTweener_.stop();
    karaokeSentencePlane->StartChangeToSentence(0, 0.001f);
    if (!words.empty()) onNextLane(words.front().pitchHeight, 0);
}

void KaraokeLyrics::OnMidiWord() {
    // The number is taken now, as the player may be at a later word by the time this one is heard.
    midiSeq_->whenHeard(0, [self = engine::Ref(this), wordNr = midiSeq_->wordPos] {
        if (self) self->run(self->ColorWord(wordNr));
    });
}

engine::Routine KaraokeLyrics::ColorWord(int wordNr) {
    if (delaytime_ > 0) co_await engine::seconds(delaytime_);
    // Looked up after the wait, since `follow` may have put other words in place meanwhile.
    const WordData *word = TryGetWordData(wordNr), *next = TryGetWordData(wordNr + 1);
    if (!word || !midiSeq_) co_return;
    KaraokeSentence& line = *karaokeSentencePlane->senctenceB;
    // A link number only counts within its own line; on any other it would colour the wrong word.
    if (line.sentenceNr == word->lineNr)
        line.ColorWordPart(word->linkNr, 1, line.defaultColor, engine::Color::white());
    if (!next) co_return;
    const bool changesLine = next->lineNr != word->lineNr,
               changesLane = next->pitchHeight != word->pitchHeight;
    // Copies, because `next` points into `words`, which `follow` may replace during the wait
    // below.
    const auto [nextLineNr, nextLane] = std::pair(next->lineNr, next->pitchHeight);
    const auto [held, gap] = timesAfter(*word, *next);
    if (held > 0) co_await engine::seconds(held);
    if (changesLine) ChangeSentence(nextLineNr, float(gap));
    if (changesLane) onNextLane(nextLane, float(gap));
}

/// For how many seconds it is sung, and then until the next one; that must have time to come into sight.
std::pair<double, double> KaraokeLyrics::timesAfter(const WordData& word, const WordData& next) const {
    constexpr double shortestChange = 0.5;
    const auto secondsTo = [&](long ticks) {
        return std::max(0., midiSeq_->TicksToTime(double(ticks - word.startTicks)) / midiSeq_->speed);
    };
    const double untilNext = secondsTo(next.startTicks);
    // If the next word starts after 2 s and this one lasts 1.8 s, it is held for 1.5 s and the
    // change gets 0.5 s. If the next one starts after 0.3 s, nothing is held and the change gets
    // just those 0.3 s.
    const double held = std::clamp(untilNext - shortestChange, 0., secondsTo(word.endTicks));
    return {held, untilNext - held};
}

void KaraokeLyrics::ChangeSentence(int nextLineNr, float nextWordDuration) {
    constexpr float slideSeconds = 0.125f;
    lineNr = nextLineNr;
    sentenceChangeTweener_.stop();
    const auto present = karaokeSentencePlane->senctenceB->lineBounds();
    const auto next = karaokeSentencePlane->senctenceC->lineBounds();
    ballGO2->setActive(present && next);
    // Without letters on both lines the ball has no path, so the lines slide at once.
    if (!present || !next) return karaokeSentencePlane->StartChangeToSentence(nextLineNr, slideSeconds);

    const engine::Bounds plane = karaokeSentencePlane->get<engine::Box>()->worldBounds();
    const float left = plane.min().x, right = plane.max().x;
    const float wayOut = std::max(0.f, right - present->max().x), wayIn = std::max(0.f, next->min().x - left);
    // With a plane from -5 to 5, a line that ends at 3 and a next one that begins at -4, the ways
    // are 2 and 1. The lines switch once at 1, and at 2.5 the ball is at -4.5.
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

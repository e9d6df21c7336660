/*
 * Turns a notation into karaoke: it hides the written nodes, lays a bar in the scrolling content
 * for each note with a valid MIDI event, and connects the pitch detector to the spans that judge
 * the voice. SetNotationController has to come before SetupKaraoke, which does nothing without a
 * controller and its player. While the song plays, the spans call back for new scores, lyrics
 * switch the lane, and the late frame passes on volumes and moves the pitch marker. EndKaraoke
 * stops that frame work for good.
 */
#include "playalong/karaoke/KaraokeController.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "app/GameManagerScript.h"
#include "engine/scene/World.h"
#include "instruments/detection/PitchDetectDemo.h"
#include "playalong/karaoke/NotationTimelineScrollController.h"

namespace Kelvaro::Notation {

REGISTER(KaraokeController);

namespace {

float currentVolumeOf(const engine::AudioSource* source) {
    if (!source) return 0;
    const auto samples = source->latestSamples();
    float sum = 0;
    for (const float sample : samples) sum += std::abs(sample);
    // The mean of the absolute values, as plain samples would largely cancel out around 0.
    return sum / float(samples.size());
}

}  // namespace

// Setting up

void KaraokeController::onCreate() {
    get<KaraokeLyrics>()->onNextLane.connect(
        *this, [this](PitchHeightType lane, float seconds) { ChangePitchHeight(lane, seconds); });
}

void KaraokeController::SetupSongSettings() {
    struct Settings {
        const char* map;
        int pitchCenter;
        const char* title;
    };
    constexpr Settings songs[]{{"VRZKaraoke", 66, "Nine Lanterns:"},
                               {"QMBKaraoke", 66, "Paper Boats:"},
                               {"HXNKaraoke", 54, "Quiet Harbour:"}};
    const auto* game = engine::world().find<GameManagerScript>();
    for (const Settings& song : songs) {
        // With no matching map the centre and title stay as they are.
        if (!game || game->selectedMapName != song.map) continue;
        pitchCenter = song.pitchCenter;
        setupSongName(song.title);
    }
}

void KaraokeController::setupSongName(const std::string& songName) {
    if (songNameText) songNameText->text = songName;
}

// Can be called again for another controller: the bars of the previous one go before new ones are
// made. Without a scroll panel it stops after the spans are connected, and there are no bars to
// score.
void KaraokeController::SetNotationController(NotationController& controller) {
    notationController_ = &controller;
    freqSpans_ = &controller.object().getOrAdd<FreqSpans>();
    freqSpans_->karaokeController = this;
    if (auto* driver = engine::world().find<PitchDetectDemo>()) driver->sungPitches = freqSpans_.get();

    // The entries are keyed by the old notes and refer to bars under the panel destroyed next.
    karaokeNotes_.clear();
    if (karaokePanel_) engine::world().destroy(*karaokePanel_);
    if (!controller.scrollPanel) return;
    karaokePanel_ = &controller.scrollPanel->scrollerContent->addChild("KaraokePanel");
    controller.ResetBarLineBounds();
    controller.ModifyAllNodeBases([](NodeBase& node) { node.invisible = true; });
    controller.ModifyAllNotes([this](Note& note) {
        if (note.midiEventNoteOnValid) CreateKaraokeNoteFromNote(note);
    });
    CalculateScores();
}

void KaraokeController::CreateKaraokeNoteFromNote(const Note& note) {
    auto& bar = karaokePanel_->addChild("KaraokeNote").add<KaraokeNote>();
    bar.notationController = notationController_;
    bar.ticksOn = note.ticksOn;
    bar.ticksOff = note.ticksOff;
    bar.noteNumber = note.noteNumber;
    bar.lineBase = GetKaraokeBaseLineFromMidiNote(note.noteNumber);
    bar.pitchHeight = FindMidiNotePitchHeight(note.noteNumber);
    // The key is the note's address, so notes that are built anew are not found until the bars
    // have been made again.
    karaokeNotes_[&note] = &bar;
}

void KaraokeController::PrepareKaraoke(MidiSeqKaraokeScript& player) {
    player.forceSentenceNewLine = player.forceSentences = true;
}

void KaraokeController::SetupKaraoke(double delaytime) {
    MidiSeqKaraokeScript* player = midiSeq();
    if (!player) return;
    get<KaraokeLyrics>()->follow(*player, notationController_->mainMidiTrackNr, delaytime);
    notationController_->object().getOrAdd<NotationTimelineScrollController>().audioOffset = audioOffset;
    notationController_->SetupMidiTimeLineIfNeeded();
}

MidiSeqKaraokeScript* KaraokeController::midiSeq() const {
    return notationController_ ? notationController_->midiSeqKaraokeScript.get() : nullptr;
}

// The score

KaraokeNote* KaraokeController::karaokeNoteOf(const Note* note) const {
    // A note without a valid MIDI event has no bar and gives null, which leaves its span without a
    // score.
    const auto found = karaokeNotes_.find(note);
    return found == karaokeNotes_.end() ? nullptr : found->second.get();
}

// Two averages from one sum: over the bars that scored, and over all of them. Scores of 0.8, 0.4,
// 0 and 0 give 0.6 for the hits and 0.3 in total. A bar that is gone adds 0 but still counts in
// the total. With nothing scored both are 0, which also avoids dividing by 0.
void KaraokeController::CalculateScores() {
    float sum = 0;
    int scored = 0;
    for (const auto& [note, bar] : karaokeNotes_) {
        const float score = bar ? bar->CalculateScore() : 0;
        sum += score;
        scored += score > 0;
    }
    freqSpanTotalHitScore = scored > 0 ? sum / float(scored) : 0;
    freqSpanTotalScore = scored > 0 ? sum / float(karaokeNotes_.size()) : 0;
    freqSpanScoreChanged = true;
}

void KaraokeController::EndKaraoke() {
    // Set so that onLateFrame returns early; otherwise the marker hidden here would be shown again
    // in the next frame.
    gameEnded = true;
    pitchHeightCenter->object().hide();
    if (!finalScoreText) return;
    freqSpanScoreChanged = false;
    finalScoreText->text = fmt::format("{} / {}", points(), MaxScore);
}

// While it plays

void KaraokeController::ChangePitchHeight(PitchHeightType lane, float nextWordDuration) {
    // The switch comes halfway through the given time, after 0.5 s for 1 s, and at once for 0 or
    // less. Spans that start before then still take the old lane.
    if (nextWordDuration <= 0)
        pitchHeight = lane;
    else
        engine::tween(*this).wait(nextWordDuration / 2).then([this, lane] { pitchHeight = lane; });
}

float KaraokeController::GetMidiVocalsCurrentVolume() const {
    return midiSeq() ? currentVolumeOf(midiSeq()->audioVocals()) : 0;
}

float KaraokeController::GetMidiMusicCurrentVolume() const {
    return midiSeq() ? currentVolumeOf(midiSeq()->audioMusic()) : 0;
}

void KaraokeController::onLateFrame() {
    // midiSeq() is null without a controller, so this test also covers the uses of
    // notationController_ and freqSpans_ below.
    if (!midiSeq() || gameEnded) return;
    // Handed over before the test for playing, so that a change of volume arrives during a pause
    // too.
    midiSeq()->vocalsVolume = vocalsVolume;
    midiSeq()->musicVolume = musicVolume;
    if (!notationController_->IsMidiPlaying()) return;
    if (const FreqSpan* span = freqSpans_->lastFreqSpan()) UpdateVisiblePitch(*span);
    if (useTicksLine && karaokePanel_) AddTicks();
}

/// The marker pales once the voice has stopped.
void KaraokeController::UpdateVisiblePitch(const FreqSpan& span) {
    constexpr double fadingTicks = 1920, sparklingTicks = 240;
    const double silent = midiSeq()->heardTicks() - double(span.ticksOff);
    // Clamped because the last report may lie ahead of what is heard. After 960 silent ticks it is
    // 0.5, an alpha of 0.5; from 1920 on the alpha rests at 0.2, so the marker stays faintly
    // visible.
    const auto freshness = float(1 - std::clamp(silent / fadingTicks, 0., 1.));
    Vec3 place = notationController_->scrollStartPos->transform().position();
    place.y = span.middleHeight();
    pitchHeightCenter->object().show();
    pitchHeightCenter->transform().setPosition(place);
    // Green for a right pitch, cyan for a wrong one.
    pitchHeightCenter->color = {0, 1, span.correct ? 0.f : 1.f, 0.2f + 0.6f * freshness};
    const bool sparkles = usePS && span.correct && silent < sparklingTicks;
    // The exchange limits play and stop to frames where the state changes, instead of calling them
    // in every frame.
    if (std::exchange(isSparkling_, sparkles) != sparkles)
        sparkles ? pitchHeightPS->play() : pitchHeightPS->stop();
}

void KaraokeController::AddTicks() {
    constexpr double semitonesPerSecond = 320;
    NotationController& view = *notationController_;
    if (!midiSeq()->audioVocals()) return;
    if (!ticksLine_) {
        ticksLine_ = &karaokePanel_->addChild("TicksLine").add<engine::LineStrip>();
        ticksLine_->setColors({0, 1, 0});
        ticksLine_->setWidth(view.StaffHalfLineHeight() / 4);
    }
    const double drift = midiSeq()->heardTime() + audioOffset - midiSeq()->audioVocals()->time();
    Vec3 place = view.scrollStartPos->transform().position();
    place.y = view.NotePositionHeightFromLineBase(0) +
              view.StaffHalfLineHeight() * float(drift * semitonesPerSecond);
    // Stored in the line's local space, so that earlier points scroll away with the panel while
    // new ones appear at the start position.
    ticksLine_->points.push_back(ticksLine_->transform().toLocal(place));
}

}  // namespace Kelvaro::Notation

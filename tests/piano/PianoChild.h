#pragma once

#include <algorithm>
#include <array>
#include <deque>
#include <functional>
#include <random>

#include "app/GameManagerScript.h"
#include "engine/midi/MidiIn.h"
#include "playerdata/UserManagerScript.h"
#include "skillgames/piano/SkillGameManagerPiano.h"
#include "tests/play.h"
#include "tests/singing/Room.h"

/// Opens a level of assets/courses/ as its node does, for a player of that difficulty.
inline void openPianoLevel(Play& play, const std::string& path, int difficulty,
                           const std::function<void(Kelvaro::KelvaroLevelSO&)>& change = {}) {
    using namespace Kelvaro;
    GameManagerScript& app = *GameManagerScript::instance;
    KelvaroLevelSO& level = *engine::assets().content<KelvaroLevelSO>("courses/" + path + ".json");
    if (change) change(level);
    UserManagerScript::instance->pdata().difficulty = difficulty;
    KelvaroCourseSO& course = *engine::assets().content<KelvaroCourseSO>("courses/Piano.json");
    app.visit(LevelVisit::onMapOf(course).to(level, app.selectedLevelNr));
    play.open(app.sceneOfSelectedLevel());
}

/// A child that reads the notes on the page and takes its time from what it hears. It never asks the game
/// what is wanted, or when.
class PianoChild : public engine::Object {
public:
    enum class Keys { OnScreen, Midi, OwnInstrument };  // the last, or its hands, beside a microphone
    enum class Manner { Right, Wrong, Still, Restless, Scale, Talk };  // the last beside a microphone
    /// What happens to one who plays right, once in sixteen notes.
    enum class Slip { None, KeyTwice, TwoKeys, PutRight, Left, Talk };
    /// How each stroke comes: it bounces; a MIDI keyboard is played with both hands, an octave apart; the
    /// finger of the first stroke stays where it is; or a microphone hears keys and clapper as well.
    enum class Hands { Sure, Bouncing, InOctaves, Resting, Heard };

    Keys keys = Keys::OnScreen;
    Manner manner = Manner::Right;
    Slip slip = Slip::None;
    Hands hands = Hands::Sure;
    int transposition = 0;     // semitones: an instrument may sound an octave off
    double softness = 0;       // dB, before a microphone
    double tempo = 0;          // beats a minute, where it plays in time
    double lateness = 0;       // in beats; half a window is 0.375
    int leavesOut = -1;        // that note of the page
    bool countsAlong = false;  // and claps "4 3 2 1"
    Room* room = nullptr;
    std::vector<double> dueTimes;  // on the audio clock: when each note that it has read was to sound

    explicit PianoChild(Play& play) : play_(play) {
        engine::midi().out.onOutput.connect(*this, [this](engine::ShortMessage message, double heardAt) {
            if (message.isNoteOn() && message.channel != 0) heard_.push_back({message, heardAt});
        });
    }

    /// For a new level.
    void forget() {
        heard_.clear();
        moves_.clear();
        hasRead_ = hasListened_ = false;
    }

    /// Before each frame, which will last that long.
    void look(double frameTime) {
        const bool isMyTurn = seesItsTurn();
        if (!isMyTurn) hasRead_ = false;
        if (!isMyTurn && !piano().countDown->isActive()) heard_.clear();
        if (isMyTurn && !hasRead_) read();
        if (isMyTurn && hasRead_) catchUp();
        // What is done while a frame lasts comes in with the next.
        const double until = engine::audio().now() + frameTime;
        while (!moves_.empty() && moves_.front().time <= until) {
            act(moves_.front());
            moves_.pop_front();
        }
    }

    /// Until the end screen shows, or for so many seconds. True: it does.
    bool play(double longest, int framesPerSecond) {
        for (int frame = 0; frame < longest * framesPerSecond && !seesTheEnd(); ++frame) {
            look(1. / framesPerSecond);
            play_.wait(0);
        }
        return seesTheEnd();
    }

    static bool seesTheEnd() { return Kelvaro::SkillGameManagerScript::instance->endSkillGameGO->isActive(); }
    static Kelvaro::PianoScript& piano() { return *engine::world().find<Kelvaro::PianoScript>(); }
    static Kelvaro::Notation::NotationController& page() {
        return *engine::world().find<Kelvaro::Notation::NotationController>();
    }

private:
    struct Sound {
        engine::ShortMessage message;
        double time;
    };
    struct Move {
        double time;
        int note;
        bool isDown;
        int finger = 0;
    };

    /// The sign of the headphones has gone; where the music is in time, the bar has come.
    bool seesItsTurn() {
        if (!page().loaded) return hasListened_ = false;
        if (page().scrolls()) return page().notationHitWindow->object().isActive();
        const bool listens = piano().pianoEarListen->isActive() || piano().buttonImageEars->isActive();
        if (page().svgFile != lastPage_) hasListened_ = false;
        lastPage_ = page().svgFile;
        hasListened_ |= listens;
        return hasListened_ && !listens;
    }

    /// On the audio clock: after a bar of clicks, or with the band's first note.
    std::optional<double> firstBeat() {
        if (!page().scrolls()) return engine::audio().now() + 0.5;
        if (!piano().countDown->isActive())
            return heard_.empty() ? std::nullopt : std::optional(heard_[0].time);
        constexpr int highBlock = 76;
        const auto click =
            std::ranges::find(heard_, highBlock, [](auto& sound) { return sound.message.data1; });
        return click == heard_.end() ? std::nullopt : std::optional(click->time + 4 * 60 / tempo);
    }

    void read() {
        const std::optional<double> start = firstBeat();
        if (!start) return;
        hasRead_ = true;
        places_.clear();  // each piece may have another keyboard
        auto notes = page().notationData().FindSortedNoteList();
        std::erase_if(notes, [](auto* note) { return note->invisible; });
        const bool isSection = page().scrolls() && !page().canScroll;
        const double first = isSection ? 4 * std::floor(notes[0]->qstamp_on / 4) : 0;
        const double beat = page().scrolls() ? 60 / tempo : 0.5;
        for (const auto* note : notes) dueTimes.push_back(*start + (note->qstamp_on - first) * beat);
        const double end = dueTimes.back() + beat;
        if (manner == Manner::Right || manner == Manner::Wrong)
            planFrom(notes.front()->qstamp_on, *start + (notes.front()->qstamp_on - first + lateness) * beat);
        for (int left = 4; countsAlong && left > 0; --left)
            plan(notes.front()->noteNumber, *start + (lateness - left) * beat, 0.1);
        std::ranges::stable_sort(moves_, {}, &Move::time);
        // Three or four strokes a second, never regular.
        for (double time = *start; manner == Manner::Restless && time < end;
             time += std::uniform_real_distribution(0.22, 0.38)(chance_))
            plan(notes[chance_() % notes.size()]->noteNumber, time, 0.1);
        if (manner == Manner::Scale) runUpAndDown(*start, end);
        if (manner == Manner::Talk) talk(*start, end - *start);
    }

    void runUpAndDown(double time, double end) {
        constexpr int keys[]{60, 62, 64, 65, 67, 69, 71, 72, 71, 69, 67, 65, 64, 62};
        for (std::size_t step = 0; time < end; ++step, time += 0.2)
            plan(keys[step % std::size(keys)], time, 0.1);
    }

    void talk(double time, double seconds) {
        room->make(MadeSound(chance_()).talk(seconds, -12), time - engine::audio().now());
    }

    /// The notes from that beat of the page on, which is to be played at that time.
    void planFrom(double firstBeat, double time) {
        const double beat = page().scrolls() ? 60 / tempo : 0.5;
        moves_.clear();
        for (int nr = -1; const auto* note : page().notationData().FindSortedNoteList()) {
            if (++nr == leavesOut || note->invisible || note->qstamp_on < firstBeat) continue;
            const int key =
                manner == Manner::Right ? note->noteNumber + transposition : otherThan(note->noteNumber);
            const double due = time + (note->qstamp_on - firstBeat) * beat;
            if (slip != Slip::None && ++notesPlayed_ % 16 == 5)
                planSlip(key, due, 0.3 * beat);
            else
                plan(key, due, 0.3 * beat);
        }
        std::ranges::stable_sort(moves_, {}, &Move::time);
    }

    void planSlip(int key, double due, double seconds) {
        constexpr double later = 0.22;  // more than one stroke that bounces
        const int wrong = otherThan(key);
        if (slip == Slip::PutRight || slip == Slip::Left) plan(wrong, due, 0.1);
        if (slip == Slip::TwoKeys) plan(wrong, due, seconds, /*finger=*/1);
        if (slip == Slip::KeyTwice) plan(key, due, 0.1);
        if (slip == Slip::Talk) talk(due, 1);
        if (slip != Slip::Left)
            plan(key, slip == Slip::PutRight || slip == Slip::KeyTwice ? due + later : due, seconds);
    }

    /// Where the song waits, a frame stands around the note that was missed or not heard. At its own pace the
    /// child sees that one lit.
    void catchUp() {
        constexpr double patience = 2, ticksPerBeat = 480;
        const double now = engine::audio().now();
        const bool isAwaited = page().scrolls() ? page().useFocusHitWindow : moves_.empty();
        if (manner != Manner::Right || !isAwaited || now - lastMove_ < patience) return;
        lastMove_ = now;
        const double place = page().scrolls() ? page().focusHitWindowPositionTicks : page().positionTicks;
        planFrom(std::round(place / ticksPerBeat * 8) / 8, now + 0.5);
    }

    void plan(int note, double time, double seconds, int finger = 0) {
        constexpr double bounce = 0.12, apart = 0.04;
        if (hands == Hands::Bouncing) {
            moves_.push_back({time, note, true});
            moves_.push_back({time + bounce / 2, note, false});
            time += bounce;
            seconds = std::max(seconds - bounce, 0.05);
        }
        if (hands == Hands::InOctaves) {
            moves_.push_back({time - apart, note - 12, true});
            moves_.push_back({time - apart + seconds, note - 12, false});
        }
        moves_.push_back({time, note, true, finger});
        moves_.push_back({time + seconds, note, false, finger});
    }

    static int otherThan(int note) { return note == 60 ? 62 : note % 12 == 0 ? note - 1 : note - note % 12; }

    void act(const Move& move) {
        if (!page().scrolls()) lastMove_ = move.time;
        if (move.isDown && (keys == Keys::OwnInstrument || hands == Hands::Heard)) {
            const auto instrument =
                hands == Hands::Heard ? MadeSound::Source::Piano : MadeSound::Source::Recorder;
            room->make(piano().IsClapGame() ? MadeSound().clap(0.2, -4 - softness)
                                            : MadeSound().play(instrument, move.note, 0.18, -10 - softness),
                       move.time - engine::audio().now());
        }
        if (keys == Keys::OwnInstrument) return;
        if (keys == Keys::Midi) {
            const std::array<std::uint8_t, 3> bytes{0x90,
                                                    std::uint8_t(piano().rhythmDrumActive ? 60 : move.note),
                                                    std::uint8_t(move.isDown ? 90 : 0)};
            return piano().get<engine::MidiIn>()->receive(bytes);
        }
        engine::Vec2& finger = fingers_[move.finger];
        if (!move.isDown) return engine::input().feed(engine::PointerReleased{move.finger, finger});
        const engine::SceneObject& target = !piano().rhythmDrumActive
                                                ? piano().GetPianoKeyScriptByPitch(move.note)->object()
                                            : piano().IsClapGame() ? *piano().rhythmClapper
                                                                   : *piano().rhythmDrum;
        auto [place, isNew] = places_.try_emplace(target.id());
        if (isNew) {
            const engine::Rect area = play_.placeOf(target.name);
            place->second = area.min + area.size * engine::Vec2(0.5f, 0.3f);  // below the black keys
        }
        finger = place->second;
        constexpr int resting = 9;
        const int pointer =
            hands == Hands::Resting && !std::exchange(isResting_, true) ? resting : move.finger;
        engine::input().feed(engine::PointerPressed{pointer, finger, /*isFinger=*/true});
    }

    Play& play_;
    std::vector<Sound> heard_;  // in this turn
    std::deque<Move> moves_;
    std::map<int, engine::Vec2> places_;
    std::array<engine::Vec2, 2> fingers_{};
    int notesPlayed_ = 0;
    std::shared_ptr<Kelvaro::TextAsset> lastPage_;
    std::minstd_rand chance_;
    bool hasListened_ = false, hasRead_ = false, isResting_ = false;
    double lastMove_ = 0;
};

/*
 * Carries out orders at the band composer and tells in numbers what came of them. Each note or
 * drum box that is added has a number, which can be read back from any captured or saved scene. So
 * whoever gives the orders can compare what was added and taken away with what is still found.
 * Adding and taking away answer with the numbers concerned, other orders with a report of the
 * stage and the device, or null while no stage is open.
 */
#include "tests/devices/BandPuppet.h"

#include <nlohmann/json.hpp>
#include <thread>

#include "creation/composer/board/KelvaroRhythmBoard.h"
#include "engine/core/Random.h"
#include "engine/files/Files.h"
#include "engine/files/Records.h"
#include "engine/files/Saves.h"
#include "engine/scene/World.h"

using namespace engine;
using namespace Kelvaro;

namespace {

// Each key has room for 750 notes. The same 750 lifts the drum numbers to 7,500,000 and more, out
// of reach of the notes: even key 127 stays below 66,000.
constexpr int times = 750, lowestKey = 40;

// Number 1501 is key 42, as 1501 / 750 is 2, and the rest of 1 puts its start at time 4 and its
// end at 6. The steps of 4 keep neighbours on one key from overlapping.
KelvaroSoundClipNote noteOf(int number, bool isOn) {
    KelvaroSoundClipNote note(lowestKey + number / times, isOn ? 80 : 0, isOn, 0);
    note.t = 4 * (number % times) + (isOn ? 0 : 2);
    return note;
}

/// Boxes of another grid are others.
int drumNumber(int beats, int box) { return 10'000 * (beats + times) + box; }

}  // namespace

Kelvaromal& BandPuppet::stage() { return *world().find<Kelvaromal>(); }
TogetherPanel& BandPuppet::together() { return *world().find<TogetherPanel>(); }
PerformGallery& BandPuppet::gallery() { return *world().find<PerformGallery>(); }

// The name of the order is at index 1, as index 0 only leads here. Waiting, opening and closing
// run on to the check for a stage, and on an open one to the report, since press knows none of
// these names.
Json BandPuppet::carryOut(const Json& order) {
    const std::string what = order.at(1);
    if (what == "wait") wait(order.at(2));
    if (what == "open") open();
    if (what == "close") play_.open("PerformScenes");
    if (!world().find<Kelvaromal>()) return nullptr;
    if (what == "add") return add(order.at(2));
    if (what == "erase") return goneBy(erase);
    if (what == "clear") return goneBy(clear);
    press(what);
    return report();
}

void BandPuppet::open() {
    play_.open("KelvaroPerform");
    play_.wait(0.5);
}

/// Not much faster than the clock: the others and the server have to keep up.
void BandPuppet::wait(int frames) {
    // A step of 0.05 seconds takes at least 10 milliseconds, so the app runs at most five times as
    // fast as the clock.
    for (; frames > 0; --frames) {
        play_.wait(0.05);
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
}

/// Gives its number, where there was room for it.
Json BandPuppet::add(int number) {
    if (stage().ownStage) return nullptr;  // the gallery's isn't there to be played on
    // One time in five a drum box is added instead, and its own number is returned. So the caller
    // has to go by the answer, not by the number it sent.
    if (Random::whole(0, 4) == 0) return addDrum();
    if (stage().selectedPosition() < 0)
        stage().instanciateCharacter(Random::whole(0, 3), Random::whole(0, 3));
    const int position = stage().selectedPosition();
    // A note is two entries, its start and its end.
    for (const bool isOn : {true, false}) stage().addCharacterNote(position, noteOf(number, isOn));
    return number;
}

Json BandPuppet::addDrum() {
    KelvaroRhythmBoard& board = *stage().kelvaroRhythmBoard;
    const int row = Random::whole(0, Perform::drumRows - 1), column = Random::whole(0, board.beats - 1);
    const int box = row * board.beats + column;
    // A box that is already filled counts as no room, so that its number isn't reported as added
    // twice.
    if (board.rhythmNotes(1)[box] != 0) return nullptr;
    board.tap(row, column);
    return drumNumber(board.beats, box);
}

/// One note, or a musician with all that he plays.
void BandPuppet::erase() {
    const int position = stage().selectedPosition();
    if (position < 0) return;
    if (Random::whole(0, 3) == 0) {
        stage().removeSelectedCharacterNew(position);
    } else {
        // Works on a copy of the notes, as the removal changes the musician's own list.
        auto notes = stage().characterAt(position)->kelvaroUserSoundClip.notes;
        if (!notes.empty()) stage().removeCharacterNote(position, Random::pick(notes));
    }
}

void BandPuppet::clear() { world().find<StagePanels>()->beginNewTune(); }

// Compares the stage before and after, so that the taking needn't say what it took: with 5, 9 and
// 12 before and 5 and 12 after, the answer is 9. A number that is still there once doesn't count
// as gone. While the gallery is shown nothing is taken.
BandPuppet::Numbers BandPuppet::goneBy(void (*taking)()) {
    if (stage().ownStage) return {};
    Numbers gone = numbersIn(stage().captureWholeScene());
    taking();
    const Numbers after = numbersIn(stage().captureWholeScene());
    std::erase_if(gone, [&](int number) { return std::ranges::count(after, number) > 0; });
    return gone;
}

// An order that doesn't fit what is shown is passed over, so orders may come in any sequence. A
// set ownStage means that the gallery is on the stage.
void BandPuppet::press(const std::string& what) {
    if (what == "share") together().startNewFibCollaborate();
    if (what == "join") together().joinFibCollaborate();
    if (what == "jam") together().sharePlayStartSharing();
    if (what == "stop") together().stopSharing();
    if (what == "explore" && !stage().ownStage) gallery().explore();
    if (what == "next" && stage().ownStage) gallery().changeScene(1);
    if (what == "back" && stage().ownStage) gallery().stopExploring();
    if (what == "take back" && !stage().ownStage) stage().takeBack();
    if (what == "publish") publish();
}

/// Into the gallery; it takes a moderator.
void BandPuppet::publish() {
    using Gallery::fibBeatsStatus;
    // Runs frames until the task is finished, without a time limit.
    const auto await = [this](const auto& task) {
        while (!task.isFinished()) wait(1);
        return task.await_resume();
    };
    while (!await(Gallery::FIBUploadBeat(stage().captureScene()))) wait(1);
    const auto pending = await(Gallery::FIBGetListOfBeats(1, fibBeatsStatus::pending));
    if (!pending || pending->beats.empty())
        throw std::runtime_error("what was uploaded isn't in the gallery");
    await(Gallery::FIBUpdateStatusOfBeat(fibBeatsStatus::published, pending->beats[0].id));
}

// The reverse of noteOf: key 42 at time 4 is 2 * 750 + 1 = 1501. Ends of notes, and notes of
// another form than noteOf gives them, are left out.
BandPuppet::Numbers BandPuppet::numbersIn(const Scene& scene) {
    Numbers numbers;
    for (const KelvaroUserSoundClip& clip : scene.clips)
        for (const KelvaroSoundClipNote& note : clip.notes)
            if (note.on && note.v == 80 && note.t % 4 == 0 && note.n.empty())
                numbers.push_back((note.m - lowestKey) * times + note.t / 4);
    for (int box = 0; box < std::ssize(scene.rhythmNotes); ++box)
        if (scene.rhythmNotes[box] != 0) numbers.push_back(drumNumber(scene.rhythmBeats, box));
    return numbers;
}

/// What the child has on the stage, and all that is to be found on the device.
Json BandPuppet::report() {
    // A number may be in the list more than once, as the stage and several saved files can hold
    // the same note.
    const Scene own = captureSharedScene(stage());
    Numbers found = numbersIn(own);
    for (const std::string& file : files().list("Beats", ".json"))
        if (const auto saved = saves().load<Scene>("Beats/" + file))
            for (const int number : numbersIn(*saved)) found.push_back(number);
    return {{"stage", toJson(own, JsonForm::Compact)},
            {"found", found},
            {"shares", together().isSharing()},
            {"room", together().get<KelvaroPerformCollaborate>()->inARoom()}};
}

/*
 * Hands one string of bytes to nine readers in turn, each of which takes it for another kind of
 * data. Bytes that don't parse as that kind are normal, and the reader just returns. What does
 * parse is converted, changed or merged, then written, read and written again, and the two texts
 * have to agree. A broken rule leaves as std::logic_error, and so does a parse error on something
 * that was written here, since those second readings stand outside the try blocks.
 */
#include "tests/fuzz/ReadAnything.h"

#include <nlohmann/json.hpp>

#include "challenges/records/ProfileFile.h"
#include "creation/composer/records/ClipNotes.h"
#include "creation/composer/records/KelvaroPerformSharePlayJsonMessage.h"
#include "creation/composer/records/PerformMidi.h"
#include "creation/composer/records/ReceivedScenes.h"
#include "creation/composer/records/SceneMerge.h"
#include "creation/machine/tune/TuneFile.h"
#include "engine/core/JsonText.h"
#include "engine/files/Records.h"
#include "engine/midi/MidiFile.h"
#include "engine/outside/MessageLog.h"
#include "playerdata/device/LocalDeviceFileData.h"
#include "playerdata/records/DataHelper.h"
#include "playerdata/records/PlayerData.h"

using namespace engine;
using namespace Kelvaro;

namespace {

// Compares the two texts and not the records, so a Record needs no equality, just a default
// constructor, toJson and a reader.
template <class Record>
void checkWrittenAndRead(const Record& record) {
    const std::string text = toJson(record);
    Record again;
    const Reading reading = RecordReader::read(text, again);
    // The three findings are strings, joined so that one test covers a parse error, an unknown
    // field and a wrong one. Something written here may have none of them.
    if (!(reading.error + reading.firstUnknown + reading.firstWrong).empty() || toJson(again) != text)
        throw std::logic_error("this isn't read as it was written: " + text);
}

void readAsPlayer(const std::string& bytes) {
    PlayerData data;
    // Just `error` ends the attempt. Unknown or wrong fields are let through, so half-fitting
    // records are worked with too.
    if (!RecordReader::read(bytes, data).error.empty()) return;
    auto [user, stored] = ConvertFromOldPlayerData(data);
    PData player;
    player.loadValuesForPlayer_Internal(stored);
    // Changes `player` but not `stored`, so that the merge below gets two sides that differ
    // wherever a course was started.
    for (const std::string& course : player.FindStartedCourses()) {
        player.SetLevelGroupSavedStars(course, player.GetTopLevelNr(course), 2);
        player.SetJLevelProgress(course, player.GetCurrentLevelNr(course), {1});
    }
    // Has to be taken before the merge, which may change `player`. With 7 and 5 stars the result
    // needs at least 7; more is fine, as each side can be ahead in other levels.
    const int stars = std::max(player.GetTotalStars(), stored.GetTotalStars());
    Util::DataHelper::MergeBestPlayerData(player, stored);
    if (player.GetTotalStars() < stars) throw std::logic_error("a merge has lost stars");
    checkWrittenAndRead(ConvertToOldPlayerData(user, player));
}

void readAsIndex(const std::string& bytes) {
    LocalDeviceFileData index;
    if (!RecordReader::read(bytes, index).error.empty()) return;
    index.CleanInvalidated();
    WhoPlays who = index.lastPlaying(index.currentRemoteUserId);
    // Fixed ids take the place of whatever the bytes held, so `play` gets a usable player even
    // from an empty index.
    who.playerId = "ida";
    index.play(who);
    checkWrittenAndRead(index);
    // Another user and another player than before: the index has to follow the switch, not just
    // keep who was there.
    index.play({.userId = "mum", .playerId = "bo"});
    if (!index.TryFindCurrentLocalPlayerFileData())
        throw std::logic_error("a player can't be made the current one");
    index.UnloadUserPlayerFiles();
}

// Keeps a running sum of the delta times: deltas of 0, 480 and 480 have to stand beside absolute
// times of 0, 480 and 960. An empty track passes.
void checkTrack(const MidiTrack& track) {
    std::int64_t time = 0;
    for (const MidiEvent& event : track) {
        time += event.deltaTime;
        const MidiEvent* off = noteOffOf(track, event);
        if (event.deltaTime < 0 || time != event.absoluteTime)
            throw std::logic_error("the times don't add up");
        // `off` is null where an event has no note-off, which is allowed. Otherwise both point
        // into the same track, so comparing the addresses tells which comes later.
        if (off && (off <= &event || !off->isNoteOff() || off->data1 != event.data1))
            throw std::logic_error("a note is linked to the wrong event");
        // Throws both when the mark comes before the last event and when the last event isn't the
        // mark.
        if (event.is(MidiMeta::EndOfTrack) != (&event == &track.back()))
            throw std::logic_error("a track doesn't end at its end");
    }
}

void readAsSong(const std::string& bytes) {
    std::string written;
    try {
        const MidiFile song = MidiFile::read(bytes);
        for (const MidiTrack& track : song.tracks) checkTrack(track);
        written = song.write();
    } catch (const MidiError&) {
        return;
    }
    // Compared with the first writing and not with `bytes`, because MIDI can encode the same song
    // in several ways, such as with or without running status.
    if (MidiFile::read(written).write() != written)
        throw std::logic_error("a song isn't read as it was written");
}

void readAsPerformance(const std::string& bytes) {
    KelvaroUserPerformScene scene;
    if (!RecordReader::read(bytes, scene).error.empty()) return;
    // The bytes may hold numbers outside what the app allows; this comes first because the notes
    // and the MIDI songs below are made from the scene.
    scene.bringIntoRange();
    checkWrittenAndRead(scene);
    for (const KelvaroUserSoundClip& clip : scene.clips) wholeNotesOf(clip);
    for (auto add :
         {PerformMidi::AddNotesToEventCollectionFromSong, PerformMidi::AddNotesToEventCollectionCharacters,
          PerformMidi::AddNotesToEventCollectionPercussion}) {
        MidiFile song = PerformMidi::createMidiCollection();
        add(song, scene);
        // A song made here has to be readable, so a MidiError isn't caught.
        MidiFile::read(song.write());
    }
}

void readAsRoom(const std::string& bytes) {
    KelvaroUserPerformScene room, empty;
    if (!RecordReader::read(bytes, room).error.empty()) return;
    // Both scenes get the same number of clips before they are merged, however many the bytes had.
    for (KelvaroUserPerformScene* scene : {&room, &empty}) {
        scene->bringIntoRange();
        scene->clips.resize(Perform::positions);
    }
    const KelvaroUserPerformScene merged = withChanges(empty, empty, room);
    // Applies the same change to a scene that has it already, which must leave the clips as they
    // are.
    if (withChanges(merged, empty, room).clips != merged.clips)
        throw std::logic_error("a change counts twice");
}

void readAsMessage(const std::string& bytes) {
    KelvaroPerformSharePlayJsonMessage message;
    if (!fromJson(bytes, message)) return;
    checkWrittenAndRead(message);
    if (const auto scene = TryDeserializePerformScene(message.content)) checkWrittenAndRead(*scene);
    KelvaroCharacterSoundClipNote note;
    // The content is tried as a note as well as a scene. A lone note isn't brought into range but
    // skipped when outside it, and goes on as a clip of one.
    if (fromJson(message.content, note) && isInRange(note)) wholeNotesOf({{note}});
}

/// As the cloud's database and its functions hand it over.
void readAsCloudValue(const std::string& bytes) {
    // Nesting deeper than 30 isn't accepted, so hostile brackets can't exhaust the stack.
    const auto value = parseUntrustedJson(bytes, /*deepest=*/30);
    if (!value) return;
    if (const auto page = Gallery::Page::read(*value))
        for (const KelvaroUserPerformScene& scene : page->beats) checkWrittenAndRead(scene);

    MessageLog log(*value);
    const std::string heard = log.latest();
    if (log.textsSince("new") != log.textsSince("")) return;  // it is there already
    const MessageLog longer(log.with({"new", {"text"}}));
    // Whoever has heard everything up to `heard` must get exactly the one text added since.
    if (longer.textsSince(heard) != std::vector<std::string>{"text"})
        throw std::logic_error("a message gets lost");
    // Adding a batch under an id that is there already must not make the log longer.
    if (MessageLog(MessageLog(longer).with({"new", {"text"}})).batches.size() != longer.batches.size())
        throw std::logic_error("a message counts twice");
}

void readAsMachineSong(const std::string& bytes) {
    Machine::Tune tune;
    try {
        tune = Machine::importMidiEvents(bytes).tune;
    } catch (const MidiError&) {
        return;
    }
    // Written at a fixed tempo, so just the rhythm of each slot is compared below.
    const Machine::Tune again = Machine::importMidiEvents(Machine::writeTune(tune, {}, {.tempo = 60})).tune;
    for (int channel = 0; channel < Machine::channelCount; ++channel)
        for (int slot = 0; slot < Machine::slotCount; ++slot)
            if (again.channels[channel][slot].rhythm != tune.channels[channel][slot].rhythm)
                throw std::logic_error("a machine's song isn't read as it was written");
}

void readAsProfiles(const std::string& bytes) {
    std::vector<JUser> users;
    try {
        users = readProfiles(bytes);
    } catch (const Nrbf::Error&) {
        return;
    }
    // A few stand for all: each grows to fifty levels.
    if (users.size() > 3) users.resize(3);
    // Adds a result at the level each user has reached, so that what is written differs from what
    // was read.
    for (JUser& user : users) {
        user.noteResult(LevelKind::questions, user.getUserLevelProgress(LevelKind::questions), {1, 0, 1},
                        {1});
        user.getUserStarCount();
    }
    const std::string written = writeProfiles(users);
    if (writeProfiles(readProfiles(written)) != written)
        throw std::logic_error("profiles aren't read as they were written");
}

}  // namespace

// The first reader that throws ends the run, so the later ones don't see those bytes.
void readAnything(const std::string& bytes) {
    readAsPlayer(bytes);
    readAsIndex(bytes);
    readAsSong(bytes);
    readAsMachineSong(bytes);
    readAsProfiles(bytes);
    readAsPerformance(bytes);
    readAsRoom(bytes);
    readAsMessage(bytes);
    readAsCloudValue(bytes);
}

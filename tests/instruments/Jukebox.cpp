/*
 * Fills a list with the packaged songs and runs a player with the one that was chosen. `onStart`
 * connects the player's events, makes a button for each song and chooses the first; `choose` loads
 * a song and builds its track switches anew. From then on `onFrame` copies the player's state to
 * the labels, the position slider and the switches, while the sliders' operations carry changes
 * the other way.
 */
#include "tests/instruments/Jukebox.h"

#include <set>

#include "engine/assets/Assets.h"
#include "engine/graphics/shapes/RoundedBox.h"
#include "engine/midi/GeneralMidi.h"
#include "engine/midi/Midi.h"
#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/forms/Toggle.h"
#include "instruments/songs/PlainMidiAddon.h"

using namespace engine;
using namespace Kelvaro;

REGISTER(Jukebox);

namespace {

constexpr Color chosenColor{0.87f, 0.93f, 1}, plainColor{1, 1, 1};

std::string titleOf(const MidiSong& song) {
    // The first track is copied, because the file it belongs to is gone at the end of this line.
    const MidiTrack conductor = MidiFile::read(song.bytes()).tracks.at(0);
    const auto name = std::ranges::find(conductor, MidiMeta::TrackName, &MidiEvent::metaType);
    return name == conductor.end() ? song.name() : name->text;
}

// Fractions are cut, not rounded: 125.9 seconds give "2:05".
std::string minutes(double seconds) { return fmt::format("{}:{:02}", int(seconds) / 60, int(seconds) % 60); }

SceneObject& addRow(const std::string& form, SceneObject& list, const std::string& name,
                    const std::string& text) {
    SceneObject& row = Template::load("templates/forms/" + form + ".json")->make(&list);
    row.name = name;
    row.getBelow<Label>()->text = text;
    row.getBelow<Label>()->fontSize = 26;
    return row;
}

}  // namespace

std::vector<std::shared_ptr<MidiSong>> Jukebox::allSongs() {
    // A directory is listed in no particular order; the set sorts the names.
    std::set<std::string> files;
    for (const auto& entry : std::filesystem::directory_iterator(assets().folder() / "songs"))
        if (entry.path().extension() == ".bytes") files.insert(entry.path().filename());
    std::vector<std::shared_ptr<MidiSong>> songs;
    for (const std::string& file : files) songs.push_back(MidiSong::load("songs/" + file));
    return songs;
}

void Jukebox::onStart() {
    // When the song changes its tempo, the slider's value is put back, so the listener's choice
    // wins over the song's.
    player->OnTempoChange.connect(*this, [this](float) { changeTempo(); });
    player->OnSentence.connect(*this, [this](const SentenceText& sentence) { lyrics->text = sentence.text; });
    player->OnStop.connect(*this, [this] { lyrics->text.clear(); });
    const auto songs = allSongs();
    for (const auto& song : songs) addSongButton(song);
    // Comes after the buttons, since `choose` colours them. There has to be at least one song.
    choose(songs.front());
}

void Jukebox::addSongButton(const std::shared_ptr<MidiSong>& song) {
    SceneObject& button = addRow("SecondaryButton", *songList, song->name(), titleOf(*song));
    // The lambda shares ownership of the song, so it lives as long as the button may ask for it.
    button.get<Button>()->onClick.connect(*this, [this, song] { choose(song); });
}

void Jukebox::choose(const std::shared_ptr<MidiSong>& song) {
    // Goes first: the bars, tracks and instruments asked for below are those of the new song.
    player->Initialize(song);
    title->text = titleOf(*song);
    // `tempo()` is a reference to the slider's value, so this moves the slider to the song's first
    // tempo.
    tempo() = player->bars().front().tempo;
    for (const auto& button : songList->children())
        button->get<RoundedBox>()->color = button->name == song->name() ? chosenColor : plainColor;
    trackList->clear();
    // Track 0 is the conductor's and gets no switch.
    for (int trackNr = 1; player->IsValidTrackNr(trackNr); ++trackNr) addTrackSwitch(trackNr);
}

void Jukebox::addTrackSwitch(int trackNr) {
    const std::string instrument(GeneralMidi::programName(player->instrumentTrack[trackNr]));
    SceneObject& row = addRow("SwitchRow", *trackList, fmt::format("track{}", trackNr), instrument);
    row.get<Toggle>()->onValueChanged.connect(*this, [this, trackNr](bool isOn) { setHeard(trackNr, isOn); });
}

void Jukebox::setHeard(int trackNr, bool isHeard) {
    player->SetMuteTrackStatus(trackNr, !isHeard);
    if (isHeard) return;
    const auto& addon = *player->object().getBelow<PlainMidiAddon>();
    // Muting is followed by silencing the channel, so that notes already sounding stop too. The
    // channel is found from the track's first event, so the track can't be empty.
    midi().out.channelSoundOff(addon.channelOf(trackNr, player->tracks()[trackNr].front()));
}

void Jukebox::onFrame() {
    position() = float(player->ticks / player->totalTicks);
    // Shows bar 1 while the player's bar is still below that.
    positionRow->getBelow<Label>()->text = fmt::format("{} of {}  ·  bar {}", minutes(player->time),
                                                       minutes(player->duration()), std::max(player->bar, 1));
    speedRow->getBelow<Label>()->text = fmt::format("Speed × {:.2f}", speed());
    tempoRow->getBelow<Label>()->text = fmt::format("Tempo {:.0f}", tempo());
    // Rows count from 0 and tracks from 1, so row 0 shows track 1. As this is set on each frame, a
    // switch always falls back to what the player really does.
    for (int row = 0; row < trackList->childCount(); ++row)
        trackList->child(row)->get<Toggle>()->isOn = !player->muteTrack[row + 1];
}

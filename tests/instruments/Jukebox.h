#pragma once

#include "engine/text/Label.h"
#include "engine/ui/forms/Slider.h"
#include "instruments/songs/MidiSeqKaraokeScript.h"

/// Plays every packaged song, with all the controls that a song player has. Its scene is Jukebox.json.
class Jukebox : public engine::Component {
public:
    engine::Ref<Kelvaro::MidiSeqKaraokeScript> player;
    engine::Ref<engine::SceneObject> songList, trackList;
    engine::Ref<engine::Label> title, lyrics;
    engine::Ref<engine::SceneObject> positionRow, speedRow, tempoRow;

    /// In the order of their names.
    static std::vector<std::shared_ptr<engine::MidiSong>> allSongs();

    // What the sliders say.
    float& position() const { return positionRow->getBelow<engine::Slider>()->value; }
    float& speed() const { return speedRow->getBelow<engine::Slider>()->value; }
    float& tempo() const { return tempoRow->getBelow<engine::Slider>()->value; }

    void seek() { player->SetBarFromTicks(position() * (player->totalTicks - 1), false, false); }
    void changeSpeed() { player->SetSpeed(speed()); }
    void changeTempo() { player->tempo = tempo(); }

    void onStart() override;
    void onFrame() override;

    FIELDS(player, songList, trackList, title, lyrics, positionRow, speedRow, tempoRow)
    OPERATIONS(seek, changeSpeed, changeTempo)

private:
    void addSongButton(const std::shared_ptr<engine::MidiSong>& song);
    void choose(const std::shared_ptr<engine::MidiSong>& song);
    void addTrackSwitch(int trackNr);
    void setHeard(int trackNr, bool isHeard);
};

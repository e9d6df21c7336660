/*
 * Turns key presses into calls on the piano game beside it: moving between pieces, switching
 * views, colouring notes, and loading levels or a song. Keys are read each frame, and only while
 * the game has both a run and a notation. Loading a song checks both of its files before it
 * touches the run in progress.
 */
#include "spare/PianoDeveloperKeys.h"

#include <algorithm>
#include <cmath>
#include <filesystem>

#include "engine/core/Log.h"
#include "engine/input/Input.h"

using namespace engine;

namespace Kelvaro::SkillGame {

REGISTER(PianoDeveloperKeys);

namespace {

// Each channel is the same wave, shifted by a third of the circle and cut to 0 to 1. Hue 0 gives
// (1, 0, 0), and hue 1/3 gives (0, 1, 0).
Color colorOfHue(float hue) {
    const auto part = [&](float shift) {
        return std::clamp(std::abs(std::fmod(6 * hue + shift, 6.f) - 3) - 1, 0.f, 1.f);
    };
    return {part(0), part(4), part(2), 1};
}

void paintRainbow(const Notation::NotationController& view) {
    const std::vector<Notation::Note*> notes = view.notationData().FindNoteList();
    for (int i = 0; Notation::Note * note : notes) {
        // Runs from 0 up to 2 and is folded below, so hues climb and come back without a jump. The
        // third of 8 notes at time 1 has 0.25 + 0.5 = 0.75, and a turn of 1.5 gives hue 0.5.
        const double turn = std::fmod(double(i++) / double(notes.size()) + 0.5 * Time::now, 2);
        note->setSelected(false);
        note->color = colorOfHue(float(1 - std::abs(turn - 1)));
        // Notes without a piano key, or whose key has no image, are coloured alone.
        if (Ref<Image> key; note->pianoKey() && note->pianoKey()->TryGetComponentUIImage(key))
            key->color = note->color;
    }
}

}  // namespace

void PianoDeveloperKeys::onFrame() {
    using Notation::Note;
    SkillGameManagerPiano& game = *get<SkillGameManagerPiano>();
    if (!game.pianoRun || !game.mainNotationController) return;
    Notation::NotationController& view = *game.mainNotationController;
    const auto pressed = [](const std::string& key) { return input().wasKeyPressed(key); };
    if (pressed("left")) game.FinishedPlayingAllNotes(-1);
    if (pressed("right")) game.FinishedPlayingAllNotes(1);
    if (pressed("space")) game.ReplaySection();
    if (pressed("p")) view.useDummyPosition = !view.useDummyPosition;
    if (pressed("v")) view.showDebugColors = !view.showDebugColors;
    if (pressed("n")) view.ModifyAllNotes([](Note& note) { note.setSelected(!note.isSelected()); });
    if (pressed("t")) view.ModifyAllNotes([](Note& note) { note.setSelected(note.noteName == "A"); });
    if (pressed("r")) paintRainbow(view);
    if (pressed("k")) playKaraokeSong(game);
    // With three levels only 0 to 2 respond, which also keeps `goToLevel` within the list.
    for (int digit = 0; digit < 10 && digit < std::ssize(levels); ++digit)
        if (pressed(std::to_string(digit))) goToLevel(game, digit);
}

void PianoDeveloperKeys::goToLevel(SkillGameManagerPiano& game, int digit) const {
    logInfo("Go to level {0}", digit);
    const std::filesystem::path level = levels[digit];
    // "a/b/c" is split into the folder "a/b" and the name "c".
    game.loadPieces(level.parent_path(), level.filename());
    game.startNewSkillGameRound();
}

void PianoDeveloperKeys::playKaraokeSong(SkillGameManagerPiano& game) const {
    const auto song = MidiSong::load(karaokeSong + ".bytes");
    const auto page = TextAsset::load(karaokeSong + ".svg.txt");
    // Both checks come before the run is ended, so a missing file leaves the present game going.
    if (!song) return logInfo("Unable loading new midi");
    if (!page) return logInfo("Unable loading new svg");
    logInfo("Midi file: {0}", song->bytes().size());
    logInfo("Svg file: {0}", page->text().size());
    game.pianoRun->end();
    // The old song's notes are silenced before the player is given the new one.
    game.mainMidiSeqKaraokeScript->cleanUpMidi();
    game.mainMidiSeqKaraokeScript->Initialize(song);
    game.mainNotationController->setSvgFile(page);
}

}  // namespace Kelvaro::SkillGame

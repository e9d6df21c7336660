/*
 * Maps notes to keys and moves, resizes and slides the keyboard that holds them. onCreate fills
 * pianoKeyScripts by index, and every lookup by note subtracts the current pianoOffset, so
 * shifting the octave gives the same keys other notes without touching the map. Highlights and
 * enabling go through those lookups to the keys, which paint themselves. Questions about the game
 * are passed to the IPianoGame on skillGameManager, if there is one.
 */
#include "instruments/keyboard/PianoScript.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/Tween.h"
#include "engine/core/Log.h"
#include "engine/midi/Midi.h"
#include "engine/midi/MidiIn.h"
#include "engine/scene/World.h"
#include "engine/ui/Box.h"
#include "instruments/songs/Musician.h"

using namespace engine;

namespace Kelvaro {

REGISTER(PianoScript);

namespace {
constexpr int octave = 12, lowestOffset = 36, highestOffset = 84;
}

void PianoScript::onCreate() {
    // These three remember how the scene was set up, before sliding or shifting changes it;
    // slideTo and resetOffset rely on them.
    startPositionY = get<Box>()->position.y;
    stoodOnScreen_ = pianoOnScreen;
    pianoOffsetDefault = pianoOffset;
    for (const Part& part : pianoKeys) {
        PianoKeyScript& key = *part->get<PianoKeyScript>();
        // Set before the setup, so that the key takes this keyboard rather than searching above
        // itself.
        key.pianoScript = this;
        key.SetupPianoKey();
        // Setup has just worked out noteKey; of two keys with the same index the later one stays
        // in the map.
        pianoKeyScripts[key.noteKey] = &key;
    }
    if (auto* keyboards = world().find<MidiIn>(); keyboards && !kelvaroPerform)
        keyboards->onMessage.connect(*this, [this](ShortMessage message) { takeFromMidiKeyboard(message); });
    // A piano, whatever the scene before has left there, and loaded before the first finger comes.
    midi().out.programChange(0, 0);
}

void PianoScript::setPianoState(PianoState state) {
    // Stored before the event, because the keys read pianoState() when they hear it.
    pianoState_ = state;
    PianoStateChange();
}

// Keys

PianoKeyScript* PianoScript::getPianoKeyByNoteNr(int index) const {
    const auto found = pianoKeyScripts.find(index);
    return found == pianoKeyScripts.end() ? nullptr : found->second.get();
}

PianoKeyScript* PianoScript::GetPianoKeyScriptByPitch(int note) const {
    // With an offset of 48, note 60 is index 12.
    PianoKeyScript* key = getPianoKeyByNoteNr(note - pianoOffset);
    if (!key && useLog) logWarning("Could not find pianoscript for pitch: {0}", note);
    return key;
}

void PianoScript::SetPianoKeyPressedByNoteNr(int index, bool isDown) {
    if (auto* key = getPianoKeyByNoteNr(index)) key->setPressed(isDown);
}

void PianoScript::highlight(int note, bool isOn) {
    if (auto* key = GetPianoKeyScriptByPitch(note)) key->SetHighlight(isOn, 0);
}

void PianoScript::deHighlightAllPianoNotes() {
    for (const auto& [index, key] : pianoKeyScripts) {
        // All ids go first, since SetHighlight would remove only id 0 and leave the others in the
        // set.
        key->ResetHighlightIDs();
        key->SetHighlight(false, 0);
    }
}

void PianoScript::setKeys(const UsedNotes& notes, PianoKeyScript::KeyState state) {
    for (const auto& [note, count] : notes)
        if (auto* key = GetPianoKeyScriptByPitch(note); key && count > 0) key->SetKeyState(state);
}

void PianoScript::setAllKeys(PianoKeyScript::KeyState state) {
    for (const auto& [index, key] : pianoKeyScripts) key->SetKeyState(state);
}

// Octaves and ranges

void PianoScript::offSetUp() {
    // The bound is tested before the step, so the limits hold for offsets that are whole octaves
    // from 36, such as 60, 72 and 84.
    if (pianoOffset < highestOffset) pianoOffset += octave;
    showRange();
}

void PianoScript::offSetDown() {
    if (pianoOffset > lowestOffset) pianoOffset -= octave;
    showRange();
}

void PianoScript::setOffset(int offset) {
    pianoOffset = offset;
    showRange();
}

void PianoScript::showRange() {
    const auto show = [](const Ref<Label>& label, int note, bool isShown) {
        if (!label) return;
        label->text = std::to_string(note);
        label->object().setActive(isShown);
    };
    // Each label disappears at the limit on its side, where the offset can't be stepped further.
    // An offset of 60 with 24 keys shows 60 and 83.
    show(textLeft, pianoOffset, pianoOffset != lowestOffset);
    show(textRight, getPianoOffsetUpper(), pianoOffset != highestOffset);
}

void PianoScript::adjustOffsetToRange(const SharedUtil::RangeInt& range) {
    constexpr int middleC = 60;
    // Both ends count: 60 to 72 fits, 59 to 72 doesn't.
    const bool fits = range.Minimum >= middleC && range.Maximum <= middleC + octave;
    const bool isSmall = fits && smallKeyboardAllowed && !rhythmDrumActive;
    // Acts only on a change. Setting up twice would measure the widened keys and overwrite the
    // saved edges with 0 and 1, and leaving could no longer restore the anchors.
    if (isSmall != smallKeyboardInUse) isSmall ? SetupSmallKeyboard() : leaveSmallKeyboard();
    adjustKeyboardToRange(range);
}

void PianoScript::SetupSmallKeyboard() {
    float left = 1, right = 0;
    for (const Part& key : pianoKeys_Small) {
        left = std::min(left, key->get<Box>()->anchorMin.x);
        right = std::max(right, key->get<Box>()->anchorMax.x);
    }
    for (const Part& key : pianoKeys) key->setActive(std::ranges::count(pianoKeys_Small, key) > 0);
    smallKeyboardEdges_ = {left, right};
    // Stretches the keys' span to 0 to 1: with edges 0.25 and 0.75, an anchor at 0.375 moves to
    // 0.25.
    placeSmallKeys([&](float x) { return (x - left) / (right - left); });
    smallKeyboardInUse = true;
}

void PianoScript::leaveSmallKeyboard() {
    // The inverse of the setup, from the saved edges: 0.25 goes back to 0.375.
    placeSmallKeys([&](float x) { return std::lerp(smallKeyboardEdges_.x, smallKeyboardEdges_.y, x); });
    for (const Part& key : pianoKeys) key->show();
    smallKeyboardInUse = false;
}

void PianoScript::placeSmallKeys(const std::function<float(float)>& place) {
    for (const Part& key : pianoKeys_Small)
        for (Vec2* anchor : {&key->get<Box>()->anchorMin, &key->get<Box>()->anchorMax})
            anchor->x = place(anchor->x);
}

// Sliding

void PianoScript::showPianoKeyboardOnScreen() {
    if (!pianoOnScreen) slideTo(true);
}

void PianoScript::hidePianoKeyboardOffScreen() {
    for (Musician* musician : world().findAll<Musician>()) musician->characterIsSelected = false;
    slideTo(false);
}

void PianoScript::slideTo(bool isOnScreen) {
    const Box& box = *get<Box>();
    const float way = 0.95f * box.area().size.y;
    // The start position is the upper one only if the keyboard began on screen. With a height of
    // 200 the way is 190: begun hidden at -100 it rises to 90, begun shown at 0 it sinks to -190.
    const float up = stoodOnScreen_ ? startPositionY : startPositionY + way;
    tween(*this).moveToAnchored({box.position.x, isOnScreen ? up : up - way}, 1);
    // Changes at once, while the slide is still under way, so openClosePiano can turn it round
    // midway.
    pianoOnScreen = isOnScreen;
}

// The game

IPianoGame* PianoScript::skillGameManagerPiano() const {
    return skillGameManager ? skillGameManager->get<IPianoGame>() : nullptr;
}

bool PianoScript::IsClapGame() { return skillGameManagerPiano() && skillGameManagerPiano()->IsClapGame(); }

bool PianoScript::IsKaraokeGame() {
    return skillGameManagerPiano() && skillGameManagerPiano()->IsKaraokeGame();
}

int PianoScript::getNextPianoNoteToPlay() const {
    return skillGameManagerPiano() ? skillGameManagerPiano()->getNextPianoNoteToPlay() : 0;
}

std::optional<NoteToPlay> PianoScript::FindNextPianoNoteAsNoteToPlay() const {
    return skillGameManagerPiano() ? skillGameManagerPiano()->FindNextPianoNoteAsNoteToPlay() : std::nullopt;
}

void PianoScript::MidiOutMonitorNoteOn(int note, int volume, int channel) {
    if (pianoSkillGame && skillGameManagerPiano())
        skillGameManagerPiano()->MidiOutMonitorNoteOn(note, volume, channel);
}

void PianoScript::MidiOutMonitorNoteOff(int note, int volume, int channel) {
    // Outside a game the end of a note only takes its highlight away; in a game the game decides.
    if (!pianoSkillGame)
        deHighlightPianoNote(note);
    else if (IPianoGame* game = skillGameManagerPiano())
        game->MidiOutMonitorNoteOff(note, volume, channel);
}

void PianoScript::onFrame() {
    // Listeners get the held key, or null when nothing is pressed; while isPressed is set without
    // a key they hear nothing.
    if (pianoSkillGame && (!isPressed || pressedPianoKeyScript))
        onHeldKey(isPressed ? pressedPianoKeyScript.get() : nullptr);
}

}  // namespace Kelvaro

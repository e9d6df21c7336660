/*
 * Colours the finger places below the component. The Show methods come down to a test handed to
 * light(), and the places that pass it take activeNote. Lighting adds up, since nothing goes dark
 * until clearNotes() runs, so a caller that wants one chord alone has to clear first.
 */
#include "instruments/monitors/GuitarNoteHighlighter.h"

#include <algorithm>

using namespace engine;

namespace Kelvaro {

REGISTER(GuitarNote);
REGISTER(GuitarNoteHighlighter);

namespace {

const GuitarChord& findChord(GuitarChord::chordName name) {
    using enum GuitarNote::noteHeight;
    using enum GuitarChord::chordName;
    // Each row runs from string 1 to string 6, because ShowChord() numbers the strings by
    // position.
    static constexpr GuitarChord chords[]{{E, {e2, b2, e3, gs3, b3, e4}},
                                          {F, {f2, c2, f3, a3, c3, f4}},
                                          {FS, {fs2, cs2, fs3, as3, cs3, fs4}},
                                          {G, {g2, b2, d2, g3, b3, g4}}};
    const auto found = std::ranges::find(chords, name, &GuitarChord::currentChord);
    return found == std::end(chords) ? chords[0] : *found;
}

}  // namespace

void GuitarNoteHighlighter::onCreate() {
    // Inactive places are gathered too, as the list is built only here.
    for (GuitarNote* place : object().getAll<GuitarNote>(/*inactiveToo=*/true))
        fingerPlacements.emplace_back(place);
    clearNotes();
}

void GuitarNoteHighlighter::ShowChord(GuitarChord::chordName name) {
    const GuitarChord& chord = findChord(name);
    for (int guitarString = 1; const auto height : chord.chordNote) ShowSingleNote(height, guitarString++);
    // The label names the chord that was found, not the one asked for: A has no row, so E is both
    // lit and written.
    if (chordLabel) chordLabel->text = EnumNames<GuitarChord::chordName>::of(chord.currentChord);
}

void GuitarNoteHighlighter::ShowSingleNote(GuitarNote::noteHeight height, int guitarString) {
    light([=](const GuitarNote& place) {
        return place.height == height && place.guitarString == guitarString;
    });
}

void GuitarNoteHighlighter::ShowNote(GuitarNote::notes note) {
    // Height 20, c3, gives 20 % 12 = 8, which is C, and so does c2 with 8.
    light([=](const GuitarNote& place) { return place.note() == note; });
}

void GuitarNoteHighlighter::ShowNoteInRange(GuitarNote::noteHeight height) {
    light([=](const GuitarNote& place) { return place.height == height; });
}

void GuitarNoteHighlighter::light(const std::function<bool(const GuitarNote&)>& isMeant) {
    for (const auto& place : fingerPlacements)
        if (isMeant(*place)) place->get<Drawable>()->color = activeNote;
}

void GuitarNoteHighlighter::clearNotes() {
    for (const auto& place : fingerPlacements) place->get<Drawable>()->color = {0, 0, 0, 0};
}

}  // namespace Kelvaro

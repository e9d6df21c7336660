/*
 * Helps to look into a loaded notation: one function lights the notes of a MIDI event and frames a
 * measure, the other logs the distances between bar lines. Both work through the controller's
 * notation data; the second changes nothing in it.
 */
#include "playalong/debug/NotationDebug.h"

#include <cmath>
#include <numeric>

#include "engine/core/Log.h"
#include "playalong/NotationController.h"

namespace Kelvaro::Notation::NotationDebug {

void HighlightByMidiEvent(const NotationController& controller, int nr) {
    const Note* lit = nullptr;
    controller.ModifyAllNotes([&](Note& note) {
        // This is set on notes that don't match as well, so those lit by an earlier call go dark.
        // If none matches, the measure frames stay as they were.
        note.setHighlight(note.midiEventNoteOnNr == nr);
        if (note.highlight()) lit = &note;
    });
    if (!lit) return;
    for (Measure* measure : controller.notationData().FindMeasureList())
        measure->node()->debug().showBoundary = measure == lit->getMeasure();
}

void TimingQualityCheck(const NotationController& controller) {
    const std::vector<BarLineAttr*> lines = controller.notationData().FindBarLineAttrList();
    // The closing bar line is a double one, and stands apart.
    std::vector<double> gaps;
    // Five lines give three gaps, as the one before the closing line is left out. Fewer than three
    // lines give none.
    for (std::size_t i = 0; i + 2 < lines.size(); ++i) {
        gaps.push_back(lines[i + 1]->FindBounds().center.x - lines[i]->FindBounds().center.x);
        engine::logInfo("DiffX: {0}", gaps.back());
    }
    if (gaps.empty()) return;
    const double mean = std::reduce(gaps.begin(), gaps.end()) / double(gaps.size());
    double squares = 0;
    for (const double gap : gaps) squares += (gap - mean) * (gap - mean);
    const double deviation = std::sqrt(squares / double(gaps.size()));
    engine::logInfo("Average: {0}", mean);
    engine::logInfo("StdDev: {0}", deviation);
    for (const double gap : gaps) {
        engine::logInfo("avgPerc: {0}", gap * 100 / mean);
        engine::logInfo("stdDevPerc: {0}", gap * 100 / deviation);
    }
}

}  // namespace Kelvaro::Notation::NotationDebug

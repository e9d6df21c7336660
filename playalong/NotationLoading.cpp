/*
 * Takes a score from its file to a page that is laid out and timed. An XML score is first engraved
 * in the background, while an SVG page goes straight to the build. The setters only note what is
 * wanted; `goOnLoading` takes a finished engraving, which becomes `svgFile`, and builds the page
 * that is due. A new file clears away the page before it, and a failure ends in `onRefused`.
 */
#include <chrono>

#include "engine/core/Log.h"
#include "engine/tasks/Tasks.h"
#include "notation/NotationHelper.h"
#include "notation/building/MusicSymbols.h"
#include "notation/building/NotationBuilder.h"
#include "playalong/NotationController.h"

namespace Kelvaro::Notation {

void NotationController::setSvgFile(std::shared_ptr<TextAsset> page) {
    // `beginLoad` comes before the move, as it logs the path of the file still held and clears
    // `isBuildDue_`. Null is allowed: the old page goes and no build is due.
    beginLoad(page);
    svgFile = std::move(page);
    isBuildDue_ = bool(svgFile);
}

void NotationController::setXmlFile(std::shared_ptr<TextAsset> score) {
    if (!score) return;
    beginLoad(score);
    xmlFile = std::move(score);
    InitXML();
}

/// Has it engraved off the frame; `takeEngraving` makes the page `svgFile`.
void NotationController::InitXML() {
    EngravingOrder order{.score = xmlFile->text(),
                         .useXmlRhythmPercussionFix = useXmlRhythmPercussionFix,
                         .useMeiRhythmPercussionFix = useMeiRhythmPercussionFix};
    if (verovioOptions) order.options = verovioOptions->options;
    engraving_ = engine::inBackground([order = std::move(order)] { return engrave(order); });
}

/// The latest wish holds.
void NotationController::beginLoad(const std::shared_ptr<TextAsset>& next) {
    if (isLoading() && next)
        engine::logError("Notation: {0} was still loading, and is given up for {1}",
                         (engraving_ ? xmlFile : svgFile)->path(), next->path());
    isBuildDue_ = false;
    engraving_.reset();
    cleanUp();
}

void NotationController::cleanUp() {
    loaded = false;
    clearTimeNodes();
    ResetTrackEventNoteCache();
    ResetBarLineBounds();
    // `scrollPanel` was found below `panel`, whose children are destroyed next, so the pointer is
    // dropped first.
    fixedPanel = nullptr;
    scrollPanel = nullptr;
    if (panel) DestroyAllChilds(*panel);
}

void NotationController::goOnLoading() {
    // `takeEngraving` sets `isBuildDue_` through `setSvgFile`, so an engraved page is built in
    // this same call. The flag is down before `InitSVG` starts, so a refused page isn't tried
    // again.
    if (engraving_ && engraving_->isFinished()) takeEngraving();
    if (std::exchange(isBuildDue_, false)) InitSVG();
}

void NotationController::takeEngraving() try {
    // The task is taken out before its result is asked for: should that throw, `engraving_` is
    // already empty and the failure is reported once.
    const engine::Task<Engraving> finished = *std::exchange(engraving_, std::nullopt);
    timemapData = std::move(finished.result().timemap);
    engine::logInfo("Notation: {0} is engraved with {1}", xmlFile->path(), finished.result().options);
    setSvgFile(TextAsset::of(xmlFile->path(), std::move(finished.result().svg)));
} catch (const std::exception& error) {
    engine::logError("Notation: {0} can't be engraved: {1}", xmlFile->path(), error.what());
    onRefused(xmlFile->path() + ": " + error.what());
}

void NotationController::InitSVG() {
    using namespace std::chrono;
    const auto start = steady_clock::now();
    const auto logTime = [&](const char* when) {
        loadingTimeMS = duration_cast<milliseconds>(steady_clock::now() - start).count();
        engine::logInfo("Loading Notation ({0}) MS: {1}", when, loadingTimeMS);
    };
    // It is built and fitted within this frame, so nothing is seen of it before.
    panel->setActive(true);
    try {
        const std::string page = svgFile->text();
        MusicSymbols::learnFrom(page);
        NotationBuilder::ProcessSVGTest(NotationHelper::SimplifyVerovioSVGContent(page), panel.get());
        // A page without notes takes the same way out as a `NotationError` from the builder, and
        // `cleanUp` removes what was built so far.
        if (!panel->getBelow<NoteBase>()) throw NotationError("it has no notes");
    } catch (const NotationError& error) {
        engine::logError("Notation: {0} can't be shown: {1}", svgFile->path(), error.what());
        cleanUp();
        return onRefused(svgFile->path() + ": " + error.what());
    }
    logTime("before");
    OnAfterLoadingNotation();
    logTime("after");
}

void NotationController::OnAfterLoadingNotation() {
    loaded = true;
    // Linking precedes timing, since `InitTimingCurve` leaves out notes without a valid note-on
    // event.
    NotationHelper::linkNotationToMidi(0, midiSeqKaraokeScript.get(), this);
    InvalidateTiming();
    InitScrollPanel();
    layOut();
    InitNotationHitWindow();
    InitNotationFocusHitWindow();
    afterLoadingNotationDelegate();
}

}  // namespace Kelvaro::Notation

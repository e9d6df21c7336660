/*
 * Leads a list of items through states that fire events. The game calls `Next` when an item is
 * over; that stops the item and starts a routine which waits, moves the index on and plays again.
 * The list and its items each keep a state, so play, pause and stop reach the current item first
 * and then the list.
 */
#include "skillgames/answers/MidiPlaylist.h"

#include "engine/core/Log.h"

using namespace engine;

namespace Kelvaro {

REGISTER(MidiPlaylist);

void PlaylistState::setState(State next) {
    // The new state is stored before the events fire, so listeners already see it. Setting the
    // same state again fires nothing.
    const State before = std::exchange(pState, next);
    if (before == next) return;
    // The state before decides, not the method called: `Play` on a paused item fires `OnContinue`,
    // and `Continue` on a stopped one fires `OnPlay`.
    if (next == State::Playing) before == State::Pausing ? OnContinue() : OnPlay();
    if (next == State::Pausing) OnPause();
    if (next == State::Finished) OnFinished();
}

void PlaylistState::stopped() {
    // Fired before the state is cleared, so a listener can still see what was stopped.
    OnStop();
    pState = State::None;
}

void MidiPlaylistItem::Play() {
    logInfo("MidiPlaylistItem - Play");
    setState(State::Playing);
}

void MidiPlaylistItem::ResetEvents() {
    for (Event<>* event : {&OnPlay, &OnContinue, &OnStop, &OnPause}) event->clear();
}

MidiPlaylistItem& MidiPlaylist::AddMidiItem() {
    return *midiItems.emplace_back(std::make_unique<MidiPlaylistItem>());
}

int MidiPlaylist::GetNextMidiItemIndex() const {
    // From -1 this leads to item 0. After the last of three, index 2, it gives 0 in a loop and -1
    // otherwise.
    if (IsValidIndex(midiItemIndex + 1)) return midiItemIndex + 1;
    return loop && !midiItems.empty() ? 0 : -1;
}

int MidiPlaylist::NextMidiItemIndex() {
    if (!midiItems.empty()) midiItemIndex = GetNextMidiItemIndex();
    return midiItemIndex;
}

bool MidiPlaylist::SetPlayingItemNr(int nr) {
    logInfo("MidiPlaylist:  Request to play item: {0}", nr);
    if (IsValidIndex(nr)) midiItemIndex = nr;
    return IsValidIndex(nr);
}

bool MidiPlaylist::IsPlayingItemNr(int nr) const {
    return isUnderWay() && nr == midiItemIndex && IsValidIndex(nr) && midiItems[nr]->isUnderWay();
}

void MidiPlaylist::Play() {
    if (auto* item = GetCurrentMidiItem()) item->Play();
    setState(State::Playing);
}

void MidiPlaylist::Continue() {
    if (auto* item = GetCurrentMidiItem()) item->Continue();
    setState(State::Playing);
}

void MidiPlaylist::Pause() {
    if (auto* item = GetCurrentMidiItem()) item->Pause();
    setState(State::Pausing);
}

void MidiPlaylist::Stop() {
    if (auto* item = GetCurrentMidiItem()) item->Stop();
    // Ends a wait in `playNextAfter`, which would otherwise start the next item after the stop.
    stopRoutines();
    stopped();
}

void MidiPlaylist::Next() {
    // An item that has already reported itself finished is not under way, and so gets no `OnStop`
    // here.
    if (auto* item = GetCurrentMidiItem(); item && item->isUnderWay()) item->Stop();
    if (!IsLastMidiItem()) {
        if (playNext) run(playNextAfter(delayBetweenItems, /*startsLoop=*/false));
        return;
    }
    OnFinished();
    if (!loop) return;
    OnLoopFinished();
    run(playNextAfter(delayBetweenItems + delayBetweenLoop, /*startsLoop=*/true));
}

Routine MidiPlaylist::playNextAfter(float wait, bool startsLoop) {
    co_await seconds(wait);
    NextMidiItemIndex();
    // The index is back at the first item by now, but that item doesn't play yet.
    if (startsLoop) OnLoopStart();
    Play();
}

}  // namespace Kelvaro

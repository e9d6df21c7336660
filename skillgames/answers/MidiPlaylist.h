#pragma once

#include <memory>
#include <vector>

#include "engine/core/Event.h"
#include "engine/scene/Component.h"

namespace Kelvaro {

/// What a playlist and each of its items have: a state, and an event for each change of it.
class PlaylistState {
public:
    enum class State { None, PickUpBar, Playing, Pausing, Finished };

    engine::Event<> OnPlay, OnContinue, OnPause, OnFinished;
    engine::Event<> OnStop;  // whatever the state was

    State state() const { return pState; }
    bool isUnderWay() const { return pState == State::Playing || pState == State::Pausing; }

protected:
    void setState(State next);
    void stopped();

private:
    State pState = State::None;
};

/// Makes no sound: whoever adds it does so in its events.
class MidiPlaylistItem : public PlaylistState {
public:
    engine::Ref<engine::Object> obj;  // what it stands for

    /// None where it stands for nothing. Throws where that is something else.
    template <class T>
    T* CastTo() const {
        return obj ? &dynamic_cast<T&>(*obj) : nullptr;
    }

    void Play();
    void Continue() { setState(State::Playing); }
    void Pause() { setState(State::Pausing); }
    void Stop() { stopped(); }
    void Finished() { setState(State::Finished); }
    /// All but `OnFinished`.
    void ResetEvents();
};

/// Items that are played in turn, with a pause between them.
class MidiPlaylist : public engine::Component, public PlaylistState {
public:
    bool playNext = true;
    bool loop = true;
    float delayBetweenItems = 1;  // seconds
    float delayBetweenLoop = 1;   // further seconds before the first comes again
    engine::Event<> OnLoopStart, OnLoopFinished;

    MidiPlaylistItem& AddMidiItem();
    void ClearMidiItems() { midiItems.clear(); }
    int CountMidiItems() const { return int(midiItems.size()); }
    bool IsValidIndex(int index) const { return index >= 0 && index < CountMidiItems(); }
    /// None where there is no such item.
    MidiPlaylistItem* GetMidiItem(int index) const {
        return IsValidIndex(index) ? midiItems[index].get() : nullptr;
    }
    MidiPlaylistItem* GetCurrentMidiItem() const { return GetMidiItem(midiItemIndex); }

    /// -1 before the first.
    int GetMidiItemIndex() const { return midiItemIndex; }
    /// -1 where nothing follows.
    int GetNextMidiItemIndex() const;
    /// Moves there. Without items it stays where it is.
    int NextMidiItemIndex();
    bool IsFirstMidiItem() const { return midiItemIndex == 0; }
    bool IsLastMidiItem() const { return midiItemIndex + 1 == CountMidiItems(); }
    /// Only chooses it; false where there is no such item.
    bool SetPlayingItemNr(int nr);
    bool IsPlayingItemNr(int nr) const;

    void Play();
    void Continue();
    void Pause();
    /// An item that is waited for doesn't come.
    void Stop();
    /// For the game to call when the current item is over.
    void Next();

    FIELDS(playNext, loop, delayBetweenItems, delayBetweenLoop)

private:
    engine::Routine playNextAfter(float wait, bool startsLoop);

    std::vector<std::unique_ptr<MidiPlaylistItem>> midiItems;
    int midiItemIndex = -1;
};

}  // namespace Kelvaro

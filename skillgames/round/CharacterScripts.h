#pragma once

#include <vector>

#include "courses/musicians/CharacterScript.h"

namespace Kelvaro {

/// The musicians of a scene, whose songs start and stop together. The first is the main one.
class CharacterScripts : public engine::Component {
public:
    std::vector<engine::Ref<CharacterScript>> items;

    int Length() const { return int(items.size()); }
    /// Takes those that are shown and tagged "Character".
    void FindAndUpdate() { items = FindTaggedCharacterScripts(); }
    static std::vector<engine::Ref<CharacterScript>> FindTaggedCharacterScripts();
    /// None without musicians.
    CharacterScript* GetMainCharacterScript() const { return items.empty() ? nullptr : items.front().get(); }

    // Of those that are there and have one.
    std::vector<MidiSeqKaraokeScript*> players() const;
    std::vector<CharacterController2017*> rigs() const;

    /// From the start, each on its own instrument.
    void PlayAllCharactersMidi(bool repeatTrack);
    void ContinueAllCharactersMidi();
    void StopAllCharactersMidi();

    void onStart() override;
};

}  // namespace Kelvaro

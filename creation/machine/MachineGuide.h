#pragma once

#include "creation/machine/MusicMachine.h"
#include "shared/Narrator.h"
#include "shared/Reminder.h"

namespace Kelvaro {

/// Shows a child who can't read what to do: the machine plays, then a hand carries a note to a slot.
/// It gives up at the first touch.
class MachineGuide : public engine::Component {
public:
    engine::Ref<MusicMachine> musicMachine;
    engine::Ref<engine::SceneObject> hand, piece;
    engine::Ref<Narrator> narrator;
    std::shared_ptr<engine::AudioClip> advice;
    engine::Ref<Reminder> reminder;

    /// Says the advice again, but not over music.
    void remind();

    void onStart() override { run(guide()); }
    void onFrame() override;

    FIELDS(musicMachine, hand, piece, narrator, advice, reminder)
    OPERATIONS(remind)

private:
    engine::Routine guide();
};

}  // namespace Kelvaro

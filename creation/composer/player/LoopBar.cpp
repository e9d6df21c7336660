/*
 * Draws the current page of the loop as a bar: a fill for the time, a label with the page, and
 * markers for notes and beats. Fill and label follow the player's heard time in each frame. The
 * markers are laid out again only when the page, the selected position or the stage's revision
 * differs from what was last drawn.
 */
#include <fmt/format.h>

#include <cmath>

#include "creation/composer/board/KelvaroRhythmBoard.h"
#include "creation/composer/records/ClipNotes.h"
#include "creation/composer/stage/Kelvaromal.h"
#include "engine/scene/World.h"
#include "engine/ui/Box.h"
#include "instruments/keyboard/NoteColor.h"

using namespace engine;

namespace Kelvaro {

/// Shows how far the page has been played, its beats, and the selected musician's notes on it.
class LoopBar : public Component {
public:
    Ref<Kelvaromal> kelvaromal;
    Ref<Image> timerFillImage;
    Ref<Label> loopText;
    Ref<SceneObject> notePrefab, beatPrefab;  // hidden; their copies lie beside them

    void onFrame() override {
        const KelvaroPerformPlayer& player = *kelvaromal->kelvaroPerform;
        timerFillImage->fillAmount = float(std::fmod(player.heardTimer() / player.performTimerLoop, 1));
        loopText->text = fmt::format("{}/{}", player.heardPage(), player.availablePages);

        const Shown now{player.heardPage(), kelvaromal->selectedPosition(), kelvaromal->revision()};
        // The new state is stored before the updates run, because they read page and position from
        // `shown_`. Its page starts at 0, which no heard page equals, so the first frame draws.
        if (std::exchange(shown_, now) == now) return;
        updateNotesOnTimer();
        UpdateBeatsBarsOnTimer();
    }

    FIELDS(kelvaromal, timerFillImage, loopText, notePrefab, beatPrefab)

private:
    using Markers = std::vector<Ref<SceneObject>>;
    struct Shown {
        int page = 0, position = 0, revision = 0;
        bool operator==(const Shown&) const = default;
    };

    // Markers are made when more are needed and afterwards only hidden: with 5 there and a count
    // of 3, the last two are switched off and wait for reuse.
    static void resize(Markers& markers, std::size_t count, SceneObject& prefab) {
        while (markers.size() < count) markers.emplace_back(&world().copy(prefab));
        for (std::size_t index = 0; index < markers.size(); ++index) markers[index]->setActive(index < count);
    }

    void updateNotesOnTimer() {
        const int start = (shown_.page - 1) * pageLength;
        const CharacterScript* selected = kelvaromal->characterAt(shown_.position);
        auto notes = selected ? wholeNotesOf(selected->kelvaroUserSoundClip) : std::vector<ClipNote>();
        // A note belongs to the page on which it begins, so one that rings over from the page
        // before isn't drawn here.
        std::erase_if(notes,
                      [&](auto& note) { return note.on.t < start || note.on.t >= start + pageLength; });
        resize(notesOnTimer, notes.size(), *notePrefab);
        for (std::size_t index = 0; index < notes.size(); ++index) {
            const ClipNote& note = notes[index];
            // Pitch class 0 lies at 0.2 of the height and 11 at 0.8.
            const float height = 0.2f + 0.6f * float(pitchClassOf(note.on.m)) / 11;
            Box& box = *notesOnTimer[index]->get<Box>();
            box.anchorMin = {float(note.on.t - start) / pageLength, height};
            // On page 2, `start` is 800, so a note from 1000 to 1200 spans 0.25 to 0.5. One that
            // ends on a later page is cut at the right edge.
            box.anchorMax = {std::min(float(note.end() - start) / pageLength, 1.f), height};
            box.get<Graphic>()->color = colourOfNote(note.on.m);
        }
    }

    void UpdateBeatsBarsOnTimer() {
        const int beats = kelvaromal->kelvaroSequencerBoard->beats;
        // Only the lines between beats are drawn: 8 beats need 7, from 1/8 to 7/8.
        resize(beatNotesOnTimer, beats - 1, *beatPrefab);
        for (int beat = 1; beat < beats; ++beat) {
            Box& box = *beatNotesOnTimer[beat - 1]->get<Box>();
            box.anchorMin.x = box.anchorMax.x = float(beat) / float(beats);
        }
    }

    Shown shown_;
    Markers notesOnTimer, beatNotesOnTimer;
};

REGISTER(LoopBar);

}  // namespace Kelvaro

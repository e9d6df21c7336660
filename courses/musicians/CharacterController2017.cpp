/*
 * Turns musical events into clips and triggers on three animators, for body, hands and face. An
 * instrument is first mapped to a slot, and that one number picks the clip in each of the three
 * lists. Strokes are triggers on top of the clip that runs, while feelings start clips of their
 * own and may add a sound. onCreate has to run first, as it finds the animators; whichever is
 * missing stays null and is passed over.
 */
#include "courses/musicians/CharacterController2017.h"

#include <algorithm>

#include "courses/musicians/DrumKit.h"
#include "courses/outfit/Outfit.h"
#include "engine/audio/AudioSource.h"
#include "engine/graphics/Drawable.h"

using namespace engine;

namespace Kelvaro {

REGISTER(CharacterController2017);

namespace {

/// Its place in the lists of clips; beyond them where it has none.
std::size_t slotOf(KelvaroCharacterInstruments instrument) {
    using enum KelvaroCharacterInstruments;
    // The order is the contract with the clip lists: a clip for the flute has to be at place 4 in
    // each of them. A new instrument therefore goes at the end, or all later clips would shift.
    constexpr KelvaroCharacterInstruments slots[]{AcousticGuitarNylon,
                                                  OrchestralHarp,
                                                  Marimba,
                                                  ElectricBassPick,
                                                  Flute,
                                                  ElectricPiano1,
                                                  Violin,
                                                  AcousticGrandPiano,
                                                  Cello,
                                                  Trumpet,
                                                  Tuba,
                                                  AcousticBass,
                                                  FrenchHorn,
                                                  Banjo,
                                                  Clap,
                                                  snare,
                                                  bongo,
                                                  Clarinet,
                                                  Oboe,
                                                  Drums,
                                                  Electricguitar,
                                                  Violinbass};
    // Standard shares the place of Drums, 19. An instrument that isn't listed gives 22, the number
    // of slots, which callers have to check against their list.
    return std::size_t(std::ranges::find(slots, instrument == Standard ? Drums : instrument) - slots);
}

// The lists for body and face may be shorter than that for the hands; a place beyond their end
// isn't read.
std::string clipAt(const CharacterController2017::Clips& clips, std::size_t place) {
    return place < clips.size() ? clips[place] : "";
}

}  // namespace

void CharacterController2017::onCreate() {
    idleAnimator = get<Animator>();
    if (IKAnimator) handAnimator = IKAnimator->get<Animator>();
    if (faceAnimator) headAnimator = faceAnimator->get<Animator>();
}

// A missing animator or an empty clip name leaves the running clip alone, so a list may have gaps.
void CharacterController2017::start(const Ref<Animator>& animator, const std::string& clip) {
    if (animator && !clip.empty()) animator->playFromStart(clip);
}

// Playing

void CharacterController2017::ChangeInstrument(KelvaroCharacterInstruments instrument) {
    const std::size_t slot = slotOf(instrument);
    // The hands' list decides whether an instrument can be held. This return comes before any
    // change, so body, face and drumsOn stay in step with the former one.
    if (slot >= instrumentPlayAnimations.size()) return;
    start(handAnimator, instrumentPlayAnimations[slot]);
    start(idleAnimator, clipAt(bodyAnimations, slot));
    start(headAnimator, clipAt(faceAnimations, slot));
    // Compares slots rather than instruments, so that Standard counts as the kit too.
    drumsOn = slot == slotOf(KelvaroCharacterInstruments::Drums);
}

void CharacterController2017::Play(int noteNr) {
    if (headAnimator) headAnimator->trigger("play");
    if (!handAnimator) return;
    handAnimator->trigger("play");
    // The drum's own trigger comes in addition to the common one, and only at the kit; elsewhere
    // the same number may just be a note.
    if (const Drum* drum = findDrum(noteNr); drum && drumsOn)
        handAnimator->trigger(std::string(drum->trigger));
}

void CharacterController2017::highlightDrum(int noteNr) {
    constexpr float faint = 33 / 255.f;
    const Drum* drum = findDrum(noteNr);
    for (Drawable* part : object().getAll<Drawable>(/*inactiveToo=*/true)) {
        const std::string& name = part->object().name;
        if (!name.starts_with("drums_")) continue;
        // Names are compared by their beginning, so one drum can consist of several parts. Without
        // a known drum every part of the kit turns faint, at an alpha of about 0.13.
        part->color.a = drum && !drum->name.empty() && name.starts_with(drum->name) ? 1 : faint;
    }
}

// Feelings

void CharacterController2017::react(const Clips& clips, const Sound& clip) {
    // All or nothing: if one animator is missing, neither a clip nor the sound starts. The lists
    // hold body, hands and face in this order.
    if (!idleAnimator || !handAnimator || !headAnimator) return;
    start(idleAnimator, clipAt(clips, 0));
    start(handAnimator, clipAt(clips, 1));
    start(headAnimator, clipAt(clips, 2));
    sound(clip);
}

void CharacterController2017::respond(const std::string& face, const Sound& clip) {
    // Unlike in react, the sound comes even where there is no face to move.
    start(headAnimator, face);
    sound(clip);
}

void CharacterController2017::playExtraAnimationJump() {
    // The face keeps its clip, since the list has places for body and hands only.
    start(idleAnimator, clipAt(extraAnimationJump, 0));
    start(handAnimator, clipAt(extraAnimationJump, 1));
}

void CharacterController2017::sound(const Sound& clip) {
    if (auto* source = get<AudioSource>(); source && clip) source->playOnce(clip);
}

// What it wears

void CharacterController2017::changeAccessorie(int catagoryNr, int itemNr, bool playAudio) {
    if (auto* outfit = object().getBelow<Outfit>(true))
        outfit->changeAccessorie(catagoryNr, itemNr, playAudio);
}

void CharacterController2017::setupAccessories(bool playAudio) {
    if (auto* outfit = object().getBelow<Outfit>(true)) outfit->setupAccessories(playAudio);
}

}  // namespace Kelvaro

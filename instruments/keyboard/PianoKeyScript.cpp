/*
 * Finds a key's index from its object's name and turns fingers, presses and highlights into sound
 * and look. A finger reaches the keyboard's playPianoNote and stopPianoNote with that index, while
 * setPressed is a separate state that only changes how the key looks and is timed. Presses,
 * highlights and changes of the keyboard's state all end in SetKeyState, which repaints from
 * keyState, isPressed_ and highlighted_. SetupPianoKey has to come first, as it finds the
 * keyboard, the image and the index.
 */
#include "instruments/keyboard/PianoKeyScript.h"

#include <algorithm>

#include "app/localization/LocalizationManager.h"
#include "app/localization/NoteNames.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/input/PointerEvent.h"
#include "engine/ui/Box.h"
#include "instruments/keyboard/PianoScript.h"

using namespace engine;

namespace Kelvaro {

REGISTER(PianoKeyScript);

namespace {

constexpr std::string_view namePrefix = "Note";

// Builds the name of each key in turn and compares, so the spelling must match exactly, blank
// included. Adding 12 keeps the remainder and the octave from going negative: -7 gives 5 and 0,
// "NoteF0", and 0 gives 0 and 1, "NoteC1".
int noteKeyOf(const std::string& name) {
    constexpr int lowest = -7, highest = 23;
    constexpr const char* spellings[]{"C",
                                      "{piano_note_c_sharp} {piano_note_d_flat}",
                                      "D",
                                      "{piano_note_d_sharp} {piano_note_e_flat}",
                                      "E",
                                      "F",
                                      "{piano_note_f_sharp} {piano_note_g_flat}",
                                      "G",
                                      "{piano_note_g_sharp} {piano_note_a_flat}",
                                      "A",
                                      "{piano_note_a_sharp} {piano_note_b_flat}",
                                      "B"};
    for (int key = lowest; key <= highest; ++key)
        if (name == fmt::format("{}{}{}", namePrefix, spellings[(key + 12) % 12], (key + 12) / 12))
            return key;
    return -1;
}

// Walks from corner 1 to corner 2 of the object's box, which it must have; a share outside 0 to 1
// ends at the nearer corner.
Vec3 pointOnTopOf(const SceneObject& object, float share) {
    const auto corners = object.get<Box>()->worldCorners();
    return glm::mix(corners[1], corners[2], std::clamp(share, 0.f, 1.f));
}

}  // namespace

// Setting up

void PianoKeyScript::SetupPianoKey() {
    // Both onCreate and the keyboard call this; a second pass would connect the handler below
    // twice.
    if (std::exchange(hasSetupPianoKey, true)) return;
    if (!pianoScript) pianoScript = object().getAbove<PianoScript>();
    // The key's own state stays as it is; setting it again makes takesHits follow the keyboard's
    // new state.
    if (pianoScript) pianoScript->PianoStateChange.connect(*this, [this] { SetKeyState(keyState); });
    noteKeyImage = get<Image>();
    noteKey = noteKeyOf(object().name);
}

void PianoKeyScript::onStart() {
    SetShowLedLight(false);
    if (!m_text) return;
    m_text->text = GetSimpleNoteName();
    if (const auto& texts = LocalizationManager::instance) m_text->font = texts->getOverwriteFont();
}

std::string PianoKeyScript::GetSimpleNoteName() const {
    const std::string& whole = object().name;
    if (whole.size() < namePrefix.size() + 2) return whole;
    // Drops the prefix and the one octave digit: "NoteC1" leaves "C". The length check above
    // guarantees at least one character between them.
    std::string name = whole.substr(namePrefix.size(), whole.size() - namePrefix.size() - 1);
    if (!translateNotes || !LocalizationManager::instance) return name;
    if (noteColor == NoteColor::white)
        return withNoteNames(fmt::format("{{piano_note_{}}}", char(std::tolower(name[0]))));

    // A black key's name holds two placeholders with a blank between, which becomes a line break
    // so that sharp and flat stand on two lines.
    name = withNoteNames(name);
    const std::size_t blank = name.find(' ');
    if (blank == std::string::npos) logInfo("Did not find two strings");
    return blank == std::string::npos ? name : name.replace(blank, 1, "\n");
}

// Its look

void PianoKeyScript::SetKeyState(KeyState state) {
    keyState = state;
    const bool isEnabled = state == KeyState::Enabled;
    // look() reads the keyboard's colours, so it may only be called once there is a keyboard.
    if (noteKeyImage && pianoScript) {
        noteKeyImage->color = look();
        noteKeyImage->takesHits = isEnabled && pianoScript->pianoState() == PianoScript::PianoState::Enabled;
    }
    if (m_text) m_text->object().setActive(isEnabled);
    SetLedLightColor(isEnabled ? Color{0, 0.75f, 0, 0.75f} : Color{0, 0, 0, 1});
}

// Pressed wins over highlighted, and that over enabled or disabled, so a disabled key still shows
// both.
Color PianoKeyScript::look() const {
    const ColorBlock& colors = noteColor == NoteColor::black ? pianoScript->blackPianoNoteColorBlock
                                                             : pianoScript->whitePianoNoteColorBlock;
    if (isPressed_) return colors.pressed;
    if (highlighted_) return colors.highlighted;
    return keyState == KeyState::Enabled ? colors.normal : colors.disabled;
}

void PianoKeyScript::SetShowLedLight(bool isShown) {
    if (ledLight) ledLight->setActive(isShown);
}

void PianoKeyScript::SetLedLightColor(Color color) {
    if (auto* light = ledLight ? ledLight->get<Graphic>() : nullptr) light->color = color;
}

// Fingers

/// A hand that rests on the key doesn't keep the other one from striking it.
void PianoKeyScript::onPointerEnter(PointerEvent& event) {
    // A finger that goes down may be reported as entering too; the second report finds it in the
    // set and doesn't strike again.
    if (!fingers_.insert(event.pointer).second) return;
    // Ends the note of the finger that struck before, so that the new strike starts afresh.
    letGo();
    striker_ = event.pointer;
    pianoScript->playPianoNote(noteKey);
}

void PianoKeyScript::onPointerExit(PointerEvent& event) {
    // Only the last striker ends the note: if finger 1 rests and finger 2 strikes, lifting 1
    // changes nothing, and lifting 2 stops the sound though 1 is still there.
    if (fingers_.erase(event.pointer) > 0 && event.pointer == striker_) letGo();
}

void PianoKeyScript::letGo() {
    // Taking the striker out first makes further calls do nothing, so each strike is stopped once.
    if (std::exchange(striker_, -1) >= 0 && pianoScript) pianoScript->stopPianoNote(noteKey);
}

void PianoKeyScript::onDisable() {
    fingers_.clear();
    letGo();
    setPressed(false);
}

void PianoKeyScript::setPressed(bool isDown) {
    // Pressing a key that is down already neither restarts its two seconds nor resets pressTime.
    if (isDown == isPressed_) return;
    isPressed_ = isDown;
    stop(release_);
    if (isDown) pressTime = Time::realNow;
    if (isDown && isActiveAndEnabled()) release_ = run(comeUpByItself());
    transform().setGive({1, isDown ? 0.97f : 1});
    SetKeyState(keyState);
}

Routine PianoKeyScript::comeUpByItself() {
    co_await seconds(2);
    // Forgets the handle before setPressed, which would otherwise stop the very routine that is
    // running here.
    release_ = {};
    setPressed(false);
}

float PianoKeyScript::pressDurationMs() const {
    return isPressed_ ? float(1000 * (Time::realNow - pressTime)) : 0;
}

// Highlights

void PianoKeyScript::SetHighlight(bool isOn, int highlightId) {
    // Without ids the key is simply on or off. With them, id 3 lights it, id 5 then joins and puts
    // it out until the end of the frame, and id 5 once more just keeps it lit.
    if (!pianoScript || !pianoScript->usePianoKeyHighlightedByID) return setHighlighted(isOn);
    if (!isOn) {
        RemoveHighlightID(highlightId);
        return setHighlighted(false);
    }
    const bool joins = AddHighlightID(highlightId) && highlightedByIDs.size() > 1;
    setHighlighted(!joins);
    if (joins && isActiveAndEnabled()) run(lightAgain());
}

Routine PianoKeyScript::lightAgain() {
    co_await endOfFrame();
    // The ids may have been removed while this waited; then the key stays dark.
    if (HasHighlights()) setHighlighted(true);
}

void PianoKeyScript::setHighlighted(bool isOn) {
    if (std::exchange(highlighted_, isOn) != isOn) SetKeyState(keyState);
}

// For the notation

Vec3 PianoKeyScript::getPianoKeyTopCenterInWorld(float t) { return pointOnTopOf(object(), t); }

Vec3 PianoKeyScript::getTopCenterInWorld() { return pointOnTopOf(ledLight ? *ledLight : object(), 0.5f); }

// The image is assigned in either case, so a key without one leaves the caller's reference empty.
bool PianoKeyScript::TryGetComponentUIImage(Ref<Image>& image) { return bool(image = noteKeyImage); }

/// From grey to green as the wanted time comes near, and on to red beyond it.
Color PianoKeyScript::ColorByPressDuration(float duration, float wantedDuration) {
    // The test for 0 also guards the divisions below.
    if (!isCorrectNote || wantedDuration == 0) return {1, 0, 0, 1};
    // For a wanted 1000, 450 is half of 900 and gives (0.25, 0.75, 0.25); 900 to 1100 is full
    // green; 1600 is 0.5 beyond and gives (0.5, 0.5, 0); from 2100 on it is red.
    const float least = 0.9f * wantedDuration, most = 1.1f * wantedDuration;
    if (duration < least) {
        const float half = 0.5f * std::clamp(duration / least, 0.f, 1.f);
        return {0.5f - half, 0.5f + half, 0.5f - half, 1};
    }
    const float over = std::clamp((duration - most) / wantedDuration, 0.f, 1.f);
    return {over, 1 - over, 0, 1};
}

void PianoKeyScript::UpdatePianoSkillGame() {
    const float held = pressDurationMs();
    noteKeyImage->type = isPressed_ ? Image::Type::Filled : Image::Type::Simple;
    noteKeyImage->fillFrom = FillFrom::Bottom;
    // Held for 250 of 1000 fills a quarter. With a wanted duration of 0 the comparison fails, so
    // nothing is divided by it and the key is full.
    noteKeyImage->fillAmount = isPressed_ && held < correctNoteDuration_ ? held / correctNoteDuration_ : 1;
    noteKeyImage->color = isPressed_ ? ColorByPressDuration(held, correctNoteDuration_) : look();
}

}  // namespace Kelvaro

#pragma once

#include <set>
#include <string>

#include "engine/text/Label.h"
#include "engine/ui/Image.h"
#include "shared/IPianoKeyScript.h"

namespace Kelvaro {

class PianoScript;

/// One key of the keyboard. Its object's name says which: "NoteC1" is the keyboard's base note, and
/// "Note{piano_note_c_sharp} {piano_note_d_flat}1" the black key beside it; from F0 to B2.
class PianoKeyScript : public engine::Component, public SharedInterfaces::IPianoKeyScript {
public:
    enum class NoteColor { white, black };
    enum class KeyState { Disabled, Enabled };

    NoteColor noteColor = NoteColor::white;
    engine::Ref<engine::SceneObject> ledLight;
    engine::Ref<engine::Label> m_text;
    bool translateNotes = true;

    engine::Ref<PianoScript> pianoScript;
    int noteKey = -1;            // semitones from the base note; also -1 for a name that is no key's
    bool isCorrectNote = false;  // in a game, it was the one that was wanted

    /// Once; the keyboard may ask for it before the key is created.
    void SetupPianoKey();
    std::string GetSimpleNoteName() const;

    KeyState GetKeyState() const { return keyState; }
    void SetKeyState(KeyState state);
    bool isPressed() const { return isPressed_; }
    /// It comes up by itself after two seconds.
    void setPressed(bool isDown);

    /// A second id that joins makes it blink, so that a repeated note is seen as one more.
    void SetHighlight(bool isOn, int highlightId) override;
    bool highlighted() const { return highlighted_; }
    bool HasHighlights() const { return !highlightedByIDs.empty(); }
    bool HasHighlightID(int id) const { return highlightedByIDs.contains(id); }
    /// False where it was there already; the next, where it wasn't there.
    bool AddHighlightID(int id) { return highlightedByIDs.insert(id).second; }
    bool RemoveHighlightID(int id) { return highlightedByIDs.erase(id) > 0; }
    void ResetHighlightIDs() { highlightedByIDs.clear(); }

    void SetShowLedLight(bool isShown);
    void SetLedLightColor(engine::Color color);

    engine::Vec3 getPianoKeyTopCenterInWorld(float t) override;
    engine::Vec3 getTopCenterInWorld() override;
    engine::Color ColorByPressDuration(float duration, float wantedDuration) override;
    float pressDurationMs() const override;
    float correctNoteDuration() const override { return correctNoteDuration_; }
    void setCorrectNoteDuration(float duration) override { correctNoteDuration_ = duration; }
    bool TryGetComponentUIImage(engine::Ref<engine::Image>& image) override;
    /// Fills the key as far as it has been held for the wanted time.
    void UpdatePianoSkillGame();

    void onCreate() override { SetupPianoKey(); }
    void onEnable() override { SetKeyState(keyState); }
    void onStart() override;
    void onPointerDown(engine::PointerEvent& event) override { onPointerEnter(event); }
    void onPointerUp(engine::PointerEvent& event) override { onPointerExit(event); }
    void onPointerEnter(engine::PointerEvent& event) override;
    void onPointerExit(engine::PointerEvent& event) override;
    void onDisable() override;

    FIELDS(noteColor, ledLight, m_text, translateNotes)

private:
    void letGo();
    void setHighlighted(bool isOn);
    engine::Color look() const;
    engine::Routine comeUpByItself();
    engine::Routine lightAgain();

    engine::Ref<engine::Image> noteKeyImage;
    KeyState keyState = KeyState::Enabled;
    std::set<int> highlightedByIDs;
    std::set<int> fingers_;  // that are on it
    int striker_ = -1;       // the one of them that struck it last; it sounds for as long as that one stays
    bool hasSetupPianoKey = false, isPressed_ = false, highlighted_ = false;
    double pressTime = 0;            // in real time
    float correctNoteDuration_ = 0;  // milliseconds
    engine::RoutineHandle release_;
};

}  // namespace Kelvaro

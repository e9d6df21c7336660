#pragma once

#include "courses/musicians/CharacterScript.h"
#include "notation/musicxml/Score.h"
#include "playalong/NotationController.h"

/// For developers: two scores go through the whole chain, from their text to the screen, and a musician plays
/// the first.
class ScorewrightTest final : public engine::Component {
public:
    using Controller = Kelvaro::Notation::NotationController;
    using Score = Kelvaro::MusicXml::Score;

    engine::Ref<engine::SceneObject> panel, panel2;
    engine::Ref<Kelvaro::CharacterScript> characterScript;
    std::string meiTextAsset, meiTextAsset2;  // files in tests/
    engine::Ref<Controller> notationController, notationController2;

    /// C, D, E and F in G major.
    static Score DemoNotation();
    /// One G.
    static Score SimpleNote();
    engine::Routine ScoreToSVG(Score score);
    void Midi_PlayMidi();

    void onStart() override { run(ScoreToSVG(DemoNotation())); }

    FIELDS(panel, panel2, characterScript, meiTextAsset, meiTextAsset2)
};

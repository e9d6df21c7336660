#pragma once

#include "playalong/karaoke/KaraokeController.h"
#include "skillgames/piano/PianoRun.h"

namespace Kelvaro::SkillGame {

/// The child sings a song from start to end, to its recordings. Keys count for nothing; the points are
/// those of the scene's `KaraokeController`.
class KaraokeRun final : public PianoRun {
public:
    void shapeNotation(Notation::NotationController& view) override;
    void begin() override;
    void end() override;

    std::optional<NoteToPlay> noteToPlay() const override { return {}; }
    bool takesAnyOctave() const override { return true; }
    const Notation::Note* keyPressed(int) override { return nullptr; }
    void keyReleased(int) override {}
    int teachersChannel() const override { return -1; }

    void onFrame() override;

private:
    engine::Routine sing();
    void showScore();

    engine::Ref<Notation::KaraokeController> karaokeController_;  // while a song is on
};

}  // namespace Kelvaro::SkillGame

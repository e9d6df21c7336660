#pragma once

#include <memory>
#include <optional>
#include <string_view>
#include <vector>

#include "engine/audio/AudioSource.h"
#include "engine/core/Event.h"
#include "engine/text/Label.h"
#include "playerdata/records/JLevelProgress.h"
#include "shared/FirstSight.h"

namespace Kelvaro {

/// The board at the end of a level. It lies hidden until its scorer has filled in the figures and calls
/// `show`; then three rows count up one after the other, each followed by its star, and a mascot has a
/// kind word for whatever came of it. It is shown once.
class JScoreBoard : public engine::Component {
public:
    /// Each inside a parent that is shown when its turn comes.
    std::vector<engine::Ref<engine::SceneObject>> stars;
    /// The figures of the three rows; the parent of each is its row.
    engine::Ref<engine::Label> time, faults, reReads;
    engine::Ref<engine::Label> targetTime, targetFaults, targetReReads;
    engine::Ref<engine::Label> levelName, reportText;

    int timeValue = 0;                      // seconds
    int faultsValue = 0, reReadsValue = 0;  // per cent of the rounds without a fault, without a hint
    /// For a game about one word: a row that says it was found, or none, stands in place of the second.
    std::optional<bool> wordFound;
    engine::Ref<engine::SceneObject> correctRow, foundRow;
    float starStartTime = 0.5f;  // seconds; the longer, the slower a row counts
    bool autoInit = false;       // scores a karaoke song by itself when it is shown
    bool hideText = false;       // stars only, no rows

    // By the number of stars, 0 to 3.

    std::vector<engine::Ref<engine::SceneObject>> kelvaroMonsters;  // the first stands in for an empty place
    std::vector<std::shared_ptr<engine::AudioClip>> kindWords;

    engine::Ref<engine::AudioSource> tickAudioSource, voice;
    std::vector<engine::Ref<engine::AudioSource>> starsAudioSources;
    engine::Ref<engine::SceneObject> celebration;  // shown for all three stars
    engine::Event<> onAgain, onContinue;           // chosen by the child, who has seen the board

    /// With the stars of `result`, and the verdict and mascot that go with them.
    void show(const JLevelProgress& result);
    void showMonster(int monsterNr);

    void playAgain();
    void goOn();

    void onStart() override;

    FIELDS(stars, time, faults, reReads, targetTime, targetFaults, targetReReads, levelName, reportText,
           correctRow, foundRow, timeValue, faultsValue, reReadsValue, starStartTime, autoInit, hideText,
           kelvaroMonsters, kindWords, tickAudioSource, voice, starsAudioSources, celebration, onAgain,
           onContinue)
    OPERATIONS(playAgain, goOn)

private:
    void saveProgress();
    engine::Routine coverGame();
    engine::Routine animateAllTextObjectsOnScreen();
    engine::Routine countUp(engine::Ref<engine::Label> figure, int value, std::string_view unit);
    void tick(float share);
    void revealStar(int index, bool isEarned);
    void praise(int starCount);

    engine::Ref<engine::SceneObject> monster_;
    double nextTick_ = 0;    // game time
    FirstSight firstSight_;  // it comes up under a finger that may still be tapping the last answer
};

}  // namespace Kelvaro

#pragma once

#include "challenges/picture/JLevel.h"
#include "challenges/steps/JDragObject.h"
#include "engine/scene/Template.h"

namespace Kelvaro {

struct WordBookEntry {
    std::string word;
    engine::Ref<engine::SceneObject> entryObject;  // where it belongs
    JChallenge::Objects extraObjects;              // take it as well
    std::shared_ptr<engine::AudioClip> wordClip;

    engine::Ref<engine::SceneObject> indicator;
    bool entryUsed = false;

    /// Those that take it.
    JChallenge::Objects objects() const;

    FIELDS(word, entryObject, extraObjects, wordClip)
};

/// In the world: below a small thing, so that its word doesn't hide it; but above where the shelf would cover
/// it.
engine::Vec3 placeForLabel(const engine::SceneObject& thing, bool isAboveShelf = false);

/// The words of a picture, and the level in which the child puts them in their places, a shelf full a round.
class WordBook : public JLevel {
public:
    std::vector<WordBookEntry> wordbookEntries;
    engine::Ref<engine::SceneObject> coloredScene;
    engine::Ref<engine::SceneObject> greyScene;  // makes way for it
    /// A dot; its first child lights up as a hint.
    std::shared_ptr<engine::Template> wordIndicatorTemplate;
    std::shared_ptr<engine::AudioClip> instructionAudio;

    void activateScenePicture(bool isOn = true);
    void showAllIndicators();
    void hideAllIndicators();
    void showUnusedIndicators();

    void startNewWordBookChallenge();
    /// Whether the label was let go where its word belongs.
    bool checkForCorrectWordbookChallengeStep(JDragObject& label);
    /// With or without their text, as the setting says.
    void writeLabels();

    void begin() override;
    int scoredRounds() const override { return int(wordbookEntries.size()); }
    bool help() override;
    void setupShelf() override;

    FIELDS(wordbookEntries, coloredScene, greyScene, wordIndicatorTemplate, instructionAudio)

private:
    std::vector<JDragObject*> labelsOnShelf() const;
    void leaveCopiesOfPlacedLabels();
    /// The thing that its word names, where it was let go on or near that; or none.
    engine::SceneObject* thingFor(const WordBookEntry& entry, engine::Vec3 point) const;
    void place(JDragObject& label, WordBookEntry& entry, engine::SceneObject& thing);

    int handedOut_ = 0;  // entries
};

}  // namespace Kelvaro

#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/scene/Template.h"
#include "wordgames/content/QuizDataSoundsSO.h"
#include "wordgames/content/WordGameData.h"
#include "wordgames/host/GameHost.h"
#include "wordgames/sentences/SentenceGameSlot.h"
#include "wordgames/status/GameStatusUI.h"

namespace Kelvaro {

/// A picture and the words of its sentence, shuffled: the child drags them into the slots of a bar. A full
/// bar is checked; a wrong one stays to be put right.
class SentenceGameManager : public engine::Component {
public:
    using Words = std::vector<std::string>;

    // What is played. A level's own content comes first.

    engine::Ref<SentenceDataSO> sentenceDataSO;
    engine::Ref<QuizDataSoundsSO> quizDataSoundsSO;  // or none
    int totalRounds = 5;
    int levelNr = 0;

    std::shared_ptr<engine::Template> wordTemplate;
    engine::Ref<engine::SceneObject> availableWords, structureSentence;  // the pool and the bar
    engine::Ref<engine::SceneObject> dragLayer;
    float cellSize = 150;  // what the bar grows by for each word
    engine::Color oldColor{0, 197 / 255.f, 188 / 255.f}, correctColor{1, 211 / 255.f, 118 / 255.f},
        inCorrectColor{1, 0, 51 / 255.f};
    engine::Ref<engine::SceneObject> insertSceneTemplateHere;  // holds a frame, and after it the pictures
    std::vector<engine::Ref<engine::SceneObject>> sceneTemplates;
    engine::Ref<GameStatusUI> gameStatusUI;
    engine::Ref<GameHost> host;

    int roundNr = 0;
    std::string currentSentence = "The quick brown fox jumps over the lazy dog.";
    int sceneNr = 0;      // of its picture, from 1
    Words currentWords;   // without the mark that ends it
    std::string endMark;  // stands in the bar from the start
    std::vector<engine::Ref<SentenceGameSlot>> slots, tiles;

    /// In another order, unless chance brings the same one eleven times.
    static Words shuffleWords(const Words& words);

    bool isRoundOpen() const { return isRoundOpen_; }
    /// The one that a tile counts for when it is let go at that point of the world; or none.
    SentenceGameSlot* slotNear(engine::Vec3 point) const;
    /// "The" and "the" sound the same, so either may go where the other belongs, and is written as there.
    const std::string& asWrittenIn(const SentenceGameSlot& slot, const std::string& word) const;
    void checkDrag(SentenceGameSlot& dragWord, SentenceGameSlot& sentenceSlot);
    void getHint();

    void onStart() override;
    void onLateFrame() override;

    FIELDS(sentenceDataSO, quizDataSoundsSO, totalRounds, wordTemplate, availableWords, structureSentence,
           dragLayer, cellSize, oldColor, correctColor, inCorrectColor, insertSceneTemplateHere,
           sceneTemplates, gameStatusUI, host, currentSentence)
    OPERATIONS(getHint)

private:
    void takeSelectedLevel();
    void startNewRound();
    void getNextSentance();
    void resetSentence();
    void destroyWords();
    void spawnSentence();
    SentenceGameSlot& addWord(engine::SceneObject& parent, std::size_t number);
    void fitBar();
    void showImage();
    /// Of the open round's sentence, or none.
    Narrator::Clip reading() const;
    /// None when the sentence is right.
    SentenceGameSlot* firstWrongSlot() const;
    void checkVictory();
    void celebrate();
    engine::Routine StartNextRoundAfterDelay(float delay, bool gameFinished);
    /// The tile or the slot that has such a word, which isn't in its place yet.
    SentenceGameSlot& whereIs(const std::string& word) const;
    Gesture nextGesture() const;

    std::size_t firstSentence_ = 0;
    int firstClipNr_ = 1;
    bool isRoundOpen_ = false;
};

}  // namespace Kelvaro

#pragma once

#include <string>

#include "engine/text/Label.h"
#include "engine/ui/CanvasGroup.h"
#include "wordgames/content/KelvaroReadingLevel.h"
#include "wordgames/creator/CreatorPage.h"

namespace Kelvaro {

/// A grown-up types content for the word games and tries it at once, in the game's own scene on top of this
/// one. What is typed goes into levels of the creator's own ("creator/"), in memory only; no result is kept.
class CreatorManager : public engine::Component {
public:
    using Page = engine::Ref<CreatorPage>;
    using Level = engine::Ref<KelvaroReadingLevel>;
    /// What the app's own voice has to say, by the names under which a game asks for it.
    using Script = std::vector<std::pair<std::string, std::string>>;

    Page wordSoupPage, wordSpellPage, connectPage, sortPage, fabLinkPage, quizPage;
    Level wordSoupLevel, wordSpellLevel, connectLevel, sortLevel, fabLinkLevel,
        quizEasyLevel;  // name their scenes
    std::shared_ptr<engine::Picture> unknownWordPicture;
    GameplayObject pairsTopic;  // what every round of pairs is about

    engine::Ref<engine::CanvasGroup> form;
    engine::Ref<engine::SceneObject> formCamera, overlayCanvas, gettingReady, askLeave;
    engine::Event<> onLeave;
    engine::Ref<engine::Label> formNotice, overlayNotice;  // which lines were left out; the second on a plate
    std::string additiveScene;                             // the game on top, or empty

    void PlayWordSoup();
    void PlayWordSpell();
    void PlayConnect();
    void PlaySort();
    void PlayFablink();
    void PlayQuiz();
    void unloadAdditiveScene();

    void createEasyQuizSelected() { selectQuiz(false, false); }
    void createHardQuizSelected() { selectQuiz(/*isHard=*/true, false); }
    void createStoryQuizSelected() { selectQuiz(false, /*hasStories=*/true); }
    /// To the page that is open.
    void addMoreLines();
    /// Asks first where something would be lost.
    void leave();

    FIELDS(wordSoupPage, wordSpellPage, connectPage, sortPage, fabLinkPage, quizPage, wordSoupLevel,
           wordSpellLevel, connectLevel, sortLevel, fabLinkLevel, quizEasyLevel, unknownWordPicture,
           pairsTopic, form, formCamera, overlayCanvas, gettingReady, askLeave, onLeave, formNotice,
           overlayNotice)
    OPERATIONS(PlayWordSoup, PlayWordSpell, PlayConnect, PlaySort, PlayFablink, PlayQuiz, unloadAdditiveScene,
               createEasyQuizSelected, createHardQuizSelected, createStoryQuizSelected, addMoreLines, leave)

private:
    void selectQuiz(bool isHard, bool hasStories);
    /// Keeps what it finds in `usable_`. False when that is nothing.
    bool read(const Page& page, const LineRules& rules);
    const QuizDataSO& GetQuizDataSo() const;
    Script scriptOf(const QuizDataSO& quiz) const;
    void showRemarks(const std::vector<LeftOutLine>& leftOut);
    /// With a script, its clips are the level's bank of speech.
    engine::Routine play(Level level, Script script = {});
    void takeOverGame();
    void noteWordsWithoutRoom();
    engine::Routine replay();

    Page page_;  // that was read last
    UsableLines usable_;
    Level playing_;
};

}  // namespace Kelvaro

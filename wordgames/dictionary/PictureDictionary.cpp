/*
 * Leads through three views, of which one is shown at a time: the courses, the words of one
 * course, and a single entry. Tapping a course builds its word cards, and tapping a word stores
 * its place in currentDictionaryItem. The single view takes its entries from those word cards, so
 * their order is also the order of browsing.
 */
#include "wordgames/dictionary/PictureDictionary.h"

#include "app/outside/KelvaroAnalytics.h"
#include "courses/content/KelvaroCourseSO.h"
#include "engine/animation/Tween.h"
#include "engine/assets/Assets.h"
#include "engine/ui/Button.h"
#include "wordgames/dictionary/CourseWords.h"
#include "wordgames/dictionary/DictionaryItem.h"

namespace Kelvaro {

using namespace engine;

REGISTER(PictureDictionary);

namespace {

void cleanUpPlacement(SceneObject& placement) { placement.clear(); }

}  // namespace

void PictureDictionary::switchToDictionaryMode() {
    setupCategories();
    backToCategorySelection();
    KelvaroAnalytics::KAmplitude::logEvent("dictionary_opened");
}

void PictureDictionary::setupCategories() {
    cleanUpPlacement(*categoryPlacement);
    for (const std::string& id : coursesWithWords()) {
        const auto& course = *assets().content<KelvaroCourseSO>("courses/" + id + ".json");
        auto& card = DictionaryItem::make(*categoryTemplate, *categoryPlacement,
                                          {course.title, course.icon, course.spokenTitle});
        card.object().child("window/place")->get<Image>()->picture = course.background;
        // The id is captured by value, because the list that the loop runs over is gone by the
        // time the card is tapped.
        card.get<Button>()->onClick.connect(*this, [this, id] { selectDictionary(id); });
    }
}

void PictureDictionary::selectDictionary(const std::string& courseId) {
    showOnly(wordView);
    setupDictionary(courseId);
    // The number belonged to the course shown before, so browsing starts at the first word until
    // another is tapped.
    currentDictionaryItem = 0;
    wordList->setVerticalPosition(1);
    KelvaroAnalytics::KAmplitude::logEvent("select_dictionary", {{"dictionaryObject", courseId}});
}

void PictureDictionary::setupDictionary(const std::string& courseId) {
    // Entries are known by their place under wordPlacement, so the cards of the course before have
    // to go first.
    cleanUpPlacement(*wordPlacement);
    for (GameplayObject& word : picturedWordsOf(courseId)) {
        auto& entry = DictionaryItem::make(*dictionaryObjectTemplate, *wordPlacement, std::move(word));
        entry.get<Button>()->onClick.connect(
            *this, [this, number = entry.object().siblingIndex()] { currentDictionaryItem = number; });
    }
}

void PictureDictionary::backToCategorySelection() { showOnly(categoryView); }

void PictureDictionary::showOnly(const Part& view) {
    for (const Part& other : {categoryView, wordView, singleView})
        other->setActive(other.get() == view.get());
    // Reads the state that the loop has just set, so it must come after it.
    dictionaryBackButton->setActive(categoryView->isActive());
}

/// From the word that was tapped last.
void PictureDictionary::browseOneAtATime() {
    showOnly(singleView);
    showEntry(currentDictionaryItem);
}

/// After the last comes the first.
void PictureDictionary::showEntry(int number) {
    const int count = wordPlacement->childCount();
    if (count == 0) return;
    // Adding count first keeps the remainder from being negative: with 12 words, -1 becomes 11,
    // and 12 becomes 0.
    currentDictionaryItem = (number + count) % count;
    cleanUpPlacement(*singlePlacement);
    // This card lies under wordPlacement, so clearing singlePlacement leaves it alone.
    const auto& small = *wordPlacement->child(currentDictionaryItem)->get<DictionaryItem>();
    DictionaryItem::make(*dictionaryObjectTemplate, *singlePlacement, small.dictionaryGameplayObject).say();
    tween(*singlePlacement).punchScale(Vec3(0.12f, 0.12f, 0), 0.3f);
}

}  // namespace Kelvaro

#pragma once

#include <memory>
#include <string>

#include "engine/scene/Template.h"
#include "engine/ui/forms/ScrollView.h"

namespace Kelvaro {

/// All the words of the app to look at and listen to, with a category for each course. It is built from the
/// word sets, so a new word or course is in it by itself.
class PictureDictionary : public engine::Component {
public:
    using Part = engine::Ref<engine::SceneObject>;

    Part categoryView, categoryPlacement, dictionaryBackButton;
    Part wordView, wordPlacement;
    engine::Ref<engine::ScrollView> wordList;
    Part singleView, singlePlacement;  // one large entry at a time
    std::shared_ptr<engine::Template> categoryTemplate, dictionaryObjectTemplate;
    int currentDictionaryItem = 0;

    void selectDictionary(const std::string& courseId);
    void backToCategorySelection();
    /// Opens the dictionary anew.
    void changeDictionaryStyle() { switchToDictionaryMode(); }
    void browseOneAtATime();
    void nextDictionaryItem() { showEntry(currentDictionaryItem + 1); }
    void previousDictionaryItem() { showEntry(currentDictionaryItem - 1); }
    void showAllEntries() { showOnly(wordView); }

    void onStart() override { switchToDictionaryMode(); }

    FIELDS(categoryView, categoryPlacement, dictionaryBackButton, wordView, wordPlacement, wordList,
           singleView, singlePlacement, categoryTemplate, dictionaryObjectTemplate)
    OPERATIONS(backToCategorySelection, changeDictionaryStyle, browseOneAtATime, nextDictionaryItem,
               previousDictionaryItem, showAllEntries)

private:
    void switchToDictionaryMode();
    void setupCategories();
    void setupDictionary(const std::string& courseId);
    void showOnly(const Part& view);
    void showEntry(int number);
};

}  // namespace Kelvaro

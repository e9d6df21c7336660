#pragma once

#include <memory>
#include <vector>

#include "courses/content/KelvaroStoreItemSO.h"
#include "courses/outfit/Outfit.h"
#include "engine/scene/Template.h"
#include "engine/text/Label.h"

namespace Kelvaro {

/// What children are told that the mascots are called, in the order of `KelvaroCharacter`.
enum class NewKelvaroCharacterNames { Yelva, Quenna, Fennick, Vrisk };

/// The popover in which the mascots are dressed: one mascot at a time, and one category of its items.
class DressUpPopoverManager : public engine::Component {
public:
    using Objects = std::vector<engine::Ref<engine::SceneObject>>;

    engine::Ref<engine::Label> nameTextMPGUI;
    /// For each category what holds its `StoreItem`s, in the order of their numbers.
    Objects wobbinCatagoryGos, pirlaCatagoryGos, zorbiCatagoryGos, gonduCatagoryGos;
    Objects catagoriButtons, catagoriHideItemsButtons;  // each category's tab, closed and open
    std::vector<engine::Ref<Outfit>> characterRigs;     // by `KelvaroCharacter`
    std::shared_ptr<engine::Template> itemTemplate;     // of a `StoreItem`
    int activeCharacterNr = 0;                          // likewise

    std::string selectedCharacterName() const;
    Outfit& activeRig() const { return *characterRigs[activeCharacterNr]; }

    /// To the next mascot, or with -1 the one before; all the way round.
    void changeCharacter(int direction);
    void changeToCharacter(KelvaroCharacter kelvaroCharacter);
    void changeToCatagory(int catagoryNr);
    void highLightItem(KelvaroCharacter kelvaroCharacter, int itemCatagoryNr, int itemNr);
    /// Shows the item that a gift has just brought.
    void showReward(KelvaroCharacter kelvaroCharacter, int itemCatagoryNr, int itemNr);

    void onCreate() override;
    void onEnable() override { report("Avatar Open"); }
    void onDisable() override { report("Avatar Close"); }

    FIELDS(nameTextMPGUI, wobbinCatagoryGos, pirlaCatagoryGos, zorbiCatagoryGos, gonduCatagoryGos,
           catagoriButtons, catagoriHideItemsButtons, characterRigs, itemTemplate)
    OPERATIONS(changeCharacter, changeToCatagory)

private:
    engine::SceneObject* container(int characterNr, int catagoryNr) const;
    void showCatagory(int catagoryNr);
    void addOtherWornItem(engine::SceneObject& items, int catagoryNr);
    static void arrange(engine::SceneObject& items);
    void report(const std::string& event) const;

    engine::Ref<engine::SceneObject> activeCatagoryGo;
    engine::Ref<engine::SceneObject> otherWorn_;
    KelvaroStoreItemSO otherWornItem_;
};

}  // namespace Kelvaro

/*
 * Lists the saved profiles from top to bottom, and builds the whole list anew whenever the manager
 * reports a change. Each entry gets its place in the saved list, by which its button finds the
 * stars.
 */
#include "challenges/profiles/CharacterProfileButton.h"
#include "engine/scene/Template.h"
#include "engine/ui/Box.h"

namespace Kelvaro {

using namespace engine;

/// The page that lists the profiles.
class JStartPageManager : public Component {
public:
    Ref<Box> characterSelectionListContent;
    std::shared_ptr<Template> entryTemplate;  // its first child is a `CharacterProfileButton`
    Ref<SceneObject> createNewUserWindow;
    Ref<SceneObject> emptyListHint;

    void createNewUser() { createNewUserWindow->show(); }

    void onStart() override {
        // Renaming raises no `onUsersChanged`, so the names must be brought up to date before the
        // list is first built.
        JUserManager::Instance->followNames();
        JUserManager::Instance->onUsersChanged.connect(*this, [this] { setLoadedUsersInSelectionList(); });
        setLoadedUsersInSelectionList();
    }

    FIELDS(characterSelectionListContent, entryTemplate, createNewUserWindow, emptyListHint)
    OPERATIONS(createNewUser)

private:
    void setLoadedUsersInSelectionList() {
        constexpr float entryHeight = 300;
        SceneObject& list = characterSelectionListContent->object();
        list.clear();
        const auto& users = JUserManager::Instance->savedUsers;
        for (int i = 0; i < std::ssize(users); ++i) {
            SceneObject& entry = entryTemplate->make(&list);
            // Later entries go in front of earlier ones, so the children's order is the reverse of
            // that on the page.
            entry.setSiblingIndex(0);
            entry.get<Box>()->position.y -= entryHeight * float(i);
            entry.child(0)->get<CharacterProfileButton>()->show(*users[i], i);
        }
        // With five profiles the content is 1500 high, and the last entry, i = 4, lies 1200 below
        // the template's place.
        characterSelectionListContent->size.y = entryHeight * float(users.size());
        emptyListHint->setActive(users.empty());
    }
};
REGISTER(JStartPageManager);

}  // namespace Kelvaro

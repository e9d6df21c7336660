#include <vector>

#include "engine/scene/Component.h"

namespace Kelvaro {

using namespace engine;

/// Steps its column of pages, so that one after the other stands at the parent's origin.
class PlayMenu_CyclePage : public Component {
public:
    std::vector<Ref<SceneObject>> pages;
    Ref<SceneObject> buttonNext, buttonPrev;

    void NextPage() { showPage(currentPage_ + 1); }
    void PrevPage() { showPage(currentPage_ - 1); }

    void onStart() override { showPage(0); }

    FIELDS(pages, buttonNext, buttonPrev)
    OPERATIONS(NextPage, PrevPage)

private:
    void showPage(int page) {
        if (page < 0 || page >= std::ssize(pages)) return;
        currentPage_ = page;
        transform().setLocalPosition({0, -pages[page]->transform.localPosition().y, 0});
        buttonPrev->setActive(page > 0);
        buttonNext->setActive(page + 1 < std::ssize(pages));
    }

    int currentPage_ = 0;
};
REGISTER(PlayMenu_CyclePage);

}  // namespace Kelvaro

/*
 * Shows the chosen page and hides the others; a number outside the list leaves the pages as they
 * are.
 */
#include "accounts/onboarding/games/SurveyNavigationScript.h"

namespace Kelvaro {

REGISTER(SurveyNavigationScript);

void SurveyNavigationScript::NavigationChoice(int choice) {
    if (choice < 0 || choice >= std::ssize(pages)) return;
    for (int i = 0; i < std::ssize(pages); ++i) pages[i]->setActive(i == choice);
}

}  // namespace Kelvaro

/*
 * Shows the cards of a row that match a tag, and gives the tag its own look. filterNow switches
 * the cards through matches, then goes through its sibling buttons so that just this one looks
 * chosen. A badge gets its tag through setAsTag instead and needs no row.
 */
#include "courses/list/KelvaroSongTagFilter.h"

#include <glib.h>

#include "app/localization/KelvaroLocalizedText.h"
#include "courses/list/KelvaroCourse.h"
#include "engine/core/Contains.h"
#include "engine/ui/Box.h"
#include "engine/ui/forms/ScrollView.h"

namespace Kelvaro {

using engine::Color;

REGISTER(KelvaroSongTagFilter);

void KelvaroSongTagFilter::filterNow() {
    // Only children with a card are switched, so gates stay as they are.
    for (const auto& child : GOWithSongs->children())
        if (const auto* card = child->get<KelvaroCourse>()) child->setActive(matches(*card));
    if (auto* view = GOWithSongs->getAbove<engine::ScrollView>()) view->stop();
    for (const auto& sibling : object().parent()->children())
        if (auto* button = sibling->get<KelvaroSongTagFilter>()) button->showAsChosen(button == this);
}

bool KelvaroSongTagFilter::showsAll() const { return tagToFilterBy && tagToFilterBy->tagName == "All"; }

bool KelvaroSongTagFilter::matches(const KelvaroCourse& card) const {
    const KelvaroCourseSO& course = *card.kelvaroCourse;
    return showsAll() || (tagToFilterBy->tagName == "New" && course.newSong) ||
           engine::contains(course.kelvaroSongTags, tagToFilterBy);
}

void KelvaroSongTagFilter::showAsChosen(bool isChosen) {
    const Color white, dark{0x21 / 255.f, 0x24 / 255.f, 0x2E / 255.f, 1};
    image->color = isChosen ? white : Color{0, 0, 0, 0.2f};
    text->color = isChosen ? dark : white;
}

void KelvaroSongTagFilter::setAsTag(KelvaroSongTag& tag) {
    tagToFilterBy = &tag;
    if (tag.tagColor) image->color = tag.tagColor->color;
    image->shadowOffset = {5, -10};
    image->shadowColor = {0, 0, 0, 0.25f};
    updateText();
}

void KelvaroSongTagFilter::updateText() {
    constexpr float perCharacter = 50, narrowest = 150, widest = 300;
    // onEnable calls this too, when a tag may not have been set yet.
    if (!tagToFilterBy) return;
    KelvaroLocalizedText::write(*text, tagToFilterBy->tagName, tagToFilterBy->translationKey);
    // Counts characters and not bytes, after translation. Five characters give a width of 250, two
    // are raised from 100 to 150, and eight are cut from 400 to 300.
    const auto length = float(g_utf8_strlen(text->text.c_str(), -1));
    get<engine::Box>()->size.x = std::clamp(perCharacter * length, narrowest, widest);
}

}  // namespace Kelvaro

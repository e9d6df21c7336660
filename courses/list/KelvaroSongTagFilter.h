#pragma once

#include "courses/content/KelvaroSongTag.h"
#include "engine/graphics/shapes/RoundedBox.h"
#include "engine/text/Label.h"

namespace Kelvaro {

class KelvaroCourse;

/// A tag: as a badge on a course's card, or as one of several buttons that choose which cards are shown.
class KelvaroSongTagFilter : public engine::Component {
public:
    engine::Ref<KelvaroSongTag> tagToFilterBy;
    engine::Ref<engine::SceneObject> GOWithSongs;  // the row of cards; only a button needs it
    engine::Ref<engine::RoundedBox> image;
    engine::Ref<engine::Label> text;

    /// Shows the cards that have the tag and no others, and this button as the chosen one.
    void filterNow();
    /// Makes it a badge.
    void setAsTag(KelvaroSongTag& tag);

    bool showsAll() const;

    void onEnable() override { updateText(); }
    void onStart() override {
        if (GOWithSongs) showAsChosen(showsAll());
    }

    FIELDS(tagToFilterBy, GOWithSongs, image, text)
    OPERATIONS(filterNow)

private:
    bool matches(const KelvaroCourse& card) const;
    void showAsChosen(bool isChosen);
    void updateText();
};

}  // namespace Kelvaro

/*
 * Keeps one text per subject and joins those not put away into one. A text that differs replaces
 * its entry and raises `onChanged`, so that listeners can ask again.
 */
#include "shared/AdultNotices.h"

#include "engine/scene/World.h"

namespace Kelvaro {

REGISTER(AdultNotices);

AdultNotices* AdultNotices::find() { return engine::world().find<AdultNotices>(); }

void AdultNotices::tell(const std::string& subject, const std::string& text) {
    Notice& notice = notices_[subject];
    if (notice.text == text) return;
    // The new entry has `isPutAway` false again, so a changed text shows even after `putAway()`.
    notice = {text};
    onChanged();
}

std::string AdultNotices::about(const std::string& subject) const {
    const auto notice = notices_.find(subject);
    return notice == notices_.end() ? "" : notice->second.text;
}

std::string AdultNotices::text() const {
    std::string all;
    for (const auto& [subject, notice] : notices_)
        if (!notice.text.empty() && !notice.isPutAway) all += (all.empty() ? "" : "\n") + notice.text;
    return all;
}

void AdultNotices::putAway() {
    for (auto& [subject, notice] : notices_) notice.isPutAway = true;
    onChanged();
}

}  // namespace Kelvaro

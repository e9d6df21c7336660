#include "shared/AdultNotices.h"

#include "engine/scene/World.h"

namespace Kelvaro {

REGISTER(AdultNotices);

AdultNotices* AdultNotices::find() { return engine::world().find<AdultNotices>(); }

void AdultNotices::tell(const std::string& subject, const std::string& text) {
    std::string& known = notices_[subject];
    if (known == text) return;
    known = text;
    onChanged();
}

std::string AdultNotices::about(const std::string& subject) const {
    const auto notice = notices_.find(subject);
    return notice == notices_.end() ? "" : notice->second;
}

std::string AdultNotices::text() const {
    std::string all;
    for (const auto& [subject, text] : notices_)
        if (!text.empty()) all += (all.empty() ? "" : "\n") + text;
    return all;
}

}  // namespace Kelvaro

#pragma once

#include <map>
#include <string>

#include "engine/core/Event.h"
#include "engine/scene/Component.h"

namespace Kelvaro {

/// What adults have to know though nobody asked: a full disk, a server that isn't theirs. The start screen
/// shows it for as long as it holds, and children play on.
class AdultNotices : public engine::Component {
public:
    engine::Event<> onChanged;

    /// None before the app's managers exist.
    static AdultNotices* find();

    /// In place of what was told of this subject before.
    void tell(const std::string& subject, const std::string& text);
    void settle(const std::string& subject) { tell(subject, {}); }
    /// Empty where nothing is told of it.
    std::string about(const std::string& subject) const;
    /// One paragraph for each subject, but for what was put away.
    std::string text() const;
    /// What is told now has been read. It isn't shown again until there is something else to say of it.
    void putAway();

private:
    struct Notice {
        std::string text;
        bool isPutAway = false;
    };
    std::map<std::string, Notice> notices_;
};

}  // namespace Kelvaro

/*
 * Looks once a second at the state of saves, session, cloud and sync, and passes each trouble to
 * AdultNotices under a subject of its own. Subjects are reported whether or not their trouble
 * holds, with an empty text when it doesn't, so nothing here has to remember what was told before.
 * It must stand on the same object as the UserManagerScript.
 */
#include "app/localization/Worded.h"
#include "app/road/DeletionTexts.h"
#include "engine/cloud/Cloud.h"
#include "engine/core/Time.h"
#include "engine/files/Saves.h"
#include "playerdata/UserManagerScript.h"
#include "shared/AdultNotices.h"

namespace Kelvaro {

/// Tells adults what keeps a child's stars from where they belong, for as long as it does.
class TroubleReporter : public engine::Component {
public:
    void onFrame() override {
        constexpr double betweenLooks = 1;  // seconds
        // Uses real time. After a look at 10.0 s, frames before 11.0 s return here.
        if (engine::Time::realNow < nextLook_) return;
        // Set before the notices are sought, so that a scene without them is also asked only once
        // a second.
        nextLook_ = engine::Time::realNow + betweenLooks;
        if (AdultNotices* const notices = AdultNotices::find()) tellAdults(*notices);
    }

private:
    // The first case that fits wins, from the most particular to the general: a student's login
    // comes from the teacher, so advice to sign in again would not help there.
    static std::string lapsedText(const UserManagerScript& user) {
        if (user.IsRemotePlayer())
            return worded("notice_session_student",
                          "The school has ended this login, or given it a new password. The child plays on. "
                          "Please ask the teacher for a login.");
        if (user.services.isAccountGone()) return DeletionTexts::elsewhere();
        if (engine::cloud().isOnlyHere())
            return worded("notice_session_here",
                          "This device was signed out, as after a new password. The children play on; please "
                          "sign in again.");
        return worded(
            "notice_session",
            "The accounts’ service has signed this device out, as it does after a new password. The "
            "children play on; their stars reach other devices once you have signed in again.");
    }

    void tellAdults(AdultNotices& notices) const {
        const UserManagerScript& user = *object().get<UserManagerScript>();
        // The text is an argument and so is built even when the trouble doesn't hold. Whatever
        // makes one, such as lapsedText, must therefore work in any state of the user.
        const auto tellWhile = [&](bool holds, const char* subject, const std::string& text) {
            notices.tell(subject, holds ? text : "");
        };
        tellWhile(
            engine::saves().isFailing(), "disk",
            worded("notice_disk",
                   "Nothing can be saved just now. Is the disk full? What is won now is lost if the app is "
                   "closed before there is room."));
        tellWhile(user.session.hasLapsed(), "session", lapsedText(user));
        tellWhile(engine::cloud().isOtherService(), "service", otherServiceText());
        tellWhile(
            user.sync.lacksRoom(), "room",
            worded("notice_room",
                   "The accounts’ service has no room left for this account. New stars are kept on this "
                   "device only, until whoever looks after the server has helped."));
        tellWhile(
            engine::cloud().isObstructed(), "filter",
            worded(
                "notice_filter",
                "New stars can’t be sent to the accounts’ server, though it answers. They are kept on this "
                "device. Perhaps a filter in this network stops them."));
        tellWhile(engine::cloud().isUntrusted(), "certificate", untrustedText());
        tellWhile(user.services.isLookingAfterDeletion(), "deletion", DeletionTexts::unanswered());
        tellWhile(user.lacksStars(), "stars",
                  worded("notice_stars",
                         "Not all of {0}’s stars are on this device yet. They come back by themselves.",
                         user.pdata().studentsName));
    }

    // Starting at 0 lets the first frame look at once.
    double nextLook_ = 0;
};

REGISTER(TroubleReporter);

}  // namespace Kelvaro

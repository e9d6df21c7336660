/*
 * Puts a server that distorts its answers between the app and the real local cloud, and checks
 * that the stars a child has won come through. Liar passes each request on to LocalCloud and
 * twists the answer while isLying is set, so the lies are in what the app hears. The case lets a
 * tablet play during the lies, then lets a second one sign in during them, and compares the stars
 * after fresh starts.
 */
#include "service/LocalCloud.h"
#include "service/functions/KelvaroProject.h"
#include "tests/service/Twister.h"
#include "tests/sync/Home.h"

using namespace engine;

namespace {

/// A server that changes what it tells, while it lies.
class Liar : public Kelvaro::Backend::LocalCloud {
public:
    explicit Liar(const std::filesystem::path& file) : LocalCloud(file, Kelvaro::Backend::kelvaroProject()) {}

    std::atomic<bool> isLying = false;
    int lies = 0;

    std::string address() const override { return "http://127.0.0.1"; }
    Json read(const CloudCaller& caller, const CloudPath& path) override {
        return told(LocalCloud::read(caller, path));
    }
    CloudNews news(const CloudCaller& caller, const CloudQuestion& question) override {
        CloudQuestion asked = question;
        if (isLying) {  // all is news, each time
            asked.version = -1;
            for (auto& node : asked.nodes) node.fingerprint.clear();
        }
        CloudNews news = LocalCloud::news(caller, asked);
        for (auto& [place, node] : news.nodes) node.value = told(std::move(node.value));
        return news;
    }
    Json call(const CloudCaller& caller, const std::string& function, const Json& data) override {
        return told(LocalCloud::call(caller, function, data));
    }

private:
    Json told(Json truth) {
        // Keeps the twister and the count of lies to one caller at a time.
        const std::lock_guard lock(mutex_);
        if (isLying) twister_.twist(truth), ++lies;
        return truth;
    }

    std::mutex mutex_;
    Twister twister_{/*seed=*/1};
};

}  // namespace

TEST_CASE_FIXTURE(Home, "whatever a server tells, the app goes on, and a child keeps their stars") {
    const auto liar = std::make_shared<Liar>(folder() / "cloud.sqlite");
    const auto lieFor = [&](const std::function<void()>& what) {
        engine::cloud().connect(liar);
        liar->isLying = true;
        what();
        liar->isLying = false;
        // Gives the app five seconds of true answers to recover in. The liar stays connected, but
        // honest.
        settle(5);
    };
    signUp();
    earn(0, 3);
    lieFor([&] {
        for (int level = 1; level < 8; ++level) {
            earn(level, 2);
            settle(1);
        }
    });
    // 3 stars from level 0 and 2 from each of the levels 1 to 7 make 3 + 14 = 17.
    CHECK(stars() == 17);
    pickUp("first");
    CHECK(stars() == 17);

    pickUp("second");
    lieFor([&] {
        await(user().signIn.handleSignInButtonAlt("mum@example.org", "secret1"));
        // The task is held while 20 seconds pass, but its outcome isn't checked: amid lies it may
        // end either way.
        const auto completion = user().completion.handleSignInWorked(Kelvaro::SignInType::Kelvaro);
        settle(20);
    });
    CHECK(liar->lies > 100);
    pickUp("second");
    CHECK(stars() == 17);
    // This tablet has heard no lies, so its 17 stars show that the service's own record is whole.
    pickUp("third");
    signIn();
    CHECK(stars() == 17);
}

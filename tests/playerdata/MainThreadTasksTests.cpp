/*
 * Checks steps that run on a worker and go on in the main thread, waits for a condition, and the
 * result objects of cloud calls. The first two tests start tasks on a Stage and let frames or
 * seconds pass before they look at the outcome. The last needs no Stage, as its results are made
 * at once.
 */
#include "playerdata/MainThreadTasks.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "playerdata/FIBResults.h"
#include "tests/Stage.h"

using namespace engine;
using namespace Kelvaro;

TEST_CASE("a step on a worker is followed by one on the main thread, unless it is cancelled") {
    Stage stage;
    MainThreadTasks service;
    std::string order;
    CancelToken token = CancelToken::make();
    auto save = [&](Task<SaveCallOrigin> step, SaveCallOrigin origin) {
        CHECK(tasks().isMainThread());
        CHECK(step.result() == origin);
        order += "saved ";
        return Task<void>::of();
    };
    const auto step = service.MainThreadTask(save, SaveCallOrigin::PlayerProgress, token);
    step.then([&](auto) { order += "after"; });
    CHECK(order.empty());
    stage.frames(3);
    CHECK(order == "saved after");

    // The first call has already ended, so this stops just the second one. That order stays the
    // same proves that save did not run again.
    token.cancel();
    const auto cancelled = service.MainThreadTask(save, SaveCallOrigin::PlayerProgress, token);
    stage.frames(3);
    CHECK(cancelled.isCancelled());
    CHECK(order == "saved after");

    const auto check = service.MainThreadCheckTask<bool>(
        [](auto, SaveCallOrigin) { return Task<bool>::of(true); }, SaveCallOrigin::AllData);
    stage.frames(3);
    // The callback returns a task itself, so the first result() gives that inner task and the
    // second its value. False is expected although the callback answers true.
    CHECK(check.result().result() == false);
    CHECK(MainThreadTasks::SaveTaskWithOrigin(5).result() == SaveCallOrigin::AllData);

    // Drops what was logged so far, so that at(0) below is the first line since the failing call.
    takeLogLines();
    const auto failing = service.MainThreadTaskExternal([](auto) { throw std::runtime_error("no"); });
    stage.frames(3);
    CHECK(failing.isDone());
    CHECK(takeLogLines().at(0).text == "unhandled: no");
}

TEST_CASE("waiting for a condition ends with it, with the time-out or with its error") {
    Stage stage;
    bool isReady = true;
    const auto atOnce = MainThreadTasks::TaskWaitUntil([&] { return isReady; });
    stage.frames(2);
    CHECK(atOnce.isDone());

    const auto patient = MainThreadTasks::TaskWaitWhile([&] { return isReady; });
    // The limit is in milliseconds: at 2.9 s this one still waits, at 3.1 s the 3000 are over. The
    // one above has no limit and outlasts both.
    const auto hasty = MainThreadTasks::TaskWaitWhile([&] { return isReady; }, 25, 3000);
    const auto broken =
        MainThreadTasks::TaskWaitUntil([]() -> bool { throw std::runtime_error("no"); }, 25, 3000);
    stage.seconds(2.9);
    CHECK_FALSE(hasty.isFinished());
    CHECK_THROWS_WITH(broken.result(), "no");
    stage.seconds(0.2);
    CHECK_THROWS_AS(hasty.result(), TaskTimeout);
    CHECK_FALSE(patient.isFinished());
    isReady = false;
    stage.seconds(0.1);
    CHECK(patient.isDone());
}

TEST_CASE("an empty error text is a success, a missing one is for all but a sign-in") {
    const auto user = std::make_shared<CloudUser>();
    CHECK(FIBSignInResult::Create("", user).DidSignInWork());
    CHECK_FALSE(FIBSignInResult::Create(std::nullopt, user).DidSignInWork());
    CHECK_FALSE(FIBSignInResult::Create("", nullptr).DidSignInWork());
    CHECK(FIBLoadUserResult::Create(std::nullopt, nullptr).DidLoadWork());
    CHECK_FALSE(FIBLoadUserResult::Create("User from firebase is null", nullptr).DidLoadWork());
    CHECK(FIBGetResult<int>::Create("", 5).Value() == 5);
}

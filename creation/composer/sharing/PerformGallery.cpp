/*
 * Sends saved scenes to the gallery service and shows the service's scenes on the stage by number.
 * Moving about ends in goTo, which replaces a running fetch with a new one; fetch fills page_, and
 * show puts one beat of it on the stage. Cheers and reviews go by currentFibBeatID_, which is
 * empty from the start of a fetch until show sets it. explore keeps the child's stage in ownStage,
 * and stopExploring takes it out again.
 */
#include "creation/composer/sharing/PerformGallery.h"

#include <algorithm>
#include <charconv>

#include "app/outside/KelvaroAnalytics.h"
#include "engine/core/Time.h"
#include "engine/tasks/Finished.h"

namespace Kelvaro {

using namespace engine;

REGISTER(PerformGallery);

void PerformGallery::onStart() {
    // A peer's cheer is passed on as not shared, or the devices would send it back and forth.
    together->get<StageMessages>()->onCheer.connect(*this, [this] { cheerForScene(false); });
}

// Uploading

void PerformGallery::uploadBeat(KelvaroUserSong* song) {
    if (!fib_zindleTunesReference()) return showNotificationNoAccount(*files->panels);
    if (!song->spinner->isActive() && !song->songUploaded->isActive()) run(upload(song));
}

void PerformGallery::tellUploadFailed() { files->panels->tell("not_sent", "Could not upload new beat"); }

Routine PerformGallery::upload(Ref<KelvaroUserSong> song) {
    const auto scene = PerformFiles::readScene(*song);
    if (!scene) co_return tellUploadFailed();
    song->spinner->show();
    const auto uploading = Gallery::FIBUploadBeat(*scene);
    co_await finished(uploading);
    const bool isUploaded = uploading.await_resume();
    KelvaroAnalytics::KAmplitude::logEvent("ZT_Uploading_Song");
    if (isUploaded)
        files->panels->tell("sent", "Sent! A grown-up listens to it before it comes into the gallery.");
    else
        tellUploadFailed();
    // The song may have gone during the upload. The message needs only the panels, but the marks
    // below need the song.
    if (!song) co_return;
    song->spinner->hide();
    song->songUploaded->setActive(isUploaded);
}

// Exploring

void PerformGallery::explore() {
    Kelvaromal& stage = *files->kelvaromal;
    // Captured only when nothing is kept yet; a second call while exploring would otherwise keep a
    // gallery scene as the child's own.
    if (!stage.ownStage) stage.ownStage = stage.captureWholeScene();
    files->panels->open(panel.get());
    files->panels->say("gallery");
    goTo(number_);
}

void PerformGallery::stopExploring() {
    // Stopped first, as a fetch that finished later would put a gallery scene over the child's
    // stage.
    stop(fetching_);
    files->panels->closePanels();
    currentFibBeatID_.clear();
    loadedSong->kelvaroUserPerformScene.reset();
    Kelvaromal& stage = *files->kelvaromal;
    const auto own = std::exchange(stage.ownStage, std::nullopt);
    if (!own || *own == stage.captureWholeScene()) return;
    files->putOnStage(own->asFile());
    files->songTitle->text.clear();
    stage.tuneId = own->id;
}

void PerformGallery::changeScene(int nr) { goTo(number_ + nr); }

void PerformGallery::changeSceneTo() {
    int typed = 0;
    // Text that doesn't start with a number, or one too large for an int, leaves typed at 0, which
    // the next line raises to 1. So "7" goes to number_ 6, and an empty box to 0.
    std::from_chars(numberBox->text.data(), numberBox->text.data() + numberBox->text.size(), typed);
    goTo(std::max(typed, 1) - 1);
}

void PerformGallery::goTo(int number) {
    number_ = std::max(number, 0);
    stop(fetching_);
    fetching_ = run(fetchAndShow());
}

Routine PerformGallery::fetchAndShow() {
    currentFibBeatID_.clear();
    files->panels->hideNotification();
    setFetching(true);
    co_await fetch();
    // Past the end it starts over. If pageSize were 10, number_ 23 would ask for page 3 and need
    // index 3; with only three beats there, it goes to 0 and fetches page 1. At 0 a second fetch
    // would bring nothing new, so an empty list ends here.
    if (page_ && number_ > 0 && number_ % Gallery::pageSize >= std::ssize(page_->beats)) {
        number_ = 0;
        co_await fetch();
    }
    if (page_) fibExploreButton->setActive(page_->isModerator);
    if (page_ && number_ % Gallery::pageSize < std::ssize(page_->beats))
        show(page_->beats[number_ % Gallery::pageSize]);
    else if (page_)
        files->panels->tell("gallery_empty", "There are no Zindle Tunes here yet.");
    else
        files->panels->showNotificationNoInternet();
    setFetching(false);
    KelvaroAnalytics::KAmplitude::logEvent("ZT_Exploring_Scenes");
}

/// Tries for about ten seconds.
Routine PerformGallery::fetch() {
    page_.reset();
    // A failed answer is followed by a second's pause and a new request. An answer still
    // outstanding at the end is not read, and page_ stays empty, which the caller takes as no
    // connection.
    for (const double end = Time::now + 10; !page_ && Time::now < end;) {
        const auto asked = Gallery::FIBGetListOfBeats(number_ / Gallery::pageSize + 1, exploreBeatsStatus_);
        co_await until([asked, end] { return asked.isFinished() || Time::now >= end; });
        if (asked.isFinished()) page_ = asked.await_resume();
        if (!page_) co_await seconds(1);
    }
}

void PerformGallery::show(const KelvaroUserPerformScene& scene) {
    loadedSong->kelvaroUserPerformScene = scene;
    loadedSong->kelvaroUserPerformScene->sceneName = std::to_string(number_ + 1);
    currentFibBeatID_ = loadedSong->fibTuneID = scene.id;
    files->getSceneFromFile(loadedSong.get());
    files->panels->open(panel.get());
    likes->text = std::to_string(scene.likes);
}

// Number and marks are written on both calls: first for what was asked, then again because
// fetchAndShow may have gone back to 0.
void PerformGallery::setFetching(bool isFetching) {
    controls->interactable = !isFetching;
    showAnimator->setActive(isFetching);
    numberBox->text = std::to_string(number_ + 1);
    for (int status = 0; status < std::ssize(statusMarks); ++status)
        statusMarks[status]->setActive(Status(status) == exploreBeatsStatus_);
}

// Cheering

void PerformGallery::cheerForScene(bool shared) {
    onCheered();
    // onCheered has fired even where the cheer isn't counted. With 5 seconds between cheers, one
    // at 10.0 blocks another at 15.0, but not at 15.1.
    if (currentFibBeatID_.empty() || (lastCheer_ && Time::now - *lastCheer_ <= timeBetweenCheers)) return;
    lastCheer_ = Time::now;
    run(cheer());
    if (shared) together->get<StageMessages>()->SendCheerForScene();
    KelvaroAnalytics::KAmplitude::logEvent("ZT_Cheering_Scene");
}

Routine PerformGallery::cheer() {
    // Copied, because the child may move on while the service answers; the count is then left
    // alone, as it belongs to another scene.
    const std::string id = currentFibBeatID_;
    const auto liking = Gallery::FIBCheerForScene(id);
    co_await finished(liking);
    if (liking.await_resume() && id == currentFibBeatID_)
        likes->text = std::to_string(++loadedSong->kelvaroUserPerformScene->likes);
}

// Reviewing

void PerformGallery::changeExploreStatus(int status) {
    exploreBeatsStatus_ = Status(status);
    goTo(0);
}

// A scene that keeps the listed status stays in the list, so the next number follows. Otherwise
// changeScene(0) fetches the same number anew, where the following scene now stands.
Routine PerformGallery::review(Status status) {
    if (currentFibBeatID_.empty()) co_return;
    setFetching(true);
    const auto changing = Gallery::FIBUpdateStatusOfBeat(status, currentFibBeatID_);
    co_await finished(changing);
    setFetching(false);
    if (!changing.await_resume()) co_return files->panels->showNotificationNoInternet();
    // One that has left this list has made room for the next.
    if (panel->isActive()) changeScene(status == exploreBeatsStatus_ ? 1 : 0);
}

}  // namespace Kelvaro

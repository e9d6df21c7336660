#pragma once

#include "creation/composer/sharing/GalleryService.h"
#include "creation/composer/sharing/TogetherPanel.h"
#include "engine/ui/CanvasGroup.h"

namespace Kelvaro {

/// Uploads saved scenes, and shows the gallery's on the stage, one at a time. The child's own stage waits
/// meanwhile, and comes back afterwards; whoever shares it goes on playing there.
class PerformGallery : public engine::Component {
public:
    using Part = engine::Ref<engine::SceneObject>;
    using Status = Gallery::fibBeatsStatus;

    engine::Ref<PerformFiles> files;
    engine::Ref<TogetherPanel> together;
    engine::Ref<KelvaroUserSong> loadedSong;    // holds the scene that is on stage
    Part panel;                                 // covers the screen
    engine::Ref<engine::CanvasGroup> controls;  // locked while a scene is fetched
    Part showAnimator;                          // seen meanwhile
    Part fibExploreButton;                      // the moderators' buttons
    std::vector<Part> statusMarks;              // by status
    engine::Ref<engine::InputField> numberBox;
    engine::Ref<engine::Label> likes;
    float timeBetweenCheers = 5;  // seconds
    engine::Event<> onCheered;

    void uploadBeat(KelvaroUserSong* song);

    void explore();
    void stopExploring();
    void changeScene(int nr);
    void goToPrevPage() { changeScene(-Gallery::pageSize); }
    void goToNextPage() { changeScene(Gallery::pageSize); }
    /// To the number in the box, from 1.
    void changeSceneTo();
    /// `shared`: the peers of a group activity cheer too.
    void cheerForScene(bool shared);

    void changeExploreStatus(int status);
    void publishBeat() { run(review(Status::published)); }
    void rejectBeat() { run(review(Status::rejected)); }

    void onStart() override;

    FIELDS(files, together, loadedSong, panel, controls, showAnimator, fibExploreButton, statusMarks,
           numberBox, likes, timeBetweenCheers, onCheered)
    OPERATIONS(uploadBeat, explore, stopExploring, changeScene, goToPrevPage, goToNextPage, changeSceneTo,
               cheerForScene, changeExploreStatus, publishBeat, rejectBeat)

private:
    engine::Routine upload(engine::Ref<KelvaroUserSong> song);
    engine::Routine review(Status status);
    engine::Routine cheer();
    void goTo(int number);
    engine::Routine fetchAndShow();
    engine::Routine fetch();
    void show(const KelvaroUserPerformScene& scene);
    void setFetching(bool isFetching);
    void tellUploadFailed();

    Status exploreBeatsStatus_ = Status::published;
    int number_ = 0;                     // within the whole gallery, from 0
    std::optional<Gallery::Page> page_;  // that holds it; none where the service hasn't answered
    std::string currentFibBeatID_;
    std::optional<double> lastCheer_;
    engine::RoutineHandle fetching_;
};

}  // namespace Kelvaro

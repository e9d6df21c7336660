#pragma once

#include <memory>
#include <string>

#include "engine/audio/AudioSource.h"
#include "engine/core/Event.h"
#include "engine/tasks/Task.h"
#include "engine/ui/RawImage.h"

namespace engine {

class Film;

/// Plays a film on a `RawImage`. One that can't be opened leaves a line in the log and is never prepared;
/// `play` tries it anew. A packaged film's sound is the ".ogg" beside it; one from the web is silent.
class VideoPlayer : public Component {
public:
    std::string url;  // an asset's path, or a web address
    Ref<RawImage> target;
    Ref<AudioSource> sound;  // or none; the pictures keep in step with it
    Event<> onPrepared, onEnded;

    /// Opens it in the background.
    void prepare();
    void play();
    void pause();
    /// And closes it; the next `play` starts from the beginning.
    void stop();

    bool isPrepared() const { return film_ != nullptr; }
    bool isPlaying() const { return isPrepared() && isWanted_; }
    /// In pixels, once it is prepared.
    Vec2 size() const { return size_; }

    void onFrame() override;
    void onDisable() override { stop(); }

    FIELDS(url, target, sound, onPrepared, onEnded)
    OPERATIONS(prepare, play, pause, stop)

private:
    void beginSound();
    void askForPicture();
    void show(const Bitmap& picture);
    void fail(const std::exception& error);

    std::shared_ptr<Film> film_;  // a worker may still have it when it is stopped
    std::shared_ptr<Texture> texture_;
    CancelToken token_;
    Vec2 size_{0};
    double time_ = 0, askedFor_ = 0;  // seconds into the film
    bool isWanted_ = false, isWorkerBusy_ = false;
};

}  // namespace engine

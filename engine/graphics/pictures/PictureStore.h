#pragma once

#include <deque>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/graphics/Picture.h"
#include "engine/graphics/TextureAtlas.h"
#include "engine/tasks/Task.h"

namespace engine {

/// A drawing of a picture that somebody needs.
struct PictureWish {
    std::shared_ptr<Picture> picture;
    PictureVersion version;
};

/// Draws pictures in the sizes in which they are shown and keeps them as textures, as many as there
/// is room for.
class PictureStore {
public:
    TextureAtlas atlas;

    /// The best there is for that size. None when it has to be drawn first; `wanted` then says what
    /// to ask for, which is larger for a picture that is just growing.
    const PictureSheet* find(Picture& picture, PictureVersion& wanted);
    /// The same for a picture that isn't shown yet: only the very size counts.
    const PictureSheet* findExactly(Picture& picture, PictureVersion& wanted);

    /// Draws them, on several threads at once, before it returns.
    void drawNow(std::vector<PictureWish>& wishes);
    /// Draws them in the background. The task is done when all can be shown.
    Task<void> draw(std::vector<PictureWish> wishes);

    void beginFrame();
    /// Lets go of what hasn't been shown for long when there is too much.
    void endFrame();
    /// Lets go of all but what was drawn for a screen to come.
    void rest();
    /// What all textures of pictures take.
    std::size_t bytes() const;
    /// Before the window goes.
    void clear();

private:
    friend class Picture;
    /// As it comes from a worker.
    struct Drawn {
        Bitmap bitmap;  // with a margin of one pixel
        Rect covered;
        bool isOpaque = false;
        std::string error;
    };
    /// What was asked for together. It becomes textures in the order in which it was asked for.
    struct Order {
        std::vector<PictureWish> wishes;
        std::vector<std::optional<Drawn>> drawn;
        std::size_t taken = 0;
        Task<void> task;
    };

    void add(Picture& picture) { pictures_.push_back(&picture); }
    void remove(Picture& picture) { std::erase(pictures_, &picture); }
    static Drawn drawOnAnyThread(const PictureSource& source, const PictureVersion& version);
    /// `lastUsed` is a frame, past or to come.
    void take(const PictureWish& wish, const Drawn& drawn, long lastUsed);
    void improve(Picture& picture, const PictureVersion& wanted);
    void dropUnused();

    std::vector<Picture*> pictures_;  // all that live
    std::deque<std::shared_ptr<Order>> orders_;
    long frame_ = 0;
};

}  // namespace engine

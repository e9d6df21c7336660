/*
 * Writes texts to the disk in the background and keeps each in unsaved_ until its write has
 * worked, so that loading finds the newest text even before the disk has it. A save replaces the
 * entry of its path, and the coroutine that serves the older entry notices this and ends. Loading
 * takes the pending text first, then the file, then the one before it, and sets damaged files
 * aside. Where that fails, inTheWay_ lists the file, and write() refuses the path until the file
 * is out of the way.
 */
#include "engine/files/Saves.h"

#include "engine/core/JsonText.h"
#include "engine/core/Log.h"
#include "engine/files/Files.h"

namespace engine {

namespace {

constexpr const char* previousEnding = ".previous";
constexpr double secondsBetweenTries = 5;

std::array<std::string, 2> filesOf(const std::string& path) { return {path, path + previousEnding}; }

std::string nameOf(const std::string& path) { return std::filesystem::path(path).filename(); }

/// The place of something that wasn't understood; empty where all was.
const std::string& firstSkipped(const Reading& reading) {
    // The result refers into the reading, which has to outlive it.
    return reading.firstWrong.empty() ? reading.firstUnknown : reading.firstWrong;
}

/// What the later record has cleared or left out must stay so.
void dropCleared(Json& earlier, const Json& later) {
    // Only objects are compared member by member; a list stays whole unless its member is gone or
    // null in the later record.
    if (!earlier.is_object() || !later.is_object()) return;
    for (auto member = earlier.begin(); member != earlier.end();) {
        const auto now = later.find(member.key());
        if (now == later.end() || now->is_null())
            member = earlier.erase(member);
        else
            dropCleared(*member++, *now);
    }
}

/// Where a member holds what its field can't take, the file before serves; all else is the latest one's.
void fillGaps(const std::string& path, const std::function<Reading(const std::string&)>& read) {
    constexpr int deepest = 32;
    const std::string latestText = files().read(path).value_or("");
    const auto latest = parseUntrustedJson(latestText, deepest);
    auto previous = parseUntrustedJson(files().read(path + previousEnding).value_or(""), deepest);
    if (!latest || !previous) return;
    // The earlier text is read first and the latest once more over it. With name "Ann" and level 3
    // before, and name null and level "x" now, the level stays 3, while the old name is dropped
    // here and can't come back.
    dropCleared(*previous, *latest);
    read(jsonText(*previous));
    read(latestText);
}

}  // namespace

Saves::~Saves() {
    files().finishWrites();
    for (auto& [path, unsaved] : unsaved_) {
        // An entry may still be listed although its write has worked, since writeUntilSaved erases
        // it only when it resumes.
        if (unsaved->writing.isDone() && unsaved->writing.result()) continue;
        const Task<Outcome> lastTry = write(path, unsaved);
        files().finishWrites();
        if (lastTry.isDone() && !lastTry.result())
            logError("The latest changes to {0} are not saved: {1}", nameOf(path), lastTry.result().error);
    }
    if (timesToForget_ > 0) copyOverEarlier();
}

// Saving

void Saves::saveText(const std::string& path, std::function<std::string()> makeText) {
    std::shared_ptr<Unsaved>& latest = unsaved_[path];
    // The flag passes on to the new entry, so a path that keeps failing is logged once, and
    // isFailing() stays true through further saves.
    const bool isReported = latest && latest->isReported;
    latest = std::make_shared<Unsaved>(Unsaved{std::move(makeText), {}, isReported});
    saved_.insert(path);
    writeUntilSaved(path, latest);
}

bool Saves::isFailing() const {
    return std::ranges::any_of(unsaved_, [](const auto& entry) { return entry.second->isReported; });
}

bool Saves::isLatest(const std::string& path, const std::shared_ptr<Unsaved>& unsaved) const {
    const auto latest = unsaved_.find(path);
    // The entry itself is compared, as a newer save has the same path.
    return latest != unsaved_.end() && latest->second == unsaved;
}

// Both parameters are copies, because the coroutine goes on after saveText has returned.
Task<void> Saves::writeUntilSaved(std::string path, std::shared_ptr<Unsaved> unsaved) {
    while (isLatest(path, unsaved)) {
        unsaved->writing = write(path, unsaved);
        const Outcome outcome = co_await unsaved->writing;
        // During the wait a newer save, remove() or setAside() may have changed the entry; without
        // this check the erase below would drop a newer text that isn't written yet.
        if (!isLatest(path, unsaved)) break;
        if (outcome) {
            if (unsaved->isReported) logInfo("{0} is saved now", nameOf(path));
            unsaved_.erase(path);
            break;
        }
        if (!std::exchange(unsaved->isReported, true))
            logError("{0} can't be saved ({1}); the old one stays, and it is tried again", nameOf(path),
                     outcome.error);
        co_await tasks().delay(secondsBetweenTries);
    }
}

Task<Outcome> Saves::write(const std::string& path, std::shared_ptr<Unsaved> unsaved) {
    for (const std::string& file : filesOf(path)) {
        // Taking the entry out allows another try: setFileAside lists the file again if that
        // fails, and a file that is gone needs none. What is still listed fails this write, so
        // writeUntilSaved comes back after its delay.
        if (auto blocking = inTheWay_.extract(file); blocking && files().exists(file))
            setFileAside(file, blocking.mapped());
        if (inTheWay_.contains(file)) return Task<Outcome>::of({nameOf(file) + " has to be set aside first"});
    }
    // The lambda shares ownership, so makeText stays alive even if the entry is replaced
    // meanwhile.
    return files().writeLater(
        path, [unsaved] { return unsaved->makeText(); }, previousEnding);
}

// Loading

bool Saves::loadText(const std::string& path, const std::function<Reading(const std::string&)>& read) {
    if (const auto unsaved = unsaved_.find(path); unsaved != unsaved_.end())
        return read(unsaved->second->makeText()).error.empty();
    const auto latest = readFile(path, read);
    if (latest) {
        if (!latest->firstWrong.empty()) fillGaps(path, read);
        return true;
    }
    if (!readFile(path + previousEnding, read)) return false;
    logWarning("{0} is taken from the save before the last", nameOf(path));
    return true;
}

std::optional<Reading> Saves::readFile(const std::string& path,
                                       const std::function<Reading(const std::string&)>& read) {
    // None stands for a missing file as well as a damaged one; in both cases loadText turns to the
    // file before.
    if (!files().exists(path)) return std::nullopt;
    const auto text = files().read(path);
    const Reading reading = text ? read(*text) : Reading{.error = "it can't be opened"};
    if (!reading.error.empty()) {
        setFileAside(path, "is damaged (" + reading.error + ")");
        return std::nullopt;
    }
    // The next save would lose what was skipped, so a copy is kept first. If that fails, the file
    // is listed, and write() has to move it before anything replaces it.
    if (const std::string& place = firstSkipped(reading); !place.empty()) {
        const std::string reason = "holds what this version doesn't understand (" + place + ")";
        if (!files().copyAside(path, reason)) inTheWay_[path] = reason;
    }
    return reading;
}

// Making room

bool Saves::exists(const std::string& path) const {
    return unsaved_.contains(path) || files().exists(path) || files().exists(path + previousEnding);
}

void Saves::remove(const std::string& path) {
    unsaved_.erase(path);
    // The older one first, or it could outlive the newer one and be taken for it.
    for (const std::string& file : {path + previousEnding, path})
        if (const Outcome outcome = files().remove(file); !outcome)
            logError("A file can't be removed: {0}", outcome.error);
}

void Saves::setAside(const std::string& path, const std::string& reason) {
    // Without its entry, a coroutine waiting to try again finds that it is no longer the latest,
    // and ends.
    unsaved_.erase(path);
    for (const std::string& file : filesOf(path))
        if (files().exists(file)) setFileAside(file, reason);
}

Task<void> Saves::forgetEarlier() {
    constexpr double untilAllIsSaved = 5;  // seconds
    // Each call takes the next number, so that only the last of several acts: calls at 0 and 2
    // seconds get 1 and 2, the first wakes at 5 and finds 2, the second copies at 7.
    const int time = ++timesToForget_;
    co_await tasks().delay(untilAllIsSaved);
    if (time == timesToForget_) copyOverEarlier();
}

/// A file that this run has saved is whole, so nothing is lost with the one before.
void Saves::copyOverEarlier() {
    // Zero also tells the destructor that nothing is left to forget.
    timesToForget_ = 0;
    for (const std::string& path : saved_)
        if (const auto latest = files().read(path); latest && !inTheWay_.contains(path + previousEnding))
            files().writeLater(path + previousEnding, *latest);
}

void Saves::setFileAside(const std::string& path, const std::string& reason) {
    if (!files().setAside(path, reason)) inTheWay_[path] = reason;
}

}  // namespace engine

#include "creation/composer/sharing/StageMessages.h"

#include <algorithm>

#include "creation/composer/records/SceneMerge.h"
#include "engine/cloud/Cloud.h"
#include "engine/core/Log.h"
#include "engine/core/Secure.h"
#include "engine/files/Records.h"
#include "shared/CloudNodes.h"

namespace Kelvaro {

using namespace engine;

REGISTER(StageMessages);

namespace {

/// Until the next in line tells a newcomer the stage: whoever should have done so may be gone.
constexpr float secondsForAnswer = 3;

std::optional<KelvaroUserPerformScene> sceneIn(const std::string& json, const std::string& tune) {
    auto scene = TryDeserializePerformScene(json);
    if (!scene) return std::nullopt;
    scene->clips.resize(Perform::positions);
    scene->id = tune;
    return scene;
}

void changeNote(KelvaroUserPerformScene& common, const KelvaroPerformSharePlayJsonMessage& message) {
    KelvaroCharacterSoundClipNote note;
    if (!fromJson(message.content, note))
        return logWarning("TryDeserializeKelvaroSoundClipNote : kelvaroCharacterSoundClipNote is invalid");
    const int position = note.characterNr;
    const bool isSomebodyThere = position >= 0 && position < Perform::positions &&
                                 common.charactersInOrder.at(position) != Perform::nobody;
    if (!isSomebodyThere || !isInRange(note)) return;
    KelvaroUserSoundClip& clip = common.clips.at(position);
    const auto found = std::ranges::find(clip.notes, KelvaroSoundClipNote(note));
    if (message.name == "RemoveCharacterNote" && found != clip.notes.end()) clip.notes.erase(found);
    if (message.name == "AddCharacterNote") addNote(clip, note);
}

/// What the message makes of the stage that all have in common.
void change(KelvaroUserPerformScene& common, const KelvaroPerformSharePlayJsonMessage& message) {
    const auto scene =
        message.name.ends_with("Scene") ? sceneIn(message.content, message.tune) : std::nullopt;
    if (message.name == "LoadScene") common = scene.value_or(common);
    if (message.tune != common.id) return;
    if (message.name.ends_with("CharacterNote")) changeNote(common, message);
    if (message.name != "SyncScene" || !scene) return;
    if (const auto before = sceneIn(message.before, message.tune))
        common = withChanges(common, *before, *scene);
}

}  // namespace

void StageMessages::onStart() {
    KelvaroPerformSharePlay& relay = *get<KelvaroPerformSharePlay>();
    for (const char* name : {"LoadScene", "SyncScene", "AddCharacterNote", "RemoveCharacterNote"})
        relay.AddJsonMessageHandler(name, [this](const Message& message) { hear(message); });
    relay.AddJsonMessageHandler("Cheer", [this](const Message& message) {
        if (message.senderId != this->relay().mySenderId) onCheer();
    });
    relay.onEntered.connect(*this, [this] { enter(); });
    relay.onPlayers.connect(*this, [this] {
        const auto& players = this->relay().players;
        const bool isFirst = !players.empty() && elders() == 0;
        if (isNew_ && isFirst) beginOwn();
    });
    get<GroupActivity>()->onNewcomer.connect(*this, [this] { run(tellNewcomer()); });
    get<GroupActivity>()->onRefused.connect(*this, [this] {
        onTheirWay_ = 0;
        seenRevision_ = -1;
    });
}

void StageMessages::sharePlayStartNewGroupActivity(const DatabaseReference& tunes) {
    get<GroupActivity>()->start(tunes.child(CloudNodes::groupActivity));
    isSharing_ = true;
}

void StageMessages::endSharePlayActivity() {
    stopRoutines();
    // The end of a note that is held until then, above all. What is on its way does no harm twice.
    onTheirWay_ = 0;
    onLateFrame();
    get<GroupActivity>()->end();
    isSharing_ = false;
    isNew_ = true;
    if (common_) rememberShared(*files->kelvaromal, *common_);
    common_.reset();
    taken_.reset();
}

// Coming in

int StageMessages::placeOf(const std::string& player) const {
    return int(std::ranges::find(relay().players, player) - relay().players.begin());
}

/// Also anew, after it has missed messages; then what the child has changed since the last one still counts.
void StageMessages::enter() {
    isNew_ = true;
    unheard_.clear();
    onTheirWay_ = 0;
    run(beginWithoutAnswer());
}

Routine StageMessages::beginWithoutAnswer() {
    co_await seconds(secondsForAnswer * float(elders() + 2));
    if (!isNew_) co_return;
    beginOwn();
    tellStage();  // another may have waited for the same one, who is gone
}

/// Under another id, as in a room that is opened.
void StageMessages::beginOwn() {
    Kelvaromal& stage = *files->kelvaromal;
    if (!taken_) stage.renameTune(captureSharedScene(stage).id, createUuid());
    begin(captureSharedScene(stage));
}

void StageMessages::begin(const Scene& common) {
    common_ = common;
    isNew_ = false;
    seenRevision_ = -1;
    // Some of it may be in what was told already; that does no harm.
    for (const Message& message : std::exchange(unheard_, {})) change(*common_, message);
}

Routine StageMessages::tellNewcomer() {
    const int toldBefore = stagesTold_;
    co_await seconds(secondsForAnswer * float(elders()));
    if (!isNew_ && stagesTold_ == toldBefore) tellStage();
}

void StageMessages::tellStage() {
    send({.name = "SyncScene", .content = toJson(*common_, JsonForm::Compact)});
}

// Out

void StageMessages::onLateFrame() {
    const Kelvaromal& stage = *files->kelvaromal;
    if (!isSharing_ || isNew_) return;
    if (taken_ != common_) takeOver(*files, *common_, std::exchange(taken_, common_));
    if (onTheirWay_ > 0 || stage.revision() == seenRevision_) return;
    seenRevision_ = stage.revision();
    const Scene own = captureSharedScene(stage);
    if (own.id == common_->id) return tellDifference(*common_, own);
    send({.name = "LoadScene",
          .content = toJson(own, JsonForm::Compact),
          .timestamp = cloud().now(),
          .tune = own.id});
}

void StageMessages::SendCheerForScene() {
    if (isSharing_)
        get<KelvaroPerformSharePlay>()->SendJsonMessage({.senderId = relay().mySenderId, .name = "Cheer"});
}

void StageMessages::send(Message message) {
    message.senderId = relay().mySenderId;
    if (message.tune.empty()) message.tune = common_->id;
    ++onTheirWay_;
    get<KelvaroPerformSharePlay>()->SendJsonMessage(message);
}

/// A few notes go one by one; more, as after a while without a connection, with the scene. So does a part
/// that was taken away: others can have it back as a whole. Of very many notes the new ones follow when the
/// old ones are gone: the service takes only so much at once.
void StageMessages::tellDifference(Scene before, Scene after) {
    constexpr std::size_t mostSingleNotes = 16, mostAtOnce = Perform::positions * Perform::mostNotes;
    const bool isPartGone = lacksPart(after, before);
    std::size_t notes = 0;
    for (int position = 0; position < Perform::positions; ++position) {
        leaveDifferences(before.clips[position], after.clips[position]);
        notes += before.clips[position].notes.size() + after.clips[position].notes.size();
    }
    if (notes > mostAtOnce) {
        after.clips.assign(Perform::positions, {});
        seenRevision_ = -1;
    }
    const std::vector<KelvaroUserSoundClip> removed = before.clips, added = after.clips;
    if (notes <= mostSingleNotes && !isPartGone) before.clips = after.clips = {};
    if (before.clips.empty()) tellNotes("RemoveCharacterNote", removed);
    if (before != after)
        send({.name = "SyncScene",
              .content = toJson(after, JsonForm::Compact),
              .before = toJson(before, JsonForm::Compact)});
    if (before.clips.empty()) tellNotes("AddCharacterNote", added);
}

void StageMessages::tellNotes(const char* name, const std::vector<KelvaroUserSoundClip>& clips) {
    for (int position = 0; position < Perform::positions; ++position)
        for (const KelvaroSoundClipNote& note : clips[position].notes)
            send({.name = name,
                  .content = toJson(KelvaroCharacterSoundClipNote{note, position}, JsonForm::Compact)});
}

// In

void StageMessages::hear(const Message& message) {
    const bool isOwn = message.senderId == relay().mySenderId;
    if (isOwn) onTheirWay_ = std::max(onTheirWay_ - 1, 0);
    if (message.name == "SyncScene" && message.before.empty()) return hearWholeStage(message);
    if (isNew_) return unheard_.push_back(message);
    // Somebody has missed that there is another tune.
    if (!isOwn && message.name != "LoadScene" && message.tune != common_->id && elders() == 0)
        run(tellNewcomer());
    change(*common_, message);
    if (isOwn && taken_) change(*taken_, message);  // it comes from there
}

void StageMessages::hearWholeStage(const Message& message) {
    ++stagesTold_;
    // Where two have begun at once, the stage of whoever was there first holds.
    const bool isAnother = !isNew_ && message.tune != common_->id;
    const bool isOverruled = isAnother && placeOf(message.senderId) < elders();
    if (isAnother && elders() == 0) run(tellNewcomer());
    if (!isNew_ && !isOverruled) return;
    if (const auto scene = sceneIn(message.content, message.tune)) begin(*scene);
}

}  // namespace Kelvaro

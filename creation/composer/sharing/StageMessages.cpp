#include "creation/composer/sharing/StageMessages.h"

#include <algorithm>

#include "engine/cloud/Cloud.h"
#include "engine/core/Log.h"
#include "engine/files/Records.h"

namespace Kelvaro {

using namespace engine;

REGISTER(StageMessages);

void StageMessages::onStart() {
    const std::pair<const char*, Handler> handlers[]{{"LoadScene", &StageMessages::OnLoadScene},
                                                     {"SyncScene", &StageMessages::OnSyncScene},
                                                     {"AddCharacterNote", &StageMessages::OnCharacterNote},
                                                     {"RemoveCharacterNote", &StageMessages::OnCharacterNote},
                                                     {"Cheer", &StageMessages::OnCheerForScene}};
    for (const auto& entry : handlers)
        get<KelvaroPerformSharePlay>()->AddJsonMessageHandler(
            entry.first,
            [this, handler = entry.second](const Message& message) { receive(message, handler); });
    get<GroupActivity>()->onNewcomer.connect(*this, [this] { haveClipsChanged_ = true; });
    listenToStage();
}

void StageMessages::sharePlayStartNewGroupActivity(const DatabaseReference& tunes) {
    get<GroupActivity>()->start(tunes.child("groupActivity"));
    isSharing_ = true;
    onTheirWay_.clear();
}

void StageMessages::endSharePlayActivity() {
    get<GroupActivity>()->end();
    isSharing_ = false;
}

// Out

void StageMessages::listenToStage() {
    const auto noteTeller = [this](const char* name) {
        return [this, name](const KelvaroCharacterSoundClipNote& note) {
            send(name, toJson(note, JsonForm::Compact));
            isClipTold_ = true;
        };
    };
    kelvaromal->onNoteAdded.connect(*this, noteTeller("AddCharacterNote"));
    kelvaromal->onNoteRemoved.connect(*this, noteTeller("RemoveCharacterNote"));
    kelvaromal->onClipChanged.connect(
        *this, [this](int) { haveClipsChanged_ |= !std::exchange(isClipTold_, false); });
    kelvaromal->onSceneChanged.connect(*this, [this] { hasSceneChanged_ = true; });
    files->onSceneLoaded.connect(*this, [this](const KelvaroUserSong&, const KelvaroUserPerformScene& scene) {
        send("LoadScene", toJson(scene, JsonForm::Compact));
    });
}

void StageMessages::onLateFrame() {
    const bool withClips = std::exchange(haveClipsChanged_, false);
    if ((!std::exchange(hasSceneChanged_, false) && !withClips) || !isSharing_) return;
    send("SyncScene", toJson(withClips ? captureSharedScene(*kelvaromal) : kelvaromal->captureSyncScene(),
                             JsonForm::Compact));
}

/// Nothing that was received is sent on.
void StageMessages::send(const std::string& name, const std::string& content) {
    if (!isSharing_ || isReceiving_) return;
    KelvaroPerformSharePlay& relay = *get<KelvaroPerformSharePlay>();
    Message message{.senderId = relay.mySenderId, .name = name, .content = content};
    if (name == "LoadScene") message.timestamp = cloud().now();
    onTheirWay_.push_back(message.senderId + name + content);
    relay.SendJsonMessage(message);
}

// In

void StageMessages::receive(const Message& message, Handler handler) {
    const auto own = std::ranges::find(onTheirWay_, message.senderId + message.name + message.content);
    if (own == onTheirWay_.end()) {
        wasOvertaken_ = !onTheirWay_.empty();
    } else {
        onTheirWay_.erase(onTheirWay_.begin(), own + 1);
        const bool isAppliedAgain = wasOvertaken_ && message.name != "Cheer";
        wasOvertaken_ &= !onTheirWay_.empty();
        if (!isAppliedAgain) return;
    }
    isReceiving_ = kelvaromal->isSyncing = true;
    try {
        (this->*handler)(message);
    } catch (const std::exception& error) {
        logException("a message of the group activity", error);
    }
    isReceiving_ = kelvaromal->isSyncing = false;
}

void StageMessages::OnLoadScene(const Message& message) {
    KelvaroUserSong& entry = *get<KelvaroUserSong>();
    entry.kelvaroUserPerformScene = TryDeserializePerformScene(message.content);
    if (entry.kelvaroUserPerformScene) files->getSceneFromFile(&entry);
}

void StageMessages::OnSyncScene(const Message& message) {
    if (const auto scene = TryDeserializePerformScene(message.content)) applySharedScene(*kelvaromal, *scene);
}

/// The stage passes over what is out of range, or for a position where nobody stands.
void StageMessages::OnCharacterNote(const Message& message) {
    KelvaroCharacterSoundClipNote note;
    if (!fromJson(message.content, note))
        return logWarning("TryDeserializeKelvaroSoundClipNote : kelvaroCharacterSoundClipNote is invalid");
    // Also before adding: an own note that is applied again is there already.
    kelvaromal->removeCharacterNote(note.characterNr, note);
    if (message.name == "AddCharacterNote") kelvaromal->addCharacterNote(note.characterNr, note);
}

}  // namespace Kelvaro

/*
 * Remembers the song it asks about, and on confirmation deletes its file and then its object.
 */
#include "creation/machine/DeleteMusicMachineSongWindow.h"

#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/scene/World.h"

namespace Kelvaro {

using namespace engine;

REGISTER(DeleteMusicMachineSongWindow);

void DeleteMusicMachineSongWindow::showDeleteFileWindow(KelvaroUserSong& song) {
    selectedKelvaroMusicSong_ = &song;
    confirmDeleteSongText->text = song.songName->text;
    object().show();
}

void DeleteMusicMachineSongWindow::confirmDeletion() {
    // Leaves the member empty, so a second confirmation finds no song and returns.
    const Ref<KelvaroUserSong> song = std::exchange(selectedKelvaroMusicSong_, {});
    if (!song) return;
    // The file goes first: when that fails, the song's object stays.
    if (const Outcome removed = files().remove(song->assetPath); !removed)
        return logWarning("DeleteMusicMachineSongWindow.confirmDeletion - {0}", removed.error);
    world().destroy(song->object());
}

}  // namespace Kelvaro

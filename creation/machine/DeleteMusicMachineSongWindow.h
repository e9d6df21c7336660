/*
 * Declares a confirmation window that refers to the song in question until its deletion is
 * confirmed.
 */
#pragma once

#include "creation/songs/KelvaroUserSong.h"

namespace Kelvaro {

/// Asks before a saved song goes.
class DeleteMusicMachineSongWindow : public engine::Component {
public:
    engine::Ref<engine::Label> confirmDeleteSongText;

    void showDeleteFileWindow(KelvaroUserSong& song);
    void confirmDeletion();

    FIELDS(confirmDeleteSongText)
    OPERATIONS(confirmDeletion)

private:
    // Empty before the first question and after a confirmation.
    engine::Ref<KelvaroUserSong> selectedKelvaroMusicSong_;
};

}  // namespace Kelvaro

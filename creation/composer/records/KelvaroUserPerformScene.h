#pragma once

#include <string>
#include <vector>

#include "courses/musicians/KelvaroUserSoundClip.h"

namespace Kelvaro {

/// What every performance keeps to.
namespace Perform {
constexpr int positions = 4;   // on the stage; there are as many types of musician
constexpr int nobody = -1;     // the type on an empty position, in a scene for other devices
constexpr int drumVolume = 4;  // its place among the volumes, after those of the positions
constexpr int drumRows = 6;
constexpr int mostPages = 4;
constexpr int pageSeconds = 8;
constexpr int beatChoices[]{4, 8, 16};
constexpr int defaultBeats = 8;
constexpr int defaultVolume = 100, loudest = 150;  // percent; for the drums a velocity, cut at 127
constexpr float slowest = 0.5f, fastest = 3;
constexpr std::size_t mostNotes = 1000;  // of a clip; more than keyboard and boards can put there
}  // namespace Perform

/// A note on its way to another device.
struct KelvaroCharacterSoundClipNote : KelvaroSoundClipNote {
    int characterNr = 0;  // the position on the stage

    MORE_FIELDS(KelvaroSoundClipNote, characterNr)
};

/// One performance of the band composer, as files, the gallery and other devices have it.
struct KelvaroUserPerformScene {
    using Numbers = std::vector<int>;

    std::string sceneName;
    // By position on the stage.
    Numbers charactersInOrder;          // a `CharacterEnum`; in a file 0 also where nobody stands
    Numbers characterInstruments;       // a `KelvaroCharacterInstruments`
    Numbers instrumentOffsets;          // the note of the keyboard's middle C
    Numbers characterVolume;            // percent, and then the drum board's
    int rhythmBeats = 0, seqBeats = 0;  // boxes on a page of the drum board and of the note board
    float speed = 0;
    int pages = 0;
    // The gallery's.
    int viewCount = 0, likes = 0;
    std::string submitDate, status;
    int background = 0;
    // By type of musician, wherever it stands.
    Numbers charHats, charCostumes, charGlasses, charAccessory;
    bool uploaded = false;
    /// By position. Somebody stands where a clip holds notes; a single note only holds the place.
    std::vector<KelvaroUserSoundClip> clips;
    Numbers rhythmNotes;  // of each drum box, or 0: page by page, row by row
    std::string id;       // in the gallery; on a shared stage the tune's

    /// Whatever it was read from, afterwards all lists but `clips` and an empty `charHats` have their full
    /// lengths, and all values are such as a stage can take. No type stands on two positions.
    void bringIntoRange();
    /// From what devices tell each other, with `Perform::nobody` on empty positions, to what a file has.
    KelvaroUserPerformScene asFile() const;
    bool operator==(const KelvaroUserPerformScene&) const = default;

    FIELDS(sceneName, charactersInOrder, characterInstruments, instrumentOffsets, characterVolume,
           rhythmBeats, seqBeats, speed, pages, viewCount, likes, submitDate, status, background, charHats,
           charCostumes, charGlasses, charAccessory, uploaded, clips, rhythmNotes, id)
};

/// Whether a stage can play it: for single notes from outside.
bool isInRange(const KelvaroSoundClipNote& note);

}  // namespace Kelvaro

/*
 * Tells whether an erasure took notes away, and mends both scenes, with ranges first because
 * ending held notes relies on the page count.
 */
#include "creation/composer/records/Erasures.h"

#include "creation/composer/records/ClipNotes.h"
#include "creation/composer/records/SceneMerge.h"

namespace Kelvaro {

bool Erasure::hasNotes() const { return lacksNewNotes(after, after, before); }

void Erasure::mend() {
    for (KelvaroUserPerformScene* scene : {&before, &after}) {
        scene->bringIntoRange();
        scene->clips.resize(Perform::positions);
        endEveryNote(*scene);
    }
}

}  // namespace Kelvaro

#pragma once

#include <string>

#include "engine/assets/ContentAsset.h"
#include "engine/core/Describe.h"
#include "notation/engraving/TimemapData.h"
#include "notation/engraving/Toolkit.h"
#include "shared/LevelTypeEnum.h"

namespace Kelvaro::Notation {

/// Options of the engraver by their names, in place of the app's own.
class VerovioStringOptionsSO final : public engine::ContentAsset {
public:
    Toolkit::Options options;

    FIELDS(options)
};

/// Which options go with which kind of level.
class VerovioConversionSettingsSO final : public engine::ContentAsset {
public:
    engine::Ref<VerovioStringOptionsSO> defaultSettings;
    std::map<std::string, engine::Ref<VerovioStringOptionsSO>> settings;  // by the kind's name: "typeRhythm"

    VerovioStringOptionsSO* settingsFor(SharedUtil::LevelTypeEnum levelType) const;

    FIELDS(defaultSettings, settings)
};

/// One endless line, on which each note has as much room as it has time.
const Toolkit::Options& DefaultVerovioOptions();

struct EngravingOrder {
    std::string score;  // MusicXML or MEI
    Toolkit::Options options = DefaultVerovioOptions();
    // Both put it on one line, as a rhythm: the first any score, the second one that is MEI.
    bool useXmlRhythmPercussionFix = false, useMeiRhythmPercussionFix = false;
    bool wantsMidi = false;
};

struct Engraving {
    std::string svg;  // ready for the builder
    TimemapData timemap;
    std::string options;  // all that the engraver went by, as JSON
    std::string
        midi;  // a file with 480 ticks a quarter note: the tempo on track 0, then a track for each staff
};

/// With the one toolkit that all share, one order after the other. It takes some tenths of a second: call it
/// `inBackground`. Throws a `NotationError` that says why a score is refused.
Engraving engrave(const EngravingOrder& order);

}  // namespace Kelvaro::Notation

namespace Kelvaro::Notation::NotationHelper {

/// Rewrites MEI for a percussion staff of one line.
std::string MakeMeiContentPercussiveSingleStaffLine(std::string mei);

}  // namespace Kelvaro::Notation::NotationHelper

#pragma once

#include <memory>

#include "engine/assets/ContentAsset.h"
#include "engine/audio/AudioClip.h"
#include "engine/core/Describe.h"
#include "engine/scene/Template.h"

namespace Kelvaro {

enum class LearningCardType { Instrument = 0, Notation = 1, Information = 2, Pianokey = 3, Prefab = 4 };

/// A card that teaches one thing about music. Levels name theirs; courses/learningcards/ has the kinds.
class LearningCardSO : public engine::ContentAsset {
public:
    LearningCardType learningCardType = LearningCardType::Instrument;
    std::shared_ptr<engine::Template> learningCardPrefab;  // what a `Prefab` card shows
    float learningCardPrefabTime = 5;                      // and for how many seconds
    std::shared_ptr<engine::AudioClip> speech;             // said as it opens on a map
    std::shared_ptr<engine::AudioClip> sungSpeech;         // the same, for whom notes are do, re, mi

    FIELDS(learningCardType, learningCardPrefab, learningCardPrefabTime, speech, sungSpeech)
};

}  // namespace Kelvaro

/*
 * Holds the one table that says how each kind of level is played, what it practises, which
 * instruments are heard and how its node looks. `kindOf` looks up a row by its type and falls back
 * to defaults; `kindsAbout` goes the other way and collects the types of one subject. Both read
 * the same constant rows through `kindsOfLevels`, so no state changes and the calls need no order.
 */
#include "courses/content/LevelKinds.h"

#include <algorithm>
#include <span>

#include "engine/core/EnumNames.h"

namespace Kelvaro {

namespace {

// A row names only what differs from the defaults in `KindOfLevel`. `typeJam` has no scene, so its
// levels name their own; `typeKaraokeLS` has no node and stays `Plain`; the `wendrel_` rows set
// `keepsResult` alone and keep the white ring. C++ wants the initialisers in the order in which
// the struct declares its fields. The array is static, so the span and the references into it stay
// valid after the return.
std::span<const KindOfLevel> kindsOfLevels() {
    using enum KindOfLevel::Type;
    using enum KindOfLevel::Subject;
    using enum KindOfLevel::Sound;
    using enum KindOfLevel::Node;
    // clang-format off
    static constexpr KindOfLevel kinds[] = {
        {.type = typeInstrument, .scene = "SkillGameFlexLS", .game = "SkillGameManagerInstrument",
         .subject = Instruments, .node = Listening, .ringColor = "#85FFA5", .usesDifficulty = true},
        {.type = typeInstrumentFind, .scene = "SkillGameFlexLS", .game = "SkillGameManagerInstrumentFind",
         .subject = Instruments, .node = Listening, .ringColor = "#46BC86", .usesDifficulty = true},
        {.type = typeInstrumentQuick, .scene = "SkillGameFlexLS", .game = "SkillGameManagerInstrumentQuick",
         .subject = Instruments, .node = Memory, .ringColor = "#036029", .usesDifficulty = true},
        {.type = typeInstrumentQuickFind, .scene = "MemorySkillGame", .game = "FastInstrumentFindGame",
         .subject = Instruments, .node = Memory, .ringColor = "#036029"},
        {.type = typeMatchTwo, .scene = "MemorySkillGame", .game = "MemorySkillGame",
         .subject = Instruments, .node = Memory, .ringColor = "#258E50", .usesDifficulty = true},

        {.type = typeRhythm, .scene = "SkillGameFlexLS", .game = "SkillGameManagerRhythm",
         .subject = Rhythm, .sound = RhythmInstrument, .node = Notes, .ringColor = "#CEC0F9"},
        {.type = typeRhythmFind, .scene = "SkillGameFlexLS", .game = "SkillGameManagerRhythmFind",
         .subject = Rhythm, .sound = RhythmInstrument, .node = Listening, .ringColor = "#7849A5"},
        {.type = typeMatchTwoRhythm, .scene = "MemorySkillGame", .game = "MemorySkillGameRhythm",
         .subject = Rhythm, .node = Memory, .ringColor = "#5B2481", .usesDifficulty = true},
        {.type = typeRhythmTap, .scene = "SkillGameFlexLS", .game = "SkillGameManagerRhythmTap",
         .subject = Rhythm, .node = Notes, .ringColor = "#8B76B7"},

        {.type = typeMatchTwoMelody, .scene = "MemorySkillGame", .game = "MemorySkillGameMelody",
         .subject = Melody, .node = Memory, .ringColor = "#E2B354", .usesDifficulty = true},
        {.type = typeMelody, .scene = "SkillGameFlexLS", .game = "SkillGameManagerMelody",
         .subject = Melody, .sound = MelodyInstrument, .node = Notes, .ringColor = "#FCF2A7"},
        {.type = typeMelodyFind, .scene = "SkillGameFlexLS", .game = "SkillGameManagerMelodyFind",
         .subject = Melody, .sound = MelodyInstrument, .node = Listening, .ringColor = "#FFD777"},

        {.type = typePiano, .scene = "SkillGamePianoLSPlayAlong", .game = "SkillGameManagerPiano",
         .subject = Piano, .sound = Band, .node = Keyboard, .ringColor = "#D35E5E",
         .usesDifficulty = true, .usesInputMethod = true},
        {.type = typePianoLS, .scene = "SkillGamePianoLS", .game = "SkillGameManagerPiano",
         .subject = Piano, .sound = Band, .node = PlayAlong, .ringColor = "#F59493", .usesInputMethod = true},
        {.type = typeKaraokeLS, .scene = "SkillGameKaraokeLSPlayAlong", .game = "SkillGameManagerPiano",
         .subject = Piano, .sound = Band, .ringColor = "#F39F52"},
        {.type = typeClapLS, .scene = "SkillGameClapLSPlayAlong", .game = "SkillGameManagerPiano",
         .node = Drum, .ringColor = "#F39F52"},

        {.type = typeMatchTwoSound, .scene = "MemorySkillGame", .game = "MemorySkillGameSound",
         .usesDifficulty = true},
        {.type = typeEduCardGuessSkillGame, .scene = "MemorySkillGame",
         .node = Question, .ringColor = "#F39F52", .usesDifficulty = true},

        {.type = typeJam, .node = Jam, .ringColor = "#52D1F3", .givesStars = false},
        {.type = typeReward, .node = Gift, .ringColor = "#28867E", .givesStars = false},
        {.type = typeLearningCard, .node = Card, .ringColor = "#5D568E", .givesStars = false},
        {.type = typeKeyReward, .node = Key, .ringColor = "#52D1F3", .givesStars = false},
        {.type = typeDiplomaCourseFinished, .node = Diploma, .ringColor = "#39698F", .givesStars = false},

        {.type = wendrel_Instructions, .keepsResult = true},
        {.type = wendrel_Wordbook, .keepsResult = true},
        {.type = wendrel_Questions, .keepsResult = true},
        {.type = wendrel_SpellingGame, .keepsResult = true},
    };
    // clang-format on
    constexpr auto types = engine::EnumNames<KindOfLevel::Type>::names;
    // Empty names stand for no type and are taken off before the comparison; what remains must
    // equal the number of rows, 27 here. A new type without a row therefore stops the build. Only
    // the numbers are compared, so give each type exactly one row.
    static_assert(std::ssize(types) - std::ranges::count(types, "") == std::ssize(kinds),
                  "a kind lacks its row");
    return kinds;
}

}  // namespace

// Compares the `type` of the rows from the top, so the first match counts. For `typeMelodyFind` it
// gives the row whose `sound` is `MelodyInstrument`, which `LevelVisit::to` then uses to choose
// the instruments.
const KindOfLevel& kindOf(KindOfLevel::Type type) {
    // Static as well, because a reference to it is returned. A type without a row thus gets no
    // scene or game, a plain white node and `givesStars` true.
    static constexpr KindOfLevel unknown;
    const auto kinds = kindsOfLevels();
    const auto row = std::ranges::find(kinds, type, &KindOfLevel::type);
    return row == kinds.end() ? unknown : *row;
}

// Keeps the order of the table: `Rhythm` gives `typeRhythm`, `typeRhythmFind`,
// `typeMatchTwoRhythm` and `typeRhythmTap`. Rows that name no subject come under `Other`, and so
// does `typeClapLS`, though it shares its game class with the piano kinds.
std::vector<KindOfLevel::Type> kindsAbout(KindOfLevel::Subject subject) {
    std::vector<KindOfLevel::Type> types;
    for (const KindOfLevel& kind : kindsOfLevels())
        if (kind.subject == subject) types.push_back(kind.type);
    return types;
}

}  // namespace Kelvaro

/*
 * Gathers the musicians that have a song player, loads the song into their players and starts them
 * together, muted. Giving a musician an instrument updates the hint and raises `onPartJoined`.
 * When the song ends, `finishSong` shows the panel with the stars, and `restartMidi` begins
 * another round. Progress through the levels is saved apart from that, when the app quits or the
 * jam is destroyed.
 */
#include "courses/jam/JamManagerScript.h"

#include <algorithm>

#include "app/GameManagerScript.h"
#include "app/localization/KelvaroLocalizedText.h"
#include "courses/content/CourseProgress.h"
#include "courses/content/SelectedLevel.h"
#include "courses/musicians/GameHelper.h"
#include "courses/musicians/SkillGameHelper.h"
#include "engine/scene/World.h"
#include "instruments/keyboard/PianoScript.h"
#include "playerdata/UserManagerScript.h"

using namespace engine;

namespace Kelvaro {

REGISTER(JamManagerScript);

namespace {

/// None where nobody could keep progress.
const GameManagerScript* gameWithPlayer() {
    return UserManagerScript::instance ? GameManagerScript::instance.get() : nullptr;
}

}  // namespace

// The start

void JamManagerScript::onStart() {
    SetupCharactersAndMidiConnection();
    if (midiSeqKaraokeScripts.empty()) return;
    // The first player's end stands for the song's, so that a round ends once and not once per
    // musician.
    midiSeqKaraokeScripts.front()->OnFinished.connect(*this, [this] { finishSong(); });
    restartMidi();
}

void JamManagerScript::SetupCharactersAndMidiConnection() {
    for (CharacterScript* character : Util::GameHelper::FindCharacterScriptsWithTag("Character")) {
        // A musician without a player is left out of both lists, so later loops needn't check for
        // one.
        if (!character || !character->midiSeqKaraokeScript()) continue;
        characterScripts.emplace_back(character);
        midiSeqKaraokeScripts.emplace_back(character->midiSeqKaraokeScript());
        character->onInstrumentGiven.connect(*this, [this] {
            showHint();
            onPartJoined();
        });
    }
}

void JamManagerScript::restartMidi() {
    endJamGUI->object().hide();
    SetupMidi();
    // With a song given, one player that failed to load it keeps the whole band from starting.
    // Without one the players start with what they have.
    if (!midiTextAsset || IsAllMidiInitialized()) StartJam();
}

void JamManagerScript::SetupMidi() {
    for (const auto& player : midiSeqKaraokeScripts) {
        // `PlayMidi` is to start them together, so none may begin by itself.
        player->playOnStart = player->metronome = false;
        player->Stop();
        if (midiTextAsset) player->Initialize(midiTextAsset);
        if (useOldMidi) SetupOldMidi(*player);
    }
}

void JamManagerScript::SetupOldMidi(MidiSeqKaraokeScript& player) {
    Util::GameHelper::ResetMidiTracks(&player, 0);  // tracks without a program would be passed over
    Util::GameHelper::SetupOldMidiTracks(&player);
    player.setInstrumentByTrackName = true;  // or stopping would forget them
}

bool JamManagerScript::IsAllMidiInitialized() const {
    return std::ranges::all_of(midiSeqKaraokeScripts,
                               [](const auto& player) { return player->IsInitialized(); });
}

void JamManagerScript::StartJam() {
    if (auto* piano = world().find<PianoScript>()) {
        piano->setPianoState(PianoScript::PianoState::Enabled);
        piano->enableAllPianoButtons();
    }
    PlayMidi();
    showHint();
}

bool JamManagerScript::hasBand() const {
    return std::ranges::any_of(characterScripts, [](const auto& character) {
        return character->currentActiveInstrumentName != KelvaroCharacterInstruments::None;
    });
}

void JamManagerScript::showHint() {
    // Depends on the panel and the band, so it is called again after either changes.
    if (hint) hint->setActive(!endJamGUI->object().isActive() && !hasBand());
}

void JamManagerScript::PlayMidi() {
    midiSeqKaraokeScripts.PlayMidi(/*pickupbar=*/false);
    // The order matters: muting after the loop below would silence the musicians who already hold
    // an instrument. That loop passes the instrument they have, hence the force.
    midiSeqKaraokeScripts.MuteAll();
    for (const auto& character : characterScripts)
        character->changeToInstrument(character->currentActiveInstrumentName, /*force=*/true);
}

// The end

void JamManagerScript::finishSong() {
    // The count goes on through restarts, so stars are given for the first round and not for
    // replays. They come before `SetupEnding`, which reads the progress for its text.
    if (++playCount == 1) SkillGameHelper::giveCourseLevelStars();
    SetupEnding();
    // Must be set before the panel is shown below.
    endJamGUI->get<AudioSource>()->playWhenShown = hasBand();  // it praises the band
    endJamGUI->object().show();
    // Comes after the panel is shown, because its being active is what hides the hint.
    showHint();
    for (const auto& character : characterScripts)
        if (character->childRigController) character->childRigController->PlayVictory();
}

/// Outside a course there are no stars to tell of, and the title stays the song's.
void JamManagerScript::SetupEnding() {
    // Is null without a user manager, so `userManager()` below is reached just when there is one.
    const GameManagerScript* game = gameWithPlayer();
    const KelvaroCourseSO* course = game ? game->kelvaroCourse.get() : nullptr;
    endJamGUI->endJamStarText->object().parent()->setActive(course != nullptr);
    if (!course) return;
    endJamGUI->endJamStarText->text = CourseProgress(*course, userManager().pdata()).starsText();
    KelvaroLocalizedText::write(*endJamGUI->endJamCourseText, course->title, course->title);
}

void JamManagerScript::finishLevel() {
    const auto level = SelectedLevel::find();
    if (!level || GameManagerScript::instance->selectedSkillGametype != SharedUtil::LevelTypeEnum::typeJam)
        return;
    // With top level 3, leaving level 3 raises it to 4, and leaving level 2 changes nothing. The
    // test also covers quitting followed by destruction: the second call finds 4 instead of 3 and
    // returns.
    if (userManager().pdata().GetTopLevelNr(level->mapName) != level->levelNr) return;
    const auto moveOn = [&](PData& player) {
        player.SetTopLevelNr(level->mapName, level->levelNr + 1);
        player.SetJustFinishedJamGame(true);
    };
    userManager().SavePlayerProgress(moveOn, {"topLevel", "justFinishedAJamGame"}, false);
}

void JamManagerScript::showItems(bool areShown) {
    for (const auto& item : itemsToHideOrUnhideDuringPopover) item->setActive(areShown);
}

}  // namespace Kelvaro

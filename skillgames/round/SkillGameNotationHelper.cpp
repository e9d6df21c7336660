/*
 * Turns the path of a song into the path of its written page, and puts that page on an answer
 * button or the notation canvas. The two link methods frame the holder, choose long or normal
 * notation, tie the right option to the first musician and hand over to
 * loadNotationRhythmOrMelody, which prepares the controller before showPage starts the loading.
 * The static levelType steers the choice of long notation and is copied to each controller, so it
 * must be set before pages are linked.
 */
#include "skillgames/round/SkillGameNotationHelper.h"

#include "app/road/Refusal.h"
#include "courses/musicians/GameHelper.h"
#include "courses/musicians/SkillGameHelper.h"
#include "engine/core/Log.h"
#include "engine/scene/World.h"
#include "engine/ui/Box.h"
#include "notation/NotationHelper.h"
#include "notation/view/NotationPosition.h"
#include "skillgames/answers/OnClickScript.h"

using namespace engine;

namespace Kelvaro {

namespace {

// The search goes on behind the inserted text, because a replacement may contain `old`. In "a.mid"
// with ".mid.svg.txt" for ".mid", the match is at 1 and the next search starts at 13, the end;
// starting at 1 again would never finish.
std::string withEach(std::string text, std::string_view old, std::string_view replacement) {
    for (std::size_t at = 0; (at = text.find(old, at)) != std::string::npos; at += replacement.size())
        text.replace(at, old.size(), replacement);
    return text;
}

// For "Exercises/Song 3/2 a.mid" and the SVG ending, the first path is "ExercisesSvg/Song 3/2
// a.mid.svg.txt" and the second "Exercises/Song 3/2 a.mid.svg.txt". Without "Exercises/" in the
// path, both are the same.
AssetCatalogue::Text findExercise(const std::string& file, std::string_view ending, std::string_view folder) {
    const std::string beside = withEach(file, ".mid", ending);
    return AssetCatalogue::GetTextAsset(withEach(beside, "Exercises/", folder), beside);
}

/// Makes a button or the canvas the frame of a notation.
Notation::NotationController& framedNotation(SceneObject& holder) {
    // Must be asked before linking, which adds the NotationRef. Colours and click settings are
    // changed only the first time; picture and unpressed state are set on every call.
    const bool isNew = !holder.get<Notation::NotationRef>();
    auto& controller = SkillGameNotationHelper::linkNotationToGameObject(holder, holder);
    auto* click = holder.get<OnClickScript>();
    if (auto* shadow = holder.get<Shadow>()) shadow->setEnabled(false);
    if (click && isNew) {
        click->notationController = &controller;
        click->useShadow = true;
        click->correctColor.a = click->wrongColor.a = 0;
    }
    if (auto* frame = holder.get<Image>()) {
        if (isNew) frame->color.a = 0;
        frame->picture = highlightSprite("fill_9slice1");
        frame->type = Image::Type::Sliced;
    }
    if (click) click->setButtonUnPressedState();
    return controller;
}

}  // namespace

AssetCatalogue::Text SkillGameNotationHelper::FindSvgExerciseAssetFromFile(const std::string& file) {
    return findExercise(file, ".mid.svg.txt", "ExercisesSvg/");
}

// The ending takes the place of ".mid" here, so "2 a.mid" becomes "2 a.mei", while the SVG name
// keeps its ".mid".
AssetCatalogue::Text SkillGameNotationHelper::FindMeiExerciseAssetFromFile(const std::string& file) {
    return findExercise(file, ".mei", "ExercisesMei/");
}

AssetCatalogue::Text SkillGameNotationHelper::FindMusicXmlExerciseAssetFromFile(const std::string& file) {
    return findExercise(file, ".xml.txt", "ExercisesXml/");
}

CharacterScript* SkillGameNotationHelper::FindFirstCharacterScript() {
    for (CharacterScript* character : Util::GameHelper::FindCharacterScriptsWithTag("Character"))
        if (character) return character;
    return nullptr;
}

// The cast gives null both for an empty reference and for a controller of another kind.
Notation::NotationController* SkillGameNotationHelper::notationOf(const CharacterScript& character) {
    return dynamic_cast<Controller*>(character.notationController.get());
}

Notation::NotationController& SkillGameNotationHelper::linkNotationToGameObject(SceneObject& optionGO,
                                                                                SceneObject& canvasGO) {
    auto& reference = optionGO.getOrAdd<Notation::NotationRef>();
    // A child "notation" says where on the object the page belongs.
    SceneObject& room = canvasGO.child("notation") ? *canvasGO.child("notation") : canvasGO;
    // The page is loaded once per object; later calls return the same controller, so its earlier
    // handlers are still on it.
    if (!reference.notationGO)
        reference.notationGO = &Notation::NotationHelper::loadNotationLayoutPrefab(&room);
    return *reference.notationGO->get<Controller>();
}

bool SkillGameNotationHelper::GetUseLongNotation(const Files& notationFiles) {
    using enum SharedUtil::LevelTypeEnum;
    // The first file speaks for the whole list. An empty list gives -1, which is none of the songs
    // below; song 6 is long for melody but not for rhythm.
    const int song = notationFiles.empty() ? -1 : SkillGameHelper::GetCurrentSongNrFromPath(notationFiles[0]);
    return ((song == 7 || song == 9) && (levelType == typeMelody || levelType == typeRhythm)) ||
           (song == 6 && levelType == typeMelody);
}

void SkillGameNotationHelper::linkPlayerOptionButtonsToNotationRhythmOrMelody(const Numbers& correctArray,
                                                                              const Numbers& answers,
                                                                              const Files& notationFiles) {
    CharacterScript* character = FindFirstCharacterScript();
    const auto buttons = Util::GameHelper::findAllPlayerOptionButtons();
    // `nr` counts buttons and files alike, while answers[nr] is a place in the pool. With answers
    // {4, 9, 2} and 9 as the right option, button 1 gets the musician's player and the others
    // none. Surplus buttons or answers are left out.
    for (std::size_t nr = 0; nr < std::min(buttons.size(), answers.size()); ++nr) {
        Controller& nc = framedNotation(*buttons[nr]);
        nc.useLongNotation = GetUseLongNotation(notationFiles);
        const bool isHeard = character && Util::GameHelper::IsAnswerCorrect(correctArray, answers[nr]);
        if (isHeard) character->notationController = &nc;
        loadNotationRhythmOrMelody(int(nr), notationFiles.at(nr),
                                   isHeard ? character->midiSeqKaraokeScript() : nullptr, nc);
    }
}

void SkillGameNotationHelper::linkPlayerOptionButtonsToNotationRhythmOrMelodyFind(
    const Numbers& correctArray, const Numbers& answers, const Files& notationFiles) {
    CharacterScript* character = FindFirstCharacterScript();
    SceneObject* canvas = world().findByTag("NotationCanvas");
    if (!character || !canvas) return;
    Controller& nc = framedNotation(*canvas);
    nc.useLongNotation = GetUseLongNotation(notationFiles);
    if (nc.useLongNotation) canvas->get<Box>()->setSize({1000, 220});
    character->notationController = &nc;

    // Finds the place of the right option among the answers, since the files are in that order: 9
    // in {4, 9, 2} gives 1. Of duplicates, the last one counts.
    int idx = 0;
    for (int i = 0; i < std::ssize(answers); ++i)
        if (answers[i] == correctArray.at(0)) idx = i;
    logInfo("Correct Answer: {0}", correctArray.at(0));
    logInfo("Correct Answer idx: {0}", idx);
    logInfo("NotationFiles.Length: {0}", notationFiles.size());
    // at() throws if there is no such file, which makes the plain index below valid.
    logInfo("NotationFiles: {0}", notationFiles.at(idx));
    loadNotationRhythmOrMelody(idx, notationFiles[idx], character->midiSeqKaraokeScript(), nc);
}

void SkillGameNotationHelper::showPage(const std::string& file, Controller& nc) {
    const auto refuseLevel = [](const std::string& why) { refuse(why, AfterRefusal::BackToMap); };
    // Controllers are used again, so the old handler goes first; otherwise one fault would refuse
    // the level several times. The new one must be in place before setSvgFile, to hear of a
    // damaged page.
    nc.onRefused.disconnect(nc);
    nc.onRefused.connect(nc, refuseLevel);
    nc.setSvgFile(FindSvgExerciseAssetFromFile(file));
    if (!nc.svgFile) refuseLevel(file + ": there is no such page of notes");
}

/// The page stands still: one that followed the song would give the answer away.
void SkillGameNotationHelper::loadNotationRhythmOrMelody(int nr, const std::string& file,
                                                         MidiSeqKaraokeScript* player, Controller& nc) {
    nc.levelType = levelType;
    nc.midiSeqKaraokeScript = player;
    // A player with exactly one track uses track 0; one with more tracks, or no player at all,
    // gives 1.
    nc.mainMidiTrackNr = player && player->tracks().size() == 1 ? 0 : 1;
    nc.useMidiPosition = false;
    nc.afterLoadingNotationDelegate.disconnect(nc);
    // Connected before showPage, so that the end of loading isn't missed. It takes itself off when
    // it runs, so a later page doesn't bring back this `nr`.
    nc.afterLoadingNotationDelegate.connect(nc, [nr, &nc] {
        nc.afterLoadingNotationDelegate.disconnect(nc);
        if (auto* player = nc.midiSeqKaraokeScript.get())
            Notation::NotationHelper::linkNotationToMidi(nr, player, &nc);
        nc.ResetPosition(0);
        nc.state = Controller::State::STATIC;
    });
    showPage(file, nc);
    nc.svgFileName = file;
}

}  // namespace Kelvaro

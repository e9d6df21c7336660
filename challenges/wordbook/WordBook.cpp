/*
 * Plays the word book in rounds. A round hands the next words to the shelf's slots; a label
 * dropped on its thing moves to `extraShelf`, and once no label is left on the shelf the next
 * round begins. That round first leaves copies of the placed labels in the picture, because the
 * labels themselves are used again. `handedOut_` runs on through the rounds, and when it has
 * reached the number of entries the score board comes.
 */
#include "challenges/wordbook/WordBook.h"

#include "app/localization/Worded.h"
#include "challenges/picture/JScene.h"
#include "engine/animation/Tweens.h"
#include "engine/scene/World.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/PlaceUnder.h"

namespace Kelvaro {

using namespace engine;

REGISTER(WordBook);

namespace {
constexpr float placedLabelScale = 0.62f;
}

JChallenge::Objects WordBookEntry::objects() const {
    JChallenge::Objects all{entryObject};
    all.insert(all.end(), extraObjects.begin(), extraObjects.end());
    return all;
}

// Puts the label below the thing, or above it where the shelf leaves too little room. For a box
// 100 high, `distance` is 50 + 24 = 74. With `isAboveShelf` and the box at y -220, `room` is 56,
// so the label moves up to 56 below the middle; at -250 just 26 is left, and it goes 74 above.
Vec3 placeForLabel(const SceneObject& thing, bool isAboveShelf) {
    constexpr float farthest = 80, gap = 24, lowestAboveShelf = -276, leastBelow = 40;
    const Box& box = *thing.get<Box>();
    const float distance = std::min(box.size.y / 2, farthest) + gap;
    const float room = isAboveShelf ? box.position.y - lowestAboveShelf : distance;
    return thing.transform.toWorld(Vec3(0, room < leastBelow ? distance : -std::min(distance, room), 0));
}

void WordBook::activateScenePicture(bool isOn) {
    coloredScene->setActive(isOn);
    greyScene->setActive(!isOn);
}

void WordBook::showAllIndicators() {
    for (WordBookEntry& entry : wordbookEntries)
        entry.indicator = &scene().mark(*wordIndicatorTemplate, *entry.entryObject);
}

void WordBook::hideAllIndicators() {
    for (const WordBookEntry& entry : wordbookEntries)
        if (entry.indicator) entry.indicator->hide();
}

void WordBook::showUnusedIndicators() {
    for (const WordBookEntry& entry : wordbookEntries)
        if (entry.indicator) entry.indicator->setActive(!entry.entryUsed);
}

// Rounds

void WordBook::begin() {
    showAllIndicators();
    startNewWordBookChallenge();
}

std::vector<JDragObject*> WordBook::labelsOnShelf() const {
    std::vector<JDragObject*> labels;
    // A placed label is no longer a child here, and slots without a word are inactive, so what
    // remains is still to be placed.
    for (const auto& slot : scene().shelfScript->wordbook->children())
        if (slot->isActive()) labels.push_back(slot->get<JDragObject>());
    return labels;
}

void WordBook::startNewWordBookChallenge() {
    leaveCopiesOfPlacedLabels();
    if (handedOut_ >= std::ssize(wordbookEntries)) return scene().showScoreBoard();
    // Read before the loop below raises `handedOut_`; the instruction is spoken in the first round
    // only.
    const bool isFirstRound = handedOut_ == 0;
    for (const auto& slot : scene().shelfScript->wordbook->children()) {
        // With 10 words and 4 slots the rounds have 4, 4 and 2 labels, and two slots are switched
        // off in the last.
        slot->setActive(handedOut_ < std::ssize(wordbookEntries));
        if (!slot->isActive()) continue;
        JDragObject& label = *slot->get<JDragObject>();
        // The index into `wordbookEntries`, by which `help` finds the indicator.
        label.wordNr = handedOut_++;
        label.word = wordbookEntries[label.wordNr].word;
        label.spokenName = wordbookEntries[label.wordNr].wordClip;
        label.itemPlaced = false;
        label.draggable = true;
        slot->name = "word_" + label.word;
    }
    writeLabels();
    setupShelf();
    scene().instructions->readInstructions(
        instructionAudio,
        worded("pictures_drag_words", "Drag the words to the correct places in the picture."),
        /*isSpoken=*/isFirstRound);
}

void WordBook::writeLabels() {
    const bool isRead = JUserManager::Instance->readInstructions;
    for (const JDragObject* label : labelsOnShelf()) {
        // For a child who doesn't read, the text stays empty and the second child of the label is
        // shown instead.
        label->object().child(0)->get<Label>()->text = isRead ? label->word : "";
        label->object().child(1)->setActive(!isRead);
    }
}

void WordBook::leaveCopiesOfPlacedLabels() {
    SceneObject& placed = *scene().shelfScript->extraShelf;
    // The loop relies on `returnToInitialPosition` to take the label out of `placed`; otherwise
    // the first child would stay the same.
    while (SceneObject* label = placed.child(0)) {
        SceneObject& copy = world().copy(*label, scene().stars.get());
        copy.tag = "StarItem";
        copy.transform.setPosition(label->transform.position());
        copy.transform.setLocalScale({placedLabelScale, placedLabelScale, 1});
        copy.get<JDragObject>()->draggable = false;
        label->get<JDragObject>()->returnToInitialPosition();
    }
}

void WordBook::setupShelf() {
    JShelf& shelf = *scene().shelfScript;
    if (!labelsOnShelf().empty()) shelf.offer(*shelf.wordbook);
}

// Tries the exact places first: a pixel of one of the entry's things, or a spot within 30 units of
// where its label goes. Only then may a thing of another word, if drawn at the point, refuse the
// drop. Last comes the nearest of its own things, with 60 as the limit.
SceneObject* WordBook::thingFor(const WordBookEntry& entry, Vec3 point) const {
    constexpr float near = 60;  // canvas units
    const auto isOn = [&](const Ref<SceneObject>& thing) {
        return isDrawnAt(*thing, Vec2(thing->transform.toLocal(point)));
    };
    const auto isWhereItsLabelGoes = [&](const Ref<SceneObject>& thing) {
        // The difference is taken in the world and then brought into the thing's own units, in
        // which `near` is measured.
        const Vec3 away = point - placeForLabel(*thing, /*isAboveShelf=*/true);
        return glm::length(thing->transform.vectorToLocal(away)) < near / 2;
    };
    const auto things = entry.objects();
    for (const auto& thing : things)
        if (isOn(thing) || isWhereItsLabelGoes(thing)) return thing.get();
    for (const WordBookEntry& other : wordbookEntries)
        if (other.word != entry.word && std::ranges::any_of(other.objects(), isOn)) return nullptr;
    const auto nearest = placeUnder(
        point, things, [](const auto& thing) { return thing.get(); }, near);
    return nearest ? nearest->get() : nullptr;
}

bool WordBook::checkForCorrectWordbookChallengeStep(JDragObject& label) {
    const Vec2 point = label.asDrop().point;
    SceneObject* thing = nullptr;
    // Several entries may share a word, so used ones are passed over. The search stops at the
    // first match, which leaves `thing` set to the one that belongs to `entry`.
    const auto entry = std::ranges::find_if(wordbookEntries, [&](const WordBookEntry& each) {
        return !each.entryUsed && each.word == label.word && (thing = thingFor(each, Vec3(point, 0)));
    });
    if (entry == wordbookEntries.end()) {
        if (!label.hasComeBack()) scene().addFault(point);
        return false;
    }
    // Takes the label off the shelf, so it must come before the test for an empty shelf.
    place(label, *entry, *thing);
    scene().playCorrectSound();
    if (labelsOnShelf().empty()) {
        scene().celebrate();
        // A little longer than the 0.2 seconds of the tweens in `place`, because the next round
        // copies the labels from where they then are.
        callLater(&WordBook::startNewWordBookChallenge, 0.25f);
    }
    return true;
}

void WordBook::place(JDragObject& label, WordBookEntry& entry, SceneObject& thing) {
    // `itemPlaced` keeps `putDown` from sending the label home once the drag ends.
    entry.entryUsed = label.itemPlaced = true;
    label.draggable = false;
    if (entry.indicator) entry.indicator->hide();
    scene().reveal(thing);
    label.object().setParent(scene().shelfScript->extraShelf.get());
    tweens().stop(label.object());
    tween(label).scaleTo(placedLabelScale, 0.2f);
    tween(label).moveTo(placeForLabel(thing, /*isAboveShelf=*/true), 0.2f);
}

bool WordBook::help() {
    const auto labels = labelsOnShelf();
    if (labels.empty()) return false;
    const auto lightOf = [this](const JDragObject* label) {
        return wordbookEntries[label->wordNr].indicator->child(0);
    };
    // Prefers a label whose light is still off, so repeated calls go from word to word. When all
    // are lit, it is the first label again.
    const auto unlit = std::ranges::find_if(labels, [&](auto* label) { return !lightOf(label)->isActive(); });
    JDragObject* label = unlit == labels.end() ? labels.front() : *unlit;
    lightOf(label)->show();
    scene().hand->show({&label->object(), wordbookEntries[label->wordNr].entryObject});
    return true;
}

}  // namespace Kelvaro

/*
 * Shows and stores two choices of the player: the difficulty, and what the notes are played on.
 * ChangeSelection reads both from the player's record and marks the matching buttons, while the
 * two setters save a number and report it without redrawing anything themselves. That number is
 * the index into names, keys, colours and buttons alike, so all of them must keep the same order.
 */
#include "courses/map/ChangeDifficultyIndicator.h"

#include <array>

#include "app/localization/KelvaroLocalizedText.h"
#include "app/outside/KelvaroAnalytics.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

using namespace engine;

REGISTER(ChangeDifficultyIndicator);

namespace {

using ChoiceNames = std::array<const char*, 3>;

// Serves both as the text of the title and as the value in reports, so a new wording changes both.
constexpr ChoiceNames difficultyNames{"Easy", "Medium", "Advanced"};
constexpr ChoiceNames difficultyKeys{"level_difficulty_easy", "level_difficulty_medium",
                                     "level_difficulty_advanced"};
constexpr std::array<Color, 3> titleColors{{{0.3828125f, 0.6953125f, 0.56640625f, 1},
                                            {0.953125f, 0.4765625f, 0.35546875f, 1},
                                            {0.578125f, 0.20703125f, 0.21875f, 1}}};
constexpr ChoiceNames inputNames{"On - screen keyboard", "Note recognition", "USB keyboard"};
constexpr int usbKeyboard = 2;

// The empty array is made only for its size, so the valid range, 0 to 2, follows the type.
bool isChoice(int number) { return number >= 0 && number < int(ChoiceNames().size()); }

void reportChoice(const char* event, const char* property, const char* userProperty, const ChoiceNames& names,
                  int number) {
    using Report = KelvaroAnalytics::KAmplitude;
    // A number out of range is still logged as an event, but without a value, and the user
    // property keeps its last one.
    if (!isChoice(number)) return Report::logEvent(event);
    Report::setUserProperty(userProperty, names[number]);
    Report::logEvent(event, {{property, names[number]}});
}

}  // namespace

void ChangeDifficultyIndicator::ChangeTitle(int type) {
    if (!isChoice(type)) return;
    KelvaroLocalizedText::write(*text, difficultyNames[type], difficultyKeys[type]);
    difficultyBackground->color = titleColors[type];
}

void ChangeDifficultyIndicator::ChangeSelection() {
    const PData& player = userManager().pdata();
    ChangeTitle(player.difficulty);
    // The test of the difficulty is part of the condition, so a number out of range leaves these
    // buttons alone and the input methods below are still shown.
    for (int i = 0; isChoice(player.difficulty) && i < std::ssize(diffs); ++i) {
        // The colour lists and indicators need at least as many entries as diffs, since at throws
        // beyond the end.
        diffs[i]->color = (i == player.difficulty ? chosenColors : otherColors).at(i);
        indicators.at(i)->setActive(i == player.difficulty);
    }
    // With no valid input method the buttons, marks and midiInput stay as they were.
    if (!isChoice(player.inputMethod)) return;
    for (int i = 0; i < std::ssize(inputs); ++i) {
        inputs[i]->color = i == player.inputMethod ? inputSelected : input;
        inputIndicators.at(i)->setActive(i == player.inputMethod);
    }
    midiInput->setActive(player.inputMethod == usbKeyboard);
}

void ChangeDifficultyIndicator::setDifficulty(int difficulty) {
    userManager().SavePlayerData([=](PData& player) { player.SetDifficulty(difficulty); }, {"difficulty"},
                                 /*refresh=*/false);
    reportChoice("DifficultyChange", "Difficulty", "CurrentDifficulty", difficultyNames, difficulty);
}

void ChangeDifficultyIndicator::setInputMethod(int method) {
    userManager().SavePlayerData([=](PData& player) { player.SetInputMethod(method); }, {"inputMethod"},
                                 /*refresh=*/false);
    reportChoice("InputMethodChanged", "Input", "CurrentInputMethod", inputNames, method);
}

}  // namespace Kelvaro

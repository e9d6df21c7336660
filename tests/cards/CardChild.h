/*
 * Plays the card games as a child would, by taps, and reads the table to decide what to tap. After
 * sitDown a test alternates awaitTurn and playTurn, as playCards does, until the game sets
 * skillGameEnded. Which game lies on the table is found anew at each turn: a question is answered
 * by guess, a board of instruments by ear in tapInstrument, and another board by turnTwo. Whoever
 * listens empties the record of what was heard first.
 */
#pragma once

#include <doctest/doctest.h>

#include <set>

#include "app/GameManagerScript.h"
#include "app/localization/NoteNames.h"
#include "courses/map/PlayerIconMovementScript.h"
#include "courses/musicians/GameHelper.h"
#include "engine/core/Log.h"
#include "engine/midi/Midi.h"
#include "engine/scene/World.h"
#include "skillgames/cards/EduCardGuessSkillGame.h"
#include "tests/listening/Listener.h"

/// A child at the card games, who remembers every card. An instrument it knows by the notes that reach the
/// MIDI output. No error may be logged meanwhile.
struct CardChild : Listener {
    using Card = Kelvaro::Card;

    explicit CardChild(const Options& options = {.width = 320,
                                                 .height = 180,
                                                 .drawsEveryFrame = false,
                                                 .framesPerSecond = 10})
        : Listener(options) {
        engine::takeLogLines();
        wait(0.5);
        // All sound off silences a channel without a note-off for each note, so its notes are
        // struck from held here; otherwise they would seem to sound on.
        engine::midi().out.onMessage.connect([this](engine::ShortMessage message) {
            constexpr int allSoundOff = 120;
            if (message.command == engine::MidiCommand::ControlChange && message.data1 == allSoundOff)
                std::erase_if(heard->held, [&](auto note) { return note.first == message.channel; });
        });
    }
    ~CardChild() {
        // CHECK and not REQUIRE, as a failed REQUIRE throws, and an exception that leaves a
        // destructor ends the program.
        for (const auto& line : engine::takeLogLines())
            CHECK_MESSAGE(line.level < engine::LogLevel::Error, line.text);
    }

    static Kelvaro::GameManagerScript& app() { return *Kelvaro::GameManagerScript::instance; }
    static Kelvaro::CardSkillGameManager& table() {
        return *engine::world().find<Kelvaro::CardSkillGameManager>();
    }
    static Kelvaro::EduCardGuessSkillGame* guessing() {
        return engine::world().find<Kelvaro::EduCardGuessSkillGame>();
    }
    static std::vector<Card*> cards() { return engine::world().findAll<Card>(); }
    static int savedStars() { return int(player().GetLevelStars(map, 0).count()); }

    /// As the first level of a course, without walking there.
    void sitDown(const std::string& name, int difficulty = 0) {
        if (!player().HasLevelGroupSavedStars(map)) player().SetupLevelGroupSavedStars(map);
        player().SetDifficulty(difficulty);
        app().visit(Kelvaro::LevelVisit::onMapOf(course()).to(level(name), 0));
        open("MemorySkillGame");
        awaitTurn();
    }
    void waitForScene(const std::string& name) {
        waitUntil([&] { return engine::scenes().activeName() == name; }, name);
    }

    /// False where the game ends instead.
    bool awaitTurn() {
        // A guessing game asks once its cards are dealt, the first sight is over and the titles
        // are hidden. The answer shows them again, so a hidden title marks a question still open.
        const auto isAsked = [] {
            if (!guessing()) return std::ranges::any_of(cards(), &Card::isCardSelectable);
            const auto& offered = guessing()->learningCards;
            return !offered.empty() && guessing()->firstSight.isOver() && offered[0]->hideCardTitle;
        };
        waitUntil([&] { return table().skillGameEnded || isAsked(); }, "a turn");
        return !table().skillGameEnded;
    }
    void playTurn(bool isRight) {
        if (guessing()) return guess(isRight);
        // Needs a dealt board, so awaitTurn comes before.
        cards()[0]->cardType == Card::CardType::InstrumentCard ? tapInstrument(isRight) : turnTwo(isRight);
    }
    void playCards(bool isRight) {
        while (awaitTurn()) playTurn(isRight);
    }
    void tapCard(const engine::Component& card) {
        if (!table().skillGameEnded) tap(card.object().name);
    }

    /// Of what is heard within a second.
    std::set<int> soundingPrograms() {
        heard->take();
        wait(1);
        return heard->programs();
    }

private:
    void turnTwo(bool isPair) {
        auto hidden = cards();
        std::erase_if(hidden, [](Card* card) { return card->cardUsed; });
        const Card& first = *hidden.front();
        const auto second = std::find_if(hidden.begin() + 1, hidden.end(), [&](Card* other) {
            // Twins agree in picture and in sound. Comparing with isPair finds the twin for true
            // and the first card that differs for false, which needs a second pair still hidden.
            return isPair ==
                   (other->sVGAsset == first.sVGAsset && other->soundAudioClip == first.soundAudioClip);
        });
        REQUIRE(second != hidden.end());
        tapCard(first);
        tapCard(**second);
        wait(isPair ? 0.4 : 1.4);
    }

    void tapInstrument(bool isRight) {
        using Kelvaro::Util::GameHelper;
        const std::set<int> programs = soundingPrograms();
        if (table().skillGameEnded || programs.empty()) return;  // the last chord has been struck
        REQUIRE(programs.size() == 1);
        for (const Card* card : cards()) {
            const std::string pictured = std::filesystem::path(card->svgImage->picture->path()).stem();
            // For true the card whose program sounds, for false the first whose program doesn't.
            if (programs.contains(GameHelper::InstrumentToProgramEnum(
                    GameHelper::FindInstrumentByName(pictured))) == isRight)
                return tapCard(*card);
        }
        FAIL("what is heard is on no card");
    }

    void guess(bool isRight) {
        const auto& asked = *guessing()->kelvaroLevel;
        const auto& questions = asked.eduCardGuessInstructions;
        // The text on screen has its notes already named, so the level's questions go through
        // withNoteNames before they are compared. The index found picks the answer too, as both
        // lists run in step; with no match it is past the last question, and at() throws.
        const auto nr = std::ranges::find(questions, guessing()->questionText->text, Kelvaro::withNoteNames) -
                        questions.begin();
        for (const auto& card : guessing()->learningCards)
            if ((card->learningCard.get() == asked.correctLearningCards.at(nr).get()) == isRight)
                return tapCard(*card);
        FAIL("no card answers the question");
    }
};

/*
 * Runs the card games: pairs of pictures, sounds, rhythms or melodies, and fast find, where the
 * player taps the instrument that is heard. LateStart picks the game, loads its music and has
 * setupCardSkillGame deal a board. A chosen card comes back through playerChoseACard to judgePair
 * or judgeInstrument, which score it, lock the board for a while and, once the board is done, call
 * for the next one. Three stars or an empty deal lead to endSkillGame.
 */
#include "skillgames/cards/CardSkillGameManager.h"

#include <fmt/format.h>

#include <map>

#include "app/GameManagerScript.h"
#include "courses/content/LevelKinds.h"
#include "courses/musicians/SkillGameHelper.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/scene/World.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

using namespace engine;
using enum CardSkillGameManager::CardSkillGames;

REGISTER(CardSkillGameManager);

// Starting

Routine CardSkillGameManager::LateStart() {
    co_await seconds(0.5f);
    const auto game = GameManagerScript::instance;
    if (game) {
        // The game is chosen before the music, as loadMusic asks isFastFind; the music comes
        // before the deal, as motifs looks for tracks in the piece.
        chooseGame();
        loadMusic();
        if (game->selectedSkillGametype == SharedUtil::LevelTypeEnum::typeEduCardGuessSkillGame)
            co_return startEduCardGuessSkillGame();
    }
    if (isFastFind()) setupFastInstrumentFindGame();
    musicGO->show();
    sayTask();
    const bool isMuted = game && userManager().pdata().muteBackgroundSound;
    music->startMusic(/*isSilent=*/isMuted || cardSkillGame == MemorySkillGameSound);
    // Comes after startMusic, which may mute all tracks: in fast find the deal then opens the one
    // track that the player has to recognise.
    setupCardSkillGame();
}

void CardSkillGameManager::chooseGame() {
    const GameManagerScript& game = *GameManagerScript::instance;
    // A kind of game whose name isn't in the enum leaves the value that the field already had.
    cardSkillGame =
        EnumNames<CardSkillGames>::find(kindOf(game.selectedSkillGametype).game).value_or(cardSkillGame);
    const int difficulty = game.currentDifficulty + (isFastFind() ? 0 : userManager().pdata().difficulty);
    // Difficulties 1 to 4 give 6, 8, 10 and 12 cards, the sizes that setupDock knows. Any other
    // leaves cardsCount as it was.
    if (difficulty >= 1 && difficulty <= 4) cardsCount = 4 + 2 * difficulty;
}

void CardSkillGameManager::loadMusic() {
    const GameManagerScript& game = *GameManagerScript::instance;
    // The level's own piece goes first; only fast find tries to load one from the current path.
    auto piece = game.kelvaroLevel ? game.kelvaroLevel->fileAsset : nullptr;
    const bool namesFile = !game.currentFilePath.empty();
    if (!piece && isFastFind() && namesFile)
        piece = MidiSong::load(game.currentFolderPath + "/" + game.currentFilePath + ".mid.bytes");
    if (piece) music->midiSeqKaraokeScript->Initialize(piece);
    // The theme song of the course wins over the file, which is loaded as a recording only when no
    // piece was found.
    if (game.kelvaroCourse && game.kelvaroCourse->themeSong)
        music->musicAudioSource->clip = game.kelvaroCourse->themeSong;
    else if (!piece && namesFile)
        music->musicAudioSource->clip = AudioClip::load(game.currentFilePath);
}

void CardSkillGameManager::setupFastInstrumentFindGame() {
    scoreScript->oneStarGoal = 3;
    scoreScript->twoStarGoal = 6;
    scoreScript->threeStarGoal = 9;
}

void CardSkillGameManager::startEduCardGuessSkillGame() {
    scoreScript->setupScoreAndTurnCounter(5, 2, 4, 5);
    educardGuessSkillGameCanvas->show();
    if (!userManager().pdata().muteBackgroundSound) music->playForEver();
}

void CardSkillGameManager::sayTask() {
    voice->say(isFastFind()                            ? fastFindTask
               : cardSkillGame == MemorySkillGameSound ? soundPairsTask
                                                       : pairsTask);
}

// Dealing

void CardSkillGameManager::setupCardSkillGame() {
    if (scoreScript->starCount > 2) return endSkillGame();
    // An unlock that still waits would reach the new cards and make them selectable before they
    // have grown. After a right answer in fast find one does wait: it is set for 3 s, and the next
    // board comes after 1.5 s.
    stop(lock_);
    selectedCard = nullptr;
    removeAllCards();
    randomlySelectCardsToUse();
    // Ends the game when there is nothing to deal, so selectNewInstrumentsToPlay has at least one
    // card to pick from.
    if (cards().empty()) return endSkillGame();
    setupDock();
    if (isFastFind()) selectNewInstrumentsToPlay();
}

void CardSkillGameManager::removeAllCards() {
    for (Card* card : cards()) {
        card->object().hide();
        world().destroy(card->object());
    }
}

std::vector<CardSkillGameManager::Motif> CardSkillGameManager::motifs() const {
    std::vector<Motif> all;
    if (cardSkillGame == MemorySkillGameSound) {
        for (const auto& sound : memorySoundGameSounds)
            all.push_back({.picture = memorySoundGameSprite, .sound = sound});
    } else if (cardSkillGame == MemorySkillGameRhythm || cardSkillGame == MemorySkillGameMelody) {
        for (const auto& picture : cardSkillGame == MemorySkillGameRhythm ? cardRhythmPool : cardMelodyPool)
            all.push_back({.picture = picture});
    } else {
        for (const Instrument instrument : instruments) {
            // What the piece lacks could never be heard.
            if (isFastFind() && music->trackOf(instrument) < 0) continue;
            const auto path = fmt::format("pictures/band/{}.svg", EnumNames<Instrument>::of(instrument));
            all.push_back({.picture = Picture::load(path), .instrument = instrument});
        }
    }
    return all;
}

void CardSkillGameManager::randomlySelectCardsToUse() {
    const int copies = isFastFind() ? 1 : 2;
    std::vector<Motif> pool = motifs();
    Random::shuffle(pool);
    if (std::ssize(pool) < cardsCount / copies) logWarning("Card graphic pool not big enough!!");
    std::vector<int> places;
    // Each number stands for a motif and is entered once per copy. With 8 cards in pairs that
    // gives 0, 0, 1, 1, 2, 2, 3, 3 before the shuffle; a pool of only three motifs gives a board
    // of 6.
    for (int nr = 0; nr < std::min(cardsCount / copies, int(pool.size())); ++nr)
        places.insert(places.end(), copies, nr);
    Random::shuffle(places);
    int dealt = 0;
    for (const int nr : places) {
        Card& card = *cardPrefab->make(&cardDock->object()).get<Card>();
        card.object().name = fmt::format("card{}", ++dealt);
        card.cardType = isFastFind() ? Card::CardType::InstrumentCard : Card::CardType::MemoryCard;
        card.memoryCardNr = nr;
        card.sVGAsset = pool[nr].picture;
        card.kelvaroMidiInstrument = pool[nr].instrument;
        card.soundAudioClip = pool[nr].sound;
        card.onChosen.connect(*this, [this, &card] { playerChoseACard(card); });
        card.spawnCard();
    }
}

void CardSkillGameManager::setupDock() {
    // From the number of cards to the columns: 6 as 3 by 2, 8 as 4 by 2, 10 as 5 by 2 and 12 as 4
    // by 3. Other counts, from a small pool, get two columns.
    static const std::map<int, int> inRow{{6, 3}, {8, 4}, {10, 5}, {12, 4}};
    const int count = int(cards().size());
    cardDock->SetMaxItems(count);
    cardDock->SetMaxItemsInRow(inRow.contains(count) ? inRow.at(count) : 2);
}

void CardSkillGameManager::selectNewInstrumentsToPlay() {
    std::vector<Card*> board = cards();
    // Picks among the cards on the board, so the right answer is always there, and motifs has
    // already left out instruments without a track.
    kelvaroMidiInstrument = Random::pick(board)->kelvaroMidiInstrument;
    music->playOnlyTrack(music->trackOf(kelvaroMidiInstrument));
}

// Playing

void CardSkillGameManager::playerChoseACard(Card& card) {
    if (skillGameEnded) return;
    if (isFastFind()) return judgeInstrument(card);
    // The exchange empties selectedCard whatever the verdict, so the next tap opens a new pair.
    // The first card can't be its own partner, as it lies face up and showCard refuses it.
    if (const auto first = std::exchange(selectedCard, nullptr)) return judgePair(*first, card);
    selectedCard = &card;
}

void CardSkillGameManager::judgePair(Card& first, Card& second) {
    const bool isPair = first.memoryCardNr == second.memoryCardNr;
    for (Card* card : {&first, &second}) {
        // Must be set by the time flash has waited, as it decides whether the frame stays. It also
        // keeps a found card from being selected again.
        card->cardUsed = isPair;
        isPair ? card->flashCorrect() : card->hideCard();
    }
    // Where pairs are told by ear, the verdict lets the card be heard first.
    (isPair ? correctSound : incorrectSound)->playDelayed(second.soundAudioClip ? 0.7 : 0);
    if (isPair) addToScore();
    // Cards that don't match need 0.6 + 0.33 = 0.93 s at the default speed to turn back, so both
    // lie face down before the lock ends.
    disableAllButtonsForTime(isPair ? 0.5f : 1);
    if (std::ranges::all_of(cards(), &Card::cardUsed))
        callLater(&CardSkillGameManager::setupCardSkillGame, 1);
}

void CardSkillGameManager::judgeInstrument(Card& card) {
    if (card.kelvaroMidiInstrument != kelvaroMidiInstrument) {
        card.flashWrong();
        incorrectSound->play();
        // The instrument stays the same and goes on playing, so the player can try again on this
        // board.
        return disableAllButtonsForTime(1);
    }
    constexpr float untilNextBoard = 1.5f;
    card.flashCorrect();
    correctSound->play();
    addToScore();
    music->playOnlyTrack(-1);
    kelvaroMidiInstrument = Instrument::None;
    disableAllButtonsForTime(2 * untilNextBoard);  // for good: this board is done
    callLater(&CardSkillGameManager::setupCardSkillGame, untilNextBoard);
}

void CardSkillGameManager::disableAllButtonsForTime(float time) {
    for (Card* card : cards()) card->setCardSelectable(false);
    // Otherwise an earlier, shorter lock would free the cards before this one has run out.
    stop(lock_);
    lock_ = run(unlockAfter(time));
}

Routine CardSkillGameManager::unlockAfter(float time) {
    co_await seconds(time);
    // Cards of found pairs get the flag too, but isCardSelectable still refuses them because of
    // cardUsed.
    for (Card* card : cards()) card->setCardSelectable(true);
}

void CardSkillGameManager::addToScore() {
    scoreScript->addScore();
    scoreText->text = std::to_string(scoreScript->score);
}

void CardSkillGameManager::addToTurnCounter(bool answerWasCorrect) {
    scoreScript->answerWas(answerWasCorrect);
    if (scoreScript->isGameOver()) scoreScript->keepStars(scoreScript->starCount);
}

// The end

void CardSkillGameManager::endSkillGame() {
    // Later calls stop here, so the result is saved and logged once.
    if (std::exchange(skillGameEnded, true)) return;
    // A next board may still be waiting in callLater; it must not be dealt after the end.
    cancelCalls();
    music->stopMusic();
    voice->hush();
    musicGO->hide();
    cardDock->object().hide();
    SkillGameHelper::RemoveSkillGameRemoveObjects();
    endSkillGameGO->show();
    saveSkillGameProgress();
}

void CardSkillGameManager::saveSkillGameProgress() {
    // Without a game manager, which LateStart also allows for, no stars are kept or logged here.
    if (!GameManagerScript::instance) return;
    scoreScript->keepStars(scoreScript->starCount);
    GameManagerScript::instance->logSkillLevel("Finished Skill Level", scoreScript->starCount);
}

}  // namespace Kelvaro

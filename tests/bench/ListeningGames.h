#pragma once

/// The instrument quiz, and the memory that many games in a row take.
void measureListeningGames();

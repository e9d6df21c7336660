#pragma once

/// The piano game, while a child plays a song in it.
void measurePiano();

#pragma once

/// The karaoke game, while it listens to a child that sings beside the loudspeaker.
void measureKaraoke();

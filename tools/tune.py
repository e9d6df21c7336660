#!/usr/bin/python3
"""Plays the tunes into assets/sounds/: start-tune.ogg and maps/COURSE.ogg, each 16 bars that run into themselves.

The notes stand in this file. FluidSynth plays them with the soundfont of fluidr3mono-gm-soundfont.
`tune.py` makes all, `tune.py maps/Food` one.
"""
import os
import subprocess
import sys
import tempfile
from dataclasses import dataclass
from typing import Callable

import numpy as np

import midi
from sounds import RATE, weighted, write

SOUNDFONT = '/usr/share/sounds/sf3/FluidR3Mono_GM.sf3'
BARS = 16
TICKS = 480   # a beat

# Channel: programme, volume, place (0 left, 64 middle, 127 right), reverb
PLAYERS = {
    'marimba': (0, 12, 72, 60, 40),
    'glockenspiel': (1, 9, 85, 84, 60),
    'pizzicato': (2, 45, 60, 36, 40),
    'guitar': (3, 24, 81, 92, 36),
    'bass': (4, 32, 62, 64, 10),
    'vibraphone': (5, 11, 92, 74, 55),
    'flute': (6, 73, 70, 60, 50),
    'clarinet': (7, 71, 74, 68, 45),
    'celesta': (8, 8, 92, 60, 60),
    'harp': (10, 46, 84, 44, 50),
    'drums': (9, 0, 77, 64, 25),
}

# The start screen's tune. One line a bar: notes as NAME:BEATS, "-" is a rest.
MELODY = '''
G4:.5 C5:.5 E5:1 D5:.5 C5:1 -:.5
A4:.5 C5:.5 E5:1 G5:1 E5:.5 -:.5
F5:1 E5:.5 D5:.5 C5:1 A4:1
B4:.5 D5:1 -:.5 G4:.5 A4:.5 B4:1
G4:.5 C5:.5 E5:1 D5:.5 C5:1 -:.5
B4:.5 E5:.5 G5:1 E5:.5 D5:.5 B4:1
C5:.5 F5:1 E5:.5 D5:.5 B4:.5 D5:1
C5:1.5 -:2.5
A4:.5 -:.5 C5:.5 -:.5 A4:.5 -:.5 C5:.5 -:.5
G4:.5 -:.5 C5:.5 -:.5 G4:.5 -:.5 C5:.5 -:.5
F4:.5 -:.5 A4:.5 -:.5 F4:.5 -:.5 A4:.5 -:.5
G4:.5 A4:.5 C5:.5 D5:.5 G5:1 -:1
G4:.5 C5:.5 E5:1 D5:.5 C5:1 -:.5
A4:.5 C5:.5 E5:1 G5:1 E5:.5 -:.5
F5:.5 E5:.5 D5:1 B4:.5 D5:.5 G5:.5 F5:.5
E5:1 C5:1.5 -:1.5
'''
# The second voice: it answers where the melody rests, and sings the middle part.
ANSWER = '''
-:4
-:4
-:4
-:4
-:3.5 G5:.5
-:4
-:4
-:1.5 E5:.5 G5:.5 C6:1 -:.5
A5:1.5 G5:.5 F5:1 C5:1
G5:1.5 E5:.5 C5:1.5 -:.5
F5:1.5 E5:.5 D5:1 A4:1
C5:2 B4:1 -:1
-:3.5 G5:.5
-:4
-:4
-:2.5 G5:.5 E5:.5 D5:.5
'''
# Chords, two a bar where there are two: bass note and the three notes above it.
CHORDS = '''
C3 E4 G4 C5
A2 E4 G4 C5
F2 F4 A4 C5
G2 D4 G4 B4
C3 E4 G4 C5
E3 E4 G4 B4
F2 F4 A4 C5 | G2 F4 G4 B4
C3 E4 G4 C5
F2 F4 A4 C5
E3 E4 G4 C5
D3 F4 A4 C5
G2 D4 G4 C5 | G2 D4 G4 B4
C3 E4 G4 C5
A2 E4 G4 C5
D3 F4 A4 C5 | G2 F4 G4 B4
C3 E4 G4 C5 | G2 F4 G4 B4
'''
# The maps have traditional songs.
OLD_MACDONALD = '''
C5:1 C5:1 C5:1 G4:1
A4:1 A4:1 G4:2
E5:1 E5:1 D5:1 D5:1
C5:3 G4:1
C5:1 C5:1 C5:1 G4:1
A4:1 A4:1 G4:2
E5:1 E5:1 D5:1 D5:1
C5:3 G4:.5 G4:.5
C5:1 C5:1 C5:1 G4:.5 G4:.5
C5:1 C5:1 C5:1 -:1
C5:.5 C5:.5 C5:1 C5:.5 C5:.5 C5:1
C5:.5 C5:.5 C5:.5 C5:.5 C5:1 C5:1
C5:1 C5:1 C5:1 G4:1
A4:1 A4:1 G4:2
E5:1 E5:1 D5:1 D5:1
C5:3 -:1
'''
MUFFIN_MAN = '''
G4:1 C5:1 C5:1.5 D5:.5
E5:1 C5:1 C5:1.5 B4:.5
A4:1 D5:1 D5:1.5 C5:.5
B4:1 G4:1 G4:2
G4:1 C5:1 C5:1.5 D5:.5
E5:1 C5:1 C5:1.5 C5:.5
D5:1 D5:1 G4:1 G4:1
C5:3 -:1
'''
LITTLE_LAMB = '''
E5:1.5 D5:.5 C5:1 D5:1
E5:1 E5:1 E5:2
D5:1 D5:1 D5:2
E5:1 G5:1 G5:2
E5:1.5 D5:.5 C5:1 D5:1
E5:1 E5:1 E5:1 E5:1
D5:1 D5:1 E5:1 D5:1
C5:3 -:1
'''
LAVENDERS_BLUE = '''
C5:1 G5:1 G5:1
G5:1 F5:.5 E5:.5 D5:.5 C5:.5
C5:1 A5:1 A5:1
A5:3
C5:1 G5:1 G5:1
G5:1 F5:.5 E5:.5 D5:.5 C5:.5
F5:1 E5:1 D5:1
C5:3
'''
LONDON_BRIDGE = '''
G5:1.5 A5:.5 G5:1 F5:1
E5:1 F5:1 G5:2
D5:1 E5:1 F5:2
E5:1 F5:1 G5:2
G5:1.5 A5:.5 G5:1 F5:1
E5:1 F5:1 G5:2
D5:2 G5:2
E5:1 C5:2 -:1
'''
ROW_YOUR_BOAT = '''
C5:3
C5:3
C5:2 D5:1
E5:3
E5:2 D5:1
E5:2 F5:1
G5:3
-:3
C6:1 C6:1 C6:1
G5:1 G5:1 G5:1
E5:1 E5:1 E5:1
C5:1 C5:1 C5:1
G5:2 F5:1
E5:2 D5:1
C5:3
-:3
'''

TWINKLE = '''
C5:1 C5:1 G5:1 G5:1
A5:1 A5:1 G5:2
F5:1 F5:1 E5:1 E5:1
D5:1 D5:1 C5:2
G5:1 G5:1 F5:1 F5:1
E5:1 E5:1 D5:2
G5:1 G5:1 F5:1 F5:1
E5:1 E5:1 D5:2
C5:1 C5:1 G5:1 G5:1
A5:1 A5:1 G5:2
F5:1 F5:1 E5:1 E5:1
D5:1 D5:1 C5:2
G5:2 F5:2
E5:2 D5:2
F5:2 D5:2
C5:3 -:1
'''

ODE_TO_JOY = '''
E5:1 E5:1 F5:1 G5:1
G5:1 F5:1 E5:1 D5:1
C5:1 C5:1 D5:1 E5:1
E5:1.5 D5:.5 D5:2
E5:1 E5:1 F5:1 G5:1
G5:1 F5:1 E5:1 D5:1
C5:1 C5:1 D5:1 E5:1
D5:1.5 C5:.5 C5:2
'''

BROTHER_JOHN = '''
C5:1 D5:1 E5:1 C5:1
C5:1 D5:1 E5:1 C5:1
E5:1 F5:1 G5:2
E5:1 F5:1 G5:2
G5:.5 A5:.5 G5:.5 F5:.5 E5:1 C5:1
G5:.5 A5:.5 G5:.5 F5:.5 E5:1 C5:1
C5:1 G4:1 C5:2
C5:1 G4:1 C5:2
'''

TRIADS = {'C': 'C3 G3 C4 E4', 'F': 'F2 A3 C4 F4', 'G': 'G2 G3 B3 D4', 'd': 'D3 A3 D4 F4'}
SHAKER, BLOCK, STICK, TRIANGLE = 70, 76, 37, 81


def pitch(name):
    return {'C': 0, 'D': 2, 'E': 4, 'F': 5, 'G': 7, 'A': 9, 'B': 11}[name[0]] + 12 * (int(name[-1]) + 1)


def bars(text):
    return text.strip().split('\n')


def chords(names):
    """Lines like those of CHORDS from short names, a word a bar: "FC" is half a bar of each."""
    return '\n'.join(' | '.join(TRIADS[name] for name in bar) for bar in names.split())


@dataclass
class Tune:
    tempo: int            # beats a minute; a beat has to be a whole number of samples
    voices: list          # (player, bars, first bar, strength, semitones up)
    chords: str
    accompany: Callable   # (play, bar, its chords as lists of notes)
    beats: int = 4        # in a bar
    key: int = 0          # semitones above what is written
    loudness: float = -27   # LUFS: far enough below speech to be spoken over


def strolling(play, bar, halves):
    middle = 8 <= bar < 12
    for half in range(2):
        bass, *chord = halves[half % len(halves)]
        at = bar * 4 + half * 2
        if half == 0 or len(halves) == 2:
            play(at, 1.4, 'bass', bass, 78)
        else:
            play(at + .5, .9, 'bass', bass, 60)
        for name in chord:   # plucked on the off-beats, softer in the middle part
            play(at + 1, .4, 'pizzicato', name, 48 if middle else 58)
            if half and not middle:
                play(at + 1.5, .3, 'pizzicato', name, 42)
        for i, name in enumerate((chord[0], chord[1], chord[2], chord[1])):
            play(at + i * .5, .9, 'guitar', name, (56 if i == 0 else 46) + (6 if middle else 0))
    for beat in range(bar * 4, bar * 4 + 4):
        play(beat, .1, 'drums', SHAKER, 34)
        play(beat + .5, .1, 'drums', SHAKER, 52)
        if beat % 2 and not middle:
            play(beat, .1, 'drums', STICK, 30)
        if beat % 8 == 6 and not middle:
            play(beat + .5, .1, 'drums', BLOCK, 34)
        if beat % 16 == 0:
            play(beat, 1, 'drums', TRIANGLE, 34)


def trotting(player, drum):
    """Bass and chord by turns, with a soft tick between."""
    def accompany(play, bar, halves):
        for half in range(2):
            bass, *chord = halves[half % len(halves)]
            at = bar * 4 + half * 2
            play(at, 1.2, 'bass', bass, 62 if half else 76)
            for i, name in enumerate(chord):
                play(at + 1 + i * .03, .7, player, name, 52)
            play(at + 1, .1, 'drums', drum, 32)
            play(at + 1.5, .1, 'drums', drum, 24)

    return accompany


def rocking(play, bar, halves):
    """Three beats, the chord broken on a harp."""
    bass, low, middle, high = halves[0]
    for i, name in enumerate((bass, low, middle, high, middle, low)):
        play(bar * 3 + i * .5, 3 - i * .5, 'harp', name, 54 if i == 0 else 40)


TUNES = {
    'start-tune': Tune(100, [('marimba', MELODY, 0, 86, 0), ('vibraphone', ANSWER, 0, 72, 0), ('glockenspiel', ANSWER, 0, 50, 12)], CHORDS, strolling, loudness=-22),
    'maps/Animals': Tune(120, [('flute', OLD_MACDONALD, 0, 66, 0), ('marimba', OLD_MACDONALD, 0, 62, 0)],
                         chords('C FC CG C  C FC CG C  C C C C  C FC CG C'), trotting('guitar', BLOCK), key=2),
    'maps/Food': Tune(112, [('marimba', MUFFIN_MAN, 0, 84, 0), ('clarinet', MUFFIN_MAN, 8, 66, 0), ('glockenspiel', MUFFIN_MAN, 8, 40, 12)],
                      chords('C C d G C C G C ' * 2), trotting('pizzicato', SHAKER)),
    'maps/Pictures': Tune(100, [('vibraphone', LITTLE_LAMB, 0, 76, 0), ('flute', LITTLE_LAMB, 8, 60, 0), ('celesta', LITTLE_LAMB, 8, 50, 0)],
                          chords('C C G C C C G C ' * 2), strolling),
    'maps/Listening': Tune(80, [('marimba', BROTHER_JOHN, 0, 80, 0), ('flute', BROTHER_JOHN, 8, 60, 0)],
                           chords('C C C C C C C C ' * 2), strolling),
    'maps/Piano': Tune(92, [('vibraphone', ODE_TO_JOY, 0, 78, 0), ('marimba', ODE_TO_JOY, 8, 70, -12)],
                       chords('C G C G C G C GC ' * 2), strolling),
    'maps/Singing': Tune(104, [('clarinet', LITTLE_LAMB, 0, 72, 0), ('marimba', LITTLE_LAMB, 8, 70, 0)],
                          chords('C C G C C C G C ' * 2), strolling),
    'maps/Notes': Tune(84, [('celesta', ODE_TO_JOY, 0, 80, 0), ('vibraphone', ODE_TO_JOY, 8, 68, 0)],
                       chords('C G C G C G C GC ' * 2), strolling),
    'maps/AtHome': Tune(84, [('celesta', LAVENDERS_BLUE, 0, 80, 0), ('vibraphone', LAVENDERS_BLUE, 8, 68, 0)],
                        chords('C C F F C C G C ' * 2), rocking, beats=3, key=-2),
    'maps/OnTheRoad': Tune(126, [('vibraphone', LONDON_BRIDGE, 0, 78, 0), ('flute', LONDON_BRIDGE, 8, 62, 0), ('marimba', LONDON_BRIDGE, 8, 60, -12)],
                           chords('C C G C C C G C ' * 2), trotting('guitar', SHAKER), key=-3),
    'maps/Seaside': Tune(140, [('marimba', ROW_YOUR_BOAT, 0, 82, 0), ('flute', ROW_YOUR_BOAT, 0, 56, 0)],
                         chords('C C C C C C C C C C C C G G C C'), rocking, beats=3),
    'maps/Space': Tune(100, [('celesta', TWINKLE, 0, 82, 0), ('vibraphone', TWINKLE, 0, 58, -12)],
                       chords('C FC FC GC  CF CG CF CG  C FC FC GC  CF CG FG C'), trotting('harp', SHAKER), key=-1),
}


def score(tune):
    """(beat, length in beats, player, pitch, strength) of every note."""
    notes = []

    def play(at, length, player, name, strength, up=0):
        notes.append((at, length, player, name if player == 'drums' else pitch(name) + tune.key + up, strength))

    for player, voice, first, strength, up in tune.voices:
        for bar, line in enumerate(bars(voice), first):
            beat = 0
            for word in line.split():
                name, length = word.split(':')
                if name != '-':
                    accent = -7 if beat % 1 else 8 if beat in (0, tune.beats / 2) else 0
                    play(bar * tune.beats + beat, float(length), player, name, strength + accent, up)
                beat += float(length)
            assert beat == tune.beats, f'bar {bar + 1} of a voice has {beat} beats: {line}'

    for bar, line in enumerate(bars(tune.chords)):
        tune.accompany(play, bar, [half.split() for half in line.split(' | ')])
    return notes


def midi_file(notes, tempo):
    events = []
    for channel, programme, volume, place, reverb in PLAYERS.values():
        events.append((0, 0, bytes([0xC0 | channel, programme])))
        events += [(0, 0, bytes([0xB0 | channel, control, value])) for control, value in ((7, volume), (10, place), (91, reverb), (93, 0))]
    for at, length, player, key, strength in notes:
        channel = PLAYERS[player][0]
        start = round(at * TICKS)
        events.append((start, 2, bytes([0x90 | channel, key, strength])))
        events.append((start + round(length * TICKS * .98), 1, bytes([0x80 | channel, key, 0])))
    events.sort()
    return midi.file([[(0, midi.tempo(tempo)), *((tick, data) for tick, _, data in events)]], events[-1][0], TICKS)


def render(song):
    """Both channels as FluidSynth plays them, with all that rings on after the end."""
    with tempfile.TemporaryDirectory() as folder:
        file, out = os.path.join(folder, 'tune.mid'), os.path.join(folder, 'tune.raw')
        with open(file, 'wb') as notes:
            notes.write(song)
        subprocess.run(['fluidsynth', '-ni', '-q', '-g', '0.5', '-r', str(RATE), '-O', 'float', '-E', 'little', '-T', 'raw', '-F', out,
                        '-o', 'synth.chorus.active=0', '-o', 'synth.reverb.room-size=0.45', '-o', 'synth.reverb.damp=0.3', '-o', 'synth.reverb.level=0.6',
                        SOUNDFONT, file], check=True)
        return np.fromfile(out, '<f4').astype(float).reshape(-1, 2).T


def make(name, tune):
    played = render(midi_file(score(tune), tune.tempo))
    length = BARS * tune.beats * 60 * RATE // tune.tempo
    # What rings on after the last bar is laid over the first: so the end runs into the beginning.
    whole = np.pad(played, ((0, 0), (0, -played.shape[1] % length)))
    loop = whole.reshape(2, -1, length).sum(axis=1)
    power = sum(np.mean(weighted(channel) ** 2) for channel in loop)
    loop *= 10 ** ((tune.loudness + .691 - 10 * np.log10(power)) / 20)
    assert np.max(np.abs(loop)) < .9, f'{name} is too loud at its loudest'
    write(name, loop, quality=3)


if __name__ == '__main__':
    for wanted in sys.argv[1:] or TUNES:
        make(wanted, TUNES[wanted])

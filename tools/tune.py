#!/usr/bin/python3
"""Plays the start screen's tune into assets/sounds/start-tune.ogg: 16 bars that run into themselves.

The notes stand in this file. FluidSynth plays them with the soundfont of fluidr3mono-gm-soundfont.
"""
import os
import struct
import subprocess
import tempfile

import numpy as np

from sounds import RATE, weighted, write

SOUNDFONT = '/usr/share/sounds/sf3/FluidR3Mono_GM.sf3'
TEMPO = 100                      # beats a minute
BARS = 16
TICKS = 480                      # a beat
LENGTH = BARS * 4 * 60 * RATE // TEMPO   # samples, a whole number of FluidSynth's blocks
LOUDNESS = -22.0                 # LUFS: below the effects

# Channel: programme, volume, place (0 left, 64 middle, 127 right), reverb
PLAYERS = {
    'marimba': (0, 12, 72, 60, 40),
    'glockenspiel': (1, 9, 85, 84, 60),
    'pizzicato': (2, 45, 60, 36, 40),
    'guitar': (3, 24, 81, 92, 36),
    'bass': (4, 32, 62, 64, 10),
    'vibraphone': (5, 11, 92, 74, 55),
    'drums': (9, 0, 77, 64, 25),
}

# One line a bar: notes as NAME:BEATS, "-" is a rest. A bar has four beats.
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
SHAKER, BLOCK, STICK, TRIANGLE = 70, 76, 37, 81


def pitch(name):
    return {'C': 0, 'D': 2, 'E': 4, 'F': 5, 'G': 7, 'A': 9, 'B': 11}[name[0]] + 12 * (int(name[-1]) + 1)


def bars(text):
    return text.strip().split('\n')


def score():
    """(beat, length in beats, player, pitch, strength) of every note."""
    notes = []

    def play(at, length, player, name, strength):
        notes.append((at, length, player, name if isinstance(name, int) else pitch(name), strength))

    for player, voice, strength, up in (('marimba', MELODY, 86, 0), ('vibraphone', ANSWER, 72, 0), ('glockenspiel', ANSWER, 50, 12)):
        for bar, line in enumerate(bars(voice)):
            beat = 0
            for word in line.split():
                name, length = word.split(':')
                if name != '-':
                    accent = 8 if beat % 2 == 0 else 0 if beat % 1 == 0 else -7
                    play(bar * 4 + beat, float(length), player, pitch(name) + up, strength + accent)
                beat += float(length)
            assert beat == 4, f'bar {bar + 1} of a voice has {beat} beats: {line}'

    for bar, line in enumerate(bars(CHORDS)):
        halves = line.split(' | ')
        middle = 8 <= bar < 12
        for half in range(2):
            bass, *chord = halves[half % len(halves)].split()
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

    for beat in range(BARS * 4):
        quiet = 32 <= beat < 48
        play(beat, .1, 'drums', SHAKER, 34)
        play(beat + .5, .1, 'drums', SHAKER, 52)
        if beat % 2 and not quiet:
            play(beat, .1, 'drums', STICK, 30)
        if beat % 8 == 6 and not quiet:
            play(beat + .5, .1, 'drums', BLOCK, 34)
        if beat % 16 == 0:
            play(beat, 1, 'drums', TRIANGLE, 34)
    return notes


def midi(notes):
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
    track, now = b'\x00\xff\x51\x03' + struct.pack('>I', 60000000 // TEMPO)[1:], 0
    for tick, _, data in events:
        wait, now = tick - now, tick
        size = bytes([wait & 127])
        while wait := wait >> 7:
            size = bytes([wait & 127 | 128]) + size
        track += size + data
    track += b'\x00\xff\x2f\x00'
    return b'MThd' + struct.pack('>IHHH', 6, 0, 1, TICKS) + b'MTrk' + struct.pack('>I', len(track)) + track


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


def main():
    played = render(midi(score()))
    # What rings on after the last bar is laid over the first: so the end runs into the beginning.
    whole = np.pad(played, ((0, 0), (0, -played.shape[1] % LENGTH)))
    loop = whole.reshape(2, -1, LENGTH).sum(axis=1)
    power = sum(np.mean(weighted(channel) ** 2) for channel in loop)
    loop *= 10 ** ((LOUDNESS + .691 - 10 * np.log10(power)) / 20)
    assert np.max(np.abs(loop)) < .9, 'The tune is too loud at its loudest'
    write('start-tune', loop, quality=3)


if __name__ == '__main__':
    main()

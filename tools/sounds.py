#!/usr/bin/python3
"""Makes the short sounds: assets/sounds/*.ogg, mono, 44.1 kHz. `tools/sounds.py NAME...` makes only those.

Each sound is a function that returns samples; what it is for stands in its first line.
"""
import os
import subprocess
import sys
import tempfile
import wave

import numpy as np

from svg import ROOT

RATE = 44100
SOUNDS = os.path.join(ROOT, 'assets', 'sounds')
LOUDNESS = -18.0   # LUFS of the loudest 100 ms, so that short and long sounds feel alike
PEAK = 10 ** (-2 / 20)
made = {}


def sound(function):
    made[function.__name__.replace('_', '-')] = function
    return function


# Building blocks. Times in seconds, pitches in Hz unless said otherwise.

def note(name):
    """The pitch of a name such as C5 or F#4."""
    step = {'C': 0, 'D': 2, 'E': 4, 'F': 5, 'G': 7, 'A': 9, 'B': 11}[name[0]] + ('#' in name)
    return 440 * 2 ** ((step - 9) / 12 + int(name[-1]) - 4)


def clock(length):
    return np.arange(int(length * RATE)) / RATE


def sweep(pitch):
    """The phase of a tone whose pitch is given for every sample."""
    return 2 * np.pi * np.cumsum(pitch) / RATE


def fade(t, attack, decay):
    """Rises within attack, then dies away: to a third after decay."""
    return np.minimum(t / attack, 1) * np.exp(-t / decay)


def noise(length, seed):
    return np.random.RandomState(seed).uniform(-1, 1, int(length * RATE))


def band(samples, low, high, order=2):
    """Keeps what lies between low and high, with soft edges."""
    spectrum = np.fft.rfft(samples, 2 * len(samples))
    f = np.fft.rfftfreq(2 * len(samples), 1 / RATE) + 1e-9
    spectrum *= 1 / np.sqrt((1 + (low / f) ** (2 * order)) * (1 + (f / high) ** (2 * order)))
    return np.fft.irfft(spectrum)[:len(samples)]


def mix(*parts):
    """Each part is (start, samples, level)."""
    out = np.zeros(max(int(start * RATE) + len(samples) for start, samples, _ in parts))
    for start, samples, level in parts:
        at = int(start * RATE)
        out[at:at + len(samples)] += samples * level
    return out


def room(samples, amount=.16, length=.35, seed=5):
    """A little air around a sound."""
    t = clock(length)
    tail = band(noise(length, seed) * np.exp(-t / (length / 5)), 400, 5000)
    tail /= np.sqrt(np.sum(tail ** 2))
    size = len(samples) + len(tail)
    wet = np.fft.irfft(np.fft.rfft(samples, size) * np.fft.rfft(tail, size), size)
    return np.pad(samples, (0, len(tail))) + amount * wet


def wood(pitch, length=.16, hard=1.0):
    """A struck wooden bar: two short partials and the tap of the stick."""
    t = clock(length)
    tone = np.sin(2 * np.pi * pitch * t) * fade(t, .0012, length / 4.5)
    tone += .35 * np.sin(2 * np.pi * pitch * 2.76 * t) * fade(t, .0008, length / 12)
    return tone + hard * .25 * band(noise(length, 1), 1500, 6000) * fade(t, .0005, .004)


def marimba(pitch, length=.7):
    t = clock(length)
    tone = np.sin(2 * np.pi * pitch * t) * fade(t, .002, length / 4)
    tone += .22 * np.sin(2 * np.pi * pitch * 3.93 * t) * fade(t, .001, length / 14)
    return tone + .06 * np.sin(2 * np.pi * pitch * 9.5 * t) * fade(t, .001, .012)


def glock(pitch, length=1.1):
    """A glockenspiel's bar, soft enough for small ears."""
    t = clock(length)
    tone = np.sin(2 * np.pi * pitch * t) * fade(t, .0015, length / 4.2)
    tone += .20 * np.sin(2 * np.pi * pitch * 2.756 * t) * fade(t, .001, length / 11)
    return tone + .07 * np.sin(2 * np.pi * pitch * 5.404 * t) * fade(t, .001, length / 30)


def bubble(low, high, length, curve=1.0):
    """A drop of water: a tone that slides from low to high."""
    t = clock(length)
    pitch = low * (high / low) ** ((t / length) ** curve)
    return np.sin(sweep(pitch)) * fade(t, .003, length / 3)


def wind(length, pitches, width=1.6, seed=2, shape=None):
    """Air that rushes past; its colour moves through the pitches."""
    t = clock(length)
    path = np.exp(np.interp(t / length, np.linspace(0, 1, len(pitches)), np.log(pitches)))
    raw, out = noise(length, seed), np.zeros(len(t))
    low = band1 = 0.0
    # A state-variable filter, whose pitch may change with every sample.
    for i, f in enumerate(2 * np.sin(np.pi * np.minimum(path, 9000) / RATE)):
        low += f * band1
        high = raw[i] - low - width * band1
        band1 += f * high
        out[i] = band1
    return out * (shape if shape is not None else np.sin(np.pi * (t / length) ** .7) ** 1.5)


# The sounds.

@sound
def touch():
    """Any button: a soft wooden tick."""
    return mix((0, wood(880, .12, .8), 1), (0, wood(440, .10, 0), .35))


@sound
def back():
    """Going back or closing a page: two ticks downwards."""
    return mix((0, wood(784, .12, .7), .9), (.065, wood(523, .16, .5), 1))


def voice(pitches, length, vowels, breaks=(), buzz=.5, seed=3):
    """A sung sound of a made-up creature: a buzz with two moving formants."""
    t = clock(length)
    places = np.linspace(0, 1, len(pitches))
    pitch = np.exp(np.interp(t / length, places, np.log(pitches)))
    pitch *= 1 + .012 * np.sin(2 * np.pi * 6.5 * t)
    phase, out = sweep(pitch), np.zeros(len(t))
    first = np.interp(t / length, np.linspace(0, 1, len(vowels)), [v[0] for v in vowels])
    second = np.interp(t / length, np.linspace(0, 1, len(vowels)), [v[1] for v in vowels])
    for k in range(1, 24):
        f = pitch * k
        shape = 1 / (1 + ((f - first) / 160) ** 2) + .5 / (1 + ((f - second) / 260) ** 2) + .02
        out += np.sin(phase * k) * shape * k ** -buzz * (f < 8000)
    level = np.minimum(t / .006, 1) * np.minimum((length - t) / .05, 1)
    for at, width in breaks:
        level *= 1 - .92 * np.exp(-((t - at) / width) ** 2)
    return out * level


# Writing.

def weighted(samples):
    """Loudness weighting (ITU-R BS.1770): less of the lows, a little more of the highs."""
    f = np.fft.rfftfreq(len(samples), 1 / RATE) + 1e-9
    low = 1 / (1 + (38.1 / f) ** 2)
    high = 1 + .585 / (1 + (1500 / f) ** 4)
    return np.fft.irfft(np.fft.rfft(samples) * low * high, len(samples))


def loudness(samples):
    """LUFS of the loudest 100 ms."""
    size = RATE // 10
    power = np.concatenate([[0], np.cumsum(weighted(np.pad(samples, (size, size))) ** 2)])
    return -.691 + 10 * np.log10(np.max(power[size:] - power[:-size]) / size + 1e-12)


def finish(samples):
    """Trims silence, rounds off both ends, and sets the level."""
    samples = samples - np.mean(samples)
    loud = np.flatnonzero(np.abs(samples) > np.max(np.abs(samples)) * .001)
    samples = samples[loud[0]:loud[-1] + 1].copy()
    rise, fall = int(.0004 * RATE), min(int(.02 * RATE), len(samples) // 4)
    samples[:rise] *= np.linspace(0, 1, rise)
    samples[-fall:] *= np.cos(np.linspace(0, np.pi / 2, fall)) ** 2
    samples *= 10 ** ((LOUDNESS - loudness(samples)) / 20)
    top = np.max(np.abs(samples))
    if top > PEAK:
        samples *= PEAK / top
    # A few silent samples, so that the coder's window has nothing to smear over the ends.
    return np.pad(samples, (32, 256))


def write(name, samples, quality=4):
    """Saves samples (one row a channel) as NAME.ogg, the same file each time."""
    rows = np.atleast_2d(samples)
    os.makedirs(SOUNDS, exist_ok=True)
    with tempfile.TemporaryDirectory() as folder:
        raw = os.path.join(folder, 'raw.wav')
        with wave.open(raw, 'wb') as out:
            out.setnchannels(len(rows))
            out.setsampwidth(2)
            out.setframerate(RATE)
            out.writeframes(np.round(np.clip(rows, -1, 1) * 32767).astype('<i2').T.tobytes())
        subprocess.run(['oggenc', '--quiet', '--serial', '1', '--quality', str(quality), '-o', os.path.join(SOUNDS, name + '.ogg'), raw], check=True)


def main(names):
    for name in names or made:
        if name not in made:
            sys.exit(f'There is no sound "{name}". There are: {", ".join(made)}')
        write(name, finish(made[name]()))


if __name__ == '__main__':
    main(sys.argv[1:])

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


def sound(level):
    """Takes the function below into the list. Its level in dB says how much quieter than the loudest it is."""
    def take(function):
        made[function.__name__.rstrip('_').replace('_', '-')] = (function, level)
        return function
    return take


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

@sound(-4)
def touch():
    """Any button: a soft wooden tick."""
    return mix((0, wood(880, .12, .8), 1), (0, wood(440, .10, 0), .35))


@sound(-1)
def open_():
    """A panel, a menu or a card opens."""
    air = wind(.26, (500, 2600), shape=np.hanning(int(.26 * RATE)))
    return room(mix((0, air, .10), (0, marimba(note('G4'), .5), .7), (.075, marimba(note('D5'), .6), .9)))


@sound(-1)
def close():
    """The same thing closes again."""
    air = wind(.24, (2200, 450), shape=np.hanning(int(.24 * RATE)))
    return room(mix((0, air, .09), (0, marimba(note('D5'), .4), .7), (.075, marimba(note('G4'), .5), .9)))


@sound(0)
def right():
    """A right answer: three bright bars upwards."""
    run = [(i * .075, glock(note(n), .9), .55 + .15 * i) for i, n in enumerate(('G5', 'C6', 'E6'))]
    return room(mix(*run, (0, marimba(note('C5'), .5), .6), (.15, marimba(note('E5'), .6), .5)))


@sound(-3)
def wrong():
    """Not yet: two low, round notes that ask to try again."""
    def soft(pitch, length):
        t = clock(length)
        slide = pitch * (1 - .03 * t / length)
        return (np.sin(sweep(slide)) + .18 * np.sin(2 * sweep(slide))) * fade(t, .005, length / 3.4)
    return room(mix((0, soft(note('E4'), .28), .9), (.15, soft(note('C4'), .42), 1)), .1)


@sound(-1)
def hint():
    """The light bulb: a small question, answered from above."""
    return room(mix((0, marimba(note('A4'), .5), .8), (.11, marimba(note('E5'), .6), .9), (.24, glock(note('B5'), 1.0), .45), (.31, glock(note('E6'), 1.0), .35)), .2)


def star(root, chord, glitter):
    """A star lands: a quick rush up to a bright chord; the second and third lie higher and shine longer."""
    length = .16
    t = clock(length)
    rush = np.sin(sweep(root / 2 * 2 ** (t / length))) * (t / length) ** 1.5 * np.minimum((length - t) / .01, 1)
    parts = [(0, wood(root / 2, .1, .3), .5), (0, rush, .30)]
    parts += [(length - .01 + i * .012, glock(note(n), 1.0 + .12 * glitter), .6) for i, n in enumerate(chord)]
    chance = np.random.RandomState(glitter)
    for i in range(3 * glitter):
        pitch = note(chance.choice(['G6', 'A6', 'C7', 'D7', 'E7']))
        parts.append((length + .08 + i * .045, glock(pitch, .4), .11 * (1 - i / (3 * glitter + 2))))
    return room(mix(*parts), .2)


@sound(0)
def star1():
    """The first star."""
    return star(note('C5'), ('C5', 'G5', 'C6'), 1)


@sound(0)
def star2():
    """The second star."""
    return star(note('E5'), ('E5', 'B5', 'E6'), 2)


@sound(0)
def star3():
    """The third star: all of it."""
    return star(note('G5'), ('C5', 'G5', 'E6', 'G6'), 4)


@sound(0)
def reveal():
    """Something new appears: a run up a harp, with a shimmer on top."""
    run = ('C4', 'E4', 'G4', 'A4', 'C5', 'D5', 'E5', 'G5', 'A5', 'C6', 'E6')
    parts = [(.04 * i ** .95, marimba(note(n), .9), .4 + .03 * i) for i, n in enumerate(run)]
    parts += [(.44, glock(note('G6'), 1.2), .22), (.50, glock(note('C7'), 1.2), .14)]
    return room(mix(*parts), .25, .6)


@sound(-5)
def step():
    """A mascot's foot on the path."""
    t = clock(.11)
    thud = np.sin(sweep(150 + 130 * np.exp(-t / .012))) * fade(t, .002, .022)
    return mix((0, thud, 1), (0, band(noise(.07, 4), 500, 2200) * fade(clock(.07), .002, .012), .5))


@sound(-3)
def drag():
    """A tile is lifted."""
    return mix((0, bubble(330, 620, .12), 1), (0, wood(660, .06, .5), .25))


@sound(-2)
def drop():
    """A tile lands in its place."""
    t = clock(.16)
    thud = np.sin(sweep(190 + 210 * np.exp(-t / .018))) * fade(t, .0015, .035)
    return mix((0, thud, 1), (0, wood(523, .12, .9), .4))


@sound(-2)
def pop():
    """A bubble or a balloon bursts; something jumps into being."""
    return mix((0, bubble(420, 1250, .075, 1.4), 1), (0, band(noise(.02, 6), 1200, 7000) * fade(clock(.02), .0005, .003), .35))


@sound(-2)
def clap():
    """Two hands: a rhythm that has no pitch yet."""
    smack = band(noise(.12, 9), 700, 5000)
    return mix((0, smack * fade(clock(.12), .0005, .004), .6), (.009, smack * fade(clock(.12), .0005, .025), 1))


@sound(-2)
def hop():
    """A jump, from a mascot or a letter."""
    t = clock(.24)
    pitch = 300 * 2 ** (1.15 * np.sin(np.pi * .62 * (t / .24) ** .8))
    tone = np.sin(sweep(pitch)) + .22 * np.sin(2 * sweep(pitch)) + .08 * np.sin(3 * sweep(pitch))
    return tone * fade(t, .004, .1) * np.minimum((.24 - t) / .05, 1)


@sound(-3)
def whoosh():
    """A page or a picture flies by."""
    t = clock(.46) / .46
    return wind(.46, (500, 2100, 600), width=1.1, shape=np.minimum(t / .008, 1) * (.12 + np.sin(np.pi * t ** .8) ** 2) * np.minimum((1 - t) / .1, 1))


@sound(-4)
def page():
    """A leaf of a book is turned."""
    t = clock(.34)
    paper = band(noise(.34, 8), 1400, 7500)
    flutter = 1 + .6 * np.sin(sweep(38 - 50 * t))
    shape = np.minimum(t / .004, 1) * (.35 * np.exp(-t / .02) + np.exp(-((t - .13) / .06) ** 2)) + .5 * np.exp(-((t - .25) / .018) ** 2)
    return mix((0, paper * flutter * shape, 1), (.22, wood(240, .08, 0), .2))


@sound(-2)
def sparkle():
    """Glitter, for small rewards and magic."""
    chance = np.random.RandomState(12)
    notes = ('C7', 'E7', 'G6', 'D7', 'A6', 'G7', 'E7', 'C7', 'A6', 'D7', 'G6', 'E7')
    return room(mix(*((.052 * i + chance.uniform(0, .015), glock(note(n), .55), .5 * .93 ** i) for i, n in enumerate(notes))), .25, .5)


@sound(-3)
def bar():
    """One bar of a toy marimba, C5: letters and other rows of things play a tune at other pitches."""
    return room(mix((0, marimba(note('C5'), .8), 1), (0, glock(note('C6'), .7), .18)), .12)


AH, OH, OO, EE = (820, 1300), (480, 880), (330, 720), (320, 2200)


def syllable(length, high, low, vowel, seed=1):
    """One "ha" of a made-up creature: a breath, then a soft tone that falls from high to low."""
    t = clock(length)
    pitch = high * (low / high) ** (t / length) * (1 + .06 * np.exp(-t / .015))
    phase, tone = sweep(pitch), np.zeros(len(t))
    for k in range(1, 13):
        f = pitch * k
        tone += np.sin(phase * k) * (1 / (1 + ((f - vowel[0]) / 190) ** 2) + .35 / (1 + ((f - vowel[1]) / 260) ** 2) + .04) / k ** .6
    shape = np.minimum(t / .014, 1) ** 2 * np.exp(-t / (length * .45)) * np.minimum((length - t) / .03, 1)
    breath = band(noise(length, seed), vowel[0], vowel[1] * 1.6) * fade(t, .004, .014)
    return tone / np.max(np.abs(tone)) * shape + .25 * breath


def laugh(start, gap, vowel, pitches, fall=.82):
    """Several of them, ever softer, with the time in between."""
    return mix(*((start + i * gap, syllable(gap * 1.08, pitch, pitch * fall, vowel, i), .92 ** i) for i, pitch in enumerate(pitches)))


def spring(low, high, length, wobble):
    """A spring that is let go: it wobbles ever faster and less."""
    t = clock(length)
    swing = np.exp(-t / (length / 3))
    pitch = low + (high - low) * swing * (.5 + .5 * np.cos(2 * np.pi * wobble * t * (1 + .8 * t / length)))
    return (np.sin(sweep(pitch)) + .3 * np.sin(2 * sweep(pitch)) + .1 * np.sin(3 * sweep(pitch))) * fade(t, .003, length / 3)


@sound(0)
def boing_wobbin():
    """Wobbin is touched: a spring and a light hee-hee-hee."""
    return room(mix((0, spring(260, 620, .4, 9), .5), (0, laugh(.13, .125, EE, (620, 700, 660, 590)), .8)), .08)


@sound(0)
def boing_zorbek():
    """Zorbek is touched: a deep, rubbery ho-ho-ho."""
    return room(mix((0, spring(120, 310, .5, 7), .6), (0, laugh(.15, .17, OH, (235, 250, 215), .78), .9)), .08)


@sound(0)
def boing_pirla():
    """Pirla is touched: a quick, high giggle."""
    return room(mix((0, spring(420, 900, .3, 12), .4), (0, laugh(.09, .092, AH, (780, 860, 930, 860, 760), .86), .8)), .08)


@sound(0)
def boing_gondu():
    """Gondu is touched: a round wob-wob and a chuckle."""
    return room(mix((0, spring(170, 420, .46, 6), .55), (0, laugh(.14, .15, OO, (350, 400, 370, 320), .74), .9)), .08)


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


def trimmed(samples, silence):
    """Without what is below that share of the peak at either end."""
    loud = np.flatnonzero(np.abs(samples) > np.max(np.abs(samples)) * silence)
    return samples[loud[0]:loud[-1] + 1].copy()


def finish(samples, level, silence=.001):
    """Trims the silence at both ends, rounds them off, and sets the level."""
    samples = trimmed(samples - np.mean(samples), silence)
    rise, fall = int(.0004 * RATE), min(int(.02 * RATE), len(samples) // 4)
    samples[:rise] *= np.linspace(0, 1, rise)
    samples[-fall:] *= np.cos(np.linspace(0, np.pi / 2, fall)) ** 2
    samples *= 10 ** ((LOUDNESS + level - loudness(samples)) / 20)
    top = np.max(np.abs(samples))
    if top > PEAK:
        samples *= PEAK / top
    # A few silent samples, so that the coder's window has nothing to smear over the ends.
    return np.pad(samples, (32, 256))


def write_ogg(file, samples, quality=4, title=None):
    """Saves samples (one row a channel), the same file each time."""
    rows = np.atleast_2d(samples)
    os.makedirs(os.path.dirname(file), exist_ok=True)
    with tempfile.TemporaryDirectory() as folder:
        raw = os.path.join(folder, 'raw.wav')
        with wave.open(raw, 'wb') as out:
            out.setnchannels(len(rows))
            out.setsampwidth(2)
            out.setframerate(RATE)
            out.writeframes(np.round(np.clip(rows, -1, 1) * 32767).astype('<i2').T.tobytes())
        subprocess.run(['oggenc', '--quiet', '--serial', '1', '--quality', str(quality), *(['--utf8', '--title', title] if title else []), '-o', file, raw], check=True)


def write(name, samples, quality=4):
    write_ogg(os.path.join(SOUNDS, name + '.ogg'), samples, quality)


def main(names):
    for name in names or made:
        if name not in made:
            sys.exit(f'There is no sound "{name}". There are: {", ".join(made)}')
        function, level = made[name]
        write(name, finish(function(), level))


if __name__ == '__main__':
    main(sys.argv[1:])

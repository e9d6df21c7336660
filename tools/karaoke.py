#!/usr/bin/python3
"""Makes the karaoke songs, assets/karaoke/: for each the MIDI file with its words, the engraved page, a recording
of the band (NAME-music.ogg) and one of the guiding voice (NAME-vocals.ogg).

They are songs of tools/songs/, moved into a child's range: the melody has to lie between D4 and C#5. Festival
speaks each line; its syllables are then stretched over the notes, and sounded anew at their pitches.
"""
import json
import re
import subprocess
import tempfile
from pathlib import Path

import numpy as np

import midi
import score
import songs
import speech
import tune
from sounds import RATE, write_ogg

# Song: key, quarter notes a minute, verses
SONGS = {'twinkle-twinkle': ('D', 92, 1), 'mary-had-a-little-lamb': ('F', 100, 2), 'london-bridge': ('D', 104, 2)}
LEAD = .125    # seconds of silence before a recording's first beat
FOLDER = songs.TOOLS.parent / 'assets/karaoke'
NAMES = 'C C# D Eb E F F# G G# A Bb B'.split()
UNVOICED = {'p', 't', 'k', 'f', 'th', 's', 'sh', 'ch', 'hh'}
WINDOW, HOP = 1024, 256

# Prints a line for each phone: the number of its syllable, its name, whether it is a vowel, its start and end.
SAY = '''(define (say text file)
  (let ((utt (SynthText text)))
    (utt.save.wave utt file 'riff)
    (mapcar (lambda (phone) (format t "%s %s %s %f %f\\n" (item.feat phone "R:SylStructure.parent.id") (item.name phone)
                                    (item.feat phone "ph_vc") (item.feat phone "segment_start") (item.feat phone "end")))
            (utt.relation.items utt 'Segment))))'''


def moved(name, key, tempo, verses):
    song = songs.Song(songs.TOOLS / f'songs/{name}.txt')
    shift = (songs.pitch_class(key) - songs.pitch_class(song.value('key'))) % 12

    def note(match):
        pitch = songs.pitch(match.group()) + shift
        return f'{NAMES[pitch % 12]}{pitch // 12 - 1}'

    def chord(match):
        return NAMES[(songs.pitch_class(match.group()) + shift) % 12]

    song.values.update(key=[key], tempo=[tempo],
                       notes=[re.sub(r'[A-G][#b]?\d', note, line) for line in song.values['notes']])
    song.bars = [[re.sub(r'^[A-G][#b]?', chord, each) for each in bar] for bar in song.bars]
    song.verses, song.end = verses, (songs.INTRO_BARS + verses * len(song.bars)) * song.bar
    assert all(62 <= each.pitch <= 73 for each in melody(song)), f'{name} leaves the range'
    return song


def melody(song):
    return [note for _, _, notes in song.sung_lines() for note in notes]


def lyrics(song):
    """A line ends with a line feed."""
    for verse, line, notes in song.sung_lines():
        syllables = re.findall(r' ?[^- ]+', song.words[line][verse] + '\n')
        for note, syllable in zip(notes, syllables, strict=True):
            yield note.tick, midi.meta(0x05, syllable.encode())


def midi_file(song):
    """Words in track 0, the melody in track 1, and half a bar more, in which the recordings ring out."""
    notes = songs.channel_events(1, 'Flute', 100, 64, melody(song))
    return songs.midi_file([[*songs.tempo_events(song), *lyrics(song)], notes], song.end + song.bar // 2)


def band(song):
    """All but the melody, as one channel: a single loudspeaker's echo is the easiest to take out again."""
    tracks = [songs.tempo_events(song)]
    for channel, line in enumerate(song.values['part'], start=2):
        instrument, volume, lowest, pattern = line.split()
        notes = songs.part_notes(song, songs.pitch(lowest), pattern)
        tracks.append(songs.channel_events(channel, instrument, int(volume), 64, notes))
    song.values['drum'] = song.values['drum'] or ['shaker 50 xoxoxoxo']
    tracks.append(songs.channel_events(songs.DRUM_CHANNEL, 'Standard', 100, 64, songs.drum_notes(song)))
    length = round(((song.end + song.bar // 2) / songs.QUARTER * 60 / song.value('tempo') + .5) * RATE)
    played = tune.render(songs.midi_file(tracks, song.end + song.bar // 2)).mean(axis=0)[:length]
    return played * np.clip(np.arange(len(played))[::-1] / (.5 * RATE), 0, 1)


def spoken(text):
    """Its samples, and its syllables as lists of (phone, is a vowel, start, end)."""
    with tempfile.TemporaryDirectory() as folder:
        file = Path(folder) / 'line.wav'
        script = f'(voice_cmu_us_slt_arctic_hts) {SAY} (say {json.dumps(text)} "{file}")'
        told = subprocess.run(['festival', '--pipe'], input=script, text=True, check=True, capture_output=True)
        syllables = {}
        for syllable, phone, kind, start, end in map(str.split, told.stdout.splitlines()):
            if phone != 'pau':
                syllables.setdefault(syllable, []).append((phone, kind == '+', float(start), float(end)))
        return speech.samples_of(file), list(syllables.values())


def stretched(phones, start, end, next_phones):
    """(phone, is a vowel, spoken from, to, sung from, to). The vowel falls on the beat and takes what time is left."""
    def before_vowel(syllable):
        return next(begin for _, is_vowel, begin, _ in syllable if is_vowel) - syllable[0][2]

    consonants = sum(to - begin for _, is_vowel, begin, to in phones if not is_vowel)
    now = start - before_vowel(phones)
    room = end - (before_vowel(next_phones) if next_phones else .2) - now
    haste = min(1, .6 * room / max(consonants, .001))
    for phone, is_vowel, begin, to in phones:
        length = room - haste * consonants if is_vowel else haste * (to - begin)
        yield phone, is_vowel, begin, to, now, now + length
        now += length


def envelope(samples, seconds):
    """The shape of the mouth there: the spectrum without the ripple of the pitch."""
    first = max(int(seconds * RATE) - WINDOW // 2, 0)
    spectrum = np.abs(np.fft.rfft(samples[first:first + WINDOW] * np.hanning(WINDOW)))
    blur = np.hanning(11)
    return np.sqrt(np.convolve(spectrum ** 2, blur / blur.sum(), 'same'))


def throat(song, length, seconds):
    """A buzz that slides from note to note, with a little vibrato."""
    time, notes = np.arange(length) / RATE, melody(song)
    places = [place for note in notes for place in (seconds(note.tick) - .01, seconds(note.tick + note.length) - .06)]
    pitch = np.interp(time, places, np.repeat([note.pitch for note in notes], 2)) + .1 * np.sin(2 * np.pi * 5.3 * time)
    phase = 2 * np.pi * np.cumsum(440 * 2 ** ((pitch - 69) / 12)) / RATE
    return sum(np.sin(number * phase + number ** 2 / 8) for number in range(1, 25))


def voice(song, length):
    def seconds(tick):
        return tick / songs.QUARTER * 60 / song.value('tempo')

    buzz, breath = throat(song, length, seconds), np.random.default_rng(1).normal(size=length)
    sung, window = np.zeros(length), np.hanning(WINDOW)
    for verse, line, notes in song.sung_lines():
        text = re.sub(r'[-,]', '', song.words[line][verse])
        samples, syllables = spoken(text)
        assert len(syllables) == len(notes), f'Festival hears {len(syllables)} syllables in: {text}'
        for note, phones, following in zip(notes, syllables, syllables[1:] + [None]):
            span = seconds(note.tick), seconds(note.tick + note.length)
            for phone, is_vowel, begin, to, start, end in stretched(phones, *span, following):
                for middle in range(-(-int(start * RATE) // HOP) * HOP, int(end * RATE), HOP):
                    share = (middle / RATE - start) / (end - start)
                    if is_vowel:    # it dwells in its middle
                        share = np.interp(share, [0, .15, .8, 1], [0, .35, .55, 1])
                    shape = envelope(samples, begin + share * (to - begin))
                    part = slice(middle - WINDOW // 2, middle + WINDOW // 2)
                    source = breath if phone in UNVOICED else buzz
                    grain = np.fft.irfft(np.fft.rfft(source[part] * window) * shape)
                    power = np.linalg.norm(shape)
                    level = 1 if is_vowel else min(power / 40, .8)
                    sung[part] += window * grain * level / (np.std(grain) + 1e-9)
    return sung


def main():
    FOLDER.mkdir(exist_ok=True)
    to_engrave = []
    for name, settings in SONGS.items():
        song = moved(name, *settings)
        to_engrave.append(score.save(FOLDER / name, midi_file(song), songs.song_score(song)))
        music = band(song)
        for kind, samples in (('music', music), ('vocals', voice(song, len(music)))):
            level = .9 * samples / np.max(np.abs(samples))
            write_ogg(str(FOLDER / f'{name}-{kind}.ogg'), np.pad(level, (round(LEAD * RATE), 0)), quality=2)
    score.engrave(to_engrave)


if __name__ == '__main__':
    main()

#!/usr/bin/python3
"""Makes the karaoke songs, assets/karaoke/: for each the MIDI file with its words, the engraved page, a recording
of the band (NAME-music.ogg) and one of the guiding voice (NAME-vocals.ogg).

They are songs of tools/songs/, moved into a child's range: the melody has to lie between D4 and C#5. The voice is told
how long each of its sounds lasts and how high it is.
"""
import re

import voice

import numpy as np

import midi
import score
import songs
import tune
from sounds import RATE, write_ogg

# Song: key, quarter notes a minute, verses
SONGS = {'twinkle-twinkle': ('D', 92, 1), 'mary-had-a-little-lamb': ('F', 100, 2), 'london-bridge': ('D', 104, 2)}
LEAD = .125    # seconds of silence before a recording's first beat
FOLDER = songs.TOOLS.parent / 'assets/karaoke'
NAMES = 'C C# D Eb E F F# G G# A Bb B'.split()
VOWELS, STRESS = 'AIOWYaɑæɐəɚɛɜɪiɔʊuʌᵊᵻ', 'ˈˌ'
CLEARLY = 1.5    # how much longer consonants are than in speech
SYLLABLES = {'diamond': '[diamond](/dˈImənd/)'}    # sung with fewer than spoken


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
        notes = songs.part_notes(song, instrument, songs.pitch(lowest), pattern)
        tracks.append(songs.channel_events(channel, instrument, int(volume), 64, notes))
    song.values['drum'] = song.values['drum'] or ['shaker 50 xoxoxoxo']
    tracks.append(songs.channel_events(songs.DRUM_CHANNEL, 'Standard', 100, 64, songs.drum_notes(song)))
    length = round(((song.end + song.bar // 2) / songs.QUARTER * 60 / song.value('tempo') + .5) * RATE)
    played = tune.render(songs.midi_file(tracks, song.end + song.bar // 2)).mean(axis=0)[:length]
    return played * np.clip(np.arange(len(played))[::-1] / (.5 * RATE), 0, 1)


def stressed(sounds):
    """With a stress sign before each vowel: drawn out, that is what the voice holds a pitch on."""
    return re.sub(f'(?<![{STRESS}])([{VOWELS}])', r'ˈ\1', sounds)


def sung_lengths(sounds, beats, end):
    """How many units each sound lasts: the stress signs fall on the beats and take what time the other sounds leave.
    Also how many pass before the first beat."""
    lengths = voice.natural_lengths(sounds)
    signs = [place for place, sound in enumerate(sounds, 1) if sound in STRESS]
    assert len(signs) == len(beats), f'{len(signs)} syllables for {len(beats)} notes: {sounds}'
    for sign, stop, room in zip(signs, [*signs[1:], len(sounds) + 1], np.diff([*beats, end])):
        vowel, consonants = sign + 1, CLEARLY * lengths[sign + 2:stop]
        consonants *= min(1, .6 * room / max(np.sum(consonants), 1))
        lengths[vowel + 1:stop] = np.maximum(np.round(consonants), 1)
        room -= np.sum(lengths[vowel + 1:stop])
        lengths[vowel] = max(min(lengths[vowel], room // 2), 1)
        lengths[sign] = max(room - lengths[vowel], 1)
    return lengths, int(np.sum(lengths[:signs[0]]))


def melody_line(song, length, seconds):
    """The pitch of each frame in Hz: it slides from note to note, with a little vibrato."""
    time, notes = np.arange(length) * voice.FRAME, melody(song)
    places = [place for note in notes for place in (seconds(note.tick) - .01, seconds(note.tick + note.length) - .06)]
    pitch = np.interp(time, places, np.repeat([note.pitch for note in notes], 2)) + .1 * np.sin(2 * np.pi * 5.3 * time)
    return 440 * 2 ** ((pitch - 69) / 12)


def guide(song, length):
    """The guiding voice."""
    def seconds(tick):
        return tick / songs.QUARTER * 60 / song.value('tempo')

    def units(tick):
        return round(seconds(tick) / voice.UNIT)

    pitches, whole = melody_line(song, round(length / RATE / voice.FRAME), seconds), np.zeros(length)
    for verse, line, notes in song.sung_lines():
        text = re.sub('[-,]', '', song.words[line][verse])
        [sounds] = voice.sounds_of(' '.join(SYLLABLES.get(word, word) for word in text.split()))
        sounds = stressed(sounds)
        lengths, lead = sung_lengths(sounds, [units(note.tick) for note in notes], units(notes[-1].tick + notes[-1].length))
        start = units(notes[0].tick) - lead
        pitch = pitches[2 * start:2 * (start + int(np.sum(lengths)))].copy()
        samples = voice.sung(sounds, lengths, pitch)
        first = round(start * voice.UNIT * RATE)
        whole[first:first + len(samples)] += samples
    return whole


def evened(samples):
    """Nearly as loud throughout as at its loudest: else the band would drown it."""
    block = round(.02 * RATE)
    peaks = np.max(np.abs(np.pad(samples, (0, -len(samples) % block))).reshape(-1, block), axis=1)
    peaks = np.max([np.roll(peaks, shift) for shift in (-1, 0, 1)], axis=0) / np.max(peaks)
    return samples * np.interp(np.arange(len(samples)), (np.arange(len(peaks)) + .5) * block, np.maximum(peaks, .05) ** -.8)


def main():
    FOLDER.mkdir(exist_ok=True)
    to_engrave = []
    for name, settings in SONGS.items():
        song = moved(name, *settings)
        to_engrave.append(score.save(FOLDER / name, midi_file(song), songs.song_score(song)))
        music = band(song)
        for kind, samples in (('music', music), ('vocals', evened(guide(song, len(music))))):
            level = .9 * samples / np.max(np.abs(samples))
            write_ogg(str(FOLDER / f'{name}-{kind}.ogg'), np.pad(level, (round(LEAD * RATE), 0)), quality=2)
    score.engrave(to_engrave)


if __name__ == '__main__':
    main()

"""Makes a MIDI file (.mid.bytes) and an engraved page (.mid.svg.txt) of each song and short tune. tools/songs/NAME.txt becomes assets/songs/NAME; the page shows its melody.

A source is lines of `word: value`, and `#` begins a remark.

  title, origin   what it is called; who made it and when
  time, key       `6/8`; `G`, a major key
  tempo           quarter notes a minute
  upbeat          beats of the tune that come before its first bar
  verses          how often a tune without words is played
  melody          its instrument and volume; it is track 1 and carries the words
  part            a further track: instrument, volume, lowest note, and what it plays in each bar
  drum            a drum, its velocity, and what it plays in each bar; all drums are the last track

and then, for each line of the song:

  notes           `F#4` lasts a beat, `F#4:1.5` a beat and a half; `|` is a bar line, and is checked
  chords          for the bars that begin in this line; several in one bar share it evenly
  words           once for each verse; a syllable for each note, `_` holds the one before

What a part plays divides the bar evenly: `1` and `5` are the chord's root and fifth; `a`, `b` and `c`
its notes from the lowest up, `x` all of them; `-` holds and `.` rests. A drum has `x`, a softer `o`, and `.`.
The band plays the tune's last two bars before it begins, and holds the last chord. Winds and bows hold one note of it.

A file in tools/tunes/ holds any number of short tunes without a band. `time`, `key`, `tempo` and `upbeat`
are as above, `melody` may name a drum, with `signs: no` the page has neither clef nor time, and all hold
until they are set again. Each tune is:

  tune            where its files go, below assets/ and without ending
  notes           as above, on as many lines as it likes; also `r` a rest, `C4+E4` a chord, `@80` a new tempo,
                  and `x` a stroke of the drum, which makes it a rhythm on one line
  bass            the same for a second staff, if there is one
  track           a further track that isn't on the page: instrument or drum, volume, semitones up
  plays           its notes; without any it plays those of the track before

It is track 1, begins at once, and is filled up with rests to whole bars. What crosses a bar line is tied.
"""

import re
import struct
from collections import defaultdict, namedtuple
from fractions import Fraction
from pathlib import Path

import midi
import score

TOOLS = Path(__file__).parent
QUARTER = 480
INTRO_BARS = 2
DRUM_CHANNEL = 9
PITCHES = {"C": 0, "D": 2, "E": 4, "F": 5, "G": 7, "A": 9, "B": 11}
SHARPS = {"F": -1, "C": 0, "G": 1, "D": 2}
CHORDS = {"": (0, 4, 7), "m": (0, 3, 7), "7": (0, 4, 10)}
PANS = (64, 44, 68, 86, 52, 76, 58)  # of the tracks in order, from 0 (left) to 127
# What the mascots can play.
PROGRAMS = {"AcousticGrandPiano": 0, "Marimba": 12, "AcousticGuitarNylon": 24, "AcousticBass": 32,
            "ElectricBassPick": 34, "Violin": 40, "Cello": 42, "OrchestralHarp": 46, "Trumpet": 56, "Tuba": 58,
            "FrenchHorn": 60, "Oboe": 68, "Clarinet": 71, "Flute": 73, "Banjo": 105}
ONE_NOTE_AT_A_TIME = {"Violin", "Cello", "Trumpet", "Tuba", "FrenchHorn", "Oboe", "Clarinet", "Flute"}
DRUMS = {"kick": 36, "stick": 37, "snare": 38, "clap": 39, "hat": 42, "tambourine": 54, "shaker": 70,
         "highBlock": 76, "lowBlock": 77, "triangle": 81, "sleighBells": 83}

Note = namedtuple("Note", "tick length pitch velocity")
Chord = namedtuple("Chord", "tick root steps")


def pitch_class(name):
    return (PITCHES[name[0]] + name.count("#") - name.count("b")) % 12


def pitch(name):
    return 12 * (int(name[-1]) + 1) + pitch_class(name)


class Song:
    def __init__(self, path):
        self.values = defaultdict(list)
        self.words = []  # for each line of the song, its text in each verse
        for line in path.read_text().splitlines():
            if not line or line.startswith("#"):
                continue
            word, value = (side.strip() for side in line.split(":", 1))
            self.values[word].append(value)
            if word == "notes":
                self.words.append([])
            elif word == "words":
                self.words[-1].append(value)
        self.beats, self.beat_value = map(int, self.value("time").split("/"))
        self.beat = 4 * QUARTER // self.beat_value
        self.bar = self.beats * self.beat
        self.bars = [bar.split() for bar in "|".join(self.values["chords"]).split("|")]
        self.verses = len(self.words[0]) or int(self.value("verses"))
        self.end = (INTRO_BARS + self.verses * len(self.bars)) * self.bar

    def value(self, word, default=None):
        return self.values[word][0] if default is None or self.values[word] else default

    def ticks(self, beats):
        return int(Fraction(beats) * self.beat)

    def sung_lines(self):
        """Verse, line and notes of all that the melody plays."""
        upbeat = self.ticks(self.value("upbeat", "0"))
        tick = INTRO_BARS * self.bar - upbeat
        for verse in range(self.verses):
            for line, text in enumerate(self.values["notes"]):
                notes = []
                for token in text.split():
                    if token == "|":
                        assert tick % self.bar == 0, f"a bar doesn't add up in: {text}"
                        continue
                    name, _, beats = token.partition(":")
                    length = self.ticks(beats or "1")
                    notes.append(Note(tick, length, pitch(name), 84 + self.accent(tick)))
                    tick += length
                yield verse, line, notes
        assert tick == self.end - upbeat, "notes and chords aren't of one length"

    def chords(self):
        for number, bar in enumerate(self.bars[-INTRO_BARS:] + self.verses * self.bars):
            for place, name in enumerate(bar):
                root, kind = re.fullmatch(r"([A-G][#b]?)(.*)", name).groups()
                yield Chord(number * self.bar + place * self.bar // len(bar), pitch_class(root), CHORDS[kind])

    def accent(self, tick):
        pulse = 3 * self.beat if self.beat_value == 8 else self.beat
        return 8 if tick % self.bar == 0 else 0 if tick % pulse == 0 else -6

    def strokes(self, pattern):
        """Tick, length and sign of each stroke of a pattern, up to the last chord."""
        last_chord = list(self.chords())[-1].tick
        step = self.bar // len(pattern)
        for bar in range(0, self.end, self.bar):
            for stroke in re.finditer(r"[^-.]-*", pattern):
                tick = bar + stroke.start() * step
                if tick < last_chord:
                    yield tick, len(stroke.group()) * step, stroke.group()[0]


class Tune:
    def __init__(self, values, name):
        self.values, self.name = {**values, "title": Path(name).name}, name
        self.beats, self.beat_value = map(int, self.value("time").split("/"))
        self.beat = 4 * QUARTER // self.beat_value
        self.bar = self.beats * self.beat
        self.lines = {"notes": "", "bass": ""}
        self.further = []  # for each further track, what `track` and `plays` say

    def value(self, word):
        return self.values[word]

    def read(self, line):
        """The written notes of a staff, its changes of tempo, and where it ends."""
        notes, tempos = [], []
        tick = -int(Fraction(self.value("upbeat")) * self.beat) % self.bar
        for token in line.split():
            if token == "|":
                assert tick % self.bar == 0, f"a bar doesn't add up in {self.name}"
            elif token.startswith("@"):
                tempos.append((tick, midi.tempo(int(token[1:]))))
            else:
                names, _, beats = token.partition(":")
                length = int(Fraction(beats or "1") * self.beat)
                if names != "r":
                    notes.append(score.Written(tick, length, names.split("+")))
                tick += length
        return notes, tempos, tick + -tick % self.bar

    def files(self):
        """Its MIDI file and its MusicXML."""
        instrument, volume = self.value("melody").split()
        is_rhythm = instrument in DRUMS
        notes, tempos, end = self.read(self.lines["notes"])
        assert all((note.names == ["x"]) == is_rhythm for note in notes), f"drums and only they play x: {self.name}"
        staves = [score.Staff("rhythm" if is_rhythm else "treble", notes)]
        if self.lines["bass"]:
            bass, _, bass_end = self.read(self.lines["bass"])
            staves.append(score.Staff("bass", bass))
            end = max(end, bass_end)
        played = [Note(note.tick, note.length, DRUMS[instrument] if is_rhythm else pitch(name), 92)
                  for staff in staves for note in staff.notes for name in note.names]
        voice = (DRUM_CHANNEL, "Standard") if is_rhythm else (1, instrument)
        tracks = [tempo_events(self) + tempos, channel_events(*voice, int(volume), PANS[0], played)]
        has_signs = self.value("signs") == "yes"
        return midi_file(tracks + list(self.further_tracks()), end), music_xml(self, staves, end, has_signs)

    def further_tracks(self):
        line = self.lines["notes"]
        for channel, (heading, own_line) in enumerate(self.further, start=2):
            instrument, volume, shift = heading.split()
            line = own_line or line
            is_drum = instrument in DRUMS
            played = [Note(note.tick, note.length, DRUMS[instrument] if is_drum else pitch(name) + int(shift), 92)
                      for note in self.read(line)[0] for name in note.names]
            voice = (DRUM_CHANNEL, "Standard") if is_drum else (channel, instrument)
            yield channel_events(*voice, int(volume), PANS[0], played)


def read_tunes(path):
    tunes = []
    values = {"time": "4/4", "key": "C", "signs": "yes", "tempo": "100", "upbeat": "0", "melody": "AcousticGrandPiano 110"}
    for line in path.read_text().splitlines():
        if not line or line.startswith("#"):
            continue
        word, value = (side.strip() for side in line.split(":", 1))
        if word == "tune":
            tunes.append(Tune(values, value))
        elif word == "track":
            tunes[-1].further.append([value, ""])
        elif word == "plays":
            tunes[-1].further[-1][1] += f" {value}"
        elif word in values:
            values[word] = value
        else:
            tunes[-1].lines[word] += f" {value}"
    return tunes


def chord_pitches(chord, sign, lowest):
    def placed(step):
        return lowest + (chord.root + step - lowest) % 12

    voiced = sorted(map(placed, chord.steps))
    return {"1": [placed(0)], "5": [placed(7)], "a": voiced[:1], "b": voiced[1:2], "c": voiced[2:], "x": voiced}[sign]


def part_notes(song, instrument, lowest, pattern):
    chords = list(song.chords())
    for chord, following in zip(chords, chords[1:]):
        for tick, length, sign in song.strokes(pattern):
            # A held stroke is struck again where the chord changes, and a new chord begins on its root.
            start, end = max(tick, chord.tick), min(tick + length, following.tick)
            sign = "1" if sign == "5" and start == chord.tick else sign
            for note in chord_pitches(chord, sign, lowest) if start < end else []:
                yield Note(start, end - start, note, 72 + song.accent(start))
    signs = set(pattern) - set("-.")
    last_sign = signs.pop() if len(signs) == 1 else "1" if "1" in signs or instrument in ONE_NOTE_AT_A_TIME else "x"
    for note in chord_pitches(chords[-1], last_sign, lowest):
        yield Note(chords[-1].tick, song.end - chords[-1].tick, note, 76)


def drum_notes(song):
    last_chord = list(song.chords())[-1].tick
    for line in song.values["drum"]:
        drum, velocity, pattern = line.split()
        for tick, length, sign in [*song.strokes(pattern), (last_chord, song.beat, pattern[0])]:
            if sign != ".":
                yield Note(tick, length // 2, DRUMS[drum], int(velocity) * (3 if sign == "x" else 2) // 3)


def lyrics(song):
    """A backslash begins a verse, a slash a line, a blank a word."""
    for verse, line, notes in song.sung_lines():
        if not song.words[line]:
            continue
        text = song.words[line][verse]
        syllables = re.findall(r" ?[^- ]+", text)
        assert len(syllables) == len(notes), f"{len(notes)} notes for: {text}"
        syllables[0] = ("/" if line else "\\") + syllables[0]
        for note, syllable in zip(notes, syllables):
            if syllable != " _":
                yield note.tick, midi.meta(0x05, syllable.encode())


def tempo_events(song):
    return [(0, midi.meta(0x03, song.value("title").encode())),
            (0, midi.meta(0x58, bytes([song.beats, song.beat_value.bit_length() - 1, 24, 8]))),
            (0, midi.meta(0x59, struct.pack("bb", SHARPS[song.value("key")], 0))),
            (0, midi.tempo(int(song.value("tempo"))))]


def channel_events(channel, instrument, volume, pan, notes):
    yield 0, midi.meta(0x04, instrument.encode())
    if channel != DRUM_CHANNEL:
        yield 0, bytes([0xC0 | channel, PROGRAMS[instrument]])
    yield 0, bytes([0xB0 | channel, 7, volume])
    yield 0, bytes([0xB0 | channel, 10, pan])
    for note in notes:
        breath = min(note.length // 10, QUARTER // 12)  # so that a repeated note is heard as two
        yield note.tick, bytes([0x90 | channel, note.pitch, note.velocity])
        yield note.tick + note.length - breath, bytes([0x80 | channel, note.pitch, 0])


def midi_file(tracks, end):
    return midi.file(tracks, end, QUARTER)


def music_xml(song, staves, end, has_signs=True):
    written = score.Score(song.beats, song.beat_value, SHARPS[song.value("key")], has_signs)
    return written.text(song.value("title"), staves, end)


def song_file(song):
    """The track of a pitched instrument plays on the channel of its number."""
    instrument, volume = song.value("melody").split()
    melody = [note for _, _, notes in song.sung_lines() for note in notes]
    tracks = [tempo_events(song), [*lyrics(song), *channel_events(1, instrument, int(volume), PANS[0], melody)]]
    for channel, line in enumerate(song.values["part"], start=2):
        instrument, volume, lowest, pattern = line.split()
        notes = part_notes(song, instrument, pitch(lowest), pattern)
        tracks.append(channel_events(channel + (channel >= DRUM_CHANNEL), instrument, int(volume), PANS[(channel - 1) % len(PANS)], notes))
    if song.values["drum"]:
        tracks.append(channel_events(DRUM_CHANNEL, "Standard", 100, 64, drum_notes(song)))
    return midi_file(tracks, song.end)


def song_score(song):
    melody = [note for _, _, notes in song.sung_lines() for note in notes]
    names = [token.partition(":")[0] for token in " ".join(song.values["notes"]).split() if token != "|"]
    written = [score.Written(note.tick, note.length, [name]) for note, name in zip(melody, song.verses * names)]
    return music_xml(song, [score.Staff("treble", written)], song.end)


def main():
    folder = TOOLS.parent / "assets/songs"
    folder.mkdir(exist_ok=True)
    origins = ["Tunes and words are in the public domain; the arrangements are Kelvaro's own.\n"]
    to_engrave = []
    for source in sorted((TOOLS / "songs").rglob("*.txt")):
        song = Song(source)
        stem = folder / source.relative_to(TOOLS / "songs").with_suffix("")
        to_engrave.append(score.save(stem, song_file(song), song_score(song)))
        origins.append(f"{song.value('title')}: {song.value('origin')}")
    (folder / "ORIGINS.txt").write_text("\n".join(origins) + "\n")
    for source in sorted((TOOLS / "tunes").glob("*.txt")):
        for tune in read_tunes(source):
            to_engrave.append(score.save(folder.parent / tune.name, *tune.files()))
    score.engrave(to_engrave)


if __name__ == "__main__":
    main()

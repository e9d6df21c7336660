"""Writes notes down as MusicXML, and has the app's engraver make pages of that. For songs.py."""

import subprocess
import tempfile
import xml.etree.ElementTree as xml
from collections import namedtuple
from itertools import groupby
from pathlib import Path

QUARTER = 480
# What one note can last, longest first: ticks, name and dots.
VALUES = sorted(((4 * QUARTER // 2 ** halvings * (2 + dots) // 2, name, dots)
                 for halvings, name in enumerate(["whole", "half", "quarter", "eighth", "16th", "32nd"])
                 for dots in (0, 1)), reverse=True)
SHARPS_IN_ORDER = "FCGDAEB"
CLEFS = {"treble": ("G", 2), "bass": ("F", 4), "rhythm": ("percussion", None)}

# `names` such as ["F#4"]; several are a chord, none a rest, and "x" is a stroke of a rhythm.
Written = namedtuple("Written", "tick length names")
Staff = namedtuple("Staff", "clef notes")
# As much of a written note as one head can stand for.
Piece = namedtuple("Piece", "tick length type dots names ties")


def add(parent, tag, text=None, **attributes):
    element = xml.SubElement(parent, tag, attributes)
    element.text = None if text is None else str(text)
    return element


class Score:
    def __init__(self, beats, beat_value, sharps, has_signs):
        self.beats, self.beat_value, self.sharps = beats, beat_value, sharps
        self.sign_attributes = {} if has_signs else {"print-object": "no"}
        self.bar = beats * 4 * QUARTER // beat_value
        self.pulse = QUARTER * 3 // 2 if beat_value == 8 else QUARTER  # what a beam spans

    def pieces(self, note):
        """Cut at bar lines, and wherever no single value is left."""
        tick, end = note.tick, note.tick + note.length
        while tick < end:
            room = min(end, tick - tick % self.bar + self.bar) - tick
            if self.beat_value == 8 and room > self.pulse:
                room = self.pulse - tick % self.pulse if tick % self.pulse else room - room % self.pulse
            # Rests are dotted only where the pulse is, or where they fill the bar. A half rest stands on the first or
            # third beat, and so on.
            is_free = note.names or self.beat_value == 8 or room == self.bar
            fitting = [value for value in VALUES
                       if value[0] <= room and (is_free or not value[2] and tick % self.bar % value[0] == 0)]
            assert fitting, f"no note lasts {room} ticks"
            length, name, dots = fitting[0]
            ties = ["stop"] * (tick > note.tick) + ["start"] * (tick + length < end)
            yield Piece(tick, length, name, dots, note.names, ties if note.names else [])
            tick += length

    def bars(self, notes, end):
        """The pieces of each bar, with rests wherever nothing is written."""
        filled, tick = [], 0
        for note in [*notes, Written(end, 0, [])]:
            filled += [*self.pieces(Written(tick, note.tick - tick, [])), *self.pieces(note)]
            tick = note.tick + note.length
        return [list(bar) for _, bar in groupby(filled, lambda piece: piece.tick // self.bar)]

    def beams(self, bar):
        """For each piece its place in a beam, or None."""
        def beam_of(piece):
            return piece.tick // self.pulse if piece.names and piece.length < QUARTER else None

        for beam, group in groupby(bar, beam_of):
            count = len(list(group))
            yield from [None] * count if beam is None or count == 1 else ["begin", *["continue"] * (count - 2), "end"]

    def in_key(self, step):
        place = SHARPS_IN_ORDER.index(step)
        return 1 if place < self.sharps else -1 if place >= 7 + self.sharps else 0

    def write_pitch(self, note, name, altered):
        """Gives the accidental that it needs. `altered` remembers those of the bar."""
        if name == "x":
            place = add(note, "unpitched")
            add(place, "display-step", "E")
            add(place, "display-octave", 4)
            return None
        step, alter, octave = name[0], name.count("#") - name.count("b"), name[-1]
        pitch = add(note, "pitch")
        add(pitch, "step", step)
        if alter:
            add(pitch, "alter", alter)
        add(pitch, "octave", octave)
        is_new = alter != altered.get((step, octave), self.in_key(step))
        altered[step, octave] = alter
        return ("flat", "natural", "sharp")[alter + 1] if is_new else None

    def write_piece(self, measure, piece, beam, staff, altered):
        for place, name in enumerate(piece.names or [None]):
            note = add(measure, "note")
            if place:
                add(note, "chord")
            if not name:
                add(note, "rest")
            accidental = name and self.write_pitch(note, name, altered)
            add(note, "duration", piece.length)
            for tie in piece.ties:
                add(note, "tie", type=tie)
            add(note, "voice", staff)
            add(note, "type", piece.type)
            if piece.dots:
                add(note, "dot")
            if accidental and "stop" not in piece.ties:
                add(note, "accidental", accidental)
            if name == "x":
                add(note, "stem", "up")
            add(note, "staff", staff)
            if beam and not place:
                add(note, "beam", beam, number="1")
            for tie in piece.ties:
                add(add(note, "notations"), "tied", type=tie)

    def write_attributes(self, measure, staves):
        attributes = add(measure, "attributes")
        add(attributes, "divisions", QUARTER)
        add(add(attributes, "key"), "fifths", self.sharps)
        time = add(attributes, "time", **self.sign_attributes)
        add(time, "beats", self.beats)
        add(time, "beat-type", self.beat_value)
        add(attributes, "staves", len(staves))
        for number, staff in enumerate(staves, start=1):
            clef = add(attributes, "clef", number=str(number), **self.sign_attributes)
            sign, line = CLEFS[staff.clef]
            add(clef, "sign", sign)
            if line:
                add(clef, "line", line)
        if staves[0].clef == "rhythm":
            add(add(attributes, "staff-details"), "staff-lines", 1)

    def text(self, title, staves, end):
        """A bar of the page is a bar of the MIDI file, so that their times agree: nothing repeats."""
        root = xml.Element("score-partwise", version="3.1")
        add(root, "movement-title", title)
        add(add(add(root, "part-list"), "score-part", id="P1"), "part-name")
        part = add(root, "part", id="P1")
        for number, bars in enumerate(zip(*(self.bars(staff.notes, end) for staff in staves)), start=1):
            measure = add(part, "measure", number=str(number))
            if number == 1:
                self.write_attributes(measure, staves)
            for staff, bar in enumerate(bars, start=1):
                if staff > 1:
                    add(add(measure, "backup"), "duration", self.bar)
                altered = {}
                for piece, beam in zip(bar, self.beams(bar)):
                    self.write_piece(measure, piece, beam, staff, altered)
        add(add(measure, "barline", location="right"), "bar-style", "light-heavy")
        for element in [root, part, *part, *(child for measure in part for child in measure)]:
            element.tail = "\n"
        return '<?xml version="1.0" encoding="UTF-8"?>\n' + xml.tostring(root, encoding="unicode")


def save(stem, midi, music_xml):
    """Writes a tune's MIDI file, and gives what `engrave` needs for its page."""
    stem.parent.mkdir(parents=True, exist_ok=True)
    Path(f"{stem}.mid.bytes").write_bytes(midi)
    return music_xml, f"{stem}.mid.svg.txt"


def engrave(tunes):
    with tempfile.TemporaryDirectory() as folder:
        files = []
        for number, (music_xml, page) in enumerate(tunes):
            files += [Path(folder) / f"{number}.xml", page]
            files[-2].write_text(music_xml)
        subprocess.run([Path(__file__).parent.parent / "test", "engrave", *files], check=True)

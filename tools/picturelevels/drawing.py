"""A picture of the challenges: a background, and things that can be asked for.

Every screen shows 1920 x 1080 of it, with y counted from the top; the background goes on beyond that.
"""
import os
import re
from dataclasses import dataclass
from itertools import combinations

from places.paint import at, picture, shadow, write
from svg import PICTURES

WIDTH, HEIGHT = 1920, 1080
LEFT, TOP, RIGHT, BOTTOM = -240, -180, 2160, 1260
FREE = (230, 170, 1850, 866)   # of buttons, chalkboard and shelf
PENCILS_END = 236              # of the box on the left, while all is coloured
LIGHT = re.compile(r'<(?:circle|ellipse|path) [^>]*url\(#(?:halo|food-cake-b)[^>]*>')   # shadows, and the glow of lamp and candles


@dataclass
class Thing:
    x: float   # its middle
    y: float
    width: float
    height: float
    file: str = ''      # below assets/pictures; an area has none
    item: str = ''      # its picture on the shelf, for a thing that the child brings
    shapes: str = ''    # as it stands in the whole

    def with_room_for(self, other):
        """Holds both, and the other's middle wherever its feet stand on this."""
        left, right = (side(self.x + way * self.width / 2, other.x + way * other.width / 2) for side, way in ((min, -1), (max, 1)))
        top = min(self.y - self.height / 2, other.y) - other.height / 2
        bottom = max(self.y + self.height / 2, other.y + other.height / 2)
        return Thing((left + right) / 2, (top + bottom) / 2, right - left, bottom - top)

    def shared_with(self, other):
        """How much of the smaller box lies in the other."""
        wide = min(self.x + self.width / 2, other.x + other.width / 2) - max(self.x - self.width / 2, other.x - other.width / 2)
        high = min(self.y + self.height / 2, other.y + other.height / 2) - max(self.y - self.height / 2, other.y - other.height / 2)
        return max(wide, 0) * max(high, 0) / min(self.width * self.height, other.width * other.height)

    def lower_half(self, below):
        """With so much more below it."""
        return Thing(self.x, self.y + self.height / 4 + below / 2, self.width, self.height / 2 + below)

    def box(self, wider=0, higher=0, lower=0):
        return {'position': [round(self.x - WIDTH / 2), round(HEIGHT / 2 - self.y - lower)],
                'size': [round(self.width + wider), round(self.height + higher)]}


class Drawing:
    """What is added later lies in front. Several of one kind are named "chick1", "chick2"."""

    def __init__(self, number):
        # The app takes the colours from what lies in a folder of such a name.
        self.sheet = f'challenges/Scene{number}_spritesheet_4k'
        self.background = ''
        self.things = {}

    def paint(self, *shapes):
        self.background += ''.join(shapes)

    def drawn(self, name, x, y, view, shapes, size=1, item=''):
        """`shapes` were drawn around their origin, which comes to (x, y), within view = (left, top, width, height).

        Their glow and shadow go into the background, where no pencil colours them.
        """
        if light := LIGHT.findall(shapes):
            self.paint(at(x, y, *light, size=size))
            shapes = LIGHT.sub('', shapes)
        left, top, width, height = view
        file = f'{self.sheet}/{name.rstrip("0123456789")}'
        write(file, view, shapes)
        self._add(name, Thing(x + (left + width / 2) * size, y + (top + height / 2) * size, width * size, height * size,
                              file, item, at(x, y, shapes, size=size)))

    def thing(self, name, source, x, y, size, is_brought=False, has_shadow=True):
        """One of assets/pictures, standing on (x, y). One that `is_brought` isn't there until the child puts it there."""
        if has_shadow and not is_brought:
            self.paint(shadow(x, y - size * .02, size * .5))
        self.drawn(name, x, y, (-64, -123, 128, 128), picture(source, 0, 0, 128), size / 128, source if is_brought else '')

    def area(self, name, left, top, width, height):
        """A part of the background that things are brought to."""
        self._add(name, Thing(left + width / 2, top + height / 2, width, height))

    def _add(self, name, thing):
        assert FREE[0] <= thing.x <= FREE[2] and FREE[1] <= thing.y, f'{name} would lie under a button'
        assert thing.x - thing.width / 2 >= PENCILS_END, f'{name} would lie under the pencils'
        assert thing.y + thing.height / 2 <= FREE[3], f'{name} would lie under the shelf'
        self.things[name] = thing

    def _check_apart(self):
        """Taps and drops go by the things' boxes."""
        there = [(name, thing) for name, thing in self.things.items() if thing.file and not thing.item]
        for (name, thing), (other_name, other) in combinations(there, 2):
            assert thing.shared_with(other) < .05, f'{name} would be taken for {other_name}'

    def save(self):
        self._check_apart()
        write(f'{self.sheet}/background', (LEFT, TOP, RIGHT - LEFT, BOTTOM - TOP), self.background)
        # Without their colours, things stand out only against a background that is nearly white.
        regreyed(f'{self.sheet}/background', 'pale', lambda light: .62 + light * .39)
        write(f'{self.sheet}/whole', (0, 0, WIDTH, HEIGHT), self.background + ''.join(thing.shapes for thing in self.things.values()))


def regreyed(file, ending, shade, left_out='$^'):
    """Writes a twin of the picture in greys; shade(light) tells which, both from 0 to 1. Returns its name."""
    def grey(found):
        digits = found[2] if len(found[2]) > 4 else ''.join(digit * 2 for digit in found[2])
        light = sum(int(digits[i:i + 2], 16) * share for i, share in ((0, .3), (2, .59), (4, .11))) / 255
        return f'{found[1]}="#{f"{round(min(1, shade(light)) * 255):02x}" * 3}{digits[6:]}"'

    with open(os.path.join(PICTURES, file + '.svg'), encoding='utf-8') as source:
        text = re.sub(left_out, '', source.read())
    text = re.sub(r'rgba\((\d+), (\d+), (\d+), [.\d]+\)', lambda found: '#%02x%02x%02x' % tuple(map(int, found.groups())), text)
    text = re.sub(r'(fill|stroke|stop-color)="#([0-9a-fA-F]{3,8})"', grey, text)
    with open(os.path.join(PICTURES, f'{file}-{ending}.svg'), 'w', encoding='utf-8') as out:
        out.write(text)
    return f'{file}-{ending}'


def blank(thing):
    """The thing in pale greys, for a pencil's colour to tint; eyes and outlines stay dark."""
    return 'pictures/' + regreyed(thing.file, 'blank', lambda light: light * 1.6 if light < .25 else .6 + light * .5, LIGHT) + '.svg'

"""The music park, at several hours of the day: bandstands, trees that bear notes, and instruments that stand about."""
import math
from dataclasses import dataclass

import made
from places.outdoors import BRIGHT, CREAM, WOOD, birds, bunting, clouds, foreground, footpath, meadow, plants, rolling, sky, strew, sun
from places.paint import at, ball, barrel, box, curve, dark, dashes, each, fade, light, mix, rounded, scallops, shadow, soft
from places.stage import WIDTH, Landscape
from rigs import ASSETS
from scenery import place
from svg import ellipse, line

LOW, HIGH = 875, 680


def note(colour):
    return at(0, 0, ellipse(0, 0, 17, 13, ball(colour)), turn=-20) + line('M14 -3V-54Q18 -38 34 -32', colour, 6)


def bandstand(colour):
    """330 wide and 330 high."""
    return (shadow(0, 0, 200) + box(-140, -200, 280, 170, dark(colour, .55)) + each((-135, -48, 48, 135), lambda x: box(x - 8, -200, 16, 170, barrel(CREAM)))
            + box(-160, -38, 320, 38, soft(WOOD), 8) + box(-60, -20, 120, 20, soft(light(WOOD)), 4)
            + rounded('M-160 -205Q-60 -240 0 -305Q60 -240 160 -205Z', soft(colour)) + scallops(-166, -204, 332, 8, 10, (colour, CREAM))
            + at(-6, -318, note('#ffc93c'), size=.9))


def note_tree(kind):
    return place(kind, 0, 0) + each(((-42, -96, 0), (8, -140, 1), (38, -84, 2)), lambda x, y, i: at(x, y, note(BRIGHT[i]), size=.55))


def organ_pipes():
    return each(range(7), lambda i: box(i * 34 - 118, -110 - 42 * (3 - abs(i - 3)), 30, 110 + 42 * (3 - abs(i - 3)), barrel(BRIGHT[i % 5]), 14)
                + box(i * 34 - 110, -64, 14, 20, '#4a245688', 7)) + box(-130, -24, 260, 24, soft(WOOD), 6)


def toy_drum(colour):
    return (shadow(0, 4, 110) + ellipse(0, -8, 84, 20, dark(colour)) + box(-84, -100, 168, 92, barrel(colour))
            + line('M-80 -90L-54 -4L-27 -82L0 4L27 -82L54 -4L80 -90', CREAM, 5) + ellipse(0, -100, 86, 22, '#ffc93c') + ellipse(0, -101, 74, 16, CREAM))


def staff_in_the_sky(width):
    """Five lines that wave like a ribbon, with notes on them."""
    heights = (330, 270, 330, 390, 330, 270, 330, 390, 330, 270, 330, 390, 330)
    points = [(i * width / (len(heights) - 1), y) for i, y in enumerate(heights)]
    return (each(range(-2, 3), lambda i: line(curve([(x, y + 20 * i) for x, y in points]), '#ffffff90', 4))
            + each(range(len(points)), lambda i: at(points[i][0], points[i][1] + (10, -20, 30)[i % 3], note(BRIGHT[i % 5]), size=.85)))


@dataclass
class Park:
    """`levels` is the list of the course whose nodes lie on its path. `players` are pictures of instruments."""
    name: str
    course: str
    levels: str = 'levels'
    colour: str = '#ff6b7d'
    air: tuple = ('#58b7f5', '#a5dffb', '#fff3d6')
    tree: str = 'oak'
    players: tuple = ('trumpet', 'drum', 'violin', 'flute', 'guitar', 'saxophone')
    has_keys: bool = False   # the path is a keyboard

    def stops(self):
        count = len(made.load(f'{ASSETS}/courses/{self.course}.json')['KelvaroCourseSO'][self.levels])
        step = min(3080 / (count - 1), 560)
        high = min(HIGH, round(LOW - math.sqrt(max(332 ** 2 - step ** 2, 0))))   # many stops keep apart by a steeper path
        return [(round(270 + step * i), high if i % 2 else LOW) for i in range(count)]

    def hills(self, width, top, bottom):
        return (rolling([top + y for y in (10, -50, 0, -70, -10, -60, 10)], mix(self.air[1], '#7fb8c8', .55), width, bottom)
                + rolling([top + y for y in (30, 60, 14, 50, 20, 56)], fade('#b5e39a', '#8fd078'), width, bottom)
                + rolling([top + y for y in (110, 84, 104, 80, 108, 88, 100)], fade('#a6dd72', '#74c45c', '#58b258'), width, bottom))

    def sights(self):
        return (bandstand(self.colour), at(0, 0, note_tree(self.tree), size=1.4), organ_pipes(),
                at(0, 0, toy_drum(self.colour), size=1.2), at(0, 0, note_tree(self.tree), size=1.5))

    def landscape(self):
        stops = self.stops()
        land = Landscape(self.name, stops)
        land.paint(sky(self.air[0], *self.air, self.air[-1], self.air[-1]), sun(1700, 230), staff_in_the_sky(WIDTH), self.hills(WIDTH, 450, 1080))
        clouds(land, (760, 215, 170), (2350, 205, 190), (3150, 225, 150))
        birds(land, 1250, 220)
        land.paint(plants(*(('farTree', x, 520, .6) for x in range(90, WIDTH, 410))))
        meadow(land, len(self.name), (0, 600, WIDTH, 1060))
        sights = self.sights()
        between = [x for x, y in stops if y == LOW] + list(range(stops[-1][0] + 420, WIDTH, 480))
        for i, x in enumerate(between):
            land.paint(at(x, 590, sights[i % len(sights)], size=.92))
        way = land.way((-60, 800))
        if self.has_keys:
            land.paint(footpath(way, '#fffaf0'), dashes(curve(way), '#b9aec9', 88, 3, 41).replace('"round"', '"butt"'),
                       dashes(curve([(x, y - 20) for x, y in way]), '#4a3d66', 46, 24, 42).replace('"round"', '"butt"'))
        else:
            land.paint(footpath(way))
        foreground(land, 3, 0, WIDTH)
        for i, x in enumerate([x for x, y in stops if y != LOW] + list(range(stops[-1][0] + 420, WIDTH - 100, 480))):
            land.inhabitant('instruments/' + self.players[i % len(self.players)], x, 1030, 150)
            land.ornament(land.drawing(f'note{i % 5}', 80, 90, at(-8, 24, note(BRIGHT[i % 5]))), x + 100, 890, 48, 54, 'flutter')
        return land

    def backdrop(self):
        ground = self.hills(1920, -320, 0) + strew(4, 26, (0, -190, 1920, -20), lambda x, y, chance: place(chance.choice(('tuft', 'paleTuft', 'daisy')), x, y, .7))
        left = place('cloud', 250, -740, .55) + at(90, -220, bandstand(self.colour), size=.9) + at(110, -600, note(BRIGHT[1]), turn=-12)
        right = at(-90, -220, note_tree(self.tree), size=1.7) + place('cloud', -300, -660, .4) + at(-90, -600, note(BRIGHT[4]), turn=10)
        return fade(light(self.air[0], .35), light(self.air[1]), self.air[2], self.air[2]), ground, left, right

    def card(self):
        return (box(0, 0, 512, 512, fade(*self.air, self.air[-1])) + at(0, -130, staff_in_the_sky(2200), size=.8) + self.hills(512, 320, 512)
                + at(450, 420, note_tree(self.tree), size=.8) + at(56, 410, bandstand(self.colour), size=.45))


SUNSET, MORNING, DUSK = ('#f59ab5', '#ffcfa8', '#fff0c2'), ('#6fd0e8', '#bdf0ec', '#fffbe0'), ('#8f86ee', '#c9b4f7', '#ffe0ec')

listening = Park('Listening', 'Listening', 'instrumentLevels')
notes = Park('Notes', 'Notes', colour='#8b76e6', air=DUSK, tree='blossom', players=('keyboard', 'bell', 'flute', 'accordion', 'violin', 'drum'))
piano = Park('Piano', 'Piano', colour='#f08a3c', air=MORNING, tree='maple', players=('keyboard', 'violin', 'trumpet', 'accordion', 'drum', 'guitar'), has_keys=True)
singing = Park('Singing', 'Singing', colour='#e05cb0', air=SUNSET, tree='blossom', players=('maracas', 'drum', 'bell', 'guitar', 'flute', 'trumpet'))
# The further categories of the listening course have landscapes only.
categories = (
    Park('ListeningRhythm', 'Listening', 'rhythmLevels', '#f9902f', SUNSET, 'maple', ('drum', 'maracas', 'bell')),
    Park('ListeningMelody', 'Listening', 'melodyLevels', '#3f9fe6', MORNING, 'blossom', ('flute', 'violin', 'saxophone', 'trumpet')),
    Park('ListeningKeyboard', 'Listening', 'pianoLevels', '#e05cb0', DUSK, 'beech', ('keyboard', 'accordion', 'bell'), has_keys=True))

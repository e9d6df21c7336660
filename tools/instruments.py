"""The instruments of the musicians: how each is drawn, and where and how it is held. musicians.py makes the files.

An instrument is drawn about its own origin, y downwards, a long one along x. `at` says where that origin is
on a mascot: from its mouth, its belly or the ground; `turn` is clockwise. `left` and `right` are the viewer's.
"""
from collections import namedtuple

from svg import ellipse, group, line, linear, num, path, radial

# Where it rests and how far a stroke takes it, both in the drawing's own space; what it holds, and that one's turn.
Hand = namedtuple('Hand', 'rest stroke tool turn', defaults=((0, 0), '', 0))
# Hands that `take_turns` strike one after the other. `parts` are groups of the drawing that are objects of their own.
Instrument = namedtuple('Instrument', 'name drawing at turn left right is_blown take_turns parts', defaults=(False, False, ()))

DARK, CREAM, STRING = '#3b2a3f', '#fff6e0', '#fff3d6'
PAINTS = ''.join((
    radial('wood', (0, '#ffd08a'), (.65, '#f0a04b'), (1, '#c9702a'), r=.6),
    radial('varnish', (0, '#e58a45'), (.6, '#bd5a24'), (1, '#8a3a18'), r=.6),
    radial('burst', (0, '#ffc85e'), (.55, '#d9772b'), (1, '#5e2a18'), r=.6),
    linear('brass', (0, '#fff0a8'), (.45, '#ffc733'), (1, '#d98a0b')),
    linear('silver', (0, '#ffffff'), (.5, '#cfd8ea'), (1, '#8e9bb8')),
    linear('red', (0, '#ff6b7d'), (1, '#c9234a')),
    linear('blue', (0, '#5db4ff'), (1, '#2360c9')),
    linear('night', (0, '#5a5280'), (1, '#28233f')),
    linear('skin', (0, '#ffffff'), (1, '#f3e3c3'))))
BRASS_EDGE = '#b86f08'


def box(x, y, width, height, fill, radius=4):
    return f'<rect x="{num(x)}" y="{num(y)}" width="{num(width)}" height="{num(height)}" rx="{num(radius)}" fill="{fill}"/>'


def scaled(scale, *body):
    return f'<g transform="scale({scale})">{"".join(body)}</g>'


def edged(d, fill, edge, width=4):
    return path(d, fill, stroke=edge, stroke_width=width, stroke_linejoin='round')


def tube(d, width):
    return line(d, BRASS_EDGE, width + 4) + line(d, '#ffcd3f', width) + line(d, '#fff0a8', width * .3)


# Strings

EIGHT = 'M-72 0C-72 -34 -50 -52 -24 -52C0 -52 6 -34 18 -34C28 -34 32 -40 44 -40C64 -40 76 -22 76 0C76 22 64 40 44 40C32 40 28 34 18 34C6 34 0 52 -24 52C-50 52 -72 34 -72 0Z'
HORNED = 'M-70 0C-70 -32 -52 -48 -28 -48C-6 -48 2 -32 18 -32C36 -32 44 -50 70 -44C58 -34 50 -24 50 -12V12C50 22 56 28 62 36C40 44 34 32 18 32C2 32 -6 48 -28 48C-52 48 -70 32 -70 0Z'
FIDDLE = 'M-68 0C-68 -28 -52 -44 -30 -44C-16 -44 -8 -38 -4 -34C-2 -20 22 -20 24 -30C28 -34 36 -36 42 -36C60 -36 70 -20 70 0C70 20 60 36 42 36C36 36 28 34 24 30C22 20 -2 20 -4 34C-8 38 -16 44 -30 44C-52 44 -68 28 -68 0Z'

SLOPING = 'M-78 0C-78 -36 -62 -54 -38 -54C-20 -54 -10 -46 -6 -38C-2 -26 14 -26 18 -37C28 -46 46 -40 58 -28C70 -17 84 -11 98 -9V9C84 11 70 17 58 28C46 40 28 46 18 37C14 26 -2 26 -6 38C-10 46 -20 54 -38 54C-62 54 -78 36 -78 0Z'


def strings(start, end, count, gap):
    return line(''.join(f'M{start} {num((i - (count - 1) / 2) * gap)}H{end}' for i in range(count)), STRING, 1.3)


def neck(start, end, count, head='#c9702a'):
    frets = line(''.join(f'M{x} -8V8' for x in range(start + 30, end, 18)), '#d8b98a', 1.6)
    pegs = ''.join(ellipse(end + 9 + 12 * i, side * 17, 4.5, 4.5, CREAM) for i in range(count // 2) for side in (-1, 1))
    return box(start, -10, end - start + 4, 20, '#6b3d24') + frets + pegs + box(end, -14, 8 + 6 * count, 28, head, 8) + strings(-40, end + 8, count, 14 / count)


def guitar():
    return (edged(EIGHT, 'url(#wood)', '#9c5220') + ellipse(16, 0, 22, 22, '#d9534a') + ellipse(16, 0, 17, 17, DARK)
            + box(-46, -18, 11, 36, '#6b3d24') + neck(38, 172, 6))


def electric(paint, edge, count, end):
    plate = path('M-22 -22C0 -26 20 -16 46 -20V20C20 22 10 36 -18 34C-34 22 -34 -10 -22 -22Z', CREAM)
    pickups = box(-16, -13, 10, 26, DARK) + box(10, -13, 10, 26, DARK) + box(-46, -13, 10, 26, 'url(#silver)')
    return edged(HORNED, f'url(#{paint})', edge) + plate + pickups + ellipse(-42, 30, 5, 5, CREAM) + neck(34, end, count, '#f0c07a')


def banjo():
    hooks = ''.join(f'<g transform="rotate({turn})">{box(46, -3, 11, 6, "#8e9bb8", 2)}</g>' for turn in range(15, 360, 30))
    return hooks + ellipse(0, 0, 52, 52, 'url(#silver)') + ellipse(0, 0, 43, 43, 'url(#skin)') + box(-44, -12, 8, 24, '#c9702a') + neck(38, 172, 4)


def violin_bass():
    return edged(FIDDLE, 'url(#burst)', CREAM, 3) + box(-44, -13, 9, 26, DARK) + box(0, -13, 10, 26, DARK) + neck(34, 186, 4, DARK)


def fiddle(spike=False):
    holes = line('M-26 -24C-14 -28 -10 -12 4 -15M-26 24C-14 28 -10 12 4 15', DARK, 3.5)
    scroll = line('M140 -14V14M151 -14V14', DARK, 5) + box(130, -7, 32, 14, '#a8481e') + ellipse(164, 0, 11, 11, '#bd5a24') + ellipse(164, 0, 4, 4, '#6e2c12')
    return ((line('M-66 0H-86', '#8e9bb8', 4) if spike else '') + edged(FIDDLE, 'url(#varnish)', '#6e2c12', 3) + holes + scroll
            + path('M14 -10L134 -6V6L14 10Z', DARK) + path('M-64 -4L-32 -10V10L-64 4Z', DARK) + box(-14, -12, 5, 24, '#ffd08a', 2) + strings(-34, 134, 4, 3.2))


def double_bass():
    """Known by its shoulders, which slope down from the neck."""
    holes = line('M-34 -30C-20 -34 -16 -16 0 -20M-34 30C-20 34 -16 16 0 20', DARK, 4)
    pegs = ''.join(ellipse(x, side * 17, 6, 4.5, 'url(#brass)') + line(f'M{x} {side * 5}V{side * 13}', BRASS_EDGE, 3) for x in (150, 164) for side in (-1, 1))
    return (radial('umber', (0, '#c68a52'), (.6, '#8c4e28'), (1, '#4f2815'), r=.6) + line('M-76 0H-98', '#8e9bb8', 5) + edged(SLOPING, 'url(#umber)', '#35190d', 3.5) + holes + pegs + box(140, -8, 34, 16, '#5e2e18') + ellipse(176, 0, 11, 11, '#8c4e28')
            + ellipse(176, 0, 4, 4, '#35190d') + path('M20 -11L144 -7V7L20 11Z', DARK) + path('M-74 -5L-40 -12V12L-74 5Z', DARK) + box(-20, -15, 6, 30, '#ffd08a', 2) + strings(-42, 144, 4, 4))


def harp():
    tops = (-196, -196, -203, -216, -232, -244, -250)
    cords = ''.join(line(f'M{-54 + 17 * i} {top}V{-160 + 23 * i}', '#e8485f' if i % 3 == 0 else STRING, 2.6) for i, top in enumerate(tops))
    return (cords + edged('M-80 -190L-66 -196L66 -16L30 -6Z', 'url(#varnish)', '#6e2c12', 3) + tube('M-72 -194C-30 -176 -6 -222 20 -240S56 -256 66 -250', 15)
            + tube('M66 -256V-12', 14) + ellipse(66, -266, 15, 13, 'url(#brass)') + box(14, -16, 76, 18, '#8a3a18', 8))


# Winds: the mouthpiece is at the origin.

def flute():
    keys = ''.join(ellipse(x, -1, 6, 6, '#6f7d9e') + ellipse(x, -2, 4, 4, '#fff') for x in range(66, 190, 20))
    return box(-30, -9, 234, 18, '#6f7d9e', 8) + box(-28, -7, 230, 14, 'url(#silver)', 6) + ellipse(0, -1, 13, 9, '#fff') + ellipse(0, -1, 5, 4, DARK) + keys


def reed(paint, bell, tip):
    keys = ''.join(ellipse(x, 0, 4.5, 4.5, '#eef2fb') for x in range(52, 138, 14))
    rings = ''.join(box(x, -11, 5, 22, 'url(#silver)', 2) for x in (30, 140))
    return tip + path(f'M26 -9H140C158 -10 166 -{bell - 6} 178 -{bell}V{bell}C166 {bell - 6} 158 10 140 9H26Z', paint) + rings + keys + ellipse(178, 0, 5, bell, 'url(#silver)')


def bell(x, length, radius):
    return (edged(f'M{x} -7C{num(x + length * .6)} -8 {num(x + length * .8)} -{num(radius * .4)} {x + length} -{radius}V{radius}C{num(x + length * .8)} {num(radius * .4)} {num(x + length * .6)} 8 {x} 7Z', 'url(#brass)', BRASS_EDGE, 3)
            + ellipse(x + length, 0, radius * .27, radius + 2, '#ffe27a') + ellipse(x + length + 1, 0, radius * .17, radius - 6, BRASS_EDGE))


def valves(x, top, bottom):
    return ''.join(tube(f'M{x + 16 * i} {top}V{bottom}', 8) + box(x + 16 * i - 6, top - 14, 12, 7, CREAM, 3) for i in range(3))


MOUTHPIECE = path('M-4 -10L16 -4V4L-4 10Z', 'url(#silver)')


def trumpet():
    return tube('M12 0H130M110 4C138 4 138 36 110 36H56C30 36 30 8 56 6', 8) + bell(120, 76, 38) + valves(68, -12, 42) + MOUTHPIECE


def horn():
    coil = 'M{0} 72a{1} {1} 0 1 0 {2} 0a{1} {1} 0 1 0 -{2} 0'
    return (f'<g transform="translate(56 116) rotate(-8)">{bell(0, 112, 48)}</g>' + tube('M10 0C40 2 70 20 88 42', 6) + tube(coil.format(10, 46, 92), 10)
            + tube(coil.format(26, 30, 60), 6) + valves(40, 60, 90) + MOUTHPIECE)


def tuba():
    return (f'<g transform="translate(128 70) rotate(-78) scale(1 1.25)">{bell(0, 130, 48)}</g>' + tube('M128 66C122 150 104 152 78 152C44 152 36 130 38 84C40 52 84 48 86 84V120', 21)
            + tube('M10 0C44 0 58 20 60 70', 7) + valves(54, 80, 126) + MOUTHPIECE)


# What stands on the ground, with the origin between its feet.

def keys(left, top, count, width=18):
    whites = ''.join(box(left + i * width, top, width - 1.5, 34, '#fff', 3) for i in range(count))
    return whites + ''.join(box(left + (i + 1) * width - 6, top, 11, 20, DARK, 2) for i in range(count - 1) if i % 7 not in (2, 6))


def grand_piano():
    legs = ''.join(path(f'M{x - 11} -60h22l-5 52h-12z', '#28233f') + ellipse(x, -5, 8, 6, 'url(#brass)') for x in (-122, 122))
    lid = path('M96 -112L186 -196C204 -178 196 -140 150 -108Z', 'url(#night)') + line('M146 -108L172 -176', '#ffc733', 4)
    pedals = line('M0 -56V-14', '#28233f', 9) + box(-20, -16, 40, 9, 'url(#brass)')
    return legs + pedals + lid + box(-146, -116, 300, 64, 'url(#night)', 14) + line('M-130 -108H138', '#8c84b8', 3) + keys(-122, -98, 14)


def electric_piano():
    knobs = ''.join(ellipse(x, -106, 4, 4, colour) for x, colour in ((-116, '#ffdf6b'), (-102, '#8ff0e2'), (102, '#fff'), (116, '#fff')))
    return line('M-84 -4L84 -62M84 -4L-84 -62', '#59627f', 10) + box(-140, -116, 280, 62, 'url(#red)', 12) + knobs + box(-24, -111, 48, 9, '#b6f5d8') + keys(-125, -97, 14)


def marimba():
    pipes = ''.join(box(-116 + 30 * i, -70, 20, 58 - 5 * i, 'url(#brass)', 8) for i in range(8))
    bars = ''.join(box(-120 + 30 * i, -112 + 2 * i, 27, 56 - 4 * i, '#8a3a18', 6) + box(-120 + 30 * i, -112 + 2 * i, 27, 50 - 4 * i, 'url(#wood)', 6) for i in range(8))
    return line('M-134 -92V-4M132 -88V-4M-134 -100L132 -92M-134 -68L132 -80', '#6b3d24', 9) + pipes + bars


def drum(x, y, radius, depth, paint, taper=1):
    foot, flat = radius * taper, radius * .3
    shell = f'M{x - radius} {y}L{num(x - foot)} {y + depth}A{num(foot)} {num(flat)} 0 0 0 {num(x + foot)} {y + depth}L{x + radius} {y}Z'
    rods = ''.join(f'M{num(x + share * radius)} {num(y + flat * .7)}L{num(x + share * foot)} {num(y + depth + flat * .6)}' for share in (-.7, -.25, .25, .7))
    return (edged(shell, f'url(#{paint})', '#aab4cc', 3) + line(rods, '#eef2fb', 3) + ellipse(x, y, radius + 3, flat + 3, '#aab4cc')
            + ellipse(x, y - 1, radius - 2, flat - 1, 'url(#skin)'))


def stand(x, top):
    return line(f'M{x} {top}V-20M{x - 20} -2L{x} -22L{x + 20} -2', '#8e9bb8', 5)


def cymbal(x, y, radius, turn=0):
    return f'<g transform="translate({x} {y}) rotate({turn})">{ellipse(0, 2, radius, 8, BRASS_EDGE)}{ellipse(0, 0, radius, 7, "url(#brass)")}{ellipse(0, -5, 10, 6, "#ffe27a")}</g>'


KIT = {
    'drums_crash': stand(158, -180) + cymbal(158, -184, 46, -14),
    'drums_hihat': stand(-160, -130) + cymbal(-160, -124, 36) + cymbal(-160, -136, 36),
    'drums_tom': stand(112, -50) + drum(112, -84, 36, 44, 'blue') + drum(52, -116, 28, 24, 'blue'),
    'drums_snare': stand(-92, -60) + drum(-92, -92, 42, 26, 'red'),
    'drums_bassdrum': (line('M-34 -22L-52 -2M34 -22L52 -2', '#8e9bb8', 6) + ellipse(0, -52, 54, 54, 'url(#blue)') + ellipse(0, -52, 44, 44, 'url(#skin)')
                       + path('M0 -80l8 18l20 2l-15 13l5 20l-18 -11l-18 11l5 -20l-15 -13l20 -2z', '#ffc733')),
}
# Which hand goes where for each trigger of the kit, and what shakes.
KIT_STROKES = {'snare': ('left', (-104, -108), 'drums_snare'), 'hihat': ('left', (-190, -160), 'drums_hihat'),
               'hihatopen': ('left', (-190, -160), 'drums_hihat'), 'hihatclosed': ('left', (-190, -160), 'drums_hihat'),
               'tomtoml': ('right', (96, -140), 'drums_tom'), 'tomtomr': ('right', (150, -112), 'drums_tom'),
               'crash': ('right', (196, -210), 'drums_crash'), 'bassdrum': (None, None, 'drums_bassdrum')}

# Held at the origin, pointing right.
TOOLS = {'drumstick': line('M-14 0H62', '#9c5220', 8) + line('M-14 0H62', '#ffd9a0', 5) + ellipse(64, 0, 7, 5, '#ffd9a0'),
         'mallet': line('M-12 0H50', '#ffe9c4', 5) + ellipse(54, 0, 12, 12, 'url(#red)'),
         'bow': line('M-10 5H164', STRING, 3) + line('M-14 -3Q80 -1 160 -5L166 5', '#5e2a18', 4)}
CLAP = ''.join(f'<g transform="translate({x} 0) rotate({turn})">' + line('M-19 0V-34M-6 0V-44M7 0V-42M19 0V-30M-18 14L-38 -4', edge, 17) + ellipse(0, 8, 29, 30, edge)
               + line('M-19 0V-34M-6 0V-44M7 0V-42M19 0V-30M-18 14L-38 -4', paint, 11) + ellipse(0, 8, 26, 27, paint) + '</g>'
               for x, turn, paint, edge in ((16, 18, '#f6b23a', '#c9800f'), (-14, -14, '#ffd45e', '#d9941a')))


def strummed(name, drawing, fret=134):
    return Instrument(name, drawing, ('belly', -28, 4), -20, Hand((-16, -20), (6, 38)), Hand((fret, 8), (-16, 0)))


def blown(name, drawing, turn, left, right):
    return Instrument(name, drawing, ('mouth', 0, 0), turn, Hand(left, (0, 7)), Hand(right, (0, -7)), is_blown=True, take_turns=True)


def struck(name, drawing, x, y, tool='', drop=22):
    return Instrument(name, drawing, ('ground', 0, 0), 0, Hand((-x, y), (6, drop), tool, 28), Hand((x, y), (-6, drop), tool, 152), take_turns=True)


# In the order of the rig's slots.
INSTRUMENTS = [
    strummed('AcousticGuitarNylon', guitar()),
    Instrument('OrchestralHarp', harp(), ('ground', 128, 0), 0, Hand((-44, -104), (26, -8)), Hand((26, -124), (-24, 6)), take_turns=True),
    struck('Marimba', marimba(), 96, -136, 'mallet'),
    strummed('ElectricBassPick', electric('blue', '#1a4696', 4, 192), 154),
    blown('Flute', flute(), 12, (78, 14), (156, 14)),
    struck('ElectricPiano1', electric_piano(), 62, -112),
    Instrument('Violin', scaled(.78, fiddle()), ('mouth', 72, 56), -10, Hand((-72, 56), (24, -20), 'bow', -50), Hand((88, 12), (-12, 0))),
    struck('AcousticGrandPiano', grand_piano(), 62, -112),
    Instrument('Cello', scaled(1.15, fiddle(spike=True)), ('ground', 84, -94), -72, Hand((-34, -110), (12, 36), 'bow', 0), Hand((112, 12), (-18, 0))),
    blown('Trumpet', trumpet(), 14, (66, 46), (104, -22)),
    blown('Tuba', tuba(), 0, (40, 104), (136, 96)),
    Instrument('AcousticBass', scaled(1.62, double_bass()), ('ground', 134, -156), -80, Hand((14, -36), (0, 30)), Hand((168, 14), (-22, 0))),
    blown('FrenchHorn', horn(), 0, (16, 84), (128, 128)),
    strummed('Banjo', banjo()),
    Instrument('Clap', CLAP, ('belly', 0, -14), 0, Hand((-62, 0), (46, -6)), Hand((62, 0), (-46, -6))),
    struck('snare', stand(0, -40) + drum(0, -92, 68, 40, 'red'), 84, -138, 'drumstick'),
    struck('bongo', box(-20, -60, 40, 22, '#6b3d24') + drum(-52, -88, 50, 74, 'varnish', .7) + drum(52, -84, 43, 70, 'varnish', .7), 56, -118),
    blown('Clarinet', reed('url(#night)', 25, path('M-2 -3L28 -9V9L-2 3Z', DARK)), 58, (66, 16), (116, -16)),
    blown('Oboe', reed('#7a3520', 17, line('M0 0H28', '#f0c07a', 6)), 64, (66, 16), (116, -16)),
    struck('Drums', ''.join(group(name, part) for name, part in KIT.items()), 122, -142, 'drumstick', 12)._replace(parts=tuple(KIT)),
    strummed('Electricguitar', electric('red', '#961636', 6, 172)),
    strummed('Violinbass', violin_bass(), 150),
]

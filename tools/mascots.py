#!/usr/bin/python3
"""Draws the four mascots: assets/pictures/mascots/NAME.svg and NAME.rig.json.

Every part is a named group in the coordinates of the whole picture, 400 x 480, soles at y 462.
Left and right are as the viewer sees them. The faces and moods that do not show at rest come first
in the file, where the body hides them; the rig says in which order to draw what is shown.
"""
from svg import ellipse, glow, group, limb, line, linear, num, path, radial, save, save_rig, spot

VIEW = (0, 0, 400, 480)
GROUND = 462
INK = '#2d2340'


class Mascot:
    """Collects the parts in drawing order with the point that each turns about."""

    def __init__(self, name, light, main, deep, dark):
        self.name, self.light, self.main, self.deep, self.dark = name, light, main, deep, dark
        self.parts = []
        self.defs = (radial('skin', (0, light), (.55, main), (1, deep), cx=.36, cy=.24, r=.86)
                     + linear('limb', (0, deep), (1, main), x1=0, y1=0, x2=0, y2=1)
                     + linear('foot', (0, deep), (1, dark))
                     + linear('under', (.55, dark, 0), (1, dark, .42))
                     + linear('eye', (0, '#dfe3f5'), (.3, '#fff'))
                     + radial('iris', (0, '#5b4a86'), (1, INK), cx=.5, cy=.75, r=.6)
                     + glow('blush', '#ff5f8a', .7, .6))

    def part(self, name, pivot, *body, parent='body', shown=True):
        self.parts.append((name, pivot, parent, shown, ''.join(body)))

    def write(self):
        order = {part[0]: i for i, part in enumerate(self.parts)}
        # What is hidden at rest lies below the body, so that the file as a whole is the resting pose.
        body_at = order['body']
        hidden = [part for part in self.parts if not part[3]]
        shown = [part for part in self.parts if part[3]]
        in_file = [p for p in shown if order[p[0]] < body_at] + hidden + [p for p in shown if order[p[0]] >= body_at]
        save('mascots/' + self.name, VIEW, ''.join(group(p[0], p[4]) for p in in_file), self.defs,
             f'Parts and their pivots: {self.name}.rig.json')
        save_rig('mascots/' + self.name, VIEW[2], VIEW[3], GROUND, [part[:4] for part in self.parts])

    def face(self):
        """The resting pose without what touches the ground, and its gradients, for use in another picture."""
        return ''.join(part[4] for part in self.parts if part[3] and not part[0].startswith(('shadow', 'leg'))), self.defs

    # The parts that all four have.

    def shadow(self, width):
        self.defs += glow('shade', '#1d2b53', .34, .6)
        self.part('shadow', (200, GROUND), spot('shade', 200, GROUND, width, 16), parent='')

    def legs(self, gap, hip=408):
        for side, name in ((-1, 'legLeft'), (1, 'legRight')):
            x = 200 + side * gap
            sole = GROUND - 2
            self.part(name, (x, hip),
                      path(f'M{num(x - 19)} {hip}h38v{sole - hip - 12}h-38z', 'url(#foot)'),
                      path(f'M{num(x - 34 + side * 6)} {sole}c-10 0 -13 -12 -7 -21c7 -11 22 -16 41 -16s34 5 41 16c6 9 3 21 -7 21z', 'url(#foot)'),
                      ellipse(x + side * 6 - 8, sole - 25, 17, 6, '#fff', opacity=.2),
                      parent='')

    def arms(self, x, y, reach=48, drop=72, r0=15, r1=20):
        for side, name in ((-1, 'armLeft'), (1, 'armRight')):
            sx = 200 + side * x
            hand = (sx + side * reach, y + drop)
            bend = (sx + side * reach * .95, y + drop * .12)
            thumb = limb((hand[0] - side * 4, hand[1] - 2), (hand[0] - side * 16, hand[1] - 4), (hand[0] - side * 23, hand[1] + 3), 10, 8, 2)
            self.part(name, (sx, y), path(thumb, self.main), path(limb((sx, y), bend, hand, r0, r1), 'url(#limb)'))

    def body(self, outline, gloss, *more):
        """gloss: centre, radii and turn of the soft light at the upper left."""
        self.outline = outline
        self.defs += glow('gloss', '#fff', .6)
        self.part('body', (200, GROUND - 30), path(outline, 'url(#skin)'), path(outline, 'url(#under)'),
                  spot('gloss', *gloss), *more, parent='')

    def eyes(self, y, gap, r, look=(.08, .08)):
        whites = pupils = lids = happy = ''
        for side in (-1, 1):
            x = 200 + side * gap
            whites += ellipse(x, y, r, r * 1.12, 'url(#eye)')
            px, py = x + look[0] * r - side * r * .1, y + look[1] * r
            pupils += (ellipse(px, py, r * .64, r * .7, 'url(#iris)')
                       + ellipse(px - r * .22, py - r * .27, r * .22, r * .22, '#fff')
                       + ellipse(px + r * .24, py + r * .3, r * .1, r * .1, '#fff', opacity=.75))
            lids += (ellipse(x, y, r, r * 1.12, self.main) + ellipse(x, y - r * .18, r * .82, r * .8, self.light, opacity=.35)
                     + line(f'M{num(x - r * .8)} {num(y + r * .3)}Q{num(x)} {num(y + r * 1.05)} {num(x + r * .8)} {num(y + r * .3)}', INK, 7))
            happy += line(f'M{num(x - r * .72)} {num(y + r * .3)}Q{num(x)} {num(y - r * .95)} {num(x + r * .72)} {num(y + r * .3)}', INK, 9)
        self.part('eyesClosed', (200, y), lids, shown=False)
        self.part('eyesHappy', (200, y), happy, shown=False)
        self.part('eyesOpen', (200, y), group('whites', whites), group('pupils', pupils))

    def cheeks(self, y, gap, rx=27, ry=19):
        self.part('cheeks', (200, y), *(spot('blush', 200 + side * gap, y, rx, ry) for side in (-1, 1)))

    def mouths(self, y, w, rest, tooth=''):
        """w is half the width of the mouth; rest is the one shown at rest; tooth hangs from its origin."""
        x = 200
        self.defs += linear('throat', (0, '#4a1838'), (1, '#7a2748'))
        smile = line(f'M{x - w} {y}Q{x} {num(y + w * 1.05)} {x + w} {y}', INK, 8)
        d = f'M{x - w} {y - 2}Q{x} {num(y + w * .28)} {x + w} {y - 2}C{num(x + w * 1.12)} {num(y + w * .75)} {num(x + w * .6)} {num(y + w * 1.28)} {x} {num(y + w * 1.28)}S{num(x - w * 1.12)} {num(y + w * .75)} {x - w} {y - 2}Z'
        tongue = f'M{num(x - w * .66)} {num(y + w * .92)}C{num(x - w * .4)} {num(y + w * .5)} {num(x + w * .4)} {num(y + w * .5)} {num(x + w * .66)} {num(y + w * .92)}C{num(x + w * .36)} {num(y + w * 1.4)} {num(x - w * .36)} {num(y + w * 1.4)} {num(x - w * .66)} {num(y + w * .92)}Z'
        wide = path(d, 'url(#throat)') + path(tongue, '#ff7a8a')
        if tooth:
            smile = path(tooth, '#fff', transform=f'translate({x + 16} {y + 9})') + smile
            wide += path(tooth, '#fff', transform=f'translate({x + 15} {y + 1})')
        small = ellipse(x, y + w * .5, w * .42, w * .54, 'url(#throat)') + ellipse(x, y + w * .76, w * .26, w * .2, '#ff7a8a')
        for name, drawn in (('mouthSmile', smile), ('mouthOpen', wide), ('mouthSmall', small)):
            if name != rest:
                self.part(name, (x, y + w * .4), drawn, shown=False)
        self.part(rest, (x, y + w * .4), smile if rest == 'mouthSmile' else wide)


def wobbin():
    m = Mascot('wobbin', '#8ff0e2', '#3fcabf', '#1aa5a2', '#0d7377')
    m.defs += radial('bulb', (0, '#fff7c9'), (.45, '#ffdf6b'), (1, '#f8b62d'), cx=.38, cy=.32, r=.7)
    m.defs += glow('shine', '#ffe88a', .7)
    m.shadow(120)
    m.part('antenna', (200, 112), line('M200 116C196 74 210 50 240 46', '#1aa5a2', 13), spot('shine', 252, 42, 42, 42), ellipse(252, 42, 22, 22, 'url(#bulb)'))
    m.legs(42)
    m.arms(112, 282)
    m.body('M200 96C262 96 314 176 324 282C334 384 284 438 200 438C116 438 66 384 76 282C86 176 138 96 200 96Z', (146, 168, 34, 56, 28),
           ellipse(200, 366, 78, 56, '#dcfff8', opacity=.72),
           ellipse(262, 150, 9, 7, '#0d7377', opacity=.28), ellipse(280, 176, 6, 5, '#0d7377', opacity=.28), ellipse(246, 128, 5, 4, '#0d7377', opacity=.28))
    m.cheeks(270, 86)
    m.mouths(266, 32, 'mouthOpen')
    m.eyes(214, 46, 40)
    return m


def zorbek():
    m = Mascot('zorbek', '#c9b3ff', '#9474ee', '#6f4fd6', '#4a319f')
    m.defs += linear('horn', (0, '#fff0cc'), (1, '#f7c878'))
    m.shadow(112)
    m.part('tail', (280, 408), path(limb((276, 404), (344, 444), (366, 414), 13, 8), 'url(#limb)'),
           path('M360 424C346 404 352 384 376 370C392 390 390 412 376 428C370 432 364 430 360 424Z', '#ffd28a'))
    m.part('horns', (200, 92), path('M118 118C88 92 84 52 104 22C116 48 140 62 162 84Z', 'url(#horn)'), path('M282 118C312 92 316 52 296 22C284 48 260 62 238 84Z', 'url(#horn)'),
           line('M101 74Q110 72 117 63M109 96Q124 90 133 78M299 74Q290 72 283 63M291 96Q276 90 267 78', '#e8a94f', 6, opacity=.6))
    m.legs(42)
    m.arms(98, 274, 50, 74)
    m.body('M200 62C264 62 304 108 306 176C308 238 312 290 310 340C308 406 268 438 200 438C132 438 92 406 90 340C88 290 92 238 94 176C96 108 136 62 200 62Z', (140, 124, 30, 54, 30),
           line('M146 346Q200 362 254 346M152 374Q200 390 248 374M164 402Q200 414 236 402', '#e6dcff', 11, opacity=.38))
    m.cheeks(250, 76)
    m.mouths(250, 30, 'mouthSmile', 'M-10 2L10 -1L4 20Q1 25 -3 20Z')
    m.eyes(190, 46, 43, (-.05, .1))
    return m


def pirla():
    m = Mascot('pirla', '#ffc2a8', '#ff8270', '#ee5a4d', '#b2332f')
    m.defs += linear('ear', (0, '#f26a58'), (1, '#d8423a')) + linear('inner', (0, '#ffd0c2'), (1, '#ff9c8c'))
    m.shadow(132)
    for side, name in ((-1, 'earLeft'), (1, 'earRight')):
        flip = '' if side < 0 else ' transform="matrix(-1 0 0 1 400 0)"'
        m.part(name, (200 + side * 92, 176), f'<g{flip}>', path('M152 152C120 92 76 58 52 78C26 100 34 178 64 232C84 226 130 190 152 152Z', 'url(#ear)'),
               path('M130 152C108 112 82 90 68 100C54 112 58 160 74 198C92 190 116 174 130 152Z', 'url(#inner)'), '</g>')
    m.legs(46)
    m.arms(128, 306, 42, 66)
    m.body('M200 124C296 124 356 192 356 282C356 380 296 438 200 438C104 438 44 380 44 282C44 192 104 124 200 124Z', (124, 190, 40, 58, 42),
           ellipse(200, 380, 82, 46, '#ffefe8', opacity=.75))
    m.part('freckles', (200, 292), *(ellipse(200 + side * x, y, 4.5, 4.5, '#b2332f', opacity=.5) for side in (-1, 1) for x, y in ((84, 282), (98, 294), (110, 280))))
    m.cheeks(296, 98, 30, 20)
    m.mouths(288, 33, 'mouthOpen')
    m.eyes(232, 50, 43, (.06, .02))
    return m


def gondu():
    m = Mascot('gondu', '#fff0a0', '#ffcf4a', '#f6a522', '#b96a08')
    m.defs += linear('hair', (0, '#f2a02a'), (1, '#c86d08'))
    m.shadow(140)
    m.part('tuft', (200, 168), path('M166 176C146 128 150 84 176 52C180 78 190 92 202 100C206 74 222 54 248 46C236 70 240 86 236 104C246 98 256 96 266 98C250 118 246 148 238 176Z', 'url(#hair)'),
           line('M184 96Q180 130 188 160M222 92Q214 126 212 160', '#ffc76a', 6, opacity=.5))
    m.legs(58)
    m.arms(138, 314, 40, 60)
    m.body('M200 152C296 152 350 214 362 306C374 398 306 438 200 438C94 438 26 398 38 306C50 214 104 152 200 152Z', (122, 216, 40, 56, 46),
           ellipse(200, 394, 92, 34, '#fffbe0', opacity=.6))
    m.cheeks(316, 108, 30, 20)
    m.mouths(306, 36, 'mouthOpen')
    m.eyes(258, 54, 40)
    m.part('brows', (200, 206), line('M118 208Q142 186 168 200M282 208Q258 186 232 200', '#a8600a', 13))
    return m


if __name__ == '__main__':
    for draw in (wobbin, zorbek, pirla, gondu):
        draw().write()

"""What the landscapes are made of: trees, clouds, flowers, hills. Shapes stand on their origin."""
import random

from svg import ellipse, glow, line, linear, num, path, radial, smooth


def place(name, x, y, size=1, turn=0, mirrored=False, opacity=1):
    """A shape of the file's <defs>, placed."""
    scale = '' if size == 1 and not mirrored else f' scale({"-" if mirrored else ""}{round(size, 2)}{"" if not mirrored else f" {round(size, 2)}"})'
    turned = f' rotate({num(turn)})' if turn else ''
    faded = f' opacity="{opacity}"' if opacity != 1 else ''
    return f'<use xlink:href="#{name}" transform="translate({num(x)} {num(y)}){scale}{turned}"{faded}/>'


def shape(name, *body):
    return f'<g id="{name}">{"".join(body)}</g>'


def hill(points, bottom, fill, **more):
    """The land below the curve through the points, down to bottom."""
    (x0, y0), (x1, _) = points[0], points[-1]
    return path(f'M{num(x0)} {num(y0)}{smooth(points)}V{num(bottom)}H{num(x0)}Z', fill, **more)


def ribbon(points, fill, flat=.5, **more):
    """A way over the land through (x, y, width); flat is how much the ground lies away from us."""
    left, right = [], []
    for i, (x, y, width) in enumerate(points):
        a, b = points[max(i - 1, 0)], points[min(i + 1, len(points) - 1)]
        dx, dy = b[0] - a[0], (b[1] - a[1]) / flat
        length = (dx * dx + dy * dy) ** .5
        left.append((x - dy / length * width / 2, y + dx / length * width / 2 * flat))
        right.append((x + dy / length * width / 2, y - dx / length * width / 2 * flat))
    right.reverse()
    return path(f'M{num(left[0][0])} {num(left[0][1])}{smooth(left)}L{num(right[0][0])} {num(right[0][1])}{smooth(right)}Z', fill, **more)


def tree(name, light, main, dark, trunk='#8a5a3c'):
    """A round tree, 240 high."""
    return (radial(name + 'Crown', (0, light), (.6, main), (1, dark), cx=.36, cy=.26, r=.85)
            + shape(name, ellipse(0, 0, 62, 11, '#1f4d35', opacity=.2),
                    path('M-15 2C-8 -26 -10 -60 -12 -110H12C10 -60 8 -26 15 2Q0 8 -15 2Z', trunk),
                    path('M0 -62L34 -104M-2 -76L-30 -108', 'none', stroke=trunk, stroke_width=9, stroke_linecap='round'),
                    path('M-58 -84C-92 -86 -104 -124 -82 -146C-92 -184 -58 -208 -34 -200C-18 -240 38 -240 50 -200C86 -204 104 -164 84 -140C102 -112 80 -82 52 -86C32 -68 -26 -66 -58 -84Z', f'url(#{name}Crown)'),
                    path('M-62 -142C-68 -172 -42 -190 -24 -180C-16 -212 18 -214 30 -196C6 -200 -8 -186 -12 -164C-34 -172 -54 -160 -62 -142Z', '#fff', opacity=.2)))


def pine(name, light, dark, trunk='#7d5238'):
    """A fir with three soft tiers, 250 high."""
    tiers = ''
    for top, bottom, half in ((-132, -28, 74), (-188, -84, 60), (-246, -140, 45)):
        tiers += path(f'M0 {top}C{half * .3:.0f} {top + 34} {half * .7:.0f} {bottom - 34} {half} {bottom - 10}C{half + 4} {bottom + 4} {half * .5:.0f} {bottom + 8} 0 {bottom + 8}S{-half - 4} {bottom + 4} {-half} {bottom - 10}C{-half * .7:.0f} {bottom - 34} {-half * .3:.0f} {top + 34} 0 {top}Z', f'url(#{name}Tier)')
    return (linear(name + 'Tier', (0, light), (1, dark), x1=.2, x2=.6)
            + shape(name, ellipse(0, 0, 54, 10, '#1f4d35', opacity=.2), path('M-10 2V-40H10V2Q0 7 -10 2Z', trunk), tiers))


def bush(name, light, dark):
    return (linear(name + 'Leaf', (0, light), (1, dark))
            + shape(name, ellipse(0, 2, 112, 13, '#1f4d35', opacity=.18), path('M-88 6C-116 2 -108 -52 -62 -48C-50 -84 2 -92 18 -62C48 -80 82 -58 76 -36C108 -38 114 2 88 6Q0 14 -88 6Z', f'url(#{name}Leaf)'),
                    path('M-44 -50C-36 -74 -2 -78 10 -58C-10 -62 -30 -58 -44 -50Z', '#fff', opacity=.2)))


def cloud(name, shade='#cfe8fa', white='#fff'):
    """A cloud about 330 wide and 150 high, its middle at the origin."""
    d = 'M-128 58C-176 58 -178 -4 -132 -10C-130 -52 -82 -66 -56 -46C-38 -92 40 -94 56 -44C86 -60 122 -38 118 -6C168 -6 172 58 124 58Z'
    fold = 'M-58 -8C-54 -40 -4 -50 18 -22M48 8C54 -14 82 -20 98 -4M-112 22C-108 8 -90 2 -76 10'
    return (linear(name + 'Puff', (.45, white), (1, shade))
            + shape(name, path(d, f'url(#{name}Puff)'), line(fold, shade, 7, opacity=.6)))


def flower(name, petal, heart='#ffd54f', petals=5, stem='#2f8748'):
    """A flower 60 high on its stem."""
    leaves = ''.join(f'<ellipse cy="-10" rx="7.500" ry="11" transform="translate(0 -48)rotate({round(360 / petals * i)})"/>' for i in range(petals))
    return shape(name, line('M0 0Q-3 -24 0 -46', stem, 4), path('M0 -8C10 -26 22 -24 24 -22C20 -8 8 -4 0 -8Z', stem),
                 f'<g fill="{petal}">{leaves.replace("7.500", "7.5")}</g>', ellipse(0, -48, 6.5, 6.5, heart))


def grass(name, colour):
    return shape(name, path('M-16 2C-20 -12 -26 -20 -32 -24C-20 -22 -12 -14 -8 -4C-8 -22 -10 -32 -14 -40C-2 -32 2 -18 3 -4C6 -18 12 -26 22 -32C16 -20 14 -8 14 2Z', colour))


def scatter(seed, count, area, smallest, largest, names, nearer_is_larger=True, avoid=()):
    """Places shapes over the area (x0, y0, x1, y1), far ones first, none in the circles (x, y, r) to avoid."""
    chance = random.Random(seed)
    x0, y0, x1, y1 = area
    spots = []
    for _ in range(count * 40):
        if len(spots) == count:
            break
        x, y = chance.uniform(x0, x1), chance.uniform(y0, y1)
        apart = min((abs(x - a) + abs(y - b) * 2 for a, b in spots), default=1e9)
        if apart > (x1 - x0) / count * .7 and all((x - a) ** 2 + (y - b) ** 2 > r * r for a, b, r in avoid):
            spots.append((x, y))
    out = ''
    for x, y in sorted(spots, key=lambda spot: spot[1]):
        near = (y - y0) / (y1 - y0) if nearer_is_larger else chance.random()
        out += place(chance.choice(names), x, y, smallest + (largest - smallest) * near, mirrored=chance.random() < .5)
    return out


def sun(x, y, r, halo=4):
    """The sun's light and disc; needs sun_defs()."""
    return (f'<circle r="1" fill="url(#sunlight)" transform="translate({x} {y})scale({num(r * halo)})"/>'
            + ellipse(x, y, r, r, 'url(#sunDisc)'))


def sun_defs():
    return glow('sunlight', '#fff3b8', .95) + radial('sunDisc', (0, '#fff2a8'), (1, '#ffd23f'), cx=.4, cy=.35, r=.75)

"""The paint box of the places: colours, fills and plain shapes, as SVG text. y runs downwards.

Gradients and repeated shapes note their own definitions; `write` puts those into a file that it uses.
"""
import math
import os
import re

from svg import PICTURES, ellipse, line, linear, num, path, radial, save, smooth

_definitions = {}


def define(name, text):
    """Makes a gradient or a shape known by its id."""
    _definitions[name] = text
    return name


def write(name, view_box, body, is_smooth=False):
    """Writes assets/pictures/NAME.svg and returns the path by which the app knows it."""
    used, unread = {}, [body]
    while unread:
        for wanted in re.findall(r'(?:url\(|href=")#([\w-]+)', unread.pop()):
            if wanted in _definitions and wanted not in used:
                used[wanted] = _definitions[wanted]
                unread.append(used[wanted])
    save(name, view_box, body, ''.join(used.values()), is_smooth=is_smooth)
    return f'pictures/{name}.svg'


# Colours and fills

def mix(colour, other, share):
    channels = ((int(colour[i:i + 2], 16), int(other[i:i + 2], 16)) for i in (1, 3, 5))
    return '#' + ''.join(f'{round(a + (b - a) * share):02x}' for a, b in channels)


def light(colour, share=.25):
    """In the sun, which is warm."""
    return mix(colour, '#fffbe6', share)


def dark(colour, share=.18):
    """In the shade, which is never grey."""
    return mix(colour, '#4a2456', share)


def _gradient(kind, draw, colours, **direction):
    name = kind + ''.join(colour[1:] for colour in colours)
    pairs = [(round(i / (len(colours) - 1), 2), colour) for i, colour in enumerate(colours)]
    return f'url(#{define(name, draw(name, *pairs, **direction))})'


def fade(*colours):
    """From top to bottom. A colour may have a fourth pair of digits, its opacity."""
    return _gradient('down', linear, colours)


def across(*colours):
    return _gradient('across', linear, colours, x2=1, y2=0)


def halo(*colours):
    """From the middle outwards."""
    return _gradient('halo', radial, colours)


def soft(colour):
    """Something flat, lit from above."""
    return fade(light(colour, .16), dark(colour, .07))


def barrel(colour):
    """Something round and upright, lit from the left."""
    return across(colour, light(colour), colour, dark(colour, .16))


def ball(colour):
    return _gradient('ball', radial, (light(colour, .4), colour, dark(colour, .14)), cx=.36, cy=.28, r=.85)


# Shapes

def box(x, y, width, height, fill, r=0):
    corners = f' rx="{num(min(r, width / 2, height / 2))}"' if r else ''
    return f'<rect x="{num(x)}" y="{num(y)}" width="{num(width)}" height="{num(height)}"{corners} fill="{fill}"/>'


def disc(x, y, r, fill):
    return ellipse(x, y, r, r, fill)


def arch(x, bottom, width, height, fill):
    """A door or window with a round top; x is its middle."""
    r = width / 2
    return path(f'M{num(x - r)} {num(bottom)}v{num(r - height)}a{num(r)} {num(r)} 0 0 1 {num(width)} 0v{num(height - r)}Z', fill)


def rounded(d, fill, r=6):
    """The shape with its corners taken off; it grows by r."""
    return path(d, fill, stroke=fill, stroke_width=2 * r, stroke_linejoin='round')


def curve(points):
    return f'M{num(points[0][0])} {num(points[0][1])}{smooth(points)}'


def blob(points, fill):
    """The closed, round shape through the points."""
    segments = smooth([points[-1], *points, *points[:2]]).split('C')[2:-1]
    return path(f'M{num(points[0][0])} {num(points[0][1])}C{"C".join(segments)}Z', fill)


def dashes(d, colour, width, dash, gap):
    return line(d, colour, width, stroke_dasharray=f'{dash} {gap}')


def scallops(x, y, width, count, drop, colours):
    """The hem of an awning or a lace: tongues that hang from y, in the colours by turns."""
    step = width / count
    return ''.join(path(f'M{num(x + i * step)} {num(y)}v{num(drop)}a{num(step / 2)} {num(step / 2.4)} 0 0 0 {num(step)} 0v{num(-drop)}Z',
                        colours[i % len(colours)])
                   for i in range(count))


def star(x, y, r, fill):
    corners = ((math.sin(i * math.pi / 5) * reach, -math.cos(i * math.pi / 5) * reach) for i, reach in enumerate((r, r / 2) * 5))
    return rounded('M' + 'L'.join(f'{num(x + dx)} {num(y + dy)}' for dx, dy in corners) + 'Z', fill, round(r / 7, 1))


def heart(x, y, r, fill):
    return at(x, y, path('M0 10C-16 -1 -10 -13 0 -5C10 -13 16 -1 0 10Z', fill), size=r / 10)


def shadow(x, y, rx, ry=None):
    """What something throws on the ground below it."""
    return ellipse(x, y, rx, ry or rx * .2, halo('#26304a50', '#26304a38', '#26304a00'))


def shine(x, y, r, colour='#fff3b8'):
    return disc(x, y, r, halo(colour + 'e0', colour + '60', colour + '00'))


def at(x, y, *body, size=1, turn=0, mirrored=False):
    """Moves what was drawn around its own origin."""
    turned = f'rotate({num(turn)})' if turn else ''
    scaled = f'scale({-size if mirrored else size:.3g} {size:.3g})' if size != 1 or mirrored else ''
    return f'<g transform="translate({num(x)} {num(y)}){turned}{scaled}">{"".join(body)}</g>'


def each(values, draw):
    return ''.join(draw(*value) if isinstance(value, tuple) else draw(value) for value in values)


def picture(name, x, y, size, turn=0, mirrored=False):
    """One of assets/pictures, 128 units square, painted in so that it stands on (x, y)."""
    own = name.replace('/', '-')
    if own not in _definitions:
        with open(os.path.join(PICTURES, name + '.svg'), encoding='utf-8') as file:
            drawing = re.sub(r'</?svg[^>]*>\s*', '', file.read())
        define(own, f'<g id="{own}">' + re.sub(r'(\bid="|url\(#|href="#)', rf'\1{own}-', drawing) + '</g>')
    return at(x, y, f'<use xlink:href="#{own}" x="-64" y="-123"/>', size=size / 128, turn=turn, mirrored=mirrored)

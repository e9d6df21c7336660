"""Small helpers that the drawing tools share: gradients, soft shapes, compact files."""
import json
import os
import re

import made

ROOT = os.path.dirname(os.path.dirname(os.path.abspath(__file__)))
PICTURES = os.path.join(ROOT, 'assets', 'pictures')


def num(value):
    """A coordinate with one decimal at most: finer than any screen shows."""
    text = f'{value:.1f}'
    return text[:-2] if text.endswith('.0') else text


def stops(*pairs):
    """Each pair is (offset, colour) or (offset, colour, opacity)."""
    out = ''
    for offset, colour, *rest in pairs:
        opacity = f' stop-opacity="{rest[0]}"' if rest else ''
        out += f'<stop offset="{offset}" stop-color="{colour}"{opacity}/>'
    return out


def linear(name, *pairs, x1=0, y1=0, x2=0, y2=1, extra=''):
    return f'<linearGradient id="{name}" x1="{x1}" y1="{y1}" x2="{x2}" y2="{y2}"{extra}>{stops(*pairs)}</linearGradient>'


def radial(name, *pairs, cx=.5, cy=.5, r=.5, extra=''):
    return f'<radialGradient id="{name}" cx="{cx}" cy="{cy}" r="{r}"{extra}>{stops(*pairs)}</radialGradient>'


def path(d, fill, **more):
    return f'<path d="{d}" fill="{fill}"{attributes(more)}/>'


def line(d, colour, width, **more):
    return f'<path d="{d}" fill="none" stroke="{colour}" stroke-width="{num(width)}" stroke-linecap="round" stroke-linejoin="round"{attributes(more)}/>'


def ellipse(cx, cy, rx, ry, fill, **more):
    if rx == ry:
        return f'<circle cx="{num(cx)}" cy="{num(cy)}" r="{num(rx)}" fill="{fill}"{attributes(more)}/>'
    return f'<ellipse cx="{num(cx)}" cy="{num(cy)}" rx="{num(rx)}" ry="{num(ry)}" fill="{fill}"{attributes(more)}/>'


def glow(name, colour, opacity, middle=.45):
    """A soft light to be laid with `spot`: fades from the middle outwards without an edge."""
    return radial(name, (0, colour, opacity), (.5, colour, round(opacity * middle, 3)), (1, colour, 0), cx=0, cy=0, r=1, extra=' gradientUnits="userSpaceOnUse"')


def spot(name, x, y, rx, ry, turn=0):
    """The light `name` in an ellipse, which may be turned."""
    turned = f' rotate({num(turn)})' if turn else ''
    size = num(rx) if rx == ry else f'{num(rx)} {num(ry)}'
    return f'<circle r="1" fill="url(#{name})" transform="translate({num(x)} {num(y)}){turned} scale({size})"/>'


def group(name, *body):
    return f'<g id="{name}">{"".join(body)}</g>'


def attributes(more):
    return ''.join(f' {key.replace("_", "-")}="{value}"' for key, value in more.items())


def smooth(points):
    """The curve through the points (without its first M), as cubic segments."""
    out = ''
    last = len(points) - 1
    for i in range(last):
        before, a, b, after = points[max(i - 1, 0)], points[i], points[i + 1], points[min(i + 2, last)]
        c1 = [a[k] + (b[k] - before[k]) / 6 for k in (0, 1)]
        c2 = [b[k] - (after[k] - a[k]) / 6 for k in (0, 1)]
        out += 'C' + ' '.join(num(v) for v in (*c1, *c2, *b))
    return out


def limb(start, bend, end, r0, r1, steps=5):
    """A soft arm, leg or tail: a curve from start over bend to end, r0 thick there and r1 here."""
    left, right = [], []
    for i in range(steps + 1):
        t = i / steps
        x, y = ((1 - t) ** 2 * a + 2 * t * (1 - t) * b + t * t * c for a, b, c in zip(start, bend, end))
        dx, dy = (2 * (1 - t) * (b - a) + 2 * t * (c - b) for a, b, c in zip(start, bend, end))
        length = (dx * dx + dy * dy) ** .5 or 1
        r = r0 + (r1 - r0) * t
        left.append((x + dy / length * r, y - dx / length * r))
        right.append((x - dy / length * r, y + dx / length * r))
    right.reverse()
    return (f'M{num(left[0][0])} {num(left[0][1])}' + smooth(left)
            + f'A{num(r1)} {num(r1)} 0 0 1 {num(right[0][0])} {num(right[0][1])}' + smooth(right)
            + f'A{num(r0)} {num(r0)} 0 0 1 {num(left[0][0])} {num(left[0][1])}Z')


def without_layers(text):
    """For each `opacity` the renderer makes a layer as large as the picture, which takes milliseconds.
    See-through paint needs none, and looks the same unless a shape's line lies over its own fill."""
    def cheaper(found):
        shape = found[0]
        if '-opacity=' in shape or (' stroke="' in shape and 'fill="none"' not in shape):
            return shape
        return re.sub(r' opacity=("[^"]*")', r' fill-opacity=\1 stroke-opacity=\1', shape)
    return re.sub(r'<(path|circle|ellipse|rect|use) [^>]*>', cheaper, text)


def save(name, view_box, body, defs='', comment='', is_smooth=False):
    """Writes assets/pictures/NAME.svg. view_box is (x, y, width, height).

    One that `is_smooth` has no edges: the app draws it no larger than that, and stretches it.
    """
    file = os.path.join(PICTURES, name + '.svg')
    os.makedirs(os.path.dirname(file), exist_ok=True)
    x, y, width, height = (num(v) for v in view_box)
    link = ' xmlns:xlink="http://www.w3.org/1999/xlink"' if 'xlink:' in body + defs else ''
    mark = ' data-smooth="true"' if is_smooth else ''
    text = f'<svg xmlns="http://www.w3.org/2000/svg"{link}{mark} width="{width}" height="{height}" viewBox="{x} {y} {width} {height}">'
    if comment:
        text += f'\n<!-- {comment} -->\n'
    if defs:
        text += f'<defs>{without_layers(defs)}</defs>'
    text += without_layers(body) + '</svg>\n'
    with open(file, 'w', encoding='utf-8') as out:
        out.write(re.sub(r'(?<=[ "(,])0\.(?=\d)', '.', text))
    return file


def save_rig(name, width, height, ground, parts):
    """Writes assets/pictures/NAME.rig.json: the parts of a picture in drawing order.

    A part is (id, (x, y) of the point it turns and stretches about, id of the part it hangs on or '', shown at rest).
    """
    lines = ',\n'.join('    ' + json.dumps({'id': part, 'x': round(pivot[0], 1), 'y': round(pivot[1], 1), 'order': order, 'parent': parent, 'shown': shown})
                       for order, (part, pivot, parent, shown) in enumerate(parts))
    made.save(f'{PICTURES}/{name}.rig.json', f'{{\n  "width": {width}, "height": {height}, "ground": {ground},\n  "parts": [\n{lines}\n  ]\n}}')

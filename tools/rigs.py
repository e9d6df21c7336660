#!/usr/bin/python3
"""Makes the four mascots ready to move: assets/templates/mascots/NAME.json from the rigs that mascots.py writes.

A mascot stands on its own origin. Each part is an object at the point that it turns about; what all
four have moves by assets/animations/mascot.json, what only one has by a file of its own.
Each has a twin for canvases in templates/mascots/canvas/: a box of 400 x 480 with its pivot between
the soles, to be sized by its scale.
"""
import json
import os

import made
import outfits

ASSETS = os.path.join(os.path.dirname(os.path.abspath(__file__)), os.pardir, 'assets')
UNIT = 100  # of the picture to one unit of the world
OWN = {'wobbin': 'antenna', 'zorbek': 'tail', 'pirla': 'ears', 'gondu': 'tuft'}
SAVED_AS = {'wobbin': 'Wobben', 'zorbek': 'Zorbek', 'pirla': 'Pirla', 'gondu': 'Gondu'}
START = {'wobbin': 0, 'zorbek': 2.3, 'pirla': 0.9, 'gondu': 1.7}  # else all four blink together


class Rig:
    unit = UNIT

    def __init__(self, name):
        self.name = name
        self.rig = made.load(f'{ASSETS}/pictures/mascots/{name}.rig.json')
        self.parts = {part['id']: part for part in self.rig['parts']}

    def place(self, part, parent):
        """From where the parent turns; none for the mascot's own origin."""
        x, y = (parent['x'], parent['y']) if parent else (self.rig['width'] / 2, self.rig['ground'])
        return [round((part['x'] - x) / self.unit, 3), round((y - part['y']) / self.unit, 3)]

    def pivot(self, x, y):
        return [round(x / self.rig['width'], 4), round(1 - y / self.rig['height'], 4)]

    def picture(self, part, group):
        return f'pictures/mascots/{self.name}.svg#{group or part["id"]}'

    def drawing(self, part, group=None):
        return {'SpriteRenderer': {'picture': self.picture(part, group), 'pivot': self.pivot(part['x'], part['y'])}}

    def animator(self, file, **more):
        return {'animations': f'animations/{file}.json', **more}

    def frame(self):
        """What the mascot's own object has beside its animators."""
        return {}

    def object(self, part, parent=None):
        made = {'name': part['id'], 'position': self.place(part, parent)}
        if not part['shown']:
            made['active'] = False
        if part['id'] == 'eyesOpen':  # the look wanders
            made['children'] = [{'name': group, **self.drawing(part, group)} for group in ('whites', 'pupils')]
        else:
            made.update(self.drawing(part))
        return made

    def blank(self, size):
        """Shows a picture of that size around the object, once it is given one."""
        return {'SpriteRenderer': {}}

    def slot(self, kind):
        """Where the outfit shows an accessory of that kind. It hangs on the body, and so fits in every pose."""
        fit, width, height = outfits.FITS[self.name], self.rig['width'], self.rig['height']
        size, y, scale = [width, height], height / 2, 1
        if kind in outfits.SQUARES:
            side, drop = outfits.SQUARES[kind]
            y, scale = {'hat': (fit.brow, fit.hat_size), 'glasses': (fit.eyes, fit.glasses_size), 'ornament': (fit.neck, 1)}[kind]
            size, y = [side, side], y - drop * scale
        made = {'name': kind, 'active': False, 'scale': scale, **self.blank(size)}
        made.get('Box', made)['position'] = self.place({'x': width / 2, 'y': y}, self.parts['body'])
        return made

    def outfit(self):
        def entry(kind):
            folder = f'{self.name}/' if kind == 'clothes' else ''
            return {'place': f'body/{kind}', 'pictures': f'pictures/outfits/{folder}{kind}', 'itemCount': len(outfits.LISTS[kind])}

        slots = [entry(kind) for kind in outfits.LISTS]
        if covered := outfits.FITS[self.name].covered:
            slots[0] |= {'covered': f'body/{covered}', 'openItems': outfits.OPEN_HATS}
        return {'characterNr': SAVED_AS[self.name], 'dressupAudioClip': 'sounds/sparkle.ogg', 'slots': slots}

    def body(self):
        """The trunk is drawn among what hangs on it, some of that behind it."""
        body = self.parts['body']
        children = []
        for part in self.rig['parts']:
            if part['parent'] == 'body':
                children.append(self.object(part, body))
            elif part is body:
                children += [{'name': 'trunk', **self.drawing(part)}, self.slot('clothes'), self.slot('ornament')]
        children += [self.slot('glasses'), self.slot('hat')]
        return {'name': 'body', 'position': self.place(body, None), 'children': children}

    def template(self):
        standing = [self.object(self.parts[leg]) for leg in ('legLeft', 'legRight')] + [self.body()]
        return {
            'name': self.name,
            **self.frame(),
            'Animator': self.animator('mascot', startAt=START[self.name]),
            'Animator#2': self.animator(OWN[self.name]),
            'Outfit': self.outfit(),
            'children': [self.object(self.parts['shadow']), {'name': 'figure', 'children': standing}],
        }


class CanvasRig(Rig):
    """One unit of the picture is one of the canvas. Touches go through it."""
    unit = 1

    def box(self, x, y):
        return {'size': [self.rig['width'], self.rig['height']], 'pivot': self.pivot(x, y)}

    def drawing(self, part, group=None):
        return {'Box': self.box(part['x'], part['y']), 'Image': {'picture': self.picture(part, group), 'takesHits': False}}

    def blank(self, size):
        return {'Box': {'size': size}, 'Image': {'takesHits': False}}

    def animator(self, file, **more):
        return super().animator(file, unit=UNIT, **more)

    def frame(self):
        return {'Box': self.box(self.rig['width'] / 2, self.rig['ground'])}

    def object(self, part, parent=None):
        made = super().object(part, parent)
        if part['id'] == 'shadow':  # below a point, it stays under the soles whatever pivot the mascot is given
            return {'name': 'shadow', 'children': [{'name': 'picture', **self.drawing(part)}]}
        if 'Box' in made:
            made['Box']['position'] = made.pop('position')
        return made


def write(value, indent=''):
    """One object of the scene a line, what is below it further in."""
    if not isinstance(value, dict) or 'children' not in value:
        return json.dumps(value)
    members = ', '.join(f'{json.dumps(key)}: {json.dumps(member)}' for key, member in value.items() if key != 'children')
    below = (',\n').join(f'{indent}  ' + write(child, indent + '  ') for child in value['children'])
    return f'{{{members}, "children": [\n{below}]}}'


if __name__ == '__main__':
    for folder, kind in (('mascots', Rig), ('mascots/canvas', CanvasRig)):
        for mascot in OWN:
            made.save(f'{ASSETS}/templates/{folder}/{mascot}.json', write(kind(mascot).template()))

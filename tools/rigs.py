#!/usr/bin/python3
"""Makes the four mascots ready to move: assets/templates/mascots/NAME.json from the rigs that mascots.py writes.

A mascot stands on its own origin. Each part is an object at the point that it turns about; what all
four have moves by assets/animations/mascot.json, what only one has by a file of its own.
"""
import json
import os

ASSETS = os.path.join(os.path.dirname(os.path.abspath(__file__)), os.pardir, 'assets')
UNIT = 100  # of the picture to one unit of the world
OWN = {'wobbin': 'antenna', 'zorbek': 'tail', 'pirla': 'ears', 'gondu': 'tuft'}
START = {'wobbin': 0, 'zorbek': 2.3, 'pirla': 0.9, 'gondu': 1.7}  # else all four blink together


class Rig:
    def __init__(self, name):
        self.name = name
        with open(f'{ASSETS}/pictures/mascots/{name}.rig.json', encoding='utf-8') as file:
            self.rig = json.load(file)
        self.parts = {part['id']: part for part in self.rig['parts']}

    def place(self, part, parent):
        """From where the parent turns; none for the mascot's own origin."""
        x, y = (parent['x'], parent['y']) if parent else (self.rig['width'] / 2, self.rig['ground'])
        return [round((part['x'] - x) / UNIT, 3), round((y - part['y']) / UNIT, 3)]

    def sprite(self, part, group=None):
        pivot = [round(part['x'] / self.rig['width'], 4), round(1 - part['y'] / self.rig['height'], 4)]
        return {'picture': f'pictures/mascots/{self.name}.svg#{group or part["id"]}', 'pivot': pivot}

    def object(self, part, parent=None):
        made = {'name': part['id'], 'position': self.place(part, parent)}
        if not part['shown']:
            made['active'] = False
        if part['id'] == 'eyesOpen':  # the look wanders
            made['children'] = [{'name': group, 'SpriteRenderer': self.sprite(part, group)} for group in ('whites', 'pupils')]
        else:
            made['SpriteRenderer'] = self.sprite(part)
        return made

    def body(self):
        """The trunk is drawn among what hangs on it, some of that behind it."""
        body = self.parts['body']
        children = []
        for part in self.rig['parts']:
            if part['parent'] == 'body':
                children.append(self.object(part, body))
            elif part is body:
                children.append({'name': 'trunk', 'SpriteRenderer': self.sprite(part)})
        return {'name': 'body', 'position': self.place(body, None), 'children': children}

    def template(self):
        standing = [self.object(self.parts[leg]) for leg in ('legLeft', 'legRight')] + [self.body()]
        return {
            'name': self.name,
            'Animator': {'animations': 'animations/mascot.json', 'startAt': START[self.name]},
            'Animator#2': {'animations': f'animations/{OWN[self.name]}.json'},
            'children': [self.object(self.parts['shadow']), {'name': 'figure', 'children': standing}],
        }


def write(value, indent=''):
    """One object of the scene a line, what is below it further in."""
    if not isinstance(value, dict) or 'children' not in value:
        return json.dumps(value)
    members = ', '.join(f'{json.dumps(key)}: {json.dumps(member)}' for key, member in value.items() if key != 'children')
    below = (',\n').join(f'{indent}  ' + write(child, indent + '  ') for child in value['children'])
    return f'{{{members}, "children": [\n{below}]}}'


if __name__ == '__main__':
    os.makedirs(f'{ASSETS}/templates/mascots', exist_ok=True)
    for mascot in OWN:
        with open(f'{ASSETS}/templates/mascots/{mascot}.json', 'w', encoding='utf-8') as out:
            out.write(write(Rig(mascot).template()) + '\n')

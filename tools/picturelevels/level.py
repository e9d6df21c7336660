"""Turns a drawing and its text file into the app's files. challenges/README.md tells how the text is written."""
import json
import shutil
import sys
from pathlib import Path

import made
from picturelevels.drawing import BOTTOM, LEFT, RIGHT, TOP, Drawing, blank
from picturelevels.pencils import PENCILS
from rigs import ASSETS, write as as_text

HERE = Path(__file__).parent
KINDS = ('Instructions', 'Questions', 'Wordbook')
FLAGS = {'anywhere': 'placementMatchAlwaysTrue', 'marked': 'highLightSteps', 'different': 'sameColorNotAllowed'}
FORMS = {'ring': {'wider': 70, 'higher': 70}, 'box': {'wider': 40, 'higher': 40}, 'line': {'wider': 20}}
LINE_HEIGHT = 30


def save_file(path, text):
    made.save(Path(ASSETS) / path, text)
    return path


def save_asset(path, kind, fields):
    return save_file(path, json.dumps({kind: fields}, indent=2))


def image(name, picture, box, **more):
    return {'name': name, 'Box': box, 'Image': {'picture': f'pictures/{picture}.svg', 'keepsShape': False, 'takesHits': False}} | more


class Level:
    def __init__(self, name, number, draw):
        self.name, self.number = name, number
        self.drawing = Drawing(number)
        shutil.rmtree(Path(ASSETS) / 'pictures' / self.drawing.sheet, ignore_errors=True)
        shutil.rmtree(Path(ASSETS) / 'challenges' / name, ignore_errors=True)
        draw(self.drawing)
        self.spoken = {}
        self.challenges, self.questions, self.words = [], [], []
        self.targets, self.tinted, self.results = [], [], []   # objects of the scene
        self._read(HERE / f'{name.lower()}.txt')

    def _read(self, file):
        sections = {'[instructions]': self._challenge, '[questions]': self._question, '[words]': self._word}
        read_line = None
        for number, line in enumerate(file.read_text(encoding='utf-8').splitlines(), 1):
            if line in sections:
                read_line = sections[line]
            elif line.strip() and not line.startswith('#'):
                text, *clauses = (part.strip() for part in line.split('|'))
                try:
                    read_line(text, [clause.split() for clause in clauses])
                except (KeyError, ValueError, TypeError) as error:
                    sys.exit(f'{file}:{number}: this is not understood ({error!r})')

    def _say(self, name, text):
        self.spoken[name] = text
        return f'speech/picture-{self.name.lower()}/{name}.ogg'

    def _colored(self, names):
        return [f'paper/{name}' for name in names if self.drawing.things[name].file]

    # Instructions

    def _challenge(self, text, clauses):
        name = f'challenge{len(self.challenges) + 1}'
        fields = {'instructionText': text, 'instructionAudio': self._say(name, text), 'actions': [], 'toolbarItems': [], 'toolbarItemsExtra': []}
        places = {'correctSteps': [], 'results': []}
        for verb, *words in clauses:
            if verb in FLAGS:
                fields[FLAGS[verb]] = True
            elif verb == 'any':
                fields['anyOrderAllowed'] = [True] * len(fields['actions'])
            elif verb == 'extra':
                fields['toolbarItemsExtra'] += [f'pictures/{self._item(word)}.svg' for word in words]
            else:
                for action, item, target, result in self._steps(name, verb, words):
                    fields['actions'].append(action)
                    fields['toolbarItems'] += [f'pictures/{item}.svg'] if item else []
                    places['correctSteps'].append(target)
                    places['results'] += [result] if result else []
        asset = save_asset(f'challenges/{self.name}/{name}.json', 'JChallengeSO', fields)
        self.challenges.append({'name': name, 'JChallengeNew': {'jChallengeSO': asset} | places})

    @staticmethod
    def _item(word):
        return f'challenges/props/numbers{word}' if word.isdigit() else word

    def _steps(self, challenge, verb, words):
        """Each is (action, item on the shelf, target, result)."""
        things = self.drawing.things
        if verb == 'put':
            brought, place = words
            yield 'DragToolbarItem', things[brought].item, self._target(challenge, place, brought), self._result(challenge, brought)
        elif verb == 'count':
            number, counted = words
            yield 'Count', self._item(number), self._target(challenge, counted), None
        elif verb in FORMS:
            for name in words:
                target = self._target(challenge, name, is_line=verb == 'line')
                yield f'Drag{verb.title()}', None, target, self._form(challenge, verb, name)
        elif verb in ('free', 'paint'):
            for name in words or [name for name, thing in things.items() if thing.file]:
                result = self._result(challenge, name, self.tinted if verb == 'free' else None, JColoring={'blank': blank(things[name])})
                yield 'ColorFree', None, self._target(challenge, name), result
        elif verb in PENCILS:
            for name in words:
                yield f'Color{verb.title()}', None, self._target(challenge, name), self._result(challenge, name)
        else:
            raise ValueError(verb)

    def _target(self, challenge, name, brought=None, is_line=False):
        """A little larger than the thing: small fingers aren't exact. What is brought may stand on it as it will in the end."""
        thing = self.drawing.things[name]
        if is_line:
            thing = thing.lower_half(70)
        if brought:
            thing = thing.with_room_for(self.drawing.things[brought])
        target = {'name': f'{challenge}_{brought}_at_{name}' if brought else f'{challenge}_at_{name}', 'Box': thing.box(50, 25, 12.5) if is_line else thing.box(50, 50)}
        if target not in self.targets:
            self.targets.append(target)
        return target['name']

    def _result(self, challenge, name, layer=None, **more):
        thing = self.drawing.things[name]
        made = image(f'{challenge}_{name}', thing.file, thing.box(), active=False, **more)
        (self.results if layer is None else layer).append(made)
        return made['name']

    def _form(self, challenge, form, name):
        thing = self.drawing.things[name]
        box = thing.box(**FORMS[form]) if form != 'line' else thing.box(20, LINE_HEIGHT - thing.height, thing.height / 2 + 12)
        self.results.append(image(f'{challenge}_{form}_{name}', f'challenges/props/{form}{"-drawn" * (form == "line")}', box, active=False))
        return self.results[-1]['name']

    # Questions and words

    def _question(self, text, clauses):
        question = {'question': text, 'audioClip': self._say(f'question{len(self.questions) + 1}', text)}
        for verb, *words in clauses:
            if verb in ('yes', 'no'):
                question |= {'type': 'YesNo', 'correctAnswer': verb == 'yes'}
            elif verb == 'spare':
                question['numberOfExtraObjects'] = int(*words)
            else:
                question |= {'type': {'point': 'Point', 'order': 'PointInOrder'}[verb], 'correctObjects': self._colored(words)}
        self.questions.append(question)

    def _word(self, word, clauses):
        first, *others = self._colored(clauses[0] if clauses else [word])
        self.words.append({'word': word, 'wordClip': self._say(word, word + '.'), 'entryObject': first, 'extraObjects': others})

    # Files

    def _picture(self, name, things, **more):
        whole = {'size': [RIGHT - LEFT, BOTTOM - TOP]}
        return image(name, f'{self.drawing.sheet}/background', whole, **more,
                     children=[image(own, thing.file, thing.box()) for own, thing in things.items() if thing.file])

    def _sides(self, **more):
        """On a wide screen the picture goes on as in a mirror."""
        width = RIGHT - LEFT
        return [image(name, f'{self.drawing.sheet}/background', {'position': [x, 0], 'size': [width, BOTTOM - TOP]}, scale=[-1, 1, 1], **more)
                for name, x in (('left', -width), ('right', width))]

    def _scene(self):
        things = self.drawing.things
        there = {name: thing for name, thing in things.items() if not thing.item}
        # What is brought lies in front of all that is coloured.
        self.results.sort(key=lambda result: bool(getattr(things.get(result['name'].partition('_')[2]), 'item', '')))
        # It wears its material from the start, so that it is ready in grey when the scene opens.
        material = {'material': 'materials/Fablink_SpriteUnlitBW_Graph.json'}
        grey = [self._picture('greyPaper', there, ImageMaterial=material), *self._sides(ImageMaterial=material)]
        for part in grey:
            part['Image']['overridePicture'] = f'pictures/{self.drawing.sheet}/background-pale.svg'
        changes = {'stage/grey/New.children': grey, 'stage/grey/Obj/tinted.children': self.tinted,
                   'stage/grey/results.children': self.results, 'stage/grey/targets.children': self.targets,
                   'stage/colored.children': [self._picture('paper', things), *self._sides()], 'challenges.children': self.challenges}

        def lines(entries):
            return '[\n' + ',\n'.join('      ' + as_text(entry, '      ') for entry in entries) + ']'

        return (f'// Made by tools/picture_levels.py.\n{{ "objects": [\n'
                f'  {{ "name": "Main Camera", "Camera": {{ "size": 5.4, "background": "#FFF6E3" }} }},\n'
                f'  {{ "template": "templates/challenges/JUserManager.json" }},\n'
                f'  {{ "template": "templates/challenges/PictureLevel.json", "JScene": {{ "number": {self.number} }},\n'
                f'    "JQuestions": {{ "paper": "paper", "questions": {lines(self.questions)} }},\n'
                f'    "WordBook": {{ "wordbookEntries": {lines(self.words)} }},\n'
                f'    "set": {{\n' + ',\n'.join(f'    "{key}": {lines(objects)}' for key, objects in changes.items()) + ' } }\n] }')

    def save(self):
        self.drawing.save()
        scene = f'Picture_{self.name}'
        save_file(f'scenes/{scene}.json', self._scene())
        for kind in KINDS:
            save_asset(f'courses/Pictures/{self.name}{kind}.json', 'KelvaroLevelSO', {'scene': scene, 'levelType': f'wendrel_{kind}'})
        lines = ''.join(f'{name}: {text}\n' for name, text in self.spoken.items())
        (HERE.parent / 'speech' / f'picture-{self.name.lower()}.txt').write_text(f'# Made by picture_levels.py.\n{lines}', encoding='utf-8')

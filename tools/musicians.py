#!/usr/bin/python3
"""Makes the mascots musicians, with the instruments of instruments.py:

  pictures/band/            each instrument, what it is played with, and each mascot's arm and hand
  animations/musicians/     how body and face move, and each mascot's hands
  templates/musicians/      the musicians, their twins for canvases, and each instrument as an item

Points are those of a mascot's picture, y downwards, but counted from where its body turns.
"""
import json
import math
import subprocess
from collections import namedtuple

import made
import mascots
from instruments import INSTRUMENTS, KIT_STROKES, PAINTS, TOOLS
from rigs import ASSETS, UNIT, write
from svg import ellipse, limb, line, path, save

BODY = (200, mascots.GROUND - 30)
ARM = 100  # long, as it is drawn
SIDES = {'left': -1, 'right': 1}
NAMES = {'wobbin': ('Wobbin', 0), 'zorbek': ('Zorbi', 1), 'pirla': ('Pirla', 2), 'gondu': ('Gondu', 3)}
# The numbers of `KelvaroCharacterInstruments`, and for a single drum its note.
ITEMS = {'Clap': 0, 'AcousticGuitarNylon': 1, 'OrchestralHarp': 2, 'Marimba': 3, 'ElectricBassPick': 4, 'Flute': 5, 'ElectricPiano1': 6,
         'Violin': 7, 'AcousticGrandPiano': 8, 'Cello': 10, 'Trumpet': 11, 'Tuba': 12, 'AcousticBass': 13, 'FrenchHorn': 14, 'Banjo': 15,
         'snare': 16, 'bongo': 17, 'Clarinet': 18, 'Oboe': 19, 'Drums': 20, 'Electricguitar': 21, 'Violinbass': 22, 'Standard': 23}
DRUM_NOTES = {'Clap': 39, 'snare': 38, 'bongo': 60}
ITEM_SIZE = 160

Drawn = namedtuple('Drawn', 'file x y width height')


def keep(name, text):
    made.save(f'{ASSETS}/{name}.json', text)


def draw(name, body, paints=PAINTS):
    """Saves it cut to what it covers."""
    picture = subprocess.run(['rsvg-convert', save(f'band/{name}', (-400, -400, 800, 800), body, paints)], capture_output=True, check=True).stdout
    covered = subprocess.run(['convert', '-', '-alpha', 'extract', '-format', '%@', 'info:'], input=picture, capture_output=True, check=True).stdout
    width, height, x, y = map(int, covered.decode().replace('x', '+').split('+'))
    view = (x - 402, y - 402, width + 4, height + 4)
    save(f'band/{name}', view, body, paints)
    return Drawn(f'pictures/band/{name}.svg', *view)


def turned(point, degrees):
    cos, sin = math.cos(math.radians(degrees)), math.sin(math.radians(degrees))
    return point[0] * cos - point[1] * sin, point[0] * sin + point[1] * cos


def plus(a, b, share=1):
    return a[0] + b[0] * share, a[1] + b[1] * share


def upwards(point, unit=UNIT):
    return [round(point[0] / unit, 3), round(-point[1] / unit, 3)]


def state(name, tracks, **more):
    return {'name': name, **more, 'tracks': tracks}


def still(value):
    return [[0, value]]


def animations(*layers):
    """One state or transition a line."""
    def lines(entries):
        return '[' + ','.join('\n    ' + json.dumps(entry) for entry in entries) + ']'
    return '{"AnimationSet": {"layers": [' + ','.join(
        f'\n  {{"name": "{name}", "states": {lines(states)}, "transitions": {lines(ways)}}}' for name, states, ways in layers) + ']}}'


def strokes_between(name):
    """Each "play" leads from a pose to a stroke, and from one stroke to the other."""
    return [{'from': a, 'when': 'play', 'to': b} for a, b in ((name, name + '-1'), (name + '-1', name + '-2'), (name + '-2', name + '-1'))]


def body_animations():
    def sway(name, seconds, turn):
        return state(name, {'face.rotation': [[0, 0], [seconds / 4, turn], [seconds * 3 / 4, -turn], [seconds, 0]]}, seconds=seconds, loops=True, fade=.3)

    def figure(name, movement):
        return state(name, {}, seconds=.1, next='calm', events=[{'at': 0, 'call': 'moveFigure', 'value': movement}])

    return animations(('stance', [state('stand', {}, fade=.3), sway('sway', 3, 2)], []),
                      ('mood', [state('calm', {}), figure('victory', 'cheer'), figure('lose', 'sad'), figure('jump', 'jump')], []))


def face_animations():
    parts = 'mascot/figure/body/'
    mouths = [parts + mouth + '.scale' for mouth in ('mouthOpen', 'mouthSmile')]
    bounce = {'mascot.scale': [[0, 1], [.05, [1.025, .965]], [.28, 1]]}
    states, ways = [], []
    for name, mouth, wide, cheeks, puffed in (('smile', 1, [1.05, 1.2], 1, 1), ('blow', .45, .4, 1.05, [1.12, 1.6])):
        states.append(state(name, {**{part: still(mouth) for part in mouths}, parts + 'cheeks.scale': still(cheeks)}, fade=.1))
        stroke = {**bounce, **{part: [[0, mouth], [.05, wide], [.28, mouth]] for part in mouths}, parts + 'cheeks.scale': [[0, cheeks], [.05, puffed], [.28, cheeks]]}
        states += [state(f'{name}-{turn}', stroke, next=name, fade=.03) for turn in (1, 2)]
        ways += strokes_between(name)
    moods = [state('calm', {}, fade=.15),
             state('right', {'mascot.position': [[0, [0, 0]], [.15, [0, .3]], [.3, [0, 0]], [.42, [0, .15]], [.54, [0, 0]]],
                             **{part: [[0, 1], [.15, 1.3], [.7, 1.3], [.9, 1]] for part in mouths}}, next='calm'),
             state('wrong', {'mascot.rotation': [[0, 0], [.12, 5], [.32, -5], [.52, 4], [.7, -2], [.85, 0]],
                             **{part: [[0, 1], [.1, [.7, .3]], [.75, [.7, .3]], [.9, 1]] for part in mouths}}, next='calm'),
             state('victory', {part: still(1.15) for part in mouths}, seconds=2.2, fade=.1, next='calm'),
             state('lose', {parts + 'cheeks.scale': still([1, .6])}, seconds=2.8, fade=.3, next='calm')]
    return animations(('playing', states, ways), ('mood', moods, []))


class Player:
    """One mascot's measures, and how its hands move."""

    def __init__(self, mascot):
        self.name = mascot.name
        pivots = {part[0]: plus(part[1], BODY, -1) for part in mascot.parts}
        self.shoulders = {side: plus(pivots['arm' + side.title()], (0, 24)) for side in SIDES}  # lower, to pass below the mouth
        mouth, ground = pivots['mouthOpen'][1], 40
        self.anchors = {'mouth': mouth, 'belly': mouth + .56 * (ground - mouth), 'ground': ground}
        arm = limb((0, 0), (ARM / 2, 26), (ARM, 0), 15, 15)
        self.arm = draw(f'{self.name}-arm', path(arm, mascot.main) + line(f'M6 15Q{ARM / 2} 42 {ARM} 14M14 -8Q{ARM / 2} 9 {ARM} -14', mascot.deep, 5), '')
        palm = ellipse(0, 0, 22, 21, mascot.dark) + ellipse(13, -14, 9.5, 9.5, mascot.dark)
        self.hand = draw(f'{self.name}-hand', palm + ellipse(0, -.5, 19.5, 18.5, mascot.main) + ellipse(13, -14, 7, 7, mascot.main) + ellipse(-5, -7, 8, 5, mascot.light), '')

    def origin(self, instrument):
        anchor, x, y = instrument.at
        return x, self.anchors[anchor] + y

    def beside(self, side, out, down):
        return upwards(plus(self.shoulders[side], (SIDES[side] * out, down)))

    def pose(self, instrument, turn=0):
        """At rest, or in its first or second stroke."""
        tracks = {} if instrument.name == 'Clap' else {f'held/{instrument.name}.active': still(True)}
        for number, side in enumerate(SIDES, start=1):
            hand = getattr(instrument, side)
            rest = plus(self.origin(instrument), turned(hand.rest, instrument.turn))
            tracks[f'{side}.position'] = still(upwards(rest))
            if turn == number or (turn and not instrument.take_turns):
                struck = plus(rest, turned(hand.stroke, instrument.turn))
                tracks[f'{side}.position'] = [[0, upwards(plus(rest, plus(struck, rest, -1), .5))], [.04, upwards(struck)], [.3, upwards(rest)]]
            if hand.tool:
                tracks[f'{side}/{hand.tool}.active'] = still(True)
                tracks[f'{side}/{hand.tool}.rotation'] = still(-hand.turn)
        if turn:
            tracks['held.rotation'] = [[0, 0], [.05, (-1) ** turn * .8], [.3, 0]]
        return tracks

    def poses(self):
        states = [state('empty', {f'{side}.position': still(self.beside(side, 42, 56)) for side in SIDES})]
        ways = [{'from': 'empty', 'when': 'play', 'to': 'empty'}]
        for instrument in INSTRUMENTS:
            states.append(state(instrument.name, self.pose(instrument), fade=.12))
            states += [state(f'{instrument.name}-{turn}', self.pose(instrument, turn), next=instrument.name, fade=.02) for turn in (1, 2)]
            ways += strokes_between(instrument.name)
        return 'pose', states, ways

    def kit(self, limb_name):
        """Each hand, and the foot, hits its drums whatever the others do."""
        kit = next(instrument for instrument in INSTRUMENTS if instrument.parts)
        idle = f'{limb_name or "foot"}-rests'
        states, ways = [state(idle, {}, fade=.15)], []
        for trigger, (side, place, part) in KIT_STROKES.items():
            if side != limb_name:
                continue
            tracks = {f'held/{kit.name}/{part}.scale': [[0, 1], [.04, [1.03, .93]], [.16, 1]]}
            if side:
                hit = plus(self.origin(kit), place)
                tracks[f'{side}.position'] = [[0, upwards(hit)], [.04, upwards(plus(hit, (0, 8)))], [.16, upwards(plus(hit, (0, -14)))]]
            states.append(state(trigger, tracks, next=idle, fade=.03))
            ways.append({'when': trigger, 'to': trigger})
        return limb_name or 'foot', states, ways

    def moods(self):
        def both(name, *keys):
            return state(name, {f'{side}.position': [[time, self.beside(side, out, down)] for time, out, down in keys] for side in SIDES}, fade=.18, next='calm')

        waving = [(.27 * beat, (62, 44)[beat % 2], (-84, -118)[beat % 2]) for beat in range(8)]
        return 'mood', [state('calm', {}, fade=.25), both('victory', *waving), both('celebration', *waving[:5]),
                        both('lose', (0, 16, 92), (2.5, 12, 100)), both('jump', (0, 40, 70), (.4, 56, -90), (.75, 60, -60))], []

    def animations(self):
        return animations(self.poses(), self.kit('left'), self.kit('right'), self.kit(None), self.moods())


class InWorld:
    unit, folder = UNIT, ''

    def picture(self, drawn, part=''):
        return {'SpriteRenderer': {'picture': drawn.file + part, 'pivot': pivot_of(drawn)}}

    def frame(self):
        return {'BoxCollider': {'center': [0, 2], 'size': [3.4, 4.2]}}


class OnCanvas:
    unit, folder = 1, 'canvas/'

    def picture(self, drawn, part=''):
        return {'Box': {'size': [drawn.width, drawn.height], 'pivot': pivot_of(drawn)}, 'Image': {'picture': drawn.file + part, 'takesHits': False}}

    def frame(self):
        return {'Box': {'size': [340, 420], 'pivot': [.5, 0]}, 'Image': {'color': '#FFFFFF00'}}


def pivot_of(drawn):
    return [round(-drawn.x / drawn.width, 4), round(1 + drawn.y / drawn.height, 4)]


def hands(player, space, drawn):
    def held(instrument):
        made = {'name': instrument.name, 'active': False, 'position': upwards(player.origin(instrument), space.unit)}
        parts = [{'name': part, **space.picture(drawn[instrument.name], '#' + part)} for part in instrument.parts]
        return {**made, 'children': parts or [{'name': 'picture', **space.picture(drawn[instrument.name])}]}

    def arm(side):
        picture = {'name': 'picture', 'scale': [1, -SIDES[side], 1], **space.picture(player.arm)}
        return {'name': side + 'Arm', 'position': upwards(player.shoulders[side], space.unit),
                'StretchyArm': {'hand': f'../{side}', 'length': ARM / space.unit}, 'children': [picture]}

    def hand(side):
        tools = [{'name': tool, 'active': False, **space.picture(drawn[tool])} for tool in TOOLS]
        return {'name': side, 'children': tools + [{'name': 'hand', 'scale': [-SIDES[side], 1, 1], **space.picture(player.hand)}]}

    instruments = {'name': 'held', 'children': [held(instrument) for instrument in INSTRUMENTS if instrument.name != 'Clap']}
    return {'name': 'hands', 'Animator': animator(player.name, UNIT / space.unit),
            'children': [arm('left'), arm('right'), instruments, hand('left'), hand('right')]}


def animator(name, unit):
    """It goes on with the same instrument after it was hidden."""
    return {'animations': f'animations/musicians/{name}.json', 'unit': unit, 'keepsState': True}


def musician(player, space):
    unit = UNIT / space.unit
    mascot = {'template': f'templates/mascots/{space.folder}{player.name}.json', 'name': 'mascot', 'set': {
        'figure/body/armLeft.active': False, 'figure/body/armRight.active': False,
        'figure/body.children': [{'template': f'templates/musicians/{space.folder}hands/{player.name}.json'}]}}
    controller = {
        'IKAnimator': './face/mascot/figure/body/hands', 'faceAnimator': './face', 'figure': './face/mascot:Animator',
        'bodyAnimations': ['stand' if instrument.at[0] == 'ground' else 'sway' for instrument in INSTRUMENTS],
        'instrumentPlayAnimations': [instrument.name for instrument in INSTRUMENTS],
        'faceAnimations': ['blow' if instrument.is_blown else 'smile' for instrument in INSTRUMENTS],
        'extraAnimationJump': ['jump'] * 2, 'extraAnimationCelebration': 'celebration', 'victoryAnimations': ['victory'] * 3,
        'loseAnimations': ['lose'] * 3, 'rightResponse': 'right', 'wrongResponse': 'wrong',
        'victoryAudioClip': 'sounds/star3.ogg', 'correctAudioClip': 'sounds/right.ogg', 'wrongAudioClip': 'sounds/wrong.ogg'}
    face = {'name': 'face', 'Animator': animator('face', unit), 'children': [mascot]}
    rig = {'name': 'rig', 'Animator': animator('body', unit), 'AudioSource': {},
           'CharacterController2017': controller, 'children': [face]}
    song = {'name': 'song', 'MidiSeqKaraokeScript': {'character': '..', 'pickUpBar': False, 'setInstrumentByTrackName': True,
                                                     'useInstrumentTrack': True, 'useMidiRouter': True, 'forceTrackAsChannel': False}}
    sparkles = {'name': 'selected', 'active': False, 'position': [0, 2.2 * unit], 'scale': unit, 'ParticleEffect': {
        'pictures': ['pictures/ui/sparkle.svg', 'pictures/ui/note-quaver.svg'], 'startColors': ['#FFE27A', '#FFFFFF'], 'loops': True, 'rate': 7,
        'area': [3.6, 3.2], 'spread': 40, 'speed': {'low': .4, 'high': .9}, 'gravity': [0, 0], 'size': {'low': .3, 'high': .5}}}
    kind, number = NAMES[player.name]
    script = {'kelvaroCharacter': kind, 'charNr': number, 'currentActiveInstrumentName': 'None', 'midiUnifiedKaraoke': './song', 'selectionParticles': './selected'}
    return {'name': player.name, 'tag': 'Character', **space.frame(), 'CharacterScript': script, 'children': [rig, song, sparkles]}


def item(name, drawn):
    script = {'instrumentName': name, 'instrumentNr': ITEMS[name], 'sprite': drawn.file, 'overRidePercussionNote': DRUM_NOTES.get(name, 0)}
    return {'name': name, 'ItemScript': script, 'BoxCollider': {'size': [ITEM_SIZE / UNIT] * 2},
            'SpriteRenderer': {'picture': drawn.file, 'pixelsPerUnit': round(UNIT * max(drawn.width, drawn.height) / ITEM_SIZE)}}


def main():
    drawn = {name: draw(name, body) for name, body in TOOLS.items()}
    for instrument in INSTRUMENTS:
        drawn[instrument.name] = draw(instrument.name, f'<g transform="rotate({instrument.turn})">{instrument.drawing}</g>')
    for name in ITEMS:
        keep(f'templates/musicians/items/{name}', write(item(name, drawn.get(name, drawn['Drums']))))
    keep('animations/musicians/body', body_animations())
    keep('animations/musicians/face', face_animations())
    for name in NAMES:
        player = Player(getattr(mascots, name)())
        keep(f'animations/musicians/{name}', player.animations())
        for space in (InWorld(), OnCanvas()):
            keep(f'templates/musicians/{space.folder}hands/{name}', write(hands(player, space, drawn)))
            keep(f'templates/musicians/{space.folder}{name}', write(musician(player, space)))


if __name__ == '__main__':
    main()

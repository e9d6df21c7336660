#!/usr/bin/python3
"""Makes what the musicians' screens are built of: the stages and keys in pictures/band/, and in templates/band/
the keyboard, the guitar's fingerboard, the two sets of twelve pads, and a plate for each instrument of a jam."""
import math

from instruments import box
from musicians import ITEMS, keep
from rigs import write
from svg import ellipse, glow, line, linear, num, path, save, spot

SPELLINGS = ['C', 'c_sharp d_flat', 'D', 'd_sharp e_flat', 'E', 'F', 'f_sharp g_flat', 'G', 'g_sharp a_flat', 'A', 'a_sharp b_flat', 'B']
CHORDS = ['add4', 'add9', 'add2', 'aug', 'dim', 'dim7', '11', '5', 'm7♭5', '', 'maj11', 'maj9']
FLAGS = ('#fb4d74', '#ffc531', '#2fb85a', '#3aa8f0', '#9b7bf0')
INK = '#3A2A68'
FILLS = {'anchorMin': [0, 0], 'anchorMax': [1, 1], 'size': [0, 0]}


def stage(name, sky, hills, curtain, is_night):
    """2560 x 1600; the boards begin at 930."""
    paints = (linear('sky', (0, sky[0]), (1, sky[1])) + linear('boards', (0, '#e9a964'), (1, '#b86f35')) + glow('light', '#fff6c9', .55)
              + linear('fold', (0, curtain[1]), (.5, curtain[0]), (1, curtain[1]), x2=1, y2=0))
    body = box(0, 0, 2560, 960, 'url(#sky)', 0)
    for i in range(46 if is_night else 0):
        body += ellipse(i * 457 % 2560, 60 + i * 211 % 640, 3 + i % 4, 3 + i % 4, '#fff6c9', opacity=.8)
    for x, y in () if is_night else ((640, 610), (1330, 570), (1950, 630)):
        body += ''.join(ellipse(x + dx, y + dy, r * 1.3, r, '#fff') for dx, dy, r in ((-60, 8, 28), (0, -6, 44), (64, 8, 30)))
    body += path('M0 800Q400 660 900 790T1750 760T2560 780V960H0Z', hills[0]) + path('M0 860Q600 780 1200 870T2560 830V960H0Z', hills[1])
    body += box(0, 930, 2560, 670, 'url(#boards)', 0) + box(0, 922, 2560, 16, '#9c5a28', 0)
    body += line(''.join(f'M{1280 + i * 150} 940L{1280 + i * 260} 1600' for i in range(-9, 10)), '#9c5a28', 4, opacity=.35)
    body += ''.join(spot('light', x, 1030, 270, 80) for x in (620, 1060, 1500, 1940))
    for i in range(33):
        x, y = i * 80, 60 + 70 * abs(math.sin(i * math.pi / 8))
        body += path(f'M{x - 32} {num(y)}h64l-32 74z', FLAGS[i % 5])
    folds = ''.join(path(f'M{x} 0h90C{x + 90} 400 {x + 70} 600 {x + 20} 760L{x + 50} 960h-90Z', 'url(#fold)') for x in range(360, -90, -80))
    save(f'band/{name}', (0, 0, 2560, 1600), body + folds + f'<g transform="matrix(-1 0 0 1 2560 0)">{folds}</g>', paints)


def pictures():
    stage('stage-day', ('#6cc4f5', '#dff5ff'), ('#9fdc8a', '#6cc46f'), ('#ff7d8a', '#d93a5b'), is_night=False)
    stage('stage-night', ('#2b2468', '#b06ac0'), ('#57479e', '#3f3585'), ('#3fb5c9', '#1c7396'), is_night=True)
    # Keys are white and grey, to be tinted.
    save('band/key', (0, 0, 100, 280), box(2, -20, 96, 298, '#b9bccb', 14) + box(2, -20, 96, 284, 'url(#key)', 14), linear('key', (0, '#cfd2de'), (.2, '#fff')))
    save('band/plate', (0, 0, 200, 200), ellipse(100, 104, 96, 96, '#1d2b53', opacity=.2) + ellipse(100, 98, 96, 96, '#ffc531') + ellipse(100, 98, 87, 87, '#fffaf0'))
    save('band/metronome', (0, 0, 120, 130), path('M44 8H76L108 118H12Z', '#c9702a', stroke='#c9702a', stroke_width=12, stroke_linejoin='round')
         + path('M48 16H72L92 88H28Z', '#fff6e0') + line('M60 92L92 20', INK.lower(), 6) + ellipse(81, 45, 11, 11, '#fb4d74') + ellipse(60, 96, 9, 9, '#ffc531'))


def picture(file, **more):
    return {'Image': {'picture': f'pictures/{file}.svg', 'takesHits': False, **more}}


def label(text, size, colour=INK, **more):
    return {'Label': {'text': text, 'fontSize': size, 'isBold': True, 'color': colour, 'wraps': False, 'takesHits': False, **more}}


def key(number, whites_before, white_count):
    spelling = SPELLINGS[number % 12]
    is_black = len(spelling) > 1
    name = ' '.join(f'{{piano_note_{part}}}' for part in spelling.split()) if is_black else spelling
    left, right = (whites_before - .33, whites_before + .33) if is_black else (whites_before, whites_before + 1)
    text = {'name': 'label', 'Box': {'anchorMin': [0, 0], 'anchorMax': [1, 0], 'position': [0, 52], 'size': [0, 70]},
            **(label('', 24, '#FFFFFF', lineSpacing=.75) if is_black else label('', 44))}
    light = {'name': 'light', 'Box': {'anchorMin': [.5, 1], 'anchorMax': [.5, 1], 'position': [0, 10], 'size': [16, 16]}, 'RoundedBox': {'takesHits': False}}
    return {'name': f'Note{name}{number // 12 + 1}',
            'Box': {'anchorMin': [round(left / white_count, 4), .42 if is_black else 0], 'anchorMax': [round(right / white_count, 4), 1], 'pivot': [.5, 1], 'size': [0, 0]},
            'Image': {'picture': 'pictures/band/key.svg', 'keepsShape': False},
            'PianoKeyScript': {'noteColor': 'black' if is_black else 'white', 'm_text': './label', 'ledLight': './light'}, 'children': [text, light]}


def rhythm_instrument(name, file):
    """It stays solid while the child listens."""
    return {'name': name, 'active': False, 'Box': {'size': [380, 290]}, 'Image': {'picture': f'pictures/band/{file}.svg'},
            'Button': {'isSilent': True, 'takesEachFinger': True, 'colors': {'disabled': '#E4E0EC'}, 'onPress': 'PianoScript.hitRhythmInstrument',
                       'onRelease': 'PianoScript.releaseRhythmInstrument'}}


def keyboard():
    numbers = range(-7, 24)
    whites = [number for number in numbers if len(SPELLINGS[number % 12]) == 1]
    keys = {number: key(number, sum(white < number for white in whites), len(whites)) for number in numbers}
    script = {'pianoKeys': ['./case/keys/' + made['name'] for made in keys.values()], 'pianoKeys_Small': ['./case/keys/' + keys[number]['name'] for number in range(13)],
              'whitePianoNoteColorBlock': {'normal': '#FFFFFF', 'highlighted': '#FFE066', 'pressed': '#8FDCFF', 'disabled': '#C4C2D4'},
              'blackPianoNoteColorBlock': {'normal': '#3D3560', 'highlighted': '#E89A0C', 'pressed': '#2F8FE0', 'disabled': '#737373'},
              'pianoObjectsToHide': ['./case'], 'rhythmDrum': './drum', 'rhythmClapper': './clapper', 'buttonImageEars': './ears', 'pianoEarListen': './listen',
              'countDown': './countDown', 'countDownGOs': [f'./countDown/{count}' for count in range(1, 7)], 'closePianoButton': './close'}
    case = {'name': 'case', 'Box': FILLS, 'RoundedBox': {'color': '#5B48A8', 'lowerColor': '#2B2352', 'cornerRadius': 18, 'shadowColor': '#1D2B5350', 'shadowOffset': [0, 6]}, 'children': [
        {'name': 'keys', 'Box': {**FILLS, 'position': [0, -8], 'size': [-24, -28]}, 'children': [keys[number] for number in sorted(numbers, key=lambda number: number not in whites)]}]}
    listen = {'name': 'listen', 'active': False, 'Box': FILLS, 'RoundedBox': {'color': '#241A5240', 'cornerRadius': 18}, 'children': [
        {'name': 'ear', 'Box': {'anchorMin': [.5, 1], 'anchorMax': [.5, 1], 'size': [150, 150]}, **picture('menu/headphone')}]}
    count_in = {'name': 'countDown', 'active': False, 'Box': {'anchorMin': [.5, 1], 'anchorMax': [.5, 1], 'position': [0, 130], 'size': [200, 200]}, **picture('band/plate'),
                'children': [{'name': str(count), 'active': False, 'Box': FILLS, **label(str(count), 130)} for count in range(1, 7)]}
    close = {'template': 'templates/RoundButton.json', 'name': 'close', 'active': False, 'Box': {'anchorMin': [1, 1], 'anchorMax': [1, 1], 'position': [-80, 70]},
             'Button': {'onClick': 'PianoScript.openClosePiano'}, 'set': {'icon:Image.picture': 'pictures/instruments/keyboard.svg'}}
    return {'name': 'keyboard', 'Box': {'anchorMin': [0, 0], 'anchorMax': [1, 0], 'pivot': [.5, 0], 'size': [0, 300]},
            'MidiIn': {}, 'PianoScript': script, 'MidiOutMonitorPianoNotes': {},
            'children': [case, rhythm_instrument('drum', 'snare'), rhythm_instrument('clapper', 'Clap'),
                         {'name': 'ears', 'active': False, 'Box': {'size': [150, 150]}, **picture('menu/headphone')}, listen, count_in, close]}


def fingerboard():
    """The lowest string is at the bottom; the first column is the open string's."""
    heights = [f'{name}{digit}' for digit in (2, 3, 4) for name in 'e f fs g gs a as b c cs d ds'.split()]

    def bar(name, x, y, width, height, colour, radius=3):
        return {'name': name, 'Box': {'position': [x, y], 'size': [width, height]}, 'RoundedBox': {'color': colour, 'cornerRadius': radius, 'takesHits': False}}

    parts = [bar('nut', -400, 0, 18, 270, '#FFF6E0')] + [bar('fret', -400 + 190 * fret, 0, 8, 270, '#D8C3A0') for fret in range(1, 5)]
    parts += [bar('dot', x, 0, 26, 26, '#F3E3C3', 13) for x in (75, 455)]
    for string, lowest in enumerate((0, 5, 10, 15, 19, 24)):
        y = -110 + 44 * string
        parts.append(bar('string', 0, y, 1100, 8 - string, '#FFF3D6'))
        for fret in range(6):
            place = bar(f'place{string + 1}-{fret}', -495 + 190 * fret + (20 if fret == 0 else 0), y, 64, 42, '#00000000', 21)
            parts.append({**place, 'GuitarNote': {'guitarString': string + 1, 'height': heights[lowest + fret]}})
    return {'name': 'fingerboard', 'Box': {'size': [1100, 270]}, 'GuitarNoteHighlighter': {'activeNote': '#7CF58B'},
            'RoundedBox': {'color': '#8A5230', 'lowerColor': '#5E3520', 'cornerRadius': 22, 'shadowColor': '#1D2B5360'}, 'children': parts}


def pads(name, texts, size, look=lambda number: {}):
    return {'name': name, 'Box': {'size': [1100, 510]}, 'children': [
        {'name': f'{name}{number}', 'Box': {'position': [-420 + 280 * (number % 4), 174 - 174 * (number // 4)], 'size': [260, 158]},
         'RoundedBox': {'color': '#DCD0FA', 'cornerRadius': 36, 'borderWidth': 5, 'borderColor': '#FFFFFF', 'shadowColor': '#1D2B5360'}, **look(number),
         'Button': {'isSilent': True, 'takesEachFinger': True, 'squash': .12, 'onPress': f'ButtonGrid.ButtonPressed({number})', 'onRelease': f'ButtonGrid.ButtonReleased({number})'},
         'children': [{'name': 'label', 'Box': FILLS, 'NoteNameText': {}, **label(text, size)}]} for number, text in enumerate(texts)]}


def chord_grid():
    """Twelve pads for notes, and twelve for chords to be shown in their place."""
    notes = pads('note', [f'{{piano_note_{spelling.split()[0].lower()}}}' for spelling in SPELLINGS], 84,
                 lambda number: {'NoteColor': {'note': number}})
    return {'name': 'pads', 'Box': {'size': [1100, 510]}, 'ButtonGrid': {},
            'children': [notes, {**pads('chord', ['{piano_note_c}' + chord for chord in CHORDS], 56), 'active': False}]}


def plate(instrument):
    """From which the child drags it to a musician."""
    drag = {'onlyDragOnMouseOver': True, 'dropItemOntoCharacter': True}
    item = {'template': f'templates/musicians/items/{instrument}.json', 'SpriteRenderer': {'sortingOrder': 2}, 'BoxCollider': {'size': [2, 2]},
            'DragObjectScript': drag, 'Button': {'sound': 'sounds/drag.ogg', 'squash': -.35}}
    return {'name': 'plate', 'SpriteRenderer': {'picture': 'pictures/band/plate.svg'}, 'children': [item]}


if __name__ == '__main__':
    pictures()
    for name, template in (('Keyboard', keyboard()), ('Fingerboard', fingerboard()), ('ChordGrid', chord_grid())):
        keep(f'templates/band/{name}', write(template))
    for name in ITEMS:
        keep(f'templates/band/plates/{name}', write(plate(name)))

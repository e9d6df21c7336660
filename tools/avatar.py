#!/usr/bin/python3
"""Draws the parts of the avatar builder's faces, assets/pictures/avatar/, and writes its scene.

A face is drawn around (0, 0) with y downwards. Of a pair only the left one is drawn, around its own middle.
"""
import json

import made
from svg import ROOT, ellipse, line, path, save

INK, WHITE, LIP, TONGUE, SHADE = '#3A2A48', '#FFFFFF', '#8E2F45', '#FF8A9B', '#7A3B22'


def head(skin, shade, outline):
    ears = ''.join(ellipse(x, 30, 42, 52, shade) + ellipse(x, 30, 26, 34, skin) for x in (-232, 232))
    shirt = path('M-190 380Q-180 272 0 268Q180 272 190 380Z', '#4FA8F0')
    return shirt + ellipse(0, 250, 66, 66, shade) + ears + path(outline, skin, stroke=shade, stroke_width=8)


def eye(rx, ry, more=''):
    return ellipse(0, 0, rx, ry, WHITE, stroke=INK, stroke_width=6) + more


def eyeball(colour):
    return ellipse(0, 0, 27, 27, colour) + ellipse(0, 0, 15, 15, '#1E1630') + ellipse(-8, -10, 7, 7, WHITE)


def dots(places, radius, colour):
    return ''.join(ellipse(x, y, radius, radius, colour) for x, y in places)


ROUND = 'M-230 10C-230-300 230-300 230 10C230 330-230 330-230 10Z'
SQUARE = 'M-226-40Q-226-222 0-222Q226-222 226-40V110Q226 250 60 250H-60Q-226 250-226 110Z'
POINTED = 'M-228-20C-228-290 228-290 228-20Q228 200 0 268Q-228 200-228-20Z'
CAP = 'M-238 0C-270-340 270-340 238 0'
CURLS = [(-226, -60), (-206, -140), (-156, -200), (-82, -234), (0, -244), (82, -234), (156, -200), (206, -140), (226, -60)]
GRIN = path('M-84-28Q0-12 84-28Q72 54 0 54Q-72 54-84-28Z', LIP)

# name: (fields of the AvatarCreator, middle, size, variants), in the order of its categories
PARTS = {
    'head': (['heads'], (0, 0), (580, 760), [
        head('#F2BC8D', '#D99A66', ROUND), head('#A86B42', '#87502C', SQUARE), head('#FFDDC2', '#EBB592', POINTED),
        head('#8A5636', '#6B3E23', ROUND), head('#DDA66E', '#BF8449', POINTED), head('#9FE0A4', '#69BD78', SQUARE)]),
    'mouth': (['mouths'], (0, 160), (200, 130), [
        GRIN + ellipse(0, 36, 36, 16, TONGUE) + path('M-56-23Q0-14 56-23L50-2Q0 6-50-2Z', WHITE),
        line('M-74-14Q0 56 74-14', LIP, 14),
        ellipse(0, 8, 34, 42, LIP) + ellipse(0, 30, 20, 14, TONGUE),
        path('M-26 8V30C-26 68 34 68 34 30V6Z', TONGUE) + line('M-72-14Q0 34 72-14', LIP, 14),
        GRIN + path('M-30-20H-3V14H-30ZM3-20H30V14H3Z', WHITE)]),
    'nose': (['nose'], (0, 72), (120, 100), [
        line('M-24 6Q0 34 24 6', SHADE, 10), line('M4-34L-22 20Q-4 32 16 24', SHADE, 9),
        ellipse(0, 0, 38, 38, '#F0444E') + ellipse(-12, -14, 10, 8, '#FFC4C4'),
        ellipse(0, 4, 46, 32, '#FF9FB4') + dots([(-16, 4), (16, 4)], 9, LIP),
        path('M-32-14Q0-30 32-14Q22 22 0 26Q-22 22-32-14Z', INK)]),
    'eyes': (['eyesL', 'eyesR'], (-92, -2), (150, 150), [
        eye(46, 50), eye(54, 36), eye(46, 48, line('M-38-28L-58-42M-22-42L-34-62M-2-48L-6-68', INK, 6)), eye(38, 58),
        eye(42, 42, line('M-62 0a62 62 0 1 0 124 0a62 62 0 1 0-124 0', '#E0457B', 11))]),
    'eyeballs': (['eyeballsL', 'eyeballsR'], (-88, 2), (60, 60), [
        eyeball(colour) for colour in ('#8A5222', '#3C96E8', '#3DAE62', '#9B6BE8', '#F0A322')]),
    'cheeks': (['cheeksL', 'cheeksR'], (-148, 96), (90, 80), [
        ellipse(0, 0, 38, 26, '#FF8F96'), dots([(-20, -8), (2, -16), (22, -4), (-8, 12), (14, 16)], 5, SHADE),
        path('M0 30C-62-10-22-46 0-16C22-46 62-10 0 30Z', '#F0567E'),
        path('M0-34L10-12L34-10L16 7L21 31L0 19L-21 31L-16 7L-34-10L-10-12Z', '#FFC531'),
        line('M34-8L-36-24M34 2H-38M34 12L-34 28', INK, 5)]),
    'hair': (['hair'], (0, 0), (680, 720), [
        path(CAP + 'Q200-90 120-160Q-20-96-170-126Q-220-80-238 0Z', '#6B3F22'),
        dots(CURLS, 66, '#2E2230') + ellipse(0, -190, 170, 62, '#2E2230'),
        dots([(-256, -160), (256, -160)], 76, '#E8742C') + dots([(-206, -142), (206, -142)], 42, '#4FC7B0')
        + path(CAP + 'Q190-130 0-170Q-190-130-238 0Z', '#E8742C'),
        path('M-236-20L-270-170L-196-170L-196-276L-110-240L-70-338L0-262L76-338L112-240L200-276L196-170L270-170L236-20'
             'Q190-150 0-140Q-190-150-236-20Z', '#7F63E0'),
        path('M-270 230C-350-420 350-420 270 230Q224 250 200 210Q240 0 170-128H-170Q-240 0-200 210Q-224 250-270 230Z', '#F7CB4D')]),
    'eyebrows': (['eyebrowsL', 'eyebrowsR'], (-94, -84), (120, 70), [
        line('M-40 8Q0-18 38 4', INK, 11), line('M-38 0H38', INK, 22), line('M-40-14L38 12', INK, 13),
        line('M-40 12Q0 8 36-16', INK, 11), line('M-42 6L-22-10L0 6L22-10L42 6', '#E8742C', 11)]),
}
SIGN_VARIANTS = {'nose': 2, 'eyes': 2, 'eyeballs': 1, 'cheeks': 2, 'hair': 2}    # those that are known by themselves


def image(name, picture, size, position=(0, 0), **more):
    return {'name': name, 'Box': {'position': position, 'size': size},
            'Image': {'picture': f'pictures/avatar/{picture}.svg', 'takesHits': False}, **more}


def draw_parts():
    """Gives the face's objects, and the lists of them that the AvatarCreator takes."""
    objects, lists = [], {}
    for name, (fields, (x, y), (width, height), variants) in PARTS.items():
        for number, body in enumerate(variants):
            save(f'avatar/{name}{number}', (-width / 2, -height / 2, width, height), body)
            for field, side in zip(fields, (1, -1)):
                objects.append(image(f'{field}{number}', f'{name}{number}', [width, height], [x * side, -y],
                                     scale=[side, 1, 1], active=False))
                lists.setdefault(field, []).append(f'./{field}{number}')
    return objects, lists


def sign(name):
    fields, _, size, _ = PARTS[name]
    sides, room = ([(-70, 1), (70, -1)], 130) if len(fields) == 2 else ([(0, 1)], 250)
    fitted = [round(length * room / max(size)) for length in size]
    wearer = [image('wearer', 'head0', [201, 264])] if name == 'hair' else []
    return {'name': f'{name}Sign', 'active': False, 'Box': {'position': [0, 60]},
            'AudioSource': {'clip': f'speech/avatar/{name}.ogg', 'group': 'Speech', 'playWhenShown': True},
            'Reminder': {'onWaited': 'AudioSource.play'}, 'children': wearer + [image('picture', f'{name}{SIGN_VARIANTS.get(name, 0)}', fitted, [x, 0], scale=[side, 1, 1])
                                  for x, side in sides]}


def card(name, position, size, colours, children):
    return {'name': name, 'Box': {'position': position, 'size': size}, 'children': children,
            'RoundedBox': {'cornerRadius': 64, 'color': colours[0], 'lowerColor': colours[1], 'borderWidth': 12,
                           'borderColor': WHITE, 'shadowColor': '#1D2B5340'}}


def arrows(what, x, y, calls, **more):
    return [{'template': 'templates/ArrowButton.json', 'name': name + what, 'scale': [1.35 * side, 1.35, 1],
             'Box': {'position': [x * side, y]}, 'Button': {'onClick': [f'face:AvatarCreator.Cycle{what}({forward})', *calls]}, **more}
            for name, side, forward in (('previous', -1, 'false'), ('next', 1, 'true'))]


def scene():
    parts, lists = draw_parts()
    bounce = 'Animator.playFromStart(bounce)'
    face = {'name': 'face', 'Box': {'position': [0, -28]}, 'children': parts,
            'AvatarCreator': {**lists, 'categoryIndicator': 'categoryName', 'categorySigns': [f'{name}Sign' for name in PARTS]},
            'Animator': {'animations': 'animations/avatar.json'}}
    green = {'color': '#4CCB78', 'lowerColor': '#2AA558'}
    mirror = card('mirror', [290, 0], [860, 840], ('#D8F1FF', '#FFE3F0'),
                  [face, *arrows('Item', 430, -40, ['face:' + bounce], RoundedBox=green, AudioSource={'clip': 'sounds/pop.ogg'})])
    label = {'name': 'categoryName', 'Box': {'position': [0, -130], 'size': [380, 90]},
             'Label': {'isBold': True, 'color': '#3A2A68', 'wraps': False, 'fitsBox': True, 'largestSize': 68}}
    chooser = card('category', [-540, 20], [440, 500], ('#FFFDF4', '#FFE9B8'),
                   [*map(sign, PARTS), label, *arrows('Category', 110, -280, [])])
    return {'objects': [
        {'name': 'Main Camera', 'Camera': {'size': 5.4, 'background': '#BFE6FB'}},
        {'name': 'Screen', 'Canvas': {}, 'children': [
            {'template': 'templates/backdrops/Notes.json'}, mirror, chooser,
            {'name': 'safe', 'SafeArea': {}, 'children': [{'template': 'templates/WayBack.json'}]}]}]}


if __name__ == '__main__':
    made.save(f'{ROOT}/assets/scenes/AvatarBuilder.json', json.dumps(scene()).replace('{"name"', '\n{"name"').replace(' \n', '\n'))

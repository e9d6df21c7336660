#!/usr/bin/python3
"""Makes the band composer: its two scenes, its musicians' templates, the tune with which it opens, and the
pictures in pictures/composer/ that aren't of the picture set."""
import colorsys
import json
import math
from pathlib import Path

from bandstand import FILLS, INK, label, picture, stage
from instruments import box as slab
from musicians import ITEMS, keep
from rigs import ASSETS, write
from svg import ellipse, line, linear, path, save

MASCOTS = ('wobbin', 'zorbek', 'pirla', 'gondu')  # by type
PLACES = (-630, -210, 210, 630)
FLOOR = -230
BACKGROUNDS = ('band/stage-day', 'band/stage-night', 'band/stage-sunset', 'band/stage-snow')
# With the note of the keyboard's middle C.
INSTRUMENTS = {'AcousticGrandPiano': 60, 'Marimba': 60, 'Flute': 72, 'Trumpet': 60, 'Violin': 60, 'AcousticGuitarNylon': 48,
               'ElectricBassPick': 36, 'Drums': 36, 'Clap': 60}
FIRST_INSTRUMENTS = ('Marimba', 'AcousticGuitarNylon', 'Flute', 'ElectricBassPick')
NOTES = 'C C♯ D D♯ E F F♯ G G♯ A A♯ B'.split()
BOARD_DRUMS = ((36, 'composer/bass-drum'), (38, 'band/snare'), (42, 'composer/hi-hat'), (39, 'band/Clap'), (49, 'composer/cymbal'), (50, 'band/bongo'))
SET_DRUMS = ((42, 'composer/hi-hat'), (38, 'band/snare'), (36, 'composer/bass-drum'), (45, 'band/bongo'), (43, 'composer/long-drum'), (49, 'composer/cymbal'))
COVERS = ('bird', 'cat', 'frog', 'owl', 'whale', 'fox', 'bee', 'lion', 'penguin', 'ladybird', 'panda')
GOLD, GREEN, RED, BLUE = '#FFC531', '#2FB85A', '#FB4D74', '#3AA8F0'
CARD = {'color': '#FFFDF4', 'lowerColor': '#FFF0CC', 'cornerRadius': 44, 'borderWidth': 8, 'borderColor': GOLD}
CASE = {'color': '#5B48A8', 'lowerColor': '#2B2352', 'cornerRadius': 36}
TOP_LEFT, TOP_RIGHT, BOTTOM, BOTTOM_LEFT = (0, 1), (1, 1), (.5, 0), (0, 0)


def pictures():
    stage('stage-sunset', ('#ff8f6b', '#ffe7a3'), ('#e8a05c', '#c9764a'), ('#9b7bf0', '#6446c2'), is_night=False)
    stage('stage-snow', ('#1f4e8c', '#8fd3f0'), ('#dcefff', '#ffffff'), ('#4fcf8a', '#1f8f5a'), is_night=True)
    stand = line('M60 50V112M60 96L38 116M60 96L82 116', '#7b84a0', 6)
    save('composer/cymbal', (0, 0, 120, 120), stand + '<g transform="rotate(-14 60 42)">' + ellipse(60, 46, 56, 15, '#e09a12')
         + ellipse(60, 42, 56, 14, '#ffc531') + ellipse(60, 36, 15, 9, '#ffe08a') + '</g>')
    save('composer/hi-hat', (0, 0, 120, 120), stand + line('M60 8V50', '#7b84a0', 5) + path('M12 48H108Q60 76 12 48Z', '#e09a12')
         + path('M12 42H108Q60 10 12 42Z', '#ffc531'))
    save('composer/bass-drum', (0, 0, 120, 120), line('M34 92L20 114M86 92L100 114', '#7b84a0', 7) + ellipse(60, 58, 52, 52, '#fb4d74')
         + ellipse(60, 58, 42, 42, '#fff6e0') + ellipse(60, 58, 14, 14, '#ffc531'))
    save('composer/spotlight', (0, 0, 440, 720), path('M170 0H270L430 665H10Z', 'url(#beam)') + ellipse(220, 665, 210, 50, '#fff3b0', opacity=.85),
         linear('beam', (0, '#fff6c9', 0), (1, '#fff6c9', .6)))
    save('composer/nobody', (0, 0, 100, 100), path('M20 92V48a30 36 0 0 1 60 0V92Z', '#e3dcf0'))
    save('composer/record', (0, 0, 100, 100), ellipse(50, 50, 36, 36, '#fff'))
    save('composer/up', (0, 0, 100, 100), line('M20 66L50 34L80 66', '#fff', 20))
    save('composer/down', (0, 0, 100, 100), line('M20 34L50 66L80 34', '#fff', 20))
    for name, lit in (('drum-grid', (0, 2, 4, 6, 8)), ('note-grid', (6, 4, 2))):
        cells = (slab(4 + 38 * (i % 3), 4 + 38 * (i // 3), 34, 34, hue(i * 1.3, .58).lower() if i in lit else '#ddd6f3', 9) for i in range(9))
        save(f'composer/{name}', (0, 0, 118, 118), ''.join(cells))


def hue(twelfths, lightness=.72):
    return '#%02X%02X%02X' % tuple(round(255 * part) for part in colorsys.hls_to_rgb(twelfths / 12, lightness, .95))


# What all panels are made of.

def at(x, y, width, height=None, anchor=(.5, .5)):
    anchors = {} if anchor == (.5, .5) else {'anchorMin': anchor, 'anchorMax': anchor}
    return {'Box': {**anchors, 'position': [x, y], 'size': [width, height or width]}}


def icon(file, place, name='icon', **more):
    return {'name': name, **place, **picture(file, **more)}


def text(name, words, size, place, colour=INK, key=None, **more):
    translated = {'KelvaroLocalizedText': {'translationKey': f'composer_{key}'}} if key else {}
    return {'name': name, **place, **label(words, size, colour, **more), **translated}


def button(name, file, place, calls, colour='#FFFFFF', ink='#FFFFFF', children=(), **more):
    """Round, and as large as its place."""
    size = place['Box']['size'][1]
    made = {'template': 'templates/RoundButton.json', 'name': name, **place, 'RoundedBox': {'cornerRadius': size / 2, 'color': colour},
            'Button': {'onClick': calls}, 'set': {'icon:Box.size': [-round(size * .32)] * 2, 'Ring:FocusRing.cornerRadius': size / 2 + 8}, **more}
    made['set'].update({'icon:Image.picture': f'pictures/{file}.svg', 'icon:Image.color': ink} if file else {'icon.active': False})
    return {**made, 'children': list(children)} if children else made


def ring(name='on', radius=70, colour=GOLD):
    return {'name': name, 'active': False, 'Box': {**FILLS, 'size': [18, 18]},
            'RoundedBox': {'isFilled': False, 'cornerRadius': radius, 'borderWidth': 10, 'borderColor': colour, 'takesHits': False}}


def done(place, call='StagePanels.closePanels'):
    return button('done', 'ui/sign-tick', place, call, GREEN, WayBack={})


def slider(name, place, volume_nr=-1):
    return {'template': 'templates/forms/SliderRow.json', 'name': name, **place, 'set': {
        'Caption:Label.horizontal': 'Center', 'Caption:Label.isBold': True, 'Caption:Label.color': INK, 'Slider:Box.position': [0, -24], 'Slider:Box.size': [0, 88],
        'Slider/Way:Box.size': [-64, -68], 'Slider/Way/Handle:Box.size': [60, 60], 'Slider/Way/Handle:RoundedBox.cornerRadius': 30},
            'PerformSlider': {'player': 'player', 'volumeNr': volume_nr, 'slider': './Slider', 'text': './Caption'}}


def tempo(x, y, width, anchor=(.5, .5)):
    return [icon('animals/turtle', at(x - width / 2 - 44, y, 84, anchor=anchor), 'slow'), slider('tempo', at(x, y + 10, width, 112, anchor)),
            icon('animals/rabbit', at(x + width / 2 + 44, y, 84, anchor=anchor), 'fast')]


def face(position, place):
    return {**icon('composer/nobody', place, f'face{position}'),
            'MusicianIcon': {'kelvaromal': 'stage', 'position': position, 'faces': [f'pictures/mascots/{name}.svg' for name in MASCOTS]}}


def panel(name, width, height, look, children):
    """Stands on the screen's lower edge."""
    return {'name': name, 'active': False, 'Box': {'anchorMin': BOTTOM, 'anchorMax': BOTTOM, 'pivot': BOTTOM, 'position': [0, 14], 'size': [width, height]},
            'RoundedBox': look, 'children': children}


def dialog(name, file, words, confirm=None, cancel=None, has_cancel=True, key=None, **more):
    answers = [button('no', 'ui/sign-cross', at(-130, -170, 140), [], RED)] * has_cancel + [button('yes', 'ui/sign-tick', at(130 * has_cancel, -170, 140), [], GREEN)]
    card = {'name': 'card', **at(0, 0, 1000, 580), 'RoundedBox': CARD, 'children': [
        icon(file, at(0, 180, 140)), text('words', words, 46, at(0, 10, 880, 180), key=key, wraps=True), *answers]}
    answered = {'confirm': './card/yes', 'cancel': './card/no' if has_cancel else './card/yes', 'onConfirmed': confirm or [], 'onCancelled': cancel or []}
    return {'name': name, 'active': False, 'Box': FILLS, 'Image': {'color': '#1F274099'}, 'Dialog': answered, **more, 'children': [card]}


def voice(name):
    return {'Spoken': {'speech': f'speech/composer/{name}.ogg', 'isSaidWhenShown': True}}


# Around the stage.

def top_bar():
    hidden = {'active': False, 'Box': {'size': [6, 14]}}
    bar = {'name': 'loopBar', 'Box': {'anchorMin': TOP_LEFT, 'anchorMax': TOP_RIGHT, 'position': [-75, -98], 'size': [-1130, 104]},
           'RoundedBox': {**CASE, 'cornerRadius': 26, 'borderWidth': 5, 'borderColor': '#FFFFFF'},
           'LoopBar': {'kelvaromal': 'stage', 'timerFillImage': './track/fill', 'loopText': './page', 'notePrefab': './track/note', 'beatPrefab': './track/beat'},
           'children': [
               {'name': 'track', 'Box': {**FILLS, 'position': [-46, 0], 'size': [-136, -24]}, 'children': [
                   {'name': 'fill', 'Box': FILLS, 'Image': {'color': '#FFFFFF38', 'type': 'Filled', 'fillFrom': 'Left', 'takesHits': False}},
                   {'name': 'beat', 'active': False, 'Box': {'size': [3, 80]}, 'Image': {'color': '#FFFFFF40', 'takesHits': False}},
                   {'name': 'note', **hidden, 'RoundedBox': {'cornerRadius': 7, 'takesHits': False}}]},
               text('page', '1/1', 42, at(-60, 0, 100, 60, (1, .5)), '#FFFFFF')]}
    return [{'template': 'templates/WayBack.json'},
            button('play', 'ui/sign-play', at(258, -98, 128, anchor=TOP_LEFT), 'KelvaroPerformPlayer.startStopPlaying', GREEN),
            button('record', 'composer/record', at(402, -98, 128, anchor=TOP_LEFT), 'KelvaroPerformPlayer.startStopRecording', RED), bar,
            button('takeBack', 'ui/sign-undo', at(-548, -98, 116, anchor=TOP_RIGHT), 'Kelvaromal.takeBack', BLUE, CanvasGroup={}),
            button('metronome', 'band/metronome', at(-398, -98, 116, anchor=TOP_RIGHT), 'KelvaroPerformPlayer.enableMetronome', children=[ring(colour=GREEN)]),
            button('newTune', 'ui/sign-plus', at(-248, -98, 116, anchor=TOP_RIGHT), 'askNew:SceneObject.show', BLUE),
            button('tunes', 'composer/folder', at(-98, -98, 116, anchor=TOP_RIGHT), 'PerformFiles.openSaveLoadScreen'),
            {'name': 'titlePlate', 'active': False, **at(0, -186, 560, 56, (.5, 1)), 'RoundedBox': {'color': '#FFFFFFD0', 'cornerRadius': 28, 'takesHits': False},
             'children': [text('songTitle', '', 36, at(0, 0, 520, 52), fitsBox=True, largestSize=36)]}]


def place_buttons(position):
    choices = [{**button(f'add{position}-{name}', f'mascots/{name}', at(-78 + 156 * (kind % 2), 78 - 156 * (kind // 2), 144), '.:KelvaroButtonNewCharacter.OnClick'),
                'CanvasGroup': {}, 'KelvaroButtonNewCharacter': {'panels': 'panels', 'charNr': kind, 'charOrder': position}} for kind, name in enumerate(MASCOTS)]
    return [{'name': f'choose{position}', 'active': False, **at(PLACES[position], -40, 340), 'children': choices,
             'RoundedBox': {'color': '#FFFFFF60', 'cornerRadius': 80, 'borderWidth': 5, 'borderColor': '#FFFFFFC0'}},
            button(f'remove{position}', 'ui/sign-cross', at(PLACES[position], FLOOR - 62, 84), f'Kelvaromal.removeSelectedCharacterNew({position})', ink=RED, active=False)]


def band_menu():
    def tool(name, slot, file, call, badge=None):
        children = [icon(badge, at(42, -38, 80), 'badge')] if badge else []
        return button(name, file, at(-510 + 170 * slot, 0, 148), call, children=children)

    return {'name': 'bandMenu', **at(0, 100, 1220, 176, BOTTOM), 'RoundedBox': {**CASE, 'cornerRadius': 88}, 'children': [
        tool('pianoButton', 0, 'instruments/keyboard', 'StagePanels.openLiveInstrument'),
        tool('drumsButton', 0, 'band/Drums', 'StagePanels.openLiveInstrument'),
        tool('beats', 1, 'composer/drum-grid', 'StagePanels.open(drumBoard/panel)', 'instruments/drum'),
        tool('notes', 2, 'composer/note-grid', 'StagePanels.openNoteBoard', 'menu/musical-notes'),
        tool('instruments', 3, 'instruments/trumpet', 'StagePanels.showCircleMenuSelection'),
        tool('dress', 4, 'composer/shirt', 'StagePanels.showBandCustomize'),
        tool('backdrop', 5, 'composer/backdrop', 'StagePanels.open(backdrops)'),
        tool('mix', 6, 'composer/mixer', 'StagePanels.open(mixer)'), *sharing_buttons()]}


def sharing_buttons():
    """At the screen's sides, and seen with the band menu."""
    peers = {'name': 'peers', **at(52, 52, 60), 'RoundedBox': {'color': GREEN, 'cornerRadius': 30, 'takesHits': False},
             'children': [text('peerCount', '0', 38, {'Box': FILLS}, '#FFFFFF')]}
    return [button('explore', 'menu/globe', at(-760, 0, 148), 'PerformGallery.explore'),
            button('together', 'ui/family', at(760, 0, 148), 'TogetherPanel.open', children=[ring('sharingMark', 83, GREEN), peers])]


def together_panel():
    def way(name, x, file, words, call, colour):
        return button(name, file, at(x, 30, 170), f'TogetherPanel.{call}', colour, children=[text('caption', words, 32, at(0, -124, 270, 50), key=name)])

    return {**panel('togetherPanel', 1380, 310, CARD, [
        way('shareStage', -520, 'composer/antenna', 'Share my stage', 'startNewFibCollaborate', hue(7, .88)),
        way('joinStage', -240, 'composer/door', 'Join the stage', 'joinFibCollaborate', hue(4, .88)),
        way('jam', 40, 'menu/party', 'Group jam', 'sharePlayStartSharing', hue(10, .88)),
        way('stopSharing', 320, 'ui/sign-stop', 'Stop sharing', 'stopSharing', RED), done(at(570, 0, 140))]), **voice('together')}


def gallery_panel():
    """Covers the screen, so that nothing of another child's tune is changed."""
    def call(operation):
        return f'PerformGallery.{operation}'

    head = {'Box': {'anchorMin': TOP_LEFT, 'anchorMax': TOP_RIGHT, 'position': [78, -98], 'size': [-204, 150]}, 'RoundedBox': {**CASE, 'cornerRadius': 60}}
    number = {'template': 'templates/forms/TextField.json', 'name': 'tuneNumber', **at(-200, 2, 200, 176), 'set': {
        'Field:InputField.content': 'Digits', 'Field:InputField.characterLimit': 4, 'Field:InputField.onSubmitted': call('changeSceneTo'),
        'Field/Window/Text:FieldText.fontSize': 52, 'Field/Window/Text:FieldText.horizontal': 'Center'}}
    statuses = (('pending', 'composer/hourglass'), ('published', 'menu/globe'), ('rejected', 'menu/trash'))
    tabs = [button(name, file, at(-440 + 170 * index, 18, 96), call(f'changeExploreStatus({index})'),
                   children=[ring(colour=GREEN), text('caption', name.capitalize(), 28, at(0, -70, 160, 36), '#FFFFFF', name)]) for index, (name, file) in enumerate(statuses)]
    verdicts = [button(name, file, at(x, 18, 96), call(f'{name}Beat'), colour, children=[text('caption', name.capitalize(), 28, at(0, -70, 160, 36), '#FFFFFF', name)])
                for name, file, x, colour in (('reject', 'ui/sign-cross', 270, RED), ('publish', 'ui/sign-tick', 440, GREEN))]
    pages = [button(name, f'ui/sign-{way}', at(x, 18, 96), call(operation), BLUE, children=[text('caption', step, 28, at(0, -70, 160, 36), '#FFFFFF')])
             for name, way, x, step, operation in (('previousPage', 'back', -680, '-10', 'goToPrevPage'), ('nextPage', 'next', 680, '+10', 'goToNextPage'))]
    review = {'name': 'review', 'active': False, **head, 'children': tabs + verdicts + pages}
    bar = {**panel('bar', 1120, 220, CARD, [
        button('previousTune', 'ui/sign-back', at(-420, 0, 160), call('changeScene(-1)'), BLUE), number,
        button('nextTune', 'ui/sign-next', at(20, 0, 160), call('changeScene(1)'), BLUE),
        button('cheer', 'menu/heart', at(270, 0, 160), call('cheerForScene(true)'), '#FFE3EA'), text('likes', '', 56, at(450, 0, 170, 80), fitsBox=True, largestSize=56)]), 'active': True}
    sign = {'name': 'gallerySign', **head,
            'children': [icon('menu/globe', at(-380, 0, 110)), text('title', 'Tune gallery', 76, at(-20, 0, 560, 110), '#FFFFFF', 'title_gallery')]}
    fetching = {'name': 'fetching', 'active': False, **at(0, 60, 260), 'RoundedBox': {**CARD, 'cornerRadius': 130},
                'children': [icon('menu/globe', at(0, 0, 120)), {'template': 'templates/forms/Spinner.json', **at(0, 0, 200)}]}
    applause = {'template': 'templates/Confetti.json', 'name': 'applause', 'ParticleEffect': {'loops': False, 'playsAtStart': False, 'duration': 1}}
    return {'name': 'galleryPanel', 'active': False, 'Box': FILLS, 'Image': {'color': '#00000000'}, 'children': [
        {'name': 'galleryControls', 'Box': FILLS, 'CanvasGroup': {}, 'children': [sign, bar, review]}, fetching, applause,
        {'template': 'templates/WayBack.json', 'Button': {'onClick': call('stopExploring')}}]}


def sharing():
    return [{'name': 'company', 'GroupActivity': {}, 'KelvaroPerformSharePlay': {}, 'KelvaroPerformCollaborate': {'files': 'files'}, 'StageMessages': {'files': 'files'},
             'TogetherPanel': {'panels': 'panels', 'panel': 'togetherPanel', 'stopButton': 'stopSharing', 'askToJoin': 'askJoin', 'sharingMark': 'sharingMark',
                               'sharedColor': GREEN, 'aloneColor': '#9AA0B4', 'peerCount': 'peerCount'}},
            {'name': 'gallery', 'KelvaroUserSong': {}, 'AudioSource': {'clip': 'sounds/sparkle.ogg'}, 'PerformGallery': {
                'files': 'files', 'together': 'company', 'loadedSong': '.', 'panel': 'galleryPanel', 'controls': 'galleryControls', 'showAnimator': 'fetching',
                'fibExploreButton': 'review', 'statusMarks': ['pending/on', 'published/on', 'rejected/on'], 'numberBox': 'tuneNumber/Field', 'likes': 'likes',
                'onCheered': ['applause:ParticleEffect.play', '.:AudioSource.play']}}]


def circle_menu():
    turns = (2 * math.pi * index / len(INSTRUMENTS) for index in range(len(INSTRUMENTS)))
    items = [button(f'take{name}', f'band/{name}', at(round(240 * math.sin(turn)), round(240 * math.cos(turn)), 152), 'StagePanels.chooseInstrument(.)',
                    ItemScript={'instrumentName': name, 'instrumentNr': ITEMS[name], 'pianoInstrumentOffset': offset})
             for (name, offset), turn in zip(INSTRUMENTS.items(), turns)]
    halo = {'isFilled': False, 'cornerRadius': 265, 'borderWidth': 50, 'borderColor': GOLD, 'takesHits': False}
    return {'name': 'circleMenu', 'active': False, 'Box': FILLS, 'Image': {'color': '#241A5240'}, 'WayBack': {},
            'Button': {'squash': 0, 'takesFocus': False, 'onClick': 'StagePanels.hideCircleMenuSelection'},
            'children': [{'name': 'ring', **at(0, -20, 530), 'RoundedBox': halo, 'children': items}]}


# The panels.

def instrument_panel():
    pads = [{'name': f'drum{note}', **at(-670 + 268 * index, 0, 244, 236), 'RoundedBox': {'color': hue(2 * index, .88), 'lowerColor': hue(2 * index), 'cornerRadius': 44},
             'Button': {'isSilent': True, 'squash': .12, 'onPress': f'StagePanels.hitDrum({note})', 'onRelease': f'StagePanels.releaseDrum({note})'},
             'children': [icon(file, at(0, 0, 180))]} for index, (note, file) in enumerate(SET_DRUMS)]
    left = {'Box': {**FILLS, 'position': [-122, 0], 'size': [-244, 0]}}
    octaves = [part for name, file, call, end, out in (('lower', 'down', 'offSetDown', 0, -1), ('higher', 'up', 'offSetUp', 1, 1))
               for part in (button(name, f'composer/{file}', at(50 * out, 24, 84, anchor=(end, .5)), f'PianoScript.{call}', BLUE),
                            text(f'{name}Note', '', 34, at(50 * out, -52, 90, 50, anchor=(end, .5)), '#FFFFFF'))]
    return panel('instrument', 1896, 280, CASE, [
        {'template': 'templates/band/Keyboard.json', 'Box': {**FILLS, 'position': [-122, 0], 'size': [-444, 0]},
         'PianoScript': {'textLeft': './lowerNote', 'textRight': './higherNote'}, 'children': octaves},
        {'name': 'drumSet', 'active': False, **left, 'children': pads},
        button('wipe', 'menu/sponge', at(-182, 66, 104, anchor=(1, .5)), 'KelvaroPerformPlayer.ResetCharacterRecording'),
        button('demo', 'menu/headphone', at(-66, 66, 104, anchor=(1, .5)), 'KelvaroMalButton.setMidiOnChracter',
               KelvaroMalButton={'kelvaromal': 'stage', 'midiFile': 'songs/twinkle-twinkle.mid.bytes'}),
        done(at(-124, -62, 128, anchor=(1, .5)))])


def dress_panel():
    things = (('Hat', 'hat3'), ('Glasses', 'glasses1'), ('Accessory', 'ornament1'), ('Costume', 'clothes2'))
    return panel('dressUp', 1100, 220, CARD, [
        {'name': thing.lower(), **at(-420 + 205 * index, 0, 170), 'RoundedBox': {'color': hue(3 * index + 1, .88), 'cornerRadius': 85},
         'Button': {'sound': 'sounds/sparkle.ogg', 'onClick': f'Kelvaromal.change{thing}(1)'}, 'children': [icon(f'outfits/{file}', at(0, 0, 124))]}
        for index, (thing, file) in enumerate(things)] + [done(at(430, 0, 140))])


def backdrop_panel():
    return panel('backdrops', 720, 220, CARD, [button('previous', 'ui/sign-back', at(-230, 0, 160), 'Kelvaromal.previousBackground', BLUE),
                                               done(at(0, 0, 160), 'StagePanels.selectBackground'),
                                               button('next', 'ui/sign-next', at(230, 0, 160), 'Kelvaromal.nextBackground', BLUE)])


def mixer_panel():
    """Each musician's slider is below that musician."""
    volumes = [part for position, x in enumerate(PLACES)
               for part in (face(position, at(x - 160, 62, 90)), slider(f'volume{position}', at(x + 40, 72, 310, 112), position))]
    return panel('mixer', 1760, 290, CARD, volumes + [
        icon('instruments/drum', at(-790, -66, 84), 'drums'), slider('volume4', at(-590, -56, 310, 112), 4), *tempo(20, -66, 620),
        button('reset', 'ui/sign-again', at(590, -62, 112), 'KelvaroPerformPlayer.setDefaultTempo', BLUE), done(at(760, -62, 128))])


def board(name, heads, row_height, fields, tools, more=()):
    count, top = len(heads), -44
    rows = [{'name': f'row{row}', 'Box': {'anchorMin': [0, 1 - (row + 1) / count], 'anchorMax': [1, 1 - row / count], 'size': [0, -10]},
             'Row': {'spacing': 10, 'fillsAcross': True, 'padding': [5, 0, 5, 0]}} for row in range(count)]
    timer = {'name': 'timerLine', 'Box': {'anchorMin': [0, 0], 'anchorMax': [0, 1], 'size': [8, 10]}, 'RoundedBox': {'color': GOLD, 'cornerRadius': 4, 'takesHits': False}}
    grid = {'name': 'grid', 'Box': {'anchorMin': TOP_LEFT, 'anchorMax': TOP_RIGHT, 'pivot': [.5, 1], 'position': [58, top], 'size': [-156, count * row_height]}, 'children': rows + [timer]}
    cell = {'name': 'box', 'active': False, 'Box': {'size': [10, 10]}, 'LayoutItem': {'size': [10, 0], 'grow': 1}, 'RoundedBox': {'cornerRadius': 20},
            'KelvaroRhythmNote': {'defaultColour': '#8576C8', 'offBeatColour': '#6F60B4', 'noteText': './text', 'boxNr': './number', 'octUp': './up', 'octDown': './down', 'liveNotes': './live'},
            'children': [icon('ui/note-quaver', at(0, 0, 64), 'live', color='#FFE066'), text('text', '', 40, {'Box': FILLS}),
                         text('number', '', 26, at(0, 22, 60, 34, (.5, 1)), '#FFFFFF'),
                         icon('composer/up', at(0, -20, 36, anchor=(.5, 1)), 'up', color=INK), icon('composer/down', at(0, 20, 36, anchor=BOTTOM), 'down', color=INK)]}

    def foot(x, size=104):
        return at(x, 76, size, anchor=BOTTOM_LEFT)

    def call(operation):
        return f'{name}:KelvaroRhythmBoard.{operation}'

    pages = [button(f'page{page}', None, foot(80 + 112 * page), f'KelvaroPerformPlayer.goToPage({page})', children=[text('number', str(page), 54, {'Box': FILLS})]) for page in range(1, 5)]
    footer = [{'name': 'pagePlate', **at(360, 76, 684, 122, BOTTOM_LEFT), 'RoundedBox': {'color': '#FFFFFF28', 'cornerRadius': 61}},
              button('removePage', 'ui/sign-minus', foot(80), call('removePage'), BLUE), *pages, button('addPage', 'ui/sign-plus', foot(640), call('addPage'), BLUE),
              button('boxes', None, foot(775), call('changeBeats'), '#FFE9A8', children=[icon('composer/note-grid', at(0, 24, 40), 'grid'), text('count', '8', 44, at(0, -20, 90, 50))]),
              {'name': 'tempoPlate', **at(1140, 76, 590, 122, BOTTOM_LEFT), 'RoundedBox': {'color': '#FFFDF4', 'cornerRadius': 61}, 'children': tempo(0, 0, 380)},
              *(button(tool, file, foot(1510 + 124 * index), calls) for index, (tool, file, calls) in enumerate(tools)), done(foot(1806, 124))]
    sides = [{'name': f'head{row}', **at(74, top - row_height * (row + .5), 108, row_height - 10, TOP_LEFT), 'RoundedBox': {'color': '#FFFDF4', 'cornerRadius': 26}, 'children': [head]}
             for row, head in enumerate(heads)]
    script = {'kelvaromal': 'stage', 'top': './panel', 'kelvaroRhythmLines': [f'./panel/grid/row{row}' for row in range(count)], 'kelvaroRhythmNotePrefab': './panel/box',
              'timerLine': './panel/grid/timerLine', 'beatsText': './panel/boxes/count', 'pagesButtons': [f'./panel/page{page}' for page in range(1, 5)],
              'addPageButton': './panel/addPage', 'removePageButton': './panel/removePage', 'sequencerNoteActiveColor': GOLD, **fields}
    return {'name': name, 'Box': FILLS, 'KelvaroRhythmBoard': script, 'children': [panel('panel', 1892, 892, CASE, [cell, *sides, grid, *footer, *more])]}


def drum_board():
    tinsel = [icon(f'winter/{file}', at(x, 0, 76, anchor=(.5, 1)), file) for file, x in (('christmas-tree', -900), ('candy', 58), ('santa', 900))]
    fields = {'drumNotes': [note for note, _ in BOARD_DRUMS], 'onColours': [hue(turn, .68) for turn in (11.5, 1, 1.7, 4, 6, 10.3)], 'christmasifyGOs': ['./panel/season']}
    tools = (('winter', 'weather/snowflake', 'drumBoard:KelvaroRhythmBoard.Christmasify'), ('exportDrums', 'composer/export', 'PerformFiles.generateMidiFilePerc'))
    return board('drumBoard', [icon(file, at(0, 0, 88)) for _, file in BOARD_DRUMS], 116, fields, tools, [{'name': 'season', 'active': False, 'Box': FILLS, 'children': tinsel}])


def note_board():
    keys = [{'name': f'key{number}', **at(-868 + 106 * number, 0, 96, 124), 'RoundedBox': {'color': hue(number), 'cornerRadius': 24},
             'Button': {'onClick': f'NotePalette.setNote({number})'}, 'children': [text('name', f'{{piano_note_{note.lower().replace("♯", "_sharp")}}}', 48, {'Box': FILLS, 'NoteNameText': {}}), ring(radius=32, colour='#FFFFFF')]} for number, note in enumerate(NOTES)]
    switches = (('major', 'weather/sun', 'setMajor'), ('minor', 'weather/moon', 'setMinor'), ('octaveUp', 'composer/up', 'setOctaveUp'),
                ('octaveDown', 'composer/down', 'setOctaveDown'), ('eraser', 'menu/sponge', 'toggleEraser'))
    toggles = [button(name, file, at(420 + 114 * index, 0, 100), f'NotePalette.{call}', ink=INK if 'octave' in name else '#FFFFFF', children=[ring(colour=GREEN)])
               for index, (name, file, call) in enumerate(switches)]
    script = {'player': 'player', 'noteTexts': [f'./key{number}/name' for number in range(12)], 'noteHighlights': [f'./key{number}/on' for number in range(12)],
              **{name: f'./{name}/on' for name, _, _ in switches}}
    palette = {'name': 'palette', **at(0, 222, 1860, 130, BOTTOM), 'NotePalette': script, 'children': keys + toggles}
    tools = (('tidy', 'composer/broom', 'noteBoard:KelvaroRhythmBoard.clearNotesThatAreNotOnBeats'), ('exportNotes', 'composer/export', 'PerformFiles.generateMidiFileChars'))
    return board('noteBoard', [face(position, at(0, 0, 100, 116)) for position in range(4)], 136, {'isSequencer': True, 'palette': './panel/palette'}, tools, [palette])


def files_panel():
    def entry(name, calls, children, **more):
        return {'name': name, 'Box': {'size': [100, 150]}, 'children': [
            {'name': 'load', 'Box': {**FILLS, 'position': [-10, 0], 'size': [-40, -18]}, 'RoundedBox': {'color': '#E9E1FF', 'cornerRadius': 40},
             'Button': {'squash': .02, 'onClick': calls}, 'children': children}], **more}

    def title(words, key=None):
        return text('title', words, 52, {'Box': {**FILLS, 'position': [-62, 0], 'size': [-444, -30]}}, key=key, horizontal='Left', fitsBox=True, largestSize=52)

    left, load = at(80, 0, 100, anchor=(0, .5)), 'PerformFiles.chooseScene(..:KelvaroUserSong)'
    saved = entry('savedTune', load, [icon('menu/disc', left), title('')], active=False,
                  KelvaroUserSong={'songName': './load/title', 'spinner': './upload/spinner', 'songUploaded': './upload/uploaded'})
    saved['children'].append(button('export', 'composer/export', at(-106, 0, 104, anchor=(1, .5)), 'PerformFiles.exportMidiFile(..:KelvaroUserSong)'))
    sent = {'name': 'uploaded', 'active': False, **at(36, -32, 56), 'RoundedBox': {'color': GREEN, 'cornerRadius': 28, 'takesHits': False},
            'children': [icon('ui/sign-tick', at(0, 0, 36))]}
    sending = {'template': 'templates/forms/Spinner.json', 'name': 'spinner', 'active': False, **at(0, 0, 104)}
    saved['children'].append(button('upload', 'menu/globe', at(-230, 0, 104, anchor=(1, .5)), 'PerformGallery.uploadBeat(..:KelvaroUserSong)', children=[sending, sent]))
    ready = entry('readyTune', load, [icon('ui/star', left), title('Twinkle, Twinkle', 'twinkle')], KelvaroUserSong={'resourceAsset': 'songs/composer/twinkle.json'})
    name = {'template': 'templates/forms/TextField.json', 'name': 'tuneName', **at(-150, 364, 940, 176), 'set': {
        'Field:InputField.characterLimit': 30, 'Field:InputField.onSubmitted': 'PerformFiles.saveNewScene', 'Field/Window/Text:FieldText.fontSize': 48}}
    songs = {'template': 'templates/forms/ScrollList.json', 'name': 'songs', **at(0, -82, 1300, 660), 'set': {'View/Rows.children': [ready, saved]}}
    return {**panel('saveLoad', 1380, 892, CARD, [name, button('save', 'composer/save', at(420, 350, 136), 'PerformFiles.saveNewScene', '#FFE08A'), done(at(580, 350, 124)), songs]),
            **voice('tunes')}


def world(background):
    return [{'name': 'Main Camera', 'Camera': {'size': 5.4, 'leastWidth': 19.2, 'background': '#2B2352'}}] + [
        {'name': file.split('/')[1], 'active': index == 0, 'SpriteRenderer': {'picture': f'pictures/{file}.svg', 'sortingOrder': -1}} for index, file in enumerate(background)]


def composer():
    four = range(4)
    notice = {'name': 'notice', 'active': False, **at(0, -300, 1200, 150, (.5, 1)), 'RoundedBox': {**CARD, 'takesHits': False},
              'children': [text('noticeText', '', 42, at(0, 0, 1120, 130), wraps=True)]}
    saved = dialog('saved', 'composer/save', 'Your Zindle Tune is saved!', has_cancel=False, key='saved', **voice('saved'))
    saved['children'].append({'template': 'templates/Confetti.json'})
    canvas = [*top_bar(), *(part for position in four for part in place_buttons(position)), band_menu(), instrument_panel(), dress_panel(), backdrop_panel(),
              mixer_panel(), drum_board(), note_board(), files_panel(), together_panel(), gallery_panel(), circle_menu(), notice, saved,
              dialog('warning', 'menu/question', '', 'PerformFiles.confirmWarning', 'PerformFiles.cancelWarning'),
              dialog('askLoad', 'composer/save', "Your Zindle Tune isn't saved. Open this one in its place?", 'PerformFiles.loadChosen', key='load', **voice('load')),
              dialog('askJoin', 'ui/family', 'Others are playing here. Do you want to join them?', 'TogetherPanel.joinFibCollaborate', key='others_there'),
              dialog('askNew', 'composer/broom', 'Clear the stage for a new tune?', 'StagePanels.beginNewTune', key='new', **voice('new'))]
    return world(BACKGROUNDS) + [
        {'name': 'stage', 'Kelvaromal': {
            'charactersPrefabs': [f'templates/composer/{name}.json' for name in MASCOTS], 'firstInstruments': [f'take{name}' for name in FIRST_INSTRUMENTS],
            'places': [f'./place{position}' for position in four], 'backgrounds': [file.split('/')[1] for file in BACKGROUNDS], 'kelvaroPerform': 'player',
            'kelvaroRhythmBoard': 'drumBoard', 'kelvaroSequencerBoard': 'noteBoard', 'pianoScript': ':PianoScript'},
         'children': [{'name': f'place{position}', 'position': [x / 100, FLOOR / 100]} for position, x in enumerate(PLACES)]},
        {'name': 'player', 'KelvaroPerformPlayer': {'kelvaromal': 'stage', 'playButton': 'play/icon', 'recordingButton': 'record/icon',
                                                    'stopPlayingSprite': 'pictures/ui/sign-stop.svg', 'metronomeOnObjects': ['metronome/on']}},
        {'name': 'panels', 'AudioSource': {'group': 'Speech'}, 'Narrator': {},
         'Spoken': {'speech': 'speech/composer/stage.ogg', 'isSaidWhenShown': True}, 'StagePanels': {
            'kelvaromal': 'stage', 'bandMenu': 'bandMenu', 'pianoGameObject': 'instrument', 'bandInstrumentAccessories': 'dressUp', 'backgroundSelectionUI': 'backdrops',
            'panels': ['instrument', 'dressUp', 'backdrops', 'mixer', 'drumBoard/panel', 'noteBoard/panel', 'saveLoad', 'togetherPanel', 'galleryPanel'],
            'drumSetGO': 'drumSet', 'pianoButton': 'pianoButton', 'drumsButton': 'drumsButton', 'activeCircleMenu': 'circleMenu',
            'newCharacterButtons': [f'choose{position}' for position in four], 'removeCharactersButtons': [f'remove{position}' for position in four],
            'takeBackButton': 'takeBack', 'notificationCanvas': 'notice', 'notificationText': 'noticeText', 'narrator': '.'}},
        {'name': 'files', 'PerformFiles': {
            'kelvaromal': 'stage', 'panels': 'panels', 'saveLoadScreen': 'saveLoad', 'saveSongInputField': 'tuneName/Field', 'saveSongWarningMessage': 'warning',
            'warningCancelButton': 'warning/card/no', 'saveSongSuccessMessage': 'saved', 'warningMessage': 'warning/card/words',
            'kelvaroUserSongPrefab': 'savedTune', 'startingSong': 'readyTune', 'covers': [f'pictures/animals/{name}.svg' for name in COVERS], 'songTitle': 'songTitle', 'askToLoad': 'askLoad'}},
        *sharing(),
        {'name': 'Canvas', 'Canvas': {'sortingOrder': 5}, 'children': canvas + [{'template': 'templates/profile/ParentalGate.json'}]}]


def musician(name, **more):
    return {'template': f'templates/musicians/{name}.json', 'AudioSource': {'clip': f'sounds/boing-{name}.ogg'}, **more}


def entrance():
    band = [musician(name, position=[x / 100, FLOOR / 100], CharacterScript={'currentActiveInstrumentName': instrument},
                     Button={'isSilent': True, 'onClick': ['.:AudioSource.play', './rig:CharacterController2017.playExtraAnimationJump']})
            for name, x, instrument in zip(MASCOTS, PLACES, FIRST_INSTRUMENTS)]
    sign = {'name': 'sign', **at(0, 350, 900, 190), 'RoundedBox': CARD, 'children': [text('title', 'Zindle Tunes', 116, {'Box': FILLS}, key='title')]}
    go = {'template': 'templates/map/GoButton.json', 'name': 'begin', 'scale': .85, 'Box': {'position': [0, -390]},
          'PerformSceneNavigator': {}, 'Button': {'onClick': 'PerformSceneNavigator.createNewScene'}}
    return world(BACKGROUNDS[1:2]) + band + [{'name': 'voice', 'AudioSource': {'clip': 'speech/composer/welcome.ogg', 'group': 'Speech', 'playWhenShown': True}},
                                             {'name': 'Canvas', 'Canvas': {'sortingOrder': 5}, 'children': [sign, go, {'template': 'templates/WayBack.json'}]}]


def first_tune():
    """One place is left free for the child."""
    def clip(instrument, boxes):
        notes = []
        for number, name in enumerate(boxes.split()):
            if name == '-':
                continue
            root = INSTRUMENTS[instrument] + NOTES.index(name.rstrip('M'))
            for key in (root, root + 4, root + 7) if name.endswith('M') else (root,):
                notes += [{'m': key, 'v': 80 * on, 'on': on, 't': 100 * number + 80 * (1 - on), 'n': name, 'c': root} for on in (1, 0)]
        return {'notes': sorted(notes, key=lambda note: note['t']), 'clipInstrument': ''}

    parts = {'Marimba': 'C C G G A A G - F F E E D D C -', 'AcousticGuitarNylon': 'CM - CM - FM - CM - FM - CM - GM - CM -',
             'ElectricBassPick': 'C - E G F A C - F - C E G G C -'}
    marimba, guitar, bass = (clip(*part) for part in parts.items())
    rows = ('x...x...x...x...', '..x...x...x...x.', '.x.x.x.x.x.x.x.x', '................', '................', '................')
    page = [note * (sign == 'x') for (note, _), row in zip(BOARD_DRUMS, rows) for sign in row]
    players = ['Marimba', 'AcousticGuitarNylon', 'Flute', 'ElectricBassPick']
    return {'sceneName': 'Twinkle, Twinkle', 'charactersInOrder': [0, 1, 0, 3], 'characterInstruments': [ITEMS[name] for name in players],
            'instrumentOffsets': [INSTRUMENTS[name] for name in players], 'characterVolume': [130, 70, 0, 100, 70], 'rhythmBeats': 16, 'seqBeats': 8, 'speed': 1.75,
            'pages': 2, 'background': 0, 'charHats': [3, 0, 0, 5], 'charCostumes': [1, 2, 3, 4], 'charGlasses': [0, 1, 0, 0], 'charAccessory': [0, 0, 0, 0],
            'clips': [marimba, guitar, {'notes': []}, bass], 'rhythmNotes': page * 2}


def scene(objects):
    return '// Made by tools/composer.py.\n{"objects": [\n' + ',\n'.join('  ' + write(part, '  ') for part in objects) + ']}'


if __name__ == '__main__':
    pictures()
    light = {'name': 'spotlight', 'position': [0, .9], 'SpriteRenderer': {'picture': 'pictures/composer/spotlight.svg', 'sortingOrder': -1}}
    for mascot in MASCOTS:
        tapped = {'isSilent': True, 'onClick': ['.:AudioSource.play', 'KelvaroOpenCircleInstrumentMenuOnClick.tapped']}
        keep(f'templates/composer/{mascot}', write(musician(mascot, KelvaroOpenCircleInstrumentMenuOnClick={}, Button=tapped, set={'selected.children': [light]})))
    keep('scenes/KelvaroPerform', scene(composer()))
    keep('scenes/PerformScenes', scene(entrance()))
    # As the composer writes a child's tune, so without a word on who made it.
    (Path(ASSETS) / 'songs/composer/twinkle.json').write_text(json.dumps(first_tune(), separators=(',', ':')) + '\n')

"""The faces of the profiles: four children in three skins, and their hair in whites, to be tinted. All are 200 units square."""
from places.paint import ball, dark, disc, each, fade, write
from svg import ellipse, line, path

SKINS = ('#ffd9bd', '#dca577', '#96613f')
EYE, LIP = '#33232a', '#a8343c'
HAIR = fade('#ffffff', '#cfcfcf')
MOUTHS = (line('M82 142Q100 158 118 142', LIP, 5),
          path('M80 138H120Q118 160 100 160T80 138Z', LIP) + path('M85 138H115L113 145H87Z', '#fff'),
          line('M86 144Q102 155 116 140', LIP, 5) + line('M58 114a17 17 0 1 0 34 0a17 17 0 1 0 -34 0M108 114a17 17 0 1 0 34 0a17 17 0 1 0 -34 0M92 112H108', '#5b8def', 4),
          ellipse(100, 147, 12, 10, LIP) + ellipse(100, 152, 7, 4, '#ff8fa0'))
FRINGE = 'M36 112C22 22 178 22 164 112Q152 92 148 76Q112 94 68 74Q48 88 36 112Z'
HAIRS = (path(FRINGE + 'M92 46Q96 22 118 22Q108 32 112 46Z', HAIR),
         each((26, 174), lambda x: ellipse(x, 84, 22, 32, HAIR)) + path('M36 114C22 24 178 24 164 114Q118 100 100 66Q82 100 36 114Z', HAIR),
         each(((42, 92), (48, 66), (70, 48), (100, 42), (130, 48), (152, 66), (158, 92), (84, 62), (116, 62)), lambda x, y: disc(x, y, 21, HAIR)),
         path('M24 176C8 -6 192 -6 176 176Q162 186 146 174Q162 130 150 88Q100 94 84 70Q70 88 50 92Q38 130 54 174Q38 186 24 176Z', HAIR))


def face(skin, mouth):
    def side(x):
        return (ellipse(100 + x * 25, 114, 7, 9, EYE) + disc(102 + x * 25, 111, 2.5, '#fff')
                + ellipse(100 + x * 40, 136, 11, 7, '#ff6b7d50'))

    return (each((38, 162), lambda x: disc(x, 120, 13, dark(skin, .06))) + ellipse(100, 114, 63, 66, ball(skin))
            + each((-1, 1), side) + line('M96 129q4 4 8 0', dark(skin, .25), 3) + mouth)


def save():
    for number, (mouth, hair) in enumerate(zip(MOUTHS, HAIRS)):
        write(f'challenges/faces/hair{number}', (0, 0, 200, 200), hair)
        for shade, skin in enumerate(SKINS):
            write(f'challenges/faces/skin{shade}-face{number}', (0, 0, 200, 200), face(skin, mouth))

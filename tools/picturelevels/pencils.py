"""The pencils. Each has a colour that colour-blind eyes tell from the others, and shows something that has it."""
from itertools import combinations

import made
from places.paint import across, box, dark, disc, light, path, picture, rounded, write
from rigs import ASSETS

DROP = 'M50 104C70 130 74 138 74 146A24 24 0 0 1 26 146C26 138 30 130 50 104Z'
PENCILS = {'red': ('#e7300c', 'food/tomato'), 'orange': ('#ff9200', 'food/carrot'), 'yellow': ('#fffa64', 'food/banana'),
           'green': ('#32925b', 'plants/seedling'), 'blue': ('#44adff', None), 'purple': ('#6f3fc0', 'food/grapes'),
           'pink': ('#ffc4e8', 'plants/tulip'), 'brown': ('#603f27', 'animals/bear'), 'gray': ('#999da3', 'animals/elephant'),
           'black': ('#2e2e3a', 'things/hat')}

# What is left of red, green and blue light for those who lack one of the three kinds of cones (Machado and others, 2009)
EYES = {'all cones': ((1, 0, 0), (0, 1, 0), (0, 0, 1)),
        'no long ones': ((.1523, 1.0526, -.2049), (.1145, .7863, .0992), (-.0039, -.0481, 1.052)),
        'no middle ones': ((.3673, .8606, -.228), (.2801, .6725, .0474), (-.0118, .0429, .969)),
        'no short ones': ((1.2555, -.0767, -.1788), (-.0784, .9308, .1476), (.0047, .6914, .3039))}
LEAST_DIFFERENCE = 20   # 2 is just to be seen, side by side


def seen(colour, eyes):
    """Lightness, and how red and how yellow it looks to them."""
    shares = [int(colour[i:i + 2], 16) / 255 for i in (1, 3, 5)]
    rays = [share / 12.92 if share <= .04045 else ((share + .055) / 1.055) ** 2.4 for share in shares]
    left = [min(max(sum(a * b for a, b in zip(row, rays)), 0), 1) for row in EYES[eyes]]
    x, y, z = (sum(a * b for a, b in zip(row, left)) for row in ((.4339, .3762, .1899), (.2126, .7152, .0722), (.0177, .1095, .8729)))
    x, y, z = (value ** (1 / 3) if value > .008856 else 7.787 * value + 16 / 116 for value in (x, y, z))
    return 116 * y - 16, 500 * (x - y), 200 * (y - z)


def check():
    for eyes in EYES:
        for (name, (colour, _)), (other, (other_colour, _)) in combinations(PENCILS.items(), 2):
            difference = sum((a - b) ** 2 for a, b in zip(seen(colour, eyes), seen(other_colour, eyes))) ** .5
            assert difference >= LEAST_DIFFERENCE, f'With {eyes}, {name} looks like {other} ({difference:.0f})'


def pencil(colour):
    """100 x 200, with its point up."""
    return (path('M50 6L80 74H20Z', across('#f6d7a8', '#ffeccb', '#e8bf88')) + rounded('M50 9L61 35Q50 41 39 35Z', colour, 4)
            + path('M20 72Q30 84 40 72Q50 84 60 72Q70 84 80 72V186q0 10 -10 10H30q-10 0 -10 -10Z', colour)
            + box(20, 80, 19, 110, light(colour, .22), 6) + box(61, 80, 19, 110, dark(colour, .12), 6))


def save():
    check()
    for name, (colour, thing) in PENCILS.items():
        sign = picture(thing, 50, 168, 62) if thing else path(DROP, colour)
        write(f'challenges/props/pencil-{name}', (0, 0, 100, 200), pencil(colour) + disc(50, 138, 41, '#fff') + sign)
        made.save(f'{ASSETS}/templates/challenges/pencils/{name}.json', f'''\
{{ "template": "templates/challenges/shelf/Tool.json", "name": "{name}", "Box": {{ "pivot": [0.5, 0.88], "size": [100, 190] }},
  "Image": {{ "picture": "pictures/challenges/props/pencil-{name}.svg" }},
  "JDragObject": {{ "jActionKind": "Color{name.title()}", "jSecActionKind": "ColorFree", "color": "{colour.upper()}",
                   "spokenName": "speech/challenges/{name}.ogg" }} }}''')

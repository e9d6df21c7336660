#!/usr/bin/python3
"""Makes the pictures of the music games: curtains, stage, beat dots and single drums in pictures/skillgames/, and the skins of
the answer buttons in Sprites/Highlight/. Those are white, to be tinted."""
from instruments import box
from svg import ellipse, glow, line, linear, path, save, spot

GOLD = '#ffc531'


def curtains():
    fold = linear('fold', (0, '#c92f52'), (.45, '#ff7d8a'), (1, '#c92f52'), x2=1, y2=0)
    folds = ''.join(path(f'M{x} 0h101V545Q{x + 50} 575 {x} 545Z', 'url(#fold)') for x in range(0, 600, 100))
    hem = line('M0 522' + 'q50 30 100 0' * 6, GOLD, 10)
    save('skillgames/curtain', (0, 0, 600, 560), folds + hem, fold)
    swags = 'M0 44' + 'q62 62 124 0' * 10
    save('skillgames/valance', (0, 0, 1240, 84), path(swags + 'V10H0Z', 'url(#swag)') + line(swags, GOLD, 8) + box(0, 0, 1240, 22, GOLD, 11),
         linear('swag', (0, '#b82548'), (1, '#f2607a')))


def theatre():
    """The wall behind the musicians, and the boards that they stand on from 470 down."""
    paints = linear('wall', (0, '#3b2f86'), (1, '#8a63c9')) + linear('boards', (0, '#f0b572'), (1, '#cf8845')) + glow('light', '#fff6c9', .6)
    stars = ''.join(ellipse(50 + i * 337 % 1140, 70 + i * 131 % 300, 3 + i % 3, 3 + i % 3, '#fff6c9', opacity=.8) for i in range(30))
    boards = path('M20 470H1220L1240 570H0Z', 'url(#boards)') + line(''.join(f'M{620 + i * 100} 472L{620 + i * 108} 568' for i in range(-5, 6)), '#9c5a28', 3, opacity=.3)
    drapes = ''.join(box(x, 0, 34, 520, '#d93a5b', 14) + box(x + 9, 0, 12, 516, '#ff7d8a', 6) for x in (20, 1186)) + box(2, 0, 1236, 22, GOLD, 11)
    lamps = ''.join(ellipse(x, 586, 8, 8, '#fff3b0') for x in range(70, 1200, 100))
    save('skillgames/theatre', (0, 0, 1240, 604),
         box(20, 0, 1200, 480, 'url(#wall)', 0) + stars + spot('light', 620, 330, 420, 260) + boards + box(0, 568, 1240, 36, '#9c5a28', 12) + lamps + drapes, paints)


def beats():
    save('skillgames/disc', (0, 0, 128, 128), ellipse(64, 64, 64, 64, '#fff'))
    for name, colour in (('full', GOLD), ('empty', '#e4e0f5')):
        save(f'skillgames/beat-{name}', (0, 0, 56, 56), ellipse(28, 28, 28, 28, '#fff') + ellipse(28, 28, 22, 22, colour))


def drums():
    steel = '#8d93ab'
    lugs = ''.join(f'<rect x="94" y="6" width="12" height="26" rx="5" fill="#e4e6f0" transform="rotate({turn} 100 94)"/>' for turn in range(22, 360, 45))
    save('skillgames/bass-drum', (0, 0, 200, 200), line('M50 150L26 192M150 150L174 192', steel, 9) + ellipse(100, 94, 86, 86, '#d93a5b') + ellipse(100, 94, 70, 70, '#fff6e0')
         + lugs + line('M100 188V116', steel, 7) + ellipse(100, 104, 17, 17, '#5b48a8') + box(76, 182, 48, 14, '#5b48a8', 7))
    cymbals = path('M14 66H186Q100 98 14 66Z', '#e89a0c') + path('M12 56Q60 40 84 36Q100 20 116 36Q140 40 188 56Q100 68 12 56Z', GOLD)
    save('skillgames/hi-hat', (0, 0, 200, 200), line('M100 8V176M100 140L56 192M100 140L144 192', steel, 8) + cymbals + box(82, 178, 36, 14, '#5b48a8', 7))


def skin(name, body, is_sliced=True):
    file = save(f'../Sprites/Highlight/{name}', (0, 0, 128, 128), body)
    if is_sliced:
        with open(file) as made:
            text = made.read()
        with open(file, 'w') as made:
            made.write(text.replace('<svg ', '<svg data-border="52 52 52 52" ', 1))


def skins():
    def frame(width, inside):
        return f'<rect x="{width / 2}" y="{width / 2}" width="{128 - width}" height="{128 - width}" rx="{44 - width / 2}" {inside} stroke="#fff" stroke-width="{width}"/>'

    skin('filled_noshadow_9slice1', box(0, 0, 128, 128, '#fff', 44))
    skin('filled_shadow_9slice1', box(0, 8, 128, 120, '#c9c6dc', 44) + box(0, 0, 128, 120, '#fff', 44))
    skin('border_9slice1', frame(12, 'fill="none"'))
    skin('fill_9slice1', frame(10, 'fill="#fff" fill-opacity=".06"'))
    skin('question_mark', line('M38 44C38 10 92 10 92 44C92 64 64 62 64 84', '#fff', 16) + ellipse(64, 111, 10, 10, '#fff'), is_sliced=False)
    skin('music-2-256', ellipse(32, 100, 20, 16, '#fff') + ellipse(92, 88, 20, 16, '#fff') + path('M42 100V24L112 8V88H102V34L52 46V100Z', '#fff'), is_sliced=False)


if __name__ == '__main__':
    curtains()
    theatre()
    beats()
    drums()
    skins()

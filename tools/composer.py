#!/usr/bin/python3
"""Draws the band composer's two further stages, and the pictures in pictures/composer/ that aren't of the picture set."""
import colorsys

from bandstand import stage
from instruments import PAINTS, drum, stand as tripod
from instruments import box as slab
from svg import ellipse, line, linear, path, save


def hue(twelfths, lightness):
    return '#%02X%02X%02X' % tuple(round(255 * part) for part in colorsys.hls_to_rgb(twelfths / 12, lightness, .95))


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
    save('composer/tom', (-68, -140, 136, 142), tripod(0, -40) + drum(0, -114, 56, 68, 'blue'), PAINTS)
    save('composer/spotlight', (0, 0, 440, 720), path('M170 0H270L430 665H10Z', 'url(#beam)') + ellipse(220, 665, 210, 50, '#fff3b0', opacity=.85),
         linear('beam', (0, '#fff6c9', 0), (1, '#fff6c9', .6)))
    save('composer/nobody', (0, 0, 100, 100), path('M20 92V48a30 36 0 0 1 60 0V92Z', '#e3dcf0'))
    save('composer/record', (0, 0, 100, 100), ellipse(50, 50, 36, 36, '#fff'))
    save('composer/up', (0, 0, 100, 100), line('M20 66L50 34L80 66', '#fff', 20))
    save('composer/down', (0, 0, 100, 100), line('M20 34L50 66L80 34', '#fff', 20))
    for name, lit in (('drum-grid', (0, 2, 4, 6, 8)), ('note-grid', (6, 4, 2))):
        cells = (slab(4 + 38 * (i % 3), 4 + 38 * (i // 3), 34, 34, hue(i * 1.3, .58).lower() if i in lit else '#ddd6f3', 9) for i in range(9))
        save(f'composer/{name}', (0, 0, 118, 118), ''.join(cells))


if __name__ == '__main__':
    pictures()

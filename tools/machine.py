"""Draws the signs of the music machine, assets/pictures/machine/. They are white, to be tinted."""
from svg import line, path, save

WHITE = '#fff'


def oval(x, y, rx, ry, turn, hole=None):
    def outline(a, b):
        return f'M{-a} 0a{a} {b} 0 1 0 {2 * a} 0a{a} {b} 0 1 0 {-2 * a} 0Z'
    return path(outline(rx, ry) + (outline(*hole) if hole else ''), WHITE, fill_rule='evenodd',
                transform=f'translate({x} {y})rotate({turn})')


SIGNS = {
    'quarter': oval(54, 100, 22, 16, -20) + line('M71 96V14', WHITE, 8),
    'eighths': oval(28, 100, 22, 16, -20) + oval(92, 100, 22, 16, -20) + line('M45 96V16M109 96V16', WHITE, 8)
    + path('M45 12H109V30H45Z', WHITE),
    'half': oval(54, 100, 23, 17, -20, (15, 8)) + line('M72 94V14', WHITE, 8),
    'whole': oval(64, 68, 36, 24, 0, (17, 15)),
    'rest': path('M54 10L82 42Q60 60 84 88Q52 80 66 118Q30 76 66 76L46 52Q68 36 54 10Z', WHITE,
                 stroke=WHITE, stroke_width=4, stroke_linejoin='round'),
    'sharp': line('M50 20V116M78 12V108', WHITE, 7) + line('M34 54L94 40M34 90L94 76', WHITE, 13),
}

if __name__ == '__main__':
    for name, body in SIGNS.items():
        save(f'machine/{name}', (0, 0, 128, 128), body)

#!/usr/bin/python3
"""Makes a line drawing to colour in, assets/pictures/painting/COURSE.png, for each course that has a map.

    tools/coloring.py [COURSE...]

Without a name it draws the pages that aren't there yet. What children painted lies on the page as it was, so a page
that they have is drawn anew only when it is named.

The course's backdrop, or else its card, is drawn with its icon and two of its words before it; the lines are where
colours meet.
"""
import subprocess
import sys
from pathlib import Path

import numpy as np

import made
from svg import ROOT

ASSETS = Path(ROOT) / 'assets'
PAGES = ASSETS / 'pictures' / 'painting'
FINE = 2                       # pixels that are traced for each one of the drawing
WIDTH, HEIGHT = 1920 * FINE, 1080 * FINE
CONTRAST = 34                  # of 255, from which two colours get a line between them
THICKNESS = 4                  # traced pixels to each side of a line
INK = (58, 42, 104)


def rendered(picture, width, height):
    """Rows of red, green, blue and alpha."""
    png = subprocess.run(['rsvg-convert', '-w', str(width * FINE), '-h', str(height * FINE), ASSETS / picture],
                         capture_output=True, check=True).stdout
    raw = subprocess.run(['convert', 'png:-', '-depth', '8', 'rgba:-'], input=png, capture_output=True, check=True).stdout
    return np.frombuffer(raw, np.uint8).reshape(height * FINE, width * FINE, 4).astype(np.int16)


def steps(values):
    """How much each pixel's neighbours differ, across or down."""
    padded = np.pad(values, ((1, 1), (1, 1), (0, 0)), mode='edge')
    return np.maximum(np.abs(padded[2:, 1:-1] - padded[:-2, 1:-1]), np.abs(padded[1:-1, 2:] - padded[1:-1, :-2])).max(axis=2)


def trace(lines, picture, left, top, width, height):
    """The picture hides the lines behind it and adds its own. What is higher than the drawing loses its top."""
    pixels = rendered(picture, width, height)[-HEIGHT:]
    is_solid = pixels[..., 3] > 200
    colours = np.where(is_solid[..., None], pixels[..., :3], -255)
    area = lines[top * FINE:(top + height) * FINE, left * FINE:(left + width) * FINE]
    area[:] = (area & ~is_solid) | (steps(colours) > CONTRAST)


def thickened(lines):
    padded, thick = np.pad(lines, THICKNESS), np.zeros_like(lines)
    for y, x in np.ndindex(2 * THICKNESS + 1, 2 * THICKNESS + 1):
        if np.hypot(x - THICKNESS, y - THICKNESS) <= THICKNESS:
            thick |= padded[y:y + HEIGHT, x:x + WIDTH]
    return thick


def companions(course, icon):
    """The first two pictures of the course's words, other than its icon."""
    sets = (made.load(file).get('GameplayObjects', {}) for file in sorted((ASSETS / 'words' / course).glob('*.json')))
    pictures = [word['displayImage'] for each in sets for word in each.get('objects', []) if 'displayImage' in word]
    return [picture for picture in dict.fromkeys(pictures) if picture != icon][:2]


def draw(course, icon, card):
    lines = np.zeros((HEIGHT, WIDTH), bool)
    backdrop = f'pictures/backdrops/{course}'
    if (ASSETS / backdrop).exists():
        trace(lines, f'{backdrop}/ground.svg', 0, 620, 1920, 460)
        trace(lines, f'{backdrop}/left.svg', 0, 60, 560, 900)
        trace(lines, f'{backdrop}/right.svg', 1360, 60, 560, 900)
    else:
        trace(lines, card, 0, 0, 1920, 1920)
    trace(lines, icon, 620, 190, 680, 680)
    for picture, (left, top) in zip(companions(course, icon), ((330, 600), (1300, 600))):
        trace(lines, picture, left, top, 300, 300)

    alpha = thickened(lines).reshape(HEIGHT // FINE, FINE, WIDTH // FINE, FINE).mean(axis=(1, 3)) * 255
    pixels = np.dstack([np.full_like(alpha, channel) for channel in INK] + [alpha]).astype(np.uint8)
    PAGES.mkdir(exist_ok=True)
    subprocess.run(['convert', '-size', f'{WIDTH // FINE}x{HEIGHT // FINE}', '-depth', '8', 'rgba:-', '-strip',
                    PAGES / f'{course}.png'], input=pixels.tobytes(), check=True)


if __name__ == '__main__':
    courses = {file.stem: made.load(file).get('KelvaroCourseSO', {}) for file in sorted((ASSETS / 'courses').glob('*.json'))}
    with_map = [name for name, course in courses.items() if course.get('scene', '').startswith('Map_')]
    for name in sys.argv[1:] or [name for name in with_map if not (PAGES / f'{name}.png').exists()]:
        draw(name, courses[name]['icon'], courses[name]['background'])

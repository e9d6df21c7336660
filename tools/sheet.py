#!/usr/bin/python3
"""Shows pictures together, on light and on dark ground, to look at them: sheet.py OUT.png [-h HEIGHT] [-c COLUMNS] FILE.svg...

Needs librsvg2-bin, imagemagick and fonts-sil-andika.
"""
import argparse
import os
import subprocess
import tempfile

FONT = '/usr/share/fonts/truetype/andika/Andika-Regular.ttf'
parser = argparse.ArgumentParser()
parser.add_argument('out')
parser.add_argument('files', nargs='+')
parser.add_argument('--height', type=int, default=160)
parser.add_argument('--columns', type=int, default=8)
parser.add_argument('--names', action='store_true')
options = parser.parse_args()

with tempfile.TemporaryDirectory() as folder:
    pictures = []
    for i, file in enumerate(options.files):
        picture = os.path.join(folder, f'{i:04}.png')
        subprocess.run(['rsvg-convert', '--keep-aspect-ratio', '--height', str(options.height), file, '-o', picture], check=True)
        pictures += ['-label', os.path.basename(file)[:-4], picture] if options.names else [picture]
    halves = []
    for ground in ('#fdf6e3', '#2b3560'):
        half = os.path.join(folder, ground[1:] + '.png')
        subprocess.run(['montage', '-font', FONT, '-fill', '#808080', *pictures, '-background', ground, '-geometry', '+12+12', '-tile', f'{options.columns}x', half], check=True)
        halves.append(half)
    subprocess.run(['convert', *halves, '-append', options.out], check=True)

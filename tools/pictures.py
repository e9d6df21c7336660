#!/usr/bin/python3
"""Writes the pictures that pictures.txt lists as assets/pictures/FOLDER/NAME.svg.

They come from the npm package @iconify-json/noto: install it into any folder with
`npm install --prefix FOLDER @iconify-json/noto`, then run `tools/pictures.py FOLDER`.
`tools/pictures.py FOLDER --find WORD...` prints the names that hold one of the words.
"""
import json
import os
import re
import sys

from svg import PICTURES, ROOT

LIST = os.path.join(ROOT, 'tools', 'pictures.txt')


def entries():
    """(line number, "folder/name", noto name) for each line of the list."""
    with open(LIST, encoding='utf-8') as lines:
        for number, text in enumerate(lines, 1):
            words = text.split('#')[0].split()
            if not words:
                continue
            if len(words) != 2 or not re.fullmatch(r'[a-z0-9-]+(/[a-z0-9-]+)+', words[0]):
                sys.exit(f'{LIST}:{number}: expected "folder/name noto-name", found "{text.strip()}"')
            yield number, words[0], words[1]


def standalone(icon, width, height):
    """The picture as a file of its own, with short ids."""
    body = icon['body']
    for i, old in enumerate(dict.fromkeys(re.findall(r'\bid="([^"]+)"', body))):
        body = re.sub(r'(\bid="|url\(#|href="#)' + re.escape(old) + r'(?=["\)])', lambda m: f'{m[1]}{chr(97 + i % 26)}{i // 26 or ""}', body)
    link = ' xmlns:xlink="http://www.w3.org/1999/xlink"' if 'xlink:' in body else ''
    return f'<svg xmlns="http://www.w3.org/2000/svg"{link} width="{width}" height="{height}" viewBox="0 0 {width} {height}">{body}</svg>\n'


def main(folder, *words):
    with open(os.path.join(folder, 'node_modules', '@iconify-json', 'noto', 'icons.json'), encoding='utf-8') as file:
        noto = json.load(file)
    if words:
        print('\n'.join(name for name in noto['icons'] if any(word in name for word in words[1:])))
        return
    seen = {}
    for number, name, source in entries():
        icon = noto['icons'].get(source)
        if not icon:
            sys.exit(f'{LIST}:{number}: there is no picture "{source}"')
        if name in seen:
            sys.exit(f'{LIST}:{number}: "{name}" is already in line {seen[name]}')
        seen[name] = number
        drawing = standalone(icon, icon.get('width', noto.get('width', 16)), icon.get('height', noto.get('height', 16)))
        if '<filter' in drawing:
            sys.exit(f'{LIST}:{number}: "{source}" needs a filter, which is slow to draw: choose another')
        file = os.path.join(PICTURES, name + '.svg')
        os.makedirs(os.path.dirname(file), exist_ok=True)
        with open(file, 'w', encoding='utf-8') as out:
            out.write(drawing)
    print(f'{len(seen)} pictures')


if __name__ == '__main__':
    if len(sys.argv) < 2 or (len(sys.argv) > 2 and sys.argv[2] != '--find'):
        sys.exit(__doc__)
    main(*sys.argv[1:])

#!/usr/bin/python3
"""Has a speech recogniser listen to the clips that speech.py has made.

In the listening game a round hangs on telling two words apart. Each of the two must be recognised when the recogniser
may choose between them; the status is 1 where one isn't. `hearing.py --all` prints each clip that it takes for
something else, and how many of the single words it understands; that takes a quarter of an hour.
"""
import sys

import listener

from faster_whisper.audio import decode_audio

from sounds import RATE
from speech import ASSETS, all_texts, assets_of, clip_of


def clip(path):
    return decode_audio(str(ASSETS / path), sampling_rate=RATE)


def check_pairs():
    sets = assets_of('GameplayObjects')
    pairs = [pair for file, first in sets.items() if file.name == 'listen-a.json'
             for pair in zip(first['objects'], sets[file.with_name('listen-b.json')]['objects'])]
    misheard = [(entry['word'], heard) for pair in pairs for entry in pair
                if (heard := listener.taken_for(clip(clip_of(entry)), [each['word'] for each in pair])) != entry['word']]
    print(*(f'"{word}" is taken for "{heard}"' for word, heard in misheard) if misheard else [f'All {len(pairs)} pairs are told apart'], sep='\n')
    return not misheard


def check_all():
    paths = {text: path for path, text in all_texts().items()}    # each text once
    words, understood = [text for text in paths if ' ' not in text], 0
    for text, path in paths.items():
        heard = listener.guesses(clip(path))[0][0]
        if listener.is_same(heard, text):
            understood += text in words
        else:
            print(f'{path}: "{text}" is taken for "{heard}"', flush=True)
    print(f'{understood} of {len(words)} single words are understood')


if __name__ == '__main__':
    if '--all' in sys.argv:
        check_all()
    elif not check_pairs():
        sys.exit(1)

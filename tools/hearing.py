#!/usr/bin/python3
"""Has a speech recogniser listen to the words, to find those that the voice says too much alike.

In the listening game a round hangs on telling two words apart. Each of the two must be recognised when the
recogniser may choose between them; the status is 1 where one isn't. `hearing.py --all` tells how many of all
single words are told from all others. Run it after speech.py.
"""
import subprocess
import sys
import tempfile
from pathlib import Path

from speech import ASSETS, assets_of, clip_of

MODEL = Path('/usr/share/pocketsphinx/model/en-us')
DICTIONARY = [line.split(maxsplit=1) for line in (MODEL / 'cmudict-en-us.dict').read_text().splitlines()]


def recognised(clips):
    """{word: what its clip is taken for}, where only these words are possible."""
    with tempfile.TemporaryDirectory() as name:
        folder = Path(name)
        for word, clip in clips.items():
            subprocess.run(['sox', '-R', ASSETS / clip, '-r16000', '-b16', '-c1', folder / f'{word}.raw', 'pad', '.1', '.1'], check=True)
        (folder / 'clips').write_text(''.join(word + '\n' for word in clips))
        (folder / 'grammar').write_text(f'#JSGF V1.0; grammar words; public <word> = {" | ".join(clips)};')
        (folder / 'words').write_text(''.join(f'{word} {phones}\n' for word, phones in DICTIONARY if word.split('(')[0] in clips))
        subprocess.run(['pocketsphinx_batch', '-hmm', MODEL / 'en-us', '-dict', 'words', '-jsgf', 'grammar', '-adcin', 'yes',
                        '-dither', 'yes', '-seed', '1',
                        '-cepdir', '.', '-cepext', '.raw', '-ctl', 'clips', '-hyp', 'heard', '-logfn', 'log'], cwd=folder, check=True)
        return dict(zip(clips, (line.split('(')[0].strip() for line in (folder / 'heard').read_text().splitlines())))


def clips_of(entries):
    return {entry['word']: clip_of(entry) for entry in entries}


def check_pairs(sets):
    pairs = [pair for file, first in sets.items() if file.name == 'listen-a.json'
             for pair in zip(first['objects'], sets[file.with_name('listen-b.json')]['objects'])]
    misheard = [f'"{word}" is taken for "{heard}"' for pair in pairs for word, heard in recognised(clips_of(pair)).items() if heard != word]
    print('\n'.join(misheard) or f'All {len(pairs)} pairs are told apart')
    return not misheard


def count_all(sets):
    known = {word for word, _ in DICTIONARY if len(word) > 1}
    heard = recognised(clips_of(entry for one in sets.values() for entry in one.get('objects', []) if entry['word'] in known))
    wrong = {word: other for word, other in heard.items() if word != other}
    print(f'{len(heard) - len(wrong)} of {len(heard)} words are told apart; not {wrong}')


if __name__ == '__main__':
    word_sets = assets_of('GameplayObjects')
    if '--all' in sys.argv:
        count_all(word_sets)
    elif not check_pairs(word_sets):
        sys.exit(1)

#!/usr/bin/python3
"""Makes all that is spoken, assets/speech/, and removes what is no longer wanted there.

- FOLDER/NAME.ogg for each line "NAME: What is said." of tools/speech/FOLDER.txt
- words/WORD.ogg for each word of the sets in assets/words/ that names no clip of its own, and of their sentences
- banks/, and assets/words/COURSE/speech.json that lists it, for the sets that are sorted or connected
- banks/, and assets/words/COURSE/NAME-speech.json that lists it, for each quiz or file of sentences NAME.json
- stories/, the pieces from which the stories of assets/stories/ are read

A clip carries its text and pace, and is made again only when one of them has changed.
"""
import json
import re
import shutil
import subprocess
import sys
import tempfile
import wave
from pathlib import Path

import numpy as np

import made
from sounds import RATE, finish, write_ogg
from svg import ROOT

ASSETS = Path(ROOT) / 'assets'
SPEECH = ASSETS / 'speech'
PACE = .8    # of an adult's talk
WORD_FOLDERS = ('words', 'banks', 'landscapes')    # a single word there keeps the voice's own pace: drawn out, it is misheard
LEVEL = 2    # dB above the loudest of the short sounds

# What the voice would say wrongly: syllables as (phones, stress).
PRONOUNCED = {
    'ay': '(((ey) 1))',
    'woof': '(((w uh f) 1))',
    'kelvaro': '(((k eh l) 0) ((v aa) 1) ((r ow) 0))',
}


def phrases():
    """{path below assets: text}"""
    found = {}
    for file in sorted((Path(ROOT) / 'tools' / 'speech').glob('*.txt')):
        for number, line in enumerate(file.read_text().splitlines(), 1):
            if not line.strip() or line.startswith('#'):
                continue
            name, _, text = line.partition(':')
            if not text.strip():
                sys.exit(f'{file}:{number}: expected "name: What is said."')
            found[f'speech/{file.stem}/{name.strip()}.ogg'] = text.strip()
    return found


def assets_of(kind, folder=ASSETS / 'words'):
    """{file: its fields}"""
    contents = {file: made.load(file) for file in sorted(folder.rglob('*.json'))}
    return {file: content[kind] for file, content in contents.items() if kind in content}


def word_sets(folder):
    return list(assets_of('GameplayObjects', folder).values())


def clip_of(entry):
    return entry.get('readName') or f'speech/words/{entry["word"].replace(" ", "-")}.ogg'


def words():
    entries = [entry for word_set in word_sets(ASSETS / 'words') for entry in word_set.get('objects', [])]
    entries += [{'word': word.lower()} for content in assets_of('SentenceDataSO').values()
                for sentence in content['sentence'] for word in sentence.split()]
    return {clip_of(entry): entry['word'] + '.' for entry in entries if 'readName' not in entry}


def sentence_lines(content):
    """{name in the bank without its prefix: text}"""
    return {str(number): sentence + '.' for number, sentence in enumerate(content['sentence'], 1)}


def quiz_lines(quiz):
    endings = {'story': '', 'questions': 'q' if quiz.get('storyMode') else '',
               'correctAnswer': 'a', 'wrongAnswer': 'b', 'wrongAnswer2': 'c', 'wrongAnswer3': 'd'}
    return {f'_{number}{ending}': text if text[-1] in '.?!' else text + '.'
            for field, ending in endings.items() for number, text in enumerate(quiz.get(field, []), 1)}


def list_bank(file, prefix, paths):
    made.save(file, json.dumps({'QuizDataSoundsSO': {'fileName': prefix, 'audio': sorted(paths)}}, indent=2))


def numbered_banks():
    """Lists the bank of each quiz and each file of sentences, and returns {path: text} of all their clips."""
    found = {}
    for kind, lines_of in (('SentenceDataSO', sentence_lines), ('QuizDataSO', quiz_lines)):
        for file, content in assets_of(kind).items():
            prefix = f'{file.parent.name}-{file.stem}'.lower()
            texts = {f'speech/banks/{prefix}{name}.ogg': text for name, text in lines_of(content).items()}
            if texts:
                list_bank(file.with_name(f'{file.stem}-speech.json'), prefix, texts)
            found |= texts
    return found


def bank_names(word_set):
    """(name in the bank without its prefix, word) for each clip that the games ask for."""
    left, right, labels, second_headings = (word_set.get(name, []) for name in (
        'catagoryObjects', 'catagory2Objects', 'catagoryNames', 'catagory2Names'))
    if second_headings:
        return [(word, word) for word in left + right + labels + second_headings]
    return [(f'{labels[i - i % 3]}_{word}', word) for column in (left, right) for i, word in enumerate(column)]


def write_bank(course):
    """Copies the clips of a course's words under the names that its bank needs, and returns those paths."""
    prefix, paths = course.name.lower(), set()
    for word_set in word_sets(course):
        clips = {entry['word']: clip_of(entry) for entry in word_set.get('objects', [])}
        for name, word in bank_names(word_set):
            if word not in clips:
                sys.exit(f'{course}: "{word}" is to be sorted or connected, but is not among its set\'s objects')
            path = f'speech/banks/{prefix}_{name.lower().replace(" ", "")}.ogg'
            (ASSETS / path).parent.mkdir(exist_ok=True)
            shutil.copyfile(ASSETS / clips[word], ASSETS / path)
            paths.add(path)
    if paths:
        list_bank(course / 'speech.json', prefix, paths)
    return paths


def story_pieces():
    """Each answer, and what stands between the gaps of stories and questions, named after its words."""
    texts = []
    for file in sorted((ASSETS / 'stories').glob('*.json')):
        story = json.loads(file.read_text())['CharacterStoryDataSO']
        texts += [story['story']] + [text for each in story['questions'] for text in (each['question'], *each['answers'])]
    pieces = (piece.lstrip(' .,!?').strip() for text in texts for piece in re.split(r'{\w+}', text))
    return {f'speech/stories/{"-".join(re.findall("[a-z0-9]+", piece.lower()))}.ogg': piece for piece in pieces if piece}


def samples_of(file):
    """At the app's own rate."""
    with wave.open(str(file)) as sound:
        samples = np.frombuffer(sound.readframes(sound.getnframes()), '<i2') / 32768
        return np.fft.irfft(np.fft.rfft(samples), round(len(samples) * RATE / sound.getframerate()))


def pace_of(path, text):
    return 1 if ' ' not in text and path.split('/')[1] in WORD_FOLDERS else PACE


def title_of(text, pace):
    return text if pace == PACE else f'{text} (pace {pace})'


def voices(texts, pace):
    """The samples of each text."""
    with tempfile.TemporaryDirectory() as folder:
        script = ['(voice_cmu_us_slt_arctic_hts)', f'(set! hts_engine_params (cons \'("-r" {pace}) hts_engine_params))']
        script += [f'(lex.add.entry \'("{word}" nil {syllables}))' for word, syllables in PRONOUNCED.items()]
        script += [f'(utt.save.wave (SynthText {json.dumps(text)}) "{folder}/{i}.wav" \'riff)'
                   for i, text in enumerate(texts)]
        subprocess.run(['festival', '--pipe'], input='\n'.join(script), text=True, check=True)
        return [finish(samples_of(f'{folder}/{i}.wav'), LEVEL, silence=.01) for i in range(len(texts))]


def speak(texts, pace):
    for (path, text), samples in zip(texts.items(), voices(texts.values(), pace)):
        write_ogg(ASSETS / path, samples, quality=2, title=title_of(text, pace))


def is_made(path, text):
    file = ASSETS / path
    return file.exists() and f'title={title_of(text, pace_of(path, text))}'.encode() + b'\x01' in file.read_bytes()


def main():
    texts = phrases() | story_pieces() | words() | numbered_banks()
    missing = {path: text for path, text in texts.items() if not is_made(path, text)}
    for pace in (PACE, 1):
        speak({path: text for path, text in missing.items() if pace_of(path, text) == pace}, pace)
    wanted = set(texts).union(*(write_bank(course) for course in sorted((ASSETS / 'words').iterdir()) if course.is_dir()))
    for file in SPEECH.rglob('*.ogg'):
        if file.relative_to(ASSETS).as_posix() not in wanted:
            file.unlink()
    print(f'{len(wanted)} clips, {len(missing)} of them spoken anew')


if __name__ == '__main__':
    main()

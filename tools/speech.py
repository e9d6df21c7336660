#!/usr/bin/python3
"""Makes all that is spoken, assets/speech/, and removes what is no longer wanted there.

- FOLDER/NAME.ogg for each line "NAME: What is said." of tools/speech/FOLDER.txt
- words/WORD.ogg for each word of the sets in assets/words/ that names no clip of its own, of their sentences, and of
  the lines that say a single word: whoever types it into the app hears it too
- banks/, and assets/words/COURSE/speech.json that lists it, for the sets that are sorted or connected
- banks/, and assets/words/COURSE/NAME-speech.json that lists it, for each quiz or file of sentences NAME.json
- stories/, the pieces from which the stories of assets/stories/ are read, cut out of whole sentences

A clip carries its text and pace, and is made again only when one of them has changed. One that carries none is a
person's own recording, and stays. What is new is printed with its sounds: look whether they are right. For each new
single word a recogniser chooses the reading that it understands best, which takes some seconds. `readings.txt` keeps
it; a better one may be written there by hand.
"""
import json
import re
import shutil
import sys
from pathlib import Path

import made
import voice
from sounds import write_ogg
from svg import ROOT

ASSETS = Path(ROOT) / 'assets'
SPEECH = ASSETS / 'speech'
READINGS = Path(ROOT) / 'tools/readings.txt'    # text | pace | how it is read
PACE = .8    # of an adult's talk

# How a single word may be read, with its pace, the most natural first; none stands for the text as it is.
READ_AS = (None, 1), ('{}!', 1), (None, .8), ('{}!', .8), ('{{Say it:}} {}.', .8), ('{{And:}} {}!', .8), ('{{Say it:}} {}!', .7)
CLEAR = .9    # as likely as that to be understood, it needs no other reading
CHARACTERS = 'Cat', 'Fox', 'Panda', 'Penguin', 'Rabbit'    # of the stories, as their pictures are named


def name_of(text):
    """Letters and digits, with a hyphen for all that stands between them. The app finds clips by the same rule."""
    return '-'.join(re.findall(r'[^\W_]+', text.lower()))


def phrases():
    """{path below assets: text}"""
    found = {}
    for file in sorted((Path(ROOT) / 'tools' / 'speech').glob('*.txt')):
        for number, line in enumerate(file.read_text().splitlines(), 1):
            if not line.strip() or line.startswith('#'):
                continue
            name, _, text = line.partition(':')
            if not name_of(text):
                sys.exit(f'{file}:{number}: expected "name: What is said."')
            found[f'speech/{file.stem}/{name.strip()}.ogg'] = text.strip()
    return found


def assets_of(kind, folder=ASSETS / 'words'):
    """{file: its fields}"""
    contents = {file: made.load(file) for file in sorted(folder.rglob('*.json'))}
    return {file: content[kind] for file, content in contents.items() if kind in content}


def stop_at(file, pattern, reason):
    """Ends the run, and names the line of that file where the first match ends."""
    text = file.read_text()
    line = text.count('\n', 0, re.search(pattern, text).end()) + 1
    sys.exit(f'{file}:{line}: {reason}')


def word_sets(folder):
    return assets_of('GameplayObjects', folder).items()


def clip_of(entry):
    return entry.get('readName') or f'speech/words/{name_of(entry["word"])}.ogg'


def words():
    alone = {f'speech/words/{name_of(text)}.ogg': text for text in phrases().values() if re.fullmatch(r'\w\w+[.!]', text)}
    entries = []
    for file, word_set in word_sets(ASSETS / 'words'):
        entries += word_set.get('objects', [])
        if not all(name_of(entry['word']) for entry in entries):
            stop_at(file, r'"word":\s*"[^\w"]*"', 'expected a word')
    entries += [{'word': word.lower()} for content in assets_of('SentenceDataSO').values()
                for sentence in content['sentence'] for word in sentence.split()]
    return alone | {clip_of(entry): entry['word'] + '.' for entry in entries if 'readName' not in entry}


def sentence_lines(content):
    """{name in the bank without its prefix: text}"""
    return {str(number): sentence + '.' for number, sentence in enumerate(content['sentence'], 1)}


def quiz_lines(quiz):
    endings = {'story': '', 'questions': 'q' if quiz.get('storyMode') else '',
               'correctAnswer': 'a', 'wrongAnswer': 'b', 'wrongAnswer2': 'c', 'wrongAnswer3': 'd'}
    return {f'_{number}{ending}': text if text.endswith(('.', '?', '!')) else text + '.'
            for field, ending in endings.items() for number, text in enumerate(quiz.get(field, []), 1)}


def list_bank(file, prefix, paths):
    made.save(file, json.dumps({'QuizDataSoundsSO': {'fileName': prefix, 'audio': sorted(paths)}}, indent=2))


def numbered_banks():
    """{file that lists it: (prefix, {path: text})} for each quiz and each file of sentences."""
    found = {}
    for kind, lines_of in (('SentenceDataSO', sentence_lines), ('QuizDataSO', quiz_lines)):
        for file, content in assets_of(kind).items():
            prefix = f'{file.parent.name}-{file.stem}'.lower()
            texts = {f'speech/banks/{prefix}{name}.ogg': text for name, text in lines_of(content).items()}
            if not all(map(name_of, texts.values())):
                stop_at(file, r'[\[,]\s*"[^\w"]*"(?=\s*[\],])', 'expected a text to read')
            if texts:
                found[file.with_name(f'{file.stem}-speech.json')] = prefix, texts
    return found


def bank_names(file, word_set):
    """(name in the bank without its prefix, word) for each clip that the games ask for."""
    left, right, labels, second_headings = (word_set.get(name, []) for name in (
        'catagoryObjects', 'catagory2Objects', 'catagoryNames', 'catagory2Names'))
    if second_headings:
        return [(word, word) for word in left + right + labels + second_headings]
    if len(labels) <= (max(len(left), len(right)) - 1) // 3 * 3:
        stop_at(file, '"catagoryObjects"', '"catagoryNames" lacks what a round is about')
    return [(f'{labels[i - i % 3]}_{word}', word) for column in (left, right) for i, word in enumerate(column)]


def write_bank(course):
    """Copies the clips of a course's words under the names that its bank needs, and returns those paths."""
    prefix, paths = course.name.lower(), set()
    for file, word_set in word_sets(course):
        clips = {entry['word']: clip_of(entry) for entry in word_set.get('objects', [])}
        for name, word in bank_names(file, word_set):
            if word not in clips:
                stop_at(file, f'"{re.escape(word)}"', f'"{word}" is to be sorted or connected, but is not among the "objects"')
            path = f'speech/banks/{prefix}_{name.lower().replace(" ", "")}.ogg'
            (ASSETS / path).parent.mkdir(exist_ok=True)
            shutil.copyfile(ASSETS / clips[word], ASSETS / path)
            paths.add(path)
    if paths:
        list_bank(course / 'speech.json', prefix, paths)
    return paths


def in_its_sentence(parts, number):
    """One of a text's parts, with what is said before and after it in braces. None where it has no word."""
    owners = [owner for owner, part in enumerate(parts) for _ in part]
    words = [(word.group(), owners[word.start()]) for word in re.finditer(r'\S+', ''.join(parts))]
    own = [place for place, (_, owner) in enumerate(words) if owner == number]
    if not own:
        return None
    ends = [place for place, (word, _) in enumerate(words, 1) if word[-1] in '.!?']
    start = max((end for end in ends if end <= own[0]), default=0)
    # The next word after a sentence's end makes the voice pause there.
    stop = own[-1] + 2 if own[-1] + 1 in ends else min((end for end in ends if end > own[-1]), default=len(words))
    said = [' '.join(word for word, _ in words[first:last]) for first, last in
            ((start, own[0]), (own[0], own[-1] + 1), (own[-1] + 1, stop))]
    return ' '.join(text if place == 1 else f'{{{text}}}' for place, text in enumerate(said) if text)


def story_pieces():
    """Each answer, and what stands between the gaps of stories and questions, named after its words."""
    found = {}
    for file in sorted((ASSETS / 'stories').glob('*.json')):
        story = json.loads(file.read_text())['CharacterStoryDataSO']
        answers = {question['questionType']: question['answers'] for question in story['questions']} | {'name': CHARACTERS}
        for text in (story['story'], *(question['question'] for question in story['questions'])):
            parts = re.split(r'{(\w+)}', text)    # every second one is a gap
            filled = [answers[part][0] if number % 2 else part for number, part in enumerate(parts)]
            for number, part in enumerate(parts):
                for piece in answers[part] if number % 2 else [part]:
                    if reading := in_its_sentence([*filled[:number], piece, *filled[number + 1:]], number):
                        found.setdefault(f'speech/stories/{name_of(piece)}.ogg', reading)
    return found


def clearest(text):
    """The reading that is understood best, of those that sound well."""
    from listener import clearness, plain_sounds    # it takes a second to come
    word, best = text.rstrip('.!?'), (0, text, 1)
    for pattern, pace in READ_AS:
        reading = pattern.format(word) if pattern else text
        if plain_sounds(reading) != plain_sounds(text):    # as "live" and "live!"
            continue
        clear = clearness(voice.spoken(reading, pace), text)
        if clear > best[0]:
            best = clear, reading, pace
        if clear > CLEAR:
            break
    print(f'{text} is read as "{reading}" at {pace}' if best[0] > .5 else f'{text} is hard to understand')
    return best[1:]


def readings(texts):
    """{text: how it is read, pace}"""
    known = {}
    for line in READINGS.read_text().splitlines() if READINGS.exists() else []:
        text, pace, reading = line.split(' | ')
        known[text] = reading, float(pace)
    words = sorted({text for text in texts if ' ' not in text})
    for text in words:
        if text not in known:
            known[text] = clearest(text)
            READINGS.write_text(''.join(f'{text} | {pace} | {reading}\n' for text, (reading, pace) in sorted(known.items())))
    return {text: known.get(text, (text, PACE)) for text in texts}


def make(path, reading, pace):
    """Whether it had to be spoken anew."""
    file, title = ASSETS / path, f'{pace:g} {reading}'
    if file.exists():
        told = re.search(rb'title=([\d.]+ .*?)\x01', file.read_bytes(), re.DOTALL)
        if not told or told[1] == title.encode():
            return False
    print(f'{path}: {reading}', *voice.sounds_of(reading), sep='   ')
    write_ogg(file, voice.spoken(reading, pace), quality=2, title=title)
    return True


def all_texts():
    """{path below assets: text}"""
    lines = {path: text for _, texts in numbered_banks().values() for path, text in texts.items()}
    return phrases() | story_pieces() | words() | lines


def main():
    texts = all_texts()
    known = readings(texts.values())
    new = sum(make(path, *known[text]) for path, text in texts.items())
    for file, (prefix, lines) in numbered_banks().items():
        list_bank(file, prefix, lines)
    wanted = set(texts).union(*(write_bank(course) for course in sorted((ASSETS / 'words').iterdir()) if course.is_dir()))
    for file in SPEECH.rglob('*.ogg'):
        if file.relative_to(ASSETS).as_posix() not in wanted:
            file.unlink()
    print(f'{len(wanted)} clips, {new} of them spoken anew')


if __name__ == '__main__':
    main()

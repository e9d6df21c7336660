#!/usr/bin/python3
"""Makes assets/languageDictionaries from tools/languages.txt. Run it after changing that file."""

import json
import pathlib
import re
import sys

import made

HERE = pathlib.Path(__file__).resolve().parent
FOLDER = HERE.parent / "assets/languageDictionaries"

LETTERS = "c d e f g a b".split()
ACCIDENTALS = "c_sharp d_flat d_sharp e_flat f_sharp g_flat g_sharp a_flat a_sharp b_flat".split()
SUNG = "do re mi fa so la ti".split()
SIGNS = {"sharp": "♯", "flat": "♭"}


def read(path):
    """Gives for each language its names and its texts by key, in the order of the file."""
    languages = []
    for number, line in enumerate(path.read_text(encoding="utf-8").splitlines(), 1):
        if not line or line.startswith("#"):
            continue
        if heading := re.fullmatch(r"\[(.+)\]", line):
            languages.append((heading[1].split(", "), {}))
        elif entry := re.fullmatch(r"(\w+) = (.+)", line):
            languages[-1][1][entry[1]] = entry[2]
        else:
            sys.exit(f"{path.name}: line {number} is neither a language nor a text")
    return languages


def signed(key, names):
    """C sharp as "C♯", for the languages that have no word of its own for it."""
    letter, sign = key.split("_")
    return names[letter] + SIGNS[sign]


def notes(texts):
    """The names of the notes by their keys; takes what describes them out of the texts."""
    letters = dict(zip(LETTERS, texts.pop("letters", "C D E F G A B").split(), strict=True))
    own = texts.pop("accidentals", None)
    accidentals = own.split() if own else [signed(key, letters) for key in ACCIDENTALS]
    sung = dict(zip(SUNG, texts.pop("do_re_mi").split(), strict=True))
    names = letters | dict(zip(ACCIDENTALS, accidentals, strict=True)) | sung
    for key in ACCIDENTALS:
        letter, sign = key.split("_")
        sung_key = f"{SUNG[LETTERS.index(letter)]}_{sign}"
        names[sung_key] = signed(sung_key, sung)
    return names


def dictionary(texts):
    names = notes(texts)
    find = texts.pop("find")
    items = {f"piano_note_{key}": name for key, name in names.items()}
    items |= {f"learning_card_find_{letter}": find.format(note=names[letter]) for letter in LETTERS}
    return items | texts


def main():
    for file in FOLDER.glob("*.json"):
        file.unlink()
    untranslated = dict(sorted(read(HERE / "languages-adults.txt")[0][1].items()))
    expected = None
    for names, texts in read(HERE / "languages.txt"):
        items = dictionary(texts)
        items |= {key: text for key, text in untranslated.items() if key not in items}
        expected = expected or items.keys()
        if items.keys() != expected:
            sys.exit(f"{names[0]}: not the same texts as in the first language: {sorted(items.keys() ^ expected)}")
        lines = [json.dumps({"key": key, "value": value}, ensure_ascii=False) for key, value in items.items()]
        content = '{"items": [\n' + ",\n".join(lines) + "\n]}"
        for name in names:
            made.save(FOLDER / f"{name}.json", content)


if __name__ == "__main__":
    main()

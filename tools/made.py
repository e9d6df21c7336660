"""JSON files that tools make say so in their first line, for the next run writes them anew."""
import json
import re
import sys
from pathlib import Path


def save(file, text):
    file = Path(file)
    file.parent.mkdir(parents=True, exist_ok=True)
    note = f'// Made by tools/{Path(sys.argv[0]).name}, whose next run writes it anew: change it there.\n'
    file.write_text(note + text + '\n', encoding='utf-8')


def load(file):
    try:
        return json.loads(re.sub('^//.*', '', Path(file).read_text(encoding='utf-8')))
    except json.JSONDecodeError as error:
        sys.exit(f'{file}:{error.lineno}: {error.msg}')

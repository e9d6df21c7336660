"""The voice that speaks and sings for the other tools.

It runs in an environment of its own, made at the first run: a tool that imports this module starts again there.

A text may tell how a word sounds, "[Kelvaro](/kɛlvˈɑɹO/)"; the signs are those of hibari's vocabulary. What stands in
braces is spoken, but not heard: "{One day Cat puts on} a hat {and runs.}" gives a hat in the midst of a sentence.
"""
import fcntl
import hashlib
import os
import re
import subprocess
import sys
from functools import cache
from itertools import groupby
from operator import itemgetter
from pathlib import Path

PACKAGES = Path(__file__).with_name('voice-packages.txt')


def move_in():
    """Starts the program again where the voice's packages are."""
    caches = Path(os.environ.get('XDG_CACHE_HOME') or Path.home() / '.cache') / 'kelvaro'
    home = caches / f'voice-{hashlib.sha256(PACKAGES.read_bytes()).hexdigest()[:12]}'
    if Path(sys.prefix) == home:
        return
    caches.mkdir(parents=True, exist_ok=True)
    with open(f'{home}.lock', 'w') as lock:
        fcntl.flock(lock, fcntl.LOCK_EX)
        if not (home / 'complete').exists():
            subprocess.run([sys.executable, '-m', 'venv', '--clear', home], check=True)
            subprocess.run([home / 'bin/pip', 'install', '--quiet', '--requirement', PACKAGES], check=True)
            (home / 'complete').touch()
    python = str(home / 'bin/python')    # by its whole path, from which it knows its packages
    os.execv(python, [python, *sys.argv])


move_in()

import hibari
import numpy as np
import onnx
import onnxruntime
from hibari import dsp

from sounds import RATE, finish, trimmed

LEVEL = 2    # dB above the loudest of the short sounds
SILENCE = .01    # share of the peak below which a sentence hasn't begun, or is over
PAUSE = .25    # seconds between two sentences
FRAME = dsp.HOP / dsp.SR    # seconds for which there is one pitch
UNIT = 2 * FRAME    # seconds by which the length of a sound is counted
CUT = .006    # seconds in which a word fades that runs on into unheard ones
SIGNS = ',;:…—'    # at which the voice pauses
LENGTHS, PITCH = '/Round_output_0', 'f0'    # where the model knows them

# Where the dictionary errs: the letter A is no article, and "no" at a sentence's end no number.
CORRECTED = {
    r'\bA(?=[.!?])': '[A](/ˈA/)',
    r'\bno(?=[.!?])': '[no](/nˈO/)',
    r'\b[Kk]elvaro\b': '[Kelvaro](/kɛlvˈɑɹO/)',
}


@cache
def speaker():
    return hibari.Hibari()


def session(graph):
    options = onnxruntime.SessionOptions()
    options.intra_op_num_threads = options.inter_op_num_threads = 1    # always the same sum
    options.log_severity_level = 3
    return onnxruntime.InferenceSession(graph.SerializeToString(), options, providers=['CPUExecutionProvider'])


@cache
def speaking():
    """The model, which also tells how long each sound lasts."""
    model = onnx.load(speaker().model_path)
    model.graph.output.append(onnx.helper.make_empty_tensor_value_info(LENGTHS))
    return session(model)


@cache
def singing():
    """The model, told how long each sound lasts and how high it is."""
    model = onnx.load(speaker().model_path)
    for name, own, shape in ((LENGTHS, 'lengths', ('L',)), (PITCH, 'pitch', (1, 'F'))):
        model.graph.input.append(onnx.helper.make_tensor_value_info(own, onnx.TensorProto.FLOAT, shape))
        for node in model.graph.node:
            node.input[:] = [own if source == name else source for source in node.input]
    return session(model)


def sounds_of(text):
    """How it is said, sentence by sentence."""
    text = re.sub('[{}]', '', text)
    for wrong, right in CORRECTED.items():
        text = re.sub(wrong, right, text)
    sentences = speaker().phonemize(text)
    # After a single letter a full stop is lost.
    return [sounds + '.' if text[-1] == '.' and sounds[-1].isalpha() else sounds for sounds in sentences]


def hearing_of(text):
    """For each word whether it is heard."""
    is_heard = True
    for word in text.split():
        is_heard = is_heard and word[0] != '{'
        yield is_heard
        is_heard = is_heard or word[-1] == '}'


def said(sounds, pace):
    """The samples, and the place where each sound ends."""
    ids = np.array([speaker().ids(sounds)])
    *spectrum, lengths = speaking().run(None, {'ids': ids, 'speed': np.float32([pace])})
    samples = dsp.synth(*(part[0] for part in spectrum), np.random.default_rng(1))
    return samples, np.cumsum(np.maximum(lengths, 1)) * UNIT * dsp.SR


def resampled(samples):
    """At the app's own rate."""
    return np.fft.irfft(np.fft.rfft(samples), round(len(samples) * RATE / dsp.SR)) * RATE / dsp.SR


def quietest(samples, start, end):
    around = round(.01 * dsp.SR)
    power = np.convolve(samples[int(start) - around:int(end) + around] ** 2, np.ones(2 * around), 'valid')
    return start + np.argmin(power)


def sentence(sounds, hearing, pace):
    """What is heard of it, cut out where it is quietest between two words."""
    samples, ends = said(sounds, pace)
    now = np.arange(len(samples))
    loudness, start, place = np.zeros(len(samples)), -np.inf, 0
    for is_heard, words in groupby(zip(sounds.split(' '), hearing, strict=True), itemgetter(1)):
        part = ' '.join(word for word, _ in words)
        last_letter = place + len(part.rstrip(SIGNS))
        place += len(part) + 1
        end = quietest(samples, ends[last_letter], ends[place]) if place < len(sounds) else np.inf
        if is_heard:
            loudness = np.maximum(loudness, np.clip(np.minimum(now - start, end - now) / CUT / dsp.SR, 0, 1))
        start = end
    return resampled(samples * loudness)


def spoken(text, pace):
    """The samples of a text, ready to be played. Where the sentence before or after isn't heard, a pause stands for it."""
    hearing, parts, pause = list(hearing_of(text)), [], np.zeros(round(PAUSE * RATE))
    for sounds in sounds_of(text):
        count = len(sounds.split(' '))
        parts.append(trimmed(sentence(sounds, hearing[:count], pace), SILENCE) if any(hearing[:count]) else None)
        hearing = hearing[count:]
    said = [piece for part in parts if part is not None for piece in (pause, part)][1:]
    return np.concatenate([pause[:0 if parts[0] is not None else None], finish(np.concatenate(said), LEVEL, SILENCE),
                           pause[:0 if parts[-1] is not None else None]])


def sung(sounds, lengths, pitch):
    """The samples of one line. A length counts UNITs, with one for the silence at either end; a pitch in Hz lasts a FRAME."""
    told = {'ids': np.array([speaker().ids(sounds)]), 'speed': np.float32([1]),
            'lengths': np.float32(lengths), 'pitch': np.float32([pitch])}
    spectrum = singing().run(['lh', 'theta', 'ln', 'lr', 'phi'], told)
    return resampled(dsp.synth(*(part[0] for part in spectrum), np.float32(pitch), np.random.default_rng(1)))


def natural_lengths(sounds):
    """As one speaks."""
    [lengths] = speaking().run([LENGTHS], {'ids': np.array([speaker().ids(sounds)]), 'speed': np.float32([1])})
    return np.maximum(lengths, 1)

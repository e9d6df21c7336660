"""The voice that speaks for the other tools.

It runs in an environment of its own, made at the first run: a tool that imports this module starts again there.
A text may tell how a word sounds, "[Kelvaro](/kɛlvˈɑɹO/)"; the signs are those of hibari's vocabulary.
"""
import fcntl
import hashlib
import os
import re
import subprocess
import sys
from functools import cache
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
    os.execv(home / 'bin/python', ['python', *sys.argv])


move_in()

import hibari
import numpy as np
import onnx
import onnxruntime
from hibari import dsp

from sounds import RATE

PAUSE = .25    # seconds between two sentences
STEP = 2 * dsp.HOP    # samples that one unit of a sound's length stands for
DURATIONS = '/Round_output_0'    # where the model knows how many such units each sound lasts
UNHEARD = 'ʘ'    # stands around sounds that are spoken and then cut out

# Where the dictionary errs: the letter A is no article, and "no" at a sentence's end no number.
CORRECTED = {
    r'\bA(?=[.!?])': '[A](/ˈA/)',
    r'\bno(?=[.!?])': '[no](/nˈO/)',
    r'\b[Kk]elvaro\b': '[Kelvaro](/kɛlvˈɑɹO/)',
}


def corrected(text):
    for wrong, right in CORRECTED.items():
        text = re.sub(wrong, right, text)
    return text


@cache
def speaker():
    return hibari.Hibari()


@cache
def model():
    """The one that also tells how long each sound lasts."""
    graph = onnx.load(speaker().model_path)
    graph.graph.output.append(onnx.helper.make_empty_tensor_value_info(DURATIONS))
    options = onnxruntime.SessionOptions()
    options.intra_op_num_threads = options.inter_op_num_threads = 1    # always the same sum
    return onnxruntime.InferenceSession(graph.SerializeToString(), options, providers=['CPUExecutionProvider'])


def resampled(samples):
    """At the app's own rate."""
    return np.fft.irfft(np.fft.rfft(samples), round(len(samples) * RATE / dsp.SR)) * RATE / dsp.SR


def sentence(sounds, pace):
    """The samples of its parts: it is cut where unheard sounds begin and end, and those are left out."""
    ids = np.array([speaker().ids(sounds)])
    *spectrum, pitch, durations = (out[0] for out in model().run(None, {'ids': ids, 'speed': np.float32([pace])}))
    ends = np.cumsum(np.maximum(durations.reshape(-1), 1)) * STEP
    samples = dsp.synth(*spectrum, pitch, np.random.default_rng(1))
    cuts, said = [0], 0
    for sound in sounds:
        if sound == UNHEARD:
            cuts.append(int(ends[said]))
        said += sound in speaker().vocab
    cuts.append(len(samples))
    return [resampled(samples[start:end]) for start, end in zip(cuts[::2], cuts[1::2])]

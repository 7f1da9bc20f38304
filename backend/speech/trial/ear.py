"""Trains the ear of the speech service and writes its weights:

    apt-get download gcin-voice && dpkg -x gcin-voice_*.deb voices
    python3 ear.py voices ear.json          (numpy, torch, ffmpeg, espeak-ng; an hour on three cores)

Two people read 1,150 syllables each, and thirty voices of espeak-ng some more. Every epoch hears them anew: alone or two or three in
a row, from other throats, at other speeds, in other rooms and through other microphones.
"""
import base64
import json
import re
import subprocess
import sys
import tempfile
from concurrent.futures import ProcessPoolExecutor, ThreadPoolExecutor
from pathlib import Path

import numpy as np
import torch
from torch import nn
from torch.nn.functional import logsigmoid, relu

RATE, HOP, WINDOW, SIZE, BINS = 16000, 160, 400, 512, 257  # as in spectrum.ts
ZHUYIN_INITIALS = dict(zip('ㄅㄆㄇㄈㄉㄊㄋㄌㄍㄎㄏㄐㄑㄒㄓㄔㄕㄖㄗㄘㄙ', 'b p m f d t n l g k h j q x zh ch sh r z c s'.split()))
ZHUYIN_FINALS = dict(zip(
    'ㄚ ㄛ ㄜ ㄞ ㄟ ㄠ ㄡ ㄢ ㄣ ㄤ ㄥ ㄦ ㄧ ㄧㄚ ㄧㄝ ㄧㄠ ㄧㄡ ㄧㄢ ㄧㄣ ㄧㄤ ㄧㄥ ㄨ ㄨㄚ ㄨㄛ ㄨㄞ ㄨㄟ ㄨㄢ ㄨㄣ ㄨㄤ ㄨㄥ ㄩ ㄩㄝ ㄩㄢ ㄩㄣ ㄩㄥ'.split(),
    'a uo e ai ei ao ou an en ang eng er i ia ie iao iu ian in iang ing u ua uo uai ui uan un uang ong v ve van vn iong'.split()))
INITIALS = ['', *ZHUYIN_INITIALS.values()]
FINALS = [*dict.fromkeys(ZHUYIN_FINALS.values()), 'I']  # I is the vowel of si and shi
HISSES = {'zh', 'ch', 'sh', 'r', 'z', 'c', 's'}

hann = 0.5 - 0.5 * np.cos(2 * np.pi * np.arange(WINDOW) / (WINDOW - 1))
mel = np.linspace(*(2595 * np.log10(1 + np.array([60, 7600]) / 700)), 37)
EDGES = np.round(700 * (10 ** (mel / 2595) - 1), 2)
CUTS = np.minimum(BINS, np.ceil(EDGES * SIZE / RATE)).astype(int)
HERTZ = np.arange(BINS) * RATE / SIZE


# What the net hears. ear.ts does the same.

def spectrum(sound):
    frames = np.lib.stride_tricks.sliding_window_view(np.append(sound, np.zeros(WINDOW)), WINDOW)[::HOP][:len(sound) // HOP]
    return np.abs(np.fft.rfft(frames * hann, SIZE)) ** 2 / (SIZE * (hann ** 2).sum())


def bands(power):
    some = np.sort(power[::5], 0)
    room = some[int(len(some) * 0.08)]
    power = np.maximum(power - 1.5 * room, 0) + 0.05 * room
    decibels = lambda values: 10 * np.log10(values + 1e-10)
    total = np.sort(decibels(power[:, CUTS[0]:CUTS[-1]].sum(1)))
    levels = decibels(np.add.reduceat(power[:, :CUTS[-1]], CUTS[:-1], 1))
    return np.clip(levels - total[int(len(total) * 0.95)], -60, 0) / 20 + 1.5


# The voices, and what becomes of them on the way.

def decoded(file):
    raw = subprocess.run(['ffmpeg', '-v', 'error', '-i', file, '-ac', '1', '-ar', str(RATE), '-f', 'f32le', '-'], capture_output=True, check=True).stdout
    return np.frombuffer(raw, np.float32)


def trimmed(sound):
    loud = np.flatnonzero(np.convolve(sound ** 2, np.ones(HOP) / HOP, 'same') > (sound ** 2).max() * 1e-5)
    return sound[max(0, loud[0] - HOP):loud[-1] + 2 * HOP]


def read(folder, speaker):
    """(speaker, initial, final, sound) of each syllable. Folders with a consonant alone have none."""
    files = {}
    for file in sorted(Path(folder).glob(f'usr/share/gcin-voice/ogg/*/{speaker}.ogg')):
        first, rest = re.match('([ㄅ-ㄙ]?)([ㄚ-ㄩ]*)', file.parent.name).groups()
        initial = ZHUYIN_INITIALS.get(first, '')
        final = ZHUYIN_FINALS.get(rest) or (initial in HISSES and 'I')
        if final:
            files[file] = INITIALS.index(initial), FINALS.index(final)
    with ThreadPoolExecutor(3) as pool:
        return [(speaker, *syllable, trimmed(sound)) for syllable, sound in zip(files.values(), pool.map(decoded, files))]


SPEAK = Path(__file__).parents[2] / 'content/speak.py'
VOICES = ('m1 m2 m3 m4 m5 m6 m7 m8 f1 f2 f3 f4 f5 klatt klatt2 klatt4 Alex Andrea anika linda steph travis norbert Michael Mario Jacky Denis Lee '
          'Marco quincy').split()
ALONE = {'i': 'yi', 'in': 'yin', 'ing': 'ying', 'iu': 'you', 'u': 'wu', 'ui': 'wei', 'un': 'wen', 'ong': 'weng', 'v': 'yu', 've': 'yue', 'van': 'yuan', 'vn': 'yun'}


def pinyin(initial, final):
    if not initial:
        return ALONE.get(final) or re.sub('^u', 'w', re.sub('^i', 'y', final))
    if initial in 'jqx':
        return initial + final.replace('v', 'u')
    return initial + {'I': 'i', 'uo': 'o' if initial in 'bpmf' else 'uo'}.get(final, final).replace('v', 'ü')


def synthetic(syllables, each=130):
    """Some of these syllables by every voice of espeak-ng."""
    chance = np.random.default_rng(1)
    for voice in VOICES:
        some = [syllables[i] for i in chance.permutation(len(syllables))[:each]]
        with tempfile.NamedTemporaryFile(suffix='.wav') as file:
            phrases = [{'say': pinyin(INITIALS[initial], FINALS[final]) + str(chance.integers(1, 5)), 'rest': 0.1} for initial, final in some]
            order = {'voice': f'cmn-latn-pinyin+{voice}', 'speed': int(chance.integers(90, 150)), 'pitch': int(chance.integers(20, 80)), 'range': 80, 'file': file.name, 'phrases': phrases}
            told = subprocess.run([sys.executable, SPEAK], input=json.dumps(order), capture_output=True, check=True, text=True).stdout
            sound = decoded(file.name)
        for (initial, final), phrase in zip(some, json.loads(told)['spoken']):
            yield voice, initial, final, sound[phrase['starts'][0] * RATE // 1000:phrase['end'] * RATE // 1000]


def curve(chance, decibels):
    """A smooth course over the frequencies, as a microphone or a room has it."""
    return np.interp(np.arange(BINS), np.linspace(0, BINS - 1, 6), chance.normal(0, decibels, 6))


def moved(values, factor):
    """What stood at a frequency now stands `factor` times as high."""
    at = np.arange(BINS) / factor
    low = np.minimum(at.astype(int), BINS - 2)
    share = np.minimum(at - low, 1)
    return values[:, low] * (1 - share) + values[:, low + 1] * share


def other_throat(power, mouth, pitch):
    """Vowels and pitch, each higher or lower by its own factor."""
    logs = np.log(power + 1e-12)
    smooth = np.fft.irfft(logs, SIZE)
    smooth[28:-27] = 0
    envelope = np.fft.rfft(smooth).real
    return np.exp(moved(envelope, mouth) + moved(logs - envelope, pitch))


def other_room(chance, sound):
    time = np.arange(RATE // 4)
    echo = chance.normal(0, 1, len(time)) * np.exp(-time / (chance.uniform(0.02, 0.12) * RATE))
    echo[:int(chance.uniform(0.001, 0.006) * RATE)] = 0
    echo *= 10 ** (-chance.uniform(3, 18) / 20) / np.sqrt((echo ** 2).sum())
    echo[0] = 1
    length = 1 << (len(sound) + len(echo)).bit_length()
    return np.fft.irfft(np.fft.rfft(sound, length) * np.fft.rfft(echo, length), length)[:len(sound)]


def reading(chance, voices):
    """One recording as the service may get it, and its syllables."""
    is_man = voices[0][0] == '3'
    count = chance.choice([1, 2, 3], p=[0.65, 0.25, 0.1])
    picked = [voices[i] for i in chance.integers(0, len(voices), count)]
    silence = lambda least, most: np.zeros(int(chance.uniform(least, most) * RATE))
    parts = [silence(0.12, 0.4)]
    for _, _, _, sound in picked:
        sound = sound / np.sqrt((sound ** 2).mean()) * 0.08 * 10 ** (chance.normal(0, 2) / 20)
        fade = min(int(chance.uniform(0.01, 0.09) * RATE), len(sound))  # one of the speakers was cut off at once
        sound[-fade:] *= np.linspace(1, 0, fade) ** 0.7
        overlap = min(int(chance.uniform(0, 0.06) * RATE), len(sound) // 4, len(parts[-1]) // 4) if len(parts) > 1 else 0
        if overlap and chance.random() < 0.6:
            rise = np.linspace(0, 1, overlap)
            sound[:overlap] = sound[:overlap] * rise + parts[-1][-overlap:] * (1 - rise)
            parts[-1] = parts[-1][:-overlap]
        elif len(parts) > 1:
            parts.append(silence(0, 0.25))
        parts.append(sound)
    sound = np.concatenate([*parts, silence(0.12, 0.4)])
    power = spectrum(other_room(chance, sound) if chance.random() < 0.6 else sound)
    if chance.random() < 0.85:
        power = other_throat(power, *(chance.uniform((0.88, 0.8), (1.42, 2.4)) if is_man else chance.uniform((0.78, 0.55), (1.32, 1.6))))
    at = np.arange(0, len(power) - 1.001, np.exp(chance.uniform(-0.9 if count == 1 else -0.4, 0.3)))
    share = (at % 1)[:, None]
    power = power[at.astype(int)] * (1 - share) + power[at.astype(int) + 1] * share

    microphone = curve(chance, 4)
    if chance.random() < 0.25:
        microphone -= np.maximum(0, HERTZ - chance.uniform(3300, 6000)) / chance.uniform(8, 60)
    if chance.random() < 0.3:
        microphone -= np.maximum(0, chance.uniform(150, 350) - HERTZ) / 8
    power *= 10 ** (microphone / 10)
    colour = 10 ** ((curve(chance, 5) - np.linspace(0, chance.uniform(0, 25), BINS)) / 10)
    loudness = np.sort(power.sum(1))[int(len(power) * 0.9)] * 10 ** (-chance.uniform(8, 50) / 10)
    noise = loudness * colour / colour.sum() * chance.exponential(1, power.shape) + 10 ** -9.5
    power = power + noise + 2 * np.sqrt(power * noise) * np.cos(chance.uniform(0, 2 * np.pi, power.shape))
    return bands(power).astype(np.float32), [(initial, final) for _, initial, final, _ in picked]


def readings(job):
    seed, count, speakers = job
    chance = np.random.default_rng(seed)
    return [reading(chance, speakers[i % len(speakers)]) for i in range(count)]


# The net: for every 40 ms whether a syllable sounds there, and its initial and final.

def layer(inputs, outputs, stride=1, spread=1):
    return nn.Sequential(nn.Conv1d(inputs, outputs, 5, stride, 2 * spread, spread, bias=False), nn.BatchNorm1d(outputs))


class Ear(nn.Module):
    def __init__(self, width=96):
        super().__init__()
        self.begin = nn.ModuleList([layer(36, width, 2), layer(width, width, 2)])
        self.middle = nn.ModuleList([layer(width, width, 1, spread) for spread in (1, 2, 2)])
        self.end = nn.Conv1d(width, 1 + len(INITIALS) + len(FINALS), 1)
        self.drop = nn.Dropout(0.15)

    def forward(self, rows):
        for one in self.begin:
            rows = relu(one(rows))
        for one in self.middle:
            rows = self.drop(rows)
            rows = rows + relu(one(rows))
        there, initials, finals = self.end(self.drop(rows)).split([1, len(INITIALS), len(FINALS)], 1)
        return there[:, 0], initials.log_softmax(1), finals.log_softmax(1)


def unlikeliness(heard, lengths, syllables, counts):
    """How unlikely these syllables are in this order, wherever they may stand: nobody says where."""
    there, initials, finals = heard
    pick = lambda kinds, column: kinds.gather(1, syllables[:, :, column, None].expand(-1, -1, there.shape[1]))
    here = logsigmoid(there)[:, None] + pick(initials, 0) + pick(finals, 1)
    nothing = logsigmoid(-there)
    never = torch.full((len(there), 1), -1e4)
    ways = torch.cat([torch.zeros(len(there), 1), never.expand(-1, syllables.shape[1])], 1)
    for moment in range(there.shape[1]):
        further = torch.cat([never, ways[:, :-1] + here[:, :, moment]], 1)
        ways = torch.where((moment < lengths)[:, None], torch.logaddexp(ways + nothing[:, moment, None], further), ways)
    return -ways.gather(1, counts[:, None]).mean()


def batches(heard, size=128):
    """Recordings of about the same length go together."""
    heard = sorted(heard, key=lambda one: len(one[0]))
    for start in np.random.permutation(range(0, len(heard), size)):
        some = heard[start:start + size]
        rows = torch.zeros(len(some), 36, len(some[-1][0]))
        syllables = torch.zeros(len(some), 3, 2, dtype=torch.long)
        for i, (sound, said) in enumerate(some):
            rows[i, :, :len(sound)] = torch.from_numpy(sound.T)
            syllables[i, :len(said)] = torch.tensor(said)
        yield rows, torch.tensor([-(-len(sound) // 4) for sound, _ in some]), syllables, torch.tensor([len(said) for _, said in some])


def train(speakers, epochs=40, count=12000, workers=3):
    torch.set_num_threads(1)
    ear = Ear()
    optimizer = torch.optim.AdamW(ear.parameters(), weight_decay=0.02)
    schedule = torch.optim.lr_scheduler.OneCycleLR(optimizer, 3e-3, total_steps=epochs * -(-count // 128), pct_start=0.2)
    with ProcessPoolExecutor(workers) as pool:
        order = lambda epoch: [pool.submit(readings, (epoch * 100 + i, count // 10, speakers)) for i in range(10)]
        coming = order(0)
        for epoch in range(epochs):
            heard, coming = [one for job in coming for one in job.result()], order(epoch + 1) if epoch + 1 < epochs else []
            losses = []
            for rows, lengths, syllables, counts in batches(heard):
                loss = unlikeliness(ear(rows), lengths, syllables, counts)
                optimizer.zero_grad()
                loss.backward()
                nn.utils.clip_grad_norm_(ear.parameters(), 5)
                optimizer.step()
                schedule.step()
                losses.append(loss.item())
            print(epoch + 1, round(np.mean(losses), 2), flush=True)
    return ear.eval()


def weights(ear):
    """Whole numbers from -127 to 127 with one scale for each output."""
    def folded(one):
        convolution, norm = one
        gain = norm.weight / torch.sqrt(norm.running_var + norm.eps)
        return convolution, convolution.weight * gain[:, None, None], norm.bias - norm.running_mean * gain

    for convolution, values, bias in [*map(folded, [*ear.begin, *ear.middle]), (ear.end, ear.end.weight, ear.end.bias)]:
        scale = values.abs().amax((1, 2)) / 127
        numbers = torch.round(values / scale[:, None, None]).permute(2, 0, 1).contiguous().numpy().astype(np.int8)
        yield {'stride': convolution.stride[0], 'spread': convolution.dilation[0], 'shape': numbers.shape,
               'bias': [round(value, 5) for value in bias.tolist()], 'scale': [float(f'{value:.5g}') for value in scale.tolist()],
               'weights': base64.b64encode(numbers.tobytes()).decode()}


if __name__ == '__main__':
    people = [read(sys.argv[1], speaker) for speaker in '35']
    robots = list(synthetic(sorted({(initial, final) for voices in people for _, initial, final, _ in voices})))
    ear = train([*people, *people, robots], *map(int, sys.argv[3:]))
    with torch.no_grad():
        net = {'initials': INITIALS, 'finals': FINALS, 'edges': EDGES.tolist(), 'layers': list(weights(ear))}
    Path(sys.argv[2]).write_text(json.dumps(net, separators=(',', ':')))

"""Speaks phrases of pinyin into a WAV file and prints when each syllable begins.

Reads {"voice", "speed", "pitch", "range", "file", "phrases": [{"say": "jing4 ye4 si1", "rest": 0.6}]}
from standard input. The synthesiser's command says nothing about time, its library does.
"""
import json
import sys
import wave
from ctypes import CDLL, CFUNCTYPE, POINTER, Structure, Union, c_char, c_char_p, c_int, c_short, c_uint, c_void_p, string_at

AUDIO_OUTPUT_SYNCHRONOUS = 2
CHARS_UTF8 = 1
RATE, PITCH, RANGE = 1, 3, 4
LIST_END, WORD = 0, 1
QUIET = 120


class Id(Union):
    _fields_ = [('number', c_int), ('name', c_char_p), ('string', c_char * 8)]


class Event(Structure):
    _fields_ = [('type', c_int), ('unique', c_uint), ('text', c_int), ('length', c_int),
                ('ms', c_int), ('sample', c_int), ('user', c_void_p), ('id', Id)]


score = json.load(sys.stdin)
espeak = CDLL('libespeak-ng.so.1')
rate = espeak.espeak_Initialize(AUDIO_OUTPUT_SYNCHRONOUS, 0, None, 0)
pcm, onsets = bytearray(), []


@CFUNCTYPE(c_int, POINTER(c_short), c_int, POINTER(Event))
def receive(samples, count, events):
    if samples and count:
        pcm.extend(string_at(samples, count * 2))
    at = 0
    while events[at].type != LIST_END:
        # The end of a phrase sometimes arrives as a word without letters.
        if events[at].type == WORD and events[at].length:
            onsets.append(events[at].sample)
        at += 1
    return 0


def speak(text):
    """The samples of one phrase without the silence around it, and where its syllables begin."""
    pcm.clear()
    onsets.clear()
    data = text.encode()
    espeak.espeak_Synth(data, len(data) + 1, 0, 1, 0, CHARS_UTF8, None, None)
    espeak.espeak_Synchronize()
    sound = memoryview(bytes(pcm)).cast('h')
    if len(onsets) != len(text.split()):
        sys.exit(f'{len(onsets)} syllables heard in: {text}')
    loud = [i for i in range(0, len(sound), 16) if abs(sound[i]) > QUIET]
    first, last = min(loud[0], onsets[0] + rate // 20), loud[-1] + rate // 50
    return sound[first:last], [max(0, onset - first) for onset in onsets]


espeak.espeak_SetSynthCallback(receive)
espeak.espeak_SetVoiceByName(score['voice'].encode())
for parameter, value in ((RATE, score['speed']), (PITCH, score['pitch']), (RANGE, score['range'])):
    espeak.espeak_SetParameter(parameter, value, 0)

spoken, length = [], 0
with wave.open(score['file'], 'wb') as out:
    out.setparams((1, 2, rate, 0, 'NONE', None))

    def write(samples, count):
        global length
        out.writeframesraw(samples)
        length += count

    write(bytes(rate // 5 * 2), rate // 5)
    for phrase in score['phrases']:
        sound, syllables = speak(phrase['say'])
        starts = [round((length + s) * 1000 / rate) for s in syllables]
        write(sound.tobytes(), len(sound))
        spoken.append({'starts': starts, 'end': round(length * 1000 / rate)})
        rest = int(phrase['rest'] * rate)
        write(bytes(rest * 2), rest)

json.dump({'spoken': spoken, 'length': round(length * 1000 / rate)}, sys.stdout)

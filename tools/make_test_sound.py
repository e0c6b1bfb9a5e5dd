#!/usr/bin/env python3
"""Writes a few seconds of drums and a sung melody with a harsh ring and hiss behind it: make_test_sound.py FILE.wav"""
import array
import math
import random
import sys
import wave

RATE = 44100
BEAT = RATE * 6 // 10  # samples at 100 beats per minute
BEATS = 16
START = RATE // 4  # of the music; the hiss is heard before it

if len(sys.argv) != 2 or sys.argv[1] == "--help":
    sys.exit(__doc__)

random.seed(7)
sound = [random.gauss(0, 0.0012) for _ in range(START + BEAT * BEATS)]  # hiss


def add(start, samples):
    for i, sample in enumerate(samples, START + start):
        if i < len(sound):
            sound[i] += sample


def kick():
    phase = 0
    for i in range(RATE // 3):
        seconds = i / RATE
        phase += 2 * math.pi * (48 + 110 * math.exp(-seconds * 30)) / RATE
        yield 0.55 * math.exp(-seconds * 12) * math.sin(phase)


def snare():
    for i in range(RATE // 4):
        seconds = i / RATE
        skin = math.sin(2 * math.pi * 190 * seconds) * math.exp(-seconds * 28)
        yield 0.2 * skin + 0.13 * random.uniform(-1, 1) * math.exp(-seconds * 20)


def hat():
    last = 0
    for i in range(RATE // 20):
        noise = random.uniform(-1, 1)
        yield 0.07 * (noise - last) * math.exp(-i / RATE * 90)
        last = noise


def resonator(samples, frequency, width):
    """What a cavity of the mouth does to the sound of the throat."""
    radius = math.exp(-math.pi * width / RATE)
    angle = 2 * math.pi * frequency / RATE
    gain = 2 * math.sin(angle) * (1 - radius)
    turn = 2 * radius * math.cos(angle)
    last = before = 0
    result = []
    for sample in samples:
        last, before = gain * sample + turn * last - radius * radius * before, last
        result.append(last)
    return result


def sing(pitch, formants, length):
    phase = 0
    throat = []
    for i in range(length):
        vibrato = 1 + 0.012 * math.sin(2 * math.pi * 5.5 * i / RATE)
        phase = (phase + pitch * vibrato / RATE) % 1
        fade = min(i / 1500, 1, (length - i) / 4000)
        throat.append(fade * ((1 - phase) ** 6 - 1 / 7))
    parts = [resonator(throat, frequency, 90) for frequency in formants]
    ring = resonator(throat, 3150, 12)
    return [sum(samples[:-1]) + 12 * samples[-1] for samples in zip(*parts, ring)]


for beat in range(BEATS):
    add(beat * BEAT, kick() if beat % 2 == 0 else snare())
    add(beat * BEAT, hat())
    add(beat * BEAT + BEAT // 2, hat())

A, E, I, O = (750, 1150, 2600), (480, 1900, 2550), (290, 2250, 3000), (450, 800, 2600)
for beat, pitch, vowel in [(4, 196, A), (5, 220, E), (6, 247, I), (8, 262, O), (9, 247, A), (10, 196, E), (12, 220, A)]:
    add(beat * BEAT, sing(pitch, vowel, BEAT * 9 // 10))

# Room above the peaks, so that what comes out can be as loud as what went in.
loudest = max(abs(sample) for sample in sound)
with wave.open(sys.argv[1], "wb") as file:
    file.setnchannels(1)
    file.setsampwidth(2)
    file.setframerate(RATE)
    file.writeframes(array.array("h", (round(sample / loudest * 18000) for sample in sound)).tobytes())

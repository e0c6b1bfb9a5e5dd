#!/usr/bin/env python3
"""Draws resources/pictures/Eq*.tga: the response of each type of equalizer band, bright with a dark rim so that it
shows on any background."""
import math
import pathlib
import struct

WIDTH, HEIGHT = 26, 16
LINE_RADIUS, RIM_RADIUS = 0.75, 1.75  # pixels
LINE, RIM, AREA = (255, 250, 240), (20, 20, 24), (255, 160, 40)
RIM_OPACITY, AREA_OPACITY = 0.6, 0.5
SAMPLES = 6  # in each direction of a pixel


def step(x, place, width):
    return 1 / (1 + math.exp(-(x - place) / width))


# The height of each curve over its width: 0 and 1 lie on the rows LOW and HIGH, a ninth is one row.
LOW, HIGH = 12.5, 3.5
CURVES = {
    "peak": lambda x: math.exp(-((x - 0.5) / 0.15) ** 2),
    "lowshelf": lambda x: 1 - step(x, 0.5, 0.05),
    "highshelf": lambda x: step(x, 0.5, 0.05),
    "lowpass": lambda x: 7 / 9 - 5 * max(0, x - 0.4) ** 2.2,
    "highpass": lambda x: 7 / 9 - 5 * max(0, 0.6 - x) ** 2.2,
    "bandpass": lambda x: 1 - 16 * abs(x - 0.5) ** 2.2,
    "notch": lambda x: 7 / 9 - 8 / 9 * math.exp(-((x - 0.5) / 0.08) ** 2),
}


def curve_points(curve):
    """The curve in pixels, densely enough that the distance to a point is that to the line."""
    places = [i / 20 for i in range(20 * WIDTH + 1)]
    return [(x, LOW - curve(x / WIDTH) * (LOW - HIGH)) for x in places]


def sample(points, x, y):
    """Colour and opacity at one place."""
    distance = min(math.hypot(px - x, py - y) for px, py in points)
    if distance < LINE_RADIUS:
        return LINE, 1
    if distance < RIM_RADIUS:
        return RIM, RIM_OPACITY
    return AREA, AREA_OPACITY if y > points[round(x * 20)][1] else 0


def pixel(points, column, row):
    red = green = blue = opacity = 0
    for i in range(SAMPLES * SAMPLES):
        x = column + (i % SAMPLES + 0.5) / SAMPLES
        y = row + (i // SAMPLES + 0.5) / SAMPLES
        color, alpha = sample(points, x, y)
        red, green, blue = (sum_ + c * alpha for sum_, c in zip((red, green, blue), color))
        opacity += alpha
    if opacity == 0:
        return bytes(4)
    return bytes(round(v) for v in (blue / opacity, green / opacity, red / opacity, 255 * opacity / SAMPLES ** 2))


TOP_DOWN = 32
header = struct.pack("<BBBHHBHHHHBB", 0, 0, 2, 0, 0, 0, 0, 0, WIDTH, HEIGHT, 32, TOP_DOWN)
folder = pathlib.Path(__file__).parent.parent / "resources/pictures"
for name, curve in CURVES.items():
    points = curve_points(curve)
    pixels = b"".join(pixel(points, column, row) for row in range(HEIGHT) for column in range(WIDTH))
    (folder / f"Eq{name}.tga").write_bytes(header + pixels)

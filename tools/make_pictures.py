#!/usr/bin/env python3
"""Draws resources/pictures/*.tga: the response of each type of equalizer band, its points, the switches of bands and
the logo, all in bright lines with a dark rim, so that they show on any background."""
import math
import pathlib
import struct

LINE_RADIUS, RIM_RADIUS = 0.75, 1.75  # pixels
LINE, RIM, AREA = (255, 250, 240), (20, 20, 24), (255, 160, 40)
RIM_OPACITY, AREA_OPACITY = 0.6, 0.5
SAMPLES = 6  # in each direction of a pixel


def dense(*corners):
    """Points on a line through the corners, so near to each other that the distance to them is that to the line."""
    points = []
    for (x0, y0), (x1, y1) in zip(corners, corners[1:]):
        count = max(1, round(10 * math.hypot(x1 - x0, y1 - y0)))
        points += [(x0 + (x1 - x0) * i / count, y0 + (y1 - y0) * i / count) for i in range(count + 1)]
    return points


def circle(x, y, radius):
    return dense(*[(x + radius * math.cos(math.tau * i / 60), y + radius * math.sin(math.tau * i / 60))
                   for i in range(61)])


class Picture:
    def __init__(self, width, height, points, is_area, area_opacity=AREA_OPACITY, line_radius=LINE_RADIUS,
                 rim_radius=RIM_RADIUS, line=LINE):
        self.width, self.height, self.points, self.is_area = width, height, points, is_area
        self.area_opacity, self.line_radius, self.rim_radius, self.line = area_opacity, line_radius, rim_radius, line

    def sample(self, x, y):
        """Colour and opacity at one place."""
        distance = min(math.hypot(px - x, py - y) for px, py in self.points)
        if distance < self.line_radius:
            return self.line, 1
        if distance < self.rim_radius:
            return RIM, RIM_OPACITY
        return AREA, self.area_opacity if self.is_area(x, y) else 0

    def pixel(self, column, row):
        red = green = blue = opacity = 0
        for i in range(SAMPLES * SAMPLES):
            x = column + (i % SAMPLES + 0.5) / SAMPLES
            y = row + (i // SAMPLES + 0.5) / SAMPLES
            color, alpha = self.sample(x, y)
            red, green, blue = (sum_ + c * alpha for sum_, c in zip((red, green, blue), color))
            opacity += alpha
        if opacity == 0:
            return bytes(4)
        return bytes(round(v) for v in (blue / opacity, green / opacity, red / opacity, 255 * opacity / SAMPLES ** 2))

    def save(self, name, top_down=True):
        rows = [b"".join(self.pixel(column, row) for column in range(self.width)) for row in range(self.height)]
        header = struct.pack("<BBBHHBHHHHBB", 0, 0, 2, 0, 0, 0, 0, 0, self.width, self.height, 32, 32 if top_down else 8)
        footer = b"" if top_down else bytes(8) + b"TRUEVISION-XFILE.\0"
        folder = pathlib.Path(__file__).parent.parent / "resources/pictures"
        (folder / f"{name}.tga").write_bytes(header + b"".join(rows if top_down else rows[::-1]) + footer)


# The height of each curve over its width: 0 and 1 lie on the rows LOW and HIGH, a ninth is one row.
WIDTH, HEIGHT = 26, 16
LOW, HIGH = 12.5, 3.5


def step(x, place, width):
    return 1 / (1 + math.exp(-(x - place) / width))


CURVES = {
    "peak": lambda x: math.exp(-((x - 0.5) / 0.15) ** 2),
    "lowshelf": lambda x: 1 - step(x, 0.5, 0.05),
    "highshelf": lambda x: step(x, 0.5, 0.05),
    "lowpass": lambda x: 7 / 9 - 5 * max(0, x - 0.4) ** 2.2,
    "highpass": lambda x: 7 / 9 - 5 * max(0, 0.6 - x) ** 2.2,
    "lowslope": lambda x: 2 / 9 + max(0, 0.6 - x) * 1.3,
    "highslope": lambda x: 2 / 9 + max(0, x - 0.4) * 1.3,
    "bandpass": lambda x: 1 - 16 * abs(x - 0.5) ** 2.2,
    "notch": lambda x: 7 / 9 - 8 / 9 * math.exp(-((x - 0.5) / 0.08) ** 2),
    "allpass": lambda x: 4 / 9,
}
for name, curve in CURVES.items():
    points = [(i / 20, LOW - curve(i / 20 / WIDTH) * (LOW - HIGH)) for i in range(20 * WIDTH + 1)]
    Picture(WIDTH, HEIGHT, points, lambda x, y: y > points[round(x * 20)][1]).save(f"Eq{name}")

# Digits and letters, 4 wide and 6 high.
SIGNS = {
    "0": [[(1, 0), (3, 0), (4, 1), (4, 5), (3, 6), (1, 6), (0, 5), (0, 1), (1, 0)]],
    "1": [[(0.5, 1.5), (2, 0), (2, 6)]],
    "2": [[(0, 1), (1, 0), (3, 0), (4, 1), (4, 2), (0, 6), (4, 6)]],
    "3": [[(0, 0), (4, 0), (2, 2.5), (3, 2.5), (4, 3.5), (4, 5), (3, 6), (1, 6), (0, 5)]],
    "4": [[(3, 6), (3, 0), (0, 4), (4, 4)]],
    "5": [[(4, 0), (0, 0), (0, 2.5), (3, 2.5), (4, 3.5), (4, 5), (3, 6), (0, 6)]],
    "6": [[(3.5, 0), (1, 0), (0, 1.5), (0, 5), (1, 6), (3, 6), (4, 5), (4, 3.5), (3, 2.5), (0, 2.5)]],
    "7": [[(0, 0), (4, 0), (1.5, 6)]],
    "8": [[(1, 0), (3, 0), (4, 1), (4, 2), (3, 3), (4, 4), (4, 5), (3, 6), (1, 6), (0, 5), (0, 4), (1, 3), (0, 2), (0, 1),
           (1, 0)], [(1, 3), (3, 3)]],
    "9": [[(0.5, 6), (3, 6), (4, 4.5), (4, 1), (3, 0), (1, 0), (0, 1), (0, 2.5), (1, 3.5), (4, 3.5)]],
    "M": [[(0, 6), (0, 0), (2, 3), (4, 0), (4, 6)]],
    "S": [[(4, 0.7), (3, 0), (1, 0), (0, 1), (0, 2), (1, 3), (3, 3), (4, 4), (4, 5), (3, 6), (1, 6), (0, 5.3)]],
    "B": [[(0, 3), (3, 3), (4, 4), (4, 5), (3, 6), (0, 6), (0, 0), (3, 0), (4, 1), (4, 2), (3, 3)]],
}


def sign(text, x, y, scale_x, scale_y):
    return sum((dense(*[(x + px * scale_x, y + py * scale_y) for px, py in line]) for line in SIGNS[text]), [])


POINT = 19
middle = POINT / 2
for number in range(11):
    points = circle(middle, middle, 7.75)
    if number == 10:
        points += sign("1", 4.5, 6.5, 1, 1) + sign("0", 9.5, 6.5, 0.75, 1)
    elif number:
        points += sign(str(number), middle - 2, 6.5, 1, 1)
    Picture(POINT, POINT, points, lambda x, y: math.hypot(x - middle, y - middle) < 7.75, line_radius=0.6,
            rim_radius=1.5).save(f"Eqeqpoint{number or ''}")

SWITCH = 11
for name, letter in {"Mute": "M", "Solo": "S", "Bypass": "B"}.items():
    points = sign(letter, 2.5, 1.5, 1.5, 8 / 6)
    off = Picture(SWITCH, SWITCH, points, lambda x, y: False, line_radius=0.7, rim_radius=1.5)
    on = Picture(SWITCH, SWITCH, points, lambda x, y: True, area_opacity=1, line_radius=0.8, rim_radius=0, line=RIM)
    off.save(f"MultiBand{name}0", top_down=False)
    on.save(f"MultiBand{name}1", top_down=False)

# A Q that holds the sound back where it sticks out.
LOGO = 32
ring = circle(15.5, 15.5, 12)


def sound(x):
    return 17 - 9 * math.exp(-((x - 13) / 2.5) ** 2) - 4 * math.exp(-((x - 20) / 2.5) ** 2)


Picture(LOGO, LOGO, ring + dense((20, 20), (28.5, 28.5)),
        lambda x, y: math.hypot(x - 15.5, y - 15.5) < 12 and y > sound(x), area_opacity=0.9, line_radius=1.5,
        rim_radius=2.75).save("logo", top_down=False)

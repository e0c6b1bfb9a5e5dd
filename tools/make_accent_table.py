#!/usr/bin/env python3
"""Writes src/core/YAccentTable.inc: the accented characters and their base characters."""
import pathlib
import unicodedata


def base_of(character):
    """The first character of the full decomposition, or None when there is nothing to fold."""
    parts = unicodedata.normalize("NFD", character)
    if len(parts) < 2 or unicodedata.combining(parts[0]):
        return None
    return parts[0] if ord(parts[0]) <= 0xFFFF else None


def is_left_alone(code):
    hangul = 0xAC00 <= code <= 0xD7A3
    balinese = 0x1B00 <= code <= 0x1B7F
    surrogate = 0xD800 <= code <= 0xDFFF
    return hangul or balinese or surrogate


pairs = []
for code in range(0xC0, 0x10000):
    base = None if is_left_alone(code) else base_of(chr(code))
    if base:
        pairs.append("{0x%04X, 0x%04X}," % (code, ord(base)))

lines = [" ".join(pairs[i:i + 7]) for i in range(0, len(pairs), 7)]
target = pathlib.Path(__file__).parent.parent / "src/core/YAccentTable.inc"
target.write_text("// Made by tools/make_accent_table.py from Unicode data.\n" + "\n".join(lines) + "\n")

#!/usr/bin/env python3
"""Writes src/io/YCodePages.inc: the names of the code pages and the characters of their bytes 0x80 to 0xFF."""
import pathlib

UNDEFINED = 0xFFFD

# Names as XML documents give them, the first being the page's own; Python's codec; bytes where we differ from it.
PAGES = [
    (["KOI8-R"], "koi8_r", {}),
    (["KOI8-U", "KOI8-RU"], "koi8_u", {}),
    (["ISO-8859-2", "latin2", "iso-ir-101"], "iso8859_2", {}),
    (["ISO-8859-3", "latin3", "iso-ir-109"], "iso8859_3", {}),
    (["ISO-8859-4", "latin4", "iso-ir-110"], "iso8859_4", {}),
    (["ISO-8859-5", "cyrillic", "iso-ir-144"], "iso8859_5", {}),
    (["ISO-8859-6", "ISO-8859-6-I", "ECMA-114", "ASMO-708", "arabic", "iso-ir-127"], "iso8859_6", {}),
    # The edition of 1987.
    (["ISO-8859-7", "ECMA-118", "greek", "iso-ir-126"], "iso8859_7",
     {0xA4: UNDEFINED, 0xA5: UNDEFINED, 0xAA: UNDEFINED}),
    # The edition of 1988.
    (["ISO-8859-8", "ISO 8859-8-I", "iso-ir-138", "hebrew"], "iso8859_8",
     {0xAF: 0x203E, 0xFD: UNDEFINED, 0xFE: UNDEFINED}),
    (["ISO-8859-9", "iso-ir-148", "latin5"], "iso8859_9", {}),
    (["ISO-8859-10", "iso-ir-157", "latin6", "ISO-8859-10:1992"], "iso8859_10", {}),
    (["ISO-8859-13"], "iso8859_13", {}),
    (["ISO-8859-14", "iso-ir-199", "latin8", "iso-celtic"], "iso8859_14", {}),
    (["ISO-8859-16", "iso-ir-226", "latin10"], "iso8859_16", {}),
    (["IBM850", "CP850"], "cp850", {}),
    (["IBM874", "CP874"], "cp874", {}),
    (["IBM866", "CP866"], "cp866", {}),
    (["windows-1250", "CP1250"], "cp1250", {}),
    (["windows-1251", "CP1251"], "cp1251", {}),
    (["windows-1252", "CP1252", "ISO-8859-1"], "cp1252", {}),
    (["windows-1253", "CP1253"], "cp1253", {}),
    (["windows-1254", "CP1254"], "cp1254", {}),
    (["windows-1255", "CP1255"], "cp1255", {}),
    (["windows-1256", "CP1256"], "cp1256", {}),
    (["windows-1257", "CP1257"], "cp1257", {}),
    (["windows-1258", "CP1258"], "cp1258", {}),
    (["Apple Roman"], "mac_roman", {}),
    (["roman8", "hp-roman8"], "hp_roman8", {byte: UNDEFINED for byte in range(0x80, 0xA0)}),
]


def character_of(byte, codec, corrections):
    return corrections.get(byte) or ord(bytes([byte]).decode(codec, "replace"))


text = "// Made by tools/make_code_pages.py.\n"
for names, codec, corrections in PAGES:
    characters = ["0x%04X" % character_of(byte, codec, corrections) for byte in range(0x80, 0x100)]
    text += "{{%s},\n {" % ", ".join('u"%s"' % name for name in names)
    text += ",\n  ".join(", ".join(characters[i:i + 16]) for i in range(0, 128, 16)) + "}},\n"
(pathlib.Path(__file__).parent.parent / "src/io/YCodePages.inc").write_text(text)

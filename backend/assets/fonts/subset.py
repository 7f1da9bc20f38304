"""Cuts the Kai font down to characters.txt and to the letters of pinyin: /usr/bin/python3 subset.py LXGWWenKai-Regular.ttf"""
import sys
from pathlib import Path

from fontTools import subset

FAMILY = 'Voxbell Kai'
# The licence reserves the original's names, so a changed copy carries its own.
NAMES = {1: FAMILY, 3: FAMILY + ' 1', 4: FAMILY, 6: 'VoxbellKai-Regular'}

here = Path(__file__).parent
options = subset.Options(hinting=False, layout_features=[], glyph_names=False, name_IDs=[0, 1, 2, 3, 4, 5, 6, 13, 14])
options.drop_tables += ['vhea', 'vmtx', 'BASE', 'GDEF', 'GSUB', 'gasp']


def cut(text):
    font = subset.load_font(sys.argv[1], options)
    subsetter = subset.Subsetter(options)
    subsetter.populate(text=text)
    subsetter.subset(font)
    for number, name in NAMES.items():
        font['name'].setName(name, number, 3, 1, 0x409)
    return font


def save(font, file, flavor=None):
    options.flavor = flavor
    subset.save_font(font, file, options)


characters = (here / 'characters.txt').read_text('utf-8') + ' \u00a0\u3000'
save(cut(characters), here / 'VoxbellKai.ttf')
save(cut(characters), here / 'FZKTJW-subset.ttf', 'woff2')
letters = ''.join(letter for letter in characters if letter < '\u2000' and (letter.isalpha() or letter == ' '))
save(cut(letters), here / '../../../src/styles/pinyin.woff2', 'woff2')

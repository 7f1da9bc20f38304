"""Cuts the Kai font down to characters.txt: python3 subset.py LXGWWenKai-Regular.ttf"""
import sys
from pathlib import Path

from fontTools import subset

FAMILY = 'Voxbell Kai'
# The licence reserves the original's names, so a changed copy carries its own.
NAMES = {1: FAMILY, 3: FAMILY + ' 1', 4: FAMILY, 6: 'VoxbellKai-Regular'}

here = Path(__file__).parent
options = subset.Options(hinting=False, layout_features=[], glyph_names=False, name_IDs=[0, 1, 2, 3, 4, 5, 6, 13, 14])
options.drop_tables += ['vhea', 'vmtx', 'BASE', 'GDEF', 'GSUB', 'gasp']
font = subset.load_font(sys.argv[1], options)

subsetter = subset.Subsetter(options)
subsetter.populate(text=(here / 'characters.txt').read_text('utf-8') + ' \u00a0\u3000')
subsetter.subset(font)

for number, text in NAMES.items():
    font['name'].setName(text, number, 3, 1, 0x409)
subset.save_font(font, here / 'FZKTJW-subset.ttf', options)

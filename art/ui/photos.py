"""Photographs in players' albums, 150 x 220: persons of the world at eight places. sandbox/People.table says how many each has."""
import math
import random

from faces import BLACK, BLOND, BROWN, CHESTNUT, FAIR, GINGER, PLUM, SILVER, TAN, figure
from kit import (CREAM, CYAN, GOLD, MINT, NIGHT, ORANGE, PINK, RED, VIOLET, WHITE, WINE, WOOD, at, disc, down, halo, lit, loose, picture, rect, shade, shape,
                 sparkle, trace)

W, H = 150, 220


def sky(top, bottom):
    return rect(0, 0, W, H, 0, down(top, bottom))


def dance_floor():
    ball = disc(112, 26, 16, lit("#c9c4e8"), 2.4) + trace("M97 22 H127 M99 32 H125 M107 11 Q103 26 107 41 M117 11 Q121 26 117 41", "#7d74b0", 1.4) + trace("M112 0 V10", "#7d74b0", 2)
    beams = "".join(shape(f"M112 26 L{x} 220 H{x + 46}Z", colour, 0, extra='fill-opacity=".2"') for x, colour in ((-60, PINK), (12, CYAN), (76, GOLD), (140, MINT)))
    tiles = "".join(shape(f"M{x} {y} L{x + 30} {y - 15} L{x + 60} {y} L{x + 30} {y + 15}Z", colour, 1.2, extra='fill-opacity=".8"')
                    for x, y, colour in ((-30, 205, VIOLET), (0, 190, PINK), (30, 205, CYAN), (60, 190, VIOLET), (90, 205, GOLD), (120, 190, PINK), (0, 220, GOLD), (60, 220, PINK), (120, 220, CYAN)))
    return sky("#3a1766", "#1b0f2e") + tiles + beams + ball + sparkle(24, 30, 7) + sparkle(52, 14, 4) + sparkle(134, 66, 5)


def beach():
    sea = rect(0, 118, W, 42, 0, down("#2f9ac8", "#7fdcea")) + trace("M8 132 H40 M66 126 H108 M96 142 H140", WHITE, 2, 'opacity=".6"')
    palm = trace("M128 170 Q116 110 128 62", INK_LINE, 11) + trace("M128 170 Q116 110 128 62", WOOD, 7) + "".join(
        shape(f"M128 62 Q{128 + 30 * math.cos(a):.0f} {44 + 26 * math.sin(a):.0f} {128 + 48 * math.cos(a):.0f} {72 + 30 * math.sin(a):.0f} Q{128 + 22 * math.cos(a):.0f} {60 + 16 * math.sin(a):.0f} 128 62Z", lit("#3fae6e"), 2)
        for a in (-2.9, -2.1, -1.2, -.3, .5, 2.6))
    return sky("#ff9a6c", "#ffe9b0") + disc(44, 104, 22, CREAM) + disc(44, 104, 46, halo("#fff1b0")) + sea + shape("M-4 166 Q70 146 154 162 V224 H-4Z", lit("#f0cf98"), 2) + palm


def bar():
    shelves = "".join(rect(0, y, W, 6, 0, "#7a4326", 1.4) for y in (64, 118))
    colours = (PINK, MINT, GOLD, CYAN, RED, VIOLET, ORANGE)
    bottles = "".join(shape(f"M{x} {y} V{y - 24} Q{x} {y - 29} {x + 4} {y - 32} V{y - 40} H{x + 9} V{y - 32} Q{x + 13} {y - 29} {x + 13} {y - 24} V{y}Z", lit(colours[(i + k) % 7]), 1.8)
                      for k, y in enumerate((64, 118)) for i, x in enumerate(range(6, 140, 20)))
    lamp = disc(75, 40, 70, halo("#ffcf66"), extra='opacity=".5"')
    return sky("#5b2a3f", "#3a1a2c") + shelves + bottles + lamp + rect(-4, 176, 158, 50, 0, lit("#8a4f2c"), 2.4) + trace("M0 181 H150", "#d99a5f", 2)


def night_city():
    dice = random.Random(4)
    towers = ""
    for x, w, h in ((-6, 30, 96), (20, 24, 128), (46, 34, 84), (82, 26, 140), (106, 30, 104), (132, 26, 122)):
        towers += rect(x, H - h, w, h, 0, down("#4a3a8a", "#2b1f55"), 1.6)
        towers += "".join(rect(x + 5 + i * 8, H - h + 8 + k * 12, 4, 6, 0, dice.choice((GOLD, GOLD, CREAM, "#5d4f80"))) for i in range((w - 8) // 8) for k in range(h // 12 - 1))
    return sky("#141038", "#5a3f9e") + disc(118, 34, 17, CREAM) + disc(111, 29, 15, "#1f1848") + towers + sparkle(24, 30, 5) + sparkle(60, 18, 3.5) + sparkle(76, 48, 3)


def curtain():
    folds = "".join(trace(f"M{x} 0 Q{x + 5} 90 {x - 2} 186", shade(WINE, .6), 5) for x in range(8, 150, 19))
    return rect(0, 0, W, H, 0, lit(WINE)) + folds + shape("M40 0 L-10 220 H160 L110 0Z", "#fff4c0", 0, extra='fill-opacity=".26"') + rect(-4, 186, 158, 40, 0, lit("#a8643c"), 2.4) + disc(75, 204, 62, CREAM, extra='fill-opacity=".35"', ry=13)


def garden():
    dice = random.Random(2)
    hedge = "".join(disc(x, 150 + 6 * (i % 2), 22, lit("#4fae6e"), 2) for i, x in enumerate(range(-4, 170, 26)))
    flowers = "".join(at(dice.randrange(4, 146), dice.randrange(142, 214), *(disc(4.4 * math.cos(a), 4.4 * math.sin(a), 3.6, colour, 1.1) for a in (0, 1.26, 2.51, 3.77, 5.03)), disc(0, 0, 2.6, GOLD, 1))
                      for colour in (PINK, WHITE, RED, VIOLET, CREAM) * 4)
    clouds = "".join(at(x, y, disc(-13, 3, 10, WHITE), disc(0, -3, 13, WHITE), disc(14, 3, 10, WHITE)) for x, y in ((30, 32), (116, 54)))
    return sky("#6fc8f0", "#d8f4ff") + clouds + hedge + rect(0, 158, W, 70, 0, down("#7fd08a", "#4fae6e")) + flowers


def snow():
    dice = random.Random(7)
    firs = "".join(at(x, y, rect(-3, 0, 6, 12, 0, WOOD, 1.4), *(shape(f"M{-w} {-k * 17} L0 {-k * 17 - 30} L{w} {-k * 17}Z", lit("#3f8a7a"), 1.8) for k, w in enumerate((23, 18, 12))), shape("M-8 -50 L0 -65 L8 -50 Q0 -54 -8 -50Z", WHITE, 0), scale=s)
                   for x, y, s in ((18, 156, 1.2), (132, 150, 1.35), (104, 158, .8), (46, 160, .7)))
    flakes = "".join(disc(dice.randrange(0, 150), dice.randrange(0, 210), dice.uniform(1.2, 3), WHITE, extra='opacity=".9"') for _ in range(46))
    return sky("#3f4f9e", "#b8c8f0") + firs + shape("M-4 172 Q40 150 84 166 Q120 178 154 160 V224 H-4Z", down(WHITE, "#cfe0ff"), 2) + flakes


def birthday():
    balloons = "".join(trace(f"M{x} {y + 16} Q{x + 6} {y + 50} {x - 2} {y + 90}", CREAM, 1.4) + disc(x, y, 14, lit(colour), 2, ry=17) + disc(x - 5, y - 6, 3.4, WHITE, extra='opacity=".7"') for x, y, colour in ((18, 40, PINK), (44, 22, CYAN), (112, 24, GOLD), (136, 48, MINT)))
    flags = trace("M0 70 Q75 96 150 70", CREAM, 2) + "".join(shape(f"M{x - 7} {78 + 9 * math.sin(x / 48):.0f} h14 l-7 15Z", lit(colour), 1.6) for x, colour in ((16, RED), (44, GOLD), (106, CYAN), (134, PINK)))
    return sky("#8a5ad8", "#d98ae0") + balloons + flags + rect(-4, 190, 158, 34, 0, lit("#f4c4dc"), 2.2)


INK_LINE = "#2a1038"
GLASS = shape("M36 46 H58 L48 60 V74 M40 74 H56", "none", 5.5) + shape("M36 46 H58 L48 60Z", lit(PINK), 1.6) + trace("M48 60 V74 M41 74 H55", CREAM, 2.4) + disc(56, 45, 4.5, lit(GOLD), 1.4)
MICROPHONE = trace("M46 74 L50 54", INK_LINE, 8) + trace("M46 74 L50 54", "#8d86a8", 4.5) + disc(51, 49, 7.5, lit("#c9c4e8"), 2.4)
FLOWER = trace("M45 74 L50 50", "#3f8a4a", 4) + "".join(disc(50 + 6 * math.cos(a), 44 + 6 * math.sin(a), 5, lit(RED), 1.6) for a in (0, 1.26, 2.51, 3.77, 5.03)) + disc(50, 44, 3.6, GOLD, 1.2)
CAKE = at(46, 60, shape("M-17 0 H17 V14 H-17Z", lit(CREAM), 2) + shape("M-17 0 Q-17 -6 0 -6 Q17 -6 17 0 Q11 7 6 1 Q0 8 -6 1 Q-11 7 -17 0Z", lit(PINK), 2) + trace("M0 -6 V-15", CYAN, 3) + disc(0, -18, 3, GOLD, 1.2))
# Where, what is in the hand, and the colour of the clothes.
PLACES = [(dance_floor(), "", PINK), (beach(), GLASS, CYAN), (bar(), GLASS, GOLD), (night_city(), "", VIOLET), (curtain(), MICROPHONE, MINT), (garden(), FLOWER, ORANGE),
          (snow(), "", RED), (birthday(), CAKE, CYAN)]

# By their head pictures: skin, hair, its style, and what else they wear; ladies in a dress; how many photographs.
PERSONS = {
    "friend2": (FAIR, BLOND, "wavy", ("earrings",), True, 2), "friend6": (FAIR, PLUM, "bob", (), True, 3), "friend9": (FAIR, SILVER, "pony", (), True, 1),
    "friend1": (FAIR, CHESTNUT, "short", ("headphones",), False, 2), "friend4": (BROWN, BLACK, "curly", ("flower",), True, 2), "friend7": (FAIR, BLACK, "long", ("earrings",), True, 1),
    "friend14": (TAN, CHESTNUT, "bob", ("glasses",), True, 3), "friend16": (FAIR, "#3fae8a", "pony", ("headphones",), False, 2), "friend18": (FAIR, "#d0265a", "wavy", ("shades", "earrings"), False, 1),
    "friend20": (FAIR, SILVER, "long", ("tiara", "pearls"), True, 2), "mirelle": (FAIR, "#5d2c80", "long", ("earrings", "flower"), True, 1), "friend23": (FAIR, CHESTNUT, "long", ("flower",), True, 1),
    "friend22": (TAN, PINK, "bun", ("flower", "earrings"), True, 8),
    "friend24": (FAIR, BLACK, "bob", ("tiara",), True, 1), "friend25": (TAN, BLOND, "slick", ("bow",), False, 1), "friend26": (FAIR, "#6f86c9", "long", ("pearls",), True, 1),
    "friend27": (BROWN, BLACK, "spiky", ("shades",), False, 1), "friend28": (FAIR, "#d0265a", "bun", ("headphones",), False, 1), "friend29": (FAIR, SILVER, "short", ("glasses", "tie"), False, 1),
    "friend30": (TAN, CHESTNUT, "wavy", ("flower", "pearls"), True, 1), "friend32": (BROWN, PLUM, "pony", ("earrings",), True, 1), "friend35": (TAN, "#7a4326", "curly", ("beard",), False, 1),
    "friend36": (FAIR, BLOND, "bob", (), False, 1), "friend37": (TAN, BLACK, "short", ("moustache",), False, 1), "friend38": (FAIR, PINK, "long", ("flower",), True, 1),
    "friend39": (BROWN, BLACK, "spiky", ("cap",), False, 1), "friend40": (FAIR, GINGER, "pony", ("headphones",), False, 1), "friend41": (FAIR, CHESTNUT, "slick", ("glasses",), False, 1),
    "friend42": (TAN, PLUM, "bun", ("earrings",), True, 1), "friend43": (TAN, GINGER, "curly", ("beard",), False, 1), "friend44": (FAIR, BLACK, "wavy", ("flower", "earrings"), True, 1),
    "friend45": (FAIR, SILVER, "spiky", ("bow",), False, 1), "friend46": (BROWN, BLACK, "curly", ("earrings",), False, 1), "friend47": (FAIR, BLOND, "curly", (), False, 1),
    "friend48": (FAIR, "#6f86c9", "pony", ("glasses",), False, 1), "friend49": (BROWN, SILVER, "short", ("cap", "beard"), False, 1), "friend50": (TAN, CHESTNUT, "bob", ("pearls",), False, 1),
    "friend51": (FAIR, CHESTNUT, "spiky", (), False, 1), "friend52": (FAIR, "#7a4326", "bun", ("flower",), False, 1), "friend53": (FAIR, BLACK, "slick", ("shades", "bow"), False, 1),
    "friend54": (TAN, "#d0265a", "wavy", ("shades",), True, 1), "friend55": (TAN, SILVER, "short", ("headphones",), False, 1), "friend56": (FAIR, BLACK, "pony", ("pearls",), True, 1),
    "friend57": (FAIR, PLUM, "slick", ("glasses", "tie"), False, 1), "friend58": (BROWN, PINK, "bob", ("earrings", "chain"), False, 1), "friend59": (FAIR, GINGER, "short", ("cap",), False, 1),
}


def photo(skin, hair, style, wears, dress, place, at_left):
    ground, tool, colour = place
    person = figure(skin, hair, style, colour, shade(colour, .55) if dress else "#3a3f7e", "laugh" if tool else "smile", lady=style not in ("short", "slick", "spiky"), extras=wears, skirt=dress, tool=tool)
    return picture(W, H, ground, disc(75, 210, 40, NIGHT, extra='fill-opacity=".3"', ry=7), at(68 if at_left else 74, 86, person))


def stage(folder):
    photos = {}
    for i, (head, (skin, hair, style, wears, dress, count)) in enumerate(PERSONS.items()):
        for n in range(count):
            photos[f"res/photo/{head}_{n + 1}.jpg"] = photo(skin, hair, style, wears, dress, PLACES[(i * 3 + n) % len(PLACES)], n % 2)
    loose(folder, photos)

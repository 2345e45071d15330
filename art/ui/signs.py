"""Signs and things, each about 100 units across around the origin: money, marks, tools, presents, furniture of the screens.

A thing has a plum outline of 3.5 units, a surface lit from the upper left and one highlight; so it stays readable at a
quarter of its size.
"""
import math

from kit import (CREAM, CYAN, GOLD, INK, MINT, NIGHT, ORANGE, PINK, RED, STEEL, VIOLET, WHITE, WINE, WOOD, at, brush, disc, down, lit, ray, rect, shade, shape,
                 shine, text, trace)


def ring(points, r, inner, turn=0):
    """The path of a star with so many points."""
    corners = ((r if i % 2 == 0 else inner, math.pi * i / points + math.radians(turn)) for i in range(points * 2))
    return "M" + " L".join(f"{d * math.sin(a):.1f} {-d * math.cos(a):.1f}" for d, a in corners) + "Z"


# Marks drawn with a brush, for buttons.

CROSS = brush("M-22 -22 L22 22 M22 -22 L-22 22", width=14)
TICK = brush("M-28 2 L-8 22 L28 -20", width=14)
PLUS = brush("M0 -26 V26 M-26 0 H26", width=14)
MINUS = brush("M-26 0 H26", width=14)
TURN = brush("M24 -12 A28 28 0 1 0 28 10", width=12) + shape("M34 -34 L32 0 L4 -14Z", WHITE, 3)
LEFT = shape("M18 -34 L-26 0 L18 34 L10 0Z", WHITE, 4)
DOWN = shape("M-34 -16 L0 26 L34 -16 L0 -6Z", WHITE, 4)
PLAY = shape("M-18 -30 L32 0 L-18 30Z", WHITE, 4)
PAUSE = rect(-24, -28, 17, 56, 5, WHITE, 4) + rect(7, -28, 17, 56, 5, WHITE, 4)
NEXT = shape("M-30 -26 L4 0 L-30 26Z M2 -26 L34 0 L2 26Z", WHITE, 4)


# Money and what one can earn

def coin(letter="G"):
    return (disc(2, 5, 43, shade(GOLD, .55), 3.5) + disc(0, 0, 43, lit(GOLD), 3.5) + disc(0, 0, 32, down("#ffb02e", "#ffd970"), 2.5, "#c9741a")
            + text(0, 16, letter, 45, CREAM, "#b05f12", line=8) + shine("M-30 -22 Q-20 -36 -2 -37", 5, .85))


def note(colour=MINT):
    """One bank note, seen at a slant."""
    dark = shade(colour, .5)
    return (shape("M-46 -18 L34 -32 L46 14 L-34 30Z", lit(colour), 3.5) + trace("M-37 -12 L29 -24 L38 9 L-29 22Z", dark, 2, 'opacity=".7"')
            + at(0, -1, disc(0, 0, 15, CREAM, 2.5, dark, ry=13), text(0, 8, "¥", 21, dark, "none", line=0), turn=-9))


def notes(count=3):
    """A bundle of notes with a band round it."""
    side = shade(MINT, .62)
    body = "".join(shape(f"M-44 {8 + 7 * i} L-8 {-16 + 7 * i} L44 {-2 + 7 * i} L10 {26 + 7 * i}Z", side if i else lit(MINT), 3) for i in range(count, -1, -1))
    return at(0, -12, body, trace("M-30 8 L-7 -7 L30 -1 L9 16Z", shade(MINT, .5), 2, 'opacity=".6"'),
              shape(f"M-24 -5 L26 15 V{15 + 7 * count} L38 {5 + 7 * count} V5 L-10 -14Z", lit(PINK), 3), disc(4, 4, 8, CREAM, 2, ry=5))


def money_pile(count):
    """Bundles on top of each other."""
    places = [(-22, 18), (22, 20), (0, -2), (-26, -14), (24, -14), (0, -34)][:count]
    return "".join(at(x, y, notes(2), scale=.56) for x, y in sorted(places, key=lambda p: -p[1]))


def coins(count=3):
    """A heap of coins."""
    def lying(x, y):
        return disc(x, y + 9, 25, shade(GOLD, .6), 3, ry=14) + rect(x - 25, y, 50, 9, 0, shade(GOLD, .6)) + trace(f"M{x - 25} {y} v9 M{x + 25} {y} v9", INK, 3) \
            + disc(x, y, 25, lit(GOLD), 3, ry=14) + disc(x, y, 16, line=2, ink="#c9741a", ry=8)
    stacks = [(-20, 24, 2), (20, 24, 3), (0, 32, 2), (-24, 8, 3), (24, 4, 3)][:count]
    return at(0, 2, *(lying(x, y - 9 * i) for x, y, n in sorted(stacks, key=lambda s: s[1]) for i in range(n)), at(0, -22, coin(), scale=.5))


def star(r=46, colour=GOLD, line=3.5):
    k = r / 46
    return (shape(ring(5, r, r * .52), lit(colour), line + 5 * k, extra='paint-order="stroke"') + shape(ring(5, r * .94, r * .49), lit(colour), 0)
            + shape(f"M0 {-36 * k:.1f} L{9 * k:.1f} {-13 * k:.1f} L0 {4 * k:.1f} L{-9 * k:.1f} {-13 * k:.1f}Z", WHITE, 0, extra='opacity=".35"')
            + shine(f"M{-28 * k:.1f} {-12 * k:.1f} L{-13 * k:.1f} {-14 * k:.1f}", 5 * k, .8))


def heart(colour=PINK):
    return (shape("M0 40 C-60 4 -50 -38 -24 -38 C-8 -38 0 -24 0 -18 C0 -24 8 -38 24 -38 C50 -38 60 4 0 40Z", lit(colour))
            + shine("M-34 -8 Q-36 -26 -22 -28", 7, .8))


def bolt(colour=GOLD):
    """Stamina."""
    return shape("M10 -46 L-32 8 H-6 L-14 46 L32 -12 H6Z", lit(colour)) + shine("M2 -28 L-16 -4", 5, .8)


def gem(colour=CYAN):
    """Comfort: a cut jewel."""
    return (shape("M-26 -32 H26 L46 -6 L0 42 L-46 -6Z", lit(colour)) + shape("M-26 -32 L-14 -6 L0 -32Z M26 -32 L14 -6 L0 -32Z", WHITE, 0, extra='opacity=".35"')
            + shape("M-14 -6 H14 L0 42Z", shade(colour, .85), 0, extra='opacity=".5"') + trace("M-46 -6 H46 M-26 -32 L-14 -6 L0 42 L14 -6 L26 -32 M-14 -6 L0 -32 L14 -6", shade(colour, .5), 2)
            + shine("M-24 -25 L-36 -10", 4, .9))


def crown(colour=GOLD):
    return (shape("M-35 28 L-41 -20 L-20 0 L0 -34 L20 0 L41 -20 L35 28Z", lit(colour)) + rect(-35, 20, 70, 14, 5, shade(colour, .85), 3.5)
            + disc(0, 27, 5, lit(PINK), 2) + disc(-24, 27, 4, lit(CYAN), 2) + disc(24, 27, 4, lit(CYAN), 2)
            + "".join(disc(x, y, 7, lit(PINK), 3) for x, y in ((-41, -22), (0, -36), (41, -22))) + shine("M-30 12 L-33 -8", 4))


def chandelier():
    """Comfort of a club."""
    return (trace("M0 -46 V-20", INK, 8) + trace("M0 -46 V-20", GOLD, 4) + trace("M-34 8 Q-30 -18 0 -18 Q30 -18 34 8", INK, 11) + trace("M-34 8 Q-30 -18 0 -18 Q30 -18 34 8", GOLD, 5)
            + "".join(disc(x, y, 14, ray(CREAM, "#ffb02e"), 0, extra='opacity=".5"') + rect(x - 5, y - 2, 10, 14, 2, CREAM, 3) + shape(f"M{x} {y - 18} q8 9 0 15 q-8 -6 0 -15Z", "#ffb02e", 2.5) for x, y in ((-34, 8), (0, 0), (34, 8)))
            + "".join(shape(f"M{x} {y} l6 10 l-6 10 l-6 -10Z", lit(CYAN), 2.5) for x, y in ((-34, 22), (0, 16), (34, 22))))


def exp():
    return star(46, MINT) + text(0, 14, "EXP", 30, WHITE, INK, line=8)


def card(colour=VIOLET, letter="★"):
    """A card that stands for a kind of credit."""
    return at(0, 0, rect(-42, -24, 84, 56, 8, shade(colour, .5), 3.5), rect(-42, -29, 84, 56, 8, lit(colour), 3.5), rect(-42, -18, 84, 10, 0, NIGHT, extra='opacity=".55"'),
              text(20, 18, letter, 26, GOLD, INK, line=5), shine("M-32 12 H-8", 5, .7), turn=-10)


def ticket(colour=PINK, letter="★"):
    return at(0, 0, shape("M-44 -26 H44 V-9 A9 9 0 0 0 44 9 V26 H-44 V9 A9 9 0 0 0 -44 -9Z", lit(colour)), trace("M20 -20 V20", WHITE, 3, 'stroke-dasharray="4 7"'),
              text(-12, 13, letter, 34, CREAM, INK, line=6), turn=-14)


# Signs of state

def lock(colour=GOLD):
    return (trace("M-20 -4 V-20 A20 20 0 0 1 20 -20 V-4", INK, 17) + trace("M-20 -4 V-20 A20 20 0 0 1 20 -20 V-4", "#d9d3ea", 9)
            + rect(-34, -8, 68, 52, 11, lit(colour), 3.5) + disc(0, 13, 8, INK) + trace("M0 14 V28", INK, 7) + shine("M-25 4 V22", 5, .7))


def clock(face=CREAM, rim=CYAN):
    return (disc(0, 2, 42, lit(rim), 3.5) + disc(0, 2, 31, face, 3) + "".join(at(0, 2, trace("M0 -27 V-23", INK, 3), turn=90 * i) for i in range(4))
            + trace("M0 2 V-16 M0 2 L13 9", INK, 6) + disc(0, 2, 4, PINK) + shine("M-33 -14 Q-25 -31 -8 -35", 5, .8))


def hourglass():
    return (shape("M-24 -36 H24 Q24 -14 6 0 Q24 14 24 36 H-24 Q-24 14 -6 0 Q-24 -14 -24 -36Z", "#d7f4ff", 3.5) + shape("M-15 -18 H15 Q10 -8 0 0 Q-10 -8 -15 -18Z M-17 32 Q0 8 17 32Z", GOLD, 0)
            + trace("M0 0 V26", GOLD, 3) + rect(-31, -44, 62, 11, 5, lit(WOOD), 3.5) + rect(-31, 33, 62, 11, 5, lit(WOOD), 3.5) + shine("M-15 -28 V-22", 4))


def forbidden():
    return disc(0, 0, 42, "#ffffff", 3.5) + disc(0, 0, 34, line=14, ink=RED) + trace("M-24 -24 L24 24", RED, 14) + disc(0, 0, 42, line=3.5) + disc(0, 0, 26.5, line=2, extra='opacity=".5"') + shine("M-28 -20 Q-20 -32 -8 -34", 4)


def tick(colour=MINT):
    """A tick of its own colour, for what has been done."""
    return trace("M-32 4 L-10 28 L34 -26", INK, 26) + trace("M-32 4 L-10 28 L34 -26", colour, 17) + shine("M-32 1 L-10 24 L33 -29", 4, .55)


def cross(colour=RED):
    return trace("M-28 -28 L28 28 M28 -28 L-28 28", INK, 26) + trace("M-28 -28 L28 28 M28 -28 L-28 28", colour, 17) + shine("M-28 -31 L-8 -11", 4, .55)


def bubble(r=46, colour=RED):
    """A round mark for a count."""
    return disc(0, 0, r, lit(colour), 5) + disc(0, 0, r - 5, line=3, ink=WHITE, extra='opacity=".75"') + disc(0, -r * .45, r * .55, WHITE, extra='opacity=".3"', ry=r * .28)


def burst(words, colour=RED, size=30):
    """A pointed mark with a word."""
    return shape(ring(12, 48, 38), lit(colour), 3.5) + at(0, 0, text(0, size * .36, words, size, CREAM, INK, line=6), turn=-12)


def arrow(colour=GOLD):
    """A thick arrow pointing up."""
    return shape("M0 -46 L44 2 H20 V46 H-20 V2 H-44Z", lit(colour), 4) + shine("M-22 -10 L0 -34", 6, .8)


# Things

def gift(box=PINK, band=GOLD):
    return (rect(-34, -8, 68, 50, 6, lit(box), 3.5) + rect(-8, -8, 16, 50, 0, lit(band), 3) + rect(-42, -20, 84, 20, 6, lit(shade(box, 1.1)), 3.5) + rect(-9, -20, 18, 20, 0, lit(band), 3)
            + shape("M0 -20 C-12 -50 -40 -44 -32 -28 C-28 -20 -10 -20 0 -20 C10 -20 28 -20 32 -28 C40 -44 12 -50 0 -20Z", lit(band)) + disc(0, -22, 7, lit(band), 3) + shine("M-34 -13 H-20", 4))


def bag(colour=PINK):
    """A shopping bag."""
    return (trace("M-16 -14 V-24 A16 16 0 0 1 16 -24 V-14", INK, 11) + trace("M-16 -14 V-24 A16 16 0 0 1 16 -24 V-14", CREAM, 5)
            + shape("M-34 -16 H34 L40 42 H-40Z", lit(colour)) + disc(-16, -6, 4, INK) + disc(16, -6, 4, INK) + at(0, 18, star(15, GOLD), scale=1) + shine("M-28 -2 L-31 26", 5))


def shopfront(colour=CYAN):
    awning = "".join(shape(f"M{-44 + i * 22} -34 h22 v22 a11 11 0 0 1 -22 0Z", lit(PINK) if i % 2 else CREAM, 3) for i in range(4))
    return rect(-36, -18, 72, 60, 4, lit(colour), 3.5) + rect(-27, 0, 28, 25, 3, "#fff1c2", 3) + rect(9, 0, 20, 42, 3, lit(WOOD), 3) + disc(13.5, 22, 2.5, GOLD) + awning + shine("M-21 18 L-10 6", 4)


def crate(colour=WOOD):
    """A box in storage."""
    return (shape("M-42 -14 L0 -34 L42 -14 L0 6Z", lit(shade(colour, 1.25))) + shape("M-42 -14 L0 6 V46 L-42 26Z", lit(colour)) + shape("M42 -14 L0 6 V46 L42 26Z", shade(colour, .7))
            + trace("M-20 -24 L22 -4 V16", GOLD, 8) + shine("M-36 -6 V14", 4))


def barrel(body=WOOD, hoop=STEEL, x=0, y=0):
    """A barrel lying towards us a little: one unit of stock."""
    return at(x, y, shape("M-28 -34 Q-42 0 -28 34 Q0 46 28 34 Q42 0 28 -34 Q0 -22 -28 -34Z", lit(body)) + trace("M-10 -28 Q-16 4 -10 38 M11 -28 Q17 4 11 38", shade(body, .62), 2.5)
              + trace("M-34 -16 Q0 -2 34 -16", INK, 11) + trace("M-34 -16 Q0 -2 34 -16", hoop, 5.5) + trace("M-34 18 Q0 32 34 18", INK, 11) + trace("M-34 18 Q0 32 34 18", hoop, 5.5)
              + disc(0, -33, 28, lit(shade(body, 1.3)), 3.5, ry=10) + shine("M-24 -6 Q-27 2 -25 10", 5, .5))


def trophy(colour):
    return (trace("M-26 -28 Q-52 -28 -40 -6 Q-32 6 -18 4 M26 -28 Q52 -28 40 -6 Q32 6 18 4", INK, 11) + trace("M-26 -28 Q-52 -28 -40 -6 Q-32 6 -18 4 M26 -28 Q52 -28 40 -6 Q32 6 18 4", shade(colour, .85), 5)
            + shape("M-30 -42 H30 Q30 10 0 14 Q-30 10 -30 -42Z", lit(colour)) + shape("M-7 12 H7 V26 H-7Z", shade(colour, .75)) + rect(-24, 26, 48, 18, 5, lit(WOOD), 3.5) + at(0, -16, star(14, CREAM)) + shine("M-21 -33 Q-21 -10 -12 -2", 6, .75))


def badge(colour, letters):
    """A shield with letters, for membership."""
    return shape("M0 -46 Q20 -32 42 -34 Q46 22 0 46 Q-46 22 -42 -34 Q-20 -32 0 -46Z", lit(colour)) + shape("M0 -36 Q17 -25 33 -26 Q35 15 0 35 Q-35 15 -33 -26 Q-17 -25 0 -36Z", "none", 2.5, CREAM, 'opacity=".8"') \
        + text(0, 14, letters, 38, CREAM, INK, line=8) + shine("M-34 -20 Q-36 0 -28 10", 4, .6)


def tag(colour=GOLD, letter="¥"):
    """A price tag."""
    return at(0, 0, shape("M-44 0 L-18 -28 H42 V28 H-18Z", lit(colour)), disc(-20, 0, 7, NIGHT, 3), text(14, 14, letter, 38, CREAM, INK, line=7), shine("M-10 -20 H16", 4), turn=-18)


def truck(colour=PINK):
    return (rect(-46, -28, 58, 52, 6, lit(colour), 3.5) + shape("M12 -12 H32 L46 8 V24 H12Z", lit(CREAM)) + shape("M19 -5 H29 L38 8 H19Z", lit(CYAN), 3) + rect(-46, 18, 92, 9, 3, NIGHT, 3)
            + "".join(disc(x, 28, 12, NIGHT, 3.5) + disc(x, 28, 5, STEEL) for x in (-24, 26)) + at(-17, -4, star(13, CREAM)) + shine("M-38 -20 H-8", 4))


def room(colour=VIOLET):
    """The floor of a club with arrows pointing outwards."""
    return shape("M0 -22 L36 -2 L0 18 L-36 -2Z", lit(colour)) + trace("M-18 -12 L18 8 M18 -12 L-18 8", CREAM, 2.5, 'opacity=".6"') + \
        "".join(at(x, y, shape("M0 -14 L14 2 H6 V12 H-6 V2 H-14Z", lit(GOLD), 3), turn=t) for x, y, t in ((30, -26, 60), (-30, -26, -60), (30, 24, 120), (-30, 24, -120)))


def wrench(colour=STEEL):
    return at(0, 0, shape("M-9 -8 L-9 38 Q0 50 9 38 L9 -8 Q26 -16 24 -36 L10 -26 L0 -30 L-2 -42 L10 -50 Q-12 -52 -20 -36 Q-24 -18 -9 -8Z", lit("#cfd6ea")), shine("M-3 2 V32", 4), turn=35)


def phonograph():
    """A record with a note: music."""
    return disc(0, 0, 44, NIGHT, 3.5) + "".join(disc(0, 0, r, line=1.5, ink="#6d5a94") for r in (22, 29, 36)) + disc(0, 0, 15, lit(PINK), 3) + disc(0, 0, 4, CREAM, 2) + trace("M-30 -18 A35 35 0 0 1 -14 -32", WHITE, 4, 'opacity=".6"') \
        + at(22, -14, music(), scale=.62)


def music(colour=GOLD):
    path = "M-14 28 V-26 L28 -36 V18"
    return trace(path, INK, 14) + trace(path, colour, 7) + disc(-24, 28, 14, lit(colour), 3.5, ry=11) + disc(18, 19, 14, lit(colour), 3.5, ry=11) + trace("M-14 -14 L28 -24", INK, 3)


def speaker(colour=CYAN):
    """Sound effects."""
    return shape("M-42 -14 H-22 L4 -36 V36 L-22 14 H-42Z", lit(colour)) + brush("M18 -16 Q28 0 18 16 M30 -28 Q48 0 30 28", CREAM, 6)


def gear(colour="#b9c3e6"):
    return shape(ring(8, 45, 33, 0), lit(colour), 8) + disc(0, 0, 34, lit(colour)) + disc(0, 0, 14, NIGHT, 3.5) + shine("M-24 -10 Q-18 -24 -4 -26", 5)


def letter(colour=CREAM):
    return rect(-42, -28, 84, 58, 8, lit(colour), 3.5) + trace("M-38 26 L-10 0 M38 26 L10 0", shade(colour, .65), 3) + shape("M-40 -25 L0 10 L40 -25Z", lit(shade(colour, 1.05))) + disc(0, 4, 9, lit(PINK), 3)


def newspaper():
    return at(0, 0, rect(-34, -40, 72, 80, 5, "#d9c9e8", 3.5), rect(-40, -40, 70, 80, 5, CREAM, 3.5), rect(-32, -32, 54, 12, 2, PINK), rect(-32, -14, 26, 24, 2, CYAN), trace("M0 -11 H22 M0 -2 H22 M0 7 H22 M-32 18 H22 M-32 28 H12", "#8a6f9e", 3.5), turn=-6)


def hanger_dress(colour=PINK):
    """Clothes."""
    return (trace("M0 -28 V-34 Q10 -36 7 -43 Q0 -49 -5 -42", INK, 9) + trace("M0 -28 V-34 Q10 -36 7 -43 Q0 -49 -5 -42", STEEL, 4)
            + shape("M-14 -28 Q0 -18 14 -28 L24 -20 L16 0 L34 40 Q0 52 -34 40 L-16 0 L-24 -20Z", lit(colour)) + trace("M-16 1 Q0 8 16 1", GOLD, 5) + shine("M-12 14 L-20 34", 5))


def roller(colour=CYAN):
    """Decorating."""
    return at(0, 0, trace("M24 -26 H38 V-4 H2 V12", INK, 11), trace("M24 -26 H38 V-4 H2 V12", "#cfd6ea", 5), rect(-42, -40, 66, 28, 8, lit(colour), 3.5), rect(-7, 10, 18, 36, 7, lit(PINK), 3.5), shine("M-32 -32 H10", 5))


def sofa(colour=WINE):
    return rect(-34, -32, 68, 44, 12, lit(colour), 3.5) + rect(-46, -8, 22, 38, 10, lit(shade(colour, 1.1)), 3.5) + rect(24, -8, 22, 38, 10, lit(shade(colour, 1.1)), 3.5) + rect(-26, 6, 52, 20, 6, lit(shade(colour, 1.25)), 3.5) \
        + trace("M-34 32 V40 M34 32 V40", INK, 8) + shine("M-24 -24 H6", 5, .4)


def drinks():
    """A bottle and a glass."""
    return (shape("M-30 44 V-2 Q-30 -12 -23 -16 V-44 H-9 V-16 Q-2 -12 -2 -2 V44Z", lit("#35a56f")) + rect(-26, 4, 20, 22, 2, CREAM, 2.5) + rect(-24, -46, 16, 10, 3, lit(GOLD), 3) + shine("M-24 -4 V0 M-24 32 V36", 4)
            + shape("M4 -14 H44 L27 14 V36 H36 V43 H12 V36 H21 V14Z", "#e8f6ff", 3.5) + shape("M11 -5 H37 L24 13Z", lit(PINK), 0) + disc(35, -15, 7, lit(ORANGE), 3))


def waiter_bell():
    """Hiring: a service bell."""
    return rect(-42, 26, 84, 14, 6, lit(WOOD), 3.5) + shape("M-34 26 Q-34 -20 0 -20 Q34 -20 34 26Z", lit(GOLD)) + disc(0, -24, 7, lit(GOLD), 3.5) + shine("M-22 12 Q-20 -6 -8 -10", 6, .8) + brush("M-30 -36 L-22 -28 M30 -36 L22 -28", CREAM, 4)


def people():
    """Two friends."""
    def friend(x, y, shirt, hair):
        return (shape(f"M{x - 24} {y + 48} Q{x - 24} {y + 16} {x} {y + 16} Q{x + 24} {y + 16} {x + 24} {y + 48}Z", lit(shirt)) + disc(x, y, 18, lit("#ffe0c4"), 3.5)
                + shape(f"M{x - 19} {y + 1} Q{x - 20} {y - 21} {x} {y - 21} Q{x + 20} {y - 21} {x + 19} {y + 1} Q{x + 8} {y - 11} {x - 4} {y - 9} Q{x - 14} {y - 8} {x - 19} {y + 1}Z", hair, 3)
                + disc(x - 6, y + 4, 2.6, INK, ry=3.6) + disc(x + 7, y + 4, 2.6, INK, ry=3.6))
    return friend(20, -10, CYAN, "#7a4326") + friend(-18, -6, PINK, "#ffcf66")


def envelope_in():
    """Fetching files."""
    return brush("M-34 14 V34 H34 V14", CREAM, 9) + at(0, -10, arrow(MINT), scale=.66, turn=180)


def house(colour=PINK):
    return rect(-30, -8, 60, 50, 4, lit(CREAM), 3.5) + shape("M-46 -2 L0 -44 L46 -2 L36 6 L0 -26 L-36 6Z", lit(colour)) + rect(-9, 12, 18, 30, 3, lit(WOOD), 3) + rect(14, 2, 11, 12, 2, GOLD, 2.5)


def rose():
    return (trace("M2 0 Q6 26 -2 46", INK, 10) + trace("M2 0 Q6 26 -2 46", "#35a56f", 5) + shape("M4 24 Q24 8 34 20 Q24 34 4 28Z", lit("#35a56f"), 3) + shape("M0 30 Q-20 16 -30 28 Q-18 40 0 36Z", lit("#35a56f"), 3)
            + shape("M-26 -24 Q-30 6 0 10 Q30 6 26 -24 Q14 -34 0 -34 Q-14 -34 -26 -24Z", lit("#e8315f")) + shape("M-26 -24 Q-8 -14 0 10 Q-28 6 -26 -24Z M26 -24 Q8 -14 0 10 Q28 6 26 -24Z", lit("#ff6a8e"), 3) + disc(0, -24, 15, lit("#c21b47"), 3, ry=9) + trace("M-7 -25 Q0 -31 6 -25 Q4 -19 -2 -21", "#ff9ab3", 3))


def candy(a=ORANGE, b=CREAM):
    return at(0, 0, shape("M-26 0 L-48 -18 Q-40 0 -48 18Z M26 0 L48 -18 Q40 0 48 18Z", lit(PINK)), disc(0, 0, 28, lit(a), 3.5), trace("M-16 -20 Q-4 0 -16 20 M2 -26 Q14 0 2 26", b, 7), disc(0, 0, 28, line=3.5), shine("M-18 -12 Q-12 -20 -3 -21", 4), turn=-22)


def potion(colour=PINK, sign=""):
    return (shape("M-13 -28 V-10 Q-38 4 -38 22 Q-38 44 0 44 Q38 44 38 22 Q38 4 13 -10 V-28Z", "#e8f6ff") + shape("M-34 14 Q-18 6 0 14 Q18 22 34 14 Q40 40 0 40 Q-40 40 -34 14Z", lit(colour), 0) + disc(14, 24, 4, WHITE, extra='opacity=".6"') + disc(-2, 32, 3, WHITE, extra='opacity=".6"')
            + rect(-17, -34, 34, 10, 4, "#cfe9f7", 3) + rect(-11, -46, 22, 14, 4, lit(WOOD), 3.5) + shine("M-27 14 Q-25 4 -14 -2", 5, .9) + at(0, 22, sign))


def dice(value=5, colour=WHITE):
    dots = {1: [(0, 0)], 2: [(-1, -1), (1, 1)], 3: [(-1, -1), (0, 0), (1, 1)], 4: [(-1, -1), (1, -1), (-1, 1), (1, 1)], 5: [(-1, -1), (1, -1), (0, 0), (-1, 1), (1, 1)], 6: [(x, y) for x in (-1, 1) for y in (-1, 0, 1)]}[value]
    return rect(-38, -32, 76, 76, 15, "#b9a8d6", 3.5) + rect(-38, -40, 76, 76, 15, lit("#f4edff"), 3.5) + "".join(disc(x * 19, -2 + y * 19, 8 if value > 1 else 13, PINK if value in (1, 4) else NIGHT) for x, y in dots) + shine("M-28 -22 Q-27 -31 -16 -31", 4)


def pumpkin():
    return disc(-18, 10, 24, lit(ORANGE), 3.5, ry=30) + disc(18, 10, 24, lit(ORANGE), 3.5, ry=30) + disc(0, 10, 22, lit(shade(ORANGE, 1.08)), 3.5, ry=32) + shape("M-4 -20 Q-4 -38 8 -42 L14 -36 Q6 -30 7 -20Z", lit("#35a56f")) \
        + shape("M-24 2 L-8 2 L-16 -10Z M24 2 L8 2 L16 -10Z M-26 16 Q0 22 26 16 Q16 36 0 36 Q-16 36 -26 16Z", NIGHT, 2)


def moon_cake():
    return shape(ring(10, 42, 38), lit("#e59a3f"), 6) + disc(0, 0, 28, lit("#f2b558"), 3) + text(0, 12, "月", 34, "#8a4a17", "#f9d38e", line=4)


def megaphone(colour=PINK):
    return at(0, 0, shape("M-34 -10 L24 -36 V36 L-34 12Z", lit(colour)), rect(-44, -13, 16, 28, 6, lit(CREAM), 3.5), shape("M-22 16 L-16 40 H-2 L-8 22Z", shade(colour, .7)), disc(24, 0, 9, lit(CREAM), 3.5, ry=36), shine("M-22 -6 L10 -20", 5), turn=-12)


def holy_water(days):
    return potion(CYAN) + at(0, 24, brush("M0 -12 V12 M-8 -4 H8", CREAM, 5)) + at(30, 34, bubble(18, VIOLET), text(0, 8, str(days), 22, WHITE, INK, line=4))


def seeds(colour):
    """A bag of seeds."""
    return shape("M-28 -26 Q-46 44 0 44 Q46 44 28 -26Z", lit("#d9a066")) + shape("M-34 -40 Q0 -28 34 -40 L26 -22 Q0 -14 -26 -22Z", lit("#e8b880")) + trace("M-26 -22 Q0 -14 26 -22", PINK, 6) \
        + disc(0, 14, 19, CREAM, 3) + shape("M0 26 Q-14 14 0 0 Q14 14 0 26Z", lit(colour), 3)


def pencil():
    return at(0, 0, rect(-10, -40, 20, 58, 3, lit(GOLD), 3.5), rect(-10, -46, 20, 13, 5, lit(PINK), 3.5), shape("M-10 18 H10 L0 42Z", lit(CREAM)), shape("M-4 32 H4 L0 42Z", NIGHT, 1), shine("M-4 -26 V10", 4), turn=35)


def bat(colour="#6b4a9e"):
    """A small bat, the sign of vampires."""
    return shape("M0 -18 L8 -30 L14 -14 Q34 -34 48 -18 Q38 -12 38 4 Q28 -2 22 10 Q12 6 0 26 Q-12 6 -22 10 Q-28 -2 -38 4 Q-38 -12 -48 -18 Q-34 -34 -14 -14 L-8 -30Z", lit(colour)) + disc(-6, -6, 3.5, GOLD) + disc(6, -6, 3.5, GOLD)



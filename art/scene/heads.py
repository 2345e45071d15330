"""Heads of the people in the club, about 36 units wide, around the middle of the head.

Facing 1 looks to the lower left and shows the face, facing 2 to the upper left and shows the back of the head. Each hair
style says what hangs behind the body (1), what lies over the forehead (1), and how it looks from behind (2), in pieces from back
to front.
"""
import re

from kit import CREAM, CYAN, GOLD, PINK, RED, WHITE, at, disc, down, lit, shape, trace
from look import INK, shade

FACE = "M-16.500 -3 Q-17.500 8 -12 13 Q-6 18 0 17.500 Q15 17 16.500 -2 Q16 -18 0 -18 Q-16 -18 -16.500 -3Z"
SKULL = "M-17.500 0 Q-20.500 -20.500 0 -20.500 Q20.500 -20.500 18 0 Q17.500 10 11 13 Q0 16.500 -11 13 Q-17 10 -17.500 0Z"
FRINGE = "M-18 2 Q-22 -20.500 -1 -21 Q21 -21.500 19 1 Q18.500 6 16 9 Q15.500 1 13 -4 Q5 -4 0 -9 Q-6 -2 -14.500 -4 Q-16.500 -1 -18 2Z"
PARTED = "M-18 4 Q-22 -20.500 0 -21 Q21 -21 19 6 Q16 2 14 -7 Q6 -10 2 -14 Q-3 -5 -13 -3 Q-16.500 0 -18 4Z"

HAIR = {
    "short": ("", FRINGE, SKULL),
    "parted": ("", PARTED, SKULL),
    "slick": ("", "M-17.500 -2 Q-19 -21 2 -21 Q21 -20 18 4 Q16 6 15.500 0 Q15 -8 10 -12 Q-2 -16 -12 -11 Q-16 -8 -17.500 -2Z", SKULL),
    "spiky": ("", "M-18 2 Q-22 -8 -18 -14 L-23 -19 L-13 -20 L-11 -27 L-2 -22 L5 -28 L8 -21 L18 -23 L17 -14 Q21 -6 18 5 L15 -3 L9 -5 L6 -9 L-1 -3 L-5 -8 L-11 -2 L-14 -6Z",
              "M-17 6 Q-22 -8 -18 -14 L-23 -19 L-13 -20 L-11 -27 L-2 -22 L5 -28 L8 -21 L18 -23 L17 -14 Q21 -6 17 6 L12 14 L6 11 L0 16 L-6 11 L-12 14Z"),
    "curly": ("M-15 -10 Q-25 -4 -20 6 Q-22 13 -14 14 H14 Q24 13 20 5 Q26 -4 15 -12Z",
              "M-18 3 Q-25 -3 -20 -10 Q-23 -19 -13 -20 Q-8 -27 0 -23 Q9 -27 14 -20 Q23 -19 21 -9 Q25 -2 19 5 Q17 -2 13 -5 Q9 -10 4 -7 Q0 -11 -5 -7 Q-10 -8 -13 -4 Q-17 -3 -18 3Z",
              "M-17 8 Q-25 3 -21 -6 Q-24 -17 -13 -20 Q-8 -27 0 -23 Q9 -27 14 -20 Q23 -18 21 -7 Q26 2 18 9 Q13 18 5 14 Q0 19 -6 14 Q-14 16 -17 8Z"),
    "afro": ("", "M-18 4 Q-30 -4 -25 -16 Q-21 -32 0 -32 Q22 -32 26 -16 Q30 -2 19 6 Q18 -4 12 -9 Q0 -13 -12 -7 Q-17 -4 -18 4Z",
             "M-18 9 Q-30 -2 -25 -16 Q-21 -32 0 -32 Q22 -32 26 -16 Q30 -1 19 9 Q10 17 0 16 Q-12 16 -18 9Z"),
    "bald": ("", "", ""),
    "long": ("M-15 -8 Q-20 12 -14 29 Q-7 33 0 30 Q9 33 15 28 Q22 12 17 -8Z", FRINGE, "M-17.500 0 Q-20.500 -20.500 0 -20.500 Q20.500 -20.500 18 0 Q18.500 16 12 27 Q6 32 0 29 Q-6 32 -12 27 Q-18.500 15 -17.500 0Z"),
    "bob": ("M-16 -8 Q-23 8 -17 18 Q0 22 17 18 Q24 8 17 -8Z", PARTED, "M-18 0 Q-21 -21 0 -21 Q21 -21 18.500 0 Q23 10 17 18 Q0 23 -17 18 Q-22 10 -18 0Z"),
    "wavy": ("M-14 -10 Q-25 -2 -20 8 Q-25 16 -19 24 Q-21 33 -11 33 Q0 30 11 34 Q21 32 19 23 Q26 15 20 7 Q26 -3 15 -10Z",
             "M-18 5 Q-23 -21 1 -21 Q22 -20 19 6 Q16 -2 8 -9 Q2 -3 -7 -3 Q-15 -2 -18 5Z",
             "M-18 0 Q-21 -21 0 -21 Q21 -21 18.500 0 Q24 6 18 14 Q21 23 13 29 Q6 27 0 31 Q-6 27 -13 29 Q-21 22 -18 14 Q-23 7 -18 0Z"),
    "pony": ("M8 -17 Q33 -22 28 2 Q26 15 18 21 Q20 6 12 -4Z", FRINGE, SKULL + "|M-4 -13 Q-10 6 -6 24 Q0 31 6 24 Q10 6 4 -13 Q0 -16 -4 -13Z"),
    "bun": ("M-6 -17 Q-9 -31 3 -31 Q15 -31 12 -16Z", "M-17.500 0 Q-21 -20.500 0 -21 Q21 -21 18.500 2 Q16 0 14 -6 Q6 -13 -2 -13 Q-13 -10 -17.500 0Z", "M-9 -17 Q-11 -31 0 -31 Q11 -31 9 -17Z|" + SKULL),
    "tails": ("M-12 -14 Q-32 -16 -28 6 Q-27 17 -21 21 Q-20 8 -12 0Z M12 -14 Q32 -18 30 6 Q29 17 23 22 Q21 8 12 0Z", PARTED,
              "M-12 -14 Q-32 -16 -28 6 Q-27 17 -21 21 Q-20 8 -12 0Z M12 -14 Q32 -18 30 6 Q29 17 23 22 Q21 8 12 0Z|" + SKULL),
}
DEEP = {"long", "wavy"}   # styles that reach down over the back

EYES = {
    "open": lambda x, r, colour, lady: (disc(x, 3.2, r, INK, ry=r * 1.5) + disc(x, 5, r * .62, colour, ry=r * .7) + disc(x - .7, 1, r * .36, WHITE)
                                        + (trace(f"M{x - r * 1.15:.1f} .8 Q{x:.1f} {-2.8} {x + r * 1.2:.1f} .6", INK, 1.5) + trace(f"M{x - r * 1.1:.1f} .9 l-1.500 -1.400", INK, 1.1) if lady else "")),
    "glad": lambda x, r, colour, lady: trace(f"M{x - r:.1f} 4.200 Q{x:.1f} -.8 {x + r:.1f} 4.200", INK, 1.7),
    "shut": lambda x, r, colour, lady: trace(f"M{x - r:.1f} 3 Q{x:.1f} 6 {x + r:.1f} 3", INK, 1.6),
    "wide": lambda x, r, colour, lady: disc(x, 3, r * 1.2, WHITE, 1, ry=r * 1.6) + disc(x, 3, r * .6, INK),
}
MOUTHS = {
    "smile": trace("M-7 10 Q-4.500 12.600 -2 10.300", INK, 1.3),
    "laugh": shape("M-8.500 9 Q-4.500 10.200 -.5 9.300 Q-1 14.300 -4.500 14.300 Q-8 14 -8.500 9Z", "#b3203f", 1.1),
    "calm": trace("M-6.500 11 H-2.500", INK, 1.3),
    "fangs": trace("M-9 9.500 Q-4.500 12.500 .5 9.500", INK, 1.3) + shape("M-8 10 L-6.800 13 L-5.700 11Z M-3 11 L-1.800 13 L-.8 10.200Z", WHITE, .5),
    "scream": disc(-4.5, 11.5, 2.6, "#7a1533", 1.1, ry=3.4),
}

BEARD = "#5e3420"       # stands for the colour of the hair

# Worn on the head: seen from the front, and from behind.
WORN = {
    "headphones": (trace("M14.500 2 Q19 -23 -1 -23 Q-16 -23 -17.500 -8", INK, 6) + trace("M14.500 2 Q19 -23 -1 -23 Q-16 -23 -17.500 -8", PINK, 3.2) + disc(15, 3, 5, lit(PINK), 1.4, ry=6.5) + disc(15, 3, 2.2, CREAM, ry=3),
                   trace("M-16 2 Q-20 -23 0 -23 Q20 -23 17 2", INK, 6) + trace("M-16 2 Q-20 -23 0 -23 Q20 -23 17 2", PINK, 3.2) + disc(-17, 3, 4, lit(PINK), 1.4, ry=6.5) + disc(18, 3, 4, lit(PINK), 1.4, ry=6.5)),
    "shades": (shape("M-15 -.5 H-4.500 Q-4.500 7.500 -10 7.500 Q-15 7 -15 -.5Z M-1.500 -.5 H10 Q10 8 4 8 Q-1.500 8 -1.500 -.5Z", down("#4a2a6e", "#150a24"), 1.2) + trace("M-5 .5 H-1 M10 .5 L15 -1", INK, 1.5) + trace("M-13 1.800 L-10 1.800 M1 1.800 L5 1.800", WHITE, 1, 'opacity=".7"'), ""),
    "glasses": (disc(-9.5, 3.4, 4.6, CYAN, 1.3, extra='fill-opacity=".2"') + disc(4, 3.4, 5, CYAN, 1.3, extra='fill-opacity=".2"') + trace("M-5 3 Q-3 1.500 -1 3 M9 2.500 L15 1", INK, 1.3), ""),
    "cap": (shape("M-18 -7 Q-20 -25 1 -25 Q21 -25 18.500 -5 Q4 -11 -18 -7Z", lit(CYAN), 1.4) + shape("M-25 -4 Q-20 -12 -2 -10 Q2 -8 3 -6 Q-12 -8 -25 -4Z", lit(shade(CYAN, .8)), 1.4),
            shape("M-18 -3 Q-21 -25 0 -25 Q21 -25 18.500 -3 Q0 2 -18 -3Z", lit(CYAN), 1.4) + disc(0, -24.5, 1.8, shade(CYAN, .7), 1)),
    "tophat": (shape("M-12 -18 L-13 -37 Q1 -42 15 -37 L13 -18Z", lit("#3d2a58"), 1.4) + shape("M-12.300 -20 L-12.700 -25.500 Q1 -22 14 -25.500 L13.500 -20Z", RED, .8) + shape("M-21 -15 Q1 -26 22 -14 Q1 -8 -21 -15Z", lit("#4a3a66"), 1.4),) * 2,
    "chef": (shape("M-13 -17 Q-25 -24 -15 -32 Q-9 -41 1 -37 Q12 -41 17 -32 Q26 -23 14 -16Z", lit(CREAM), 1.4) + shape("M-14.500 -14 Q0 -20 15 -13 L14 -20 Q0 -26 -13.500 -20Z", CREAM, 1.3),) * 2,
    "bow": (shape("M9 -18 L2 -25 L3 -14Z M9 -18 L19 -24 L17 -12Z", lit(PINK), 1.3) + disc(9.5, -18, 2.6, lit(PINK), 1.2),) * 2,
    "flower": ("".join(at(11, -13, disc(0, -3.4, 2.7, lit(PINK), 1), turn=72 * i) for i in range(5)) + disc(11, -13, 1.9, GOLD, .8), ""),
    "crown": (shape("M-11 -17 L-14 -28 L-6 -24 L0 -32 L7 -24 L15 -28 L12 -17 Q1 -21 -11 -17Z", lit(GOLD), 1.3) + disc(.5, -22.5, 1.7, PINK, .8),) * 2,
    "tiara": (shape("M-13 -14 L-9 -20 L-5 -18 L-1 -25 L4 -18 L9 -20 L12 -13 Q0 -19 -13 -14Z", lit(GOLD), 1.1) + disc(-1, -19.5, 1.4, CYAN, .6), ""),
    "earrings": (disc(15.5, 10, 1.9, lit(GOLD), 1) + disc(-15.5, 11, 1.5, lit(GOLD), .9), disc(-16, 10, 1.8, lit(GOLD), 1)),
    "beard": (shape("M-16 4 Q-17 13 -11 17 Q-4 21 4 19.500 Q15 17 16 4 Q13 9 5 8.500 Q-4 6.500 -11 8.500 Q-15 8 -16 4Z", lit(BEARD), 1.3) + trace("M-7 12.500 Q-4.500 14.500 -2 12.600", INK, 1.3), ""),
    "moustache": (shape("M-4.500 8 Q-9 6 -12 9.500 Q-8 11.500 -4.500 9.800 Q-1 11.500 4 9 Q0 6 -4.500 8Z", lit(BEARD), .8), ""),
    "band": (trace("M-17 -7 Q0 -14 17.500 -6", INK, 5.4) + trace("M-17 -7 Q0 -14 17.500 -6", RED, 3.2), trace("M-17.500 -5 Q0 1 18 -5", INK, 5.4) + trace("M-17.500 -5 Q0 1 18 -5", RED, 3.2)),
    "horns": (shape("M-12 -16 Q-17 -22 -13 -28 Q-11 -22 -5 -19Z M9 -19 Q15 -22 17 -29 Q20 -21 15 -15Z", lit(RED), 1.2),) * 2,
}


TALL = {"tophat": 42, "crown": 33, "chef": 41, "tiara": 26, "horns": 30, "cap": 26, "bow": 26, "headphones": 26}     # how far they rise


def outline(path):
    """Points on a path's outline, enough to tell how far it reaches."""
    here = (0, 0)
    for command, numbers in re.findall("([MLQ])([^A-Z]*)", path):
        values = [float(number) for number in numbers.split()]
        points = list(zip(values[::2], values[1::2]))
        if command == "Q":
            yield tuple((a + 2 * b + c) / 4 for a, b, c in zip(here, *points))
        here = points[-1]
        yield here


def room(style, worn, pointed=False):
    """How far a head with its hair and hat reaches to the left, the top, the right and the bottom."""
    points = [point for path in (FACE, *HAIR[style]) for point in outline(path)]
    points += [(0, -TALL.get(name, 0)) for name in worn] + [(-25 if "cap" in worn or pointed else -21, 0), (25 if pointed else 20, 0)]
    xs, ys = zip(*points)
    return min(xs), min(ys), max(xs), max(ys)


def head(facing, skin, hair, style, eyes="open", mouth="smile", iris="#8a5ad8", lady=False, worn=(), pointed=False):
    """What hangs behind the body, and the head itself."""
    back, front, rear = HAIR[style]
    tone = lit(hair)
    flesh = down(shade(skin, 1.05), shade(skin, .92))
    if facing == 2:
        ear = shape("M-17 0 Q-23 -8 -20 -11 Q-15 -7 -14 0Z" if pointed else "M-16 0 Q-20.500 -1 -20 4 Q-19 8 -15.500 7Z", flesh, 1.3)
        strands = trace("M-6 4 Q-8 16 -5 26 M5 3 Q8 15 5 25", shade(hair, .72), 1.2, 'opacity=".7"') if style in DEEP else trace("M-6 6 L-5 11 M5 5 L5.500 10.500", shade(hair, .72), 1.1, 'opacity=".6"')
        text = ear + shape(FACE, flesh, 1.4) + ("".join(shape(piece, tone, 1.4) for piece in rear.split("|")) + strands + trace("M-12 -12 Q-6 -17.500 4 -17", shade(hair, 1.5), 2, 'opacity=".6"') if rear else trace("M-9 -12 Q-3 -15 4 -14.500", WHITE, 2.2, 'opacity=".5"'))
        return "", text + "".join(WORN[name][1] for name in worn)
    ear = shape("M14 1 Q19 -10 25 -9 Q23 3 15 7Z" if pointed else "M14 0 Q19.500 -1 19 4 Q18 8.500 14 7.500Z", flesh, 1.3)
    blush = disc(-13, 9, 2.8, PINK, extra='opacity=".42"', ry=1.9) + disc(8.5, 9.6, 3.3, PINK, extra='opacity=".42"', ry=2)
    brow = shade(hair, .55) if style != "bald" else INK
    brows = trace("M-13 -4.500 Q-10 -6.500 -7.500 -4.800 M1 -5 Q4.500 -7 8 -4.800", brow, 1.2 if lady else 1.8)
    face = ear + shape(FACE, flesh, 1.4) + blush + EYES[eyes](-9.5, 2.3, iris, lady) + EYES[eyes](4, 2.7, iris, lady) + brows + MOUTHS[mouth]
    crown = shape(front, tone, 1.4) + trace("M-11 -14 Q-5 -18.500 5 -18", shade(hair, 1.55), 2, 'opacity=".65"') if front else trace("M-10 -12 Q-5 -15.500 2 -15", WHITE, 2.4, 'opacity=".55"')
    extras = "".join(WORN[name][0] for name in worn).replace(BEARD[1:], shade(hair, .85)[1:])
    return (shape(back, lit(shade(hair, .8)), 1.4) if back else ""), face + crown + extras

"""Persons as the screens show them: busts with a large head, about 110 units wide, and the hostess's half figure.

bust() takes the skin, the hair and its style, the clothes and what else the person wears; the middle of the head is the
origin, the shoulders end at y = 92.
"""
from kit import CREAM, CYAN, GOLD, INK, NIGHT, PINK, RED, VIOLET, WHITE, at, disc, down, lit, rect, shade, shape, shine, trace
from look import P

FAIR, TAN, BROWN, PALE = P["skin"], "#e8ae7c", P["skin2"], "#e3dcf0"
BLACK, CHESTNUT, BLOND, GINGER, SILVER, PLUM = "#3a2748", "#7a4326", "#ffcf66", "#e0662f", "#cfd0e6", "#6a2f86"

FACE = "M-35 -6 Q-37 20 -16 32 Q0 40 16 32 Q37 20 35 -6 Q34 -42 0 -42 Q-34 -42 -35 -6Z"


def flesh(skin):
    """Skin in soft light."""
    return down(shade(skin, 1.04), shade(skin, .93))


def _limb(path, width, colour):
    """An arm in a sleeve, drawn as one thick stroke."""
    return trace(path, INK, width + 7) + trace(path, colour, width) + trace(path, shade(colour, 1.25), width * .3, 'opacity=".5"')


def _eye(x, colour, lashes, look):
    lid = f"M{x - 8.5} {1 if lashes else 2} Q{x} -8 {x + 8.5} {1 if lashes else 2}"
    return (disc(x, 6, 7.2, WHITE, ry=9) + disc(x + look, 6.5, 6, down(INK, colour), ry=8.4) + disc(x + look - 2, 2.6, 2.3, WHITE) + disc(x + look + 2.2, 10, 1.2, WHITE, extra='opacity=".8"')
            + trace(lid, INK, 3.2 if lashes else 2.6) + (trace(f"M{x + (8.5 if x > 0 else -8.5)} 1 l{3.5 if x > 0 else -3.5} -3.5", INK, 2.4) if lashes else ""))


MOUTHS = {
    "smile": trace("M-7 21 Q0 27 7 21", INK, 2.6),
    "laugh": shape("M-9 19 Q0 22 9 19 Q7 30 0 30 Q-7 30 -9 19Z", "#b3203f", 2.2) + shape("M-6.500 20.400 Q0 22.400 6.500 20.400 L5 23.500 H-5Z", WHITE, 0),
    "calm": trace("M-5 23 H5", INK, 2.6),
    "smirk": trace("M-6 23 Q3 25 8 19", INK, 2.6),
    "fangs": shape("M-10 19 Q0 23 10 19 Q7 28 0 28 Q-7 28 -10 19Z", "#8f1633", 2.2) + shape("M-7.500 20.300 L-5 26 L-2.500 21.300Z M7.500 20.300 L5 26 L2.500 21.300Z", WHITE, .8),
}

# Hair: what lies behind the head, and what lies over the forehead.
_FRINGE = "M-37 -2 Q-44 -48 0 -49 Q44 -48 37 -2 Q33 -12 30 -22 Q14 -16 2 -26 Q-12 -12 -30 -16 Q-34 -8 -37 -2Z"
HAIR = {
    "long": ("M-36 -20 Q-52 30 -42 74 Q-24 84 -16 60 H16 Q24 84 42 74 Q52 30 36 -20Z", _FRINGE),
    "bob": ("M-36 -20 Q-50 14 -40 38 Q-22 46 -14 34 H14 Q22 46 40 38 Q50 14 36 -20Z", _FRINGE),
    "wavy": ("M-34 -22 Q-56 -4 -46 18 Q-58 34 -44 50 Q-50 70 -28 72 L-12 40 H12 L28 72 Q50 70 44 50 Q58 34 46 18 Q56 -4 34 -22Z",
             "M-37 0 Q-46 -50 2 -50 Q46 -48 37 0 Q32 -14 18 -26 Q4 -14 -14 -14 Q-30 -12 -37 0Z"),
    "bun": ("M-22 -40 Q-24 -68 0 -68 Q24 -68 22 -40Z", "M-36 -4 Q-42 -48 0 -49 Q42 -48 36 -4 Q30 -24 0 -30 Q-30 -24 -36 -4Z"),
    "pony": ("M24 -34 Q66 -42 58 0 Q52 34 34 44 Q42 10 26 -14Z", _FRINGE),
    "short": ("M-36 -14 Q-38 10 -30 14 H30 Q38 10 36 -14Z", "M-37 2 Q-46 -30 -28 -42 Q-20 -56 4 -50 Q34 -56 38 -28 Q42 -12 37 2 Q33 -8 31 -20 Q18 -18 8 -28 Q-6 -14 -30 -20 Q-34 -8 -37 2Z"),
    "spiky": ("M-36 -14 Q-38 10 -30 14 H30 Q38 10 36 -14Z", "M-37 2 Q-46 -22 -40 -32 L-46 -46 L-26 -44 L-20 -60 L-4 -50 L12 -62 L18 -48 L38 -52 L36 -34 Q44 -18 37 2 L30 -18 L18 -14 L12 -24 L-2 -14 L-10 -24 L-22 -13 L-30 -20Z"),
    "slick": ("M-36 -14 Q-40 14 -30 18 H30 Q40 14 36 -14Z", "M-37 2 Q-44 -50 0 -50 Q44 -50 37 2 Q32 -24 16 -30 Q6 -30 0 -18 Q-6 -30 -16 -30 Q-32 -24 -37 2Z"),
    "curly": ("M-30 -20 Q-56 -14 -48 8 Q-58 26 -38 34 H38 Q58 26 48 8 Q56 -14 30 -20Z",
              "M-38 0 Q-54 -10 -42 -24 Q-48 -44 -28 -44 Q-18 -60 0 -50 Q18 -60 28 -44 Q48 -44 42 -24 Q54 -10 38 0 Q36 -14 26 -16 Q22 -26 10 -20 Q0 -28 -10 -20 Q-22 -26 -26 -16 Q-36 -14 -38 0Z"),
    "bald": ("", ""),
}

SHOULDERS = "M-10 24 V40 Q-48 44 -54 92 H54 Q48 44 10 40 V24Z"


def _neck(skin):
    return shape("M-11 22 V46 Q0 54 11 46 V22Z", shade(skin, .86), 3)


def _clothes(kind, colour, skin):
    body = "M-12 40 Q-48 44 -54 92 H54 Q48 44 12 40 Q0 52 -12 40Z"
    if kind == "dress":
        return shape("M-14 40 Q-46 44 -52 92 H52 Q46 44 14 40 Q0 50 -14 40Z", flesh(skin), 3) + shape("M-30 52 L-22 48 Q-16 66 0 68 Q16 66 22 48 L30 52 L42 92 H-42Z", lit(colour), 3) + trace("M-22 62 Q0 76 22 62", shade(colour, 1.35), 3)
    if kind == "suit":
        return (shape(body, lit(colour), 3) + shape("M-12 42 L0 78 L12 42 Q0 52 -12 42Z", CREAM, 2.5) + shape("M-14 40 L-24 58 L-12 62 L0 86 L-6 60Z M14 40 L24 58 L12 62 L0 86 L6 60Z", shade(colour, 1.3), 2.5))
    if kind == "cape":
        return (shape(body, lit(NIGHT), 3) + shape("M-12 42 L0 80 L12 42 Q0 52 -12 42Z", CREAM, 2.5) + shape("M-10 44 L-44 22 Q-56 54 -44 76 Q-20 74 0 92 Q20 74 44 76 Q56 54 44 22 L10 44 Q22 60 0 84 Q-22 60 -10 44Z", lit(colour), 3))
    if kind == "shirt":
        return shape(body, lit(colour), 3) + shape("M-14 40 L-20 54 L-3 60 L0 50Z M14 40 L20 54 L3 60 L0 50Z", shade(colour, 1.3), 2.5) + trace("M0 60 V92", shade(colour, .6), 2)
    if kind == "vest":
        return shape(body, CREAM, 3) + shape("M-26 46 L0 78 L26 46 L40 92 H-40Z", lit(colour), 3) + disc(0, 85, 2, GOLD)
    return shape(body, lit(colour), 3) + trace("M-17 43 Q0 58 17 43", shade(colour, 1.35), 4)


WORN = {
    "glasses": disc(-15, 6, 11, CYAN, 3, extra='fill-opacity=".25"') + disc(15, 6, 11, CYAN, 3, extra='fill-opacity=".25"') + trace("M-4 5 Q0 2 4 5 M-26 4 L-35 1 M26 4 L35 1", INK, 3),
    "shades": shape("M-28 -2 H-4 Q-3 14 -15 14 Q-28 14 -28 -2Z M28 -2 H4 Q3 14 15 14 Q28 14 28 -2Z", down(NIGHT, "#6b3a9e"), 2.5) + trace("M-4 0 H4 M-28 0 L-35 -2 M28 0 L35 -2", INK, 3) + shine("M-23 2 L-18 2 M9 2 L14 2", 2),
    "moustache": shape("M0 17 Q-8 13 -18 20 Q-8 24 0 20 Q8 24 18 20 Q8 13 0 17Z", INK, 1),
    "beard": shape("M-34 4 Q-36 30 -16 40 Q0 48 16 40 Q36 30 34 4 Q28 16 16 16 Q0 12 -16 16 Q-28 16 -34 4Z", "#7a4326", 3) + trace("M-6 24 Q0 28 6 24", INK, 3),
    "tophat": rect(-44, -46, 88, 11, 5, lit("#4a3a66"), 3) + shape("M-27 -46 Q-31 -70 -29 -84 H29 Q31 -70 27 -46Z", lit("#4a3a66"), 3) + rect(-28, -58, 56, 10, 2, PINK, 2.5),
    "cap": shape("M-38 -22 Q-40 -58 0 -58 Q40 -58 38 -22Z", lit(CYAN), 3) + shape("M-40 -22 Q0 -36 52 -18 Q50 -8 30 -14 Q0 -20 -40 -22Z", lit(shade(CYAN, .8)), 3),
    "crown": shape("M-24 -44 L-30 -68 L-12 -58 L0 -76 L12 -58 L30 -68 L24 -44 Q0 -50 -24 -44Z", lit(GOLD), 3) + disc(0, -54, 4, PINK, 2),
    "tiara": shape("M-26 -38 L-18 -50 L-8 -44 L0 -60 L8 -44 L18 -50 L26 -38 Q0 -50 -26 -38Z", lit(GOLD), 2.5) + disc(0, -49, 3.5, CYAN, 2),
    "headphones": trace("M-38 2 Q-46 -54 0 -54 Q46 -54 38 2", INK, 11) + trace("M-38 2 Q-46 -54 0 -54 Q46 -54 38 2", PINK, 5.5) + rect(-48, -8, 16, 28, 7, lit(PINK), 3) + rect(32, -8, 16, 28, 7, lit(PINK), 3),
    "earrings": disc(-37, 20, 4, lit(GOLD), 2.2) + disc(37, 20, 4, lit(GOLD), 2.2),
    "flower": "".join(at(-28, -34, disc(0, -7, 6, lit(PINK), 2.2), turn=72 * i) for i in range(5)) + disc(-28, -34, 4, GOLD, 1.5),
    "bow": shape("M0 48 L-14 40 V58Z M0 48 L14 40 V58Z", lit(RED), 2.5) + disc(0, 49, 4, lit(RED), 2.5),
    "tie": shape("M-5 48 H5 L8 78 L0 88 L-8 78Z", lit(RED), 2.5),
    "chain": trace("M-20 46 Q0 80 20 46", INK, 7) + trace("M-20 46 Q0 80 20 46", GOLD, 3.5) + disc(0, 66, 6, lit(GOLD), 2.5),
    "pearls": "".join(disc(x, 50 + (400 - x * x) / 45, 3.4, CREAM, 1.8) for x in (-19, -13, -6.5, 0, 6.5, 13, 19)),
    "chef": shape("M-28 -36 Q-56 -50 -36 -68 Q-26 -88 0 -78 Q26 -88 36 -68 Q56 -50 28 -36Z", lit(CREAM), 3) + rect(-30, -46, 60, 14, 4, CREAM, 3),
    "helmet": shape("M-42 -16 Q-44 -58 0 -58 Q44 -58 42 -16 Q0 -28 -42 -16Z", lit(GOLD), 3) + rect(-8, -60, 16, 34, 6, shade(GOLD, .85), 2.5),
}


def head(skin=FAIR, hair=CHESTNUT, style="short", mouth="smile", eyes="#7a4bd0", lady=None, extras=(), look=1.5, ears=False):
    """The hair behind the shoulders, and the head in front of them. lady gives lashes; where it is not said the hair decides."""
    lady = style in ("long", "bob", "wavy", "bun", "pony") if lady is None else lady
    back, front = HAIR[style]
    ear = "".join(at(x, 8, shape("M0 -8 Q9 -20 15 -14 Q14 6 2 8Z" if ears else "M0 -7 Q8 -8 7 1 Q6 9 0 8Z", flesh(skin), 2.8), mirror=x < 0) for x in (-33, 33))
    brows = trace("M-23 -10 Q-15 -15 -8 -11 M23 -10 Q15 -15 8 -11", shade(hair, .6), 2.6 if lady else 3.6)
    blush = "".join(disc(x, 18, 6, PINK, extra='opacity=".38"', ry=4) for x in (-23, 24))
    return (shape(back, lit(shade(hair, .82)), 3) if back else "",
            ear + shape(FACE, flesh(skin), 3) + blush + _eye(-15, eyes, lady, look) + _eye(15, eyes, lady, look) + brows + trace("M1 14 l2 1.500", shade(skin, .6), 2.4) + MOUTHS[mouth]
            + (shape(front, lit(hair), 3) + trace("M-20 -38 Q-8 -44 8 -42", shade(hair, 1.5), 4, 'opacity=".7"') if front else shine("M-18 -32 Q-8 -38 4 -37", 4, .5)) + "".join(WORN[name] for name in extras))


def bust(skin=FAIR, hair=CHESTNUT, style="short", wears=("tee", PINK), mouth="smile", eyes="#7a4bd0", lady=None, extras=(), look=1.5, ears=False):
    """A person down to the chest."""
    behind, front = head(skin, hair, style, mouth, eyes, lady, extras, look, ears)
    return behind + _neck(skin) + _clothes(*wears, skin) + front


def figure(skin, hair, style, top, legs, mouth="smile", lady=None, extras=(), skirt=False, tool=""):
    """A whole person, from y = -62 to y = 122, with something in the hand at the right."""
    behind, front = head(skin, hair, style, mouth, lady=lady, extras=extras)
    bare = flesh(skin) if skirt else lit(legs)
    below = "".join(shape(f"M{x - 8} 76 H{x + 8} L{x + 7} 112 H{x - 7}Z", bare, 3) + shape(f"M{x - 9} 108 H{x + 7} Q{x + 13} 120 {x + 6} 121 H{x - 9}Z", lit(legs if skirt else "#4a3a66"), 3) for x in (-12, 12))
    arms = "".join(trace(path, INK, 20) + trace(path, top, 13.5) for path in ("M-22 46 Q-36 58 -34 74", "M22 46 Q38 56 42 68")) + disc(-34, 79, 7.5, flesh(skin), 3)
    coat = shape("M-20 36 Q0 30 20 36 L25 82 Q0 90 -25 82Z", lit(top), 3) if not skirt else shape("M-19 36 Q0 30 19 36 L20 62 L32 94 Q0 104 -32 94 L-20 62Z", lit(top), 3) + trace("M-20 62 Q0 68 20 62", GOLD, 4)
    return behind + below + arms + coat + front + tool + disc(44, 72, 7.5, flesh(skin), 3)


def portrait(size, person, ground=VIOLET, round_=False, r=None):
    """A bust in a coloured field, cut at its edge."""
    r = size / 2 if round_ else (size * .14 if r is None else r)
    scale = size / 122
    name = f"field{size:g}r{r:g}".replace(".", "_")
    clip = f'<clipPath id="{name}"><rect x="1" y="1" width="{size - 2}" height="{size - 2}" rx="{r}"/></clipPath>'
    return (clip + f'<g clip-path="url(#{name})">' + rect(0, 0, size, size, 0, down(shade(ground, 1.25), shade(ground, .7))) + at(size / 2, size * .53, person, scale=scale) + "</g>" + rect(1, 1, size - 2, size - 2, r, line=max(1.5, size * .03)))


VAMPIRES = [  # the five kinds of vampire guests, in the order of their numbers
    bust(PALE, BLACK, "slick", ("cape", "#b3203f"), "fangs", "#e8315f", False, ("bow",), ears=True),
    bust(PALE, "#b3203f", "wavy", ("dress", "#4a2a7a"), "fangs", "#5fe0a8", True, ("earrings", "pearls"), ears=True),
    bust("#cfe3d2", SILVER, "spiky", ("cape", "#2b7a8f"), "fangs", "#ffc94d", False, (), ears=True),
    bust(PALE, "#5b3fa8", "bun", ("dress", "#e8315f"), "fangs", "#39d5ff", True, ("tiara",), ears=True),
    bust("#d8c6e0", "#8a5a2b", "slick", ("cape", "#c98a1e"), "fangs", "#ff9a3c", False, ("moustache", "crown"), ears=True),
]


def hostess(pointing=True):
    """The hostess down to the hips, 215 wide and 330 high from the upper left corner. She turns to what stands at her right
    hand, and points at it."""
    suit, skin = "#ff4fa3", FAIR
    back = shape("M40 78 Q8 158 30 236 Q50 262 66 226 H130 Q146 262 166 236 Q188 158 156 78Z", lit("#4b2466"), 3.5) + trace("M34 160 Q32 204 42 234 M162 160 Q164 204 154 234", "#8d4fb8", 4, 'opacity=".7"')
    resting = _limb("M70 190 Q38 206 40 240 Q44 258 66 262", 21, suit) + disc(74, 262, 10, flesh(skin), 3.5)
    body = (shape("M84 140 H112 V172 H84Z", shade(skin, .86), 3.5)
            + shape("M62 176 Q98 152 134 176 Q140 212 128 244 Q124 262 138 330 H58 Q72 262 68 244 Q56 212 62 176Z", lit(suit), 3.5)
            + shape("M82 164 Q98 178 114 164 L104 216 Q98 224 92 216Z", flesh(skin), 3) + shape("M83 163 L66 184 L78 194 L94 230 L91 192Z M113 163 L130 184 L118 194 L102 230 L105 192Z", shade(suit, 1.3), 3)
            + shape("M67 246 Q98 258 129 246 L130 260 Q98 272 66 260Z", lit(GOLD), 3) + rect(91, 250, 14, 15, 4, CREAM, 2.5) + "".join(disc(x, 174 + y, 3.2, CREAM, 1.8) for x, y in ((87, 0), (92, 4), (98, 6), (104, 4), (109, 0)))
            + shine("M74 206 Q72 222 77 236", 4, .45) + trace("M84 280 Q82 306 78 328 M112 280 Q114 306 118 328", shade(suit, .7), 3, 'opacity=".6"'))
    if pointing:
        finger = "M184 178 L204 168"
        arm = _limb("M128 190 Q146 238 162 222 Q172 208 178 194", 21, suit) + trace(finger, INK, 14) + trace("M180 174 L180 160", INK, 14) + disc(182, 182, 12, flesh(skin), 3.5) \
            + trace(finger, skin, 7.5) + trace("M180 176 L180 160", skin, 7.5) + trace("M175 188 Q181 192 188 188", shade(skin, .7), 2)
    else:
        arm = _limb("M126 190 Q158 206 156 240 Q152 258 130 262", 21, suit) + disc(122, 262, 10, flesh(skin), 3.5)
    _, face = head(skin, "#5d2c80", "long", "laugh", "#9a3fd0", True, ("earrings", "flower"), 2.5)
    return back + resting + body + arm + at(98, 96, face, scale=1.5)

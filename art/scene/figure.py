"""Draws a person of the club in a pose, seen from the front or from behind.

A pose says where hands, feet, hips and head are, in the person's own space: (forward, left, up) from the point on which the
person stands. Arms and legs find their elbows and knees by themselves, and the facing decides what covers what; so one
pose serves both facings. People are two and a half heads high, about 44 x 84 units.
"""
import dataclasses
import math

from heads import DEEP, head, room
from kit import CREAM, GOLD, at, disc, down, lit, shape, trace
from look import INK, shade

HIPS, SHOULDERS, HEAD = 21.5, 38.5, 60.5     # heights of a standing person
DARK = "#5a4d84"


@dataclasses.dataclass(frozen=True)
class Look:
    """How a person looks. Clothes are a cut and a colour."""
    skin: str
    hair: str
    style: str
    top: tuple
    legs: tuple
    shoes: str = CREAM
    lady: bool = False
    worn: tuple = ()
    iris: str = "#7a4bd0"
    pointed: bool = False
    mouth: str = "smile"


@dataclasses.dataclass(frozen=True)
class Pose:
    hands: tuple = ((1, 12.5, 20.5), (1, -12.5, 20.5))     # left, right
    feet: tuple = ((0, 4.6, 2.6), (0, -4.6, 2.6))
    hips: tuple = (0, 0, 0)          # moved from their place
    lean: float = 0                  # of the trunk, in degrees, to the right on the screen
    tilt: float = 0                  # of the head
    nod: tuple = (0, 0)              # of the head, on the screen
    eyes: str = "open"
    mouth: str = ""
    seated: bool = False
    prop: str = ""                   # held in the left hand


def joint(a, b, reach, bend):
    """The elbow or knee between a and b, each bone as long as reach, bent towards bend."""
    d = [b[i] - a[i] for i in range(3)]
    length = math.sqrt(sum(k * k for k in d)) or 1
    along = sum(bend[i] * d[i] for i in range(3)) / length ** 2
    side = [bend[i] - along * d[i] for i in range(3)]
    size = math.sqrt(sum(k * k for k in side)) or 1
    out = math.sqrt(max(0, reach ** 2 - length ** 2 / 4))
    return tuple((a[i] + b[i]) / 2 + side[i] / size * out for i in range(3))


def line(*points):
    return "M" + " L".join(f"{x:.1f} {y:.1f}" for x, y in points)


def between(a, b, share):
    return a[0] + (b[0] - a[0]) * share, a[1] + (b[1] - a[1]) * share


# Clothes of the trunk, from the shoulders at y = -19 to the hips at y = 0; the chest is turned to the left by t.

def trunk(look, facing):
    cut, colour = look.top
    t = -2.6 if facing == 1 else 0
    front = facing == 1
    wide, waist = (8.6, 6.6) if look.lady else (10, 8.2)
    body = f"M{-wide} -17.500 Q-5 -21 0 -20.500 Q5 -21 {wide} -17.500 Q{waist + .6} -9 {waist + 1.4} 1.500 Q0 5 {-waist - 1.4} 1.500 Q{-waist - .6} -9 {-wide} -17.500Z"
    cloth = shape(body, lit(colour), 1.4)
    skin = down(shade(look.skin, 1.02), shade(look.skin, .9))
    if cut == "cape":
        dressed = trunk(dataclasses.replace(look, top=("suit", DARK)), facing)
        return dressed + (shape("M-5 -19.500 L-13.500 -27 L-10 -13.500 L-4 -15Z M6 -19.500 L14 -27 L10.500 -13.500 L5 -15Z", lit(colour), 1.2) if front else "")
    if cut == "suit":
        if not front:
            return cloth + trace("M0 -5 V2", shade(colour, .6), 1.1)
        return (cloth + shape(f"M{t - 4.500} -20 L{t} -7 L{t + 5} -20 Q{t} -18 {t - 4.500} -20Z", CREAM, .9) + shape(f"M{t - 1} -17.500 H{t + 1.600} L{t + 2} -10 L{t + .3} -8 L{t - 1.400} -10Z", "#e8315f", .7)
                + shape(f"M{t - 5} -20 L{t - 7} -13 L{t} -6 L{t - 3.500} -14Z M{t + 5.500} -20 L{t + 8} -13 L{t} -6 L{t + 4} -14Z", shade(colour, 1.45), .8) + disc(t + .6, -2.5, .9, GOLD))
    if cut == "vest":
        white = shape(body, lit(CREAM), 1.4)
        if not front:
            return white + shape(f"M-6 -19.500 Q0 -16 6 -19.500 L{waist + 1.200} 1.500 Q0 5 {-waist - 1.200} 1.500Z", lit(colour), 1.1)
        return white + shape(f"M{t - 6} -19 L{t} -9 L{t + 7} -19 L{waist + 1.300} 1.600 Q0 5 {-waist - 1.300} 1.600Z", lit(colour), 1.1) + shape(f"M{t} -17 L{t - 4} -19.300 V-14.700Z M{t} -17 L{t + 4} -19.300 V-14.700Z", "#e8315f", .9) + disc(t + .3, -5, .9, GOLD) + disc(t + .3, -1.5, .9, GOLD)
    if cut == "shirt":
        return cloth + (shape(f"M{t - 4} -20 L{t} -12.500 L{t + 5} -20Z", skin, .9) + shape(f"M{t - 4.500} -20.500 L{t - 6} -14.500 L{t} -12.300Z M{t + 5} -20.500 L{t + 6.500} -14.500 L{t} -12.300Z", shade(colour, 1.3), .9) + trace(f"M{t} -11 V3", shade(colour, .62), 1) if front else trace("M-7.500 -15.500 Q0 -13 7.500 -15.500", shade(colour, .72), 1))
    if cut == "strapless":
        return shape(body, skin, 1.4) + shape(f"M{-wide + 1} -12 Q{t} -16 {wide - 1} -12 Q{waist} -8 {waist + 1.400} 1.500 Q0 5 {-waist - 1.400} 1.500 Q{-waist} -8 {-wide + 1} -12Z", lit(colour), 1.1) + trace(f"M{-waist + .5} -5 Q0 -2.500 {waist - .5} -5", shade(colour, 1.5), 1.4)
    if cut == "crop":
        return shape(body, skin, 1.4) + shape(f"M{-wide} -17.500 Q-5 -21 -4 -20.500 Q{t} -15 4.500 -20.500 Q5 -21 {wide} -17.500 L{waist + .500} -7 Q0 -4 {-waist - .500} -7Z", lit(colour), 1.2)
    if cut == "hoodie":
        return cloth + (shape(f"M{t - 7} -20 Q{t} -11 {t + 8} -20 Q{t} -24 {t - 7} -20Z", shade(colour, .8), 1.1) + trace(f"M{t - 2} -15 V-10 M{t + 2.500} -15 V-10", CREAM, 1) if front else shape("M-8 -20 Q0 -5 8 -20 Q0 -24 -8 -20Z", shade(colour, .85), 1.2))
    if cut == "stripes":
        return cloth + "".join(trace(f"M{-waist - .6} {y} Q0 {y + 3} {waist + .6} {y}", CREAM, 1.9) for y in (-13, -8, -3))
    if cut == "star" and front:
        return cloth + f'<path d="M{t} -15 L{t + 1.800} -11.300 L{t + 5.500} -11 L{t + 2.700} -8.500 L{t + 3.500} -4.600 L{t} -6.700 L{t - 3.500} -4.600 L{t - 2.700} -8.500 L{t - 5.500} -11 L{t - 1.800} -11.300Z" fill="{GOLD}"/>'
    if front:
        return cloth + trace(f"M{t - 4.500} -19.800 Q{t} -15.500 {t + 5} -19.800", shade(colour, 1.4), 1.6)
    return cloth


SLEEVES = {"suit": 1.8, "cape": 1.8, "shirt": 1.8, "vest": 1.8, "hoodie": 1.8, "strapless": 0, "crop": .7, "gown": 0}    # in bones; 1 reaches to the elbow


def skirt(cut, colour, sway):
    """Skirts hang from the hips at y = 0."""
    length, wide = {"skirt": (9.5, 11.5), "gown": (18.5, 13)}[cut]
    s = sway
    hem = f"Q{s * .5:.1f} {length + 3.5} {-wide + s:.1f} {length}"
    return (shape(f"M-7.500 -3 Q0 -1 7.500 -3 Q9 4 {wide + s:.1f} {length} {hem} Q-9 4 -7.500 -3Z", lit(colour), 1.4) + trace(f"M-3 3 L{-4.500 + s:.1f} {length - 1} M3.500 3 L{5 + s:.1f} {length - 1}", shade(colour, .72), 1)
            + trace("M-7.500 -2.500 Q0 -.3 7.500 -2.500", shade(colour, 1.5), 1.6))


PROPS = {
    "tray": disc(2, -4, 11.5, down("#f4f0ff", "#a99fc6"), 1.3, ry=3.6) + shape("M-4 -6.500 L-6 -14 H0 L-2 -6.500Z", "#ff8ec4", 1) + shape("M4 -6 V-13 H9 V-6Z", "#7fe6ff", 1),
    "shaker": at(0, 0, shape("M-4 3 L-5 -7 H5 L4 3Z", down("#f4f0ff", "#9d92bd"), 1.2) + shape("M-4 -7 L-2.500 -12 H2.500 L4 -7Z", GOLD, 1.1), turn=-24),
    "glass": shape("M-4 -9 H4 L.8 -3 V2 H3 V3.500 H-3 V2 H-.8 V-3Z", "#ffd0e6", 1) + disc(2.5, -9.5, 1.5, "#5fe0a8", .7),
    "microphone": trace("M0 3 L-2 -5", INK, 4) + trace("M0 3 L-2 -5", "#8d86a8", 2) + disc(-2.6, -8, 3.2, "#4a3a66", 1.1),
}


class Drawing:
    """Collects a figure's pieces by depth, and how much room it takes."""

    def __init__(self, facing):
        self.facing, self.layers, self.room = facing, [], [-16, -80, 16, 4]

    def place(self, point):
        f, l, u = point
        return (-.62 * f + .86 * l, .26 * f + .16 * l - u) if self.facing == 1 else (-.62 * f - .86 * l, -.26 * f + .16 * l - u)

    def depth(self, point):
        return point[0] * (1 if self.facing == 1 else -1) + .7 * point[1]

    def add(self, depth, text):
        self.layers.append((depth, len(self.layers), text))

    def reach(self, x, y, margin=5):
        r = self.room
        r[0], r[1], r[2], r[3] = min(r[0], x - margin), min(r[1], y - margin), max(r[2], x + margin), max(r[3], y + margin)


def limb(points, width, colour):
    return trace(line(*points), INK, width + 2.6) + trace(line(*points), colour, width)


def draw(look, pose, facing):
    """The figure around the point on which it stands, and the room it takes: left, top, right, bottom."""
    d = Drawing(facing)
    hx, hy, hu = pose.hips
    cut, colour = look.legs
    bare, tight = cut in ("skirt", "gown", "shorts"), 6.4 if look.lady else 7.4
    turn = math.radians(pose.lean)

    def leaned(point):
        """A point of the trunk on the screen, with the trunk's lean."""
        x, y = d.place((point[0] + hx, point[1] + hy, point[2] + hu))
        bx, by = d.place((hx, hy, HIPS + hu))
        return bx + (x - bx) * math.cos(turn) - (y - by) * math.sin(turn), by + (x - bx) * math.sin(turn) + (y - by) * math.cos(turn)

    for side, foot in zip((1, -1), pose.feet):
        hip = (hx, hy + side * 4, HIPS + hu - .5)
        knee = joint(hip, foot, 9.7, (1, side * .15, .25))
        points = [d.place(p) for p in (hip, knee, foot)]
        ahead = d.place((foot[0] + (2.6 if facing == 1 else 1), foot[1], foot[2] - 1.2))
        leg = limb(points, tight, look.skin if bare else colour)
        if cut == "shorts" or (bare and pose.seated):
            leg += trace(line(points[0], between(points[0], points[1], .95)), INK, tight + 3) + trace(line(points[0], between(points[0], points[1], .9)), colour, tight + .8)
        shoe = disc(*ahead, 5.2 if facing == 1 else 4.6, down(shade(look.shoes, 1.1), shade(look.shoes, .78)), 1.3, ry=3.5)
        d.add(-6 + side * .5 + (3 * (1 if foot[0] > 4 else 0) if facing == 1 else 0), leg + shoe)
        d.reach(*ahead, 7)

    bx, by = d.place((hx, hy, HIPS + hu))
    body = trunk(look, facing) if look.top[0] != "gown" else trunk(dataclasses.replace(look, top=("strapless", look.top[1])), facing)
    if cut in ("skirt", "gown") and not pose.seated:
        body = skirt(cut, colour, -hy * .8) + body if cut == "skirt" else body + skirt(cut, colour, -hy * .8)
    elif not pose.seated:
        body = disc(0, 0, 8.2 if look.lady else 9.2, colour, 1.4, ry=4.5) + body
    if look.top[0] == "cape":
        low = 3 if pose.seated else 15
        cloak = shape(f"M-8 -19 Q-14 -4 -14.500 {low} Q-7 {low + 4.500} 0 {low + 2} Q7 {low + 4.500} 14.500 {low} Q14 -4 8 -19 Q0 -22 -8 -19Z", lit(look.top[1]) if facing == 2 else shade(look.top[1], .85), 1.4)
        d.add(-12 if facing == 1 else 3.5, at(bx, by, cloak + (trace(f"M-4 -14 Q-6 0 -6 {low} M4 -14 Q6 0 6 {low}", shade(look.top[1], .7), 1.1) if facing == 2 else ""), turn=pose.lean))
    neck = shape("M-3.800 -24 V-18.500 Q0 -15.500 3.800 -18.500 V-24Z", shade(look.skin, .84), 1.2)
    d.add(0, at(bx, by, body + neck if facing == 1 else neck + body, turn=pose.lean))

    mouth = pose.mouth or look.mouth
    behind, front = head(facing, look.skin, look.hair, look.style, pose.eyes, mouth, look.iris, look.lady, look.worn, look.pointed)
    x, y = leaned((0, 0, HEAD))
    x, y = x + pose.nod[0], y + pose.nod[1]
    if behind:
        d.add(-20, at(x, y, behind, turn=pose.tilt))
    d.add(4, at(x, y, front, turn=pose.tilt))
    left, top, right, bottom = room(look.style, look.worn, look.pointed)
    cos, sin = math.cos(math.radians(pose.tilt)), math.sin(math.radians(pose.tilt))
    for dx in (left, right):
        for dy in (top, bottom):
            d.reach(x + dx * cos - dy * sin, y + dx * sin + dy * cos, 2.5)

    sleeve = SLEEVES.get(look.top[0], .75)
    for side, hand in zip((1, -1), pose.hands):
        wide = 8.6 if look.lady else 10
        shoulder = (0, side * wide, SHOULDERS - 1.5)
        hand = (hand[0], hand[1], hand[2])
        elbow = joint(shoulder, hand, 9.3, (-.6, side * .8, -.5))
        points = [leaned(p) for p in (shoulder, elbow, hand)]
        arm = limb(points, 5.2, look.skin)
        if sleeve:
            end = between(points[0], points[1], sleeve) if sleeve <= 1 else between(points[1], points[2], sleeve - 1)
            covered = [points[0], end] if sleeve <= 1 else [points[0], points[1], end]
            cloth = {"vest": CREAM, "cape": DARK}.get(look.top[0], look.top[1])
            arm += trace(line(*covered), INK, 8.6) + trace(line(*covered), shade(cloth, .95 if side > 0 else .87), 6.2)
        held = pose.prop if side > 0 else ""
        arm += (at(*points[2], PROPS[held]) if held else "") + disc(*points[2], 3.1, look.skin, 1.2)
        raised = hand[2] > 48
        near = d.depth((hand[0], hand[1], 0))
        depth = (6 if near > -2 else -3) if side > 0 else (3 if near > 0 and not raised else -4)
        if facing == 2 and side > 0 and hand[0] > 6:
            depth = -3
        if facing == 2 and look.style in DEEP and depth > 3:
            depth = 3
        d.add(depth, arm)
        d.reach(*points[2], 18 if held else 5)
    return "".join(text for _, _, text in sorted(d.layers)), d.room

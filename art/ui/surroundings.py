"""What lies around the club in its five places, seen from above at a slant, 2000 x 1600.

The club's ground is a diamond of 22 x 22 tiles whose back corner lies at (1102, 656); private rooms join it at the lower
right. All that is paved. Places are counted in tiles from that corner, as in the club itself.
"""
import math
import random

from kit import (CREAM, CYAN, GOLD, MINT, NIGHT, ORANGE, PINK, VIOLET, WHITE, WOOD, at, disc, halo, lit, loose, picture, rect, shade, shape, text, trace)
from look import INK, box, poly, pt

CORNER = (1102, 656)
FIRST_VIEW = (612, 504, 1100, 620)      # what the small first version shows


def flat(x, y, w, d, colour, line=0, extra=""):
    return poly([pt(x, y), pt(x + w, y), pt(x + w, y + d), pt(x, y + d)], colour, line, extra)


def on_left(x, y, z, w, h, colour, line=1.0):
    """A piece of a wall that faces the lower left, along x."""
    return poly([pt(x, y, z), pt(x + w, y, z), pt(x + w, y, z + h), pt(x, y, z + h)], colour, line)


def on_right(x, y, z, d, h, colour, line=1.0):
    return poly([pt(x, y, z), pt(x, y + d, z), pt(x, y + d, z + h), pt(x, y, z + h)], colour, line)


def shadow(x, y, w, d):
    return flat(x, y, w + .5, d + .5, "#0c0418", 0, 'fill-opacity=".28"')


def house(x, y, wall, roof, w=4, d=3, h=52):
    """A cottage with a gable roof along x."""
    top = h + 40
    out = shadow(x, y, w, d) + box(x, y, 0, w, d, h, wall, 1.6)
    out += on_left(x + w * .4, y + d, 0, .8, 32, lit(WOOD), 1.4) + "".join(on_left(x + a, y + d, 18, .8, 20, "#ffe9a0", 1.4) for a in (w * .12, w * .72)) + on_right(x + w, y + d * .32, 18, 1, 20, "#ffe9a0", 1.4)
    ridge = (pt(x - .3, y + d / 2, top), pt(x + w + .3, y + d / 2, top))
    out += poly([pt(x + w, y, h), pt(x + w, y + d, h), ridge[1]], shade(wall, .7), 1.6)
    out += poly([pt(x - .3, y - .3, h - 5), pt(x + w + .3, y - .3, h - 5), ridge[1], ridge[0]], shade(roof, .8), 1.6)
    out += poly([pt(x - .3, y + d + .3, h - 5), pt(x + w + .3, y + d + .3, h - 5), ridge[1], ridge[0]], lit(roof), 1.6)
    return out + "".join(trace("M{:.0f} {:.0f} L{:.0f} {:.0f}".format(*pt(x - .3, y + d / 2 + k * (d / 2 + .3), top - k * 45), *pt(x + w + .3, y + d / 2 + k * (d / 2 + .3), top - k * 45)), shade(roof, .7), 1.4) for k in (.3, .6)) \
        + box(x + w * .72, y + d * .3, top - 26, .5, .5, 34, "#a8643c", 1.3)


def tower(x, y, w, d, h, colour, seed, sign=None):
    """A tall building with lit windows."""
    pick = random.Random(seed)
    lights = (GOLD, "#ffe9a0", "#ff9ac9", "#9adfff", shade(colour, .55), shade(colour, .55), shade(colour, .55))
    out = shadow(x, y, w, d) + box(x, y, 0, w, d, h, colour, 1.8) + box(x + .4, y + .4, h, w - .8, d - .8, 12, shade(colour, .9), 1.4)
    for z in range(14, int(h) - 14, 24):
        out += "".join(on_left(x + .35 + a * .8, y + d, z, .5, 14, pick.choice(lights), .8) for a in range(int((w - .5) / .8)))
        out += "".join(on_right(x + w, y + .35 + a * .8, z, .5, 14, shade(pick.choice(lights), .9), .8) for a in range(int((d - .5) / .8)))
    if sign:
        px, py = pt(x + w / 2, y + d, h * .62)
        out += at(px, py, f'<g transform="matrix(1 .5 0 1 0 0)">{text(0, 0, sign, 34, "#fff0fa", PINK, line=7)}</g>')
    return out


def tree(x, y, colour="#4fae6e", size=1.0):
    px, py = pt(x, y)
    return at(px, py, disc(4, 2, 24, "#0c0418", extra='fill-opacity=".28"', ry=11) + rect(-5, -26, 10, 28, 3, lit(WOOD), 1.6)
              + disc(-13, -42, 19, lit(shade(colour, .85)), 1.8) + disc(14, -40, 18, lit(shade(colour, .8)), 1.8) + disc(0, -58, 22, lit(colour), 1.8) + disc(-5, -66, 7, WHITE, extra='fill-opacity=".16"', ry=5), scale=size)


def bare_tree(x, y, size=1.0):
    px, py = pt(x, y)
    return at(px, py, trace("M0 0 Q-4 -30 2 -52 M0 -26 Q-18 -36 -24 -58 M0 -34 Q16 -44 24 -70 M2 -52 Q-8 -66 -6 -84 M2 -50 Q12 -62 10 -80", INK, 9) + trace("M0 0 Q-4 -30 2 -52 M0 -26 Q-18 -36 -24 -58 M0 -34 Q16 -44 24 -70 M2 -52 Q-8 -66 -6 -84 M2 -50 Q12 -62 10 -80", "#6a4a78", 4.5), scale=size)


def palm_tree(x, y, size=1.0):
    px, py = pt(x, y)
    leaves = "".join(at(8, -92, shape("M0 0 Q26 -24 58 4 Q28 -8 0 0Z", lit("#3fa878"), 1.8), turn=t) for t in (-172, -132, -90, -45, -5, 32, 150))
    return at(px, py, disc(8, 2, 28, "#0c0418", extra='fill-opacity=".24"', ry=12) + trace("M0 0 Q-6 -50 8 -92", INK, 13) + trace("M0 0 Q-6 -50 8 -92", "#c98a5e", 8) + leaves + disc(4, -88, 5, lit(WOOD), 1.4) + disc(13, -87, 5, lit(WOOD), 1.4), scale=size)


def lamp(x, y):
    px, py = pt(x, y)
    return at(px, py, disc(0, -66, 46, halo("#ffe9a0"), extra='fill-opacity=".55"') + trace("M0 0 V-62", INK, 7) + trace("M0 0 V-62", "#7d76a0", 3) + disc(0, -68, 8, "#fff3c8", 1.8))


def car(x, y, colour, along_x=True):
    w, d = (2.2, 1.1) if along_x else (1.1, 2.2)
    cabin = box(x + w * .22, y + d * .12, 17, w * .56, d * .76, 12, "#bfe9ff", 1.3) if along_x else box(x + w * .12, y + d * .22, 17, w * .76, d * .56, 12, "#bfe9ff", 1.3)
    wheels = "".join(at(*(pt(x + w * k, y + d, 4) if along_x else pt(x + w, y + d * k, 4)), disc(0, 0, 5, NIGHT, 1.2, ry=6.5)) for k in (.22, .78))
    return shadow(x, y, w, d) + box(x, y, 4, w, d, 13, colour, 1.5) + cabin + wheels


def parked(x, y, colour, along_x=True):
    """A car with its depth."""
    return x + y + 1.65, car(x, y, colour, along_x)


def lamps(step, first=4, kerb=-2.3):
    """Street lamps along the club's back sides, with their depths."""
    return [(kerb + i, lamp(kerb, i)) for i in range(0, 24, step)] + [(kerb + i, lamp(i, kerb)) for i in range(first, 30, step)]


def boat(x, y, colour):
    px, py = pt(x, y)
    return at(px, py, disc(0, 6, 60, "#0c2a5e", extra='fill-opacity=".35"', ry=14) + shape("M-58 -12 H60 L42 12 H-40Z", lit(CREAM), 2) + shape("M-54 -2 H52 L50 3 H-50Z", colour, 0) + trace("M4 -12 V-110", INK, 5) + shape("M8 -106 L56 -22 H8Z", lit(colour), 2) + shape("M0 -96 L-40 -22 H0Z", lit(CREAM), 2))


def umbrella(x, y, colour):
    px, py = pt(x, y)
    return at(px, py, disc(6, 2, 30, "#0c0418", extra='fill-opacity=".2"', ry=12) + trace("M0 0 V-50", INK, 5) + shape("M-40 -40 Q-34 -70 0 -72 Q34 -70 40 -40 Q26 -48 14 -41 Q0 -48 -14 -41 Q-26 -48 -40 -40Z", lit(colour), 2) + shape("M-14 -41 Q-12 -62 0 -72 Q12 -62 14 -41 Q0 -48 -14 -41Z", CREAM, 1.4)) \
        + box(x + 1, y - .3, 0, 1.8, .8, 8, CREAM, 1.3)


def towel(x, y, colour):
    """A towel with stripes, and a ball on it."""
    px, py = pt(x + 1.3, y + .6)
    return flat(x, y, 2.2, 1.1, colour, 1.6) + "".join(flat(x + a, y, .3, 1.1, CREAM) for a in (.4, 1.4)) + at(px, py, disc(0, -9, 10, lit(CREAM), 1.6) + shape("M0 -19 Q8 -9 0 1 Q-8 -9 0 -19Z", PINK, 1.2))


def starfish(x, y, size):
    px, py = pt(x, y)
    points = " L".join(f"{(11 if i % 2 == 0 else 4.5) * math.sin(i * math.pi / 5):.1f} {-(11 if i % 2 == 0 else 4.5) * .6 * math.cos(i * math.pi / 5):.1f}" for i in range(10))
    return at(px, py, shape(f"M{points}Z", lit(ORANGE), 1.4), scale=size)


def dune_grass(x, y, size):
    px, py = pt(x, y)
    blades = "M0 0 Q-4 -14 -15 -20 M0 0 Q-2 -18 -5 -28 M0 0 Q3 -18 8 -26 M0 0 Q6 -12 17 -16"
    return at(px, py, trace(blades, INK, 6.5) + trace(blades, "#7fb86a", 3.5), scale=size)


def grave(x, y):
    px, py = pt(x, y)
    return at(px, py, disc(2, 1, 13, "#0c0418", extra='fill-opacity=".3"', ry=6) + shape("M-10 0 V-22 Q-10 -34 0 -34 Q10 -34 10 -22 V0Z", lit("#9a90b8"), 1.8) + trace("M0 -27 V-12 M-5 -22 H5", "#5d5078", 2.4))


def castle(x, y, h=130):
    stone, roof = "#8d7fb5", "#6a3fae"
    def turret(x, y, h):
        px, py = pt(x + .9, y + .9, h)
        return box(x, y, 0, 1.8, 1.8, h, stone, 1.8) + on_left(x + .6, y + 1.8, h * .6, .5, 20, GOLD, 1.2) + on_right(x + 1.8, y + .6, h * .35, .5, 18, GOLD, 1.2) + shape(f"M{px - 62} {py + 2} Q{px} {py + 34} {px + 62} {py + 2} L{px} {py - 96}Z", lit(roof), 2) + trace(f"M{px} {py - 96} v-22", INK, 3) + shape(f"M{px} {py - 118} l24 8 l-24 8Z", PINK, 1.4)
    merlons = "".join(box(x + 1.8 + i * .8, y + 5.6, h * .62, .45, .4, 11, stone, 1.2) for i in range(6)) + "".join(box(x + 6, y + 1.8 + i * .8, h * .62, .4, .45, 11, stone, 1.2) for i in range(5))
    return shadow(x, y, 7, 7) + turret(x, y, h * 1.3) + box(x + 1, y + 1, 0, 5.4, 5, h * .62, stone, 1.8) + turret(x + 5.6, y, h) + on_left(x + 3, y + 6, 0, 1.4, 46, "#3a2448", 1.8) + merlons + turret(x, y + 5.6, h) + turret(x + 5.6, y + 5.6, h * .86)


def paved(colour, line):
    """The ground of the club and its private rooms."""
    out = flat(-1.6, -1.6, 32.2, 25.2, shade(colour, .72), 2.5, 'transform="translate(0 7)"') + flat(-1.6, -1.6, 32.2, 25.2, colour, 2)
    grid = "".join("M{:.0f} {:.0f} L{:.0f} {:.0f}".format(*pt(i, -1.6), *pt(i, 23.6)) for i in range(0, 31, 2)) + "".join("M{:.0f} {:.0f} L{:.0f} {:.0f}".format(*pt(-1.6, i), *pt(30.6, i)) for i in range(0, 24, 2))
    return out + trace(grid, line, 1.2, 'stroke-opacity=".55"')


def street(colour="#4a4368", dashes="#f0e2c8"):
    """Two streets along the club's back sides, as far as one sees."""
    out = ""
    for along_x in (True, False):
        strip = (lambda a, b, c: flat(-70, a, 140, b, c)) if along_x else (lambda a, b, c: flat(a, -70, b, 140, c))
        out += strip(-7.6, 5.2, shade(colour, 1.35)) + strip(-7, 4, colour)
    for along_x in (True, False):
        ends = [(pt(i, -5), pt(i + 1.3, -5)) if along_x else (pt(-5, i), pt(-5, i + 1.3)) for i in range(-60, 70, 3) if not -8 < i < -3]
        out += trace(" ".join(f"M{a:.0f} {b:.0f} L{c:.0f} {d:.0f}" for (a, b), (c, d) in ends), dashes, 3.5, 'stroke-opacity=".75"')
    return out


def boardwalk(colour):
    """Planks along the club's back sides."""
    edge, wide, planks = -5.4, 2.4, 34
    boards = [(pt(i, edge), pt(i, edge + wide)) for i in range(-4, planks)] + [(pt(edge, i), pt(edge + wide, i)) for i in range(-4, planks - 6)]
    corners = [pt(edge, edge), pt(planks, edge), pt(planks, edge + wide), pt(edge + wide, edge + wide), pt(edge + wide, planks - 6), pt(edge, planks - 6)]
    return poly(corners, shade(colour, .65), 2.5, 'transform="translate(0 6)"') + poly(corners, colour, 2) + trace(" ".join(f"M{a:.0f} {b:.0f} L{c:.0f} {d:.0f}" for (a, b), (c, d) in boards), shade(colour, .75), 1.6)


def scattered(seed, make, count, taken=()):
    """Things strewn over the ground outside the streets and the paving, as (depth, drawing)."""
    pick, out = random.Random(seed), []
    while len(out) < count:
        px, py = pick.uniform(-1080, 880), pick.uniform(-560, 930)
        x, y = (py / 15 + px / 30) / 2, (py / 15 - px / 30) / 2
        if any(a - 1 < x < a + w + 1 and b - 1 < y < b + d + 1 for a, b, w, d in ((-8, -80, 7, 160), (-80, -8, 160, 7), (-3, -3, 35, 28), *taken)):
            continue
        out.append((x + y, make(x, y, pick)))
    return out


def water(colour, seed):
    pick = random.Random(seed)
    return "".join(trace(f"M{x:.0f} {y:.0f} q9 -5 18 0 t18 0", shade(colour, 1.3), 2.5, 'stroke-opacity=".6"') for x, y in ((pick.uniform(-1090, 890), pick.uniform(-650, 940)) for _ in range(190)))


def town():
    grass = "#4f9a72"
    lots = [(-13 - 7 * j, y, 4, 3) for j in range(3) for y in range(-34, 40, 7) if not -9 < y < -1] + [(x, -13 - 7 * j, 4, 3) for j in range(3) for x in range(1, 44, 7)]
    walls, roofs = ("#f3dcc0", "#e8c9e8", "#c9e0f0", "#f0d0b0"), ("#d0526a", "#7a5ad0", "#e0803a", "#3f8ab0")
    things = [(x + y + 3.5, house(x, y, walls[i % 4], roofs[(i * 3 + 1) % 4])) for i, (x, y, _, _) in enumerate(lots)]
    things += scattered(2, lambda x, y, pick: tree(x, y, pick.choice(("#4fae6e", "#6fc07a", "#3f9a6a", "#f0a0c8")), pick.uniform(.8, 1.2)), 120, [(a - .6, b - .6, w + 1.2, d + 1.2) for a, b, w, d in lots])
    return grass, "", street("#6a6088"), paved("#a595bd", "#7d6d9a"), things + lamps(6) + [parked(8, -6.4, PINK), parked(-4.4, 9, CYAN, False), parked(21, -4.6, GOLD)]


def city():
    pick = random.Random(11)
    lots, things = [], []
    for j in range(4):
        for i in range(-7, 9):
            for x, y in ((-13 - 6.6 * j, i * 6.6 - (1.5 if i < 0 else -1)), (i * 6.6 + (1 if i >= 0 else -90), -13 - 6.6 * j)):
                if -60 < x and -9.500 < (y if x < -8 else 0) < -3 or x < -60:
                    continue
                lots.append((x, y))
                colour = pick.choice(("#5b4a9a", "#7a4a9a", "#4a5aa0", "#8a4a80", "#4a7a9a"))
                things.append((x + y + 4.6, tower(x, y, 4.6, 4.6, pick.randint(100, 250), colour, pick.random(), pick.choice((None, None, None, "BAR", "HOTEL", "DISCO")))))
    things += scattered(5, lambda x, y, p: tree(x, y, "#4a9a7a", p.uniform(.6, .85)), 60, [(x - .5, y - .5, 5.6, 5.6) for x, y in lots])
    return "#54497a", "", street("#3a3358"), paved("#8a7ab0", "#6a5a94"), things + lamps(4, 2) + [
        parked(5, -6.5, GOLD), parked(12, -4.6, PINK), parked(19, -6.5, CYAN), parked(-4.4, 4, GOLD, False), parked(-6.4, 15, VIOLET, False)]


def harbour():
    sea = "#2f78b8"
    quay = flat(-9, -9, 62, 62, "#6a5a7e", 3, 'transform="translate(0 16)"') + flat(-9, -9, 62, 62, "#a08cb0", 2.5)
    things = [(x + y, boat(x, y, c)) for x, y, c in ((-14, 2, PINK), (-15, 14, GOLD), (-17, 24, CYAN), (3, -14, VIOLET), (15, -15, PINK), (26, -14, ORANGE), (-22, -20, CREAM), (-28, 8, MINT), (10, -28, CYAN))]
    things += [(x + y + z / 30, box(x, y, z, 3.4, 1.5, 26, c, 1.6)) for x, y, z, c in ((-7, 12, 0, "#d0526a"), (-7, 14, 0, "#3f8ab0"), (-7, 13, 26, GOLD), (-7, 18, 0, MINT), (14, -7.6, 0, "#7a5ad0"), (18, -7.6, 0, "#e0803a"), (16, -7.6, 26, "#3f8ab0"), (22, -7.6, 0, "#d0526a"))]
    px, py = pt(-6, -6)
    light = disc(0, -190, 120, halo("#fff0b0"), extra='fill-opacity=".8"') + shape("M-26 0 L-17 -160 H17 L26 0 Q0 12 -26 0Z", lit(CREAM), 2.2) + "".join(shape(f"M{-25 + k * 2.2} {-10 - k * 42} L{-23 + k * 2.3} {-30 - k * 42} H{23 - k * 2.3} L{25 - k * 2.2} {-10 - k * 42} Q0 {0 - k * 42} {-25 + k * 2.2} {-10 - k * 42}Z", lit(PINK), 1.6) for k in range(4)) \
        + rect(-20, -168, 40, 9, 3, NIGHT, 1.6) + rect(-11, -192, 22, 25, 3, "#fff3c8", 2) + shape("M-17 -190 L0 -212 L17 -190Z", lit(PINK), 2)
    things += [(-9, at(px, py, light))] + lamps(6, kerb=-2.6)
    things += scattered(8, lambda x, y, p: tree(x, y, "#4a9a7a", p.uniform(.7, 1)), 26, [(-90, -90, 81, 200), (-90, -90, 200, 81), (-9, 10, 5, 12), (12, -9, 14, 5)])
    return sea, water(sea, 4), quay, paved("#b8a8c8", "#8f7fa6"), things


def old_castle():
    things = [(x + y + 7, castle(x, y, h)) for x, y, h in ((-20, -18, 190), (-24, 6, 150), (6, -24, 150))]
    taken = [(-21, -19, 9, 9), (-25, 5, 9, 9), (5, -25, 9, 9)]
    things += scattered(3, lambda x, y, p: bare_tree(x, y, p.uniform(.8, 1.3)) if p.random() < .6 else tree(x, y, "#4a5a8a", p.uniform(.8, 1.1)), 84, taken) + scattered(6, lambda x, y, p: grave(x, y), 46, taken)
    things += lamps(6)
    return "#3f3a66", "", street("#57497a", "#57497a"), paved("#7d6d9e", "#5d4f80"), things


def island():
    sea = "#2f9ac8"
    def shore(grow, colour, line=0):
        corners = [(x + grow * .5 * math.cos(i), y + grow * .5 * math.sin(i)) for i, (x, y) in enumerate(((-12, -12), (12, -15), (36, -11), (42, 6), (38, 26), (22, 34), (2, 35), (-12, 26), (-16, 8)))]
        points = [pt(14 + (x - 14) * (1 + grow / 40), 10 + (y - 10) * (1 + grow / 40)) for x, y in corners]
        middles = [((a[0] + b[0]) / 2, (a[1] + b[1]) / 2) for a, b in zip(points, points[1:] + points[:1])]
        return shape(f"M{middles[-1][0]:.0f} {middles[-1][1]:.0f} " + " ".join(f"Q{p[0]:.0f} {p[1]:.0f} {m[0]:.0f} {m[1]:.0f}" for p, m in zip(points, middles)) + "Z", colour, line)
    pick = random.Random(12)
    umbrellas = ((-9, -2, PINK), (-11, 7, CYAN), (-9, 15, GOLD), (2, -10, VIOLET), (11, -12, PINK), (21, -10, MINT))
    towels = ((-8.5, 3, CYAN), (-8, 11, PINK), (4, -7.8, GOLD), (14, -8, CYAN), (24, -7.6, VIOLET))
    spots = [(pick.uniform(-10, -6.5), pick.uniform(-6, 24)) for _ in range(28)] + [(pick.uniform(-6, 30), pick.uniform(-10, -6.5)) for _ in range(28)]
    spots = [(x, y) for x, y in spots if not any(-.8 < x - a < 3.4 and -1.2 < y - b < 1.8 for a, b, _ in umbrellas + towels)]
    ripples = " ".join("M{:.0f} {:.0f} q10 -6 20 0 t20 0".format(*pt(x, y)) for x, y in spots[::2])
    ground = shore(7, shade(sea, 1.18)) + shore(4, shade(sea, 1.4)) + shore(0, "#f0cf98", 2.5) + trace(ripples, "#d9b47c", 3) + boardwalk("#c98f5e")
    things = [(x + y, umbrella(x, y, c)) for x, y, c in umbrellas]
    things += [(x + y, palm_tree(x, y, s)) for x, y, s in ((-6, -9, 1.2), (-12, 1, 1), (-11, 12, 1.1), (-8, 22, 1.2), (6, -12, 1), (16, -12, 1.1), (27, -9, 1.2), (34, -5, 1), (35, 12, 1.1), (36, 25, 1.2), (18, 28, 1), (6, 29, 1.1), (-4, 26, 1))]
    things += [(x + y, (dune_grass if i % 3 else starfish)(x, y, pick.uniform(.8, 1.2))) for i, (x, y) in enumerate(spots[1::2])]
    things += [(x + y, towel(x, y, c)) for x, y, c in towels] + lamps(4, 2, kerb=-2.7)
    things += [(-7, house(-9, -9.500, "#e0b070", "#c98a3a", 3.4, 2.8, 40)), (29, house(33, -6, "#e0b070", "#d0526a", 3, 2.6, 40))] + [(x + y, boat(x, y, c)) for x, y, c in ((-24, -8, PINK), (-22, 22, GOLD), (4, -30, VIOLET), (28, -24, CYAN))]
    return sea, water(sea, 9), ground, paved("#e8d0b8", "#c9a88c"), things


def stage(folder):
    pictures = {}
    for n, make in enumerate((town, city, harbour, old_castle, island), 1):
        ground, under, base, club, things = make()
        scene = (rect(0, 0, 2000, 1600, 0, ground) + at(*CORNER, under, base, club, *(drawing for _, drawing in sorted(things, key=lambda thing: thing[0])))
                 + rect(0, 0, 2000, 1600, 0, "#2a1350", extra='fill-opacity=".3"'))     # night falls over all of them
        pictures[f"res/bg/bg{n}.tiles"] = picture(2000, 1600, scene)
        x, y, w, h = FIRST_VIEW
        pictures[f"res/bg/bg{n}_m.jpg"] = picture(w, h, at(-x, -y, scene))
    loose(folder, pictures)

"""Light and glitter that the game lays over the club. Every effect is a clip in a pack of the same name."""
import math

from kit import CREAM, CYAN, GOLD, MINT, PINK, RED, WHITE, at, disc, picture, put, shape, sparkle


def beam(width, soft):
    """A spotlight that shines upwards from (0, 0); white, since the game colours it."""
    fade = '<linearGradient id="fade" x1="0" y1="1" x2="0" y2="0"><stop offset="0" stop-color="#fff" stop-opacity=".8"/><stop offset="1" stop-color="#fff" stop-opacity="0"/></linearGradient>'
    cone = lambda w: f'<path d="M-3 0 L{-w} -170 H{w} L3 0Z" fill="url(#fade)" opacity="{soft}"/>'
    return picture(120, 180, fade, at(60, 174, cone(width), cone(width * .6), disc(0, 0, 4.5, WHITE), disc(0, 0, 6, WHITE, extra='opacity=".4"')))


def halo():
    return picture(280, 140, "".join(disc(140, 70, 138 * k, WHITE, extra='opacity=".07"', ry=68 * k) for k in (1, .8, .6, .4)))


def ring(*signs):
    """Small signs around a person whose feet are at (40, 100)."""
    places = [(40 + 32 * math.cos(a), 50 + 40 * math.sin(a)) for a in (2 * math.pi * i / 8 for i in range(8))]
    return picture(80, 110, "".join(at(x, y, signs[i % len(signs)]) for i, (x, y) in enumerate(places)))


def flower(colour):
    return "".join(at(0, 0, disc(0, -3, 2.6, colour, .6), turn=72 * i) for i in range(5)) + disc(0, 0, 1.6, CREAM)


HEART = shape("M0 5 C-9 -1 -5 -8 0 -3 C5 -8 9 -1 0 5Z", PINK, 1)
CROWN = shape("M-14 6 L-17 -8 L-8 -2 L0 -12 L8 -2 L17 -8 L14 6Z", GOLD, 1.4)

# For each effect the looks it can take, the frames it has, and where its pictures stand.
EFFECTS = {
    "eff_010001": ([beam(26, .7), beam(40, .55), beam(54, .45)], 3, (-60, -174)),
    "eff_020001": ([halo()], 16, (0, 0)),
    "eff_010002": ([picture(800, 480, "".join(at(i * 137 % 800, i * 89 % 480, flower(GOLD) if i % 3 else HEART, turn=i * 40) for i in range(40)))], 1, (0, 0)),
    "eff_030003": ([ring(disc(0, 0, 3, CYAN, .8), disc(0, 0, 2, WHITE, .6))], 1, (-40, -100)),
    "eff_030004": ([ring(sparkle(0, 0, 6, GOLD), sparkle(0, 0, 5, MINT), sparkle(0, 0, 5, PINK))], 1, (-40, -100)),
    "eff_030005": ([picture(40, 24, at(20, 15, CROWN))], 1, (-20, -112)),
    "eff_030006": ([ring(flower(GOLD), HEART)], 1, (-40, -100)),
    "eff_030007": ([ring(flower(RED), HEART)], 1, (-40, -100)),
}


def stage(folder):
    for name, (looks, frames, (x, y)) in EFFECTS.items():
        pictures = {f"{name}_{i}": look for i, look in enumerate(looks, 1)}
        several = len(looks) > 1
        children = [{"symbol": symbol, "x": x, "y": y, "first": i if several else 1, "last": i if several else frames} for i, symbol in enumerate(pictures, 1)]
        put(folder, f"res/effect/{name}", {**pictures, name: {"frames": frames, "children": children}})

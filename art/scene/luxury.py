"""Pieces to show off with, pieces that earn money, and the game tables of the party rooms."""
import math

from kit import CREAM, CYAN, GOLD, MINT, ORANGE, PINK, RED, STEEL, VIOLET, WHITE, WINE, at, disc, down, lit, rect, shape, sparkle, trace
from look import INK, shade
from parts import DARK, METAL, beer, bulbs, cone, glass, screen


def fountain(m, stone, trim=GOLD):
    m.post(1, 1, 0, .92, 12, stone, top=shade(stone, 1.1))
    m.post(1, 1, 12, .8, .5, CYAN, top="#7fe3ff", line=.6).mark("top", disc(0, 0, 17, line=1, ink=WHITE, extra='opacity=".8"') + disc(0, 0, 11, line=1, ink=WHITE, extra='opacity=".8"'))
    m.post(1, 1, 12.5, .13, 22, stone, r2=.09)
    m.post(1, 1, 34, .22, 6, trim, r2=.44, top="#7fe3ff")
    m.post(1, 1, 40, .06, 9, trim)
    water = "".join(trace(f"M0 0 Q{x * .5:.1f} {top} {x} {y}", c, w) for x, top, y, c, w in ((-17, -24, 12, "#bff2ff", 2.6), (17, -24, 12, "#bff2ff", 2.6), (-9, -30, 10, WHITE, 2), (9, -30, 10, WHITE, 2), (0, -22, -14, WHITE, 2.4)))
    m.sprite(1.02, 1.02, 50, water + sparkle(-12, -16, 4, WHITE) + sparkle(13, -12, 3, WHITE), (-22, -26, 22, 16), thick=.46)


def aquarium(m, frame, trim=GOLD):
    """Three tiles of water with fish in it."""
    m.box(.16, .06, 0, .68, 2.88, 14, frame).tube("front", [(.03, .5), (.97, .5)], CYAN, 1.8)
    fish = lambda x, y, c, s=1: at(x, y, shape("M-6 0 Q0 -6 6 -1 L11 -5 V5 L6 1 Q0 6 -6 0Z", lit(c), .9), disc(-3, -1, .9, INK), scale=s)
    front = rect(-43, -17, 86, 34, 0, down("#5fd6ff", "#2463c9")) + shape("M-43 17 V11 Q-20 7 0 11 Q22 14 43 9 V17Z", "#ffd98a", .6)
    front += "".join(trace(f"M{x} 12 q-4 -6 0 -11 q4 -5 0 -10", c, 2.4) for x, c in ((-34, MINT), (-29, "#2f9b6d"), (12, MINT), (34, "#ff8ec4"), (38, "#ff8ec4")))
    front += fish(-14, -6, ORANGE) + fish(6, 3, PINK, .8) + fish(24, -8, GOLD, 1.1) + "".join(disc(x, y, r, line=.8, ink=WHITE) for x, y, r in ((-22, 0, 1.6), (-20, -7, 1.2), (16, -12, 1.4), (-2, -12, 1.8))) + trace("M-38 -13 L-22 -13", WHITE, 2, 'opacity=".6"')
    side = rect(-9.5, -17, 19, 34, 0, down("#5fd6ff", "#2463c9")) + rect(-9.5, 10, 19, 7, 0, "#ffd98a") + fish(0, -3, GOLD, .7)
    tank = m.box(.18, .08, 14, .64, 2.84, 35, "#5fc8ff")
    tank.mark("front", front).mark("back", front).mark("side", side)
    m.box(.14, .04, 49, .72, 2.92, 4, trim)


def car(m, colour):
    """A sports car, four tiles long and two wide; its bonnet looks to the front."""
    wheel = disc(0, 0, 9.5, "#2a1b40", 1.3) + disc(0, 0, 5.6, down("#f4f0ff", "#9d92bd"), 1) + "".join(at(0, 0, trace("M0 0 V-4.800", INK, 1.2), turn=72 * i) for i in range(5))
    glow = disc(0, 0, 5, down(CREAM, GOLD), 1, ry=3.4)
    m.box(.28, .3, 0, 3.4, 1.4, 7, "#35224f")
    lower = m.prism([(.1, 7), (3.85, 7), (3.9, 14), (3.7, 20), (2.6, 25), (.15, 27), (.08, 16)], .22, 1.56, colour, soft=2)
    lower.mark("side", wheel, along=.2, up=0).mark("side", wheel, along=.8, up=0).mark("side", trace("M-30 0 H30", shade(colour, 1.5), 2, 'opacity=".8"'), up=.62)
    lower.mark("front", at(-17, 0, glow) + at(17, 0, glow) + rect(-10, -2, 20, 7, 2, "#2a1b40", 1), up=.42).mark("back", rect(-21, -2, 9, 4, 1.5, RED, .9) + rect(12, -2, 9, 4, 1.5, RED, .9) + rect(-7, -1, 14, 6, 1, CREAM, .8), up=.6)
    cabin = m.prism([(.75, 26), (2.75, 25), (2.05, 41), (1.15, 42)], .38, 1.24, "#7fd8ff", top=colour, soft=1)
    cabin.mark("side", trace("M2 -7 V7", INK, 2))
    m.box(.1, .3, 31, .2, 1.4, 3, shade(colour, .8))
    for y in (.4, 1.5):
        m.box(.16, y, 26, .08, .1, 5, shade(colour, .7))


def piano(m, colour, trim=GOLD):
    """A grand piano with its stool."""
    for x, y in ((.3, .3), (.3, 1.6), (1.2, 1.6), (1.2, .3)):
        m.post(x, y, 0, .05, 16, trim)
    body = m.box(.1, .12, 16, 1.26, 1.76, 13, colour, soft=1)
    body.mark("side", trace("M-15 3.500 H15", trim, 1.5))
    m.box(1.36, .16, 16, .28, 1.68, 7, colour).mark("top", rect(-4, -24, 8, 48, 0, CREAM, .8) + "".join(rect(-4, -23 + i * 4, 4.5, 2, 0, INK) for i in range(12)))
    m.prism([(.12, 31), (.2, 30), (.86, 62), (.78, 64)], .16, 1.5, shade(colour, 1.25))
    m.post(1.78, 1, 0, .04, 12, trim)
    m.post(1.78, 1, 12, .17, 4, WINE)


def champagne(m):
    """A tower of glasses."""
    m.post(.5, .5, 0, .36, 20, CREAM, r2=.38)
    m.post(.5, .5, 20, .42, 3, GOLD)
    z = 23
    for row, (count, r) in enumerate(((6, .27), (4, .17), (1, 0))):
        for i in range(count):
            a = 2 * math.pi * i / count + row * .4
            m.sprite(.5 + r * math.cos(a), .5 + r * math.sin(a), z, glass(GOLD), (-5, -12, 5, 2), thick=.03)
        z += 11
    m.sprite(.52, .52, z, sparkle(0, -8, 9, CREAM) + sparkle(-9, 2, 4, GOLD) + sparkle(9, 0, 4, GOLD), (-14, -18, 14, 6), thick=.05)


def lion(m, colour, base=WINE):
    m.box(.1, .1, 0, .8, .8, 10, base).mark("front", bulbs(18)).mark("side", bulbs(18))
    c = down(shade(colour, 1.2), shade(colour, .78))
    body = (shape("M13 0 Q18 -18 9 -28 L-4 -24 L-9 0Z", c, 1.4) + trace("M15 -3 Q25 -7 21 -20", INK, 4.6) + trace("M15 -3 Q25 -7 21 -20", colour, 2.2) + disc(21, -21, 3.2, shade(colour, .75), 1) + shape("M-12 0 L-9 -22 H-3 L-4 0Z M1 0 L0 -18 H6 L7 0Z", c, 1.2)
            + disc(-3, -37, 15, down(shade(colour, .85), shade(colour, .6)), 1.4) + disc(-4, -35, 10, c, 1.1) + disc(-8, -37, 1.5, INK) + disc(0, -37, 1.5, INK) + shape("M-6.500 -33 H-1.500 L-4 -30.500Z", INK, .5) + trace("M-8 -28.500 Q-4 -26 0 -28.500", INK, 1.2) + disc(-12, -48, 3.4, c, 1.1) + disc(6, -48, 3.4, c, 1.1))
    m.sprite(.5, .55, 10, body, (-20, -56, 27, 3))


def ice_swan(m):
    m.post(.5, .5, 0, .38, 18, CREAM)
    c = down("#eafcff", "#7fcdf5")
    m.sprite(.5, .5, 18, shape("M-18 -8 Q-12 4 6 3 Q22 0 21 -17 Q10 -26 0 -14 Q-8 -12 -10 -20 Q-4 -30 -10 -35 Q-17 -37 -20 -29 L-25 -27 L-18 -26 Q-14 -28 -15 -24 Q-21 -16 -18 -8Z", c, 1.3) + trace("M2 -7 Q12 -6 17 -15 M-2 -3 Q8 0 15 -6", WHITE, 1.8) + disc(-15.5, -31, 1, INK) + sparkle(12, -24, 5, WHITE), (-28, -40, 26, 6))


# Pieces that guests pay to use. Their front is the side with the buttons.

def slot_machine(m, colour):
    low = m.box(.12, .12, 0, .74, .76, 26, colour, soft=1)
    low.mark("front", rect(-8, -5, 16, 9, 2, GOLD, 1) + rect(-5, -1, 10, 2, 1, INK), up=.4)
    m.prism([(.12, 26), (.94, 26), (.94, 30), (.6, 34), (.12, 34)], .12, .76, GOLD)
    m.box(.12, .12, 34, .46, .76, 28, colour, soft=1).mark("front", screen(19, 15, "sevens"), up=.42).mark("side", disc(0, 0, 4, GOLD, 1))
    m.box(.16, .16, 62, .38, .68, 8, GOLD).mark("front", bulbs(16, RED)).mark("side", bulbs(9, RED))
    m.post(.5, .92, 36, .02, 15, METAL)
    m.ball(.5, .92, 53, 3.6, RED)


def photo_booth(m, colour):
    """A cabin with a curtain, two tiles long."""
    folds = "".join(rect(-11 + i * 4.4, -28, 4.4, 48, 1, (RED, shade(RED, .8))[i % 2]) for i in range(5))
    cabin = m.box(.1, .06, 0, .8, 1.88, 72, colour, soft=1)
    cabin.mark("front", rect(-11, -28, 22, 56, 0, "#2a1038", 1.2) + folds, along=.68, up=.47).mark("front", screen(17, 17, "face") + rect(-6, 13, 12, 6, 1, DARK, .8), along=.25, up=.55)
    cabin.mark("side", screen(15, 15, "face") + rect(-5, 12, 10, 13, 1, CREAM, .8) + rect(-3.500, 13.500, 7, 4, 0, PINK) + rect(-3.500, 19, 7, 4, 0, CYAN), up=.6)
    m.box(.14, .1, 72, .72, 1.8, 8, GOLD).mark("front", bulbs(46, PINK, 6)).mark("side", bulbs(16, PINK, 6))


def claw_machine(m, colour):
    m.box(.1, .1, 0, .8, .8, 22, colour, soft=1).mark("front", rect(-9, -4, 9, 9, 1, "#2a1038", 1) + disc(6, 1, 2.4, RED, .8)).mark("side", sparkle(0, 0, 7, GOLD))
    toys = "".join(disc(x, y, r, lit(c), .9) + disc(x - r * .35, y - .4, .7, INK) + disc(x + r * .35, y - .4, .7, INK) for x, y, r, c in ((-7, 12, 4, PINK), (0, 13, 4.4, GOLD), (7, 12, 4, MINT), (-3, 8, 3.6, CYAN), (4, 7, 3.4, VIOLET)))
    view = rect(-11, -19, 22, 38, 0, down("#8fe0ff", "#4a5fd0")) + trace("M2 -19 V-8 M-2 -4 L2 -8 L6 -4", STEEL, 1.6) + toys + trace("M-8 -15 V8", WHITE, 2, 'opacity=".5"')
    m.box(.13, .13, 22, .74, .74, 39, "#8fe0ff").mark("front", view).mark("side", view)
    m.box(.1, .1, 61, .8, .8, 9, colour, soft=1).mark("front", bulbs(18)).mark("side", bulbs(18))


def vending_machine(m, colour):
    cans = rect(-9, -20, 15, 36, 1.5, "#eafcff", 1) + "".join(rect(-7.5 + i * 4.4, -17.5 + row * 11, 3.4, 7.5, 1, (PINK, CYAN, GOLD, MINT, ORANGE)[(i + row) % 5], .6) for i in range(3) for row in range(3))
    m.box(.12, .1, 0, .74, .8, 66, colour, soft=1).mark("front", cans + rect(7.500, -10, 3, 8, .6, INK) + rect(-9, 20, 19, 6, 1, "#2a1038", .8), up=.52).mark("side", disc(0, 0, 8, shade(colour, 1.35), 1) + sparkle(0, 0, 6, WHITE), up=.62)


def pool_table(m, cloth, wood="#a8643c"):
    """Billiards, two by three tiles."""
    for x in (.2, 1.6):
        for y in (.2, 2.6):
            m.box(x, y, 0, .2, .2, 14, shade(wood, .75))
    m.box(.1, .1, 14, 1.8, 2.8, 11, wood, soft=1).mark("top", rect(-23, -38, 46, 76, 2, down(shade(cloth, 1.1), cloth), 1) + "".join(disc(x, y, 3.4, INK) for x in (-23, 23) for y in (-38, 0, 38))
                                                                + "".join(disc(x, y, 2.6, c, .7) for x, y, c in ((0, -22, GOLD), (-4, -28, RED), (4, -28, CYAN), (-8, -34, VIOLET), (0, -34, MINT), (8, -34, ORANGE), (2, 18, WHITE))) + trace("M4 24 L14 62", "#7a4326", 2.2))


def racer(m, colour):
    """A driving game with its seat."""
    m.box(.1, .1, 0, .5, .8, 40, DARK, soft=1)
    m.box(.1, .1, 40, .34, .8, 30, colour, soft=1).mark("front", screen(21, 22, "road")).mark("side", bulbs(8))
    m.prism([(.44, 40), (.8, 36), (.8, 30), (.44, 30)], .14, .72, colour)
    m.sprite(.84, .5, 38, disc(0, 0, 7, line=4.4, ry=6) + disc(0, 0, 7, line=2.2, ink=STEEL, ry=6), (-10, -9, 10, 9), thick=.06)
    m.box(1.16, .16, 0, .66, .68, 10, DARK)
    m.box(1.14, .14, 10, .62, .72, 6, colour, soft=2)
    m.box(1.7, .14, 12, .18, .72, 26, colour, soft=3)


def karaoke(m, colour):
    """A little stage with a microphone and a screen with the words."""
    m.box(.02, .02, 0, 1.96, 1.96, 8, colour).tube("front", [(.03, .5), (.97, .5)], PINK).tube("side", [(.03, .5), (.97, .5)], PINK)
    m.box(.1, .2, 8, .16, 1.6, 12, DARK)
    m.box(.1, .14, 20, .14, 1.72, 38, DARK, soft=1).mark("front", screen(47, 32, "heart")).mark("back", bulbs(46, PINK, 6))
    for y in (.3, 1.7):
        box = m.box(.4, y - .2, 8, .4, .4, 28, shade(DARK, 1.2))
        box.mark("front", cone(5)).mark("side", cone(5))
    m.post(1.3, 1, 8, .12, 2, METAL)
    m.post(1.3, 1, 10, .025, 32, METAL)
    m.ball(1.3, 1, 45, 4, "#6f5bb0")


# The tables of the party games.

def dice_table(m, cloth, trim=GOLD):
    m.post(1, 1, 0, .4, 5, trim)
    m.post(1, 1, 5, .2, 15, shade(trim, .8))
    m.post(1, 1, 20, .9, 6, "#a8643c", top=trim)
    m.post(1, 1, 26, .8, .8, cloth, line=.6).mark("top", disc(0, 0, 19, line=1.2, ink=trim) + sparkle(0, 0, 8, trim))
    die = lambda x, y, c: at(x, y, shape("M0 -6 L6 -3 L0 0 L-6 -3Z", WHITE, 1), shape("M-6 -3 L0 0 V7 L-6 4Z", c, 1), shape("M6 -3 L0 0 V7 L6 4Z", shade(c, .85), 1), disc(0, -3, 1.5, RED, ry=.9), disc(-3, 2, .8, INK), disc(2, 2.500, .7, INK), disc(4, .8, .7, INK))
    m.sprite(1.45, .95, 27, die(0, -5, "#efe6ff"), (-9, -14, 9, 4), thick=.05)
    m.sprite(1.2, 1.35, 27, die(0, -5, "#efe6ff"), (-9, -14, 9, 4), thick=.05)
    m.post(.85, .75, 27, .2, 17, WINE, r2=.15).mark("top", disc(0, 0, 4, GOLD))
    m.sprite(.7, 1.45, 27, beer(), (-4, -11, 7, 2), thick=.04)


def turntable(m, colour, trim=GOLD):
    """A wheel of fortune for six vampires."""
    m.post(1.5, 1.5, 0, 1.42, 9, shade(colour, .7), top=trim)
    bat = lambda c: shape("M0 -3 L2 -6 L3 -3 Q8 -7 12 -3 Q8 -2 7 3 Q4 1 0 5 Q-4 1 -7 3 Q-8 -2 -12 -3 Q-8 -7 -3 -3 L-2 -6Z", c, .9)
    colours = (WINE, "#5b3fa8", "#2b7a8f", "#c99a2e", "#8a2f78", "#3f7a5a")
    fields = "".join(at(0, 0, shape("M0 0 L-17.300 -30 A34.600 34.600 0 0 1 17.300 -30Z", c, 1.2) + at(0, -23, bat(CREAM), scale=.8), turn=60 * i + 30) for i, c in enumerate(colours))
    m.post(1.5, 1.5, 9, 1.22, 7, colour, top=colour).mark("top", fields + disc(0, 0, 35, line=2, ink=trim) + disc(0, 0, 8, trim, 1.2) + disc(0, 0, 4, PINK, .8))
    for i in range(12):
        a = 2 * math.pi * i / 12 + .26
        m.ball(1.5 + 1.32 * math.cos(a), 1.5 + 1.32 * math.sin(a), 11, 2.4, (CREAM, PINK)[i % 2], shine=.9)
    m.post(.3, .3, 9, .05, 50, trim)
    m.sprite(.3, .3, 60, at(0, 0, bat(WINE), scale=2) + disc(-3.5, 0, 1.2, GOLD) + disc(3.5, 0, 1.2, GOLD), (-26, -15, 26, 12))

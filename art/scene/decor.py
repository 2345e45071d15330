"""What makes a club pleasant: plants and ornaments, screens, lamps, and lights on the walls."""
from figure import Look, Pose, draw
from kit import CREAM, CYAN, GOLD, MINT, PINK, VIOLET, WHITE, at, disc, down, halo, lit, neon, rect, shape, trace
from look import INK, shade
from parts import DARK, METAL, beer, bouquet, bulbs, leaves, mirrorball, palm, screen


def pot_plant(m, pot, leaf=MINT, size=1.1):
    m.box(.24, .24, 0, .52, .52, 15, pot, soft=1).mark("front", rect(-7, -1.5, 14, 3, 1, CREAM, extra='opacity=".8"')).mark("side", rect(-7, -1.5, 14, 3, 1, CREAM, extra='opacity=".8"'))
    m.sprite(.5, .5, 15, leaves(leaf, size), (-28, -48, 28, 3))


def palm_tree(m, pot):
    m.post(.5, .5, 0, .24, 15, pot, r2=.32, top="#6e3d30")
    m.sprite(.5, .5, 14, palm(), (-32, -84, 33, 4))


def vase(m, colour, *flowers):
    m.post(.5, .5, 0, .26, 18, CREAM, r2=.2)
    m.post(.5, .5, 18, .26, 2.5, GOLD)
    m.post(.5, .5, 20.5, .1, 13, colour, r2=.17)
    m.sprite(.5, .5, 32, bouquet(*flowers), (-20, -36, 20, 3))


def balloons(m):
    m.box(.36, .36, 0, .28, .28, 8, PINK, soft=1)
    drawn = ""
    for x, y, c in ((-11, -52, CYAN), (10, -50, GOLD), (0, -66, PINK), (-15, -72, MINT), (14, -70, VIOLET)):
        drawn += trace(f"M0 0 Q{x * .2:.1f} {y * .5:.1f} {x} {y + 11}", CREAM, .9) + disc(x, y, 9.5, lit(c), 1.2, ry=11.5) + disc(x - 3, y - 4.5, 2.4, WHITE, extra='opacity=".7"', ry=3.4) + shape(f"M{x - 2} {y + 13.5} L{x} {y + 11} L{x + 2} {y + 13.5}Z", shade(c, .8), .8)
    m.sprite(.5, .5, 8, drawn, (-28, -86, 28, 2))


def statue(m, colour, base="#efe6ff", look=None):
    """A dancer cast in metal on a pedestal, or somebody who really stands there."""
    cast = Look(colour, shade(colour, .9), "bun", ("strapless", colour), ("gown", shade(colour, .95)), colour, lady=True, iris=shade(colour, .6))
    pose = Pose(hands=((2, 16, 58), (2, -18, 30)), lean=3, tilt=-6, eyes="shut" if look is None else "open")
    m.box(.14, .14, 0, .72, .72, 6, shade(base, .8))
    m.box(.2, .2, 6, .6, .6, 13, base).mark("front", rect(-6, -3, 12, 6, 1, GOLD, .8)).mark("side", rect(-6, -3, 12, 6, 1, GOLD, .8))
    drawn, room = draw(look or cast, pose, 1)
    m.sprite(.5, .5, 19, at(0, 0, drawn, scale=.82), [side * .82 for side in room])


def column(m, colour, trim=GOLD):
    m.box(.16, .16, 0, .68, .68, 6, trim)
    m.post(.5, .5, 6, .24, 66, colour, r2=.21)
    m.box(.2, .2, 72, .6, .6, 6, trim)
    m.ball(.5, .5, 87, 9, CYAN, shine=.9)


def barrel(m):
    for z, r, r2 in ((0, .28, .35), (14, .35, .28)):
        m.post(.5, .5, z, r, 14, "#a8643c", r2=r2, top="#c98a5e")
    for z in (5, 21):
        m.post(.5, .5, z, .34, 2.5, METAL, top="#a8643c" if z > 9 else METAL)

    m.sprite(.44, .5, 28, beer(), (-4, -11, 7, 2), thick=.04)
    m.sprite(.6, .52, 28, beer(), (-4, -11, 7, 2), thick=.04)


# Screens

def monitor(m, scene="heart", frame=DARK):
    """A screen on a stand, one tile wide."""
    m.box(.3, .3, 0, .4, .4, 4, frame)
    m.box(.46, .46, 4, .08, .08, 22, METAL)
    m.box(.4, .06, 26, .2, .88, 30, frame, soft=1).mark("front", screen(23, 23, scene)).mark("back", rect(-6, -6, 12, 12, 2, shade(DARK, .75), .8))


def video_wall(m, frame=DARK):
    """Three by two screens, three tiles long."""
    m.box(.2, .04, 0, .6, 2.92, 8, shade(frame, .8))
    for row in range(2):
        for i, scene in enumerate((("wave", "star", "wave"), ("heart", "wave", "heart"))[row]):
            m.box(.34, .04 + i * .973, 8 + row * 31, .28, .973, 31, frame).mark("front", screen(26, 26, scene)).mark("back", bulbs(18, CYAN))


def wall_screen(m, scene="wave"):
    """Hangs on a back wall, two tiles long."""
    m.box(0, .1, 50, .1, 1.8, 42, DARK, soft=1).mark("front", screen(50, 37, scene))


# Lamps

def floor_lamp(m, shade_colour, foot=GOLD):
    m.post(.5, .5, 0, .18, 3, foot)
    m.post(.5, .5, 3, .03, 47, foot)
    m.post(.5, .5, 48, .26, 20, shade_colour, r2=.17, top="#fff6cf").mark("top", disc(0, 0, 3.5, WHITE))


def lava_lamp(m, liquid, blob):
    m.post(.5, .5, 0, .22, 9, METAL, r2=.15)
    m.post(.5, .5, 9, .15, 44, liquid, r2=.1)
    m.post(.5, .5, 53, .11, 7, METAL, r2=.07)
    m.sprite(.51, .51, 9, disc(-1, -8, 4.6, lit(blob)) + disc(1.5, -20, 3.4, lit(blob), ry=4.6) + disc(-.8, -33, 2.7, lit(blob)), (-8, -44, 8, 2), thick=.16)


def disco_ball(m):
    m.post(.5, .5, 0, .24, 4, DARK)
    m.post(.5, .5, 4, .035, 38, METAL)
    m.sprite(.5, .5, 58, mirrorball(16), (-26, -26, 20, 20), thick=.3)


def lantern(m, colour, sign=""):
    """Paper lanterns on a bent pole."""
    m.post(.5, .5, 0, .18, 3, "#7a4326")
    drawn = trace("M0 0 V-62 Q0 -74 12 -72", INK, 5) + trace("M0 0 V-62 Q0 -74 12 -72", "#a8643c", 2.6)
    for x, y, s in ((12, -54, 1), (-1, -34, .78)):
        drawn += at(x, y, trace("M0 -17 V-11", GOLD, 1.2), disc(0, 0, 12, down(shade(colour, 1.25), shade(colour, .85)), 1.3, ry=11), trace("M-5 -9.500 Q-9 0 -5 9.500 M5 -9.500 Q9 0 5 9.500 M0 -10.500 V10.500", shade(colour, .7), .9), rect(-5, -12.5, 10, 3, 1, GOLD, .9), rect(-5, 9.5, 10, 3, 1, GOLD, .9),
                    trace("M0 13 V19", GOLD, 1.6), sign, scale=s)
    m.sprite(.5, .5, 3, drawn, (-14, -78, 27, 3))


def moon_lamp(m):
    """The full moon over a cloud, on a slim pole."""
    m.post(.5, .5, 0, .2, 3, "#5b46a0")
    m.post(.5, .5, 3, .03, 34, GOLD)
    full = disc(0, -20, 19, halo("#ffe9a0"), 0, extra='opacity=".7"') + disc(0, -20, 14, lit("#ffe27a"), 1.4) + disc(-5, -24, 2.6, "#f0c552", 0) + disc(4, -16, 3.2, "#f0c552", 0) + disc(5, -26, 1.8, "#f0c552", 0)
    cloud = disc(-9, -7, 5, WHITE, 1.1) + disc(-1, -9, 6.5, WHITE, 1.1) + disc(8, -7, 5, WHITE, 1.1) + rect(-13, -7, 26, 5, 2.5, WHITE, 0)
    m.sprite(.5, .5, 34, full + cloud, (-21, -41, 21, 2), thick=.2)


def spotlights(m, *colours):
    """Coloured spots on a bar."""
    for y in (.16, .84):
        m.post(.5, y, 0, .1, 3, DARK)
        m.post(.5, y, 3, .03, 55, METAL)
    m.box(.45, .08, 56, .1, .84, 4, METAL)
    for i, colour in enumerate(colours):
        y = .22 + i * .28
        m.post(.56, y, 44, .09, 11, DARK)
        m.ball(.62, y, 45, 4.2, colour, shine=.95)


# Lights on a back wall. They hang on the side x = 0 of their tile.

SIGNS = {
    "heart": ("M0 15 C-26 -2 -15 -21 0 -8 C15 -21 26 -2 0 15Z",),
    "star": ("M0 -17 L5 -6 L17 -5 L8 3 L11 15 L0 8.500 L-11 15 L-8 3 L-17 -5 L-5 -6Z",),
    "cocktail": ("M-15 -13 H15 L0 3Z M0 3 V15 M-8 15.500 H8", "M5 -8 L12 -19"),
    "note": ("M-8 11 V-12 L10 -16 V7", "M-8 11 a4.500 3.500 0 1 1 -5 -3 M10 7 a4.500 3.500 0 1 1 -5 -3"),
    "bolt": ("M4 -18 L-9 2 H0 L-4 18 L10 -4 H1Z",),
}


def wall_sign(m, sign, *colours):
    glow = "".join(neon(line, colours[i % len(colours)], 2.4) for i, line in enumerate(SIGNS[sign]))
    m.box(0, .14, 54, .06, .72, 36, "#38205e", soft=1).mark("front", at(0, 0, glow, scale=.72))


def wall_lamp(m, colour, metal=GOLD):
    m.box(0, .4, 60, .07, .2, 16, metal)
    m.box(.07, .46, 68, .13, .08, 3, metal)
    m.post(.2, .5, 62, .19, 17, colour, r2=.11, top="#fff6cf")

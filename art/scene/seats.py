"""Seats. People sit where the game puts them (places.py); the cushions are built around these spots."""
from kit import CREAM, GOLD, PINK, disc, lit, shape
from look import shade
from parts import DARK, METAL, bottle, glass, leaves

SEAT = 13       # height of a bench below its cushion


def stool(m, colour, metal=METAL):
    m.post(.5, .5, 0, .24, 2.5, metal)
    m.post(.5, .5, 2.5, .05, 13, metal)
    m.post(.5, .5, 15.5, .27, 5.5, colour, top=shade(colour, 1.1))


def moon(m):
    """A stool whose cushion is the full moon, with a rabbit on it."""
    m.post(.5, .5, 0, .24, 2.5, "#5b46a0")
    m.post(.5, .5, 2.5, .05, 13, GOLD)
    m.post(.5, .5, 15.5, .3, 6, "#f7d774", top="#fff1b8").mark("top", disc(-4, 2, 2.4, "#ecc65c", 0) + disc(5, -2, 1.8, "#ecc65c", 0) + disc(1, 5, 1.4, "#ecc65c", 0))


def pouf(m, colour):
    m.post(.5, .5, 0, .33, 3, shade(colour, .6))
    m.post(.5, .5, 3, .36, 14, colour, r2=.38)
    m.post(.5, .5, 17, .3, 3, shade(colour, 1.12))


def tub(m, colour, trim=GOLD):
    """A low armchair, open to both front sides."""
    m.box(.08, .08, 0, .84, .84, 3, trim)
    m.box(.1, .1, 3, .8, .8, 12, colour, soft=3)
    m.box(.1, .1, 15, .22, .8, 17, colour, soft=4)
    m.box(.32, .1, 15, .58, .22, 17, colour, soft=4)
    m.box(.34, .34, 15, .54, .54, 4, shade(colour, 1.18), soft=3)


def throne(m, colour, trim=GOLD):
    """A high armchair with a crown on its back."""
    m.box(.06, .06, 0, .88, .88, 4, trim)
    m.box(.1, .1, 4, .8, .8, 11, colour, soft=3)
    m.box(.1, .1, 15, .2, .78, 33, colour, soft=4)
    m.box(.3, .1, 15, .58, .2, 33, colour, soft=4)
    m.box(.32, .32, 15, .56, .56, 4, shade(colour, 1.25), soft=3)
    for x, y in ((.2, .84), (.84, .2)):
        m.ball(x, y, 52, 3.6, trim)
    m.sprite(.2, .2, 49, shape("M-12 3 L-15 -11 L-6.500 -5 L0 -15 L6.500 -5 L15 -11 L12 3 Q0 8 -12 3Z", lit(trim), 1.3) + disc(0, -2, 2.4, PINK, .9), (-16, -17, 16, 8), thick=.05)


def pair(m, colour, trim=METAL, drink=glass):
    """Two chairs that face each other over a small table."""
    for x, back, high in ((.02, .02, 14), (2.2, 2.82, 10)):
        m.box(x + .08, .18, 0, .62, .64, 4, trim)
        m.box(x, .1, 4, .78, .8, high, colour, soft=3)
        m.box(back, .1, 4 + high, .16, .8, 16, colour, soft=3)
    m.post(1.5, .5, 0, .18, 3, trim)
    m.post(1.5, .5, 3, .05, 17, trim)
    m.post(1.5, .5, 20, .4, 3, CREAM)
    m.sprite(1.38, .42, 23, drink(PINK) if drink is glass else drink(), (-5, -12, 5, 2), thick=.05)
    m.sprite(1.62, .6, 23, drink(GOLD) if drink is glass else drink(), (-5, -12, 5, 2), thick=.05)


def _table(m, x, y, w, d, top, colours):
    m.box(x + .12, y + .12, 0, w - .24, d - .24, 9, DARK)
    m.box(x, y, 9, w, d, 3.5, top)
    for i, colour in enumerate(colours):
        share = (i + .5) / len(colours)
        m.sprite(x + w * (.35 + .3 * (i % 2)), y + d * share, 12.5, bottle(colour) if i == 0 else glass(colour), (-5, -22, 5, 2), thick=.04)


def booth(m, colour, trim=GOLD, top=CREAM, bright=None):
    """An L-shaped bench for three with a table, 2 x 3 tiles."""
    bright = bright or shade(colour, 1.2)
    m.box(.02, .95, 0, .93, 2.03, SEAT, colour, soft=2).tube("front", [(.04, .3), (.96, .3)], trim)
    m.box(.02, .02, 0, 1.96, .93, SEAT, colour, soft=2).tube("side", [(.5, .3), (.98, .3)], trim)
    m.box(.02, .95, SEAT, .24, 2.03, 21, colour, soft=4)
    m.box(.02, .02, SEAT, .24, .93, 21, colour, soft=4)
    m.box(.26, .02, SEAT, 1.72, .24, 21, colour, soft=4)
    for y in (.3, 1.0, 1.98):
        m.box(.28, y, SEAT, .66, .68 if y < 1 else .95, 4.5, bright, soft=3)
    m.box(1.0, .28, SEAT, .95, .66, 4.5, bright, soft=3)
    _table(m, 1.28, 1.5, .62, 1.2, top, (PINK, GOLD, "#5fe0a8"))


def sofa(m, colour, trim=GOLD, top=CREAM):
    """A sofa for two with a table before it and a plant beside it, 2 x 3 tiles."""
    m.box(.02, .62, 0, .93, 2.36, SEAT, colour, soft=2).tube("front", [(.04, .3), (.96, .3)], trim)
    m.box(.02, .62, SEAT, .24, 2.36, 21, colour, soft=4)
    for y in (.62, 2.78):
        m.box(.26, y, SEAT, .68, .2, 11, colour, soft=4)
    for y in (.84, 1.81):
        m.box(.28, y, SEAT, .66, .95, 4.5, shade(colour, 1.2), soft=3)
    m.box(.2, .1, 0, .44, .44, 16, trim, soft=1)
    m.sprite(.42, .32, 16, leaves("#5fe0a8", .8), (-22, -38, 22, 3))
    _table(m, 1.3, 1.2, .56, 1.2, top, (PINK, GOLD))

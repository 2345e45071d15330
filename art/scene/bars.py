"""What the club lives on: bar counters, disc jockey's desks, loudspeakers, dance floors and stages."""
from iso import path
from kit import CREAM, CYAN, GOLD, MINT, PINK, WHITE, at, disc, down, rect, shape, sparkle, trace
from look import shade
from parts import DARK, DRINKS, METAL, beer, bottle, bulbs, cone, glass, record


def counter(m, wood, neon=CYAN, top=CREAM, shelves=2, drink=glass):
    """A bar: shelves at the back, the barkeeper's aisle, and the counter with its front to the guests."""
    long = m.depth
    m.box(.03, .04, 0, .26, long - .08, 20, shade(wood, .8))
    for level in range(shelves):
        z = 20 + level * 21
        m.box(.03, .04, z, .05, long - .08, 21, shade(wood, .62)).tube("front", [(.03, .1), (.97, .1)], neon, 1.6)
        m.box(.08, .04, z + 18.5, .2, long - .08, 2.5, wood)
        for i in range(int(long * 4)):
            m.sprite(.18, .16 + i * (long - .3) / (long * 4 - 1), z, bottle(DRINKS[(i * 5 + level * 2) % 6], .62), (-4, -17, 4, 2), thick=.03)
    m.box(1.28, .04, 0, .58, long - .08, 27, wood).tube("front", [(.05, .32), (.95, .32)], neon, 2.4).tube("side", [(.12, .32), (.88, .32)], neon, 2.4)
    m.box(1.2, 0, 27, .76, long, 4, top)
    for i in range(long * 2):
        y = .3 + i * (long - .6) / (long * 2 - 1)
        m.sprite(1.45 + .22 * (i % 2), y, 31, drink(DRINKS[i % 6]) if i % 2 and drink is glass else beer() if i % 2 else bottle(DRINKS[(i + 3) % 6], .7), (-5, -20, 6, 2), thick=.03)


def grand_counter(m, body, neon, top, trim=GOLD):
    """A counter with golden posts and lamps."""
    counter(m, body, neon, top, 2)
    for y in (.08, m.depth - .08):
        m.post(1.9, y, 0, .07, 27, trim)
        m.post(1.7, y, 31, .03, 14, trim)
        m.ball(1.7, y, 49, 5, "#fff1b8", shine=.9)


def speaker(m, colour, light=PINK, tall=62):
    low = m.box(.1, .1, 0, .8, .8, tall, colour, soft=1)
    for side in ("front", "side"):
        low.mark(side, cone(9.5, light), up=.26 if tall > 50 else .34).mark(side, cone(6, light), up=.64 if tall > 50 else .78)
        if tall > 50:
            low.mark(side, bulbs(16), up=.87)


def tower(m, colour, light, trim):
    """Loudspeakers piled up in a frame."""
    for i, size in enumerate((34, 28, 22)):
        z = sum((34, 28, 22)[:i]) + 4
        inset = .07 + i * .03
        box = m.box(inset, inset, z, 1 - 2 * inset, 1 - 2 * inset, size, (colour, shade(colour, 1.15), shade(colour, 1.3))[i], soft=1)
        for side in ("front", "side"):
            box.mark(side, cone(size * .34, light))
    m.box(.03, .03, 0, .94, .94, 4, trim)


def desk(m, colour, light=CYAN, trim=METAL):
    """A disc jockey's desk on a low stage; he stands in its middle."""
    m.box(.02, .02, 0, 2.96, 1.96, 10, DARK).tube("front", [(.03, .5), (.97, .5)], light, 1.8).tube("side", [(.03, .5), (.97, .5)], light, 1.8)
    front = m.box(1.75, .12, 10, .72, 1.76, 24, colour)
    front.mark("front", "".join(rect(-22 + i * 5, 7 - k, 3.6, k, .8, c) for i, (k, c) in enumerate(zip((5, 9, 13, 8, 15, 11, 6, 10, 4), (PINK, CYAN, GOLD) * 3)))).mark("side", disc(0, 0, 6, light, 1) + disc(0, 0, 3, WHITE), up=.5)
    top = m.box(1.68, .06, 34, .86, 1.88, 3, trim)
    top.mark("top", record(PINK, 9.5), along=.24).mark("top", record(CYAN, 9.5), along=.76).mark("top", rect(-8, -4.5, 16, 9, 1.5, "#2b1a44", .8) + bulbs(12, MINT, 4), along=.5)
    for y in (.28, 1.72):
        box = m.box(.1, y - .22, 10, .44, .44, 38, shade(DARK, 1.1), soft=1)
        box.mark("front", cone(5.5, light), up=.3).mark("front", cone(3.6, light), up=.7).mark("side", cone(5.5, light), up=.3).mark("side", cone(3.6, light), up=.7)


def star_desk(m, colour, light, trim):
    """The same with an arch of lamps behind it."""
    desk(m, colour, light, trim)
    for y in (.06, 1.94):
        m.post(.7, y, 10, .04, 66, trim)
    m.box(.66, .04, 76, .08, 1.92, 9, trim).mark("front", bulbs(50, GOLD, 6)).mark("back", bulbs(50, GOLD, 6))


def stage(m, colour, light, trim=GOLD):
    """A round platform for the lead dancer, in two steps."""
    m.post(1, 1, 0, .94, 7, shade(colour, .8), top=colour)
    ring = m.post(1, 1, 7, .78, 8, colour, top=shade(colour, 1.25))
    ring.mark("top", disc(0, 0, 19, line=2.2, ink=light) + disc(0, 0, 13, line=1.2, ink=trim) + sparkle(0, 0, 9, trim))
    for i, (x, y) in enumerate(((1.86, 1.3), (1.66, 1.66), (1.3, 1.86), (1.94, .94), (.94, 1.94))):
        m.ball(x, y, 3.5, 2.2, (PINK, CYAN, GOLD)[i % 3], shine=.9)


def catwalk(m, colour, light, trim=METAL):
    """A square platform with lit edges and a pole behind the dancer."""
    m.box(.06, .06, 0, 1.88, 1.88, 15, colour, top=shade(colour, 1.2)).tube("front", [(.04, .7), (.96, .7)], light).tube("side", [(.04, .7), (.96, .7)], light).mark("front", bulbs(46, GOLD, 6), up=.3).mark("side", bulbs(46, GOLD, 6), up=.3)
    m.post(.5, .5, 15, .035, 88, trim)
    m.ball(.5, .5, 106, 4, GOLD)


# A dance floor is one flat tile that the game lays out two by two and lights up one by one.

def _tile(inset, z=0):
    k = 1 - inset
    return path([(0, -15 * k + z), (30 * k, z), (0, 15 * k + z), (-30 * k, z)])


def tile(lit, colour, sign="star", second=None):
    """The tile dark or lit, around its middle. Lit, it runs from its colour to the second one."""
    second = second or colour
    base = shape(_tile(-.02), "#1d1033", 0) + shape(_tile(.04), shade(colour, .5), 0)
    signs = {"star": lambda c, a: "".join(at(x, y, sparkle(0, 0, r, c), alpha=a) for x, y, r in ((0, 0, 6), (-14, 1, 3), (12, -3, 2.6), (3, 8, 2.4), (-5, -7, 2.2))),
             "ring": lambda c, a: disc(0, 0, 15, line=2, ink=c, ry=7.5, extra=f'opacity="{a}"') + disc(0, 0, 7, c, ry=3.5, extra=f'opacity="{a}"'),
             "heart": lambda c, a: f'<path transform="scale(1 .55)" d="M0 10 C-19 -3 -10 -16 0 -6 C10 -16 19 -3 0 10Z" fill="{c}" opacity="{a}"/>',
             "check": lambda c, a: shape(_tile(.5), c, 0, extra=f'opacity="{a}"'),
             "frame": lambda c, a: trace(_tile(.38), c, 2, f'opacity="{a}"')}[sign]
    if not lit:
        return base + shape(_tile(.09), down(shade(colour, .74), shade(colour, .58)), 0) + signs(shade(colour, 1.15), .6) + trace("M-26 0 L0 -13", shade(colour, 1.1), 1, 'opacity=".5"')
    return (base + shape(_tile(.04), down(shade(colour, 1.12), second), 0) + shape(_tile(.16), line=1, fill="none", ink=WHITE, extra='opacity=".45"') + signs(WHITE, .95)
            + trace("M-27.500 0 L0 -13.800 L27.500 0", WHITE, 1.3, 'opacity=".75"'))

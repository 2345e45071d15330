"""Small things that stand on furniture and beside it: bottles, glasses, plants, records, screens.

Each returns a drawing around the point on which it stands, or around its middle where it is laid onto a side.
"""
from kit import CREAM, CYAN, GOLD, MINT, PINK, RED, VIOLET, WHITE, WINE, at, disc, down, lit, rect, shape, sparkle, trace
from look import INK, shade

DARK, METAL = "#4a3a66", "#a79fc6"
DRINKS = (MINT, WINE, GOLD, PINK, CYAN, VIOLET)


def bottle(colour, tall=1.0):
    h = 9 * tall
    return (shape(f"M-3 0 V{-h} Q-3 {-h - 3} -1.200 {-h - 4} V{-h - 9} H1.200 V{-h - 4} Q3 {-h - 3} 3 {-h} V0 Q0 1.800 -3 0Z", down(shade(colour, 1.2), shade(colour, .8)), .9)
            + trace(f"M-1.700 -2 V{-h}", WHITE, 1, 'opacity=".65"') + rect(-2.6, -h * .7, 5.2, 3.6, 0, CREAM, extra='opacity=".85"'))


def glass(colour):
    return shape("M-3.500 -10 H3.500 L.6 -5 V-.8 H2.600 V.4 H-2.600 V-.8 H-.6 V-5Z", "#e6f6ff", .9) + shape("M-2.600 -8.600 H2.600 L0 -5.200Z", colour, 0)


def beer():
    return shape("M-3 0 V-7.500 H3 V0 Q0 1.400 -3 0Z", down("#ffd96b", "#f0982e"), .9) + disc(0, -7.8, 3.2, WHITE, .8, ry=1.7) + trace("M3 -6 Q6 -6 5.500 -3.500 Q5 -1.500 3 -1.800", INK, 1)


def leaves(colour, size=1.0, droop=0):
    """A tuft of pointed leaves."""
    text = ""
    for dx, dy, light in ((-17, -19 + droop, .7), (15, -21 + droop, .85), (-9, -32, .85), (9, -34, 1), (-1, -26, 1.15)):
        dx, dy = dx * size, dy * size
        text += shape(f"M0 0 Q{dx * .1:.1f} {dy * .9:.1f} {dx:.1f} {dy - 7 * size:.1f} Q{dx * 1.1 + 5:.1f} {dy * .4:.1f} 2.500 0Z", down(shade(colour, light * 1.2), shade(colour, light * .8)), 1.1)
        text += trace(f"M0 -2 Q{dx * .4:.1f} {dy * .7:.1f} {dx * .9:.1f} {dy - 3 * size:.1f}", shade(colour, light * 1.4), .8, 'opacity=".7"')
    return text


def palm(height=52):
    trunk = shape(f"M-3.500 0 Q-5 {-height / 2} 0 {-height} H3.500 Q0 {-height / 2} 3.500 0Z", down("#c98a5e", "#8a4f38"), 1.2) + "".join(trace(f"M{-3.6 + i * .3:.1f} {-6 - i * 8} q3 2 6.500 0", "#6e3d30", 1) for i in range(int(height / 9)))
    crown = "".join(shape(f"M0 0 Q{dx * .5:.1f} {dy - 9} {dx} {dy + 9} Q{dx * .45:.1f} {dy + 1} 0 3Z", down(shade(MINT, k * 1.1), shade(MINT, k * .72)), 1.1)
                    for dx, dy, k in ((-27, -8, .75), (26, -9, .8), (-20, -19, .95), (19, -21, 1), (-25, 5, .65), (24, 5, .7), (2, -24, 1.1)))
    return trunk + at(1.5, -height, crown, disc(-3, 3, 3, "#8a4f38", .9), disc(3, 4, 3, "#8a4f38", .9))


def bouquet(*colours):
    spots = ((-8, -12), (8, -13), (0, -18), (-12, -21), (12, -22), (-4, -27), (6, -28))
    text = "".join(trace(f"M0 0 Q{x * .3:.1f} {y * .6:.1f} {x} {y}", "#2f9b6d", 1.6) for x, y in spots)
    for i, (x, y) in enumerate(spots):
        c = colours[i % len(colours)]
        text += disc(x, y, 5, lit(c), 1.1) + disc(x - 1, y - 1, 2, shade(c, 1.4)) + (disc(x + 5, y + 4, 2.4, "#3fae7c", .8) if i % 2 else "")
    return text


def record(colour=PINK, size=11):
    """A turntable's disc, for a top side."""
    return disc(0, 0, size, "#2b1a44", 1) + disc(0, 0, size * .72, line=.8, ink="#5a4380") + disc(0, 0, size * .36, colour, .6) + disc(0, 0, 1.1, CREAM) + trace(f"M{-size * .6:.1f} {-size * .5:.1f} A{size * .8:.1f} {size * .8:.1f} 0 0 1 0 {-size * .8:.1f}", WHITE, 1.2, 'opacity=".4"')


def cone(r, colour=PINK):
    """A loudspeaker's membrane."""
    return disc(0, 0, r, "#1c1030", 1.2) + disc(0, 0, r * .8, down("#3a2858", "#241640"), .6) + disc(0, 0, r * .66, line=1.5, ink=colour) + disc(0, 0, r * .3, down(shade(colour, 1.3), shade(colour, .8)), .6) + disc(-r * .1, -r * .12, r * .1, WHITE, extra='opacity=".8"')


def screen(w, h, scene="wave"):
    """A lit display with something on it."""
    show = {
        "wave": "".join(rect(-w / 2 + 3 + i * (w - 6) / 9, h / 2 - 3 - k * (h - 8), (w - 6) / 9 - 1.2, k * (h - 8), .6, (PINK, CYAN, GOLD)[i % 3]) for i, k in enumerate((.3, .55, .8, .5, .95, .7, .4, .62, .3))),
        "heart": shape(f"M0 {h * .28} C{-w * .4} {-h * .05} {-w * .2} {-h * .42} 0 {-h * .12} C{w * .2} {-h * .42} {w * .4} {-h * .05} 0 {h * .28}Z", PINK, 0) + sparkle(w * .3, -h * .28, 4) + sparkle(-w * .32, h * .2, 3),
        "star": f'<path d="M0 {-h * .36} L{h * .1} {-h * .1} L{h * .36} {-h * .08} L{h * .15} {h * .1} L{h * .22} {h * .36} L0 {h * .2} L{-h * .22} {h * .36} L{-h * .15} {h * .1} L{-h * .36} {-h * .08} L{-h * .1} {-h * .1}Z" fill="{GOLD}"/>' + sparkle(w * .36, -h * .3, 3) + sparkle(-w * .36, -h * .2, 4),
        "sevens": "".join(rect(x * w / 3 - w / 7, -h / 2 + 3, w * .28, h - 6, 1.5, CREAM, .6) + trace(f"M{x * w / 3 - 2.5:.1f} -3.500 h5 l-3 7.500", RED, 1.9) for x in (-1, 0, 1)),
        "face": disc(0, 0, h * .3, "#ffe08a", 1) + disc(-h * .1, -h * .05, 1.3, INK) + disc(h * .1, -h * .05, 1.3, INK) + trace(f"M{-h * .13:.1f} {h * .08:.1f} Q0 {h * .2:.1f} {h * .13:.1f} {h * .08:.1f}", INK, 1.3) + trace(f"M{-w * .38:.1f} {-h * .15:.1f} V{-h * .36:.1f} H{-w * .2:.1f} M{w * .38:.1f} {h * .15:.1f} V{h * .36:.1f} H{w * .2:.1f}", WHITE, 1.2),
        "road": shape(f"M{-w * .1} {-h * .1} H{w * .1} L{w * .36} {h / 2} H{-w * .36}Z", "#4a3a66", 0) + trace(f"M0 0 V{h * .12} M0 {h * .24} V{h * .42}", GOLD, 1.5) + disc(w * .22, -h * .28, h * .12, GOLD),
    }[scene]
    return rect(-w / 2, -h / 2, w, h, 2, down("#2b2f8e", "#571a78"), 1.4) + show + f'<path d="M{-w / 2 + 2} {-h / 2 + 2} H{-w * .1} L{-w * .3} {h / 2 - 2} H{-w / 2 + 2}Z" fill="#fff" opacity=".12"/>'


def bulbs(width, colour=GOLD, step=5):
    """A row of small lamps."""
    n = max(2, round(width / step))
    return "".join(disc(-width / 2 + (i + .5) * width / n, 0, 1.5, CREAM if i % 2 else colour, .5) for i in range(n))


def mirrorball(r):
    text = disc(0, 0, r, down("#e9e4ff", "#6f5bb0"), 1.4)
    for i in range(-2, 3):
        y = i * r * .36
        half = (r * r - y * y) ** .5
        text += trace(f"M{-half:.1f} {y:.1f} Q0 {y + r * .16:.1f} {half:.1f} {y:.1f}", "#5a4a98", .8) + "".join(trace(f"M{x * half * .3:.1f} {y - r * .1:.1f} l0 {r * .3:.1f}", "#5a4a98", .7) for x in range(-3, 4))
    return text + "".join(rect(x * r, y * r, r * .2, r * .2, 0, c, extra='opacity=".9"') for x, y, c in ((-.5, -.6, WHITE), (.2, -.4, CYAN), (-.2, .1, PINK), (.35, .3, GOLD), (-.65, .05, CYAN), (0, -.75, WHITE), (.1, .5, VIOLET))) + sparkle(-r * .45, -r * .5, r * .55, WHITE)

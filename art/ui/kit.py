"""The parts from which pictures of the user interface are put together: light, lettering, panels, buttons, bars.

All functions return SVG text. picture() and strip() make whole pictures of it, put() writes them into a pack. Fills are
made by lit(), down() and ray(): what a picture uses of them is defined in it by itself. Pieces are drawn around the origin
and set in their place by at(). The signs on buttons and beside numbers are in signs.py, persons in faces.py.
"""
import json
import re

from look import INK, P, shade

FONT = "Noto Sans CJK SC"
PINK, CYAN, GOLD, MINT, CREAM, WINE, WOOD, NIGHT = (P[name] for name in ("pink", "cyan", "gold", "mint", "cream", "wine", "wood", "night"))
RED, VIOLET, ORANGE, STEEL, WHITE = "#ff5a5a", "#8a5ad8", "#ff9a3c", "#8d86a8", "#ffffff"


# Light

def lit(colour):
    """A surface of this colour in the light from the upper left."""
    return f"url(#lit{colour[1:]})"


def down(top, bottom):
    """From one colour at the top to another at the bottom."""
    return f"url(#down{top[1:]}{bottom[1:]})"


def ray(inner, outer):
    """From one colour in the middle to another at the rim."""
    return f"url(#ray{inner[1:]}{outer[1:]})"


def halo(colour):
    """Light of this colour that fades towards the rim."""
    return f"url(#halo{colour[1:]})"


def _stops(*colours):
    return "".join(f'<stop offset="{i / (len(colours) - 1):.2f}" stop-color="{colour}"/>' for i, colour in enumerate(colours))


def _define(name):
    kind, digits = re.match("(lit|down|ray|halo)(.*)", name).groups()
    colours = ["#" + digits[i:i + 6] for i in range(0, len(digits), 6)]
    if kind == "lit":
        return f'<linearGradient id="{name}" x1=".3" y1="0" x2=".6" y2="1">{_stops(shade(colours[0], 1.22), colours[0], shade(colours[0], .8))}</linearGradient>'
    if kind == "down":
        return f'<linearGradient id="{name}" x1="0" y1="0" x2="0" y2="1">{_stops(*colours)}</linearGradient>'
    if kind == "halo":
        return (f'<radialGradient id="{name}"><stop offset="0" stop-color="{colours[0]}"/><stop offset=".5" stop-color="{colours[0]}" stop-opacity=".62"/>'
                f'<stop offset="1" stop-color="{colours[0]}" stop-opacity="0"/></radialGradient>')
    return f'<radialGradient id="{name}">{_stops(*colours)}</radialGradient>'


FILTERS = {
    "soft": '<filter id="soft" x="-30%" y="-30%" width="160%" height="160%"><feGaussianBlur stdDeviation="2"/></filter>',
    "haze": '<filter id="haze" x="-60%" y="-60%" width="220%" height="220%"><feGaussianBlur stdDeviation="9"/></filter>',
    "neon": '<filter id="neon" x="-40%" y="-40%" width="180%" height="180%"><feGaussianBlur stdDeviation="3" result="b"/><feMerge>'
            '<feMergeNode in="b"/><feMergeNode in="b"/><feMergeNode in="SourceGraphic"/></feMerge></filter>',
}


def picture(width, height, *parts):
    """An SVG document of this size, from back to front."""
    body = "".join(parts)
    used = sorted(set(re.findall(r"url\(#(\w+)\)", body)))
    defined = "".join(FILTERS[name] if name in FILTERS else _define(name) for name in used if f'id="{name}"' not in body)
    return f'<svg xmlns="http://www.w3.org/2000/svg" width="{width}" height="{height}" viewBox="0 0 {width} {height}"><defs>{defined}</defs>{body}</svg>'


def strip(width, height, *frames):
    """Frames stacked from top to bottom: normal, pressed."""
    return picture(width, height * len(frames), *(f'<svg y="{i * height}" width="{width}" height="{height}">{frame}</svg>' for i, frame in enumerate(frames)))


def icon(size, sign, scale=None):
    """A sign of 100 units alone in a square picture."""
    return picture(size, size, at(size / 2, size / 2, sign, scale=scale or size / 100))


# Shapes

def at(x, y, *parts, scale=1, turn=0, mirror=False, alpha=1):
    """Parts drawn around the origin, set in their place."""
    size = f"{-scale} {scale}" if mirror else f"{scale}"
    return f'<g transform="translate({x:g} {y:g}) rotate({turn}) scale({size})"' + (f' opacity="{alpha}"' if alpha < 1 else "") + f'>{"".join(parts)}</g>'


def rect(x, y, w, h, r=0, fill="none", line=0, ink=INK, extra=""):
    stroke = f'stroke="{ink}" stroke-width="{line}"' if line else ""
    return f'<rect x="{x:g}" y="{y:g}" width="{w:g}" height="{h:g}" rx="{r:g}" fill="{fill}" {stroke} {extra}/>'


def disc(x, y, r, fill="none", line=0, ink=INK, extra="", ry=None):
    stroke = f'stroke="{ink}" stroke-width="{line}"' if line else ""
    return f'<ellipse cx="{x:g}" cy="{y:g}" rx="{r:g}" ry="{r if ry is None else ry:g}" fill="{fill}" {stroke} {extra}/>'


def shape(path, fill, line=3.5, ink=INK, extra=""):
    return f'<path d="{path}" fill="{fill}" stroke="{ink}" stroke-width="{line}" stroke-linejoin="round" stroke-linecap="round" {extra}/>'


def trace(path, colour, width=2, extra=""):
    """A line without a rim."""
    return f'<path d="{path}" fill="none" stroke="{colour}" stroke-width="{width}" stroke-linejoin="round" stroke-linecap="round" {extra}/>'


def neon(path, colour, width=3):
    """A tube of light."""
    return "".join(trace(path, colour, width * k, f'opacity="{a}"') for k, a in ((5, .12), (3.2, .2), (1.9, .35))) + trace(path, shade(colour, 1.12), width) + trace(path, WHITE, width * .35, 'opacity=".7"')


def brush(path, colour=WHITE, width=4):
    """A thick line with a plum rim, as signs on buttons are drawn."""
    return trace(path, INK, width + 3) + trace(path, colour, width)


def shine(path, width=4, alpha=.6):
    return trace(path, WHITE, width, f'opacity="{alpha}"')


def text(x, y, words, size=18, fill=WHITE, ink=INK, anchor="middle", line=None, extra=""):
    return (f'<text x="{x:g}" y="{y:g}" text-anchor="{anchor}" font-family="{FONT}" font-weight="bold" font-size="{size}" fill="{fill}" '
            f'stroke="{ink}" stroke-width="{line if line is not None else size * .2:.1f}" stroke-linejoin="round" paint-order="stroke" {extra}>{words}</text>')


def title(x, y, words, size=34, top=CREAM, bottom=GOLD, ink="#7a1f5c"):
    """Festive lettering: from cream to gold, with a wide rim and a shadow under it."""
    return (text(x, y + size * .08, words, size, INK, INK, line=size * .34, extra='opacity=".9"') + text(x, y, words, size, ink, ink, line=size * .22)
            + text(x, y, words, size, down(top, bottom), "none", line=0))


def sparkle(x, y, r, colour=CREAM):
    k = r * .18
    return f'<path d="M{x} {y - r} L{x + k} {y - k} L{x + r} {y} L{x + k} {y + k} L{x} {y + r} L{x - k} {y + k} L{x - r} {y} L{x - k} {y - k}Z" fill="{colour}"/>'


# Panels and bars

def panel(w, h, r=16, gold=True, top="#6a3f9c", bottom="#38205e", x=0, y=0):
    """The frame of windows: violet glass with a thin golden line inside."""
    return at(x, y, rect(1, 1, w - 2, h - 2, r, down(top, bottom), 2) + rect(2.8, 2.8, w - 5.6, h - 5.6, r - 1.8, line=1.4, ink="#a77be0", extra='opacity=".55"')
              + (rect(6, 6, w - 12, h - 12, max(2, r - 5), line=1.8, ink=GOLD, extra='opacity=".85"') if gold else ""))


def hollow(w, h, r=10, x=0, y=0, fill="#241238", alpha=.6):
    """An inner field, sunk into a panel: its upper edge lies in the shade. Light on the lower one would look like feet."""
    k = r - 2.4
    side = r - k * .71
    edge = f"M{side:g} {side:g} A{k:g} {k:g} 0 0 1 {r:g} 2.4 H{w - r:g} A{k:g} {k:g} 0 0 1 {w - side:g} {side:g}"
    return at(x, y, rect(.8, .8, w - 1.6, h - 1.6, r, fill, extra=f'fill-opacity="{alpha}"') + rect(.8, .8, w - 1.6, h - 1.6, r, line=1.6) + trace(edge, "#0c0418", 1.8, 'opacity=".45"'))


def track(w, h):
    """The empty groove of a bar."""
    return picture(w, h, rect(.8, .8, w - 1.6, h - 1.6, h / 2, down("#120820", "#2c1745"), 1.6), trace(f"M{h / 2} {h - 2.4} H{w - h / 2}", "#a77be0", 1, 'opacity=".4"'))


def bar(w, h, colour, line=1.4):
    """The filling of a bar."""
    return picture(w, h, rect(.8, .8, w - 1.6, h - 1.6, h / 2, down(shade(colour, 1.15), shade(colour, .82)), line),
                   rect(h * .3, h * .2, w - h * .6, h * .26, h * .13, WHITE, extra='opacity=".5"'))


# Buttons

def button(w, h, colour, pressed=False, r=None):
    """A glossy face on a darker edge. Pressed, it sinks into the edge, darkens and loses its gloss."""
    r = min(11, h / 3.2) if r is None else r
    edge, sink = (3, 2.5) if h < 30 else (4.5, 3.5)
    face = h - edge - 2
    y = 1 + (sink if pressed else 0)
    top, bottom = (shade(colour, .86), shade(colour, .96)) if pressed else (shade(colour, 1.16), shade(colour, .84))
    gloss = trace(f"M{r} {y + 2.6} H{w - r}", shade(colour, .55), 2, 'opacity=".7"') if pressed else \
        rect(3.6, y + 2, w - 7.2, face * .4, r * .75, WHITE, extra='opacity=".3"') + trace(f"M{r} {y + 2} H{w - r}", WHITE, 1.2, 'opacity=".65"')
    return rect(1, 1 + edge, w - 2, face, r, shade(colour, .48), 1.8) + rect(1, y, w - 2, face, r, down(top, bottom), 1.8) + gloss


def push(w, h, colour, sign="", x=None, words=None, size=None):
    """A button's strip, with a sign around the middle of its face, or lettering on it."""
    middle = h / 2 - 2
    if words:
        size = size or h * .45
        sign += text(0, size * .36, words, size)
    place = w / 2 if x is None else x
    return strip(w, h, button(w, h, colour) + at(place, middle, sign), button(w, h, colour, True) + at(place, middle + 3, sign))


def dome(r, colour, pressed=False):
    """A round button around the origin."""
    sink = 3 if pressed else 0
    face = ray(shade(colour, .95), shade(colour, .8)) if pressed else down(shade(colour, 1.16), shade(colour, .82))
    return (disc(0, 3.6, r, shade(colour, .45), 1.8) + disc(0, sink, r, face, 1.8)
            + (disc(0, sink, r - 2, line=1.8, ink=shade(colour, .55), extra='opacity=".6"') if pressed else
               disc(0, -r * .42, r * .7, WHITE, extra='opacity=".3"', ry=r * .42) + disc(0, 0, r - 1.8, line=1, ink=WHITE, extra='opacity=".3"')))


def knob(size, colour, sign, scale=None):
    """A round button's strip, with a sign of 100 units on it."""
    r = size / 2 - 3.5
    scale = scale or r * 1.25 / 100
    return strip(size, size, *(at(size / 2, size / 2 - 1.5, dome(r, colour, pressed), at(0, 3 if pressed else 0, sign, scale=scale)) for pressed in (False, True)))


def grey(*parts):
    """Something not to be had, without its colours."""
    return f'<g style="filter:url(#pale)">{"".join(parts)}</g>'


FILTERS["dusky"] = '<filter id="dusky" color-interpolation-filters="sRGB"><feColorMatrix values=".17 .24 .1 0 .12 .12 .18 .07 0 .08 .2 .3 .1 0 .22 0 0 0 1 0"/></filter>'
FILTERS["pale"] = '<filter id="pale" color-interpolation-filters="sRGB"><feColorMatrix values=".25 .3 .15 0 .08 .25 .3 .15 0 .06 .25 .3 .15 0 .14 0 0 0 1 0"/></filter>'
FILTERS["silhouette"] = '<filter id="silhouette" x="-20%" width="140%"><feColorMatrix values="0 0 0 0 0 0 0 0 0 0 0 0 0 0 0 0 0 0 1 0"/></filter>'


# Packs

def put(folder, pack, pictures):
    """Writes pictures into a pack: a dictionary from symbol to SVG text, or to a clip's fields."""
    target = folder / f"{pack}.pack"
    target.mkdir(parents=True, exist_ok=True)
    for name, content in pictures.items():
        if isinstance(content, dict):
            (target / f"{name}.clip.json").write_text(json.dumps(content, ensure_ascii=False), encoding="utf8")
        else:
            (target / f"{name}.svg").write_text(content, encoding="utf8")


def loose(folder, pictures):
    """Writes pictures as files of their own: a dictionary from the path the game asks for to SVG text."""
    for name, content in pictures.items():
        target = folder / name.removesuffix(".png")
        target.parent.mkdir(parents=True, exist_ok=True)
        target.with_name(target.name + ".svg").write_text(content, encoding="utf8")

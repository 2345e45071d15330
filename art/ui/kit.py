"""The parts from which pictures of the user interface are put together: panels, buttons, badges, signs.

All functions return SVG text. picture(), strip() and clip() make whole pictures of it.
"""
import json

from look import INK, P, grad, shade

FONT = "Noto Sans CJK SC"


def picture(width, height, *parts):
    """An SVG document of this size. Gradients that parts name by a palette colour's number are defined in it."""
    body = "".join(parts)
    colours = [c for c in {*P.values(), "#ff5a5a", "#8a5ad8"} if f"url(#{c[1:]})" in body]
    return (f'<svg xmlns="http://www.w3.org/2000/svg" width="{width}" height="{height}" viewBox="0 0 {width} {height}"><defs>'
            + "".join(grad(c) for c in colours)
            + '<linearGradient id="pane" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="#5b3685"/><stop offset="1" stop-color="#3a2160"/></linearGradient>'
            '<filter id="soft" x="-30%" y="-30%" width="160%" height="160%"><feGaussianBlur stdDeviation="2"/></filter></defs>'
            + body + "</svg>")


def at(x, y, *parts, scale=1, turn=0):
    return f'<g transform="translate({x} {y}) rotate({turn}) scale({scale})">{"".join(parts)}</g>'


def strip(width, height, *frames):
    """Frames stacked from top to bottom: normal, pressed."""
    return picture(width, height * len(frames), *(at(0, i * height, frame) for i, frame in enumerate(frames)))


def rect(x, y, w, h, r=0, fill="none", line=0, ink=INK, extra=""):
    stroke = f'stroke="{ink}" stroke-width="{line}"' if line else ""
    return f'<rect x="{x}" y="{y}" width="{w}" height="{h}" rx="{r}" fill="{fill}" {stroke} {extra}/>'


def text(x, y, words, size=18, fill="#fff", ink=INK, anchor="middle", line=None):
    return (f'<text x="{x}" y="{y}" text-anchor="{anchor}" font-family="{FONT}" font-weight="bold" font-size="{size}" fill="{fill}" '
            f'stroke="{ink}" stroke-width="{line if line is not None else size * .19:.1f}" stroke-linejoin="round" paint-order="stroke">{words}</text>')


def panel(w, h, gold=True, r=18):
    """The frame of windows: violet, with a thin golden line inside."""
    inner = rect(5, 5, w - 10, h - 10, r - 4, line=2, ink=P["gold"], extra='opacity=".8"') if gold else ""
    return rect(1, 1, w - 2, h - 2, r, "url(#pane)", 2) + inner


def button(w, h, colour, down=False, r=None):
    """A glossy face on a darker edge; pressed, it sinks into the edge."""
    r = min(12, h / 3) if r is None else r
    edge, sink = 4, 2.5 if down else 0
    face = h - edge - 2
    return (rect(1, 1 + edge, w - 2, face, r, shade(colour, .5), 1.6) + rect(1, 1 + sink, w - 2, face, r, f"url(#{colour[1:]})", 1.6)
            + rect(4, 3.5 + sink, w - 8, face * .36, r * .7, "#fff", extra=f'opacity="{.12 if down else .32}"'))


def push(w, h, colour, sign=""):
    """A button's strip, with a sign drawn around the middle of its face."""
    return strip(w, h, button(w, h, colour) + at(w / 2, h / 2 - 2, sign), button(w, h, colour, True) + at(w / 2, h / 2 + .5, sign))


def disc(r, colour, down=False):
    """A round button around the origin."""
    sink = 2 if down else 0
    return (f'<circle cy="3" r="{r}" fill="{shade(colour, .5)}" stroke="{INK}" stroke-width="1.6"/><circle cy="{sink}" r="{r}" fill="url(#{colour[1:]})" stroke="{INK}" stroke-width="1.6"/>'
            f'<ellipse cy="{sink - r * .45}" rx="{r * .62}" ry="{r * .32}" fill="#fff" opacity="{.14 if down else .34}"/>')


def knob(size, colour, sign):
    """A round button's strip, with a sign on it."""
    r = size / 2 - 3
    return strip(size, size, at(size / 2, size / 2 - 1, disc(r, colour), sign), at(size / 2, size / 2 - 1, disc(r, colour, True), at(0, 2, sign)))


def stroke(path, colour="#fff", width=4):
    """A sign drawn with a brush: light, with a plum rim."""
    style = 'fill="none" stroke-linecap="round" stroke-linejoin="round"'
    return f'<path d="{path}" {style} stroke="{INK}" stroke-width="{width + 3}"/><path d="{path}" {style} stroke="{colour}" stroke-width="{width}"/>'


def shape(path, fill, line=1.4, extra=""):
    return f'<path d="{path}" fill="{fill}" stroke="{INK}" stroke-width="{line}" stroke-linejoin="round" {extra}/>'


# Signs around the origin, about 20 units across.
CROSS = stroke("M-6 -6 L6 6 M6 -6 L-6 6")
TICK = stroke("M-8 0 L-2 6 L8 -6")
PLUS = stroke("M0 -7 V7 M-7 0 H7")
MINUS = stroke("M-7 0 H7")
TURN = stroke("M7 -3 A8 8 0 1 0 7 4 M8 -9 L7.500 -2.500 L1.500 -3.500", width=3.4)


def star(r, fill=None):
    import math
    points = [(r * (1 if i % 2 == 0 else .48) * math.sin(i * math.pi / 5), -r * (1 if i % 2 == 0 else .48) * math.cos(i * math.pi / 5)) for i in range(10)]
    path = "M" + " L".join(f"{x:.1f} {y:.1f}" for x, y in points) + "Z"
    return shape(path, fill or f"url(#{P['gold'][1:]})", r * .12) + f'<path d="M{-r*.3:.1f} {-r*.32:.1f} L0 {-r*.8:.1f} L{r*.12:.1f} {-r*.52:.1f}" fill="none" stroke="#fff" stroke-width="{r*.1:.1f}" opacity=".6" stroke-linecap="round"/>'


def coin(r):
    return (f'<circle r="{r}" fill="url(#{P["gold"][1:]})" stroke="{INK}" stroke-width="{r*.12:.1f}"/><circle r="{r*.7:.1f}" fill="none" stroke="{shade(P["gold"], .6)}" stroke-width="{r*.1:.1f}"/>'
            + text(0, r * .42, "V", r * 1.1, P["cream"], shade(P["gold"], .5)) + f'<path d="M{-r*.5:.1f} {-r*.55:.1f} q{r*.3:.1f} -{r*.25:.1f} {r*.7:.1f} -{r*.1:.1f}" stroke="#fff" stroke-width="{r*.14:.1f}" fill="none" opacity=".7" stroke-linecap="round"/>')


def note(w):
    """A bundle of bank notes."""
    h = w * .62
    one = rect(-w / 2, -h / 2, w, h, 3, f"url(#{P['mint'][1:]})", 1.4)
    return at(2, 3, rect(-w / 2, -h / 2, w, h, 3, shade(P["mint"], .6), 1.4)) + one + f'<circle r="{h*.26:.1f}" fill="{P["cream"]}" stroke="{shade(P["mint"], .5)}" stroke-width="1.4"/>' \
        + rect(-w / 2 + 3, -h / 2 + 3, w - 6, h - 6, 2, line=1, ink=shade(P["mint"], .5))


def put(folder, pack, pictures):
    """Writes pictures into a pack: a dictionary from symbol to SVG text, or to a clip's fields."""
    target = folder / f"{pack}.pack"
    target.mkdir(parents=True, exist_ok=True)
    for name, content in pictures.items():
        if isinstance(content, dict):
            (target / f"{name}.clip.json").write_text(json.dumps(content, ensure_ascii=False), encoding="utf8")
        else:
            (target / f"{name}.svg").write_text(content, encoding="utf8")

"""Floors, back walls and the club's door.

The floor is one flat diamond. A wall is made of pieces, one a tile, that repeat after a few; what a wall looks like is drawn
upright, 30 units a tile, and then slanted to the left and the right. The game reads the pieces from frames of a clip: the
child "a" shows nothing, but its place and size are those of the picture (its anchor is the middle of the tile behind the wall).
"""
import json

from catalogue import Piece
from iso import path
from kit import CREAM, CYAN, GOLD, PINK, WHITE, at, disc, down, neon, picture, rect, shape, trace
from look import INK, pt, shade

HEIGHT, CAP = 118, 6        # of the walls, and of their upper edge


# Floors. n tiles a side; the top corner is in the middle of the upper edge.

def tiles(n, inset=0, only=lambda x, y: True):
    """One path round all tiles that are wanted."""
    k = inset
    return "".join(path([pt(x + k, y + k), pt(x + 1 - k, y + k), pt(x + 1 - k, y + 1 - k), pt(x + k, y + 1 - k)]) for x in range(n) for y in range(n) if only(x, y))


def grid(n, colour, width=1.0, alpha=.5, step=1):
    lines = "".join("M{:g} {:g} L{:g} {:g} M{:g} {:g} L{:g} {:g}".format(*pt(i, 0), *pt(i, n), *pt(0, i), *pt(n, i)) for i in range(0, n + 1, step))
    return trace(lines, colour, width, f'opacity="{alpha}"')


def ground(n, colour):
    return shape(path([pt(0, 0), pt(n, 0), pt(n, n), pt(0, n)]), colour, 0)


def checker(n, dark, light):
    return ground(n, dark) + shape(tiles(n, 0, lambda x, y: (x + y) % 2), light, 0) + grid(n, shade(dark, .6), 1, .7) + shape(tiles(n, .12, lambda x, y: (x + y) % 2), shade(light, 1.1), 0, extra='opacity=".5"')


def planks(n, wood):
    """Boards along x, three to a tile, with joints in turn."""
    text = ground(n, wood)
    for i in range(n * 3):
        y = i / 3
        tone = shade(wood, (1, 1.1, .93, 1.05)[i * 7 % 4])
        text += shape(path([pt(0, y), pt(n, y), pt(n, y + 1 / 3), pt(0, y + 1 / 3)]), tone, 0)
        joints = "".join("M{:.1f} {:.1f} L{:.1f} {:.1f}".format(*pt(x, y), *pt(x, y + 1 / 3)) for x in range((i * 5) % 4 + 1, n, 4))
        text += trace("M{:.1f} {:.1f} L{:.1f} {:.1f}".format(*pt(0, y), *pt(n, y)) + joints, shade(wood, .62), .9)
    return text


def _stone(x, y, k):
    """A small tile around a point."""
    return path([pt(x - k, y - k), pt(x + k, y - k), pt(x + k, y + k), pt(x - k, y + k)])


def patchwork(n, *colours):
    """Tiles of all colours, each with a pattern of its own."""
    text = ground(n, colours[0])
    for i, colour in enumerate(colours):
        mine = lambda x, y: (x * 3 + y * 5 + x * y // 3) % len(colours) == i
        text += shape(tiles(n, 0, mine), colour, 0) + shape(tiles(n, (.3, .14)[i % 2], mine), shade(colour, (1.35, .78)[i % 2]), 0)
    return text + grid(n, INK, 1, .55)


def marble(n, dark, light, trim):
    """Large slabs of two tiles with a small stone where they meet."""
    slabs = lambda odd: "".join(path([pt(x, y), pt(x + 2, y), pt(x + 2, y + 2), pt(x, y + 2)]) for x in range(0, n, 2) for y in range(0, n, 2) if (x + y) // 2 % 2 == odd)
    veins = "".join("M{:.1f} {:.1f} Q{:.1f} {:.1f} {:.1f} {:.1f}".format(*pt(x + .2, y + (x * 7 + y * 3) % 5 * .3), *pt(x + 1, y + .4 + (x + y) % 3 * .4), *pt(x + 1.8, y + (x * 3 + y * 5) % 6 * .3)) for x in range(0, n, 2) for y in range(0, n, 2))
    stones = "".join(_stone(x, y, .2) for x in range(0, n + 1, 2) for y in range(0, n + 1, 2))
    faint = 'opacity=".16"'
    return f'{ground(n, dark)}{shape(slabs(1), light, 0)}{trace(veins, WHITE, 1, faint)}{grid(n, shade(dark, .6), 1.2, .8, 2)}{shape(stones, trim, .8)}'


def carpet(n, colour, trim):
    """Soft, with a small pattern and a border."""
    rhombs = "".join(_stone(x + .5, y + .5, (.14, .3)[(x + y) % 2]) for x in range(n) for y in range(n))
    dots = "".join(_stone(x + .5, y + .5, .12) for x in range(n) for y in range(n) if (x + y) % 2)
    return ground(n, colour) + shape(rhombs, shade(colour, 1.2), 0) + shape(dots, trim, 0, extra='opacity=".45"') + grid(n, trim, 1, .16)


def lit_grid(n, colour, light):
    """Dark glass with light in the joints."""
    return checker(n, colour, shade(colour, 1.15)) + grid(n, light, 3.6, .16) + grid(n, light, 1.3, .75)


def floor(piece):
    """Nothing of it reaches over the room's edges."""
    draw, n, *given = piece.build
    room = path([pt(0, 0), pt(n, 0), pt(n, n), pt(0, n)])
    return picture(60 * n, 30 * n, at(30 * n, 0, f'<clipPath id="room"><path d="{room}"/></clipPath><g clip-path="url(#room)">{draw(n, *given)}</g>'))


# Walls: the face of piece i, upright, from (0, 0) up to (30, -HEIGHT). light is the brightness of the wall.

def face(colour, light, top=1.12, bottom=.8):
    return rect(-1, -HEIGHT, 32, HEIGHT, 0, down(shade(colour, light * top), shade(colour, light * bottom)))


def skirting(colour, light, height=10):
    return rect(-1, -height, 32, height, 0, down(shade(colour, light * .75), shade(colour, light * .6))) + trace(f"M-1 {-height} H31", shade(colour, light * 1.3), 1.2, 'opacity=".7"')


def tube(y, colour, width=2.8):
    return neon(f"M-12 {y} H42", colour, width)


def plain(i, light, colour, lamp):
    return face(colour, light) + trace("M0 -10 V-92", shade(colour, light * .8), 1.2, 'opacity=".7"') + skirting(colour, light) + tube(-98, lamp)


def bricks(i, light, colour, lamp):
    text = face(shade(colour, .62), light)
    for row in range(12):
        y, shift = -HEIGHT + row * 9.2, (row + i) % 2 * 7.5
        for k in range(-1, 3):
            tone = shade(colour, light * (1, 1.12, .92, 1.05)[(row * 3 + k + i * 2) % 4])
            text += rect(k * 15 + shift + .7, y + .7, 13.6, 7.8, 1.2, tone)
    return text + skirting(colour, light, 8) + tube(-98, lamp)


def velvet(i, light, colour, trim):
    """Buttoned cloth between golden posts."""
    text = face(colour, light)
    for row in range(6):
        y = -30 - row * 14
        text += trace(f"M0 {y} L15 {y - 14} L30 {y} M0 {y - 14} L15 {y} L30 {y - 14}", shade(colour, light * .68), 1.2) + trace(f"M0 {y + 1.3} L15 {y - 12.7}", shade(colour, light * 1.4), .8, 'opacity=".5"')
        text += disc(15, y, 1.5, trim, .6) + disc(0, y - 14, 1.5, trim, .6) + disc(30, y - 14, 1.5, trim, .6)
    text += rect(-1, -28, 32, 28, 0, down(shade("#7a3a3f", light), shade("#7a3a3f", light * .7))) + rect(4, -22, 22, 16, 1, shade("#7a3a3f", light * 1.15), 1, shade(trim, light * .8)) + trace("M-1 -28 H31 M-1 -114 H31", shade(trim, light), 2.4)
    if i == 0:
        text += rect(10, -HEIGHT, 10, HEIGHT, 1, down(shade(trim, light * 1.08), shade(trim, light * .75)), .9) + trace(f"M13 {-HEIGHT} V0", WHITE, 1.3, 'opacity=".5"') + disc(15, -78, 7, "#fff3c4", 1.2) + disc(15, -78, 10, "#fff3c4", extra='opacity=".25"')
    return text


def night(i, light, colour, lamp):
    """Windows that look over the city."""
    houses = "".join(rect(x, -28 - h, 7.6, h, 0, tone) for x, h, tone in ((0, (22, 34, 16)[i], "#3a2a7a"), (8, (38, 18, 30)[i], "#2f2166"), (16, (14, 42, 24)[i], "#41308a"), (23.5, (30, 24, 46)[i], "#33246f")))
    lamps = "".join(rect(x, y, 1.8, 2.2, 0, (GOLD, CREAM, PINK)[(x + i) % 3]) for x, y in ((2, -34), (5, -41), (10, -36), (13, -48), (18, -34), (21, -38), (25, -44), (28, -35), (11, -56), (26, -52)))
    sky = rect(-1, -96, 32, 70, 0, down("#241a63", "#7a3a9e")) + "".join(disc(x, y, .9, WHITE) for x, y in (((6, -88), (22, -80)), ((12, -84), (27, -91)), ((4, -78), (18, -90)))[i])
    frame = trace("M-1 -26 H31 M-1 -96 H31", shade(colour, light * 1.35), 3) + (trace("M0 -26 V-96", shade(colour, light * 1.35), 4) if i == 0 else "")
    return face(colour, light) + sky + houses + lamps + frame + skirting(colour, light) + tube(-106, lamp, 2.2)


def panel(piece, i, light):
    """Piece i of a wall with its edges, upright."""
    draw, _, colour, lamp = piece.build
    edge = trace(f"M-2 {-HEIGHT} H32", shade(colour, light * 1.6), 1.6) + trace(f"M-2 {-HEIGHT - CAP} H32", INK, 1.6)
    return rect(-2, -HEIGHT - CAP, 34, CAP, 0, shade(colour, light * 1.32)) + draw(i, light, colour, lamp) + edge + trace("M-2 0 H32", INK, 1.6)


def wall(piece):
    """The pieces of a wall as pictures, and the clip that holds them: first those of the left wall, then of the right."""
    count = piece.build[1]
    high = HEIGHT + CAP + 16
    pictures, children = {}, []
    for side in range(2):
        light, slant = ((.84, -.5), (1.06, .5))[side]
        for i in range(count):
            name, frame = f"{piece.symbol}_{side * count + i + 1}", side * count + i + 1
            base = high - 15 if side else high
            pictures[name] = picture(30, high, f'<g transform="matrix(1 {slant} 0 1 0 {base})">{panel(piece, i, light)}</g>')
            children += [{"symbol": name, "first": frame, "last": frame}, {"name": "a", "area": True, "x": 30 if side else 0, "y": high - 15, "width": 30, "height": high, "first": frame, "last": frame}]
    return pictures, {"frames": 2 * count, "children": children}


# Doors stand in the left wall and cover two of its tiles; the opening lies towards the front one.

OPENING = (7, 43, 88)        # from, to, height


def door(piece):
    frame, light, leaf = piece.build[1:]
    a, b, h = OPENING
    arch = f"M{a} 0 V{-h + 16} Q{a} {-h} {(a + b) / 2} {-h} Q{b} {-h} {b} {-h + 16} V0Z"
    street = (shape(arch, down("#1a1048", "#6b3a9e"), 0) + f'<clipPath id="way"><path d="{arch}"/></clipPath><g clip-path="url(#way)">'
              + "".join(rect(x, -y, 7, y, 0, c) for x, y, c in ((a, 48, "#2b1d66"), (a + 8, 62, "#33246f"), (b - 16, 40, "#2b1d66"), (b - 8, 56, "#3a2a7a"))) + "".join(rect(x, -y, 1.8, 2.4, 0, c) for x, y, c in ((a + 2, 40, GOLD), (a + 10, 54, CREAM), (a + 12, 44, GOLD), (b - 14, 34, PINK), (b - 5, 48, GOLD), (b - 5, 38, CREAM)))
              + shape(f"M{a} 0 H{b} L{b - 6} -11 H{a + 6}Z", down("#e8406a", "#a52a4e"), 0) + shape(f"M{a} 0 V{-h} L{a + 6} {-h + 4} V-11Z", down(shade(leaf, 1.1), shade(leaf, .7)), 1) + shape(f"M{b} 0 V{-h} L{b - 6} {-h + 4} V-11Z", down(shade(leaf, .8), shade(leaf, .5)), 1)
              + disc(a + 4, -38, 1.5, GOLD, .6) + disc(b - 4, -38, 1.5, GOLD, .6) + "</g>")
    posts = trace(arch.removesuffix("Z"), INK, 9) + trace(arch.removesuffix("Z"), shade(frame, .9), 6.4) + trace(arch.removesuffix("Z"), shade(frame, 1.35), 1.6, 'opacity=".8"')
    sign = at((a + b) / 2, -h - 11, rect(-17, -8, 34, 15, 4, "#2a1647", 1.3) + neon("M-12 -.500 H-6 M6 -.500 H12", light, 2) + f'<path d="M0 -6 L1.700 -2.200 L6 -1.800 L2.800 1 L3.800 5 L0 2.800 L-3.800 5 L-2.800 1 L-6 -1.800 L-1.700 -2.200Z" fill="{GOLD}"/>')
    body = street + posts + neon(f"M{a - 5.5} -2 V{-h + 14} Q{a - 5} {-h - 5} {(a + b) / 2} {-h - 5.5} Q{b + 5} {-h - 5} {b + 5.5} {-h + 14} V-2", light, 1.8) + sign
    high = HEIGHT + CAP + 31
    slanted = lambda drawing: picture(60, high, f'<g transform="matrix(1 -.5 0 1 0 {high})">{drawing}</g>')
    hole = f"M-2 4 V{-HEIGHT - CAP - 4} H62 V4Z {arch}"
    pictures = {f"{piece.symbol}_door": slanted(body), f"{piece.symbol}_mask": slanted(f'<path d="{hole}" fill="#fff" fill-rule="evenodd"/>')}
    anchor = {"name": "a", "area": True, "x": 0, "y": high - 15, "width": 60, "height": high}
    return pictures, {"frames": 5, "children": [{"symbol": f"{piece.symbol}_door", "first": 1, "last": 1}, {**anchor, "first": 1, "last": 1},
                                                {"symbol": f"{piece.symbol}_mask", "first": 5, "last": 5}, {**anchor, "first": 5, "last": 5}]}


def covering(kind, sub, number, name, rank, *build):
    return Piece(kind, sub, number, name, rank, (1, 1), build, 1)


COVERINGS = [
    covering("flo", 1, 1, "紫色方格地板", "cheap", checker, 22, "#3b2358", "#472b69"),
    covering("flo", 1, 2, "橡木地板", "cheap", planks, 22, "#7d4a45"),
    covering("flo", 1, 3, "星河大理石", "middle", marble, 22, "#33397a", "#3f478f", "#c9a45a"),
    covering("flo", 1, 4, "酒红地毯", "middle", carpet, 22, "#6b2347", "#e0a04a"),
    covering("flo", 1, 5, "霓虹玻璃地板", "luxury", lit_grid, 22, "#2b1d52", CYAN),
    covering("flo", 1, 6, "混搭格子", "middle", patchwork, 22, "#5a3a86", "#2f5f8f", "#8a3a6a", "#3a7a74", "#9a6a3a"),
    # Floors of the private rooms are seven tiles wide.
    covering("flo", 2, 51, "包房紫毯", "cheap", carpet, 7, "#57307e", GOLD),
    covering("flo", 2, 52, "包房木地板", "middle", planks, 7, "#8a5347"),
    covering("flo", 2, 53, "包房金石地面", "luxury", marble, 7, "#4a3468", "#584080", GOLD),
    covering("wal", 1, 1, "霓虹紫墙", "cheap", plain, 2, "#6a3a94", PINK),
    covering("wal", 1, 2, "复古砖墙", "cheap", bricks, 2, "#a2506a", GOLD),
    covering("wal", 1, 3, "深海蓝墙", "middle", plain, 2, "#35549e", CYAN),
    covering("wal", 1, 4, "城市夜景墙", "middle", night, 3, "#4d3a8e", PINK),
    covering("wal", 1, 5, "丝绒金柱墙", "luxury", velvet, 3, "#a32a50", GOLD),
    covering("doo", 1, 1, "霓虹拱门", "cheap", door, "#8a5ad8", PINK, "#6a48a8"),
    covering("doo", 1, 2, "蓝光拱门", "middle", door, "#4a78d8", CYAN, "#3f5fb8"),
    covering("doo", 1, 3, "黄金大门", "luxury", door, GOLD, "#ffe08a", "#a32a50"),
]


def slab():
    """One tile of the floor's right front edge: it runs from (0, 24) up to (30, 9), and its side hangs below."""
    side = shape("M-2 25 L32 8 V26 L-2 43Z", "#3a2060", 0)
    return picture(30, 42, side + trace("M-2 25 L32 8", "#a77be0", 1.6) + trace("M-2 35 L32 18", PINK, 1.4, 'opacity=".7"') + trace("M-2 41.500 L32 24.500", INK, 1.6))


def stage(folder):
    place = folder / "res/furniture_new"
    for piece in COVERINGS:
        kind = place / piece.kind
        if piece.kind == "flo":
            kind.mkdir(parents=True, exist_ok=True)
            (kind / f"{piece.symbol}.svg").write_text(floor(piece), encoding="utf8")
            small = piece.build
            icon = at(41.5, 21, small[0](4, *small[2:]), trace(path([pt(0, 0), pt(4, 0), pt(4, 4), pt(0, 4)]), INK, 4), scale=.335)
        else:
            pictures, clip = (wall if piece.kind == "wal" else door)(piece)
            pack = kind / f"{piece.symbol}.pack"
            pack.mkdir(parents=True, exist_ok=True)
            for name, drawing in pictures.items():
                (pack / f"{name}.svg").write_text(drawing, encoding="utf8")
            (pack / f"{piece.symbol}.clip.json").write_text(json.dumps(clip), encoding="utf8")
            icon = sample(piece)
        (kind / f"{piece.symbol}_s.svg").write_text(picture(83, 83, icon), encoding="utf8")
    other = place / "other"
    other.mkdir(parents=True, exist_ok=True)
    (other / "hold.svg").write_text(slab(), encoding="utf8")


def sample(piece):
    """A stretch of the wall, or the door alone, for the lists."""
    if piece.kind == "doo":
        drawing = door(piece)[0][f"{piece.symbol}_door"]
        return at(27, 0, drawing, scale=.53)
    tiles, high = 6, HEIGHT + CAP
    panels = "".join(f'<g transform="matrix(1 .5 0 1 {i * 30} {i * 15})">{panel(piece, i % piece.build[1], 1.06)}</g>' for i in range(tiles))
    ends = path([(0, -high), (tiles * 30, tiles * 15 - high), (tiles * 30, tiles * 15), (0, 0)])
    return at(10, 47.5, f'<clipPath id="cut"><path d="{ends}"/></clipPath><g clip-path="url(#cut)">{panels}</g>', trace(ends, INK, 4), scale=.35)

"""Draws the catalogue: for each piece its pictures, the byte table by which the game lays them out, and the icon of the lists."""
import struct

from bars import tile
from catalogue import FURNITURE, KINDS
from iso import Model, View, framed
from kit import at, rect
from places import HIDDEN, places, spots


class Table:
    """The byte table of a piece: images with their offset from the piece's point, and the images of each direction.

    Little-endian 32-bit numbers. Masks are pictures that are opaque where a person using the piece can be seen.
    """

    def __init__(self):
        self.images, self.directions, self.masks = [], [[] for _ in range(4)], [[] for _ in range(4)]

    def image(self, name, left, top, width):
        self.images.append(struct.pack("<i64siii", len(self.images) + 1, f"{name}.png".encode("gb2312"), left, top, -left - width))
        return len(self.images)

    def bytes(self):
        text = struct.pack("<4i", 1, 0, len(self.images), 0) + b"".join(self.images)
        blocks = self.directions + self.masks
        text += struct.pack("<8i", *(bool(block) for block in blocks))
        for block in blocks:
            if block:
                text += struct.pack("<i", len(block)) + b"".join(struct.pack("<5i", *element) for element in block)
        return text


def model(piece):
    made = Model(*piece.size)
    build, *given = piece.build
    build(made, *given)
    return made


def mask(made, direction, front, reach):
    """Opaque where people on the piece are seen: around all their places, save for what stands before them."""
    left, top, right, bottom = reach
    view = View(direction, made.width, made.depth)
    shapes = "".join(part.silhouette(view) for part in front)
    hole = f'<mask id="seen" maskUnits="userSpaceOnUse" x="{left}" y="{top}" width="{right - left}" height="{bottom - top}">{rect(left, top, right - left, bottom - top, 0, "#fff")}{shapes}</mask>'
    return framed(hole + f'<g mask="url(#seen)">{rect(left, top, right - left, bottom - top, 0, "#fff")}</g>', reach)


def pictures(piece):
    """All pictures of a piece by name, and its table."""
    table, drawn = Table(), {}

    def keep(name, picture, edges):
        drawn[name] = picture
        return table.image(name, edges[0], edges[1], edges[2] - edges[0])

    if piece.build[0] is tile:
        for lit in (False, True):
            edges = (-31, -16, 31, 16)
            number = keep(f"{piece.symbol}_{'lit' if lit else 'dark'}", framed(tile(lit, *piece.build[1:]), edges), edges)
            table.directions[0].append((number, 0, 0, 0, 0))
        return drawn, table
    made, used = model(piece), (KINDS[piece.kind][0], piece.sub)
    for direction in range(piece.turns):
        front = []
        if used in HIDDEN:
            front = made.in_front(direction, list(spots(used, direction, *piece.size)))
            reach = [f(spot[i] for spot in places(used, direction, piece.size[1])) + more for f, i, more in ((min, 1, -38), (min, 2, -112), (max, 1, 38), (max, 2, 16))]
            number = keep(f"{piece.symbol}_mask{direction}", mask(made, direction, front, reach), reach)
            # A mask's place is counted the other way round, so its offset stays 0 and the place is given here.
            table.images[-1] = struct.pack("<i64siii", number, f"{piece.symbol}_mask{direction}.png".encode("gb2312"), 0, 0, 0)
            table.masks[direction].append((number, 0, 0, reach[0], reach[1]))
        # The third guest of a booth that is seen from behind sits between two layers.
        layers = [[part for part in made.parts if part not in front], front] if used == (4, 3) and direction > 1 else [None]
        for i, parts in enumerate(layers):
            text, edges = made.draw(direction, parts, ground=i == 0)
            number = keep(f"{piece.symbol}_{direction}{'ab'[i] if len(layers) > 1 else ''}", framed(text, edges), edges)
            table.directions[direction].append((number, 0, 0, 0, 0))
    return drawn, table


def icon(piece, size=83):
    """The piece as it stands in direction 0, to fill a small square."""
    if piece.build[0] is tile:
        text = "".join(at(x, y, tile((x, y) != (0, -15), *piece.build[1:])) for x, y in ((0, -15), (-30, 0), (30, 0), (0, 15)))
        edges = (-61, -31, 61, 31)
    else:
        text, edges = model(piece).draw(0)
    left, top, right, bottom = edges
    scale = min((size - 4) / (right - left), (size - 4) / (bottom - top), 1.25)
    return framed(at(size / 2 - (left + right) / 2 * scale, size / 2 - (top + bottom) / 2 * scale, text, scale=round(scale, 3)), (0, 0, size, size))


def stage(folder):
    for piece in FURNITURE:
        place = folder / "res/furniture_new" / piece.kind
        pack = place / f"{piece.symbol}.pack"
        pack.mkdir(parents=True, exist_ok=True)
        drawn, table = pictures(piece)
        for name, picture in drawn.items():
            (pack / f"{name}.svg").write_text(picture, encoding="utf8")
        (pack / f"{piece.symbol}.data").write_bytes(table.bytes())
        (place / f"{piece.symbol}_s.svg").write_text(icon(piece), encoding="utf8")

#!/usr/bin/env python3
"""Shows a furnished club with people in it, put together from the staged pictures and tables as the game does it.

    art/scene/preview.py OUT.png [STAGING]     draws into STAGING (a new folder if none is given) and needs rsvg-convert

For looking at the art, not a part of the game.
"""
import json
import pathlib
import re
import struct
import subprocess
import sys
import tempfile

sys.dont_write_bytecode = True
HERE = pathlib.Path(__file__).resolve().parent
sys.path[:0] = [str(HERE.parent), str(HERE.parent / "ui"), str(HERE)]

import furniture          # noqa: E402
import people             # noqa: E402
import rooms              # noqa: E402
from catalogue import FURNITURE, KINDS          # noqa: E402
from places import PLACES, places  # noqa: E402

SIZE = 12
FURNISHED = [  # name of the piece, tile of its front corner, direction
    ("繁星舞池", 6, 6, 0), ("繁星舞池", 8, 6, 0), ("繁星舞池", 6, 8, 0), ("繁星舞池", 8, 8, 0), ("霓虹吧台", 1, 7, 0), ("霓虹DJ台", 7, 2, 1), ("落地音箱", 4, 0, 1), ("落地音箱", 8, 0, 1),
    ("红色卡座", 11, 2, 1), ("圆形领舞台", 4, 4, 0), ("棕榈树", 11, 0, 0), ("绿植", 11, 11, 0), ("樱桃沙发", 1, 11, 0), ("情侣对座", 6, 11, 0), ("圆吧凳", 3, 9, 0), ("蓝色吧凳", 11, 4, 0),
    ("香槟塔", 11, 5, 0), ("帝王卡座", 11, 9, 2), ("爱心霓虹灯", 0, 3, 0), ("星星霓虹灯", 2, 0, 1), ("迪斯科球灯", 9, 11, 0), ("老虎机", 2, 0, 1),
]
WALKING = [  # who, action, tile, direction
    ("guest_lin", "dance_a", 6, 6, 0, 1), ("look_f1", "dance_b", 7, 5, 1, 1), ("guest_ray", "dance_a", 8, 7, 1, 4), ("look_m1", "dance_b", 5, 8, 0, 3), ("guest_zoe", "dance_a", 7, 8, 2, 2), ("look_f3", "dance_a", 8, 5, 3, 5),
    ("guest_man", "stand", 2, 7, 2, 0), ("guest_woman", "walk", 3, 6, 1, 1), ("waiter", "stand_w", 3, 2, 1, 0), ("guard", "stand", 1, 1, 1, 0), ("look_f2", "walk", 10, 6, 3, 3), ("vampire_count", "stand", 9, 10, 1, 0), ("guest_tom", "walk", 1, 3, 0, 2),
]
USING = {"霓虹吧台": ["barman:free"], "霓虹DJ台": ["dj:dj"], "圆形领舞台": ["dancer:dance_a"], "红色卡座": ["guest_mei:sit_a", "guest_ben:talk", "look_m2:sit_a"], "樱桃沙发": ["guest_lily:sit_a", "guest_kai:talk"],
         "情侣对座": ["look_f4:sit_a", "guest_max:sit_a"], "圆吧凳": ["guest_ivy:sit_b"], "蓝色吧凳": ["guest_eva:sit_b"], "帝王卡座": ["singer:sit_a", "businessman:sit_a", "guest_ana:sit_a"]}
FLOOR, WALL, DOOR = "flo_060001", "wal_050001", "doo_070001"


def screen(x, y):
    """The middle of a room tile."""
    return (x - y) * 30, (x + y) * 15


class Table:
    """A byte table as the game reads it."""

    def __init__(self, data):
        _, _, images, _ = struct.unpack_from("<4i", data)
        self.images, at = {}, 16
        for _ in range(images):
            number, name, left, top, right = struct.unpack_from("<i64siii", data, at)
            self.images[number] = (name.split(b"\0")[0].decode("gb2312")[:-4], left, top, right)
            at += 80
        flags = struct.unpack_from("<8i", data, at)
        at += 32
        self.blocks = [[] for _ in range(8)]
        for block, flag in zip(self.blocks, flags):
            if flag == 1:
                count, = struct.unpack_from("<i", data, at)
                block += [struct.unpack_from("<5i", data, at + 4 + 20 * i) for i in range(count)]
                at += 4 + 20 * count


class Club:
    def __init__(self, staging):
        self.staging, self.drawn = staging, 0

    def picture(self, path, x, y, mirrored=False):
        """A staged drawing with its upper left corner at (x, y), and its width."""
        self.drawn += 1
        text = (self.staging / path).read_text(encoding="utf8")
        text = re.sub(r'(id="|#)(way|seen|cut)\b', rf"\g<1>\g<2>{self.drawn}", text)
        width, height = re.search(r'width="([\d.]+)" height="([\d.]+)"', text).groups()
        return f'<g transform="translate({x} {y}) scale({-1 if mirrored else 1} 1)">{text}</g>', float(width)

    def figure(self, who, action, direction, frame=0, shadow=True):
        """A person around the point on which it stands."""
        facing, mirrored = (1, 1, 2, 2)[direction], direction in (0, 3)
        name = f"res/npc/{who}.pack/{who}_{action}_{facing}"
        table = (self.staging / f"{name}con.data").read_bytes()
        _, hot_x, hot_y, count = struct.unpack_from("<4i", table)
        _, _, dx, dy, width, height, left, top = struct.unpack_from("<8i", table, 16 + 32 * (frame % count))
        sheet, _ = self.picture(f"{name}.svg", 0, 0)
        ground = '<ellipse cy="1" rx="15" ry="6.500" fill="#0c0418" opacity=".4"/>' if shadow else ""
        return (f'<g transform="scale({-1 if mirrored else 1} 1)">{ground}<svg x="{dx - hot_x}" y="{dy - hot_y}" width="{width}" height="{height}" viewBox="{left} {top} {width} {height}">{sheet}</svg></g>')

    def piece(self, piece, direction, users=()):
        """A piece of furniture around its point, with the people who use it."""
        pack = f"res/furniture_new/{piece.kind}/{piece.symbol}.pack"
        table = Table((self.staging / pack / f"{piece.symbol}.data").read_bytes())
        layers = []
        for number, _, flip, x, y in table.blocks[direction]:
            name, left, top, right = table.images[number]
            drawn, width = self.picture(f"{pack}/{name}.svg", x + left, y + top)
            layers.append(f'<g filter="url(#thin)">{drawn}</g>' if not flip else self.picture(f"{pack}/{name}.svg", x + right + width, y + top, True)[0])
        if piece.kind == "dan" and piece.sub == 1:
            quarters = ((0, -30), (-30, -15), (30, -15), (0, 0))
            return "".join(f'<g transform="translate({x} {y})">{layers[(i + direction) % 3 != 0]}</g>' for i, (x, y) in enumerate(quarters))
        kind, hole = (KINDS[piece.kind][0], piece.sub), ""
        for number, _, _, x, y in table.blocks[4 + direction]:
            name, left, top, _ = table.images[number]
            hole = f"mask{self.drawn}"
            layers[0] = f'<mask id="{hole}" maskUnits="userSpaceOnUse" x="-400" y="-400" width="800" height="800">{self.picture(f"{pack}/{name}.svg", x - left, y - top)[0]}</mask>' + layers[0]
        for slot, user in enumerate(users):
            who, action = user.split(":")
            looks, x, y = places(kind, direction, piece.size[1])[slot] if kind in PLACES else (slot % 2, 0, 0)
            person = f'<g transform="translate({x} {y})">{self.figure(who, action, looks, 1, not hole)}</g>'
            layers.append(f'<g mask="url(#{hole})">{person}</g>' if hole else person)
            if kind[0] == 4 and direction > 1 and slot == 2 and len(layers) > 2:
                layers[1], layers[-1] = layers[-1], layers[1]
        return "".join(layers)

    def walls(self):
        text = ""
        for symbol in (WALL, DOOR):
            pack = f"res/furniture_new/{symbol[:3]}/{symbol}.pack"
            clip = json.loads((self.staging / pack / f"{symbol}.clip.json").read_text())
            def piece(frame, x, y):
                shown = [child for child in clip["children"] if child["first"] <= frame <= child["last"]]
                picture, anchor = shown[0]["symbol"], next(child for child in shown if child.get("name") == "a")
                px, py = screen(x, y)
                return self.picture(f"{pack}/{picture}.svg", px - anchor["x"], py - anchor["y"])[0]
            if symbol == DOOR:
                hole = f'<mask id="door" maskUnits="userSpaceOnUse" x="-900" y="-400" width="1800" height="900">{piece(5, -1, 2)}</mask>'
                return hole + text + piece(1, -1, 2)
            loop = clip["frames"] // 2
            for i in range(SIZE):
                left = piece(i % loop + 1, -1, i)
                text += (f'<g mask="url(#door)">{left}</g>' if i in (1, 2) else left) + piece(loop + i % loop + 1, i, -1)

    def floor(self):
        n = SIZE
        drawn, width = self.picture(f"res/furniture_new/flo/{FLOOR}.svg", 0, 0)
        text = f'<clipPath id="room"><path d="M0 -16 L{30 * n + 1} {15 * n - 15} L0 {30 * n - 14} L{-30 * n - 1} {15 * n - 15}Z"/></clipPath><g clip-path="url(#room)"><g transform="translate({-width / 2} -15)">{drawn}</g></g>'
        for j in range(n, 0, -1):
            text += self.picture("res/furniture_new/other/hold.svg", 30 * (n - j), 15 * (n + j) - 39)[0] + self.picture("res/furniture_new/other/hold.svg", -30 * (n - j), 15 * (n + j) - 39, True)[0]
        return text

    def draw(self, furnished, walking):
        things = []          # tile, footprint, lies under everything, drawing
        for piece, x, y, direction in furnished:
            w, d = piece.size if direction % 2 == 0 else piece.size[::-1]
            things.append((x, y, w, d, piece.kind == "dan" and piece.sub == 1, self.piece(piece, direction, USING.get(piece.name, ()))))
        for who, action, x, y, direction, frame in walking:
            things.append((x, y, 1, 1, False, self.figure(who, action, direction, frame)))
        text = self.floor() + self.walls()
        for x, y, _, _, _, drawn in sort(things):
            px, py = screen(x, y)
            text += f'<g transform="translate({px} {py})">{drawn}</g>'
        return text


def sort(things):
    """The game's order of drawing."""
    def behind(a, b):
        if a[4] != b[4]:
            return 1 if a[4] else 2
        for i in range(a[2]):
            for j in range(a[3]):
                x, y = a[0] - i, a[1] - j
                if x <= b[0] and y <= b[1]:
                    return 1
                if x >= b[0] - b[2] + 1 and y >= b[1] - b[3] + 1:
                    return 2
        return 0
    after, count = [[] for _ in things], [0] * len(things)
    for i, a in enumerate(things):
        for j in range(i + 1, len(things)):
            b = things[j]
            if abs(a[0] - b[0]) <= 6 and abs(a[1] - b[1]) <= 6:
                order = behind(a, b)
                if order:
                    first, second = (i, j) if order == 1 else (j, i)
                    after[first].append(second)
                    count[second] += 1
    queue = [i for i, n in enumerate(count) if n == 0]
    for i in queue:
        for j in after[i]:
            count[j] -= 1
            if count[j] == 0:
                queue.append(j)
    if len(queue) < len(things):
        print(f"{len(things) - len(queue)} things stand in each other's way", file=sys.stderr)
    return [things[i] for i in queue] + [thing for i, thing in enumerate(things) if i not in queue]


def main():
    out = pathlib.Path(sys.argv[1]).resolve()
    staging = pathlib.Path(sys.argv[2]) if len(sys.argv) > 2 else pathlib.Path(tempfile.mkdtemp())
    for module in (rooms, furniture, people):
        module.stage(staging)
    named = {piece.name: piece for piece in FURNITURE}
    club = Club(staging)
    drawn = club.draw([(named[name], x, y, direction) for name, x, y, direction in FURNISHED], WALKING)
    levels = " ".join(f"{i * 2 // 3 / 255:.3f}" for i in range(255)) + " 1"       # half-transparent pixels of furniture lose a third
    thin = f'<filter id="thin" filterUnits="userSpaceOnUse" x="-300" y="-300" width="600" height="400" color-interpolation-filters="sRGB"><feComponentTransfer><feFuncA type="table" tableValues="{levels}"/></feComponentTransfer></filter>'
    scene = staging / "preview.svg"
    left, top, width, height = -30 * SIZE - 60, -165, 60 * SIZE + 120, 30 * SIZE + 210
    scene.write_text(f'<svg xmlns="http://www.w3.org/2000/svg" width="{width}" height="{height}" viewBox="{left} {top} {width} {height}"><defs>{thin}<radialGradient id="sky"><stop offset="0" stop-color="#3a2160"/><stop offset="1" stop-color="#150a26"/></radialGradient></defs><rect x="{left}" y="{top}" width="{width}" height="{height}" fill="url(#sky)"/>{drawn}</svg>', encoding="utf8")
    subprocess.run(["rsvg-convert", "--unlimited", "-z", "2", str(scene), "-o", str(out)], check=True)


if __name__ == "__main__":
    main()

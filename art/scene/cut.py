#!/usr/bin/env python3
"""Names the people and pieces of furniture that are cut off at the edge of their picture.

    art/scene/cut.py APP      the folder into which tools/artpack has packed the art

For whoever adds a look or a piece: pictures are made as large as the drawing says it is, and this tells where it is wrong.
"""
import json
import pathlib
import struct
import sys
import zlib


def pictures(path):
    """A pack's pictures with their size and pixels, and its byte tables."""
    with path.open("rb") as file:
        index = json.loads(file.read(int.from_bytes(file.read(12)[8:], "little")))
        blobs = file.read()
    for entry in index["entries"]:
        if "offset" in entry:
            yield entry, zlib.decompress(blobs[entry["offset"]:entry["offset"] + entry["packed"]])


def cut(pixels, stride, x0, y0, x1, y1):
    """Whether a rectangle of a picture has solid pixels along its edge."""
    alpha = lambda x, y: pixels[(y * stride + x) * 4 + 3]
    return max([alpha(x, y) for x in range(x0, x1) for y in (y0, y1 - 1)] + [alpha(x, y) for y in range(y0, y1) for x in (x0, x1 - 1)]) > 100


def main():
    app, found = pathlib.Path(sys.argv[1]), False
    for path in sorted(app.glob("res/npc/*.pack")) + sorted(app.glob("res/actor/*.pack")) + sorted(app.glob("res/furniture_new/*/*.pack")):
        if path.parent.name in ("wal", "doo"):
            continue
        entries = {entry["name"]: (entry, data) for entry, data in pictures(path)}
        for name, (entry, pixels) in entries.items():
            if entry["kind"] != "picture" or "_mask" in name:
                continue
            frames = [(0, 0, entry["width"], entry["height"])]
            if f"{name}con" in entries:
                table = entries[f"{name}con"][1]
                rows = {struct.unpack_from("<4i", table, 32 + 32 * i) for i in range((len(table) - 16) // 32)}
                frames = [(2 * left, 2 * top, 2 * (left + width), 2 * (top + height)) for width, height, left, top in rows]
            if any(cut(pixels, entry["width"], *frame) for frame in frames):
                print(f"{path.relative_to(app)}: {name} is cut off")
                found = True
    return found


if __name__ == "__main__":
    sys.exit(main())

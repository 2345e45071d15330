#!/usr/bin/env python3
"""Puts staged pictures and skins on one sheet, to look at them side by side at real size.

    art/sheet.py STAGING PATTERN... > STAGING/sheet.svg      patterns as in png.common.* or icon/item or club_
    rsvg-convert STAGING/sheet.svg -o sheet.png

Skins show their last frame, buttons their first; texts show their names, empty places a dashed line.
"""
import fnmatch
import json
import pathlib
import re
import sys


def picture(path, staging):
    """A picture's box and drawing."""
    w, h = map(float, re.search(r'width="([\d.]+)" height="([\d.]+)"', path.read_text(encoding="utf8")[:400]).groups())
    return (0, 0, w, h), f'<image width="{w}" height="{h}" href="{path.relative_to(staging)}"/>'


def symbol(name, pack, staging):
    folder = pack if (pack / f"{name}.svg").exists() or (pack / f"{name}.clip.json").exists() else next((p.parent for p in staging.rglob(f"{name}.*")), pack)
    if (folder / f"{name}.svg").exists():
        return picture(folder / f"{name}.svg", staging)
    if not (folder / f"{name}.clip.json").exists():
        return (0, 0, 0, 0), ""
    clip = json.loads((folder / f"{name}.clip.json").read_text(encoding="utf8"))
    boxes, out, frames = [], [], clip.get("frames", 1)
    shown = 1 if frames == 8 else frames
    for child in clip["children"]:
        if not child.get("visible", True) or not child.get("first", 1) <= shown <= (child.get("last", 0) or frames):
            continue
        x, y, w, h = child.get("x", 0), child.get("y", 0), child.get("width", 0), child.get("height", 0)
        if child.get("area"):
            box, drawing = (0, 0, w, h), f'<rect width="{w}" height="{h}" fill="none" stroke="#7fe" stroke-dasharray="3"/>'
        elif child.get("text"):
            anchor, tx = {"left": ("start", 2), "center": ("middle", w / 2), "right": ("end", w - 2)}[child.get("align", "left")]
            box = (0, 0, w, h)
            drawing = f'<rect width="{w}" height="{h}" fill="none" stroke="#fff" opacity=".2"/><text x="{tx}" y="{child["size"]}" text-anchor="{anchor}" font-family="sans-serif" font-size="{child["size"]}" fill="#{child["colour"]:06x}">{child["name"][6:] or "…"}</text>'
        else:
            box, drawing = symbol(child["symbol"], folder, staging)
        boxes.append((x + box[0], y + box[1], x + box[2], y + box[3]))
        out.append(f'<g transform="translate({x} {y})">{drawing}</g>')
    return tuple(f(b[i] for b in boxes) for i, f in enumerate((min, min, max, max))) if boxes else (0, 0, 0, 0), "".join(out)


def main():
    staging, patterns = pathlib.Path(sys.argv[1]), sys.argv[2:]
    width, x, y, row, out = 1240, 8, 8, 0, []
    for path in sorted([*staging.rglob("*.svg"), *staging.rglob("*.clip.json")]):
        name = path.name.removesuffix(".svg").removesuffix(".clip.json")
        if not any(fnmatch.fnmatch(str(path.relative_to(staging)), f"*{pattern}*") for pattern in patterns) or ("." in name and not name.startswith("png.") and path.suffix == ".json") or name.startswith("art."):
            continue
        (left, top, right, bottom), drawing = symbol(name, path.parent, staging)
        w, h, label = right - left, bottom - top, name.removeprefix("png.")
        cell = max(w, len(label) * 4.6)
        if x + cell > width and x > 8:
            x, y, row = 8, y + row + 20, 0
        out.append(f'<g transform="translate({x - left} {y - top})">{drawing}</g><text x="{x}" y="{y + h + 9}" font-size="8" fill="#b9a3d6" font-family="sans-serif">{label}</text>')
        x, row = x + cell + 10, max(row, h)
    print(f'<svg xmlns="http://www.w3.org/2000/svg" width="{width}" height="{y + row + 20}"><rect width="100%" height="100%" fill="#2b1745"/>{"".join(out)}</svg>')


if __name__ == "__main__":
    main()

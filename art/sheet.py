#!/usr/bin/env python3
"""Puts staged pictures on one sheet, to look at them side by side at real size.

    art/sheet.py STAGING PATTERN... > sheet.svg      patterns as in png.common.* or *icon/item/*
    rsvg-convert sheet.svg -o sheet.png              the sheet must lie in the staging folder
"""
import fnmatch
import pathlib
import re
import sys


def main():
    staging, patterns = pathlib.Path(sys.argv[1]), sys.argv[2:]
    width, x, y, row, out = 1240, 8, 8, 0, []
    for path in sorted(staging.rglob("*.svg")):
        name = str(path.relative_to(staging))
        if not any(fnmatch.fnmatch(name, f"*{pattern}*.svg") for pattern in patterns):
            continue
        w, h = map(float, re.search(r'width="([\d.]+)" height="([\d.]+)"', path.read_text(encoding="utf8")[:400]).groups())
        label = path.stem.removeprefix("png.")
        cell = max(w, len(label) * 4.6)
        if x + cell > width and x > 8:
            x, y, row = 8, y + row + 20, 0
        out.append(f'<image x="{x}" y="{y}" width="{w}" height="{h}" href="{name}"/><text x="{x}" y="{y + h + 9}" font-size="8" fill="#b9a3d6" font-family="sans-serif">{label}</text>')
        x, row = x + cell + 10, max(row, h)
    height = y + row + 20
    print(f'<svg xmlns="http://www.w3.org/2000/svg" width="{width}" height="{height}"><rect width="100%" height="100%" fill="#2b1745"/>{"".join(out)}</svg>')


if __name__ == "__main__":
    main()

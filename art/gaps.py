#!/usr/bin/env python3
"""Names the pictures that are asked for and stand in no pack.

    art/gaps.py SOURCE APP REPORT

Layouts, tables and code (below SOURCE) ask by writing a name: "png.group.name" for a symbol, "res/….png" for a file,
"res/ui/…" for a pack. Each such name that is missing in the application folder APP is printed with its first place, and
fails the run. art/asked.txt lists what is to be drawn whether or not anything asks yet; of these only the count is
printed, and REPORT gets their names.
"""
import json
import pathlib
import re
import sys

NAME = re.compile(r'(?<![\w./])(png(?:\.[\w$-]+){2,}|res/[\w/.-]+\.(?:png|jpg)|res/(?:ui|mui|effect)/\w+)(?=["\'<,;|\s]|$)')


def held(app):
    """The symbols of all packs, and the files, each under the name the game uses."""
    names = set()
    for path in app.rglob("*"):
        if path.suffix == ".pack":
            with path.open("rb") as file:
                head = file.read(12)
                index = json.loads(file.read(int.from_bytes(head[8:12], "little")))
            names.update(entry["name"] for entry in index["entries"])
            names.add(str(path.relative_to(app).with_suffix("")))
        elif path.is_file():
            names.add(str(path.relative_to(app)))
    return names


def asked(source):
    """Every name that is written down somewhere, with its first place."""
    places = {}
    files = [path for path in sorted((source / "src").rglob("*")) if path.suffix in (".xml", ".h", ".cpp") and not path.stem.endswith("_test")]
    files += [path for path in sorted((source / "sandbox").rglob("*")) if path.is_file()]
    for path in files:
        text = path.read_text(encoding="utf8", errors="ignore")
        if "png" not in text and "res/" not in text:
            continue
        for number, line in enumerate(text.splitlines(), 1):
            if path.suffix in (".h", ".cpp"):
                line = " ".join(re.findall(r'"([^" ]*)"', line.split("// ")[0]))  # whole literals only
            for name in NAME.findall(line):
                places.setdefault(name, f"{path.relative_to(source)}:{number}")
    return places


def main():
    source, app, report = map(pathlib.Path, sys.argv[1:])
    there = held(app)
    listed = [line for line in (source / "art/asked.txt").read_text(encoding="utf8").splitlines() if line and line[0] != "#"]
    missing = [name for name in listed if name not in there]
    report.write_text("".join(f"{name}\n" for name in missing), encoding="utf8")
    if missing:
        print(f"{len(missing)} of {len(listed)} listed pictures are still to be drawn, see {report}")
    gaps = {name: place for name, place in asked(source).items() if name not in there}
    for name, place in gaps.items():
        print(f"{place}: no pack holds {name}", file=sys.stderr)
    return 1 if gaps else 0


if __name__ == "__main__":
    sys.exit(main())

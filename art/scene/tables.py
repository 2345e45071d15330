#!/usr/bin/env python3
"""Says what the game's tables need to know of the art: every decoration and every figure, as JSON.

    art/scene/tables.py > art.json
"""
import json
import pathlib
import sys

HERE = pathlib.Path(__file__).resolve().parent
sys.path[:0] = [str(HERE.parent), str(HERE.parent / "ui"), str(HERE)]

from bars import tile          # noqa: E402
from catalogue import FURNITURE          # noqa: E402
from furniture import model          # noqa: E402
from people import PEOPLE          # noqa: E402
from rooms import COVERINGS          # noqa: E402


def decoration(piece):
    """A piece's row, with its height in units where it has one."""
    solid = piece in FURNITURE and piece.build[0] is not tile
    return {**piece.row(), **({"tall": round(max(part.bounds[5] for part in model(piece).parts))} if solid else {})}


def tables():
    return {"decorations": sorted(map(decoration, FURNITURE + COVERINGS), key=lambda row: row["id"]),
            "figures": sorted((person.row() for person in PEOPLE), key=lambda row: row["npc"])}


if __name__ == "__main__":
    sys.dont_write_bytecode = True
    print(json.dumps(tables(), ensure_ascii=False, indent=1))

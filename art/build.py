#!/usr/bin/env python3
"""Writes all art into a staging folder, from which tools/artpack renders and packs it.

    art/build.py STAGING

Every module of art/ui and art/scene that has a function stage(folder) takes part. What it writes as
NAME.pack/SYMBOL.svg becomes the picture SYMBOL of the pack NAME.pack; a loose .svg becomes a .png of the same path.
"""
import importlib
import inspect
import pathlib
import shutil
import sys

HERE = pathlib.Path(__file__).resolve().parent


def modules():
    for path in sorted(HERE.glob("ui/*.py")) + sorted(HERE.glob("scene/*.py")):
        module = importlib.import_module(path.stem)
        if pathlib.Path(module.__file__) != path:
            sys.exit(f"{path}: {module.__file__} has the same name")
        if "stage" in vars(module) and list(inspect.signature(module.stage).parameters) == ["folder"]:
            yield module


def main():
    staging = pathlib.Path(sys.argv[1])
    shutil.rmtree(staging, ignore_errors=True)
    staging.mkdir(parents=True)
    sys.dont_write_bytecode = True
    sys.path[:0] = [str(HERE), str(HERE / "ui"), str(HERE / "scene")]
    for module in modules():
        module.stage(staging)


if __name__ == "__main__":
    main()

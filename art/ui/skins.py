"""Skins: screens and marks made of named children, which the game finds and fills. Written as

    "club_x": [drawn(panel(300, 200)), words("label_name", 20, 20, 120), press("btn_queding", 100, 150, 90, 36, PINK, "确 定")]

from back to front, x and y from the skin's origin. put_skins() turns them into a pack's pictures and clips.
"""
import hashlib

from kit import at, button, grey, picture, put, text


def drawn(svg, x=0, y=0, name="", **more):
    """A picture."""
    return {"draw": svg, "x": x, "y": y, "name": name, **more}


def words(name, x, y, w, size=14, colour="#ffffff", align="left", lines=1, value="", **more):
    """A text that the game fills in; `lines` high."""
    return {"name": name, "x": x, "y": y, "width": w, "height": round(size * 1.5 * lines + 4), "text": True, "size": size, "colour": int(colour[1:], 16), "align": align, "value": value, **more}


def field(name, x, y, w, size=14, lines=1, colour="#3a1a4a"):
    """A text that the player writes."""
    return words(name, x, y, w, size, colour, lines=lines, input=True)


def place(name, x, y, w, h):
    """An empty rectangle, in whose place the game puts something."""
    return {"name": name, "x": x, "y": y, "width": w, "height": h, "area": True}


def group(name, x, y, *parts, **more):
    return {"name": name, "x": x, "y": y, "parts": list(parts), **more}


def tipped(what, x, y, name):
    """A picture with a tip. A bare picture is never told of the pointer."""
    return group(name, x, y, drawn(what))


def looks(name, x, y, *pictures):
    """A clip that shows one of several pictures."""
    return group(name, x, y, *(drawn(one, first=i, last=i) for i, one in enumerate(pictures, 1)), frames=len(pictures))


def states(name, x, y, up, pressed, disabled, chosen):
    """The eight looks of a button: up, over, pressed, disabled, then the same four while chosen."""
    return looks(name, x, y, up, up, pressed, disabled, chosen, chosen, chosen, disabled)


def press(name, x, y, w, h, colour, caption="", sign="", size=None, chosen=None):
    """A button with its word or sign; with a colour for `chosen`, one that stays pressed."""
    size = size or min(20, h * .46)
    def face(c, pressed):
        shift = 3 if pressed else 0
        return picture(w, h, button(w, h, c, pressed), at(w / 2, h / 2 - 2 + shift, sign + (text(0, size * .36, caption, size) if caption else "")))
    return states(name, x, y, face(colour, False), face(colour, True), picture(w, h, grey(button(w, h, colour), at(w / 2, h / 2 - 2, sign + (text(0, size * .36, caption, size) if caption else "")))), face(chosen or colour, bool(chosen)))


def touch(name, x, y, size, sign):
    """A sign alone that can be tapped."""
    up, pressed = (picture(size, size, at(size / 2, size / 2, sign, scale=size / k)) for k in (106, 122))
    return states(name, x, y, up, pressed, picture(size, size, grey(at(size / 2, size / 2, sign, scale=size / 106))), up)


def put_skins(folder, pack, skins, pictures=None):
    """Writes skins, and plain pictures beside them, into a pack."""
    symbols = dict(pictures or {})

    def clip(symbol, parts, frames=1):
        children = []
        for i, part in enumerate(parts):
            child = {key: value for key, value in part.items() if key not in ("draw", "parts", "frames") and value != ""}
            if "draw" in part:
                child["symbol"] = "art." + hashlib.md5(part["draw"].encode()).hexdigest()[:10]
                symbols[child["symbol"]] = part["draw"]
            elif "parts" in part:
                child["symbol"] = f"{symbol}.{part.get('name') or i}"
                clip(child["symbol"], part["parts"], part.get("frames", 1))
            children.append(child)
        symbols[symbol] = {"frames": frames, "children": children}

    for name, parts in skins.items():
        if isinstance(parts, dict):    # a clip of several frames, as looks() or group() gives
            clip(name, parts["parts"], parts.get("frames", 1))
        else:
            clip(name, parts)
    put(folder, pack, symbols)

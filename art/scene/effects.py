"""Light and glitter that the game lays over the club. Every effect is a clip in a pack of the same name."""
from kit import WHITE, at, disc, picture, put


def beam(width, soft):
    """A spotlight that shines upwards from (0, 0); white, since the game colours it."""
    fade = '<linearGradient id="fade" x1="0" y1="1" x2="0" y2="0"><stop offset="0" stop-color="#fff" stop-opacity=".8"/><stop offset="1" stop-color="#fff" stop-opacity="0"/></linearGradient>'
    cone = lambda w: f'<path d="M-3 0 L{-w} -170 H{w} L3 0Z" fill="url(#fade)" opacity="{soft}"/>'
    return picture(120, 180, fade, at(60, 174, cone(width), cone(width * .6), disc(0, 0, 4.5, WHITE), disc(0, 0, 6, WHITE, extra='opacity=".4"')))


def halo():
    return picture(280, 140, "".join(disc(140, 70, 138 * k, WHITE, extra='opacity=".07"', ry=68 * k) for k in (1, .8, .6, .4)))


# For each effect the looks it can take, the frames it has, and where its pictures stand.
EFFECTS = {
    "eff_010001": ([beam(26, .7), beam(40, .55), beam(54, .45)], 3, (-60, -174)),
    "eff_020001": ([halo()], 16, (0, 0)),
}


def stage(folder):
    for name, (looks, frames, (x, y)) in EFFECTS.items():
        pictures = {f"{name}_{i}": look for i, look in enumerate(looks, 1)}
        several = len(looks) > 1
        children = [{"symbol": symbol, "x": x, "y": y, "first": i if several else 1, "last": i if several else frames} for i, symbol in enumerate(pictures, 1)]
        put(folder, f"res/effect/{name}", {**pictures, name: {"frames": frames, "children": children}})

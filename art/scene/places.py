"""Where the game puts the people who use a piece: pixels from the piece's point, and the direction in which they look.

The figures are part of the game's rules, so furniture is built around them. PLACES holds for (kind, sub-kind) a list of
places for each direction of the piece. Direction 0 looks along x (to the lower right), 1 along y, 2 and 3 the other way.
"""
_TWO = [[(2, 8, 3), (0, -68, -42)], [(3, -10, 5), (1, 67, -32)]]
_BOOTH = [[(0, -25, -20), (0, 5, -35), (1, 64, -30)], [(1, 34, -18), (1, 0, -33), (0, -60, -30)],
          [(2, 22, 3), (2, 52, -12), (1, 40, -44)], [(3, -22, 3), (3, -52, -12), (0, -40, -44)]]

PLACES = {
    (1, 2): [[(0, 0, -30)]],
    (2, 2): [[(0, -30, -38)], [(1, 30, -42)]],
    (3, 1): [[(0, -30, -15)], [(1, 30, -15)]],
    (4, 2): _TWO,
    (4, 3): _BOOTH,
    (4, 4): [places[:2] for places in _BOOTH],
}
HIDDEN = {(2, 2), (3, 1), (4, 2), (4, 3), (4, 4)}       # where the piece covers a part of the person
HEIGHT = {(1, 2): 15, (2, 2): 10}                       # of the ground on which they stand
CUSHION = 17                                            # of what they sit on
TUCK = .3               # of a tile: how far before their place people sit who turn their back to the viewer


def places(kind, direction, depth):
    """The places in a piece so deep: at a counter behind its middle, however long it is."""
    along = 15 * (depth - 1) if kind == (3, 1) else 0
    return [(looks, x + (-along if direction % 2 else along), y - along // 2) for looks, x, y in PLACES[kind][direction]]


def spots(kind, direction, width, depth):
    """Where the bodies are: points of the turned footprint, x and y in tiles, and z."""
    turned = (depth, width) if direction % 2 else (width, depth)
    z, seated = HEIGHT.get(kind, 0), kind[0] == 4
    for looks, px, py in places(kind, direction, depth):
        across, down = px / 30, (py + z) / 15
        x, y = turned[0] - .5 + (down + across) / 2, turned[1] - .5 + (down - across) / 2
        x, y = x - (TUCK if seated and looks == 2 else 0), y - (TUCK if seated and looks == 3 else 0)
        yield min(max(x, .3), turned[0] - .3), min(max(y, .3), turned[1] - .3), CUSHION if seated else z

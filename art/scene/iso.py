"""Models things in isometric space and draws them from each of the four directions.

A Model is put together once, in tiles for x and y and in design units for z, as it stands in direction 0: x runs to its
front, the side that faces the lower right of the screen, and y runs from the far end towards the viewer. Turning a piece
reflects it (direction 1 swaps x and y, 2 looks back along x, 3 does both), so that the far end stays far and a seat's
wing never stands in the viewer's way. Light, order of drawing, outline and picture size follow from the solids.

All drawing is relative to the middle of the front corner tile, the point by which the game places a piece.
"""
import math
import re

from kit import WHITE, disc, down, neon, picture, shape, trace
from look import INK, pt, shade

RISE = 36.7            # design units in z that are as long as a tile
SHADE = "#0c0418"
TOP, LEFT, RIGHT = 1.2, .95, .68   # how much light falls on surfaces that look up, to the lower left, to the lower right


def path(points):
    return "M" + " L".join(f"{x:.1f} {y:.1f}" for x, y in points) + "Z"


def hull(points):
    """The outline of a cloud of points."""
    points = sorted(set((round(x, 2), round(y, 2)) for x, y in points))
    def half(points):
        line = []
        for p in points:
            while len(line) > 1 and (line[-1][0] - line[-2][0]) * (p[1] - line[-2][1]) <= (line[-1][1] - line[-2][1]) * (p[0] - line[-2][0]):
                line.pop()
            line.append(p)
        return line[:-1]
    return half(points) + half(points[::-1])


def across(colour, lit=1.0):
    """Something round, lit from the left."""
    stops = ((0, 1.02), (.25, 1.2), (.6, .9), (1, .6))
    name = f"across{colour[1:]}{round(lit * 100)}"
    return f"url(#{name})", f'<linearGradient id="{name}">' + "".join(f'<stop offset="{at}" stop-color="{shade(colour, k * lit)}"/>' for at, k in stops) + "</linearGradient>"


class View:
    """A footprint of width x depth tiles seen in one direction."""

    def __init__(self, direction, width, depth):
        self.direction, self.width, self.depth = direction, width, depth
        end = self.place(0 if direction >= 2 else width, depth)
        self.origin = pt(end[0] - .5, end[1] - .5)

    def place(self, x, y):
        x = self.width - x if self.direction >= 2 else x
        return (y, x) if self.direction % 2 else (x, y)

    def point(self, x, y, z=0):
        a, b = pt(*self.place(x, y), z)
        return a - self.origin[0], b - self.origin[1]

    def side(self, name):
        """Which way a side of the model looks: x, y, or nothing when it is turned away."""
        back = self.direction >= 2
        if name == "side":
            return "x" if self.direction % 2 else "y"
        if name in ("front", "back") and back == (name == "back"):
            return "y" if self.direction % 2 else "x"
        return None


class Part:
    """Something that fills a box of space: (x0, y0, z0, x1, y1, z1) in the model's own terms."""

    def __init__(self, *bounds):
        self.bounds, self.marks, self.soft = bounds, [], 0

    def seen(self, view):
        """The same box as the view turns it."""
        x0, y0, z0, x1, y1, z1 = self.bounds
        (a0, b0), (a1, b1) = view.place(x0, y0), view.place(x1, y1)
        return min(a0, a1), min(b0, b1), z0, max(a0, a1), max(b0, b1), z1

    def corners(self, view):
        x0, y0, z0, x1, y1, z1 = self.bounds
        return [view.point(x, y, z) for x in (x0, x1) for y in (y0, y1) for z in (z0, z1)]

    def extent(self, view):
        points, rim = self.corners(view), (6 if self.marks else 3) + self.soft / 2
        return min(p[0] for p in points) - rim, min(p[1] for p in points) - rim, max(p[0] for p in points) + rim, max(p[1] for p in points) + rim

    def outline(self, view):
        return path(hull(self.corners(view)))

    def silhouette(self, view):
        """In black, what is hidden behind it."""
        return f'<path d="{self.outline(view)}" stroke="#000" stroke-width="2"/>'

    # What is painted or mounted on a side. "along" and "up" are shares of the side's length and height.

    def _on(self, side, along, up):
        x0, y0, z0, x1, y1, z1 = self.bounds
        if side == "top":
            return x0 + (x1 - x0) * up, y0 + (y1 - y0) * along, z1
        if side == "side":
            return x0 + (x1 - x0) * along, y1, z0 + (z1 - z0) * up
        return (x1 if side == "front" else x0), y0 + (y1 - y0) * along, z0 + (z1 - z0) * up

    def mark(self, side, drawing, along=.5, up=.5):
        """A drawing around the origin, laid onto a side."""
        self.marks.append((side, lambda view, matrix: f'<g transform="matrix({matrix})">{drawing}</g>', along, up))
        return self

    def tube(self, side, points, colour, width=2.2):
        """A neon tube along points of a side, each (along, up)."""
        def draw(view, matrix):
            line = [view.point(*self._on(side, *p)) for p in points]
            return neon("M" + " L".join(f"{x:.1f} {y:.1f}" for x, y in line), colour, width)
        self.marks.append((side, draw, 0, 0))
        return self

    def marked(self, view):
        text = ""
        for side, draw, along, up in self.marks:
            looks = "top" if side == "top" else view.side(side)
            if looks:
                x, y = view.point(*self._on(side, along, up))
                if looks == "top":
                    (ox, oy), (ax, ay), (bx, by) = view.point(0, 0), view.point(1, 0), view.point(0, 1)
                    turn = f"{(ax - ox) / 30:g} {(ay - oy) / 30:g} {(bx - ox) / 30:g} {(by - oy) / 30:g}"
                else:
                    turn = "1 -.5 0 1" if looks == "x" else "1 .5 0 1"
                text += draw(view, f"{turn} {x:.1f} {y:.1f}")
        return text


class Prism(Part):
    """A profile in x and z, drawn out along y. Convex."""

    def __init__(self, profile, y0, y1, colour, soft=0, top=None, line=1.4):
        xs, zs = [p[0] for p in profile], [p[1] for p in profile]
        super().__init__(min(xs), y0, min(zs), max(xs), y1, max(zs))
        self.profile, self.colour, self.soft, self.top, self.line = profile, colour, soft, top or colour, line

    def faces(self, view):
        """The faces that can be seen: their points on the screen, the light on them, and how far they look up."""
        x0, y0, z0, x1, y1, z1 = self.bounds
        ring = self.profile
        solids = [[(x, y, z) for x, z in ring] for y in (y0, y1)]
        for (ax, az), (bx, bz) in zip(ring, ring[1:] + ring[:1]):
            solids.append([(ax, y0, az), (bx, y0, bz), (bx, y1, bz), (ax, y1, az)])
        middle = [sum(p[i] for p in solids[0] + solids[1]) / (2 * len(ring)) for i in range(3)]
        middle = (*view.place(*middle[:2]), middle[2] / RISE)
        for solid in solids:
            turned = [(*view.place(x, y), z / RISE) for x, y, z in solid]
            a, b, c = turned[:3]
            u, v = [b[i] - a[i] for i in range(3)], [c[i] - b[i] for i in range(3)]
            n = [u[1] * v[2] - u[2] * v[1], u[2] * v[0] - u[0] * v[2], u[0] * v[1] - u[1] * v[0]]
            length = math.sqrt(sum(k * k for k in n)) or 1
            if sum(n[i] * (a[i] - middle[i]) for i in range(3)) < 0:
                length = -length
            n = [k / length for k in n]
            if n[0] + n[1] + .816 * n[2] > .001:
                light = n[0] ** 2 * (RIGHT if n[0] > 0 else 1.05) + n[1] ** 2 * (LEFT if n[1] > 0 else .8) + n[2] ** 2 * (TOP if n[2] > 0 else .5)
                yield [view.point(*p) for p in solid], light, n[2]

    def corners(self, view):
        return [view.point(x, y, z) for x, z in self.profile for y in self.bounds[1::3]]

    def paint(self, view):
        faces = sorted(self.faces(view), key=lambda face: face[2])
        soft = self.soft
        text = shape(self.outline(view), INK, self.line * 2 + soft)
        edges = {}
        for points, light, rise in faces:
            up = rise > .45
            colour = self.top if rise > .97 else self.colour
            fill = down(shade(colour, light * 1.05), shade(colour, light * (1 if up else .9)))
            text += shape(path(points), fill, soft or .4, fill if soft else shade(colour, light * .8))
            for a, b in zip(points, points[1:] + points[:1]):
                key = tuple(sorted((tuple(round(k, 1) for k in a), tuple(round(k, 1) for k in b))))
                edges.setdefault(key, []).append(up)
        for (a, b), ups in edges.items():
            if sorted(ups) == [False, True]:
                text += trace(f"M{a[0]:.1f} {a[1]:.1f} L{b[0]:.1f} {b[1]:.1f}", shade(self.top, 1.5), 1.1 + soft * .2, 'opacity=".75"')
        return text + self.marked(view)


class Post(Part):
    """Something round that stands upright: r tiles wide at the foot, r2 at the top."""

    def __init__(self, x, y, z, r, h, colour, r2=None, top=None, line=1.4):
        r2 = r if r2 is None else r2
        wide = max(r, r2)
        super().__init__(x - wide, y - wide, z, x + wide, y + wide, z + h)
        self.at, self.r, self.r2, self.colour, self.top, self.line = (x, y), r, r2, colour, top or colour, line

    def outline(self, view):
        (x, y), (_, head) = view.point(*self.at, self.bounds[2]), view.point(*self.at, self.bounds[5])
        a, b = self.r * 42.4, self.r2 * 42.4
        return f"M{x - b:.1f} {head:.1f} L{x - a:.1f} {y:.1f} A{a:.1f} {a / 2:.1f} 0 0 0 {x + a:.1f} {y:.1f} L{x + b:.1f} {head:.1f} A{b:.1f} {b / 2:.1f} 0 0 0 {x - b:.1f} {head:.1f}Z"

    def paint(self, view):
        x, y = view.point(*self.at, self.bounds[5])
        b = self.r2 * 42.4
        fill, defined = across(self.colour)
        text = defined + shape(self.outline(view), INK, self.line * 2) + shape(self.outline(view), fill, 0)
        if b > .5:
            text += disc(x, y, b, down(shade(self.top, 1.12), shade(self.top, 1.28)), .5, shade(self.top, .8), ry=b / 2)
            text += trace(f"M{x - b:.1f} {y:.1f} A{b:.1f} {b / 2:.1f} 0 0 0 {x + b * .5:.1f} {y + b * .433:.1f}", shade(self.top, 1.5), 1.1, 'opacity=".8"')
        return text + self.marked(view)


class Ball(Part):
    """A round body of r design units with its middle at z."""

    def __init__(self, x, y, z, r, colour, shine=.6):
        t = r / 42.4
        super().__init__(x - t, y - t, z - r, x + t, y + t, z + r)
        self.at, self.r, self.colour, self.shine = (x, y, z), r, colour, shine

    def outline(self, view):
        x, y = view.point(*self.at)
        return f"M{x - self.r:.1f} {y:.1f} a{self.r} {self.r} 0 0 0 {2 * self.r} 0 a{self.r} {self.r} 0 0 0 {-2 * self.r} 0Z"

    def paint(self, view):
        x, y = view.point(*self.at)
        r, c = self.r, self.colour
        return (disc(x, y, r, down(shade(c, 1.2), shade(c, .62)), 1.4) + disc(x - r * .1, y - r * .14, r * .78, shade(c, 1.12), extra='opacity=".45"')
                + disc(x - r * .36, y - r * .42, r * .26, WHITE, extra=f'opacity="{self.shine}"', ry=r * .18) + self.marked(view))


class Sprite(Part):
    """A drawing that always faces the viewer, around the point on which it stands. room is left, top, right, bottom of it."""

    def __init__(self, x, y, z, drawing, room, thick=.12):
        super().__init__(x - thick, y - thick, z, x + thick, y + thick, z - room[1])
        self.at, self.drawing, self.room = (x, y, z), drawing, room

    def silhouette(self, view):
        return f'<g filter="url(#silhouette)">{self.paint(view)}</g>'

    def extent(self, view):
        x, y = view.point(*self.at)
        return x + self.room[0], y + self.room[1], x + self.room[2], y + self.room[3]

    def paint(self, view):
        x, y = view.point(*self.at)
        drawing = self.drawing(view) if callable(self.drawing) else self.drawing
        return f'<g transform="translate({x:.1f} {y:.1f})">{drawing}</g>'


def behind(a, b):
    """Of two boxes as seen: -1 when a is to be drawn before b, 1 when after it, 0 when it does not matter."""
    def spans(box):
        x0, y0, z0, x1, y1, z1 = box
        return (x0 - y1, x1 - y0), (x0 - z1 / 30, x1 - z0 / 30), (y0 - z1 / 30, y1 - z0 / 30)
    if any(p[1] <= q[0] + .002 or q[1] <= p[0] + .002 for p, q in zip(spans(a), spans(b))):
        return 0
    gaps = [(b[i] - a[i + 3], -1) for i in range(3)] + [(a[i] - b[i + 3], 1) for i in range(3)]
    scale = (1, 1, 1 / 30) * 2
    gap, order = max((gap * k, order) for (gap, order), k in zip(gaps, scale))
    return order


class Model:
    """The solids of one piece of furniture on a footprint of width x depth tiles."""

    def __init__(self, width, depth):
        self.width, self.depth, self.parts = width, depth, []

    def add(self, part):
        self.parts.append(part)
        return part

    def box(self, x, y, z, w, d, h, colour, **how):
        """A block whose far corner is at (x, y, z)."""
        return self.add(Prism([(x, z), (x + w, z), (x + w, z + h), (x, z + h)], y, y + d, colour, **how))

    def prism(self, profile, y, d, colour, **how):
        return self.add(Prism(profile, y, y + d, colour, **how))

    def post(self, *args, **how):
        return self.add(Post(*args, **how))

    def ball(self, *args, **how):
        return self.add(Ball(*args, **how))

    def sprite(self, *args, **how):
        return self.add(Sprite(*args, **how))

    def shadow(self, view):
        """What darkens the ground: everything near it, a little larger than it is, and the room this takes."""
        text, points, g = "", [], .07
        for part in self.parts:
            x0, y0, z0, x1, y1, _ = part.bounds
            if z0 < 22 and (x1 - x0) * (y1 - y0) > .03:
                corners = [view.point(x, y) for x, y in ((x0 - g, y0 - g), (x1 + g, y0 - g), (x1 + g, y1 + g), (x0 - g, y1 + g))]
                points += corners
                if isinstance(part, Post):
                    x, y = view.point(*part.at)
                    text += disc(x, y, (x1 - x0 + 2 * g) * 21.2, SHADE, ry=(x1 - x0 + 2 * g) * 10.6)
                else:
                    text += shape(path(corners), SHADE, 3, SHADE)
        if not points:
            return "", []
        return f'<g opacity=".5">{text}</g>', [(min(p[0] for p in points) - 2, min(p[1] for p in points) - 2, max(p[0] for p in points) + 2, max(p[1] for p in points) + 2)]

    def ordered(self, view):
        """The parts from back to front."""
        boxes = [part.seen(view) for part in self.parts]
        before = [set() for _ in boxes]
        for i, a in enumerate(boxes):
            for j in range(i):
                order = behind(a, boxes[j])
                if order:
                    before[j if order < 0 else i].add(i if order < 0 else j)
        left, order = set(range(len(boxes))), []
        while left:
            ready = [i for i in left if not before[i] & left] or [min(left, key=lambda i: (len(before[i] & left), i))]
            order.append(min(ready))
            left.remove(order[-1])
        return [self.parts[i] for i in order]

    def draw(self, direction, only=None, ground=True):
        """The picture in one direction, as SVG around the origin, with its left, top, right and bottom."""
        view = View(direction, self.width, self.depth)
        parts = [part for part in self.ordered(view) if only is None or part in only]
        text, edges = "", [part.extent(view) for part in parts]
        if ground:
            below, room = self.shadow(view)
            text, edges = text + below, edges + room
        text += "".join(part.paint(view) for part in parts)
        return text, (math.floor(min(e[0] for e in edges)), math.floor(min(e[1] for e in edges)), math.ceil(max(e[2] for e in edges)), math.ceil(max(e[3] for e in edges)))

    def in_front(self, direction, spots):
        """The parts that hide a person on one of the spots, and all that is in front of these. A spot is x, y, z as seen."""
        view = View(direction, self.width, self.depth)
        people = [(x - .12, y - .12, z, x + .12, y + .12, z + 84) for x, y, z in spots]
        chosen = []
        for part in self.ordered(view):
            box = part.seen(view)
            orders = [behind(person, box) for person in people]
            if (-1 in orders and 1 not in orders) or any(behind(other.seen(view), box) < 0 for other in chosen):
                chosen.append(part)
        return chosen


def framed(text, edges):
    """A drawing around the origin as a picture of its own size."""
    left, top, right, bottom = edges
    seen = set()
    def once(match):
        new = match[1] not in seen
        seen.add(match[1])
        return match[0] if new else ""
    text = re.sub(r'<linearGradient id="(across\w+)">.*?</linearGradient>', once, text)
    return picture(right - left, bottom - top, f'<g transform="translate({-left} {-top})">{text}</g>')

"""The look that all pictures share: palette, light, outline and the isometric block.

Space is isometric: a tile is 60 x 30 design units, x runs right and down, y left and down, z up. Light comes from the
upper left. Outlines are deep plum, never black. Everything here returns SVG text.
"""
import colorsys

INK = "#2a1038"        # every outline: deep plum, never black
P = dict(night="#1b0f2e", floor="#3b2358", floor2="#472b69", wall="#5a2f7e", wall2="#74409b", pink="#ff4fa3", cyan="#39d5ff",
         gold="#ffc94d", cream="#fff1d6", mint="#5fe0a8", wood="#a8643c", wine="#b3203f", skin="#ffd9b8", skin2="#c98a5e")

def shade(c, f):
    r, g, b = (int(c[i:i + 2], 16) / 255 for i in (1, 3, 5))
    h, l, s = colorsys.rgb_to_hls(r, g, b)
    l = min(1, max(0, l * f))
    violet = 1 if .25 < h < .75 else -1                  # the way round to violet
    h = (h + violet * (.02 if f < 1 else -.01)) % 1      # shadows turn towards violet, lights away from it
    return "#%02x%02x%02x" % tuple(round(v * 255) for v in colorsys.hls_to_rgb(h, l, s))

def pt(x, y, z=0):
    return (x - y) * 30, (x + y) * 15 - z

def poly(points, fill, line=1.2, extra=""):
    return f'<path d="M{" L".join(f"{x:.1f} {y:.1f}" for x, y in points)} Z" fill="{fill}" stroke="{INK}" stroke-width="{line}" stroke-linejoin="round" {extra}/>'

def box(x, y, z, w, d, h, c, line=1.2):
    """A block with its back corner at (x, y, z): lit top, middle left side, dark right side, a thin light along the upper edges."""
    t = [pt(x, y, z + h), pt(x + w, y, z + h), pt(x + w, y + d, z + h), pt(x, y + d, z + h)]
    left = [pt(x, y + d, z + h), pt(x + w, y + d, z + h), pt(x + w, y + d, z), pt(x, y + d, z)]
    right = [pt(x + w, y, z + h), pt(x + w, y + d, z + h), pt(x + w, y + d, z), pt(x + w, y, z)]
    hi = f'<path d="M{t[3][0]:.1f} {t[3][1]:.1f} L{t[2][0]:.1f} {t[2][1]:.1f} L{t[1][0]:.1f} {t[1][1]:.1f}" fill="none" stroke="{shade(c, 1.55)}" stroke-width="1.4" stroke-linecap="round" opacity=".8"/>'
    return poly(left, shade(c, .92), line) + poly(right, shade(c, .66), line) + poly(t, shade(c, 1.22), line) + hi

def shadow(x, y, w, d):
    return poly([pt(x - .06, y - .06), pt(x + w + .12, y - .06), pt(x + w + .12, y + d + .12), pt(x - .06, y + d + .12)], "#0c0418", 0, 'opacity=".35" filter="url(#soft)"')

def grad(c):
    return f'<linearGradient id="{c[1:]}" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="{shade(c, 1.2)}"/><stop offset="1" stop-color="{shade(c, .8)}"/></linearGradient>'

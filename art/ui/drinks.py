"""The drinks of the bar, and everything of the windows in which they are mixed, stocked and upgraded.

Drink n of the list (from 1) is res/wine/<10000 + n>.png, its small picture res/wine/<20000 + n>.png and its festive one
res/wine/dd<10000 + n>.png. All levels of a drink share them.
"""
import signs
from kit import (CREAM, GOLD, INK, MINT, ORANGE, PINK, RED, STEEL, WHITE, WOOD, at, disc, down, grey, halo, icon, knob, lit, loose, panel, picture, put, ray,
                 rect, shade, shape, shine, sparkle, strip, trace)

# A glass: its outline, the room for the drink, and how far up the middle of the drink's surface lies, half as wide as given.
GLASSES = {
    "tumbler": ("M-27 -30 H27 L21 44 H-21Z", "M-24 -16 H24 L19 40 H-19Z", -16, 24),
    "highball": ("M-19 -40 H19 L17 44 H-17Z", "M-17 -28 H17 L14 40 H-14Z", -28, 17),
    "martini": ("M-40 -30 H40 L4 10 V36 H20 V44 H-20 V36 H-4 V10Z", "M-32 -22 H32 L3 8 H-3Z", -22, 32),
    "wine": ("M-21 -40 H21 Q30 2 4 10 V36 H18 V44 H-18 V36 H-4 V10 Q-30 2 -21 -40Z", "M-22 -22 H22 Q22 4 0 7 Q-22 4 -22 -22Z", -22, 22),
    "flute": ("M-13 -46 H13 Q16 6 3 12 V37 H15 V44 H-15 V37 H-3 V12 Q-16 6 -13 -46Z", "M-12 -34 H12 Q13 4 0 9 Q-13 4 -12 -34Z", -34, 12),
    "hurricane": ("M-20 -40 H20 Q14 -16 21 2 Q22 22 5 26 V36 H18 V44 H-18 V36 H-5 V26 Q-22 22 -21 2 Q-14 -16 -20 -40Z", "M-17 -28 H17 Q13 -14 18 2 Q18 20 0 23 Q-18 20 -18 2 Q-13 -14 -17 -28Z", -28, 17),
    "mug": ("M-28 -30 H20 V44 H-28Z", "M-24 -24 H16 V40 H-24Z", -24, 20),
    "coupe": ("M-38 -24 H38 Q36 6 4 10 V36 H20 V44 H-20 V36 H-4 V10 Q-36 6 -38 -24Z", "M-34 -18 H34 Q30 4 0 6 Q-30 4 -34 -18Z", -18, 34),
}


def slice_(x, y, colour, r=15):
    """A slice of fruit on the rim."""
    return at(x, y, disc(0, 0, r, lit(colour), 3) + disc(0, 0, r * .72, shade(colour, 1.3)) + "".join(trace(f"M0 0 V{-r * .66:.1f}", colour, 2) if i is None else at(0, 0, trace(f"M0 0 V{-r * .66:.1f}", colour, 2), turn=60 * i) for i in range(6)))


GARNISH = {
    "lemon": slice_(24, -32, "#ffd84a"), "lime": slice_(24, -32, "#8fd84a"), "orange": slice_(24, -30, ORANGE),
    "melon": shape("M8 -26 A22 22 0 0 1 44 -46 Z", "#ff5a6e", 3) + trace("M9 -23 A24 24 0 0 0 46 -44", INK, 8) + trace("M9 -23 A24 24 0 0 0 46 -44", "#35a56f", 4) + disc(24, -33, 1.8, INK) + disc(33, -39, 1.8, INK),
    "cherry": trace("M10 -26 Q20 -46 34 -48", INK, 5) + trace("M10 -26 Q20 -46 34 -48", "#35a56f", 2.4) + disc(9, -24, 9, lit("#e02a4a"), 3) + shine("M5 -27 L7 -29", 3),
    "olive": trace("M-14 -2 L26 -42", INK, 4.5) + trace("M-14 -2 L26 -42", GOLD, 2) + disc(0, -16, 8, lit("#8fb83a"), 3) + disc(3, -18, 2.4, RED),
    "mint": shape("M4 -30 Q0 -50 16 -50 Q20 -38 4 -30Z M4 -30 Q22 -42 34 -32 Q24 -20 4 -30Z", lit("#3fc06a"), 3),
    "straw": trace("M0 6 L16 -46", INK, 8.5) + trace("M0 6 L16 -46", CREAM, 5) + trace("M6 -14 L8 -20 M11 -30 L13 -36", PINK, 5),
    "umbrella": trace("M-6 0 L-22 -38", INK, 4.5) + trace("M-6 0 L-22 -38", WOOD, 2) + at(-23, -38, shape("M-23 7 Q-18 -14 0 -15 Q18 -14 23 7 Q12 2 7 6 Q0 1 -7 6 Q-12 2 -23 7Z", lit(PINK), 3) + trace("M0 -15 L-7 6 M0 -15 L7 6", WHITE, 1.6), turn=-20),
    "pineapple": shape("M14 -22 L40 -48 L44 -22Z", lit("#ffcf3a"), 3) + shape("M36 -44 L34 -58 L42 -52 L50 -58 L46 -44Z", lit("#3fc06a"), 2.6),
    "strawberry": shape("M14 -40 Q32 -46 38 -34 Q36 -18 22 -14 Q10 -24 14 -40Z", lit("#f03a5a"), 3) + shape("M14 -40 L24 -48 L28 -42 L38 -42 L32 -35 L22 -37Z", lit("#3fc06a"), 2.4) + disc(22, -29, 1.3, CREAM) + disc(29, -28, 1.3, CREAM),
}


def drink(glass, liquid, garnish=(), foam=False, top=None):
    """A full glass. `top` is the colour at its surface, when it changes on the way down."""
    outline, room, level, half = GLASSES[glass]
    back = "".join(GARNISH[name] for name in garnish if name in ("straw", "umbrella"))
    front = "".join(GARNISH[name] for name in garnish if name not in ("straw", "umbrella"))
    handle = trace("M20 -14 H32 Q38 -14 38 -6 V20 Q38 28 30 28 H20", INK, 13) + trace("M20 -14 H32 Q38 -14 38 -6 V20 Q38 28 30 28 H20", "#cfe9f7", 6) if glass == "mug" else ""
    middle = -4 if glass == "mug" else 0
    crown = "".join(disc(x, y, 9, lit("#fff8e6"), 3) for x, y in ((-24, -30), (16, -30), (-14, -36), (8, -36), (-3, -34))) + rect(-26, -31, 44, 10, 5, "#fff8e6") if foam else ""
    ice = "" if glass not in ("tumbler", "highball") else at(-5, level + 14, rect(-8, -8, 15, 15, 3, WHITE, extra='opacity=".45"'), turn=18) + at(7, level + 26, rect(-7, -7, 13, 13, 3, WHITE, extra='opacity=".35"'), turn=-12)
    return (back + handle + shape(outline, "#e6f5ff", 3.5, extra='fill-opacity=".55"') + shape(room, down(top, liquid) if top else down(shade(liquid, 1.15), shade(liquid, .85)), 0)
            + disc(middle, level, half, shade(top or liquid, 1.35), ry=3.5, extra='opacity=".9"') + ice + shape(outline, "none", 3.5) + shine(f"M{-half * .62 + middle:.0f} {level + 7} L{-half * .5 + middle:.0f} {level + (14 if glass in ('martini', 'coupe') else 26)}", 4.5, .75) + crown + front)


DRINKS = [  # name, picture
    ("西瓜汁", drink("tumbler", "#ff4a62", ("straw", "melon"))),
    ("朗姆可乐", drink("highball", "#5a2a1e", ("straw", "lime"))),
    ("柠檬苏打", drink("highball", "#ffe45a", ("straw", "lemon"))),
    ("鲜酿啤酒", drink("mug", "#ffb52e", foam=True)),
    ("薄荷莫吉托", drink("tumbler", "#8fe08a", ("straw", "mint"))),
    ("红葡萄酒", drink("wine", "#a01638")),
    ("草莓玛格丽特", drink("coupe", "#ff6a8e", ("strawberry",))),
    ("龙舌兰日出", drink("hurricane", "#f0353f", ("straw", "orange"), top="#ffc93a")),
    ("蓝色夏威夷", drink("hurricane", "#2aa8ff", ("umbrella", "pineapple"))),
    ("干马提尼", drink("martini", "#d6ecc0", ("olive",))),
    ("黄金香槟", drink("flute", "#ffd25a")),
    ("粉红佳人", drink("martini", "#ff8ac2", ("cherry",))),
    ("热带椰林", drink("wine", "#fff0c9", ("umbrella", "pineapple"))),
    ("长岛冰茶", drink("highball", "#c9701e", ("straw", "lemon"))),
    ("紫色迷情", drink("coupe", "#7a3fd0", ("mint",), top="#d07aff")),
    ("彩虹之夜", drink("hurricane", "#5a3fe0", ("straw", "cherry"), top="#ff5aa8")),
]


def served(size, sign):
    """A drink with everything that rises above its glass."""
    return icon(size, at(-1, 7, sign), size / 109)


def festive(sign, colour=GOLD):
    """Something new, in a wheel of light."""
    beams = "".join(at(0, 0, shape("M0 0 L-9 -80 H9Z", colour, 0, extra='opacity=".3"'), turn=30 * i) for i in range(12))
    return picture(160, 160, at(80, 80, disc(0, 0, 78, halo(colour)), beams, disc(0, 0, 60, halo("#fff0d0")), at(0, 0, sign, scale=1.12),
                                sparkle(-56, -40, 13), sparkle(58, -30, 10), sparkle(50, 48, 14), sparkle(-50, 46, 8)))


def cup(colour):
    """A mixing slot that is now open: a glowing shaker."""
    return festive(shape("M-24 -22 H24 L17 46 H-17Z", lit(colour)) + shape("M-20 -22 Q-20 -42 -8 -42 V-50 H8 V-42 Q20 -42 20 -22Z", lit("#e3e6f5")) + rect(-27, -24, 54, 9, 4, lit("#c9cfe6"), 3) + shine("M-14 -8 L-11 28", 6, .7) + at(2, 14, signs.star(13, CREAM)), colour)


# Barrels: one unit of stock, 40 x 48

def barrel(body, hoop=STEEL):
    return at(20, 23.5, signs.barrel(body, hoop), scale=.5)


EMPTY = barrel("#5d4a7a", "#7d6f9c")


def keg(body, hoop):
    """A barrel lying on its side, 29 x 18."""
    return (shape("M-12 -7.500 Q0 -10 12 -7.500 Q15.500 0 12 7.500 Q0 10 -12 7.500 Q-15.500 0 -12 -7.500Z", lit(body), 1.5) + trace("M-6.500 -8.500 Q-9 0 -6.500 8.500 M6.500 -8.500 Q9 0 6.500 8.500", INK, 3.2)
            + trace("M-6.500 -8 Q-9 0 -6.500 8 M6.500 -8 Q9 0 6.500 8", hoop, 1.7) + shine("M-2.500 -5.500 H3", 1.6, .6))


def column(one):
    """Four barrels upon each other, 30 x 76, each a quarter of the height."""
    return picture(30, 76, *(at(15, 9.5 + i * 19, one) for i in range(4)))


def slot(colour, glow=True):
    """The frame of one mixing slot."""
    return (rect(2, 2, 66, 74, 12, colour, extra='fill-opacity=".14"') if glow else "") + rect(3, 3, 64, 72, 11, line=7.5, ink=INK) + rect(3, 3, 64, 72, 11, line=4.5, ink=colour) + trace("M10 3 H44", WHITE, 2, 'opacity=".7"')


def plus_barrel(size):
    return icon(size, at(-8, 4, signs.barrel(), scale=.85) + at(28, -24, signs.PLUS, scale=.7))


def stage(folder):
    wines = {}
    for n, (_, one) in enumerate(DRINKS, 1):
        wines[f"res/wine/{10000 + n}.png"] = served(60, one)
        wines[f"res/wine/{20000 + n}.png"] = served(38, one)
        wines[f"res/wine/dd{10000 + n}.png"] = festive(one)
    for name, colour in (("chengse", ORANGE), ("fenhong", PINK), ("huangse", "#ffd84a"), ("lvse", MINT)):
        wines[f"res/icon/winecup/{name}.png"] = cup(colour)
    loose(folder, wines)

    red, green = "#e8415a", "#4fc07a"
    star_small = picture(24, 24, at(12, 12.5, signs.star(10.5, line=.8)))
    stars = strip(32, 32, at(16, 17, signs.star(14, line=1.1)), at(16, 17, signs.star(14, "#4a3566", line=1.1)))
    put(folder, "resource/drinks", {
        "png.icon.task.10001": served(76, DRINKS[0][1]),
        "png.icon.task.10002": served(76, DRINKS[1][1]),
        "png.tiaojiu.10001": served(60, DRINKS[0][1]),
        "png.tiaojiu.bg-2": picture(60, 60, rect(.8, .8, 58.4, 58.4, 3, down("#3b2160", "#1b0f2e"), 1.6), rect(2.4, 2.4, 55.2, 55.2, 2, line=1, ink="#a77be0", extra='opacity=".6"')),
        "png.shangcheng.di3": picture(120, 120, rect(1, 1, 118, 118, 14, down("#4a2b73", "#2b1745"), 2, extra='fill-opacity=".92"'), rect(4, 4, 112, 112, 11, line=1.4, ink="#a77be0", extra='opacity=".55"')),
        "png.tiaojiu.queue": picture(120, 120, rect(1, 1, 118, 118, 14, down("#5b3789", "#33195a"), 2, extra='fill-opacity=".92"'), rect(5, 5, 110, 110, 10, line=1.6, ink=GOLD, extra='opacity=".6"')),
        # The card of a drink
        "png.tiaojiu.jiushui_frame": picture(144, 141, rect(1, 3, 142, 137, 12, "#120820", extra='opacity=".5"'), rect(1, 1, 142, 136, 12, down("#7d54b5", "#4a2b73"), 2), rect(4, 4, 136, 23, 9, "#2b1745", extra='fill-opacity=".7"'),
                                             rect(7, 30, 82, 80, 10, ray("#a27bdc", "#5b3789"), 1.6), rect(93, 30, 44, 80, 8, "#1b0f2e", extra='fill-opacity=".5"'), trace("M16 3.400 H128", WHITE, 1.4, 'opacity=".45"')),
        "png.tiaojiu.jiushui_suo": picture(144, 141, rect(1, 1, 142, 136, 12, "#1b0f2e", 2, extra='fill-opacity=".78"')),
        "png.tiaojiu.pic_tongplus": plus_barrel(28),
        "png.tiaojiu.progress_kongT": column(keg("#3d2a5c", "#7d6f9c")),
        "png.tiaojiu.progress_redT": column(keg(red, "#ffd0c0")),
        "png.tiaojiu.progress_greenT": column(keg(green, "#e0ffd0")),
        "png.tiaojiu.star-mini": star_small,
        "png.tiaojiu.clip_star": stars,
        "png.upgradejiu.clip_star1": stars,
        "png.upgradejiu.v": icon(56, signs.tick()),
        "png.upgradejiu.jiantou": picture(40, 26, at(20, 13, signs.arrow(MINT), scale=.4, turn=90)),
        "png.upgradejiu.cailiao": picture(150, 150, panel(150, 150, 14), rect(28, 34, 94, 74, 10, ray("#a27bdc", "#5b3789"), 1.8)),
        "png.upgradejiu.beizi": icon(110, shape("M-24 -22 H24 L17 46 H-17Z", lit("#d3d8ee")) + shape("M-20 -22 Q-20 -42 -8 -42 V-50 H8 V-42 Q20 -42 20 -22Z", lit("#f3f5ff")) + rect(-27, -24, 54, 9, 4, lit("#b9c0dc"), 3) + shine("M-14 -8 L-11 28", 6, .8) + at(30, 30, signs.PLUS, scale=.7)),
        # The mixing slots, 70 x 78
        "png.tiaojiu.box2": picture(70, 78, rect(2, 2, 66, 74, 12, down("#1b0f2e", "#4a2b73"), 2), disc(35, 66, 22, "#0c0418", extra='opacity=".45"', ry=5)),
        "png.tiaojiu.clip_jiukuang": strip(70, 78, *(slot(c) for c in ("#e06aff", MINT, "#ffd84a", "#ff9a6a")), slot("#6d5a94", False) + at(35, 36, grey(signs.lock()), scale=.34, alpha=.8), slot("#a77be0", False)),
        "png.tiaojiu.clip_jcwz": strip(44, 44, at(22, 22, signs.coins(), scale=.42), at(22, 22, signs.bolt(), scale=.42), at(15, 22, DRINKS[6][1], scale=.34) + at(30, 22, DRINKS[6][1], scale=.34)),
        "png.tiaojiu.progress_tiao": picture(62, 70, rect(0, 0, 62, 70, 10, down("#ff8ac2", "#c9308a"), extra='fill-opacity=".5"')),
        "png.tiaojiu.btn_addmixer": knob(44, MINT, signs.PLUS),
        "png.tiaojiu.time": icon(30, signs.clock()),
        # Barrels of the stock
        "png.tiaojiu.clip_br": strip(40, 48, barrel(WOOD), at(0, 0, barrel("#4a3a63", "#5d5078"), alpha=.45), EMPTY + at(20, 23, signs.PLUS, scale=.36), EMPTY),
        "png.tiaojiu.clip_store": strip(40, 48, barrel(WOOD), barrel("#c99a6a") + at(20, 23, signs.PLUS, scale=.36), at(0, 0, grey(barrel(WOOD)), alpha=.6)),
        "png.tiaojiu.bar_red": picture(320, 48, *(at(i * 40, 0, barrel(red, "#ffd0c0")) for i in range(8))),
        "png.tiaojiu.bar_green": picture(320, 48, *(at(i * 40, 0, barrel(green, "#e0ffd0")) for i in range(8))),
        "png.tiaojiu.hang": picture(740, 84, rect(1, 1, 738, 82, 10, down("#6a3f9c", "#452a6b"), 1.8), *(trace(f"M{x} 10 V74", "#a77be0", 1.4, 'opacity=".45"') for x in (210, 320, 425, 530, 635)), trace("M12 3.500 H728", WHITE, 1.4, 'opacity=".35"')),
    })

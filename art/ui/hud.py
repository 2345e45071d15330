"""The club's own screen: counters and menu around it, the tools of building mode, the music bar, the task strip."""
import signs
from bars import tile as dance_floor
from catalogue import FURNITURE
from faces import BLOND, bust
from kit import (CREAM, CYAN, GOLD, INK, MINT, NIGHT, ORANGE, PINK, RED, VIOLET, WHITE, at, bar, button, disc, down, grey, hollow, icon, knob, lit, panel,
                 picture, push, put, ray, rect, shade, shape, shine, strip, text, trace)

COUNTER = ("#1b0f2e", "#3b2160")
FIRST_FLOOR = next(piece.build[1:] for piece in FURNITURE if piece.symbol == "dan_010001")  # with which new players learn to furnish


def counter(w, h, sign="", scale=.42):
    """A dark bar for a number, with a sign at its left end."""
    return picture(w, h, rect(h * .4, 3, w - h * .4 - 2, h - 6, (h - 6) / 2, down(*COUNTER), 1.8, extra='fill-opacity=".88"') + trace(f"M{h} 5.200 H{w - h * .5}", "#a77be0", 1.2, 'opacity=".35"')
                   + at(h * .5, h / 2, sign, scale=scale))


def ringed(colour, sign, size, pressed=False):
    """A round button with a golden ring."""
    r, y = size / 2 - 4, 3 if pressed else 0
    return at(size / 2, size / 2 - 2, disc(0, 4, r, shade(colour, .4), 2) + disc(0, y, r, down("#ffe08a", "#e8952a"), 2) + disc(0, y, r - 4.5, ray(shade(colour, .9), shade(colour, .62)) if pressed else down(shade(colour, 1.12), shade(colour, .7)), 1.6)
              + ("" if pressed else disc(0, -r * .42, r * .62, WHITE, extra='opacity=".25"', ry=r * .34)) + at(0, y, sign, scale=r * 1.22 / 100))


def menu(colour, sign, size=76):
    """A button of the menu."""
    return strip(size, size, ringed(colour, sign, size), ringed(colour, sign, size, True))


def switch(colour, sign, size=58):
    """One that is on, or off."""
    return strip(size, size, ringed(colour, sign, size), grey(ringed(colour, sign, size)))


def pair(size, sign):
    """A sign alone that can be pressed."""
    return strip(size, size, at(size / 2, size / 2, sign, scale=size / 106), at(size / 2, size / 2 + 1, sign, scale=size / 122))


def tile(colour, alpha, mark=""):
    return picture(64, 34, shape("M32 2 L62 17 L32 32 L2 17Z", colour, 1.6, shade(colour, .6), f'fill-opacity="{alpha}"'), mark)


def onoff(size, sign):
    """A tab's sign: lit, and dim."""
    return icon(size, sign), picture(size, size, at(size / 2, size / 2, grey(sign), scale=size / 106, alpha=.75))


def item_card():
    """The card of one piece of furniture: name, picture, price, comfort."""
    return picture(133, 152, rect(1, 3, 131, 148, 11, "#1b0f2e", 0, extra='opacity=".5"'), rect(1, 1, 131, 147, 11, down("#7d54b5", "#4a2b73"), 2), rect(4, 4, 125, 21, 8, "#2b1745", extra='fill-opacity=".7"'),
                   rect(20, 28, 93, 78, 10, ray("#a27bdc", "#5b3789"), 1.6), rect(8, 109, 117, 17, 8, "#1b0f2e", extra='fill-opacity=".75"'), rect(8, 128, 117, 16, 8, "#2b1745", extra='fill-opacity=".55"'),
                   trace("M14 3.200 H119", WHITE, 1.4, 'opacity=".45"'))


def dealing(w, h, question):
    """The box in which a thing is bought or sold: its picture at the left, the sums beside it, two buttons below."""
    return picture(w, h, panel(w, h, 18), rect(22, 24, 100, 100, 12, ray("#a27bdc", "#5b3789"), 2), hollow(w - 158, 46, 10, 134, 24), hollow(w - 158, 46, 10, 134, 78), hollow(w - 44, h - 204, 10, 22, 134) if not question else
                   hollow(w - 44, 40, 10, 22, h - 120))


def cloud(w, h, tail="M{x} {y} l-8 14 l20 -12"):
    """A light hint with a tail at its lower right."""
    path = f"M16 2 H{w - 16} Q{w - 2} 2 {w - 2} 16 V{h - 28} Q{w - 2} {h - 14} {w - 16} {h - 14} L{w - 22} {h - 2} L{w - 38} {h - 14} H16 Q2 {h - 14} 2 {h - 28} V16 Q2 2 16 2Z"
    return picture(w, h, shape(path, down("#fffaf0", "#ffe3c2"), 2), trace(f"M16 5.500 H{w - 18}", WHITE, 2))


def stage(folder):
    buy, no_buy = onoff(40, signs.bag())
    shop, no_shop = onoff(40, signs.shopfront())
    store, no_store = onoff(40, signs.crate())
    put(folder, "resource/hud", {
        # Head, counters and signs along the top
        "png.hudparts.touxiang": picture(110, 106, disc(46, 46, 40, down("#ffe08a", "#e8952a"), 2), disc(46, 46, 32, NIGHT, 2), rect(8, 82, 96, 20, 10, down(*COUNTER), 1.8), at(88, 30, signs.star(19.5, PINK)),
                                         shine("M10.500 42 A36 36 0 0 1 32 13", 3, .8)),
        "png.hudparts.progress_exp": bar(90, 14, MINT),
        "png.hudparts.btn_lipin": pair(56, signs.gift()),
        "png.hudparts.btn_gonggao": pair(56, signs.newspaper()),
        "png.hudparts.new": picture(34, 20, rect(1, 1, 32, 18, 9, lit(RED), 1.6), text(17, 14, "NEW", 11, CREAM, line=1.5)),
        "png.hudparts.tilitiao": counter(130, 36),
        "png.hudparts.progress_tili": bar(108, 22, ORANGE),
        "png.hudparts.btn_tili": pair(38, signs.bolt()),
        "png.hudparts.btn_Gold": pair(38, signs.coin()),
        "png.hudparts.btn_money": pair(42, signs.notes()),
        "png.hudparts.goldtiao": counter(176, 38, signs.coin(), .36),
        "png.hudparts.moneytiao": counter(176, 38, signs.notes(), .42),
        "png.hudparts.shehuadutiao": counter(176, 38, signs.gem(), .36),
        "png.hudparts.pingjiatiao": counter(146, 36, signs.star(), .38),
        "png.hudparts.tiao": counter(130, 36),
        "png.hudparts.shehua": icon(30, signs.gem()),
        "png.hudparts.btn_jiahao": knob(40, MINT, signs.PLUS, scale=.3),
        "png.hudparts.btn_xiala": push(40, 38, VIOLET, at(0, 0, signs.DOWN, scale=.32)),
        "png.hudparts.btn_vampire": pair(40, signs.bat("#9a5fe0")),
        "png.hudparts.shouru": picture(166, 70, rect(1, 1, 164, 68, 12, down(*COUNTER), 1.8, extra='fill-opacity=".92"'), at(20, 22, signs.drinks(), scale=.24), at(20, 49, signs.notes(), scale=.26), trace("M36 35 H156", "#a77be0", 1.2, 'opacity=".5"')),
        "png.hudparts.star": picture(34, 34, at(17, 18, signs.star(15, line=1.2))),
        "png.hudparts.xiaoxi": icon(28, signs.bubble()),
        "png.hudparts.tanhao": picture(24, 44, shape("M4 4 Q12 -1 20 4 L16 28 Q12 31 8 28Z", lit(GOLD), 2), disc(12, 37, 5, lit(GOLD), 2)),
        # The menu
        "png.hudparts.btn_Open": menu(PINK, "".join(rect(-30, y, 60, 13, 6.5, CREAM, 4) for y in (-29, -6.5, 16))),
        "png.hudparts.btn_guanbi": menu(PINK, signs.CROSS),
        "png.hudparts.btn_jiushui": menu("#d63a8a", signs.drinks()),
        "png.hudparts.btn_zhuangxiu": menu("#2f6fd6", signs.sofa("#ff5a7a")),
        "png.hudparts.btn_guyong": menu("#8a5ad8", signs.waiter_bell()),
        "png.hudparts.btn_daban": menu("#2aa08a", signs.hanger_dress()),
        "png.hudparts.btn_wupin": menu("#c9701e", signs.crate("#d98a4e")),
        "png.hudparts.btn_shangcheng": menu("#4a58d0", signs.bag()),
        "png.hudparts.btn_xinxi": menu("#d0526a", signs.letter(), 64),
        "png.hudparts.btn_shezhi": menu("#5d6a9e", signs.gear(), 64),
        "png.hudparts.btn_ziyuan": menu("#2f8a6a", signs.envelope_in(), 58),
        "png.hudparts.btn_haoyou": menu("#2f9ad6", signs.people(), 64),
        "png.hudparts.btn_yinyue": menu("#8a3fc0", signs.music(), 64),
        "png.hudparts.btn_huijia": menu("#d0526a", signs.house(), 72),
        "png.hudparts.btn_jiahaoyou": menu("#2fa06a", at(-6, 0, signs.people(), scale=.9) + at(32, 26, signs.PLUS, scale=.55), 64),
        "png.hudparts.clip_yinyue": switch("#8a3fc0", signs.music()),
        "png.hudparts.clip_texiao": strip(52, 52, at(26, 26, signs.speaker(), scale=.48), at(26, 26, grey(signs.speaker()), scale=.48)),
        "png.hudparts.cha": picture(58, 58, at(42, 42, signs.cross(), scale=.24)),
        "png.hudparts.bg_heng": picture(640, 68, rect(1, 1, 638, 66, 33, down(*COUNTER), 2, extra='fill-opacity=".82"'), rect(4, 4, 632, 60, 30, line=1.4, ink=GOLD, extra='opacity=".55"')),
        "png.hudparts.bg_shu": picture(68, 290, rect(1, 1, 66, 288, 33, down(*COUNTER), 2, extra='fill-opacity=".82"'), rect(4, 4, 60, 282, 30, line=1.4, ink=GOLD, extra='opacity=".55"')),
        "png.hudparts.qipao": cloud(200, 72),
        # Building mode
        "png.hudparts.building.floor2": tile(MINT, .62),
        "png.hudparts.building.floor3": tile(RED, .68),
        "png.hudparts.building.floor4": tile(RED, .2, trace("M25 13.500 L39 20.500 M39 13.500 L25 20.500", "#ff8a8a", 2, 'opacity=".7"')),
        "png.hudparts.building.sell": dealing(380, 286, True),
        # Behind figures that lie over the club or a picture; margins 12
        "png.hudparts.building.gain": picture(40, 26, rect(1, 1, 38, 24, 12, "#1b0f2e", 1.2, extra='fill-opacity=".82"')),
        "png.hudparts.building.loss": picture(40, 26, rect(1, 1, 38, 24, 12, down("#fffaf0", "#ffe3c2"), 1.2, extra='fill-opacity=".94"')),
        "png.hudparts.buyon": buy, "png.hudparts.buyoff": no_buy,
        "png.hudparts.shopon": shop, "png.hudparts.shopoff": no_shop,
        "png.hudparts.storeon": store, "png.hudparts.storeoff": no_store,
        "png.elements.zhuangxiudiban": picture(800, 200, rect(0, 4, 800, 196, 0, down("#5b3789", "#2b1745")), rect(0, 2, 800, 3, 0, INK), rect(0, 5, 800, 2, 0, GOLD, extra='opacity=".85"'), rect(0, 46, 800, 154, 0, "#1b0f2e", extra='fill-opacity=".5"'),
                                                trace("M0 46 H800", INK, 1.6), trace("M0 199 H800", INK, 2)),
        "png.elements.itemkuan": item_card(),
        "png.elements.btn_zhuanxiu": strip(81, 35, button(81, 35, VIOLET), button(81, 35, GOLD, True)),
        "png.elements.btn_maichu": push(84, 27, PINK, words="卖 出", size=14),
        "png.elements.lock": icon(42, signs.lock()),
        "png.elements.v": icon(30, signs.tick()),
        "png.elements.G": icon(30, signs.coin()),
        "png.elements.G2": icon(30, signs.coin()),
        "png.elements.money": icon(32, signs.notes()),
        "png.elements.card2": icon(32, signs.card()),
        "png.elements.pic_jinbi": icon(25, signs.coin()),
        "png.elements.pic_chaopiaoxiao": icon(25, signs.note(), .27),
        "png.elements.pic_xianshijiaju": icon(26, signs.clock()),
        "png.elements.pic_xianshixiaoshou": picture(56, 56, shape("M30 1 H54 L1 54 V30Z", lit(RED), 2), at(21, 21, text(0, 5, "限时", 14, CREAM, line=2.4), turn=-45)),
        "png.elements.shangxian": picture(64, 30, at(32, 15, rect(-30, -12, 60, 24, 6, "#8f1633", 2, CREAM, 'fill-opacity=".88"'), text(0, 6, "上限", 17, CREAM, line=2.4), turn=-6)),
        **{f"png.elements.dan_010001_{name}": picture(60, 30, at(30, 15, dance_floor(lit, *FIRST_FLOOR))) for name, lit in (("lit", True), ("dark", False))},
        # The music bar; its margins are 43, 24, 43, 24
        "png.hudparts.music.bg_bg": picture(140, 78, rect(1, 4, 138, 70, 35, down(*COUNTER), 2, extra='fill-opacity=".94"'), rect(5, 8, 130, 62, 31, line=1.6, ink=GOLD, extra='opacity=".7"')),
        "png.hudparts.music.bg_miuse": icon(62, signs.phonograph()),
        "png.hudparts.music.clip_miuse": strip(40, 30, *("".join(rect(2 + i * 7.5, 28 - h, 5.5, h, 2, down(PINK, VIOLET), 1) for i, h in enumerate(heights)) for heights in
                                                        ((10, 22, 14, 25, 8), (18, 12, 24, 14, 20), (25, 18, 10, 20, 14), (12, 25, 18, 9, 24)))),
        "png.hudparts.music.btn_s": knob(48, VIOLET, at(0, 0, signs.NEXT, mirror=True)),
        "png.hudparts.music.btn_xia": knob(48, VIOLET, signs.NEXT),
        "png.hudparts.music.btn_bofang": knob(56, PINK, signs.PLAY),
        "png.hudparts.music.btn_zanting": knob(56, PINK, signs.PAUSE),
        "png.hudparts.music.btn_zhankai": push(44, 60, VIOLET, at(0, 0, signs.LEFT, scale=.4)),
        # The task strip
        "png.renwu.bg_tiao": picture(350, 66, shape("M0 2 H316 Q348 2 348 33 Q348 64 316 64 H0Z", down(*COUNTER), 2, extra='fill-opacity=".88"'), trace("M0 6 H316 Q343 6 343 33 Q343 60 316 60 H0", GOLD, 1.4, 'opacity=".6"')),
        "png.renwu.btn_renwu": push(54, 54, VIOLET),
        "png.renwu.btn_jiantou": push(28, 54, PINK, at(0, 0, signs.LEFT, scale=.28)),
        "png.renwu.yindao": picture(84, 96, at(42, 44, bust(hair=BLOND, style="pony", wears=("dress", PINK), mouth="laugh"), scale=.7)),
    })

"""Notices, presents, vampires, hiring, dressing up, moving house, friends and the first steps."""
import signs
from drinks import DRINKS, festive
from faces import BLACK, BLOND, CHESTNUT, FAIR, GINGER, PLUM, TAN, VAMPIRES, bust, figure, hostess, portrait
from kit import (CREAM, CYAN, GOLD, INK, MINT, ORANGE, PINK, RED, STEEL, VIOLET, WHITE, WINE, at, bar, button, disc, down, halo, hollow, icon, lit,
                 loose, panel, picture, push, put, ray, rect, shade, shape, sparkle, strip, text, title, trace)


def heading(words, w=300, sign=""):
    """Festive lettering with some glitter."""
    return picture(w, 64, title(w / 2, 46, words, 38), sparkle(18, 22, 10), sparkle(w - 20, 16, 12), sparkle(w - 44, 54, 6, CYAN), sparkle(40, 54, 6, PINK), sign)


def nameplate(words, colour):
    return picture(112, 26, rect(1, 1, 110, 24, 12, down(shade(colour, 1.15), shade(colour, .8)), 1.8), text(56, 18.5, words, 15, CREAM, line=2.6))


def job(tool, *looks, **more):
    """Somebody at work, 130 x 176, holding the tool of the trade."""
    return at(60, 62, figure(*looks, tool=at(50, 58, tool, scale=.44), **more), scale=.9)


TRAY = rect(-44, 18, 88, 8, 4, lit("#d3d8ee"), 3.5) + at(0, -10, DRINKS[6][1], scale=.62)
JOBS = [  # in the order of the columns: what they are called, what they bring, how they look
    ("服务员", "送酒更快，小费更多", job(TRAY, FAIR, CHESTNUT, "short", "#d0265a", "#3a3f5e", extras=("bow",))),
    ("保安", "保护夜店，赶走捣乱者", job(signs.badge(CYAN, "★"), TAN, BLACK, "slick", "#4a5078", "#3a3f5e", extras=("shades",))),
    ("领舞", "带动全场，客人更多", job(signs.star(), FAIR, PLUM, "pony", PINK, "#d0265a", "laugh", extras=("earrings",), skirt=True)),
    ("DJ", "音乐更棒，气氛更热", job(signs.phonograph(), FAIR, BLOND, "spiky", MINT, "#4a58d0", extras=("headphones",))),
    ("调酒师", "调酒更快，酒水更香", job(DRINKS[11][1], FAIR, GINGER, "short", "#4a58d0", "#3a3f5e", extras=("bow", "moustache"))),
]


def wanted(figure):
    """Somebody whom one could hire."""
    return f'<g style="filter:url(#dusky)">{figure}</g>'


def described(n):
    name, words, _ = JOBS[n]
    first, second = words.split("，")
    return text(70, 24, name, 19, GOLD) + text(70, 48, first, 14, CREAM, line=2.4) + text(70, 68, second, 14, CREAM, line=2.4)


def glow_frame(w, h, step, r=12):
    """A hollow frame that glows in three steps."""
    colour = ("#ffd84a", "#ffe98a", "#ff9a3c")[step]
    return "".join(rect(8, 8, w - 16, h - 16, r, line=k, ink=colour, extra=f'opacity="{a}"') for k, a in ((13, .16 + .08 * step), (8, .3))) + rect(8, 8, w - 16, h - 16, r, line=5, ink=INK) + rect(8, 8, w - 16, h - 16, r, line=3, ink=colour)


def glow_path(path, step):
    colour = ("#ffd84a", "#ffe98a", "#ff9a3c")[step]
    return trace(path, colour, 12, f'opacity="{.16 + .08 * step}"') + trace(path, colour, 8, 'opacity=".3"') + trace(path, INK, 5) + trace(path, colour, 3)


def place(n):
    """Five quarters of the world in which the club can stand, 320 x 190: town, city, harbour, castle, island."""
    from login import skyline, sky
    ground = rect(0, 150, 320, 40, 0, down(("#4f8f5a", "#4a4560", "#3a5a8a", "#4a3a5e", "#e0b070")[n], "#2b1745"))
    heaven = (("#3a5fb0", "#ffb08a"), ("#2a1f66", "#8a3fa0"), ("#1f3f8a", "#ff9ac2"), ("#241640", "#6a3f7e"), ("#2a8fd0", "#ffd9a0"))[n]
    houses = [
        "".join(rect(x, 100, 46, 50, 2, lit(c), 2) + shape(f"M{x - 6} 102 L{x + 23} 74 L{x + 52} 102Z", lit(r), 2) + rect(x + 8, 112, 11, 12, 1, "#ffe9a0", 1.5) + rect(x + 26, 118, 12, 32, 1, WINE, 1.5) for x, c, r in ((26, CREAM, PINK), (92, "#ffd9a0", VIOLET), (236, CREAM, ORANGE))),
        at(0, -118, skyline(4, 270, "#33205e", [GOLD, CYAN, "#ff9ac9"], (20, 40), (40, 120)), scale=1),
        shape("M0 128 Q80 118 160 128 T320 128 V190 H0Z", lit("#3a78c0"), 0) + "".join(shape(f"M{x} 128 h54 l-9 15 h-38Z", lit(CREAM), 2) + trace(f"M{x + 27} 128 V92", INK, 2.5) + shape(f"M{x + 29} 94 L{x + 50} 122 H{x + 29}Z", lit(c), 2) for x, c in ((30, PINK), (226, CYAN))),
        "".join(rect(x, y, 30, 154 - y, 1, lit("#7a6a9a"), 2) + shape(f"M{x - 4} {y + 2} L{x + 15} {y - 34} L{x + 34} {y + 2}Z", lit(VIOLET), 2) + rect(x + 11, y + 16, 8, 14, 4, GOLD, 1.5) for x, y in ((34, 84), (222, 84), (66, 104), (190, 104))) + bats(),
        shape("M0 132 H320 V190 H0Z", lit("#2ab0d0"), 0) + shape("M30 160 Q160 112 290 160 Q160 178 30 160Z", lit("#ffe0a0"), 2) + "".join(at(x, 150, trace("M0 0 Q-6 -34 4 -62", INK, 9) + trace("M0 0 Q-6 -34 4 -62", "#a8643c", 5) + "".join(at(4, -62, shape("M0 0 Q16 -16 38 0 Q18 -5 0 0Z", lit("#3fa07a"), 2), turn=t) for t in (-165, -120, -70, -20, 20))) for x in (66, 262)),
    ][n]
    club = at(160, 128, shape("M-46 22 V-22 H46 V22Z", lit("#8a5ad8"), 2.5) + shape("M-54 -20 L-40 -38 H40 L54 -20Z", lit(PINK), 2.5) + rect(-9, -4, 18, 26, 9, "#2b1745", 2) + rect(-36, -8, 16, 13, 3, "#ffd3a0", 2) + rect(20, -8, 16, 13, 3, "#ffd3a0", 2) + text(0, -24, "CLUB", 12, CREAM, line=2.4))
    clip = '<clipPath id="view"><rect width="320" height="190" rx="12"/></clipPath>'
    return clip + '<g clip-path="url(#view)">' + rect(0, 0, 320, 190, 0, down(*heaven)) + disc(266, 40, 16, "#fff3c8", extra='opacity=".9"') + houses + (ground if n in (0, 1, 3) else "") + club + "</g>" + rect(1, 1, 318, 188, 12, line=2.5)


def bats():
    return "".join(at(x, y, signs.bat("#2b1745"), scale=s) for x, y, s in ((150, 34, .34), (196, 56, .22), (112, 58, .2)))


def vampire_row(n):
    """A vampire's head and name mark for a row 83 high."""
    return picture(78, 78, portrait(78, VAMPIRES[n], ("#b3203f", "#4a2a7a", "#2b7a8f", "#e8315f", "#c98a1e")[n]))


def letter_of_hire(colour):
    """What pays for an assistant."""
    return at(17, 17, rect(-11, -14.5, 22, 29, 2.5, CREAM, 1.6) + trace("M-7 -9 H7 M-7 -4 H7 M-7 1 H2", "#a58aa8", 1.8) + disc(5, 8, 6, lit(colour), 1.6), turn=-8)


def day(n):
    """The free gold of one day."""
    return picture(110, 96, at(55, 54, *(at(x, y, signs.coin(), scale=.36) for x, y in [(-16, 8), (16, 10), (0, -12), (-28, -8), (30, -8), (0, 22)][:n])), at(55, 14, rect(-34, -12, 68, 24, 12, "#1b0f2e", 0, extra='fill-opacity=".6"'), text(0, 6, f"第{'一二三四五六'[n - 1]}天", 15, CREAM, line=2.4)))


def cell(w, h, top, bottom, line=GOLD, feet=.76):
    """A card with room for a figure, and the shadow where it stands; feet=None for a card without one."""
    return picture(w, h, rect(1, 1, w - 2, h - 2, 12, down(top, bottom), 2), rect(4.5, 4.5, w - 9, h - 9, 9, line=1.4, ink=line, extra='opacity=".65"'), "" if feet is None else disc(w / 2, h * feet, w * .34, "#120820", extra='opacity=".28"', ry=9))


def stage(folder):
    put(folder, "resource/dialogs", {
        # Headings of notices
        "png.dialogbgs.icon_libaotishi": heading("礼包提示", 300, at(268, 34, signs.gift(), scale=.5)),
        "png.dialogbgs.levelup": heading("夜店升级啦"),
        "png.dialogbgs.welcome": heading("欢迎回来"),
        "png.dialogbgs.taskover": heading("任务完成"),
        "png.dialogbgs.tishi": heading("提  示", 220),
        "png.dialogbgs.keren": picture(420, 400, panel(420, 400, 20), at(210, 148, disc(0, 0, 140, halo("#e89af0"))), title(210, 46, "新客人光临", 30), sparkle(60, 70, 12), sparkle(362, 84, 14), sparkle(70, 250, 9, CYAN)),
        "png.notice.bg": picture(470, 330, panel(470, 330, 20), title(235, 48, "恭  喜", 32)),
        "png.notice.bg-2": picture(420, 190, hollow(420, 190, 12)),
        "png.xiaoxizhongxin.bg_diban": picture(430, 310, panel(430, 310, 18)),
        "png.shangcheng.buy": picture(430, 310, panel(430, 310, 18), rect(24, 26, 98, 98, 12, ray("#a27bdc", "#5b3789"), 2), hollow(270, 98, 10, 136, 26), hollow(382, 108, 10, 24, 134)),
        "png.chongz.btn_1": strip(180, 46, button(180, 46, VIOLET), button(180, 46, GOLD, True)),
        "png.chongz.btn_chakan": push(96, 44, CYAN, words="查 看", size=18),
        "png.chongz.btn_chongzhi": push(150, 50, PINK, words="充  值"),
        # Vampires
        **{f"png.xixuegui.{n + 1}": picture(112, 112, at(56, 66, VAMPIRES[n], scale=.78)) for n in range(5)},
        **{f"png.xixuegui.img-{n + 1}": vampire_row(n) for n in range(5)},
        "png.xixuegui.img-changtiao": picture(771, 83, rect(1, 1, 769, 80, 14, down("#7a4fb0", "#45276e"), 2), rect(4, 4, 763, 74, 11, line=1.3, ink="#c49af0", extra='opacity=".5"'), trace("M14 3.600 H757", WHITE, 1.4, 'opacity=".35"')),
        "png.xixuegui.star": icon(80, signs.star(), .84),
        "png.xixuegui.icon": icon(44, signs.bat("#d0265a"), .44),
        "png.xixuegui.kuang": picture(140, 140, panel(140, 140, 16), disc(70, 70, 58, halo("#e0408a"))),
        "png.xixuegui.progress_xi1": picture(280, 25, rect(1, 1, 278, 23, 4.5, down("#ff8ac2", "#d0307a"), 1.6), rect(5, 4, 270, 6, 2, WHITE, extra='opacity=".45"')),   # stretched with margins of 5
        # Hiring
        "png.guyong.bg_an": picture(600, 330, hollow(600, 330, 14, alpha=.8)),
        "png.guyong.bg_kuan": cell(190, 156, "#8f63cc", "#5b3789", feet=None),
        "png.guyong.bg_xinxi2": cell(190, 156, "#7d7890", "#4a465c", STEEL, None),
        "png.guyong.bg_time": picture(140, 48, rect(1, 1, 138, 46, 9, "#1b0f2e", 1.4, "#a77be0", 'fill-opacity=".8"')),
        "png.guyong.icon_npc": picture(52, 22, rect(1, 1, 50, 20, 10, lit(CYAN), 1.8), text(26, 16, "助手", 13, CREAM, line=2.4)),
        "png.guyong.icon_zhushou1": nameplate("低级助手", "#b0764a"),
        "png.guyong.icon_zhushou2": nameplate("中级助手", "#8d9ac0"),
        "png.guyong.icon_zhushou3": nameplate("高级助手", "#e0a02a"),
        "png.guyong.clip_chakan": strip(96, 120, at(48, 60, signs.waiter_bell(), scale=.9), at(48, 52, signs.people(), scale=.9) + text(48, 112, "好友", 18, CREAM)),
        # Five columns of two: free above, held below
        "png.guyong.clip_chars": picture(650, 364, *(at(i * 130, 0, wanted(JOBS[i][2])) + at(i * 130, 182, JOBS[i][2]) for i in range(5))),
        "png.guyong.clip_describe": strip(140, 78, *(described(n) for n in (0, 4, 1, 2, 3))),
        "png.guyong.clip_gu": strip(34, 34, *(letter_of_hire(c) for c in (GOLD, "#cfd6ea", "#c9804a"))),
        "png.guyong.clip_level": strip(40, 40, *(at(20, 20, signs.badge(c, f"V{n}"), scale=.4) for n, c in enumerate(("#b0764a", "#8d9ac0", GOLD, PINK, VIOLET), 1))),
        "png.haoyou.clip_vn": strip(34, 34, *(at(17, 17, signs.badge(c, f"V{n}"), scale=.35) for n, c in enumerate(("#b0764a", "#8d9ac0", GOLD, PINK, VIOLET), 1))),
        # Friends
        "png.haoyou.icon_king": icon(34, signs.crown()),
        "png.haoyou.icon_liwu": icon(16, signs.gift(), .17),
        "png.haoyou.icon_newliwu": picture(20, 15, rect(.8, .8, 18.4, 13.4, 4, lit(RED), 1.2), text(10, 11.4, "新", 10.5, CREAM, line=1)),
        "png.haoyou.bg_tiao": picture(800, 136, rect(0, 3, 800, 133, 0, down("#5b3789", "#2b1745")), rect(0, 1, 800, 3, 0, INK), rect(0, 4, 800, 2, 0, GOLD, extra='opacity=".8"')),
        "png.haoyou.bg_kapian": cell(112, 120, "#8f63cc", "#4a2b73", feet=None),
        "png.haoyou.kuang": picture(118, 126, rect(3, 3, 112, 120, 14, line=6, ink=INK), rect(3, 3, 112, 120, 14, line=3.6, ink=GOLD)),
        # Dressing up
        "png.daban.btn_1": push(150, 50, PINK),
        "png.daban.view1": cell(104, 196, "#a875e8", "#5b3789", feet=.64),
        "png.daban.view2": cell(104, 196, "#7d7890", "#46425a", STEEL, .64),
        "png.daban.bg_1": picture(98, 24, rect(1, 1, 96, 22, 8, "#1b0f2e", extra='fill-opacity=".65"')),
        "png.daban.time": picture(98, 22, rect(1, 1, 96, 20, 8, down(ORANGE, "#d0542a"), 1.4)),
        "png.daban.kuang": picture(112, 180, rect(4, 4, 104, 172, 14, line=7, ink=INK), rect(4, 4, 104, 172, 14, line=4.5, ink=GOLD), trace("M16 4 H70", WHITE, 2, 'opacity=".7"')),
        "png.shangcheng.shizhuang2": picture(176, 330, panel(176, 330, 18, top="#8f63cc", bottom="#3b2160"), shape("M60 8 L20 268 H156 L116 8Z", "#ffe9f6", 0, extra='opacity=".16"'), disc(88, 272, 66, "#120820", extra='opacity=".4"', ry=20), disc(88, 266, 64, down("#ff9ad0", "#a0307a"), 2, ry=18), disc(88, 262, 52, "#ffc6e4", extra='opacity=".6"', ry=13)),
        "png.shangcheng.tab_big": strip(132, 46, button(132, 46, "#5b3f9a"), button(132, 46, GOLD, True)),
        "png.shangcheng.clip_cantbuy": strip(112, 44, *(at(56, 22, rect(-50, -16, 100, 32, 8, "#1b0f2e", 3, c, 'fill-opacity=".7"'), text(0, 7.5, words, 20, c, line=2), turn=-7) for words, c in (("已拥有", MINT), ("异性服装", "#ff9a8a")))),
        "png.shangcheng.kapian": picture(240, 116, rect(1, 1, 238, 114, 12, down("#7d54b5", "#4a2b73"), 2), rect(9, 9, 98, 98, 10, ray("#a27bdc", "#5b3789"), 1.6), trace("M14 3.400 H226", WHITE, 1.4, 'opacity=".4"')),
        "png.shangcheng.diban": picture(60, 34, rect(1, 1, 58, 32, 16, down("#1b0f2e", "#3b2160"), 1.8, extra='fill-opacity=".88"')),
        # Moving and enlarging
        "png.banjia.bg": picture(620, 400, panel(620, 400, 20), rect(24, 66, 332, 202, 14, "#1b0f2e", 2), hollow(220, 300, 12, 376, 66), hollow(332, 88, 12, 24, 278)),
        "png.banjia.bg-3": picture(200, 130, at(100, 66, signs.room(), scale=1.7)),
        "png.banjia.bg-4": picture(120, 120, panel(120, 120, 24, gold=False), rect(8, 8, 104, 104, 18, line=2, ink=GOLD), *(at(x, y, signs.star(9, PINK, 1)) for x, y in ((16, 16), (104, 16), (16, 104), (104, 104)))),
        "png.banjia.bg_chenggong": picture(480, 260, panel(480, 260, 20), rect(20, 20, 440, 170, 14, down("#2a1f66", "#8a3fa0"), 2), disc(380, 60, 22, "#fff3c8"), rect(20, 148, 440, 42, 0, "#3a3355"), trace("M34 170 H446", CREAM, 4, 'stroke-dasharray="26 20"'),
                                           at(220, 112, signs.truck(), scale=1.35), text(240, 226, "搬家中……", 22, CREAM)),
        "png.banjia.progress_2": bar(400, 20, MINT),
        "png.banjia.icon": picture(96, 40, at(48, 20, rect(-44, -15, 88, 30, 8, lit(RED), 2, CREAM), text(0, 7, "新地图", 19, CREAM, line=3), turn=-6)),
        "png.banjia.icon_2": icon(34, signs.truck()),
        "png.banjia.icon_banjia": icon(44, signs.truck()),
        "png.banjia.icon_kuojian1": icon(44, signs.room()),
        "png.banjia.btn_1": push(48, 64, PINK, at(0, 0, signs.LEFT, scale=.48)),
        "png.banjia.btn_banjia2": push(80, 42, ORANGE),
        "png.banjia.btn_kuojian2": push(80, 42, CYAN),
        # Presents of the gift centre
        "png.lipingzhongxin.icon": icon(170, signs.gift()),
        **{f"png.lipingzhongxin.icon_{n}day": day(n) for n in range(1, 7)},
        "png.lipingzhongxin.clip_lingqu": strip(30, 30, at(15, 15, signs.bubble(), scale=.28) + text(15, 20.5, "!", 16, WHITE, line=2), at(15, 15, signs.tick(), scale=.3)),
        "png.lipingzhongxin.clip_lingqu2": strip(84, 32, rect(2, 2, 80, 28, 14, lit(PINK), 2) + text(42, 22, "领 取", 16, CREAM), at(42, 16, signs.tick(), scale=.34), rect(2, 2, 80, 28, 14, "#5d5078", 2) + text(42, 22, "未到", 15, "#cfc6e0")),
        "png.icon.item.10005": icon(64, signs.coins()),
        "png.icon.vipgift.exp": icon(44, signs.exp()),
        "png.icon.vipgift.money": icon(60, signs.notes()),
        "png.icon.vipgift.wine": icon(56, signs.drinks()),
        # Tasks
        "png.renwu.money": icon(44, signs.notes()),
        "png.renwu.btn_renwukuaijie": push(150, 46, PINK),
        "png.renwu.jiangli": picture(90, 34, text(45, 22, "奖 励", 18, "#ffc94d")),
        # The first steps
        "png.xinshou.girl_left": picture(215, 330, hostess()),
        "png.xinshou.kuang_tishi": picture(80, 80, rect(2, 4, 76, 74, 9, INK, extra='opacity=".4"'), rect(2, 2, 76, 74, 9, down("#fffaf0", "#ffe3c2"), 2.2), rect(5.5, 5.5, 69, 67, 7, line=1.8, ink="#ff9ac9")),
        "png.xinshou.jiao_4": picture(34, 34, shape("M33 4 L3 20 L33 30", "#fff0dc", 2.2), rect(31, 4, 3, 26, 0, "#fff0dc")),
        "png.xinshou.jiantou_shang": icon(64, signs.arrow()),
        "png.xinshou.jiantou_right": picture(64, 64, at(32, 32, signs.arrow(), scale=.64, turn=90)),
        "png.xinshou.jiantou_left": picture(64, 64, at(32, 32, signs.arrow(), scale=.64, turn=-90)),
        "png.xinshou.clip_chang": strip(80, 80, *(glow_frame(80, 80, i) for i in range(3))),
        "png.xinshou.clip_yuang": strip(100, 100, *(glow_path("M50 10 A40 40 0 1 0 50.100 10Z", i) for i in range(3))),
        "png.xinshou.clip_ling": strip(144, 82, *(glow_path("M72 11 L132 41 L72 71 L12 41Z", i) for i in range(3))),
    })

    helpers = [bust(FAIR, GINGER, "short", ("tee", MINT)), bust(FAIR, CHESTNUT, "bob", ("shirt", CYAN), extras=("glasses",)), bust(TAN, BLACK, "slick", ("suit", "#4a58d0"), "smirk", extras=("tie",))]
    me = bust(FAIR, "#5d2c80", "long", ("dress", PINK), "laugh", "#9a3fd0", extras=("earrings", "flower"))
    loose(folder, {
        **{f"res/actor/npc{n}.png": picture(100, 100, portrait(100, one, ground)) for n, one, ground in zip((1, 2, 3), helpers, ("#b0764a", "#8d9ac0", "#e0a02a"))},
        "res/actor/mirelle.png": picture(100, 100, portrait(100, me, PINK)),
        "res/actor/portrait.png": picture(100, 100, portrait(100, bust(FAIR, PLUM, "short", ("tee", PINK)), CYAN)),  # who has no picture
        **{f"res/bg/bg-{n + 1}.png": picture(320, 190, place(n)) for n in range(5)},
        **{f"res/bg/bg{n + 1}_s.jpg": picture(320, 190, place(n)) for n in range(5)},
        **{f"res/icon/exchangecup/{n}.png": festive(signs.trophy(c), c) for n, c in ((1, "#d98a4e"), (2, "#cfd6ea"), (3, GOLD))},
    })

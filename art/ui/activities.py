"""Skins of the festivals: the masquerade with its exchanges, the Halloween adventure and its gifts."""
import signs
from chat import PALE, YELLOW, cell, plate, well
from catalogue import FURNITURE
from faces import FAIR, PLUM, figure
from furniture import icon as piece_icon
from kit import CREAM, CYAN, GOLD, MINT, ORANGE, PINK, VIOLET, at, disc, down, halo, icon, lit, panel, picture, ray, rect, shape, sparkle, text, title, trace
from membership import hidden
from skins import drawn, group, place, press, put_skins, words
from windows import leave

MASK = shape("M-44 -14 Q-20 -30 0 -14 Q20 -30 44 -14 Q44 18 18 18 Q6 18 0 6 Q-6 18 -18 18 Q-44 18 -44 -14Z", lit(PINK)) + disc(-20, 0, 10, "#2b1038", 2.5, ry=7) + disc(20, 0, 10, "#2b1038", 2.5, ry=7) + trace("M-38 -10 Q-20 -22 -4 -10 M4 -10 Q20 -22 38 -10", GOLD, 3) + at(38, -22, shape("M0 0 Q4 -34 26 -40 Q24 -12 0 0Z", lit(CYAN), 3))


def haunted(w, h, moon, r=18):
    """A window in a Halloween night: moon, bats, crooked hills."""
    cut = f'<clipPath id="night{w}"><rect x="7" y="7" width="{w - 14}" height="{h - 14}" rx="{r - 5}"/></clipPath>'
    sky = rect(7, 7, w - 14, h - 14, 0, down("#3a1f6e", "#a04a7a")) + disc(*moon, 62, halo("#ffe9a0")) + disc(*moon, 30, ray("#fffbe8", "#ffdf8a")) + "".join(sparkle(x, y, 4) for x, y in ((60, 34), (180, 62), (w * .62, 30), (w * .4, 70)))
    hills = shape(f"M0 {h} V{h * .62} Q{w * .2} {h * .5} {w * .42} {h * .64} T{w} {h * .56} V{h}Z", "#3b1f5e", 0) + shape(f"M0 {h} V{h * .8} Q{w * .3} {h * .68} {w * .6} {h * .8} T{w} {h * .74} V{h}Z", "#2b1745", 0)
    bats = "".join(at(x, y, signs.bat("#2b1745"), scale=s) for x, y, s in ((moon[0] - 62, moon[1] - 20, .34), (moon[0] + 58, moon[1] + 30, .24), (w * .34, 34, .26)))
    return panel(w, h, r, gold=False) + cut + f'<g clip-path="url(#night{w})">{sky}{hills}{bats}</g>' + rect(6, 6, w - 12, h - 12, r - 5, line=1.8, ink=GOLD, extra='opacity=".85"')


def night(w, h, heading, *parts, moon=None):
    return drawn(picture(w, h, haunted(w, h, moon or (w - 110, 66)), title(w / 2, 42, heading, 28, "#fff0c0", ORANGE), *parts))


PIECES = {piece.name: piece for piece in FURNITURE}


# Masquerade

def free(x, y):
    """Where a costume has room that isn't there yet."""
    return drawn(picture(118, 214, rect(2, 2, 114, 210, 12, line=2, ink="#8a63b8", extra='stroke-dasharray="9 7" opacity=".7"'), at(59, 82, MASK, scale=.62, alpha=.35), text(59, 142, "更多时装", 15, PALE, line=2.4), text(59, 164, "敬请期待", 15, PALE, line=2.4)), x, y)


def masquerade():
    """Candies above, three pieces of furniture and three costumes to trade them for, the ways to the ball below."""
    shelf = lambda w, said: picture(w, 262, well(w, 262, 13), text(16, 27, said, 17, CREAM, anchor="start"))
    return [night(784, 448, "化装舞会", at(300, 32, MASK, scale=.42, turn=-10), at(484, 32, MASK, scale=.42, turn=10, mirror=True), moon=(88, 30)), drawn(picture(596, 44, rect(1, 1, 594, 42, 14, "#1b0f2e", 1.6, extra='fill-opacity=".82"'), at(25, 22, signs.candy(), scale=.34)), 16, 58), words("label_tanguo", 64, 68, 540, 16, YELLOW),
            press("btn_goumaitangguo", 624, 58, 144, 44, CYAN, "购买糖果", size=18), drawn(shelf(372, "限定家具"), 16, 112), place("rect_jiajuduihuan", 19, 146, 366, 222), drawn(shelf(372, "舞会时装"), 396, 112), free(645, 147), place("rect_fuzhuang", 399, 146, 366, 222),
            press("btn_canjiapaidui", 222, 386, 164, 50, PINK, "参加派对"), press("btn_kaiwuhui", 402, 386, 164, 50, CYAN, "开舞会"), leave("btn_quxiao", 784)]


def dressing():
    """Only the costumes, beside somebody who wears one. Three have room."""
    stand = picture(170, 262, rect(1, 1, 168, 260, 13, ray("#e89a5a", "#4a2b73"), 2), disc(85, 226, 58, "#2b1038", 0, ry=12, extra='opacity=".45"'), at(85, 104, figure(FAIR, PLUM, "long", VIOLET, "#2b2b4e", "smile", lady=True, extras=("tophat",), skirt=True)), at(85, 84, MASK, scale=.56), sparkle(30, 44, 9), sparkle(142, 66, 7, CYAN), text(85, 250, "今晚你是谁？", 16, CREAM))
    return [night(600, 404, "群魔乱舞", moon=(88, 30)), drawn(picture(424, 44, rect(1, 1, 422, 42, 14, "#1b0f2e", 1.6, extra='fill-opacity=".82"'), at(25, 22, signs.candy(), scale=.34)), 16, 58), words("label_tangguo", 62, 69, 374, 14, YELLOW),
            press("btn_goumaitangguo", 448, 58, 136, 44, CYAN, "购买糖果", size=18), drawn(stand, 16, 116), drawn(picture(392, 262, well(392, 262, 13), text(16, 27, "挑一套，去舞会", 17, CREAM, anchor="start")), 192, 116), free(455, 152), place("rect_fuzhuangduihuan", 198, 150, 380, 224), leave("btn_quxiao", 600)]


def trade(w, h, field, *more):
    """A thing to trade candies for: its picture in the light, the price, one button."""
    return cell(picture(w, h, plate(w, h, 12), rect(8, 8, w - 16, field, 10, ray("#c9a0f0", "#4a2b73"), 1.6)), *more)


def furniture():
    return trade(122, 218, 118, place("RECT_ICON", 19, 22, 84, 84), drawn(icon(24, signs.candy()), 8, 134), words("label_wupinjiage", 33, 134, 88, 15, YELLOW), press("btn_duihuan", 7, 164, 108, 44, PINK, "兑 换", size=18))


def costume():
    """A costume to exchange: as high as the furniture beside it, with buttons for a finger. Under them it says that it is owned."""
    return trade(122, 218, 118, drawn(picture(108, 44, text(54, 28, "已拥有", 17, MINT)), 7, 164), place("rect_fuzhuang", 11, 12, 100, 106), drawn(icon(24, signs.candy()), 8, 134, "pic_tangguo"), drawn(icon(24, signs.card()), 8, 134, "pic_jifen"), words("label_wupinjiage", 33, 134, 88, 15, YELLOW), press("btn_duihuan", 7, 164, 108, 44, PINK, "兑 换", size=18), press("btn_huashen", 7, 164, 108, 44, MINT, "化 身", size=18))


# Halloween

STAGES = (2, 3, 5, 8, 12)  # the club's level at which each begins


def adventure():
    """Five stages along a path, each with a gift of the club and one for the farm."""
    parts = []
    for i, level in enumerate(STAGES, 1):
        x = 17 + (i - 1) * 151
        card = picture(146, 306, rect(1, 1, 144, 304, 14, "#1b0f2e", 2, extra='fill-opacity=".8"'), rect(3.6, 3.6, 138.8, 298.8, 11, line=1.3, ink=ORANGE, extra='opacity=".75"'), at(73, 47, signs.pumpkin(), scale=.74), text(73, 100, f"夜店{level}级", 18, CREAM), *(rect(8, y, 130, 92, 10, "#5b3789", 1.4, extra='fill-opacity=".75"') + text(73, y + 72, "已领取", 16, MINT, line=2.6) for y in (112, 208)))
        def gift(name, tip, y, sign, said):
            return [drawn(picture(130, 46, at(26, 24, sign, scale=.36), text(50, 30, said, 15, CREAM, anchor="start")), x + 8, y), place(f"{tip}{i}", x + 8, y, 130, 46), press(f"{name}{i}", x + 15, y + 45, 116, 44, PINK, "领 取", size=18)]
        parts += [drawn(card, x, 62), *gift("btn_nitevolingqu", "tips_nitevolibao", 174, signs.gift(ORANGE, VIOLET), "夜店礼"), *gift("btn_nongchanglingqu", "tips_nongchanglibao", 270, signs.seeds(ORANGE), "农场礼"),
                  drawn(icon(42, signs.tick()), x + 98, 68, f"pic_gou{i}"), drawn(icon(38, signs.lock()), x + 100, 70, f"pic_weiwancheng{i}")]
    games = [press(f"btn_icon{i}", 20 + (i - 1) * 150, 382, 142, 46, c, said, size=17) for i, (c, said) in enumerate(((MINT, "KX农场"), (CYAN, "更多游戏"), (VIOLET, "万圣活动")), 1)]
    return [night(784, 442, "万圣节大冒险", moon=(88, 30)), *parts, *games, drawn(picture(300, 34, text(296, 23, "升级夜店，一站一站领礼物", 15, CREAM, anchor="end")), 466, 389), leave("btn_quxiao", 784)]


def club_gift():
    """Up to six things; the first ones stand in the middle, as most boxes hold two. Who gets less takes holder and count away."""
    slot = picture(88, 88, rect(1, 1, 86, 86, 14, ray("#c9a0f0", "#4a2b73"), 2), rect(4, 4, 80, 80, 11, line=1.4, ink=GOLD, extra='opacity=".7"'))
    x = {n: 266 + k * 96 for n, k in ((1, -.0), (2, 1), (3, -1), (4, 2), (5, -2), (6, 3))}
    return [night(620, 320, "恭喜获得", sparkle(120, 60, 12), sparkle(500, 66, 10)), *(part for n in range(1, 7) for part in (group(f"pic_icon{n}", x[n] - 48, 104, drawn(slot), place("rect_icon", 8, 8, 72, 72)), words(f"label_{n}", x[n] - 52, 198, 96, 18, YELLOW, "center"))),
            press("btn_guanbi", 230, 248, 160, 50, PINK, "收 下", size=21), hidden(press("btn_queding", 410, 250, 120, 46, CYAN, "分 享"))]


def farm_gift():
    crate = at(240, 128, disc(0, 0, 104, halo("#ffb060")), signs.crate() + "".join(at(x, y, signs.pumpkin(), scale=.5) for x, y in ((-24, -34), (26, -36), (0, -52))), scale=1.05)
    return [night(480, 340, "农场礼包", crate), words("label_1", 30, 208, 420, 17, CREAM, "center", height=50), press("btn_guanbi", 84, 272, 148, 50, PINK, "知道了"), press("btn_nongchang", 248, 272, 148, 50, CYAN, "去农场"), hidden(press("btn_queding", 400, 60, 60, 44, CYAN, "分享", size=15))]


def member_gift():
    """Two gifts for members of the platform, and where to become one."""
    bar, sound, floor = (f'<svg x="{x}" y="{y}" width="{w}" height="{w}" viewBox="0 0 83 83">{piece_icon(PIECES[name])}</svg>' for name, x, y, w in (("南瓜吧台", 4, 14, 96), ("南瓜音箱", 104, 20, 60), ("南瓜舞池", 84, 70, 82)))
    things = floor + bar + sound
    dressed = at(88, 88, figure(FAIR, PLUM, "long", VIOLET, "#2b2b4e", "fangs", lady=True, extras=("tophat",), skirt=True), scale=.62)
    def card(x, name, sign, said, below):
        return [drawn(picture(260, 226, plate(260, 226), rect(42, 12, 176, 146, 12, ray("#e89a5a", "#4a2b73"), 2), f'<clipPath id="in{x}"><rect x="43" y="13" width="174" height="144" rx="11"/></clipPath><g clip-path="url(#in{x})">', at(42, 0, sign), "</g>", text(130, 184, said, 19, CREAM), text(130, 208, below, 14, PALE, line=2.4)), x, 56), press(name, x + 55, 290, 150, 48, PINK, "领 取")]
    return [night(580, 416, "会员万圣礼"), *card(20, "btn_lingqujiaju", things, "南瓜家具三件", "吧台、音箱和舞池"), *card(300, "btn_lingqushizhuang", dressed, "万圣节时装", "派对里最抢眼的一套"),
            *(press(name, 20 + i * 182, 354, 176, 46, CYAN, said, size=17) for i, (name, said) in enumerate((("btn_vermo", "开通Vermo"), ("btn_calix", "开通Calix"), ("btn_kaitonghuiyuan", "开通会员")))), leave("btn_quxiao", 580)]


def stage(folder):
    put_skins(folder, "res/ui/ui_masquerade", {"club_jiamianhuodong": masquerade(), "club_wanshenjielibao_m": member_gift()})
    put_skins(folder, "res/ui/ui_halloweenAct", {"club_wanshenjiadamaoxian": adventure(), "club_wanshenjielibao": club_gift(), "club_nognchanglibao": farm_gift()})
    put_skins(folder, "res/ui/ui_halloween", {"club_qunmoluanwu": dressing()})
    put_skins(folder, "res/ui/ui_main", {"item_jiajuduihuan": furniture(), "item_fuzhuangduihuan": costume()})

"""The pieces of the windows that list things: messages, notices, the bag, friends, tasks, recharge."""
import signs
from kit import (CREAM, GOLD, INK, MINT, PINK, RED, VIOLET, WHITE, at, button, disc, down, halo, hollow, icon, lit, panel, picture, push, put, ray, rect,
                 sparkle, strip, text, title, trace)


def row(w, h):
    """One entry of a list over the whole width."""
    return picture(w, h, rect(1, 1, w - 2, h - 2, 11, down("#7a4fb0", "#4a2b73"), 1.8), trace(f"M12 3.400 H{w - 12}", WHITE, 1.4, 'opacity=".35"'))


def card(w, h, window):
    """A card with a window for a picture of this size in its upper part."""
    return picture(w, h, rect(1, 1, w - 2, h - 2, 11, down("#8f63cc", "#4a2b73"), 1.8), rect((w - window) / 2, 24, window, window, 8, ray("#a27bdc", "#5b3789"), 1.4), trace(f"M12 3.400 H{w - 12}", WHITE, 1.4, 'opacity=".4"'))


def chosen(w, h):
    """What marks the chosen card."""
    return picture(w, h, rect(3.5, 3.5, w - 7, h - 7, 12, line=6.5, ink=INK), rect(3.5, 3.5, w - 7, h - 7, 12, line=4, ink=GOLD), trace(f"M14 3.500 H{w * .6:.0f}", WHITE, 1.8, 'opacity=".7"'))


def stage(folder):
    put(folder, "resource/lists", {
        "png.xiaoxizhongxin.tab_xinxi": strip(120, 50, button(120, 50, VIOLET) + at(26, 22, signs.letter(), scale=.3) + text(74, 29, "信息", 18), button(120, 50, GOLD, True) + at(26, 25, signs.letter(), scale=.3) + text(74, 32, "信息", 18)),
        "png.xiaoxizhongxin.tab_liwu": strip(120, 50, button(120, 50, VIOLET) + at(26, 22, signs.gift(), scale=.3) + text(74, 29, "礼物", 18), button(120, 50, GOLD, True) + at(26, 25, signs.gift(), scale=.3) + text(74, 32, "礼物", 18)),
        "png.xiaoxizhongxin.bg_tiao": row(740, 82),
        "png.gonggao.an": picture(60, 60, rect(0, 0, 60, 60, 12, "#120820", extra='fill-opacity=".62"')),
        "png.gonggao.btn_ye": strip(30, 30, disc(15, 15, 10, down("#5b3789", "#2b1745"), 2), disc(15, 15, 12, down("#ffe08a", "#ffb02e"), 2) + disc(12, 11, 3, WHITE, extra='opacity=".7"')),
        "png.gonggao.new": icon(12, signs.bubble()),
        "png.wupin.kapian": card(108, 118, 70),
        "png.wupin.kuang": chosen(112, 122),
        "png.renwu.new": picture(26, 26, at(13, 13, signs.burst("新", RED, 40), scale=.26)),
        "png.renwu.bg_neirong": picture(320, 120, hollow(320, 120, 12)),
        "png.haoyou.btn_yaoqing": push(64, 64, PINK, at(0, 0, signs.letter(), scale=.42)),
        "png.haoyou.btn_tianjia": push(64, 64, MINT, at(0, 0, signs.people(), scale=.4) + at(15, 13, signs.PLUS, scale=.22)),
        "png.chongz.pic": picture(230, 406, panel(230, 406, 16, top="#d0408a", bottom="#5b2a9a"), disc(115, 202, 112, halo("#ffe9a0")), at(115, 206, signs.coins(5), scale=1.6), title(115, 72, "金币充值", 34), text(115, 358, "让夜店更闪亮", 21, CREAM), sparkle(40, 122, 13), sparkle(192, 116, 10), sparkle(194, 300, 13), sparkle(34, 290, 9)),
        "png.common.sign_new": picture(44, 22, rect(1, 1, 42, 20, 10, lit(RED), 1.6), text(22, 15.5, "NEW", 12, CREAM, line=1.8)),
    })

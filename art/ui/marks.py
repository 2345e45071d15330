"""The pack that is loaded right after login: what lies on the club's floor and floats over heads, numbers, tips; and the
pack that is there from the start, with its pending box."""
import signs
from common import PLACEHOLDER
from drinks import DRINKS
from faces import VAMPIRES
from kit import (CREAM, CYAN, GOLD, INK, MINT, ORANGE, PINK, RED, VIOLET, at, bar, disc, down, grey, halo, hollow, icon, lit, panel, picture, ray, rect, shade,
                 shape, shine, sparkle, text, trace, track)
from skins import drawn, group, looks, place, press, put_skins, states, tipped, touch, words

DARK = "#3a1a4a"


def digits(size, top, bottom, ink, w):
    """Thirteen pictures of one width, from their upper left corner: 1 to 9, 0, plus, minus, point."""
    return looks("", 0, 0, *(picture(w, round(size * 1.3), text(w / 2, size, sign, size, down(top, bottom), ink, line=size * .2)) for sign in "1234567890+-."))


def thought(r, icon_size):
    """A bubble over somebody's head, whose feet are the origin."""
    y = -118 - r
    return [drawn(picture(r * 2 + 8, r * 2 + 24, disc(r + 4, r + 4, r, down("#fffaf0", "#ffe3c2"), 2), disc(r - 2, r * 2 + 11, 5, CREAM, 1.8), disc(r - 8, r * 2 + 19, 3, CREAM, 1.5), shine(f"M{r * .5:.0f} {r * .7:.0f} Q{r * .7:.0f} {r * .4:.0f} {r * 1.1:.0f} {r * .35:.0f}", 2)), -r - 4, y - r)]


def close():
    """The sign that closes a window."""
    return signs.bubble(46, PINK) + at(0, 0, signs.CROSS, scale=.85)


def sheet(w, h, dark=True):
    """A plate for a tip."""
    return picture(w, h, rect(1, 1, w - 2, h - 2, 10, down("#3b2160", "#1b0f2e") if dark else down("#fffaf0", "#ffe9d2"), 1.8, extra='fill-opacity=".94"'), rect(3.5, 3.5, w - 7, h - 7, 8, line=1.2, ink="#a77be0" if dark else PINK, extra='opacity=".6"'))


def notice(words_, sign, w=110):
    return picture(w, 34, rect(16, 4, w - 18, 26, 13, down("#3b2160", "#1b0f2e"), 1.8), at(18, 17, sign, scale=.32), text((w + 26) / 2, 22.5, words_, 14, CREAM, line=2.4))


def worker_tip():
    """Unfolds over a hired worker, whose corner is 35 left of and 172 above the feet."""
    signs_of = (("pic_dj", signs.phonograph()), ("pic_tiaojiushi", DRINKS[11][1]), ("pic_fuwuyuan", signs.waiter_bell()), ("pic_baoan", signs.badge(CYAN, "★")), ("pic_lingwu", signs.star()))
    return group("tipsdonghua", 0, 0, drawn(sheet(48, 54), first=1, last=3), drawn(sheet(90, 54), first=4, last=8), drawn(sheet(146, 54), first=9),
                 group("touxiang", 5, 5, drawn(picture(44, 44, rect(1, 1, 42, 42, 8, VIOLET, 1.6))), place("pic_touxiang", 2, 2, 40, 40)),
                 group("tipsneirong", 54, 28, words("label_guyongtime", 0, 0, 88, 14, "#ffe08a", "center"), first=6), *(drawn(icon(24, one), 86, 5, name, first=13) for name, one in signs_of), frames=13)


def spy_tip():
    """Opens over a spy vampire: a strip, which is higher when there is something to do."""
    return group("tipsdonghua_jiandiexixuegui", 0, 0, drawn(sheet(56, 56), first=1, last=4), drawn(sheet(120, 56), first=5, last=9), drawn(sheet(200, 56), 0, 0, "pic_duan", first=10), drawn(sheet(200, 128), 0, 0, "pic_chang", first=13, visible=False),
                 group("touxiang", 6, 6, drawn(picture(44, 44, rect(1, 1, 42, 42, 8, VIOLET, 1.6))), place("pic_touxiang", 2, 2, 40, 40)),
                 words("label_wenzi1", 56, 6, 128, 14, "#ffe08a", first=13), words("label_wenzi2", 56, 28, 138, 14, first=13), words("label_wenzi3", 10, 54, 182, 14, "#d9c2ff", first=13),
                 *({**press(name, 50, 80, 100, 40, colour, caption, size=17), "first": 13} for name, colour, caption in (("btn_jubao", PINK, "举 报"), ("btn_moshou", ORANGE, "没 收"), ("btn_huishou", CYAN, "召 回"))), frames=13)


def spies():
    """The five vampires that can be sent out to spy, at the right edge of a friend's club."""
    names = ("伯爵", "血玫瑰", "冰牙", "夜夫人", "血族之王")
    def one(n, locked):
        face = at(27, 28, VAMPIRES[n], scale=.42)
        return picture(298, 58, rect(1, 1, 296, 56, 12, down("#5b3789", "#2b1745"), 1.8), rect(4, 4, 50, 50, 9, "#8f1633" if not locked else "#4a465c", 1.6), grey(face) if locked else face, at(42, 42, signs.lock(), scale=.2) if locked else "", text(68, 35, names[n], 17, CREAM if not locked else "#b8b0c4", anchor="start", line=3))
    return [tipped(icon(48, signs.holy_water(1)), 4, 4, "pic_sengshui"), press("btn_spyVampire", 286, 120, 26, 60, PINK, sign=at(0, 0, signs.LEFT, scale=.28)),
            group("group_tanchu", -15, 0, *(group(f"pic_xinvampire{n + 1}", 0, n * 62, drawn(one(n, False), first=1, last=1), drawn(one(n, True), first=2, last=2), press("btn_zhaohuan", 200, 8, 84, 42, PINK, "召 唤", size=17),
                                                      drawn(picture(84, 30, text(42, 21, "工作中", 17, GOLD)), 200, 14, "pic_gongzuozhong"), frames=2) for n in range(5)))]


def event(sign, colour, done=False):
    return at(0, 0, disc(0, 3, 46, shade(colour, .45), 4), disc(0, 0, 46, down("#ffe08a", "#e8952a"), 4), disc(0, 0, 38, down(shade(colour, 1.1), shade(colour, .65)), 3), at(0, 0, sign, scale=.6), at(26, 26, signs.tick(), scale=.45) if done else "")


def pointer(w):
    """A frame of this width with an arrow above it, which glows and nods."""
    def look(first, ink, nod):
        glow = (rect(6, 44, w, 70, 12, line=line, ink=ink, extra=f'opacity="{a}"') for line, a in ((12, .2), (7, .35), (3, 1)))
        return drawn(picture(w + 14, 120, *glow, at(6 + w / 2, 18 + nod, signs.arrow(), scale=.34, turn=180)), first=first, last=first + 3)
    return group("", 0, 0, look(1, "#ffd84a", 0), look(5, "#ffe98a", 3), look(9, "#ff9a3c", 5), frames=12)


def stage(folder):
    busy = [drawn(sheet(260, 76)), drawn(icon(40, signs.hourglass()), 16, 18), words("label_content", 62, 25, 186, 17, align="center")]
    put_skins(folder, "res/mui/login", {
        "club_denglu": [], "club_loading": [words("label_baifenbi", 0, 0, 100), group("group_jindutiao", 0, 24)],
        "wnd_tips_save": busy,
        "club_toolTip": [drawn(sheet(120, 60), name="bkg"), words("content", 12, 12, 200, 14, lines=6)],
    }, {"png.common.placeholder": PLACEHOLDER})
    plain = {
        "pic_money": icon(46, signs.notes()), "pic_1qian": picture(64, 54, at(32, 30, signs.money_pile(3), scale=.62)), "pic_1wan": picture(84, 70, at(42, 38, signs.money_pile(6), scale=.8)),
        "pic_dating": picture(50, 46, at(22, 25, signs.notes(), scale=.44), at(39, 12, signs.star(), scale=.2)),
        "pic_exp": icon(38, signs.exp()), "pic_hart": icon(44, signs.heart()),
        "pic_koutili": picture(64, 36, at(17, 18, signs.bolt(), scale=.34), text(44, 25, "-1", 20, "#ffb0a0")),
        "pic_weixiuwancheng": notice("维修完成", signs.wrench(), 116), "pic_duihuan": icon(54, at(0, 0, signs.trophy(GOLD), scale=.62) + at(0, 0, trace("M-40 14 A42 42 0 0 0 30 30 M40 -14 A42 42 0 0 0 -30 -30", INK, 14) + trace("M-40 14 A42 42 0 0 0 30 30 M40 -14 A42 42 0 0 0 -30 -30", MINT, 7) + shape("M22 20 L44 24 L32 42Z M-22 -20 L-44 -24 L-32 -42Z", MINT, 3))),
        "pic_huaixixuegui": icon(52, signs.bat("#b0265a") + at(28, 24, signs.notes(), scale=.42)), "pic_jiasu": icon(52, event(signs.clock(), CYAN) + at(28, 22, signs.bolt(), scale=.5)),
        "black_50": picture(40, 40, rect(0, 0, 40, 40, 0, "#000000", extra='fill-opacity=".5"')),
        "tips_baisedi": picture(120, 60, rect(1, 1, 118, 80, 14, "#fffaf2", 1.8, extra='fill-opacity=".94"')), "wnd_tips3": sheet(120, 46),
    }
    put_skins(folder, "res/ui/ui_main", {
        "num_moneyadd": digits(24, "#fff3b0", "#ffb52e", "#7a3a10", 24), "num_clubexp": digits(24, "#d9ffe9", "#3fcf8a", "#0f4a3a", 24), "num_moneyaddxixuegui": digits(38, "#fff3b0", "#ff8a2e", "#7a1a30", 30),
        "pic_shadow": [drawn(picture(60, 28, disc(30, 14, 28, ray("#0c0418", "#0c0418"), extra='opacity=".18"', ry=12), disc(30, 14, 22, "#0c0418", extra='opacity=".2"', ry=9)), -30, -14)],
        "label_playername": [words("label_name", -80, -124, 160, 14, align="center"), words("label_meilizhi", -80, -158, 160, 14, "#ffb0da", "center", visible=False),
                             group("group_chenghao", -80, -142, words("label_chenhao", 0, 0, 160, 14, "#ffe08a", "center"), drawn(icon(20, signs.crown()), 4, 0, "pic_chenghao", visible=False))],
        "pic_bubble": thought(27, 36) + [place("rect_icon", -18, -163, 36, 36), drawn(icon(24, signs.tick()), 8, -140, "pic_good"), drawn(icon(22, signs.cross()), 8, -140, "pic_bad")],
        "pic_bubble2": thought(40, 60) + [place("pic_icon", -30, -188, 60, 60), drawn(icon(32, signs.tick()), 12, -152, "pic_good"), drawn(icon(30, signs.cross()), 12, -152, "pic_bad")],
        "pic_icon": [drawn(picture(56, 56, disc(28, 28, 27, halo("#ffd84a")), disc(28, 28, 17, halo("#fff6d8"))), -8, -8), place("icon", 0, 0, 40, 40)],
        "pic_baofang": [drawn(icon(42, signs.notes()), -21, -21, "pic_money", visible=False), drawn(icon(40, signs.heart()), -14, -36, "pic_xin"), drawn(icon(38, signs.dice()), -25, -35, "pic_saizi")],
        "pic_baofangexp": [drawn(sheet(130, 32)), words("label_pingjia", 4, 5, 122, 14, "#b8ffd9", "center")],
        "pic_huizhang": [drawn(icon(30, signs.badge(CYAN, "★")))], "pic_shouqian": [touch("btn_shouqian", 0, 0, 52, event(signs.notes(), VIOLET))],
        "pic_shangyeshouqian": [drawn(icon(58, event(signs.notes(), VIOLET)), -29, -140)], "pic_xiuli": [drawn(icon(58, event(signs.wrench(), RED)), -29, -144)],
        "mov_banjiazhong": group("", 0, 0, *(drawn(picture(240, 110, rect(1, 1, 238, 108, 16, down("#3b2160", "#1b0f2e"), 2, extra='fill-opacity=".92"'), trace(f"M{16 + i % 3 * 6} 74 H226", CREAM, 3, 'stroke-dasharray="12 12"'), at(56 + i * 12, 48 + i % 2, signs.truck(), scale=.52), text(120, 98, "搬家中", 16, CREAM)),
                                                     -120, -55, first=i + 1, last=i + 1) for i in range(12)), frames=12),
        # The lock is always there; what lies under it shines once the room can be unlocked.
        "btn_dianjijiesuo": [drawn(picture(84, 88, shape("M42 46 L82 66 L42 86 L2 66Z", "#5d4f80", 2))), drawn(picture(84, 88, disc(42, 46, 41, halo("#ffe98a")), shape("M42 46 L82 66 L42 86 L2 66Z", lit(VIOLET), 2)), 0, 0, "pic_jiesuo"),
                             drawn(picture(84, 88, at(42, 34, signs.lock(), scale=.62))), words("lable_jiesuotiaojian", -14, -42, 140, 14, "#ffe08a", "center", value="解锁条件"),
                             group("group_jiesuotiaojian", -14, -22, words("lable_jiesuotiaojian", 0, 0, 140, 14, "#ffffff", "center"))],
        "item_renwubtn2": [states("btn_renwutubiao", 0, 0, *(picture(50, 56, shape("M4 12 Q4 2 14 2 H36 Q46 2 46 12 V36 Q46 46 36 46 H31 L25 54 L19 46 H14 Q4 46 4 36Z", f, 2)) for f in (down("#fffaf0", "#ffe3c2"), "#ffd9b0", "#b8b0c4", down("#fffaf0", "#ffe3c2")))), place("pic_30X30", 9, 8, 30, 30),
                           drawn(icon(20, signs.tick()), 30, 30, "pic_good")],
        # Its lower edge lies above a piece that stands at the origin.
        "tips_jiaju": [drawn(sheet(170, 104), -85, -222), words("label_tips", -75, -216, 150, 14, lines=3), drawn(track(150, 14), -75, -140), drawn(bar(146, 10, MINT), -73, -138, "jdt_1")],
        "wnd_guyongtips": [worker_tip()], "wnd_jiandiexixuegui": [spy_tip()],
        "wnd_tips": [drawn(picture(380, 210, panel(380, 210))), words("label_content", 28, 34, 324, 17, align="center", lines=4), press("btn_queding", 136, 150, 108, 42, PINK, "确 定")],
        "wnd_tips_save": busy, "label_tips3": [words("label_tips", 12, 10, 240, 14, lines=4)],
        "wnd_banjiatips": [drawn(picture(400, 374, panel(400, 374))), place("rect_bg", 40, 72, 320, 190), drawn(picture(324, 194, rect(1, 1, 322, 192, 12, line=2)), 38, 70), words("label_biaoti", 40, 26, 320, 22, "#ffe08a", "center"), words("label_shuoming", 30, 268, 340, 14, align="center", lines=2),
                           press("btn_quxiao", 80, 318, 112, 44, CYAN, "关 闭"), press("btn_fenxiang", 208, 318, 112, 44, PINK, "分 享")],
        "group_youcehuodong": [touch("btn_huodong3", 0, 0, 58, event(signs.pumpkin(), VIOLET)), touch("btn_huodong2", 0, 66, 58, event(signs.gift(), VIOLET)), touch("btn_guoqinhuikui", 0, 132, 58, event(signs.trophy(GOLD), "#d0408a")),
                               touch("btn_guoqinhuikuiOK", 0, 132, 58, event(signs.trophy(GOLD), "#d0408a", True)), drawn(notice("任务完成", signs.tick(), 112), -116, 12, "tips_renwuwancheng"), drawn(notice("任务完成", signs.tick(), 112), -116, 144, "tips_renwuwancheng2")],
        "pic_fangxing": pointer(76), "pic_changfangxing": pointer(124),
        "pic_jietu": [drawn(picture(204, 274, rect(23, 23, 158, 228, 0, line=8, ink=INK), rect(23, 23, 158, 228, 0, line=5, ink=GOLD), *(at(x, y, disc(0, 0, 9, CREAM, 2.2)) for x, y in ((23, 23), (181, 23), (23, 251))), rect(172, 242, 32, 32, 9, lit(PINK), 2), at(188, 258, signs.arrow(CREAM), scale=.24, turn=135)))],
        "group_menu": [drawn(sheet(150, 58)), press("btn_queding", 8, 8, 64, 42, MINT, sign=at(0, 0, signs.TICK, scale=.3)), press("btn_quxiao", 78, 8, 64, 42, PINK, sign=at(0, 0, signs.CROSS, scale=.3))],
        # Vampires that spy
        "club_jiandiexixuegui": spies(),
        "club_chumotishi": [drawn(picture(460, 418, panel(460, 418), hollow(412, 308, 10, 24, 54), text(230, 38, "间谍报告", 24, GOLD))), words("label_tips", 36, 60, 388, 14, lines=14), touch("btn_quxiao", 410, 8, 42, close()), press("btn_shangyiye", 140, 368, 44, 40, CYAN, sign=at(0, 0, signs.LEFT, scale=.28)),
                            words("label_fenyeshop", 184, 376, 92, 15, align="center"), press("btn_xiayiye", 276, 368, 44, 40, CYAN, sign=at(0, 0, signs.LEFT, scale=.28, mirror=True))],
        "club_huishouxixuegui1": [drawn(picture(380, 210, panel(380, 210), rect(24, 28, 76, 76, 10, VIOLET, 2))), place("pic_touxiang", 27, 31, 70, 70), words("label_name", 14, 108, 96, 14, "#ffe08a", "center"), words("label_tips", 116, 28, 236, 14, lines=5), drawn(icon(44, signs.holy_water(1)), 316, 112, "pic_shiyongshengsui"),
                                  press("btn_queding", 143, 153, 96, 40, PINK, "确 定"), touch("btn_quxiao", 332, 6, 40, close())],
        # Rewards and exchanges
        "club_renwujiangli": [drawn(picture(420, 300, panel(420, 300), text(210, 44, "任务完成", 26, GOLD), sparkle(92, 36, 10), sparkle(328, 36, 10))), words("label_guli", 30, 62, 360, 17, align="center"),
                              *(group(name, x, 104, drawn(picture(104, 104, rect(1, 1, 102, 102, 14, ray("#a27bdc", "#5b3789"), 2))), place("pic_icon", 2, 2, 100, 100), words("label_jianglineirong", -30, 108, 164, 15, "#ffe08a", "center")) for name, x in (("group_B", 158), ("group_A1", 84), ("group_A2", 232))),
                              press("btn_queding", 156, 246, 108, 42, PINK, "确 定")],
        "tips_duihuan": [group("group_tanchu", 0, 0, drawn(sheet(330, 96)), *(part for i in range(1, 5) for part in (place(f"pic_icon{i}", 10 + (i - 1) * 54, 14, 46, 46), words(f"label_shuliang{i}", 6 + (i - 1) * 54, 64, 54, 14, align="center"), drawn(icon(20, signs.tick()), 38 + (i - 1) * 54, 42, f"pic_OK{i}"))),
                               drawn(picture(24, 24, at(12, 12, signs.arrow(), scale=.22, turn=90)), 226, 26), place("pic_duihuan", 256, 8, 60, 60), words("label_miaoshu1", 238, 70, 92, 14, "#ffe08a", "center"))],
    }, plain)

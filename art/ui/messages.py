"""Skins of the older message windows: the message board, and the window in which gifts are given."""
import signs
from kit import CREAM, CYAN, GOLD, INK, PINK, VIOLET, WHITE, at, button, disc, down, hollow, icon, lit, picture, ray, rect, text, trace
from marks import sheet
from skins import drawn, field, group, looks, place, press, put_skins, words
from windows import input_box, leave, pages, tab, tickbox, window

SWATCHES = ("#a1a1a1", "#d17600", "#c8a500", "#af9001", "#98af01", "#00db05", "#00b132", "#0170c1", "#0060ff", "#0096ff")


def board():
    """The message board of a club. The text has room for 17 lines."""
    colours = group("group_zise", 18, 374, drawn(sheet(300, 48)), *(drawn(picture(26, 26, rect(1, 1, 24, 24, 6, c, 1.6)), 8 + i * 28.6, 11, f"btn_clor{i}") for i, c in enumerate(SWATCHES)), drawn(picture(30, 30, rect(1.5, 1.5, 27, 27, 8, line=2.5, ink=WHITE)), 6, 9, "pic_xuanzhong"))
    faces = group("group_biaoqin", 62, 252, drawn(sheet(300, 170)), place("rect_biaoqing", 12, 10, 276, 108), *pages(71, 122, "label_fenyeshop"))
    smile = disc(0, 0, 10, lit(GOLD), 2) + disc(-3.5, -2, 1.6, INK) + disc(3.5, -2, 1.6, INK) + trace("M-4 3 Q0 7 4 3", INK, 1.6)
    return [window(760, 470, "留言板", hollow(728, 334, 12, 16, 54, "#150a24", .9)), place("liuyantext", 24, 56, 714, 330), words("liuyanduixiang", 22, 394, 280, 14, "#ffe08a"), words("label_xitong", 310, 394, 430, 14, "#ff9ad0"), *pages(546, 9, "label_fenyeshop"),
            press("btn_zise", 18, 424, 42, 40, VIOLET, sign=disc(0, 0, 9, lit(PINK), 2)), press("btn_biaoqing", 62, 424, 42, 40, VIOLET, sign=smile), tickbox("btn_duoxuankuang", 108, 431), drawn(picture(56, 26, text(2, 19, "悄悄话", 15, CREAM, anchor="start")), 136, 431),
            drawn(input_box(346, 36), 196, 426), field("liuyanputin", 204, 432, 330, 15), press("btn_liuyan", 552, 423, 90, 42, PINK, "留 言", size=17.5), press("btn_qingkong", 650, 423, 90, 42, CYAN, "清 空", size=17.5), colours, faces, leave("btn_quxiao", 760)]


def gifts():
    """Answers on boards, and giving gifts: first a gift is chosen, then friends."""
    notices = group("group_xiaoxizhongxin", 20, 108, drawn(picture(720, 296, hollow(720, 296, 12))), place("rect_songlineirong", 8, 8, 704, 284), words("label_kong", 0, 130, 720, 18, "#d9c2ff", "center"),
                    group("item_liebiaoneirong", 0, 306, *pages(0, 0)), press("btn_yijianchuli", 590, 302, 130, 40, PINK, "全部忽略"))
    choice = group("groud_xuanzheliwu", 0, 42, drawn(picture(720, 252, hollow(720, 252, 12))), place("rect_liwu", 6, 8, 708, 236), group("item_liebiaoneirong", 0, 264, *pages(0, 0)),
                   press("btn_suoquliwu", 446, 260, 130, 40, CYAN, "索取礼物"), press("btn_fasongliwu", 590, 260, 130, 40, PINK, "赠送礼物"))
    chosen = picture(150, 252, rect(1, 1, 148, 250, 12, down("#7a4fb0", "#45276e"), 1.8), rect(30, 22, 90, 90, 12, ray("#c9a0f0", "#5b3789"), 2))
    friends = group("group_zengsongduixiang", 0, 0, drawn(chosen, 0, 42), place("pic_touxiang", 36, 70, 78, 78), words("label_wupin", 4, 160, 142, 16, "#ffe08a", "center"), press("btn_fanhui", 20, 248, 110, 36, VIOLET, "重选礼物"),
                    drawn(picture(562, 294, hollow(562, 294, 12)), 158, 0), place("rect_wanjia", 164, 6, 550, 282), words("label_shengyu", 0, 0, 150, 14, "#d9c2ff", "center", lines=2), group("item_liebiaoneirong", 158, 306, *pages(0, 0)),
                    press("btn_suijixuanzhong", 322, 302, 120, 40, VIOLET, "随机选择"), press("btn_quxiaoxuanzhe", 452, 302, 120, 40, VIOLET, "取消选择"), press("btn_fasongliwu", 590, 302, 130, 40, PINK, "赠送礼物"), press("btn_suoquliwu", 590, 302, 130, 40, CYAN, "索取礼物"),
                    group("group_yaoqinghaoyou", 230, 100, words("label_meiyou", 0, 0, 420, 18, "#d9c2ff", "center", value="今天没有可以选择的好友了"), press("bt_cd_yaoqing", 140, 44, 140, 40, PINK, "邀请好友")))
    giving = group("group_songli", 20, 108, tab("btn_mianfeiliwu", 0, 0, 120, "免费礼物"), tab("btn_zhenxiliwu", 126, 0, 120, "珍稀礼物"), choice, friends)
    def top(name, x, caption, sign):
        plain, current = (picture(130, 40, rect(1, 1, 128, 38, 10, fill, 1.8), at(26, 20, sign, scale=.27), text(78, 26, caption, 17)) for fill in (down("#7a4fb0", "#4b2b73"), down("#ffe08a", "#ffb02e")))
        return looks(name, x, 60, plain, current)
    return [window(760, 468, "礼物与留言"), top("btn_xiaoxizhongxin", 20, "留言回复", signs.letter()), top("btn_songli", 156, "送礼物", signs.gift()), notices, giving, leave("btn_quxiao", 760)]


def cell(w, h, back, *parts):
    """A cell of a list; it is lighter under the finger."""
    plain, pressed = (picture(w, h, rect(1, 1, w - 2, h - 2, 10, down(*fill), 1.8), back) for fill in (("#7a4fb0", "#45276e"), ("#8d62c4", "#553285")))
    return group("", 0, 0, drawn(plain, first=1, last=2), drawn(pressed, first=3, last=3), drawn(plain, first=4, last=8), *parts, frames=8)


def mark(x, y):
    """Empty, chosen, locked."""
    ring = disc(14, 14, 11, down("#ffe9cf", CREAM), 2)
    return looks("btn_danxuankuang", x, y, picture(28, 28, ring), picture(28, 28, ring, disc(14, 14, 6, lit(PINK), 1.5)), icon(28, signs.lock(), .27))


def stage(folder):
    put_skins(folder, "res/ui/ui_liuyan", {"xw_liuyan": board()})
    notice = cell(700, 62, at(580, 12, button(104, 38, PINK), text(52, 24, "处 理", 17)), place("pic_touxiang", 10, 8, 48, 48), words("label_mingzihebiaoti", 72, 19, 490, 16))
    put_skins(folder, "res/ui/ui_message", {
        "club_gift": gifts(), "item_zenglixitong": notice,
        "item_liwu": cell(174, 108, rect(10, 11, 66, 66, 10, ray("#c9a0f0", "#5b3789"), 1.8), place("pic_icon", 14, 16, 58, 58), mark(138, 8), words("label_wupin", 4, 82, 166, 14, align="center"), words("label_tiaojian", 80, 40, 92, 12, "#ffc94d", lines=2)),
        "item_zengsongduixiang": cell(180, 62, "", place("pic_touxiang", 8, 7, 48, 48), words("label_wanjaimingzi", 62, 7, 88, 14), words("label_dengji", 62, 31, 80, 13, "#ffe08a"), tickbox("btn_duoxuankuang", 150, 18)),
    })

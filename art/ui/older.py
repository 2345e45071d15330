"""Older screens that no button opens any more: everything in its place, and nothing more."""
import signs
from kit import CREAM, CYAN, GOLD, MINT, ORANGE, PINK, VIOLET, at, disc, down, grey, halo, hollow, icon, lit, picture, rect, text
from marks import sheet
from messages import cell
from skins import drawn, field, group, looks, place, press, put_skins, touch, words
from windows import BACK, NEXT, input_box, leave, tab, window

YELLOW, GREEN = "#ffe08a", "#9af0c8"


def row_of(name, count, x, y, step, sign, size):
    """Signs of which the game shows the first ones."""
    return [drawn(icon(size, sign), x + i * step, y, f"{name}{i + 1}") for i in range(count)]


def stars(name, x, y, size=18):
    return row_of(name, 5, x, y, size + 2, signs.star(), size)


def bar(name, x, y, w, colour, h=14):
    """What is full of a bar, over its groove."""
    return [drawn(picture(w, h, rect(1, 1, w - 2, h - 2, h / 2, "#1b0f2e", 1.4)), x, y), drawn(picture(w, h, rect(1, 1, w - 2, h - 2, h / 2, lit(colour), 1.4)), x, y, name)]


def caption(x, y, said, size=15, colour=CREAM):
    """Words that stay as they are; x is their left edge."""
    w = round(len(said) * size * 1.1) + 8
    return drawn(picture(w, size * 2, text(4, size * 1.35, said, size, colour, anchor="start", line=2.4)), x - 4, y - 4)


def note(w, h, heading, *parts, ok="btn_queding", said="确 定"):
    """A box that says something, with one button."""
    return [window(w, h, heading), *parts, press(ok, w / 2 - 60, h - 62, 120, 42, PINK, said)]


# Things

def bag():
    kinds = (("btn_wpquanbu", "全部"), ("btn_wpcailiao", "材料"), ("btn_wpgndj", "功能道具"), ("btn_wphddj", "活动道具"), ("btn_wpjl", "奖励"))
    turns = (("btn_shouye", "首页"), ("btn_shangyiye", "上一页"), ("btn_xiayiye", "下一页"), ("btn_weiye", "末页"))
    return [window(700, 420, "我的物品", hollow(652, 236, 12, 24, 106)), *(tab(name, 26 + i * 106, 62, 100, said) for i, (name, said) in enumerate(kinds)), place("rect_wupin", 31, 112, 642, 224),
            *(press(name, 26 + i * 92, 358, 86, 36, CYAN, said, size=14) for i, (name, said) in enumerate(turns)), press("bnt_shangcheng", 556, 355, 120, 42, PINK, "商 城"), leave("btn_quxiao", 700)]


def thing():
    return cell(136, 220, at(33, 40, rect(0, 0, 70, 70, 10, "#241238", 1.6, extra='fill-opacity=".6"')), words("label_wupin", 4, 10, 128, 14, align="center"), place("rect_wupingtupian", 38, 45, 60, 60),
                words("label_wupinshuliang", 4, 114, 128, 14, YELLOW, "center"), press("btn_shiyong", 23, 140, 90, 34, PINK, "使 用"), press("btn_maichulan", 23, 178, 90, 34, CYAN, "卖 出"))


def deal():
    """How many of a thing to buy or sell."""
    price = [drawn(icon(26, sign), 190, y, name) for y, end in ((110, ""), (196, "_s")) for name, sign in ((f"pic_jinbi{end}", signs.coin()), (f"pic_chaopiaoxiao{end}", signs.notes()))]
    tiers = [group(name, 150, 226, words("label_jiage", 0, 0, 180, 13, YELLOW)) for name in ("group_calix", "group_vermo", "group_kxhuiyuan")]
    counts = [press(name, x, 150, w, 34, colour, said) for name, x, w, colour, said in (("btn_zuixiao", 36, 62, VIOLET, "最少"), ("btn_jianyi", 106, 40, PINK, "－"), ("btn_jiayi", 228, 40, MINT, "＋"), ("btn_zuida", 276, 62, VIOLET, "最多"))]
    return [window(460, 320, "", hollow(96, 96, 12, 30, 44)), place("pic_item", 38, 52, 80, 80), words("label_name", 142, 44, 250, 20), words("label_wupin", 142, 76, 250, 14, "#c9b3e8"), caption(142, 112, "单价："), *price, words("label_danjia", 222, 112, 150, 16, YELLOW), *counts,
            drawn(picture(74, 34, rect(1, 1, 72, 32, 10, "#1b0f2e", 1.6)), 150, 150), words("label_shuliang", 150, 154, 74, 17, align="center"), caption(142, 198, "总价："), words("label_zongjia", 222, 198, 150, 16, YELLOW), *tiers, group("group_huishoutips", 150, 226, words("label_tips", 0, 0, 240, 13)),
            group("list_qiaobao", 0, 0, place("rect_jingbi", 360, 112, 80, 20), place("rect_chaopiao", 360, 136, 80, 20)), press("btn_queding", 98, 252, 120, 42, PINK, "确 定"), press("btn_chongzhi", 234, 252, 120, 42, CYAN, "充 值"), leave("btn_quxiao", 460)]


# Private rooms

def guest(i):
    x = 24 + (i - 1) * 246
    card = picture(236, 220, rect(1, 1, 234, 218, 12, down("#7a4fb0", "#45276e"), 1.8), *(text(100, y, said, 13, "#c9b3e8", anchor="start", line=2) for y, said in ((92, "时间"), (116, "经验"), (140, "钞票"))))
    return [group(f"group_keren{i}", x, 58, drawn(card), words("label_name", 10, 8, 216, 15), group("group_star", 98, 34, *stars("pic_star", 0, 0)), *(place(f"pic_touxiang{n}", 10 + (n - 1) * 42, 36, 38, 38) for n in (1, 2)),
                  *(place(f"rect_suoluetu{n}", 8 + (n - 1) * 42, 80, 40, 84) for n in (1, 2)), *(words(f"label_content{n}", 134, 55 + n * 24, 98, 13) for n in (1, 2, 3)), press("btn_jiarumingdan", 10, 176, 104, 36, CYAN, "加入名单", size=15), press("btn_jiedai1", 122, 176, 104, 36, PINK, "接 待")),
            drawn(picture(236, 220, hollow(236, 220, 12), text(118, 116, "等待客人光临", 17, "#c9b3e8")), x, 58, f"pic_dengdaidingdan{i}")]


def guest_board():
    kept = []
    for i in range(1, 6):
        x = 24 + (i - 1) * 147
        grade = [drawn(picture(120, 30, *(at(12 + n * 22, 15, signs.star(), scale=.2) for n in range(level))), 8, 10, f"pic_star{level}") for level in range(1, 6)]
        kept += [drawn(picture(140, 92, hollow(140, 92, 12)), x, 290), group(f"group_star{i}", x, 290, *grade, place("one", 0, 0, 140, 40)), press(f"btn_jiedai{i}", x + 8, 336, 84, 36, PINK, "接 待"), touch(f"btn_quxiaoxiao{i}", x + 96, 336, 36, signs.bubble(44, PINK) + at(0, 0, signs.CROSS, scale=.5)),
                 drawn(icon(60, signs.lock()), x + 40, 304, f"pic_suomingdan{i}")]
    member = group("group_vipjiesuo", 516, 58, drawn(picture(236, 220, hollow(236, 220, 12), at(118, 76, signs.lock(), scale=.6), text(118, 132, "三级会员的客人", 16, YELLOW))), press("btn_kaitong", 58, 162, 120, 42, PINK, "开 通"))
    return [window(780, 450, "包房客人"), *(part for i in (1, 2, 3) for part in guest(i)), member, *kept, press("btn_putongshuaxin", 24, 394, 112, 38, CYAN, "普通刷新", size=15), drawn(icon(26, signs.notes()), 142, 399), words("label_chaopiao", 172, 401, 90, 15, YELLOW),
            press("btn_gaojishuaxin", 272, 394, 112, 38, PINK, "高级刷新", size=15), drawn(icon(26, signs.coin()), 390, 399), words("label_jinbi", 420, 401, 60, 15, YELLOW), caption(520, 401, "下次更新："), words("label_time", 608, 400, 130, 16, YELLOW), leave("btn_quxiao", 780)]


def room():
    held = group("group_baofangxinxi1", 24, 108, drawn(picture(412, 130, hollow(412, 130, 12))), *(words(f"label_m{i + 1}", 20, 12 + i * 28, 372, 15) for i in range(4)), press("btn_chakan", 78, 142, 120, 42, PINK, "选择客人", size=16), press("btn_zhaugnxiu", 214, 142, 120, 42, CYAN, "装 修"))
    locked = group("group_jiesuotiaojian", 24, 108, drawn(picture(412, 130, hollow(412, 130, 12), at(206, 48, signs.lock(), scale=.6))), words("label_tiaojian", 20, 90, 372, 16, YELLOW, "center", value="夜店等级30"))
    return [window(460, 310, "包房信息"), *(tab(f"btn_{i}haofang", 24 + (i - 1) * 106, 62, 100, f"{i}号包房") for i in (1, 2, 3)), held, locked, leave("btn_quxiao", 460)]


def which_room():
    return [window(460, 210, "在哪里接待？"), *(part for i in (1, 2, 3) for part in (press(f"btn_{i}hao", 24 + (i - 1) * 140, 76, 132, 84, VIOLET, sign=text(0, -6, f"{i}号包房", 18)), words(f"label_lv{i}", 24 + (i - 1) * 140, 122, 132, 14, YELLOW, "center"))), leave("btn_quxiao", 460)]


# Drinks

def mixing():
    colours = [part for i, c in enumerate((PINK, MINT, GOLD, ORANGE), 1) for part in (drawn(picture(30, 30, disc(15, 15, 12, lit(c), 2)), 150 + i * 38, 330, f"tips_{i}"), drawn(icon(22, signs.lock()), 154 + i * 38, 334, f"pic_jiuchaosuo{i}"))]
    return [window(790, 470, "", hollow(762, 272, 12, 14, 50)), caption(26, 14, "调 酒", 24), place("rect_jiushui", 19, 52, 752, 268), place("rect_jiuchao", 22, 370, 580, 70), caption(26, 332, "调酒队列", 17), *colours, drawn(icon(24, signs.notes()), 350, 333), words("label_name", 378, 334, 70, 15, YELLOW),
            drawn(icon(24, signs.clock()), 450, 333), words("label_timespend", 478, 334, 84, 15), press("btn_tiaojiu", 622, 326, 150, 42, PINK, "开始调酒"), drawn(icon(24, signs.clock()), 622, 379, "pic_time"), words("label_timezhijiewancheng", 650, 380, 120, 15), press("btn_zhijiewancheng", 622, 406, 150, 42, CYAN, "直接完成"),
            press("btn_shangyiye", 560, 12, 40, 32, CYAN, sign=BACK), words("label_fenye", 602, 16, 70, 15, align="center"), press("btn_xiayiye", 674, 12, 40, 32, CYAN, sign=NEXT), place("tips_h1", 0, 0, 1, 1), place("item_zhegai", 0, 0, 1, 1), {**press("btn_vermo", 560, 330, 50, 30, VIOLET, "V"), "visible": False}, leave("btn_quxiao", 790)]


def drink():
    """A drink of the list, with its stock in two rows of barrels."""
    back = picture(184, 127, rect(1, 1, 182, 125, 10, down("#7a4fb0", "#45276e"), 1.8), at(6, 28, rect(0, 0, 62, 62, 9, "#241238", 1.5, extra='fill-opacity=".6"')))
    mix = group("group_tiaojiu", 6, 92, place("btn_tiaojiu1", 0, -64, 62, 62), words("label_money", 0, 0, 92, 12, YELLOW), words("label_usetime1", 0, 16, 92, 12))
    return [drawn(back), words("label_jiusuiname", 8, 4, 140, 14), place("pic_icon", 10, 32, 54, 54), mix, group("group_lv", 74, 28, *stars("pic_lv", 0, 0, 14)), place("rect_jiusui1", 74, 48, 106, 24), place("rect_jiusui2", 74, 74, 106, 24), press("btn_shengji", 126, 99, 54, 26, PINK, "升级", size=12),
            words("label_shengjikucunzhong", 74, 30, 106, 12, YELLOW, value="升级库存中"), words("label_usetime", 8, 104, 70, 13), press("btn_quxiaoxiao", 80, 99, 46, 26, CYAN, "取消", size=12), press("btn_zhijiewancheng", 128, 99, 52, 26, PINK, "完成", size=12), drawn(icon(44, signs.lock()), 71, 26, "pic_suotou"),
            words("label_jiesuotiaojian1", 4, 72, 178, 13, "#ff9a9a", "center"), press("btn_jiesuo", 48, 92, 90, 32, PINK, "解 锁"), place("tips_1", 6, 28, 62, 62), place("tips_2", 74, 48, 106, 50), place("btn_jiakuchun", 0, 0, 1, 1)]


def barrel():
    kinds = ((1, signs.barrel(MINT), 1), (2, signs.barrel(PINK), .6), (3, signs.barrel(PINK), 1), (5, grey(signs.barrel(VIOLET)), .35))
    return [drawn(picture(24, 24, at(12, 12, grey(signs.barrel(VIOLET)), scale=.24)), 0, 0, "pic_tong4"), *(drawn(picture(24, 24, at(12, 12, sign, scale=.24, alpha=alpha)), 0, 0, f"pic_tong{n}") for n, sign, alpha in kinds), touch("btn_kucunjiesuo", 0, 0, 24, signs.bubble(44, MINT) + at(0, 0, signs.PLUS, scale=.5))]


def glass():
    marks = [drawn(picture(52, 62, rect(2, 2, 48, 58, 9, line=3, ink=c)), 0, 0, name) for name, c in (("pic_fenhong", PINK), ("pic_lvse", MINT), ("pic_huagnse", GOLD), ("pic_chengse", ORANGE), ("pic_vermooff", VIOLET), ("pic_vermoon", VIOLET))]
    return [drawn(picture(52, 62, rect(2, 2, 48, 58, 9, "#241238", 2, "#a77be0"))), drawn(picture(44, 54, rect(0, 0, 44, 54, 6, "#c9308a", extra='opacity=".55"')), 4, 4, "jdt_jiuchaojindutiao"), drawn(picture(52, 62, at(26, 31, grey(signs.lock()), scale=.3)), 0, 0, "pic_weikaiqi"),
            group("group_teshu", 0, 0, *marks), group("group_lvsmall", 5, 48, *stars("pic_lv", 0, 0, 7)), touch("btn_kuozhanjiuchao", 8, 13, 36, signs.bubble(44, MINT) + at(0, 0, signs.PLUS, scale=.5)), touch("btn_quxiaoxiao", 30, 0, 22, signs.bubble(44, PINK) + at(0, 0, signs.CROSS, scale=.5))]


def material(count, image):
    return [drawn(picture(150, 146, rect(1, 1, 148, 144, 12, down("#7a4fb0", "#45276e"), 1.8), at(46, 30, rect(0, 0, 58, 58, 9, "#241238", 1.5, extra='fill-opacity=".6"')))), words("label_cailiaoming", 4, 5, 142, 14, align="center"), place(image, 50, 34, 50, 50), words(count, 4, 88, 142, 14, YELLOW, "center"),
            drawn(icon(40, signs.tick()), 55, 98, "pic_gou"), press("btn_buqicailiao", 8, 110, 64, 30, PINK, "补齐", size=13), press("btn_haoyousuoqu", 78, 110, 64, 30, CYAN, "索取", size=13), place("tips_1", 46, 30, 58, 58)]


def better_drink():
    return [window(660, 420, "酒水升级", hollow(290, 250, 12, 24, 66)), place("pic_icon", 44, 82, 84, 84), words("label_jiushuimingcheng", 142, 86, 166, 18), *stars("pic_lv", 142, 120, 24), words("label_meigeshoujia", 44, 186, 254, 14, lines=5), place("rect_jiuchaokuochongcailiao", 330, 66, 306, 298),
            press("btn_shengjijiushui", 34, 338, 130, 44, PINK, "升 级"), press("btn_quanbubuqi", 176, 338, 130, 44, CYAN, "全部补齐"), leave("btn_quxiao", 660)]


def more_glasses():
    return [window(660, 420, "增加调酒杯", hollow(290, 250, 12, 24, 66)), drawn(picture(130, 160, at(65, 80, signs.drinks(), scale=1.2)), 104, 82), drawn(icon(30, signs.notes()), 96, 266), words("label_shuzi", 134, 268, 160, 18, YELLOW), place("rect_jiuchaokuochongcailiao", 330, 66, 306, 298),
            press("btn_shengji", 34, 338, 130, 44, PINK, "升 级"), press("btn_quanbubuqi", 176, 338, 130, 44, CYAN, "全部补齐"), leave("btn_quxiao", 660)]


def more_stock():
    return [window(440, 270, "升级库存", hollow(88, 88, 12, 28, 66)), place("pic_jiushuitubiao", 36, 74, 72, 72), caption(136, 70, "升级后能储存更多的酒水！"), drawn(picture(270, 20, rect(1, 1, 268, 18, 9, "#1b0f2e", 1.4)), 136, 106), drawn(picture(270, 20, rect(1, 1, 268, 18, 9, lit(PINK), 1.4)), 136, 106, "jdt_red"),
            drawn(picture(270, 20, rect(1, 1, 268, 18, 9, lit(MINT), 1.4)), 136, 106, "jdt_green"), drawn(icon(26, signs.notes()), 136, 138), words("label_money", 168, 140, 90, 16, YELLOW), drawn(icon(26, signs.clock()), 272, 138), words("label_usetime", 304, 140, 110, 16), press("btn_queding", 92, 204, 120, 42, PINK, "确 认"), press("btn_quxiao", 228, 204, 120, 42, CYAN, "取 消")]


def draw():
    """The light runs over cells of 64 by 66 that begin at (29, 103)."""
    prices = [part for i, (name, said) in enumerate((("btn_haoyin1ci", "豪饮1次"), ("btn_haoyin10ci", "豪饮10次"), ("btn_haoyin100ci", "豪饮100次"))) for part in
              (press(name, 28 + i * 176, 386, 164, 48, PINK, said, size=16), group(f"group_huajinbi{i + 1}", 76 + i * 176, 358, drawn(icon(24, signs.coin())), words("label_songlijilu", 28, 0, 60, 15, YELLOW)))]
    return [window(780, 450, "与酒保畅饮", hollow(526, 250, 12, 24, 98), hollow(206, 250, 12, 556, 98)), *(tab(name, 28 + i * 106, 58, 100, said) for i, (name, said) in enumerate((("btn_chujijiubao", "初级酒保"), ("btn_zhongjibao", "中级酒保"), ("btn_gaojijiubao", "高级酒保")))), place("rect_ka", 29, 103, 517, 200),
            words("label_songlijilu", 566, 106, 188, 11, lines=14), caption(360, 66, "今天免费："), words("label_shenyucishu", 446, 65, 250, 13, YELLOW), *prices, drawn(icon(26, signs.coin()), 562, 358), place("rect_jinbi", 592, 360, 80, 24), press("btn_chongzhijinbi", 690, 354, 72, 34, CYAN, "充值"),
            press("btn_huodongguizhe", 562, 392, 200, 40, VIOLET, "活动规则"), leave("btn_quxiao", 780)]


# Money, tasks, vampires

def recharge():
    def choice(name, x, y, w, said=""):
        return looks(name, x, y, *(picture(w, 42, rect(1, 1, w - 2, 40, 10, lit(c), 1.8), text(w / 2, 27, said, 16)) for c in (VIOLET, ORANGE)))
    def end(name, label, *buttons):
        return group(name, 24, 166, drawn(picture(572, 220, hollow(572, 220, 12))), words(label, 30, 50, 512, 17, align="center", lines=3), *buttons)
    amount = group("group_chongzhishuliang", 24, 166, drawn(picture(572, 220, hollow(572, 220, 12), text(18, 34, "请选择充值数量：", 17, CREAM, anchor="start"))), *(part for i in range(3) for part in (choice(f"btn_danxuankuang{i + 1}", 18 + i * 112, 52, 104), words(f"label_default{i + 1}", 18 + i * 112, 60, 104, 17, align="center"))),
                   choice("btn_danxuankuang4", 354, 52, 72, "其他"), drawn(input_box(118, 42), 434, 52), field("label_zhifu", 444, 60, 98, 16), words("label_zhifutishi", 18, 112, 536, 15), press("btn_lijichongzhi", 216, 158, 140, 44, PINK, "充 值"))
    return [window(620, 410, "充 值"), caption(28, 70, "Z币："), words("label_zbi", 76, 70, 90, 16, YELLOW), caption(176, 70, "Z点："), words("label_zdian", 224, 70, 90, 16, YELLOW), press("btn_chaxunZbi", 330, 62, 90, 36, CYAN, "查 询"), choice("btn_ZbiZdian", 24, 112, 140, "Z点Z币"), choice("btn_paxo", 174, 112, 140, "Paxo91折"),
            drawn(picture(150, 40, at(75, 20, rect(-70, -15, 140, 30, 8, lit(PINK), 2, CREAM), text(0, 6, "首次充值有礼包", 15, CREAM, line=3))), 436, 60, "pic_shoucichongzhi"), amount, end("group_chongzhichenggong", "label_chenggongtishi", press("btn_jixuchongzhi", 216, 158, 140, 44, PINK, "继续充值")),
            end("group_chongzhishibai1", "label_shibaitishi", press("btn_fanhuixiugai", 138, 158, 140, 44, PINK, "返 回"), press("btn_chongzhizbiqingdian", 294, 158, 140, 44, CYAN, "充值Z币Z点", size=16)), end("group_chongzhishibai2", "label_shibaitishi", press("btn_fanhuixiugai", 138, 158, 140, 44, PINK, "返 回"), press("btn_zhanghuchongzhi", 294, 158, 140, 44, CYAN, "账户充值")), leave("btn_quxiao", 620)]


def six_days():
    days = []
    for i in range(6):
        x, y = 28 + i % 3 * 172, 66 + i // 3 * 142
        card = picture(162, 132, rect(1, 1, 160, 130, 12, down("#7a4fb0", "#45276e"), 1.8), text(81, 26, f"第{'一二三四五六'[i]}天", 16, CREAM), at(50, 58, signs.coins(), scale=.5), text(112, 66, f"x{5 * (i + 1)}", 20, GOLD))
        days += [drawn(card, x, y), press(f"btn_mianfeilingqu{i + 1}", x + 36, y + 88, 90, 34, PINK, "领 取"), drawn(icon(36, signs.tick()), x + 63, y + 88, f"pic_yilingqu{i + 1}")]
    return [window(570, 370, "新手金币"), *days, drawn(icon(30, signs.gift()), 24, 14, "pic_plexa"), leave("btn_quxiao", 570)]


def task():
    rewards = (("pic_chaopiao", "label_money", signs.notes()), ("pic_exp2", "label_exp", signs.exp()), ("pic_jiangli", "label_wupin", signs.gift()))
    return [window(620, 400, "", hollow(572, 92, 12, 24, 60), hollow(572, 84, 12, 24, 250)), words("label_renwuname", 28, 18, 480, 22), drawn(icon(70, signs.star()), 36, 70, "pic_renwutubiao"), words("label_renwutiaojian", 124, 74, 440, 17), words("label_renwushuliang", 124, 106, 200, 18, YELLOW), drawn(icon(34, signs.tick()), 200, 100, "pic_gou"),
            place("jdt_star2", 330, 106, 140, 26), place("rect_npc", 36, 164, 70, 70), words("label_NPCname", 36, 166, 540, 16, YELLOW), place("rect_renwutishi", 36, 192, 540, 46), words("label_txt", 36, 192, 540, 15, lines=2), *(part for i, (sign_name, name, sign) in enumerate(rewards) for part in (drawn(icon(36, sign), 44 + i * 150, 274, sign_name), words(name, 86 + i * 150, 280, 100, 16, YELLOW))),
            press("btn_queding", 28, 344, 110, 40, CYAN, "确 定"), press("btn_zhijiewancheng", 196, 344, 126, 40, CYAN, "直接完成"), press("btn_lingqujiangli", 440, 344, 150, 40, PINK, "领取奖励"), press("btn_yindaoanniu", 440, 344, 150, 40, PINK), drawn(icon(30, signs.arrow()), 404, 348, "pic_jiantou", visible=False), words("label_btn", 440, 350, 150, 17, align="center"), leave("btn_quxiao", 620)]


def vampires():
    rows = []
    for i in range(1, 6):
        y = 4 + i * 62
        rows += [drawn(picture(732, 56, rect(1, 1, 730, 54, 10, down("#7a4fb0", "#45276e"), 1.6)), 24, y), drawn(picture(44, 44, rect(1, 1, 42, 42, 9, lit("#c9308a"), 1.6), at(22, 22, signs.bat("#3b2160"), scale=.4)), 30, y + 6, f"pic_xinvampire{i}"), words(f"label_vampirenameandlv{i}", 86, y + 6, 90, 15), caption(182, y + 7, "等级", 13, "#c9b3e8"), words(f"label_exp{i}", 216, y + 7, 34, 14, YELLOW),
                 *bar(f"jdt_exp{i}", 86, y + 34, 160, PINK), words(f"label_vampireused{i}", 266, y + 18, 240, 14), place(f"tips_{i}", 24, y, 480, 56), drawn(icon(38, signs.star()), 520, y + 9, f"pic_star{i}"), words(f"label_star{i}", 566, y + 18, 180, 15, YELLOW), drawn(picture(120, 34, at(60, 17, rect(-56, -14, 112, 28, 8, "#1b0f2e", 2, MINT, 'fill-opacity=".7"'), text(0, 6, "今日已邀请", 15, MINT, line=2))), 590, y + 11, f"pic_jinriyiyaoqing{i}")]
    tiers = group("group_vip", 24, 390, *(drawn(icon(36, signs.badge(VIOLET, f"V{n}")), 0, 0, f"btn_vip{n}") for n in range(1, 6)))
    return [window(780, 440, "吸血鬼客人信息"), *rows, tiers, words("label_tips", 70, 396, 500, 15, YELLOW), press("btn_queding", 630, 388, 126, 40, PINK, "确 认"), leave("btn_quxiao", 780)]


def purse():
    """What a change of the club costs, in one line."""
    def change(x, more, less):
        return [words(more, x, 42, 100, 15, GREEN), words(less, x, 42, 100, 15, "#ff9a9a")]
    return [drawn(sheet(560, 38), 0, 0, "pic_shushidudiban"), drawn(icon(30, signs.gem()), 8, 4, "pic_shehua"), words("label_shushidu", 44, 7, 90, 17), *change(44, "label_add", "label_minus"), *change(130, "label_add2", "label_minus2"),
            group("qianbao", 150, 0, drawn(icon(30, signs.notes()), 0, 4), place("rect_chaopiao", 34, 7, 120, 24), *change(34, "label_add", "label_minus"), drawn(icon(30, signs.coin()), 168, 4), place("rect_jingbi", 202, 7, 90, 24), *change(202, "label_add2", "label_minus2")), press("btn_chongzhi", 468, 2, 84, 34, CYAN, "充 值")]


def stage(folder):
    glow = disc(200, 176, 118, halo("#e0408a"))
    rules = ("与酒保畅饮，每次都有奖品。", "酒保分为初级、中级和高级，奖品各不相同。", "每天有免费的次数，用完以后需要金币。")
    put_skins(folder, "res/ui/ui_main", {
        "CLUB_wodewupin": bag(), "item_wupin": thing(), "club_xuanzhebaofang": which_room(), "item_tiaojiuchao": glass(), "item_jiushuishengji": material("label_shuliang", "pic_icon"), "item_niangjiushengji": material("label_cailiaoshuzhi", "rect_wupingtupian"),
        "club_shengjijiushuicailiao": better_drink(), "club_zengjiatiaojiupin": more_glasses(), "wnd_kucunshengji": more_stock(), "club_youxibichongzhi": recharge(), "club_shushidu": purse(), "club_jiubaohaoying": draw(),
        "item_haoyin": [drawn(picture(69, 66, rect(3, 1, 62, 64, 9, "#5b3789", 1.5))), place("rect_ka", 13, 5, 42, 42), words("label_songlijilu", 2, 46, 65, 11, YELLOW, "center")], "item_haoyinxuanzhong": [drawn(picture(69, 66, rect(3, 2, 62, 62, 9, line=4, ink=GOLD)))],
        "club_huodongguize": [window(460, 230, "活动规则"), *(caption(36, 74 + i * 40, said) for i, said in enumerate(rules)), leave("btn_quxiao", 460)],
        "club_jiesuojiuchao": note(400, 340, "恭 喜", place("pic_jiucao", 140, 66, 120, 120), words("label_imiaoshu", 24, 200, 352, 16, align="center", lines=3)),
        "club_jiushuishengji": [*note(400, 380, "恭 喜", place("pic_bigicon", 135, 62, 130, 130), words("label_imiaoshu", 24, 200, 352, 16, align="center", lines=2), group("group_dengji", 120, 262, *stars("pic_jiushuishengji", 0, 0, 30)), group("pic_kucunjindutiao", 72, 262, *row_of("pic_kucun", 8, 0, 0, 32, signs.barrel(ORANGE), 32))), leave("btn_quxiao", 400)],
        "club_jiesuoxinkeren": [window(400, 400, "新客人光临", glow), place("rect_xixueguishenji", 90, 62, 220, 233), words("label_xiexueguimiaoshu", 24, 306, 352, 17, align="center"), press("btn_fenxiang", 140, 340, 120, 42, PINK, "分 享"), leave("btn_quxiao", 400)],
        "club_kongtongsongli": note(460, 260, "欢迎光临", caption(104, 96, "您的夜店已经准备好了。", 19), caption(130, 134, "来认识一下它吧！", 19), ok="btn_malimalihong", said="开 始"),
        "wnd_gifttips": note(460, 270, "恭喜获得", words("label_content", 30, 70, 400, 16, align="center", lines=4)),
        "wnd_jiangli": [window(460, 420, "场景奖励"), place("rect_bg", 70, 60, 320, 190), words("label_shuoming", 24, 262, 412, 15, align="center", lines=3), words("label_chaopiao", 24, 334, 412, 18, YELLOW, "center"), press("btn_queding", 170, 366, 120, 42, PINK, "确 定"), leave("btn_quxiao", 460)],
    })
    for pack, skins in {
        "res/ui/ui_stateroom": {"club_baofang": guest_board(), "club_baofangxinxi": room()}, "res/ui/ui_bagshop": {"club_goumaijiemian": deal()}, "res/ui/ui_wine": {"club_tiaojiu": mixing(), "item_tiaojiu": drink(), "item_jiutong": barrel()},
        "res/ui/ui_vipgift": {"club_xinshoudenglujiangli": six_days()}, "res/ui/ui_vampireinfo": {"club_xixueguixinxi": vampires()}, "res/mui/hud": {"club_renwu": task()},
        "res/ui/ui_version": {"xw_huodong": [window(460, 220, "新版本"), caption(110, 80, "夜店又有了许多新东西！", 19), words("text_lianjie", 130, 130, 200, 18, YELLOW, "center", value="看看有什么新的"), leave("btn_quxiao", 460)]},
    }.items():
        put_skins(folder, pack, skins)

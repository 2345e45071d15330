"""Skins of the windows that come in packs of their own: dice duel, quiz, player's card, exchange, vampires, screenshots."""
import signs
from drinks import DRINKS
from faces import BLACK, FAIR, bust
from kit import (CREAM, CYAN, GOLD, INK, PINK, VIOLET, WHITE, at, disc, down, halo, hollow, icon, lit, panel, picture, ray, rect, shade, shape, sparkle,
                 text, title)
from marks import close, sheet
from skins import drawn, group, looks, place, press, put_skins, states, tipped, touch, words

BACK, NEXT = at(0, 0, signs.LEFT, scale=.28), at(0, 0, signs.LEFT, scale=.28, mirror=True)


def window(w, h, heading="", *parts):
    """A window's frame with its title."""
    return drawn(picture(w, h, panel(w, h, 18), title(w / 2, 42, heading, 27) if heading else "", *parts))


def leave(name, w):
    return touch(name, w - 50, 8, 42, close())


def pages(x, y, label="label_fenye"):
    """Turning over a list."""
    return (press("btn_shangyiye", x, y, 44, 40, CYAN, sign=BACK), words(label, x + 46, y + 8, 66, 15, align="center"), press("btn_xiayiye", x + 114, y, 44, 40, CYAN, sign=NEXT))


def input_box(w, h):
    return picture(w, h, rect(1, 1, w - 2, h - 2, 7, down("#ffe9cf", CREAM), 1.8))


def tab(name, x, y, w, caption, h=36):
    return press(name, x, y, w, h, VIOLET, caption, size=14, chosen=GOLD)


def tickbox(name, x, y, size=26):
    box = rect(2, 2, size - 4, size - 4, 6, down("#ffe9cf", CREAM), 2)
    return looks(name, x, y, picture(size, size, box), picture(size, size, box, at(size / 2, size / 2 - 1, signs.tick(PINK), scale=size / 100)))


# Dice

def rolling():
    """A die of seven looks; the last one is covered."""
    faces = [icon(52, signs.dice(n), .54) for n in range(1, 7)]
    return looks("", 0, 0, *faces, picture(52, 52, at(26, 26, shape("M-26 -36 H26 L38 40 H-38Z", lit("#d0265a")), disc(0, -36, 26, lit("#ff5a8a"), 3.5, ry=8), rect(-38, 32, 76, 11, 5, lit(GOLD), 3), scale=.54)))


def hands(name, x, y):
    shown = ("无", "一对", "两对", "三条", "葫芦", "四条", "顺子", "五条")
    return looks(name, x, y, *(picture(90, 30, rect(1, 1, 88, 28, 14, down("#3b2160", "#1b0f2e"), 1.8), text(45, 21, one, 16, GOLD if i else "#b8a8cc")) for i, one in enumerate(shown)))


def dice_duel():
    table = disc(380, 210, 330, shade("#7a4326", .6), 3, ry=150) + disc(380, 200, 330, lit("#a8643c"), 3, ry=150) + disc(380, 200, 298, down("#2f8a6a", "#1d5a4a"), 3, ry=128) + disc(380, 200, 280, line=2, ink=GOLD, extra='opacity=".6"', ry=116)
    seats = []
    for p, y, name_y in ((1, 92, 50), (2, 250, 316)):
        seats += [drawn(picture(82, 82, rect(1, 1, 80, 80, 14, VIOLET, 2.5), rect(4, 4, 74, 74, 11, line=2, ink=GOLD)), 40, y - 12), place(f"pic_touxiang{p}", 46, y - 6, 70, 70), words(f"label_name{p}", 20, y + 72, 122, 14, align="center"), hands(f"pic_paixing{p}", 640, y + 12)]
        seats += [place(f"p{p}_touzi{i}", 170 + (i - 1) * 88, y, 52, 52) for i in range(1, 6)]
    marks = [part for i in range(1, 6) for part in (drawn(icon(26, signs.arrow()), 183 + (i - 1) * 88, 308, f"pic_jiantou{i}"), drawn(picture(62, 62, rect(4, 4, 54, 54, 11, line=7, ink=INK), rect(4, 4, 54, 54, 11, line=4, ink=GOLD)), 165 + (i - 1) * 88, 245, f"pic_xuanzhong{i}"))]
    result = [drawn(picture(300, 84, title(150, 58, one, 46, *colours), sparkle(24, 24, 13), sparkle(276, 28, 11)), 230, 142, name) for name, one, colours in
              (("pic_win", "你赢了！", ()), ("pic_lose", "你输了", ("#e8e4f5", "#9a8fc0", "#3a2a5e")), ("pic_draw", "平  局", ("#e0fbff", CYAN, "#1f4a8a")))]
    drinks = [drawn(icon(52, DRINKS[n - 1][1]), 354, 166, name) for name, n in (("pic_jiu1", 11), ("pic_jiu2", 1), ("pic_jiu3", 16))]
    stakes = group("group_doujiu", -10, -60, drawn(sheet(220, 58)), *(press(name, 8 + i * 70, 9, 64, 40, VIOLET, sign=at(-13, 0, DRINKS[n - 1][1], scale=.3) + at(14, 0, coin, scale=.24)) for i, (name, n, coin) in enumerate((("btn_jiu1", 1, signs.notes()), ("btn_jiu2", 11, signs.coin()), ("btn_jiu3", 16, signs.coin())))))
    message = group("tips_saizi", 150, 336, drawn(sheet(460, 98)), words("label_tips", 14, 8, 432, 15, lines=2, align="center"),
                    group("group_2", 90, 52, words("label_time", 0, 8, 60, 15, "#ffe08a"), press("btn_queding", 66, 0, 90, 40, PINK, "确 定", size=17), press("btn_fangqi", 164, 0, 90, 40, CYAN, "放 弃", size=17)),
                    group("group_1", 87, 52, words("label_time", -77, 8, 46, 15, visible=False), press("btn_fenxiang", 0, 0, 90, 40, CYAN, "分 享", size=17), press("btn_queding", 98, 0, 90, 40, PINK, "确 定", size=17), group("group_zailaiyiju", 196, 0, press("btn_zailaiyiju", 0, 0, 130, 40, GOLD, "再来一局", size=17), stakes)))
    return [drawn(picture(760, 440, panel(760, 440, 20), table)), *seats, *marks, *drinks, drawn(icon(26, signs.notes()), 340, 222, "pic_chaopiaozhonghao"), drawn(icon(24, signs.coin()), 341, 222, "pic_jinbi"), words("label_duzhu", 370, 224, 90, 16, "#ffe08a"),
            *result, drawn(picture(110, 60, shape("M14 4 H96 Q106 4 106 14 V36 Q106 46 96 46 H34 L20 58 L22 46 H14 Q4 46 4 36 V14 Q4 4 14 4Z", CREAM, 2), text(55, 32, "思考中…", 16, "#7a4fb0", WHITE, line=1)), 116, 26, "pic_think"), message, leave("btn_quxiao", 760)]


def quiz():
    """A girl in old Chinese dress asks under a full moon."""
    girl = at(150, 300, bust(FAIR, BLACK, "bun", ("cape", "#d0408a"), "smile", extras=("flower", "earrings")), scale=1.5)
    night = rect(16, 56, 270, 366, 14, down("#1f1f5e", "#6a2f86"), 2) + disc(176, 152, 112, halo("#ffeec0")) + disc(176, 152, 74, ray("#fffbe8", "#ffe3a0")) + "".join(sparkle(x, y, 5) for x, y in ((44, 90), (72, 160), (256, 84), (246, 250), (36, 236)))
    cloud = '<clipPath id="night"><rect x="17" y="57" width="268" height="364" rx="13"/></clipPath>' + f'<g clip-path="url(#night)">{girl}</g>' + rect(16, 56, 270, 366, 14, line=2.5)
    answers = [part for i, one in enumerate("ABCD", 1) for part in (drawn(picture(390, 44, rect(1, 1, 388, 42, 10, "#1b0f2e", 1.5, extra='fill-opacity=".5"')), 304, 184 + i * 50 - 50), tickbox(f"btn_danxuankuang{i}", 314, 193 + i * 50 - 50), words(f"label_{one}", 350, 194 + i * 50 - 50, 336, 15))]
    members = [drawn(icon(30, signs.badge(VIOLET, f"V{i}")), 310 + i * 34, 428, f"pic_guizhu{i}", visible=False) for i in range(1, 5)] + [{**press(name, 480, 428, 100, 32, VIOLET, caption), "visible": False} for name, caption in (("btn_vermo", "Vermo"), ("btn_calix", "Calix"), ("btn_kaitonghuiyuan", "开通会员"))]
    return [window(720, 470, "吟  诗", night, cloud, hollow(390, 112, 12, 304, 62)), words("label_timu1", 316, 70, 366, 16, lines=4), *answers, words("label_tishu", 306, 392, 190, 14, "#ffe08a"), words("label_zhengque", 500, 392, 196, 14, "#ffe08a"),
            drawn(icon(34, signs.clock()), 24, 424), words("label_time", 62, 430, 60, 18, "#ffe08a"), press("btn_quxiao", 590, 421, 100, 42, CYAN, "放 弃"), *members]


def profile():
    """A player's card."""
    def line(y, caption, w):
        return text(292, y + 20, caption, 15, "#ffe08a", anchor="end", line=2.4) + rect(300, y, w, 30, 7, "#1b0f2e", 1.4, extra='fill-opacity=".55"')
    form = picture(680, 270, line(0, "昵称", 190), line(42, "性别", 0), line(84, "生日", 190), *(text(x, 104, unit, 14, "#d9c2ff", line=2) for x, unit in ((364, "年"), (416, "月"), (468, "日"))), line(126, "城市", 190), rect(300, 168, 340, 96, 8, "#1b0f2e", 1.4, extra='fill-opacity=".55"'), text(292, 188, "签名", 15, "#ffe08a", anchor="end", line=2.4), rect(0, 0, 162, 232, 12, ray("#a27bdc", "#4a2b73"), 2.5), rect(4, 4, 154, 224, 9, line=1.6, ink=GOLD, extra='opacity=".7"'))
    fields = group("group_gerenxinxi", 30, 106, drawn(form), place("pic_xingxiang", 6, 6, 150, 220), words("label_mingzi", 306, 4, 150, 15, input=True), drawn(icon(22, signs.pencil()), 466, 4, "pic_qianmingxiugai"), drawn(icon(40, signs.ticket(VIOLET, "名")), 498, -5, "pic_qianminka"),
                   tab("btn_shuaige", 300, 37, 70, "帅哥", 40), tab("btn_meinv", 376, 37, 70, "美女", 40), words("label_nian", 306, 86, 48, 15, align="center", input=True), words("label_yue", 376, 86, 30, 15, align="center", input=True), words("label_ri", 428, 86, 30, 15, align="center", input=True),
                   words("label_suozaichengshi", 306, 130, 176, 15), press("btn_xuanzhechengshi", 500, 121, 76, 40, CYAN, "选择", size=16), words("label_gerenqianming", 308, 172, 326, 14, lines=4, input=True), press("btn_baocun", 530, 282, 110, 42, PINK, "保 存"), {**press("btn_qiehuan", 0, 236, 78, 40, VIOLET, "切换", size=16), "visible": False},
                   press("btn_shangchuan", 84, 236, 78, 40, VIOLET, "上传", size=16), press("btn_bianjixiangce", 0, 282, 162, 42, VIOLET, "编辑相册", size=16), {**press("btn_paiduichenhao", 330, 272, 110, 40, VIOLET, "派对称号", size=16), "visible": False}, drawn(icon(30, signs.crown()), 450, 274, "pic_chenghao", visible=False))
    badges = group("group_vip", 560, 62, *(drawn(icon(40, signs.badge(c, f"V{n}")), 0, 0, f"btn_vip{n}") for n, c in enumerate(("#b0764a", "#8d9ac0", GOLD, PINK, VIOLET), 1)))
    return [window(720, 440, "个人信息"), tab("btn_gerenxinxi", 30, 56, 120, "个人信息", 40), tab("btn_xiangxixinxi", 156, 56, 120, "相 册", 40), place("rect_xiangce", 60, 99, 600, 294), words("label_meiyouzhaopian", 60, 220, 600, 20, "#d9c2ff", "center", value="还没有照片"), fields, press("btn_shangchuanzhaopian", 290, 389, 140, 42, PINK, "上传照片", size=17), badges, leave("btn_quxiao", 720)]


def exchange():
    names = (("btn_tongyong", "通用"), ("btn_jiupuduihuan", "酒谱"), ("btn_xiaozhenkeren", "小镇客人"), ("btn_chengshikeren", "城市客人"), ("btn_julebukeren", "俱乐部客人"), ("btn_gubaokeren", "古堡客人"), ("btn_jiubaosongli", "酒吧送礼"))
    not_yet = [drawn(picture(400, 90, text(200, 56, caption, 28, "#d9c2ff")), 230, 210, name) for name, caption in (("pic_weikaifang", "尚未开放"), ("pic_gaidituweijiesuo", "该地图未解锁"))]
    return [window(780, 450, "兑  换", hollow(620, 340, 12, 140, 56)), *(tab(name, 18, 58 + i * 46, 116, caption, 42) for i, (name, caption) in enumerate(names)), place("rect_duihuanliebiao", 146, 62, 608, 328), *not_yet, group("group_fenye", 370, 401, *pages(0, 0)), leave("btn_quxiao", 780)]


def exchange_row():
    row = picture(608, 108, rect(1, 1, 606, 106, 12, down("#7a4fb0", "#45276e"), 1.8), *(rect(10 + i * 62, 12, 54, 54, 8, "#1b0f2e", 1.4, extra='fill-opacity=".5"') for i in range(4)), at(276, 40, signs.arrow(), scale=.26, turn=90), rect(304, 10, 72, 72, 10, ray("#c9a0f0", "#5b3789"), 1.8))
    back = states("", 0, 0, row, row, row, row)
    cups = [tipped(icon(34, signs.trophy(c)), 394, 8, name) for name, c in (("pic_tongbei", "#d98a4e"), ("pic_yinbei", "#cfd6ea"), ("pic_jinbei", GOLD))]
    materials = [part for i in range(1, 5) for part in (place(f"pic_icon{i}", 12 + (i - 1) * 62, 14, 50, 50), words(f"label_shuliang{i}", 6 + (i - 1) * 62, 72, 62, 14, align="center"))]
    lock = group("group_jiesuo", 388, 44, drawn(sheet(116, 58)), words("label_miaoshu1", 8, 4, 100, 14), words("label_miaoshu2", 34, 28, 80, 14, "#ffe08a"), drawn(icon(22, signs.gem()), 8, 28, "pic_shehuadu"))
    return [back, *materials, *cups, words("label_shuliang5", 430, 12, 76, 14, "#ffe08a"), words("label_tishi", 394, 41, 110, 14), words("label_dacheng", 394, 61, 110, 14, "#9af0c8"), drawn(picture(72, 72, rect(3, 3, 66, 66, 10, line=3, ink=GOLD)), 304, 10, "pic_duihuan"),
            words("label_miaoshu1", 286, 82, 108, 14, "#ffe08a", "center"), words("label_miaoshu2", 394, 81, 110, 14), place("group_suolvetu1", 510, 6, 44, 44), press("btn_duihuan", 506, 58, 92, 42, PINK, "兑 换", size=17), lock]


def stage(folder):
    put_skins(folder, "res/ui/ui_party", {"pic_b_saizi": rolling(), "club_saiziyouxi": dice_duel()})
    put_skins(folder, "res/ui/ui_newbie", {"club_fangchengmi": [window(480, 280, "健康游戏"), words("label_tips", 36, 76, 408, 17, lines=5), press("btn_queding", 180, 218, 120, 44, PINK, "确 定")]})
    put_skins(folder, "res/ui/ui_midautumn", {"club_yinshiji": quiz()})
    put_skins(folder, "res/ui/ui_createparty", {
        "club_gerenxinxi": profile(),
        "item_xiangche": [drawn(picture(100, 142, rect(1, 1, 98, 140, 7, "#fffaf2", 1.8), text(50, 76, "照片", 15, "#c4b2a2", line=0))), place("rect_xiangce", 5, 5, 90, 132), drawn(picture(100, 142, rect(2.5, 2.5, 95, 137, 7, line=4.5, ink=GOLD)), 0, 0, "pic_xuanzhongkuang"), {**press("btn_sheweifenmian", 8, 54, 84, 40, CYAN, "设封面", size=16), "visible": False},
                          {**press("btn_shanchu", 8, 97, 84, 40, PINK, "删除", size=16), "visible": False}, drawn(picture(44, 24, rect(1, 1, 42, 22, 6, lit(GOLD), 1.6), text(22, 17, "封面", 14, CREAM, line=2)), 7, 7, "pic_fenmian", visible=False)],
    })
    put_skins(folder, "res/ui/ui_exchange", {
        "club_duihuan": exchange(), "item_duihuanliebiao": exchange_row(),
        "club_jiangbeitishi": [window(400, 330, "恭喜获得", disc(200, 142, 100, halo("#ffe9a0"))), place("pic_bigicon", 120, 62, 160, 160), words("label_imiaoshu", 30, 226, 340, 16, align="center", lines=3), leave("btn_quxiao", 400)],
    })
    put_skins(folder, "res/ui/ui_sharescr", {
        "club_jietutishi": [drawn(sheet(262, 56)), drawn(picture(170, 40, text(4, 17, "拖动框选一块区域", 14, CREAM, anchor="start", line=2.4), text(4, 36, "即可截图", 14, CREAM, anchor="start", line=2.4)), 12, 8), press("btn_quxiaos", 186, 7, 66, 42, CYAN, "取 消", size=16)],
        "club_jietu": [drawn(sheet(116, 156)), *(press(name, 9, 9 + i * 48, 98, 42, colour, caption, size=17) for i, (name, colour, caption) in enumerate((("btn_chongxinjietus", VIOLET, "重新截图"), ("btn_quxiaos", CYAN, "取 消"), ("btn_fengxiangs", PINK, "分 享"))))],
    })
    put_skins(folder, "res/ui/ui_vampireinfo", {
        "club_xixueguishenji": [window(400, 380, "吸血鬼升级", disc(200, 176, 118, halo("#e0408a"))), place("rect_xixueguishenji", 110, 70, 180, 200), words("label_xiexueguimiaoshu", 24, 276, 352, 16, align="center", lines=2), press("btn_fenxiang", 145, 330, 110, 40, PINK, "分 享"), leave("btn_quxiao", 400)],
    })
    put_skins(folder, "res/effect/eff_010001", {
        "eff_010001": looks("", -60, -6, *(picture(120, 330, f'<linearGradient id="beam" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="#fff" stop-opacity="{a}"/><stop offset="1" stop-color="#fff" stop-opacity="0"/></linearGradient>', shape(f"M54 8 H66 L{60 + w} 330 H{60 - w}Z", "url(#beam)", 0),
                                                    shape(f"M57 8 H63 L{60 + w * .45:.0f} 330 H{60 - w * .45:.0f}Z", "url(#beam)", 0), disc(60, 8, 7, halo("#ffffff"))) for a, w in ((.75, 44), (.55, 52), (.9, 36)))),
    })

"""Skins of the shake and of the talks that follow it: whom it found, the chat with its tabs, the kept talks."""
import signs
from faces import CHESTNUT, FAIR, bust
from kit import CREAM, CYAN, GOLD, INK, ORANGE, PINK, RED, VIOLET, WHITE, at, brush, disc, down, halo, icon, lit, picture, ray, rect, shade, shape, text, title, trace
from skins import drawn, group, looks, place, press, put_skins, states, tipped, touch, words
from windows import BACK, NEXT, leave, window

PALE, YELLOW, ROSE = "#d9c2ff", "#ffe08a", "#ff9ad0"
# What the player writes in, as the game's palette of this screen has it: all light, so the field is dark.
COLOURS = ("#fff5d4", "#ffc600", "#92ff5c", "#00ffde", "#84d8ff", "#00ffde", "#ffd6e4", "#ffaf96", "#ffe991", "#ffe71e")
TIERS = ("#b0764a", "#8d9ac0", GOLD, PINK, VIOLET)


# For kit.py: parts that other screens need, too

def well(w, h, r=10):
    """A nearly black field, on which letters of any light colour can be read."""
    return rect(.8, .8, w - 1.6, h - 1.6, r, "#0f0719", 1.8, extra='fill-opacity=".94"') + rect(2.6, 2.6, w - 5.2, h - 5.2, r - 2, line=1, ink="#a77be0", extra='opacity=".35"')


def plate(w, h, r=14):
    """A card of a list."""
    return rect(1, 1, w - 2, h - 2, r, down("#7d54b5", "#45276e"), 2) + rect(3.6, 3.6, w - 7.2, h - 7.2, r - 3, line=1.2, ink="#c49af0", extra='opacity=".5"') + trace(f"M{r} 3.400 H{w - r}", WHITE, 1.4, 'opacity=".35"')


def cell(svg, *parts):
    """A cell of a list that looks the same in every state. It is as large as what can be seen of it at first, so nothing may stick out."""
    return {"frames": 8, "parts": [drawn(svg), *parts]}


def level(x, y, size=34, name="group_vip", prefix="btn_vip"):
    """The badge of a member's level, one of five in the same place."""
    return group(name, x, y, *(drawn(icon(size, signs.badge(c, f"V{n}")), 0, 0, f"{prefix}{n}") for n, c in enumerate(TIERS, 1)))


def sexes(x, y, size=20):
    man = disc(-8, 10, 26, lit(CYAN), 4) + brush("M12 -12 L38 -38 M18 -40 H40 V-18", WHITE, 9) + disc(-8, 10, 13, "#2b4a8a")
    woman = disc(0, -14, 28, lit(PINK), 4) + brush("M0 16 V46 M-16 32 H16", WHITE, 9) + disc(0, -14, 14, "#8a1f5c")
    return [drawn(icon(size, man), x, y, "pic_GG"), drawn(icon(size, woman), x, y, "pic_MM")]


def pop(w, h):
    """The ground of what opens over a screen: nothing shines through it."""
    return picture(w, h, rect(1, 1, w - 2, h - 2, 12, down("#6a45a8", "#3b2160"), 2.2) + rect(4, 4, w - 8, h - 8, 9, line=1.3, ink=GOLD, extra='opacity=".8"'))


def emoticon():
    """An emoticon's cell, large enough for a finger."""
    return states("", 0, 0, *(picture(44, 44, rect(2, 2, 40, 40, 9, c, extra=f'fill-opacity="{a}"')) for c, a in ((WHITE, .1), (WHITE, .32), ("#000000", .1), (PINK, .4))))


def pager(x, y, w=200):
    """Turning over a list: two buttons of 44 and the page between them."""
    return group("group_fenye", x, y, press("btn_shangyiye", 0, 0, 52, 44, CYAN, sign=BACK), words("label_fenyeshop", 52, 10, w - 104, 16, align="center"), press("btn_xiayiye", w - 52, 0, 52, 44, CYAN, sign=NEXT))


# The chat

def unread(x, y, w=36):
    """Red numbers count what the player has not read yet, and nothing else."""
    return drawn(picture(w, 22, rect(1, 1, w - 2, 20, 10, lit(RED), 1.8)), x, y, "pic_num"), words("label_num", x, y, w, 14, align="center")


def news():
    """The letter that trembles while something waits."""
    letter = [picture(44, 44, at(22, 23, signs.letter(c), scale=.4, turn=t)) for c, t in ((CREAM, 0), ("#ffe08a", -9), ("#ffe08a", 9))]
    return looks("btn_news", 0, 0, *(letter[i] for i in (0, 1, 2, 1, 2, 0, 0, 0, 0, 0, 0, 0)))


def scroll_bar(x, y, h):
    """The thumb moves from 20 to h - 45. It and the arrows take taps on 44 units, more than they show."""
    def arrow(up):
        face = rect(9, 24 if up else 0, 26, 20, 6, lit(VIOLET), 1.8) + at(22, 34 if up else 10, signs.DOWN, scale=.16 if not up else -.16)
        return picture(44, 44, face)
    thumb = picture(44, 44, rect(12, 9.5, 20, 25, 8, lit(GOLD), 1.8), trace("M17 19 H27 M17 25 H27", "#8a5a1a", 2))
    return group("group_gundongtiao", x, y, drawn(picture(44, h, rect(16, 18, 12, h - 36, 6, "#2c1745", 1.4))), drawn(arrow(True), 0, -24, "btn_gundongtiaoup"), drawn(arrow(False), 0, h - 20, "btn_gundongtiaodown"), group("btn_gundongtiao", 0, 20, drawn(thumb, 0, -9.5)))


def chat():
    spot = rect(1, 1, 182, 230, 14, ray("#a27bdc", "#45276e"), 2.2) + shape("M70 3 L22 214 H162 L114 3Z", "#ffe9f6", 0, extra='opacity=".14"') + disc(92, 214, 66, "#120820", extra='opacity=".4"', ry=13) + disc(92, 210, 62, down("#ff9ad0", "#a0307a"), 2, ry=12) + rect(4.5, 4.5, 175, 223, 11, line=1.6, ink=GOLD, extra='opacity=".7"')
    partner = [drawn(picture(184, 232, spot), 16, 54), place("pic_xingxiang", 33, 58, 150, 220), level(20, 58), *sexes(18, 293, 22), words("label_yonghuchengni", 42, 291, 158, 16), words("label_meilidengji", 18, 316, 130, 14, YELLOW), place("pic_zhuan", 148, 318, 16, 16),
               drawn(icon(22, signs.heart()), 16, 336, "pic_xin1"), words("label_suozaidi", 42, 337, 84, 14, PALE), words("label_xingzuo", 130, 337, 70, 14, PALE)]
    swatch = [drawn(picture(44, 44, rect(7, 7, 30, 30, 8, c, 2)), 6 + i * 46, 4, f"btn_clor{i}") for i, c in enumerate(COLOURS)]
    colours = group("group_zise", 208, 302, drawn(pop(476, 52)), *swatch, drawn(picture(44, 44, rect(4, 4, 36, 36, 10, line=3, ink=WHITE)), 6, 4, "pic_xuanzhong"))
    faces = group("group_biaoqin", 208, 128, drawn(pop(376, 226)), place("rect_liaotianbiaoqing", 12, 10, 352, 156), pager(88, 172))
    smile = disc(0, 0, 13, lit(GOLD), 2) + disc(-4, -2.5, 2, INK) + disc(4, -2.5, 2, INK) + trace("M-5.500 4 Q0 9 5.500 4", INK, 2)
    letter = text(0, 6, "字", 19) + rect(-11, 10, 22, 4.5, 2, lit(GOLD), 1.2)
    return [window(784, 464, "聊 天"), *partner, press("btn_jiaweihaoyou", 16, 362, 184, 44, CYAN, "加为好友", size=18), press("btn_yaoqinglaipaidui", 16, 410, 184, 44, CYAN, "邀请来派对", size=18),
            drawn(picture(560, 262, well(560, 262, 12)), 208, 96), place("pic_fenye", 212, 54, 510, 44), words("label_liaotianneirong", 218, 104, 502, 14, height=246), scroll_bar(722, 104, 246),
            press("btn_zise", 208, 361, 46, 44, VIOLET, sign=letter), press("btn_biaoqing", 258, 361, 46, 44, VIOLET, sign=smile), press("btn_qingpin", 512, 361, 92, 44, VIOLET, "清 屏", size=16), press("btn_guanbi", 608, 361, 112, 44, VIOLET, "结束聊天", size=16),
            drawn(picture(434, 44, well(434, 44, 10)), 208, 410), words("labelInput", 218, 419, 414, 16, COLOURS[0], input=True), press("btn_send", 648, 410, 120, 44, PINK, "发 送"), colours, faces,
            group("group_xiaoxi", 14, 5, news(), *unread(24, 0)), leave("btn_quxiao", 784)]


def chat_tab():
    """A partner. Names of six characters are whole, and of four where the cross is. They are white and have no rim, so the chosen tab is of a darker gold than others."""
    def face(c, chosen=False):
        return picture(102, 44, shape("M3 46 V14 Q3 3 14 3 H88 Q99 3 99 14 V46", down(shade(c, 1.14), shade(c, .84)), 2), trace("M15 5.600 H87", WHITE, 1.5, 'opacity=".55"'))
    cross = at(0, 0, disc(0, 0, 34, "#3a1a4a", extra='opacity=".55"'), signs.CROSS, scale=1)
    back = looks("", 0, 0, *(face(c) for c in ("#6a45a8", "#7a55b8", "#5b3789", "#5d5078", "#d0761a", "#d0761a", "#b8640f", "#5d5078")))
    return {"frames": 8, "parts": [*back["parts"], words("label_yonghuchengni", 8, 11, 64, 14), group("group_weidu", 67, 11, *unread(0, 0, 32)), drawn(picture(30, 44, at(14, 23, cross, scale=.2)), 72, 0, "btn_guanbixiao")]}


# The shake

def phone(turn, x=0):
    """A telephone in which a heart beats."""
    return at(110 + x, 112, rect(-40, -68, 80, 136, 16, lit("#4a3a7e"), 4), rect(-32, -54, 64, 104, 8, ray("#ff9ad0", "#8a3fa0"), 2.5), disc(0, 59, 4.5, CREAM, 2), at(0, -4, signs.heart(), scale=.5), trace("M-31 -58 V40", WHITE, 3, 'opacity=".3"'), turn=turn)


def shaking():
    waves = "".join(trace(f"M{110 + s * 74} 64 Q{110 + s * 96} 112 {110 + s * 74} 160", CREAM, 5, 'opacity=".9"') for s in (-1, 1))
    more = "".join(trace(f"M{110 + s * 94} 46 Q{110 + s * 122} 112 {110 + s * 94} 178", CREAM, 5, 'opacity=".55"') for s in (-1, 1))
    hearts = [at(x, y, signs.heart(c), scale=s) for x, y, s, c in ((30, 40, .2, PINK), (192, 30, .26, RED), (24, 190, .24, ORANGE), (196, 192, .18, PINK))]
    frames = [picture(220, 262, disc(110, 112, 108, halo("#ff7ac0")), phone(t, x), w, *h, title(110, 248, "摇一摇…", 26)) for t, x, w, h in
              ((0, 0, "", hearts[:1]), (-13, -5, waves, hearts[:2]), (12, 5, waves + more, hearts[1:3]), (-12, -5, waves + more, hearts[2:]), (13, 5, waves, hearts[3:]), (0, 0, "", hearts[:1]))]
    return looks("", 0, 0, *frames)


def found():
    """Three cards, or nobody. While the game waits, a shadow shrinks on the button."""
    nobody = disc(100, 104, 96, halo("#a77be0")) + at(100, 96, bust(FAIR, CHESTNUT, "short", ("tee", VIOLET), "calm"), scale=1.1) + text(176, 62, "Z", 30, CREAM) + text(198, 38, "Z", 22, CREAM)
    wait = picture(170, 48, rect(1, 1, 168, 46, 11, "#1b0f2e", extra='fill-opacity=".66"'))
    return [window(784, 452, "摇一摇"), place("rect_yaoyiyao", 18, 54, 748, 334), drawn(picture(400, 260, at(82, 10, nobody), text(200, 238, "没有遇到谁，再摇一次吧", 20, CREAM)), 192, 76, "pic_meiyou"),
            words("label_xingzuo", 24, 406, 330, 15, ROSE), press("btn_zaiyaoyici", 596, 393, 170, 48, PINK, "再摇一次", size=20), group("pic_cd", 596, 393, drawn(wait)), leave("btn_quxiao", 784)]


def person():
    """Somebody whom the shake found."""
    card = picture(246, 332, plate(246, 332), rect(50, 12, 146, 146, 16, ray("#c9a0f0", "#5b3789"), 2.4), rect(12, 228, 108, 30, 15, "#1b0f2e", 1.2, extra='fill-opacity=".5"'), rect(126, 228, 108, 30, 15, "#1b0f2e", 1.2, extra='fill-opacity=".5"'))
    look = disc(-7, -7, 20, "#d9f4ff", 4) + brush("M9 9 L30 30", GOLD, 9)
    return cell(card, place("pic_touxiang", 53, 15, 140, 140), drawn(picture(146, 146, rect(3, 3, 140, 140, 14, line=3, ink=GOLD)), 50, 12), level(10, 10), place("pic_zhuan", 12, 140, 16, 16), *sexes(14, 168, 24), words("label_yonghuchengni", 44, 166, 192, 18), words("label_meilidengji", 14, 198, 220, 15, YELLOW),
            words("label_suozaidi", 36, 231, 82, 14), words("label_xingzuo", 152, 231, 80, 14), tipped(icon(22, signs.heart()), 14, 232, "pic_xin"), tipped(icon(22, signs.heart()), 130, 232, "pic_xin2"),
            touch("pic_genxin2", 198, 8, 44, look), press("btn_dazhaohu", 10, 274, 122, 48, PINK, "打招呼", size=19), press("pic_shishipaidui", 138, 274, 98, 48, CYAN, "去派对", size=17))


# The kept talks

def talks():
    def part(name, x, caption):
        return press(name, x, 54, 140, 44, VIOLET, caption, size=17, chosen=GOLD)
    nobody = picture(400, 220, at(200, 84, signs.letter(VIOLET), scale=1.1), text(200, 196, "这里还没有人", 20, CREAM))
    return [window(740, 468, "聊天记录"), drawn(nobody, 170, 140, "pic_meiyou"), part("btn_liaotianjilu", 20, "聊天记录"), part("btn_heimingdan", 166, "黑名单"), place("rect_mindan", 18, 102, 704, 313), pager(270, 418), leave("btn_quxiao", 740)]


def talk():
    """The last line with its writer and time, and how many lines there are."""
    row = picture(700, 60, plate(700, 60, 12), at(66, 6, well(390, 48, 9)))
    count = group("group_xinxishu", 36, 2, drawn(picture(34, 20, rect(1, 1, 32, 18, 9, lit(VIOLET), 1.6))), words("label_cdplayname", 0, -2, 34, 14, align="center"))
    return cell(row, place("pic_touxiang", 8, 6, 48, 48), drawn(picture(52, 52, rect(2, 2, 48, 48, 10, line=2.4, ink=GOLD)), 6, 4), words("label_cdplayname", 74, 8, 376, 14, height=46), count, place("pic_genxin2", 4, 4, 60, 52),
            press("btn_jiechuheimingdan", 562, 7, 128, 46, CYAN, "移出黑名单", size=16), group("group_liaotianjilu", 462, 7, press("btn_chakanjilu", 0, 0, 110, 46, PINK, "继续聊", size=17), press("btn_yizhiheimingdan", 118, 0, 110, 46, VIOLET, "拉 黑", size=16)))


def stage(folder):
    put_skins(folder, "res/ui/ui_shake", {"club_liaotian": chat(), "item_biaoqianye": chat_tab(), "club_yaoyiyaodonghua": shaking(), "club_nitevoyaoyiyao": found(), "item_nitevoyaoyiyao": person(), "club_liaotianjilu": talks(), "item_liaotianjilu": talk()})
    put_skins(folder, "res/ui/ui_main", {"item_biaoqin": emoticon()})

"""Pictures that tables name by a number: items, tasks, special guests, posters, and the emoticons of chats.

The numbers stand beside the pictures below. An item's picture has the item's own number.
"""
import signs
from dialogs import place
from drinks import DRINKS
from faces import (BLACK, BLOND, BROWN, CHESTNUT, FAIR, GINGER, PALE, PLUM, SILVER, TAN, VAMPIRES, bust, portrait)
from kit import (CREAM, CYAN, GOLD, INK, MINT, NIGHT, ORANGE, PINK, RED, VIOLET, WHITE, WINE, WOOD, at, brush, disc, down, halo, icon, lit, loose, picture,
                 rect, shade, shape, shine, sparkle, text, title, trace)


def bottle(colour, label=""):
    """A small bottle with an extract."""
    return shape("M-9 -30 V-16 Q-26 -8 -26 8 V36 Q-26 44 -18 44 H18 Q26 44 26 36 V8 Q26 -8 9 -16 V-30Z", lit(colour)) + rect(-13, -44, 26, 15, 5, lit(WOOD), 3.5) + rect(-20, 4, 40, 26, 4, CREAM, 2.5) + at(0, 17, label) + shine("M-18 0 Q-17 -7 -10 -10", 4)


def fruit(colour, leaf=True):
    return disc(0, 8, 33, lit(colour), 3.5) + (shape("M0 -22 Q10 -46 32 -40 Q26 -18 0 -22Z", lit("#3fc06a"), 3) + trace("M0 -22 Q-2 -34 -8 -40", INK, 5) if leaf else "") + shine("M-21 0 Q-18 -14 -6 -17", 6, .7)


def ice():
    return shape("M0 -42 L36 -24 V18 L0 40 L-36 18 V-24Z", lit("#bfeaff")) + trace("M-36 -24 L0 -6 L36 -24 M0 -6 V40", "#6ab8e0", 3) + shape("M-30 -14 L-6 -2 V30 L-30 15Z", WHITE, 0, extra='opacity=".45"') + sparkle(14, -22, 8, WHITE)


def sugar():
    return shape("M-30 -6 L0 -22 L30 -6 V22 L0 38 L-30 22Z", lit("#fffaf2")) + trace("M-30 -6 L0 10 L30 -6 M0 10 V38", "#d8c6d8", 3) + at(16, -26, shape("M-14 -4 L0 -12 L14 -4 V8 L0 16 L-14 8Z", lit("#fffaf2"), 3))


def leaf():
    return shape("M-2 42 Q-44 10 -18 -40 Q20 -20 -2 42Z M2 40 Q44 26 36 -16 Q4 -10 2 40Z", lit("#3fc06a")) + trace("M-4 34 Q-16 0 -16 -28 M6 32 Q18 8 30 -8", "#2a8a4a", 3)


def cream():
    return shape("M-16 -32 V-18 Q-30 -8 -30 6 V38 Q-30 46 -22 46 H22 Q30 46 30 38 V6 Q30 -8 16 -18 V-32Z", lit("#fffaf2")) + rect(-19, -44, 38, 13, 5, lit(CYAN), 3.5) + rect(-30, 8, 60, 22, 0, lit(CYAN), 3) + at(0, 19, signs.heart(CREAM), scale=.2) + shine("M-21 2 Q-20 -6 -13 -11", 4)


def contract(colour, level):
    """What pays for an assistant of one grade."""
    return at(0, 0, rect(-32, -44, 64, 88, 7, lit(CREAM), 3.5) + trace("M-20 -28 H20 M-20 -15 H20 M-20 -2 H4", "#a58aa8", 5) + disc(12, 22, 18, lit(colour), 3.5) + text(12, 30, str(level), 22, CREAM, line=5), turn=-7)


ITEMS = {
    10001: signs.gift(), 10002: signs.notes(), 10003: signs.exp(), 10004: signs.bolt(), 10005: signs.coins(), 10006: signs.card(),
    10501: signs.potion(ORANGE, at(0, 0, signs.bolt(), scale=.38)),                                       # stamina
    # What drinks are upgraded with
    10601: fruit("#ffd84a"), 10602: fruit(ORANGE), 10603: fruit("#8fd84a"), 10604: leaf(), 10605: ice(), 10606: sugar(),
    10607: at(0, 2, trace("M-14 14 Q-8 -20 10 -40 M16 18 Q18 -16 10 -40", INK, 7) + trace("M-14 14 Q-8 -20 10 -40 M16 18 Q18 -16 10 -40", "#3fa05a", 3.5) + disc(-17, 22, 18, lit("#e02a4a"), 3.5) + disc(18, 24, 18, lit("#e02a4a"), 3.5) + shine("M-26 17 Q-24 11 -18 10", 4)),
    10608: cream(), 10609: bottle("#c9701e", at(0, 0, signs.star(9, GOLD, 2))), 10610: bottle("#3f9adf", signs.star(9, CYAN, 2)), 10611: bottle("#d0265a", at(0, 0, signs.heart(), scale=.2)), 10612: bottle("#7a3fd0", at(0, 0, signs.gem(), scale=.2)),
    11005: signs.ticket(CYAN, "") + at(-10, 0, signs.TURN, scale=.5),                                     # new daily tasks
    12001: contract(GOLD, 3), 12002: contract("#aab4d0", 2), 12003: contract("#c9804a", 1),                # assistants
    12004: at(0, 0, signs.ticket(VIOLET, "名")) + at(30, 22, signs.pencil(), scale=.6),                     # another nickname
    12005: signs.holy_water(1), 12006: signs.holy_water(7),
    12013: signs.rose(), 12014: signs.candy(),
    12032: signs.potion(MINT, brush("M0 -10 V10 M-10 0 H10", CREAM, 6)),                                   # help for friends
    12033: signs.megaphone(), 12034: signs.potion(PINK, at(0, 0, signs.heart(CREAM), scale=.3)),                # love water
    12036: signs.heart("#8d86a8") + brush("M2 -24 L-10 -4 L8 6 L-4 30", NIGHT, 5),                          # a bond dissolved
    12041: signs.ticket(GOLD, "V"),                                                                       # a membership to try
    12042: shape("M0 -44 Q34 2 30 18 A30 30 0 0 1 -30 18 Q-34 2 0 -44Z", lit("#c01f4a")) + shine("M-17 14 Q-16 28 -4 34", 6, .7),
    12043: at(0, 0, trace("M0 8 V44", INK, 9) + trace("M0 8 V44", "#2f7a5a", 5), "".join(at(0, -6, shape("M0 0 Q-20 -18 0 -38 Q20 -18 0 0Z", lit("#6a2f9a"), 3), turn=i * 72) for i in range(5)), disc(0, -6, 9, lit(GOLD), 3)),
    12109: signs.moon_cake(),
    12111: signs.ticket(CYAN, "港"), 12112: signs.ticket(GOLD, "岛"), 12113: signs.ticket(PINK, "家"),        # another view around the club
    12121: signs.gift(), 12122: at(0, 0, signs.gift(), scale=.9) + at(24, 20, signs.dice(), scale=.5), 12123: signs.phonograph(),
    **{13000 + n: signs.seeds(c) for n, c in enumerate((PINK, "#e8315f", GOLD, VIOLET, CYAN, ORANGE, WHITE, "#ff8ac2", MINT, "#b3203f", "#ffd84a", "#7a3fd0"))},
}


def quest(sign, ground=VIOLET):
    """What a task asks for, on a round field."""
    return picture(100, 100, at(50, 50, disc(0, 2, 46, shade(ground, .45), 2.5) + disc(0, -1, 46, down(shade(ground, 1.15), shade(ground, .65)), 2.5) + disc(0, -1, 41, line=2, ink=GOLD, extra='opacity=".8"') + at(0, 0, sign, scale=.66)))


TASKS = {  # what is to be done
    1: quest(signs.drinks()), 2: quest(DRINKS[0][1], "#c9308a"), 3: quest(signs.barrel(), "#2f8a8a"), 4: quest(at(-8, 6, DRINKS[8][1], scale=.9) + at(28, -24, signs.arrow(MINT), scale=.5)),
    5: quest(signs.sofa("#ff5a7a"), "#2f6fd6"), 6: quest(signs.chandelier(), "#8a3fc0"), 7: quest(signs.phonograph(), "#c9308a"), 8: quest(signs.speaker(), "#8a3fc0"),
    9: quest(signs.waiter_bell(), "#2f8a6a"), 10: quest(signs.people(), "#5b4ad0"), 11: quest(signs.notes(4), "#8a5ad8"), 12: quest(signs.coins(), "#2f6fd6"),
    13: quest(signs.star(), "#8a3fc0"), 14: quest(signs.gem(), "#c9308a"), 15: quest(signs.room("#ff8ac2"), "#3a5fb0"), 16: quest(signs.truck(), "#2f8a8a"),
    17: quest(signs.hanger_dress(), "#4a58d0"), 18: quest(signs.gift(), "#2f8a8a"), 19: quest(signs.bag(), "#4a58d0"), 20: quest(signs.shopfront(), "#8a3fc0"),
    21: quest(signs.bat("#b0265a"), "#5b3789"), 22: quest(signs.rose(), "#5b4ad0"), 23: quest(signs.crown(), "#b3203f"), 24: quest(signs.wrench(), "#c9701e"),
    25: quest(signs.heart(), "#5b4ad0"), 26: quest(signs.bolt(), "#2f6fd6"), 27: quest(signs.letter(), "#c9308a"), 28: quest(signs.music(), "#5b3fa8"),
    29: quest(signs.dice(), "#c9308a"), 30: quest(signs.roller(), "#c9701e"), 31: quest(signs.clock(), "#b3407a"), 32: quest(signs.trophy(GOLD), "#2f6fd6"),
}

GIVERS = {  # who asks for it
    101: bust(FAIR, "#5d2c80", "long", ("suit", PINK), "laugh", "#9a3fd0", extras=("earrings", "flower")), 102: bust(TAN, BLACK, "slick", ("suit", "#3a5fb0"), "smirk", extras=("tie",)),
    103: bust(FAIR, SILVER, "short", ("suit", "#7a4326"), "smile", extras=("glasses", "moustache")), 104: bust(FAIR, BLOND, "wavy", ("dress", "#d0265a"), "smile", extras=("pearls",)),
    105: bust(BROWN, BLACK, "spiky", ("tee", ORANGE), "laugh", extras=("headphones",)), 106: bust(FAIR, GINGER, "short", ("vest", "#4a58d0"), extras=("bow",)),
    107: bust(FAIR, CHESTNUT, "short", ("shirt", CREAM), "laugh", extras=("chef",)), 108: bust(TAN, CHESTNUT, "short", ("tee", ORANGE), extras=("helmet", "beard")),
}

GUESTS = [  # the special guests in the order of their numbers from 1, four for each place of the club
    ("邮递员", bust(FAIR, CHESTNUT, "short", ("shirt", "#3a8fd0"), "laugh", extras=("cap",))), ("花店老板", bust(FAIR, GINGER, "bob", ("dress", MINT), extras=("flower",))),
    ("面包师", bust(FAIR, BLACK, "short", ("shirt", CREAM), extras=("chef", "moustache"))), ("老校长", bust(FAIR, SILVER, "slick", ("suit", "#7a5a3c"), extras=("glasses", "beard"))),
    ("富婆", bust(FAIR, PLUM, "bun", ("dress", "#b3203f"), "smirk", extras=("pearls", "earrings"))), ("程序员", bust(FAIR, BLACK, "curly", ("tee", "#5d6a9e"), "calm", extras=("glasses",))),
    ("白领丽人", bust(FAIR, CHESTNUT, "long", ("suit", "#3a3f7e"), extras=("glasses", "earrings"))), ("的士司机", bust(TAN, BLACK, "short", ("shirt", GOLD), "laugh", extras=("cap", "moustache"))),
    ("船长", bust(TAN, SILVER, "short", ("suit", "#22407e"), "smile", extras=("beard", "cap"))), ("冲浪手", bust(BROWN, BLOND, "spiky", ("tee", CYAN), "laugh", extras=("shades",))),
    ("女歌手", bust(BROWN, BLACK, "curly", ("dress", GOLD), "laugh", lady=True, extras=("earrings",))), ("魔术师", bust(FAIR, BLACK, "slick", ("cape", "#7a3fd0"), "smirk", extras=("tophat", "bow"))),
    ("伯爵", VAMPIRES[4]), ("公主", bust(FAIR, BLOND, "wavy", ("dress", "#ff8ac2"), extras=("tiara", "earrings"))), ("国王", bust(FAIR, SILVER, "curly", ("cape", "#b3203f"), extras=("beard", "crown"))),
    ("女巫", bust("#d8e8c0", PLUM, "long", ("cape", "#4a2a7a"), "fangs", "#5fe0a8", extras=("tophat",))),
    ("海岛游客", bust(FAIR, GINGER, "pony", ("dress", CYAN), "laugh", extras=("shades", "flower"))), ("足球明星", bust(BROWN, BLACK, "short", ("tee", RED), "laugh", extras=("chain",))),
    ("时尚教主", bust(FAIR, "#ff6ab0", "bob", ("suit", "#1f1f3a"), "smirk", extras=("shades", "earrings"))), ("电影巨星", bust(FAIR, CHESTNUT, "slick", ("suit", "#2b2b3f"), "smirk", extras=("bow",))),
    ("神秘商人", bust(FAIR, SILVER, "slick", ("suit", "#3f7a5a"), "smirk", extras=("tophat", "glasses", "moustache"))),   # the trader, who is at home everywhere
]


def poster(sign, words, below, top, bottom):
    """A poster of the club, 290 x 340."""
    return picture(290, 340, '<clipPath id="edge"><rect x="1" y="1" width="288" height="338" rx="14"/></clipPath>', rect(1, 1, 288, 338, 14, down(top, bottom), 2.5), '<g clip-path="url(#edge)">', at(145, 160, *(shape("M0 0 L-20 -260 H20Z", CREAM, 0, extra=f'opacity=".1" transform="rotate({a})"') for a in range(0, 360, 40))), "</g>", disc(145, 160, 100, halo("#fff1c8")),
                   at(145, 160, sign, scale=1.5), title(145, 54, words, 34), rect(20, 282, 250, 38, 19, "#1b0f2e", extra='fill-opacity=".65"'), text(145, 307, below, 18, CREAM), rect(7, 7, 276, 326, 10, line=2, ink=GOLD, extra='opacity=".8"'))


NEWS = {
    1: poster(signs.phonograph(), "派对之夜", "音乐不停，舞步不停", "#8a3fc0", "#2b1745"), 2: poster(DRINKS[8][1], "新酒上架", "今夜喝点不一样的", "#2f8ad0", "#2b1745"),
    3: poster(signs.gift(), "礼包大放送", "每天登录都有惊喜", "#d0408a", "#3b1745"), 4: poster(signs.sofa("#ff5a7a"), "装修大赛", "比比谁的夜店更豪华", "#c9802a", "#3b1745"),
    5: poster(signs.bat("#b0265a"), "午夜来客", "吸血鬼也爱喝一杯", "#5b2a7a", "#160b28"), 6: poster(signs.trophy(GOLD), "本周排行", "谁是夜店之王", "#2f9a7a", "#1b1745"),
}


def advert(sign, words, below):
    """A wide advertisement for the shop's front page."""
    return picture(500, 170, rect(1, 1, 498, 168, 14, down("#d0408a", "#5b2a9a"), 2.5), disc(110, 85, 82, halo("#fff1c8")), at(110, 85, sign, scale=1.35), title(320, 84, words, 40), text(320, 126, below, 20, CREAM), sparkle(200, 36, 12), sparkle(468, 40, 10), sparkle(210, 140, 8, CYAN),
                   rect(6, 6, 488, 158, 10, line=2, ink=GOLD, extra='opacity=".8"'))


def face(mouth, eyes="dots", colour=GOLD, more=""):
    """An emoticon, 100 units across."""
    look = {"dots": disc(-16, -8, 6, INK, ry=9) + disc(16, -8, 6, INK, ry=9) + disc(-14, -11, 2, WHITE) + disc(18, -11, 2, WHITE), "closed": trace("M-25 -8 Q-17 -17 -9 -8 M9 -8 Q17 -17 25 -8", INK, 5), "wink": disc(-16, -8, 6, INK, ry=9) + trace("M8 -8 H26", INK, 5),
            "hearts": at(-17, -9, signs.heart(), scale=.3) + at(17, -9, signs.heart(), scale=.3), "cross": trace("M-24 -16 L-10 -4 M-10 -16 L-24 -4 M10 -16 L24 -4 M24 -16 L10 -4", INK, 5), "angry": disc(-15, -5, 6, INK) + disc(15, -5, 6, INK) + trace("M-28 -20 L-8 -12 M28 -20 L8 -12", INK, 5),
            "wide": disc(-16, -9, 11, WHITE, 3) + disc(16, -9, 11, WHITE, 3) + disc(-15, -8, 4.5, INK) + disc(17, -8, 4.5, INK), "shades": shape("M-36 -18 H36 L32 2 H8 L2 -10 H-2 L-8 2 H-32Z", NIGHT, 2) + shine("M-28 -13 L-22 -13", 3)}[eyes]
    said = {"smile": trace("M-18 14 Q0 32 18 14", INK, 5), "laugh": shape("M-22 10 H22 Q18 36 0 36 Q-18 36 -22 10Z", "#8f1633", 3.5) + rect(-15, 11, 30, 7, 2, WHITE), "sad": trace("M-16 26 Q0 12 16 26", INK, 5), "flat": trace("M-14 20 H14", INK, 5), "oh": disc(0, 20, 8, "#8f1633", 3, ry=11),
            "kiss": shape("M-6 12 Q10 12 2 19 Q10 26 -6 27", "none", 4.5), "tongue": trace("M-18 12 Q0 26 18 12", INK, 5) + shape("M0 19 Q16 18 14 30 Q6 38 0 28Z", lit(PINK), 3), "smirk": trace("M-14 20 Q8 24 18 10", INK, 5)}[mouth]
    return disc(0, 0, 43, lit(colour), 4) + disc(-28, 10, 7, PINK, extra='opacity=".4"', ry=5) + disc(28, 10, 7, PINK, extra='opacity=".4"', ry=5) + look + said + shine("M-28 -22 Q-20 -34 -8 -36", 5, .7) + more


TEAR = shape("M-24 2 Q-34 20 -24 24 Q-14 20 -24 2Z", lit(CYAN), 2.5)
EMOTICONS = [  # the code typed in a text, the picture; in the order of the picker
    ("微笑", face("smile")), ("大笑", face("laugh", "closed")), ("眨眼", face("smile", "wink")), ("色", face("laugh", "hearts")), ("亲亲", face("kiss", "closed", more=at(32, 20, signs.heart(), scale=.26))), ("吐舌", face("tongue", "wink")),
    ("酷", face("smirk", "shades")), ("得意", face("smirk", "closed")), ("惊讶", face("oh", "wide")), ("汗", face("flat", "dots", more=at(54, -28, TEAR))), ("难过", face("sad")), ("大哭", face("sad", "closed", more=TEAR + at(48, 0, TEAR))), ("生气", face("sad", "angry", "#ff7a5a")),
    ("晕", face("oh", "cross")), ("睡", face("flat", "closed", "#8fb8ff", text(32, -22, "Z", 34, WHITE, line=6))), ("恶魔", face("smirk", "angry", "#a86ae0", shape("M-34 -26 L-40 -48 L-18 -38Z M34 -26 L40 -48 L18 -38Z", lit("#a86ae0")))),
    ("爱心", signs.heart()), ("心碎", ITEMS[12036]), ("玫瑰", signs.rose()), ("干杯", at(-14, 2, DRINKS[3][1], scale=.7, turn=12) + at(22, 2, DRINKS[3][1], scale=.6, turn=-10)), ("鸡尾酒", DRINKS[11][1]), ("音乐", signs.music()), ("礼物", signs.gift()), ("月亮", shape("M14 -42 A42 42 0 1 0 40 20 A34 34 0 0 1 14 -42Z", lit(GOLD))),
]


SECRET = '<icon iconStr="/qqh" iconType="jpg" iconUrl="res/face/qqh.jpg" hide="true"/>'  # the sign of private notes


FRIENDS = [  # head pictures for players who have no photograph
    (VIOLET, bust(FAIR, CHESTNUT, "short", ("tee", MINT), "laugh")), (PINK, bust(FAIR, BLOND, "wavy", ("dress", CYAN), "laugh", extras=("earrings",))), (CYAN, bust(TAN, BLACK, "spiky", ("tee", ORANGE), "smirk", extras=("headphones",))),
    (GOLD, bust(BROWN, BLACK, "curly", ("dress", PINK), lady=True, extras=("flower",))), (MINT, bust(FAIR, GINGER, "short", ("shirt", "#4a58d0"), extras=("glasses",))), (ORANGE, bust(FAIR, PLUM, "bob", ("tee", GOLD), "laugh")),
    (VIOLET, bust(FAIR, BLACK, "long", ("suit", WINE), "smirk", extras=("earrings",))), (CYAN, bust(TAN, CHESTNUT, "slick", ("suit", "#3a3f7e"), extras=("shades", "tie"))), (PINK, bust(FAIR, SILVER, "pony", ("dress", VIOLET), "laugh")),
    (MINT, bust(BROWN, BLACK, "short", ("tee", RED), "laugh", extras=("cap",))), (GOLD, bust(FAIR, GINGER, "bun", ("dress", MINT), extras=("pearls",))), (ORANGE, bust(FAIR, BLOND, "spiky", ("shirt", PINK), "smirk", extras=("chain",))),
    (VIOLET, bust(FAIR, "#6f86c9", "slick", ("vest", "#3a3f7e"), "calm", extras=("glasses", "tie"))), (CYAN, bust(TAN, CHESTNUT, "bob", ("shirt", MINT), extras=("glasses",))), (WINE, bust(PALE, PLUM, "spiky", ("suit", VIOLET), "calm")),
    (PINK, bust(FAIR, "#3fae8a", "pony", ("tee", CREAM), "smirk", extras=("headphones",))), (GOLD, bust(TAN, BLACK, "slick", ("suit", "#8a1f4a"), "smirk", extras=("beard", "shades", "chain"))), (ORANGE, bust(FAIR, "#d0265a", "wavy", ("suit", NIGHT), "smirk", extras=("shades", "earrings"))),
    (MINT, bust(BROWN, CHESTNUT, "curly", ("vest", ORANGE), "laugh", extras=("bow",))), (VIOLET, bust(FAIR, SILVER, "long", ("dress", CYAN), extras=("tiara", "pearls"))), (PINK, bust(FAIR, BLACK, "slick", ("suit", "#c98a1e"), "laugh", extras=("tophat", "moustache", "bow"))),
    (CYAN, bust(TAN, PINK, "bun", ("dress", GOLD), "laugh", extras=("flower", "earrings"))), (GOLD, bust(FAIR, CHESTNUT, "long", ("tee", CYAN), "calm", extras=("flower",))),
    (MINT, bust(FAIR, BLACK, "bob", ("dress", VIOLET), "laugh", extras=("tiara",))), (PINK, bust(TAN, BLOND, "slick", ("vest", CYAN), "smirk", extras=("bow",))), (ORANGE, bust(FAIR, "#6f86c9", "long", ("dress", PINK), extras=("pearls",))),
    (VIOLET, bust(BROWN, BLACK, "spiky", ("shirt", ORANGE), "laugh", extras=("shades",))), (GOLD, bust(FAIR, "#d0265a", "bun", ("tee", MINT), "smirk", extras=("headphones",))), (CYAN, bust(FAIR, SILVER, "short", ("suit", WINE), extras=("glasses", "tie"))),
    (PINK, bust(TAN, CHESTNUT, "wavy", ("dress", MINT), "laugh", extras=("flower", "pearls"))), (MINT, bust(FAIR, GINGER, "slick", ("suit", VIOLET), "calm", extras=("moustache",))), (ORANGE, bust(BROWN, PLUM, "pony", ("dress", GOLD), "smirk", extras=("earrings",))),
    (GOLD, bust(FAIR, BLACK, "short", ("tee", PINK), "laugh", extras=("cap", "chain"))), (VIOLET, bust(FAIR, "#3fae8a", "wavy", ("suit", CYAN), extras=("glasses", "earrings"))), (CYAN, bust(TAN, "#7a4326", "curly", ("vest", RED), "laugh", extras=("beard",))),
    (CYAN, bust(FAIR, BLOND, "bob", ("shirt", VIOLET), "laugh")), (GOLD, bust(TAN, BLACK, "short", ("vest", MINT), extras=("moustache",))), (PINK, bust(FAIR, PINK, "long", ("dress", CREAM), "calm", extras=("flower",))),
    (ORANGE, bust(BROWN, BLACK, "spiky", ("tee", CYAN), "laugh", extras=("cap",))), (MINT, bust(FAIR, GINGER, "pony", ("tee", PINK), "laugh", extras=("headphones",))), (VIOLET, bust(FAIR, CHESTNUT, "slick", ("shirt", WINE), "calm", extras=("glasses",))),
    (GOLD, bust(TAN, PLUM, "bun", ("dress", MINT), "smirk", extras=("earrings",))), (CYAN, bust(TAN, GINGER, "curly", ("suit", ORANGE), "smirk", extras=("beard",))), (ORANGE, bust(FAIR, BLACK, "wavy", ("dress", WINE), extras=("flower", "earrings"))),
    (PINK, bust(FAIR, SILVER, "spiky", ("vest", "#3a3f7e"), "smirk", extras=("bow",))), (VIOLET, bust(BROWN, BLACK, "curly", ("tee", GOLD), "laugh", extras=("earrings",))), (MINT, bust(FAIR, BLOND, "curly", ("tee", RED), "laugh")),
    (GOLD, bust(FAIR, "#6f86c9", "pony", ("shirt", PINK), "smirk", extras=("glasses",))), (CYAN, bust(BROWN, SILVER, "short", ("suit", NIGHT), "laugh", extras=("cap", "beard"))), (PINK, bust(TAN, CHESTNUT, "bob", ("vest", CYAN), "laugh", extras=("pearls",))),
    (ORANGE, bust(FAIR, CHESTNUT, "spiky", ("shirt", MINT))), (VIOLET, bust(FAIR, "#7a4326", "bun", ("tee", ORANGE), "laugh", extras=("flower",))), (MINT, bust(FAIR, BLACK, "slick", ("suit", PINK), "smirk", extras=("shades", "bow"))),
    (CYAN, bust(TAN, "#d0265a", "wavy", ("dress", GOLD), "laugh", extras=("shades",))), (GOLD, bust(TAN, SILVER, "short", ("tee", VIOLET), "laugh", extras=("headphones",))), (PINK, bust(FAIR, BLACK, "pony", ("dress", CYAN), "calm", extras=("pearls",))),
    (ORANGE, bust(FAIR, PLUM, "slick", ("vest", GOLD), extras=("glasses", "tie"))), (VIOLET, bust(BROWN, PINK, "bob", ("suit", RED), "smirk", extras=("earrings", "chain"))), (MINT, bust(FAIR, GINGER, "short", ("tee", "#4a58d0"), "laugh", extras=("cap",))),
]

LOOKS = [  # those of new players, by the look that they choose
    (CYAN, bust(FAIR, CHESTNUT, "short", ("tee", "#2fa8d8"), "laugh")), (VIOLET, bust(FAIR, BLACK, "slick", ("suit", "#6a55c8"), "smirk", extras=("tie",))),
    (PINK, bust(TAN, GINGER, "spiky", ("tee", "#e8406a"), "laugh")), (MINT, bust(BROWN, BLACK, "curly", ("shirt", GOLD))),
    (VIOLET, bust(FAIR, BLOND, "long", ("tee", PINK), "laugh")), (GOLD, bust(FAIR, PLUM, "wavy", ("dress", RED), "smirk", extras=("earrings",))),
    (CYAN, bust(TAN, CHESTNUT, "pony", ("tee", MINT), "laugh")), (ORANGE, bust(BROWN, BLACK, "bob", ("dress", CYAN), extras=("earrings",))),
]


def stage(folder):
    guests = {f"res/icon/unlocknpc/{n}.png": picture(220, 233, disc(110, 122, 108, halo("#e89af0")), at(110, 121, person, scale=1.28)) for n, (_, person) in enumerate(GUESTS, 1)}
    locks = {f"res/icon/exchange/{n}.png": picture(90, 90, portrait(90, person)) for n, (_, person) in enumerate(GUESTS, 1)}
    places = {f"res/icon/exchange/{500 + n}.png": picture(90, 90, '<clipPath id="cut"><rect x="1" y="1" width="88" height="88" rx="12"/></clipPath><g clip-path="url(#cut)">', at(-31, 0, place(n), scale=.48), "</g>", rect(1, 1, 88, 88, 12, line=2.6)) for n in range(5)}
    loose(folder, {
        **{f"res/icon/item/{n}.png": icon(100, sign, .94) for n, sign in ITEMS.items()},
        "res/icon/money.png": icon(100, signs.notes()), "res/icon/exp.png": icon(100, signs.exp()), "res/icon/sp.png": icon(100, signs.bolt()),
        **{f"res/icon/task/{n}.png": one for n, one in TASKS.items()},
        **{f"res/icon/task/{n}.png": picture(140, 160, at(70, 72, one, scale=.96)) for n, one in GIVERS.items()},
        **{f"res/icon/task/{11033 + n}.png": picture(100, 100, portrait(100, one, WINE)) for n, one in enumerate([*VAMPIRES, bust(PALE, SILVER, "long", ("cape", "#3a3f7e"), "fangs", "#39d5ff", extras=("earrings",), ears=True)])},
        **{f"res/actor/friend{n}.png": picture(100, 100, portrait(100, one, ground)) for n, (ground, one) in enumerate(FRIENDS, 1)},
        **{f"res/actor/look{n}.png": picture(100, 100, portrait(100, one, ground)) for n, (ground, one) in enumerate(LOOKS, 1)},
        **{f"res/vampire/T{61 + n}.png": picture(180, 200, disc(90, 100, 96, halo("#e0408a"), ry=104), at(90, 112, one, scale=1.15)) for n, one in enumerate(VAMPIRES)},   # by the figure's number
        **guests, **locks, **places,
        **{f"res/news/{n}.jpg": one for n, one in NEWS.items()},
        "res/shop_home/10501.jpg": advert(ITEMS[10501], "体力满满", "再玩一整夜"), "res/shop_home/12013.jpg": advert(ITEMS[12013], "送她玫瑰", "心意都在花里"),
        **{f"res/face/{n}.jpg": icon(22, sign, .21) for n, (_, sign) in enumerate(EMOTICONS, 1)}, "res/face/qqh.jpg": icon(22, signs.lock(), .21),
    })
    icons = "".join(f'  <icon iconStr="[{code}]" iconType="jpg" iconUrl="res/face/{n}.jpg"/>\n' for n, (code, _) in enumerate(EMOTICONS, 1))
    (folder / "res/face/face.xml").write_text(f"<icons>\n{icons}  {SECRET}\n</icons>\n", encoding="utf8")

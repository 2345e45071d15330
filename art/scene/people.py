"""Everybody who is seen in the club, and the sheets and frame tables from which the game draws them.

A person is one line of PEOPLE: the figure's number, the name of its pictures, its Chinese name, its part in the club, and
the Look. The part says which actions are drawn and in how many facings.
"""
import dataclasses
import struct

from faces import BLACK, BLOND, BROWN, CHESTNUT, FAIR, GINGER, PALE, PLUM, SILVER, TAN
from figure import Look, draw
from iso import framed
from kit import CREAM, CYAN, GOLD, MINT, ORANGE, PINK, RED, STEEL, VIOLET, WINE, at
from places import TUCK
from poses import ACTIONS, SHOW

NAVY, DARK, JEANS, LILAC, TEAL = "#3f4f9a", "#4a3f66", "#4a62b8", "#c58cff", "#1f9e9a"

# The parts people play: the game's number for the part, and the facings drawn for each action. One action may borrow the
# motion of another: a bartender works in "free".
GUEST = {"stand": 2, "walk": 2, "dance_a": 2, "dance_b": 2, "sit_a": 2, "sit_b": 1, "talk": 2}
STAFF = {"stand": 2, "walk": 2, "dance_a": 2, "sit_a": 2, "sit_b": 1}
PARTS = {
    "dj": (1, {**STAFF, "dj": 1, "free": 1, "free_dj": 1, "stand_dj": 1}, {}),
    "bartender": (2, {**STAFF, "free": 1, "mixdrink": 1}, {"free": "mixdrink"}),
    "guard": (3, STAFF, {}),
    "dancer": (4, {**STAFF, "dance_b": 2, "dance_c": 1}, {}),
    "waiter": (5, {**STAFF, "stand_w": 2, "walk_w": 2}, {"stand": "stand_w"}),
    "guest": (6, GUEST, {}),
    "fighter": (6, {**GUEST, "run": 2, "fear": 2, "beattack": 2, "die": 2}, {}),
    "outfit": (6, {**GUEST, "free_dj": 1, "mixdrink": 1, "stand_w": 1, "walk_w": 2}, {}),
    "vampire": (7, {"stand": 2, "walk": 2, "sit_a": 2, "dance_a": 2}, {}),
    "hunter": (8, {"stand": 2, "walk": 2, "run": 2, "attack": 2, "beattack": 2, "die": 2}, {}),
    "special": (9, GUEST, {}),
    "businessman": (10, GUEST, {}),
    "hostess": (11, {**GUEST, "free": 1, "dj": 1, "free_dj": 1, "mixdrink": 1, "stand_w": 1, "walk_w": 2}, {}),
}


@dataclasses.dataclass(frozen=True)
class Person:
    npc: int
    res: str
    name: str
    part: str
    look: Look

    def row(self):
        """What the game's table of figures needs to know."""
        number, actions, _ = PARTS[self.part]
        return {"npc": self.npc, "res": self.res, "name": self.name, "profession": number, "male": not self.look.lady, "outfit": self.part == "outfit", "actions": actions}


def man(skin, hair, style, top, legs, shoes=CREAM, **more):
    return Look(skin, hair, style, top, legs, shoes, **more)


def woman(skin, hair, style, top, legs, shoes=CREAM, **more):
    return Look(skin, hair, style, top, legs, shoes, lady=True, **more)


def trousers(colour):
    return "trousers", colour


PEOPLE = [Person(*line) for line in (
    # The outfits from which a new player chooses: four men, four women.
    (101, "look_m1", "街头少年", "outfit", man(FAIR, CHESTNUT, "short", ("star", CYAN), trousers(JEANS))),
    (102, "look_m2", "都市绅士", "outfit", man(FAIR, BLACK, "slick", ("suit", "#6a55c8"), trousers("#54449e"), "#3a2748")),
    (103, "look_m3", "摇滚小子", "outfit", man(TAN, GINGER, "spiky", ("hoodie", "#e8406a"), trousers(DARK), GOLD)),
    (104, "look_m4", "阳光男孩", "outfit", man(BROWN, BLACK, "curly", ("shirt", GOLD), trousers(NAVY))),
    (105, "look_f1", "甜美女孩", "outfit", woman(FAIR, BLOND, "long", ("tee", PINK), ("skirt", VIOLET), PINK, worn=("bow",))),
    (106, "look_f2", "派对女王", "outfit", woman(FAIR, PLUM, "wavy", ("gown", RED), ("gown", RED), GOLD, worn=("earrings",))),
    (107, "look_f3", "活力辣妹", "outfit", woman(TAN, CHESTNUT, "pony", ("crop", MINT), ("shorts", JEANS), CREAM)),
    (108, "look_f4", "短发佳人", "outfit", woman(BROWN, BLACK, "bob", ("strapless", CYAN), ("skirt", "#2f6fc4"), CYAN, worn=("earrings",))),
    # More outfits for the wardrobe.
    (109, "look_m5", "白色礼服", "outfit", man(FAIR, BLOND, "parted", ("suit", "#e9e2f7"), trousers("#d9cfee"), "#8d86a8")),
    (110, "look_m6", "魔术师", "outfit", man(PALE, BLACK, "parted", ("suit", "#5b2f7e"), trousers(DARK), "#3a2748", worn=("tophat",))),
    (111, "look_f5", "星光公主", "outfit", woman(FAIR, BLOND, "wavy", ("gown", "#ff9ad0"), ("gown", "#ff9ad0"), GOLD, worn=("tiara", "earrings"))),
    (112, "look_f6", "霓虹猫女", "outfit", woman(PALE, "#ff6fb8", "tails", ("crop", DARK), ("skirt", DARK), PINK, iris=CYAN)),
    (113, "look_m7", "南瓜骑士", "outfit", man(FAIR, ORANGE, "spiky", ("suit", "#e2762b"), trousers(DARK), "#3a2748", worn=("horns",))),
    (114, "look_f7", "南瓜魔女", "outfit", woman(FAIR, PLUM, "long", ("gown", "#e2762b"), ("gown", "#5b2f7e"), ORANGE, worn=("tophat",))),
    (115, "look_m8", "假面侯爵", "outfit", man(PALE, SILVER, "slick", ("suit", "#5b3fa8"), trousers(DARK), GOLD, worn=("shades", "crown"))),
    (116, "look_f8", "假面舞姬", "outfit", woman(FAIR, "#3f7ad8", "bun", ("gown", "#5b3fa8"), ("gown", "#5b3fa8"), GOLD, worn=("shades", "earrings"))),
    (117, "look_m9", "甜心王子", "outfit", man(FAIR, CHESTNUT, "curly", ("vest", PINK), trousers("#efe6ff"), PINK)),
    (118, "look_f9", "甜心恋人", "outfit", woman(FAIR, GINGER, "tails", ("strapless", PINK), ("skirt", "#efe6ff"), PINK, worn=("flower",))),
    (119, "look_m10", "钻石礼服", "outfit", man(FAIR, SILVER, "slick", ("suit", "#8fe3ff"), trousers("#6fb6ea"), "#f4f0ff", iris=CYAN, worn=("glasses",))),
    (120, "look_f10", "钻石礼服", "outfit", woman(FAIR, SILVER, "bun", ("gown", "#8fe3ff"), ("gown", "#8fe3ff"), "#f4f0ff", iris=CYAN, worn=("tiara", "earrings"))),
    # Staff.
    (1, "dj", "DJ", "dj", man(TAN, "#2b7a8f", "spiky", ("hoodie", VIOLET), trousers(DARK), CYAN, worn=("headphones",), iris=CYAN)),
    (2, "barman", "调酒师", "bartender", man(FAIR, CHESTNUT, "parted", ("vest", WINE), trousers(DARK), "#3a2748", worn=("moustache",))),
    (3, "guard", "保安", "guard", man(TAN, BLACK, "bald", ("suit", "#4d4470"), trousers("#40385e"), "#2a1038", worn=("shades",), mouth="calm")),
    (4, "waiter", "服务员", "waiter", man(FAIR, BLACK, "slick", ("vest", "#5a2f7e"), trousers(DARK), "#3a2748")),
    (5, "waitress", "女服务员", "waiter", woman(FAIR, GINGER, "bun", ("vest", "#5a2f7e"), ("skirt", DARK), "#5a2f7e")),
    (14, "barmaid", "女调酒师", "bartender", woman(TAN, BLACK, "pony", ("vest", TEAL), trousers(DARK), "#3a2748")),
    (49, "dancer", "领舞", "dancer", woman(TAN, "#ff6fb8", "wavy", ("crop", GOLD), ("skirt", GOLD), GOLD, worn=("earrings",), iris=MINT)),
    (50, "dancer_m", "男领舞", "dancer", man(BROWN, BLOND, "spiky", ("shirt", "#ff5a5a"), trousers("#efe6ff"), GOLD)),
    (95, "teacher", "Mirelle老师", "hostess", woman(FAIR, "#5d2c80", "long", ("shirt", PINK), ("skirt", PINK), "#ffe9c8", worn=("earrings", "flower"), iris="#9a3fd0", mouth="laugh")),
    # Guests. Figures 30 and 34 stand in for pictures that have not arrived yet. Fighters are those whom evil vampires hunt.
    (20, "guest_plain", "客人", "guest", man(FAIR, CHESTNUT, "parted", ("tee", STEEL), trousers(NAVY))),
    (30, "guest_man", "阿杰", "guest", man(FAIR, CHESTNUT, "short", ("tee", MINT), trousers(NAVY))),
    (34, "guest_woman", "小美", "guest", woman(FAIR, BLOND, "bob", ("tee", PINK), ("skirt", "#7a4bd0"), PINK)),
    (21, "guest_lin", "小林", "fighter", man(TAN, BLACK, "short", ("stripes", "#e8406a"), trousers(JEANS))),
    (22, "guest_ray", "阿雷", "fighter", man(BROWN, BLACK, "afro", ("shirt", ORANGE), trousers(DARK), GOLD, worn=("band",))),
    (23, "guest_kai", "凯凯", "fighter", man(FAIR, GINGER, "curly", ("hoodie", TEAL), ("shorts", "#e7d3a8"))),
    (24, "guest_max", "大胡子", "guest", man(FAIR, CHESTNUT, "short", ("shirt", "#d8474f"), trousers(JEANS), "#7a4326", worn=("beard",))),
    (25, "guest_ben", "书生", "guest", man(FAIR, BLACK, "parted", ("shirt", "#8fc7ff"), trousers("#6a5a8e"), "#7a4326", worn=("glasses",))),
    (26, "guest_tom", "滑板仔", "guest", man(TAN, BLOND, "short", ("star", VIOLET), ("shorts", DARK), CYAN, worn=("cap",))),
    (27, "guest_ivy", "艾薇", "fighter", woman(FAIR, "#3fae7c", "bob", ("stripes", MINT), ("shorts", DARK), MINT)),
    (28, "guest_mei", "梅梅", "fighter", woman(FAIR, BLACK, "bun", ("tee", RED), ("skirt", DARK), RED, worn=("flower",))),
    (29, "guest_zoe", "佐伊", "fighter", woman(BROWN, BLACK, "afro", ("crop", ORANGE), trousers("#efe6ff"), ORANGE, worn=("earrings",))),
    (31, "guest_lily", "莉莉", "guest", woman(FAIR, BLOND, "tails", ("hoodie", LILAC), ("skirt", PINK), CREAM)),
    (32, "guest_ana", "安娜", "guest", woman(TAN, CHESTNUT, "wavy", ("gown", TEAL), ("gown", TEAL), GOLD)),
    (33, "guest_eva", "伊娃", "guest", woman(FAIR, GINGER, "long", ("strapless", GOLD), ("skirt", WINE), GOLD)),
    # Vampires: the five kinds that can be made friends with, and the evil one.
    (61, "vampire_count", "伯爵", "vampire", man(PALE, BLACK, "slick", ("cape", "#b3203f"), trousers(DARK), "#2a1038", pointed=True, mouth="fangs", iris="#e8315f")),
    (62, "vampire_rose", "血玫瑰", "vampire", woman(PALE, "#b3203f", "wavy", ("gown", "#5b3192"), ("gown", "#5b3192"), WINE, pointed=True, mouth="fangs", iris=MINT, worn=("earrings",))),
    (63, "vampire_frost", "冰牙", "vampire", man("#cfe3d2", SILVER, "spiky", ("cape", "#2b7a8f"), trousers(DARK), "#2a1038", pointed=True, mouth="fangs", iris=GOLD)),
    (64, "vampire_lady", "夜夫人", "vampire", woman(PALE, "#5b3fa8", "bun", ("gown", "#e8315f"), ("gown", "#e8315f"), DARK, pointed=True, mouth="fangs", iris=CYAN, worn=("tiara",))),
    (65, "vampire_king", "血族之王", "vampire", man("#d8c6e0", "#8a5a2b", "slick", ("cape", "#c98a1e"), trousers(WINE), "#2a1038", pointed=True, mouth="fangs", iris=ORANGE, worn=("crown", "moustache"))),
    (66, "vampire_evil", "邪恶吸血鬼", "hunter", man("#b9d6c0", BLACK, "spiky", ("cape", "#5b3a8e"), trousers("#3a3050"), "#2a1038", pointed=True, mouth="fangs", iris=RED, worn=("horns",))),
    # Guests who come only to a club of renown, four for each of its places.
    (71, "postman", "邮递员", "special", man(FAIR, CHESTNUT, "short", ("shirt", "#3a8fd0"), trousers("#3f5fa8"), "#7a4326", worn=("cap",))),
    (72, "florist", "花店老板", "special", woman(FAIR, GINGER, "bob", ("gown", MINT), ("gown", MINT), "#7a4326", worn=("flower",))),
    (73, "baker", "面包师", "special", man(FAIR, BLACK, "short", ("shirt", "#f4ead8"), trousers("#8f86b0"), "#7a4326", worn=("chef", "moustache"))),
    (74, "headmaster", "老校长", "special", man(FAIR, SILVER, "slick", ("suit", "#8f6a48"), trousers("#6e5240"), "#3a2748", worn=("beard", "glasses"))),
    (75, "heiress", "富婆", "special", woman(FAIR, PLUM, "bun", ("gown", "#b3203f"), ("gown", "#b3203f"), GOLD, worn=("earrings",))),
    (76, "programmer", "程序员", "special", man(FAIR, BLACK, "curly", ("tee", "#5d6a9e"), trousers(JEANS), worn=("glasses",), mouth="calm")),
    (77, "manager", "白领丽人", "special", woman(FAIR, CHESTNUT, "long", ("suit", "#4a50a0"), ("skirt", "#3a3f7e"), "#3a2748", worn=("glasses", "earrings"))),
    (78, "driver", "的士司机", "special", man(TAN, BLACK, "short", ("shirt", GOLD), trousers(DARK), "#3a2748", worn=("cap", "moustache"))),
    (79, "captain", "船长", "special", man(TAN, SILVER, "short", ("suit", "#2f569e"), trousers("#f0eafc"), "#3a2748", worn=("beard", "cap"))),
    (80, "surfer", "冲浪手", "special", man(BROWN, BLOND, "spiky", ("tee", CYAN), ("shorts", ORANGE), "#ffd9a0", worn=("shades",))),
    (81, "singer", "女歌手", "special", woman(BROWN, BLACK, "curly", ("gown", GOLD), ("gown", GOLD), GOLD, worn=("earrings",))),
    (82, "magician", "魔术师", "special", man(FAIR, BLACK, "slick", ("cape", "#7a3fd0"), trousers(DARK), "#2a1038", worn=("tophat",))),
    (83, "count", "伯爵", "special", man("#d8c6e0", "#8a5a2b", "slick", ("cape", "#c98a1e"), trousers(DARK), "#2a1038", pointed=True, mouth="fangs", iris=ORANGE, worn=("crown", "moustache"))),
    (84, "princess", "公主", "special", woman(FAIR, BLOND, "wavy", ("gown", "#ff8ac2"), ("gown", "#ff8ac2"), GOLD, worn=("tiara", "earrings"))),
    (85, "king", "国王", "special", man(FAIR, SILVER, "curly", ("cape", "#b3203f"), trousers("#efe6ff"), GOLD, worn=("beard", "crown"))),
    (86, "witch", "女巫", "special", woman("#d8e8c0", PLUM, "long", ("gown", "#5b3a8e"), ("gown", "#5b3a8e"), MINT, mouth="fangs", iris=MINT, worn=("tophat",))),
    (87, "tourist", "海岛游客", "special", woman(FAIR, GINGER, "pony", ("strapless", CYAN), ("skirt", "#ffe08a"), ORANGE, worn=("shades", "flower"))),
    (88, "footballer", "足球明星", "special", man(BROWN, BLACK, "short", ("stripes", RED), ("shorts", CREAM), GOLD, worn=("band",))),
    (89, "stylist", "时尚教主", "special", woman(FAIR, "#ff6ab0", "bob", ("suit", "#4a3f7a"), trousers("#3f3568"), PINK, worn=("shades", "earrings"))),
    (90, "film_star", "电影巨星", "special", man(FAIR, CHESTNUT, "slick", ("suit", "#54497a"), trousers("#463c66"), "#2a1038")),
    (92, "businessman", "神秘商人", "businessman", man(FAIR, SILVER, "parted", ("suit", "#3f7a5a"), trousers("#34644a"), "#3a2748", worn=("tophat", "glasses", "moustache"))),
)]


def sheet(look, motion, facing, scale=1.0, shift=(0, 0)):
    """The pictures of a motion side by side, and the frame table that cuts them. shift moves the figure from its place."""
    poses, order = motion
    drawn = [draw(look, pose, facing) for pose in poses]
    left, top = (int(min(room[i] for _, room in drawn) * scale) - 1 for i in (0, 1))
    right, bottom = (int(max(room[i] for _, room in drawn) * scale) + 1 for i in (2, 3))
    width, height = right - left, bottom - top
    text = "".join(at(i * width - left, -top, figure, scale=scale) for i, (figure, _) in enumerate(drawn))
    table = struct.pack("<4i", 0, -left, -top, len(order))
    for pose, time in order:
        table += struct.pack("<8i", time, 0, *shift, width, height, pose * width, 0)
    return framed(text, (0, 0, width * len(poses), height)), table


def stage(folder):
    for person in PEOPLE:
        _, actions, borrowed = PARTS[person.part]
        pack = folder / f"res/npc/{person.res}.pack"
        pack.mkdir(parents=True, exist_ok=True)
        for action, facings in actions.items():
            for facing in range(1, facings + 1):
                tucked = facing == 2 and action in ("sit_a", "talk")
                picture, table = sheet(person.look, ACTIONS[borrowed.get(action, action)], facing, shift=(round(-30 * TUCK), round(-15 * TUCK)) if tucked else (0, 0))
                name = f"{person.res}_{action}_{facing}"
                (pack / f"{name}.svg").write_text(picture, encoding="utf8")
                (pack / f"{name}con.data").write_bytes(table)
        figure, (left, top, right, bottom) = draw(person.look, SHOW[0][0], 1)
        scale = min(1.58, 145 / -top, 87 / (right - left))
        middle = round(43.5 + (left + right) / 2 * scale)
        still = folder / f"res/actor/{person.res}.svg"
        still.parent.mkdir(parents=True, exist_ok=True)
        still.write_text(framed(at(0, 0, figure, scale=scale), (middle - 87, -145, middle, 8)), encoding="utf8")
        if person.part == "outfit":
            pack = folder / f"res/actor/{person.res}.pack"
            pack.mkdir(parents=True, exist_ok=True)
            picture, table = sheet(person.look, SHOW, 1, min(1.6, 144 / -top), (0, -8))
            (pack / f"{person.res}_show_1.svg").write_text(picture, encoding="utf8")
            (pack / f"{person.res}_show_1con.data").write_bytes(table)


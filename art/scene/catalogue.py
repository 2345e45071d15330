"""All furniture of the club, one line for each piece.

    number, name, class, (width, depth), how it is drawn

The kind (KINDS) gives the folder of the pictures and the first number of the decoration. Width runs along x and depth along
y as the piece stands in direction 0. The class suggests a price: cheap, middle or luxury. tables.py writes down what the
game's tables need to know of all this.
"""
import dataclasses

import bars
import decor
import luxury
import seats
from figure import Look
from kit import CREAM, CYAN, GOLD, MINT, ORANGE, PINK, RED, STEEL, VIOLET, WINE, WOOD
from parts import DARK, METAL, beer

# Folder: the game's kind of furniture, the decoration number before the first piece.
KINDS = {"dan": (1, 20000), "djs": (2, 21000), "bar": (3, 22000), "sea": (4, 23000), "wal": (5, 24000), "flo": (6, 25000),
         "doo": (7, 26000), "lig": (8, 27000), "orn": (9, 28000), "lux": (10, 30000), "biz": (11, 31000)}
STONE, ROSE, WHITE = "#cfc6ea", "#e8406a", "#f4f0ff"
POET = Look("#ffd9b8", "#3a2748", "bun", ("gown", "#ff9ac2"), ("gown", "#5fc4b0"), PINK, lady=True, worn=("flower",))


@dataclasses.dataclass(frozen=True)
class Piece:
    kind: str
    sub: int               # the kind's sub-kind
    number: int
    name: str
    rank: str
    size: tuple
    build: tuple           # a function and its arguments; the first one, the model, is added
    turns: int = 4         # directions in which it can stand
    wall: bool = False     # hangs on one of the back walls

    @property
    def res(self):
        """The number of the pictures; all kinds share one range."""
        return KINDS[self.kind][0] * 10000 + self.number

    @property
    def symbol(self):
        return f"{self.kind}_{self.res:06}"

    def row(self):
        kind, first = KINDS[self.kind]
        block = 2 if self.kind == "dan" else 3 if self.wall else 0 if self.kind in ("flo", "wal", "doo") else 1
        return {"id": first + self.number, "name": self.name, "class": self.rank, "type": self.kind, "typeId": kind, "subTypeId": self.sub, "resId": self.res,
                "width": self.size[0], "height": self.size[1], "directions": self.turns, "stickToWall": self.wall, "block": block}


def series(kind, sub, *lines, **same):
    return [Piece(kind, sub, *line[:5], **same) for line in lines]


FURNITURE = [
    # Dance floors are one tile, which the game lays out two by two.
    *series("dan", 1, (1, "繁星舞池", "cheap", (2, 2), (bars.tile, "#7a4bf0", "star", PINK)),
            (2, "彩虹舞池", "cheap", (2, 2), (bars.tile, "#25b4ec", "frame", MINT)),
            (3, "甜心舞池", "middle", (2, 2), (bars.tile, PINK, "heart", ORANGE)),
            (4, "翡翠舞池", "middle", (2, 2), (bars.tile, "#22b98a", "check", GOLD)),
            (5, "黄金舞池", "luxury", (2, 2), (bars.tile, "#f0a020", "ring", "#ffe27a")),
            (21, "新人舞池", "cheap", (2, 2), (bars.tile, "#ff8a5c", "ring")),
            (72, "南瓜舞池", "middle", (2, 2), (bars.tile, ORANGE, "star")), turns=1),
    *series("dan", 2, (51, "圆形领舞台", "middle", (2, 2), (bars.stage, VIOLET, PINK)),
            (52, "钢管领舞台", "luxury", (2, 2), (bars.catwalk, "#5b3fa8", CYAN)), turns=1),
    *series("djs", 1, (1, "小音箱", "cheap", (1, 1), (bars.speaker, DARK, PINK, 40)),
            (2, "落地音箱", "middle", (1, 1), (bars.speaker, "#574682", CYAN, 64)),
            (3, "重低音塔", "luxury", (1, 1), (bars.tower, "#5f4a92", GOLD, GOLD)),
            (73, "南瓜音箱", "middle", (1, 1), (bars.speaker, "#d8692a", GOLD, 52))),
    *series("djs", 2, (51, "简易DJ台", "cheap", (3, 2), (bars.desk, "#5a4688", PINK, METAL)),
            (52, "霓虹DJ台", "middle", (3, 2), (bars.desk, "#3d4f9e", CYAN, WHITE)),
            (53, "巨星DJ台", "luxury", (3, 2), (bars.star_desk, "#8f2f86", PINK, GOLD)), turns=2),
    *series("bar", 1, (1, "木质吧台", "cheap", (2, 2), (bars.counter, WOOD, GOLD, CREAM, 1, lambda colour: beer())),
            (2, "霓虹吧台", "middle", (2, 3), (bars.counter, "#5b46a0", CYAN, WHITE)),
            (3, "红宝石吧台", "middle", (2, 3), (bars.counter, "#a52a4e", PINK, CREAM)),
            (4, "黄金吧台", "luxury", (2, 4), (bars.grand_counter, "#7a3f8e", GOLD, CREAM)),
            (32, "珍稀七夕吧台", "luxury", (2, 3), (bars.grand_counter, "#d8487f", PINK, WHITE)),
            (38, "南瓜吧台", "middle", (2, 3), (bars.counter, "#c9622a", GOLD, CREAM)), turns=2),
    *series("sea", 1, (1, "圆吧凳", "cheap", (1, 1), (seats.stool, PINK)),
            (2, "蓝色吧凳", "cheap", (1, 1), (seats.stool, CYAN, WHITE)),
            (3, "软墩", "cheap", (1, 1), (seats.pouf, VIOLET)),
            (4, "扶手椅", "middle", (1, 1), (seats.tub, "#2f9fa8")),
            (5, "国王宝座", "luxury", (1, 1), (seats.throne, WINE)),
            (71, "满月中秋圆凳", "middle", (1, 1), (seats.moon,)), turns=1),
    *series("sea", 2, (21, "双人咖啡座", "cheap", (3, 1), (seats.pair, "#2f9fa8")),
            (22, "情侣对座", "middle", (3, 1), (seats.pair, ROSE, GOLD)),
            (23, "丝绒对座", "luxury", (3, 1), (seats.pair, "#6a48c8", GOLD)), turns=2),
    *series("sea", 3, (41, "转角卡座", "cheap", (2, 3), (seats.booth, "#3f5fb8", CYAN, WHITE)),
            (42, "红色卡座", "middle", (2, 3), (seats.booth, "#b3284a", PINK)),
            (43, "帝王卡座", "luxury", (2, 3), (seats.booth, "#5b3192", GOLD, GOLD, "#e0b24a"))),
    *series("sea", 4, (61, "布艺沙发", "cheap", (2, 3), (seats.sofa, "#2c8f86", GOLD)),
            (62, "樱桃沙发", "middle", (2, 3), (seats.sofa, "#c22f4c", GOLD)),
            (63, "白色真皮沙发", "luxury", (2, 3), (seats.sofa, "#e6dff5", GOLD, DARK))),
    # Lights.
    *series("lig", 1, (1, "爱心霓虹灯", "cheap", (1, 1), (decor.wall_sign, "heart", PINK)),
            (2, "星星霓虹灯", "cheap", (1, 1), (decor.wall_sign, "star", GOLD)),
            (3, "鸡尾酒霓虹灯", "middle", (1, 1), (decor.wall_sign, "cocktail", CYAN, PINK)),
            (4, "音符霓虹灯", "middle", (1, 1), (decor.wall_sign, "note", MINT)),
            (5, "黄金壁灯", "luxury", (1, 1), (decor.wall_lamp, "#ffe2a8")), turns=2, wall=True),
    # Ornaments, screens and lamps.
    *series("orn", 1, (1, "绿植", "cheap", (1, 1), (decor.pot_plant, GOLD)),
            (2, "紫叶盆栽", "cheap", (1, 1), (decor.pot_plant, CREAM, "#b06ae8", .95)),
            (3, "棕榈树", "middle", (1, 1), (decor.palm_tree, "#e8406a")),
            (4, "玫瑰花瓶", "middle", (1, 1), (decor.vase, CYAN, RED, PINK)),
            (5, "派对气球", "cheap", (1, 1), (decor.balloons,)),
            (6, "橡木酒桶", "cheap", (1, 1), (decor.barrel,)),
            (7, "舞者铜像", "luxury", (1, 1), (decor.statue, GOLD)),
            (8, "水晶石柱", "luxury", (1, 1), (decor.column, STONE)),
            (72, "情人节花瓶", "middle", (1, 1), (decor.vase, PINK, PINK, ROSE)), turns=1),
    *series("orn", 2, (31, "落地屏幕", "middle", (1, 1), (decor.monitor, "heart"))),
    *series("orn", 2, (32, "电视墙", "luxury", (1, 3), (decor.video_wall,))),
    *series("orn", 2, (33, "挂墙大屏", "middle", (1, 2), (decor.wall_screen,)), turns=2, wall=True),
    *series("orn", 3, (61, "落地灯", "cheap", (1, 1), (decor.floor_lamp, ORANGE)),
            (62, "熔岩灯", "cheap", (1, 1), (decor.lava_lamp, "#7a4bd8", PINK)),
            (63, "迪斯科球灯", "middle", (1, 1), (decor.disco_ball,)),
            (64, "红灯笼", "middle", (1, 1), (decor.lantern, RED)),
            (71, "新年金灯笼", "cheap", (1, 1), (decor.lantern, GOLD, '<path d="M0 -5 L1.600 -1.600 L5 0 L1.600 1.600 L0 5 L-1.600 1.600 L-5 0 L-1.600 -1.600Z" fill="#e8304a"/>')),
            (73, "满月中秋灯饰", "luxury", (1, 1), (decor.moon_lamp,)),
            (98, "七夕灯饰", "luxury", (1, 1), (decor.lantern, "#ff7ab8", '<path d="M0 6 C-10 -2 -5 -9 0 -3.500 C5 -9 10 -2 0 6Z" fill="#fff1d6"/>')), turns=1),
    *series("orn", 3, (65, "三色射灯", "middle", (1, 1), (decor.spotlights, PINK, CYAN, GOLD))),
    # Luxury, and the tables of the party games among it.
    *series("lux", 1, (101, "香槟塔", "luxury", (1, 1), (luxury.champagne,)),
            (102, "大理石喷泉", "luxury", (2, 2), (luxury.fountain, STONE)),
            (103, "招财金狮", "luxury", (1, 1), (luxury.lion, GOLD)),
            (104, "天鹅冰雕", "luxury", (1, 1), (luxury.ice_swan,)),
            (8, "骰子斗酒桌", "luxury", (2, 2), (luxury.dice_table, "#2c8f6a")),
            (16, "骰子斗酒桌(限时)", "luxury", (2, 2), (luxury.dice_table, "#8f2f4e")),
            (1, "吸血鬼转盘", "luxury", (3, 3), (luxury.turntable, "#4a2f7e")),
            (15, "暗夜转盘", "luxury", (3, 3), (luxury.turntable, "#7a1f3f")),
            (24, "月光转盘", "luxury", (3, 3), (luxury.turntable, "#2b5f8f", STEEL)),
            (19, "金鼎", "luxury", (1, 1), (decor.statue, "#e0b24a", WINE)),
            (34, "吟诗女郎(限时)", "luxury", (1, 1), (decor.statue, PINK, WHITE, POET)),
            (35, "吟诗女郎", "luxury", (1, 1), (decor.statue, PINK, GOLD, POET)), turns=1),
    *series("lux", 1, (105, "海底水族箱", "luxury", (1, 3), (luxury.aquarium, "#3f5fb8")),
            (106, "红色跑车", "luxury", (4, 2), (luxury.car, "#e8304a")),
            (107, "三角钢琴", "luxury", (2, 2), (luxury.piano, "#4a3a78"))),
    # Pieces that guests pay to use; they serve at their front.
    *series("biz", 1, (1, "老虎机", "cheap", (1, 1), (luxury.slot_machine, "#b3284a")),
            (2, "饮料售货机", "cheap", (1, 1), (luxury.vending_machine, "#e8406a")),
            (3, "抓娃娃机", "middle", (1, 1), (luxury.claw_machine, PINK)),
            (4, "大头贴机", "middle", (1, 2), (luxury.photo_booth, "#8a5ad8")),
            (5, "赛车游戏机", "middle", (2, 1), (luxury.racer, "#e8304a")),
            (6, "台球桌", "luxury", (2, 3), (luxury.pool_table, "#2f9b6d")),
            (7, "卡拉OK", "luxury", (2, 2), (luxury.karaoke, "#5b3fa8")), turns=2),
]


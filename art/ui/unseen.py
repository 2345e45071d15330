"""What this edition never shows, in its smallest form: skins of unseen.txt share one plain shape, pictures are single signs."""
import pathlib
import re

import signs
from drinks import DRINKS
from kit import CREAM, CYAN, GOLD, INK, MINT, PINK, VIOLET, at, disc, icon, lit, loose, picture, push, put, rect, text
from marks import digits
from skins import put_skins

PLAIN = "plain"
PACKS = {  # what is asked for in a pack of its own; all else lies in the main one
    "res/mui/hud": ("club_guangbo", "item_renwubtn"), "res/ui/ui_avatar": ("club_dabanjiemian",), "res/ui/ui_build": ("club_zhuangxiu",),
    "res/ui/ui_login": (), "res/ui/ui_news": ("club_gonggao",),
}


def children(words):
    """Reads "a b*2 c{d e}" up to the closing bracket; words is used up."""
    found = []
    while words:
        word = words.pop(0)
        if word == "}":
            break
        if word == "{":
            found[-1]["parts"] = children(words)
            continue
        name, _, frames = word.partition("*")
        child = {"name": name}
        if re.match("label|text", name, re.I):
            child |= {"name": name.rstrip("="), "text": True, "width": 100, "height": 24, "input": name[-1] == "="}
        elif frames:
            child |= {"parts": [{"symbol": PLAIN}], "frames": int(frames)}
        else:
            child |= {"area": True, "width": 20, "height": 20}
        found.append(child)
    for child in found:
        if "parts" in child:
            child.pop("area", None)
    return found


def skins():
    for line in pathlib.Path(__file__).with_suffix(".txt").read_text(encoding="utf8").splitlines():
        if line and line[0] != "#":
            head, _, parts = line.partition(":")
            name, _, frames = head.partition("*")
            yield name, {"frames": int(frames or 1), "parts": [{"symbol": PLAIN}, *children(re.findall(r"[{}]|[^{}\s]+", parts))]}


def stage(folder):
    plain = picture(20, 20, rect(1, 1, 18, 18, 4, VIOLET, 1.5))
    everything = dict(skins())
    for pack, names in PACKS.items():
        put_skins(folder, pack, {name: everything.pop(name) for name in names}, {PLAIN: plain})
    numbers = {name: digits(22, CREAM, GOLD, INK, 22) for name in ("num_qinmidu", "num_shuzipaiming")}
    put_skins(folder, "res/ui/ui_main", {**everything, **numbers}, {PLAIN: plain})
    put(folder, "res/effect/eff_020001", {"eff_020001": icon(60, signs.star())})
    put(folder, "resource/drinks", {"png.tiaojiu.info": picture(240, 180, rect(1, 1, 238, 178, 12, VIOLET, 2)), "png.tiaojiu.progress_b1": icon(40, signs.barrel(MINT)), "png.tiaojiu.progress_b2": icon(40, signs.barrel(PINK)),
                                    **{f"png.tiaojiu.btn_{name}": push(40, 36, colour, at(0, 0, sign, scale=.28)) for name, colour, sign in (("lockqx", PINK, signs.CROSS), ("tiaojiu", CYAN, DRINKS[0][1]), ("unlock", MINT, signs.PLUS), ("upgrade", GOLD, signs.arrow()))}})
    put(folder, "resource/dialogs", {"png.daban.timw2": icon(30, signs.clock()), "png.guyong.icon_sylex": icon(30, signs.badge(VIOLET, "S"))})
    tiers = {"calix": "#b0764a", "kxvip": "#3a8fd0", "luxuryCalixlv": GOLD, "vermo": "#d0265a"}
    loose(folder, {
        **{f"res/icon/vip/{tier}{level}.png": picture(16, 16, disc(8, 8, 7, lit(colour), 1.2), text(8, 11.2, level, 8.5 if level < 10 else 7, CREAM, line=1.2)) for tier, colour in tiers.items() for level in range(1, 16)},
        **{f"res/icon/emotion/{n}.png": icon(30, signs.heart() if n == 10 else signs.bubble(40, VIOLET)) for n in range(1, 11)},
        "res/icon/item/dice.png": icon(30, signs.dice()), "res/icon/item/poem.png": icon(30, signs.letter()), "res/icon/item/turntable.png": icon(30, signs.bat("#c9308a")), "res/icon/act/201307167.png": icon(80, signs.gift()),
        "res/actor/nitevo.png": icon(100, DRINKS[11][1]), "res/other/vermodaiji2.png": picture(300, 120, rect(0, 0, 300, 120, 10, PINK)),
    })

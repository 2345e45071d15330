"""The vampires' tutorial, and their war: its countdown, its prize, and how the fighters feel."""
import signs
from faces import VAMPIRES
from kit import CREAM, GOLD, INK, MINT, PINK, RED, at, bar, disc, down, halo, hollow, panel, picture, rect, sparkle, text, title, track
from marks import digits
from skins import drawn, place, press, put_skins, words


def health(name, colour):
    """A bar around the middle of a head."""
    return [drawn(track(58, 11), -29, -5.5), drawn(bar(54, 7, colour, 1), -27, -3.5, name)]


def countdown():
    plate = picture(230, 70, rect(1, 1, 228, 62, 18, down("#6a1f4e", "#2b1030"), 2.2), rect(5, 5, 220, 54, 14, line=1.6, ink=GOLD, extra='opacity=".8"'),
                    at(38, 34, disc(0, 0, 32, halo("#e0408a")), signs.bat("#d0265a"), scale=.62), at(192, 34, disc(0, 0, 32, halo("#e0408a")), signs.bat("#d0265a"), scale=.62))
    hint = picture(230, 34, rect(1, 1, 228, 30, 15, down("#fffaf0", "#ffe3c2"), 2), text(115, 23, "点击吸血鬼，保护客人！", 16, INK, CREAM, line=0))
    return [drawn(plate), place("rect_daojishi", 70, 9, 90, 46), drawn(hint, 0, 70, "pic_zuojiantixing")]


def prize():
    frame = picture(460, 330, panel(460, 330, 18), disc(108, 178, 96, halo("#e0408a")), at(108, 178, signs.trophy(GOLD), scale=1.5), at(52, 118, signs.bat("#5b3a8e"), scale=.5, turn=-16), at(166, 236, signs.bat("#5b3a8e"), scale=.42, turn=14),
                    title(230, 52, "挑战成功", 34), sparkle(70, 44, 10), sparkle(392, 34, 12), sparkle(366, 62, 6, PINK), hollow(228, 168, 12, 208, 82))
    return [drawn(frame), words("label_clubexp", 226, 96, 196, 17, "#9dffcf"), words("label_welcome", 226, 126, 196, 17, "#ffc94d"), words("label_icon", 226, 156, 196, 16),
            place("pic_icon", 296, 184, 56, 56), press("btn_queding", 160, 268, 140, 44, PINK, "确 定")]


def speech():
    """The first vampire speaks. Above its buttons there is room for the arrow that points at them."""
    frame = picture(404, 206, rect(1, 1, 402, 204, 16, down("#fffaf0", "#ffe3c2"), 2.2), rect(6, 6, 392, 194, 12, line=1.6, ink="#d0265a", extra='opacity=".6"'),
                    rect(14, 16, 102, 174, 12, down("#8f1633", "#3a1030"), 2), at(65, 102, VAMPIRES[0], scale=.74))
    return [drawn(frame), words("text_context", 124, 16, 266, 16, INK, "center", 3), press("btn_yuanyi", 201, 150, 112, 42, PINK, "愿 意"), press("btn_queding", 201, 150, 112, 42, PINK, "确 定")]


def stage(folder):
    put_skins(folder, "res/ui/ui_vampiretips", {"xw_tips": speech()})
    put_skins(folder, "res/ui/ui_vampireinfo", {
        "wnd_daojishi": countdown(), "club_tiaozhenxixuegui": prize(), "num_time": digits(40, CREAM, GOLD, "#7a1a30", 32),
    })
    put_skins(folder, "res/ui/ui_main", {"jdt_xixueguihongse": health("jdt_xixueguihong", RED), "jdt_xixueguilvse": health("jdt_xixueguilv", MINT)})

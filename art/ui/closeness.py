"""Close friends: asking for such a friendship, the badge in their clubs, and what a visit or a call to come back has brought."""
import signs
from kit import CREAM, PINK, at, bar, down, panel, picture, rect, text, track
from messages import cell
from skins import drawn, group, place, press, put_skins, words
from windows import leave, pages, tickbox, window


def applying():
    """Three friends in a row, five rows."""
    return [window(716, 464, "亲密好友申请"), words("label_num", 24, 18, 80, 18, "#ffe08a"), place("rect_qinmihaoyou", 22, 64, 672, 320),
            press("btn_fasongshenqin", 286, 402, 144, 44, PINK, "发送申请"), group("group_fenye", 22, 408, *pages(0, 0)), leave("btn_quxiao", 716)]


def badge():
    """Hangs from the upper edge of a close friend's club."""
    plate = picture(236, 48, rect(1, 1, 234, 46, 16, down("#6a3f9c", "#38205e"), 2.2), at(26, 24, signs.heart(), scale=.36))
    return [drawn(plate, name="btn_qinmi"), drawn(track(172, 18), 50, 17), words("label_guanxi", 50, 0, 172, 12, align="center"), place("rect_qinmidu", 50, 17, 172, 18), drawn(bar(168, 14, PINK), 52, 19, "jdt_qinmidu")]


def visit():
    """What a visit to a friend has brought. Goes by itself."""
    frame = picture(340, 176, panel(340, 176, 16), rect(18, 18, 58, 58, 10, down("#7a4fb0", "#45276e"), 2), at(40, 104, signs.bolt(), scale=.34), at(174, 104, signs.notes(), scale=.34))
    return [drawn(frame), place("pic_touxiang", 22, 22, 50, 50), words("label_name", 88, 34, 230, 18, "#ffe08a"), words("label_tili", 64, 90, 90, 18), words("label_chaopiao", 198, 90, 120, 18),
            words("label_wupin", 88, 130, 230, 16), place("pic_wupin", 20, 108, 60, 60), press("btn_queding", 236, 126, 90, 38, PINK, "确 定")]


def summon(caption):
    return picture(360, 60, rect(2, 2, 356, 56, 28, down("#6a3f9c", "#38205e"), 2.5), at(34, 30, signs.heart(), scale=.4), text(196, 37, caption, 20, CREAM))


def stage(folder):
    put_skins(folder, "res/ui/ui_main", {
        "club_haoyoushenqin": applying(), "item_shenqingduixiang": cell(220, 62, "", place("pic_touxiang", 7, 6, 50, 50), words("label_mingzi", 63, 19, 108, 15), tickbox("btn_duoxuankuang", 174, 12, 38)),
        "club_main_top2qinmi": badge(), "wnd_fangwenhaoyou": visit(),
    }, {"tips_huiguiyaoqing1": summon("好友收到了召唤，获得经验！"), "tips_huiguiyaoqing2": summon("好友收到了召唤！")})

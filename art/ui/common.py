"""What most screens share: frames, buttons, tabs, bars, money signs."""
from kit import (CROSS, MINUS, P, PLUS, TICK, TURN, at, button, coin, knob, note, panel, picture, push, put, rect, shade, star, strip, text)

RED, VIOLET = "#ff5a5a", "#8a5ad8"


def bar(w, h, colour):
    """The filling of a progress bar."""
    return picture(w, h, rect(.8, .8, w - 1.6, h - 1.6, h / 2, f"url(#{colour[1:]})", 1.2), rect(4, 2.5, w - 8, h * .3, h * .15, "#fff", extra='opacity=".4"'))


def track(w, h):
    return picture(w, h, rect(.8, .8, w - 1.6, h - 1.6, h / 2, P["night"], 1.6))


def field(w, h):
    """Where something is written."""
    return picture(w, h, rect(1, 1, w - 2, h - 2, 9, P["cream"], 2), rect(3, 3, w - 6, 5, 3, shade(P["cream"], .8)))


def box(w, h, ticked):
    return rect(2, 2, w - 4, h - 4, 6, P["cream"], 2) + (at(w / 2, h / 2, TICK, scale=.8) if ticked else "")


def stage(folder):
    put(folder, "resource/common", {
        "png.common.kuang": picture(120, 120, panel(120, 120)),
        "png.common.bg": picture(64, 64, rect(1, 1, 62, 62, 14, "#1b0f2e", 1.5, extra='fill-opacity=".88"')),
        "png.common.innerGrouplineBkg": picture(40, 40, rect(1, 1, 38, 38, 8, P["night"], 1.5, P["wall2"], 'fill-opacity=".45"')),
        "png.common.btn_blue": push(104, 42, P["cyan"]),
        "png.common.btn_blue3": push(72, 32, P["cyan"]),
        "png.common.btn_blue4": push(120, 44, P["cyan"]),
        "png.common.btn_zi2": push(120, 44, VIOLET),
        "png.common.btn_zi5": push(104, 42, VIOLET),
        "png.common.btn_small": push(64, 32, P["pink"]),
        "png.common.btn_jia": push(36, 36, P["mint"], PLUS),
        "png.common.btn_jian": push(36, 36, P["pink"], MINUS),
        "png.common.btn_close": knob(48, P["pink"], CROSS),
        "png.common.btn_close2": knob(44, P["pink"], CROSS),
        "png.common.btn_cancel": knob(52, RED, CROSS),
        "png.common.btn_ok": knob(52, P["mint"], TICK),
        "png.common.btn_yes": knob(56, P["mint"], TICK),
        "png.common.btn_turn": knob(52, P["cyan"], TURN),
        "png.common.tab_1": strip(104, 38, rect(2, 5, 100, 40, 12, P["wall"], 1.6), button(104, 46, P["gold"], True)),
        "png.common.check": strip(30, 30, box(30, 30, False), box(30, 30, True)),
        "png.common.radio": strip(28, 28, *(at(14, 14, f'<circle r="11" fill="{P["cream"]}" stroke="#2a1038" stroke-width="2"/>',
                                               f'<circle r="6" fill="{P["pink"]}"/>' if on else "") for on in (False, True))),
        "png.common.progress": bar(160, 18, P["mint"]),
        "png.common.progress_kong": track(164, 22),
        "png.common.input": field(160, 36),
        "png.common.mask_round60": picture(60, 60, '<circle cx="30" cy="30" r="30" fill="#74409b"/>'),
        "png.common.pager_barX": bar(758, 16, P["gold"]),
        "png.common.pager_barX$bg": track(758, 16),
        "png.common.placeholder": picture(40, 40, rect(0, 0, 40, 40, 0, P["wall"], extra='opacity=".25"')),
        "png.elements.G2": picture(30, 30, at(15, 15, coin(12))),
        "png.elements.money": picture(36, 30, at(17, 13.5, note(27))),
        "png.hudparts.star": picture(34, 34, at(17, 18, star(15))),
    })

"""What most screens share: windows, buttons, tabs, bars, inputs, speech bubbles, and the dressing of whole screens."""
import signs
from faces import hostess
from kit import (CREAM, CYAN, GOLD, INK, MINT, NIGHT, PINK, RED, VIOLET, WHITE, at, bar, disc, dome, down, hollow, icon, knob, lit, panel, picture, push, put,
                 ray, rect, shade, shape, strip, trace, track)


PLACEHOLDER = picture(40, 40, rect(0, 0, 40, 40, 0, "#8d6fc0", extra='opacity=".18"'))  # where a picture is still to come


def field(w, h):
    """Where something is written."""
    return picture(w, h, rect(1, 1, w - 2, h - 2, 9, down("#ffe9cf", CREAM), 2), trace(f"M9 4 H{w - 9}", "#c9a58c", 2, 'opacity=".7"'))


def box(w, h, ticked):
    return rect(2, 2, w - 4, h - 4, 7, down("#ffe9cf", CREAM), 2.2) + (at(w / 2 + 1, h / 2 - 1, signs.tick(PINK), scale=w / 100) if ticked else "")


def dot(w, chosen):
    return disc(w / 2, w / 2, w / 2 - 2.5, down("#ffe9cf", CREAM), 2.2) + (disc(w / 2, w / 2, w * .26, lit(PINK), 1.6) if chosen else "")


def speech(w, h, tail=True):
    """A bubble of light paper; its tail points left, in the upper left corner of a nine-slice of 30, 56, 16, 16."""
    body = f"M{16 if tail else 2} 16 Q{16 if tail else 2} 2 30 2 H{w - 16} Q{w - 2} 2 {w - 2} 16 V{h - 18} Q{w - 2} {h - 4} {w - 16} {h - 4} H30 Q16 {h - 4} 16 {h - 18} "
    body += "V46 Q10 46 2 50 Q8 38 16 30 Z" if tail else "Z"
    return shape(body, INK, 2, extra='opacity=".35" transform="translate(0 2)"') + shape(body, down("#fffaf0", "#ffe9d2"), 2.2) + trace(f"M32 6 H{w - 18}", WHITE, 2.5)


def plate(w, h, colour=PINK):
    """A ribbon that a name is written on."""
    tails = shape(f"M2 9 H24 V{h - 2} H2 L10 {h / 2 + 3}Z", shade(colour, .6), 2) + shape(f"M{w - 2} 9 H{w - 24} V{h - 2} H{w - 2} L{w - 10} {h / 2 + 3}Z", shade(colour, .6), 2)
    return tails + rect(13, 2, w - 26, h - 8, 6, down(shade(colour, 1.15), shade(colour, .85)), 2) + trace(f"M20 5.500 H{w - 20}", WHITE, 1.6, 'opacity=".6"') + rect(17, 6, w - 34, h - 16, 3, line=1.2, ink=GOLD, extra='opacity=".7"')


def backdrop(w=1120, h=480):
    """The ground of windows that fill the screen: a club wall in the dark, a strip for the title along the top, small lamps under it, clear of the tabs. The design's 800 are its middle."""
    beams = "".join(shape(f"M{x} 40 L{x + dx - 70} {h} H{x + dx + 70}Z", c, 0, extra='opacity=".07"') for x, dx, c in ((90, 60, VIOLET), (280, -60, PINK), (460, 70, CYAN), (680, -60, VIOLET), (850, 50, PINK), (1040, -60, CYAN)))
    bricks = "".join(trace(f"M0 {y} H{w}", "#4a2b70", 1.2, 'opacity=".5"') + "".join(trace(f"M{x} {y} v28", "#4a2b70", 1.2, 'opacity=".4"') for x in range(20 + (y // 28 % 2) * 34, w, 68)) for y in range(60, h, 28))
    return (rect(0, 0, w, h, 0, down("#3b2160", "#1b0f2e")) + bricks + beams + rect(0, 0, w, 58, 0, down("#6a3f9c", "#432769")) + rect(0, 56, w, 3, 0, INK) + rect(0, 51.5, w, 2.5, 0, GOLD, extra='opacity=".9"')
            + rect(0, 59, w, 14, 0, down("#0c0418", "#2b1745"), extra='opacity=".35"') + trace(f"M0 2 H{w}", "#b58ae6", 2, 'opacity=".6"')
            + "".join(disc(x, 61, 3, ray("#fff6d8", GOLD), 1) for x in range(20, w, 60)))


def glow_bar(w, h, colour=GOLD):
    """The moving bar of a page indicator."""
    return picture(w, h, rect(2, h / 2 - 4, w - 4, 8, 4, down(shade(colour, 1.2), shade(colour, .85)), 1.4), trace(f"M6 {h / 2 - 2} H{w - 6}", WHITE, 1.2, 'opacity=".6"')) if w >= h else \
        picture(w, h, rect(w / 2 - 4, 2, 8, h - 4, 4, lit(colour), 1.4), trace(f"M{w / 2 - 2} 6 V{h - 6}", WHITE, 1.2, 'opacity=".6"'))


def groove(w, h):
    return picture(w, h, rect(2, h / 2 - 4, w - 4, 8, 4, NIGHT, 1.2) if w >= h else rect(w / 2 - 4, 2, 8, h - 4, 4, NIGHT, 1.2))


def scroll_bar():
    """The track, the bar and the two arrows of an upright scroll bar."""
    def piece(h, sign=""):
        return strip(18, h, *(rect(1.5, 1, 15, h - 2, 6, down(shade(c, 1.15), shade(c, .82)), 1.6) + at(9, h / 2, sign) for c in (VIOLET, PINK)))
    arrow = at(0, 0, signs.DOWN, scale=.15)
    return {"png.common.vscroll": picture(18, 120, rect(3, 1, 12, 118, 6, down(NIGHT, "#3b2160"), 1.4)), "png.common.vscroll$bar": piece(40), "png.common.vscroll$up": piece(18, at(0, 0, arrow, turn=180)), "png.common.vscroll$down": piece(18, arrow)}


def tab(w, h, chosen):
    """The upper part of a card; the chosen one is golden and joins what is below it."""
    if chosen:
        return shape(f"M2 {h + 9} V14 Q2 2 14 2 H{w - 14} Q{w - 2} 2 {w - 2} 14 V{h + 9}Z", down("#ffe08a", "#ffb02e"), 2) + trace(f"M14 5.500 H{w - 14}", WHITE, 2.4, 'opacity=".75"')
    return shape(f"M3 {h + 9} V18 Q3 7 14 7 H{w - 14} Q{w - 3} 7 {w - 3} 18 V{h + 9}Z", down("#7a4fb0", "#4b2b73"), 2) + trace(f"M14 10 H{w - 14}", WHITE, 1.6, 'opacity=".3"')


def captioned(size, colour, sign):
    """A round button that leaves room for a word at its lower edge."""
    r = size / 2 - 3.5
    return strip(size, size, *(at(size / 2, size / 2 - 1.5, dome(r, colour, pressed), at(0, -7 + (3 if pressed else 0), sign, scale=r * 1.05 / 100)) for pressed in (False, True)))


def stage(folder):
    put(folder, "resource/common", {
        # Windows and panels. Margins for stretching: kuang 20, bg 15, innerGrouplineBkg 5, sayingbkg 30,56,16,16.
        "png.common.kuang": picture(120, 120, panel(120, 120)),
        "png.common.bg": picture(64, 64, rect(1, 1, 62, 62, 14, "#1b0f2e", 1.5, extra='fill-opacity=".9"'), rect(3, 3, 58, 58, 12, line=1.2, ink="#a77be0", extra='opacity=".5"')),
        "png.common.bg-1": picture(40, 40, rect(.8, .8, 38.4, 38.4, 3, down("#5a3588", "#4a2b73"), 1.6)),
        "png.common.bg_2": picture(180, 120, hollow(180, 120, 12, fill="#7a4fb0", alpha=.55)),
        "png.common.bg_3": picture(380, 190, hollow(380, 190, 12)),
        "png.common.bg-bg": picture(1120, 480, backdrop()),
        "png.common.innerGrouplineBkg": picture(40, 40, rect(1, 1, 38, 38, 5, "#d9b8ff", extra='fill-opacity=".16"'), rect(1.5, 1.5, 37, 37, 5, line=1.6, ink="#9a6fe0")),
        "png.common.sayingbkg": picture(110, 90, speech(110, 90)),
        "png.common.npcname": picture(160, 38, plate(160, 38)),
        "png.common.placeholder": PLACEHOLDER,
        "png.common.mask_round60": picture(60, 60, disc(30, 30, 30, "#ffffe0")),  # shown with all its green while no head has come
        "png.common.bg_cannot": icon(60, signs.forbidden()),
        "png.image.laoshi": picture(215, 330, hostess()),
        # Buttons. Margins for stretching: 12, or less where a button stays near its size.
        "png.common.btn_blue": push(104, 42, CYAN),
        "png.common.btn_blue2": push(150, 44, CYAN),
        "png.common.btn_blue3": push(84, 34, CYAN),
        "png.common.btn_blue4": push(120, 44, CYAN),
        "png.common.btn_blue5": push(134, 48, CYAN),
        "png.common.btn_zi1": push(150, 54, VIOLET),
        "png.common.btn_zi2": push(120, 44, VIOLET),
        "png.common.btn_zi3": push(134, 46, VIOLET),
        "png.common.btn_zi5": push(104, 42, VIOLET),
        "png.common.btn_small": push(84, 32, PINK),
        "png.common.btn_jia": push(44, 44, MINT, at(0, 0, signs.PLUS, scale=.4)),
        "png.common.btn_jian": push(44, 44, PINK, at(0, 0, signs.MINUS, scale=.4)),
        "png.common.btn_back": push(66, 42, CYAN, at(0, 0, signs.LEFT, scale=.34)),
        "png.common.btn_close": captioned(62, PINK, signs.CROSS),
        "png.common.btn_yes": captioned(62, MINT, signs.TICK),
        "png.common.btn_close2": knob(50, PINK, signs.CROSS),
        "png.common.btn_cancel": knob(54, RED, signs.CROSS),
        "png.common.btn_ok": knob(54, MINT, signs.TICK),
        "png.common.btn_turn": knob(54, CYAN, signs.TURN),
        "png.common.btn_sell": knob(62, VIOLET, signs.tag(), scale=.42),
        "png.common.btn_recycle": knob(62, CYAN, at(0, 6, signs.crate(), scale=.82) + at(0, -26, signs.arrow(), scale=.5, turn=180), scale=.4),
        "png.common.tab_1": strip(124, 42, tab(124, 38, False), tab(124, 38, True)),
        "png.common.check": strip(30, 30, box(30, 30, False), box(30, 30, True)),
        "png.common.radio": strip(28, 28, dot(28, False), dot(28, True)),
        "png.common.radiogroup": strip(28, 28, dot(28, False), dot(28, True)),
        # Bars
        **scroll_bar(),
        "png.common.progress": bar(160, 18, MINT),
        "png.common.progress_kong": track(164, 22),
        "png.common.input": field(160, 36),
        "png.common.pager_barX": glow_bar(758, 16),
        "png.common.pager_barX$bg": groove(758, 16),
        "png.common.pager_barY": glow_bar(16, 350),
        "png.common.pager_barY$bg": groove(16, 350),
        "png.common.pager_line": glow_bar(200, 10, CYAN),
        "png.common.pager_line$bg": groove(200, 10),
        "png.guyong.pager_1": glow_bar(760, 22),
        "png.guyong.pager_1$bg": groove(760, 22),
    })

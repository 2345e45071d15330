"""The first pictures of the game: logo, splash, login, loading, and the choice of a character."""
import random

import signs
from common import field
from drinks import DRINKS
from faces import BLACK, BLOND, BROWN, CHESTNUT, FAIR, GINGER, PLUM, TAN, bust
from kit import (CREAM, CYAN, GOLD, INK, MINT, PINK, VIOLET, WHITE, at, disc, down, halo, hollow, lit, loose, neon, panel, picture, push, put, ray, rect,
                 shade, shape, sparkle, strip, text, trace)

FRAME = "M22 2 H298 Q318 2 318 22 V98 Q318 118 298 118 H22 Q2 118 2 98 V22 Q2 2 22 2Z"


def logo():
    """The name as a club's sign, 320 x 150: neon letters, a glass in place of the V's hollow."""
    lights = "".join(disc(x, y, 3.4, ray("#fff6d8", GOLD), 1.2) for x, y in [(x, 9) for x in range(34, 300, 28)] + [(x, 111) for x in range(34, 300, 28)] + [(9, y) for y in range(34, 100, 26)] + [(311, y) for y in range(34, 100, 26)])
    slant = 'font-style="italic" letter-spacing="-1"'
    tubes = f'<g filter="url(#neon)">{text(164, 84, "Velora", 78, "none", PINK, line=5, extra=slant)}</g>'
    return (at(0, 4, shape(FRAME, "#0c0418", 0, extra='opacity=".5"')) + shape(FRAME, down("#4a1f66", "#1b0f2e"), 3) + trace(FRAME, PINK, 3, 'filter="url(#neon)" transform="translate(16 6) scale(.9)"') + lights
            + tubes + text(164, 84, "Velora", 78, "#ffd3e8", "#ff2f92", line=9, extra=slant) + at(292, 30, DRINKS[11][1], scale=.5, turn=14) + sparkle(40, 30, 11) + sparkle(252, 96, 8, CYAN))


def scene(*parts):
    """The ground of a whole window: 800 x 480, and 160 more on each side for wide ones."""
    return picture(1120, 480, at(160, 0, "".join(parts)))


def skyline(seed, top, colour, lights, step=(26, 54), height=(50, 150)):
    """A row of houses in the night with lit windows, standing on `top`."""
    pick, x, out = random.Random(seed), -170, []
    while x < 960:
        w, h = pick.randint(*step), pick.randint(*height)
        out.append(rect(x, top - h, w, h + 200, 2, colour))
        for wx in range(x + 6, x + w - 7, 10):
            for wy in range(top - h + 8, top - 6, 13):
                if pick.random() < .38:
                    out.append(rect(wx, wy, 5, 6, 1, pick.choice(lights), extra='opacity=".75"'))
        x += w + pick.randint(0, 5)
    return "".join(out)


def sky():
    pick = random.Random(3)
    return rect(-160, 0, 1120, 480, 0, down("#1b0f3e", "#6a2f86")) + "".join(disc(pick.uniform(-160, 960), pick.uniform(0, 230), pick.uniform(.5, 1.6), CREAM, extra=f'opacity="{pick.uniform(.3, .9):.2f}"') for _ in range(150)) \
        + disc(655, 86, 90, halo("#ffdfa8"), extra='opacity=".45"') + disc(655, 86, 36, ray("#fff6d8", "#ffdf9a")) + disc(644, 78, 6, "#f0c880", extra='opacity=".5"') + disc(668, 98, 8, "#f0c880", extra='opacity=".5"')


def beams(*places):
    return "".join(shape(f"M{x} {y} L{x + dx * 1.6 - 70} {y - 620} H{x + dx * 1.6 + 70}Z", c, 0, extra='opacity=".16"') for x, y, dx, c in places)


def club_front():
    """The club at night, calm in the middle."""
    wall = rect(90, 176, 620, 250, 0, down("#4b2b73", "#2b1745"), 3)
    roof = shape("M70 178 L110 150 H690 L730 178Z", down("#8a5ad8", "#5b3789"), 3) + neon("M92 186 H708", PINK, 4) + neon("M92 412 H708", CYAN, 3)
    windows = "".join(shape(f"M{x} 304 V245 A33 33 0 0 1 {x + 66} 245 V304Z", down("#ffb0d8", "#c9308a"), 3) + trace(f"M{x + 33} 212 V304 M{x} 262 H{x + 66}", INK, 2.5) + at(x + 33, 278, person, scale=.42) + rect(x - 5, 302, 76, 8, 3, lit(VIOLET), 2.5) for x, person in
                      ((116, shape("M-40 60 Q-38 10 0 8 Q38 10 40 60Z", "#4a1f66", 0) + disc(0, -14, 26, "#4a1f66")), (618, shape("M-40 60 Q-38 10 0 8 Q38 10 40 60Z", "#4a1f66", 0) + disc(0, -14, 26, "#4a1f66"))))
    door = shape("M340 424 V330 A60 60 0 0 1 460 330 V424Z", "#2b1745", 2.5, "#6a3f9c") + trace("M400 272 V424", "#6a3f9c", 2.5)
    palms = "".join(at(x, 424, shape("M-5 0 Q-9 -60 2 -116 L10 -114 Q4 -60 7 0Z", lit("#8a5a3c"), 2.5) + "".join(at(5, -116, shape("M0 0 Q24 -26 60 -2 Q28 -10 0 0Z", lit("#3fa07a"), 2.5), turn=t) for t in (-170, -130, -80, -35, 5, 40)), mirror=m) for x, m in ((56, False), (748, True)))
    street = rect(-160, 424, 1120, 56, 0, down("#3b2160", "#160b28")) + trace("M-160 425 H960", INK, 3) + shape("M330 424 H470 L520 480 H280Z", down("#d0265a", "#8f1633"), 2.5) + trace("M338 424 L292 480 M462 424 L508 480", GOLD, 2.5)
    ropes = "".join(rect(x - 3, 404, 6, 40, 3, lit(GOLD), 2) + disc(x, 402, 6, lit(GOLD), 2) for x in (262, 312, 488, 538)) + trace("M262 410 Q287 436 312 410 M488 410 Q513 436 538 410", "#d0265a", 5)
    return wall + roof + windows + door + palms + street + ropes


def guests():
    """Guests at a counter, the dance floor behind them."""
    floor = rect(-160, 330, 1120, 150, 0, "#2b1745") + "".join(
        shape(f"M{400 + (x - 8) * 62 * (1 + r * .22):.0f} {332 + r * 34} h{62 * (1 + r * .22):.0f} L{400 + (x - 7) * 62 * (1 + (r + 1) * .22):.0f} {332 + (r + 1) * 34} H{400 + (x - 8) * 62 * (1 + (r + 1) * .22):.0f}Z", (PINK, CYAN, GOLD, VIOLET)[(x * 3 + r * 2) % 4], 1.6, extra=f'opacity="{.62 if (x + r) % 2 else .3}"')
        for r in range(4) for x in range(-4, 20))
    crowd = [(-70, 334, bust(BROWN, BLACK, "short", ("vest", GOLD), "smile"), .8), (872, 334, bust(TAN, BLOND, "wavy", ("dress", MINT), "laugh", lady=True), .8),
             (70, 336, bust(TAN, BLACK, "spiky", ("tee", MINT), "laugh", extras=("headphones",)), .8), (185, 330, bust(FAIR, BLOND, "wavy", ("dress", PINK), "laugh", extras=("earrings",)), .86),
             (300, 338, bust(BROWN, BLACK, "curly", ("dress", GOLD), "smile", lady=True), .8), (520, 336, bust(FAIR, CHESTNUT, "short", ("suit", "#4a58d0"), "smirk", extras=("shades",)), .82),
             (632, 330, bust(FAIR, GINGER, "pony", ("dress", VIOLET), "laugh"), .86), (742, 338, bust(FAIR, PLUM, "slick", ("vest", "#d0526a"), "smile", extras=("bow",)), .8)]
    counter = rect(-160, 396, 1120, 90, 0, down("#7a4326", "#3a1a2e")) + "".join(rect(x, 414, 2, 70, 0, "#2a1038", extra='opacity=".5"') for x in range(-120, 960, 80)) + rect(-164, 386, 1128, 18, 6, lit("#d98a4e"), 2.5) \
        + neon("M-160 410 H960", CYAN, 3) + "".join(at(x, 369, DRINKS[n][1], scale=.4) for x, n in ((130, 7), (246, 11), (360, 8), (574, 3), (690, 6)))
    return floor + "".join(at(x, y, person, scale=s) for x, y, person, s in crowd) + counter


def hall():
    """The inside of a club with a mirror ball."""
    ball = disc(400, 74, 110, halo("#e8d8ff"), extra='opacity=".5"') + trace("M400 0 V40", INK, 4) + disc(400, 74, 36, lit("#cfd6f2"), 3) + "".join(trace(f"M{400 - w} {y} H{400 + w}", "#7d76b0", 1.4) for y, w in ((52, 28), (63, 34), (74, 36), (85, 34), (96, 28))) + "".join(
        trace(f"M400 38 Q{400 + dx} 74 400 110", "#7d76b0", 1.4) for dx in (-62, -36, -12, 12, 36, 62)) + "".join(rect(x, y, 8, 8, 1, c) for x, y, c in ((384, 54, WHITE), (404, 66, PINK), (388, 78, CYAN), (412, 86, WHITE), (376, 66, GOLD)))
    rays = "".join(shape(f"M400 74 L{x - 34} 480 H{x + 34}Z", c, 0, extra='opacity=".12"') for x, c in ((40, PINK), (190, CYAN), (330, GOLD), (480, PINK), (620, CYAN), (770, VIOLET)))
    shelves = "".join(rect(x, 176, 180, 8, 3, lit("#a8643c"), 2) + rect(x, 256, 180, 8, 3, lit("#a8643c"), 2) for x in (40, 580)) + "".join(at(x + 18 + i * 29, y - 17, DRINKS[(i * 5 + x + y) % 16][1], scale=.36) for x in (40, 580) for y in (176, 256) for i in range(6))
    return rect(-160, 0, 1120, 480, 0, down("#4b2b73", "#2b1745")) + "".join(rect(x, 0, 3, 332, 0, "#1b0f2e", extra='opacity=".4"') for x in range(-160, 960, 80)) + shelves + neon("M-160 320 H960", PINK, 4) + rays + ball


def stage_disc(w, h):
    """A round stage on which a figure stands."""
    x = w / 2
    return picture(w, h, disc(x, h * .5, w * .47, "#0c0418", extra='opacity=".35"', ry=h * .42) + disc(x, h * .52, w * .46, shade(VIOLET, .5), 2, ry=h * .38) + disc(x, h * .42, w * .46, down("#a77be0", "#6a3f9c"), 2, ry=h * .36)
                   + disc(x, h * .42, w * .37, ray("#ffd3ee", "#8a5ad8"), 1.4, PINK, ry=h * .28) + "".join(disc(x + dx * w, h * dy, 3, ray(CREAM, GOLD), 1) for dx, dy in ((-.43, .56), (-.3, .73), (-.1, .82), (.1, .82), (.3, .73), (.43, .56))))


def sexes(sign, colour):
    """Two pictures of one choice: plain and lit."""
    def face(ground, scale, alpha, line, ink):
        return (rect(3, 3, 84, 84, 18, ground) + f'<clipPath id="frame"><rect x="4" y="4" width="82" height="82" rx="17"/></clipPath><g clip-path="url(#frame)">{at(45, 50, sign, scale=scale, alpha=alpha)}</g>'
                + rect(4.5, 4.5, 81, 81, 16.5, line=line, ink=ink) + rect(2.5, 2.5, 85, 85, 18.5, line=1.8))
    return strip(90, 90, face(down("#6a3f9c", "#38205e"), .62, .8, 1.2, "#a77be0"), face(down(shade(colour, 1.15), shade(colour, .7)), .68, 1, 3.4, GOLD))


def caption(words):
    """Lettering beside a check box."""
    return picture(len(words) * 18 + 6, 26, text(3, 19.5, words, 18, CREAM, anchor="start"))


def stage(folder):
    night = sky() + beams((60, 480, 120, PINK), (250, 480, -60, CYAN), (560, 480, 60, GOLD), (740, 480, -120, PINK)) + skyline(5, 330, "#2f1a55", [GOLD, "#ff9ac9"], height=(70, 190)) + skyline(9, 400, "#231240", [GOLD, CYAN, "#ff9ac9"], height=(60, 150))
    put(folder, "resource/login", {
        "png.login.游戏LOGO": picture(320, 122, logo()),
        "png.login.login": scene(night, club_front()),
        "png.login.loading": scene(hall(), guests(), rect(-160, 430, 1120, 50, 0, down("#2b1745", "#120820"), extra='opacity=".75"')),
        "png.login.update": scene(night, rect(-160, 300, 1120, 180, 0, down("#231240", "#120820"), extra='opacity=".8"')),
        "png.login.gengxin": picture(460, 124, panel(460, 124, 18), hollow(420, 84, 10, 20, 20)),
        "png.login.jindu": picture(560, 26, rect(1, 1, 558, 24, 12, down("#120820", "#3b2160"), 2), rect(3, 3, 554, 20, 10, line=1.2, ink=GOLD, extra='opacity=".6"')),
        "png.login.progress_login": picture(548, 16, rect(1, 1, 546, 14, 7, down("#ff8ac2", "#e0308a"), 1.2), rect(6, 3.5, 536, 4, 2, WHITE, extra='opacity=".5"')),
        "png.login.input_haoma": field(250, 42),
        "png.login.input_mi": field(250, 42),
        "png.login.KXbg": picture(60, 60, rect(1, 1, 58, 58, 9, down("#fff6e6", "#ffe9d2"), 2)),
        "png.login.KXchose": picture(40, 36, rect(2, 1, 36, 34, 7, "#ffb8da")),
        "png.login.jizhuzhang": caption("记住账号"),
        "png.login.jizhumi": caption("记住密码"),
        "png.login.btn_chose": push(38, 38, PINK, at(0, 0, signs.DOWN, scale=.32)),
        "png.login.btn_login": push(190, 58, PINK, words="登 录", size=28),
        "png.juese.bg_1": picture(120, 120, panel(120, 120, 16)),
        "png.juese.yuan": stage_disc(210, 76),
        "png.juese.btn_bg": strip(101, 165, rect(2, 2, 97, 161, 12, down("#7d54b5", "#3b2160"), 2), rect(2, 2, 97, 161, 12, down("#ffd3ee", "#c9308a"), 2) + rect(4.5, 4.5, 92, 156, 10, line=3.4, ink=GOLD)),
        "png.juese.btn_lady": sexes(bust(FAIR, BLOND, "wavy", ("dress", PINK), "laugh", extras=("flower",)), PINK),
        "png.juese.btn_man": sexes(bust(FAIR, CHESTNUT, "short", ("suit", "#4a58d0"), "smile", extras=("bow",)), CYAN),
    })
    loose(folder, {"zenviaGameLogo/kv_logo.png": scene(night, club_front(), at(160, 110, logo(), scale=1.5)),
                   "zenviaGameLogo/zenviaGame.png": picture(800, 480, rect(0, 0, 800, 480, 0, "#160b28"), disc(400, 210, 230, halo("#8a3fc0"), extra='opacity=".7"'), at(400, 190, signs.star(46, PINK), scale=1.9), at(400, 194, signs.PLAY, scale=.8),
                                                           text(400, 350, "zenvia game", 46, CREAM, "#160b28", line=0, extra='letter-spacing="4"')),
                   "zenviaGameLogo/Dialoggrid.PNG": picture(1320, 660, trace(" ".join(f"M{660 + 30 * i} {15 * i} L{30 * i} {330 + 15 * i} M{660 - 30 * i} {15 * i} L{1320 - 30 * i} {330 + 15 * i}" for i in range(23)), "#d9c2ff", 1.2, 'opacity=".55"'))})

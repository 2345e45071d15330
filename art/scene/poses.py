"""How people move: for each action its poses, and the order and time in which they are shown.

An action is a list of poses and a list of (pose, milliseconds); the game shows twelve pictures a second, so times are
multiples of 83. A walk covers one tile in six pictures.
"""
import math

from figure import Pose

STEP = 80       # rounds up to one picture of the game


def turn(i, n):
    angle = 2 * math.pi * i / n
    return math.sin(angle), math.cos(angle)


def cycle(make, n, time=STEP):
    return [make(*turn(i, n)) for i in range(n)], [(i, time) for i in range(n)]


def still(pose, **changed):
    """Breathing, and now and then a blink."""
    other = lambda **more: Pose(**{**pose, **more})
    base = Pose(**pose)
    breath = other(hands=tuple((f, l, u - .5) for f, l, u in base.hands), nod=(base.nod[0], base.nod[1] + .7), **changed)
    return [base, breath, other(eyes="shut")], [(0, 620), (1, 620), (0, 620), (1, 620), (2, 80)]


def stride(s, c, reach=7.5, lift=5, swing=9, **more):
    """One moment of a walk: left and right take turns, and the body rises on the standing leg."""
    feet = ((reach * s, 4.2, 2.6 + lift * max(0, c)), (-reach * s, -4.2, 2.6 + lift * max(0, -c)))
    hands = ((-swing * s, 12, 21.5 + abs(s) * 1.5), (swing * s, -12, 21.5 + abs(s) * 1.5))
    return Pose(**{"feet": feet, "hands": hands, "hips": (0, 0, 1.1 - 1.4 * abs(s)), "lean": -1.5, "tilt": 1.4 * c, **more})


def groove(s, c):
    """Side steps with pumping arms."""
    side = 2.6 * s
    return Pose(hips=(0, side, -1.6 * abs(c)), feet=((0, 5.4 + max(0, s) * 2.5, 2.6 + 2.5 * max(0, -s)), (0, -5.4 + min(0, s) * 2.5, 2.6 + 2.5 * max(0, s))), lean=4 * s, tilt=-6 * s, nod=(0, -.8 * abs(s)),
                hands=((5, 17 + 2 * s, 35 + 15 * s), (5, -17 + 2 * s, 35 - 15 * s)), eyes="glad" if c > .5 else "open", mouth="laugh")


def wave(s, c):
    """Both arms in the air, with little jumps."""
    up = 5 * max(0, s)
    return Pose(hips=(0, 1.5 * c, up - 1.5 * max(0, -s)), feet=((1, 5.5, 2.6 + up), (1, -5.5, 2.6 + up)), lean=3 * c, tilt=5 * c,
                hands=((1, 21 + 2 * c, 54 + 3 * s), (1, -21 + 2 * c, 54 - 3 * s)), eyes="glad" if s > 0 else "open", mouth="laugh")


def twist(s, c):
    return Pose(hips=(1.5 * c, 2 * s, -3 - abs(s)), feet=((2 * s, 6, 2.6), (-2 * s, -6, 2.6)), lean=-5 * s, tilt=5 * s, hands=((9 * s, 13, 28), (-9 * s, -13, 28)), mouth="laugh")


def scratch(s, c):
    """One hand on the record, the other at the headphones or in the air."""
    return Pose(hips=(0, 1.2 * s, -abs(c)), lean=-2 + 2 * s, tilt=5 * s, nod=(-1, 1.4 * abs(c)), hands=((9 + 3 * c, 9, 27), (4, -16, 44 + 6 * s)), eyes="glad" if c > 0 else "open")


def mix(s, c):
    """Shaking a drink beside the head."""
    return Pose(hips=(0, .8 * s, -.5 * abs(s)), lean=2 * s, tilt=-3 * s, hands=((5, 14 + s, 42 + 5 * c), (7, -9, 25)), prop="shaker", mouth="smile")


SEATED = {"hands": ((10, 6, 24), (10, -6, 24)), "feet": ((12, 5, 7), (12, -5, 7)), "hips": (0, 0, -2), "seated": True}
ON_STOOL = {"hands": ((9, 7, 30), (9, -7, 30)), "feet": ((10, 5, 11), (10, -5, 12)), "hips": (0, 0, 3.5), "seated": True}
TRAY = {"hands": ((3, 21, 37), (1, -12.5, 20.5)), "prop": "tray"}
TRAYS = TRAY["hands"][0]


def chat(s, c):
    return Pose(**{**SEATED, "hands": ((12, 10, 32 + 4 * s), (10, -6, 24)), "tilt": 4 * c, "mouth": "laugh" if s > 0 else "smile"})


ACTIONS = {
    "stand": still({}),
    "walk": cycle(stride, 6),
    "dance_a": cycle(groove, 8, STEP),
    "dance_b": cycle(wave, 6, STEP),
    "dance_c": cycle(twist, 4, 160),
    "sit_a": still(SEATED),
    "sit_b": still(ON_STOOL),
    "dj": cycle(scratch, 6, 160),
    "free": cycle(lambda s, c: Pose(lean=1.5 * s, tilt=4 * s, nod=(0, 1.2 * abs(c)), hands=((7, 10, 26), (7, -10, 26))), 4, 240),
    "run": cycle(lambda s, c: stride(s, c, 10, 8, 12, lean=-8, mouth="scream"), 6),
    "attack": cycle(lambda s, c: Pose(hands=((12 + 4 * s, 9, 44), (12 + 4 * s, -9, 44)), lean=-6 - 4 * s, mouth="fangs"), 2, 240),
    "beattack": cycle(lambda s, c: Pose(hands=((6, 15, 40), (6, -15, 40)), lean=9, tilt=6 * c, eyes="shut", mouth="scream"), 2, 160),
    "die": ([Pose(hands=((6, 15, 24), (6, -15, 24)), feet=((8, 6, 3), (4, -6, 3)), hips=(0, 0, -9), lean=14, tilt=14, eyes="shut", mouth="calm")], [(0, 1000)]),
    "fear": cycle(lambda s, c: Pose(hands=((6, 11, 47 + c), (6, -11, 47 - c)), hips=(0, .7 * c, -1), tilt=2 * c, eyes="wide", mouth="scream"), 2, 80),
    "talk": cycle(chat, 4, 240),
    "stand_w": still(TRAY),
    "walk_w": cycle(lambda s, c: stride(s, c, hands=(TRAYS, (8 * s, -12, 22)), prop="tray"), 6),
    "mixdrink": cycle(mix, 4, 80),
    "free_dj": cycle(scratch, 6, 160),
    "stand_dj": still({"hands": ((8, 9, 27), (8, -9, 27))}),
}
SHOW = ([Pose(), Pose(hips=(0, .8, 0), lean=1, tilt=-2, nod=(0, .5)), Pose(eyes="shut"), Pose(hands=((3, 19, 50), (1, -12.5, 20.5)), tilt=-5, eyes="glad", mouth="laugh"), Pose(hands=((3, 15, 52), (1, -12.5, 20.5)), tilt=-3, eyes="glad", mouth="laugh")],
        [(0, 500), (1, 500), (0, 500), (1, 500), (2, 80), (0, 420), (3, 160), (4, 160), (3, 160), (4, 160), (3, 160), (0, 900)])

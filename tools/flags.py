#!/usr/bin/python3
"""Draws assets/pictures/flags: one flag, 60 × 40, for each language that the chooser offers."""

import pathlib

FOLDER = pathlib.Path(__file__).resolve().parent.parent / "assets/pictures/flags"


def line(path, color, width):
    return f'<path d="{path}" stroke="{color}" stroke-width="{width:g}"/>'


def bands(*colors):
    height = 40 / len(colors)
    return "".join(line(f"M0 {(i + 0.5) * height:g}H60", color, height) for i, color in enumerate(colors))


def pales(*colors):
    return "".join(line(f"M{i * 20 + 10} 0V40", color, 20) for i, color in enumerate(colors))


def cross(color, width, x=22):
    return line(f"M{x} 0V40M0 20H60", color, width)


SALTIRE = "M0 0L60 40M60 0L0 40"
FLAGS = {
    "English": bands("#012169") + line(SALTIRE, "#FFF", 8) + line(SALTIRE, "#C8102E", 3)
    + cross("#FFF", 13, 30) + cross("#C8102E", 8, 30),
    "German": bands("#000", "#D00", "#FFCE00"),
    "French": pales("#002395", "#FFF", "#ED2939"),
    "Spanish": bands("#AA151B", "#F1BF00", "#F1BF00", "#AA151B"),
    "Italian": pales("#009246", "#FFF", "#CE2B37"),
    "Swedish": bands("#006AA7") + cross("#FECC02", 8),
    "Danish": bands("#C8102E") + cross("#FFF", 6),
    "Icelandic": bands("#02529C") + cross("#FFF", 9) + cross("#DC1E35", 4.5),
    "Polish": bands("#FFF", "#DC143C"),
}

if __name__ == "__main__":
    FOLDER.mkdir(exist_ok=True)
    for name, shapes in FLAGS.items():
        (FOLDER / f"{name}.svg").write_text(
            f'<svg xmlns="http://www.w3.org/2000/svg" width="60" height="40" viewBox="0 0 60 40">{shapes}</svg>\n')

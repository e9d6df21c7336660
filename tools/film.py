#!/usr/bin/python3
"""Makes assets/films/intro.webm, the film of the first-run screens, by playing film.txt in the app."""

import pathlib
import subprocess
import tempfile

ROOT = pathlib.Path(__file__).resolve().parent.parent
RATE = "24"


def main():
    film = ROOT / "assets/films/intro.webm"
    film.parent.mkdir(exist_ok=True)
    with tempfile.TemporaryDirectory() as frames:
        journey = (ROOT / "tools/film.txt").read_text().replace("FRAMES", frames)
        subprocess.run([ROOT / "test", "play", "--touch", "--size", "1024x576", "--frames", RATE, "-"],
                       input=journey, text=True, check=True)
        subprocess.run(["ffmpeg", "-y", "-loglevel", "error", "-framerate", RATE, "-i", f"{frames}/%05d.png",
                        "-c:v", "libvpx-vp9", "-crf", "34", "-b:v", "0", "-cpu-used", "3", "-pix_fmt", "yuv420p",
                        "-fflags", "+bitexact", film], check=True)


if __name__ == "__main__":
    main()

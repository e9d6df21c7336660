#!/usr/bin/python3
"""Makes assets/films/intro.webm and intro.ogg, the film of the first-run screens and its sound, by playing film.txt
in the app. The music is the screen's own."""

import pathlib
import subprocess
import tempfile

ROOT = pathlib.Path(__file__).resolve().parent.parent
RATE = "25"
FADE = "afade=d=0.1,areverse,afade=d=0.25,areverse"  # at both ends of a scene


def ffmpeg(*arguments):
    subprocess.run(["ffmpeg", "-y", "-loglevel", "error", *arguments], check=True)


def main():
    film = ROOT / "assets/films/intro.webm"
    film.parent.mkdir(exist_ok=True)
    with tempfile.TemporaryDirectory() as frames:
        journey = (ROOT / "tools/film.txt").read_text().replace("FRAMES", frames)
        subprocess.run([ROOT / "test", "play", "--touch", "--size", "1024x576", "--frames", RATE, "-"],
                       input=journey, text=True, check=True)
        ffmpeg("-framerate", RATE, "-i", f"{frames}/%05d.png", "-c:v", "libvpx-vp9", "-crf", "34", "-b:v", "0",
               "-cpu-used", "3", "-pix_fmt", "yuv420p", "-fflags", "+bitexact", film)
        scenes = sorted(pathlib.Path(frames).glob("*.wav"))
        faded = "".join(f"[{i}]{FADE}[s{i}];" for i in range(len(scenes)))
        joined = "".join(f"[s{i}]" for i in range(len(scenes))) + f"concat=n={len(scenes)}:v=0:a=1"
        ffmpeg(*(part for scene in scenes for part in ("-i", scene)), "-filter_complex", faded + joined,
               "-c:a", "libvorbis", "-q:a", "4", "-fflags", "+bitexact", film.with_suffix(".ogg"))


if __name__ == "__main__":
    main()

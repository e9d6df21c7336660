#!/usr/bin/python3
"""Draws the courses' places: for each the map's landscape, the games' backdrop, the card's background and the trophy.

`landscapes.py` draws all, `landscapes.py Food` one. Each place is a file in places/.
"""
import sys

from places import animals, at_home, food, music, on_the_road, pictures, seaside, space
from places.paint import write
from places.stage import save_backdrop
from places.trophies import trophy

# Course: its place, and the colour and sign of its trophy
COURSES = {
    'Animals': (animals, '#4fb85f', 'animals/cow-face'),
    'Food': (food, '#f2566a', 'food/apple'),
    'AtHome': (at_home, '#9a72e6', 'menu/house'),
    'OnTheRoad': (on_the_road, '#3f9fe6', 'things/train'),
    'Pictures': (pictures, '#f56fa1', 'menu/artist-palette'),
    'Seaside': (seaside, '#1fb8c9', 'animals/crab'),
    'Space': (space, '#5a4fcf', 'things/rocket'),
    'Listening': (music.listening, None, None),
    'Notes': (music.notes, None, None),
    'Singing': (music.singing, None, None),
    'Piano': (music.piano, None, None),
}

if __name__ == '__main__':
    for course in sys.argv[1:] or COURSES:
        place, colour, sign = COURSES[course]
        place.landscape().save()
        if hasattr(place, 'backdrop'):   # the picture challenges fill the screen themselves
            save_backdrop(course, *place.backdrop())
        write(f'courses/{course}', (0, 0, 512, 512), place.card())
        if sign:   # the bookcase is for reading
            write(f'trophies/{course}', (0, 0, 256, 256), trophy(colour, sign))
        for category in music.categories if course == 'Listening' else ():
            category.landscape().save()

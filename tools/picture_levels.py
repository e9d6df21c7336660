#!/usr/bin/python3
"""Makes the course of picture challenges. Each picture is a drawing and a text file in picturelevels/.

It writes their pictures, scenes, challenges and levels, and what is to be spoken: run speech.py afterwards.
"""
from picturelevels import beach, farm, faces, kitchen, pencils, props
from picturelevels.level import Level

# In the order of the map. Saved results know a picture by its place here: add new ones at the end.
PICTURES = (('Farm', farm), ('Kitchen', kitchen), ('Beach', beach))

if __name__ == '__main__':
    pencils.save()
    props.save()
    faces.save()
    for number, (name, picture) in enumerate(PICTURES, 1):
        Level(name, number, picture.draw).save()

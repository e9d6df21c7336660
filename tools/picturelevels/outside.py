"""What the pictures under the open sky share."""
from picturelevels.drawing import BOTTOM, LEFT, RIGHT, TOP
from places.paint import at, box, fade
from scenery import hill, place


def sky(bottom):
    return (box(LEFT, TOP, RIGHT - LEFT, BOTTOM - TOP, '#eef9f4') + box(LEFT, TOP, RIGHT - LEFT, bottom - TOP, fade('#7ccbf5', '#b9e6f9', '#eef9f4'))
            + ''.join(at(x, y, place('cloud', 0, 0, size)) for x, y, size in ((60, 300, .6), (700, -90, .8), (1380, 40, .55), (1900, 250, .7))))


def land(heights, fill):
    """From edge to edge, with its top through the heights."""
    step = (RIGHT - LEFT) / (len(heights) - 1)
    return hill([(LEFT + step * i, y) for i, y in enumerate(heights)], BOTTOM, fill)

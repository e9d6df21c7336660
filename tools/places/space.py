"""In space: from the launch pad over a moon full of craters and crystals to the moon base."""
from places.outdoors import rolling, strew
from places.paint import arch, at, ball, box, curve, dark, dashes, disc, each, fade, light, picture, rounded, shadow, shine, soft, star
from places.stage import WIDTH, Landscape
from svg import ellipse, line, path

STOPS = [(280 + 276 * i, 875 if i % 2 else 690) for i in range(12)]
NIGHT, DUSK, DUST, METAL, GLOW = '#1d1f5c', '#6a4fc0', '#c9bdf0', '#e6e9f7', '#7ff0e6'


def stars(seed, count, area):
    def one(x, y, chance):
        if chance.random() < .16:
            return star(x, y, chance.uniform(7, 13), '#ffe98a')
        return disc(x, y, chance.uniform(1.5, 3.6), chance.choice(('#ffffff', '#ffffff88', '#b6e4ff')))

    return strew(seed, count, area, one)


def crater(x, y, chance):
    r = chance.uniform(22, 56)
    return (ellipse(x, y + 3, r * 1.16, r * .42, light(DUST, .4)) + ellipse(x, y, r, r * .32, dark(DUST, .3))
            + ellipse(x, y + r * .09, r * .86, r * .22, dark(DUST, .14)))


def globe(x, y, r, colour):
    return (shine(x, y, r * 1.7, colour) + disc(x, y, r, ball(colour))
            + each(((-.3, -.25, .2), (.35, .1, .14), (-.1, .45, .11)), lambda a, b, share: disc(x + a * r, y + b * r, share * r, dark(colour, .12))))


def crystals(colour):
    def one(x, height, turn):
        return at(x, 0, rounded(f'M-13 0L-17 {24 - height}L0 {-height}L17 {24 - height}L13 0Z', soft(colour), 2),
                  path(f'M0 0V{-height}L17 {24 - height}L13 0Z', '#4a245630'), turn=turn)

    return shadow(0, 0, 64) + shine(0, -40, 80, colour) + each(((-24, 66, -22), (26, 76, 20), (0, 108, 0)), one)


def dome(r):
    return (shadow(0, 0, r * 1.3) + path(f'M{-r} -20a{r} {r} 0 0 1 {2 * r} 0Z', fade('#e0fbffe6', '#7fc8f0cc'))
            + line(f'M{-r * .7} {-r * .5}Q{-r * .55} {-r * .9} {-r * .15} {-r}', '#fff', 7)
            + picture('plants/seedling', r * .4, -22, r * .6) + box(-r - 8, -30, 2 * r + 16, 32, soft(METAL), 10)
            + arch(-r * .25, 2, 52, 70, METAL) + arch(-r * .25, 2, 36, 60, soft('#ffc93c')))


def launch_pad():
    return (shadow(0, 0, 170) + line('M-110 -20V-270H-70V-20M-110 -60L-70 -110L-110 -160L-70 -210L-110 -260M-70 -200H-20', '#ff8a5c', 8)
            + box(-140, -28, 280, 32, soft(METAL), 12) + dashes('M-120 -12H124', '#ffc93c', 10, 14, 24))


def ground(heights, width, bottom):
    return (rolling([y - 50 + 34 * (i % 2) for i, y in enumerate(reversed(heights))], fade('#8f7ad9', '#7a62c9'), width, bottom)
            + rolling(heights, fade('#ddd3f8', DUST, '#a494e0'), width, bottom))


def heavens(land):
    land.paint(box(0, 0, WIDTH, 1080, fade(NIGHT, DUSK, DUSK)), stars(1, 330, (0, 10, WIDTH, 560)),
               globe(520, 250, 46, '#ff9f7d'), globe(1900, 210, 34, '#7fe0c9'), globe(3010, 240, 56, '#ffb7d0'),
               ground((590, 570, 600, 560, 596, 566, 600, 570, 590, 560, 580), WIDTH, 1080))
    land.sow(lambda is_free: strew(2, 70, (0, 630, WIDTH, 1060), crater, is_free))
    land.lights(land.drawing('twinkle', 60, 60, shine(0, 0, 28, '#ffe98a'), star(0, 0, 16, '#fff3b8')), 56,
                [(x, 262 + (x * 7 + 40) % 173) for x in range(150, WIDTH, 290)])
    for who, x, y, size in (('space/earth', 832, 368, 190), ('space/satellite', 1108, 420, 120), ('space/comet', 1430, 330, 140),
                            ('weather/planet', 1950, 368, 220), ('space/saucer', 2212, 500, 150), ('space/star', 2560, 320, 100)):
        land.inhabitant(who, x, y, size, 'hover', has_shadow=False)


def moon(land):
    land.paint(at(556, 660, launch_pad(), size=.9), at(576, 505, picture('things/rocket', 0, 97, 210), turn=-45),
               at(1108, 680, crystals(GLOW)), at(1660, 690, crystals('#ff9fd0'), size=1.2), at(2212, 670, crystals('#ffe07a'), size=.8),
               at(2764, 680, dome(110)), at(3490, 640, dome(90)), at(3480, 1040, crystals(GLOW), size=1.3),
               at(60, 1060, crystals('#ff9fd0')))
    land.keep_clear((380, 600, 740, 710), (1020, 600, 1200, 720), (1560, 600, 1760, 730), (2130, 600, 2300, 710), (2590, 600, 2940, 720), (3380, 560, 3600, 720))
    land.inhabitant('sea/flag', 280, 1040, 120)
    land.inhabitant('space/robot', 832, 1030, 130)
    land.inhabitant('space/telescope', 1384, 1040, 140, 'still')
    land.inhabitant('kinds/rock', 1936, 1030, 110, 'still')
    land.inhabitant('space/alien', 2488, 1030, 124)


def landscape():
    land = Landscape('Space', STOPS)
    heavens(land)
    moon(land)
    way = land.way((-60, 820))
    d, (x, y) = curve(way), way[-1]
    land.paint(each(((10, GLOW), (0, '#5a4fb0')), lambda more, fill: line(d, fill, 84 + more) + ellipse(x, y + 6, 165 + more / 2, 74 + more / 2, fill)),
               dashes(d, '#ffe98a', 10, 1, 36))
    return land


def backdrop():
    floor = ground((-320, -300, -330, -304, -326, -310), 1920, 0) + strew(6, 13, (0, -260, 1920, -30), crater)
    left = stars(3, 34, (0, -890, 550, -400)) + picture('weather/planet', 150, -560, 170) + at(90, -300, crystals('#ff9fd0'), size=.9)
    right = stars(4, 34, (-550, -890, 0, -400)) + picture('space/earth', -130, -600, 130) + at(-120, -300, dome(80))
    return fade('#2b2a78', '#5a48b4', '#9a7fe0', '#9a7fe0'), floor, left, right


def card():
    return (box(0, 0, 512, 512, fade(NIGHT, DUSK, DUSK)) + stars(7, 50, (0, 10, 512, 380)) + globe(84, 96, 38, '#ff9f7d')
            + picture('weather/planet', 430, 150, 110) + ground((420, 400, 424, 404), 512, 512) + strew(8, 4, (0, 450, 512, 490), crater))

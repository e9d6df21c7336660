#!/usr/bin/python3
"""Makes what is for sale and where: assets/store/MASCOT/, the shelves of the dress-up popover, the stock of the token
store, and the pictures of assets/pictures/store/.

The first items of each list in outfits.py are sold, for each mascot apart; the others are on the sliders, or gifts.
"""
import json

import made
from outfits import BLUE, GOLD, LISTS, PINK, RED, VIOLET, WHITE
from places.paint import across, arch, at, ball, box, disc, each, fade, halo, light, picture, scallops, shadow, soft, star, write
from places.stage import save_template
from rigs import ASSETS
from svg import ellipse, line, path

PRICES = (60, 80, 100, 120)  # by the item's number; a level pays 10 to 40
# Its `KelvaroCharacter`, and the hub's card on which it stands and shows what it wears
MASCOTS = {'wobbin': ('Wobbin', 2), 'pirla': ('Pirla', 3), 'zorbek': ('Zorbi', 4), 'gondu': ('Gondu', 1)}
# Its category, the store's list that offers it, and the colour behind it
KINDS = {
    'hat': ('Hats', 'JamStoreItemsSO', '#ffe08a'),
    'ornament': ('Ornaments', 'PlanetsStoreItemsSO', '#ffc2d9'),
    'glasses': ('Sunglasses', 'DJStoreItemsSO', '#b5e3ff'),
    'clothes': ('Clothes', 'KelvaroStoreItemsSO', '#c4f0c2'),
}
# Not sold: the gift on that course's map. What lies beyond the prices is that mascot's alone.
GIFTS = {'wobbin/WobbinHat4': 'Animals', 'pirla/PirlaGlasses3': 'Food', 'gondu/GonduOrnament4': 'AtHome', 'zorbek/ZorbekHat3': 'OnTheRoad',
         'zorbek/ZorbekHat14': 'Pictures', 'pirla/PirlaGlasses5': 'Seaside', 'wobbin/WobbinHat13': 'Space',
         'zorbek/ZorbekGlasses2': 'Notes', 'gondu/GonduOrnament5': 'Piano', 'gondu/GonduHat15': 'Singing',
         'pirla/PirlaOrnament6': 'Listening'}


def name_of(mascot, kind, number):
    return f'{mascot}/{mascot.title()}{kind.title()}{number}'


def numbers(mascot, kind):
    """Of the items that this mascot can own."""
    return [number for number in range(1, len(LISTS[kind]) + 1) if number <= len(PRICES) or name_of(mascot, kind, number) in GIFTS]


def item(mascot, kind, number):
    """Writes its file, and returns the path of that and whether it is for sale."""
    name = name_of(mascot, kind, number)
    character, card = MASCOTS[mascot]
    category = KINDS[kind][0]
    fields = {'cost': PRICES[min(number, len(PRICES)) - 1], 'sprite': f'pictures/outfits/{kind}{number}.svg', 'backgroundSprite': f'pictures/store/behind-{kind}.svg',
              'gameScreen': card, 'characterSVGImage': f'pictures/mascots/{mascot}.svg', 'kelvaroCharacter': character,
              'itemCatagory': category, 'itemNr': number}
    if name in GIFTS:
        fields.update(itemIsAReward=True, rewardCourse=f'courses/{GIFTS[name]}.json')
    made.save(f'{ASSETS}/store/{name}.json', json.dumps({'KelvaroStoreItemSO': fields}, indent=2))
    return f'store/{name}.json', name not in GIFTS


def save_goods():
    shelves, stock = [], {listed: [] for _, listed, _ in KINDS.values()}
    for mascot in MASCOTS:
        for kind in LISTS:
            items = {number: item(mascot, kind, number) for number in numbers(mascot, kind)}
            stock[KINDS[kind][1]] += [file for file, is_sold in items.values() if is_sold]
            shelves.append({'template': 'templates/dressup/Shelf.json', 'name': mascot + kind.title(), 'children': [
                {'template': 'templates/dressup/Item.json', 'name': f'{kind}{number}', 'CheckIfItemHasBeenBought': {'kelvaroStoreItemSO': file}}
                for number, (file, _) in items.items()]})
    save_template('dressup/Shelves', {'name': 'shelves', 'children': shelves})
    save_template('store/Stock', {'name': 'stock', 'KelvaroStoreManager': stock})


def awning(half, y, count):
    return box(-half, y - 44, 2 * half, 46, RED, 14) + scallops(-half, y - 4, 2 * half, count, 26, (RED, WHITE))


def stall():
    return (shadow(0, 0, 130, 16) + each((-98, 86), lambda x: box(x, -200, 12, 200, '#c98d58')) + picture('things/hat', -42, -84, 76)
            + picture('menu/crown', 42, -84, 70) + box(-110, -88, 220, 88, soft('#e2ac72'), 10) + box(-120, -96, 240, 18, '#c98d58', 9)
            + disc(0, -40, 30, ball(GOLD)) + star(0, -39, 18, WHITE) + awning(124, -190, 5))


def music_box():
    return (shadow(0, 0, 96, 12) + arch(0, -84, 150, 110, soft(VIOLET)) + arch(0, -90, 122, 90, light(PINK, .6)) + picture('ui/music', 0, -96, 74)
            + line('M78 -46H100V-74H114', GOLD, 9) + box(-82, -92, 164, 88, soft(PINK), 16) + box(-88, -96, 176, 18, GOLD, 9) + star(0, -42, 24, GOLD)
            + each((-60, 60), lambda x: disc(x, -4, 11, ball(BLUE))))


def stage():
    """Around the middle of the screen; the boards begin where the musicians stand."""
    folds = each(range(-1300, 1300, 130), lambda x: box(x, -800, 131, 900, across('#6a4fd0', '#9379f0', '#6a4fd0')))
    return (folds + path('M-90 -800H90L380 150H-380Z', fade('#fff6c930', '#fff6c970')) + box(-1300, 70, 2600, 110, fade('#d99f66', '#f3c98f'))
            + ellipse(0, 136, 380, 40, '#fff6c9a0') + box(-1300, 176, 2600, 624, fade('#4a319f', '#35247a')))


def draw():
    write('store/stage', (-1300, -800, 2600, 1600), stage())
    write('store/shelf', (-1300, -86, 2600, 172), box(-1300, -80, 2600, 160, '#c9bbfa') + box(-92, -86, 184, 172, GOLD, 40) + box(-80, -74, 160, 148, WHITE, 30)
          + line('M-26 12L0 -16L26 12', GOLD, 16))
    for kind, (_, _, colour) in KINDS.items():
        write(f'store/behind-{kind}', (0, 0, 320, 320), box(0, 0, 320, 320, halo(light(colour, .7), colour), 40))
    for metal, colour in (('plain', '#e4defa'), ('bronze', '#d98b4f'), ('silver', '#aeb9cc'), ('gold', GOLD)):
        write(f'store/frame-{metal}', (0, 0, 340, 200), box(0, 0, 340, 200, fade(light(colour), colour), 44) + box(14, 14, 312, 172, '#fff', 32))
    write('store/stall', (-140, -245, 280, 265), stall())
    write('store/music-box', (-125, -205, 250, 225), music_box())
    write('store/awning', (-800, -50, 1600, 130), at(0, 0, box(-800, -44, 1600, 50, RED, 24), scallops(-800, -10, 1600, 15, 40, (RED, WHITE))))
    write('store/nothing', (-90, -90, 180, 180), disc(0, 0, 84, '#fff') + line('M-30 -30L30 30M30 -30L-30 30', VIOLET, 18))


if __name__ == '__main__':
    save_goods()
    draw()

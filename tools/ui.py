#!/usr/bin/python3
"""Draws the small shapes of buttons, rewards and particles, and the app's icon: assets/pictures/ui/*.svg.

Signs, notes, confetti, lights, the key and the lock are white with greys, so that a tint gives them any colour.
"""
import math

import mascots
from svg import ellipse, glow, line, linear, num, path, radial, save, spot

VIEW = (0, 0, 128, 128)


def star_points(cx, cy, r, inner=.54):
    """A star's outline, to be drawn with a round, thick line so that its points are soft."""
    points = []
    for i in range(10):
        reach = r if i % 2 == 0 else r * inner
        points.append(f'{num(cx + math.sin(i * math.pi / 5) * reach)} {num(cy - math.cos(i * math.pi / 5) * reach)}')
    return 'M' + 'L'.join(points) + 'Z'


def star(name, rim, light, main, dark, shine):
    d = star_points(64, 67, 43)
    low = star_points(64, 71, 43)
    soft = 'stroke-linejoin="round" stroke-width'
    save('ui/' + name, VIEW,
         f'<path d="{low}" fill="{rim}" stroke="{rim}" {soft}="24"/><path d="{d}" fill="url(#face)" stroke="url(#face)" {soft}="24"/>'
         f'<path d="{star_points(64, 66, 35)}" fill="{light}" stroke="{light}" {soft}="14" opacity=".45"/>'
         + spot('shine', 52, 50, 17, 10, -46),
         linear('face', (0, light), (.5, main), (1, dark), x1=0, y1=14, x2=0, y2=116, extra=' gradientUnits="userSpaceOnUse"') + glow('shine', '#fff', shine))


def rewards():
    star('star', '#e08a12', '#ffe66d', '#ffc928', '#ffab1f', .95)
    star('star-dark', '#a9a3c4', '#ece9f6', '#d5d0e6', '#c3bcd9', .6)
    save('ui/coin', VIEW, ellipse(64, 69, 54, 54, '#d97f0d') + ellipse(64, 63, 54, 54, 'url(#gold)') + ellipse(64, 63, 42, 42, '#f39c1a') + ellipse(64, 65, 42, 42, 'url(#face)')
         + f'<path d="{star_points(64, 67, 19)}" fill="#fff3b0" stroke="#fff3b0" stroke-width="9" stroke-linejoin="round"/>' + spot('shine', 40, 34, 18, 10, -42),
         linear('gold', (0, '#ffe88a'), (1, '#ffb520')) + linear('face', (0, '#ffc02e'), (1, '#ffd75a')) + glow('shine', '#fff', .95))


def gauges():
    """The ring that fills around a star, and the badges that tell what each of the three stars is for."""
    save('ui/ring', VIEW, '<circle cx="64" cy="64" r="56" fill="none" stroke="#fff" stroke-width="14"/>')
    clock = ellipse(64, 66, 34, 34, '#fff') + line('M55 23H73M64 24V34', '#fff', 9) + line('M64 46V67L78 76', '#2a85d0', 9)
    bulb = (path('M64 22A27 27 0 0 1 81 70Q77 74 77 82H51Q51 74 47 70A27 27 0 0 1 64 22Z', '#ffe66d') + line('M55 91H73M59 102H69', '#fff', 8)
            + line('M32 32L96 96', '#7a62dc', 17) + line('M32 32L96 96', '#fff', 8))
    for name, light, dark, sign in (('time', '#5fc0f5', '#2a85d0', clock), ('right', '#6fd68a', '#2fa35c', line('M36 66L56 86L93 44', '#fff', 16)),
                                    ('no-hint', '#9783f0', '#654cc8', bulb)):
        save('ui/badge-' + name, VIEW, ellipse(64, 64, 63, 63, '#fff') + ellipse(64, 64, 57, 57, 'url(#disc)') + sign, linear('disc', (0, light), (1, dark)))


def countdown():
    """What is left of the time, in the blue of its badge; its box has this shape."""
    save('ui/countdown', (0, 0, 336, 22), '<rect width="336" height="22" rx="11" fill="url(#left)"/><rect x="12" y="4" width="312" height="5" rx="2.5" fill="#fff" fill-opacity=".4"/>',
         linear('left', (0, '#4fb0f5'), (1, '#1f7fd6')))


def lights():
    save('ui/glow', (0, 0, 256, 256), spot('light', 128, 128, 128, 128), glow('light', '#fff', 1))
    save('ui/shadow', (0, 0, 256, 64), spot('dark', 128, 32, 128, 32), glow('dark', '#1d2b53', .38, .55))
    ray = 'M64 2C68 48 80 60 126 64C80 68 68 80 64 126C60 80 48 68 2 64C48 60 60 48 64 2Z'
    save('ui/sparkle', VIEW, spot('light', 64, 64, 44, 44) + path(ray, '#fff'), glow('light', '#fff', .75))
    rays = ''
    for i in range(12):
        a, b = (i * math.pi / 6 + side * .11 for side in (-1, 1))
        rays += f'M256 256L{num(256 + math.sin(a) * 256)} {num(256 - math.cos(a) * 256)}L{num(256 + math.sin(b) * 256)} {num(256 - math.cos(b) * 256)}Z'
    save('ui/rays', (0, 0, 512, 512), path(rays, 'url(#ray)'), radial('ray', (.1, '#fff', .9), (1, '#fff', 0), cx=256, cy=256, r=250, extra=' gradientUnits="userSpaceOnUse"'))


def bubble():
    """The tail points down to the speaker at the left; mirror it for one at the right."""
    d = 'M92 16H420C470 16 496 44 496 94V178C496 228 470 256 420 256H196C180 292 146 318 100 326C120 304 128 280 124 256H92C42 256 16 228 16 178V94C16 44 42 16 92 16Z'
    save('ui/speech-bubble', (0, 0, 512, 344), path(d, '#1d2b53', opacity=.14, transform='translate(0 9)') + path(d, 'url(#paper)'), linear('paper', (.5, '#fff'), (1, '#f1effa')))


def letter_box():
    save('ui/letter-box', (0, 0, 180, 180), '<rect x="5" y="5" width="170" height="170" rx="34" fill="none" stroke="#6f9fbd" '
         'stroke-width="8" stroke-linecap="round" stroke-dasharray="20 18.85"/>', '', 'Where a letter is still missing.')


def particles():
    save('ui/confetti-ribbon', (0, 0, 64, 64), path('M10 22C20 6 34 10 34 26C34 40 46 44 56 32L54 44C44 58 28 54 26 38C25 26 18 24 10 34Z', 'url(#fold)'), linear('fold', (0, '#fff'), (.5, '#cfcfd8'), (1, '#fff'), x2=1, y2=0))
    save('ui/confetti-square', (0, 0, 64, 64), path('M16 14Q32 20 50 14Q46 32 50 50Q32 44 14 50Q19 32 16 14Z', 'url(#fold)'), linear('fold', (0, '#fff'), (1, '#d5d5de'), x2=1))
    save('ui/confetti-dot', (0, 0, 64, 64), ellipse(32, 32, 18, 18, 'url(#fold)'), linear('fold', (0, '#fff'), (1, '#d5d5de')))
    save('ui/confetti-star', (0, 0, 64, 64), f'<path d="{star_points(32, 34, 18)}" fill="#fff" stroke="#fff" stroke-width="9" stroke-linejoin="round"/>')
    save('ui/confetti-curl', (0, 0, 64, 64), line('M14 50C6 34 22 26 28 36C34 46 46 38 40 28C34 18 44 8 54 14', 'url(#fold)', 8), linear('fold', (0, '#fff'), (.5, '#cfcfd8'), (1, '#fff'), x2=1))
    head = '<ellipse rx="21" ry="16" transform="translate({} {})rotate(-20)"/>'
    for name, d, heads in (('note-quaver', 'M63 98V12H72C75 36 106 42 98 82C96 66 84 58 72 56V98Z', ((50, 100),)),
                           ('note-crotchet', 'M63 100V16Q67.500 10 72 16V100Z'.replace('.500', '.5'), ((50, 102),)),
                           ('note-beamed', 'M40 98V30Q40 22 48 20L108 8Q117 7 117 15V86H108V34L49 46V98Z', ((28, 102), (96, 90)))):
        save('ui/' + name, VIEW, '<g fill="#fff">' + ''.join(head.format(*at) for at in heads) + f'<path d="{d}"/></g>')


def keys():
    """The key that a child wins, and the lock it opens: to be tinted."""
    metal = linear('metal', (0, '#fff'), (.5, '#ececec'), (1, '#c4c4c4')) + linear('side', (0, '#a8a8a8'), (1, '#8f8f8f')) + glow('shine', '#fff', 1)
    outline = ('M128 20C176 20 212 54 212 100C212 138 188 166 156 176V300H190Q200 300 200 310V334Q200 344 190 344H156V368H204Q214 368 214 378V404Q214 414 204 414H156V430Q156 452 128 452T100 430V176C68 166 44 138 44 100C44 54 80 20 128 20Z'
               'M128 64C106 64 90 80 90 100S106 136 128 136S166 120 166 100S150 64 128 64Z')
    save('ui/key', (0, 0, 256, 480),
         path(outline, 'url(#side)', fill_rule='evenodd', transform='translate(0 10)') + path(outline, 'url(#metal)', fill_rule='evenodd')
         + line('M66 104C64 66 92 42 126 42', '#fff', 9) + line('M116 196V424', '#fff', 8, opacity=.9) + ellipse(128, 186, 34, 9, '#b5b5b5', opacity=.7), metal)
    save('ui/lock', (0, 0, 256, 320),
         line('M76 150V98Q76 42 128 42T180 98V150', '#8f8f8f', 34) + line('M76 146V94Q76 38 128 38T180 94V146', 'url(#bow)', 30)
         + path('M60 134H196Q232 134 232 170V260Q232 302 190 302H66Q24 302 24 260V170Q24 134 60 134Z', '#9c9c9c') + path('M60 126H196Q232 126 232 162V250Q232 290 190 290H66Q24 290 24 250V162Q24 126 60 126Z', 'url(#metal)')
         + path('M128 168A25 25 0 0 1 142 214L150 248Q150 254 144 254H112Q106 254 106 248L114 214A25 25 0 0 1 128 168Z', '#6b6b6b') + line('M44 166Q46 146 66 145H110', '#fff', 9),
         metal + linear('bow', (0, '#e9e9e9'), (1, '#bdbdbd'), x1=60, x2=196, y1=0, y2=0, extra=' gradientUnits="userSpaceOnUse"'))


def signs():
    """The plain signs on buttons, white: to be tinted."""
    for name, d in (('back', 'M78 26L40 64L78 102'), ('next', 'M50 26L88 64L50 102'), ('cross', 'M34 34L94 94M94 34L34 94'), ('tick', 'M26 68L52 94L102 38'),
                    ('plus', 'M64 26V102M26 64H102'), ('minus', 'M26 64H102')):
        save('ui/sign-' + name, VIEW, line(d, '#fff', 20))
    soft = 'fill="#fff" stroke="#fff" stroke-linejoin="round" stroke-width'
    save('ui/sign-play', VIEW, f'<path d="M46 36L96 64L46 92Z" {soft}="20"/>')
    save('ui/sign-rewind', VIEW, f'<path d="M58 40L20 64L58 88ZM102 40L64 64L102 88Z" {soft}="12"/>')
    save('ui/sign-forward', VIEW, f'<path d="M26 40L64 64L26 88ZM70 40L108 64L70 88Z" {soft}="12"/>')
    save('ui/sign-leave', VIEW, line('M62 28H30V100H62', '#fff', 15) + line('M58 64H104', '#fff', 15) +
         line('M86 44L106 64L86 84', '#fff', 15))
    save('ui/sign-undo', VIEW, line('M44 48H78A26 26 0 0 1 78 100H52', '#fff', 17) + f'<path d="M46 24L16 48L46 72Z" {soft}="9"/>')
    save('ui/sign-pause', VIEW, line('M46 36V92M82 36V92', '#fff', 22))
    save('ui/sign-stop', VIEW, f'<path d="M42 42H86V86H42Z" {soft}="22"/>')
    save('ui/sign-again', VIEW, line('M94 84A35 35 0 1 1 86 39', '#fff', 17) + f'<path d="M102 53L98 25L74 53Z" {soft}="9"/>')


def buttons():
    """Pictures for round buttons, in colour."""
    cone = linear('cone', (0, '#8f7ff0'), (1, '#5d47c9')) + linear('box', (0, '#6a55d6'), (1, '#47349f'))
    body = path('M16 50Q16 44 22 44H42V84H22Q16 84 16 78Z', 'url(#box)') + path('M40 44L66 23Q76 16 76 28V100Q76 112 66 105L40 84Z', 'url(#cone)') + line('M65 36V60', '#fff', 5, opacity=.45)
    save('ui/speaker', VIEW, body + line('M88 48Q98 64 88 80', '#ffb52e', 10) + line('M102 34Q120 64 102 94', '#ffb52e', 10), cone)
    tune = linear('rose', (0, '#ff8fa8'), (1, '#ee4f77')) + linear('blue', (0, '#6fcbf7'), (1, '#2a93dc'))
    notes = ('<g fill="url(#rose)"><ellipse rx="16" ry="12.500" transform="translate(30 98)rotate(-20)"/><ellipse rx="16" ry="12.500" transform="translate(82 88)rotate(-20)"/><path d="M38 96V38Q38 31 45 29L91 19Q98 18 98 25V86H89V44L47 53V96Z"/></g>'.replace('.500', '.5'))
    small = '<g fill="url(#blue)" transform="translate(96 96)scale(.62)"><ellipse rx="18" ry="14" transform="translate(8 30)rotate(-20)"/><path d="M18 28V-34H26C29 -14 54 -10 48 20C46 8 36 4 26 2V28Z"/></g>'
    save('ui/music', VIEW, notes + small, tune)
    save('ui/music-off', VIEW, '<g opacity=".45">' + notes + '</g>' + line('M22 22L106 106', '#fff', 20) + line('M22 22L106 106', '#ef5a6f', 11), tune)
    # A head and shoulders: where, how large, clothes, skin, hair.
    person = '<g transform="translate({} {})scale({})"><path d="M-30 62C-34 22 -20 8 0 8S34 22 30 62Q0 70 -30 62Z" fill="url(#{})"/><circle cy="-14" r="20" fill="{}"/><path d="{}" fill="{}"/><circle cx="-7" cy="-10" r="2.7" fill="#3b2f5c"/><circle cx="7" cy="-10" r="2.7" fill="#3b2f5c"/><path d="M-6 -3Q0 4 6 -3" fill="none" stroke="#3b2f5c" stroke-width="2.6" stroke-linecap="round"/></g>'
    bob, short = 'M-22 -2C-30 -40 -12 -44 0 -44S30 -40 22 -2C20 -10 18 -18 12 -24Q-4 -16 -16 -22Q-20 -12 -22 -2Z', 'M-20 -14C-24 -38 -10 -42 2 -42S26 -34 20 -14C18 -20 16 -24 12 -26Q-6 -22 -14 -26Q-18 -20 -20 -14Z'
    save('ui/family', VIEW, person.format(40, 54, 1, 'blue', '#e9b48c', short, '#5b3d31') + person.format(88, 54, 1, 'rose', '#ffd2ae', bob, '#a8552b') + person.format(64, 80, .68, 'sun', '#f7c69f', short, '#7a4a2c'),
         tune + linear('sun', (0, '#ffe07a'), (1, '#ffb52e')))


def icon():
    """The app's icon: Wobbin's face in front of a sunny sky."""
    body, defs = mascots.wobbin().face()
    rays = ''
    for i in range(12):
        a, b = (i * math.pi / 6 + side * .13 for side in (-1, 1))
        rays += f'M512 560L{num(512 + math.sin(a) * 900)} {num(560 - math.cos(a) * 900)}L{num(512 + math.sin(b) * 900)} {num(560 - math.cos(b) * 900)}Z'
    save('ui/app-icon', (0, 0, 1024, 1024), '<g clip-path="url(#corners)"><rect width="1024" height="1024" fill="url(#ground)"/>' + path(rays, '#fff', opacity=.16)
         + spot('light', 512, 520, 520, 520) + f'<g transform="translate(512 640)scale(2.42)translate(-206 -250)">{body}</g></g>',
         '<clipPath id="corners"><rect width="1024" height="1024" rx="228"/></clipPath>' + defs + radial('ground', (0, '#ffe58a'), (.6, '#ffc23d'), (1, '#ff9d3c'), cx=.5, cy=.5, r=.75) + glow('light', '#fffbe0', .9))


if __name__ == '__main__':
    rewards()
    gauges()
    countdown()
    lights()
    bubble()
    letter_box()
    particles()
    keys()
    signs()
    buttons()
    icon()

"""The plan of each island, in pixels of its page. Outlines run clockwise; cakes and water come from back to front."""
from land import Flavour
from overlay import AIR, BEHIND, GROUND, bob, flutter, spin, sway, there_and_back, twinkle
from shapes import oval, points

LAWN = ('#C4EE9C', '#7CCB72', '#3F9455')
PLANS = {}


def island(name, event=None, **flavour):
    """Pages are numbered in the order in which they stand here. The islands of events come after them."""
    return lambda plan: PLANS.setdefault(name, (Flavour(**flavour), plan, event))


def meadow_flowers(page, colours, tuft='green', count=44):
    page.scatter('flower', count, colour=colours)
    page.scatter('sprinkles', 22)
    page.scatter('tuft', 70, colour=tuft)


def butterfly(page, way, colour, speed):
    page.overlay.travel('butterfly', way, speed, flutter('scale.x', .3, round(20 / speed, 2)), colour=colour)


def balloon(page, way, colour, scale=1.0, speed=16):
    page.overlay.travel('balloon', way, speed, sway(3, 7.3), scale, colour, BEHIND, turns=False)


def crumbs(page, colour, *places):
    """Morsels that float beside the island."""
    for i, (x, y, scale) in enumerate(places):
        page.overlay.move('crumb', x, y, bob(22, round(5.3 + 1.4 * i, 1)), scale, colour)


def mill(page, x, y, scale, seconds):
    page.put('windmill', f'{x} {y}', scale)
    page.overlay.move('sails', x, y - 450 * scale, spin(seconds), scale)


@island('spare', ground=LAWN)
def spare(page):
    page.cake('cake', oval(1000, 1540, 850, 760, 7, .025), 210, rock=440)
    page.scatter('swirl-tree', 10, colour='green lime')
    page.scatter('bush', 8, colour='red')
    meadow_flowers(page, 'white pink', count=24)
    crumbs(page, 'green', (220, 2450, 1.2), (1790, 2400, 1))
    page.overlay.birds('300 700, 1000 480, 1750 680, 1000 860', 90)


@island('bakery-hill', ground=LAWN, icing=('#FFF3F5', '#FFC9D6', '#D9809A'))
def bakery_hill(page):
    foot = page.cake('foot', oval(1040, 1640, 850, 560, 9, .02), 220, rock=500)
    foot.field(oval(1010, 1880, 230, 70, 4, .04), '#DDF3AE')
    page.water('pond', oval(1640, 1660, 140, 78, 3))
    middle = page.cake('middle', oval(1040, 1240, 600, 350, 7, .02), 140, on=foot, ground=('#D8F5A8', '#96D77C', '#4C9C55'))
    page.cake('top', oval(1070, 920, 430, 220, 5, .02), 130, on=middle)
    page.cake('jetty', oval(320, 2340, 230, 140, 3, .03), 100, rock=230)
    page.put('bakery', '1070 900')
    page.put('swirl-tree', '730 900, 1410 900', .9, 'green')
    page.put('cherry-cream', '720 1010, 1270 1080, 1400 1020', .9)
    page.put('cupcake-house', '370 1720', 1, 'pink')
    page.put('cottage', '1660 1950', .9, 'blue')
    page.put('stall', '1010 1900', .9, 'red')
    page.put('puff-tree', '560 1240, 1730 1480, 300 1500', 1, 'pink')
    page.put('fruit-tree', '1520 1300', .95, 'red')
    page.put('sack', '880 1890, 1130 1880', .9)
    page.put('lamp', '830 1830, 1290 1800, 1000 1370')
    page.put('signpost', '500 1990')
    page.put('lily', '1700 1680')
    page.row('fence', '700 2090, 900 2145, 1100 2150, 1400 2095', 66, crowding=.1)
    page.scatter('lolly', 4, colour='red yellow teal')
    page.scatter('swirl-tree', 4, (.7, .9), 'green lime')
    page.scatter('bush', 8, (.7, 1), 'red pink')
    page.scatter('cherry-cream', 5, (.7, .9))
    page.scatter('gumdrop', 10, colour='red yellow plum orange')
    meadow_flowers(page, 'white pink yellow')
    page.overlay.emit('Smoke', 1242, 320)
    page.overlay.emit('Smoke', 1710, 1728, .5)
    page.overlay.travel('duck', '1570 1650, 1630 1630, 1670 1650, 1620 1680', 12, sway(4, 2.3), .8, order=GROUND)
    balloon(page, '330 640, 480 520, 420 800, 240 860', 'red')
    page.overlay.birds('500 1100, 1100 560, 1850 800, 1500 1300', 85)
    butterfly(page, '480 1850, 640 1760, 860 1820, 600 1900', 'yellow', 44)
    crumbs(page, 'green', (1800, 2420, 1.3), (1640, 2680, .8), (130, 1180, .9))


@island('windmill-meadow', ground=('#E4F29A', '#A3D264', '#5F9A3C'), jam='#F2873A', biscuit='wafer', icing=('#FFFFFF', '#FFF3D6', '#D1A873'))
def windmill_meadow(page):
    meadow = page.cake('meadow', '1000 900, 1300 720, 1660 790, 1850 1080, 1760 1390, 1880 1690, 1780 2030, 1430 2200, 1080 2120, '
                       '720 2250, 330 2150, 140 1830, 270 1500, 130 1190, 290 860, 660 770', 210, rock=500)
    meadow.field(points('170 1130, 380 1050, 590 1110, 560 1220, 440 1330, 330 1440, 190 1350'), '#F6D873', '#EBC255')
    meadow.field(points('640 1440, 800 1420, 920 1560, 860 1610, 640 1600, 580 1520'), '#F6D873', '#EBC255')
    meadow.field(oval(1330, 1830, 210, 80, 3), '#C9EC9A')
    page.water('brook', oval(760, 1050, 170, 95, 3), brooks=[('800 1080, 870 1230, 850 1400, 1000 1560, 1040 1740, 1010 1920, 1080 2060, 1080 2126', 84)])
    page.fall(1080, 2118, 680, 76, lands=False)
    page.cake('hill', oval(1390, 880, 380, 210, 3, .04), 130, on=meadow, ground=LAWN)
    mill(page, 1480, 880, 1.05, 19)
    mill(page, 400, 1010, .58, 13)
    page.put('cottage', '1620 1380', 1, 'orange')
    page.put('sack', '1650 970, 1590 1010, 520 1040', .9)
    page.put('sponge-roll', '1420 1440, 330 1800', .9, 'red')
    page.put('sheep', '1230 1820, 620 1890')
    page.put('sheep', '1390 1810, 820 1890, 880 2150', .9, mirrored=True)
    page.put('lily', '680 1050')
    page.put('puff-tree', '1130 860, 600 900', .9, 'lime')
    for y in range(1130, 1400, 46):
        page.row('wheat', f'{220 + y % 92 / 2} {y}, 560 {y}', 42)
    for y in range(1480, 1620, 46):
        page.row('wheat', f'{600 + y % 92 / 2} {y}, 900 {y}', 42)
    page.row('fence', '1170 1880, 1330 1895, 1480 1860', 66, crowding=.1)
    page.row('fence', '1240 2110, 1450 2140, 1680 2040', 66, crowding=.1)
    page.scatter('fruit-tree', 4, (.75, .95), 'red')
    page.scatter('swirl-tree', 4, (.65, .85), 'green')
    page.scatter('bush', 8, (.7, 1), 'yellow white')
    page.scatter('wheat', 24)
    meadow_flowers(page, 'white red blue')
    page.overlay.emit('Smoke', 1675, 1135, .55)
    page.overlay.travel('duck', '740 1030, 820 1010, 860 1050, 790 1080', 13, sway(4, 2.1), .8, order=GROUND)
    page.overlay.birds('250 620, 900 420, 1200 700, 700 900', 80)
    butterfly(page, '1150 1500, 1320 1440, 1440 1520, 1280 1540', 'pink', 41)
    crumbs(page, 'lime', (200, 2450, 1.1), (1830, 2480, .9))


@island('strawberry-terraces', ground=('#FFE0E6', '#FFA9BE', '#D95F84'), sponge='#F7D394', rock='#9A4F48', biscuit='finger-biscuit',
        water=('#FFF0F5', '#FF9FBE', '#DE5F8E'))
def strawberry_terraces(page):
    heart = page.cake('heart', '1000 900, 1250 720, 1580 680, 1840 860, 1900 1240, 1760 1680, 1420 2080, 1000 2370, 580 2080, 240 1680, '
                      '100 1240, 160 860, 420 680, 750 720', 200, rock=380)
    middle = page.cake('middle', '1000 760, 1220 540, 1540 490, 1770 670, 1800 990, 1630 1270, 1310 1410, 1000 1480, 690 1410, 370 1280, '
                       '200 990, 230 670, 460 490, 780 540', 120, on=heart, ground=('#CFF2AC', '#8AD184', '#3F9455'))
    page.water('jam', oval(720, 1240, 135, 74, 3), brooks=[('660 820, 740 900, 760 1060, 730 1220', 66)])
    page.water('jam-pool', oval(660, 860, 80, 40))
    page.cake('beds', oval(530, 600, 290, 170, 3, .03), 90, on=middle)
    page.water('spring', oval(620, 660, 84, 44), brooks=[('630 670, 655 710, 660 756', 60)])
    page.fall(660, 750, 100, 54)
    page.cake('summit', oval(1440, 680, 330, 205, 3, .03), 110, on=middle)
    page.put('strawberry-house', '1450 680')
    page.put('strawberry', '400 620', 1.9)
    page.put('strawberry', '520 560, 1690 760', 1.2)
    page.put('dollop', '670 570, 1200 740')
    page.put('jam-jar', '1110 1170, 1210 1140', .9, 'red')
    page.put('stall', '1350 1110', .85, 'pink')
    page.put('cupcake-house', '1720 1500', .8, 'red')
    page.put('puff-tree', '1010 900, 300 900', .9, 'pink')
    for way in ('480 1810, 650 1860, 860 1840', '1020 2060, 1200 2070, 1340 2040', '370 690, 450 712, 530 716', '620 1345, 740 1380, 880 1405',
                '1050 1000, 1120 1020, 1200 1010', '1460 1550, 1540 1510, 1600 1470'):
        page.bed('strawberry-plant', way, 72)
    page.scatter('strawberry', 8, (.8, 1.2))
    page.scatter('swirl-tree', 4, (.65, .85), 'green pink')
    page.scatter('strawberry-plant', 7)
    page.scatter('dollop', 9, (.6, .9))
    meadow_flowers(page, 'white', 'red', 36)
    page.overlay.emit('Smoke', 1598, 170, .6, color='#FFE0E6')
    page.overlay.emit('Petals', 1000, 900)
    butterfly(page, '640 1850, 900 1780, 1180 1820, 880 1880', 'white', 47)
    butterfly(page, '1100 1000, 1260 940, 1300 1160, 1120 1200', 'yellow', 39)
    balloon(page, '230 2250, 330 2400, 240 2600, 150 2420', 'pink', .9)
    crumbs(page, 'pink', (1700, 2330, 1.3), (1520, 2640, .8))


@island('lemon-lighthouse', ground=('#FFFBDA', '#FCE896', '#D9AE3A'), sponge='#F6D58A', jam='#3FB9B2', rock='#A8703C', road='#FFFFFF',
        icing=('#FFFFFF', '#F2FBF6', '#9CC4B8'), water=('#E0FFF8', '#6FDCD8', '#2A9FA8'))
def lemon_lighthouse(page):
    page.cake('stepping-stone', oval(1400, 650, 165, 110, 3, .03), 80, rock=170)
    wedge = page.cake('wedge', '1120 570, 1150 740, 950 920, 860 1200, 960 1490, 1300 1660, 1680 1630, 1880 1760, 1760 2060, 1360 2270, '
                      '850 2290, 390 2080, 140 1660, 120 1150, 330 740, 740 520', 200, rock=440)
    wedge.field(oval(1040, 1840, 400, 170, 5, .04), '#FFFDEB')
    wedge.field(points('140 1300, 300 1310, 560 1280, 760 1220, 830 1330, 560 1370, 300 1380, 160 1480'), '#CBE88E')
    wedge.field(points('180 1560, 330 1600, 520 1590, 480 1680, 280 1740'), '#CBE88E')
    page.water('lagoon', '860 1790, 1030 1740, 1260 1790, 1300 1880, 1120 1960, 880 1950, 760 1880')
    page.cake('dune', '760 510, 1040 540, 1080 680, 900 810, 640 880, 440 820, 480 630', 90, on=wedge, ground=('#E6F7A8', '#B0DA6C', '#5F9A3C'))
    page.cake('rock', oval(1580, 1080, 320, 200, 5, .03), 140, rock=210, ground=('#E6F7A8', '#B0DA6C', '#5F9A3C'))
    page.put('lighthouse', '1690 1020')
    page.put('fruit-tree', '760 610, 550 660', .85, 'yellow')
    page.put('beach-hut', '1000 1640, 1140 1700, 1290 1740', .9, 'teal red blue')
    page.put('parasol', '1390 1850', .8, 'red teal')
    page.put('palm', '250 1020, 790 1130')
    page.put('lemon', '490 1340')
    page.put('sandcastle', '1500 1790', .8)
    page.put('towel', '1350 1910, 690 1870', .9, 'red blue')
    page.scatter('palm', 3, (.7, .9))
    page.scatter('fruit-tree', 3, (.7, .85), 'yellow')
    page.scatter('lemon-slice', 7, (.6, .9))
    page.scatter('lemon', 4, (.55, .75))
    page.scatter('dollop', 10, (.6, .9))
    page.scatter('gumdrop', 8, colour='teal lime')
    meadow_flowers(page, 'white teal', 'yellow', 22)
    page.overlay.move('beam', 1690, 404, there_and_back('scale.x', -1, 1, 11), 2.1, order=AIR, on_thumbnail=False)
    page.overlay.move('glow', 1690, 404, twinkle(.3, 5.5), 1.6, on_thumbnail=False)
    page.overlay.travel('boat', '900 1860, 1040 1820, 1190 1850, 1050 1900', 15, sway(4, 3.7), .7, 'yellow', GROUND)
    page.overlay.emit('Glints', 1030, 1850, boxSize=[3.6, 1.2])
    page.overlay.birds('1080 1200, 1400 860, 1900 1250, 1450 1520', 85)
    crumbs(page, 'yellow', (1130, 1330, .8), (200, 2400, 1.2), (1820, 2500, .9))


@island('pistachio-woods', ground=('#B4E596', '#5FB676', '#2A7A50'), sponge='#B9794A', cream='#E6F5C0', jam='#6DBB5A', rock='#6E4430',
        icing=('#F6FFE2', '#D9F0AE', '#86AC5A'), biscuit='chip-biscuit')
def pistachio_woods(page):
    page.cake('high-wood', oval(1130, 800, 720, 340, 5, .05, 1), 160, rock=400)
    page.cake('glade', oval(580, 1570, 490, 320, 4, .05), 160, rock=480)
    page.cake('low-wood', oval(1360, 2070, 540, 340, 5, .045, 2), 170, rock=380)
    page.put('tree-house', '1400 790', 1.1)
    page.put('mushroom-house', '1790 880', .75, 'red')
    page.put('fir', '540 700, 660 620, 780 580, 1720 720, 220 1450, 1790 2020', 1, 'pine green')
    page.put('swirl-tree', '930 570, 1060 620, 1650 1010, 320 1380, 590 1330, 1400 1830, 1260 1830', .95, 'lime green')
    page.put('sponge-roll', '1420 2120', .8, 'green')
    page.scatter('fir', 12, (.6, .95), 'pine green', crowding=.32)
    page.scatter('swirl-tree', 12, (.55, .8), 'lime green', crowding=.32)
    page.scatter('pistachio', 10, (.6, .9), crowding=.4)
    page.scatter('mushroom', 16, (.5, .9), 'red orange', crowding=.4)
    page.scatter('bush', 8, (.6, .8), 'red', crowding=.4)
    meadow_flowers(page, 'white yellow', 'pine', 26)
    page.overlay.emit('Smoke', 1458, 270, .55)
    page.overlay.emit('Fireflies', 580, 1500, boxSize=[8, 5])
    page.overlay.emit('Petals', 1300, 700, color='#B5E07A', otherColor='#5FB676')
    page.overlay.birds('1150 1400, 1500 1250, 1850 1450, 1500 1650', 70, 2, 'sky')
    butterfly(page, '1180 2080, 1350 2050, 1520 2080, 1340 2140', 'orange', 43)
    balloon(page, '280 2350, 480 2450, 380 2680, 200 2560', 'lime', .9)
    crumbs(page, 'green', (1720, 1480, 1.5), (200, 950, 1.1), (700, 2560, .8))


@island('apricot-harbour', ground=('#FFE6BE', '#FBB878', '#D17A35'), jam='#F2873A', sponge='#EDC48A', rock='#96583E', road='#FFFFFF', biscuit='wafer',
        water=('#DDF8FF', '#62C6E8', '#2C8CBE'))
def apricot_harbour(page):
    quay = page.cake('quay', '1000 730, 1500 710, 1830 900, 1900 1400, 1870 1950, 1640 2250, 1340 2220, 1200 2060, 1000 2030, 800 2060, '
                     '660 2220, 360 2250, 130 1950, 100 1400, 170 900, 500 710', 200, rock=480)
    quay.field(points('120 1560, 330 1570, 500 1660, 450 1820, 200 1900, 110 1800'), '#BFE084')
    quay.field(points('1640 900, 1860 920, 1900 1260, 1780 1260, 1640 1080'), '#BFE084')
    quay.field(points('140 900, 330 880, 380 1040, 200 1110, 110 1100'), '#BFE084')
    page.water('bay', '1000 1370, 1280 1400, 1400 1580, 1330 1770, 1000 1850, 680 1780, 570 1600, 700 1410', brooks=[('1000 1780, 1000 1900, 1000 2040', 270)])
    page.fall(1000, 2030, 740, 262, lands=False)
    page.cake('town', '1000 590, 1450 590, 1680 760, 1540 970, 1000 1040, 470 980, 320 770, 550 590', 110, on=quay, ground=('#E4F29A', '#A9D46C', '#5F9A3C'))
    page.put('bell-tower', '1440 880')
    page.put('town-house', '520 780, 690 750, 860 770, 1030 750, 1200 770', 1, 'teal orange pink yellow sky')
    page.put('pier', '820 1350, 1180 1350')
    page.put('cottage', '330 1740', 1, 'orange')
    page.put('stall', '1690 1170', .9, 'orange')
    page.put('crate', '1440 1420, 520 1800, 600 1860', .9, 'orange')
    page.put('barrel', '1500 1830, 1560 1860', .9)
    page.put('lamp', '790 1170, 1090 1170, 1360 1160', .85)
    page.put('crane', '1400 1790', .9)
    page.scatter('fruit-tree', 8, (.7, .9), 'orange')
    page.scatter('round-fruit', 8, (.6, 1), 'orange')
    page.scatter('bush', 6, (.6, .9), 'orange')
    page.scatter('barrel', 3)
    page.scatter('cobbles', 46, within='0 1000, 2000 2300')
    page.scatter('flower', 26, colour='white teal pink')
    page.scatter('tuft', 24, colour='green', within='0 500, 2000 1000')
    page.overlay.move('bell', 1440, 392, sway(13, 3.1))
    page.overlay.move('flag', 1442, 138, flutter('scale.x', .72, 1.9), colour='teal')
    page.overlay.move('boat', 710, 1560, sway(4, 4.3), .8, 'red')
    page.overlay.move('boat', 1070, 1480, sway(5, 3.4), .65, 'teal')
    page.overlay.travel('boat', '830 1690, 1000 1630, 1190 1690, 1000 1760', 17, sway(3, 3.9), 1, 'orange', GROUND + 1)
    page.overlay.emit('Glints', 990, 1620, boxSize=[6, 2.6])
    page.overlay.birds('500 1450, 1000 1150, 1600 1400, 1050 1750', 90)
    crumbs(page, 'orange', (150, 2560, 1), (1860, 2600, .8))


@island('blueberry-falls', ground=('#E9F0FF', '#A9BFF7', '#5F78CF'), jam='#4F5FD0', sponge='#EBCB98', rock='#62568F',
        icing=('#FFFFFF', '#EEF3FF', '#93A3D9'), water=('#E3F6FF', '#6DB8F7', '#3470CF'), biscuit='finger-biscuit')
def blueberry_falls(page):
    mint = ('#D2F5DC', '#8CD6B4', '#3F9480')
    page.cake('upper-stone', oval(260, 780, 165, 112, 3, .03), 80, rock=150, ground=mint)
    page.cake('basin', oval(1765, 740, 175, 110, 3, .03), 80, rock=190, ground=mint)
    page.water('basin-pool', oval(1765, 740, 96, 46), brooks=[('1775 750, 1790 800, 1795 852', 70)])
    page.fall(1795, 845, 340, 62, lands=False)
    foot = page.cake('foot', '1000 1300, 1600 1380, 1870 1720, 1830 2060, 1480 2300, 1000 2380, 500 2310, 190 2060, 120 1750, 400 1400', 180, rock=380)
    page.water('lower-pool', oval(1000, 2010, 260, 105, 3, .04), brooks=[('1000 2050, 980 2200, 1000 2386', 130)])
    page.fall(1000, 2378, 490, 122, lands=False)
    middle = page.cake('ledge', '1000 1000, 1500 1060, 1720 1330, 1580 1600, 1280 1710, 1000 1730, 700 1710, 400 1590, 330 1330, 520 1080', 200, on=foot, ground=mint)
    page.water('upper-pool', oval(1010, 1460, 200, 72, 3, .03), brooks=[('1000 1480, 1000 1600, 1000 1736', 130)])
    page.fall(1000, 1728, 240, 122)
    page.cake('summit', '1000 690, 1380 700, 1560 900, 1400 1150, 1010 1220, 660 1190, 490 960, 620 730', 190, on=middle)
    page.water('spring', oval(1010, 950, 140, 60), brooks=[('1010 960, 1010 1100, 1010 1226', 104)])
    page.fall(1010, 1218, 220, 96)
    page.cake('lower-stone', oval(220, 1140, 160, 110, 3, .03), 80, rock=170, ground=mint)
    page.put('rainbow', '1010 600', 1.05)
    page.put('muffin-mountain', '1010 890', .95)
    page.put('cottage', '1380 2050', .7, 'blue')
    page.put('fir', '1620 1330, 1760 1700, 560 1960, 680 2010', .85, 'teal blue')
    page.put('lily', '850 2030, 1140 2020')
    page.scatter('fir', 9, (.55, .85), 'teal blue pine', crowding=.4)
    page.scatter('bush', 8, (.6, .9), 'blue')
    page.scatter('blueberry', 18, (.55, 1.05))
    page.scatter('dollop', 6, (.6, .9))
    meadow_flowers(page, 'white pink', 'blue', 26)
    page.overlay.emit('Glints', 1000, 2020, boxSize=[4, 1.2])
    page.overlay.birds('1450 1100, 1700 700, 1920 1000, 1750 1350', 72)
    balloon(page, '330 330, 520 260, 560 440, 360 480', 'blue', .8)
    crumbs(page, 'sky', (1820, 2520, 1.1), (230, 2560, .9))


@island('plum-observatory', ground=('#A98BE0', '#6A4DB0', '#3A2878'), jam='#C2479B', sponge='#B98AA0', cream='#F3D9EE', rock='#54386E',
        icing=('#FBEBFF', '#E0C2F5', '#8A5FBF'), road='#F3E2FF', biscuit='chip-biscuit')
def plum_observatory(page):
    rose = ('#E3A8E0', '#A96BC4', '#5E3690')
    page.cake('jetty', oval(330, 790, 220, 135, 3, .03), 90, rock=170, ground=rose)
    star = page.cake('star', '1000 620, 1170 740, 1350 1020, 1720 1080, 1900 1240, 1790 1460, 1590 1680, 1680 2040, 1600 2270, 1340 2220, 1000 2060, '
                     '660 2220, 400 2260, 320 2040, 410 1680, 210 1460, 100 1240, 280 1080, 650 1020, 830 740', 190, rock=500)
    page.cake('terrace', oval(1000, 1180, 370, 235, 5, .02), 130, on=star, ground=rose)
    page.cake('lookout', oval(1815, 1810, 155, 108, 3, .03), 80, rock=190, ground=rose)
    page.put('observatory', '990 1150', 1.1)
    page.put('lantern', '690 1620, 1170 1560, 910 1790, 1470 1860, 490 1220, 1540 1240, 430 1960, 1270 1250', .9)
    page.put('spyglass', '1830 1270, 400 1520', .85)
    page.put('cupcake-house', '1430 1230', .62, 'plum')
    page.scatter('puff-tree', 6, (.6, .85), 'plum pink')
    page.scatter('crystal', 12, (.55, 1), 'pink teal lilac')
    page.scatter('round-fruit', 7, (.55, .85), 'plum')
    page.scatter('mushroom', 6, (.5, .7), 'teal')
    meadow_flowers(page, 'yellow lilac', 'night', 26)
    page.overlay.add('Dusk', 1000 + 1500j, template='map/scenery/effects/Dusk')
    page.overlay.move('moon', 1640, 420, sway(5, 12.7), order=BEHIND)
    stars = ((240, 330, .7), (640, 440, .5), (900, 210, .8), (1280, 260, .45), (1850, 820, .6), (120, 1750, .55), (200, 2550, .7), (1830, 2560, .6))
    for i, (x, y, scale) in enumerate(stars):
        page.overlay.move('star', x, y, twinkle(.3, round(2.9 + .7 * i, 1)), scale, order=BEHIND)
    page.overlay.emit('Fireflies', 1000, 1650, boxSize=[14, 9])
    page.overlay.emit('Glints', 1000, 1300, boxSize=[26, 28], rate=9, lifetime=[2, 4])
    crumbs(page, 'plum', (1600, 880, 1), (170, 2200, .9))


@island('island-stroll', event='island-stroll', ground=('#DDF8EC', '#92DEC4', '#3F9C86'), sponge='#F9D2A4', cream='#FFF1F5', jam='#FF7F92', rock='#A0604A',
        icing=('#FFFFFF', '#FFE3EE', '#E59AB8'), water=('#E0FBFF', '#7FDDE6', '#35A0B8'), road='#FFFFFF', biscuit='finger-biscuit')
def island_stroll(page):
    rose = ('#FFE6EE', '#FFB4CB', '#D96C93')
    page.cake('left-stone', oval(170, 1000, 190, 122, 3, .03), 90, rock=210, ground=rose)
    page.cake('right-stone', oval(1830, 1080, 190, 122, 3, .03), 90, rock=230, ground=rose)
    page.cake('far-stone', oval(1650, 590, 130, 84, 3, .03), 70, rock=130, ground=rose)
    garden = page.cake('garden', oval(1000, 1050, 570, 400, 7, .022), 150, rock=380)
    garden.field(oval(1180, 1010, 150, 62, 4, .04), '#C9F0DC')
    page.water('pond', oval(800, 1030, 165, 84, 3, .04))
    page.cake('terrace', oval(1000, 690, 345, 190, 5, .022), 120, on=garden, ground=rose)
    page.put('cupcake-house', '830 640', .9, 'pink')
    page.put('parasol', '560 960', .8, 'pink')
    page.put('stall', '1400 1010', .8, 'teal')
    page.put('signpost', '470 1180')
    page.put('lamp', '880 1180, 1170 1190, 1130 830', .85)
    page.put('lily', '740 1050, 870 1010')
    page.put('puff-tree', '1190 640, 620 850, 1450 900', 1, 'pink')
    page.put('beach-hut', '180 1000', .9, 'teal')
    page.put('puff-tree', '1850 1080', .9, 'pink')
    page.put('swirl-tree', '1640 590', .7, 'teal')
    page.put('gumdrop', '640 1352, 800 1402, 1010 1424, 1230 1388, 1440 1235', 1.1, 'pink yellow teal')
    page.scatter('lolly', 5, (.8, 1), 'pink teal yellow')
    page.scatter('swirl-tree', 5, (.6, .8), 'teal lime')
    page.scatter('bush', 8, (.6, .9), 'pink white')
    page.scatter('gumdrop', 10, (.8, 1.1), 'pink yellow teal')
    page.scatter('dollop', 5, (.6, .8))
    meadow_flowers(page, 'white pink yellow', 'teal', 30)
    page.overlay.emit('Smoke', 905, 350, .5, color='#FFE0E6')
    page.overlay.emit('Petals', 1000, 700)
    page.overlay.travel('duck', '730 1010, 800 1000, 860 1030, 790 1060', 11, sway(4, 2.3), .75, order=GROUND)
    page.overlay.birds('300 300, 1000 160, 1700 420, 1000 460', 80)
    butterfly(page, '620 1230, 820 1160, 1080 1190, 840 1230', 'yellow', 42)
    balloon(page, '330 420, 520 330, 560 520, 380 560', 'pink', .9)
    balloon(page, '1500 1700, 1640 1610, 1620 1790, 1480 1830', 'blue', .8)
    crumbs(page, 'pink', (520, 1800, 1), (1420, 200, .8), (1640, 1560, .7))

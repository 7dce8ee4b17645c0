"""What an island is made of: cakes that float or stand on each other, and the water on them."""
import math
from dataclasses import dataclass

from shapes import Curve, at, blend, line, polygon, spread, through

WHITE, INK = '#FFFFFF', '#3A1F2B'


@dataclass
class Flavour:
    """The colours of an island. Triples go from light to shade."""
    ground: tuple
    icing: tuple = ('#FFFFFF', '#FFE9E4', '#D9A08F')
    sponge: str = '#F0C07C'
    cream: str = '#FFF4DC'
    jam: str = '#E8435A'
    rock: str = '#8F5636'
    water: tuple = ('#D5F6FF', '#7FD4F0', '#3F9FD0')
    road: str = '#FFF6E5'
    biscuit: str = 'butter-biscuit'


class Cake:
    """A slab with a wall of sponge and icing at its rim. It floats on so much rock, or stands on another cake."""

    def __init__(self, page, name, corners, height, rock=0, on=None, ground=None):
        self.page, self.name, self.height, self.rock = page, name, height, rock
        self.below, self.base = on, on.base if on else self
        self.flavour, self.ground = page.flavour, ground or page.flavour.ground
        self.edge = Curve(corners, closed=True)
        # The outline runs clockwise, so the viewer sees the walls along which it runs to the left.
        fronts = [front for front in self.edge.stretches(lambda distance: self.edge.way(distance).real < 0) if front[1] - front[0] > 60]
        self.fronts = sorted(fronts, key=lambda front: self.edge.point(sum(front) / 2).imag)
        self.left, self.right = (pick(point.real for point in self.edge.coarse) for pick in (min, max))
        self.patches = []

    def field(self, corners, colour, furrow=None):
        """A piece of ground in another colour, which may be ploughed."""
        name, edge = f'{self.name}-field-{len(self.patches)}', Curve(corners, closed=True)
        self.patches.append(f'<path id="{name}" d="{edge.path()}" fill="{colour}" stroke="{blend(colour, WHITE, .55)}" stroke-width="9"/>')
        if furrow:
            rows = spread(*(pick(point.imag for point in edge.coarse) for pick in (min, max)), 30)
            self.patches.append(f'<clipPath id="{name}-inside"><use href="#{name}"/></clipPath><path clip-path="url(#{name}-inside)" '
                                f'd="{"".join(f"M0 {y:.0f}h2000" for y in rows)}" stroke="{furrow}" stroke-width="11"/>')

    def surface(self, point):
        if self.edge.encloses(point):
            return 'ground'
        return 'wall' if any(self.edge.encloses(point - 1j * depth) for depth in spread(0, self.height, 40)[1:]) else None

    def along(self, start, end, depth=0.0, gap=45):
        return [self.edge.point(distance) + 1j * depth for distance in spread(start, end, gap)]

    def draw(self, random):
        self.page.define(f'<path id="{self.name}-top" d="{self.edge.path()}"/>')
        self.page.define(f'<clipPath id="{self.name}-inside"><use href="#{self.name}-top"/></clipPath>')
        if self.below:
            yield (f'<g clip-path="url(#{self.below.name}-inside)" fill="{self.below.ground[2]}" fill-opacity=".3">'
                   f'<use href="#{self.name}-top" x="46" y="{self.height + 26}"/><use href="#{self.name}-top" x="14" y="{self.height + 12}"/></g>')
        for front in self.fronts if self.rock else ():
            yield from self.draw_rock(*front, random)
        for number, front in enumerate(self.fronts):
            yield from self.draw_wall(f'{self.name}-wall-{number}', *front, random)
            yield from self.draw_drips(*front, random)
            if self.below:
                yield from self.draw_pearls(*front)
        yield from self.draw_top(random)

    def draw_rock(self, start, end, random):
        """Three rows of crags: few long ones behind, many short ones in front."""
        width = self.edge.point(start).real - self.edge.point(end).real
        depth = self.rock * min(1, 1.15 * width / (self.right - self.left))
        rim = self.along(start, end, self.height - 14, 6)
        under = lambda share: min(rim, key=lambda point: abs(point.real - rim[-1].real - share * width))
        for inset, size, length, dark in ((.08, .3, 1, .34), (.025, .19, .6, .16), (.008, .105, .27, 0)):
            marks = spread(inset, 1 - inset, max(size, size * 800 / width))
            crags = sorted(zip(marks, marks[1:]), key=lambda crag: -abs(sum(crag) - 1))
            for a, b in crags:
                middle, overlap = (a + b) / 2, (b - a) * .3
                drop = depth * length * (1.05 - 1.5 * (middle - .5) ** 2) * random.uniform(.78, 1.05)
                top = [under(share) for share in spread(max(a - overlap, inset), min(b + overlap, 1 - inset), (b - a) / 4)]
                tip = under(middle) + complex((.5 - middle) * drop * .5, drop)
                yield from self.draw_crag(top, tip, blend(self.flavour.rock, INK, dark), random)

    def draw_crag(self, top, tip, colour, random):
        def side(start, bulge):
            ledge = start + (tip - start) * random.uniform(.36, .5)
            lower = start + (tip - start) * random.uniform(.72, .8)
            return [start, ledge + bulge * 1.3, ledge + bulge * .3 + 10j, lower + bulge, tip + bulge * .5 - 4j]
        bulge = (top[-1].real - top[0].real) * .085
        left, right = side(top[0], -bulge), side(top[-1], bulge)
        ridge, split = side(top[len(top) * 3 // 5], bulge * .4), side(top[len(top) // 4], -bulge * .5)
        outline = polygon(left + [tip + 8j] + right[::-1] + top[-2:0:-1])
        yield f'<path d="{outline}" fill="{colour}" stroke="{blend(colour, INK, .55)}" stroke-width="7"/>'
        yield f'<path d="{polygon(ridge + right[::-1])}" fill="{blend(colour, INK, .26)}"/>'
        yield f'<path d="{polygon([point + 6 for point in left[:4]] + split[2::-1])}" fill="{blend(colour, "#FFD9A8", .2)}"/>'
        if abs(tip - ridge[0]) > 170:
            yield self.page.use('nut', ridge[0] + (tip - ridge[0]) * random.uniform(.55, .7) - bulge, random.uniform(.6, 1.1), turn=random.uniform(-50, 50))

    def draw_wall(self, name, start, end, random):
        flavour, height = self.flavour, self.height
        top, foot = self.along(start, end), self.along(end, start, height)
        self.page.define(f'<path id="{name}" d="{line(top)}L{at(foot[0])}{through(foot)}Z"/>')
        self.page.define(f'<clipPath id="{name}-inside"><use href="#{name}"/></clipPath>')
        self.page.define(self.light(name, start, end))
        layers = ((.9, flavour.sponge), (.76, flavour.cream), (.67, flavour.jam), (.6, flavour.cream), (.53, blend(flavour.sponge, WHITE, .14)))
        yield f'<use href="#{name}" fill="{blend(flavour.sponge, flavour.rock, .4)}"/>'
        yield (f'<g clip-path="url(#{name}-inside)">' +
               ''.join(f'<use href="#{name}" y="{(share - 1) * height:.0f}" fill="{colour}"/>' for share, colour in layers) + '</g>')
        pores = [self.edge.point(random.uniform(start + 30, end - 30)) + 1j * height * random.choice((.34, .42, .47, .81, .86))
                 for _ in range(int((end - start) * height / 4200))]
        yield (f'<path d="{"".join(f"M{at(pore)}h{random.randint(1, 7)}" for pore in pores)}" '
               f'stroke="{blend(flavour.sponge, flavour.rock, .5)}" stroke-width="7"/>')
        yield f'<use href="#{name}" fill="url(#{name}-light)" stroke="{blend(flavour.rock, INK, .25)}" stroke-width="6"/>'

    def light(self, name, start, end):
        """A wall is bright where it faces left, and in the shade where it faces right."""
        left, right = self.edge.point(end).real, self.edge.point(start).real
        stops = ''
        for distance in spread(end, start, 110):
            shade = self.edge.way(distance).imag + .25
            stops += (f'<stop offset="{(self.edge.point(distance).real - left) / (right - left):.2f}" '
                      f'stop-color="{INK if shade > 0 else "#FFF6D8"}" stop-opacity="{abs(shade) * .3:.2f}"/>')
        return f'<linearGradient id="{name}-light">{stops}</linearGradient>'

    def draw_drips(self, start, end, random):
        light, middle, dark = self.flavour.icing
        hem = min(30, self.height * .2)
        below = lambda distance, depth: at(self.edge.point(distance) + 1j * depth)
        data, gleams, here, long = f'M{below(start, 0)}L{below(start, hem)}', '', start, False
        while here < end:
            width = random.uniform(62, 104)
            width, long = (width if here + width < end - 45 else end - here), not long
            steep = abs(self.edge.way(here + width / 2).real)
            drop = hem + self.height * (random.uniform(.24, .52) if long else random.uniform(.08, .2)) * (.35 + .65 * steep)
            data += (f'C{below(here + width * .36, hem)} {below(here + width * .02, drop)} {below(here + width / 2, drop)}'
                     f'C{below(here + width * .98, drop)} {below(here + width * .64, hem)} {below(here + width, hem)}')
            if long and steep > .7 and drop > 70:
                gleams += f'M{below(here + width * .6, drop - 20)}v-14'
            here += width
        data += f'L{below(end, 0)}{through(self.along(end, start, -3))}Z'
        yield f'<path d="{data}" transform="translate(0 9)" fill="{INK}" fill-opacity=".18"/>'
        yield f'<path d="{data}" fill="{middle}" stroke="{dark}" stroke-width="5"/>'
        if gleams:
            yield f'<path d="{gleams}" stroke="{light}" stroke-width="8"/>'

    def draw_pearls(self, start, end):
        """Piped along the foot of a wall, as far as it stands on the cake below."""
        light, middle, dark = self.flavour.icing
        feet = [foot for foot in self.along(start, end, self.height, 27) if self.below.edge.encloses(foot + 14j)]
        data = ''.join(f'M{at(foot)}h.1' for foot in feet)
        for colour, width, offset in ((dark, 30, 0), (middle, 23, 0), (light, 12, -3)):
            yield f'<path d="{data}" transform="translate({offset} {offset})" stroke="{colour}" stroke-width="{width}"/>'

    def draw_top(self, random):
        (light, middle, dark), icing, name = self.ground, self.flavour.icing, self.name
        inner = lambda distance, inset: self.edge.point(distance) + self.edge.way(distance) * 1j * inset
        lawn = Curve([inner(distance, 24 + 12 * (i % 2)) for i, distance in enumerate(spread(0, self.edge.length, 85)[:-1])], closed=True)
        self.page.define(f'<path id="{name}-lawn" d="{lawn.path()}"/>')
        self.page.define(f'<clipPath id="{name}-lawn-inside"><use href="#{name}-lawn"/></clipPath>')
        self.page.define(f'<linearGradient id="{name}-ground" x2=".7" y2="1"><stop stop-color="{light}"/><stop offset="1" stop-color="{middle}"/></linearGradient>')
        yield f'<use href="#{name}-top" fill="{icing[0]}" stroke="{icing[2]}" stroke-width="5"/>'
        for start, end in self.fronts:
            yield f'<path d="{line(self.along(start + 30, end - 30, 2))}" stroke="{blend(icing[0], icing[1], .5)}" stroke-width="12"/>'
        yield f'<use href="#{name}-lawn" y="6" fill="{blend(middle, dark, .6)}"/>'
        yield f'<use href="#{name}-lawn" fill="url(#{name}-ground)" stroke="{blend(middle, dark, .5)}" stroke-width="4"/>'
        yield f'<g clip-path="url(#{name}-lawn-inside)">'
        for i in range(int(self.edge.length / 130)):
            spot, size = inner(random.uniform(0, self.edge.length), random.uniform(40, self.edge.length / 11)), random.uniform(50, 130)
            yield (f'  <ellipse cx="{spot.real:.0f}" cy="{spot.imag:.0f}" rx="{size:.0f}" ry="{size * .42:.0f}" '
                   f'fill="{(WHITE, dark)[i % 2]}" fill-opacity="{(.13, .08)[i % 2]}"/>')
        yield from (f'  {patch}' for patch in self.patches)
        yield '</g>'


class Water:
    """Ponds, and the brooks that join them, each as (corners, width)."""

    def __init__(self, page, name, ponds, brooks):
        self.page, self.name, self.base = page, name, None
        self.ponds = [Curve(corners, closed=True) for corners in ponds]
        self.brooks = [(Curve(corners), width) for corners, width in brooks]

    def surface(self, point):
        wet = (any(pond.encloses(point) or pond.distance_to(point) < 14 for pond in self.ponds) or
               any(brook.distance_to(point) < width / 2 + 14 for brook, width in self.brooks))
        return 'water' if wet else None

    def draw(self, random):
        (light, middle, dark), icing = self.page.flavour.water, self.page.flavour.icing
        for colour, wider, down in ((icing[2], 38, 0), (icing[0], 29, 0), (dark, 4, 0), (middle, -10, 6), (blend(middle, light, .3), -52, 9)):
            yield f'<g transform="translate(0 {down})" stroke="{colour}" stroke-linecap="butt">'
            for pond in self.ponds:
                inner = pond if wider > 0 else Curve([pond.point(d) - pond.way(d) * .5j * wider for d in spread(0, pond.length, 90)[:-1]], closed=True)
                yield f'  <path d="{inner.path()}" fill="{colour}" stroke-width="{max(wider, 0)}"/>'
            yield from (f'  <path d="{brook.path()}" stroke-width="{max(width + wider, 0)}"/>' for brook, width in self.brooks)
            yield '</g>'
        ripples = [brook.point(distance) + random.uniform(-.2, .2) * width for brook, width in self.brooks for distance in spread(30, brook.length - 30, 75)]
        for pond in self.ponds:
            middle_point = sum(pond.coarse) / len(pond.coarse)
            ripples += [middle_point + (pond.point(distance) - middle_point) * random.uniform(.3, .75) for distance in spread(0, pond.length, 130)[:-1]]
        yield f'<path d="{"".join(f"M{at(ripple - 18)}q9 8 18 0q9 8 18 0" for ripple in ripples)}" stroke="{light}" stroke-width="5"/>'


class Fall:
    """Water that falls over an edge: into a pond, or down into the sky, where it becomes a cloud."""

    def __init__(self, page, name, top, length, width, lands):
        self.page, self.name, self.top, self.length, self.width, self.lands, self.base = page, name, top, length, width, lands, None

    def surface(self, point):
        offset = point - self.top
        return 'water' if abs(offset.real) < self.width / 2 + 20 and 0 < offset.imag < self.length else None

    def draw(self, random):
        (light, middle, dark), half, length = self.page.flavour.water, self.width / 2, self.length
        stops = zip((0, 36 / length, 110 / length if length > 220 else .5, 1), (middle, light, middle, blend(middle, light, .6)))
        self.page.define(f'<linearGradient id="{self.name}-water" x2="0" y2="1">' +
                         ''.join(f'<stop offset="{offset:.2f}" stop-color="{colour}"/>' for offset, colour in stops) + '</linearGradient>')
        sides = [f'M{at(self.top + side * half)}q{side * 9} 16 {side * 9} 56V{self.top.imag + length:.0f}' for side in (-1, 1)]
        yield f'<path d="{sides[0]}h{self.width + 18}V{self.top.imag + 56:.0f}q0 -40 -9 -56Z" fill="url(#{self.name}-water)"/>'
        yield f'<path d="{"".join(sides)}" stroke="{dark}" stroke-width="5"/>'
        streaks = ''.join(f'M{at(self.top + complex(x, random.uniform(.12, .4) * length))}v{random.uniform(.15, .4) * length:.0f}'
                          for x in spread(14 - half, half - 14, 22))
        yield f'<path d="{streaks}" stroke="{WHITE}" stroke-opacity=".55" stroke-width="6"/>'
        if not self.lands:
            yield self.page.use('cloud', self.top + 1j * length, .45 + self.width / 300)
        for x in spread(-half, half, 46) if self.lands else ():
            yield self.page.use('foam', self.top + complex(x, length + 8 + 8 * math.cos(x / half * 1.5)), random.uniform(.8, 1.15))

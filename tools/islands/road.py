"""The road of a page: its picture, and the places of pad, buttons and dots, all from the page's route."""
import json

from land import INK
from shapes import Curve, at, blend, line, spread

WIDTH = 104
# No dot is nearer to the middle of a button or of the pad; a button has at most ten dots before it.
BUTTON_ROOM, PAD_ROOM, DOT_GAP, MOST_DOTS = 98, 125, 58, 10


class Road:
    def __init__(self, page, route_file):
        route = json.loads(route_file.read_text())
        places = {point['Index']: complex(*point['Position']) for point in route['SplinePoints']}
        self.page = page
        self.types = [anchor['AnchorType'] for anchor in route['SplineAnchorsDatas']]
        self.anchors = [places[anchor['Index']] for anchor in route['SplineAnchorsDatas']]
        if self.types[0] != 'LandingPad' or self.types[-1] != 'Button':
            raise ValueError(f'{route_file} has to lead from a LandingPad to a Button')
        self.curve = Curve(self.anchors, reach=.5)
        self.pad = self.anchors[0]
        self.buttons = [anchor for anchor, kind in zip(self.anchors, self.types) if kind == 'Button']

    def dots(self):
        """(id, point, is seen) of each. Those from an InvisibleDot to the next anchor are not seen."""
        marks = list(zip(self.curve.anchor_distances, self.types))
        stops = [distance for distance, kind in marks if kind in ('LandingPad', 'Button')]
        for group, (start, end) in enumerate(zip(stops, stops[1:])):
            start, end = start + (BUTTON_ROOM if group else PAD_ROOM), end - BUTTON_ROOM
            distances = spread(start, end, max(DOT_GAP, (end - start) / (MOST_DOTS - 1))) if end - start > 36 else [(start + end) / 2]
            for number, distance in enumerate(distances):
                kind = [kind for mark, kind in marks if mark <= distance][-1]
                yield group * MOST_DOTS + number, self.curve.point(distance), kind != 'InvisibleDot'

    def draw(self):
        """Biscuits on the ground, steps up a wall, and a bridge over water and from one floating cake to another."""
        under = lambda distance: self.page.surface(self.curve.point(distance))
        gaps = self.curve.stretches(lambda distance: under(distance)[1] != 'ground')
        ends = [0, *(distance for gap in gaps for distance in gap), self.curve.length]
        for start, end in zip(ends[::2], ends[1::2]):
            yield from self.draw_biscuits(start + (40 if start else 0), end - (40 if end < self.curve.length else 0))
        for start, end in gaps:
            climbs = under((start + end) / 2)[1] == 'wall' and under(start - 8)[0].base is under(end + 8)[0].base
            yield from self.draw_steps(start - 8, end + 22) if climbs else self.draw_bridge(start - 16, end + 16)

    def stretch(self, start, end, aside=0.0, up=0.0, gap=36):
        return [self.curve.point(distance) + self.curve.way(distance) * 1j * aside - 1j * up for distance in spread(start, end, gap)]

    def draw_biscuits(self, start, end):
        flavour, data = self.page.flavour, line(self.stretch(start, end))
        yield f'<path d="{data}" transform="translate(3 8)" stroke="{flavour.ground[2]}" stroke-opacity=".45" stroke-width="{WIDTH + 8}"/>'
        yield f'<path d="{data}" stroke="{blend(flavour.road, "#B9733A", .6)}" stroke-width="{WIDTH + 8}"/>'
        yield f'<path d="{data}" stroke="{flavour.road}" stroke-width="{WIDTH}"/>'
        for distance in spread(start, end, 60):
            yield self.page.use(flavour.biscuit, self.curve.point(distance), turn=self.curve.angle(distance))

    def draw_steps(self, start, end):
        ends = sorted((start, end), key=lambda distance: self.curve.point(distance).imag)
        treads = [self.curve.point(distance) for distance in spread(*ends, 27)]
        yield f'<path d="{line([tread + 26 + 12j for tread in treads[1:]])}" stroke="{INK}" stroke-opacity=".2" stroke-width="{WIDTH}" stroke-linecap="butt"/>'
        yield from (self.page.use('step', tread) for tread in reversed(treads))
        for side in (-62, 62):
            yield from self.draw_rail([tread + side + 8j for tread in treads[::2] + treads[-1:] * (1 - len(treads) % 2)])

    def draw_bridge(self, start, end):
        deck = line(self.stretch(start, end))
        yield f'<path d="{deck}" transform="translate(0 13)" stroke="#6B3A1E" stroke-width="{WIDTH - 4}" stroke-linecap="butt"/>'
        for distance in spread(start, end, 30):
            yield self.page.use('plank', self.curve.point(distance), turn=self.curve.angle(distance))
        for posts in sorted((self.stretch(start, end, side, gap=76) for side in (-54, 54)), key=lambda posts: posts[0].imag):
            yield from self.draw_rail(posts)

    def draw_rail(self, feet):
        rail = line([foot - 38j for foot in feet])
        yield f'<path d="{rail}" stroke="{blend(self.page.flavour.jam, INK, .45)}" stroke-width="15"/>'
        yield f'<path d="{rail}" stroke="#FFFFFF" stroke-width="9"/>'
        yield f'<path d="{rail}" stroke="{self.page.flavour.jam}" stroke-width="9" stroke-dasharray="11 11" stroke-linecap="butt"/>'
        yield from (self.page.use('post', foot) for foot in sorted(feet, key=lambda foot: foot.imag))

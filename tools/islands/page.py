"""A page of the map: a plan puts cakes, water and props on it, and it writes the files that the game loads."""
import json
import random
import subprocess
from pathlib import Path

import props
from land import Cake, Fall, Water
from overlay import Overlay
from road import WIDTH, Road
from shapes import Curve, at, points, spread

MAP = Path(__file__).resolve().parent.parent.parent / 'content' / 'map'
SIZE = 2000 + 3000j
# Half the width and height that nothing may cover.
BUTTON, PAD = 88 + 76j, 135 + 90j


def corners_of(shape):
    return points(shape) if isinstance(shape, str) else shape


def write(path, text):
    path.parent.mkdir(parents=True, exist_ok=True)
    path.write_text(text)


class Page:
    def __init__(self, name, number, first_level, flavour):
        self.name, self.number, self.first_level, self.flavour = name, number, first_level, flavour
        self.random = random.Random(name)
        self.road = Road(self, MAP / 'routes' / f'{name}.json')
        self.overlay = Overlay(name)
        # The land from back to front; what lies flat on it; what stands, as (foot, width, height, picture).
        self.layers, self.litter, self.standing, self.definitions = [], [], [], []
        self.faults = []

    def define(self, definition):
        self.definitions.append(definition)

    def use(self, prop, foot, scale=1.0, colour=None, turn=0.0, mirrored=False):
        sizing = f' scale({-scale:.2f} {scale:.2f})' if mirrored else f' scale({scale:.2f})' * (scale != 1)
        placing = f'translate({at(foot)})' + f' rotate({turn:.0f})' * bool(turn) + sizing
        return f'<use href="#{prop}" transform="{placing}"' + f' class="{colour}"' * bool(colour) + '/>'

    def surface(self, point):
        """What is seen at the point: the layer, and 'ground', 'wall', 'water' or 'air'."""
        return next(((layer, kind) for layer in reversed(self.layers) if (kind := layer.surface(point))), (None, 'air'))

    def cake(self, name, outline, height, **details):
        self.layers.append(Cake(self, name, corners_of(outline), height, **details))
        return self.layers[-1]

    def water(self, name, *ponds, brooks=()):
        self.layers.append(Water(self, name, map(corners_of, ponds), [(points(way), width) for way, width in brooks]))

    def fall(self, x, y, length, width, lands=True):
        self.layers.append(Fall(self, f'fall-{len(self.layers)}', complex(x, y), length, width, lands))
        self.overlay.waterfall(x, y, length, width, lands)

    def hides(self, foot, width, height):
        """The button or the pad that a thing would cover."""
        for place, half in [(self.road.pad, PAD)] + [(button, BUTTON) for button in self.road.buttons]:
            if abs(place.real - foot.real) < half.real + width / 2 and foot.imag - height - half.imag < place.imag < foot.imag + half.imag:
                return place
        return None

    def put(self, prop, places, scale=1.0, colour=None, mirrored=False, turn=0.0):
        """Several colours take turns."""
        width, height = (length * scale for length in props.size(prop))
        for i, foot in enumerate(corners_of(places)):
            if height and (hidden := self.hides(foot, width * .8, height * .9)):
                self.faults.append(f'{self.name}: the {prop} at {at(foot)} is in the way of the button or pad at {at(hidden)}')
            tone = colour and colour.split()[i % len(colour.split())]
            self.standing.append((foot, width, height, self.use(prop, foot, scale, tone, turn, mirrored)))

    def bed(self, prop, way, gap):
        """A row of plants in a strip of cocoa."""
        curve = Curve(points(way))
        self.litter += [f'<path d="{curve.path()}" stroke="{colour}" stroke-width="{width}"/>' for colour, width in (('#FFF6E5', 58), ('#9A5F44', 46))]
        self.put(prop, [curve.point(distance) + 8j for distance in spread(14, curve.length - 14, gap)])

    def has_room(self, foot, width, height, crowding=.5):
        layer, kind = self.surface(foot)
        if kind != 'ground' or layer.edge.distance_to(foot) < 42 or self.hides(foot, width, height):
            return False
        if any(self.surface(foot + offset) != (layer, kind) for offset in (-width * .45, width * .45, -22j, 26j)):
            return False
        if any(self.surface(foot + complex(side * width, -.7 * height))[1] == 'water' for side in (-.3, .3)):
            return False
        if any(self.road.curve.distance_to(foot - 1j * height * share) < WIDTH / 2 + 10 + width * wide for share, wide in ((0, .36), (.4, .42), (.8, .2))):
            return False
        for other, other_width, other_height, _ in self.standing:
            offset = foot - other
            if abs(complex(offset.real, offset.imag * 1.5)) < (width + other_width) * crowding * (.6 if other_width > 250 else 1):
                return False
            is_in_line = abs(offset.real) < (other_width + width) * .36 and -other_height * .8 < offset.imag < height * .8
            if is_in_line and (crowding >= .5 or other_width > 190):
                return False
        return True

    def row(self, prop, way, gap, scale=1.0, colour=None, crowding=.2):
        """Along a line, wherever there is room."""
        curve = Curve(points(way))
        width, height = (length * scale for length in props.size(prop))
        feet = [curve.point(distance) for distance in spread(0, curve.length, gap)]
        self.put(prop, [foot for foot in feet if self.has_room(foot, width, height, crowding)], scale, colour)

    def scatter(self, prop, count, scale=(.8, 1.1), colour=None, within=None, crowding=.5):
        """At most so many, wherever there is room; within a box 'left top, right bottom', if one is given."""
        low, high = points(within) if within else (0j, SIZE)
        for _ in range(count * 60):
            foot = complex(self.random.uniform(low.real, high.real), self.random.uniform(low.imag, high.imag))
            size = self.random.uniform(*scale)
            if count and self.has_room(foot, *(length * size for length in props.size(prop)), crowding):
                self.put(prop, [foot], size, colour and self.random.choice(colour.split()))
                count -= 1

    def picture(self):
        groups = [(layer.name, layer.draw(random.Random(self.name + layer.name))) for layer in self.layers]
        standing = [picture for *_, picture in sorted(self.standing, key=lambda thing: thing[0].imag)]
        groups += [('beds', self.litter), ('road', self.road.draw()), ('scenery', standing)]
        self.definitions = []
        body = [entry for name, parts in groups for entry in (f'<g id="{name}">', *(f'  {part}' for part in parts), '</g>')]
        return props.document(SIZE.real, SIZE.imag, f'0 0 {at(SIZE)}', self.definitions, body)

    def layout(self):
        place = lambda point: {'x': round(point.real / SIZE.real, 4), 'y': round(point.imag / SIZE.imag, 4)}
        dots = list(self.road.dots())
        return {
            'type': 'MapLayoutDefinition', 'mapName': self.name, 'episodeTitleKey': f'episode_name_{self.number}',
            'mapWidth': int(SIZE.real), 'mapHeight': int(SIZE.imag), 'verticalMap': True,
            'levelButtonsScaleX': .5, 'levelButtonsScaleY': .5, 'levelDotsScaleX': .5, 'levelDotsScaleY': .5,
            'landingPad': {**place(self.road.pad), 'scaleX': 1, 'scaleY': 1},
            'levelButtons': [{'id': level, **place(point)} for level, point in enumerate(self.road.buttons, self.first_level)],
            'levelDots': [{'id': number, **place(point)} for number, point, _ in dots],
            'invisibleLevelDots': [{'id': number} for number, _, is_seen in dots if not is_seen],
            'preLevelSprite': f'map/thumbnails/{self.name}', 'mapOverlayTemplate': f'map/scenery/{self.name}/Overlay',
        }

    def save(self):
        folder = MAP / 'islands' / self.name
        write(folder / 'island.svg', self.picture())
        write(folder / 'island.json', json.dumps({'type': 'Sprite', 'pixelsPerUnit': 100}))
        write(folder / 'layout.json', json.dumps(self.layout()))
        self.standing += self.overlay.stills(self.use)
        # As shapes, a list of them would take many frames to draw.
        subprocess.run(['rsvg-convert', '--width', '300', '--output', MAP / 'thumbnails' / f'{self.name}.png'], input=self.picture().encode(), check=True)
        write(MAP / 'scenery' / self.name / 'Overlay.json', json.dumps(self.overlay.template()))
        for name, picture in self.overlay.pictures.items():
            write(MAP / 'scenery' / self.name / f'{name}.svg', picture)

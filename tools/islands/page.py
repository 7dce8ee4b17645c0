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

CONTENT = Path(__file__).resolve().parent.parent.parent / 'content'
MAP = CONTENT / 'map'
# Half the width and height that nothing may cover.
BUTTON, PAD = 88 + 76j, 135 + 90j


def corners_of(shape):
    return points(shape) if isinstance(shape, str) else shape


def write(path, text):
    path.parent.mkdir(parents=True, exist_ok=True)
    path.write_text(text)


class Page:
    """An event's own island is square, and lies in the event's folder. It fills the screen, so it has views of all sides."""

    def __init__(self, name, number, first_level, flavour, event=None):
        self.name, self.number, self.first_level, self.flavour = name, number, first_level, flavour
        self.event, self.size = event, 2000 + (2000j if event else 3000j)
        self.folder = CONTENT / 'events' / event / 'island' if event else MAP / 'islands' / name
        self.scenery = f'events/{event}/scenery' if event else f'map/scenery/{name}'
        self.thumbnail = f'events/{event}/pictures/view' if event else f'map/thumbnails/{name}'
        self.random = random.Random(name)
        self.road = Road(self, MAP / 'routes' / f'{name}.json')
        self.overlay = Overlay(self.scenery, self.size)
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
        low, high = points(within) if within else (0j, self.size)
        for _ in range(count * 60):
            foot = complex(self.random.uniform(low.real, high.real), self.random.uniform(low.imag, high.imag))
            size = self.random.uniform(*scale)
            if count and self.has_room(foot, *(length * size for length in props.size(prop)), crowding):
                self.put(prop, [foot], size, colour and self.random.choice(colour.split()))
                count -= 1

    def picture(self, view=None):
        """All of it, or a view (left, top, width, height) in front of the sky."""
        groups = [(layer.name, layer.draw(random.Random(self.name + layer.name))) for layer in self.layers]
        standing = [picture for *_, picture in sorted(self.standing, key=lambda thing: thing[0].imag)]
        groups += [('beds', self.litter), ('road', self.road.draw()), ('scenery', standing)]
        self.definitions = []
        body = [entry for name, parts in groups for entry in (f'<g id="{name}">', *(f'  {part}' for part in parts), '</g>')]
        if not view:
            return props.document(self.size.real, self.size.imag, f'0 0 {at(self.size)}', self.definitions, body)
        left, top, width, height = view
        corners = f'x="{left}" y="{top}" width="{width}" height="{height}"'
        self.definitions += ['<linearGradient id="sky" x2="0" y2="1"><stop stop-color="#9FDCF7"/><stop offset="1" stop-color="#FBEBD2"/></linearGradient>',
                             f'<clipPath id="edge"><rect {corners} rx="{height / 11:.0f}"/></clipPath>']
        body = ['<g clip-path="url(#edge)">', f'  <rect {corners} fill="url(#sky)"/>', *(f'  {entry}' for entry in body), '</g>']
        return props.document(width, height, f'{left} {top} {width} {height}', self.definitions, body)

    def layout(self):
        place = lambda point: {'x': round(point.real / self.size.real, 4), 'y': round(point.imag / self.size.imag, 4)}
        dots = list(self.road.dots())
        # That of the main map is doubled there.
        button_scale = 1.5 if self.event else .5
        return {
            'type': 'MapLayoutDefinition', 'mapName': self.name, 'episodeTitleKey': f'episode_name_{self.number}',
            'mapWidth': int(self.size.real), 'mapHeight': int(self.size.imag), 'verticalMap': True,
            'levelButtonsScaleX': button_scale, 'levelButtonsScaleY': button_scale, 'levelDotsScaleX': .5, 'levelDotsScaleY': .5,
            'landingPad': {**place(self.road.pad), 'scaleX': 1, 'scaleY': 1},
            'levelButtons': [{'id': level, **place(point)} for level, point in enumerate(self.road.buttons, self.first_level)],
            'levelDots': [{'id': number, **place(point)} for number, point, _ in dots],
            'invisibleLevelDots': [{'id': number} for number, _, is_seen in dots if not is_seen],
            'preLevelSprite': self.thumbnail, 'mapOverlayTemplate': f'{self.scenery}/Overlay',
        }

    def save(self):
        write(self.folder / 'island.svg', self.picture())
        write(self.folder / 'island.json', json.dumps({'type': 'Sprite', 'pixelsPerUnit': 100}))
        write(self.folder / 'layout.json', json.dumps(self.layout()))
        self.standing += self.overlay.stills(self.use)
        # As shapes, a list of them would take many frames to draw.
        width, picture = ('860', self.picture(view=(110, 400, 1780, 911))) if self.event else ('300', self.picture())
        thumbnail = CONTENT / f'{self.thumbnail}.png'
        thumbnail.parent.mkdir(parents=True, exist_ok=True)
        subprocess.run(['rsvg-convert', '--width', width, '--output', thumbnail], input=picture.encode(), check=True)
        write(CONTENT / self.scenery / 'Overlay.json', json.dumps(self.overlay.template()))
        for name, picture in self.overlay.pictures.items():
            write(CONTENT / self.scenery / f'{name}.svg', picture)

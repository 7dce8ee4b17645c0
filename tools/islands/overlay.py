"""What moves on a page. Everything has a period of its own, so that nothing keeps step with anything else."""
import math

import props
from shapes import points, segments

# Sorting orders. What flies stays below the buttons too, so that it never hides one.
BEHIND, GROUND, AIR = -120, -80, -55
# Sprites have 128 pixels to a unit, pages 100.
SPRITE_SCALE = 1.28


def there_and_back(member, start, end, seconds):
    return {member: {'0': start, f'{seconds / 2:g} InOutSine': end, f'{seconds:g} InOutSine': start}}


def spin(seconds):
    """Clockwise."""
    return {'rotation': {'0': 0, f'{seconds:g} Linear': -360}}


def sway(degrees, seconds):
    return there_and_back('rotation', -degrees, degrees, seconds)


def bob(pixels, seconds):
    return there_and_back('position.y', 0, pixels / 100, seconds)


def twinkle(faintest, seconds):
    return there_and_back('SpriteRenderer.color', '#FFFFFFFF', f'#FFFFFF{int(faintest * 255):02X}', seconds)


def flutter(member, narrowest, seconds):
    return there_and_back(member, 1, narrowest, seconds)


class Overlay:
    def __init__(self, folder, page_size):
        self.folder, self.middle = folder, page_size / 2
        self.children, self.clips, self.pictures, self.shown = [], {}, {}, []

    def position(self, point):
        """In units of the island, from its middle."""
        offset = (point - self.middle) / 100
        return [round(offset.real, 2), round(-offset.imag, 2)]

    def named(self, word):
        name = word.title().replace('-', ' ')
        return f'{name} {sum(child["name"].startswith(name) for child in self.children) + 1}'

    def add(self, word, point, scale=1.0, **entries):
        self.children.append({'name': self.named(word), 'position': [*self.position(point), 0], **({'scale': [scale, scale, 1]} if scale != 1 else {}), **entries})

    def body(self, prop, colour, motion, order):
        """The object that shows a prop, which turns and swells about its origin."""
        name = f'{prop}-{colour}' if colour else prop
        width, height = props.size(prop)
        use = f'<use href="#{prop}"' + f' class="{colour}"' * bool(colour) + '/>'
        self.pictures[name] = props.document(width * SPRITE_SCALE, height * SPRITE_SCALE, f'{-width / 2:g} {-height / 2:g} {width} {height}', [], [use])
        components = {'SpriteRenderer': {'sprite': f'{self.folder}/{name}', 'sortingOrder': order}}
        if motion:
            clip = '#' + self.named(prop).lower().replace(' ', '-')
            self.clips[clip] = {'type': 'AnimationClip', 'wrap': 'Loop', 'animate': {'.': motion}}
            components['ClipPlayer'] = {'clip': clip}
        return {'name': 'Body', 'components': components}

    def move(self, prop, x, y, motion, scale=1.0, colour=None, order=GROUND, on_thumbnail=True):
        self.add(prop, complex(x, y), scale, children=[self.body(prop, colour, motion, order)])
        if on_thumbnail:
            self.shown.append((prop, complex(x, y), scale, colour))

    def travel(self, prop, way, speed, motion, scale=1.0, colour=None, order=AIR, start=0.0, turns=True):
        """Round a closed route, at so many pixels a second, from a part of its length."""
        corners = [self.position(point) for segment in segments(points(way), closed=True) for point in segment[:3]]
        traveller = {'name': 'Traveller', 'scale': [scale, scale, 1], 'children': [self.body(prop, colour, motion, order)],
                     'components': {'RouteTraveller': {'speed': speed / 100, 'start': start, 'facesItsWay': turns}}}
        route = {'spacing': .2, 'resolution': .5, 'path': {'closed': True, 'points': corners}}
        self.children.append({'name': self.named(prop), 'components': {'EasySplinePath2D': route}, 'children': [traveller]})

    def birds(self, way, speed, count=3, colour='white'):
        for i in range(count):
            self.travel('bird', way, speed, flutter('scale.y', .6, round(.7 + .13 * i, 2)), round(1.1 - .14 * i, 2), colour, start=round(.2 - .05 * i, 2))

    def emit(self, effect, x, y, scale=1.0, **settings):
        """One of the templates of map/scenery/effects, with the settings that differ."""
        changes = {'components': {'ParticleSystem': {'settings': settings}}} if settings else {}
        self.add(effect, complex(x, y), scale, template=f'map/scenery/effects/{effect}', **changes)

    def waterfall(self, x, y, length, width, lands):
        seconds = math.sqrt(2 * (length - 50) / 100 / (9.81 * .2))
        self.emit('Streaks', x, y + 30, boxSize=[round(width / 100 - .15, 2), .1], lifetime=round(seconds, 2), rate=round(width / 14))
        self.emit('Spray', x, y + length - (0 if lands else 40), boxSize=[width / 100, .1], **({} if lands else {'size': [.8, 1.3], 'lifetime': 2.2}))

    def stills(self, use):
        """What moves in one place, as it stands on the thumbnail: in front of everything."""
        return [(9000j, 0, 0, use(*thing)) for thing in self.shown]

    def template(self):
        return {'type': 'Template', 'object': {'children': self.children}, **self.clips}

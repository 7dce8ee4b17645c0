"""Curves and outlines on a page. Points are complex numbers: x + y * 1j in pixels, with y growing downwards."""
import cmath
import math


def at(point):
    return f'{point.real:.0f} {point.imag:.0f}'


def points(text):
    """'10 20, 30 40' as points."""
    return [complex(*map(float, pair.split())) for pair in text.split(',')]


def unit(vector):
    return vector / abs(vector) if abs(vector) > 1e-5 else 0j


def oval(x, y, rx, ry, lobes=0, bulge=.06, turn=0.0):
    """The corners of an ellipse, whose edge may swell so many times."""
    count = max(10, lobes * 4)
    angles = [2 * math.pi * i / count for i in range(count)]
    swell = [1 + bulge * math.sin(lobes * angle + turn) if lobes else 1 for angle in angles]
    return [complex(x + rx * size * math.cos(angle), y + ry * size * math.sin(angle)) for angle, size in zip(angles, swell)]


def segments(anchors, closed=False, reach=.36):
    """Cubic curves through the anchors. With a reach of a half they are those of the game's SplinePath2D."""
    count, handles = len(anchors), []
    for i, anchor in enumerate(anchors):
        before = anchors[i - 1] - anchor if i or closed else 0j
        after = anchors[(i + 1) % count] - anchor if i + 1 < count or closed else 0j
        way = unit(unit(before) - unit(after))
        handles.append((anchor + way * abs(before) * reach, anchor - way * abs(after) * reach))
    return [(anchors[i], handles[i][1], handles[(i + 1) % count][0], anchors[(i + 1) % count]) for i in range(count - (not closed))]


class Curve:
    """A smooth line through anchors, which is measured along its length."""

    def __init__(self, anchors, closed=False, reach=.36):
        self.closed = closed
        self.segments = segments(anchors, closed, reach)
        self.samples, self.anchor_distances, self.length = [anchors[0]], [0.0], 0.0
        last = anchors[0]
        for a, b, c, d in self.segments:
            steps = int(abs(a - b) + abs(b - c) + abs(c - d)) + 1
            for t in (step / steps for step in range(1, steps + 1)):
                point = (1 - t) ** 3 * a + 3 * t * (1 - t) * ((1 - t) * b + t * c) + t ** 3 * d
                self.length += abs(point - last)
                self.samples += [point] * (int(self.length) + 1 - len(self.samples))
                last = point
            self.anchor_distances.append(self.length)
        self.coarse = self.samples[::12]

    def point(self, distance):
        return self.samples[int(distance) % len(self.samples) if self.closed else max(0, min(int(distance), len(self.samples) - 1))]

    def way(self, distance):
        return unit(self.point(distance + 8) - self.point(distance - 8))

    def angle(self, distance):
        return math.degrees(cmath.phase(self.way(distance)))

    def distance_to(self, point):
        return min(abs(point - sample) for sample in self.coarse)

    def encloses(self, point):
        edges = zip(self.coarse, self.coarse[1:] + self.coarse[:1])
        return sum((a.imag > point.imag) != (b.imag > point.imag) and
                   point.real < a.real + (point.imag - a.imag) * (b.real - a.real) / (b.imag - a.imag) for a, b in edges) % 2 == 1

    def path(self):
        return f'M{at(self.segments[0][0])}' + ''.join(f'C{at(b)} {at(c)} {at(d)}' for _, b, c, d in self.segments) + 'Z' * self.closed

    def stretches(self, holds, step=4):
        """(from, to) of each part along which something holds for the distance. An outline has to have a place where it doesn't."""
        start = next(distance for distance in range(0, int(self.length), step) if not holds(distance)) if self.closed else 0
        found, begin = [], None
        for distance in range(start, start + int(self.length) + step, step):
            if holds(distance) and distance < start + self.length:
                begin = distance if begin is None else begin
            elif begin is not None:
                found.append((begin, distance))
                begin = None
        return found


def spread(start, end, gap):
    """Evenly spaced numbers from the start to the end, about so far apart."""
    count = max(1, round(abs(end - start) / gap))
    return [start + (end - start) * i / count for i in range(count + 1)]


def through(corners):
    """Path data that goes on smoothly from the first corner, where the pen stands, to the last."""
    middles = [(a + b) / 2 for a, b in zip(corners[1:-2], corners[2:-1])] + corners[-1:]
    return ''.join(f'Q{at(corner)} {at(middle)}' for corner, middle in zip(corners[1:-1], middles)) or f'L{at(corners[-1])}'


def line(corners):
    return f'M{at(corners[0])}{through(corners)}'


def polygon(corners):
    return 'M' + 'L'.join(map(at, corners)) + 'Z'


def blend(colour, other, share):
    return '#' + ''.join(f'{round(int(colour[i:i + 2], 16) * (1 - share) + int(other[i:i + 2], 16) * share):02X}' for i in (1, 3, 5))

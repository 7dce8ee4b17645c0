"""The things of props.svg, and the colours that their classes stand for."""
import re
from pathlib import Path

# Light, shade and outline.
COLOURS = {
    'white': ('#FFFFFF', '#F6E3DA', '#C99A8A'), 'cream': ('#FFFBF0', '#F3D7AA', '#8A5127'), 'biscuit': ('#FBDFA4', '#EDBB70', '#C98A45'),
    'crust': ('#F5BE72', '#CF8238', '#8A5127'), 'wood': ('#D99A58', '#A9662F', '#6B3A1E'), 'cocoa': ('#96603F', '#5E3626', '#3F2219'),
    'red': ('#FF8A8F', '#DC3550', '#8F1F3A'), 'pink': ('#FFD3DE', '#F78FAE', '#B84A70'), 'orange': ('#FFC488', '#F07F30', '#A54C16'),
    'yellow': ('#FFF2A6', '#F8BE2C', '#B57A10'), 'green': ('#A9EAA4', '#3FA964', '#23703F'), 'lime': ('#DDF3A0', '#8CC653', '#4E8530'),
    'pine': ('#6FCB94', '#24805A', '#17553F'), 'teal': ('#B2F0E4', '#3FB9B2', '#1F7478'), 'sky': ('#E3F6FF', '#8FCBF2', '#4583BC'),
    'blue': ('#8FA9FF', '#3A55C8', '#22347F'), 'plum': ('#CFA4FF', '#8149CE', '#4A2480'), 'lilac': ('#F6E9FF', '#C3A3EA', '#6B47A3'),
    'night': ('#5B4699', '#2C2060', '#241848'), 'pane': ('#FFF3B0', '#F8B13A', '#7A4620'),
}
STYLES = {
    'line': 'fill:none', 'flat': 'stroke:none', 'thin': 'stroke-width:3',
    'gleam': 'fill:none;stroke:#FFFFFF;stroke-opacity:.65;stroke-width:7',
    'shadow': 'fill:#3A1F2B;fill-opacity:.16;stroke:none', 'ink': 'fill:#4A2C2A;stroke:none',
}

_source = (Path(__file__).parent / 'props.svg').read_text()
PROPS = {match[2]: match[0].strip() for match in re.finditer(r'^  <(\w+) id="([\w-]+)".*?(?:^  </\1>|(?<=\S)</\1>$(?=\n  <\w|\n\n|\n</svg))', _source, re.M | re.S)}


def size(name):
    """Width and height of a thing that stands, from its foot."""
    match = re.match(r'[^>]*data-size="(\d+) (\d+)"', PROPS[name])
    return (int(match[1]), int(match[2])) if match else (0, 0)


def document(width, height, box, definitions, body):
    """A whole picture, with the props and colours that it uses and no others."""
    text, used = '\n'.join(definitions + body), set()
    while more := (set(re.findall(r'#([\w-]+)', text)) & PROPS.keys()) - used:
        used |= more
        text += ''.join(PROPS[name] for name in more)
    classes = {name for names in re.findall(r'class="([^"]+)"', text) for name in names.split()}
    colours = {name: tones for name, tones in COLOURS.items() if name in classes}
    rules = [f'.{name}{{fill:url(#{name});stroke:{tones[2]}}}' for name, tones in colours.items()]
    rules += [f'.{name}{{{style}}}' for name, style in STYLES.items() if name in classes]
    gradients = [f'<linearGradient id="{name}" x2=".55" y2="1"><stop stop-color="{light}"/><stop offset="1" stop-color="{shade}"/></linearGradient>'
                 for name, (light, shade, _) in colours.items()]
    props = [re.sub(r' data-size="[^"]*"', '', prop).replace('\n', '\n  ') for name, prop in PROPS.items() if name in used]
    return '\n'.join([
        f'<svg xmlns="http://www.w3.org/2000/svg" width="{width:.0f}" height="{height:.0f}" viewBox="{box}" '
        'fill="none" stroke-width="5" stroke-linecap="round" stroke-linejoin="round">',
        '  <!-- Written by tools/make-islands. -->',
        '  <style>', *(f'    {rule}' for rule in rules), '  </style>',
        '  <defs>', *(f'    {entry}' for entry in gradients + props + definitions), '  </defs>',
        *(f'  {entry}' for entry in body), '</svg>', ''])

// Makes a picture soft: so many of its pixels to each side. The haze, from 0 to 1, pales it as distance would.
uniform float _blurX = 0;
uniform float _blurY = 0;
uniform float _Haze = 0;
// Where the sprite lies in a texture of its own, in parts of that: left, bottom, width and height.
uniform vec4 _Rect = vec4(0, 0, 1, 1);

const int TAPS = 20;
const float GOLDEN_ANGLE = 2.39996;

vec4 Paint() {
    vec2 pixels = page < 0 ? vec2(textureSize(picture, 0)) : vec2(textureSize(atlas, 0).xy);
    vec2 extent = page < 0 ? _Rect.zw : fwidth(uv) / max(fwidth(detail), 1e-6);
    // Near its edges it reaches less far, or the neighbours in the texture would show.
    vec2 reach = min(vec2(_blurX, _blurY) / pixels, min(detail, 1 - detail) * extent);

    vec4 color = vec4(0);
    for (int i = 0; i < TAPS; ++i) {
        float angle = i * GOLDEN_ANGLE;
        color += Texel(uv + reach * sqrt((i + 0.5) / TAPS) * vec2(cos(angle), sin(angle)));
    }
    color *= tint / TAPS;
    return vec4(mix(color.rgb, vec3(color.a), _Haze), color.a);
}

// The island behind the board. It fills the screen, so it reads one of the picture's smaller levels, each half the size
// of the one before, instead of many pixels. The haze, from 0 to 1, pales it.
uniform float _Level = 0;
uniform float _Haze = 0;

vec4 Paint() {
    vec4 color = (page < 0 ? textureLod(picture, uv, _Level) : Texel(uv)) * tint;
    return vec4(mix(color.rgb, vec3(color.a), _Haze), color.a);
}

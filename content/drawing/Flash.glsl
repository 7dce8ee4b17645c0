// Lightens a picture towards white, and takes its colours out. Both go from 0 to 1.
uniform float _FlashAmount = 0;
uniform float _Desaturate = 0;

vec4 Paint() {
    vec4 color = Texel(uv) * tint;
    vec3 shown = mix(color.rgb, vec3(dot(color.rgb, vec3(0.3, 0.59, 0.11))), _Desaturate);
    return vec4(mix(shown, vec3(color.a), _FlashAmount), color.a);
}

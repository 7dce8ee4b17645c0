// The picture in its own colours, more and more covered by one.
uniform float _Fill = 0;

vec4 Paint() {
    vec4 color = Texel(uv);
    return vec4(mix(color.rgb, tint.rgb * color.a, _Fill), color.a);
}

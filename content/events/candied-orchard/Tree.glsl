// Light that falls on the tree from above.
uniform float _Rimlight_Val = 0;
uniform vec4 _RimLight_Color = vec4(1, 1, 1, 1);

vec4 Paint() {
    vec4 color = Texel(uv) * tint;
    vec3 light = _RimLight_Color.rgb * _Rimlight_Val * smoothstep(0.2, 1, detail.y);
    return vec4(min(color.rgb + light * color.a, vec3(color.a)), color.a);
}

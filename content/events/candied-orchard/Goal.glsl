// Glows white. It fades late, so that it can begin to fade while it is still whole.
uniform float _RimGlow_Val = 0;

vec4 Paint() {
    vec4 color = Texel(uv);
    float seen = smoothstep(0, 0.42, tint.a);
    return vec4(mix(color.rgb, vec3(color.a), _RimGlow_Val), color.a) * seen;
}

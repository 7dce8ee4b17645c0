// A fruit that grows out of a bud. Each opens from its middle, the last value dissolves both, and a gleam wanders across.
uniform sampler2D _MainTex_A;
uniform sampler2D _MainTex_B;
uniform float _radialReveal_01 = 0;
uniform float _radialReveal_02 = 0;
uniform float _radialReveal_Final = 0;
uniform float _RimGlow_Val = 0;
uniform vec4 _RimGlow_Color = vec4(1, 1, 1, 1);
uniform float _Lightwipe_Pan = 0;
// How large the bud is, against its picture.
uniform float _Swell = 1;

float Open(float reveal) {
    float reach = reveal * 1.2;
    return 1 - smoothstep(reach - 0.2, reach, length(detail - 0.5) * 1.42);
}

vec4 Paint() {
    vec2 inBud = (detail - 0.5) / _Swell + 0.5;
    vec4 bud = texture(_MainTex_A, inBud) * Open(_radialReveal_01);
    float ripe = Open(_radialReveal_02);
    vec4 fruit = texture(_MainTex_B, detail) * ripe;
    vec4 color = fruit + bud * (1 - fruit.a) * (1 - ripe);
    float gleam = 1 - smoothstep(0, 0.12, abs(detail.x + detail.y - _Lightwipe_Pan * 1.4 + 0.2));
    vec3 light = _RimGlow_Color.rgb * _RimGlow_Val * (0.25 + 0.75 * smoothstep(0.12, 0.4, length(detail - 0.5)));
    color.rgb += color.a * (vec3(0.3) * gleam + light * 0.4);
    color.rgb = min(color.rgb, vec3(color.a));
    float leaves = smoothstep(0.5, 1, _radialReveal_Final);
    return vec4(mix(color.rgb, vec3(color.a), leaves), color.a) * (1 - leaves * leaves) * tint.a;
}

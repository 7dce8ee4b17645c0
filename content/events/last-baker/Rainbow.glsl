// A road of icing that runs up and away. How far it is scrolled stands in _MainTex_ST, and where it begins to crumble in
// the two positions; below that it goes with the red of the tint.
uniform float _MaskPosition = -1;
uniform float _OverlayTexMaskPosition = -0.1;
uniform vec4 _MainTex_ST = vec4(2, 1, 0, 0);

const vec3 BANDS[6] = vec3[](vec3(1, 0.55, 0.61), vec3(1, 0.74, 0.52), vec3(1, 0.89, 0.52), vec3(0.55, 0.87, 0.65),
                             vec3(0.55, 0.65, 1), vec3(0.78, 0.61, 1));

float Sprinkles(vec2 at) {
    vec2 cell = floor(at);
    vec2 place = vec2(fract(sin(dot(cell, vec2(12.99, 78.23))) * 43758.5), fract(sin(dot(cell, vec2(39.35, 11.14))) * 24634.6));
    return 1 - smoothstep(0.09, 0.13, length(fract(at) - 0.25 - place * 0.5));
}

vec4 Paint() {
    float depth = 1 - detail.y;
    float across = (detail.x - 0.5) / mix(0.2, 0.49, depth);
    float rim = fwidth(across) * 1.5;
    float cover = 1 - smoothstep(1 - rim, 1, abs(across));

    float band = clamp((across + 1) * 3, 0, 5.999);
    vec3 color = BANDS[int(band)];
    float middle = abs(fract(band) - 0.5) * 2;
    color = mix(color, vec3(1), 0.22 * (1 - smoothstep(0, 0.7, middle)));
    color *= 1 - 0.12 * smoothstep(0.82, 1, middle);
    float along = 7 * log(0.45 + depth) - _MainTex_ST.z * 14 * _MainTex_ST.y;
    color = mix(color, vec3(1), 0.8 * Sprinkles(vec2(across * 6 * _MainTex_ST.x / 2, along)));
    color *= 1 - 0.3 * smoothstep(0.94, 1, abs(across));

    float line = (0.2 - _MaskPosition) / 0.4;
    float below = smoothstep(line, line + 0.012, depth);
    float glow = 1 - smoothstep(0, 0.05, abs(depth - (0.01 - _OverlayTexMaskPosition) / 0.11));
    vec2 tile = vec2(across * 3, along * 0.8);
    float crack = smoothstep(0.05, 0.02, abs(fract(tile.x + 0.35 * sin(tile.y * 2.1)) - 0.5) * fwidth(tile.x) * 60);
    vec3 dull = mix(vec3(dot(color, vec3(0.3, 0.59, 0.11))), color, 0.35) * 0.72;
    color = mix(color, mix(dull, vec3(0.36, 0.22, 0.28), 0.5 * crack), below);
    color = mix(color, vec3(1, 0.42, 0.45), 0.45 * glow * step(-0.099, _OverlayTexMaskPosition));

    float stays = mix(1, tint.r / max(tint.a, 0.001), below);
    return vec4(color, 1) * cover * stays * tint.a;
}

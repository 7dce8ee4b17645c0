// The shade of a tutorial, in the game's brown, with the corners of its holes rounded.
uniform vec4 _Shade = vec4(0, 0, 0, 1);

vec4 Paint() {
    vec2 size = vec2(textureSize(picture, 0));
    vec2 reach = 0.015 * min(size.x, size.y) / size;
    // How much shade lies around here, on a spiral that fills a small disc evenly.
    const int count = 24;
    float sum = 0;
    for (int i = 0; i < count; ++i) {
        float angle = 2.39996 * i;
        sum += Texel(uv + reach * sqrt((i + 0.5) / count) * vec2(cos(angle), sin(angle))).a;
    }
    float alpha = 0.86 * smoothstep(0.3, 0.8, sum / count) * tint.a;
    return vec4(_Shade.rgb * alpha, alpha);
}

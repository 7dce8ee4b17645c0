// Cuts a window with soft edges out of a picture that fills the view. Its middle and its size are parts of the view.
uniform float _CenterX = 0;
uniform float _CenterY = 0;
uniform float _Width = 0;
uniform float _Height = 0;
// In pixels of the screen, outside the window.
uniform float _Softness = 28;

vec4 Paint() {
    vec2 beyond = (abs(detail - vec2(_CenterX, _CenterY)) - vec2(_Width, _Height) / 2) / fwidth(detail);
    float shade = _Width * _Height > 0 ? smoothstep(0, _Softness, length(max(beyond, 0))) : 1;
    return Texel(uv) * tint * shade;
}

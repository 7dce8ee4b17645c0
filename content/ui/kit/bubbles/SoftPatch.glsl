// A patch of colour that fades out towards its edges.
vec4 Paint() {
    vec2 inside = smoothstep(0, 0.12, min(detail, 1 - detail));
    return tint * inside.x * inside.y;
}

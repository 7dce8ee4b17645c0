// A round patch of colour that fades out towards its edges.
vec4 Paint() {
    return tint * (1 - smoothstep(0.3, 1, length(2 * detail - 1)));
}

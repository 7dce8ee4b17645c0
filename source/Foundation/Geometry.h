#pragma once

#include "Foundation/Math.h"

#include <array>
#include <concepts>
#include <cstddef>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>

// Vectors, rectangles, colours, rotations and matrices. Space is left-handed: x to the right, y up, z away from the
// viewer. Angles are in degrees. Functions of two values, such as Lerp, Distance and Dot, are in Math.
namespace Foundation {

// The operators that all vectors share. A vector V defines how to combine two vectors component by component, how to
// fill one with a number, and what its components add up to.
template <typename V, typename Component>
struct VectorOperators {
    static constexpr bool isFloating = std::floating_point<Component>;

    constexpr Component SqrMagnitude() const { return (Self() * Self()).Sum(); }
    float Magnitude() const { return std::sqrt(static_cast<float>(SqrMagnitude())); }
    // The same direction with length 1; a length up to 0.00001 gives zero.
    V Normalized() const
        requires isFloating
    {
        const float length = Magnitude();
        return length > 1e-5f ? Self() / length : V();
    }

    friend constexpr V operator+(const V &a, const V &b) { return V::Combine(a, b, std::plus()); }
    friend constexpr V operator-(const V &a, const V &b) { return V::Combine(a, b, std::minus()); }
    friend constexpr V operator-(const V &a) { return a * V::Filled(-1); }
    // Component by component, as scales and tints are applied.
    friend constexpr V operator*(const V &a, const V &b) { return V::Combine(a, b, std::multiplies()); }
    friend constexpr V operator*(const V &a, Component factor) { return a * V::Filled(factor); }
    friend constexpr V operator*(Component factor, const V &a) { return a * V::Filled(factor); }
    friend constexpr V operator/(const V &a, Component divisor) {
        return V::Combine(a, V::Filled(divisor), std::divides());
    }
    // Deleted, since a fraction would be cut off silently: make a vector of floats first.
    template <std::floating_point Fraction>
        requires(!isFloating)
    friend V operator*(const V &, Fraction) = delete;
    template <std::floating_point Fraction>
        requires(!isFloating)
    friend V operator*(Fraction, const V &) = delete;
    template <std::floating_point Fraction>
        requires(!isFloating)
    friend V operator/(const V &, Fraction) = delete;

    friend constexpr V &operator+=(V &a, const V &b) { return a = a + b; }
    friend constexpr V &operator-=(V &a, const V &b) { return a = a - b; }
    friend constexpr V &operator*=(V &a, Component factor) { return a = a * factor; }
    friend constexpr V &operator/=(V &a, Component divisor) { return a = a / divisor; }

    // Floats are equal when hardly any distance lies between them; ints compare exactly.
    friend constexpr bool operator==(const V &a, const V &b)
        requires isFloating
    {
        return (a - b).SqrMagnitude() < 1e-10f;
    }

private:
    constexpr const V &Self() const { return static_cast<const V &>(*this); }
};

struct Vector2Int : VectorOperators<Vector2Int, int> {
    int x = 0, y = 0;

    constexpr Vector2Int() = default;
    constexpr Vector2Int(int x, int y) : x(x), y(y) {}

    static const Vector2Int Zero, One, Up, Down, Left, Right;

    static constexpr Vector2Int Filled(int value) { return {value, value}; }
    static constexpr Vector2Int Combine(const Vector2Int &a, const Vector2Int &b, auto operation) {
        return {operation(a.x, b.x), operation(a.y, b.y)};
    }
    constexpr int Sum() const { return x + y; }
    friend constexpr bool operator==(const Vector2Int &a, const Vector2Int &b) { return a.x == b.x && a.y == b.y; }
};

struct Vector3Int : VectorOperators<Vector3Int, int> {
    int x = 0, y = 0, z = 0;

    constexpr Vector3Int() = default;
    constexpr Vector3Int(int x, int y, int z = 0) : x(x), y(y), z(z) {}
    constexpr Vector3Int(const Vector2Int &xy, int z = 0) : Vector3Int(xy.x, xy.y, z) {}

    static const Vector3Int Zero, One;

    constexpr Vector2Int XY() const { return {x, y}; }

    static constexpr Vector3Int Filled(int value) { return {value, value, value}; }
    static constexpr Vector3Int Combine(const Vector3Int &a, const Vector3Int &b, auto operation) {
        return {operation(a.x, b.x), operation(a.y, b.y), operation(a.z, b.z)};
    }
    constexpr int Sum() const { return x + y + z; }
    friend constexpr bool operator==(const Vector3Int &a, const Vector3Int &b) {
        return a.x == b.x && a.y == b.y && a.z == b.z;
    }
};

struct Vector2 : VectorOperators<Vector2, float> {
    float x = 0, y = 0;

    constexpr Vector2() = default;
    constexpr Vector2(float x, float y) : x(x), y(y) {}
    constexpr Vector2(const Vector2Int &v) : Vector2(static_cast<float>(v.x), static_cast<float>(v.y)) {}

    static const Vector2 Zero, One, Up, Down, Left, Right;

    static constexpr Vector2 Filled(float value) { return {value, value}; }
    static constexpr Vector2 Combine(const Vector2 &a, const Vector2 &b, auto operation) {
        return {operation(a.x, b.x), operation(a.y, b.y)};
    }
    constexpr float Sum() const { return x + y; }
};

struct Vector3 : VectorOperators<Vector3, float> {
    float x = 0, y = 0, z = 0;

    constexpr Vector3() = default;
    constexpr Vector3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
    constexpr Vector3(const Vector2 &xy, float z = 0) : Vector3(xy.x, xy.y, z) {}
    constexpr Vector3(const Vector3Int &v) : Vector3(Vector2(v.XY()), static_cast<float>(v.z)) {}

    static const Vector3 Zero, One, Up, Down, Left, Right, Forward, Back;

    constexpr Vector2 XY() const { return {x, y}; }

    static constexpr Vector3 Filled(float value) { return {value, value, value}; }
    static constexpr Vector3 Combine(const Vector3 &a, const Vector3 &b, auto operation) {
        return {operation(a.x, b.x), operation(a.y, b.y), operation(a.z, b.z)};
    }
    constexpr float Sum() const { return x + y + z; }
};

struct Vector4 : VectorOperators<Vector4, float> {
    float x = 0, y = 0, z = 0, w = 0;

    constexpr Vector4() = default;
    constexpr Vector4(float x, float y, float z, float w) : x(x), y(y), z(z), w(w) {}
    constexpr Vector4(const Vector3 &xyz, float w) : Vector4(xyz.x, xyz.y, xyz.z, w) {}

    constexpr Vector3 XYZ() const { return {x, y, z}; }

    static constexpr Vector4 Filled(float value) { return {value, value, value, value}; }
    static constexpr Vector4 Combine(const Vector4 &a, const Vector4 &b, auto operation) {
        return {operation(a.x, b.x), operation(a.y, b.y), operation(a.z, b.z), operation(a.w, b.w)};
    }
    constexpr float Sum() const { return x + y + z + w; }
};

inline constexpr Vector2Int Vector2Int::Zero{}, Vector2Int::One{1, 1}, Vector2Int::Up{0, 1}, Vector2Int::Down{0, -1},
    Vector2Int::Left{-1, 0}, Vector2Int::Right{1, 0};
inline constexpr Vector3Int Vector3Int::Zero{}, Vector3Int::One{1, 1, 1};
inline constexpr Vector2 Vector2::Zero{}, Vector2::One{1, 1}, Vector2::Up{0, 1}, Vector2::Down{0, -1},
    Vector2::Left{-1, 0}, Vector2::Right{1, 0};
inline constexpr Vector3 Vector3::Zero{}, Vector3::One{1, 1, 1}, Vector3::Up{0, 1, 0}, Vector3::Down{0, -1, 0},
    Vector3::Left{-1, 0, 0}, Vector3::Right{1, 0, 0}, Vector3::Forward{0, 0, 1}, Vector3::Back{0, 0, -1};

// Red, green, blue and alpha, each from 0 to 1, or higher for a brighter colour. Without values it is black and
// invisible.
struct Color : VectorOperators<Color, float> {
    float r = 0, g = 0, b = 0, a = 0;

    constexpr Color() = default;
    constexpr Color(float r, float g, float b, float a = 1) : r(r), g(g), b(b), a(a) {}

    static const Color White, Black, Clear, Red, Green, Blue, Yellow, Gray;

    // Reads "#RGB", "#RGBA", "#RRGGBB", "#RRGGBBAA" and the names that rich texts use, such as "red" or "lightblue".
    static std::optional<Color> TryParse(std::string_view text);
    // Returns the colour as "RRGGBB", for placing into rich texts.
    std::string RgbDigits() const;

    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }

    static constexpr Color Filled(float value) { return {value, value, value, value}; }
    static constexpr Color Combine(const Color &a, const Color &b, auto operation) {
        return {operation(a.r, b.r), operation(a.g, b.g), operation(a.b, b.b), operation(a.a, b.a)};
    }
    constexpr float Sum() const { return r + g + b + a; }
};

inline constexpr Color Color::White{1, 1, 1}, Color::Black{0, 0, 0}, Color::Clear{}, Color::Red{1, 0, 0},
    Color::Green{0, 1, 0}, Color::Blue{0, 0, 1}, Color::Yellow{1, 1, 0}, Color::Gray{0.5f, 0.5f, 0.5f};

// Returns the colour as "#RRGGBB", followed by "AA" unless it is opaque.
std::string ToText(const Color &color);

// A colour in four bytes, as textures and vertices hold it.
struct Color32 {
    uint8_t r = 0, g = 0, b = 0, a = 0;

    constexpr Color32() = default;
    constexpr Color32(uint8_t r, uint8_t g, uint8_t b, uint8_t a = 255) : r(r), g(g), b(b), a(a) {}
    // Rounds each channel to the nearest of its 256 steps.
    Color32(const Color &color);
    constexpr operator Color() const { return {r / 255.0f, g / 255.0f, b / 255.0f, a / 255.0f}; }

    bool operator==(const Color32 &) const = default;
};

// An axis-aligned rectangle. The edges at XMin and YMin belong to it, those at XMax and YMax do not.
template <typename V>
struct BasicRect {
    using Component = decltype(V::x);

    Component x = 0, y = 0, width = 0, height = 0;

    constexpr BasicRect() = default;
    constexpr BasicRect(Component x, Component y, Component width, Component height)
        : x(x), y(y), width(width), height(height) {}
    constexpr BasicRect(const V &position, const V &size) : BasicRect(position.x, position.y, size.x, size.y) {}
    static constexpr BasicRect MinMax(const V &min, const V &max) { return {min, max - min}; }

    constexpr V Position() const { return {x, y}; }
    constexpr V Size() const { return {width, height}; }
    constexpr V Min() const { return Position(); }
    constexpr V Max() const { return {XMax(), YMax()}; }
    constexpr Vector2 Center() const { return Vector2(Position()) + Vector2(Size()) / 2; }

    constexpr Component XMin() const { return x; }
    constexpr Component XMax() const { return x + width; }
    constexpr Component YMin() const { return y; }
    constexpr Component YMax() const { return y + height; }
    // Each function moves one edge, and the others stay where they are.
    constexpr void SetXMin(Component value) { *this = MinMax({value, YMin()}, Max()); }
    constexpr void SetXMax(Component value) { width = value - x; }
    constexpr void SetYMin(Component value) { *this = MinMax({XMin(), value}, Max()); }
    constexpr void SetYMax(Component value) { height = value - y; }

    constexpr bool Contains(const V &point) const {
        return point.x >= XMin() && point.x < XMax() && point.y >= YMin() && point.y < YMax();
    }
    constexpr bool Overlaps(const BasicRect &other) const {
        return other.XMax() > XMin() && other.XMin() < XMax() && other.YMax() > YMin() && other.YMin() < YMax();
    }

    bool operator==(const BasicRect &) const = default;
};
using Rect = BasicRect<Vector2>;
using RectInt = BasicRect<Vector2Int>;

// A rotation in space. Rotations are combined from right to left: (a * b) * v rotates v by b first.
struct Quaternion {
    float x = 0, y = 0, z = 0, w = 1;

    static const Quaternion Identity;

    // Rotates about z, then x, then y.
    static Quaternion Euler(const Vector3 &degrees);
    static Quaternion Euler(float x, float y, float z) { return Euler({x, y, z}); }
    static Quaternion AngleAxis(float degrees, const Vector3 &axis);
    // Rotates the z axis into the direction, and the y axis as near to `up` as possible. A direction of length 0 gives
    // no rotation.
    static Quaternion LookRotation(const Vector3 &forward, const Vector3 &up = Vector3::Up);
    // The shortest rotation from one direction to the other.
    static Quaternion FromToRotation(const Vector3 &from, const Vector3 &to);

    // The angles from which Euler() makes this rotation, each from 0 up to 360.
    Vector3 EulerAngles() const;
    Quaternion Inverse() const;
    // The same rotation with length 1; a quaternion of length 0 gives no rotation.
    Quaternion Normalized() const;

    friend constexpr Quaternion operator*(const Quaternion &a, const Quaternion &b) {
        return {a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y + a.y * b.w + a.z * b.x - a.x * b.z,
                a.w * b.z + a.z * b.w + a.x * b.y - a.y * b.x, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
    }
    friend Vector3 operator*(const Quaternion &rotation, const Vector3 &vector);
    // Nearly equal rotations are equal. A quaternion and its negative are not, though they rotate alike.
    friend constexpr bool operator==(const Quaternion &a, const Quaternion &b) {
        return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w > 0.999999f;
    }
};
inline constexpr Quaternion Quaternion::Identity{};

// A transformation of space. It acts on columns: (a * b) transforms by b first.
struct Matrix4x4 {
    // Column after column, as OpenGL takes them.
    std::array<float, 16> elements{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

    static const Matrix4x4 Identity;

    // Scales, then rotates, then moves.
    static Matrix4x4 TRS(const Vector3 &position, const Quaternion &rotation, const Vector3 &scale);
    // Ortho and Perspective turn a view along +z into OpenGL's clip space, where near is -1 and far is 1.
    static Matrix4x4 Ortho(float left, float right, float bottom, float top, float near, float far);
    // The field of view is the vertical one.
    static Matrix4x4 Perspective(float fieldOfView, float aspect, float near, float far);

    constexpr float &operator()(int row, int column) { return elements[column * 4 + row]; }
    constexpr float operator()(int row, int column) const { return elements[column * 4 + row]; }

    // All zeros if the matrix has no inverse, as under a scale of 0.
    Matrix4x4 Inverse() const;

    Vector3 MultiplyPoint(const Vector3 &point) const;
    // Transforms a direction: it is turned and scaled, but not moved.
    Vector3 MultiplyVector(const Vector3 &vector) const;
    // Transforms a point and divides by the resulting w: for perspectives.
    Vector3 ProjectPoint(const Vector3 &point) const;

    Vector3 Position() const { return {elements[12], elements[13], elements[14]}; }
    // The rotation and scale that TRS made the matrix from. Only approximate if rotations and uneven scales were
    // combined.
    Quaternion Rotation() const;
    Vector3 Scale() const;

    friend Matrix4x4 operator*(const Matrix4x4 &a, const Matrix4x4 &b);
    friend Vector4 operator*(const Matrix4x4 &matrix, const Vector4 &vector);
    bool operator==(const Matrix4x4 &) const = default;
};
inline constexpr Matrix4x4 Matrix4x4::Identity{};

// An axis-aligned box, given by its centre and its half sizes.
struct Bounds {
    Vector3 center;
    Vector3 extents;

    static constexpr Bounds MinMax(const Vector3 &min, const Vector3 &max) {
        return {(min + max) / 2, (max - min) / 2};
    }

    constexpr Vector3 Min() const { return center - extents; }
    constexpr Vector3 Max() const { return center + extents; }
    constexpr Vector3 Size() const { return extents * 2; }

    // Grows just enough to contain the point or the other box.
    void Encapsulate(const Vector3 &point) { Encapsulate(Bounds{point, {}}); }
    void Encapsulate(const Bounds &other);
    // A point on a face is inside, and boxes that only touch intersect.
    bool Contains(const Vector3 &point) const;
    bool Intersects(const Bounds &other) const;

    bool operator==(const Bounds &) const = default;
};

// A half-line, such as the one under the pointer.
struct Ray {
    Vector3 origin;
    Vector3 direction = Vector3::Forward;

    constexpr Vector3 PointAt(float distance) const { return origin + direction * distance; }
};

namespace Math {

template <typename V>
concept Vector = std::derived_from<V, VectorOperators<V, float>> || std::derived_from<V, VectorOperators<V, int>>;
template <typename V>
concept FloatVector = Vector<V> && V::isFloating;
// The type of a second argument. It makes the compiler take V from the first one alone, and convert the second one to
// V.
template <typename V>
using Like = std::type_identity_t<V>;

template <Vector V>
constexpr auto Dot(const V &a, const Like<V> &b) {
    return (a * b).Sum();
}
constexpr Vector3 Cross(const Vector3 &a, const Vector3 &b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
// Component by component.
template <Vector V>
constexpr V Min(const V &a, const Like<V> &b) {
    return V::Combine(a, b, [](auto left, auto right) { return std::min(left, right); });
}
template <Vector V>
constexpr V Max(const V &a, const Like<V> &b) {
    return V::Combine(a, b, [](auto left, auto right) { return std::max(left, right); });
}

template <Vector V>
float Distance(const V &a, const Like<V> &b) {
    return (a - b).Magnitude();
}
template <FloatVector V>
constexpr V LerpUnclamped(const V &from, const Like<V> &to, float t) {
    return from + (to - from) * t;
}
template <FloatVector V>
constexpr V Lerp(const V &from, const Like<V> &to, float t) {
    return LerpUnclamped(from, to, Clamp01(t));
}
template <FloatVector V>
V MoveTowards(const V &current, const Like<V> &target, float maxStep) {
    const float distance = Distance(current, target);
    return distance <= maxStep || distance == 0 ? V(target) : current + (target - current) / distance * maxStep;
}
template <FloatVector V>
V ClampMagnitude(const V &vector, float maxLength) {
    return vector.SqrMagnitude() > maxLength * maxLength ? vector.Normalized() * maxLength : vector;
}

// In degrees from 0 to 180; 0 if one of the vectors has no length.
float Angle(const Vector3 &a, const Vector3 &b);
// In degrees from -180 to 180, counter-clockwise positive.
float SignedAngle(const Vector2 &from, const Vector2 &to);

inline Vector2Int RoundToInt(const Vector2 &v) { return {RoundToInt(v.x), RoundToInt(v.y)}; }
inline Vector2Int FloorToInt(const Vector2 &v) { return {FloorToInt(v.x), FloorToInt(v.y)}; }
inline Vector2Int CeilToInt(const Vector2 &v) { return {CeilToInt(v.x), CeilToInt(v.y)}; }
inline Vector3Int RoundToInt(const Vector3 &v) { return {RoundToInt(v.x), RoundToInt(v.y), RoundToInt(v.z)}; }
inline Vector3Int FloorToInt(const Vector3 &v) { return {FloorToInt(v.x), FloorToInt(v.y), FloorToInt(v.z)}; }

float Angle(const Quaternion &a, const Quaternion &b);
// Slerp and Lerp go the shorter way round: Slerp at an even speed, Lerp cheaper and a little faster in the middle.
Quaternion Slerp(const Quaternion &from, const Quaternion &to, float t);
Quaternion Lerp(const Quaternion &from, const Quaternion &to, float t);
Quaternion RotateTowards(const Quaternion &from, const Quaternion &to, float maxDegrees);

}

}

template <>
struct std::hash<Foundation::Vector2Int> {
    size_t operator()(const Foundation::Vector2Int &v) const noexcept {
        const uint64_t mixed = (uint64_t(uint32_t(v.x)) << 32 | uint32_t(v.y)) * 0x9E3779B97F4A7C15;
        return mixed ^ mixed >> 32;
    }
};
template <>
struct std::hash<Foundation::Vector3Int> {
    size_t operator()(const Foundation::Vector3Int &v) const noexcept {
        return std::hash<Foundation::Vector2Int>()({int(std::hash<Foundation::Vector2Int>()(v.XY())), v.z});
    }
};

using namespace Foundation;

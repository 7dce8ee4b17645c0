#pragma once

#include "Foundation/Format.h"
#include "Foundation/Geometry.h"

#include <compare>
#include <cstdint>
#include <limits>

namespace PuzzleGame {

using Foundation::ToText;

// A fixed-point number with 32 fractional bits. Simulations use it for all times and positions, so that a game comes
// out the same on every machine. A result out of range becomes Min() or Max().
class Fix64 {
public:
    constexpr Fix64() = default;
    constexpr Fix64(int32_t whole) : raw(int64_t(whole) << 32) {}
    static constexpr Fix64 FromRaw(int64_t raw) {
        Fix64 number;
        number.raw = raw;
        return number;
    }
    static constexpr Fix64 FromFloat(double value) { return FromRaw(Wrap<int64_t>(value * 4294967296.0)); }
    static constexpr Fix64 Max() { return FromRaw(std::numeric_limits<int64_t>::max()); }
    static constexpr Fix64 Min() { return FromRaw(std::numeric_limits<int64_t>::min()); }

    constexpr int64_t Raw() const { return raw; }
    // Rounds down.
    constexpr int32_t ToInt() const { return int32_t(raw >> 32); }
    constexpr float ToFloat() const { return float(double(raw) / 4294967296.0); }

    friend constexpr Fix64 operator+(Fix64 a, Fix64 b) {
        int64_t sum;
        return __builtin_add_overflow(a.raw, b.raw, &sum) ? (b.raw < 0 ? Min() : Max()) : FromRaw(sum);
    }
    friend constexpr Fix64 operator-(Fix64 a, Fix64 b) {
        int64_t difference;
        return __builtin_sub_overflow(a.raw, b.raw, &difference) ? (b.raw < 0 ? Max() : Min()) : FromRaw(difference);
    }
    friend constexpr Fix64 operator-(Fix64 a) { return Fix64() - a; }
    friend constexpr Fix64 operator*(Fix64 a, Fix64 b) { return Limited((__int128(a.raw) * b.raw) >> 32); }
    // Division by zero gives the end of the range.
    friend constexpr Fix64 operator/(Fix64 a, Fix64 b) {
        // A shortcut for dividing by 1: most moves are one cell long, and the full division takes its time.
        if (b.raw == int64_t(1) << 32)
            return a;
        if (b.raw == 0)
            return a.raw < 0 ? Min() : Max();
        return Limited((__int128(a.raw) << 32) / b.raw);
    }
    constexpr Fix64 &operator+=(Fix64 other) { return *this = *this + other; }
    constexpr Fix64 &operator-=(Fix64 other) { return *this = *this - other; }

    friend constexpr bool operator==(Fix64, Fix64) = default;
    friend constexpr auto operator<=>(Fix64, Fix64) = default;

private:
    static constexpr Fix64 Limited(__int128 value) {
        return value > Max().raw ? Max() : value < Min().raw ? Min() : FromRaw(int64_t(value));
    }

    int64_t raw = 0;
};

constexpr Fix64 Abs(Fix64 value) { return value < Fix64() ? -value : value; }
std::string ToText(Fix64 value);

// Converts milliseconds, in which designers give times, to seconds.
constexpr Fix64 MsToSec(int32_t milliseconds) { return Fix64::FromRaw((int64_t(milliseconds) << 32) / 1000); }

// A position on the board. Cells are 1 wide, so the centre of the cell (0, 0) is at (0.5, 0.5).
struct Vector3Fix64 {
    Fix64 x, y, z;

    static constexpr Vector3Fix64 CenterOf(const Vector3Int &cell) {
        constexpr int64_t half = int64_t(1) << 31;
        return {Fix64(cell.x) + Fix64::FromRaw(half), Fix64(cell.y) + Fix64::FromRaw(half),
                Fix64(cell.z) + Fix64::FromRaw(half)};
    }
    constexpr Vector3Int ToCell() const { return {x.ToInt(), y.ToInt(), z.ToInt()}; }
    Vector3 ToVector3() const { return {x.ToFloat(), y.ToFloat(), z.ToFloat()}; }

    friend constexpr Vector3Fix64 operator+(const Vector3Fix64 &a, const Vector3Fix64 &b) {
        return {a.x + b.x, a.y + b.y, a.z + b.z};
    }
    friend constexpr Vector3Fix64 operator-(const Vector3Fix64 &a, const Vector3Fix64 &b) {
        return {a.x - b.x, a.y - b.y, a.z - b.z};
    }
    friend constexpr Vector3Fix64 operator*(const Vector3Fix64 &a, Fix64 factor) {
        return {a.x * factor, a.y * factor, a.z * factor};
    }
    friend constexpr bool operator==(const Vector3Fix64 &, const Vector3Fix64 &) = default;
};

}

/*
 * Computes smooth motion, colour conversion, rotations, matrices and box tests for the game's
 * left-handed space. Directions are normalized on entry, and the quaternion builders normalize
 * their results, because rotating a vector and inverting a rotation rely on length 1. Rotations
 * flow into matrices through TRS, which places the rotated and scaled axes in columns; Rotation
 * and Scale read them back from those columns. Text becomes a colour by way of Color32, and
 * colours return to text the same way, so both directions work in steps of 1/255. Nothing is kept
 * between calls: SmoothDamp's velocity belongs to the caller.
 */
#include "Foundation/Geometry.h"

#include "Foundation/Bytes.h"

#include <charconv>
#include <utility>

namespace Foundation {

// Moves like a critically damped spring: the distance to the target shrinks by a factor that falls
// exponentially with time. The caller must pass the same velocity variable on each call, since it
// carries the motion from one frame to the next. With a deltaTime of 0, both value and velocity
// stay as they are.
float Math::SmoothDamp(float current, float target, float &velocity, float smoothTime, float deltaTime,
                       float maxSpeed) {
    // Keeps the division below finite when smoothTime is 0 or negative.
    smoothTime = std::max(smoothTime, 0.0001f);
    const float frequency = 2 / smoothTime;
    const float x = frequency * deltaTime;
    // Close to e^-x, and steady for any length of a frame.
    const float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);

    // The speed is limited indirectly: a target farther away than this pulls no harder than one at
    // this distance.
    const float maxDistance = maxSpeed * smoothTime;
    const float distance = std::clamp(current - target, -maxDistance, maxDistance);
    const float step = (velocity + frequency * distance) * deltaTime;
    const float next = current - distance + (distance + step) * decay;

    // Positive only if next lies beyond the target as seen from current. From 0 to 10 with next =
    // 10.5, it is 10 * 0.5 > 0, so the result stops at 10 and the velocity is dropped; otherwise
    // the value would swing back.
    const bool passesTarget = (target - current) * (next - target) > 0;
    velocity = passesTarget ? 0 : (velocity - frequency * step) * decay;
    return passesTarget ? target : next;
}

// Each value must start with '#', because TryParse calls itself with it. Names are compared
// exactly, so "Red" is not found.
static constexpr std::pair<std::string_view, std::string_view> colorNames[] = {
    {"aqua", "#00FFFF"},    {"black", "#000000"},    {"blue", "#0000FF"},      {"brown", "#A52A2A"},
    {"cyan", "#00FFFF"},    {"darkblue", "#0000A0"}, {"fuchsia", "#FF00FF"},   {"gray", "#808080"},
    {"green", "#008000"},   {"grey", "#808080"},     {"lightblue", "#ADD8E6"}, {"lime", "#00FF00"},
    {"magenta", "#FF00FF"}, {"maroon", "#800000"},   {"navy", "#000080"},      {"olive", "#808000"},
    {"orange", "#FFA500"},  {"purple", "#800080"},   {"red", "#FF0000"},       {"silver", "#C0C0C0"},
    {"teal", "#008080"},    {"white", "#FFFFFF"},    {"yellow", "#FFFF00"},
};

std::optional<Color> Color::TryParse(std::string_view text) {
    if (!text.starts_with('#')) {
        const auto *entry = std::ranges::find(colorNames, text, &std::pair<std::string_view, std::string_view>::first);
        return entry != std::end(colorNames) ? TryParse(entry->second) : std::nullopt;
    }

    std::string digits;
    // The size includes the '#', so up to four digits count as short and are doubled: "#F80"
    // becomes "FF8800", then "FF8800FF". Wrong lengths never end up at 8 digits: "#12" gives 4,
    // "#12345" gives 5.
    const bool isShort = text.size() <= 5;
    for (const char digit : text.substr(1))
        digits.append(isShort ? 2 : 1, digit);
    if (digits.size() == 6)
        digits += "FF";

    uint32_t value = 0;
    const char *end = digits.data() + digits.size();
    // from_chars stops at the first character that is no hexadecimal digit, so comparing its end
    // rejects "#12345G". Eight digits always fit into 32 bits.
    if (digits.size() != 8 || std::from_chars(digits.data(), end, value, 16).ptr != end)
        return std::nullopt;
    // Red is in the highest byte. The bytes turn into a Color from 0 to 1 through Color32's
    // conversion.
    return Color32(value >> 24 & 255, value >> 16 & 255, value >> 8 & 255, value & 255);
}

// Alpha is left out, and channels above 1 come out as FF, since Color32 clamps them.
std::string Color::RgbDigits() const {
    const Color32 bytes = *this;
    return ToHex(Bytes{bytes.r, bytes.g, bytes.b}, LetterCase::Upper);
}

std::string ToText(const Color &color) {
    // Opacity is judged after rounding: an alpha of 0.999 becomes 255 and is not written.
    const uint8_t alpha = Color32(color).a;
    return "#" + color.RgbDigits() + (alpha < 255 ? ToHex(Bytes{alpha}, LetterCase::Upper) : "");
}

// Clamping comes first, since a brighter colour such as 1.5 would not fit into a byte. 0.25 gives
// 63.75, thus 64.
Color32::Color32(const Color &color) {
    const auto step = [](float channel) {
        return static_cast<uint8_t>(Math::RoundToInt(Math::Clamp01(channel) * 255));
    };
    *this = Color32(step(color.r), step(color.g), step(color.b), step(color.a));
}

// The rightmost factor acts first. Euler(0, 90, 0) turns Forward into Right.
Quaternion Quaternion::Euler(const Vector3 &degrees) {
    return AngleAxis(degrees.y, Vector3::Up) * AngleAxis(degrees.x, Vector3::Right) *
           AngleAxis(degrees.z, Vector3::Forward);
}

// A quaternion holds half the angle, because rotating a vector applies it twice. An axis of length
// 0 leaves only w, which means no rotation.
Quaternion Quaternion::AngleAxis(float degrees, const Vector3 &axis) {
    const float half = degrees * Math::RadiansPerDegree / 2;
    const Vector3 imaginary = axis.Normalized() * std::sin(half);
    return Quaternion{imaginary.x, imaginary.y, imaginary.z, std::cos(half)}.Normalized();
}

// The rotation from the axes of space to the given axes, which are at right angles and have length 1.
static Quaternion FromAxes(const Vector3 &right, const Vector3 &up, const Vector3 &forward) {
    // In terms of the wanted x, y, z and w, the differences are 4wx, 4wy and 4wz, the sums are
    // 4yz, 4zx and 4xy, and 1 + diagonal.Sum() is 4w².
    const Vector3 diagonal(right.x, up.y, forward.z);
    const Vector3 sums(up.z + forward.y, forward.x + right.z, right.y + up.x);
    const Vector3 differences(up.z - forward.y, forward.x - right.z, right.y - up.x);
    // All four formulas give the same rotation. The conditions avoid those with large rounding errors, whose `1 + ...`
    // is near 0.
    Quaternion scaled;
    // Each case yields the quaternion times four times one of its own components. A half turn
    // about y has the diagonal (-1, 1, -1), so the third case applies and gives (0, 4, 0, 0),
    // where the first would give only zeros.
    if (diagonal.Sum() > 0)
        scaled = {differences.x, differences.y, differences.z, 1 + diagonal.Sum()};
    else if (diagonal.x > std::max(diagonal.y, diagonal.z))
        scaled = {1 + diagonal.x - diagonal.y - diagonal.z, sums.z, sums.y, differences.x};
    else if (diagonal.y > diagonal.z)
        scaled = {sums.z, 1 - diagonal.x + diagonal.y - diagonal.z, sums.x, differences.y};
    else
        scaled = {sums.y, sums.x, 1 - diagonal.x - diagonal.y + diagonal.z, differences.z};
    return scaled.Normalized();
}

Quaternion Quaternion::LookRotation(const Vector3 &forward, const Vector3 &up) {
    const Vector3 direction = forward.Normalized();
    const Vector3 right = Math::Cross(up.Normalized(), direction).Normalized();
    // There is no sideways direction if forward or up has no length, or if both are parallel. The
    // shortest rotation then serves, and up has no influence.
    if (right == Vector3::Zero)
        return FromToRotation(Vector3::Forward, direction);
    return FromAxes(right, Math::Cross(direction, right), direction);
}

// The cross product has the sine of the angle as its length. Together with 1 + cosine this is the
// quaternion of half the angle, up to a factor that Normalized removes, so no angle needs
// computing.
Quaternion Quaternion::FromToRotation(const Vector3 &from, const Vector3 &to) {
    const Vector3 start = from.Normalized();
    const Vector3 end = to.Normalized();
    const float cosine = Math::Dot(start, end);
    // For opposite directions both the cross product and 1 + cosine vanish. Any axis at right
    // angles to start will do for the half turn.
    if (cosine < -0.999999f) {
        // Picks the axis that start is not close to, so that the cross product can't be near zero.
        const Vector3 axis = Math::Cross(start, std::abs(start.x) < 0.7f ? Vector3::Right : Vector3::Up);
        return AngleAxis(180, axis);
    }
    const Vector3 axis = Math::Cross(start, end);
    return Quaternion{axis.x, axis.y, axis.z, 1 + cosine}.Normalized();
}

Vector3 Quaternion::EulerAngles() const {
    // Elements of the rotation's matrix by row and column. They are doubles, so that the result is exactly the angles
    // that were set.
    const double qx = x, qy = y, qz = z, qw = w;
    // For y * x * z rotations, m12 is -sin(x), while m02 and m22 are the sine and cosine of y, and
    // m10 and m11 those of z, all times cos(x). atan2 cancels that common factor.
    const double m02 = 2 * (qx * qz + qw * qy), m12 = 2 * (qy * qz - qw * qx), m22 = 1 - 2 * (qx * qx + qy * qy);
    const double m10 = 2 * (qx * qy + qw * qz), m11 = 1 - 2 * (qx * qx + qz * qz);
    const double m20 = 2 * (qx * qz - qw * qy), m00 = 1 - 2 * (qy * qy + qz * qz);

    const auto degrees = [](double sine, double cosine) {
        const double angle = std::atan2(sine, cosine) * 180 / std::numbers::pi;
        const float positive = static_cast<float>(angle < 0 ? angle + 360 : angle);
        // Checked after the conversion to float, which can round an angle just below 360 up to
        // 360.
        return positive < 360 ? positive : 0;
    };
    // hypot is never negative, so the tilt lies within 90 degrees of level. Euler(120, 0, 0)
    // therefore comes back as (60, 180, 180), which is the same rotation.
    const float tilt = degrees(-m12, std::hypot(m02, m22));
    // When looking straight up or down, y and z rotate about the same axis, so y gets the whole angle.
    if (std::abs(m12) > 0.999999)
        return {tilt, degrees(-m20, m00), 0};
    return {tilt, degrees(m02, m22), degrees(m10, m11)};
}

// Holds only for length 1; nothing is divided by the length here.
Quaternion Quaternion::Inverse() const { return {-x, -y, -z, w}; }

Quaternion Quaternion::Normalized() const {
    const float length = std::sqrt(x * x + y * y + z * z + w * w);
    return length > 0 ? Quaternion{x / length, y / length, z / length, w / length} : Identity;
}

// Equals rotation * vector * inverse with fewer multiplications. The rotation must have length 1,
// or the vector gets distorted.
Vector3 operator*(const Quaternion &rotation, const Vector3 &vector) {
    const Vector3 axis(rotation.x, rotation.y, rotation.z);
    const Vector3 sideways = Math::Cross(axis, vector) * 2;
    return vector + sideways * rotation.w + Math::Cross(axis, sideways);
}

// The cosine of half the angle between two rotations; negative if the other way round is the shorter one.
static float Cosine(const Quaternion &a, const Quaternion &b) { return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w; }

// Only the ratio of the weights matters, since the sum is normalized.
static Quaternion WeightedSum(const Quaternion &a, float weightA, const Quaternion &b, float weightB) {
    return Quaternion{a.x * weightA + b.x * weightB, a.y * weightA + b.y * weightB, a.z * weightA + b.z * weightB,
                      a.w * weightA + b.w * weightB}
        .Normalized();
}

float Math::Angle(const Vector3 &a, const Vector3 &b) {
    const float lengths = a.Magnitude() * b.Magnitude();
    // Rounding can push the quotient slightly past 1, where acos would return NaN.
    return lengths > 0 ? std::acos(std::clamp(Dot(a, b) / lengths, -1.0f, 1.0f)) * DegreesPerRadian : 0;
}

// Sine and cosine both contain the two lengths, so the vectors need no normalizing. From Right to
// Up is 90.
float Math::SignedAngle(const Vector2 &from, const Vector2 &to) {
    return std::atan2(from.x * to.y - from.y * to.x, Dot(from, to)) * DegreesPerRadian;
}

// Takes the rotation that leads from a to b. The absolute value of w treats a quaternion and its
// negative alike, so the result is from 0 to 180. atan2 stays precise for tiny angles, unlike
// acos.
float Math::Angle(const Quaternion &a, const Quaternion &b) {
    const Quaternion between = a.Inverse() * b;
    return 2 * std::atan2(Vector3(between.x, between.y, between.z).Magnitude(), std::abs(between.w)) * DegreesPerRadian;
}

// A negative cosine means that `to` lies the long way round. Its negative is the same rotation on
// the near side, hence the negated weight.
Quaternion Math::Lerp(const Quaternion &from, const Quaternion &to, float t) {
    t = Clamp01(t);
    return WeightedSum(from, 1 - t, to, Cosine(from, to) < 0 ? -t : t);
}

Quaternion Math::Slerp(const Quaternion &from, const Quaternion &to, float t) {
    const float cosine = std::abs(Cosine(from, to));
    // About 3.6 degrees of rotation or less. For equal rotations both sines below would be 0, and
    // normalizing their sum would give Identity instead of the rotation.
    const bool isNearlyStraight = cosine > 0.9995f;
    if (isNearlyStraight)
        return Lerp(from, to, t);
    t = Clamp01(t);
    const float angle = std::acos(cosine);
    const float weightTo = std::sin(t * angle);
    // The usual division of both weights by sin(angle) is left out, since WeightedSum normalizes.
    return WeightedSum(from, std::sin((1 - t) * angle), to, Cosine(from, to) < 0 ? -weightTo : weightTo);
}

Quaternion Math::RotateTowards(const Quaternion &from, const Quaternion &to, float maxDegrees) {
    const float angle = Angle(from, to);
    // Equal rotations return here before the division, given a maxDegrees of at least 0. With 90
    // degrees to go and 30 allowed, t is 1/3.
    return angle <= maxDegrees ? to : Slerp(from, to, maxDegrees / angle);
}

static Vector3 Column(const Matrix4x4 &matrix, int column) {
    return {matrix(0, column), matrix(1, column), matrix(2, column)};
}

static Matrix4x4 FromColumns(const Vector4 &first, const Vector4 &second, const Vector4 &third, const Vector4 &fourth) {
    return {{first.x, first.y, first.z, first.w, second.x, second.y, second.z, second.w, third.x, third.y, third.z,
             third.w, fourth.x, fourth.y, fourth.z, fourth.w}};
}

// The columns are the places where the three axes end up, followed by the origin's.
Matrix4x4 Matrix4x4::TRS(const Vector3 &position, const Quaternion &rotation, const Vector3 &scale) {
    return FromColumns({rotation * Vector3::Right * scale.x, 0}, {rotation * Vector3::Up * scale.y, 0},
                       {rotation * Vector3::Forward * scale.z, 0}, {position, 1});
}

// With near 1 and far 11, z is mapped to 0.2 * z - 1.2, which is -1 at near and 1 at far.
Matrix4x4 Matrix4x4::Ortho(float left, float right, float bottom, float top, float near, float far) {
    const Vector3 size(right - left, top - bottom, far - near);
    return FromColumns({2 / size.x, 0, 0, 0}, {0, 2 / size.y, 0, 0}, {0, 0, 2 / size.z, 0},
                       {-(right + left) / size.x, -(top + bottom) / size.y, -(far + near) / size.z, 1});
}

// The 1 in the third column copies z into w, and dividing by w then makes distant things smaller.
// With near 1 and far 3, depth is (2z - 3) / z: -1 at near, 1 at far.
Matrix4x4 Matrix4x4::Perspective(float fieldOfView, float aspect, float near, float far) {
    const float scale = 1 / std::tan(fieldOfView * Math::RadiansPerDegree / 2);
    const float depth = far - near;
    return FromColumns({scale / aspect, 0, 0, 0}, {0, scale, 0, 0}, {0, 0, (far + near) / depth, 1},
                       {0, 0, -2 * far * near / depth, 0});
}

Matrix4x4 Matrix4x4::Inverse() const {
    // Cramer's rule. a to d are the upper three values of each column, x to w are the last row.
    const Matrix4x4 &m = *this;
    const Vector3 a = Column(m, 0), b = Column(m, 1), c = Column(m, 2), d = Column(m, 3);
    const float x = m(3, 0), y = m(3, 1), z = m(3, 2), w = m(3, 3);
    const Vector3 s = Math::Cross(a, b), t = Math::Cross(c, d);
    const Vector3 u = a * y - b * x, v = c * w - d * z;

    // For a matrix from TRS, u is zero and v is c, so this is the volume that the three scaled
    // axes span.
    const float determinant = Math::Dot(s, v) + Math::Dot(t, u);
    // Only a determinant of exactly 0 counts as not invertible; the factor 0 then clears every
    // element.
    const float factor = determinant == 0 ? 0 : 1 / determinant;
    const Vector3 rows[] = {Math::Cross(b, v) + t * y, Math::Cross(v, a) - t * x, Math::Cross(d, u) + s * w,
                            Math::Cross(u, c) - s * z};
    const float lastColumn[] = {-Math::Dot(b, t), Math::Dot(a, t), -Math::Dot(d, s), Math::Dot(c, s)};

    Matrix4x4 inverse;
    for (int row = 0; row < 4; row++) {
        inverse(row, 0) = rows[row].x * factor;
        inverse(row, 1) = rows[row].y * factor;
        inverse(row, 2) = rows[row].z * factor;
        inverse(row, 3) = lastColumn[row] * factor;
    }
    return inverse;
}

// Ignores the last row, so it suits matrices from TRS but not those from Perspective.
Vector3 Matrix4x4::MultiplyPoint(const Vector3 &point) const { return MultiplyVector(point) + Position(); }
Vector3 Matrix4x4::MultiplyVector(const Vector3 &vector) const {
    return Column(*this, 0) * vector.x + Column(*this, 1) * vector.y + Column(*this, 2) * vector.z;
}
// The resulting w must not be 0. Under Perspective it is the point's z.
Vector3 Matrix4x4::ProjectPoint(const Vector3 &point) const {
    const Vector4 projected = *this * Vector4(point, 1);
    return projected.XYZ() / projected.w;
}

// LookRotation normalizes the columns, so the scale drops out. If z is scaled to 0, its direction
// is recovered from the x and y axes.
Quaternion Matrix4x4::Rotation() const {
    const Vector3 up = Column(*this, 1);
    const Vector3 forward = Column(*this, 2);
    const bool isFlat = forward == Vector3::Zero;
    return Quaternion::LookRotation(isFlat ? Math::Cross(Column(*this, 0), up) : forward, up);
}

Vector3 Matrix4x4::Scale() const {
    const Vector3 x = Column(*this, 0), y = Column(*this, 1), z = Column(*this, 2);
    // A mirroring shows only in the sign of the volume, not on which axis it was, so x gets the
    // minus. A scale of (1, -1, 1) is read as (-1, 1, 1), and Rotation supplies the matching half
    // turn about z.
    const bool isMirrored = Math::Dot(Math::Cross(x, y), z) < 0;
    return {isMirrored ? -x.Magnitude() : x.Magnitude(), y.Magnitude(), z.Magnitude()};
}

// w decides how much of the movement applies: 1 for points, 0 for directions.
Vector4 operator*(const Matrix4x4 &matrix, const Vector4 &vector) {
    const Vector3 upper = matrix.MultiplyVector(vector.XYZ()) + matrix.Position() * vector.w;
    return {upper,
            matrix(3, 0) * vector.x + matrix(3, 1) * vector.y + matrix(3, 2) * vector.z + matrix(3, 3) * vector.w};
}

// Each column of the product is a applied to that column of b, including its last value, so
// projections combine correctly too.
Matrix4x4 operator*(const Matrix4x4 &a, const Matrix4x4 &b) {
    const auto column = [&](int index) { return a * Vector4(Column(b, index), b(3, index)); };
    return FromColumns(column(0), column(1), column(2), column(3));
}

// Works on the corners, since growing to one side moves the centre as well. A default Bounds is a
// point at the origin, which stays included: start from the first point instead.
void Bounds::Encapsulate(const Bounds &other) {
    *this = MinMax(Math::Min(Min(), other.Min()), Math::Max(Max(), other.Max()));
}

// The point is treated as a box of size 0.
bool Bounds::Contains(const Vector3 &point) const { return Intersects({point, {}}); }

// Boxes meet if on each axis their centres are no farther apart than their half sizes together:
// centres at 0 and 3 with extents 1 and 2 just touch.
bool Bounds::Intersects(const Bounds &other) const {
    const Vector3 distance = center - other.center;
    const Vector3 reach = extents + other.extents;
    return std::abs(distance.x) <= reach.x && std::abs(distance.y) <= reach.y && std::abs(distance.z) <= reach.z;
}

}

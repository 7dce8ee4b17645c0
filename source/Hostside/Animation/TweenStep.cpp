/*
 * Makes the steps that a TweenSequence plays: each factory wraps an action, which knows how to
 * change one thing, in a duration and an ease. The run calls Begin once, when it first shows the
 * step, and then passes those starting numbers to Apply together with the eased part of the way.
 * Apply works out the value from these two alone and not from what is set at present, so a step
 * can be shown at any moment, backwards or again. An ease may lead outside 0 to 1; the straight
 * movements follow it there, while paths and swings clamp it.
 */
#include "Hostside/Animation/TweenStep.h"

#include "Foundation/Random.h"

namespace Hostside {

namespace {

// Throws if there is no such member, instead of animating nothing for ever.
AnimatedMember MemberOf(Component *component, std::string_view name) {
    const AnimatedMember member = AnimatedMember::Find(Require(component, "component"), name);
    if (!member || member.Count() == 0)
        throw ArgumentError(Type::OfObject(*component).FullName() + " has no " + std::string(name) + " to animate");
    return member;
}

// Moves all numbers of a member from their values at the start to the given ones. A member named
// "rotation" is taken as angles in degrees, on whatever component it is.
class MemberTween final : public TweenAction {
public:
    MemberTween(Component *component, std::string_view name, const Numbers &to)
        : TweenAction(component), member(MemberOf(component, name)), isTurn(name == "rotation"), to(to) {}

    Numbers Begin() const override { return member.Get(); }
    void Apply(const Numbers &from, float part) const override {
        Numbers value;
        // From 350 to 10, the way is 20 and the value ends at 370, the same angle. From 0 to 720,
        // the shorter way is 0 and two whole turns are added, so the way is 720. From 0 to 270, it
        // turns back by 90.
        for (size_t i = 0; i < value.size(); ++i) {
            // A turn goes the shorter way round, plus as many whole turns as were asked for.
            const float way =
                isTurn ? Math::DeltaAngle(from[i], to[i]) + 360 * std::trunc(to[i] / 360) : to[i] - from[i];
            value[i] = from[i] + way * part;
        }
        member.Set(value);
    }

private:
    const AnimatedMember member;
    const bool isTurn;
    const Numbers to;
};

// Moves to a position, in a straight line or in jumps.
class MoveTween final : public TweenAction {
public:
    // The base is initialized before the members, so the pointer has gone through Require before
    // the reference is bound to it. With a power of 0 the way is straight, and fewer than one jump
    // counts as one.
    MoveTween(Transform *transform, const Vector3 &to, bool isLocal, float power = 0, int jumps = 1)
        : TweenAction(&Require(transform, "transform")), transform(*transform), isLocal(isLocal), to(to), power(power),
          jumps(float(std::max(1, jumps))) {}

    Numbers Begin() const override {
        const Vector3 position = isLocal ? transform.LocalPosition() : transform.Position();
        return {position.x, position.y, position.z};
    }
    void Apply(const Numbers &from, float part) const override {
        Vector3 position = Math::LerpUnclamped(Vector3(from[0], from[1], from[2]), to, part);
        // `leap` is the part of the current jump, and the parabola reaches `power` at its middle.
        // With 2 jumps, a part of 0.25 gives a leap of 0.5 and the full height; parts of 0.5 and 1
        // give 0, so each jump ends on the straight line and the last one at the target.
        const float leap = part * jumps - std::floor(part * jumps);
        position.y += 4 * power * leap * (1 - leap);
        isLocal ? transform.SetLocalPosition(position) : transform.SetPosition(position);
    }

private:
    // Usable only as long as the target exists. The run checks Target() before it calls Begin or
    // Apply.
    Transform &transform;
    const bool isLocal;
    const Vector3 to;
    const float power;
    const float jumps;
};

// Moves through points in the world. The curve is made of short straight pieces, and followed at an even pace.
class PathTween final : public TweenAction {
public:
    PathTween(Transform *transform, std::vector<Vector3> points)
        : TweenAction(&Require(transform, "transform")), transform(*transform), points(std::move(points)) {}

    Numbers Begin() const override {
        const Vector3 position = transform.Position();
        return {position.x, position.y, position.z};
    }
    // Measures the whole curve, takes the wanted share of its length and walks along the pieces
    // until that distance is used up. If 2 units are left and the first pieces measure 1 and 3,
    // the place is a third of the way into the second piece. All of this is computed anew in each
    // call, so the cost grows with the number of points.
    void Apply(const Numbers &from, float part) const override {
        const Vector3 start(from[0], from[1], from[2]);
        const int pieces = int(points.size()) * piecesBetweenPoints;
        float left = 0;
        for (int piece = 0; piece < pieces; ++piece)
            left += LengthOf(start, piece);
        left *= Math::Clamp01(part);

        int piece = 0;
        // Stops at the last piece at the latest, as rounding may leave a small rest at the end.
        for (; piece < pieces - 1 && LengthOf(start, piece) < left; ++piece)
            left -= LengthOf(start, piece);
        const float length = LengthOf(start, piece);
        // A piece has no length if points coincide; this avoids dividing by zero.
        const float way = length > 0 ? left / length : 1;
        transform.SetPosition(Math::Lerp(PlaceAt(start, piece), PlaceAt(start, piece + 1), way));
    }

private:
    static constexpr int piecesBetweenPoints = 10;

    float LengthOf(const Vector3 &start, int piece) const {
        return (PlaceAt(start, piece + 1) - PlaceAt(start, piece)).Magnitude();
    }
    // Returns where this straight piece of the curve begins. Between two points, the curve also depends on the points
    // before and after them.
    Vector3 PlaceAt(const Vector3 &start, int piece) const {
        // Piece 23 lies between the second and the third point, at t = 0.3. The number after the
        // last piece is valid too: it gives the last point itself.
        const int index = piece / piecesBetweenPoints;
        const float t = float(piece % piecesBetweenPoints) / piecesBetweenPoints;
        // Index 0 is the start, and `points` counts from 1. Indices beyond either end repeat the
        // end point, so the first and last stretch have neighbours too. `points` must not be
        // empty, which MoveAlong ensures.
        const auto point = [&](int i) { return i <= 0 ? start : points[std::min(size_t(i), points.size()) - 1]; };
        const Vector3 a = point(index - 1), b = point(index), c = point(index + 1), d = point(index + 2);
        // A Catmull-Rom spline: at t = 0 it gives b, so the curve goes through every point.
        return (b * 2 + (c - a) * t + (a * 2 - b * 5 + c * 4 - d) * (t * t) + (b * 3 - a - c * 3 + d) * (t * t * t)) *
               0.5f;
    }

    Transform &transform;
    const std::vector<Vector3> points;
};

// Swings a member of the transform, such as its position, about its value at the start, through the given offsets.
class SwingTween final : public TweenAction {
public:
    SwingTween(Transform *transform, std::string_view name, std::vector<Vector3> newPoints)
        : TweenAction(transform), member(MemberOf(transform, name)), points(std::move(newPoints)) {
        // With zero offsets at both ends, the swing begins and ends at the starting value. They
        // also guarantee the two points that Apply needs, even if no offsets are given.
        points.insert(points.begin(), Vector3::Zero);
        points.push_back(Vector3::Zero);
    }

    Numbers Begin() const override { return member.Get(); }
    void Apply(const Numbers &from, float part) const override {
        // Three offsets make five points and four legs: a part of 0.6 gives place 2.4, which is
        // 0.4 into the leg from point 2 to point 3. At a part of 1 the index stays at the last
        // leg, which is then shown at its end.
        const float place = Math::Clamp01(part) * float(points.size() - 1);
        const size_t index = std::min(size_t(place), points.size() - 2);
        const float way = Eased(EaseKind::Smooth, place - float(index));
        const Vector3 offset = Math::Lerp(points[index], points[index + 1], way);
        member.Set({from[0] + offset.x, from[1] + offset.y, from[2] + offset.z, 0});
    }

private:
    const AnimatedMember member;
    std::vector<Vector3> points;
};

// Hands a number to a function instead of changing a component, so it has no target. Both ends are
// given, and the starting numbers are ignored. The run calls `set` only when the eased part has
// changed, not in each frame.
class NumberTween final : public TweenAction {
public:
    NumberTween(float start, float end, Delegate<void(float)> set)
        : TweenAction(nullptr), start(start), end(end), set(std::move(set)) {}
    void Apply(const Numbers &, float part) const override { set(Math::LerpUnclamped(start, end, part)); }

private:
    const float start;
    const float end;
    const Delegate<void(float)> set;
};

}

TweenStep::TweenStep(float duration, std::unique_ptr<TweenAction> action, TweenEase ease)
    : duration(std::max(0.0f, duration)), ease(std::move(ease)), action(std::move(action)) {}

// A negative count repeats the step for ever. With `back`, every second round runs from the end to
// the start, so a step with 2 loops finishes where it began.
TweenStep &TweenStep::SetLoops(int count, bool back) {
    loops = count;
    goesBack = back;
    return *this;
}

TweenStep TweenStep::Move(Transform *transform, const Vector3 &position, float duration) {
    return {duration, std::make_unique<MoveTween>(transform, position, false)};
}

TweenStep TweenStep::MoveAlong(Transform *transform, std::vector<Vector3> points, float duration) {
    if (points.empty())
        throw ArgumentError("A way needs at least one point");
    return {duration, std::make_unique<PathTween>(transform, std::move(points))};
}

TweenStep TweenStep::MoveLocal(Transform *transform, const Vector3 &position, float duration) {
    return {duration, std::make_unique<MoveTween>(transform, position, true)};
}

TweenStep TweenStep::Jump(Transform *transform, const Vector3 &position, float power, int jumps, float duration) {
    return {duration, std::make_unique<MoveTween>(transform, position, false, power, jumps)};
}

TweenStep TweenStep::JumpLocal(Transform *transform, const Vector3 &position, float power, int jumps, float duration) {
    return {duration, std::make_unique<MoveTween>(transform, position, true, power, jumps)};
}

TweenStep TweenStep::Scale(Transform *transform, const Vector3 &scale, float duration) {
    return Change(transform, "scale", scale, duration);
}

// The name makes MemberTween turn the shorter way round.
TweenStep TweenStep::Rotate(Transform *transform, const Vector3 &degrees, float duration) {
    return Change(transform, "rotation", degrees, duration);
}

TweenStep TweenStep::Change(Component *component, std::string_view member, float value, float duration) {
    // The member itself converts the single value, so it is looked up here as well as in the
    // constructor.
    return {duration, std::make_unique<MemberTween>(component, member, MemberOf(component, member).Spread(value))};
}

TweenStep TweenStep::Change(Component *component, std::string_view member, const Vector3 &value, float duration) {
    return {duration, std::make_unique<MemberTween>(component, member, Numbers{value.x, value.y, value.z})};
}

TweenStep TweenStep::Change(Component *component, std::string_view member, const Color &value, float duration) {
    return {duration, std::make_unique<MemberTween>(component, member, Numbers{value.r, value.g, value.b, value.a})};
}

TweenStep TweenStep::Number(float from, float to, float duration, Delegate<void(float)> set) {
    return {duration, std::make_unique<NumberTween>(from, to, std::move(set))};
}

TweenStep TweenStep::Punch(Transform *transform, std::string_view member, const Vector3 &strength, float duration,
                           int vibrato, float elasticity) {
    std::vector<Vector3> points;
    // The swings change sides and fade out; `elasticity` scales those to the opposite side. A
    // strength of 10 with a vibrato of 4 and an elasticity of 0.5 gives 10, -3.75, 5 and -1.25.
    // With an elasticity of 0 it only returns to the start between swings.
    for (int i = 0; i < vibrato; ++i) {
        const float left = 1 - float(i) / float(vibrato);
        points.push_back(strength * (i % 2 == 0 ? left : -left * elasticity));
    }
    // Linear, since SwingTween already eases each leg; the legs all take the same time.
    return {duration, std::make_unique<SwingTween>(transform, member, std::move(points)), EaseKind::Linear};
}

TweenStep TweenStep::Shake(Transform *transform, std::string_view member, const Vector3 &strength, float duration,
                           int vibrato, float randomness) {
    // A generator of its own, since the game's random draws must not depend on what only looks nice.
    static RandomGenerator random;
    std::vector<Vector3> points;
    // All random draws happen here, when the step is made, so its loops repeat the same shake.
    float angle = random.NextFloat(0, 360);
    for (int i = 0; i < vibrato; ++i) {
        const float left = 1 - float(i) / float(vibrato);
        const Vector3 direction = Quaternion::Euler(0, 0, angle) * Vector3::Right;
        points.push_back(Vector3(direction.x, direction.y, i % 2 == 0 ? 1 : -1) * strength * left);
        // Half a turn leads to the opposite side, and `randomness` is the largest deviation from
        // that in degrees. With 0, the shake stays on one line in x and y.
        angle += 180 + random.NextFloat(-randomness, randomness);
    }
    return {duration, std::make_unique<SwingTween>(transform, member, std::move(points)), EaseKind::Linear};
}

}

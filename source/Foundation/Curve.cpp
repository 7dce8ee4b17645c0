/*
 * Evaluates curves and colour gradients that are given by keys over time. The constructors sort
 * the keys and AddKey inserts at the right place, because the lookups are binary searches that
 * need this order. AnimationCurve::Evaluate first brings the time into the range of the keys as
 * the wrap modes demand, then answers times at or beyond the ends directly, and interpolates
 * between two neighbours otherwise. A gradient looks up colour and alpha separately, with linear
 * interpolation.
 */
#include "Foundation/Curve.h"

#include "Foundation/Errors.h"

#include <algorithm>

namespace Foundation {

AnimationCurve::AnimationCurve(std::vector<Keyframe> unsorted) : keys(std::move(unsorted)) {
    // Keys of the same time keep their given order and form a jump: at that very time, the last of
    // them counts.
    std::ranges::stable_sort(keys, {}, &Keyframe::time);
}

AnimationCurve AnimationCurve::Linear(float startTime, float startValue, float endTime, float endValue) {
    // The same slope at both keys makes the cubic a straight line. From (0, 0) to (2, 10) it is 5,
    // and the value at time 1 is 5.
    const float slope = startTime == endTime ? 0 : (endValue - startValue) / (endTime - startTime);
    return AnimationCurve({{startTime, startValue, slope, slope}, {endTime, endValue, slope, slope}});
}
AnimationCurve AnimationCurve::EaseInOut(float startTime, float startValue, float endTime, float endValue) {
    // The tangents stay 0, so the curve is flat at both ends. From 0 to 1, a quarter of the time
    // gives about 0.16.
    return AnimationCurve({{startTime, startValue}, {endTime, endValue}});
}
AnimationCurve AnimationCurve::Constant(float startTime, float endTime, float value) {
    return Linear(startTime, value, endTime, value);
}

// The value at this time on the cubic curve that has the value and the slope of both keys.
static float Interpolate(const Keyframe &from, const Keyframe &to, float time) {
    // Calculating with an infinite slope would give infinity or NaN.
    if (std::isinf(from.outTangent) || std::isinf(to.inTangent))
        return from.value;
    // Never 0, since Evaluate passes a key at or before the time and one after it.
    const float length = to.time - from.time;
    const float t = (time - from.time) / length;
    const float rest = 1 - t;
    // Tangents are per unit of time, but t runs from 0 to 1 across the whole interval, so they are
    // scaled by its length.
    const float startSlope = from.outTangent * length;
    const float endSlope = to.inTangent * length;
    return rest * rest * ((1 + 2 * t) * from.value + t * startSlope) +
           t * t * ((1 + 2 * rest) * to.value - rest * endSlope);
}

float AnimationCurve::Evaluate(float time) const {
    if (keys.empty())
        return 0;
    time = WrappedTime(time);
    // Written as a negation so that NaN ends here, too. It would get past the next check, and the
    // search would then return the end.
    if (!(time > keys.front().time))
        return keys.front().value;
    if (time >= keys.back().time)
        return keys.back().value;
    // The time now lies strictly between the first and the last key, so `next` has a predecessor
    // and is never the end.
    const auto next = std::ranges::upper_bound(keys, time, {}, &Keyframe::time);
    return Interpolate(*std::prev(next), *next, time);
}

float AnimationCurve::WrappedTime(float time) const {
    const float start = keys.front().time;
    const float length = keys.back().time - start;
    const bool isWithin = time >= start && time <= start + length;
    // The time of the last key counts as within, so a loop reaches the last value there instead of
    // starting over. A length of 0 leaves nothing to repeat.
    if (isWithin || length <= 0)
        return time;
    switch (time < start ? preWrap : postWrap) {
    case CurveWrap::Loop:
        return start + Math::Repeat(time - start, length);
    case CurveWrap::PingPong:
        return start + Math::PingPong(time - start, length);
    case CurveWrap::Clamp:
        break;
    }
    // Clamping needs no change, because Evaluate returns the first or last value for times
    // outside.
    return time;
}

float AnimationCurve::EndTime() const {
    if (keys.empty())
        throw InvalidOperationError("A curve without keys has no end");
    return keys.back().time;
}

size_t AnimationCurve::AddKey(const Keyframe &key) {
    // Finds the first key that isn't earlier, so inserting before it keeps the order. With keys at
    // 0, 1 and 2, a key at 1.5 gets index 2, and the one at 2 moves to index 3.
    auto place = std::ranges::lower_bound(keys, key.time, {}, &Keyframe::time);
    if (place != keys.end() && place->time == key.time)
        *place = key;
    else
        place = keys.insert(place, key);
    return static_cast<size_t>(place - keys.begin());
}

static void RequireKey(const std::vector<Keyframe> &keys, size_t index) {
    if (index >= keys.size())
        throw OutOfRangeError("The curve has no such key");
}

// The keys after the removed one move down by one index.
void AnimationCurve::RemoveKey(size_t index) {
    RequireKey(keys, index);
    keys.erase(keys.begin() + static_cast<ptrdiff_t>(index));
}

void AnimationCurve::SmoothTangents(size_t index, float weight) {
    RequireKey(keys, index);
    // The slope from a key to the next one, which must exist. Keys of the same time give 0 instead
    // of a division by zero.
    const auto slopeAfter = [&](size_t start) {
        const Keyframe &from = keys[start];
        const Keyframe &to = keys[start + 1];
        return to.time > from.time ? (to.value - from.value) / (to.time - from.time) : 0;
    };
    const bool isFirst = index == 0;
    const bool isLast = index + 1 == keys.size();
    // A single key has no neighbours, so its tangents stay as they are.
    if (isFirst && isLast)
        return;
    // The first and the last key have only one neighbour, so both slopes are the same and the
    // weight has no effect.
    const float before = slopeAfter(isFirst ? index : index - 1);
    const float after = slopeAfter(isLast ? index - 1 : index);
    // With slopes of 2 and 4, a weight of 0 gives 3 and a weight of 0.5 gives 2.5.
    keys[index].inTangent = keys[index].outTangent = before * (1 + weight) / 2 + after * (1 - weight) / 2;
}

// The alphas are copied into keys of their own, because Evaluate replaces the alpha of the colour
// keys.
Gradient::Gradient(const Color &start, const Color &end)
    : Gradient({{0, start}, {1, end}}, {{0, start.a}, {1, end.a}}) {}

Gradient::Gradient(std::vector<ColorKey> colors, std::vector<AlphaKey> alphas)
    : colorKeys(std::move(colors)), alphaKeys(std::move(alphas)) {
    std::ranges::stable_sort(colorKeys, {}, &ColorKey::time);
    std::ranges::stable_sort(alphaKeys, {}, &AlphaKey::time);
}

// Interpolates between the keys before and after the time. Outside the keys, returns the value of the first or the last
// key.
template <typename Key, typename T>
static T ValueAt(const std::vector<Key> &keys, T Key::*value, float time, const T &none) {
    if (keys.empty())
        return none;
    // `next` is strictly later than the time, so the two keys used below never have the same time.
    const auto next = std::ranges::upper_bound(keys, time, {}, &Key::time);
    if (next == keys.begin())
        return keys.front().*value;
    if (next == keys.end())
        return keys.back().*value;
    const auto previous = std::prev(next);
    return Math::Lerp((*previous).*value, (*next).*value, Math::InverseLerp(previous->time, next->time, time));
}

// Colour and alpha may have different keys. If one of the lists is empty, only that part takes its
// default.
Color Gradient::Evaluate(float time) const {
    return ValueAt(colorKeys, &ColorKey::color, time, Color::White)
        .WithAlpha(ValueAt(alphaKeys, &AlphaKey::alpha, time, 1.0f));
}

}

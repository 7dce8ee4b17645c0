#pragma once

#include "Foundation/Geometry.h"

#include <vector>

namespace Foundation {

struct Keyframe {
    float time = 0;
    float value = 0;
    // The slopes, in value per time, with which the curve arrives and leaves. If either slope between two keys is
    // infinite, the curve keeps the value of the first key and jumps at the second.
    float inTangent = 0;
    float outTangent = 0;

    bool operator==(const Keyframe &) const = default;
};

// How a curve continues before its first and after its last key.
enum class CurveWrap { Clamp, Loop, PingPong };

// A value over time that designers draw: smooth from key to key. Reading it changes nothing, so any number of
// threads may share one.
class AnimationCurve {
public:
    AnimationCurve() = default;
    // The keys may come in any order.
    explicit AnimationCurve(std::vector<Keyframe> keys);

    static AnimationCurve Linear(float startTime, float startValue, float endTime, float endValue);
    static AnimationCurve EaseInOut(float startTime, float startValue, float endTime, float endValue);
    static AnimationCurve Constant(float startTime, float endTime, float value);

    // 0 for a curve without keys.
    float Evaluate(float time) const;

    bool IsEmpty() const { return keys.empty(); }
    // In the order of time.
    const std::vector<Keyframe> &Keys() const { return keys; }
    // The time of the last key; a curve without keys is an InvalidOperationError.
    float EndTime() const;

    // Returns the index of the new key, which replaces a key of the same time.
    size_t AddKey(const Keyframe &key);
    void RemoveKey(size_t index);
    // Gives the key the mean of the slopes before and after it. With a weight of 1 only the slope before it is used,
    // with -1 only the one after it.
    void SmoothTangents(size_t index, float weight = 0);

    CurveWrap PreWrap() const { return preWrap; }
    void SetPreWrap(CurveWrap wrap) { preWrap = wrap; }
    CurveWrap PostWrap() const { return postWrap; }
    void SetPostWrap(CurveWrap wrap) { postWrap = wrap; }

    bool operator==(const AnimationCurve &) const = default;

private:
    float WrappedTime(float time) const;

    std::vector<Keyframe> keys;
    CurveWrap preWrap = CurveWrap::Clamp;
    CurveWrap postWrap = CurveWrap::Clamp;
};

// A colour over a time from 0 to 1. The alpha has keys of its own; that of the colour keys is ignored.
class Gradient {
public:
    struct ColorKey {
        float time = 0;
        Color color;

        bool operator==(const ColorKey &) const = default;
    };
    struct AlphaKey {
        float time = 0;
        float alpha = 1;

        bool operator==(const AlphaKey &) const = default;
    };

    // White and opaque.
    Gradient() = default;
    Gradient(const Color &start, const Color &end);
    Gradient(std::vector<ColorKey> colorKeys, std::vector<AlphaKey> alphaKeys);

    Color Evaluate(float time) const;

    const std::vector<ColorKey> &ColorKeys() const { return colorKeys; }
    const std::vector<AlphaKey> &AlphaKeys() const { return alphaKeys; }

    bool operator==(const Gradient &) const = default;

private:
    std::vector<ColorKey> colorKeys;
    std::vector<AlphaKey> alphaKeys;
};

}

using namespace Foundation;

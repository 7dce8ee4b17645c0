/*
 * Counts a label from one number to another, frame by frame. SetValues stores both ends and shows
 * the first; the Tween methods then choose a function that turns a number into text and pass it to
 * Start, which replaces the running coroutine with a new Count. Count ends with the optional Pulse
 * and then calls onComplete. The ends stay stored, so a tween without new values repeats the last
 * count.
 */
#include "Game/UI/Text/TextNumberTween.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

static std::string AsWholeNumber(double value) { return ToText(Wrap<int32_t>(value)); }

// A precision of 2 builds the format "F2", so 1.5 is shown as 1.50.
static std::string WithDecimals(double value, int precision) { return ToText(float(value), Format("F{0}", precision)); }

// Puts one sprite tag per character in place of the number: 42 becomes <sprite index=4><sprite
// index=2>.
static std::string AsDigitSprites(double value) {
    std::string tags;
    for (const char digit : AsWholeNumber(value))
        tags += Format("<sprite index={0}>", digit);
    return tags;
}

void TextNumberTween::SetValues(int32_t startVal, int32_t endVal) {
    startValue = startVal;
    endValue = endVal;
    NumberText().SetText(AsWholeNumber(startValue));
}

void TextNumberTween::SetValues(float startVal, float endVal, int precision) {
    startValue = startVal;
    endValue = endVal;
    NumberText().SetText(WithDecimals(startValue, precision));
}

void TextNumberTween::TweenInt(Action onComplete) {
    // The ends may have been set as floats. Cutting off their fractions makes 2.9 to 7.5 count
    // from 2 to 7.
    Start(std::trunc(startValue), std::trunc(endValue), &AsWholeNumber, std::move(onComplete));
}

void TextNumberTween::TweenFloat(int precision, Action onComplete) {
    Start(
        startValue, endValue, [precision](double value) { return WithDecimals(value, precision); },
        std::move(onComplete));
}

void TextNumberTween::TweenSprite(Action onComplete) {
    Start(std::trunc(startValue), std::trunc(endValue), &AsDigitSprites, std::move(onComplete));
}

void TextNumberTween::TweenInt(int32_t startVal, int32_t endVal, Action onComplete) {
    SetValues(startVal, endVal);
    TweenInt(std::move(onComplete));
}

void TextNumberTween::TweenFloat(float startVal, float endVal, int precision, Action onComplete) {
    SetValues(startVal, endVal, precision);
    TweenFloat(precision, std::move(onComplete));
}

void TextNumberTween::TweenSprite(int32_t startVal, int32_t endVal, Action onComplete) {
    SetValues(startVal, endVal);
    TweenSprite(std::move(onComplete));
}

void TextNumberTween::TweenInt(const Vector3 &startEndValDur) {
    // The duration stays set for later tweens too.
    tweenDuration = startEndValDur.z;
    TweenInt(Wrap<int32_t>(startEndValDur.x), Wrap<int32_t>(startEndValDur.y));
}

void TextNumberTween::Start(double from, double to, Writer write, Action onComplete) {
    // Stopping in the middle of a pulse would leave the target at an in-between scale, so it is
    // reset first.
    if (!routine.IsOver() && pulseTargetTransform)
        pulseTargetTransform->SetLocalScale(Vector3::One);
    routine.Stop();
    // The old count has already been stopped here, so a call on an inactive label still ends it,
    // and the label keeps its text.
    if (!NumberText().Host()->IsActiveInHierarchy())
        return Console::Log("Object is inactive, skipping NumberTextTween routine");
    routine = Count(from, to, std::move(write), std::move(onComplete));
    StartRoutine(routine);
}

Routine TextNumberTween::Count(double from, double to, Writer write, Action onComplete) {
    // Read once, so SetDuration during a count only affects the next one.
    const float duration = tweenDuration;
    for (float time = 0, part = 0; part < 1;) {
        time += FrameTime::Delta();
        // From 100 to 200 in 2 seconds, part is 0.25 after half a second, which writes 125. A
        // duration of 0 jumps to the end value in the first frame and avoids a division by zero.
        part = duration > 0 ? Math::Clamp01(time / duration) : 1;
        NumberText().SetText(write(std::lerp(from, to, double(part))));
        co_await NextFrame();
    }
    // A curve needs at least two keys to count as a pulse.
    if (pulseAtEnd && pulseDuration > 0 && pulseCurve.Keys().size() > 1)
        co_await Pulse();
    onComplete();
}

Routine TextNumberTween::Pulse() {
    for (float elapsed = FrameTime::Delta(); elapsed < pulseDuration; elapsed += FrameTime::Delta()) {
        pulseTargetTransform->SetLocalScale(Vector3::One * pulseCurve.Evaluate(elapsed / pulseDuration));
        co_await NextFrame();
    }
    // The loop stops before the curve's end, so the normal scale is set here whatever the last key
    // says.
    pulseTargetTransform->SetLocalScale(Vector3::One);
}

void TextNumberTween::Describe(TypeDescription<TextNumberTween> type) {
    using Self = TextNumberTween;
    // TweenInt has several overloads; the cast picks the one that takes a Vector3.
    type.Base<Component>()
        .Fields<&Self::numberText, &Self::tweenDuration, &Self::pulseAtEnd, &Self::pulseTargetTransform,
                &Self::pulseDuration, &Self::pulseCurve>()
        .Method<static_cast<void (Self::*)(const Vector3 &)>(&Self::TweenInt)>("TweenInt");
}
DESCRIBED_TYPE(TextNumberTween, "Tarrowby.TextNumberTween")

}

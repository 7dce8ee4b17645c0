#pragma once

#include "Foundation/Curve.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// Counts a label from one number to another, and may pop at the end. A new count takes the place of a running one,
// whose caller is not called back; nor is anybody while the label is inactive.
class TextNumberTween final : public Component {
public:
    // In seconds.
    float Duration() const { return tweenDuration; }
    void SetDuration(float seconds) { tweenDuration = seconds; }
    float PulseDuration() const { return pulseDuration; }
    void SetPulseDuration(float seconds) { pulseDuration = seconds; }

    // Shows the first one.
    void SetValues(int32_t startVal, int32_t endVal);
    void SetValues(float startVal, float endVal, int precision);

    // Between the values that were set: whole numbers, so many decimals, or whole numbers whose digits are sprites.
    void TweenInt(Action onComplete = {});
    void TweenFloat(int precision, Action onComplete = {});
    void TweenSprite(Action onComplete = {});

    void TweenInt(int32_t startVal, int32_t endVal, Action onComplete = {});
    void TweenFloat(float startVal, float endVal, int precision, Action onComplete = {});
    void TweenSprite(int32_t startVal, int32_t endVal, Action onComplete = {});
    // For designers' calls; z is the duration.
    void TweenInt(const Vector3 &startEndValDur);
    void TweenInt(const Vector2Int &startEndVal) { TweenInt(startEndVal.x, startEndVal.y); }

    static void Describe(TypeDescription<TextNumberTween> type);

private:
    using Writer = Delegate<std::string(double value)>;

    Label &NumberText() const { return numberText ? *numberText : Require(GetComponent<Label>(), "label"); }
    void Start(double from, double to, Writer write, Action onComplete);
    Routine Count(double from, double to, Writer write, Action onComplete);
    Routine Pulse();

    // The one beside it, if none is named.
    Ref<Label> numberText;
    float tweenDuration = 0;
    bool pulseAtEnd = false;
    Ref<Transform> pulseTargetTransform;
    float pulseDuration = 0;
    // The scale over the time of the pop, from 0 to 1.
    AnimationCurve pulseCurve;

    Routine routine;
    // A float would not hold every whole number.
    double startValue = 0;
    double endValue = 0;
};

}

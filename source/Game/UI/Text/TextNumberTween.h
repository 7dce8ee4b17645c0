#pragma once

#include "Foundation/Curve.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// Counts a label from one number to another, with an optional pulse at the end. A new count replaces a running one,
// whose onComplete is never called. While the label is inactive, nothing is counted and onComplete isn't called.
class TextNumberTween final : public Component {
public:
    float Duration() const { return tweenDuration; }
    void SetDuration(float seconds) { tweenDuration = seconds; }
    float PulseDuration() const { return pulseDuration; }
    void SetPulseDuration(float seconds) { pulseDuration = seconds; }

    // Sets both values of the next count, and shows the first one.
    void SetValues(int32_t startVal, int32_t endVal);
    void SetValues(float startVal, float endVal, int precision);

    // Counts between the values that were set. TweenInt shows whole numbers, TweenFloat numbers with decimals, and
    // TweenSprite whole numbers whose digits are sprites.
    void TweenInt(Action onComplete = {});
    void TweenFloat(int precision, Action onComplete = {});
    void TweenSprite(Action onComplete = {});

    void TweenInt(int32_t startVal, int32_t endVal, Action onComplete = {});
    void TweenFloat(float startVal, float endVal, int precision, Action onComplete = {});
    void TweenSprite(int32_t startVal, int32_t endVal, Action onComplete = {});
    // Called by events that designers connect: x and y are the first and the last number, z is the duration.
    void TweenInt(const Vector3 &startEndValDur);
    void TweenInt(const Vector2Int &startEndVal) { TweenInt(startEndVal.x, startEndVal.y); }

    static void Describe(TypeDescription<TextNumberTween> type);

private:
    using Writer = Delegate<std::string(double value)>;

    Label &NumberText() const { return numberText ? *numberText : Require(GetComponent<Label>(), "label"); }
    void Start(double from, double to, Writer write, Action onComplete);
    Routine Count(double from, double to, Writer write, Action onComplete);
    Routine Pulse();

    // The label; if null, the one on the same object.
    Ref<Label> numberText;
    float tweenDuration = 0;
    bool pulseAtEnd = false;
    Ref<Transform> pulseTargetTransform;
    float pulseDuration = 0;
    // The scale during the pulse, over a time from 0 to 1.
    AnimationCurve pulseCurve;

    Routine routine;
    // Doubles, since a float can't hold every whole number.
    double startValue = 0;
    double endValue = 0;
};

}

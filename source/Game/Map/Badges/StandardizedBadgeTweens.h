#pragma once

#include "Hostside/Canvas/Image.h"
#include "Hostside/Frames/Routine.h"
#include "Hostside/Scene/SceneObject.h"

#include <deque>

namespace Hostside {
class Label;
}

namespace Tarrowby {

// Flies icons into a badge that has gained something, at most ten whatever the gain, and shows the gain as a number.
class StandardizedBadgeTweenController final : public Component {
public:
    static constexpr int32_t MAX_TWEEN_FLYOFF_SCORE_DELTA = 10;

    // Flies icons into the badge. onTweenComplete is called for each that lands, onLastTweenComplete after the last
    // one.
    void TweenFlyOffs(int32_t scoreDelta, Action onTweenComplete, Action onLastTweenComplete, Sprite *tweenSprite);
    void ResetTween();

    static void Describe(TypeDescription<StandardizedBadgeTweenController> type);

private:
    void FlyOff(float delay, bool isLast, Sprite *sprite);
    Image &TakeIcon();
    void OnTweenComplete(bool isLast);
    Routine BlendText();

    Ref<SceneObject> flyOffParticleObj;
    Ref<Transform> scoreParent;
    Ref<Component> startPos, endPos;
    float jumpPower = 0.1f;
    // The time that an icon flies, and the time from one icon's start to the next, in seconds.
    float jumpDuration = 0.6f;
    float scorePerDelay = 0.1f;
    Ref<Label> scoreLabel;
    // Not seconds: a counter grows by 0.3 in each frame until it reaches this value.
    float scoreTextFadeTime = 2.5f;
    Color textStartColor = Color::White;
    Color textEndColor = Color::White;

    Action onTweenCompleteAction, onLastTweenCompleteAction;
    std::deque<Ref<Image>> iconPool;
    Routine textLerpRoutine;
};

// A badge with a StandardizedBadgeTweenController.
class IStandardizedBadgeTweenController {
public:
    virtual ~IStandardizedBadgeTweenController() = default;
    virtual Tarrowby::StandardizedBadgeTweenController *StandardizedBadgeTweenController() const = 0;
    virtual int32_t ScoreDeltaToTween() const = 0;
    virtual Sprite *GetProgressSprite() const = 0;
};

}

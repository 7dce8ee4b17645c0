/*
 * Shows a gain of score by letting icons fly to a badge while a label with the amount changes its
 * colour and back. TweenFlyOffs stores two callbacks and starts one flight per point, up to a
 * limit; each landing calls the first callback, and the last icon's landing also the second. Icons
 * return to a pool when their sequence ends. The animator behaviour starts all this on entering
 * its state, and its callbacks steer the same animator.
 */
#include "Game/Map/Badges/StandardizedBadgeTweens.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/Randomizer.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Animation/AnimatorBehaviour.h"
#include "Hostside/Animation/TweenSequence.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

void StandardizedBadgeTweenController::TweenFlyOffs(int32_t scoreDelta, Action onTweenComplete,
                                                    Action onLastTweenComplete, Sprite *tweenSprite) {
    if (!tweenSprite) {
        Norvex::Services::GetLogger<StandardizedBadgeTweenController>().Error("Sprite Tween missing!");
    }
    scoreLabel->SetText("+" + ToText(scoreDelta));
    onTweenCompleteAction = std::move(onTweenComplete);
    onLastTweenCompleteAction = std::move(onLastTweenComplete);
    // The label shows the full amount; only the number of icons is limited. For a delta of 3 and a
    // scorePerDelay of 0.1 the delays are 0, 0.1 and 0.2, and the third icon is the last. A delta
    // of 0 starts no icon, so neither callback is called.
    const int32_t count = std::min(scoreDelta, MAX_TWEEN_FLYOFF_SCORE_DELTA);
    for (int32_t i = 0; i < count; ++i)
        FlyOff(scorePerDelay * float(i), i == count - 1, tweenSprite);
    // The old blend must stop before the new one starts, or both would set the label's colour.
    ResetTween();
    textLerpRoutine = StartRoutine(BlendText());
}

void StandardizedBadgeTweenController::ResetTween() {
    // A blend that is cut short leaves a mixed colour behind; one that ran to its end has restored
    // the start colour itself.
    if (textLerpRoutine && !textLerpRoutine.IsOver())
        scoreLabel->SetColor(textStartColor);
    textLerpRoutine.Stop();
}

Image &StandardizedBadgeTweenController::TakeIcon() {
    std::erase(iconPool, nullptr);
    if (iconPool.empty())
        return *Instantiate(flyOffParticleObj, scoreParent.Get())->GetComponent<Image>();
    Image &icon = *iconPool.front();
    iconPool.pop_front();
    icon.Host()->SetActive(true);
    icon.GetTransform()->SetAsLastSibling();
    return icon;
}

void StandardizedBadgeTweenController::FlyOff(float delay, bool isLast, Sprite *sprite) {
    Image &icon = TakeIcon();
    icon.SetSprite(sprite);
    Transform *const place = icon.GetTransform();
    Norvex::Randomizer &random = Norvex::RandomizerRegistry::Get("StandardizedBadgeTweens");
    // A random value of 0.75 shifts an icon by 0.02 and 0.5 not at all, so the icons don't all
    // start from one point.
    const auto scatter = [&random] { return (random.CreateFloat() - 0.5f) * 0.08f; };
    const float x = scatter(), y = scatter();
    place->SetPosition(startPos->GetTransform()->Position() + Vector3(x, y, 0));

    // Icons appear without the delay and only their flights are staggered. With a delay of 0.2 and
    // a jumpDuration of 0.4, the jump starts at 0.55 and lands at 0.95, just as the fade begins;
    // fade and shrinking both end at 1.3. A pooled icon begins unseen, as its last flight left it
    // at alpha 0 and scale zero.
    TweenSequence flight;
    flight.Insert(0, TweenStep::Change(&icon, "color.a", 1, 0.5f))
        .Insert(0.1f, TweenStep::Scale(place, {0.75f, 0.75f, 0}, 0.35f).SetEase(EaseKind::OutBack))
        .Insert(delay + 0.35f, TweenStep::Jump(place, endPos->GetTransform()->Position(), jumpPower, 1, jumpDuration)
                                   .SetEase(EaseKind::InBounce))
        .InsertCallback(delay + 0.35f + jumpDuration, {this, [this, isLast] { OnTweenComplete(isLast); }})
        .Insert(delay + 0.75f, TweenStep::Change(&icon, "color.a", 0, 0.35f))
        .Insert(delay + 0.85f, TweenStep::Scale(place, Vector3::Zero, 0.25f).SetEase(EaseKind::InBack))
        .LinkTo(Host())
        .OnEnded({this, [this, landed = Ref<Image>(&icon)] {
                      if (!landed)
                          return;
                      landed->Host()->SetActive(false);
                      iconPool.push_back(landed);
                  }});
}

void StandardizedBadgeTweenController::OnTweenComplete(bool isLast) {
    // For the last icon this order counts: its own landing is handled before the end of the whole
    // series.
    onTweenCompleteAction();
    if (isLast)
        onLastTweenCompleteAction();
}

Routine StandardizedBadgeTweenController::BlendText() {
    co_await WaitForSeconds(0.15f);
    // Moves by frames, not seconds. With a scoreTextFadeTime of 2, count is 1, 1.3, 1.6 and 1.9,
    // so four frames show shares from 0.5 to 0.95. A value of 1 or less skips the blend.
    for (float count = 1; count < scoreTextFadeTime; count += 0.3f) {
        scoreLabel->SetColor(Math::Lerp(textStartColor, textEndColor, count / scoreTextFadeTime));
        co_await NextFrame();
    }
    co_await WaitForSeconds(1);
    for (float count = 1; count < scoreTextFadeTime; count += 0.3f) {
        scoreLabel->SetColor(Math::Lerp(textEndColor, textStartColor, count / scoreTextFadeTime));
        co_await NextFrame();
    }
    // The loop ends just short of the start colour, so it is set exactly here.
    scoreLabel->SetColor(textStartColor);
}

void StandardizedBadgeTweenController::Describe(TypeDescription<StandardizedBadgeTweenController> type) {
    using Self = StandardizedBadgeTweenController;
    type.Base<Component>()
        .Fields<&Self::flyOffParticleObj, &Self::scoreParent, &Self::startPos, &Self::endPos, &Self::jumpPower,
                &Self::jumpDuration, &Self::scoreLabel, &Self::scoreTextFadeTime, &Self::textStartColor,
                &Self::textEndColor, &Self::scorePerDelay>();
}
DESCRIBED_TYPE(StandardizedBadgeTweenController, "Tarrowby.StandardizedBadgeTweenController")

// Flies icons into a badge as soon as its animator enters the state for gains.
class StandardizedBadgeGainStarsBehavior final : public AnimatorBehaviour {
public:
    // The state names must match those in the animator, as states are played and compared by name.
    static constexpr std::string_view PLAY_GAIN_STAR_STATE = "PlayGainStar";
    static constexpr std::string_view IDLE_STATE = "DefaultIdle";
    static constexpr std::string_view STARS_COMPLETE = "StarsComplete";

    static void Describe(TypeDescription<StandardizedBadgeGainStarsBehavior> type) { type.Base<AnimatorBehaviour>(); }

private:
    void OnStateEntered(Animator &animator, const AnimatorStateInfo &state) override {
        const auto badge = animator.GetComponent<IStandardizedBadgeTweenController>();
        if (!badge)
            return;
        // Both fields must be set before the flights start, because the landing callbacks read
        // them.
        badgeAnimator = &animator;
        gainState = state.name;
        badge->StandardizedBadgeTweenController()->TweenFlyOffs(
            badge->ScoreDeltaToTween(), Delegate(this, &StandardizedBadgeGainStarsBehavior::OnLanded),
            Delegate(this, &StandardizedBadgeGainStarsBehavior::OnAllLanded), badge->GetProgressSprite());
    }
    void OnLanded() {
        if (badgeAnimator && !ShowsNotice())
            badgeAnimator->Play(PLAY_GAIN_STAR_STATE);
    }
    // Whether the animator shows a notice by now. That must not be interrupted, as the map waits for its end.
    bool ShowsNotice() const {
        const std::string_view state = badgeAnimator->CurrentState().name;
        // Any name besides these three counts as a notice, so a state added to the animator does
        // too.
        return state != gainState && state != PLAY_GAIN_STAR_STATE && state != IDLE_STATE;
    }
    void OnAllLanded() {
        // Set even while a notice shows, unlike the replay in OnLanded.
        if (badgeAnimator)
            badgeAnimator->SetTrigger(STARS_COMPLETE);
    }

    Ref<Animator> badgeAnimator;
    std::string gainState;
};
DESCRIBED_TYPE(StandardizedBadgeGainStarsBehavior, "Tarrowby.StandardizedBadgeGainStarsBehavior")

}

/*
 * Shows the event on the map and leads the player into its levels. Initialize loads the theme and
 * gives the slider an id of its own; after that the progress, the timer and the slider are drawn
 * from the event model whenever they are asked for. Whether the start popup has been seen is the
 * state that most depends on: it decides the pip, what a tap opens, and what the slider shows.
 */
#include "Game/LiveEvents/SideContent/FlexibleSideContentLevelProgression.h"
#include "Game/LiveEvents/SideContent/FlexibleSideContentPopups.h"
#include "Game/Map/Badges/StandardBadgeSliderController.h"
#include "Game/Map/Badges/StandardBadgeView.h"
#include "Game/Map/Badges/StandardEventModelBadge.h"

#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// The badge that leads to the event's own levels. Its ring shows the progress to the next reward.
class FlexibleSideContentBadge final : public StandardEventModelBadge<FlexibleSideContentGemModel>,
                                       public BadgeWithStandardSlider {
public:
    void Show() override;

    // Until Initialize has set the id, the badge offers no slider.
    std::vector<std::string> SliderIds() const override {
        return uniqueSliderId.empty() ? std::vector<std::string>() : std::vector{uniqueSliderId};
    }
    bool IsSliderPlayable(std::string_view) const override { return true; }
    void PlaySlideOut(const std::string &sliderId, Delegate<void(bool isShown)> onComplete) override;

    static void Describe(TypeDescription<FlexibleSideContentBadge> type);

protected:
    void Initialize() override;
    void UpdateProgress() override;
    void UpdateTimer(int64_t timeLeft) override;
    float GetAnimationTimeInternal() const override { return 0; }
    std::string GetAnalyticsItemID() const override;

private:
    void OnThemeLoaded(const FlexibleSideContentThemeData *theme);
    std::string LevelsToRewardText() const;

    Ref<StandardBadgeView> view;
    Ref<Animator> animator;
    // What the slider shows until the player has seen the start popup. Then, and for premium events, it shows a text.
    Ref<Sprite> badgeSliderSprite;
    Ref<SceneObject> premiumEventParticles;
    // Gives the slider its gold skin, its text and its particles, whether or not the start popup
    // has been seen.
    bool premiumEvent = false;
    Color defaultBottomContainerColor = Color::White;
    Color lowTimeBottomContainerColor = Color::White;

    // Stays empty if there was no model in Initialize.
    std::string uniqueSliderId;
};

void FlexibleSideContentBadge::Initialize() {
    FlexibleSideContentGemModel *const model = EventModel();
    if (!model)
        return;
    StandardEventModelBadge::Initialize();
    model->LoadThemeData(Delegate(this, &FlexibleSideContentBadge::OnThemeLoaded));
    // Contains the event's id, so that badges of different events answer to different sliders. An
    // event "abc" gives "flexibleSideContentBadgesSlider_abc"; an event without an id uses the
    // badge's own.
    uniqueSliderId = "flexibleSideContentBadgesSlider_" + (model->Id().empty() ? id : model->Id());
    UpdateProgress();
}

// Runs as a callback of the theme load, so the model is checked again here, and the view once more
// when the sprite arrives. Without a theme the badge keeps the icon it has.
void FlexibleSideContentBadge::OnThemeLoaded(const FlexibleSideContentThemeData *theme) {
    if (theme && EventModel())
        EventModel()->LoadThemeAsset<Sprite>(theme->badgeMainIcon, {this, [this](Sprite *sprite) {
                                                                        if (sprite && view)
                                                                            view->SetMainIconSprite(sprite);
                                                                    }});
}

void FlexibleSideContentBadge::UpdateProgress() {
    if (!view || !EventModel())
        return;
    // A target of 1 is the starting value, so the division below has a divisor even if the call
    // writes nothing.
    int32_t progress = 0, target = 1;
    EventModel()->GetCurrentProgressToNextReward(progress, target);
    // With 2 of 5 levels done the ring is filled to 0.4. Both values are converted first, since an
    // integer division would give 0 until the target is reached.
    view->SetInnerRadialProgressBarProgress(float(progress) / float(target));
    view->SetPipObjectActive(!EventModel()->StartPopupSeen());
}

void FlexibleSideContentBadge::UpdateTimer(int64_t timeLeft) {
    view->SetBottomContainerText(TimeFormat::MillisecondsToStdHumanReadableWithEnded(timeLeft));
    view->SetBottomContainerImageTint(IsOnLowTime() ? lowTimeBottomContainerColor : defaultBottomContainerColor);
}

// The order of the checks matters. An event that has ended opens the out-of-time screen even if
// its start popup was never seen; otherwise the first tap opens the start popup, and taps after it
// has been seen lead into the levels. An event with an empty id does nothing.
void FlexibleSideContentBadge::Show() {
    using ScreenType = FlexibleSideContentStartPopupConfig::ScreenType;
    FlexibleSideContentGemModel *const model = EventModel();
    if (!model || model->GemUserEvent()->Id.empty())
        return;
    if (model->IsEnded())
        FlexibleSideContentStartPopupConfig::Open(model->Id(), ScreenType::OutOfTime);
    else if (model->StartPopupSeen())
        FlexibleSideContentLevelProgression::Enter(*model);
    else
        FlexibleSideContentStartPopupConfig::Open(model->Id(), ScreenType::Start);
}

std::string FlexibleSideContentBadge::GetAnalyticsItemID() const {
    return EventModel() ? "fsc_badge_" + EventModel()->GemUserEvent()->Id : id;
}

std::string FlexibleSideContentBadge::LevelsToRewardText() const {
    if (!EventModel())
        return "";
    int32_t progress = 0, target = 1;
    EventModel()->GetCurrentProgressToNextReward(progress, target);
    // The text counts what is still missing: with 2 of 5 done it gets 3.
    return Services::Translation()->Translate(FlexibleSideContentConstants::LEVELS_TO_REWARD_KEY, target - progress);
}

void FlexibleSideContentBadge::PlaySlideOut(const std::string &sliderId, Delegate<void(bool isShown)> onComplete) {
    // A request for another slider is answered at once with false, so that the caller isn't left
    // waiting for this badge.
    if (sliderId != (uniqueSliderId.empty() ? "flexibleSideContentBadgesSlider" : uniqueSliderId))
        return onComplete(false);
    const bool isSeen = EventModel() && EventModel()->StartPopupSeen();
    // A badge on the right side of the screen has to slide towards the left.
    const bool slidesLeft = hudArea == HudArea::RIGHT;
    if (premiumEventParticles)
        premiumEventParticles->SetActive(premiumEvent);
    // A premium event always gets gold and the text. Any other is purple, with the text once the
    // start popup has been seen and the sprite before.
    if (premiumEvent || isSeen)
        sliderController->SlideOut(LevelsToRewardText(), premiumEvent ? BadgeSliderSkin::GOLD : BadgeSliderSkin::PURPLE,
                                   slidesLeft, std::move(onComplete));
    else
        sliderController->SlideOut(badgeSliderSprite.Get(), BadgeSliderSkin::PURPLE, slidesLeft, std::move(onComplete));
    // The trigger goes by the start popup alone, so an unseen premium event shows the text but
    // still plays "Started".
    animator->SetTrigger(isSeen ? "Progress" : "Started");
}

void FlexibleSideContentBadge::Describe(TypeDescription<FlexibleSideContentBadge> type) {
    using Self = FlexibleSideContentBadge;
    type.Base<StandardEventModelBadge>()
        .Fields<&Self::sliderController, &Self::view, &Self::animator, &Self::badgeSliderSprite,
                &Self::premiumEventParticles, &Self::premiumEvent, &Self::defaultBottomContainerColor,
                &Self::lowTimeBottomContainerColor>();
}
DESCRIBED_TYPE(FlexibleSideContentBadge, "Tarrowby.FlexibleSideContentBadge")

}

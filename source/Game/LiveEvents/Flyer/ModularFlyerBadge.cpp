/*
 * Draws a flyer's badge from the flyer's settings and saved state. UpdateProgress redraws it as a
 * whole: banner, icon, animation and pip. While the flyer runs with its timer on, ShowBanner asks
 * for timer updates, and UpdateTimer then changes only the banner's text and, once, its tint. When
 * the time is up, UpdateTimer completes the event with UpdateProgress as the callback, so that the
 * badge is drawn again. Both paths share lowTime, which keeps the low-time tint across redraws.
 */
#include "Game/LiveEvents/Flyer/ModularFlyerToken.h"
#include "Game/Map/Badges/StandardBadgeView.h"
#include "Game/Map/Badges/StandardEventModelBadge.h"

#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// The badge of a flyer, composed from the flyer's settings. It has a pip until the player has tapped it once.
class ModularFlyerBadge final : public StandardEventModelBadge<ModularFlyerGemModel> {
public:
    void Show() override;

    static void Describe(TypeDescription<ModularFlyerBadge> type);

protected:
    void UpdateProgress() override;
    void UpdateTimer(int64_t timeLeft) override;
    float GetAnimationTimeInternal() const override { return 0; }
    AnalyticsData GetAnalyticsData() const override {
        return EventModel() ? AnalyticsData(EventModel()->GetAnalyticsData()) : std::nullopt;
    }

private:
    using IconData = BadgeIconMapping::BadgeIconData;

    void ShowBanner();
    void ShowTimeLeft(int64_t timeLeft) {
        view->SetBottomContainerText(TimeFormat::MillisecondsToStdHumanReadableWithEnded(timeLeft));
    }
    Color DefaultTint() const;
    void ShowIcon(const IconData &icon);

    Ref<StandardBadgeView> view;
    Ref<ModularFlyerAssets> modularFlyerAssets;
    Color defaultBottomContainerColor, lowTimeBottomContainerColor;
    Ref<ClipPlayer> badgeAnimation;
    ModularFlyerToken token;
    Ref<SceneObject> bellSceneObject, lockSceneObject;

    // Set by UpdateTimer at the first update on low time and not reset afterwards. ShowBanner
    // reads it.
    bool lowTime = false;
};

void ModularFlyerBadge::UpdateProgress() {
    ModularFlyerGemModel *flyer = EventModel();
    if (!flyer)
        return;
    ShowBanner();
    // Null if the settings name no known icon. The view then keeps the icon it has, and nothing
    // suppresses the pip below.
    const IconData *icon = modularFlyerAssets->TryGetBadgeIconData(flyer->BadgeSprite());
    if (icon)
        ShowIcon(*icon);
    // The clip is played by the name that AddClip returns, so it has to be added first.
    if (AnimationClip *clip = modularFlyerAssets->TryGetBadgeAnimation(flyer->BadgeAnimation()))
        badgeAnimation->Play(badgeAnimation->AddClip(clip)->Name());
    view->SetLayout(
        {.HasPip = State() == PlayerFacingStates::PROGRESS && !flyer->BadgeClicked() && !(icon && icon->hidePip)});
}

void ModularFlyerBadge::ShowBanner() {
    const ModularFlyerGemModel &flyer = *EventModel();
    // If counts is true, the banner is a countdown.
    const bool isRunning = State() == PlayerFacingStates::PROGRESS, counts = isRunning && flyer.TimerOn();
    view->SetBottomContainerImageTint(counts && lowTime ? lowTimeBottomContainerColor : DefaultTint());
    // After the end the banner shows the end text, whatever timerOn and badgeText say.
    if (!isRunning)
        return view->SetBottomContainerText(TextOfFlyer(END_KEY));
    // With the timer on, badgeText is ignored. With the timer off and no text set, the banner's
    // text is left alone.
    if (counts) {
        AddUpdateQuestBadgeTimer();
        // Fills in the time at once; otherwise the old text would stay until the next timer
        // update.
        ShowTimeLeft(flyer.TimeLeft());
    } else if (const std::string text = flyer.BadgeText(); !text.empty()) {
        view->SetBottomContainerText(TextOfFlyer(text, flyer.BadgeTextV0()));
    }
}

// Falls back to the default tint for an empty key, and for a key that is neither an entry nor a
// colour itself.
Color ModularFlyerBadge::DefaultTint() const {
    const std::string key = EventModel()->BadgeTextBackgroundColor();
    return key.empty() ? defaultBottomContainerColor
                       : modularFlyerAssets->TryGetColor(key).value_or(defaultBottomContainerColor);
}

void ModularFlyerBadge::ShowIcon(const IconData &icon) {
    const std::string text = EventModel()->BadgeTokenText();
    // An unset sprite leaves the view's picture as it is. Bell and lock are set either way, so
    // that one icon's choice doesn't carry over to the next.
    if (icon.badgeSprite)
        view->SetMainIconSprite(icon.badgeSprite.Get());
    bellSceneObject->SetActive(!icon.hideBell);
    lockSceneObject->SetActive(icon.showLock);
    if (icon.badgeBackgroundOverride)
        view->SetBackgroundImageSprite(icon.badgeBackgroundOverride.Get());
    if (icon.badgeTextBorderOverride)
        view->SetBottomContainerBorderSprite(icon.badgeTextBorderOverride.Get());
    token.Show({.sprite = icon.badgeTokenSprite.Get(),
                .position = icon.badgeTokenPosition,
                .fontSize = icon.badgeTokenFontSize,
                .clip = icon.badgeTokenAnimationClip.Get(),
                .hasText = !text.empty(),
                .text = TextOfFlyer(text)});
}

void ModularFlyerBadge::UpdateTimer(int64_t timeLeft) {
    // The time is in milliseconds, so 1 is the smallest value that still shows a countdown.
    if (timeLeft < 1) {
        // The callback runs after success and failure alike, so the badge is redrawn in both
        // cases.
        EventModel()->OnTimerComplete(Delegate(this, &ModularFlyerBadge::UpdateProgress));
        return RemoveUpdateQuestBadgeTimer();
    }
    if (State() != PlayerFacingStates::PROGRESS || !EventModel()->TimerOn())
        return;
    // Testing lowTime first makes the tint change once instead of at each update.
    if (!lowTime && IsOnLowTime()) {
        view->SetBottomContainerImageTint(lowTimeBottomContainerColor);
        lowTime = true;
    }
    ShowTimeLeft(timeLeft);
}

// The tap is saved in the model, so that a later UpdateProgress leaves the pip off. The pip is
// also hidden directly, without waiting for that redraw.
void ModularFlyerBadge::Show() {
    if (EventModel())
        EventModel()->SetBadgeClicked(true);
    view->SetPipObjectActive(false);
    StandardEventModelBadge::Show();
}

void ModularFlyerBadge::Describe(TypeDescription<ModularFlyerBadge> type) {
    using Self = ModularFlyerBadge;
    type.Base<StandardEventModelBadge>()
        .Fields<&Self::view, &Self::modularFlyerAssets, &Self::defaultBottomContainerColor,
                &Self::lowTimeBottomContainerColor, &Self::badgeAnimation, &Self::token, &Self::bellSceneObject,
                &Self::lockSceneObject>();
}
DESCRIBED_TYPE(ModularFlyerBadge, "Tarrowby.ModularFlyerBadge")

}

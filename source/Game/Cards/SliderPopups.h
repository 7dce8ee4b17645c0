#pragma once

#include "Game/Flow/DisplayPopup.h"
#include "Game/Levels/Badges/ProgressBadges.h"
#include "Game/UI/BasePopup.h"

#include "Hostside/Canvas/ScrollView.h"
#include "Hostside/Text/Label.h"

// The bands that slide across the screen before and after a level, with the badges of live events.
namespace Tarrowby {

// Plays its badges one after the other, then sets the trigger "AnimsComplete", whose clip closes the popup. The popup
// takes no input itself; a tap on the dimmed screen ends it early.
class AchievementsSliderPopup : public BasePopup<> {
public:
    void OnShowComplete() override;
    void Close() override;
    void OnHideComplete() override;

    static void Describe(TypeDescription<AchievementsSliderPopup> type);

protected:
    bool Setup() override;
    virtual void GenerateBadges();
    virtual void SetText();

    Ref<Label> sliderText;
    int32_t badgeContext = ProgressBadgeContext::ACHIEVEMENTS;
    size_t badgeCount = 0;

private:
    // Merges the badges for tickets into one with the total, if some of the tickets are from an advert.
    void CheckForMultipleTicketBadges();
    void OnCanvasOverlayClick();
    void StopAnimating();
    void DestroyBadges();
    Routine AnimateBadges();
    Routine AnimateScroll();

    Ref<RectTransform> badgeContainer;
    // Both may be null.
    Ref<EventProgressBadgeManager> badgeManager;
    Ref<ScrollView> scrollRect;
    // After the last badge, in seconds.
    float pauseTime = 0;

    EventProgressBadgeManager::Badges destroyOnHide;
    std::vector<Ref<Animator>> badgeAnimators;
    Routine animateScroll;
    Routine animateBadges;
};

// Wishes the player luck.
class PreGameSliderPopup final : public AchievementsSliderPopup {
public:
    static void Describe(TypeDescription<PreGameSliderPopup> type);

protected:
    void OnCreated() override;
    void GenerateBadges() override;
    void SetText() override;

private:
    // collectionSlider is shown if there are progress badges, otherwise generalSlider.
    Ref<SceneObject> generalSlider;
    Ref<SceneObject> collectionSlider;
};

// Opens the popup that wishes the player luck, unless the configuration has switched that off.
class PreLevelGoodLuckBannerCheck final : public DisplayPopup {
public:
    static void Describe(TypeDescription<PreLevelGoodLuckBannerCheck> type);

protected:
    void PerformAction(Animator &animator) override;
};

}

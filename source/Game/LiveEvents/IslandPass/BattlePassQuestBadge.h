#pragma once

#include "Game/Map/Badges/BadgeWithNotices.h"
#include "Game/Map/Badges/ModelBadges.h"
#include "Game/UI/Sprites/ImageExtensions.h"

#include "Hostside/Frames/Routine.h"

namespace Hostside {
class AnimationClip;
class CanvasGroup;
class ClipPlayer;
}

namespace Tarrowby {

class AirshipChasePlayerAirshipSpriteTable;
class BattlePassMainQuestModel;
class StandardBadgeView;
struct BattlePassViewProgressEvent;

// The pass on the map: a ring that fills with each tier, how many rewards wait, and a notice of its next airship.
class BattlePassQuestBadge final : public WithSlider<BaseEventBadge> {
public:
    static constexpr std::string_view CLAIM_KEY = "local_notifs_claim";
    static constexpr std::string_view EARN_AIRSHIP_KEY = "pastrypass_mapBadgeSlider";

    // Fills the ring with what the last win has brought, tier by tier.
    Routine AnimateProgressBar();

    // --- Notices ---
    std::vector<std::string> SliderIds() const override { return {std::string(AIRSHIP)}; }
    bool IsSliderPlayable(std::string_view sliderId) const override;
    void PlaySlideOut(const std::string &sliderId, Delegate<void(bool isShown)> onComplete) override;

    static void Describe(TypeDescription<BattlePassQuestBadge> type);

protected:
    void OnCreated() override;
    void OnStart() override;
    bool IsReady() const override;
    void Initialize() override;
    void UpdateProgress() override { Refresh(); }
    void UpdateQuestBadgeTimer() override;
    void OnDestroyed() override;

private:
    static constexpr std::string_view AIRSHIP = "battlePassAirship";

    // None of another class.
    BattlePassMainQuestModel *Pass() const;
    // The first thing that the pass has to show, if it is that of a won level.
    std::shared_ptr<BattlePassViewProgressEvent> FirstProgress() const;
    void DropFirstProgress() const;

    void Refresh();
    void ShowRewards(const BattlePassMainQuestModel &pass, bool wantsPip);
    void ShowAirship() const;
    void HideFromChildren() const;
    void OnSkipAirshipFlow();
    void OnQuickWin() { quickWin = true; }

    Ref<StandardBadgeView> view;
    Ref<CanvasGroup> pipCanvas;
    // Glow while something can be claimed.
    Ref<SceneObject> RewardVfxOuter, RewardVfxInner;
    // In the notice.
    Ref<SceneObject> airShipPromoContainer;
    mutable WeakReferenceImage airshipWeakReferenceImage;
    Ref<AirshipChasePlayerAirshipSpriteTable> airshipSpriteTable;
    Ref<ClipPlayer> badgeAnimation;
    Ref<AnimationClip> rankUpAnimClip;
    Ref<ClipPlayer> pipAnimation;
    // For a pip that is still hidden, and for one that is shown.
    Ref<AnimationClip> pipPulseClip, pipPulseClipNoAlpha;
    // Seconds for a whole tier.
    float tweenDuration = 1;
    Ref<Image> bottomBanner;
    // Without and with something to claim.
    Color bannerBlueColor, bannerGreenColor;

    // The player has not seen the last level, and doesn't want to see what it brought.
    bool quickWin = false;
    // The banner says something else than the time.
    bool pauseTimer = false;
    Norvex::BusHandlers winHandlers;
};

}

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

// The pass's badge on the map. It has a ring that fills with each tier, shows how many rewards can be claimed, and has
// a notice about the next airship.
class BattlePassQuestBadge final : public WithSlider<BaseEventBadge> {
public:
    static constexpr std::string_view CLAIM_KEY = "local_notifs_claim";
    static constexpr std::string_view EARN_AIRSHIP_KEY = "pastrypass_mapBadgeSlider";

    // Fills the ring with the progress of the last win, tier by tier.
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

    // Null if the event isn't an Island Pass.
    BattlePassMainQuestModel *Pass() const;
    // The first of the events that the pass has still to show, if it is about a won level; else null.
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
    // Glow while a reward can be claimed.
    Ref<SceneObject> RewardVfxOuter, RewardVfxInner;
    // For the notice about the next airship.
    Ref<SceneObject> airShipPromoContainer;
    mutable WeakReferenceImage airshipWeakReferenceImage;
    Ref<AirshipChasePlayerAirshipSpriteTable> airshipSpriteTable;
    Ref<ClipPlayer> badgeAnimation;
    Ref<AnimationClip> rankUpAnimClip;
    Ref<ClipPlayer> pipAnimation;
    // The clips for a pip that is still hidden, and for one that is already shown.
    Ref<AnimationClip> pipPulseClip, pipPulseClipNoAlpha;
    // How long the ring takes to fill for a whole tier, in seconds.
    float tweenDuration = 1;
    Ref<Image> bottomBanner;
    // The banner's colours without and with something to claim.
    Color bannerBlueColor, bannerGreenColor;

    // True if the last level was won by a shortcut for tests, so that its items don't fly in.
    bool quickWin = false;
    // True while the banner shows another text than the time.
    bool pauseTimer = false;
    Norvex::BusHandlers winHandlers;
};

}

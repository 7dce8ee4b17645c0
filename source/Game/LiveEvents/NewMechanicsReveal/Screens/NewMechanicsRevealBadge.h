#pragma once

#include "Game/LiveEvents/NewMechanicsReveal/NewMechanicsRevealQuestModel.h"
#include "Game/LiveEvents/NewMechanicsReveal/Screens/PortalVfxViews.h"
#include "Game/Map/Badges/StandardBadgeView.h"
#include "Game/Map/Badges/StandardEventModelBadge.h"

#include "Hostside/Animation/ClipPlayer.h"

namespace Hostside {
class CanvasGroup;
}

namespace Tarrowby {

class GenericTooltip;
struct NewMechanicsRevealBadgeOpenPortalAnimationEvent;

// The portal's badge on the map: a bowl that shakes with each win, and the portal in it, which opens and closes.
class NewMechanicsRevealBadge final : public StandardEventModelBadge<NewMechanicsRevealQuestModel> {
public:
    static constexpr std::string_view eventEndsSoonKey = "src_Tooltip";

    void PlayMapAnimations() override;

    // Called by clips: the first at their end, the second when the progress ring should fill.
    void OnProgressAnimationComplete() { TryShowTooltip(); }
    void AnimationRadialInEvent();

    // Made for testers, but clips may call them, too.
    void DebugSetupObjectsTrue() const { ShowPortalObjects(true); }
    void DebugSetupObjectsFalse() const { ShowPortalObjects(false); }
    void DebugPlayOpenPortal() const { PlayOnBowl(mixingBowlOpenPortalAnimationClip); }
    void DebugPlayClosePortal() const { PlayOnBowl(mixingBowlClosePortalAnimationClip); }
    void DebugPlayShakeAnimation() const { PlayOnBowl(mixingBowlShakeAnimationClip); }

    static void Describe(TypeDescription<NewMechanicsRevealBadge> type);

protected:
    void OnEnabled() override;
    void OnDisabled() override;

    void UpdateProgressOnInitialize() override;
    void UpdateProgress() override;
    float GetAnimationTimeInternal() const override;
    void UpdateTimer(int64_t timeLeft) override;

private:
    using Clip = Ref<AnimationClip>;

    void OnPortalOpens(NewMechanicsRevealBadgeOpenPortalAnimationEvent &event);
    void UpdateUi(bool willAnimateProgress);
    void ShowPortalObjects(bool isOpen) const;
    void PlayOnBowl(const Clip &clip) const;
    std::string BottomText() const;
    // Whether the last level has closed the portal.
    bool HasJustClosed() const;
    bool IsCollecting() const;
    void TryShowTooltip();

    Ref<StandardBadgeView> view;
    Ref<NewMechanicsRevealCompletePortalVfxView> newMechanicsRevealCompletePortalVfxView;
    Ref<NewMechanicsPortalBubbleVfxView> newMechanicsPortalBubbleVfxView;
    Ref<NewMechanicsRevealPortalOrbView> newMechanicsRevealPortalOrbView;
    Ref<Image> openPortalImage, spoonImage;
    Ref<Image> raysImage, middleGlowImage, outerRingImage;
    std::vector<Ref<SceneObject>> closedPortalObjects, openPortalObjects;
    Ref<ClipPlayer> spoonBowlAnimation, bowlShakeAnimation;
    Clip spoonBowlAnimationClip;
    Clip mixingBowlShakeAnimationClip, mixingBowlShakeLastProgressAnimationClip, mixingBowlOpenPortalAnimationClip,
        mixingBowlClosePortalAnimationClip;
    Ref<GenericTooltip> eventEndsSoonTooltip;
    Color startBottomContainerColor, progressBottomContainerColor, progressBottomContainerColorOnLowTime,
        endBottomContainerColor;
    Ref<CanvasGroup> portalCanvasGroup;
    Ref<Hostside::Transform> portalParent;

    bool wasOnLowTime = false;
    // Whether the progress has been updated since the last animation on the map.
    bool updateProgressCalled = false;
    Norvex::BusHandlers openingHandlers;
};

}

#pragma once

#include "Game/LiveEvents/NewMechanicsReveal/NewMechanicsRevealQuestModel.h"
#include "Game/LiveEvents/NewMechanicsReveal/Screens/PortalBowl.h"
#include "Game/LiveEvents/NewMechanicsReveal/Screens/PortalInfoContents.h"

#include "Hostside/Canvas/Selectable.h"

// What the portal's popups are made of.
namespace Tarrowby {

class GenericTooltip;

// The line below the title, and the time left where the event has an end.
class NewMechanicsRevealSubtitleAndTimerComponent final : public Component {
public:
    void Setup(const NewMechanicsRevealQuestModel &portal) const;
    static void Describe(TypeDescription<NewMechanicsRevealSubtitleAndTimerComponent> type);

private:
    Ref<SceneObject> subtitleObject;
    Ref<Label> subtitleText;
    Ref<SceneObject> timerObject;
};

// The part of a popup with the event's magic bowl: how far the player has come, and what he will get.
class PortalProgressFace final : public Component {
public:
    static std::string TextOfWinsLeft(const NewMechanicsRevealQuestModel &portal);

    void Setup(const NewMechanicsRevealQuestModel &portal) const;
    // Also saves that the player has seen this progress.
    void Show(NewMechanicsRevealQuestModel &portal, const std::string &body, std::string_view buttonKey,
              bool fillsBowl) const;
    void ShowFreeCake(const NewMechanicsRevealQuestModel &portal, bool tellsByItself) const;

    static void Describe(TypeDescription<PortalProgressFace> type);

private:
    void ShowRewards(const NewMechanicsAssets &assets) const;

    Ref<Label> titleText, bodyText, ctaButtonText;
    Ref<NewMechanicsRevealPopupBowlAnimations> newMechanicsRevealPopupBowlAnimations;
    Ref<NewMechanicsRevealSubtitleAndTimerComponent> newMechanicsRevealSubtitleAndTimerComponent;
    std::vector<Ref<SceneObject>> rewardItems;
    std::vector<Ref<Image>> rewardItemSprites;
    Ref<GenericTooltip> freeSuperRainbowCakeTooltip;
    Ref<Button> freeSuperRainbowCakeTooltipButton;
};

// Switches an object on while the portal is drawn open.
class PortalOpenMark final : public Component {
public:
    static void Describe(TypeDescription<PortalOpenMark> type);

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void Refresh();

    Ref<SceneObject> mark;
};

// One of the pages that a popup shows in turn.
class PortalPage : public Component {
public:
    // Called while the popup is opening.
    virtual void Setup(NewMechanicsRevealQuestModel &portal) { eventModel = &portal; }
    void Begin();
    void Disable() { Host()->SetActive(false); }
    // Called by buttons, and by clips at their end: goes on to the next page.
    virtual void Finish();

    // Called when the page is finished. Set by the popup.
    Action StepDone;

    static void Describe(TypeDescription<PortalPage> type);

protected:
    // Called when the page is shown, if the event is still there.
    virtual void OnBegin(NewMechanicsRevealQuestModel &portal) {}
    // Null once the event has gone.
    NewMechanicsRevealQuestModel *Portal() const { return eventModel.Get(); }

private:
    Ref<NewMechanicsRevealQuestModel> eventModel;
};

// Announces the event, and starts it.
class NewMechanicsRevealStartPopupView final : public PortalPage {
public:
    void Setup(NewMechanicsRevealQuestModel &portal) override;
    static void Describe(TypeDescription<NewMechanicsRevealStartPopupView> type);

protected:
    void OnBegin(NewMechanicsRevealQuestModel &portal) override;

private:
    Ref<Image> mainImage;
    Ref<Label> titleText, bodyText, ctaText;
    Ref<NewMechanicsRevealSubtitleAndTimerComponent> newMechanicsRevealSubtitleAndTimerComponent;
    Ref<NewMechanicsRevealCompletePortalVfxView> newMechanicsRevealCompletePortalVfxView;
    Ref<NewMechanicsPortalBubbleVfxView> newMechanicsPortalBubbleVfxView;
};

// Explains the event, or what the open portal has brought.
class PortalInfoPage final : public PortalPage {
public:
    void Setup(NewMechanicsRevealQuestModel &portal) override;
    static void Describe(TypeDescription<PortalInfoPage> type);

protected:
    void OnBegin(NewMechanicsRevealQuestModel &portal) override;

private:
    PortalInfoHolder info;
    bool isOfOpenPortal = false;
};

// A page with the event's magic bowl. Needs a PortalProgressFace on the same object.
class PortalProgressPage : public PortalPage {
public:
    void Setup(NewMechanicsRevealQuestModel &portal) override;
    static void Describe(TypeDescription<PortalProgressPage> type);

protected:
    const PortalProgressFace &Face() const { return *GetComponent<PortalProgressFace>(); }
};

class NewMechanicsRevealStartProgressPopupView final : public PortalProgressPage {
public:
    // Leads on to the next level, unless the portal is open.
    void OnCtaClick();
    void OnInfoClick() const;
    static void Describe(TypeDescription<NewMechanicsRevealStartProgressPopupView> type);

protected:
    void OnBegin(NewMechanicsRevealQuestModel &portal) override;
};

class NewMechanicsRevealPortalOpeningAnimationPopupProgressView final : public PortalProgressPage {
public:
    static void Describe(TypeDescription<NewMechanicsRevealPortalOpeningAnimationPopupProgressView> type);

protected:
    void OnBegin(NewMechanicsRevealQuestModel &portal) override;
};

class NewMechanicsRevealPortalClosingAnimationPopupProgressView final : public PortalProgressPage {
public:
    static void Describe(TypeDescription<NewMechanicsRevealPortalClosingAnimationPopupProgressView> type);

protected:
    void OnBegin(NewMechanicsRevealQuestModel &portal) override;
};

// Plays a clip of the portal that opens or closes. The clip calls AnimationPortalOver at its end. It may also call
// AnimationBadgeUpdate, when the badge on the map should change.
class PortalAnimationPage : public PortalPage {
public:
    void Setup(NewMechanicsRevealQuestModel &portal) override;
    virtual void AnimationBadgeUpdate() {}
    virtual void AnimationPortalOver() { Finish(); }

    // Plays the portal's opening on the map's badge. Everything else shows the portal open from now on.
    static void OpenOnMap(NewMechanicsRevealQuestModel &portal);

    static void Describe(TypeDescription<PortalAnimationPage> type);

protected:
    void OnBegin(NewMechanicsRevealQuestModel &portal) override;

private:
    Ref<ClipPlayer> portalAnimation;
    Ref<AnimationClip> clip;
    Ref<NewMechanicsRevealCompletePortalVfxView> newMechanicsRevealCompletePortalVfxView;
};

class NewMechanicsRevealPortalOpeningAnimationPopupAnimationView final : public PortalAnimationPage {
public:
    void AnimationBadgeUpdate() override;
    // Ends the page only after a second, to leave time for the badge's animation.
    void AnimationPortalOver() override;
    static void Describe(TypeDescription<NewMechanicsRevealPortalOpeningAnimationPopupAnimationView> type);

protected:
    void OnDisabled() override { end.Stop(); }

private:
    Routine FinishLater();

    Routine end;
};

class NewMechanicsRevealPortalClosingAnimationPopupAnimationView final : public PortalAnimationPage {
public:
    static void Describe(TypeDescription<NewMechanicsRevealPortalClosingAnimationPopupAnimationView> type);
};

}

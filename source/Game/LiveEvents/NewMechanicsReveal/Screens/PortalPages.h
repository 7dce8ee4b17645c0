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

// The card with the bowl: how far the player has come, and what he will get.
class PortalProgressFace final : public Component {
public:
    // What is still to win, by the number of wins.
    static std::string TextOfWinsLeft(const NewMechanicsRevealQuestModel &portal);

    void Setup(const NewMechanicsRevealQuestModel &portal) const;
    // From now on the player has seen how far he has come.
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
    // While the popup is opening.
    virtual void Setup(NewMechanicsRevealQuestModel &portal) { eventModel = &portal; }
    void Begin();
    void Disable() { Host()->SetActive(false); }
    // For its buttons, and the end of its clips: on to what comes next.
    virtual void Finish();

    // Set by the popup.
    Action StepDone;

    static void Describe(TypeDescription<PortalPage> type);

protected:
    // It is on, and the event is still there.
    virtual void OnBegin(NewMechanicsRevealQuestModel &portal) {}
    // None once the event has gone.
    NewMechanicsRevealQuestModel *Portal() const { return eventModel.Get(); }

private:
    Ref<NewMechanicsRevealQuestModel> eventModel;
};

// Announces the event, which begins with that.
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

// How it works, or what the open portal has brought.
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

// The bowl. Beside it stands a PortalProgressFace.
class PortalProgressPage : public PortalPage {
public:
    void Setup(NewMechanicsRevealQuestModel &portal) override;
    static void Describe(TypeDescription<PortalProgressPage> type);

protected:
    const PortalProgressFace &Face() const { return *GetComponent<PortalProgressFace>(); }
};

class NewMechanicsRevealStartProgressPopupView final : public PortalProgressPage {
public:
    // On to the next level, unless the portal is open.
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

// Plays how the portal opens or closes. The clip calls AnimationBadgeUpdate where the badge is to follow, and
// AnimationPortalOver at its end.
class PortalAnimationPage : public PortalPage {
public:
    void Setup(NewMechanicsRevealQuestModel &portal) override;
    virtual void AnimationBadgeUpdate() {}
    virtual void AnimationPortalOver() { Finish(); }

    // The portal is drawn open, and its badge plays the same.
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
    // The badge gets a moment.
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

#pragma once

#include "Game/EventKit/Popups/PopupOfModel.h"
#include "Game/LiveEvents/NewMechanicsReveal/NewMechanicsRevealPopupConfigs.h"
#include "Game/LiveEvents/NewMechanicsReveal/NewMechanicsRevealQuestModel.h"
#include "Game/LiveEvents/NewMechanicsReveal/Screens/PortalPages.h"

// The popups of the magic bowl, whose portal opens after enough wins. The event begins with an invitation, the rules
// and the progress popup. The progress popup also opens after levels and from the badge. The portal's opening or
// closing is shown on the map, by a popup of its own, or by the progress popup.
namespace Tarrowby {

// Opens a popup that tells how the portal is opened, or what the open one has brought.
void ShowPortalInfo(const NewMechanicsRevealQuestModel &portal);

template <std::derived_from<EventPopupConfig> TConfig>
using PortalPopup = PopupOfModel<NewMechanicsRevealQuestModel, TConfig>;

// A popup that shows its pages one after the other, then closes.
template <std::derived_from<EventPopupConfig> TConfig>
class PortalPagesPopup : public PortalPopup<TConfig> {
public:
    void OnShowComplete() override;
    void OnHideComplete() override;

    static void Describe(TypeDescription<PortalPagesPopup> type) {
        type.template Base<PortalPopup<TConfig>>().template Field<&PortalPagesPopup::pages>("pages");
    }

protected:
    void Initialize() override;
    // Does nothing in a popup without a close button, whose pages have to be watched to the end.
    void OnAndroidBackButton() override;

private:
    void BeginPage(size_t index);

    std::vector<Ref<PortalPage>> pages;
};

class NewMechanicsRevealStartPopup final : public PortalPagesPopup<NewMechanicsRevealStartPopupConfig> {
public:
    static void Describe(TypeDescription<NewMechanicsRevealStartPopup> type);

protected:
    void Initialize() override;

private:
    Ref<SceneObject> freeSuperRainbowCakeObj;
};

class NewMechanicsRevealPortalOpeningCompleteAnimationPopup final
    : public PortalPagesPopup<NewMechanicsRevealPortalOpeningCompleteAnimationPopupConfig> {
public:
    static void Describe(TypeDescription<NewMechanicsRevealPortalOpeningCompleteAnimationPopup> type);
};

class NewMechanicsRevealPortalClosingCompleteAnimationPopup final
    : public PortalPagesPopup<NewMechanicsRevealPortalClosingCompleteAnimationPopupConfig> {
public:
    static void Describe(TypeDescription<NewMechanicsRevealPortalClosingCompleteAnimationPopup> type);
};

// Shows how far the player's wins have filled the magic bowl. If the portal is about to open, the next popup shows
// that; else the button leads to the next level.
class NewMechanicsRevealProgressPopup final : public PortalPopup<NewMechanicsRevealProgressPopupConfig> {
public:
    bool WillOpenPortal() const;
    void Display() override;
    void OnHideComplete() override;
    void OnCtaClick();
    void OnInfoClick() const;

    static void Describe(TypeDescription<NewMechanicsRevealProgressPopup> type);

protected:
    void Initialize() override;

private:
    std::string BodyText(const NewMechanicsRevealQuestModel &portal) const;

    Ref<PortalProgressFace> face;
};

// Plays the clip of the portal's opening, which calls AnimationBadgeUpdate and, at its end, AnimationPortalOver. The
// next popup explains what the portal brings.
class NewMechanicsRevealPortalOpeningAnimationPopup final
    : public PortalPopup<NewMechanicsRevealPortalOpeningAnimationPopupConfig> {
public:
    void OnShowComplete() override;
    void OnHideComplete() override;
    void AnimationBadgeUpdate();
    void AnimationPortalOver() { Close(); }

    static void Describe(TypeDescription<NewMechanicsRevealPortalOpeningAnimationPopup> type);

protected:
    void Initialize() override;
    void OnAndroidBackButton() override {}

private:
    Ref<ClipPlayer> portalAnimation;
    Ref<AnimationClip> openPortalAnimationClip, closePortalAnimationClip;
    Ref<NewMechanicsRevealCompletePortalVfxView> newMechanicsRevealCompletePortalVfxView;
};

// Explains how the portal is opened, or what the open one brings.
template <std::derived_from<EventPopupConfig> TConfig, Ref<SceneObject> NewMechanicsAssets::*content>
class PortalInfoPopup final : public PortalPopup<TConfig> {
public:
    void Display() override;
    void Hide(Action onHideComplete = {}) override;

    static void Describe(TypeDescription<PortalInfoPopup> type) {
        type.template Base<PortalPopup<TConfig>>().template Field<&PortalInfoPopup::info>("info");
    }

protected:
    void Initialize() override { info.Setup(*this->EventModel(), this->EventModel()->Assets().*content); }

private:
    PortalInfoHolder info;
};
using NewMechanicsRevealInfoPopup =
    PortalInfoPopup<NewMechanicsRevealInfoPopupConfig, &NewMechanicsAssets::ClosedPortalInfoPopupContentSubTemplate>;
using NewMechanicsRevealOpenPortalInfoPopup =
    PortalInfoPopup<NewMechanicsRevealOpenPortalInfoPopupConfig,
                    &NewMechanicsAssets::OpenPortalInfoPopupContentSubTemplate>;

// Tells that the event is over. Closing this popup terminates the event.
class NewMechanicsRevealEndPopup final : public PortalPopup<NewMechanicsRevealEndPopupConfig> {
public:
    void OnShowComplete() override;
    void OnHideComplete() override;

    static void Describe(TypeDescription<NewMechanicsRevealEndPopup> type);

protected:
    void Initialize() override;

private:
    Ref<Label> titleText, bodyTextHeader, bodyTextBottom, ctaText;
    Ref<Image> mainImage;
    Ref<NewMechanicsRevealSubtitleAndTimerComponent> newMechanicsRevealSubtitleAndTimerComponent;
};

}

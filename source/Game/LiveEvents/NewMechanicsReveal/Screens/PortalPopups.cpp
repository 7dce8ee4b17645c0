/*
 * Fills, runs and chains the popups of the portal event. A popup takes its texts, sprites and
 * pages from the event's model while it is initialized, and many later callbacks fetch the model
 * again and check it, since the event may have gone by then. If the portal is open but not yet
 * shown open, hiding the progress popup queues the opening animation, and hiding that one displays
 * the explanation of the open portal. Popups with pages move on through each page's StepDone and
 * close after the last one. Hiding the end popup terminates the event.
 */
#include "Game/LiveEvents/NewMechanicsReveal/Screens/PortalPopups.h"

#include "Game/EventKit/Flow/EventInfoUIFlows.h"
#include "Game/Events/MapEvents.h"
#include "Game/UI/BackButton.h"

#include "Engine/Services/EventService.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/ITranslationService.h"

namespace Tarrowby {

using Norvex::Services;

// Ties a new config to the event by its id. The caller may still change the config before it is
// displayed, as the progress popup does with useOverlay.
template <typename TConfig>
static std::shared_ptr<TConfig> PopupOfPortal(const std::string &eventId) {
    auto config = std::make_shared<TConfig>();
    config->ID = eventId;
    return config;
}
static std::string PopupText(std::string_view key) { return Services::Translation()->Translate(key); }

// Goes by IsPortalOpen, not by IsPortalVisuallyOpen, so a portal whose opening has not been shown
// yet already gets the explanation of the open one.
void ShowPortalInfo(const NewMechanicsRevealQuestModel &portal) {
    if (portal.IsPortalOpen())
        Services::Popup()->DisplayImmediate(PopupOfPortal<NewMechanicsRevealOpenPortalInfoPopupConfig>(portal.Id()));
    else
        Services::Popup()->DisplayImmediate(PopupOfPortal<NewMechanicsRevealInfoPopupConfig>(portal.Id()));
}

// --- Popups with pages ---

template <std::derived_from<EventPopupConfig> TConfig>
void PortalPagesPopup<TConfig>::Initialize() {
    // Each page gets the model before the first one begins, and is then switched off, so that it
    // stays hidden until BeginPage reaches it. The model must exist here.
    for (const Ref<PortalPage> &page : pages) {
        page->Setup(*this->EventModel());
        page->Disable();
    }
}

// The first page waits until the popup is fully shown, so that its clips and effects don't begin
// during the opening.
template <std::derived_from<EventPopupConfig> TConfig>
void PortalPagesPopup<TConfig>::OnShowComplete() {
    PortalPopup<TConfig>::OnShowComplete();
    BeginPage(0);
}

// Each page carries the call that begins its successor. With three pages, the end of page 2 calls
// BeginPage(3), which finds no such page and closes the popup. Without pages, BeginPage(0) closes
// it at once.
template <std::derived_from<EventPopupConfig> TConfig>
void PortalPagesPopup<TConfig>::BeginPage(size_t index) {
    if (index >= pages.size())
        return this->Close();
    // Has to be set before Begin, so that a page that finishes at once can already lead on.
    pages[index]->StepDone = {this, [this, index] { BeginPage(index + 1); }};
    pages[index]->Begin();
}

// Clears the pages first, since OnHideComplete of the base class may open the next popup.
template <std::derived_from<EventPopupConfig> TConfig>
void PortalPagesPopup<TConfig>::OnHideComplete() {
    for (const Ref<PortalPage> &page : pages) {
        // A page that finishes late must not begin another page of a popup that is already hidden.
        page->StepDone = {};
        page->Disable();
    }
    PortalPopup<TConfig>::OnHideComplete();
}

template <std::derived_from<EventPopupConfig> TConfig>
void PortalPagesPopup<TConfig>::OnAndroidBackButton() {
    // Without a CloseCross among the children the press ends here, because the base class never
    // hears of it.
    if (this->template GetComponentInChildren<CloseCross>())
        PortalPopup<TConfig>::OnAndroidBackButton();
}

void NewMechanicsRevealStartPopup::Initialize() {
    PortalPagesPopup::Initialize();
    // The cake object is optional. Where there is one, the model decides whether it is seen.
    if (freeSuperRainbowCakeObj)
        freeSuperRainbowCakeObj->SetActive(EventModel()->FreeSuperRainbowCakeEnabled());
}

// --- Progress popup ---

bool NewMechanicsRevealProgressPopup::WillOpenPortal() const {
    const NewMechanicsRevealQuestModel *const portal = EventModel();
    // True only between the opening in the model and its showing to the player. A closed portal,
    // one already shown open, and an event that has gone all give false.
    return portal && portal->IsPortalOpen() && !portal->IsPortalVisuallyOpen();
}

void NewMechanicsRevealProgressPopup::Initialize() { face->Setup(*EventModel()); }

// The order of the checks matters: a portal already shown open comes first, then one whose
// requirements are met, then the notice that it has just closed. The count of wins left is used
// only if none of these applies.
std::string NewMechanicsRevealProgressPopup::BodyText(const NewMechanicsRevealQuestModel &portal) const {
    const NewMechanicsLocalizationKeys &keys = *portal.Localization();
    if (portal.IsPortalVisuallyOpen())
        return PopupText(keys.openPortalProgressPopupBodyKey);
    if (portal.HasMetRequirementsToOpenThePortal())
        return PopupText(keys.closedPortalWillOpenPopupBodyKey);
    return portal.PendingDisruptedTextDisplay ? PopupText(keys.closedPortalJustClosedPopupBodyKey)
                                              : PortalProgressFace::TextOfWinsLeft(portal);
}

void NewMechanicsRevealProgressPopup::Display() {
    PopupOfModel::Display();
    NewMechanicsRevealQuestModel *const portal = EventModel();
    if (!portal)
        return;
    // The text and both flags are worked out before Show runs, which matters because Show saves
    // the progress as seen. The bowl fills only if an animation is pending and the portal isn't
    // shown open yet.
    face->Show(*portal, BodyText(*portal), WillOpenPortal() ? "continue" : "all_Play",
               portal->PendingProgressPopupAnimation && !portal->IsPortalVisuallyOpen());
    face->ShowFreeCake(*portal, true);
}

void NewMechanicsRevealProgressPopup::OnCtaClick() {
    Close();
    // The same test decides in OnHideComplete whether the opening follows, so the player gets
    // either the opening or the next level, not both.
    if (!WillOpenPortal())
        Services::Event()->Dispatch<RequestPreLevelPopup>();
}

void NewMechanicsRevealProgressPopup::OnInfoClick() const {
    if (EventModel())
        ShowPortalInfo(*EventModel());
}

void NewMechanicsRevealProgressPopup::OnHideComplete() {
    // Done on hiding rather than in OnCtaClick, so the opening follows however the popup was
    // closed. It must be queued before the base call, which may open the next popup.
    if (WillOpenPortal()) {
        const auto opening = PopupOfPortal<NewMechanicsRevealPortalOpeningAnimationPopupConfig>(EventId());
        opening->useOverlay = false;
        Services::Popup()->SetNextPopup(opening);
    }
    PopupOfModel::OnHideComplete();
}

// --- The portal opens ---

void NewMechanicsRevealPortalOpeningAnimationPopup::Initialize() {
    if (newMechanicsRevealCompletePortalVfxView)
        newMechanicsRevealCompletePortalVfxView->Setup(*EventModel());
}

void NewMechanicsRevealPortalOpeningAnimationPopup::OnShowComplete() {
    PopupOfModel::OnShowComplete();
    const NewMechanicsRevealQuestModel *const portal = EventModel();
    // If the model is gone, or the portal is closed or already shown open, the closing clip is
    // played instead.
    const bool opens = portal && portal->IsPortalOpen() && !portal->IsPortalVisuallyOpen();
    portalAnimation->Stop();
    portalAnimation->Play((opens ? openPortalAnimationClip : closePortalAnimationClip)->Name());
}

void NewMechanicsRevealPortalOpeningAnimationPopup::AnimationBadgeUpdate() {
    // The clip calls this while it plays, and the event may have gone since it started.
    if (EventModel())
        PortalAnimationPage::OpenOnMap(*EventModel());
}

void NewMechanicsRevealPortalOpeningAnimationPopup::OnHideComplete() {
    // Copied before the base class finishes hiding, so that the next popup can be asked for
    // afterwards without relying on this popup's state.
    const std::string eventId = EventId();
    PopupOfModel::OnHideComplete();
    Services::Popup()->DisplayImmediate(PopupOfPortal<NewMechanicsRevealOpenPortalInfoPopupConfig>(eventId));
}

// --- Information ---

template <std::derived_from<EventPopupConfig> TConfig, Ref<SceneObject> NewMechanicsAssets::*content>
void PortalInfoPopup<TConfig, content>::Display() {
    PortalPopup<TConfig>::Display();
    if (info.Content())
        info.Content()->Display();
}
// The reverse of Display: the content is told to hide before the popup itself starts to.
template <std::derived_from<EventPopupConfig> TConfig, Ref<SceneObject> NewMechanicsAssets::*content>
void PortalInfoPopup<TConfig, content>::Hide(Action onHideComplete) {
    if (info.Content())
        info.Content()->Hide();
    PortalPopup<TConfig>::Hide(onHideComplete);
}

// Opens the popup for the event's info button.
class NewMechanicsRevealInfoUIFlow final : public DefaultEventStandaloneInfoUIFlow {
public:
    static void Describe(TypeDescription<NewMechanicsRevealInfoUIFlow> type) {
        type.Base<DefaultEventStandaloneInfoUIFlow>().Fields<&NewMechanicsRevealInfoUIFlow::piecesInfoPopupConfig>();
    }

protected:
    // An absent or inactive event leaves the queue empty. For an open portal the popup comes from
    // this flow's own template, otherwise from the one that the base class provides.
    void CreateQueue() override {
        const auto *const portal = ModelAs<NewMechanicsRevealQuestModel>();
        if (portal && portal->IsActive())
            Enqueue(portal->IsPortalOpen() ? InstanceOf(piecesInfoPopupConfig) : InfoPopupConfig());
    }

private:
    PopupTemplate piecesInfoPopupConfig;
};
DESCRIBED_TYPE(NewMechanicsRevealInfoUIFlow, "Tarrowby.NewMechanicsRevealInfoUIFlow")

// --- End of the event ---

void NewMechanicsRevealEndPopup::Initialize() {
    const NewMechanicsRevealQuestModel &portal = *EventModel();
    const NewMechanicsLocalizationKeys &keys = *portal.Localization();
    // The state at the event's end picks the image and both body texts together, so they can't
    // contradict each other. The title and the button are the same in both cases.
    const bool wasOpen = portal.PortalWasOpenWhenTheEventWasEnded();
    if (newMechanicsRevealSubtitleAndTimerComponent)
        newMechanicsRevealSubtitleAndTimerComponent->Setup(portal);
    mainImage->SetSprite(
        (wasOpen ? portal.Assets().OpenPortalEndPopupMainSprite : portal.Assets().ClosedPortalEndPopupMainSprite)
            .Get());
    titleText->SetText(PopupText(keys.eventTitleKey));
    bodyTextHeader->SetText(
        PopupText(wasOpen ? keys.openPortalEndPopupTopBodyKey : keys.closedPortalEndPopupTopBodyKey));
    bodyTextBottom->SetText(
        PopupText(wasOpen ? keys.openPortalEndPopupBottomBodyKey : keys.closedPortalEndPopupBottomBodyKey));
    ctaText->SetText(PopupText("continue"));
}

void NewMechanicsRevealEndPopup::OnShowComplete() {
    PopupOfModel::OnShowComplete();
    // Reported only once the popup is fully shown, so one that was interrupted while opening
    // doesn't count as displayed.
    if (EventModel())
        EventModel()->EndPopupWasDisplayed();
}

void NewMechanicsRevealEndPopup::OnHideComplete() {
    // Comes before the base call, so that the event is already terminated when the next popup may
    // open.
    if (EventModel())
        EventModel()->TerminateEvent();
    PopupOfModel::OnHideComplete();
}

// --- Descriptions ---

void NewMechanicsRevealStartPopup::Describe(TypeDescription<NewMechanicsRevealStartPopup> type) {
    type.Base<PortalPagesPopup>().Fields<&NewMechanicsRevealStartPopup::freeSuperRainbowCakeObj>();
}
void NewMechanicsRevealPortalOpeningCompleteAnimationPopup::Describe(
    TypeDescription<NewMechanicsRevealPortalOpeningCompleteAnimationPopup> type) {
    type.Base<PortalPagesPopup>();
}
void NewMechanicsRevealPortalClosingCompleteAnimationPopup::Describe(
    TypeDescription<NewMechanicsRevealPortalClosingCompleteAnimationPopup> type) {
    type.Base<PortalPagesPopup>();
}
void NewMechanicsRevealProgressPopup::Describe(TypeDescription<NewMechanicsRevealProgressPopup> type) {
    using Self = NewMechanicsRevealProgressPopup;
    type.Base<PopupOfModel>().Fields<&Self::face>().Methods<&Self::OnCtaClick, &Self::OnInfoClick>();
}
void NewMechanicsRevealPortalOpeningAnimationPopup::Describe(
    TypeDescription<NewMechanicsRevealPortalOpeningAnimationPopup> type) {
    using Self = NewMechanicsRevealPortalOpeningAnimationPopup;
    // AnimationPortalOver has to stay reachable for the clip: it closes this popup, whose back
    // button does nothing.
    type.Base<PopupOfModel>()
        .Fields<&Self::portalAnimation, &Self::openPortalAnimationClip, &Self::closePortalAnimationClip,
                &Self::newMechanicsRevealCompletePortalVfxView>()
        .Methods<&Self::AnimationBadgeUpdate, &Self::AnimationPortalOver>();
}
void NewMechanicsRevealEndPopup::Describe(TypeDescription<NewMechanicsRevealEndPopup> type) {
    using Self = NewMechanicsRevealEndPopup;
    type.Base<PopupOfModel>()
        .Fields<&Self::titleText, &Self::bodyTextHeader, &Self::bodyTextBottom, &Self::ctaText, &Self::mainImage,
                &Self::newMechanicsRevealSubtitleAndTimerComponent>();
}
// The member functions of PortalPagesPopup and PortalInfoPopup are templates defined in this .cpp,
// so their code exists only for the types instantiated here. A new popup built on them has to be
// instantiated here too.
DESCRIBED_TYPE(NewMechanicsRevealStartPopup, "Tarrowby.NewMechanicsRevealStartPopup")
DESCRIBED_TYPE(NewMechanicsRevealPortalOpeningCompleteAnimationPopup,
               "Tarrowby.NewMechanicsRevealPortalOpeningCompleteAnimationPopup")
DESCRIBED_TYPE(NewMechanicsRevealPortalClosingCompleteAnimationPopup,
               "Tarrowby.NewMechanicsRevealPortalClosingCompleteAnimationPopup")
DESCRIBED_TYPE(NewMechanicsRevealProgressPopup, "Tarrowby.NewMechanicsRevealProgressPopup")
DESCRIBED_TYPE(NewMechanicsRevealPortalOpeningAnimationPopup, "Tarrowby.NewMechanicsRevealPortalOpeningAnimationPopup")
DESCRIBED_TYPE(NewMechanicsRevealInfoPopup, "Tarrowby.NewMechanicsRevealInfoPopup")
DESCRIBED_TYPE(NewMechanicsRevealOpenPortalInfoPopup, "Tarrowby.NewMechanicsRevealOpenPortalInfoPopup")
DESCRIBED_TYPE(NewMechanicsRevealEndPopup, "Tarrowby.NewMechanicsRevealEndPopup")

}

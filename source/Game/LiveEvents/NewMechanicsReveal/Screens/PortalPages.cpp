#include "Game/LiveEvents/NewMechanicsReveal/Screens/PortalPages.h"

#include "Game/EventKit/Components/EventComponentDrivers.h"
#include "Game/Events/LiveEvents.h"
#include "Game/Events/MapEvents.h"
#include "Game/LiveEvents/NewMechanicsReveal/NewMechanicsRevealQuestModel.h"
#include "Game/LiveEvents/NewMechanicsReveal/Screens/PortalPopups.h"
#include "Game/UI/Tooltips/GenericTooltip.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Selectable.h"

namespace Tarrowby {

using Norvex::Services;

template <typename... Arguments>
static std::string PageText(std::string_view key, const Arguments &...arguments) {
    return Services::Translation()->Translate(key, arguments...);
}
static void SetText(const Ref<Label> &label, const std::string &text) {
    if (label)
        label->SetText(text);
}

void NewMechanicsRevealSubtitleAndTimerComponent::Setup(const NewMechanicsRevealQuestModel &portal) const {
    const std::string &key = portal.Localization()->eventSubTitleKey;
    if (subtitleObject)
        subtitleObject->SetActive(!key.empty());
    if (!key.empty())
        SetText(subtitleText, PageText(key));
    if (timerObject)
        timerObject->SetActive(!portal.IsEvergreen());
}

// --- The card with the bowl ---

std::string PortalProgressFace::TextOfWinsLeft(const NewMechanicsRevealQuestModel &portal) {
    const NewMechanicsLocalizationKeys &keys = *portal.Localization();
    const int32_t wanted = portal.WinRequireLevels(), left = wanted - portal.CurrentWinCount();
    const std::string &key = left == wanted ? (wanted == 1 ? keys.closedPortalNoWinsPopupSingularBodyKey
                                                           : keys.closedPortalNoWinsPopupPluralBodyKey)
                             : left == 1    ? keys.closedPortalMissingLastWinPopupBodyKey
                                            : keys.closedPortalSomeWinsPopupBodyKey;
    return PageText(key, "FF00BF", ToText(left));
}

void PortalProgressFace::Setup(const NewMechanicsRevealQuestModel &portal) const {
    newMechanicsRevealPopupBowlAnimations->Initialize(portal);
    if (newMechanicsRevealSubtitleAndTimerComponent)
        newMechanicsRevealSubtitleAndTimerComponent->Setup(portal);
}

void PortalProgressFace::Show(NewMechanicsRevealQuestModel &portal, const std::string &body, std::string_view buttonKey,
                              bool fillsBowl) const {
    ShowRewards(portal.Assets());
    SetText(titleText, PageText(portal.Localization()->eventTitleKey));
    SetText(bodyText, body);
    SetText(ctaButtonText, PageText(buttonKey));
    // A player who has found the popup by himself needs no invitation.
    portal.StartPopupWasDisplayed();
    portal.SetCanAutoPopProgressPopup(false);
    portal.PendingProgressPopupAnimation = portal.PendingDisruptedTextDisplay = false;
    newMechanicsRevealPopupBowlAnimations->Play(
        {.DisplayProgress = fillsBowl,
         .LastWinCount = portal.LastWinCount(),
         .CurrentWinCount = portal.CurrentWinCount(),
         .WinRequireLevels = portal.WinRequireLevels(),
         .RewardAmount = int32_t(portal.Assets().OpenPortalProgressScreenMainSprites.size())});
}

void PortalProgressFace::ShowRewards(const NewMechanicsAssets &assets) const {
    const auto &sprites = assets.OpenPortalProgressScreenMainSprites;
    for (size_t i = 0; i < rewardItems.size(); ++i) {
        const bool isShown = i < sprites.size() && i < rewardItemSprites.size();
        rewardItems[i]->SetActive(isShown);
        if (isShown)
            rewardItemSprites[i]->SetSprite(sprites[i].Get());
    }
}

void PortalProgressFace::ShowFreeCake(const NewMechanicsRevealQuestModel &portal, bool tellsByItself) const {
    const bool hasFreeCake = portal.FreeSuperRainbowCakeEnabled();
    if (freeSuperRainbowCakeTooltipButton)
        freeSuperRainbowCakeTooltipButton->SetInteractable(hasFreeCake);
    if (!freeSuperRainbowCakeTooltip)
        return;
    if (hasFreeCake && tellsByItself)
        freeSuperRainbowCakeTooltip->Show(true, 5);
    else
        freeSuperRainbowCakeTooltip->HideInstant();
}

void PortalOpenMark::OnEnabled() {
    if (auto *portal = INewMechanicsRevealQuestModel::Current())
        portal->PortalVisualStateChanged.Add(Action(this, &PortalOpenMark::Refresh));
    Refresh();
}
void PortalOpenMark::OnDisabled() {
    if (auto *portal = INewMechanicsRevealQuestModel::Current())
        portal->PortalVisualStateChanged.Remove(Action(this, &PortalOpenMark::Refresh));
}
void PortalOpenMark::Refresh() {
    const auto *portal = INewMechanicsRevealQuestModel::Current();
    mark->SetActive(portal && portal->IsPortalVisuallyOpen());
}

// --- Pages ---

void PortalPage::Begin() {
    Host()->SetActive(true);
    if (!Portal())
        return;
    // Sets up components that were still inactive when the popup set up the others.
    if (auto *driver = GetComponent<EventModelComponentDriver>()) {
        driver->SetupComponents(Portal());
        driver->BindComponents();
    }
    OnBegin(*Portal());
}
void PortalPage::Finish() {
    Disable();
    StepDone();
}

void NewMechanicsRevealStartPopupView::Setup(NewMechanicsRevealQuestModel &portal) {
    PortalPage::Setup(portal);
    const NewMechanicsLocalizationKeys &keys = *portal.Localization();
    const int32_t wins = portal.WinRequireLevels();
    SetText(titleText, PageText(keys.eventTitleKey));
    SetText(bodyText,
            PageText(wins == 1 ? keys.startPopupSingularBodyKey : keys.startPopupPluralBodyKey, ToText(wins)));
    SetText(ctaText, PageText("continue"));
    if (newMechanicsRevealSubtitleAndTimerComponent)
        newMechanicsRevealSubtitleAndTimerComponent->Setup(portal);
    if (newMechanicsRevealCompletePortalVfxView)
        newMechanicsRevealCompletePortalVfxView->Setup(portal);
    if (newMechanicsPortalBubbleVfxView)
        newMechanicsPortalBubbleVfxView->Setup(portal);
}

void NewMechanicsRevealStartPopupView::OnBegin(NewMechanicsRevealQuestModel &portal) {
    portal.StartPopupWasDisplayed();
    portal.StartEvent();
    if (mainImage)
        mainImage->SetSprite(portal.Assets().StartPopupMainSprite.Get());
}

void PortalInfoPage::Setup(NewMechanicsRevealQuestModel &portal) {
    PortalPage::Setup(portal);
    info.Setup(portal, isOfOpenPortal ? portal.Assets().OpenPortalInfoPopupContentSubTemplate
                                      : portal.Assets().ClosedPortalInfoPopupContentSubTemplate);
}
void PortalInfoPage::OnBegin(NewMechanicsRevealQuestModel &) {
    if (info.Content())
        info.Content()->Display();
}

void PortalProgressPage::Setup(NewMechanicsRevealQuestModel &portal) {
    PortalPage::Setup(portal);
    Face().Setup(portal);
}

void NewMechanicsRevealStartProgressPopupView::OnBegin(NewMechanicsRevealQuestModel &portal) {
    const bool leadsToLevel = !portal.IsPortalVisuallyOpen() && !portal.HasMetRequirementsToOpenThePortal();
    Face().Show(portal, PortalProgressFace::TextOfWinsLeft(portal), leadsToLevel ? "all_Play" : "continue",
                portal.PendingProgressPopupAnimation);
    Face().ShowFreeCake(portal, true);
}

void NewMechanicsRevealStartProgressPopupView::OnCtaClick() {
    const NewMechanicsRevealQuestModel *const portal = Portal();
    const bool leadsToLevel = portal && !portal->IsPortalOpen() && !portal->HasMetRequirementsToOpenThePortal();
    Finish();
    if (leadsToLevel)
        Services::Event()->Dispatch<RequestPreLevelPopup>();
}

void NewMechanicsRevealStartProgressPopupView::OnInfoClick() const {
    if (Portal())
        ShowPortalInfo(*Portal());
}

void NewMechanicsRevealPortalOpeningAnimationPopupProgressView::OnBegin(NewMechanicsRevealQuestModel &portal) {
    Face().Show(portal, PageText(portal.Localization()->closedPortalWillOpenPopupBodyKey), "continue",
                portal.PendingProgressPopupAnimation);
    Face().ShowFreeCake(portal, true);
}
void NewMechanicsRevealPortalClosingAnimationPopupProgressView::OnBegin(NewMechanicsRevealQuestModel &portal) {
    Face().Show(portal, PageText(portal.Localization()->closedPortalJustClosedPopupBodyKey), "continue",
                portal.PendingProgressPopupAnimation);
    Face().ShowFreeCake(portal, false);
}

void PortalAnimationPage::Setup(NewMechanicsRevealQuestModel &portal) {
    PortalPage::Setup(portal);
    if (newMechanicsRevealCompletePortalVfxView)
        newMechanicsRevealCompletePortalVfxView->Setup(portal);
}
void PortalAnimationPage::OnBegin(NewMechanicsRevealQuestModel &) {
    portalAnimation->Stop();
    portalAnimation->Play(clip->Name());
}
void PortalAnimationPage::OpenOnMap(NewMechanicsRevealQuestModel &portal) {
    portal.TryOpenPortalVisually();
    NewMechanicsRevealBadgeOpenPortalAnimationEvent event;
    event.EventId = portal.Id();
    Services::Event()->Dispatch(event);
}

void NewMechanicsRevealPortalOpeningAnimationPopupAnimationView::AnimationBadgeUpdate() {
    if (Portal())
        OpenOnMap(*Portal());
}
void NewMechanicsRevealPortalOpeningAnimationPopupAnimationView::AnimationPortalOver() {
    end.Stop();
    end = StartRoutine(FinishLater());
}
Routine NewMechanicsRevealPortalOpeningAnimationPopupAnimationView::FinishLater() {
    co_await WaitForSeconds(1);
    Finish();
}

// --- Descriptions ---

void NewMechanicsRevealSubtitleAndTimerComponent::Describe(
    TypeDescription<NewMechanicsRevealSubtitleAndTimerComponent> type) {
    using Self = NewMechanicsRevealSubtitleAndTimerComponent;
    type.Base<Component>().Fields<&Self::subtitleObject, &Self::subtitleText, &Self::timerObject>();
}
void PortalProgressFace::Describe(TypeDescription<PortalProgressFace> type) {
    using Self = PortalProgressFace;
    type.Base<Component>()
        .Fields<&Self::titleText, &Self::bodyText, &Self::ctaButtonText, &Self::newMechanicsRevealPopupBowlAnimations,
                &Self::newMechanicsRevealSubtitleAndTimerComponent, &Self::rewardItems, &Self::rewardItemSprites,
                &Self::freeSuperRainbowCakeTooltip, &Self::freeSuperRainbowCakeTooltipButton>();
}
void PortalOpenMark::Describe(TypeDescription<PortalOpenMark> type) {
    type.Base<Component>().Fields<&PortalOpenMark::mark>();
}
void PortalPage::Describe(TypeDescription<PortalPage> type) { type.Base<Component>().Methods<&PortalPage::Finish>(); }
void NewMechanicsRevealStartPopupView::Describe(TypeDescription<NewMechanicsRevealStartPopupView> type) {
    using Self = NewMechanicsRevealStartPopupView;
    type.Base<PortalPage>()
        .Fields<&Self::mainImage, &Self::titleText, &Self::bodyText, &Self::ctaText,
                &Self::newMechanicsRevealSubtitleAndTimerComponent, &Self::newMechanicsRevealCompletePortalVfxView,
                &Self::newMechanicsPortalBubbleVfxView>();
}
void PortalInfoPage::Describe(TypeDescription<PortalInfoPage> type) {
    type.Base<PortalPage>().Fields<&PortalInfoPage::info, &PortalInfoPage::isOfOpenPortal>();
}
void PortalProgressPage::Describe(TypeDescription<PortalProgressPage> type) { type.Base<PortalPage>(); }
void NewMechanicsRevealStartProgressPopupView::Describe(
    TypeDescription<NewMechanicsRevealStartProgressPopupView> type) {
    using Self = NewMechanicsRevealStartProgressPopupView;
    type.Base<PortalProgressPage>().Methods<&Self::OnCtaClick, &Self::OnInfoClick>();
}
void NewMechanicsRevealPortalOpeningAnimationPopupProgressView::Describe(
    TypeDescription<NewMechanicsRevealPortalOpeningAnimationPopupProgressView> type) {
    type.Base<PortalProgressPage>();
}
void NewMechanicsRevealPortalClosingAnimationPopupProgressView::Describe(
    TypeDescription<NewMechanicsRevealPortalClosingAnimationPopupProgressView> type) {
    type.Base<PortalProgressPage>();
}
void PortalAnimationPage::Describe(TypeDescription<PortalAnimationPage> type) {
    using Self = PortalAnimationPage;
    type.Base<PortalPage>()
        .Fields<&Self::portalAnimation, &Self::clip, &Self::newMechanicsRevealCompletePortalVfxView>()
        .Methods<&Self::AnimationBadgeUpdate, &Self::AnimationPortalOver>();
}
void NewMechanicsRevealPortalOpeningAnimationPopupAnimationView::Describe(
    TypeDescription<NewMechanicsRevealPortalOpeningAnimationPopupAnimationView> type) {
    type.Base<PortalAnimationPage>();
}
void NewMechanicsRevealPortalClosingAnimationPopupAnimationView::Describe(
    TypeDescription<NewMechanicsRevealPortalClosingAnimationPopupAnimationView> type) {
    type.Base<PortalAnimationPage>();
}
DESCRIBED_TYPE(NewMechanicsRevealSubtitleAndTimerComponent, "Tarrowby.NewMechanicsRevealSubtitleAndTimerComponent")
DESCRIBED_TYPE(PortalProgressFace, "Tarrowby.PortalProgressFace")
DESCRIBED_TYPE(PortalOpenMark, "Tarrowby.PortalOpenMark")
DESCRIBED_TYPE(NewMechanicsRevealStartPopupView, "Tarrowby.NewMechanicsRevealStartPopupView")
DESCRIBED_TYPE(PortalInfoPage, "Tarrowby.PortalInfoPage")
DESCRIBED_TYPE(NewMechanicsRevealStartProgressPopupView, "Tarrowby.NewMechanicsRevealStartProgressPopupView")
DESCRIBED_TYPE(NewMechanicsRevealPortalOpeningAnimationPopupProgressView,
               "Tarrowby.NewMechanicsRevealPortalOpeningAnimationPopupProgressView")
DESCRIBED_TYPE(NewMechanicsRevealPortalClosingAnimationPopupProgressView,
               "Tarrowby.NewMechanicsRevealPortalClosingAnimationPopupProgressView")
DESCRIBED_TYPE(NewMechanicsRevealPortalOpeningAnimationPopupAnimationView,
               "Tarrowby.NewMechanicsRevealPortalOpeningAnimationPopupAnimationView")
DESCRIBED_TYPE(NewMechanicsRevealPortalClosingAnimationPopupAnimationView,
               "Tarrowby.NewMechanicsRevealPortalClosingAnimationPopupAnimationView")

}

/*
 * Keeps the popup's rows in step with the boosters' timeboxes. ShowView subscribes one handler to
 * the start, update and finish of timebox events and also runs it once directly. The handler goes
 * through the whole panel list each time, switches rows on or off and counts the running ones; the
 * empty notice and SetScrollRect use that count. Hide ends the subscription.
 */
#include "Game/UnlimitedBoosters/UnlimitedBoostersPopup.h"

#include "Game/Hud/TextUpdaters.h"
#include "Game/Rewards/RewardFormatter.h"
#include "Game/Rewards/RewardKeys.h"

#include "Engine/LiveEvents/TimeboxEvents.h"
#include "Engine/Rewards/RewardStrategy.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

using Norvex::Services;

static std::array<const Type *, 3> TimeboxChanges() {
    return {&Type::Of<Norvex::TimeboxEventStartedEvent>(), &Type::Of<Norvex::TimeboxEventUpdatedEvent>(),
            &Type::Of<Norvex::TimeboxEventFinishedEvent>()};
}

void UnlimitedBoostersPopupPanel::OnCreated() {
    // Without a reward strategy for this id, the image is left as it is.
    if (const Norvex::IRewardStrategy *strategy = FindRewardStrategy(timeboxID))
        icon.Load(boosterImage.Get(), strategy->GetAsset(RewardAssetKeys::ICON));
}

void UnlimitedBoostersPopupPanel::UpdateInfo() {
    textUpdater->UpdateState();
    textUpdater->UpdateText();
}

void UnlimitedBoostersPopup::ShowPage(CanvasGroup &shown, CanvasGroup &hidden) {
    // Both pages stay active objects, so alpha alone isn't enough: the transparent page must also
    // stop taking touches, or it could cover the buttons of the other one.
    for (CanvasGroup *page : {&hidden, &shown}) {
        page->SetAlpha(page == &shown ? 1 : 0);
        page->SetBlocksRaycasts(page == &shown);
        page->SetInteractable(page == &shown);
    }
}

void UnlimitedBoostersPopup::ShowView() {
    for (const Type *change : TimeboxChanges())
        handlers.Add(*change, this, &UnlimitedBoostersPopup::TimeboxEventStateChangeHandler);
    // The handler runs once here because boosters that began before the popup opened send no
    // further start event.
    TimeboxEventStateChangeHandler();
    HideInfo();
    BasePopup::ShowView();
}

void UnlimitedBoostersPopup::Hide(Action onHideComplete) {
    // Unsubscribing comes first, so that no timebox change rearranges the rows while the base
    // class hides the popup.
    handlers.Remove();
    BasePopup::Hide(std::move(onHideComplete));
}

void UnlimitedBoostersPopup::BindComponents() {
    BasePopup::BindComponents();
    SetScrollRect();
}

void UnlimitedBoostersPopup::TimeboxEventStateChangeHandler() {
    numActivePanels = 0;
    for (const Ref<UnlimitedBoostersPopupPanel> &panel : popupPanels) {
        if (!panel) {
            Console::Error("UnlimitedBoostersPopup panel is null");
            continue;
        }
        const bool isRunning = Norvex::ServiceRef<Norvex::ITimeboxService>()->GetEvent(panel->TimeboxID())->IsActive();
        panel->Host()->SetActive(isRunning);
        if (!isRunning)
            continue;
        // Each running panel goes in front of those handled before it: with A, B and C running,
        // the order becomes A, then B A, then C B A.
        panel->GetTransform()->SetAsFirstSibling();
        panel->UpdateInfo();
        ++numActivePanels;
    }
    if (emptyNotice)
        emptyNotice->SetActive(numActivePanels == 0);
}

void UnlimitedBoostersPopup::SetScrollRect() {
    // With the default limit of 3, three running boosters still stand without scrolling, and the
    // fourth turns it on.
    const bool scrolls = numActivePanels > maxBoostersBeforeShowScrollRect;
    scrollRect->SetEnabled(scrolls);
    scrollbarImage->SetEnabled(scrolls);
    scrollRectBGImage->SetEnabled(scrolls);
}

void UnlimitedBoostersPopupPanel::Describe(TypeDescription<UnlimitedBoostersPopupPanel> type) {
    using Self = UnlimitedBoostersPopupPanel;
    // The class never assigns these three fields itself. The icon isn't listed, as OnCreated loads
    // it.
    type.Base<Component>().Fields<&Self::boosterImage, &Self::textUpdater, &Self::timeboxID>();
}
void UnlimitedBoostersPopup::Describe(TypeDescription<UnlimitedBoostersPopup> type) {
    using Self = UnlimitedBoostersPopup;
    type.Base<BasePopup>()
        .Fields<&Self::boostersView, &Self::infoView, &Self::popupPanels, &Self::scrollRectBGImage, &Self::scrollRect,
                &Self::scrollbarImage, &Self::emptyNotice, &Self::maxBoostersBeforeShowScrollRect>()
        .Methods<&Self::ShowInfo, &Self::HideInfo>();
}
DESCRIBED_TYPE(UnlimitedBoostersPopupPanel, "Tarrowby.UnlimitedBoostersPopupPanel")
DESCRIBED_TYPE(UnlimitedBoostersPopup, "Tarrowby.UnlimitedBoostersPopup")
DESCRIBED_EVENT_POPUP(UnlimitedBoostersPopupConfig)

}

/*
 * Gives the daily page's banners their shared behaviour: the title's layout, the completed look,
 * and the opening of a popup. Open shows the popup at once, or starts a routine that first waits
 * for the player's latest state. Cleanup ends that wait when the page is left.
 */
#include "Game/Daily/AbstractDailyPageBadge.h"

#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/Player/FreshState.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Screens/Popup.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/Patience.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

using Norvex::PopupConfig, Norvex::Services;

void AbstractDailyPageBadge::Setup() {
    if (checkBox && titleTextTransform) {
        const bool hasCheckBox = Services::Config()->Get<WendalSmallFeatureConfig>()->showDailyPageBannerCheckBoxes;
        checkBox->SetActive(hasCheckBox);
        // Without the check box, the title moves left from 84 to 26.2 to fill the gap; its height
        // stays.
        titleTextTransform->SetAnchoredPosition(
            {hasCheckBox ? defaultTitleTextX : checkBoxHiddenTitleTextX, titleTextTransform->AnchoredPosition().y});
    }
    BindComponents();
}

void AbstractDailyPageBadge::Cleanup() {
    UnbindComponents();
    // A stopped routine no longer reaches its own line that hides `answering`, so Cleanup hides it
    // below.
    opening.Stop();
    // The object may have been destroyed already when the game ends.
    if (answering)
        answering->SetActive(false);
}

// Waits a while for the latest state. With an older one, the player might be offered what he has taken on another
// device, or pay for a streak that he still has.
Routine AbstractDailyPageBadge::OpenOnceFresh(std::shared_ptr<PopupConfig> popup) {
    answering->SetActive(true);
    const Patience patience;
    // The wait also ends when patience runs out, and the popup then opens with the state at hand.
    co_await WaitUntil([&patience] { return patience.IsOver() || !IsFreshStateComing(); });
    answering->SetActive(false);
    // Another popup may have opened during the wait; this one is then dropped.
    if (!Services::Popup()->Showing())
        Services::Popup()->DisplayImmediate(popup);
}

void AbstractDailyPageBadge::Open(const std::shared_ptr<PopupConfig> &popup) {
    // Replaces any actions that the caller has set on the popup.
    popup->closeActions = popup->affirmativeActions = {Delegate(this, &AbstractDailyPageBadge::RefreshDisplay)};
    if (!IsFreshStateComing())
        Services::Popup()->DisplayImmediate(popup);
    else if (opening.IsOver())
        opening = StartRoutine(OpenOnceFresh(popup));
}

void AbstractDailyPageBadge::SetBadgeCompleted(bool completed) {
    actionAvailableElement->SetActive(!completed);
    actionCompletedElement->SetActive(completed);
    actionCompletedCheckmark->SetActive(completed);
}

void AbstractDailyPageBadge::Describe(TypeDescription<AbstractDailyPageBadge> type) {
    using Self = AbstractDailyPageBadge;
    type.Base<AbstractBadge>()
        .Abstract()
        .Fields<&Self::checkBox, &Self::titleTextTransform, &Self::actionAvailableElement,
                &Self::actionCompletedElement, &Self::actionCompletedCheckmark, &Self::answering>();
}

}

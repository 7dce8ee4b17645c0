/*
 * Connects the popups of the older wheel with its widget and its tutorial. The wheel popup starts
 * and stops the widget along with its own showing and closing. The introduction marks the tutorial
 * as completed, which the manager requires before it allows spins, and then leads on to the wheel.
 */
#include "Game/DailySpinner/DailySpinnerPopup.h"

#include "Game/DailySpinner/DailySpinnerManager.h"
#include "Game/DailySpinner/DailySpinnerWidget.h"
#include "Game/Events/DailyEvents.h"
#include "Game/Player/User.h"
#include "Game/UI/CanvasViewType.h"

#include "Engine/Services/EventService.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

void DailySpinnerPopup::OnShowComplete() {
    BasePopup::OnShowComplete();
    dailySpinnerWidget->Begin();
}

void DailySpinnerPopup::Close() {
    // The animation is cancelled while the popup is still open, before the base class closes it.
    dailySpinnerWidget->CancelSpinnerAnimation();
    BasePopup::Close();
}

void DailySpinnerFTUEPopup::Display() {
    BasePopup::Display();
    const ServiceRef<User> user;
    // Completed as soon as the popup is displayed, whichever button follows. The event comes last,
    // so its listeners already find the wheel enabled.
    user->Tutorials().MarkCompleted(std::string(DailySpinnerManager::DAILY_SPINNER_TUTORIALNAME));
    user->ApplyChanges();
    Services::Event()->Dispatch<DailySpinnerFTUEComplete>();
}

void DailySpinnerFTUEPopup::Affirmative() {
    const auto wheel = std::make_shared<GenericPopupConfig>();
    wheel->type = CanvasViewType::DAILY_SPINNER_POPUP;
    // The base class's Affirmative is not called here but handed to the wheel popup, for both its
    // close and its affirmative button. This popup therefore finishes only after the player has
    // dealt with the wheel.
    const Action goOn{this, [this] { BasePopup::Affirmative(); }};
    wheel->closeActions = {goOn};
    wheel->affirmativeActions = {goOn};
    Services::Popup()->DisplayImmediate(wheel);
}

void DailySpinnerPopup::Describe(TypeDescription<DailySpinnerPopup> type) {
    type.Base<BasePopup>().Fields<&DailySpinnerPopup::dailySpinnerWidget>();
}
void DailySpinnerFTUEPopup::Describe(TypeDescription<DailySpinnerFTUEPopup> type) { type.Base<BasePopup>(); }
DESCRIBED_TYPE(DailySpinnerPopup, "Tarrowby.DailySpinnerPopup")
DESCRIBED_TYPE(DailySpinnerFTUEPopup, "Tarrowby.DailySpinnerFTUEPopup")
DESCRIBED_EVENT_POPUP(DailySpinnerFTUEPopupConfig)

}

/*
 * Marks the sale as seen as soon as the popup initializes, then refreshes the time left each
 * second until the popup is hidden.
 */
#include "Game/LiveEvents/HappyHour/HappyHourPopup.h"

#include "Game/Events/PopupEvents.h"
#include "Game/LiveEvents/HappyHour/HappyHourHelper.h"

#include "Engine/LiveEvents/TimeboxModelManager.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "GameServices/Client.h"

namespace Tarrowby {

using namespace Norvex;

void HappyHourPopup::Initialize() {
    // A model that is not such a wrapper has no state to mark, so nothing is set or sent for it.
    if (const auto *sale = dynamic_cast<const ITimeboxEventModelWrapper *>(Model())) {
        sale->State()->Data().Set(SEEN, true);
        Services::Client()->Update();
    }
    // Fills the label right away instead of leaving it unset until the first tick.
    ShowTimeLeft();
    // Must be paired with the Leave in OnHideComplete, which passes the same object and method.
    SecondTicker::Follow({this, &HappyHourPopup::OnSecond});
}

void HappyHourPopup::OnSecond() {
    if (timerText->IsActiveAndEnabled())
        ShowTimeLeft();
}

void HappyHourPopup::ShowTimeLeft() {
    // Without a model the label shows a time of zero.
    timerText->SetText(TimeFormat::MillisecondsToHumanReadable(Model() ? Model()->TimeLeft() : 0, TimePrecision::Days));
}

void HappyHourPopup::OnHideComplete() {
    // Ends the sequence of popups, since its other popups would open below the store.
    Services::Event()->Dispatch<TerminateCurrentPopupSequence>();
    OpenStore();
    SecondTicker::Leave({this, &HappyHourPopup::OnSecond});
    BasePopup::OnHideComplete();
}

void HappyHourPopup::OpenStore() { HappyHourHelper::OpenStore(); }

void HappyHourPopup::Describe(TypeDescription<HappyHourPopup> type) {
    type.Base<BaseEventPopup<HappyHourInfoPopupConfig>>()
        .Fields<&HappyHourPopup::timerText>()
        .Methods<&HappyHourPopup::OpenStore>();
}
DESCRIBED_TYPE(HappyHourPopup, "Tarrowby.HappyHourPopup")
DESCRIBED_EVENT_POPUP(HappyHourInfoPopupConfig)

}

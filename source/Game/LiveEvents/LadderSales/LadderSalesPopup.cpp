/*
 * Opens a ladder sale, keeps it current while it is on screen, and closes it when it ends. Setup
 * finds the quest model by the config's ID, picks the track and subscribes to late payments,
 * blockades and the second ticker. EndVisit undoes those subscriptions and empties the track. It
 * runs both before a new setup and after closing, so it has to cope with a visit that never began
 * or has already ended.
 */
#include "Game/LiveEvents/LadderSales/LadderSalesPopup.h"

#include "Game/Events/GameSpecificBlockadeType.h"

#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/SecondTicker.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

bool LadderSalesPopupConfig::Valid() const {
    const ServiceRef<IEventModelManager> events;
    // The cast also yields null when no event has this ID, so a missing event and one without an
    // age rule are both refused.
    const auto *sale = events ? dynamic_cast<IUnderAgeSafe *>(events->GetEventById(ID)) : nullptr;
    return sale && sale->IsUnderAgeSafe();
}

static void ReportSaleError(const std::string &message) { Services::GetLogger<LadderSalesPopup>().Error(message); }

bool LadderSalesPopup::Setup() {
    // The popup may be reopened before OnPopupClosedEvent has ended the last visit.
    EndVisit();
    // Activates the popup now, so that OnCreated of its belt has run before the belt is set up.
    Host()->SetActive(true);
    const ServiceRef<IQuestModelManager> quests;
    ladderSalesQuestModel = quests ? dynamic_cast<LadderSalesQuestModel *>(quests->GetById(Config().ID)) : nullptr;
    if (!ladderSalesQuestModel) {
        ReportSaleError("LadderSalesPopup Setup ladderSalesQuestModel is null for ID " + Config().ID);
        return false;
    }
    questModelComponentDriver->SetupComponents(ladderSalesQuestModel.Get());
    // Activate clears this flag when the quest begins, so the first popup after that starts the
    // event. Later visits skip the call.
    if (!ladderSalesQuestModel->EventActivationProcessed)
        ladderSalesQuestModel->StartEvent();
    // Kept for the whole visit, so that Track() returns the same track in EndVisit even if the
    // configuration changes meanwhile. EndVisit must run before this line, or it would clean up
    // the wrong track.
    displayThreeTiersMode = ladderSalesQuestModel->DisplayThreeTiersMode();
    threeLadderSalesTrack->Host()->SetActive(displayThreeTiersMode);
    sixLadderSalesTrack->Host()->SetActive(!displayThreeTiersMode);
    Track().Initialize(ladderSalesQuestModel.Get());
    ladderSalesQuestModel->onPaidLate.Add({this, &LadderSalesPopup::OnPaidLate});
    handlers.Add<StartBlockadeEvent>(this, &LadderSalesPopup::HandleBlockadeEvent);
    handlers.Add<StopBlockadeEvent>(this, &LadderSalesPopup::HandleBlockadeEvent);
    SecondTicker::Follow({this, &LadderSalesPopup::OnSecond});
    return true;
}

// Closes the popup when the sale is over, but not while a bundle is being paid.
void LadderSalesPopup::OnSecond() {
    const bool isOver = !ladderSalesQuestModel || !ladderSalesQuestModel->IsActive();
    // While a payment blocks the input, closing is merely put off: the check runs again with the
    // next tick.
    if (isOver && !Services::Blockade()->IsBlocked(int(GameSpecificBlockadeType::StoreProductInput)))
        Close();
}

void LadderSalesPopup::HandleBlockadeEvent() {
    // Serves both the start and the stop of a blockade. It asks for the current state rather than
    // relying on the event, so blockades of other types make no difference.
    inputGroup->SetInteractable(!Services::Blockade()->IsBlocked(int(GameSpecificBlockadeType::StoreProductInput)));
}

void LadderSalesPopup::OnPaidLate() {
    // The model has already moved on to the next bundle, so the track is emptied and built again
    // from the new index.
    Track().CleanupLadderSalesTiers();
    Track().Initialize(ladderSalesQuestModel.Get());
}

// Also called when the popup was removed without its closing animation.
void LadderSalesPopup::OnPopupClosedEvent(PopupClosedEvent &event) {
    BasePopup::OnPopupClosedEvent(event);
    // If the popup has been reopened before this event arrives, IsOpen is true and the new visit
    // must keep its subscriptions.
    if (event.Popup == this && !IsOpen())
        EndVisit();
}

void LadderSalesPopup::EndVisit() {
    handlers.Remove();
    SecondTicker::Leave({this, &LadderSalesPopup::OnSecond});
    // The model has to be released last, because it is needed here to unsubscribe. On a repeated
    // call it is null and this step is skipped.
    if (ladderSalesQuestModel)
        ladderSalesQuestModel->onPaidLate.Remove({this, &LadderSalesPopup::OnPaidLate});
    Track().CleanupLadderSalesTiers();
    ladderSalesQuestModel = nullptr;
}

void LadderSalesPopupConfig::Describe(TypeDescription<LadderSalesPopupConfig> type) { type.Base<EventPopupConfig>(); }
DESCRIBED_EVENT_POPUP(LadderSalesPopupConfig)

void LadderSalesPopup::Describe(TypeDescription<LadderSalesPopup> type) {
    // Only the parts of the popup's layout are listed. The model, the track mode and the handlers
    // belong to a single visit and are set by Setup.
    type.Base<BasePopup>()
        .Fields<&LadderSalesPopup::threeLadderSalesTrack, &LadderSalesPopup::sixLadderSalesTrack,
                &LadderSalesPopup::questModelComponentDriver, &LadderSalesPopup::inputGroup>();
}
DESCRIBED_TYPE(LadderSalesPopup, "Tarrowby.LadderSalesPopup")

}

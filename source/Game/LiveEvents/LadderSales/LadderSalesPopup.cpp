#include "Game/LiveEvents/LadderSales/LadderSalesPopup.h"

#include "Game/Events/GameSpecificBlockadeType.h"

#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

bool LadderSalesPopupConfig::Valid() const {
    const ServiceRef<IEventModelManager> events;
    const auto *sale = events ? dynamic_cast<IUnderAgeSafe *>(events->GetEventById(ID)) : nullptr;
    return sale && sale->IsUnderAgeSafe();
}

static void ReportSaleError(const std::string &message) { Services::GetLogger<LadderSalesPopup>().Error(message); }

bool LadderSalesPopup::Setup() {
    const ServiceRef<IQuestModelManager> quests;
    ladderSalesQuestModel = quests ? dynamic_cast<LadderSalesQuestModel *>(quests->GetById(Config().ID)) : nullptr;
    if (!ladderSalesQuestModel) {
        ReportSaleError("LadderSalesPopup Setup ladderSalesQuestModel is null for ID " + Config().ID);
        return false;
    }
    questModelComponentDriver->SetupComponents(ladderSalesQuestModel.Get());
    if (!ladderSalesQuestModel->EventActivationProcessed)
        ladderSalesQuestModel->StartEvent();
    displayThreeTiersMode = ladderSalesQuestModel->DisplayThreeTiersMode();
    threeLadderSalesTrack->Host()->SetActive(displayThreeTiersMode);
    sixLadderSalesTrack->Host()->SetActive(!displayThreeTiersMode);
    Track().Initialize(ladderSalesQuestModel.Get());
    ladderSalesQuestModel->onPaidLate.Add({this, &LadderSalesPopup::OnPaidLate});
    handlers.Add<StartBlockadeEvent>(this, &LadderSalesPopup::HandleBlockadeEvent);
    handlers.Add<StopBlockadeEvent>(this, &LadderSalesPopup::HandleBlockadeEvent);
    return true;
}

void LadderSalesPopup::HandleBlockadeEvent() {
    inputGroup->SetInteractable(!Services::Blockade()->IsBlocked(int(GameSpecificBlockadeType::StoreProductInput)));
}

void LadderSalesPopup::OnPaidLate() {
    Track().CleanupLadderSalesTiers();
    Track().Initialize(ladderSalesQuestModel.Get());
}

void LadderSalesPopup::OnHideComplete() {
    handlers.Remove();
    if (ladderSalesQuestModel)
        ladderSalesQuestModel->onPaidLate.Remove({this, &LadderSalesPopup::OnPaidLate});
    // The sale may have been taken away meanwhile.
    if (!ladderSalesQuestModel)
        ReportSaleError("LadderSalesPopup Close ladderSalesQuestModel is null");
    Track().CleanupLadderSalesTiers();
    ladderSalesQuestModel = nullptr;
    BasePopup::OnHideComplete();
}

void LadderSalesPopupConfig::Describe(TypeDescription<LadderSalesPopupConfig> type) { type.Base<EventPopupConfig>(); }
DESCRIBED_EVENT_POPUP(LadderSalesPopupConfig)

void LadderSalesPopup::Describe(TypeDescription<LadderSalesPopup> type) {
    type.Base<BasePopup>()
        .Fields<&LadderSalesPopup::threeLadderSalesTrack, &LadderSalesPopup::sixLadderSalesTrack,
                &LadderSalesPopup::questModelComponentDriver, &LadderSalesPopup::inputGroup>();
}
DESCRIBED_TYPE(LadderSalesPopup, "Tarrowby.LadderSalesPopup")

}

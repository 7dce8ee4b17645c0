/*
 * Decides which popup the event opens, going by the model's cached state. CreateQueue either adds
 * the ranking directly or goes through AddStartPopup, which marks the invitation so that it can
 * add the ranking itself later. The flow depends on SetEventModel having accepted a model of this
 * event; without one the queue stays empty.
 */
#include "Game/LiveEvents/LastBaker/BattleLeaderboardGemUIFlow.h"

#include "Game/LiveEvents/LastBaker/IBattleLeaderboardModels.h"
#include "Game/LiveEvents/LastBaker/Screens/BattleLeaderboardGemPopupConfigs.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

void BattleLeaderboardGemUIFlow::SetEventModel(IEventModel *model) {
    if (dynamic_cast<IBattleLeaderboardGemModel *>(model))
        EventPopupUIFlow::SetEventModel(model);
}

void BattleLeaderboardGemUIFlow::CreateQueue() {
    using enum PlayerFacingStates;
    const auto *model = ModelAs<IBattleLeaderboardGemModel>();
    if (!model)
        return;
    switch (const PlayerFacingStates state = model->CachedPlayerFacingState()) {
    case PROGRESS:
    case CLAIM:
    case END:
        return AddMainPopupToUiFlow();
    case LOCKED:
        return AddStartPopup();
    case START:
        // The state can still be START after the invitation has been seen, so the flag decides;
        // otherwise the player would be invited on each tap.
        return model->FirstStartPopupSeen() ? AddMainPopupToUiFlow() : AddStartPopup();
    default:
        ReportUnhandled(state);
    }
}

void BattleLeaderboardGemUIFlow::AddStartPopup() {
    const std::shared_ptr<EventPopupConfig> popup = InstanceOf(startPopupConfig);
    // The flag is set before the popup is queued. A config of another type is queued too, but
    // without the flag.
    if (const auto start = std::dynamic_pointer_cast<BattleLeaderboardGemStartPopupConfig>(popup))
        start->CanAddMainPopupToUiFlow = true;
    Enqueue(popup);
}

void BattleLeaderboardGemUIFlow::Describe(TypeDescription<BattleLeaderboardGemUIFlow> type) {
    using Self = BattleLeaderboardGemUIFlow;
    type.Base<EventPopupUIFlow>().Fields<&Self::startPopupConfig, &Self::mainPopupConfig>();
}
DESCRIBED_TYPE(BattleLeaderboardGemUIFlow, "Tarrowby.BattleLeaderboardGemUIFlow")

}

#pragma once

#include "Game/EventKit/Flow/EventUIFlow.h"

namespace Tarrowby {

// What a tap on the badge opens: an invitation if the player hasn't begun, else the ranking.
class BattleLeaderboardGemUIFlow final : public EventPopupUIFlow, public IDefaultPopupFlow {
public:
    // Ignores models of other events.
    void SetEventModel(Norvex::IEventModel *model) override;
    // Adds the ranking to the queue. The invitation calls this, too, so that the ranking opens after it.
    void AddMainPopupToUiFlow() { EnqueueCopyOf(mainPopupConfig); }

    static void Describe(TypeDescription<BattleLeaderboardGemUIFlow> type);

private:
    void CreateQueue() override;
    void AddStartPopup();

    PopupTemplate startPopupConfig;
    PopupTemplate mainPopupConfig;
};

}

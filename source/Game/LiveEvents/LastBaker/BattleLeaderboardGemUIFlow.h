#pragma once

#include "Game/EventKit/Flow/EventUIFlow.h"

namespace Tarrowby {

// What a tap on the badge opens: an invitation if the player hasn't begun, else the ranking.
class BattleLeaderboardGemUIFlow final : public EventPopupUIFlow, public IDefaultPopupFlow {
public:
    // Ignores models of other events.
    void SetEventModel(Norvex::IEventModel *model) override;
    // Called by the open invitation, so that the ranking follows it.
    void AddMainPopupToUiFlow() { EnqueueCopyOf(mainPopupConfig); }

    static void Describe(TypeDescription<BattleLeaderboardGemUIFlow> type);

private:
    void CreateQueue() override;
    void AddStartPopup();

    PopupTemplate startPopupConfig;
    PopupTemplate mainPopupConfig;
};

}

#pragma once

#include "Game/EventKit/Flow/EventUIFlow.h"

namespace Tarrowby {

// What a tap on the badge opens: an invitation for who hasn't begun, else the ranking.
class BattleLeaderboardGemUIFlow final : public EventPopupUIFlow, public IDefaultPopupFlow {
public:
    // Another class of event is passed over.
    void SetEventModel(Norvex::IEventModel *model) override;
    // For the invitation, which is open.
    void AddMainPopupToUiFlow() { EnqueueCopyOf(mainPopupConfig); }

    static void Describe(TypeDescription<BattleLeaderboardGemUIFlow> type);

private:
    void CreateQueue() override;
    void AddStartPopup();

    PopupTemplate startPopupConfig;
    PopupTemplate mainPopupConfig;
};

}

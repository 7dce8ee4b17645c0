#pragma once

#include "Game/EventKit/Flow/EventUIFlow.h"
#include "Game/LiveEvents/BiscuitClimb/IBiscaneClimbModels.h"

namespace Tarrowby {

// The base class of the climb's popup flows. It opens no popup itself.
class BaseBiscaneClimbUiFlow : public EventPopupUIFlow, public IEventUIFlow {
public:
    // Ignores events that aren't a climb.
    void SetEventModel(Norvex::IEventModel *model) override;
    // Adds the popups that follow the start popup, which calls this when the player has joined, before it closes.
    void AddOptedInUiFlow();

    static void Describe(TypeDescription<BaseBiscaneClimbUiFlow> type);

protected:
    void CreateQueue() final;
    // Adds the popups for the state of the climb's current tier. Not called if the climb has no current tier.
    virtual void CreateQueueFor(IBiscaneClimbQuestModel &climb, IBiscaneClimbSubQuestModel &tier) {}

    PopupTemplate startPopupConfig;
    PopupTemplate infoPopupConfig;
    PopupTemplate findPlayersPopupConfig;
    PopupTemplate mainPopupConfig;
};

}

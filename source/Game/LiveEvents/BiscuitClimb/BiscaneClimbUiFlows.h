#pragma once

#include "Game/EventKit/Flow/EventUIFlow.h"
#include "Game/LiveEvents/BiscuitClimb/IBiscaneClimbModels.h"

namespace Tarrowby {

// The flows of the climb. This one shows nothing by itself.
class BaseBiscaneClimbUiFlow : public EventPopupUIFlow, public IEventUIFlow {
public:
    // Another kind of event is ignored.
    void SetEventModel(Norvex::IEventModel *model) override;
    // For the start popup, when the player has joined and before it closes.
    void AddOptedInUiFlow();

    static void Describe(TypeDescription<BaseBiscaneClimbUiFlow> type);

protected:
    void CreateQueue() final;
    // Only where the climb has a tier that is the current one.
    virtual void CreateQueueFor(IBiscaneClimbQuestModel &climb, IBiscaneClimbSubQuestModel &tier) {}

    PopupTemplate startPopupConfig;
    PopupTemplate infoPopupConfig;
    PopupTemplate findPlayersPopupConfig;
    PopupTemplate mainPopupConfig;
};

}

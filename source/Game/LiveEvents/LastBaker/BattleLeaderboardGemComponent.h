#pragma once

#include "Engine/LiveEvents/IEventModel.h"
#include "Foundation/Asset.h"

namespace Tarrowby {

class BattleLeaderboardGemModel;

// The base of the elimination's own components. Each has one task, and none knows any other event.
class BattleLeaderboardGemComponent : public DataAsset, public Norvex::IEventModelHolder {
public:
    Norvex::IEventModel *EventModel() const override;
    void SetEventModel(Norvex::IEventModel *newModel) override;

    static void Describe(TypeDescription<BattleLeaderboardGemComponent> type);

protected:
    BattleLeaderboardGemModel *model = nullptr;
};

}

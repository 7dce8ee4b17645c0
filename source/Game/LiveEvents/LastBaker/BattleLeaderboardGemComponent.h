#pragma once

#include "Engine/LiveEvents/IEventModel.h"
#include "Foundation/Asset.h"

namespace Tarrowby {

class BattleLeaderboardGemModel;

// The base class of the components of "The last baker". Each has one task, and works for this event alone.
class BattleLeaderboardGemComponent : public DataAsset, public Norvex::IEventModelHolder {
public:
    Norvex::IEventModel *EventModel() const override;
    void SetEventModel(Norvex::IEventModel *newModel) override;

    static void Describe(TypeDescription<BattleLeaderboardGemComponent> type);

protected:
    BattleLeaderboardGemModel *model = nullptr;
};

}

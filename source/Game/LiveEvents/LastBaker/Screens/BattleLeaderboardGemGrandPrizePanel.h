#pragma once

#include "Game/LiveEvents/LastBaker/IBattleLeaderboardModels.h"

#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

class SimpleRewardHolderViewsContainer;

// Shows the winner's rewards during the last step of the event.
class BattleLeaderboardGemGrandPrizePanel final : public Component {
public:
    void Initialize(const IBattleLeaderboardGemModel &model) const;

    static void Describe(TypeDescription<BattleLeaderboardGemGrandPrizePanel> type);

private:
    Ref<SimpleRewardHolderViewsContainer> simpleRewardHolderViewsContainer;
};

}

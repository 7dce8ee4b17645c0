#pragma once

#include "BoardPowers/Actions/PowerAction.h"
#include "BoardPowers/Modules/PowerModule.h"
#include "BoardPowers/Supply.h"

namespace BoardPowers {

// A power as designers describe it.
class PowerDefinition : public Norvex::DataId, public IBoardRankable {
public:
    Hostside::Sprite *Icon() const;
    // The supply may be none.
    virtual std::shared_ptr<IActionablePower> CreatePower(ISupply *supply, IActionablePowerManager &manager) const;
    // What its modules have to say.
    float GetBoardRanking(const BlockerSet &blockerSet, const MatchGame::BlockGoalSet &blockGoalSet) const override;

    static void Describe(TypeDescription<PowerDefinition> type);

    // The root of its tree.
    Ref<PowerActionDefinition> action;
    // In the order in which they are attached.
    std::vector<Ref<PowerModuleDefinition>> modules;
    std::vector<Ref<PowerGroupId>> groups;

private:
    Ref<Hostside::Sprite> icon;
};

}

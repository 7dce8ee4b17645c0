#pragma once

#include "BoardPowers/Actions/PowerAction.h"
#include "BoardPowers/Modules/PowerModule.h"
#include "BoardPowers/Supply.h"

namespace BoardPowers {

// Describes a power, which charges up beside the board and then acts on it. See content/powers/README.md.
class PowerDefinition : public Norvex::DataId, public IBoardRankable {
public:
    Hostside::Sprite *Icon() const;
    // The supply may be null.
    virtual std::shared_ptr<IActionablePower> CreatePower(ISupply *supply, IActionablePowerManager &manager) const;
    // Adds up the rankings of the modules.
    float GetBoardRanking(const BlockerSet &blockerSet, const MatchGame::BlockGoalSet &blockGoalSet) const override;

    static void Describe(TypeDescription<PowerDefinition> type);

    // The root of the tree of actions.
    Ref<PowerActionDefinition> action;
    // The power's modules, in the order in which they are attached.
    std::vector<Ref<PowerModuleDefinition>> modules;
    std::vector<Ref<PowerGroupId>> groups;

private:
    Ref<Hostside::Sprite> icon;
};

}

#pragma once

#include "Engine/Utilities/DataId.h"

#include <map>
#include <memory>

namespace Hostside {
class Sprite;
}

namespace MatchGame {
class BlockGoalSet;
}

// A supply says whether a power may be used, and carries its definition. Each kind derives from Supply and from
// SupplyDefinition.
namespace BoardPowers {

using namespace Foundation;

class IActionablePower;
class IActionablePowerManager;
class ISupply;

class IBoardRankable {
public:
    // How many of each there are, by the name of the block.
    using BlockerSet = std::map<std::string, int32_t>;

    virtual ~IBoardRankable() = default;
    // How well it suits a level with these blockers and goals.
    virtual float GetBoardRanking(const BlockerSet &blockerSet, const MatchGame::BlockGoalSet *blockGoalSet) const = 0;
};

// What supplies know of the designers' description of a power.
class PowerDefinition : public Norvex::DataId, public IBoardRankable {
public:
    Hostside::Sprite *Icon() const;
    virtual std::shared_ptr<IActionablePower> CreatePower(ISupply &supply, IActionablePowerManager &manager) const = 0;

    static void Describe(TypeDescription<PowerDefinition> type);

private:
    Ref<Hostside::Sprite> icon;
};

class SupplyDefinition : public DataAsset, public IBoardRankable {
public:
    virtual std::unique_ptr<ISupply> CreateSupply() const = 0;
    // That of its power; 0 without one.
    float GetBoardRanking(const BlockerSet &blockerSet, const MatchGame::BlockGoalSet *blockGoalSet) const override;

    static void Describe(TypeDescription<SupplyDefinition> type);

    Ref<PowerDefinition> powerDefinition;
};

class ISupply {
public:
    virtual ~ISupply() = default;

    virtual Norvex::DataId *Key() const = 0;
    virtual bool IsUsable() const = 0;
    virtual Hostside::Sprite *Icon() const = 0;

    virtual void Add(int32_t amount) = 0;
    virtual void Remove(int32_t amount) = 0;
    virtual int32_t Balance() const = 0;
    virtual void RequestResupply() = 0;

    // The class of its power's definition.
    virtual const Type &GetPowerType() const = 0;
    virtual std::shared_ptr<IActionablePower> CreatePower(IActionablePowerManager &manager) = 0;

    // The one that created it. The manager sets it.
    virtual BoardPowers::SupplyDefinition *SupplyDefinition() const = 0;
    virtual void SetSupplyDefinition(BoardPowers::SupplyDefinition *definition) = 0;
};

class Supply : public ISupply, public IBoardRankable {
public:
    Supply(const Ref<Norvex::DataId> &key, const Ref<PowerDefinition> &powerDefinition)
        : key(key), powerDefinition(powerDefinition) {}

    Norvex::DataId *Key() const override { return key.Get(); }
    Hostside::Sprite *Icon() const final { return powerDefinition->Icon(); }
    void RequestResupply() override {}

    const Type &GetPowerType() const final;
    std::shared_ptr<IActionablePower> CreatePower(IActionablePowerManager &manager) final;
    float GetBoardRanking(const BlockerSet &blockerSet, const MatchGame::BlockGoalSet *blockGoalSet) const override;

    BoardPowers::SupplyDefinition *SupplyDefinition() const final { return supplyDefinition.Get(); }
    void SetSupplyDefinition(BoardPowers::SupplyDefinition *definition) final { supplyDefinition = definition; }

private:
    const Ref<Norvex::DataId> key;
    const Ref<PowerDefinition> powerDefinition;
    Ref<BoardPowers::SupplyDefinition> supplyDefinition;
};

}

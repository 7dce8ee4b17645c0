#pragma once

#include "BoardPowers/IPower.h"

#include "Engine/Utilities/Counter.h"
#include "MatchGame/Effects/TargetRule.h"

namespace Hostside {
class Sprite;
}

// A supply decides whether a power may be used, and creates that power. Each kind of supply has a subclass of Supply
// and one of SupplyDefinition.
namespace BoardPowers {

using MatchGame::IBoardRankable;

class PowerDefinition;
class SupplyDefinition;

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

    // The class of the power's definition.
    virtual const Type &GetPowerType() const = 0;
    // Returns null if the supply has no power.
    virtual std::shared_ptr<IActionablePower> CreatePower(IActionablePowerManager &manager) = 0;

    // The definition that created this supply. The manager sets it.
    virtual BoardPowers::SupplyDefinition *SupplyDefinition() const = 0;
    virtual void SetSupplyDefinition(BoardPowers::SupplyDefinition *definition) = 0;
};

class SupplyDefinition : public DataAsset, public IBoardRankable {
public:
    virtual std::unique_ptr<ISupply> CreateSupply() const = 0;
    // How useful the power would be on the board; 0 without a power.
    float GetBoardRanking(const BlockerSet &blockerSet, const MatchGame::BlockGoalSet &blockGoalSet) const override;

    static void Describe(TypeDescription<SupplyDefinition> type);

    Ref<PowerDefinition> powerDefinition;
};

class Supply : public ISupply, public IBoardRankable {
public:
    Supply(const Ref<Norvex::DataId> &key, const Ref<PowerDefinition> &powerDefinition)
        : key(key), powerDefinition(powerDefinition) {}

    Norvex::DataId *Key() const override { return key.Get(); }
    Hostside::Sprite *Icon() const final;
    void RequestResupply() override {}

    const Type &GetPowerType() const final;
    std::shared_ptr<IActionablePower> CreatePower(IActionablePowerManager &manager) final;
    float GetBoardRanking(const BlockerSet &blockerSet, const MatchGame::BlockGoalSet &blockGoalSet) const override;

    BoardPowers::SupplyDefinition *SupplyDefinition() const final { return supplyDefinition.Get(); }
    void SetSupplyDefinition(BoardPowers::SupplyDefinition *definition) final { supplyDefinition = definition; }

private:
    const Ref<Norvex::DataId> key;
    const Ref<PowerDefinition> powerDefinition;
    Ref<BoardPowers::SupplyDefinition> supplyDefinition;
};

// A supply with a limited number of uses until it is refilled.
class LimitedSupply final : public Supply {
public:
    // The count may be above the maximum at first.
    LimitedSupply(const Ref<Norvex::DataId> &key, const Ref<PowerDefinition> &powerDefinition, int32_t count,
                  int32_t maxCount)
        : Supply(key, powerDefinition), counter(maxCount) {
        counter.Set(count);
    }

    bool IsUsable() const override { return counter.Count() > 0; }
    void Add(int32_t amount) override { counter.Fill(amount); }
    void Remove(int32_t amount) override { counter.Consume(amount); }
    int32_t Balance() const override { return counter.Count(); }
    void RequestResupply() override { counter.Reset(); }

private:
    Norvex::Counter counter;
};

class LimitedSupplyDefinition final : public SupplyDefinition {
public:
    std::unique_ptr<ISupply> CreateSupply() const override;
    static void Describe(TypeDescription<LimitedSupplyDefinition> type);

    Ref<Norvex::DataId> key;
    int32_t count = 1;
    int32_t maxCount = 1;
};

class InfiniteSupply final : public Supply {
public:
    using Supply::Supply;
    bool IsUsable() const override { return true; }
    void Add(int32_t) override {}
    void Remove(int32_t) override {}
    int32_t Balance() const override { return 1; }
};

class InfiniteSupplyDefinition final : public SupplyDefinition {
public:
    std::unique_ptr<ISupply> CreateSupply() const override;
    static void Describe(TypeDescription<InfiniteSupplyDefinition> type);

    Ref<Norvex::DataId> key;
};

}

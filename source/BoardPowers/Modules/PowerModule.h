#pragma once

#include "BoardPowers/Supply.h"

namespace BoardPowers {

// A part of a power. It keeps state for the power's actions from the power's activation to its end. A power has one
// module of each class, which actions find with GetPowerModule.
class PowerModule : public Target, public Norvex::IOwnedModule<IActionablePower> {
public:
    explicit PowerModule(std::string name) : name(std::move(name)) {}

    const std::string &Name() const { return name; }
    IActionablePower *Owner() const override { return owner; }
    void SetOwner(IActionablePower *newOwner) override { owner = newOwner; }
    void Attach() override {}
    void Detach() override {}

protected:
    IActionablePower &Power() const { return *owner; }
    // Null before the power has been activated.
    IPowersBoardCommunicator *BoardCommunicator() const { return owner->PowersBoardCommunicator(); }

private:
    const std::string name;
    IActionablePower *owner = nullptr;
};

// The asset from which a module is created. Both have the same name.
class PowerModuleDefinition : public Norvex::ModuleDefinition<IActionablePower>, public IBoardRankable {
public:
    float GetBoardRanking(const BlockerSet &, const MatchGame::BlockGoalSet &) const override { return 0; }
    static void Describe(TypeDescription<PowerModuleDefinition> type);
};

// The definition of a module without settings.
template <typename Module>
class PlainPowerModuleDefinition final : public PowerModuleDefinition {
public:
    std::shared_ptr<Norvex::IOwnedModule<IActionablePower>> Create() override {
        return std::make_shared<Module>(Name());
    }
    static void Describe(TypeDescription<PlainPowerModuleDefinition> type) {
        type.template Base<PowerModuleDefinition>();
    }
};

}

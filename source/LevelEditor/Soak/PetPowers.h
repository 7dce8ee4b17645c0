#pragma once

#include "MatchGame/Levels/BlindGame.h"

namespace BoardPowers {
class PowerManagerDefinition;
}

namespace Tarrowby {
class BlindPower;
}

namespace LevelEditor {

// The pets of a scenario in games without a screen. Each acts as soon as it is charged.
class PetPowers final : public IBlindPowers {
public:
    using Pets = std::vector<std::shared_ptr<Tarrowby::BlindPower>>;

    // By name; one that is none is left out.
    static std::shared_ptr<const Pets> Find(const std::vector<std::string> &names);

    explicit PetPowers(std::shared_ptr<const Pets> pets);
    ~PetPowers() override;

    void Enter(MatchGame::Simulator &board) override;
    Outcome TryUse(std::string &name) override;
    void OnMoveComplete(bool isWon) override;
    std::vector<std::string> Names() const override;

private:
    class Pet;

    const std::shared_ptr<const Pets> definitions;
    std::vector<std::unique_ptr<Pet>> pets;
};

}

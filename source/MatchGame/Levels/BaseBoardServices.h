#pragma once

#include "MatchGame/Simulator/BoardServices.h"

namespace MatchGame {

// Gives boards the configuration that comes with the game, without a player's tuning, for when no game is running. All
// new boards use this as long as it exists. With isForAll false, only boards to which it is passed do.
class BaseBoardServices final : public BoardServices {
public:
    explicit BaseBoardServices(bool isForAll = true);
    ~BaseBoardServices() override;

    const std::shared_ptr<const BoardConfiguration> &Configuration() const override { return configuration; }

private:
    const std::shared_ptr<const BoardConfiguration> configuration;
};

}

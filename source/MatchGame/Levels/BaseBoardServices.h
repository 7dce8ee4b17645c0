#pragma once

#include "MatchGame/Simulator/BoardServices.h"

namespace MatchGame {

// For when no game is running: gives boards the configuration that comes with the game. There is no player, and so no
// tuning. All new boards use this as long as it exists; with isForAll false only those that are given it.
class BaseBoardServices final : public BoardServices {
public:
    explicit BaseBoardServices(bool isForAll = true);
    ~BaseBoardServices() override;

    const std::shared_ptr<const BoardConfiguration> &Configuration() const override { return configuration; }

private:
    const std::shared_ptr<const BoardConfiguration> configuration;
};

}

#pragma once

#include "MatchGame/Simulator/BoardServices.h"

namespace MatchGame {

// Gives boards the configuration that comes with the game, where no game is running. Without a player there is no
// tuning. New boards use it for as long as it exists, unless it is only for those that are given it.
class BaseBoardServices final : public BoardServices {
public:
    explicit BaseBoardServices(bool isForAll = true);
    ~BaseBoardServices() override;

    const std::shared_ptr<const BoardConfiguration> &Configuration() const override { return configuration; }

private:
    const std::shared_ptr<const BoardConfiguration> configuration;
};

}

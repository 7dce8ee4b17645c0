#pragma once

#include "MatchGame/Simulator/BoardServices.h"

#include <gtest/gtest.h>

namespace MatchGame {

// While this object exists, new boards use its configuration, and an error that they log fails the test.
struct ConfiguredBoards : BoardServices {
    ConfiguredBoards() { Bind(this); }
    ~ConfiguredBoards() override { Bind(nullptr); }

    const std::shared_ptr<const BoardConfiguration> &Configuration() const override { return shared; }
    void LogError(std::string_view, std::string_view, const std::string &message) const override {
        ADD_FAILURE() << message;
    }

    const std::shared_ptr<BoardConfiguration> configuration = std::make_shared<BoardConfiguration>();

private:
    const std::shared_ptr<const BoardConfiguration> shared = configuration;
};

}

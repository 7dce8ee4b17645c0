#pragma once

#include "MatchGame/Simulator/BoardServices.h"

#include <array>

namespace LevelEditor {

// Services for boards that are played beside the running game, without any effect on it. They keep the game's
// configuration from when they were created, and any thread may use them.
class QuietBoardServices : public MatchGame::BoardServices {
public:
    QuietBoardServices(const BoardServices &source, const MatchGame::AbstractLevelDefinition *level,
                       bool useRuntimeColorSystem);

    const std::shared_ptr<const MatchGame::BoardConfiguration> &Configuration() const override { return configuration; }
    bool IsModifierEnabled(MatchGame::GameplayModifierType modifier) const override;
    bool MayLevelsEnableModifiers() const override { return mayLevelsEnableModifiers; }
    const MatchGame::AbstractLevelDefinition *CurrentLevel() const override { return level; }

private:
    std::shared_ptr<const MatchGame::BoardConfiguration> configuration;
    std::vector<MatchGame::GameplayModifierType> enabledModifiers;
    const bool mayLevelsEnableModifiers;
    const MatchGame::AbstractLevelDefinition *const level;
};

}

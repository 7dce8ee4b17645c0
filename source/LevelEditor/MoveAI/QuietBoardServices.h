#pragma once

#include "MatchGame/Simulator/BoardServices.h"

#include <array>

namespace LevelEditor {

// What boards know of the running game while they are played beside it: its configuration as it was when this was made.
// Nothing that they do reaches the game, and any thread may ask.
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

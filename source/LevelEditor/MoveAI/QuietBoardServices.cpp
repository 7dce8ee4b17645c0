/*
 * Takes over the source's settings at construction and later answers from its own fields, without
 * asking the source again.
 */
#include "LevelEditor/MoveAI/QuietBoardServices.h"

namespace LevelEditor {

using namespace MatchGame;

QuietBoardServices::QuietBoardServices(const BoardServices &source, const AbstractLevelDefinition *level,
                                       bool useRuntimeColorSystem)
    : configuration(source.Configuration()), mayLevelsEnableModifiers(source.MayLevelsEnableModifiers()), level(level) {
    // The configuration is shared with the source, so a different flag needs a copy of its own.
    if (configuration->useRuntimeColorSystem != useRuntimeColorSystem) {
        auto own = std::make_shared<BoardConfiguration>(*configuration);
        own->useRuntimeColorSystem = useRuntimeColorSystem;
        configuration = std::move(own);
    }
    using enum GameplayModifierType;
    // Only these modifiers are asked about; IsModifierEnabled reports any other as disabled,
    // whatever the source says.
    for (const GameplayModifierType modifier : {SeekerCombiner, TappableBreakers, RainbowEnhancer}) {
        if (source.IsModifierEnabled(modifier))
            enabledModifiers.push_back(modifier);
    }
}

bool QuietBoardServices::IsModifierEnabled(GameplayModifierType modifier) const {
    return std::ranges::count(enabledModifiers, modifier) > 0;
}

}

/*
 * Settles whether a gameplay modifier is on by asking three sources in turn: the board's
 * configuration, the level's offer and the services. The overloads of IsModifierEnabled all end in
 * the one that takes services, and differ in where they find the services and the level's offer.
 * GameplayModifierService keeps a list of activators for each modifier and asks them anew at every
 * query, so nothing has to be updated when an activator's answer changes.
 */
#include "MatchGame/Mechanics/Turn/GameplayModifiers.h"

#include "MatchGame/Levels/LevelDefinition.h"
#include "MatchGame/Mechanics/MechanicConfigs.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

namespace {

// The switch has no default, so a compiler can warn about an enumerator without a case. Such a
// value counts as not offered.
bool Offers(const AlternateShapeSetConfigDefinition &level, GameplayModifierType type) {
    switch (type) {
    case GameplayModifierType::SeekerCombiner:
        return level.seekerCombineEnabled;
    case GameplayModifierType::TappableBreakers:
        return level.tappableBreakersEnabled;
    case GameplayModifierType::RainbowEnhancer:
        return level.enhanceRainbows;
    }
    return false;
}

// Returns the first match in the order of the board's definitions, or null if the level or its
// active board state is null. The pointer is borrowed and doesn't keep the definition alive.
const AlternateShapeSetConfigDefinition *FindIn(const AbstractLevelDefinition *level) {
    const Ref<BoardStateDefinition> board = level ? level->ActiveBoardState() : nullptr;
    if (!board)
        return nullptr;
    for (const Ref<DataAsset> &definition : board->definitions) {
        if (const auto *found = dynamic_cast<const AlternateShapeSetConfigDefinition *>(definition.Get()))
            return found;
    }
    return nullptr;
}

}

bool GameplayModifierHelper::IsModifierEnabled(GameplayModifierType type, const BoardServices &services,
                                               const AlternateShapeSetConfigDefinition *offered) {
    const BoardConfiguration &configuration = *services.Configuration();
    // An entry here wins both ways: a forced false turns off even a modifier that the level offers
    // and the player has.
    const auto forced = configuration.forcedModifiers.find(type);
    if (forced != configuration.forcedModifiers.end())
        return forced->second;
    // A level can only switch a modifier on. If one of these conditions fails, the services still
    // decide.
    if (offered && configuration.enableNewGameplay && services.MayLevelsEnableModifiers() && Offers(*offered, type))
        return true;
    return services.IsModifierEnabled(type);
}

bool GameplayModifierHelper::IsModifierEnabled(GameplayModifierType type, const BoardModel &board) {
    const BoardServices &services = board.simulator ? board.simulator->Services() : BoardServices::Current();
    return IsModifierEnabled(type, services, board.TryGetDefinitionOfType<AlternateShapeSetConfigDefinition>());
}

bool GameplayModifierHelper::IsModifierEnabled(GameplayModifierType type, const AbstractLevelDefinition *level) {
    return IsModifierEnabled(type, BoardServices::Current(), GetAlternateShapeSetConfigDefinition(level));
}

const AlternateShapeSetConfigDefinition *
GameplayModifierHelper::GetAlternateShapeSetConfigDefinition(const AbstractLevelDefinition *level) {
    const AlternateShapeSetConfigDefinition *found = FindIn(level);
    return found ? found : GetAlternateShapeSetConfigDefinitionFromPayload();
}

const AlternateShapeSetConfigDefinition *GameplayModifierHelper::GetAlternateShapeSetConfigDefinitionFromPayload() {
    return FindIn(BoardServices::Current().CurrentLevel());
}

bool GameplayModifierService::IsEnabled(GameplayModifierType type) const {
    // Looks up with find, as operator[] would insert a list and so change the map while other
    // threads may be reading it.
    const auto activators = modifierActivators.find(type);
    return activators != modifierActivators.end() &&
           std::any_of(activators->second.begin(), activators->second.end(),
                       [&](const Activator &activator) { return activator(type); });
}

void GameplayModifierService::AddActivator(std::span<const GameplayModifierType> types, const Activator &activator) {
    for (GameplayModifierType type : types) {
        std::vector<Activator> &activators = modifierActivators[type];
        // Drops the dead activators of the types that are being added to; the lists of other types
        // keep theirs until their turn comes.
        std::erase_if(activators, [](const Activator &old) { return !old.IsLive(); });
        if (activator.IsLive())
            activators.push_back(activator);
    }
}

void GameplayModifierService::RemoveActivator(std::span<const GameplayModifierType> types, const Activator &activator) {
    // Erases every copy, so an activator that was added twice is gone after one removal. The list
    // may end up empty, which IsEnabled reads as off.
    for (GameplayModifierType type : types)
        std::erase(modifierActivators[type], activator);
}

void GameplayModifierService::Describe(TypeDescription<GameplayModifierService> type) {
    type.Interface<IGameplayModifierService>().Constructor<>();
}
DESCRIBED_TYPE(GameplayModifierService, "MatchGame.GameplayModifierService")
DESCRIBED_ENUM(GameplayModifierType, "MatchGame.GameplayModifierType",
               {"SeekerCombiner", GameplayModifierType::SeekerCombiner},
               {"TappableBreakers", GameplayModifierType::TappableBreakers},
               {"RainbowEnhancer", GameplayModifierType::RainbowEnhancer})

}

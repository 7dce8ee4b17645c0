#pragma once

#include "MatchGame/Simulator/BoardServices.h"

#include "Foundation/Signal.h"
#include "Foundation/Types.h"

#include <atomic>
#include <span>

namespace MatchGame {

class AbstractLevelDefinition;
class AlternateShapeSetConfigDefinition;
class BoardModel;

// Whether a gameplay modifier is on. If the configuration says nothing about it, it is on when the level offers it or
// the player has it.
class GameplayModifierHelper {
public:
    static bool IsModifierEnabled(GameplayModifierType type, const BoardServices &services,
                                  const AlternateShapeSetConfigDefinition *offered);
    static bool IsModifierEnabled(GameplayModifierType type, const BoardModel &board);
    // If level is null or offers no modifiers, those of the level that is being played count.
    static bool IsModifierEnabled(GameplayModifierType type, const AbstractLevelDefinition *level = nullptr);

    // Returns the gameplay modifiers that the level offers or, if it offers none, those of the level that is being
    // played. Null if neither offers any.
    static const AlternateShapeSetConfigDefinition *
    GetAlternateShapeSetConfigDefinition(const AbstractLevelDefinition *level);
    static const AlternateShapeSetConfigDefinition *GetAlternateShapeSetConfigDefinitionFromPayload();
};

class IGameplayModifierService {
public:
    using Activator = Delegate<bool(GameplayModifierType)>;

    virtual ~IGameplayModifierService() = default;
    virtual bool IsEnabled(GameplayModifierType type) const = 0;
    // Whether levels may enable modifiers. They may, unless a feature that isn't ready has forbidden it.
    virtual bool LevelsMayEnable() const = 0;
    virtual void SetLevelsMayEnable(bool may) = 0;
    virtual void AddActivator(std::span<const GameplayModifierType> types, const Activator &activator) = 0;
    virtual void RemoveActivator(std::span<const GameplayModifierType> types, const Activator &activator) = 0;
};

// A modifier is on while one of its activators returns true. Boards may ask from any thread; activators are only added
// and removed while no board is at work.
class GameplayModifierService : public IGameplayModifierService {
public:
    bool IsEnabled(GameplayModifierType type) const override;
    bool LevelsMayEnable() const override { return levelsMayEnable; }
    void SetLevelsMayEnable(bool may) override { levelsMayEnable = may; }
    void AddActivator(std::span<const GameplayModifierType> types, const Activator &activator) override;
    void RemoveActivator(std::span<const GameplayModifierType> types, const Activator &activator) override;
    static void Describe(TypeDescription<GameplayModifierService> type);

private:
    std::map<GameplayModifierType, std::vector<Activator>> modifierActivators;
    std::atomic<bool> levelsMayEnable = true;
};

}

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

// Whether a gameplay modifier is on: as configuration forces it, else when the level offers it, else when the player
// has it.
class GameplayModifierHelper {
public:
    static bool IsModifierEnabled(GameplayModifierType type, const BoardServices &services,
                                  const AlternateShapeSetConfigDefinition *offered);
    static bool IsModifierEnabled(GameplayModifierType type, const BoardModel &board);
    // Without a level, or one that says nothing, the level that is being played counts.
    static bool IsModifierEnabled(GameplayModifierType type, const AbstractLevelDefinition *level = nullptr);

    // None when the level offers nothing.
    static const AlternateShapeSetConfigDefinition *
    GetAlternateShapeSetConfigDefinition(const AbstractLevelDefinition *level);
    static const AlternateShapeSetConfigDefinition *GetAlternateShapeSetConfigDefinitionFromPayload();
};

class IGameplayModifierService {
public:
    using Activator = Delegate<bool(GameplayModifierType)>;

    virtual ~IGameplayModifierService() = default;
    virtual bool IsEnabled(GameplayModifierType type) const = 0;
    // Whether levels may bring modifiers. They do, unless a feature that isn't ready says no.
    virtual bool LevelsMayEnable() const = 0;
    virtual void SetLevelsMayEnable(bool may) = 0;
    virtual void AddActivator(std::span<const GameplayModifierType> types, const Activator &activator) = 0;
    virtual void RemoveActivator(std::span<const GameplayModifierType> types, const Activator &activator) = 0;
};

// A modifier is on while one of those who were asked to say so does. Boards may ask from any thread; activators come
// and go while none is at work.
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

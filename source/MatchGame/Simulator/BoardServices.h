#pragma once

#include "MatchGame/Board/NameId.h"
#include "MatchGame/Board/Properties.h"
#include "MatchGame/Board/ViewTypes.h"

#include "Engine/Services/Configuration/MatchConfig.h"

#include <limits>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace Hostside {
class AnimationClip;
}

namespace MatchGame {

class AbstractLevelDefinition;
class BlockModel;
class BreakContext;

enum class GameplayModifierType : int32_t { SeekerCombiner = 0, TappableBreakers = 10, RainbowEnhancer = 20 };

// The live configuration for the board's rules. A simulator takes a snapshot for each turn, so nothing changes
// meanwhile. Settings that aren't configured have their default.
struct BoardConfiguration {
    Norvex::GameplayConfig gameplay;
    Norvex::EffectConfig effects;
    Norvex::BlockConfig blocks;
    Norvex::DooberConfig doobers;

    // The limits for the number of moves that a board begins with.
    int32_t minMoveCount = std::numeric_limits<int32_t>::min();
    int32_t maxMoveCount = std::numeric_limits<int32_t>::max();
    std::map<Properties::Key, std::map<std::string, int32_t>> propertyOverrides;
    std::map<NameId, bool> mechanicEnableOverrides;
    std::map<NameId, bool> objectBlockerOverrides;
    bool useRuntimeColorSystem = false;

    // Gameplay modifiers (see GameplayModifiers.h). An entry switches a modifier on or off, whatever the level says.
    std::map<GameplayModifierType, bool> forcedModifiers;
    bool enableNewGameplay = true;
    std::optional<bool> unprotectOnBreakerBreak;
};

// How many more levels the player must play before getting each kind of help again.
struct TuningCooldowns {
    int32_t boosterCascades = 0;
    int32_t boosterCascadesV2 = 0;
    int32_t cascadeBlocks = 0;
    int32_t cascadeBlocksV2 = 0;
};

// What the board's rules need from the rest of the program. The engine core binds its own subclass; in this base class
// nothing is configured, errors go to the standard error output, and events are ignored.
//
// Clones use the same services from any thread, but raise no events.
class BoardServices {
public:
    virtual ~BoardServices() = default;

    // Never null. A changed configuration is a new object.
    virtual const std::shared_ptr<const BoardConfiguration> &Configuration() const;
    // Whether the player has the modifier. Mechanics use GameplayModifierHelper, which checks all conditions.
    virtual bool IsModifierEnabled(GameplayModifierType modifier) const { return false; }
    // Whether a level may switch on modifiers; false while the guide that explains them isn't ready.
    virtual bool MayLevelsEnableModifiers() const { return true; }
    // The level that is being played, if any.
    virtual const AbstractLevelDefinition *CurrentLevel() const { return nullptr; }
    // The category is a class, and the context a function of the class.
    virtual void LogError(std::string_view category, std::string_view context, const std::string &message) const;
    virtual void LogWarning(std::string_view category, std::string_view context, const std::string &message) const;
    virtual void LogInfo(std::string_view category, std::string_view context, const std::string &message) const {}
    // In seconds; 0 if nothing is displayed.
    virtual float DurationOf(const Norvex::TweenDefinition &tween) const { return 0; }
    virtual float DurationOf(const Hostside::AnimationClip &clip) const { return 0; }
    // For analytics: how much the player's special blocks have broken so far.
    virtual int32_t Explosiveness() const { return 0; }
    // For each kind of help, the number of levels until the player may get it again; null if help isn't limited. Only
    // the board that is played may change this.
    virtual TuningCooldowns *Cooldowns() const { return nullptr; }
    // Called when a special block or a booster has reached all its cells.
    virtual void OnEffectorComplete(const BlockModel &block, const BreakContext *context,
                                    std::span<BlockModel *const> effectedBlocks) const {}

    // Used by boards that were given no other services.
    static const BoardServices &Current();
    // The services must exist as long as they are bound; null restores the default ones.
    static void Bind(const BoardServices *services);
};

}

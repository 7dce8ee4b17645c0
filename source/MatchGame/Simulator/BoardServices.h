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

// The live configuration as the rules see it. A simulator takes one picture for each turn, so nothing changes on the
// way; what is not configured has its default.
struct BoardConfiguration {
    Norvex::GameplayConfig gameplay;
    Norvex::EffectConfig effects;
    Norvex::BlockConfig blocks;
    Norvex::DooberConfig doobers;

    // The board engine.
    int32_t minMoveCount = std::numeric_limits<int32_t>::min();
    int32_t maxMoveCount = std::numeric_limits<int32_t>::max();
    std::map<Properties::Key, std::map<std::string, int32_t>> propertyOverrides;
    std::map<NameId, bool> mechanicEnableOverrides;
    std::map<NameId, bool> objectBlockerOverrides;
    bool useRuntimeColorSystem = false;

    // Gameplay modifiers (see GameplayModifiers.h). Those that are listed are on or off whatever a level offers.
    std::map<GameplayModifierType, bool> forcedModifiers;
    bool enableNewGameplay = true;
    std::optional<bool> unprotectOnBreakerBreak;
};

// For how many more levels a kind of help rests, after it was given.
struct TuningCooldowns {
    int32_t boosterCascades = 0;
    int32_t boosterCascadesV2 = 0;
    int32_t cascadeBlocks = 0;
    int32_t cascadeBlocksV2 = 0;
};

// What the rules need from the program around them. The engine core binds its own; as it stands here nothing is
// configured, errors go to the standard error output, and nobody listens.
//
// Clones use the same one from any thread, but raise no events.
class BoardServices {
public:
    virtual ~BoardServices() = default;

    // Never none. A changed configuration is a new one.
    virtual const std::shared_ptr<const BoardConfiguration> &Configuration() const;
    // Whether the player has the modifier. Rules ask GameplayModifierHelper, which knows the rest.
    virtual bool IsModifierEnabled(GameplayModifierType modifier) const { return false; }
    // Whether the feature that lets levels bring modifiers is ready.
    virtual bool MayLevelsEnableModifiers() const { return true; }
    // The level that is being played, if any.
    virtual const AbstractLevelDefinition *CurrentLevel() const { return nullptr; }
    // The category is a class, the context the operation in it.
    virtual void LogError(std::string_view category, std::string_view context, const std::string &message) const;
    virtual void LogWarning(std::string_view category, std::string_view context, const std::string &message) const;
    virtual void LogInfo(std::string_view category, std::string_view context, const std::string &message) const {}
    // In seconds; 0 while nothing is shown.
    virtual float DurationOf(const Norvex::TweenDefinition &tween) const { return 0; }
    virtual float DurationOf(const Hostside::AnimationClip &clip) const { return 0; }
    // How much the player's specials have broken so far, for analytics.
    virtual int32_t Explosiveness() const { return 0; }
    // None where nothing outlasts a level. Only the board that is played may write them.
    virtual TuningCooldowns *Cooldowns() const { return nullptr; }
    // An effector has come to its end.
    virtual void OnEffectorComplete(const BlockModel &block, const BreakContext *context,
                                    std::span<BlockModel *const> effectedBlocks) const {}

    // What boards use that were given none of their own.
    static const BoardServices &Current();
    // The services must outlive their use; none brings back the plain ones.
    static void Bind(const BoardServices *services);
};

}

#pragma once

#include "MatchGame/Board/NameId.h"
#include "MatchGame/Board/Properties.h"
#include "MatchGame/Board/ViewTypes.h"

#include "Foundation/Geometry.h"

#include <array>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace MatchGame {

class AbstractLevelDefinition;
class BlockModel;
class BreakContext;

enum class GameplayModifierType : int32_t { SeekerCombiner = 0, TappableBreakers = 10, RainbowEnhancer = 20 };

// The live configuration as the rules see it. A simulator takes one picture for each turn, so nothing changes on the
// way; what is not configured has the value given here. Rules that need a further value add it under its
// configuration name.
struct BoardConfiguration {
    // Gameplay. Delays are in milliseconds.
    uint32_t cascadeMatchBreakDelay = 0;
    uint32_t userMatchBreakDelay = 0;
    int32_t matchSpawnEffectDefinitionIndex = 0;
    float matchCombineTweenSpeedMultiplier = 1;
    bool enableInnerMatchListCommandBatch = false;
    bool enableRainbowLineMorphAltBlock = false;
    bool enableRainbowXMorphAltBlock = false;
    bool enableRainbowBombMorphAltBlock = false;
    bool enableRainbowSeekerMorphAltBlock = false;
    bool tBombEnable = false;
    bool enableDynamicGoalUpdate = false;
    bool populateV2 = false;
    uint32_t populateDropDelay = 0;
    float dropGravityMultiplier = 1;
    float dropTerminalMultiplier = 1;
    bool skipShapeEffectorDirectionStep0 = false;
    // Half-extents of rectangular effectors by the name of their shape.
    std::map<std::string, Vector2Int, std::less<>> customShapes;
    // Names of trigger blocks that fire their other effector.
    std::map<std::string, int32_t, std::less<>> triggerBlockerNameEffectorOption;

    // Effects.
    bool enableSwapTrailAnimation = false;
    uint32_t comboEffectorOptionIndex = 0;
    bool rainbowComboBreakInParallel = false;
    uint32_t defaultBrokenEffectDelay = 0;
    int32_t breakEffectAnimOptionIndex = -1;
    uint32_t rainbowComboLineBreakerDelay = 0;
    uint32_t rainbowComboXBreakerDelay = 0;
    uint32_t rainbowComboBombBreakerDelay = 0;
    uint32_t rainbowComboBeeBreakerDelay = 0;
    // By Norvex::EffectorSpeedFloatGetter::EffectorSpeedType.
    std::array<float, 11> effectorSpeeds{1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1};

    // Blocks.
    int32_t modifierVariantOptionIndex = -1;
    std::map<std::string, int32_t, std::less<>> nameVariantListOptionIndex;
    bool altBreakViewEnable = false;
    bool enableBreakerSpawnAnimation = false;
    int32_t breakerSpawnAnimationIndex = 0;
    float bounceBlockAnimSpeed = 1;
    float breakBlockAnimSpeed = 1;
    bool legacyGoalDooberEnable = false;

    // The board engine.
    int32_t minMoveCount = 5;
    int32_t maxMoveCount = 40;
    // Without a configuration any number of moves is right.
    bool hasMoveCountRange = false;
    std::map<Properties::Key, std::map<std::string, int32_t>> propertyOverrides;
    std::map<NameId, bool> mechanicEnableOverrides;
    std::map<NameId, bool> objectBlockerOverrides;

    bool useRuntimeColorSystem = false;

    // Gameplay modifiers (see GameplayModifiers.h). Those that are listed are on or off whatever a level offers.
    std::map<GameplayModifierType, bool> forcedModifiers;
    bool enableNewGameplay = true;
    std::optional<bool> unprotectOnBreakerBreak;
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
    // How much the player's specials have broken so far, for analytics.
    virtual int32_t Explosiveness() const { return 0; }
    // An effector has come to its end.
    virtual void OnEffectorComplete(const BlockModel &block, const BreakContext *context,
                                    std::span<BlockModel *const> effectedBlocks) const {}

    // What boards use that were given none of their own.
    static const BoardServices &Current();
    // The services must outlive their use; none brings back the plain ones.
    static void Bind(const BoardServices *services);
};

}

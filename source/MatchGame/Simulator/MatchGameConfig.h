#pragma once

#include "MatchGame/Simulator/BoardServices.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"

namespace MatchGame {

// The live configuration under "matchGame": the board engine's settings for all levels. If a new version lacks one of
// the maps of overrides, the former map stays.
class MatchGameConfig : public Norvex::AbstractConfigRoot {
public:
    static constexpr int32_t DEFAULT_MIN_MOVECOUNT = 5;
    static constexpr int32_t DEFAULT_MAX_MOVECOUNT = 40;

    int32_t minMoveCount = DEFAULT_MIN_MOVECOUNT;
    int32_t maxMoveCount = DEFAULT_MAX_MOVECOUNT;
    bool useRuntimeColorSystem = false;
    std::map<Properties::Key, std::map<std::string, int32_t>> propertyOverrides;
    std::map<std::string, bool> mechanicEnableOverrides;
    std::map<std::string, bool> objectBlockerOverrides;

    // Ignores anything but a dictionary.
    void FromObject(const Value &value) override;
    void ApplyTo(BoardConfiguration &configuration) const;
    static void Describe(TypeDescription<MatchGameConfig> type);

private:
    void ReadMoveCountRange(const Dictionary &range);
};

// The live configuration under "newGameplay": switches of newer features. A change while a level is loaded only takes
// effect when Apply() is called after the level.
class NewGameplayConfig : public Norvex::AbstractConfigRoot {
public:
    bool enabled = true;
    bool useForceEnableSeekerCombine = false;
    bool forceEnableSeekerCombine = false;
    bool useForceEnableEnhanceRainbows = false;
    bool forceEnableEnhanceRainbows = false;
    bool useForceEnableTappableBreakers = false;
    bool forceEnableTappableBreakers = false;
    bool unprotectOnBreakerBreak = false;

    void FromObject(const Value &value) override;
    void FromObject(const Value &value, bool isLevelLoaded);
    // Returns false if there is nothing to apply.
    bool Apply(Value value = {});
    void ApplyTo(BoardConfiguration &configuration) const;
    static void Describe(TypeDescription<NewGameplayConfig> type);

private:
    Value cachedFromObj;
};

using MatchGameConfigHandler = Norvex::ConfigRootHandler<MatchGameConfig>;
using NewGameplayConfigHandler = Norvex::ConfigRootHandler<NewGameplayConfig>;

}

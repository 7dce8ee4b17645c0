#pragma once

#include "MatchGame/Simulator/BoardServices.h"

#include "Foundation/Value.h"

namespace MatchGame {

// The live configuration under "matchGame": the board engine's settings for every level. Each change is read on top of
// what was there before.
class MatchGameConfig {
public:
    static constexpr int32_t DEFAULT_MIN_MOVECOUNT = 5;
    static constexpr int32_t DEFAULT_MAX_MOVECOUNT = 40;

    int32_t minMoveCount = DEFAULT_MIN_MOVECOUNT;
    int32_t maxMoveCount = DEFAULT_MAX_MOVECOUNT;
    bool useRuntimeColorSystem = false;
    std::map<Properties::Key, std::map<std::string, int32_t>> propertyOverrides;
    std::map<std::string, bool> mechanicEnableOverrides;
    std::map<std::string, bool> objectBlockerOverrides;

    // Anything but a dictionary changes nothing.
    void FromObject(const Value &value);
    void ApplyTo(BoardConfiguration &configuration) const;

private:
    void ReadMoveCountRange(const Dictionary &range);
};

// The live configuration under "newGameplay": switches of the newer features. A change that comes while a level is
// loaded waits until the level was left, when Apply is called without a value.
class NewGameplayConfig {
public:
    bool enabled = true;
    bool useForceEnableSeekerCombine = false;
    bool forceEnableSeekerCombine = false;
    bool useForceEnableEnhanceRainbows = false;
    bool forceEnableEnhanceRainbows = false;
    bool useForceEnableTappableBreakers = false;
    bool forceEnableTappableBreakers = false;
    bool unprotectOnBreakerBreak = false;

    void FromObject(const Value &value, bool isLevelLoaded);
    void Apply(Value value = {});
    void ApplyTo(BoardConfiguration &configuration) const;

private:
    Value cachedFromObj;
};

}

#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

#include <map>

namespace Tarrowby {

// Which asset is played as which level. If a level is being played or held ready, a change waits until the player has
// left it.
class LevelMappingConfig final : public Norvex::AbstractConfigRoot {
public:
    // From the number of a level to the identifier of its definition.
    using Mapping = std::map<std::string, std::string>;

    Mapping DefaultProgression;
    Mapping RainbowRunProgression;
    // These mappings come first while the portal to new mechanics is open.
    Mapping NewMechanicsFromPortalDefaultProgression;
    Mapping RainbowRunNewMechanicsFromPortalProgression;
    // If a level has a variant whose name has this ending, the variant is played.
    std::string DefautlProgressionLevelDefinitionSuffix;
    std::string RainbowRunLevelDefinitionSuffix;

    // The name of the level's definition. On the main map, every number has one. Throws for levels that the rainbow run
    // doesn't have, and for all other worlds.
    std::string GetLevelBundleMapping(int32_t worldType, const std::string &level) const;
    // The level's place in the rainbow run's list, from 1. After its last level, the list starts again.
    int32_t PlaceInRainbowRun(int32_t level) const;
    // The names on the main map, then those of the rainbow run, each once and in the order of the levels.
    std::vector<std::string> LevelNames() const;

    static bool IsLevelChosen();
    void FromObject(const Value &value) override;
    // Applies the value at once. Without a value, applies the change that has been waiting.
    void Apply(const Value &value = {});

    static void Describe(TypeDescription<LevelMappingConfig> type);

private:
    std::string NameOnMainMap(const std::string &level) const;

    Value cachedFromObj;
};

// Which asset bundles are loaded for the maps of islands, in place of the usual ones.
class IslandMappingConfig final : public Norvex::AbstractConfigRoot {
public:
    std::map<std::string, std::string> mapBundleNameMapping;

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<IslandMappingConfig> type);
};

// Where the rainbow run takes its levels from.
class RainbowRunConfig final : public Norvex::AbstractConfigRoot {
public:
    int32_t Seed = 0;
    int32_t MinLevelOffset = 0;
    int32_t MaxLevelOffset = 0;

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<RainbowRunConfig> type);
};

}

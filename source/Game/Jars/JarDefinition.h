#pragma once

#include "Engine/Rewards/RewardModel.h"
#include "Foundation/Asset.h"

namespace MatchGame {
class BlockDefinition;
class VariantDefinition;
}

namespace Tarrowby {

// One jar of the queue: which pieces fill it, how many it needs, and how many it has.
class JarDefinition {
public:
    JarDefinition() = default;
    explicit JarDefinition(const Value &settings);

    // The kind of piece, by name. An empty variant allows any.
    const std::string &ObjectType() const;
    const std::string &Variant() const;
    int32_t Amount() const;

    bool IsComplete() const { return collected >= Amount(); }
    // Whether the jar can be filled at all.
    bool IsUsable() const { return !ObjectType().empty() && Amount() > 0; }
    bool HoldsTheSameAs(const JarDefinition &other) const {
        return ObjectType() == other.ObjectType() && Variant() == other.Variant();
    }

    int32_t collected = 0;
    // How many of the collected pieces the player has seen.
    int32_t shown = 0;
    // The jar's index in the queue.
    int32_t index = 0;

    static void Describe(TypeDescription<JarDefinition> type);

private:
    Ref<MatchGame::BlockDefinition> block;
    Ref<MatchGame::VariantDefinition> variant;
    int32_t amount = 0;

    mutable std::string _objectType;
    mutable std::string _variant;
    std::optional<int32_t> _amount;
};

// Defaults for what the configuration of the jar event leaves out. The event's model has them as a component.
class ZivozirJarPombleDefaultConfig final : public DataAsset {
public:
    // The rewards for a full shelf of jars.
    struct RewardBundle {
        Norvex::RewardModels rewards;
        static void Describe(TypeDescription<RewardBundle> type);
    };

    int64_t optInSeconds = 86400;
    int64_t viewResultsSeconds = 3600;
    int64_t durationSeconds = 3600;
    int32_t isFeatured = 3;
    bool progressOnLoss = true;
    int32_t minLevel = 31;
    int32_t jarsPerShelf = 5;
    int32_t shelvesPerCabinet = 3;
    int32_t activeJars = 3;
    int32_t numJarRepeatFromEnd = 6;
    int32_t numRewardsToLoopThroughFromEnd = 3;
    std::vector<JarDefinition> jarQueue;
    std::vector<RewardBundle> rewards;

    static void Describe(TypeDescription<ZivozirJarPombleDefaultConfig> type);
};

}

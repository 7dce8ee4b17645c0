#pragma once

#include "Engine/Rewards/RewardModel.h"
#include "Engine/Services/Configuration/ConfigRoot.h"

namespace Tarrowby {

// What each tier of the leagues brings: advantages while a player is in it, and rewards at the end of a season.
class LeaguesConfig final : public Norvex::AbstractConfigRoot {
public:
    struct FeatureModifierConfig {
        // The modifier's value as configured. The feature that it is for converts it.
        Value value;

        void FromObject(const Value &entry);
    };

    bool enabled = false;
    int32_t ftueLeaguesRequestTrackNumber = 1;
    // Above 0 the service reports what it does.
    int32_t debugSetting = 0;

    // Null if the tier has no such thing.
    const FeatureModifierConfig *GetTierModifier(int32_t tier, std::string_view name) const;
    const Norvex::RewardModels *GetTierRewards(int32_t tier) const;
    // The first range such as "3-12" in the text. A number beyond 32 bits throws.
    static std::optional<std::pair<int32_t, int32_t>> GetTupleRangeFromString(std::string_view rangeString);

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<LeaguesConfig> type);

private:
    void ReadModifiers(int32_t tier, const Value &modifiers);
    void ReadRewards(int32_t tier, const Value &rewards);

    Norvex::ConfigMap<Norvex::ConfigMap<FeatureModifierConfig>, int32_t> tierModifiers;
    std::vector<Norvex::RewardModels> tierRewards;
};

}

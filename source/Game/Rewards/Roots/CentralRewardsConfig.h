#pragma once

#include "Engine/Rewards/IRewardService.h"

namespace Tarrowby {

// What is given in place of a reward that cannot be granted, as the configuration writes it:
//
//     {"fKey": "PlayerFrame", "toInfo": [{"tKey": "Coins", "ratio": 50}], "ctx": {"ctxType": "Gift", "toInfo": [...]}}
struct FallbackInfo {
    struct ToRewardInfo {
        std::string tKey;
        float ratio = 1;

        void FromObject(const Value &value);
    };
    struct Context {
        // Empty for the default context.
        std::string ctxType;
        std::vector<ToRewardInfo> toInfo;

        void FromObject(const Value &value);
    };

    std::string fKey;
    std::vector<ToRewardInfo> toInfo;
    Context ctx;

    bool IsValid() const { return !toInfo.empty(); }
    void FromObject(const Value &value);
};

// Payout tables, and fallbacks for rewards that can't be granted. They replace the game's own under the same keys, and
// stay registered even if a later configuration leaves them out.
class CentralRewardsConfig final : public Norvex::AbstractConfigRoot {
public:
    // Null until the app is initialised. Until then, UpdateRewardService() registers nothing.
    Norvex::IRewardService *RewardService = nullptr;

    void UpdateRewardService();

    // Throws if a table has no "Key" or a duplicate one, and then registers nothing.
    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<CentralRewardsConfig> type);

private:
    void RegisterFallback(const std::string &fromKey, const std::vector<FallbackInfo::ToRewardInfo> &targets,
                          const std::string &context) const;

    Norvex::ConfigMap<Norvex::IRewardService::Strategy> payoutTables;
    std::vector<FallbackInfo> fallbacks;
};

}

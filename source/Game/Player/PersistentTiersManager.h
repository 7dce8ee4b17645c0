#pragma once

#include "Game/Player/StateComponent.h"

namespace Norvex {
class IStorageService;
}

namespace Tarrowby {

// For each feature with tiers, the player's tier and a few values of the feature's own, which outlive a run of its
// event. Every write is applied at once; no read writes anything.
class PersistentTiersManager final : public StateComponent {
public:
    explicit PersistentTiersManager(Norvex::IStorageService &user) : StateComponent("persistentTiers"), user(user) {}

    std::vector<std::string> TierIds() const;
    bool HasDataFor(std::string_view tierId) const { return dict.Has(tierId); }

    template <typename T>
    T GetCustomData(std::string_view tierId, std::string_view key, StoredArgument<T> defaultValue) const {
        return ReadStored<T>(GetSubDictionary(tierId, false), key, defaultValue, IfMissing::LeaveMissing);
    }
    void SetCustomData(std::string_view tierId, std::string_view key, Value value) const;
    // A line "key: value" for each, for developers.
    std::string GetCustomDataReadout(std::string_view tierId) const;

    int32_t GetTier(std::string_view tierId) const { return GetCustomData<int32_t>(tierId, tierKey, 0); }
    void SetTier(std::string_view tierId, int32_t tier) const { SetCustomData(tierId, tierKey, tier); }
    // One tier up or down, and then into the bounds. Bounds the wrong way round are an ArgumentError.
    void Promote(std::string_view tierId, int32_t maxTier, int32_t minTier) const { Move(tierId, 1, maxTier, minTier); }
    void Demote(std::string_view tierId, int32_t maxTier, int32_t minTier) const { Move(tierId, -1, maxTier, minTier); }

private:
    static constexpr std::string_view tierKey = "tier";

    void Move(std::string_view tierId, int64_t step, int32_t maxTier, int32_t minTier) const;

    Norvex::IStorageService &user;
};

}

#pragma once

#include "Game/Player/StateComponent.h"

namespace Norvex {
class IStorageService;
}

namespace Tarrowby {

// Keeps the player's tier for each feature with tiers, and a few values of the feature's own. They outlive a run of the
// feature's event. Every write is applied at once; no read writes anything.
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
    // A line "key: value" for each of the feature's values, for developers.
    std::string GetCustomDataReadout(std::string_view tierId) const;

    int32_t GetTier(std::string_view tierId) const { return GetCustomData<int32_t>(tierId, tierKey, 0); }
    void SetTier(std::string_view tierId, int32_t tier) const { SetCustomData(tierId, tierKey, tier); }
    // Moves one tier up or down, within the bounds. Throws an ArgumentError if the bounds are swapped.
    void Promote(std::string_view tierId, int32_t maxTier, int32_t minTier) const { Move(tierId, 1, maxTier, minTier); }
    void Demote(std::string_view tierId, int32_t maxTier, int32_t minTier) const { Move(tierId, -1, maxTier, minTier); }

private:
    static constexpr std::string_view tierKey = "tier";

    void Move(std::string_view tierId, int64_t step, int32_t maxTier, int32_t minTier) const;

    Norvex::IStorageService &user;
};

}

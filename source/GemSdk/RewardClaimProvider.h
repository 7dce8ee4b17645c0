#pragma once

#include "GemSdk/IGemService.h"

namespace Kelvane::GemSdk {

// Has the functions that grant the rewards which the player claims.
class IRewardClaimProvider {
public:
    virtual ~IRewardClaimProvider() = default;

    // Returns the item's own function, or else the one for all other items. Returns null if there is neither.
    virtual const GemRewardApplier *GetRewardApplier(const std::string &itemId) const = 0;
    // An added function replaces the earlier one for the same items, with a warning.
    virtual void AddRewardApplier(const std::string &itemId, const GemRewardApplier &applier) = 0;
    virtual void AddRewardApplier(const GemRewardApplier &applier) = 0;
    virtual void RemoveRewardApplier(const std::string &itemId) = 0;
    virtual void RemoveRewardApplier() = 0;
};

class RewardClaimProvider final : public IRewardClaimProvider {
public:
    const GemRewardApplier *GetRewardApplier(const std::string &itemId) const override;
    void AddRewardApplier(const std::string &itemId, const GemRewardApplier &applier) override;
    void AddRewardApplier(const GemRewardApplier &applier) override;
    void RemoveRewardApplier(const std::string &itemId) override { awarders.erase(itemId); }
    void RemoveRewardApplier() override { forAllOthers.reset(); }

private:
    std::map<std::string, GemRewardApplier> awarders;
    std::optional<GemRewardApplier> forAllOthers;
};

}

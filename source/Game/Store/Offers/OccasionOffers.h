#pragma once

#include "Game/Store/Offers/Offers.h"

// Offers for a moment in which the player wants help. Who has paid before is offered another bundle than others.
namespace Tarrowby {

// Beside the offer of more moves.
class DesperateBuyOffer final : public BaseOffer, public IDesperateBuyOffer {
public:
    const OfferRequirements *TryGetHighestPriorityOfferReqs(std::string_view location) override;
    void UpdatePurchaseCooldownTimestamp(int64_t cooldown) override;
    void PrepareToShowOffer(std::string_view location, const OfferRequirements &requirements) override;
    bool IsDesperateBuyOffer(std::string_view layoutId) const override;

    static void Describe(TypeDescription<DesperateBuyOffer> type);

private:
    // None for the bundle that is configured.
    static std::string_view ChooseLayout(const OfferRequirements &requirements);
};

// Before a hard level.
class PreLevelOffer final : public BaseOffer {
public:
    const OfferRequirements *TryGetHighestPriorityOfferReqs(std::string_view location) override;
    void UpdatePurchaseCooldownTimestamp(int64_t cooldown) override;
    void PrepareToShowOffer(std::string_view location, const OfferRequirements &requirements) override;

    static void Describe(TypeDescription<PreLevelOffer> type);

private:
    static std::string_view ChooseLayout(const OfferRequirements &requirements);
};

}

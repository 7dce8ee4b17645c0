#pragma once

#include "Game/Store/Offers/Offers.h"

// Offers for moments in which the player wants help. The bundle depends on his earlier purchases.
namespace Tarrowby {

// Offers a bundle to a player who has run out of moves.
class DesperateBuyOffer final : public BaseOffer, public IDesperateBuyOffer {
public:
    const OfferRequirements *TryGetHighestPriorityOfferReqs(std::string_view location) override;
    void UpdatePurchaseCooldownTimestamp(int64_t cooldown) override;
    void PrepareToShowOffer(std::string_view location, const OfferRequirements &requirements) override;
    bool IsDesperateBuyOffer(std::string_view layoutId) const override;

    static void Describe(TypeDescription<DesperateBuyOffer> type);

private:
    // Returns the layout for this player. An empty text means the configured one.
    static std::string_view ChooseLayout(const OfferRequirements &requirements);
};

// The offer before a hard level.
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

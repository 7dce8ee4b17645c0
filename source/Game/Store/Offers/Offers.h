#pragma once

#include "Game/Configuration/Constants/TimeboxNames.h"
#include "Game/Configuration/Economy/OffersConfig.h"
#include "Game/Store/IStoreFeatures.h"

#include "Engine/Services/BusHandlers.h"
#include "Engine/Services/Launch/AssetInstaller.h"
#include "Foundation/EarlyStart.h"

#include <map>

namespace Norvex {
struct PurchaseSuccessEvent;
}

namespace Tarrowby {

// One kind of offers, set up by designers. The offers themselves are in the configuration, from which each kind picks
// those that may be made now.
class BaseOffer : public DataAsset, public IOffer {
public:
    OfferType Kind() const { return offerType; }

    // Called when the manager adds this kind.
    virtual void Init() {}
    // Starts the cooldown that follows a purchase, in seconds.
    virtual void UpdatePurchaseCooldownTimestamp(int64_t cooldown) {}
    void PrepareToShowOffer(std::string_view location, const OfferRequirements &requirements) override {}
    virtual std::vector<const OfferRequirements *> GetStoreOfferReqs() { return {}; }
    // The priority of offers that have none of their own.
    virtual int32_t GetPriority() const { return defaultPriority; }

    // Whether the requirements for location, level, coins and time are met.
    bool PassesDefaultChecks(std::string_view location, const std::string &offerId,
                             const OfferRequirements &requirements) const;
    // Starts the pause between two offers of a kind. Its length is the shownOfferDelay of the requirements with this
    // id.
    static void ResetOfferSpamTimer(std::string_view requirementsId, std::string_view timeboxEventId);

    static void Describe(TypeDescription<BaseOffer> type);

protected:
    using Qualifies = std::function<bool(const std::string &offerId, const OfferRequirements &requirements)>;

    // The most urgent offer that qualifies, and the first of equally urgent ones; may be null.
    OfferRequirements *FindMostUrgent(const Qualifies &qualifies) const;
    std::vector<const OfferRequirements *> FindAll(const Qualifies &qualifies) const;
    static OffersConfig *Config();

private:
    OfferType offerType = OfferType::NONE;
    int32_t defaultPriority = 0;
};

class SimpleOffer final : public BaseOffer {
public:
    const OfferRequirements *TryGetHighestPriorityOfferReqs(std::string_view location) override;
    std::vector<const OfferRequirements *> GetStoreOfferReqs() override;

    static void Describe(TypeDescription<SimpleOffer> type);
};

// For players in a team: each teammate of the buyer gets something too.
class TeamOffer final : public BaseOffer {
public:
    const OfferRequirements *TryGetHighestPriorityOfferReqs(std::string_view location) override;
    std::vector<const OfferRequirements *> GetStoreOfferReqs() override;

    // The requirements may be null.
    std::optional<Norvex::RewardModel> TryGetTeamReward(const OfferRequirements *requirements) const;
    bool OfferInfoContainsTeamReward(const OfferRequirements *requirements) const {
        return TryGetTeamReward(requirements).has_value();
    }

    static void Describe(TypeDescription<TeamOffer> type);

private:
    Qualifies QualifiesAt(std::string_view location) const;
};

// Offers the starter packs of the configuration one after the other. Each needs a level, and follows when the time of
// the pack before it is over. A purchase ends the series.
class StarterPackOffer final : public BaseOffer {
public:
    // The timebox of the current pack.
    static constexpr std::string_view TIMEBOX_ID = TimeboxEventType::STARTER_PACK_OFFER;

    // Goes on with the pack that was on offer when the game was last closed.
    void Init() override;
    const OfferRequirements *TryGetHighestPriorityOfferReqs(std::string_view location) override;
    void PrepareToShowOffer(std::string_view location, const OfferRequirements &requirements) override;
    std::vector<const OfferRequirements *> GetStoreOfferReqs() override;
    // The pack that was shown last; may be null.
    const OfferRequirements *GetCurrentStarterPackReqs() const;

    static void Describe(TypeDescription<StarterPackOffer> type);

private:
    void OnPurchaseSuccess(Norvex::PurchaseSuccessEvent &event);
    bool HasExpired(const OfferRequirements &pack) const;
    // Corrects the pack's start once the servers' time is known, which is `ahead` of the device's.
    void SettleStart(TimeSpan ahead);

    EarlyStart packStart;
    int64_t lastSeenPostGameTimestamp = 0;
    int64_t lastSeenDesperateBuyTimestamp = 0;
    Norvex::BusHandlers handlers;
};

class OffersManager final : public IOffersManager, public Target {
public:
    // In the designers' order, which decides between equally urgent offers.
    using Config = std::vector<Ref<BaseOffer>>;

    explicit OffersManager(const Config &offers);
    static void Describe(TypeDescription<OffersManager> type);

    IOffer *TryGetOffer(OfferType type) const override;
    void ResetOfferPurchaseCooldownFromRequirements(OfferType type, std::string_view requirementsKey) override;
    const OfferRequirements *TryGetOfferReqsForLocation(std::string_view location) const override;
    std::vector<const OfferRequirements *> TryGetStoreOfferReqs() const override;
    void TrackOfferPurchaseStats(const std::string &offerId) override;

private:
    void OnPurchaseSuccess(Norvex::PurchaseSuccessEvent &event);

    // Has one BaseOffer for each kind of offers.
    std::vector<Ref<BaseOffer>> typedOffers;
};

class OffersManagerInstaller final : public Norvex::AbstractServiceInstaller<IOffersManager, OffersManager> {
public:
    static void Describe(TypeDescription<OffersManagerInstaller> type);

private:
    void SetConfigurationObject() override;

    OffersManager::Config offers;
};

}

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

// The designers' file of one kind of offers. The offers themselves are in the configuration: each kind picks those of
// its own that may be made now.
class BaseOffer : public DataAsset, public IOffer {
public:
    OfferType Kind() const { return offerType; }

    // When the manager takes it up.
    virtual void Init() {}
    // After a purchase, in seconds.
    virtual void UpdatePurchaseCooldownTimestamp(int64_t cooldown) {}
    void PrepareToShowOffer(std::string_view location, const OfferRequirements &requirements) override {}
    virtual std::vector<const OfferRequirements *> GetStoreOfferReqs() { return {}; }
    // Of an offer that has none of its own.
    virtual int32_t GetPriority() const { return defaultPriority; }

    // What the requirements themselves say.
    bool PassesDefaultChecks(std::string_view location, const std::string &offerId,
                             const OfferRequirements &requirements) const;
    // The kind stays silent for as long as these requirements say.
    static void ResetOfferSpamTimer(std::string_view requirementsId, std::string_view timeboxEventId);

    static void Describe(TypeDescription<BaseOffer> type);

protected:
    using Qualifies = std::function<bool(const std::string &offerId, const OfferRequirements &requirements)>;

    // Of equally urgent ones the first.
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

    // The requirements may be none.
    std::optional<Norvex::RewardModel> TryGetTeamReward(const OfferRequirements *requirements) const;
    bool OfferInfoContainsTeamReward(const OfferRequirements *requirements) const {
        return TryGetTeamReward(requirements).has_value();
    }

    static void Describe(TypeDescription<TeamOffer> type);

private:
    Qualifies QualifiesAt(std::string_view location) const;
};

// The packs of the configuration's list, one after the other: the first on exactly its level, each further one when the
// time of the one before it is over. A purchase ends them all.
class StarterPackOffer final : public BaseOffer {
public:
    // The time that the player has for the present pack.
    static constexpr std::string_view TIMEBOX_ID = TimeboxEventType::STARTER_PACK_OFFER;

    // A pack that was running goes on.
    void Init() override;
    const OfferRequirements *TryGetHighestPriorityOfferReqs(std::string_view location) override;
    void PrepareToShowOffer(std::string_view location, const OfferRequirements &requirements) override;
    std::vector<const OfferRequirements *> GetStoreOfferReqs() override;
    // The pack that was shown last; may be none.
    const OfferRequirements *GetCurrentStarterPackReqs() const;

    static void Describe(TypeDescription<StarterPackOffer> type);

private:
    void OnPurchaseSuccess(Norvex::PurchaseSuccessEvent &event);
    bool HasExpired(const OfferRequirements &pack) const;
    // By how far the servers' time lies ahead of the device's clock.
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

    // One of each kind.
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

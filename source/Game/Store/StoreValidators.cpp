/*
 * Decides whether an offer or a store popup may be shown right now. Offer checks go through
 * FindOffer and ask for the requirements that fit a location, while the popup rules read the store
 * context or the state of a service. Most answers are plain look-ups, but two change something:
 * the starter pack check prepares the offer before it looks at the timebox, and the Storekit check
 * uses up its only chance the first time it is asked.
 */
#include "Game/Accounts/IAgeGateService.h"
#include "Game/Achievements/AchievementValidators.h"
#include "Game/Configuration/Constants/StoreConstants.h"
#include "Game/Configuration/Constants/TimeboxNames.h"
#include "Game/EventKit/EventValidators.h"
#include "Game/Events/StoreEvents.h"
#include "Game/Player/Boosters.h"
#include "Game/Store/IStoreFeatures.h"

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Store/IStoreService.h"
#include "Engine/Store/StoreFrontEvents.h"

namespace Tarrowby {

using namespace Norvex;

DESCRIBED_ENUM(OfferType, "Tarrowby.OfferType", {"NONE", OfferType::NONE}, {"SIMPLE", OfferType::SIMPLE},
               {"PRE_LEVEL", OfferType::PRE_LEVEL}, {"DESP_BUY", OfferType::DESP_BUY},
               {"STARTER_PACK_OFFER", OfferType::STARTER_PACK_OFFER}, {"TEAMS", OfferType::TEAMS})

static IOffer *FindOffer(OfferType type) {
    // Null stands both for a missing offers manager and for an offer it doesn't have, so callers
    // need only one check.
    const auto offers = FindService<IOffersManager>();
    return offers ? offers->TryGetOffer(type) : nullptr;
}

class OfferAvailableValidator final : public AbstractEventModelValidator {
public:
    bool IsDataValid(IEventModel *const &) override {
        IOffer *offer = FindOffer(offerType);
        return offer && offer->TryGetHighestPriorityOfferReqs(location);
    }

    static void Describe(TypeDescription<OfferAvailableValidator> type) {
        type.Base<AbstractEventModelValidator>()
            .Fields<&OfferAvailableValidator::offerType, &OfferAvailableValidator::location>();
    }

private:
    OfferType offerType = OfferType::SIMPLE;
    std::string location;
};
DESCRIBED_TYPE(OfferAvailableValidator, "Tarrowby.OfferAvailableValidator")

// Valid while a starter pack is on offer. Checks the timebox after PrepareToShowOffer, which starts it.
RULE_VALIDATOR(StarterPackOfferSequencedPopupValidator, ServiceRule, ITimeboxService &timeboxes) {
    IOffer *offer = FindOffer(OfferType::STARTER_PACK_OFFER);
    const OfferRequirements *pack =
        offer ? offer->TryGetHighestPriorityOfferReqs(OfferConstants::Locations::POST_GAME) : nullptr;
    // These checks come before PrepareToShowOffer, so a player without a fitting pack, or not
    // known to be of age, doesn't start the timebox.
    if (!pack || !IAgeGateService::IsKnownToBeOfAge())
        return false;
    offer->PrepareToShowOffer(OfferConstants::Locations::POST_GAME, *pack);
    const auto timebox = timeboxes.GetEvent(TimeboxEventType::STARTER_PACK_OFFER);
    return timebox && timebox->IsActive();
}

RULE_VALIDATOR(StoreSequencedPopupValidator, ContextRule, const IStoreContext &context) {
    return !context.CancelStoreFlow();
}

RULE_VALIDATOR(PurchaseBoosterSequencedPopupValidator, ContextRule, const IStoreContext &context) {
    const std::string name = context.EntryPoint();
    // The entry point is compared with booster names, so a store opened from anywhere else fails
    // here even if the flow isn't cancelled.
    return !context.CancelStoreFlow() && (Boosters::IsInGameBooster(name) || Boosters::IsPreGameBooster(name) ||
                                          Boosters::IsEventSpecificBooster(name));
}

// Valid if the device can't make payments, and only at the first check.
class StorekitFailedToInitializeSequencedValidator final : public InitializedSequencedPopupValidator {
public:
    bool IsDataValid(const IContext *const &) override {
        const auto store = FindService<IStoreService>();
        // The exchange stands first so that the first check uses up the flag whatever the other
        // conditions say. If billing is reported unavailable only after that check, later checks
        // still return false.
        return std::exchange(oneTimeRun, false) && store && !store->Initialized() && storekitAndroidBillingUnavailable;
    }

    static void Describe(TypeDescription<StorekitFailedToInitializeSequencedValidator> type) {
        type.Base<InitializedSequencedPopupValidator>();
    }

private:
    void Initialize() override {
        Services::Event()->AddEventHandler<StorekitAndroidBillingUnavailable>(
            this, &StorekitFailedToInitializeSequencedValidator::OnUnavailable);
    }
    void OnUnavailable() { storekitAndroidBillingUnavailable = true; }

    bool oneTimeRun = true;
    bool storekitAndroidBillingUnavailable = false;
};
DESCRIBED_TYPE(StorekitFailedToInitializeSequencedValidator, "Tarrowby.StorekitFailedToInitializeSequencedValidator")

}

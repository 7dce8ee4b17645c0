/*
 * Chooses which configured offers can be made now, and records what purchases do to them. Each
 * kind of offer filters the shared configuration with a predicate. For a location, the manager
 * asks each kind for its best offer, compares their priorities and lets the winning kind prepare.
 * The requirements that are returned point into the configuration and aren't copies. Purchase
 * events come back to the manager, which restarts cooldowns, while OfferPurchases calls it to
 * raise purchase counts.
 */
#include "Game/Store/Offers/Offers.h"

#include "Game/Configuration/Constants/StoreConstants.h"
#include "Game/Events/GameControllerEvents.h"
#include "Game/Events/PurchaseEvents.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/Records/OfferRecords.h"
#include "Game/Player/User.h"
#include "Game/Store/Offers/OfferPurchases.h"
#include "Game/Store/Offers/RemainingOffer.h"
#include "Game/Teams/ClubsServiceWrapper.h"

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Store/StoreFrontEvents.h"
#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"

namespace Tarrowby {

using namespace Norvex;

// --- Common to all offers ---

OffersConfig *BaseOffer::Config() { return Services::Config()->Get<OffersConfig>(); }

bool BaseOffer::PassesDefaultChecks(std::string_view location, const std::string &offerId,
                                    const OfferRequirements &requirements) const {
    const User &user = *ServiceRef<User>();
    // A lambda, so that the inventory is read only for requirements with a coin limit that have
    // passed the checks before it.
    const auto coins = [&] {
        return user.GetComponent<Inventory>()->GetCurrency(Store::Currencies::COINS)->Quantity();
    };
    // A maxCoins of 0 or less means no limit. The limit itself is excluded, but the minimum level
    // is included: with maxCoins 100 and minimumLevel 10, a player at level 10 with 99 coins
    // passes, and one with 100 coins doesn't. Offers without time requirements skip the time
    // check.
    return requirements.offerType == offerType && requirements.enabled &&
           requirements.surfacingLocations.contains(std::string(location)) &&
           user.UnlockedLevel() >= requirements.minimumLevel &&
           (requirements.maxCoins <= 0 || coins() < requirements.maxCoins) &&
           (!requirements.HasTimeRequirements() || requirements.HasTimeRemaining()) &&
           !RemainingOffer(&requirements, offerId).IsSoldOut();
}

// Returns the qualifying requirements with the highest priority; null if there are none. They aren't const, since some
// subclasses change them.
OfferRequirements *BaseOffer::FindMostUrgent(const Qualifies &qualifies) const {
    // A priority below 1 means that the offer has none of its own. If the kind's priority is 5,
    // offers with 0 and 3 count as 5 and 3, so the one with 0 wins.
    const auto priority = [this](const OfferRequirements &each) {
        return each.priority >= 1 ? each.priority : GetPriority();
    };
    const OfferRequirements *best = nullptr;
    for (const OfferRequirements *each : FindAll(qualifies)) {
        if (!best || priority(*each) > priority(*best))
            best = each;
    }
    // Config() hands out the configuration as non-const, so the cast is allowed. A change made
    // through this pointer changes the configuration itself, for everyone who reads it.
    return const_cast<OfferRequirements *>(best);
}

// The pointers lead into the configuration's map and follow its order, which settles ties in
// FindMostUrgent. Without a configuration the result is empty.
std::vector<const OfferRequirements *> BaseOffer::FindAll(const Qualifies &qualifies) const {
    std::vector<const OfferRequirements *> found;
    if (const OffersConfig *config = Config()) {
        for (const auto &[id, requirements] : config->OfferRequirementsMap) {
            if (qualifies(id, requirements))
                found.push_back(&requirements);
        }
    }
    return found;
}

void BaseOffer::ResetOfferSpamTimer(std::string_view requirementsId, std::string_view timeboxEventId) {
    const ServiceRef<ITimeboxService> timeboxes;
    // A pause that is still running is removed first, so the new one starts from now with its full
    // length.
    if (timeboxes->GetEvent(timeboxEventId)->IsActive())
        timeboxes->RemoveEvent(timeboxEventId);
    OffersConfig *config = Config();
    const OfferRequirements *requirements = config ? config->TryGetOfferRequirements(requirementsId) : nullptr;
    // Requirements that can't be found give a delay of 0, so the timebox is added in any case.
    timeboxes->AddEvent({std::string(timeboxEventId), requirements ? requirements->shownOfferDelay : 0});
}

void BaseOffer::Describe(TypeDescription<BaseOffer> type) {
    type.Base<DataAsset>().Fields<&BaseOffer::offerType, &BaseOffer::defaultPriority>();
}
DESCRIBED_TYPE(BaseOffer, "Tarrowby.BaseOffer")

// --- Plain offers ---

static const OfferRequirements *IfValid(const OfferRequirements *requirements) {
    // Runs after the most urgent offer has been chosen. If that one isn't valid, the kind has no
    // offer for this call, and the next most urgent isn't tried.
    return requirements && requirements->IsValid() ? requirements : nullptr;
}

const OfferRequirements *SimpleOffer::TryGetHighestPriorityOfferReqs(std::string_view location) {
    // Capturing by reference is enough here, because FindMostUrgent has finished with the
    // predicate before this method returns.
    return IfValid(FindMostUrgent([&](const std::string &id, const OfferRequirements &requirements) {
        return PassesDefaultChecks(location, id, requirements);
    }));
}

std::vector<const OfferRequirements *> SimpleOffer::GetStoreOfferReqs() {
    return FindAll([&](const std::string &id, const OfferRequirements &requirements) {
        return PassesDefaultChecks(OfferConstants::Locations::STORE, id, requirements);
    });
}

void SimpleOffer::Describe(TypeDescription<SimpleOffer> type) { type.Base<BaseOffer>(); }
DESCRIBED_TYPE(SimpleOffer, "Tarrowby.SimpleOffer")

// --- Team offers ---

BaseOffer::Qualifies TeamOffer::QualifiesAt(std::string_view location) const {
    // Membership is looked up once for the whole search, not for each offer. Without the club
    // service the player counts as having no team, so no team offer qualifies.
    const auto *clubs = Services::Container().ResolveOpt<ClubsServiceWrapper>();
    const bool isInTeam = clubs && clubs->IsInTeam();
    // The predicate outlives this call, so it holds its own copy of the location, as a view could
    // point to text that is gone. It also captures this, and so mustn't be kept longer than the
    // TeamOffer.
    return [this, isInTeam, location = std::string(location)](const std::string &id,
                                                              const OfferRequirements &requirements) {
        return isInTeam && PassesDefaultChecks(location, id, requirements) &&
               OfferInfoContainsTeamReward(&requirements);
    };
}

const OfferRequirements *TeamOffer::TryGetHighestPriorityOfferReqs(std::string_view location) {
    return IfValid(FindMostUrgent(QualifiesAt(location)));
}

std::vector<const OfferRequirements *> TeamOffer::GetStoreOfferReqs() {
    return FindAll(QualifiesAt(OfferConstants::Locations::STORE));
}

std::optional<RewardModel> TeamOffer::TryGetTeamReward(const OfferRequirements *requirements) const {
    // The reward is read from customData at each call. An offer without a teamReward dictionary
    // gives an empty optional, which is how QualifiesAt rules it out.
    const Dictionary written = requirements ? DictionaryAt(requirements->customData, "teamReward") : nullptr;
    if (!written)
        return {};
    RewardModel reward;
    reward.FromObject(written);
    return reward;
}

void TeamOffer::Describe(TypeDescription<TeamOffer> type) { type.Base<BaseOffer>(); }
DESCRIBED_TYPE(TeamOffer, "Tarrowby.TeamOffer")

// --- The manager ---

static TypedLogger &OffersLog() { return Services::GetLogger<OffersManager>(); }

OffersManager::OffersManager(const Config &offers) {
    for (const Ref<BaseOffer> &offer : offers) {
        if (!offer)
            continue;
        // The first entry of a kind is kept. Later ones of the same kind are logged and dropped
        // without Init() being called, so TryGetOffer has one answer for each type.
        const auto isSameKind = [&](const Ref<BaseOffer> &each) { return each->Kind() == offer->Kind(); };
        if (!std::ranges::any_of(typedOffers, isSameKind)) {
            typedOffers.push_back(offer);
            offer->Init();
        } else {
            OffersLog().Error("Error : Duplicate Offer Types!!!");
        }
    }
    Services::Event()->AddEventHandler<PurchaseSuccessEvent>(this, &OffersManager::OnPurchaseSuccess);
    // These two events go to static functions of OfferPurchases, which are therefore connected
    // only once a manager has been constructed.
    Services::Event()->AddEventHandler<UnawaitedItemGranted>(&OfferPurchases::OnGrantedLate);
    Services::Event()->AddEventHandler<WaitForInput>(&OfferPurchases::SendWaitingTeamGifts);
}

IOffer *OffersManager::TryGetOffer(OfferType type) const {
    const auto found =
        std::ranges::find_if(typedOffers, [&](const Ref<BaseOffer> &each) { return each->Kind() == type; });
    if (found != typedOffers.end())
        return found->Get();
    OffersLog().Warn("OffersManager GetOffer could not find OfferType {0} in typedOffers", NameOf(type));
    return nullptr;
}

void OffersManager::ResetOfferPurchaseCooldownFromRequirements(OfferType type, std::string_view requirementsKey) {
    OffersConfig *config = Services::Config()->Get<OffersConfig>();
    const OfferRequirements *requirements = config ? config->TryGetOfferRequirements(requirementsKey) : nullptr;
    // Unknown requirements skip the search for the kind, and with it the warning in TryGetOffer.
    // The cast is needed because the cooldown belongs to BaseOffer, where it does nothing unless a
    // subclass overrides it.
    if (auto *offer = requirements ? dynamic_cast<BaseOffer *>(TryGetOffer(type)) : nullptr)
        offer->UpdatePurchaseCooldownTimestamp(requirements->purchaseCooldown);
}

// Restarts the cooldown, however late the offer is paid, and even if its popup is gone.
void OffersManager::OnPurchaseSuccess(PurchaseSuccessEvent &event) {
    const std::string offerId = PurchaseNote::Of(event.storeItem.get()).offer;
    OffersConfig *config = Services::Config()->Get<OffersConfig>();
    // The kind comes from the configuration, since the purchase's note is read just for the
    // offer's id. A purchase without a configured offer restarts nothing.
    if (const OfferRequirements *sold = config ? config->TryGetOfferRequirements(offerId) : nullptr)
        ResetOfferPurchaseCooldownFromRequirements(sold->offerType, offerId);
}

const OfferRequirements *OffersManager::TryGetOfferReqsForLocation(std::string_view location) const {
    const OfferRequirements *best = nullptr;
    BaseOffer *winner = nullptr;
    // Starts at the lowest value so that a kind with a priority of 0 or below can still win.
    int32_t bestPriority = std::numeric_limits<int32_t>::min();
    for (const Ref<BaseOffer> &offer : typedOffers) {
        const OfferRequirements *requirements = offer->TryGetHighestPriorityOfferReqs(location);
        if (!requirements)
            continue;
        // The same rule as in FindMostUrgent, so that offers of different kinds are compared on
        // the same scale.
        const int32_t priority = requirements->priority >= 1 ? requirements->priority : offer->GetPriority();
        if (priority <= bestPriority)
            continue;
        best = requirements;
        winner = offer.Get();
        bestPriority = priority;
    }
    // Only the winner is prepared, and only after all kinds were compared, since preparing may
    // change a kind's state. For that reason, call this when the offer is really about to be
    // shown, not just to see whether there is one.
    if (winner)
        winner->PrepareToShowOffer(location, *best);
    return best;
}

// Joins the lists of all kinds in the order of typedOffers. Nothing is compared and
// PrepareToShowOffer isn't called, unlike for a single location.
std::vector<const OfferRequirements *> OffersManager::TryGetStoreOfferReqs() const {
    std::vector<const OfferRequirements *> all;
    for (const Ref<BaseOffer> &offer : typedOffers)
        std::ranges::copy(offer->GetStoreOfferReqs(), std::back_inserter(all));
    return all;
}

void OffersManager::TrackOfferPurchaseStats(const std::string &offerId) {
    OffersConfig *config = Services::Config()->Get<OffersConfig>();
    const OfferRequirements *requirements = config ? config->TryGetOfferRequirements(offerId) : nullptr;
    // Purchases are counted only for offers with a purchase limit; a maxPurchaseCount of 0 or less
    // means there is none.
    if (!requirements || requirements->maxPurchaseCount <= 0)
        return;
    const ServiceRef<User> user;
    const auto entry = user->GetComponent<OfferData>()->GetPurchaseStatsEntry(offerId);
    // The entry expires when the offer's time ends: a start of 1000 and a duration of 600 give
    // 1600. It is set again at each purchase, so it follows the current configuration.
    if (requirements->HasTimeRequirements())
        entry.SetExpiration(requirements->startTime + requirements->duration);
    entry.SetPurchaseCount(entry.PurchaseCount() + 1);
    user->ApplyChanges();
}

void OffersManager::Describe(TypeDescription<OffersManager> type) {
    // The mark on the constructor's parameter names the same Config type that the installer fills
    // in SetConfigurationObject, which is how the designers' list gets to the manager.
    type.Interface<IOffersManager>().Constructor<const Config &>().Mark(ServiceConfigurationAttribute::Of<Config>());
}
DESCRIBED_TYPE(OffersManager, "Tarrowby.OffersManager")

void OffersManagerInstaller::SetConfigurationObject() {
    if (auto *config = Services().GetServiceConfigurationObject<IOffersManager, OffersManager::Config>())
        *config = offers;
}

void OffersManagerInstaller::Describe(TypeDescription<OffersManagerInstaller> type) {
    type.Base<AssetInstaller>().Fields<&OffersManagerInstaller::offers>();
}
DESCRIBED_TYPE(OffersManagerInstaller, "Tarrowby.OffersManagerInstaller")

}

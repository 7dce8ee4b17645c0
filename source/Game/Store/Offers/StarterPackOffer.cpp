/*
 * Offers the starter packs one after another, in the order of the configuration. The player's
 * record holds the index of the current pack, the time it was unlocked and whether a pack was
 * bought. TryGetHighestPriorityOfferReqs picks a pack without changing that record;
 * PrepareToShowOffer then moves the index on if needed, stamps the time and starts the timebox.
 * The store shows the current pack while that timebox is active. A recorded purchase ends the
 * whole series.
 */
#include "Game/Accounts/IAgeGateService.h"
#include "Game/Configuration/Constants/StoreConstants.h"
#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/Events/PurchaseEvents.h"
#include "Game/Player/Records/OfferRecords.h"
#include "Game/Player/User.h"
#include "Game/Store/IPurchaseService.h"
#include "Game/Store/Offers/Offers.h"

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Store/StoreFrontEvents.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;
using OfferConstants::Locations;

static OfferData::StarterPack StarterPackState() {
    return ServiceRef<User>()->GetComponent<OfferData>()->GetStarterPackOfferData();
}

void StarterPackOffer::Init() {
    // Always listens, since a pack may be paid long after it was shown.
    handlers.Remove();
    // Because the old handlers are removed first, Init can run again without handling one sale
    // twice.
    handlers.Add<PurchaseSuccessEvent>(this, &StarterPackOffer::OnPurchaseSuccess);
    WhenTimeIsKnown(Delegate(this, &StarterPackOffer::SettleStart));
    if (!StarterPackState().IsActive())
        return;
    // The badge cannot unlock a pack, so this takes up the pack that is already running and adds
    // its timebox if none is active.
    if (const OfferRequirements *pack = TryGetHighestPriorityOfferReqs(Locations::BADGE))
        PrepareToShowOffer(Locations::BADGE, *pack);
}

// Uses the one stored unlock time, so the answer holds just for the pack at LastSeenIndex. A pack
// unlocked at 1000 for 600 seconds still runs at 1599, with 1 second left, and has expired at
// 1600.
bool StarterPackOffer::HasExpired(const OfferRequirements &pack) const {
    return StarterPackState().LastSeenUnlockedTimestamp() + pack.duration - DateTimeUtil::GetUnixTime() < 1;
}

void StarterPackOffer::SettleStart(TimeSpan ahead) {
    const OfferData::StarterPack state = StarterPackState();
    const int64_t start = state.LastSeenUnlockedTimestamp();
    const int64_t settled = packStart.Settled(start, state.UnlockedAfter(), ahead);
    // A start of 0 means that there is no unlock time to correct. An unchanged start is not saved
    // again.
    if (start == 0 || settled == start)
        return;
    state.SetLastSeenUnlockedTimestamp(settled);
    ServiceRef<User>()->ApplyChanges();
}

// Returns null if there is nothing to offer at this location. Pass the result to
// PrepareToShowOffer before showing it, since that call is what unlocks a new pack.
const OfferRequirements *StarterPackOffer::TryGetHighestPriorityOfferReqs(std::string_view location) {
    const OfferData::StarterPack state = StarterPackState();
    const OffersConfig *config = Config();
    const int32_t index = state.LastSeenIndex();
    // The index can lie past the end if the list has become shorter. The size is cast to a signed
    // type so that the index -1, before the first pack, stays below it.
    if (state.Purchased() || !config || index >= int32_t(config->StarterPackContainer.requirementsList.size()) ||
        !IAgeGateService::IsKnownToBeOfAge())
        return nullptr;
    const auto &[packs, postGameDelay, desperateBuyDelay, ignoresPurchase] = config->StarterPackContainer;
    // An empty list with index -1 gets past the check above, and front() below needs at least one
    // pack.
    if (packs.empty())
        return nullptr;
    if (location.empty())
        location = Locations::POST_GAME;
    const int64_t now = DateTimeUtil::GetUnixTime();
    // After a game and on a desperate buy, the offer waits out a delay of its own. Other locations
    // have no delay.
    if ((location == Locations::POST_GAME && TimeSince(lastSeenPostGameTimestamp, now) < postGameDelay) ||
        (location == Locations::DESPERATE_BUY && TimeSince(lastSeenDesperateBuyTimestamp, now) < desperateBuyDelay))
        return nullptr;

    const int32_t unlockedLevel = ServiceRef<User>()->UnlockedLevel();
    // Other locations, such as the badge, can show a running pack but cannot start the next one.
    const bool canUnlock = location == Locations::POST_GAME || location == Locations::DESPERATE_BUY;
    const OfferRequirements *pack = nullptr;
    if (index < 0) {
        pack = &packs.front();
        if (!canUnlock || unlockedLevel < pack->minimumLevel)
            return nullptr;
    } else if (HasExpired(packs[index])) {
        // Moving on needs the server's time, while a running pack can be shown without it. The
        // last pack has no successor: with 3 packs and index 2, 2 + 1 reaches the size and nothing
        // is offered.
        if (!ServersTime::IsKnown() || index + 1 >= int32_t(packs.size()))
            return nullptr;
        pack = &packs[index + 1];
        if (!canUnlock || unlockedLevel < pack->minimumLevel)
            return nullptr;
    } else {
        // A running pack is not tested against the player's level again.
        pack = &packs[index];
    }
    return pack->surfacingLocations.contains(std::string(location)) && pack->IsValid() ? pack : nullptr;
}

// Expects a pack that TryGetHighestPriorityOfferReqs has just returned. It moves the index without
// repeating the checks for level, server time and the end of the list, so another call order could
// move the index past the last pack.
void StarterPackOffer::PrepareToShowOffer(std::string_view location, const OfferRequirements &requirements) {
    const int64_t now = DateTimeUtil::GetUnixTime();
    if (location.empty() || location == Locations::POST_GAME)
        lastSeenPostGameTimestamp = now;
    else if (location == Locations::DESPERATE_BUY)
        lastSeenDesperateBuyTimestamp = now;

    const OfferData::StarterPack state = StarterPackState();
    const OfferRequirements *current = GetCurrentStarterPackReqs();
    // True for the first pack and after an expired one. An index past the end gives no current
    // pack and so does not move on.
    if (state.LastSeenIndex() < 0 || (current && HasExpired(*current))) {
        // A pack that follows an expired one starts with both delays cleared, even the one stamped
        // above. For the first pack there is no current one, so its stamp stays.
        if (current)
            lastSeenPostGameTimestamp = lastSeenDesperateBuyTimestamp = 0;
        // Index -1 becomes 0 and 0 becomes 1. Any lower index also starts at 0.
        state.SetLastSeenIndex(std::max(state.LastSeenIndex(), -1) + 1);
        state.SetLastSeenUnlockedTimestamp(now);
        state.SetUnlockedAfter(packStart.Begin());
        ServiceRef<User>()->ApplyChanges();
    }
    const ServiceRef<ITimeboxService> timeboxes;
    // Read again, since the index may have just moved to another pack.
    current = GetCurrentStarterPackReqs();
    // An active timebox is left alone, so showing the pack again does not restart its time. The
    // duration also goes into the event's data, where RemainingOffer::OfStarterPack reads it.
    if (!timeboxes->GetEvent(TIMEBOX_ID)->IsActive() && current && !HasExpired(*current))
        timeboxes->AddEvent(
            {std::string(TIMEBOX_ID), requirements.duration, Dictionary{{"duration", requirements.duration}}});
}

// Compares the sold item with all packs, since the next one may be on offer by then.
void StarterPackOffer::OnPurchaseSuccess(PurchaseSuccessEvent &event) {
    const OffersConfig *config = Config();
    // A pack whose product has no store item counts as not sold.
    const auto isSold = [&](const OfferRequirements &pack) {
        std::shared_ptr<HardStoreItem> item;
        return ServiceRef<IStoreItemProvider>()->TryGetItem(pack.offersProductLayout.storeProductId, item) &&
               event.storeItem->Sku == item->storekitSku;
    };
    // With ignorePurchased set, a sale leaves the record and the timebox as they are, and the
    // series goes on.
    if (!config || !event.storeItem || config->StarterPackContainer.ignorePurchased ||
        std::ranges::none_of(config->StarterPackContainer.requirementsList, isSold))
        return;
    StarterPackState().SetPurchased(true);
    ServiceRef<User>()->ApplyChanges();
    ServiceRef<ITimeboxService>()->RemoveEvent(TIMEBOX_ID);
    // Sent last, so that its handlers find the purchase recorded and the timebox removed.
    Services::Event()->Dispatch<StarterPackPurchasedEvent>();
}

// Returns null before the first pack is unlocked and when the index lies past the list. The
// pointer leads into the configuration, which keeps ownership.
const OfferRequirements *StarterPackOffer::GetCurrentStarterPackReqs() const {
    const OffersConfig *config = Config();
    const int32_t index = StarterPackState().LastSeenIndex();
    const bool isListed = config && index >= 0 && index < int32_t(config->StarterPackContainer.requirementsList.size());
    return isListed ? &config->StarterPackContainer.requirementsList[index] : nullptr;
}

// Gives at most one pack and unlocks nothing. An expired pack drops out when its timebox is no
// longer active.
std::vector<const OfferRequirements *> StarterPackOffer::GetStoreOfferReqs() {
    const OfferRequirements *pack = GetCurrentStarterPackReqs();
    if (!pack || !ServiceRef<ITimeboxService>()->GetEvent(TIMEBOX_ID)->IsActive() ||
        !pack->surfacingLocations.contains(std::string(Locations::STORE)) || !IAgeGateService::IsKnownToBeOfAge())
        return {};
    return {pack};
}

void StarterPackOffer::Describe(TypeDescription<StarterPackOffer> type) { type.Base<BaseOffer>(); }
DESCRIBED_TYPE(StarterPackOffer, "Tarrowby.StarterPackOffer")

}

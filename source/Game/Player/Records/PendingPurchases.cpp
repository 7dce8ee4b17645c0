/*
 * Keeps a text for each pending purchase in two places: in `texts` on this device and under
 * "askedForPurchases" in the player's state. Add fills both. If another device consumes the
 * purchase, it leaves a mark in the state instead of the text, and on the next state change the
 * device that added it sees the mark, drops its own text and reports the purchase as settled.
 */
#include "Game/Player/Records/PendingPurchases.h"

#include "Game/Player/FreshState.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/State/FinishUserStateChangeEvent.h"
#include "Engine/Store/StoreFrontEvents.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Lenient.h"
#include "GameServices/Client.h"

namespace Tarrowby::State {

using namespace Norvex;

static void NoteSku(std::string_view text, std::string_view sku) {
    Services::GetLogger<PendingPurchases>().Info(text, sku);
}

// --- In the player's state: {"com.pelloq.tarrowby.4_99": "{…}"}; empty once another device has handed it over ---

static Dictionary AskedFor(bool isMade = false) {
    // Unless isMade is set, the result can be null, so that merely asking doesn't add the
    // dictionary to the state.
    const Dictionary state = Services::Client()->State();
    if (isMade && !DictionaryAt(state, "askedForPurchases"))
        state.Set("askedForPurchases", Dictionary());
    return DictionaryAt(state, "askedForPurchases");
}
static bool IsHandedOver(std::string_view sku) { return ValueAt(AskedFor(), sku) == Value(""); }
static void SetAskedFor(std::string_view sku, const Value &text) {
    AskedFor(true).Set(sku, text);
    Services::Client()->Update();
}
static void ForgetAskedFor(std::string_view sku) {
    // The client is told only if there was something to remove.
    if (AskedFor() && AskedFor().Remove(sku))
        Services::Client()->Update();
}

// --- On this device ---

PendingPurchases::PendingPurchases() {
    handle = Services::Client()->Persistence().Register(*this);
    Services::Event()->AddEventHandler<FinishUserStateChangeEvent>(this, &PendingPurchases::OnStateChanged);
}
PendingPurchases::~PendingPurchases() {
    EndLife();
    handle->Unregister();
}

// Ends purchases whose goods the player got on another device: this device's store won't report them any more.
void PendingPurchases::OnStateChanged() {
    // Loops over a clone because the body removes entries from `texts`.
    for (const auto &[sku, text] : Value(texts).Clone().AsDictionary()) {
        // Skips a purchase that is still pending, or that this device itself has handed over.
        if (!IsHandedOver(sku) || HasConsumed(sku))
            continue;
        PurchaseSettledEvent event;
        event.sku = sku;
        // The item has to be read before the removal below, which takes away the text it is read
        // from.
        if (const auto own = Get(sku); own && own->StoreItem)
            event.campaignPurchase = own->StoreItem->CampaignPurchase();
        // Calls the base class's Remove because the one in this class leaves the mark in place,
        // and here the mark has done its work and must go too.
        PendingPurchaseTexts::Remove(sku);
        ForgetAskedFor(sku);
        // Sent last, so that handlers find the purchase gone from both places.
        Services::Event()->Dispatch(event);
    }
}

void PendingPurchases::Recover(const std::string &, uint32_t, const Dictionary &data) {
    // Null data becomes an empty dictionary, since the other methods use `texts` without a check.
    texts = data ? data : Dictionary();
    texts.Remove("!v!");
}

void PendingPurchases::Add(std::string_view sku, const std::shared_ptr<StoreItem> &storeItem) {
    NoteSku("Add SKU '{0}'.", sku);
    // This call has to come first: it makes the text that the next line copies into the player's
    // state.
    Add(sku, storeItem, nullptr);
    SetAskedFor(sku, texts[sku]);
}

std::optional<PendingStoreItem> PendingPurchases::Get(std::string_view sku) const {
    if (Contains(sku))
        return PendingPurchaseTexts::Get(sku);
    // A purchase begun on another device is known only from the state. Once marked as handed over,
    // it no longer counts as pending.
    return AskedFor() && !IsHandedOver(sku) ? Read(AskedFor(), sku) : std::nullopt;
}

void PendingPurchases::WhenKnown(std::string_view sku, const Action &callback) {
    // A purchase of this device is known at once. One from another device may still be missing
    // from an old state, so the callback waits for a fresh one.
    if (Contains(sku))
        callback();
    else
        WhenStateIsFresh(callback);
}

void PendingPurchases::Consume(std::string_view sku, const std::string &receiptID) {
    // Asked before the base class consumes the purchase, as its text may be gone afterwards. If
    // device A added the purchase and B consumes it, this is false on B, which then leaves the
    // mark for A.
    const bool isOwn = Contains(sku);
    PendingPurchaseTexts::Consume(sku, receiptID);
    if (isOwn)
        ForgetAskedFor(sku);
    else
        SetAskedFor(sku, "");
}

void PendingPurchases::Remove(std::string_view sku) {
    NoteSku("Remove SKU '{0}'.", sku);
    PendingPurchaseTexts::Remove(sku);
    // A mark stays, because the device that added the purchase may not have seen it yet.
    if (!IsHandedOver(sku))
        ForgetAskedFor(sku);
}

void PendingPurchases::Describe(TypeDescription<PendingPurchases> type) {
    type.Interface<IPendingPurchases>().Constructor<>();
}
DESCRIBED_TYPE(PendingPurchases, "Tarrowby.Service.State.PendingPurchases")

}

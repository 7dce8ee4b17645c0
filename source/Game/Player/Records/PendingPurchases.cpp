#include "Game/Player/Records/PendingPurchases.h"

#include "Game/Player/FreshState.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "GameServices/Client.h"
#include "GameServices/data/Lenient.h"

namespace Tarrowby::State {

using namespace Norvex;

static void NoteSku(std::string_view text, std::string_view sku) {
    Services::GetLogger<PendingPurchases>().Info(text, sku);
}

// --- In the player's state: {"com.pelloq.tarrowby.4_99": "{…}"} ---

static constexpr std::string_view ASKED_FOR = "askedForPurchases";

static void ForgetAskedFor(std::string_view sku) {
    if (const Dictionary all = gs::data::DictionaryAt(Services::Client()->State(), ASKED_FOR); all && all.Remove(sku))
        Services::Client()->Update();
}

// --- On this device ---

PendingPurchases::PendingPurchases() { handle = Services::Client()->Persistence().Register(*this); }
PendingPurchases::~PendingPurchases() { handle->Unregister(); }

void PendingPurchases::Recover(const std::string &, uint32_t, const Dictionary &data) {
    texts = data ? data : Dictionary();
    texts.Remove("!v!");
}

void PendingPurchases::Add(std::string_view sku, const std::shared_ptr<StoreItem> &storeItem) {
    NoteSku("Add SKU '{0}'.", sku);
    Add(sku, storeItem, nullptr);
    const Dictionary state = Services::Client()->State();
    if (!gs::data::DictionaryAt(state, ASKED_FOR))
        state.Set(ASKED_FOR, Dictionary());
    state[ASKED_FOR].AsDictionary().Set(sku, texts[sku]);
    Services::Client()->Update();
}

std::optional<PendingStoreItem> PendingPurchases::Get(std::string_view sku) const {
    if (Contains(sku))
        return PendingPurchaseTexts::Get(sku);
    const Dictionary elsewhere = gs::data::DictionaryAt(Services::Client()->State(), ASKED_FOR);
    return elsewhere ? Read(elsewhere, sku) : std::nullopt;
}

void PendingPurchases::WhenKnown(std::string_view sku, const Action &callback) {
    if (Contains(sku))
        callback();
    else
        WhenStateIsFresh(callback);
}

void PendingPurchases::Consume(std::string_view sku, const std::string &receiptID) {
    PendingPurchaseTexts::Consume(sku, receiptID);
    ForgetAskedFor(sku);
}

void PendingPurchases::Remove(std::string_view sku) {
    NoteSku("Remove SKU '{0}'.", sku);
    PendingPurchaseTexts::Remove(sku);
    ForgetAskedFor(sku);
}

void PendingPurchases::Describe(TypeDescription<PendingPurchases> type) {
    type.Interface<IPendingPurchases>().Constructor<>();
}
DESCRIBED_TYPE(PendingPurchases, "Tarrowby.Service.State.PendingPurchases")

}

#include "Game/Player/Records/PendingPurchases.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "GameServices/Client.h"

namespace Tarrowby::State {

using namespace Norvex;

static void NoteSku(std::string_view text, std::string_view sku) {
    Services::GetLogger<PendingPurchases>().Info(text, sku);
}

PendingPurchases::PendingPurchases() { handle = Services::Client()->Persistence().Register(*this); }
PendingPurchases::~PendingPurchases() { handle->Unregister(); }

void PendingPurchases::Recover(const std::string &, uint32_t, const Dictionary &data) {
    texts = data ? data : Dictionary();
    texts.Remove("!v!");
}

void PendingPurchases::Add(std::string_view sku, const std::shared_ptr<StoreItem> &storeItem) {
    NoteSku("Add SKU '{0}'.", sku);
    Add(sku, storeItem, nullptr);
}

void PendingPurchases::Remove(std::string_view sku) {
    NoteSku("Remove SKU '{0}'.", sku);
    PendingPurchaseTexts::Remove(sku);
}

void PendingPurchases::Describe(TypeDescription<PendingPurchases> type) {
    type.Interface<IPendingPurchases>().Constructor<>();
}
DESCRIBED_TYPE(PendingPurchases, "Tarrowby.Service.State.PendingPurchases")

}

#include "Game/Player/Records/PendingPurchases.h"

#include "Game/Player/StoredKey.h"

#include "Engine/Services/Launch/AssetInstaller.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/State/UntypedDictionaryHelper.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"
#include "GameServices/Client.h"

namespace Tarrowby::State {

using namespace Norvex;

static void LogAboutSku(ILogProvider *log, std::string_view text, std::string_view sku,
                        CallSite site = std::source_location::current()) {
    if (log)
        log->Log(Format(text, sku), site);
}

PendingPurchases::PendingPurchases() { handle = Services::Client()->Persistence().Register(*this); }
PendingPurchases::~PendingPurchases() { handle->Unregister(); }

void PendingPurchases::Recover(const std::string &, uint32_t, const Dictionary &data) {
    texts = data ? data : Dictionary();
    texts.Remove("!v!");
}

std::optional<PendingStoreItem> PendingPurchases::Get(std::string_view sku) const {
    if (sku.empty() || !Contains(sku))
        return std::nullopt;
    try {
        const Dictionary item = Json::Parse(Convert<std::string>(texts[sku])).AsDictionary();
        return PendingStoreItem{UntypedDictionaryHelper::GetSubDictionary(item, "storeItem", false),
                                ReadStored<StoredText>(item, "mobileReceiptID", {}, IfMissing::LeaveMissing),
                                UntypedDictionaryHelper::GetSubDictionary(item, "webBlob", false)};
    } catch (const Error &) {
        CaughtExceptionLogger::Error<PendingPurchases>();
        return std::nullopt;
    }
}

std::vector<PendingStoreItem> PendingPurchases::Items() const {
    std::vector<PendingStoreItem> items;
    for (const auto &[sku, text] : texts) {
        if (std::optional<PendingStoreItem> item = Get(sku))
            items.push_back(*std::move(item));
    }
    return items;
}

bool PendingPurchases::HasConsumed(std::string_view sku) const {
    const std::optional<PendingStoreItem> item = Get(sku);
    return item && !item->MobileReceiptID.value_or("").empty();
}

void PendingPurchases::Add(std::string_view sku, const Dictionary &storeItem) {
    LogAboutSku(Services::GetLogger<PendingPurchases>().Info(), "Add SKU '{0}'.", sku);
    Add(sku, storeItem, nullptr);
}

void PendingPurchases::Add(std::string_view sku, const Dictionary &storeItem, const Dictionary &webBlob) {
    if (!Get(sku) || HasConsumed(sku))
        return Store(sku, {storeItem, std::nullopt, webBlob});
    LogAboutSku(Services::GetLogger<PendingPurchases>().Error(),
                "Tried to add SKU '{0}', but it is already saved and should not be purchasable again until consumed.",
                sku);
}

void PendingPurchases::Consume(std::string_view sku, const std::string &receiptID) {
    if (const std::optional<PendingStoreItem> item = Get(sku))
        Store(sku, {item->StoreItem, receiptID, item->WebBlob});
}

void PendingPurchases::Remove(std::string_view sku) {
    TypedLogger &logger = Services::GetLogger<PendingPurchases>();
    LogAboutSku(logger.Info(), "Remove SKU '{0}'.", sku);
    if (texts.Remove(sku))
        handle->Persist();
    else
        LogAboutSku(logger.Error(), "Tried to remove SKU '{0}' with no associated store item.", sku);
}

void PendingPurchases::Store(std::string_view sku, const PendingStoreItem &item) {
    const Dictionary stored{{"storeItem", item.StoreItem}, {"mobileReceiptID", Value()}, {"webBlob", item.WebBlob}};
    WriteStored<StoredText>(stored, "mobileReceiptID", item.MobileReceiptID);
    texts.Set(sku, Json::Stringify(stored));
    handle->Persist();
}

void PendingPurchases::Describe(TypeDescription<PendingPurchases> type) {
    type.Interface<IPendingPurchases>().Constructor<>();
}
DESCRIBED_TYPE(PendingPurchases, "Tarrowby.Service.State.PendingPurchases")

using PendingPurchasesInstaller = AbstractServiceInstaller<IPendingPurchases, PendingPurchases>;
DESCRIBED_TYPE(PendingPurchasesInstaller, "Tarrowby.PendingPurchasesInstaller")

}

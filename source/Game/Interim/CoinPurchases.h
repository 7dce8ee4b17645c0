#pragma once

#include "Game/Store/IPurchaseService.h"
#include "Game/UI/PopupConfigs.h"

namespace Tarrowby {

// Until there is a store: sells the catalogue's items that cost coins, and nothing for money.
class CoinPurchases final : public IPurchaseService, public IStoreItemProvider {
public:
    void Purchase(IPurchaseContextWithItem &context) override;
    bool TryGetItem(std::string_view id, std::shared_ptr<HardStoreItem> &item, bool clone) const override;
    bool TryGetItem(std::string_view id, std::shared_ptr<SoftStoreItem> &item, bool clone) const override;

    static void Describe(TypeDescription<CoinPurchases> type);
};

// All that the store has to say.
struct NotEnoughCoinsPopupConfig : BasicMessagePopupConfig {
    NotEnoughCoinsPopupConfig();
    static void Describe(TypeDescription<NotEnoughCoinsPopupConfig> type);
};

}

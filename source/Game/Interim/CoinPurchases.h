#pragma once

#include "Game/Store/IPurchaseService.h"
#include "Game/UI/PopupConfigs.h"

namespace Tarrowby {

// Until there is a store: sells the catalogue's items that cost coins, and nothing for money.
class CoinPurchases final : public IPurchaseService {
public:
    void Purchase(const std::string &, Delegate<void(bool)> onComplete) override { onComplete(false); }
    void Purchase(Norvex::IPurchaseContext &context) override;
    void GrantRewards(IPurchaseContextWithItem &) override {}

    static void Describe(TypeDescription<CoinPurchases> type);
};

// All that the store has to say.
struct NotEnoughCoinsPopupConfig : BasicMessagePopupConfig {
    NotEnoughCoinsPopupConfig();
    static void Describe(TypeDescription<NotEnoughCoinsPopupConfig> type);
};

}

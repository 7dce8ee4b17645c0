#include "Game/LiveEvents/VillageFair/PrizeShopPopupConfigs.h"
#include "Game/LiveEvents/VillageFair/PrizeShopQuestModel.h"
#include "Game/Map/Badges/AbstractBadge.h"

#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// The badge in other popups that leads to the prize shop.
class PopupPrizeShopQuestBadge final : public AbstractBadgeWithId {
public:
    void Show() override {
        const auto config = std::make_shared<PrizeShopPopupConfig>();
        config->ID = id;
        Norvex::Services::Popup()->DisplayImmediate(config);
    }

    static void Describe(TypeDescription<PopupPrizeShopQuestBadge> type) { type.Base<AbstractBadgeWithId>(); }

protected:
    void OnCreated() override {
        AbstractBadgeWithId::OnCreated();
        const auto *const shop = PrizeShopQuestModel::Find();
        id = shop ? shop->Id() : "";
    }
    // Can be tapped even while input on the map is blocked.
    bool IsInputBlocked() const override { return false; }
};
DESCRIBED_TYPE(PopupPrizeShopQuestBadge, "Tarrowby.PopupPrizeShopQuestBadge")

}

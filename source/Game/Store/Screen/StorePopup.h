/*
 * Declares the store popup and the config it is opened with. The config carries a general context,
 * which the popup reads as a store context for its view controller and for analytics. The private
 * handlers react to purchases and videos during a visit, and share the flag and the input blockade
 * with the closing code.
 */
#pragma once

#include "Game/Analytics/IPopUpDataSource.h"
#include "Game/Analytics/IPopUpStoreData.h"
#include "Game/Events/GameSpecificBlockadeType.h"
#include "Game/Store/IStoreContext.h"
#include "Game/UI/BasePopup.h"
#include "Game/UI/PopupConfigs.h"

#include "Engine/Services/BlockadeToken.h"
#include "Engine/Services/BusHandlers.h"

namespace Tarrowby {

struct TargetRewardBoughtEvent;
class StoreViewController;

struct StorePopupConfig final : Norvex::PopupConfig, IPopupConfigWithContext {
    StorePopupConfig() { type = CanvasViewType::STORE; }

    std::shared_ptr<Norvex::IContext> Context() const override { return context; }
    // Accepts any context. One that isn't a store context is kept, but StoreContext then returns
    // null.
    void SetContext(std::shared_ptr<Norvex::IContext> value) override { context = std::move(value); }
    // Null if the store was opened without one.
    std::shared_ptr<IStoreContext> StoreContext() const { return std::dynamic_pointer_cast<IStoreContext>(context); }

    static void Describe(TypeDescription<StorePopupConfig> type);

private:
    std::shared_ptr<Norvex::IContext> context;
};

// The store as a popup. Closes by itself once the player has what he came for, and can't be closed during a purchase.
class StorePopup final : public BasePopup<StorePopupConfig>, public IPopUpDataSource, public IPopUpStoreData {
public:
    void Display() override;
    void Close() override;
    void OnShowComplete() override;
    void OnHideComplete() override;

    // Returns the key unchanged; only GetPopupCdDisplayed adds the store type.
    std::string GetPopupCd(std::string_view key) const override { return std::string(key); }
    std::string GetPopupCdDisplayed(std::string_view key) const override;
    std::string GetStoreType() const override;
    Value GetStoreItems() const override;
    Value GetNotEnoughCoinsPurchaseTargets() const override;

    static void Describe(TypeDescription<StorePopup> type);

protected:
    bool Setup() override;
    void OnPopupClosedEvent(Norvex::PopupClosedEvent &event) override;

private:
    void OnTargetRewardBoughtEvent(TargetRewardBoughtEvent &event);
    void OnSoftPurchaseSuccess();
    // Goes through Close, so it has no effect while product input is blocked.
    void OnVideoAdWatched() { Close(); }
    // Undoes what Setup did: removes the handlers, cleans up the view controller and releases the
    // blockade.
    void EndVisit();

    Ref<StoreViewController> storeViewController;

    // Held from Close until EndVisit, or until the popup is fully shown again. Rows hold tokens of
    // the same type while they buy.
    Norvex::TypedBlockadeToken<GameSpecificBlockadeType> inputBlockade{this,
                                                                       GameSpecificBlockadeType::StoreProductInput};
    // Whether the store closes after the popup with the rewards.
    bool closesAfterRewards = false;
    // Filled by Setup and emptied by EndVisit, so the popup hears these events only during a
    // visit.
    Norvex::BusHandlers handlers;
};

}

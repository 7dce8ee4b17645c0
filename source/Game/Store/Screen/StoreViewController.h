#pragma once

#include "Game/Store/IStoreViewController.h"
#include "Game/Store/Screen/StoreScrollObjectData.h"
#include "Game/UI/Lists/ListView.h"

#include "Engine/Rewards/RewardModel.h"
#include "Engine/Services/BusHandlers.h"
#include "Hostside/Canvas/ScrollView.h"
#include "Hostside/Canvas/Slider.h"

#include <set>

namespace Norvex {
struct PurchaseSuccessEvent;
struct RewardModel;
}

namespace Tarrowby {

class PaymentLinkToggle;
class StoreScrollObject;
struct InsufficientFundsEvent;
struct OfferScrolledEvent;

// Why the list is rebuilt, which decides where it scrolls.
enum class StoreScrollReason : int32_t { Initialize, PostHardPurchase, TargetedPurchaseSection, Default };

struct StoreScrollContext {
    StoreScrollReason Reason = StoreScrollReason::Initialize;
    // Set only after a purchase for money.
    std::string HardPurchasedProductId;
};

// The store's list of products, in its popup and beside the map. It scrolls to what it was opened for, to what was
// bought, or to coins that the player lacks. The "more" button shows the whole list for good.
class StoreViewController final : public Component, public IStoreViewController {
public:
    // How much higher the list begins without the choice of how to pay, in canvas units.
    static constexpr float PaymentLinkToggleHiddenTopMarginReduction = 100;

    void Initialize(const std::shared_ptr<IStoreContext> &newStoreContext) override;
    void Cleanup() override;
    void RefreshDisplayedStoreItems(bool playsCoinBurst) override;
    void RefreshPaymentLinkToggle() const;
    void RefreshPaymentLinkVisuals() const;
    void SetScrollRectEnabled(bool isEnabled) const;

    // The items of the list, as it is shown now.
    const std::vector<ListItem> &ScrollObjectDataList() const { return scrollObjectDataList; }

    static void Describe(TypeDescription<StoreViewController> type);

protected:
    void OnCreated() override;
    void OnDestroyed() override { Cleanup(); }

private:
    void ListenToStore(bool listens);
    // Refreshes the list for offers that come while the store is open, such as the team's and the season's.
    void ListenToLateOffers(bool listens);

    // Rebuilds the list after something that the player has done, and scrolls to the right place.
    void RefreshStore(StoreScrollContext newScrollContext);
    // Rebuilds the list for changes that don't come from the player, and doesn't scroll.
    void RefreshInPlace();
    void OnStoreLayoutListLoaded(const IStoreLayoutProvider::Layouts &layouts);
    void BuildStoreProductLayouts(const IStoreLayoutProvider::Layouts &layouts);
    void AddLayout(const StoreProductLayoutPtr &layout);
    void OnMoreButtonClickAction();
    std::vector<StoreScrollObject *> ActiveRows() const;

    // --- Scrolling. An index is -1 where there is no such row. ---
    std::string TryGetTargetLayoutId() const;
    int TryGetScrollObjectDataIndexWithLayoutId(std::string_view layoutId) const;
    int TryGetScrollObjectDataIndexWithProductId(std::string_view productId) const;
    std::string TryGetFirstScrollObjectDataLayoutIdWithProductType(std::string_view productType) const;
    int FindRow(Delegate<bool(const StoreProductLayout &)> isWanted) const;
    // The first row below the upper edge, which keeps its place when the list is rebuilt. Empty while the list is
    // scrolled to the top, so that new rows there are seen.
    struct RowInView {
        std::string layoutId;
        float way = 0;
    };
    RowInView FirstRowInView() const;
    void KeepInView(const RowInView &row) const;
    void ScrollToIndex(int index);
    void ScrollToTop();
    Routine AnimateScrollToTop();
    void CleanupScrollRoutine();

    // --- Events ---
    void OnPurchaseSuccess(Norvex::PurchaseSuccessEvent &event);
    void UpdateTargetRewardBought(const Norvex::RewardModels &bought) const;
    void OnInsufficientFunds(InsufficientFundsEvent &event);
    void RecommendStoreScrollObject(ScrollObjectTypeEnum type, const Norvex::RewardModel &deficit);
    void OnHeartsChanged();
    void OnOfferScrolledEvent(OfferScrolledEvent &event);
    void OnTemplateSaleRefreshed() { RefreshStore({StoreScrollReason::Initialize, {}}); }
    void OnSecond();
    void EnableScrolling() { SetScrollRectEnabled(true); }
    void DisableScrolling() { SetScrollRectEnabled(false); }

    void SchedulePaymentLinkVisualRefresh();
    Routine RefreshPaymentLinkVisualsNextFrame();

    Ref<ListView> list;
    // The list above is always set, but these references may be null.
    Ref<ScrollView> scrollRectBg;
    float animateScrollToTopDuration = 0.3f;
    Ref<Scrollbar> verticalScrollBar;
    Ref<PaymentLinkToggle> paymentLinkToggle;

    float scrollRectBgDefaultOffsetMaxY = 0;
    bool isListening = false;
    bool moreButtonClicked = false;
    bool hasOldHearts = false;
    bool hasSeason = false;
    DateTime accessedDateTime;
    std::shared_ptr<IStoreContext> storeContext;
    StoreScrollContext scrollContext;
    std::vector<ListItem> scrollObjectDataList;
    std::set<std::string, std::less<>> offerIdAnalyticsSet;
    bool playPaymentLinkCoinBurstOnNextRefresh = false;
    Routine scrollingRoutine;
    Routine paymentLinkRefresh;
    Norvex::BusHandlers handlers;
};

}

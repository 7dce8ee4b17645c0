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

// Why the list is made anew, and so what it shows then.
enum class StoreScrollReason : int32_t { Initialize, PostHardPurchase, TargetedPurchaseSection, Default };

struct StoreScrollContext {
    StoreScrollReason Reason = StoreScrollReason::Initialize;
    // Only after a purchase for money.
    std::string HardPurchasedProductId;
};

// The store's list of products, in its popup and beside the map. It scrolls to what it was opened for, follows
// purchases, and recommends coins to a player who is short of them. Once it was shown whole, it stays so.
class StoreViewController final : public Component, public IStoreViewController {
public:
    // In canvas units: so much higher the list begins where there is no choice of how to pay.
    static constexpr float PaymentLinkToggleHiddenTopMarginReduction = 100;

    void Initialize(const std::shared_ptr<IStoreContext> &newStoreContext) override;
    void Cleanup() override;
    void RefreshDisplayedStoreItems(bool playsCoinBurst) override;
    void RefreshPaymentLinkToggle() const;
    void RefreshPaymentLinkVisuals() const;
    void SetScrollRectEnabled(bool isEnabled) const;

    // As it is shown now.
    const std::vector<ListItem> &ScrollObjectDataList() const { return scrollObjectDataList; }

    static void Describe(TypeDescription<StoreViewController> type);

protected:
    void OnCreated() override;
    void OnDestroyed() override { Cleanup(); }

private:
    void ListenToStore(bool listens);
    // For those offers that wait for an answer, such as the team's and the season's.
    void ListenToLateOffers(bool listens);

    // --- The list ---
    // After what the player has done: it leads him there.
    void RefreshStore(StoreScrollContext newScrollContext);
    // After whatever comes by itself.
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
    // Below the upper edge. None at the top, where new rows come into view.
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

    // --- What happens meanwhile ---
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
    // All but the list may be none.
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

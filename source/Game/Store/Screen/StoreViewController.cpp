/*
 * Fills the store's list from product layouts, keeps it current while the store is open and
 * decides where it scrolls. Initialize subscribes to events and starts a load through
 * RefreshStore, which stores the reason in scrollContext. When the layouts arrive,
 * OnStoreLayoutListLoaded turns them into scrollObjectDataList, hands that to the list and scrolls
 * as the reason says. Later events come back in through RefreshStore, or through RefreshInPlace
 * where the player's position should hold. Loads finish later, so isListening, which is true from
 * Initialize to Cleanup, tells late answers whether the store is still open.
 */
#include "Game/Store/Screen/StoreViewController.h"

#include "Game/Configuration/Constants/StoreConstants.h"
#include "Game/Configuration/Economy/PaymentLinkConfig.h"
#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/Configuration/SmallFeatureConfig.h"
#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/Events/CampaignEvents.h"
#include "Game/Events/EconomyEvents.h"
#include "Game/Events/GameSpecificBlockadeType.h"
#include "Game/Events/OfferEvents.h"
#include "Game/Events/PurchaseEvents.h"
#include "Game/Events/StoreEvents.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/User.h"
#include "Game/Store/IStoreContext.h"
#include "Game/Store/Screen/StoreScrollObject.h"
#include "Game/Store/StoreContent.h"
#include "Game/Store/WebPayments/PaymentLinkToggle.h"
#include "Game/Teams/ClubsServiceWrapper.h"
#include "Game/Themes/IThemeService.h"
#include "Game/UI/Motion/Tweens.h"
#include "Game/UI/Validators/ValidatorRules.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Store/StoreFrontEvents.h"
#include "Engine/UI/Screens/CanvasView.h"
#include "Hostside/Canvas/Layout.h"
#include "Hostside/Device/Platform.h"

namespace Tarrowby {

using namespace Norvex;

// Remembers where the top edge was before anything moved it. Initialize and Cleanup both work from
// this value and not from the current offset, so opening the store repeatedly doesn't push the
// edge higher each time.
void StoreViewController::OnCreated() {
    if (scrollRectBg)
        scrollRectBgDefaultOffsetMaxY = scrollRectBg->GetRectTransform()->OffsetMax().y;
}

// --- Opening and closing ---

void StoreViewController::Initialize(const std::shared_ptr<IStoreContext> &newStoreContext) {
    storeContext = newStoreContext;
    offerIdAnalyticsSet.clear();
    if (verticalScrollBar) {
        verticalScrollBar->Host()->SetActive(Platform::IsWeb);
        scrollRectBg->SetVerticalScrollbar(Platform::IsWeb ? verticalScrollBar.Get() : nullptr);
    }
    // This time is shared by all hard store items, not owned by this screen. It is set before the
    // rows are built, and Cleanup clears it again.
    HardStoreItem::timeWhichAllElementsAreBound.Get() = ServersTime::Now().UnixSeconds();
    // Taken once per opening, so rows made by later refreshes carry the same time as those of the
    // first load.
    accessedDateTime = ServersTime::Now().ToLocal();

    const bool isChoice = PaymentLinkToggle::IsPaymentLinkEnabled();
    if (paymentLinkToggle)
        paymentLinkToggle->Host()->SetActive(isChoice);
    RefreshPaymentLinkToggle();
    if (scrollRectBg) {
        RectTransform &area = *scrollRectBg->GetRectTransform();
        // Without the choice of how to pay, the list takes over the room of the toggle. With a
        // default edge of -150, for instance, it goes to -150 + 100 = -50.
        const float higher = isChoice ? 0 : PaymentLinkToggleHiddenTopMarginReduction;
        area.SetOffsetMax({area.OffsetMax().x, scrollRectBgDefaultOffsetMaxY + higher});
    }

    // Lays out the screen first: new rows need to know how much room there is.
    if (const auto screen = GetComponentInParent<CanvasView>(true))
        Layout::RebuildImmediately(screen->GetComponent<RectTransform>());

    // Has to come before the refresh below, since a load that finishes while isListening is false
    // is dropped.
    ListenToStore(true);
    // Either a section or an entry point is enough. The reason then also opens the whole list, as
    // the target may be a row that is hidden behind the "more" button.
    const bool isTargeted =
        storeContext && (!storeContext->TargetSectionToShow().empty() || !storeContext->EntryPoint().empty());
    RefreshStore({isTargeted ? StoreScrollReason::TargetedPurchaseSection : StoreScrollReason::Initialize, {}});
}

void StoreViewController::Cleanup() {
    // Makes a second call harmless: OnDestroyed calls this too, even if the store was closed
    // before or never opened. Without the check, it would also clear the shared time of the hard
    // store items.
    if (!std::exchange(isListening, false))
        return;
    std::exchange(paymentLinkRefresh, {}).Stop();
    HardStoreItem::timeWhichAllElementsAreBound.Get().reset();
    ListenToStore(false);
    CleanupScrollRoutine();
    // An empty list is how RefreshInPlace recognises that the first load hasn't finished, so rows
    // from this opening mustn't remain for the next.
    scrollObjectDataList.clear();
    offerIdAnalyticsSet.clear();
    if (list)
        list->Container().Cleanup(false, true);
    if (scrollRectBg) {
        RectTransform &area = *scrollRectBg->GetRectTransform();
        area.SetOffsetMax({area.OffsetMax().x, scrollRectBgDefaultOffsetMaxY});
    }
}

void StoreViewController::ListenToStore(bool listens) {
    using Self = StoreViewController;
    // Set before anything is subscribed, because RefreshInPlace and the load's callback do nothing
    // while it is false.
    isListening = listens;
    ListenToLateOffers(listens);
    if (!listens)
        return handlers.Remove();
    handlers.Add<PurchaseSuccessEvent>(this, &Self::OnPurchaseSuccess);
    handlers.Add<SoftPurchaseSuccess>(this, &Self::RefreshInPlace);
    handlers.Add<InsufficientFundsEvent>(this, &Self::OnInsufficientFunds);
    // A blockade stops scrolling until it ends. The two events about an uninitialized store also
    // turn scrolling on again, as does each load that finishes.
    handlers.Add<StartBlockadeEvent>(this, &Self::DisableScrolling);
    handlers.Add<StopBlockadeEvent>(this, &Self::EnableScrolling);
    handlers.Add<UninitializedStoreEvent>(this, &Self::EnableScrolling);
    handlers.Add<UninitializedStorePurchaseEvent>(this, &Self::EnableScrolling);
    handlers.Add<OfferScrolledEvent>(this, &Self::OnOfferScrolledEvent);
    handlers.Add<TemplateSaleActionRefreshedEvent>(this, &Self::OnTemplateSaleRefreshed);
    handlers.Add<StorefrontChanged>(this, &Self::RefreshInPlace);
    handlers.Add<StoreVideoAdWatched>(this, &Self::RefreshInPlace);
    handlers.Add<HeartsChangedEvent>(this, &Self::OnHeartsChanged);
}

// A theme that is active but whose data isn't ready doesn't count. When the data arrives, the
// answer changes to true and OnSecond refreshes the list.
static bool HasSeason() {
    const IThemeService *themes = FindService<IThemeService>();
    return themes && themes->IsThemeActive() && themes->IsThemeDataReady();
}

void StoreViewController::ListenToLateOffers(bool listens) {
    // Read before the ticks begin, so that the first tick reacts only to a real change and not to
    // a value left from the last opening.
    hasSeason = HasSeason();
    SecondTicker::Follow({this, &StoreViewController::OnSecond}, listens);
    auto *teams = listens ? FindService<ClubsServiceWrapper>() : nullptr;
    if (!teams || teams->ErrorGetUserTooEarly)
        return;
    // A user who is already known needs no second refresh. If the answer comes after the store has
    // closed, RefreshInPlace ignores it.
    if (const auto user = teams->CurrentClubUser(); !user->IsDone())
        user->Then(Delegate(this, &StoreViewController::RefreshInPlace));
}

// Refreshes the list when the season's theme begins or ends, since the season's offers come and go with it.
void StoreViewController::OnSecond() {
    // The new state is worked out first, then swapped in, and the old one is returned. Going from
    // false to true or back refreshes once, and the following ticks find both values equal.
    const bool had = std::exchange(hasSeason, HasSeason());
    if (had != hasSeason)
        RefreshInPlace();
}

// --- The list ---

void StoreViewController::RefreshDisplayedStoreItems(bool playsCoinBurst) {
    if (!isListening)
        return;
    // Only noted here, since the burst has to wait for the rebuilt rows. The load that finishes
    // next plays it and clears the flag. A call with false before then cancels it.
    playPaymentLinkCoinBurstOnNextRefresh = playsCoinBurst;
    RefreshInPlace();
}

void StoreViewController::RefreshStore(StoreScrollContext newScrollContext) {
    using enum StoreLayoutDataSource;
    // The reason is kept in the object and not with the request. If two loads overlap, each that
    // finishes follows the latest reason.
    scrollContext = std::move(newScrollContext);
    // This refresh covers any change of hearts so far, so the one waiting for the end of the frame
    // is no longer needed.
    hasOldHearts = false;
    const bool isFromCampaigns = Services::Config()->Get<WendalSmallFeatureConfig>()->useCRMStore;
    const StoreLayoutAttributes attributes{
        .layoutId = std::string(isFromCampaigns ? "dynamic_storefront" : Store::Type::MAIN),
        .source = isFromCampaigns ? DYNAMIC_STOREFRONT_AND_CRM : STORE_LAYOUT_ASSET_BUNDLE_AND_CONFIG,
        .context = "StoreViewController",
        .storeContext = storeContext};
    IStoreLayoutProvider *layouts = FindService<IStoreLayoutProvider>();
    // Without a provider or a future, the list simply stays as it is.
    if (const auto future = layouts ? layouts->ConstructStoreFromDefinition(attributes) : nullptr)
        future->WithValue(Delegate(this, &StoreViewController::OnStoreLayoutListLoaded));
}

// Refreshes the list, but keeps the rows where they are, under the player's finger. If the list is still loading, or
// scrolling to a certain row, it scrolls there again, since that row may have moved.
void StoreViewController::RefreshInPlace() {
    if (!isListening)
        return;
    // Default would make the list forget its target. While the first load or a scroll is under
    // way, the old reason is therefore used again.
    if (!scrollObjectDataList.empty() && scrollingRoutine.IsOver())
        scrollContext = {StoreScrollReason::Default, {}};
    RefreshStore(scrollContext);
}

void StoreViewController::OnStoreLayoutListLoaded(const IStoreLayoutProvider::Layouts &layouts) {
    // The store has closed meanwhile.
    if (!isListening)
        return;
    // Has to precede the building of the list, since AddLayout leaves out hidden rows and a target
    // among them couldn't be found. Once true, it stays true.
    moreButtonClicked = moreButtonClicked || scrollContext.Reason == StoreScrollReason::TargetedPurchaseSection;
    BuildStoreProductLayouts(layouts);
    // The Default reason has no branch here, because the position was already restored while the
    // list was built. An index of -1 leaves the list where it is.
    if (scrollContext.Reason == StoreScrollReason::TargetedPurchaseSection)
        ScrollToIndex(TryGetScrollObjectDataIndexWithLayoutId(TryGetTargetLayoutId()));
    else if (scrollContext.Reason == StoreScrollReason::PostHardPurchase)
        ScrollToIndex(TryGetScrollObjectDataIndexWithProductId(scrollContext.HardPurchasedProductId));
    else if (scrollContext.Reason == StoreScrollReason::Initialize)
        ScrollToTop();

    SetScrollRectEnabled(true);
    SchedulePaymentLinkVisualRefresh();
    if (std::exchange(playPaymentLinkCoinBurstOnNextRefresh, false)) {
        for (StoreScrollObject *row : ActiveRows())
            row->PlayPaymentLinkCoinBurstVfx();
    }
}

void StoreViewController::BuildStoreProductLayouts(const IStoreLayoutProvider::Layouts &layouts) {
    // Must be read before the list is cleared, since it needs the old rows and their positions.
    const RowInView seen = FirstRowInView();
    scrollObjectDataList.clear();
    // The disclaimer takes index 0 and moves the products down by one. Indexes therefore always
    // refer to scrollObjectDataList, never to the layouts.
    if (Services::Config()->Get<SmallFeatureConfig>()->purchaseDisclaimerText)
        scrollObjectDataList.push_back(
            std::make_shared<SimpleScrollObjectData>(ScrollObjectTypeEnum::StorePurchaseDisclaimer));
    std::ranges::for_each(layouts, Delegate(this, &StoreViewController::AddLayout));
    list->Update(scrollObjectDataList);
    // On the first load there were no rows, so nothing was seen and this does nothing. When a
    // targeted load is repeated, it holds the view still until the scroll starts again.
    if (scrollContext.Reason == StoreScrollReason::Default ||
        scrollContext.Reason == StoreScrollReason::TargetedPurchaseSection)
        KeepInView(seen);
}

// The layout gives the type by name or by number.
static std::optional<ScrollObjectTypeEnum> TypeOf(const StoreProductLayout &layout) {
    // Offers carry their row type in a field of their own, other layouts in productType.
    const auto *offer = dynamic_cast<const OffersProductLayout *>(&layout);
    const std::string &text = offer ? offer->ScrollObjectType : layout.productType;
    if (const auto named = ParseEnum<ScrollObjectTypeEnum>(text))
        return named;
    // If no name matches, a text such as "7" becomes the type with that value. Text that is
    // neither gives no type, and AddLayout then skips the layout.
    const auto number = TryParse<int32_t>(text);
    return number ? std::optional(ScrollObjectTypeEnum(*number)) : std::nullopt;
}

void StoreViewController::AddLayout(const StoreProductLayoutPtr &layout) {
    const std::optional<ScrollObjectTypeEnum> type = TypeOf(*layout);
    if (!type || (!moreButtonClicked && layout->DisabledWhenMoreButtonActive()))
        return;
    // The "more" button gets data without a layout, so FindRow never returns it. Once the whole
    // list is shown, the button is left out.
    if (*type != ScrollObjectTypeEnum::StoreMoreButton)
        scrollObjectDataList.push_back(
            std::make_shared<StoreScrollObjectData>(*type, layout, accessedDateTime, moreButtonClicked));
    else if (!moreButtonClicked)
        scrollObjectDataList.push_back(std::make_shared<MoreButtonScrollObjectData>(
            *type, Delegate(this, &StoreViewController::OnMoreButtonClickAction)));
}

void StoreViewController::OnMoreButtonClickAction() {
    // While product input is blocked, as during a purchase, the tap is ignored, so the rows aren't
    // rebuilt in the middle of it.
    if (Services::Blockade()->IsBlocked(int(GameSpecificBlockadeType::StoreProductInput)))
        return;
    moreButtonClicked = true;
    RefreshInPlace();
}

std::vector<StoreScrollObject *> StoreViewController::ActiveRows() const {
    // Collected anew for each use and not kept, since rows are pooled and may be reused for other
    // products.
    std::vector<StoreScrollObject *> rows;
    list->Container().GetAllActiveScrollObjectOfType(rows);
    return rows;
}

void StoreViewController::SetScrollRectEnabled(bool isEnabled) const {
    if (scrollRectBg)
        scrollRectBg->SetEnabled(isEnabled);
}

// --- Scrolling ---

std::string StoreViewController::TryGetTargetLayoutId() const {
    if (!storeContext)
        return "";
    const std::string section = storeContext->TargetSectionToShow();
    // A section counts only if it is in the list now, so the list has to be built first. Otherwise
    // the entry point is turned into a product type, and the first row of that type is the target.
    // An empty result means no scrolling.
    if (!section.empty() && TryGetScrollObjectDataIndexWithLayoutId(section) >= 0)
        return section;
    const std::string entryPoint = storeContext->EntryPoint();
    const auto &productTypes = Services::Config()->Get<SmallFeatureConfig>()->storeUtilConfig.entryPointToProductType;
    const std::string *productType = entryPoint.empty() ? nullptr : productTypes.Find(entryPoint);
    return productType ? TryGetFirstScrollObjectDataLayoutIdWithProductType(*productType) : "";
}

int StoreViewController::FindRow(Delegate<bool(const StoreProductLayout &)> isWanted) const {
    const auto found = std::ranges::find_if(scrollObjectDataList, [&](const ListItem &item) {
        // Items without a layout, such as the disclaimer, never match but still count. With a
        // disclaimer on top, the first product has index 1.
        const auto *row = dynamic_cast<const StoreScrollObjectData *>(item.get());
        return row && isWanted(*row->StoreProductLayout);
    });
    return found != scrollObjectDataList.end() ? int(found - scrollObjectDataList.begin()) : -1;
}

int StoreViewController::TryGetScrollObjectDataIndexWithLayoutId(std::string_view layoutId) const {
    // An empty ID stands for "no row" in the callers, so it mustn't match a layout whose own ID is
    // empty.
    if (layoutId.empty())
        return -1;
    return FindRow([layoutId](const StoreProductLayout &layout) { return layout.productLayoutId == layoutId; });
}

int StoreViewController::TryGetScrollObjectDataIndexWithProductId(std::string_view productId) const {
    // Headings have no product.
    if (productId.empty())
        return -1;
    return FindRow([productId](const StoreProductLayout &layout) { return layout.storeProductId == productId; });
}

std::string
StoreViewController::TryGetFirstScrollObjectDataLayoutIdWithProductType(std::string_view productType) const {
    const int index =
        FindRow([productType](const StoreProductLayout &layout) { return layout.productType == productType; });
    // The cast can't fail, since FindRow returns only indexes of items that have this type.
    return index < 0 ? ""
                     : static_cast<const StoreScrollObjectData &>(*scrollObjectDataList[size_t(index)])
                           .StoreProductLayout->productLayoutId;
}

StoreViewController::RowInView StoreViewController::FirstRowInView() const {
    const ScrollViewControllerV2 &scroller = list->Controller();
    Vector3 furthest;
    scroller.TryGetContentMaxPosition(furthest);
    // The normalized position is 1 at the top. At 0.75 in a list 2000 long, the upper edge is (1 -
    // 0.75) * 2000 = 500 down. A row that starts at 620 is then the first one fully below the
    // edge, 120 from it.
    const float way = (1 - scroller.GetCurrentScrollNormalizedPos().y) * std::abs(furthest.y);
    for (int index = 0; way > 0 && index < int(scrollObjectDataList.size()); ++index) {
        const auto *row = dynamic_cast<const StoreScrollObjectData *>(scrollObjectDataList[size_t(index)].get());
        const float start = list->Container().GetLocalPositionForIndex(index, false).y;
        if (row && start >= way)
            return {row->StoreProductLayout->productLayoutId, start - way};
    }
    return {};
}

// Keeps the row where it was on the screen. Otherwise the player could tap another price that has come under his
// finger.
void StoreViewController::KeepInView(const RowInView &row) const {
    const int index = TryGetScrollObjectDataIndexWithLayoutId(row.layoutId);
    if (index < 0)
        return;
    ScrollViewControllerV2 &scroller = list->Controller();
    // The positions read below must be those of the new rows, so the layout is brought up to date
    // first.
    Layout::RebuildImmediately(scrollRectBg->Content());
    Vector3 furthest;
    // Reverses the sum in FirstRowInView. If the row that was 120 below the edge now starts at 820
    // in a list 2500 long, the position becomes 1 - (820 - 120) / 2500 = 0.72.
    if (scroller.TryGetContentMaxPosition(furthest))
        scroller.SetNormalizedScrollPos(
            {0, 1 - (list->Container().GetLocalPositionForIndex(index, false).y - row.way) / std::abs(furthest.y)});
}

void StoreViewController::ScrollToIndex(int index) {
    if (index < 0)
        return;
    // Stops the scroll that is still running, so that two routines don't move the list at once. A
    // negative index returns earlier and leaves a running scroll alone.
    CleanupScrollRoutine();
    scrollingRoutine = StartRoutine(list->Controller().ScrollToIndex(&list->Container(), index, true, true, 1));
}

void StoreViewController::ScrollToTop() {
    // Unlike ScrollToIndex, this gives way to a scroll that is already running.
    if (scrollRectBg && scrollingRoutine.IsOver())
        scrollingRoutine = StartRoutine(AnimateScrollToTop());
}

Routine StoreViewController::AnimateScrollToTop() {
    // Ends the motion left over from a swipe, which would otherwise work against the animation.
    scrollRectBg->StopMovement();
    co_await Tweens::LinearScrollToVertical(*scrollRectBg, 0, animateScrollToTopDuration);
    list->Controller().RefreshItemContainers(true);
}

void StoreViewController::CleanupScrollRoutine() { std::exchange(scrollingRoutine, {}).Stop(); }

// --- Events ---

void StoreViewController::OnPurchaseSuccess(PurchaseSuccessEvent &event) {
    // Without an item the reward can't be checked, and the empty product ID below finds no row.
    // The list is still rebuilt, but doesn't scroll.
    if (event.storeItem)
        UpdateTargetRewardBought(event.storeItem->Rewards);
    RefreshStore({StoreScrollReason::PostHardPurchase, event.storeItem ? event.storeItem->ProductId : ""});
}

// Notes whether the player has bought enough of the reward that he opened the store for. For coins, his whole balance
// counts.
void StoreViewController::UpdateTargetRewardBought(const RewardModels &bought) const {
    const IStoreContext::Reward target = storeContext ? storeContext->TargetReward() : nullptr;
    if (!target)
        return;
    const auto reward = std::ranges::find(bought, target->Key, &RewardModel::Key);
    TargetRewardBoughtEvent event;
    // If the purchase didn't contain the reward, the event keeps its initial value, but is still
    // stored and sent.
    if (reward != bought.end()) {
        const bool isCoins = target->Key == Store::Currencies::COINS;
        // With a target of 500 coins, a pack of 100 is enough if the balance is 520. For any other
        // reward, a quantity of 100 would fall short of 500.
        const int32_t quantity =
            isCoins ? ServiceRef<User>()->GetComponent<Inventory>()->GetCurrency(target->Key)->Quantity()
                    : reward->Quantity;
        event.TargetRewardBought = quantity >= target->Quantity;
    }
    storeContext->SetTargetRewardBought(event.TargetRewardBought);
    Services::Event()->Dispatch(event);
}

void StoreViewController::OnInsufficientFunds(InsufficientFundsEvent &event) {
    if (event.TargetReward)
        RecommendStoreScrollObject(ScrollObjectTypeEnum::StoreCoinPack, *event.TargetReward);
}

// Scrolls to the smallest pack that gives more than what is missing.
void StoreViewController::RecommendStoreScrollObject(ScrollObjectTypeEnum type, const RewardModel &deficit) {
    // Gives -1 if the product is unknown or has too little of the missing reward.
    const auto quantityOf = [&deficit](const std::string &productId) -> int64_t {
        const auto item = ProductContentContext::FindItem(productId);
        for (const RewardModel &reward : item ? item->Rewards : RewardModels()) {
            if (reward.Key == deficit.Key && reward.Quantity >= deficit.Quantity)
                return reward.Quantity;
        }
        return -1;
    };
    int best = -1;
    int64_t smallestSurplus = std::numeric_limits<int64_t>::max();
    for (size_t index = 0; index < scrollObjectDataList.size(); ++index) {
        const auto *row = dynamic_cast<const StoreScrollObjectData *>(scrollObjectDataList[index].get());
        if (!row || row->TemplateType() != type)
            continue;
        const int64_t quantity = quantityOf(row->StoreProductLayout->storeProductId);
        const int64_t surplus = quantity - deficit.Quantity;
        // If 120 coins are missing, packs of 100, 120, 500 and 1000 give -1, 120, 500 and 1000
        // here. The first is too small, the second leaves no surplus, and 500 wins with 380 over
        // 880. Of equal packs, the upper one is kept.
        if (quantity >= 0 && surplus >= 1 && surplus < smallestSurplus) {
            best = int(index);
            smallestSurplus = surplus;
        }
    }
    // Still -1 if no pack in the list fits, and then nothing scrolls.
    ScrollToIndex(best);
}

// Refreshes the list, since the store sells only as many hearts as are missing. Does so at the end of the frame, unless
// a purchase has refreshed it by then.
void StoreViewController::OnHeartsChanged() {
    // Several changes in one frame lead to one refresh: the first sets the flag and schedules it,
    // the others find the flag set and return.
    if (std::exchange(hasOldHearts, true))
        return;
    Services::Async()->AtEndOfFrame({this, [this] {
                                         if (std::exchange(hasOldHearts, false))
                                             RefreshInPlace();
                                     }});
}

void StoreViewController::OnOfferScrolledEvent(OfferScrolledEvent &event) {
    // Reports an offer once per opening, however often it scrolls into view. Inserting an ID that
    // is already in the set fails, and the set is emptied on opening and closing.
    if (event.OfferId.empty() || !offerIdAnalyticsSet.insert(event.OfferId).second)
        return;
    OfferShownEvent shown;
    shown.ItemID = event.ItemID;
    shown.ItemType = event.ItemType;
    shown.HcBalance = event.HcBalance;
    Services::Event()->Dispatch(shown);
}

// --- How to pay ---

void StoreViewController::RefreshPaymentLinkToggle() const {
    if (paymentLinkToggle)
        paymentLinkToggle->RefreshFromService();
}

void StoreViewController::RefreshPaymentLinkVisuals() const {
    RefreshPaymentLinkToggle();
    // Reaches only the rows that are active now.
    for (StoreScrollObject *row : ActiveRows())
        row->RefreshPaymentLinkVisuals();
}

void StoreViewController::SchedulePaymentLinkVisualRefresh() {
    if (!IsActiveAndEnabled())
        return;
    // Replaces a refresh that is still waiting, so several loads within one frame update the rows
    // only once.
    paymentLinkRefresh.Stop();
    paymentLinkRefresh = StartRoutine(RefreshPaymentLinkVisualsNextFrame());
}

Routine StoreViewController::RefreshPaymentLinkVisualsNextFrame() {
    co_await NextFrame();
    RefreshPaymentLinkVisuals();
}

void StoreViewController::Describe(TypeDescription<StoreViewController> type) {
    // Only the references and the duration are described. The other fields are state that is
    // filled in while the store runs.
    type.Base<Component>()
        .Fields<&StoreViewController::list, &StoreViewController::scrollRectBg,
                &StoreViewController::animateScrollToTopDuration, &StoreViewController::verticalScrollBar,
                &StoreViewController::paymentLinkToggle>();
}
DESCRIBED_TYPE(StoreViewController, "Tarrowby.StoreViewController")

}

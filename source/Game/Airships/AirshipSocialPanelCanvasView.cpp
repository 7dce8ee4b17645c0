/*
 * Shows the airships in a carousel whose few items are created once and reused, over a list of
 * models that is rebuilt at each showing. AddMissingAirships() fills the list, the carousel then
 * reports which item has the focus, and the name, text, timer and buttons follow that item. The
 * index remembered there decides what the select button acts on. The items must exist before the
 * list is filled, so whichever of OnStart() and ShowView() comes later does the filling. The end
 * of a sale rebuilds the list and closes the panel.
 */
#include "Game/Airships/AirshipSocialPanelCanvasView.h"

#include "Game/Airships/AirshipTexts.h"
#include "Game/Configuration/Constants/StoreConstants.h"
#include "Game/Events/SocialPanelEvents.h"
#include "Game/Events/StoreEvents.h"
#include "Game/LiveEvents/Hangar/IAirshipVaultHelper.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/User.h"
#include "Game/UI/Carousel/Carousel.h"
#include "Game/UI/Controls/ButtonStateController.h"

#include "Engine/Rewards/RewardModel.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"

#include <limits>

namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;

static constexpr int32_t fewestItems = 3;

// --- Opening and closing ---

void AirshipSocialPanelCanvasView::OnStart() {
    SocialPanelCanvasView::OnStart();
    const Delegate onFocused(this, &AirshipSocialPanelCanvasView::HandleCarouselItemFocused);
    // Both events go to one handler, so an airship that is only previewed also becomes the one
    // that HandleSelectClicked() takes.
    m_Carousel->ItemFocused.Add(onFocused);
    m_Carousel->ItemPreviewed.Add(onFocused);
    FollowVault(true);
    Services::Event()->AddEventHandler<OpenSocialPanelEvent>(this, &AirshipSocialPanelCanvasView::ShowNotification);
    // Called directly as well, because the panel may have been opened before the handler above was
    // added.
    ShowNotification();
    m_Timer->SetActive(false);
    CreateItems();
    // Fills the panel now if it was opened before there were any items.
    if (IsShowing())
        AddMissingAirships();
}

void AirshipSocialPanelCanvasView::ShowNotification() const {
    if (notificationObject)
        notificationObject->SetActive(ShownAirships::Vault() != nullptr);
}

void AirshipSocialPanelCanvasView::CreateItems() {
    const float inView = std::ceil(RequireRect(*Host()).Width() / m_Carousel->ItemWidth());
    // A width of 1000 with items of 300 gives ceil(3.33) = 4, plus one spare, so 5. A width of 250
    // gives 1 + 1 = 2, which is raised to 3. An item width of 0 gives infinity or NaN. Neither may
    // be cast to an integer, so the minimum is used.
    ItemPoolCount = std::isfinite(inView) ? std::max(fewestItems, int32_t(inView) + 1) : fewestItems;
    if (!itemPool.empty())
        return;
    for (int32_t i = 0; i < ItemPoolCount; ++i) {
        CarouselItemContainer *container = m_Carousel->CreateContainer();
        m_Carousel->AddItem(*container->Host(), false);
        // Each item keeps a pointer to this one list. That is why the list is later cleared and
        // refilled in place instead of being replaced.
        itemPool.emplace_back(container->GetComponent<AirshipVirtualCarouselItemContainer>())->SetModels(models);
    }
}

void AirshipSocialPanelCanvasView::ShowView() {
    SocialPanelCanvasView::ShowView();
    // Lasts until HideView(), so a hidden page doesn't open the store.
    handlers.Add<InsufficientFundsEvent>(this, &AirshipSocialPanelCanvasView::OnInsufficientFunds);
    if (!itemPool.empty())
        AddMissingAirships();
}

void AirshipSocialPanelCanvasView::HideView() {
    SocialPanelCanvasView::HideView();
    handlers.Remove();
}

// Does nothing if the other page is of another type. The position lasts until the next
// AddMissingAirships(), which scrolls back to 0.
void AirshipSocialPanelCanvasView::PassData(SocialPanelCanvasView &data) {
    if (const auto *other = dynamic_cast<AirshipSocialPanelCanvasView *>(&data))
        m_Carousel->SetScrollValue(other->m_Carousel->ScrollValue());
}

// --- The airships ---

void AirshipSocialPanelCanvasView::AddMissingAirships() {
    // Has the items read the new list, even if their index stays the same.
    for (const Ref<AirshipVirtualCarouselItemContainer> &item : itemPool)
        item->SetDataIndex(-1);
    models->clear();
    const ServiceRef<IAirshipService> airships;
    const std::vector<std::string> owned = airships->UserAirshipKeys();
    const std::set<std::string> inChallenges = ShownAirships::InChallenges();
    const std::string vaultKey = ShownAirships::VaultKey();
    int32_t index = 0;
    for (const Ref<WendalAirshipDefinition> &airship : airships->AirshipDefinitions()) {
        const std::string &key = airship->AirshipKey();
        // Counts the skipped airships too, so the order reflects the place among all definitions.
        const int32_t place = index++;
        const bool isOwned = std::ranges::count(owned, key) > 0;
        const bool isForSale = !vaultKey.empty() && key == vaultKey;
        const bool isMystery = key == ShownAirships::MYSTERY_AIRSHIP_KEY;
        if (!isOwned && !isForSale && !isMystery && !inChallenges.contains(key))
            continue;
        // An airship that is for sale and not yet owned gets the largest order and so the first
        // place. Once owned, it is sorted like the others. Those from challenges that aren't
        // owned, and the mysterious one, are listed but can't be selected.
        models->push_back({.order = isForSale && !isOwned ? std::numeric_limits<int32_t>::max() : place,
                           .interactable = (isOwned || isForSale) && !isMystery,
                           .airship = airship});
    }
    if (!vaultKey.empty()) {
        m_BuyButtonText->SetText(ShownAirships::PriceInVault());
        Norvex::SecondTicker::Follow({this, &AirshipSocialPanelCanvasView::UpdateTimer});
        // Listens for the end of the vault's sale. Needed for each sale, since its end removes the listener.
        FollowVault(true);
    }
    // Descending, so later definitions come first. With A owned, B not shown, C for sale and D in
    // a challenge, the orders are A 0, C the maximum and D 3, which gives C, D, A.
    std::ranges::stable_sort(*models, std::greater(), &DataModel::order);
    m_Carousel->SetItemCount(int(models->size()));
    m_Carousel->SetScrollValue(0);
    m_Carousel->Refresh();
    // Focuses the first airship. Refresh() may have tried that before any item showed the airship.
    m_Carousel->RefreshViewedItemIndices();
}

// Null for an index outside the list. The pointer holds only until AddMissingAirships() clears the
// list.
const AirshipSocialPanelCanvasView::DataModel *AirshipSocialPanelCanvasView::ModelAt(int index) const {
    return index >= 0 && index < std::ssize(*models) ? &(*models)[size_t(index)] : nullptr;
}

// An index without a model changes nothing, so the page keeps showing the previous airship.
// Otherwise exactly one of the two buttons is visible, depending on whether the airship is the one
// in the vault.
void AirshipSocialPanelCanvasView::HandleCarouselItemFocused(int index, SceneObject *) {
    const DataModel *model = ModelAt(index);
    if (!model)
        return;
    const bool isForSale = ShownAirships::VaultKey() == model->airship->AirshipKey();
    LastPreviewedItem = index;
    m_Timer->SetActive(isForSale);
    m_BuyButton->SetActive(isForSale);
    m_SelectButton->SetActive(!isForSale);
    m_NameTextObject->SetText(ShownAirships::NameOf(*model->airship));
    m_FlavorTextObject->SetText(isForSale ? Services::Translation()->Translate("airship_sale_limited_time_offer")
                                          : ShownAirships::DescriptionOf(*model->airship));
    m_SelectButton->GetComponent<ButtonStateController>()->SetInteractable(model->interactable);
    // Fills in the time at once instead of leaving the old text until the ticker's next call.
    UpdateTimer();
}

// --- Choosing and buying ---

void AirshipSocialPanelCanvasView::HandleSelectClicked() {
    // Checked here too, since the remembered index may lie outside a list that has been rebuilt
    // since.
    const DataModel *model = ModelAt(LastPreviewedItem);
    if (!model || !model->interactable)
        return;
    const ServiceRef<IAirshipService> airships;
    // Choosing the airship that is already in use swaps nothing but still closes the panel.
    if (const std::string key = model->airship->AirshipKey(); key != airships->UserAirshipKey())
        airships->SwapShip(key);
    ClosePanel();
}

void AirshipSocialPanelCanvasView::HandleBuyClicked() {
    // If the configuration has changed the price since it was shown, shows the new one instead of buying.
    if (const std::string price = ShownAirships::PriceInVault(); m_BuyButtonText->Text() != price)
        return m_BuyButtonText->SetText(price);
    // A purchase that fails leaves the panel open, so the player can try again.
    const auto onComplete = [this](bool isBought) {
        if (isBought)
            ClosePanel();
    };
    if (IAirshipVaultHelper *vault = ShownAirships::Vault())
        vault->Purchase({this, onComplete});
}

// Buys the airship for a player who had to buy the missing coins first. The panel with the button has closed, so this
// goes by the price that he has seen.
static void BuyAfterStore(int32_t price) {
    // Looked up again, since the sale may have ended while the store was open. Nothing is bought
    // then.
    IAirshipVaultHelper *vault = ShownAirships::Vault();
    const auto *coins = ServiceRef<User>()->GetComponent<Inventory>()->GetCurrency(Store::Currencies::COINS);
    // With a price of 500 seen earlier, a cost of 600 by now or a balance of 450 coins stops the
    // purchase.
    if (vault && vault->GetFinalCostInCoins() == price && coins->Quantity() >= price)
        vault->Purchase({});
}

// Closes the panel and opens the store for coins. The reward passed along holds the full price,
// not just the coins that are lacking.
void AirshipSocialPanelCanvasView::OnInsufficientFunds() {
    const auto *vault = Services::Container().ResolveOpt<IAirshipVaultHelper>();
    const int32_t price = vault ? vault->GetFinalCostInCoins() : 0;
    ClosePanel();
    RequestStoreOpen request;
    request.Type = Store::Type::MAIN;
    request.EntryPoint = Store::StoreEntryPoints::COINS;
    request.TargetReward = std::make_shared<Norvex::RewardModel>("Coins", price);
    // Captures the price by value and not the page, which may be gone by the time the store has
    // finished.
    request.CompleteActions = {[price] { BuyAfterStore(price); }};
    Services::Event()->Dispatch(request);
}

void AirshipSocialPanelCanvasView::ClosePanel() const {
    if (SocialPanel *panel = GetComponentInParent<SocialPanel>(true))
        panel->ClosePanel();
}

// --- The sale ---

void AirshipSocialPanelCanvasView::OnAirshipVaultEnded() {
    // Keeps an exception from reaching the sender of the event. It is logged instead.
    try {
        if (notificationObject)
            notificationObject->SetActive(false);
        // Both subscriptions end before the list is rebuilt. AddMissingAirships() starts them
        // again if another airship is available by then, and leaving afterwards would cancel that.
        FollowVault(false);
        Norvex::SecondTicker::Leave({this, &AirshipSocialPanelCanvasView::UpdateTimer});
        // Hidden here because the focus handler changes them only for an index that has a model.
        m_Timer->SetActive(false);
        m_BuyButton->SetActive(false);
        AddMissingAirships();
        ClosePanel();
    } catch (...) {
        Norvex::CaughtExceptionLogger::Error<AirshipSocialPanelCanvasView>();
    }
}

// Uses the helper itself and not ShownAirships::Vault(), which is null while no airship is
// available. The listener must also be removable after a sale has ended.
void AirshipSocialPanelCanvasView::FollowVault(bool follows) {
    auto *vault = Services::Container().ResolveOpt<IAirshipVaultHelper>();
    if (!vault)
        return;
    const Action ended(this, &AirshipSocialPanelCanvasView::OnAirshipVaultEnded);
    // Removing first keeps a repeated call, as at each showing, from adding the listener twice.
    vault->AirshipVaultEnded.Remove(ended);
    if (follows)
        vault->AirshipVaultEnded.Add(ended);
}

void AirshipSocialPanelCanvasView::UpdateTimer() {
    const auto *vault = Services::Container().ResolveOpt<IAirshipVaultHelper>();
    // The ticker may still call while the page is hidden, and the text is left alone then.
    if (vault && IsActiveAndEnabled())
        m_TimerText->SetText(Norvex::TimeFormat::SecondsToHumanReadable(vault->TimeLeft()));
}

void AirshipSocialPanelCanvasView::Describe(TypeDescription<AirshipSocialPanelCanvasView> type) {
    using Self = AirshipSocialPanelCanvasView;
    type.Base<SocialPanelCanvasView>()
        .Fields<&Self::m_Carousel, &Self::m_NameTextObject, &Self::m_FlavorTextObject, &Self::m_BuyButtonText,
                &Self::m_TimerText, &Self::m_BuyButton, &Self::m_SelectButton, &Self::m_Timer,
                &Self::notificationObject>()
        .Methods<&Self::HandleSelectClicked, &Self::HandleBuyClicked>();
}
DESCRIBED_TYPE(AirshipSocialPanelCanvasView, "Tarrowby.AirshipSocialPanelCanvasView")

}

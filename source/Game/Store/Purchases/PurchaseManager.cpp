/*
 * Leads a purchase from the player's tap to the handler that sells it, and tells the player when a
 * payment fails or is delayed. The installer copies the configured handlers into Config, where
 * Purchase looks for one that accepts the context. If the funds suffice, RunPurchase chooses
 * between the handler and a payment on the web; if not, the fallback strategy announces what is
 * missing and may still let the purchase go on. GrantRewards looks the handler up again for the
 * second half. Separately, events from the store arrive through EventService and become messages,
 * of which one at a time is open.
 */
#include "Game/Store/Purchases/PurchaseManager.h"

#include "Game/Configuration/Economy/PaymentLinkConfig.h"
#include "Game/Configuration/Economy/StoreConfig.h"
#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/Events/ClickEvents.h"
#include "Game/Events/PurchaseEvents.h"
#include "Game/Events/StoreEvents.h"
#include "Game/Map/Screen/IslandCanvasViewV2.h"
#include "Game/Player/Records/OfferRecords.h"
#include "Game/Store/WebPayments/IPaymentLinksService.h"
#include "Game/Store/WebPayments/PaymentLinkExtraCoins.h"
#include "Game/Store/WebPayments/PaymentLinkToggle.h"
#include "Game/UI/PopupConfigs.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Store/StoreFrontEvents.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Device/Platform.h"

namespace Tarrowby {

using namespace Norvex;
using Kelvane::StorekitSdk::StorekitFailureReason;

constexpr std::string_view NO_HANDLER = "No purchase handler found for product ID '";

// The base class gets an empty handler sequence, because TryGetTypedHandler searches the lists in
// config instead.
PurchaseManager::PurchaseManager(const Config &config, TypedLogger &logger, IPurchaseFallbackStrategy &fallbackStrategy,
                                 EventService &eventService, IPopupService &popupService)
    : PurchaseCoordinator(PurchaseHandlerSequence(), logger, fallbackStrategy), config(config),
      eventService(eventService), popupService(popupService) {
    eventService.AddEventHandler<PurchaseFailureEvent>(this, &PurchaseManager::OnPurchaseFailure);
    eventService.AddEventHandler<PurchasePendingEvent>(this, &PurchaseManager::OnPurchasePending);
    eventService.AddEventHandler<UninitializedStoreEvent>(this, &PurchaseManager::OnStoreUninitialized);
    eventService.AddEventHandler<UninitializedStorePurchaseEvent>(this, &PurchaseManager::OnPurchaseUninitialized);
    eventService.AddEventHandler<RequestConnectToStorePopup>(this, &PurchaseManager::OnConnectToStoreRequested);
}

// --- Purchases ---

void PurchaseManager::Purchase(IPurchaseContext &plainContext) {
    // A context that isn't an IPurchaseContextWithItem takes the same way out as one that no
    // handler accepts.
    auto *context = dynamic_cast<IPurchaseContextWithItem *>(&plainContext);
    const std::shared_ptr<IPurchaseHandler> handler = context ? TryGetTypedHandler(*context, true) : nullptr;
    if (!handler) {
        // Held before the report, so that the event below doesn't carry a dangling pointer if the
        // context goes in the meantime.
        const Ref<IPurchaseContextWithItem> kept = KeptContext(context);
        ReportMissingHandler(NO_HANDLER, plainContext);
        // Tells the screen that waits for the purchase.
        HardPurchaseFailure failure;
        failure.Context = kept.Get();
        return eventService.Dispatch(failure);
    }
    RewardModels deficit;
    if (handler->CanAfford(*context, deficit))
        return RunPurchase(*context, handler);
    // The strategy may run this action later or not at all. It goes straight to RunPurchase
    // without asking CanAfford again, so a handler has to check the funds itself, as
    // InAppPurchaseHandler does.
    HandleInsufficientCurrency(deficit, {this, [this, handler, kept = KeptContext(context)] {
                                             if (kept)
                                                 RunPurchase(*kept, handler);
                                         }});
}

std::shared_ptr<IPurchaseHandler> PurchaseManager::TryGetTypedHandler(IPurchaseContextWithItem &context,
                                                                      bool setItem) const {
    // The order matters: the first handler that accepts wins, so special ones must stand before
    // general ones. IsAvailable may also put the item into the context, so a lookup with setItem
    // true prepares the context for the purchase.
    for (const Config::Handler &handler : config.purchaseHandlers) {
        if (handler->IsAvailable(context, setItem))
            return handler;
    }
    // The defaults are asked last, the one for hard items before the one for soft items. Either
    // may be null.
    for (const Config::Handler &handler :
         {config.defaultHardItemPurchaseHandler, config.defaultSoftItemPurchaseHandler}) {
        if (handler && handler->IsAvailable(context, setItem))
            return handler;
    }
    return nullptr;
}

void PurchaseManager::HandleInsufficientCurrency(const RewardModels &deficit, const Action &purchase) {
    fallbackStrategy.HandleInsufficientCurrency(config.insufficientCurrencyHandlers, deficit, purchase);
}

void PurchaseManager::RunPurchase(IPurchaseContextWithItem &context, const std::shared_ptr<IPurchaseHandler> &handler) {
    IPaymentLinksService *links = Services::Container().ResolveOpt<IPaymentLinksService>();
    // Without a payment links service, or for a purchase that doesn't belong to the store or the
    // out-of-coins popup, the handler sells as usual.
    if (!links || !IsStoreOrOutOfCoinsHardPurchase(context))
        return handler->Purchase(context);
    const Ref<IPurchaseContextWithItem> kept = KeptContext(&context);
    const auto payOnTheWeb = [links, kept] {
        PaymentLinkToggle::EnableFromFirstPurchaseChoice();
        if (kept)
            links->CreateSessionForPurchase(*kept);
    };
    const auto payInTheStore = [links, kept, handler] {
        // Set even if the context has gone, because the player has answered the prompt and isn't
        // to be asked again this session.
        links->SetFirstPurchasePromptShownThisSession(true);
        if (kept)
            handler->Purchase(*kept);
    };
    // With links off and no prompt so far, the player is asked, and one of the two callbacks
    // carries on. With links off and the prompt already shown, or impossible to display, the
    // handler sells. With links on, a web session is created without asking.
    const bool isFirst = !links->UsePaymentLinks() && !links->FirstPurchasePromptShownThisSession();
    if (isFirst && TryShowPaymentLinkFirstPurchasePrompt(context, {this, payOnTheWeb}, {this, payInTheStore}))
        return;
    if (links->UsePaymentLinks())
        links->CreateSessionForPurchase(context);
    else
        handler->Purchase(context);
}

bool PurchaseManager::GrantRewards(IPurchaseContextWithItem &context) {
    // Passes false so that StorePurchaseHandler leaves the context's item in place: its
    // GrantRewards takes the rewards from that item.
    if (const std::shared_ptr<IPurchaseHandler> handler = TryGetTypedHandler(context, false)) {
        handler->GrantRewards(context);
        return true;
    }
    ReportMissingHandler(NO_HANDLER, context);
    return false;
}

// --- Paying on the web ---

bool PurchaseManager::IsStoreOrOutOfCoinsHardPurchase(const IPurchaseContextWithItem &context) const {
    const PaymentLinkConfig *links = PaymentLinkData::Config();
    // Looks at the item in the context, so TryGetTypedHandler must have set it before. For the
    // place it is enough that the context names it or that the player is there now.
    return links && links->IsAvailableOnThisDevice() && dynamic_cast<const HardStoreItem *>(context.Item().get()) &&
           (HasStoreOrOutOfCoinsPlacement(context) || IsPlayerInStoreOrOutOfCoins());
}

bool PurchaseManager::HasStoreOrOutOfCoinsPlacement(const IPurchaseContextWithItem &context) {
    const auto *source = dynamic_cast<const IPurchaseSourceId *>(&context);
    if (source && source->SourceId() == "OutOfCoins")
        return true;
    const auto *place = dynamic_cast<const IPlacementID *>(&context);
    const std::string placement = place ? place->PlacementID() : "";
    // A placement such as main_store_top matches by its prefix, while out_of_coins_popup has to
    // match exactly.
    return placement == "out_of_coins_popup" || placement.starts_with("main_store");
}

bool PurchaseManager::IsPlayerInStoreOrOutOfCoins() const {
    // An open popup decides alone: if it is of another type the answer is no, even when the map
    // behind it shows the store page.
    if (const std::shared_ptr<PopupConfig> popup = popupService.CurrentPopupConfig())
        return popup->type == CanvasViewType::OUT_OF_COINS_POPUP || popup->type == CanvasViewType::STORE;
    const ServiceRef<IUserInterfaceService> screens;
    const auto *map = screens ? dynamic_cast<const IslandCanvasViewV2 *>(screens->CurrentRootCanvasView()) : nullptr;
    return map && map->IsShowing() && map->IsStorePageInView();
}

bool PurchaseManager::TryShowPaymentLinkFirstPurchasePrompt(IPurchaseContextWithItem &context, Action usePaymentLink,
                                                            Action useStore) const {
    // Relies on RunPurchase having called IsStoreOrOutOfCoinsHardPurchase first, which makes sure
    // that the context holds a HardStoreItem.
    const auto *item = dynamic_cast<const HardStoreItem *>(context.Item().get());
    const auto popup = std::make_shared<PaymentLinkFirstPurchasePopupConfig>();
    popup->OnUsePaymentLink = std::move(usePaymentLink);
    popup->OnUseStorePurchase = std::move(useStore);
    // Cancelling is reported in two ways: the event tells the listeners, and OnComplete tells the
    // context itself. The event goes out even if the context has gone. The context is checked
    // again after it, since a listener may let it go.
    popup->OnCancel = [kept = KeptContext(&context)] {
        HardPurchaseFailure failure;
        failure.Context = kept.Get();
        Services::Event()->Dispatch(failure);
        // The purchase was never begun, so nobody else calls OnComplete.
        if (kept)
            kept->OnComplete(false);
    };
    // OfferPrice is the latest price from the store, as the item's own price may be older.
    popup->ProductId = item->ProductId;
    popup->OfferSku = item->storekitSku;
    popup->OfferPrice = ServiceRef<IStoreItemProvider>()->GetLocalizedPriceStringForSKU(item->storekitSku);
    popup->ExtraCoinAmount = PaymentLinkExtraCoins::ExtraCoins(item->Rewards);
    // True means only that the player is being asked, and the purchase goes on in one of the
    // callbacks. False makes RunPurchase carry on by itself.
    if (popupService.DisplayImmediate(popup))
        return true;
    logger.Error(
        "Payment link first purchase popup could not be displayed, falling back to the regular purchase flow.");
    return false;
}

// --- Messages ---

void PurchaseManager::OnPurchaseFailure(PurchaseFailureEvent &event) {
    // The player has tapped again while the first payment is still to come.
    if (event.failure.Reason == StorekitFailureReason::ExistingPurchasePending)
        return OnPurchasePending();
    // Cancelling gets a message too, but one that doesn't speak of a failure.
    if (event.failure.Reason == StorekitFailureReason::UserCancelled)
        ShowGenericPopup("purchase_canceled_title", "purchase_canceled_body", "ok");
    else
        ShowGenericPopup("purchase_failed_title", "purchase_failed_body", "ok");
}

void PurchaseManager::OnPurchasePending() {
    ShowGenericPopup("currencystore_deferred_inited_title", "currencystore_deferred_inited_body", "continue");
    // Sent for each pending message, also when OnPurchaseFailure comes here because of a repeated
    // tap.
    PopupSubViewDisplayedEvent event;
    event.itemID = "StorePopupDeferredPayment";
    eventService.Dispatch(event);
}

void PurchaseManager::OnStoreUninitialized() {
    // The switch silences only the message about the store not being ready. An attempt to buy in
    // that state has an event of its own, which goes directly to OnPurchaseUninitialized and shows
    // the message regardless.
    if (Services::Config()->Get<StoreConfig>()->iapDisabledPopupEnabled)
        OnPurchaseUninitialized();
}

void PurchaseManager::OnPurchaseUninitialized() {
    ShowGenericPopup("currencystore_fail_title", "iap_disabled_error", "ok");
}

void PurchaseManager::OnConnectToStoreRequested() {
    if (Platform::IsWeb)
        ShowGenericPopup("storeconnect_title", "storeconnect_body", "", false);
}

void PurchaseManager::ShowGenericPopup(std::string title, std::string mainText, std::string affirmativeText,
                                       bool hasCloseButton) const {
    const auto message = std::make_shared<BasicMessagePopupConfig>();
    message->title = std::move(title);
    message->mainText = std::move(mainText);
    message->affirmativeText = std::move(affirmativeText);
    message->hasCloseButton = hasCloseButton;
    // Only an open basic message is replaced by way of the next popup. With no popup, or one of
    // another type, the message goes to DisplayImmediate.
    const std::shared_ptr<PopupConfig> current = popupService.CurrentPopupConfig();
    if (!current || current->type != CanvasViewType::BASIC_MESSAGE) {
        popupService.DisplayImmediate(message);
        return;
    }
    // Of several messages, only the latest is shown.
    popupService.ClearNextPopup();
    // Set before the close below, so that the new message is already waiting when the old one
    // goes.
    popupService.SetNextPopup(message);
    if (AbstractPopup *popup = popupService.CurrentPopup())
        popup->Close();
}

void PurchaseManager::Describe(TypeDescription<PurchaseManager> type) {
    // The listed argument types have to match the constructor above. The mark ties Config to the
    // service; the installer fills that object.
    type.Interface<IPurchaseService>()
        .Interface<Norvex::IPurchaseService>()
        .Constructor<const Config &, TypedLogger &, IPurchaseFallbackStrategy &, EventService &, IPopupService &>()
        .Mark(ServiceConfigurationAttribute::Of<Config>());
}
DESCRIBED_TYPE(PurchaseManager, "Tarrowby.PurchaseManager")

// --- The installer ---

void PurchaseManagerInstaller::BindService() {
    const Type *implementation = GetImplementationType();
    if (!implementation)
        return;
    // Callers may ask for either interface, and both lead to the same implementation type. NonLazy
    // asks for the manager to be created without waiting for its first user, as its constructor is
    // what subscribes to the store's events.
    Services().Bind(Type::Of<Norvex::IPurchaseService>(), *implementation);
    Services().Bind(Type::Of<Tarrowby::IPurchaseService>(), *implementation).NonLazy();
    SetConfigurationObject();
}

void PurchaseManagerInstaller::SetConfigurationObject() {
    // Gives null for an empty slot, and also for a copy that turns out not to be an
    // IPurchaseHandler.
    const auto copy = [](const Ref<ScriptablePurchaseHandler> &asset) {
        return asset ? std::dynamic_pointer_cast<IPurchaseHandler>(PurchaseHandlerSequence::CopyOfHandler(*asset))
                     : nullptr;
    };
    auto *config = Services().GetServiceConfigurationObject<IPurchaseService, PurchaseManager::Config>();
    if (!config)
        return;
    *config = {};
    // The list has just been reset, so installing again doesn't append the handlers twice. Nulls
    // are left out because TryGetTypedHandler calls the entries of this list unchecked. The two
    // defaults below may stay null, as it does check those.
    for (const Ref<ScriptablePurchaseHandler> &asset : handlers) {
        if (PurchaseManager::Config::Handler handler = copy(asset))
            config->purchaseHandlers.push_back(std::move(handler));
    }
    config->insufficientCurrencyHandlers = PurchaseHandlerSequence(insufficientCurrencyHandlers).Copies();
    config->defaultHardItemPurchaseHandler = copy(defaultHardItemPurchaseHandler);
    config->defaultSoftItemPurchaseHandler = copy(defaultSoftItemPurchaseHandler);
}

void PurchaseManagerInstaller::Describe(TypeDescription<PurchaseManagerInstaller> type) {
    type.Base<PurchaseCoordinatorInstaller>()
        .Fields<&PurchaseManagerInstaller::defaultHardItemPurchaseHandler,
                &PurchaseManagerInstaller::defaultSoftItemPurchaseHandler,
                &PurchaseManagerInstaller::insufficientCurrencyHandlers>();
}
DESCRIBED_TYPE(PurchaseManagerInstaller, "Tarrowby.PurchaseManagerInstaller")

// --- Missing currency ---

// Raises InsufficientFundsEvent, at which the screens open what sells the missing currency.
class DefaultFallbackStrategy final : public ScriptableFallbackStrategy {
public:
    // For a deficit of 250 coins, the event carries 250 coins, and a StorePurchaseHandler in the
    // list is chosen because its CanProvide accepts coins. Its DisplayStore does nothing and
    // doesn't call onComplete, so this purchase stops here and the listeners to the event take
    // over.
    void HandleInsufficientCurrency(const PurchaseHandlers &handlers, const RewardModels &deficit,
                                    const Action &onComplete) override {
        // An empty deficit means an unknown currency: the purchase goes on, and fails.
        if (deficit.empty())
            return onComplete();
        // Only the first shortage is dealt with. InAppPurchaseHandler reports at most one, as an
        // item has a single currency.
        const RewardModel &missing = deficit.front();
        InsufficientFundsEvent event;
        event.TargetReward = missing.Clone();
        Services::Event()->Dispatch(event);

        const auto handler =
            std::ranges::find_if(handlers, [&](const auto &each) { return each->CanProvide(missing); });
        // Lets the purchase go on so that its handler can refuse it: InAppPurchaseHandler checks
        // the funds again and calls OnComplete(false), so the context gets its answer.
        if (handler == handlers.end()) {
            Services::GetLogger<DefaultFallbackStrategy>().Error(
                "No handler found that can provide for a {0} deficit of {1}.  Store items are probably misconfigured.",
                missing.Key, missing.Quantity);
            return onComplete();
        }
        // An open store popup isn't opened a second time. In that case onComplete isn't called
        // either.
        const std::shared_ptr<PopupConfig> popup = Services::Popup()->CurrentPopupConfig();
        if (!popup || popup->type != CanvasViewType::STORE)
            (*handler)->DisplayStore(missing, onComplete);
    }

    static void Describe(TypeDescription<DefaultFallbackStrategy> type) { type.Base<ScriptableFallbackStrategy>(); }
};
DESCRIBED_TYPE(DefaultFallbackStrategy, "Tarrowby.DefaultFallbackStrategy")

}

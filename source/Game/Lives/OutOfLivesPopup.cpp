#include "Game/Lives/OutOfLivesPopup.h"

#include "Game/Adverts/IVideoAdService.h"
#include "Game/Configuration/Constants/StoreConstants.h"
#include "Game/Events/EconomyEvents.h"
#include "Game/Events/MapEvents.h"
#include "Game/Events/PurchaseEvents.h"
#include "Game/Events/StoreEvents.h"
#include "Game/Flow/IGameController.h"
#include "Game/Player/User.h"
#include "Game/Player/Wallet/WendalInventory.h"
#include "Game/Store/IPurchaseService.h"
#include "Game/Store/IStoreContext.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Store/StoreFrontEvents.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

static const Hearts &PlayersHearts() { return ServiceRef<User>()->GetComponent<WendalInventory>()->hearts; }

bool OutOfLivesPopup::Setup() {
    canPlayAd.reset();
    isAdPlaying = isRefilled = false;
    SetupPopupDisplayData();
    SecondTicker::Follow({this, &OutOfLivesPopup::OnSecond});
    handlers.Add<HeartsChangedEvent>(this, &OutOfLivesPopup::OnHeartsChanged);
    handlers.Add<PurchaseSuccessEvent>(this, &OutOfLivesPopup::OnStorePurchaseSuccess);
    return true;
}

// Listens from now on, since a tap counts even while the popup still moves in.
void OutOfLivesPopup::Display() {
    BasePopup::Display();
    shownHandlers.Add<InsufficientFundsEvent>(this, &OutOfLivesPopup::OnInsufficientFunds);
}

void OutOfLivesPopup::OnHideComplete() {
    shownHandlers.Remove();
    BasePopup::OnHideComplete();
}

// Also cancels a second tap on the play button, made while the popup was being loaded: it would open the popup again.
void OutOfLivesPopup::Close() {
    StopListening();
    Services::Event()->Dispatch<CancelRequestPreLevelPopup>();
    ServiceRef<IGameController>()->StateAnimator().SetTrigger(GameControllerState::COMPLETED);
    BasePopup::Close();
}

void OutOfLivesPopup::CloseButton() {
    CancelStoreFlow();
    Close();
}

void OutOfLivesPopup::CancelStoreFlow() const {
    if (IStoreContext *store = Config().StoreContext())
        store->SetCancelStoreFlow(true);
}

// Stops listening here, too, since the popup may be put away without a call of Close.
void OutOfLivesPopup::OnDisabled() {
    if (!Services::Event())
        return;
    StopListening();
    shownHandlers.Remove();
}

void OutOfLivesPopup::StopListening() {
    closing.Stop();
    SecondTicker::Leave({this, &OutOfLivesPopup::OnSecond});
    handlers.Remove();
}

// --- Display ---

void OutOfLivesPopup::SetupPopupDisplayData() {
    const auto texts = Services::Translation();
    titleText->SetText(texts->Translate(Config().TITLE_KEY));
    nextLifeInText->SetText(texts->Translate(Config().NEXT_LIFE_IN_KEY));
    freeText->SetText(texts->Translate(Config().WATCH_AD_KEY));
    ShowPrice();
    heartCounter->SetText(ToText(PlayersHearts().Quantity()));
    OnSecond();
    ArrangeButtons();
}

void OutOfLivesPopup::ShowPrice() {
    shownPrice = Price();
    costText->SetText(Services::Translation()->Translate(Config().REFILL_ALL_KEY, ToText(shownPrice)));
}

int32_t OutOfLivesPopup::Price() const {
    std::shared_ptr<SoftStoreItem> listed;
    const bool isListed = ServiceRef<IStoreItemProvider>()->TryGetItem(heartStoreItem->TypedData.ProductId, listed);
    return isListed ? listed->Cost : heartStoreItem->TypedData.Cost;
}

void OutOfLivesPopup::ArrangeButtons() {
    const auto append = [](SceneObject &button) {
        button.SetActive(true);
        button.GetTransform()->SetAsLastSibling();
    };
    playADButton->SetActive(false);
    refillAllCoinsButton->SetActive(false);
    for (const std::string &key : Config().oolButtonsOrder()) {
        if (key == COINS_REFILL_ALL_BUTTON__KEY) {
            append(*refillAllCoinsButton);
        } else if (key == WATCH_AD_REFILL_BUTTON_KEY && CanPlayVideoAd()) {
            append(*playADButton);
            ServiceRef<IVideoAdService>()->DispatchAdButtonShowed();
        }
    }
    if (!playADButton->IsActiveSelf())
        refillAllCoinsButton->SetActive(true);
}

void OutOfLivesPopup::OnSecond() {
    timeToNextHeart->SetText(TimeFormat::SecondsToStandardizedHumanReadable(PlayersHearts().SecondsUntilNextHeart()));
    // If there was no video, looks for one again: soon after the start, the first one is still being loaded. Doesn't
    // look while a store lies over this popup, as another video may be running there.
    if (canPlayAd != false || Services::Popup()->CurrentPopup() != this)
        return;
    canPlayAd.reset();
    if (CanPlayVideoAd())
        ArrangeButtons();
}

// --- The refill for coins ---

void OutOfLivesPopup::PurchaseLives() {
    if (isRefilled || !IsOpen() || Hiding())
        return;
    // The configuration may change the price while it is shown.
    if (Price() != shownPrice)
        return ShowPrice();
    productId = heartStoreItem->TypedData.ProductId;
    HideRewardFlow = true;
    ServiceRef<IPurchaseService>()->Purchase(*this);
}

void OutOfLivesPopup::OnComplete(bool success) {
    if (!success)
        return Close();
    isRefilled = true;
    CancelStoreFlow();
}

void OutOfLivesPopup::OnInsufficientFunds() {
    RequestStoreOpen request;
    request.Type = Store::Type::MAIN;
    request.EntryPoint = Store::StoreEntryPoints::COINS;
    request.TargetReward = std::make_shared<RewardModel>(std::string(Store::Currencies::COINS), Price());
    Services::Event()->Dispatch(request);
}

void OutOfLivesPopup::OnStorePurchaseSuccess() {
    if (PlayersHearts().IsTimeModifierActive())
        Close();
}

// --- The refill for a video, whose placement grants the hearts ---

bool OutOfLivesPopup::CanPlayVideoAd() {
    if (const ServiceRef<IVideoAdService> ads; ads && !canPlayAd) {
        ads->SetPlacement(WendalVideoAdsPlacements::OOL, true);
        canPlayAd = ads->CanPlay();
    }
    return canPlayAd.value_or(false);
}

void OutOfLivesPopup::ShowVideo() {
    if (isRefilled || std::exchange(isAdPlaying, true))
        return;
    const ServiceRef<IVideoAdService> ads;
    ads->SetPlacement(WendalVideoAdsPlacements::OOL, false);
    ads->Play(Delegate(this, &OutOfLivesPopup::AfterAd));
}

// Closes the popup if there is a heart now: one may have come by itself even if the video failed.
void OutOfLivesPopup::AfterAd(bool success) {
    isAdPlaying = false;
    if (success)
        canPlayAd.reset();
    if (success || PlayersHearts().Quantity() > 0)
        PlayHeartRewardAnimationAndClose();
}

// --- When hearts have come ---

void OutOfLivesPopup::PlayHeartRewardAnimationAndClose() {
    if (isAdPlaying || !IsOpen() || Hiding())
        return;
    isRefilled = true;
    heartAnimation->Play();
    heartCounter->SetText(ToText(PlayersHearts().Quantity()));
    closing.Stop();
    closing = StartRoutine(CloseSoon());
}

Routine OutOfLivesPopup::CloseSoon() {
    co_await WaitForSeconds(1);
    Close();
}

void OutOfLivesPopup::Describe(TypeDescription<OutOfLivesPopup> type) {
    using Self = OutOfLivesPopup;
    type.Base<BasePopup>()
        .Fields<&Self::heartStoreItem, &Self::titleText, &Self::costText, &Self::nextLifeInText, &Self::freeText,
                &Self::timeToNextHeart, &Self::heartCounter, &Self::refillAllCoinsButton, &Self::playADButton,
                &Self::heartAnimation>()
        .Methods<&Self::ShowVideo, &Self::CloseButton>();
}
DESCRIBED_TYPE(OutOfLivesPopup, "Tarrowby.OutOfLivesPopup")

}

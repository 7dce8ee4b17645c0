/*
 * Runs the event's popups for the timed bonus and for the last chance offer. Opening the bonus
 * popup activates the bonus, and its UI component then follows the second ticker until the bonus
 * ends or the popup is hidden. The last chance popup adds tokens through the gem model, for coins
 * or after an advert. Both ways share isAnswered, which is set once the player has paid, and both
 * add the tokens before they take and save the payment.
 */
#include "Game/LiveEvents/Cupcakes/ColorScramblePopups.h"

#include "Game/Adverts/IVideoAdService.h"
#include "Game/Configuration/Constants/StoreConstants.h"
#include "Game/Events/BindingEvents.h"
#include "Game/Events/EconomyEvents.h"
#include "Game/Events/StoreEvents.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/User.h"
#include "Game/UI/Controls/Countdowns.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Engine/State/ClientStore.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

using namespace Norvex;

// --- The bonus ---

void ColorScrambleBonusUIComponent::Setup(ColorScrambleGemModel *gemModel) {
    // Kept first, because OnSecond at the end of this method already reads it.
    model = gemModel;
    // The container shows only while there is a bonus, so without one the old text of `more` can
    // stay as it is.
    const auto show = [&](const Ref<SceneObject> &container, const Ref<Label> &usual, const Ref<Label> &more,
                          std::optional<int32_t> bonus) {
        usual->SetText(ToText(gemModel->DefaultTokensPerWin()));
        container->SetActive(bonus.has_value());
        if (bonus)
            more->SetText(ToText(*bonus));
    };
    show(anyWinContainer, anyWinDefaultText, anyWinBonusText, gemModel->TryGetActivatedAnyTryBonus());
    show(firstWinContainer, firstWinDefaultText, firstWinBonusText, gemModel->TryGetActivatedFirstTryBonus());
    // Follows the ticker before the first call by hand: if no bonus is active, OnSecond leaves the
    // ticker again. The call by hand fills the timer without waiting for the next tick.
    SecondTicker::Follow({this, &ColorScrambleBonusUIComponent::OnSecond});
    OnSecond();
}

void ColorScrambleBonusUIComponent::OnSecond() {
    const MultiTimedEventBonusComponent *bonuses = model ? model->TimedBonuses() : nullptr;
    const auto time = bonuses ? bonuses->TryGetActivatedBonusTimeInfo() : std::nullopt;
    if (!time)
        return Cleanup();
    // The event can end before the bonus does: with 900 seconds of bonus but 300000 ms of event
    // left, the timer shows 300 seconds.
    timer->UpdateTimerS(std::min(time->secondsLeft, model->TimeLeft() / 1000), time->durationSeconds);
}

// Can run twice for one Setup, when the bonus runs out and again when the popup is hidden.
void ColorScrambleBonusUIComponent::Cleanup() { SecondTicker::Leave({this, &ColorScrambleBonusUIComponent::OnSecond}); }

bool ColorScrambleBonusPopup::Setup() {
    // The activation stands last because it changes state: it is tried only after the base setup
    // has succeeded and the event turns out to have timed bonuses.
    if (!ColorScrambleLeadingPopup::Setup() || !GemModel()->TimedBonuses() ||
        !GemModel()->TimedBonuses()->TryActivateBonuses())
        return false;
    // Sent after the activation, so that whatever is bound to the play button icon refreshes with
    // the bonus already active.
    RefreshModelBindableObjectManagerEvent refresh;
    refresh.Location = BindableObjectLocation::PLAY_BUTTON_ICON;
    Services::Event()->Dispatch(refresh);
    // Reads the activated amounts, so it too has to follow the activation.
    bonusUI->Setup(GemModel());
    return true;
}

void ColorScrambleBonusPopup::OnHideComplete() {
    ColorScrambleLeadingPopup::OnHideComplete();
    bonusUI->Cleanup();
}

// --- The last chance ---

void ColorScrambleLastChanceTokenPopup::Initialize() {
    // Makes the buttons work again if this instance is opened once more.
    isAnswered = false;
    tokenRewardText->SetText(ToText(Config().TokenReward));
    coinCostText->SetText(ToText(Config().CoinCost));
    // Both cost labels are filled, whichever of the two layouts is chosen below.
    soloCoinCostText->SetText(ToText(Config().CoinCost));
    playOnText->SetText(Services::Translation()->Translate("play_on_video") + " <sprite name=\"coin\">");
    const ServiceRef<IVideoAdService> adverts;
    if (adverts)
        adverts->SetPlacement(WendalVideoAdsPlacements::OOPS, true);
    // The config, the service and the user must all allow an advert; otherwise the layout and the
    // text without one are shown. The placement is set before the service is asked about the user.
    const bool hasAdvert = Config().AdEnabled && adverts && adverts->IsUserEligible();
    adButtonLayout->SetActive(hasAdvert);
    noAdButtonLayout->SetActive(!hasAdvert);
    descriptionText->SetText(Services::Translation()->Translate(hasAdvert ? adDescription : noAdDescription));
}

// Adds the tokens and marks the popup as seen, or logs why it can't. Callers take the payment only
// if this returns true.
bool ColorScrambleLastChanceTokenPopup::TryAwardTokens() {
    TypedLogger &log = Services::GetLogger<ColorScrambleLastChanceTokenPopup>();
    if (Config().TokenReward < 1)
        log.Error("Token reward count of {0} is not valid", Config().TokenReward);
    else if (!GemModel())
        log.Error("Failed to get ColorScrambleGemModel");
    else {
        GemModel()->AddLastChanceTokens(Config().TokenReward);
        GemModel()->MarkLastChancePopupSeen();
    }
    // The same two conditions as above, so this is true just when the tokens were added.
    return Config().TokenReward >= 1 && GemModel();
}

void ColorScrambleLastChanceTokenPopup::OnCoinButtonClicked() {
    const int32_t cost = Config().CoinCost;
    ICurrency *coins = ServiceRef<User>()->GetComponent<Inventory>()->GetCurrency("Coins");
    // A cost below 1 counts as no offer, so that a config without a price doesn't give tokens
    // away.
    if (cost < 1 || isAnswered)
        return;
    // Leads to the store with the full cost as target, not the missing part: with 30 coins and a
    // cost of 90 it is 90. isAnswered stays false, so the player can come back and pay.
    if (coins->Quantity() < cost) {
        RequestStoreOpen request;
        request.Type = Store::Type::MAIN;
        request.EntryPoint = Store::StoreEntryPoints::COINS;
        request.TargetReward = std::make_shared<RewardModel>("Coins", cost);
        return Services::Event()->Dispatch(request);
    }
    // Tokens before coins: if they can't be added, the player pays nothing.
    if (!TryAwardTokens())
        return;
    coins->Consume(cost);
    SavePayment();
    // The coins are spent and saved by now, so an exception from the purchase event must not keep
    // the popup from finishing.
    try {
        TellPurchase();
    } catch (...) {
        CaughtExceptionLogger::Error<ColorScrambleLastChanceTokenPopup>();
    }
    Affirmative();
}

// Saves the payment at once, before the event saves the tokens that were paid for.
void ColorScrambleLastChanceTokenPopup::SavePayment() {
    // Set before the saving, so that further taps are refused from here on.
    isAnswered = true;
    ServiceRef<User>()->ApplyChanges();
    WritePlayerState();
}

void ColorScrambleLastChanceTokenPopup::TellPurchase() const {
    TBGameItemBuyEvent event;
    event.Currency = "Coins";
    event.Amount = Config().CoinCost;
    event.ItemID = "rainbow_pots";
    event.ItemQuantity = Config().TokenReward;
    event.Source = std::string(ColorScrambleGemModel::EVENT_NAME);
    event.PlacementID = "oopsie_daisies";
    event.IsImmediate = true;
    // The stage index counts from 0: index 2 of 10 stages is reported as "3/10".
    if (const ColorScrambleGemModel *colors = GemModel())
        event.Data = {{"puzzle", Format("{0}/{1}", colors->CurrentStageIndex() + 1, colors->StageCount())}};
    Services::Event()->Dispatch(event);
}

void ColorScrambleLastChanceTokenPopup::OnAdButtonClicked() {
    const ServiceRef<IVideoAdService> adverts;
    if (isAnswered || !adverts)
        return;
    adverts->SetPlacement(WendalVideoAdsPlacements::OOPS, true);
    // The answer comes later, when the player may have paid with coins already, so isAnswered is
    // checked again. The advert's reward is taken only once the tokens were added.
    adverts->Play({this, [this](bool success) {
                       if (!success || isAnswered || !TryAwardTokens())
                           return;
                       ServiceRef<IVideoAdService>()->TakeRewards(WendalVideoAdsPlacements::OOPS);
                       SavePayment();
                       Affirmative();
                   }});
}

void ColorScrambleStartPopup::Describe(TypeDescription<ColorScrambleStartPopup> type) {
    type.Base<ColorScrambleLeadingPopup>();
}
void ColorScrambleInfoPopup::Describe(TypeDescription<ColorScrambleInfoPopup> type) { type.Base<ColorScramblePopup>(); }
// model is left out, as Setup provides it.
void ColorScrambleBonusUIComponent::Describe(TypeDescription<ColorScrambleBonusUIComponent> type) {
    using Self = ColorScrambleBonusUIComponent;
    type.Base<Component>()
        .Fields<&Self::anyWinContainer, &Self::anyWinDefaultText, &Self::anyWinBonusText, &Self::firstWinContainer,
                &Self::firstWinDefaultText, &Self::firstWinBonusText, &Self::timer>();
}
void ColorScrambleBonusPopup::Describe(TypeDescription<ColorScrambleBonusPopup> type) {
    type.Base<ColorScrambleLeadingPopup>().Fields<&ColorScrambleBonusPopup::bonusUI>();
}
// isAnswered is left out, being state of one opening. No code here calls the two click handlers;
// this description exposes them.
void ColorScrambleLastChanceTokenPopup::Describe(TypeDescription<ColorScrambleLastChanceTokenPopup> type) {
    using Self = ColorScrambleLastChanceTokenPopup;
    type.Base<ColorScramblePopup>()
        .Fields<&Self::tokenRewardText, &Self::coinCostText, &Self::soloCoinCostText, &Self::adButtonLayout,
                &Self::noAdButtonLayout, &Self::playOnText, &Self::descriptionText, &Self::adDescription,
                &Self::noAdDescription>()
        .Methods<&Self::OnCoinButtonClicked, &Self::OnAdButtonClicked>();
}
DESCRIBED_TYPE(ColorScrambleStartPopup, "Tarrowby.ColorScrambleStartPopup")
DESCRIBED_TYPE(ColorScrambleInfoPopup, "Tarrowby.ColorScrambleInfoPopup")
DESCRIBED_TYPE(ColorScrambleBonusUIComponent, "Tarrowby.ColorScrambleBonusUIComponent")
DESCRIBED_TYPE(ColorScrambleBonusPopup, "Tarrowby.ColorScrambleBonusPopup")
DESCRIBED_TYPE(ColorScrambleLastChanceTokenPopup, "Tarrowby.ColorScrambleLastChanceTokenPopup")

}

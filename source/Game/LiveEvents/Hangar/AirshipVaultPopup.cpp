/*
 * Offers the vault's airship for coins. BindComponents fills the popup from the helper, remembers
 * the key and the price it shows, and closes the popup when the helper says that the sale is over.
 * HandleBuyClicked checks the sale and the price again, and then either buys or sends the player
 * to the store for coins. Coming back from the store opens the popup anew from the same config.
 */
#include "Game/Airships/AirshipPopup.h"
#include "Game/Analytics/IPopUpDataSource.h"
#include "Game/Configuration/Constants/Currencies.h"
#include "Game/Configuration/Constants/StoreConstants.h"
#include "Game/EventKit/Popups/EventPopupConfig.h"
#include "Game/Events/StoreEvents.h"
#include "Game/LiveEvents/Hangar/AirshipVaultHelper.h"
#include "Game/Player/ICurrency.h"
#include "Game/Player/User.h"
#include "Game/Player/Wallet/WendalInventory.h"

#include "Engine/Rewards/RewardModel.h"
#include "Engine/Services/EventService.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/EndedText.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/AddOnce.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"

namespace Tarrowby {

using namespace Norvex;

using AirshipVaultPopupConfig = PlainEventPopupConfig<CanvasViewType::AIRSHIP_VAULT>;

// Sells the airship of the vault for coins.
class AirshipVaultPopup final : public AirshipPopup<BasePopup<AirshipVaultPopupConfig>>, public IPopUpDataSource {
    using Self = AirshipVaultPopup;

public:
    void BindComponents() override;
    void OnShowComplete() override {
        AirshipPopup::OnShowComplete();
        // Counts the showing only once it is complete. AirshipVaultPopupSequencerValidator
        // compares this count with the limit.
        Vault().IncrementShown();
    }

    void HandleBuyClicked();

    std::string GetPopupCd(std::string_view) const override {
        // Prefers the key from BindComponents, so the name stays the same even if the vault has
        // lost its sale or moved on to another one. Before that the vault's current key is used.
        return "AirshipVaultPopup_" + (popupAirshipKey.empty() ? Vault().AirshipKey() : popupAirshipKey);
    }

    static void Describe(TypeDescription<Self> type);

protected:
    bool Setup() override {
        if (!BasePopup::Setup())
            return false;
        // Fills in the time at once, so the popup doesn't open with an empty timer.
        UpdateQuestTimer();
        return true;
    }
    void UpdateQuestTimer() override {
        const int64_t seconds = Vault().TimeLeft();
        timerText->SetText(TimeFormat::HasEnded(seconds * 1000)
                               ? ToUpper(EndedText("Badge_end"))
                               : TimeFormat::SecondsToStandardizedHumanReadable(seconds));
    }

private:
    // The popup needs the concrete class for methods that the interface lacks, such as
    // IncrementShown and GetShowNewLabel. The cast to a reference throws std::bad_cast if another
    // class provides the service.
    static AirshipVaultHelper &Vault() {
        return dynamic_cast<AirshipVaultHelper &>(*ServiceRef<IAirshipVaultHelper>());
    }
    void ShowPrice();

    Ref<Label> descriptionText, buttonText;
    Ref<SceneObject> saleTagObj, newLabelObj;
    std::string popupAirshipKey;
    int32_t shownPrice = 0;
};

void AirshipVaultPopup::BindComponents() {
    BasePopup::BindComponents();
    AirshipVaultHelper &vault = Vault();
    const auto texts = Services::Translation();
    // The key is copied, because the vault's own key becomes empty when its event goes away.
    popupAirshipKey = vault.AirshipKey();
    ShowAirship(popupAirshipKey);
    ShowPrice();
    descriptionText->SetText(texts->Translate("airship_sale_body", ToUpper(texts->Translate(popupAirshipKey))));
    newLabelObj->SetActive(vault.GetShowNewLabel());
    // This also closes the popup after a successful purchase, because the helper raises the same
    // signal then.
    AddOnce(vault.AirshipVaultEnded, {this, &AirshipVaultPopup::Close});
}

void AirshipVaultPopup::ShowPrice() {
    const AirshipVaultHelper &vault = Vault();
    const auto texts = Services::Translation();
    // Remembers the price on the button, for HandleBuyClicked to compare. Each change of the
    // displayed price must go through here, or the next click would only refresh it.
    shownPrice = vault.GetFinalCostInCoins();
    // A price below 1 shows its own text instead of "buy" with an amount.
    buttonText->SetText(shownPrice < 1 ? texts->Translate("exclusive_ad_booster_button")
                                       : texts->Translate("buy") + " <sprite name=\"coin\"> " + ToText(shownPrice));
    // The tag shows the price before the discount. With 1000 coins and 600 discounted, the button
    // says 600 and the tag 1000.
    saleTagObj->SetActive(vault.ContainsDiscountedCoins());
    if (Label *tag = saleTagObj->GetComponentInChildren<Label>(true))
        tag->SetText(texts->Translate("airship_sale_before", vault.GetCostInCoins()));
}

void AirshipVaultPopup::HandleBuyClicked() {
    // The sale may have ended while the player was in the store.
    if (!Vault().IsAirshipAvailable())
        return Close();
    // If the button shows 500 and the price is now 400, this click only updates the button. The
    // next click finds both equal and goes on.
    const int32_t cost = Vault().GetFinalCostInCoins();
    // If the configuration has changed the price meanwhile, the player sees the new one first.
    if (cost != shownPrice)
        return ShowPrice();
    // A missing currency is handled like too few coins and leads to the store.
    const ICurrency *coins = ServiceRef<User>()->GetComponent<Inventory>()->GetCurrency(Store::Currencies::COINS);
    if (coins && coins->Quantity() >= cost)
        return Vault().Purchase({});
    // Leads to the store for more coins, and then back here.
    Services::Event()->OnNextDispatch<PopupClosedEvent>(Action([cost, config = AbstractPopup::Config()] {
        // Runs after the popup has closed, so the price and the config are captured as copies
        // instead of being read from the popup.
        RequestStoreOpen request;
        request.Type = Store::Type::MAIN;
        // Asks for the full price, not for the difference: with 300 coins and a price of 1000 the
        // target is 1000.
        request.TargetReward = std::make_shared<RewardModel>(std::string(Store::Currencies::COINS), cost);
        request.CompleteActions = {[config] { Services::Popup()->SetNextPopup(config); }};
        Services::Event()->Dispatch(request);
    }));
    // Comes after the handler is registered, so that the handler can't miss the event of this
    // popup's closing.
    Close();
}

void AirshipVaultPopup::Describe(TypeDescription<Self> type) {
    type.Base<AirshipPopup>()
        .Fields<&Self::descriptionText, &Self::buttonText, &Self::saleTagObj, &Self::newLabelObj>()
        .Methods<&Self::HandleBuyClicked>();
}
DESCRIBED_TYPE(AirshipVaultPopup, "Tarrowby.AirshipVaultPopup")

}

#pragma once

#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/Store/IPurchaseContext.h"
#include "Game/UI/BasePopup.h"
#include "Game/UI/OutOfLivesPopupConfig.h"

#include "Engine/Services/BusHandlers.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// Counts down to the next heart, and offers a refill for coins or a video. It closes by itself a second after a heart
// has come, and tells the game's flow "Completed" however it closes.
class OutOfLivesPopup final : public BasePopup<OutOfLivesPopupConfig>, public IWendalPurchaseContextWithItem {
public:
    // The names of the buttons in the configuration's "oolButtonsOrder".
    static constexpr std::string_view COINS_REFILL_ALL_BUTTON__KEY = "coinsRefillAll";
    static constexpr std::string_view WATCH_AD_REFILL_BUTTON_KEY = "watchAdRefill";

    void Display() override;
    void OnHideComplete() override;
    // Buys the refill. The popup closes when the hearts come.
    void Affirmative() override { PurchaseLives(); }
    void Close() override;
    void ShowVideo();
    // Closes the popup, and also spares the player the store that would follow.
    void CloseButton();
    void CancelStoreFlow() const;

    std::string ProductId() const override { return productId; }
    void OnComplete(bool success) override;
    std::string PlacementID() const override { return "out_of_lives_popup"; }
    std::optional<std::string> Id() const override { return {}; }
    std::optional<std::string> DisplayName() const override { return titleText->Text(); }

    static void Describe(TypeDescription<OutOfLivesPopup> type);

protected:
    bool Setup() override;
    void OnDisabled() override;

private:
    void SetupPopupDisplayData();
    void ArrangeButtons();
    int32_t Price() const;
    void ShowPrice();
    bool CanPlayVideoAd();
    void StopListening();

    void PurchaseLives();
    void AfterAd(bool success);
    void OnSecond();
    void OnHeartsChanged() { PlayHeartRewardAnimationAndClose(); }
    void OnInsufficientFunds();
    void OnStorePurchaseSuccess();
    void PlayHeartRewardAnimationAndClose();
    Routine CloseSoon();

    // The refill that is sold. Its own price counts only if the catalogue has none.
    Ref<ScriptableSoftStoreItem> heartStoreItem;
    Ref<Label> titleText;
    Ref<Label> costText;
    Ref<Label> nextLifeInText;
    Ref<Label> freeText;
    Ref<Label> timeToNextHeart;
    Ref<Label> heartCounter;
    Ref<SceneObject> refillAllCoinsButton;
    Ref<SceneObject> playADButton;
    Ref<ClipPlayer> heartAnimation;

    std::string productId;
    int32_t shownPrice = 0;
    // Whether a video can be played. As long as the answer is no, it is checked again every second.
    std::optional<bool> canPlayAd;
    bool isAdPlaying = false;
    // True once hearts have come: then nothing more is sold.
    bool isRefilled = false;
    Routine closing;
    Norvex::BusHandlers handlers, shownHandlers;
};

}

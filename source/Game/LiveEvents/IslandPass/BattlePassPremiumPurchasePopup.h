/*
 * Declares the popup that sells the paid track and reports itself to analytics. Its config type
 * fixes the canvas view, Setup fills the parts held in its fields, and a purchase runs from
 * PurchasePremium to OnPurchaseComplete, with Close held back in between.
 */
#pragma once

#include "Game/Analytics/IPopUpDataSource.h"
#include "Game/EventKit/Popups/EventPopup.h"
#include "Game/LiveEvents/IslandPass/BattlePassPopupConfigs.h"
#include "Game/UI/Sprites/ImageExtensions.h"

namespace Hostside {
class Label;
}

namespace Tarrowby {

class AirshipChasePlayerAirshipSpriteTable;
class BattlePassMainQuestModel;

// Sells the paid track of the pass.
class BattlePassPremiumPurchasePopup final : public BaseEventPopup<BattlePassPremiumPurchasePopupConfig>,
                                             public IPopUpDataSource {
public:
    static constexpr std::string_view PURCHASE_BUTTON_TEXT_KEY = "buy_$";
    static constexpr std::string_view UP_TO_X_TIMES_VALUE_KEY = "pastrypass_value";

    // Ignored while an earlier purchase is still open or if there is no model.
    void PurchasePremium();
    // Does nothing while the store has yet to answer.
    void Close() override;
    void OnHideComplete() override;

    std::string GetPopupCd(std::string_view key) const override;
    Value GetStoreItems() const override;

    static void Describe(TypeDescription<BattlePassPremiumPurchasePopup> type);

protected:
    // Gives false if the event isn't this pass or has no quest config.
    bool Setup() override;

private:
    void SetupPremiumInfo();
    // Shows up to three airships among the rewards.
    void SetupAirship();
    void LoadAirshipSprites(const std::vector<std::string> &airshipIds,
                            std::initializer_list<WeakReferenceImage *> images);
    // Runs once in Setup and then on each tick until the popup is hidden.
    void OnSecond();
    void OnPurchaseComplete(bool success);

    Ref<Label> buyButtonText, infoTimerText_premium, upToXTimesText;
    // For one, two or three airships among the rewards.
    Ref<SceneObject> singleAirshipContainer, doubleAirshipContainer, tripleAirshipContainer;
    WeakReferenceImage singleAirshipImage;
    WeakReferenceImage doubleAirshipImage1, doubleAirshipImage2;
    WeakReferenceImage tripleAirshipImage1, tripleAirshipImage2, tripleAirshipImage3;
    Ref<AirshipChasePlayerAirshipSpriteTable> airshipSpriteTable;
    Ref<SceneObject> airshipOverlay;

    Ref<BattlePassMainQuestModel> battlePassModel;
    // True from the call to the store until its answer.
    bool premiumPurchaseInProgress = false;
};

}

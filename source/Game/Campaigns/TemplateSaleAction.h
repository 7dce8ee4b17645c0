#pragma once

#include "Game/Campaigns/IStorefrontCampaigns.h"

#include "Engine/UI/Screens/PopupWatch.h"
#include "GameServices/crm/v3/actions/BundleActions.h"

namespace Tarrowby {

class HardStoreItem;

// A campaign's sale in a popup of the game's own. Its data has besides "sku" and "bundle":
//
//     "purchaseLimit": 2,
//     "popup": { "template": "brokenGlass", "title": ..., "subtext": ..., "badgeText": "30", "character": ...,
//                "backgroundImg": ..., "badgeColor": ..., "bannerColor": ..., "borderColor": ..., "backgroundColor":
//                ..., "highlightReward": "Coins" },
//     "mapBadge": { "character": ..., "backgroundColor": ... },
//     "store": { "type": "StoreTemplateSale", "backgroundImage": ..., "data": { "title": ... } }
//
// It can be bought until its limit or its end, also after a payment that was cancelled. The player's state counts the
// purchases.
class TemplateSaleAction final : public gs::crm::v3::actions::SaleAction, public ITemplateSaleAction {
public:
    static constexpr std::string_view TYPE = "templateSale";

    gs::crm::v3::actions::ActionType ActionType() const override {
        return gs::crm::v3::actions::ActionType::TemplateSale;
    }
    const std::string &ActionId() const override { return SaleAction::ActionId(); }

    // Keys of translations; the badge's may also be a percentage.
    std::string PopupTitle() const { return PopupText("title"); }
    std::string PopupSubtext() const { return PopupText("subtext"); }
    std::string PopupBadgeText() const override { return PopupText("badgeText"); }
    // Keys of sprites.
    std::string PopupCharacter() const { return PopupText("character"); }
    std::string PopupBackgroundImg() const { return PopupText("backgroundImg"); }
    std::string StoreProductLayoutBackgroundImage() const override { return Text("store", "backgroundImage"); }
    std::string MapBadgeCharacter() const { return Text("mapBadge", "character", "crm_badge_character_generic"); }
    // Hexadecimal colours.
    std::string PopupBadgeColor() const { return PopupText("badgeColor"); }
    std::string PopupBannerColor() const override { return PopupText("bannerColor"); }
    std::string PopupBorderColor() const { return PopupText("borderColor"); }
    std::string PopupBackgroundColor() const { return PopupText("backgroundColor"); }
    std::string MapBadgeBackgroundColor() const { return Text("mapBadge", "backgroundColor", "#ffffff"); }
    // The key of the reward that the popup highlights, such as "Coins".
    std::string HighlightReward() const { return PopupText("highlightReward"); }
    std::string StorekitSku() const;

    int32_t GetPurchaseCountLimit() const override;
    int32_t GetPurchaseCountRemaining() const override;
    int64_t GetTimeRemaining() const override;
    bool HasEnded() const;
    // The store item of this sale, with the sale's own rewards.
    bool TryGetTemplateSaleHardStoreItem(std::shared_ptr<HardStoreItem> &item) const;
    std::shared_ptr<const TemplateSaleStoreProductLayout> StoreProductLayout() const override;

    // Starts the sale if it is ready, which opens its popup, too. Otherwise only opens the popup, unless another one is
    // open.
    void Show() override;
    // The ids of the buttons are for analytics.
    void OnPurchaseButtonClicked(const std::string &buttonId) override;
    void OnCancelledButtonClicked(const std::string &buttonId);
    // Sets the callback with which the game goes on after the popup. It is called once.
    void SetTriggerFlowComplete(Action whenComplete);
    void FireOnTriggerFlowComplete() { std::exchange(triggerFlowComplete, {})(); }

    static std::string ProductIdOf(const std::string &actionId) { return "templateSale_" + actionId; }
    // Adds one to the sale's purchases in the player's state. Static, since a payment may be completed after a restart,
    // when the sale no longer exists.
    static void CountPurchase(const std::string &actionId);
    void Complete() override;
    bool HasDisplay() const override { return true; }
    // Does nothing: the popup stays until the player closes it or has paid.
    void Dispose() override {}

    static void Describe(TypeDescription<TemplateSaleAction> type);

protected:
    void Display() override;
    void CloseDisplay() override;
    void CompleteAction(gs::crm::v3::tracking::TrackingEvent &trackingEvent) override;

private:
    std::string Text(std::string_view part, std::string_view key, std::string_view otherwise = {}) const;
    std::string PopupText(std::string_view key) const { return Text("popup", key); }
    std::string ProductId() const { return ProductIdOf(ActionId()); }

    // Watches whether the popup opens: if other popups prevent that, the game has to go on.
    Norvex::PopupWatch popupWatch;
    Action triggerFlowComplete;
};

}

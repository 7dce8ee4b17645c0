#pragma once

#include "Game/EventKit/Gem/AbstractGemModel.h"
#include "Game/LiveEvents/TwoOffers/DualOffersThemes.h"

#include "Engine/LiveEvents/ILowTimeProvider.h"

namespace Tarrowby {

struct UnawaitedItemGranted;

struct DualOffersGemConstants {
    // Keys of the event's settings.
    static constexpr std::string_view MAX_COIN_TO_DISPLAY = "maxCoinToDisplay";
    static constexpr std::string_view MAX_POPUP_COOLDOWN_MS = "maxPopupCoolDownMs";
    static constexpr std::string_view OFFER_LEFT = "offer_left";
    static constexpr std::string_view OFFER_RIGHT = "offer_right";
    static constexpr std::string_view THEME_KEY = "theme_key";
    static constexpr std::string_view REWARDS = "rewards";
    static constexpr std::string_view SKU = "sku";
    static constexpr std::string_view VALUE_TIMES = "value_times";
    static constexpr std::string_view ARE_YOU_SURE_ON = "are_you_sure_on";
    // Keys of texts.
    static constexpr std::string_view DUAL_OFFERS_TITLE = "dualoffers_title";
    static constexpr std::string_view X_VALUE_KEY = "store_badge_percent_off_size_formatted";

    static constexpr std::string_view DUAL_OFFERS_ANALYTICS_PREFIX = "dualoffers_";
};

// The settings of the sale. Reading them throws if a setting without a default value is missing.
struct DualOffersGemCustomData {
    struct Offer {
        Offer() = default;
        explicit Offer(const Dictionary &data);

        // What the offer brings, in place of the product's own rewards.
        Norvex::RewardModels rewards;
        std::string Sku;
        // The worth of the offer, as a multiple of its price.
        float ValueTimes = 0;
    };

    DualOffersGemCustomData() = default;
    explicit DualOffersGemCustomData(const Dictionary &data);

    // The sale is for players who have no more coins than this.
    int32_t MaxCoinToDisplay = 0;
    // The least time between two automatic showings of the popup, in milliseconds.
    int64_t MaxPopupCoolDownMS = 1'200'000;
    Offer offerLeft, offerRight;
    std::string themeKey;
    // Whether the player is asked before a purchase.
    bool areYouSureOn = false;
};

// "One or the other?": a sale of two offers side by side. Buying one of them ends the sale.
class DualOffersGemModel final : public AbstractGemModel, public Norvex::ILowTimeProvider {
public:
    // A sale without any time left is completed at once.
    void Initialize(UserEvent userEvent) override;
    FeaturedEventType IsFeatured() const override { return FeaturedEventType::Badge; }
    bool IsOnLowTime() const override { return ILowTimeProvider::IsOnLowTime(TimeLeft(), Duration()); }

    static int64_t TimeCachedNowInMS();
    // When the sale's popup was last shown, in milliseconds; 0 if it wasn't since the app started.
    int64_t LastShownTimeStamp() const { return lastShownTimeStamp; }
    void SetLastDualOffersPopupTimeStamp() { lastShownTimeStamp = TimeCachedNowInMS(); }
    bool DualOffersPopupCoolDownOver() const;

    // The theme in the settings, until testers choose another.
    const std::string &CurrentThemeKey() const;
    void SetCurrentThemeKey(std::string key) { currentThemeKey = std::move(key); }
    // Null for a key without a theme.
    ScriptableDualOffersTheme *CurrentTheme() const { return GetOffersTheme(CurrentThemeKey()); }
    ScriptableDualOffersTheme *GetOffersTheme(std::string_view key) const;
    // Nullopt if the model has no DualOffersThemeInstaller.
    std::optional<std::vector<std::string>> GetAvailableThemeKeys() const;

    void TerminateEvent();
    // Must be called when an offer has been bought. The other offer then ends at once, whatever the servers answer.
    void SetStateToComplete();

    static void Describe(TypeDescription<DualOffersGemModel> type);

protected:
    void InitializeComponents() override;

private:
    void OnUnawaitedItemGranted(UnawaitedItemGranted &event);

    bool initializedComponents = false;
    mutable std::optional<std::string> currentThemeKey;
    int64_t lastShownTimeStamp = 0;
};

}

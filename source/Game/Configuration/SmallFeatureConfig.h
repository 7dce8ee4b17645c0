#pragma once

#include "Engine/Rewards/RewardModel.h"
#include "Engine/Services/Configuration/ConfigRoot.h"
#include "Engine/Services/Configuration/IFacebookConfig.h"

namespace Tarrowby {

// Small settings of many features, the hearts among them. A record is null until the configuration has it.
class SmallFeatureConfig final : public Norvex::AbstractConfigRoot, public Norvex::IFacebookLoginConfig {
public:
    struct Urls {
        std::string support;
        std::string deleteAppleAccount;

        void FromObject(const Value &value);
    };

    // The request to update the app, and the rewards for it.
    struct IncentivizedUpdate {
        // An app that is older than `required` must be updated. If it is only older than `optional`, the player may
        // decline.
        struct Version {
            std::string required;
            std::string optional;
            std::string url;

            void FromObject(const Value &value);
        };

        Norvex::RewardModels rewards;
        std::optional<Version> android, amazon, ios, flexion;
        bool isUpdateRewardEnabled = false;

        void FromObject(const Value &value);
    };

    struct CooldownConstants {
        // The pause between two messages to one friend, in milliseconds.
        int64_t sendMessages = 0;
        // The pause in days before the player is asked again to link a sign-in. It is multiplied after each request.
        int32_t signInPopupDays = 0;
        int32_t signInPopupCooldownMultiplier = 1;
        int32_t signInPopupMaxSurfaceCount = 0;
        // Whether the map waits for the badges' own animation times, instead of 1.7 seconds.
        bool useDynamicMapBadgeTimeout = false;

        void FromObject(const Value &value);
    };

    struct Logging {
        Norvex::ConfigMap<int32_t> loggers;

        void FromObject(const Value &value);
    };

    // Unlimited lives that come on top of a purchase for money.
    struct FreeUnlimitedLivesOnPurchase {
        bool enabled = false;
        int32_t amount = 0;
        // In seconds.
        int32_t cooldown = 0;
        // In US dollars.
        float minPrice = 0;

        void FromObject(const Value &value);
    };

    struct HeartConfig {
        // The seconds in which one heart comes back.
        int32_t heartCooldown = 0;
        // The most hearts that a player can have; below 1 there is no limit.
        int32_t maxHearts = 0;
        // Up to this number, hearts come back by themselves.
        int32_t maxRegen = 0;
        bool canPurchasePastSoftCap = false;
        bool consumeHeartOnEnterLevel = false;

        void FromObject(const Value &value);
    };

    // What the store scrolls to, by where it was opened from.
    struct StoreUtilConfig {
        Norvex::ConfigMap<std::string> entryPointToProductType;

        void FromObject(const Value &value);
    };

    // The progress bar changes its colour from a certain percentage of a level's goals on.
    struct TopHudProgressBarConfig {
        bool enabled = false;
        int32_t colorSwapThresholdPercent = 66;

        void FromObject(const Value &value);
    };

    std::optional<Urls> urls;
    std::optional<IncentivizedUpdate> incentivizedUpdate;
    std::optional<CooldownConstants> cooldownConstants;
    std::optional<Logging> logging;
    std::optional<FreeUnlimitedLivesOnPurchase> freeUnlimitedLivesOnPurchase;
    std::optional<HeartConfig> heartConfig;
    StoreUtilConfig storeUtilConfig;
    TopHudProgressBarConfig levelTopHudProgressBarConfig;

    // Whether these sign-ins are offered at all.
    bool facebookConnectEnabled = false;
    bool googleSignInEnabled = false;
    bool fbAutoLoginOnOAuthException = false;
    // The level that unlocks timed rewards. Ignored if it isn't above 0.
    int32_t timedRewardUnlockLevelOverride = 0;
    bool disableUnlimitedRewardBadge = false;
    bool disableWelcomeScreen = false;
    bool disablePreLevelGoodLuckBanner = false;
    // Whether unlimited boosters come onto the board without their animation.
    bool disableHourGlassAnimation = false;
    // Whether the store points to the terms of service.
    bool purchaseDisclaimerText = false;
    // Multiplies what it takes to charge a pet.
    float petChargeScale = 1;
    std::string alternateIcon;
    // Layouts of a level's screen that are being tried out.
    bool levelTopHudABTest = false;
    bool levelCanvasABTest = false;

    bool RenewsExpiredLogin() const override { return fbAutoLoginOnOAuthException; }

    void FromObject(const Value &value) override;
    void Check() const override;
    static void Describe(TypeDescription<SmallFeatureConfig> type);
};

}

/*
 * Reads the settings of the offer and rejects tiers that give no moves. FromObject fills the
 * fields key by key, and ReadAttemptOffers turns the list of bonus rewards into a map by attempt
 * number. Check then goes through the tiers with BringsMoves, so it says something useful only
 * after FromObject has run.
 */
#include "Game/OutOfMoves/DesperateBuyConfig.h"

#include "Game/Player/Boosters.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"
#include "Engine/Services/Configuration/FromItsText.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using namespace Norvex;

// A value that isn't a dictionary changes nothing, so the settings read before stay in force.
void DesperateBuyConfig::FromObject(const Value &value) {
    if (!value.IsDictionary())
        return;
    // A fresh object supplies the initial values from the header, so the defaults passed below are
    // written down in one place only.
    const DesperateBuyConfig defaults;
    // ReadAttemptOffers never replaces an entry. Without this, offers from an earlier read would
    // win over the new ones and be logged as duplicates.
    AttemptOffersDict.clear();
    ConfigReader(value)
        .ReadAnew("Tiers", Tiers)
        .ReadWith("attemptOffers", [&](const Value &offers) { ReadAttemptOffers(offers); })
        .ReadWith("SaleThreshold", FromItsText(SaleThreshold))
        .ReadWith("MinRemainingPercent", FromItsText(MinRemainingPercent))
        .Read("canBundleAppearInDBScreen", canBundleAppearInDBScreen)
        .Read("canBundleAppearInLCScreen", canBundleAppearInLCScreen)
        .Read("canAdsBlockBundles", canAdsBlockBundles)
        .Read("canShowStandardButtonWithAds", canShowStandardButtonWithAds)
        .Read("MovesInBundleIntegration", MovesInBundleIntegration)
        .Read("useShortDBAddSequence", useShortDBAddSequence)
        .Read("useShortDBDelayXButton", useShortDBDelayXButton)
        .ReadWith("shortDBXButtonDelayTime", FromItsText(shortDBXButtonDelayTime))
        .Read("useShortDBAddVfx2", useShortDBAddVfx2)
        .Read("optionalAdIncrementsIgnores", optionalAdIncrementsIgnores)
        .Read("bundleIncrementsIgnores", bundleIncrementsIgnores)
        .ReadDefaulted("useAltXAndPreviewButtonLayout", useAltXAndPreviewButtonLayout,
                       defaults.useAltXAndPreviewButtonLayout)
        .ReadDefaulted("centerDBAreaDelaySeconds", centerDBAreaDelaySeconds, defaults.centerDBAreaDelaySeconds)
        .ReadDefaulted("topDBAreaDelaySeconds", topDBAreaDelaySeconds, defaults.topDBAreaDelaySeconds)
        .ReadDefaulted("bottomDBAreaDelaySeconds", bottomDBAreaDelaySeconds, defaults.bottomDBAreaDelaySeconds)
        .ReadInPlace("lossAversion", LossAversionConfig);
}

void DesperateBuyConfig::ReadAttemptOffers(const Value &offers) {
    // The name of an entry isn't used; the key in the map is its attemptNumber. An entry without a
    // number or a reward is skipped without a message.
    for (const auto &[name, entry] : ConfigReader::To<ConfigMap<Value>>(offers)) {
        const ConfigReader offer(entry);
        const Value *number = offer.Find("attemptNumber"), *reward = offer.Find("reward");
        if (!number || !reward)
            continue;
        const auto attempt = ConfigReader::To<int32_t>(*number);
        // emplace leaves an existing key alone. If two entries both have attemptNumber 3, the one
        // visited first stays and the other is only logged.
        if (AttemptOffersDict.emplace(attempt, ConfigReader::To<RewardModel>(*reward)).second)
            continue;
        Services::GetLogger<DesperateBuyConfig>().Error(
            "DesperateBuyConfig: Attempt number {0} already exists in dictionary", attempt);
    }
}

// One reward with moves is enough, whatever the others are. A tier with no rewards, or with a
// quantity of 0 moves, fails.
bool DesperateBuyConfig::BringsMoves(const SoftStoreItem &tier) {
    return std::ranges::any_of(tier.Rewards, [](const RewardModel &reward) {
        return Boosters::IsKeepPlayingBooster(reward) && reward.Quantity > 0;
    });
}

// Stops at the first bad tier and names its key, as in "Tiers.2". An empty Tiers passes.
void DesperateBuyConfig::Check() const {
    for (const auto &[name, tier] : Tiers)
        if (!BringsMoves(tier))
            throw FormatError(Format("Tiers.{0} brings no moves, so nobody could play on", name));
}

void DesperateBuyConfig::Describe(TypeDescription<DesperateBuyConfig> type) {
    type.Mark(ConfigRootAttribute{"desperateBuy"});
}
DESCRIBED_TYPE(DesperateBuyConfig, "Tarrowby.DesperateBuyConfig")
DESCRIBED_TYPE(ConfigRootHandler<DesperateBuyConfig>, "Tarrowby.DesperateBuyConfigHandler")

}

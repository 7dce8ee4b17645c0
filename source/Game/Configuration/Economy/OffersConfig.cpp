/*
 * Reads the offers and starter packs from the configuration and answers whether an offer is well
 * defined and within its time. OffersConfig reads both groups through the FromObject methods of
 * their types, and then raises OffersConfigUpdated.
 */
#include "Game/Configuration/Economy/OffersConfig.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"
#include "Engine/Utilities/DateTimeUtil.h"

namespace Tarrowby {

using namespace Norvex;

// The end is exclusive: with startTime 1000 and duration 60 it is true from 1000 to 1059. With a
// duration of 0 it is never true, so ask HasTimeRequirements first to tell an offer without a time
// limit from one that has ended.
bool OfferRequirements::HasTimeRemaining() const {
    const int64_t now = DateTimeUtil::GetUnixTime();
    return now >= startTime && now < startTime + duration;
}

// Checks the definition alone. Time, level, coins and purchases are not looked at.
bool OfferRequirements::IsValid() const {
    return enabled && offerType != OfferType::NONE && !surfacingLocations.empty() && offersProductLayout.IsValid();
}

void OfferRequirements::FromObject(const Value &value) {
    ConfigReader(value)
        .Read("enabled", enabled)
        .Read("minimumLevel", minimumLevel)
        .Read("maxCoins", maxCoins)
        .Read("startTime", startTime)
        .Read("duration", duration)
        .Read("shownOfferDelay", shownOfferDelay)
        .Read("purchaseCooldown", purchaseCooldown)
        .Read("maxPurchaseCount", maxPurchaseCount)
        .Read("priority", priority)
        .Read("offerType", offerType, As::ExactName)
        .Read("pivotDollarsAmount1", pivotDollarsAmount1)
        .Read("pivotDollarsAmount2", pivotDollarsAmount2)
        .ReadWith("surfacingLocations",
                  [&](const Value &places) {
                      // A value of the wrong kind is skipped, here and for the layout below. An
                      // offer left without locations then fails IsValid.
                      if (places.IsList())
                          ConfigReader::Into(places, surfacingLocations, As::ConvertedText);
                  })
        .ReadWith("offersProductLayout",
                  [&](const Value &layout) {
                      if (layout.IsDictionary())
                          ConfigReader::Into(layout, offersProductLayout);
                  })
        .Read("customData", customData);
}

void StarterPackContainer::FromObject(const Value &value) {
    ConfigReader(value)
        .Read("requirementsList", requirementsList)
        .Read("postGamePopupSurfacingDelay", postGamePopupSurfacingDelay)
        .Read("desperateBuySurfacingDelay", desperateBuySurfacingDelay)
        .Read("ignorePurchased", ignorePurchased);
}

void OffersConfig::FromObject(const Value &value) {
    if (!value.IsDictionary())
        return;
    ConfigReader(value)
        .Read("offerRequirements", OfferRequirementsMap)
        .Read("starterPackRequirements", StarterPackContainer);
    // Raised after both groups are read, so listeners see them in step. Pointers from
    // TryGetOfferRequirements must be fetched again by then. A value that isn't a dictionary
    // raises nothing.
    OffersConfigUpdated.Raise();
}

void OffersConfig::Describe(TypeDescription<OffersConfig> type) { type.Mark(ConfigRootAttribute{"offers"}); }
DESCRIBED_TYPE(OffersConfig, "Tarrowby.OffersConfig")
DESCRIBED_TYPE(ConfigRootHandler<OffersConfig>, "Tarrowby.OffersConfigHandler")

}

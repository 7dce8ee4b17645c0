/*
 * Reads the settings of teams from the configuration root "clubs" and answers whether teams and
 * their guide are available. Enabled and FtueEnable ask the age gate on each call, so a changed
 * permission takes effect without a new configuration. FromObject can also run on an object that
 * is already filled.
 */
#include "Game/Configuration/ClubsConfig.h"

#include "Game/Accounts/IAgeGateService.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"

namespace Tarrowby {

using namespace Norvex;

static bool IsOldEnoughForTeams() {
    const ServiceRef<IAgeGateService> gate;
    // Without an age gate service the answer is yes; only an existing gate can refuse.
    return !gate || gate->UnderAgePermission(AgePermission::ClubsTeams);
}

// The field alone says nothing about age, so code that offers teams has to call this method.
bool ClubsConfig::Enabled() const { return enabled && IsOldEnoughForTeams(); }
// Doesn't look at enabled: the guide's switch can be on while teams are off.
bool ClubsConfig::FtueEnable() const { return ftueEnable && IsOldEnoughForTeams(); }

void ClubsPredefinedNameData::FromObject(const Value &value) {
    ConfigReader(value)
        .Read("key", LocalizeKey, As::ConvertedText)
        .Read("min", UsernameIndexMin)
        .Read("max", UsernameIndexMax);
}

void ClubsConfig::FromObject(const Value &value) {
    const auto readGiftLimit = [&](const Value &limit) {
        // The cap comes from a fresh ClubsConfig, as the member may hold a lower value from an
        // earlier read. A limit of 80 becomes 50 and one of 20 stays 20; if 30 is read after that,
        // the result is 30, not 20.
        maxGiftSearchResultLimit = std::min(ConfigReader::To<int32_t>(limit), ClubsConfig().maxGiftSearchResultLimit);
    };
    // Emptied first, so that no names of an earlier configuration remain, even if the new one has
    // no lists.
    Names.clear();
    ClubNames.clear();
    ConfigReader(value)
        .Read("usernameList", Names)
        .Read("clubNameList", ClubNames)
        .Read("enabled", enabled)
        .Read("comingSoon", comingSoon)
        .Read("stripSpacesForNameValidation", stripSpacesForNameValidation)
        .Read("searchSortNumUsersDescendingOrder", searchSortNumUsersDescendingOrder)
        .Read("showOnlyOneGiftRequestPerUser", showOnlyOneGiftRequestPerUser)
        .Read("minLevel", minLevel)
        .Read("maxClubCapacity", maxClubCapacity)
        .Read("maxClubMinLevel", maxClubMinLevel)
        .Read("maxClubDailyMessageCount", maxClubDailyMessageCount)
        .Read("maxClubChatReceiveMessageCount", maxClubChatReceiveMessageCount)
        .Read("maxClubSearchResultLimit", maxClubSearchResultLimit)
        .ReadWith("maxGiftSearchResultLimit", readGiftLimit)
        .Read("giftRequestType", giftRequestType, As::ConvertedText)
        .Read("giftRequestAmount", giftRequestAmount)
        .Read("maxNameLength", maxNameLength)
        .Read("giftRequestHelpLimit", giftRequestHelpLimit)
        .Read("recentActiveLimitInDays", recentActiveLimitInDays)
        .Read("clubActivityLimitHighPct", clubActivityLimitHighPct)
        .Read("clubActivityLimitMediumPct", clubActivityLimitMediumPct)
        .Read("maxClubNameCharCount", maxClubNameCharCount)
        .Read("maxClubDescCharCount", maxClubDescCharCount)
        .Read("ftueEnable", ftueEnable)
        .Read("ftueForceJoinEnable", ftueForceJoinEnable)
        .Read("ftueRequestTrackNumber", ftueRequestTrackNumber)
        .Read("searchByDeviceLanguage", searchByDeviceLanguage)
        .Read("ftueBaseCooldownHours", ftueBaseCooldownHours)
        .Read("ftueCooldownMultiplier", ftueCooldownMultiplier)
        .Read("ftueMaxSurfaceCount", ftueMaxSurfaceCount)
        .Read("resetFtueOnTeamLeave", resetFtueOnTeamLeave);
}

void ClubsConfig::Describe(TypeDescription<ClubsConfig> type) { type.Mark(ConfigRootAttribute{"clubs"}); }
DESCRIBED_TYPE(ClubsConfig, "Tarrowby.ClubsConfig")
DESCRIBED_TYPE(ConfigRootHandler<ClubsConfig>, "Tarrowby.ClubsConfigHandler")

}

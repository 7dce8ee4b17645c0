#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

namespace Tarrowby {

// Names to choose from: the texts whose keys are LocalizeKey and a number, from the minimum up to, but without, the
// maximum.
struct ClubsPredefinedNameData {
    std::string LocalizeKey = "matchmaking_guest_name_";
    int32_t UsernameIndexMin = 0;
    int32_t UsernameIndexMax = 50;

    void FromObject(const Value &value);
};

// The limits of teams, and how a player is led to join one.
class ClubsConfig final : public Norvex::AbstractConfigRoot {
public:
    Norvex::ConfigMap<ClubsPredefinedNameData> Names;
    Norvex::ConfigMap<ClubsPredefinedNameData> ClubNames;

    bool enabled = false;
    bool comingSoon = true;
    int32_t minLevel = 50;

    // --- A team ---
    int32_t maxClubCapacity = 50;
    // The highest level that a team's owner can ask of new members.
    int32_t maxClubMinLevel = 999;
    int32_t maxNameLength = 36;
    int32_t maxClubNameCharCount = 30;
    int32_t maxClubDescCharCount = 100;
    // The length of the daily message, in characters.
    int32_t maxClubDailyMessageCount = 30;
    bool stripSpacesForNameValidation = true;
    // A team's activity is high, or medium, when more than this percentage of its members were there lately.
    int32_t clubActivityLimitHighPct = 75;
    int32_t clubActivityLimitMediumPct = 50;
    int32_t recentActiveLimitInDays = 7;

    // --- Searching ---
    int32_t maxClubSearchResultLimit = 50;
    bool searchSortNumUsersDescendingOrder = true;
    bool searchByDeviceLanguage = true;

    // --- Chat and gifts ---
    int32_t maxClubChatReceiveMessageCount = 100;
    // This default is also the highest value: the configuration can only lower it.
    int32_t maxGiftSearchResultLimit = 50;
    bool showOnlyOneGiftRequestPerUser = true;
    std::string giftRequestType = "Hearts";
    int32_t giftRequestAmount = 5;
    int32_t giftRequestHelpLimit = 1;

    // The guide that asks the player to join a team. The pause before its next showing grows each time.
    bool ftueEnable = false;
    bool ftueForceJoinEnable = false;
    int32_t ftueRequestTrackNumber = 1;
    float ftueBaseCooldownHours = 8;
    int32_t ftueCooldownMultiplier = 2;
    int32_t ftueMaxSurfaceCount = 5;
    bool resetFtueOnTeamLeave = true;

    // Whether teams are switched on, and allowed at the player's age.
    bool Enabled() const;
    bool FtueEnable() const;

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<ClubsConfig> type);
};

}

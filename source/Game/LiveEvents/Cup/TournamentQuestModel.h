#pragma once

#include "Game/EventKit/Quests/BaseTBQuestModel.h"
#include "Game/LiveEvents/Cup/ITournamentManager.h"

#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Window/Screen.h"

namespace Hostside {
class Sprite;
}
namespace Norvex {
class IUIFlow;
}

namespace Tarrowby {

class ITournamentUiFlow {
public:
    virtual ~ITournamentUiFlow() = default;
    // The flow that tells the player the cup's news; may be null.
    virtual Norvex::IUIFlow *EventUiFlow() const = 0;
};

// A component of the cup that has the leagues' badges.
class ILeagueBadgeSpriteDictionary {
public:
    virtual ~ILeagueBadgeSpriteDictionary() = default;
    virtual Sprite *GetSprite(int32_t leagueRank) const = 0;
};

// The bakers' cup. Its quest lists the competitions and the rewards: "bonus_1" for being in league 1 after a
// competition, "end_1" for being there at the end of the season.
//
//     "PVPEvents": ["crownRace-1", "berryHunt-1"], "lastPVPEvent": "berryHunt-1", "nextId": "cup-2",
//     "rewardsDict": { "bonus_1": { "key": "Coins", "quantity": 50 }, "end_0": [{ "key": "SmallChest", "quantity": 1 }]
//     }
class TournamentQuestModel final : public BaseTBQuestModel, public ITournamentQuestModel, public ITournamentUiFlow {
public:
    static constexpr std::string_view PVP_EVENTS = "PVPEvents";
    static constexpr std::string_view LAST_PVP_EVENT = "lastPVPEvent";
    static constexpr std::string_view NEXT_ID = "nextId";
    static constexpr std::string_view REWARD_DICT = "rewardsDict";
    static constexpr std::string_view BONUS_REWARD_PREFIX = "bonus_";
    static constexpr std::string_view END_REWARD_PREFIX = "end_";

    void Initialize(const std::string &id, gs::quest::QuestManager &questManager,
                    Norvex::QuestModelManager &questModelManager) override;

    std::vector<std::string> PvpEvents() const;
    std::string LastPvpEvent() const { return ConfigData<std::string>(LAST_PVP_EVENT, ""); }
    std::string NextTournamentId() const { return ConfigData<std::string>(NEXT_ID, ""); }
    bool IsLastPvpEvent(std::string_view pvpEventId) const override;

    // Pays only once for each race.
    void GrantBonusReward(int32_t leagueRank, std::string_view race = "") {
        GrantTournamentReward(BONUS_REWARD_PREFIX, leagueRank, race);
    }
    void GrantEndReward(int32_t leagueRank) { GrantTournamentReward(END_REWARD_PREFIX, leagueRank); }
    // Ends the season, whatever the quest's own conditions.
    void Complete();

    Norvex::IUIFlow *EventUiFlow() const override;
    SceneObject *GetLeagueBanner(ScreenOrientation orientation) const;
    // May be null.
    ILeagueBadgeSpriteDictionary *LeagueBadgeSpriteDictionary() const {
        return GetComponent<ILeagueBadgeSpriteDictionary>();
    }

    // What the player is to be told: that he rose or fell, or is about to ("encourage"). The manager fills this in, and
    // it stays until he has been told.
    struct News {
        std::string TournamentStatus = "none";
        // If the status is "encourage": the status that the player is about to reach.
        std::string EncouragementStatus = "none";
        std::string CurPVPEventId;
        // The player's place from 0 and, if he is close to promotion, how many places are promoted.
        int32_t Position = 0;
        int32_t PromotePosition = 0;
        // Changes of the player's league that he hasn't been told.
        int32_t PromoteCountDelta = 0;
        int32_t DemoteCountDelta = 0;
        // True while the end of a race is still to be shown. The news has to wait for that.
        bool WaitsForRace = false;
        // True if the player has read the news on the rewards popup of the race that has just ended.
        bool IsTold = false;
    } news;
    void KeepNews();
    void FinalizeTournamentData();

    static void Describe(TypeDescription<TournamentQuestModel> type);

private:
    static constexpr std::string_view LEAGUE_NEWS = "leagueNews";

    void GrantTournamentReward(std::string_view objPrefix, int32_t leagueRank, std::string_view race = "");

    Ref<SceneObject> tournamentLeagueBannerTemplate;
    Ref<SceneObject> tournamentLeagueBannerLandscapeTemplate;
};

}

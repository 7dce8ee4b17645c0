#pragma once

#include "Game/LiveEvents/Cup/TournamentQuestModel.h"

#include "Foundation/Target.h"

namespace Norvex {
struct PVPControllerGetGroupFailed;
struct PVPControllerUpdateScoreComplete;
struct PVPEventEndedWithoutScore;
struct PVPEventShowEndFlow;
}

namespace Tarrowby {

struct LeagueData;
struct TournamentStatusEvent;

class TournamentManager final : public Target, public ITournamentManager {
public:
    TournamentManager();

    TournamentQuestModel *GetModel(const std::string &id) const override;
    TournamentQuestModel *GetModelByPvpEventId(std::string_view pvpEventId) const override;
    std::vector<TournamentQuestModel *> TournamentQuestModels() const override;
    std::vector<std::string> GetPvpEventsList(const std::string &id) const override;

    int32_t GetLeagueRank(const std::string &id) const override;
    int32_t GetLeagueRankRaw(const std::string &id) const override { return Record(id).LeagueRank(0, 0); }
    void FinalizeTournamentData(const std::string &id) override;
    bool CanShowLeagueIntro(const std::string &id, int32_t leagueRank, bool lastEvent) const override;

    // Turns leagueData's Threshold, a share of the group, into a number of players: at least 1 for any share above 0.
    // Returns 0 if leagueData is null or doesn't apply to this event.
    static int32_t GetLeagueThreshold(int32_t maxGroupSize, bool isLastEvent, const LeagueData *leagueData);
    // Sorts the users by their places, and sets whether each would rise or fall.
    static void CalcTournamentStatus(Users &users, const Norvex::IPVPEvent &pvpEvent, int32_t leagueRank,
                                     bool isLastEvent);
    // The player's group with everybody's status; empty without a group.
    Users ProcessUserTournamentStatus(int32_t leagueRank, const std::string &pvpEventId, bool isLastEvent) const;
    std::string GetLocalUserTournamentStatus(const std::string &pvpEventId) const;
    Users CreateTournamentUserDataList(const std::vector<IBasicPVPModel::ItemData> &rows,
                                       const Norvex::IPVPEvent &pvpEvent, int32_t leagueRank,
                                       bool isLastEvent) const override;

    void TellNews(const std::string &id, const Action &onComplete, const std::string &source) override;
    void TellNews(const std::string &id, Norvex::UnifiedRewardPopupConfig &rewards) override;

    void IncEncourageDisplayCount(const std::string &pvpEventId) override;
    void IncPromoteEncourageDisplayCount(const std::string &pvpEventId) override;
    void IncDemoteEncourageDisplayCount(const std::string &pvpEventId) override;

    bool ClaimedEndRewards(const std::string &id) const override { return Record(id).ClaimedRewardsAt() > 0; }
    bool HasAckEndRewards(const std::string &id) const override { return Record(id).AckRewardsAt() > 0; }
    void AckEndRewards(const std::string &id) override;

    static void Describe(TypeDescription<TournamentManager> type);

private:
    void OnPVPEventEnded(Norvex::PVPEventShowEndFlow &event);
    // Whether all races have begun, and none except endedRace still awaits its result. Races may end late and in any
    // order, but all count for the season's prize.
    bool IsSeasonOver(const TournamentQuestModel &tournament, std::string_view endedRace) const;
    // These three pay the season's prize to a player who has scored only in earlier races. They do so when the last
    // race ends without a score of his, or at the latest when the season's time is over.
    void OnRaceEndedWithoutScore(Norvex::PVPEventEndedWithoutScore &event);
    void OnGroupRefused(Norvex::PVPControllerGetGroupFailed &event);
    void OnCompetitionsChecked();
    void EndSeasonIfOver(TournamentQuestModel &tournament, std::string_view endedRace);
    // Reports the player's status in each competition where it has changed.
    void OnScoresUpdated();
    void OnTournamentStatus(TournamentStatusEvent &event);

    TournamentData Record(const std::string &id) const;
    bool IsOver(const TournamentQuestModel &tournament) const;
    // The player's own entry in his group; nullopt if he isn't in a group.
    std::optional<TournamentUserData> LocalUser(const TournamentQuestModel &tournament,
                                                const std::string &pvpEventId) const;
    void UpdateNextTournamentData(const TournamentQuestModel &tournament) const;

    // The last reported status by the competition's id. Not saved.
    std::map<std::string, std::string> lastStatuses;
};

}

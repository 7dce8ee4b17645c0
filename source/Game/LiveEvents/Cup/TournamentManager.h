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

    // How many of a group a share of it names: at least one, unless it is 0.
    static int32_t GetLeagueThreshold(int32_t maxGroupSize, bool isLastEvent, const LeagueData *leagueData);
    // Sorts them by their places, and says who would rise and fall.
    static void CalcTournamentStatus(Users &users, const Norvex::IPVPEvent &pvpEvent, int32_t leagueRank,
                                     bool isLastEvent);
    // Of the player's group; empty without one.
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
    // The last race has begun, and none can be claimed any more but the one whose end is being told. Ends may come late
    // and in any order, and each counts for the league that the season pays.
    bool IsSeasonOver(const TournamentQuestModel &tournament, std::string_view endedRace) const;
    // Who has scored only in earlier races is paid for the season as well: once the last one has ended without a point
    // of his, or without him, or at the latest when the season's time is over.
    void OnRaceEndedWithoutScore(Norvex::PVPEventEndedWithoutScore &event);
    void OnGroupRefused(Norvex::PVPControllerGetGroupFailed &event);
    void OnCompetitionsChecked();
    void EndSeasonIfOver(TournamentQuestModel &tournament, std::string_view endedRace);
    // Says where the player stands now, where that has changed.
    void OnScoresUpdated();
    void OnTournamentStatus(TournamentStatusEvent &event);

    TournamentData Record(const std::string &id) const;
    bool IsOver(const TournamentQuestModel &tournament) const;
    // None without a group.
    std::optional<TournamentUserData> LocalUser(const TournamentQuestModel &tournament,
                                                const std::string &pvpEventId) const;
    void UpdateNextTournamentData(const TournamentQuestModel &tournament) const;

    // By the competitions' ids, in this run of the app.
    std::map<std::string, std::string> lastStatuses;
};

}

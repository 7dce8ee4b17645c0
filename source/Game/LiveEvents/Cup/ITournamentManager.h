#pragma once

#include "Game/EventKit/Pvp/IBasicPVPModel.h"
#include "Game/Player/EventRecords/Tournaments.h"

namespace Tarrowby {

class TournamentQuestModel;

// Cups: each strings several competitions into a season. At the end of each the first of the player's group rise into
// the next league, and the last fall. A cup's id is that of its quest.
class ITournamentManager {
public:
    using Users = std::vector<TournamentUserData>;

    virtual ~ITournamentManager() = default;

    // These may be none.
    virtual TournamentQuestModel *GetModel(const std::string &id) const = 0;
    virtual TournamentQuestModel *GetModelByPvpEventId(std::string_view pvpEventId) const = 0;
    virtual std::vector<TournamentQuestModel *> TournamentQuestModels() const = 0;
    virtual std::vector<std::string> GetPvpEventsList(const std::string &id) const = 0;

    // From 0 to 5, as the player has last been shown it, and as it is.
    virtual int32_t GetLeagueRank(const std::string &id) const = 0;
    virtual int32_t GetLeagueRankRaw(const std::string &id) const = 0;
    // He has now been shown it.
    virtual void FinalizeTournamentData(const std::string &id) = 0;
    virtual bool CanShowLeagueIntro(const std::string &id, int32_t leagueRank, bool lastEvent) const = 0;

    // Who would rise and fall, for the rows of a competition's ranking.
    virtual Users CreateTournamentUserDataList(const std::vector<IBasicPVPModel::ItemData> &rows,
                                               const Norvex::IPVPEvent &pvpEvent, int32_t leagueRank,
                                               bool isLastEvent) const = 0;

    // How often the player was told in a competition, by its id, that he is close to rising, about to rise or to fall.
    virtual void IncEncourageDisplayCount(const std::string &pvpEventId) = 0;
    virtual void IncPromoteEncourageDisplayCount(const std::string &pvpEventId) = 0;
    virtual void IncDemoteEncourageDisplayCount(const std::string &pvpEventId) = 0;

    // The season's prize was granted, and the player has seen it.
    virtual bool ClaimedEndRewards(const std::string &id) const = 0;
    virtual bool HasAckEndRewards(const std::string &id) const = 0;
    virtual void AckEndRewards(const std::string &id) = 0;
};

}

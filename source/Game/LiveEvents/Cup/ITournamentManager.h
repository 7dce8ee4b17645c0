#pragma once

#include "Game/EventKit/Pvp/IBasicPVPModel.h"
#include "Game/Player/EventRecords/Tournaments.h"

#include "Engine/LiveEvents/IEventModel.h"
#include "Foundation/Signal.h"

namespace Norvex {
struct UnifiedRewardPopupConfig;
}

namespace Tarrowby {

class TournamentQuestModel;

// What a competition needs to know of its cup.
class ITournamentQuestModel : public virtual Norvex::IQuestModel {
public:
    virtual bool IsLastPvpEvent(std::string_view pvpEventId) const = 0;
};

// Manages the cups. A cup is a season of several competitions. At the end of each competition the best players of a
// group rise into the next league, and the last ones fall. A cup's id is that of its quest.
class ITournamentManager {
public:
    using Users = std::vector<TournamentUserData>;

    virtual ~ITournamentManager() = default;

    // Both return null if there is no such cup.
    virtual TournamentQuestModel *GetModel(const std::string &id) const = 0;
    virtual ITournamentQuestModel *GetModelByPvpEventId(std::string_view pvpEventId) const = 0;
    virtual std::vector<TournamentQuestModel *> TournamentQuestModels() const = 0;
    virtual std::vector<std::string> GetPvpEventsList(const std::string &id) const = 0;

    // The player's league, from 0 to 5. After a rise or fall, GetLeagueRank returns the former one until he has seen
    // the news.
    virtual int32_t GetLeagueRank(const std::string &id) const = 0;
    virtual int32_t GetLeagueRankRaw(const std::string &id) const = 0;
    // Forgets the news of the player's league, which he has seen by now.
    virtual void FinalizeTournamentData(const std::string &id) = 0;
    virtual bool CanShowLeagueIntro(const std::string &id, int32_t leagueRank, bool lastEvent) const = 0;

    // Tells for each row of a competition's ranking whether that player would rise or fall.
    virtual Users CreateTournamentUserDataList(const std::vector<IBasicPVPModel::ItemData> &rows,
                                               const Norvex::IPVPEvent &pvpEvent, int32_t leagueRank,
                                               bool isLastEvent) const = 0;

    // Shows the player the cup's news, if there is any: that he has risen, has fallen or is about to, and how the
    // season has ended. The cup may no longer exist.
    virtual void TellNews(const std::string &id, const Action &onComplete, const std::string &source) = 0;
    // Adds the cup's news to the rewards popup of its competition, so that the news needs no popup of its own.
    virtual void TellNews(const std::string &id, Norvex::UnifiedRewardPopupConfig &rewards) = 0;

    // Count how often the player was told in this competition that he is close to rising, about to rise or about to
    // fall.
    virtual void IncEncourageDisplayCount(const std::string &pvpEventId) = 0;
    virtual void IncPromoteEncourageDisplayCount(const std::string &pvpEventId) = 0;
    virtual void IncDemoteEncourageDisplayCount(const std::string &pvpEventId) = 0;

    // Whether the season's prize was granted, and whether the player has seen it.
    virtual bool ClaimedEndRewards(const std::string &id) const = 0;
    virtual bool HasAckEndRewards(const std::string &id) const = 0;
    virtual void AckEndRewards(const std::string &id) = 0;
};

}

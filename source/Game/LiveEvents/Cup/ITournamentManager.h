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

// A cup, as its competitions know it.
class ITournamentQuestModel : public virtual Norvex::IQuestModel {
public:
    virtual bool IsLastPvpEvent(std::string_view pvpEventId) const = 0;
};

// Cups: each strings several competitions into a season. At the end of each the first of the player's group rise into
// the next league, and the last fall. A cup's id is that of its quest.
class ITournamentManager {
public:
    using Users = std::vector<TournamentUserData>;

    virtual ~ITournamentManager() = default;

    // These may be none.
    virtual TournamentQuestModel *GetModel(const std::string &id) const = 0;
    virtual ITournamentQuestModel *GetModelByPvpEventId(std::string_view pvpEventId) const = 0;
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

    // Shows what a cup has for the player, if there is anything: that he has risen, fallen or is about to, and how the
    // season has ended. The cup may be gone.
    virtual void TellNews(const std::string &id, const Action &onComplete, const std::string &source) = 0;
    // The same on the rewards of its race, where there are some: one popup less.
    virtual void TellNews(const std::string &id, Norvex::UnifiedRewardPopupConfig &rewards) = 0;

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

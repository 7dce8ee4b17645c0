/*
 * Turns race results into rises and falls between a cup's leagues, and ends the season with its
 * prize. A score update leads to OnScoresUpdated, which ranks the player's group and dispatches a
 * TournamentStatusEvent; OnTournamentStatus turns that into encouraging news. The end of a race
 * changes the counts in the player's record, leaves news of a rise or fall, and may end the
 * season. Saved state lives in the records and pending news in the cup's quest model, while this
 * class itself keeps only lastStatuses. Rewards are granted after ApplyChanges, and that order
 * must stay.
 */
#include "Game/LiveEvents/Cup/TournamentManager.h"

#include "Game/EventKit/Pvp/BasicPVPModel.h"
#include "Game/Events/LiveEvents.h"
#include "Game/LiveEvents/Cup/TournamentConfig.h"
#include "Game/Player/User.h"

#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/LiveEvents/Pvp/IPVPController.h"
#include "Engine/LiveEvents/Pvp/PVPEvents.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Time.h"
#include "GameServices/pvp/PVPEventManager.h"

namespace Tarrowby {

using namespace Norvex;

TournamentManager::TournamentManager() {
    const auto events = Services::Event();
    events->AddEventHandler<PVPEventShowEndFlow>(this, &TournamentManager::OnPVPEventEnded);
    events->AddEventHandler<PVPEventEndedWithoutScore>(this, &TournamentManager::OnRaceEndedWithoutScore);
    events->AddEventHandler<PVPControllerGetGroupFailed>(this, &TournamentManager::OnGroupRefused);
    events->AddEventHandler<PVPControllerCheckComplete>(this, &TournamentManager::OnCompetitionsChecked);
    events->AddEventHandler<PVPControllerUpdateScoreComplete>(this, &TournamentManager::OnScoresUpdated);
    // OnScoresUpdated in this class dispatches this event, so a changed status passes through the
    // event service before it becomes news.
    events->AddEventHandler<TournamentStatusEvent>(this, &TournamentManager::OnTournamentStatus);
}

// --- The cups ---

std::vector<TournamentQuestModel *> TournamentManager::TournamentQuestModels() const {
    // Without the quest service the list is empty, so the lookups below report that there is no
    // such cup.
    const ServiceRef<IQuestModelManager> quests;
    return quests ? quests->GetQuestsByType<TournamentQuestModel>() : std::vector<TournamentQuestModel *>();
}

TournamentQuestModel *TournamentManager::GetModel(const std::string &id) const {
    const auto all = TournamentQuestModels();
    const auto found = std::ranges::find(all, id, &TournamentQuestModel::Id);
    return found == all.end() ? nullptr : *found;
}

// If two cups list the same race, the first one found wins.
TournamentQuestModel *TournamentManager::GetModelByPvpEventId(std::string_view pvpEventId) const {
    for (TournamentQuestModel *tournament : TournamentQuestModels())
        if (const auto ids = tournament->PvpEvents(); std::ranges::find(ids, pvpEventId) != ids.end())
            return tournament;
    return nullptr;
}

std::vector<std::string> TournamentManager::GetPvpEventsList(const std::string &id) const {
    const TournamentQuestModel *tournament = GetModel(id);
    return tournament ? tournament->PvpEvents() : std::vector<std::string>();
}

// Returns a handle, not a snapshot: callers change the record through its const setters, even on a
// temporary. The same component holds records by a cup's id and by a race's id. League counts and
// prize times are under the cup, the counts of shown encouragements under the race.
TournamentData TournamentManager::Record(const std::string &id) const {
    return (*ServiceRef<User>()->GetComponent<Tournaments>())[id];
}

// An inactive cup with an unclaimed prize isn't over yet, so the late result of a race can still
// be counted and paid.
bool TournamentManager::IsOver(const TournamentQuestModel &tournament) const {
    return !tournament.IsActive() && ClaimedEndRewards(tournament.Id());
}

// --- Leagues ---

int32_t TournamentManager::GetLeagueRank(const std::string &id) const {
    // Only the quest model knows which rises and falls the player hasn't seen. Without a model
    // there is no news to leave out, and the raw league is the answer.
    const TournamentQuestModel *tournament = GetModel(id);
    return tournament ? Record(id).LeagueRank(tournament->news.PromoteCountDelta, tournament->news.DemoteCountDelta)
                      : GetLeagueRankRaw(id);
}

void TournamentManager::FinalizeTournamentData(const std::string &id) {
    if (TournamentQuestModel *tournament = GetModel(id))
        tournament->FinalizeTournamentData();
}

bool TournamentManager::CanShowLeagueIntro(const std::string &id, int32_t leagueRank, bool lastEvent) const {
    const TournamentConfig *config = Services::Config()->Get<TournamentConfig>();
    // A missing config, intro section or league entry all end up as null, which means no intro.
    // The normal and the final intro have separate switches and separate times of being seen, so
    // seeing one doesn't use up the other.
    const LeagueData *league = config && config->Intro ? config->Intro->LeagueData.Find(ToText(leagueRank)) : nullptr;
    return league && (lastEvent ? league->ShowFinal : league->ShowNormal) &&
           Record(id).GetIntroSeenAt(leagueRank, lastEvent) == 0;
}

int32_t TournamentManager::GetLeagueThreshold(int32_t maxGroupSize, bool isLastEvent, const LeagueData *leagueData) {
    if (maxGroupSize < 1 || !leagueData || (leagueData->LastEventOnly && !isLastEvent))
        return 0;
    // The cast rounds down: a Threshold of 0.25 gives 7 of 30 players. In a group of 3 it gives
    // 0.75, cut to 0 and then raised to 1.
    const auto count = int32_t(leagueData->Threshold * float(maxGroupSize));
    return leagueData->Threshold > 0 ? std::max(count, 1) : count;
}

// Decides who rises, who falls, and who is encouraged because he is close to rising. Players with the same score as the
// last one who rises also rise, and likewise for falling.
void TournamentManager::CalcTournamentStatus(Users &users, const IPVPEvent &pvpEvent, int32_t leagueRank,
                                             bool isLastEvent) {
    // Expects places that agree with the scores, best first, because both loops compare a player
    // only with the last one who was set before him.
    const TournamentConfig *config = Services::Config()->Get<TournamentConfig>();
    const auto countOf = [&](const auto &section) {
        const bool counts = config && config->Enabled && section;
        return GetLeagueThreshold(pvpEvent.GroupSize(), isLastEvent,
                                  counts ? section->LeagueData.Find(ToText(leagueRank)) : nullptr);
    };
    // The null check has to be here as well as in countOf, because config is dereferenced for the
    // argument before countOf runs. A count of 0 turns that status off.
    const int32_t rising = config ? countOf(config->Promotion) : 0;
    const int32_t falling = config ? countOf(config->Demotion) : 0;
    const int32_t encouraged = config ? countOf(config->Encourage) : 0;
    // From here on the index in users serves as the place, whatever order the caller passed.
    std::ranges::stable_sort(users, {}, &TournamentUserData::Position);

    // The score of the last player who was made to rise or fall. Others with the same score follow him.
    int32_t last = 0;
    const auto set = [&last](TournamentUserData &user, std::string_view status) {
        user.TournamentStatus = status;
        last = user.Progress;
    };
    // Without the check of rising, last would still be 0 at the first player, and everyone with a
    // score of 0 or more would rise.
    for (int32_t i = 0; rising > 0 && i < int32_t(users.size()); ++i) {
        TournamentUserData &user = users[size_t(i)];
        // With 2 rising and scores of 90, 80, 80 and 70, the third player rises too, because his
        // 80 equals last. Encouraged places are counted from rising and not from the last tie:
        // with 2 of them, index 2 has already risen and only index 3 is encouraged.
        if (i < rising || user.Progress >= last) {
            set(user, Tournaments::STATUS_PROMOTION);
        } else if (i < rising + encouraged) {
            // PromotePosition is the configured number of rising places; players who rise through
            // a tie aren't added to it.
            user.TournamentStatus = Tournaments::STATUS_ENCOURAGE;
            user.PromotePosition = rising;
        }
    }

    // Players in the highest reward brackets never fall to a lower league.
    const std::vector<FinalRewardInfo> &brackets = pvpEvent.FinalRewards();
    // Without brackets the index below would be 0 - 1, which wraps around.
    if (falling < 1 || brackets.empty())
        return;
    // With fewer brackets than the cutoff, the last bracket there is sets the limit.
    const int32_t cut = brackets[std::min(brackets.size(), size_t(Tournaments::DEMOTION_CUTOFF)) - 1].to;
    // Goes up from the last place. The first round passes through fromBelow < falling, so it
    // either overwrites the last left by the rising loop or returns. With 2 falling and scores of
    // 10, 20, 20 and 30 from below, the third falls by the tie and the fourth ends the loop.
    for (int32_t fromBelow = 0; fromBelow < int32_t(users.size()); ++fromBelow) {
        TournamentUserData &user = users[users.size() - 1 - size_t(fromBelow)];
        const bool isAmongThem = fromBelow < falling || user.Progress <= last;
        // Stops instead of skipping, since the players further up are placed better still. In a
        // group so small that the two zones meet, rising wins: with 4 players, 3 rising and 2
        // falling, only the last one falls. Falling does replace the encouraged status.
        if (!isAmongThem || user.Rank() <= cut || user.TournamentStatus == Tournaments::STATUS_PROMOTION)
            return;
        set(user, Tournaments::STATUS_DEMOTION);
    }
}

TournamentManager::Users
TournamentManager::CreateTournamentUserDataList(const std::vector<IBasicPVPModel::ItemData> &rows,
                                                const IPVPEvent &pvpEvent, int32_t leagueRank, bool isLastEvent) const {
    // The result is sorted by Position, so its order may differ from that of rows. Places are
    // taken over as they are, without the renumbering that ProcessUserTournamentStatus does.
    Users users;
    for (const auto &row : rows) {
        TournamentUserData &user = users.emplace_back();
        user.Name = row.curData.Name();
        user.IsLocal = row.curData.isLocalPlayer;
        user.Progress = row.curData.progress;
        user.Position = row.curData.position;
    }
    CalcTournamentStatus(users, pvpEvent, leagueRank, isLastEvent);
    return users;
}

TournamentManager::Users TournamentManager::ProcessUserTournamentStatus(int32_t leagueRank,
                                                                        const std::string &pvpEventId,
                                                                        bool isLastEvent) const {
    const ServiceRef<IPVPController> competitions;
    const IPVPEvent *event = competitions ? competitions->GetEvent(pvpEventId) : nullptr;
    // The group is requested only if the event exists, so the check of group below also covers the
    // later use of *event.
    const IPVPGroup *group = event ? competitions->GetGroup(pvpEventId) : nullptr;
    Users users;
    if (!group)
        return users;
    for (const auto &[id, member] : group->Users()) {
        TournamentUserData &user = users.emplace_back();
        user.Name = member->Display() ? member->Display()->Name() : "";
        user.IsLocal = member.get() == group->User();
        user.Progress = member->Progress();
        user.Position = member->Position();
    }
    const BasicPVPModel::TestSettings &testing = BasicPVPModel::Testing();
    const int32_t testPlayers = BasicPVPModel::GetNumTestPlayers(int32_t(users.size()));
    for (int32_t i = 0; i < testPlayers; ++i) {
        TournamentUserData &user = users.emplace_back();
        user.Name = Format("Test User {0}", i + 1);
        user.IsBot = true;
        user.Progress = testing.BASE_SCORE_TEST_PLAYERS + i * testing.SCORE_SPREAD_TEST_PLAYERS;
        // The size already includes the new entry: after 30 members the first test player gets 31.
        // This place only breaks ties, as all places are assigned anew below.
        user.Position = int32_t(users.size());
    }
    std::ranges::sort(users, [](const TournamentUserData &a, const TournamentUserData &b) {
        return std::pair(-a.Progress, a.Position) < std::pair(-b.Progress, b.Position);
    });
    // Test players have changed the order, so places are renumbered from 0. Otherwise the sort in
    // CalcTournamentStatus would bring back the old places.
    for (size_t i = 0; i < users.size(); ++i)
        users[i].Position = int32_t(i);
    CalcTournamentStatus(users, *event, leagueRank, isLastEvent);
    return users;
}

std::optional<TournamentUserData> TournamentManager::LocalUser(const TournamentQuestModel &tournament,
                                                               const std::string &pvpEventId) const {
    const Users users =
        ProcessUserTournamentStatus(GetLeagueRank(tournament.Id()), pvpEventId, tournament.IsLastPvpEvent(pvpEventId));
    const auto own = std::ranges::find_if(users, &TournamentUserData::IsLocal);
    // Returns a copy, because users ends with this method.
    return own == users.end() ? std::nullopt : std::optional(*own);
}

std::string TournamentManager::GetLocalUserTournamentStatus(const std::string &pvpEventId) const {
    const TournamentQuestModel *tournament = GetModelByPvpEventId(pvpEventId);
    const auto own = tournament && !IsOver(*tournament) ? LocalUser(*tournament, pvpEventId) : std::nullopt;
    return own ? own->TournamentStatus : std::string(Tournaments::STATUS_NONE);
}

// --- The end of a competition ---

// Everything is saved before anything is paid, so that a restart in between pays nothing twice.
void TournamentManager::OnPVPEventEnded(PVPEventShowEndFlow &event) {
    // In the events of the race system EventId is the race. In the cup's own events EventId is the
    // cup and PVPEventId the race.
    TournamentQuestModel *tournament = GetModelByPvpEventId(event.EventId);
    if (!tournament || IsOver(*tournament))
        return;
    const std::string id = tournament->Id();
    const TournamentData record = Record(id);
    const auto own = LocalUser(*tournament, event.EventId);
    const std::string status = own ? own->TournamentStatus : std::string(Tournaments::STATUS_NONE);
    const bool hasRisen = status == Tournaments::STATUS_PROMOTION;
    const bool hasFallen = status == Tournaments::STATUS_DEMOTION;
    // Drops news that only encourages the player, which is pointless after the race.
    if (tournament->news.TournamentStatus == Tournaments::STATUS_ENCOURAGE)
        tournament->news = {};
    // Must follow the reset above, which would clear it. It is set for a race without a rise or
    // fall too.
    tournament->news.WaitsForRace = true;
    // EndSeasonIfOver relies on this count to tell whether the player has had a result in this
    // cup.
    record.SetRaceCount(record.RaceCount() + 1);
    if (hasRisen || hasFallen) {
        record.SetPromotionCount(record.PromotionCount() + hasRisen);
        record.SetDemotionCount(record.DemotionCount() + hasFallen);
        TournamentQuestModel::News &news = tournament->news;
        // Added up and not set, because another race may end before the player has seen the news
        // of the former one.
        news.PromoteCountDelta += hasRisen;
        news.DemoteCountDelta += hasFallen;
        news.TournamentStatus = status;
        news.CurPVPEventId = event.EventId;
        news.Position = own->Position;
        tournament->KeepNews();
    }
    // Read after the counts have changed, so both rewards below go by the league the player has
    // just reached.
    const int32_t league = GetLeagueRankRaw(id);
    const bool isSeasonOver = IsSeasonOver(*tournament, event.EventId);
    // Must be worked out before the claim time is set, since ClaimedEndRewards is true from then
    // on.
    const bool paysSeason = isSeasonOver && !ClaimedEndRewards(id);
    if (paysSeason)
        record.SetClaimedRewardsAt(DateTimeUtil::GetUnixTime());
    // Belongs before ApplyChanges, so that the next season's counts are saved along with this
    // one's.
    UpdateNextTournamentData(*tournament);
    ServiceRef<User>()->ApplyChanges();

    const auto tell = [&]<typename Event>(Event change) {
        change.EventId = id;
        change.PVPEventId = event.EventId;
        Services::Event()->Dispatch(change);
    };
    if (hasRisen)
        tell(TournamentPromotionEvent());
    else if (hasFallen)
        tell(TournamentDemotionEvent());
    // The bonus belongs to the race and is granted at each counted end; the prize below comes once
    // a season.
    tournament->GrantBonusReward(league, event.EventId);
    if (paysSeason)
        tournament->GrantEndReward(league);
    if (isSeasonOver)
        tournament->Complete();
}

bool TournamentManager::IsSeasonOver(const TournamentQuestModel &tournament, std::string_view endedRace) const {
    const ServiceRef<IPVPController> competitions;
    const std::string last = tournament.LastPvpEvent();
    // TimeLeft counts only once the server's time is known, as a season mustn't end by an unknown
    // clock.
    const bool hasLastBegun =
        endedRace == last || competitions->GetEvent(last) || (ServersTime::IsKnown() && tournament.TimeLeft() < 1);
    // The race that has just ended is left out, since it may still count as claimable while its
    // end is being handled. With races A, B and C, the end of C isn't the season's end while B may
    // still be claimed.
    return hasLastBegun && std::ranges::none_of(tournament.PvpEvents(), [&](const std::string &race) {
               return race != endedRace && competitions->MayBeClaimed(race);
           });
}

void TournamentManager::OnRaceEndedWithoutScore(PVPEventEndedWithoutScore &event) {
    // RaceCount isn't raised here, so a player who never had a result in this cup gets no prize
    // from EndSeasonIfOver.
    if (TournamentQuestModel *tournament = GetModelByPvpEventId(event.EventId))
        EndSeasonIfOver(*tournament, event.EventId);
}

void TournamentManager::OnGroupRefused(PVPControllerGetGroupFailed &event) {
    TournamentQuestModel *tournament = GetModelByPvpEventId(event.EventId);
    // Only the error that the race is over says anything about its end; after other failures the
    // season goes on. A null error fails the cast and is ignored too.
    if (tournament && dynamic_cast<const gs::pvp::EventOverError *>(event.Error))
        EndSeasonIfOver(*tournament, event.EventId);
}

void TournamentManager::OnCompetitionsChecked() {
    for (TournamentQuestModel *tournament : TournamentQuestModels())
        EndSeasonIfOver(*tournament, "");
}

void TournamentManager::EndSeasonIfOver(TournamentQuestModel &tournament, std::string_view endedRace) {
    const std::string id = tournament.Id();
    const TournamentData record = Record(id);
    // Several events can lead here for the same cup, and the claim time lets only the first one
    // pay. Unlike OnPVPEventEnded, this needs an active cup, and it grants no bonus because no
    // race result is being counted.
    if (!tournament.IsActive() || ClaimedEndRewards(id) || record.RaceCount() == 0 ||
        !IsSeasonOver(tournament, endedRace))
        return;
    // The claim is saved before the prize is granted, as in OnPVPEventEnded.
    record.SetClaimedRewardsAt(DateTimeUtil::GetUnixTime());
    UpdateNextTournamentData(tournament);
    ServiceRef<User>()->ApplyChanges();
    tournament.GrantEndReward(GetLeagueRankRaw(id));
    tournament.Complete();
}

// Prepares the record of the next season: the player stays in his league, but falls by one from the highest.
void TournamentManager::UpdateNextTournamentData(const TournamentQuestModel &tournament) const {
    const std::string next = tournament.NextTournamentId();
    if (next.empty())
        return;
    // Writes totals instead of adding to them, so calling this after every race doesn't count a
    // rise twice. Counts of 3 and 1 carry over as 3 and 1 below the highest league; in the
    // highest, the comparison adds 1 to the demotions.
    const TournamentData record = Record(tournament.Id());
    const TournamentData nextRecord = Record(next);
    nextRecord.SetPromotionCount(record.PromotionCount());
    nextRecord.SetDemotionCount(record.DemotionCount() + (record.LeagueRank(0, 0) == Tournaments::MAX_LEAGUE));
}

void TournamentManager::AckEndRewards(const std::string &id) {
    // Keeps the time of the first acknowledgement when called again.
    if (!HasAckEndRewards(id))
        Record(id).SetAckRewardsAt(DateTimeUtil::GetUnixTime());
}

// --- Encouragement ---

void TournamentManager::OnScoresUpdated() {
    const ServiceRef<IPVPController> competitions;
    for (const TournamentQuestModel *tournament : TournamentQuestModels()) {
        for (const std::string &id : tournament->IsActive() ? tournament->PvpEvents() : std::vector<std::string>()) {
            const IPVPEvent *running = competitions->GetEvent(id);
            const auto own = running && !running->IsExpired() ? LocalUser(*tournament, id) : std::nullopt;
            if (!own)
                continue;
            // A race not seen before starts at none, so a first status of none isn't reported but
            // any other is. As the map isn't saved, a restart reports the current status again;
            // the saved display counts limit how often that is shown.
            std::string &known = lastStatuses.try_emplace(id, Tournaments::STATUS_NONE).first->second;
            if (own->TournamentStatus == known)
                continue;
            TournamentStatusEvent change;
            change.EventId = tournament->Id();
            change.PVPEventId = id;
            // Stores the new status and hands over the old one before the dispatch, so the next
            // update with the same status stays silent.
            change.PrevTournamentStatus = std::exchange(known, own->TournamentStatus);
            change.CurTournamentStatus = own->TournamentStatus;
            change.CurProgress = own->Progress;
            change.CurPosition = own->Position;
            change.PromotePosition = own->PromotePosition;
            change.IsLocalUser = true;
            Services::Event()->Dispatch(change);
        }
    }
}

void TournamentManager::OnTournamentStatus(TournamentStatusEvent &event) {
    const std::string &status = event.CurTournamentStatus;
    const bool isClose =
        status == Tournaments::STATUS_ENCOURAGE && event.PrevTournamentStatus != Tournaments::STATUS_ENCOURAGE;
    // A score is required because ties rise together: while all scores are 0, last is 0 too and
    // the whole group counts as rising.
    const bool wouldRise = status == Tournaments::STATUS_PROMOTION && event.CurProgress > 0;
    const bool wouldFall = status == Tournaments::STATUS_DEMOTION && event.CurProgress > 0;
    const TournamentConfig *config = Services::Config()->Get<TournamentConfig>();
    TournamentQuestModel *tournament = GetModelByPvpEventId(event.PVPEventId);
    if (!event.IsLocalUser || !config || !tournament || (!isClose && !wouldRise && !wouldFall))
        return;
    // Looked up by the race and not by the cup, so each race starts with its own display counts.
    const TournamentData record = Record(event.PVPEventId);
    // A limit of 2 allows counts of 0 and 1. A missing section or the default limit of 0 shows
    // nothing. The counts aren't raised here but by the Inc methods below.
    const auto mayShow = [](const auto &section, int32_t shown) {
        return section && shown < section->EncourageMaxDisplayCount;
    };
    const bool isShown = isClose     ? mayShow(config->Encourage, record.EncourageDisplayCount())
                         : wouldRise ? mayShow(config->Promotion, record.PromoteEncourageDisplayCount())
                                     : mayShow(config->Demotion, record.DemoteEncourageDisplayCount());
    // News that the player has risen or fallen is more important, and isn't replaced.
    TournamentQuestModel::News &news = tournament->news;
    const bool isFree =
        news.TournamentStatus == Tournaments::STATUS_NONE || news.TournamentStatus == Tournaments::STATUS_ENCOURAGE;
    if (!isShown || !isFree)
        return;
    // The news is marked as encouragement even if the player would rise or fall, and the actual
    // status goes into EncouragementStatus. That keeps a forecast apart from a result: a later
    // forecast may replace it, and OnPVPEventEnded drops it.
    news.TournamentStatus = Tournaments::STATUS_ENCOURAGE;
    news.EncouragementStatus = status;
    news.CurPVPEventId = event.PVPEventId;
    news.Position = event.CurPosition;
    news.PromotePosition = event.PromotePosition;

    TournamentEncourageEvent encourage;
    encourage.EventId = tournament->Id();
    encourage.PVPEventId = event.PVPEventId;
    encourage.EncourageTournamentStatus = status;
    encourage.Position = event.CurPosition;
    encourage.PromotePosition = event.PromotePosition;
    Services::Event()->Dispatch(encourage);
}

// These three save at once, so the display limits also hold after a restart.
void TournamentManager::IncEncourageDisplayCount(const std::string &pvpEventId) {
    const TournamentData record = Record(pvpEventId);
    record.SetEncourageDisplayCount(record.EncourageDisplayCount() + 1);
    ServiceRef<User>()->ApplyChanges();
}
void TournamentManager::IncPromoteEncourageDisplayCount(const std::string &pvpEventId) {
    const TournamentData record = Record(pvpEventId);
    record.SetPromoteEncourageDisplayCount(record.PromoteEncourageDisplayCount() + 1);
    ServiceRef<User>()->ApplyChanges();
}
void TournamentManager::IncDemoteEncourageDisplayCount(const std::string &pvpEventId) {
    const TournamentData record = Record(pvpEventId);
    record.SetDemoteEncourageDisplayCount(record.DemoteEncourageDisplayCount() + 1);
    ServiceRef<User>()->ApplyChanges();
}

void TournamentManager::Describe(TypeDescription<TournamentManager> type) { type.Interface<ITournamentManager>(); }
DESCRIBED_TYPE(TournamentManager, "Tarrowby.TournamentManager")

}

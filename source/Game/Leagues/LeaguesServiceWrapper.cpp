/*
 * Holds the last seasons received for one player and team, and reconciles their points with those
 * in the player's state. Entering the map, a new player id and a check every second lead to
 * fetches; MergeSeasons takes the answer, records it in the player's state and sends the total if
 * the service has fewer points. In the other direction, UpdateScore by default adds points to the
 * stored record, sends the total and keeps the group that comes back. Season lookups need the kept
 * ids to match the current player and team, so after a change they give null until a fitting
 * answer arrives.
 */
#include "Game/Leagues/LeaguesServiceWrapper.h"

#include "Game/Accounts/PlayerInfoHelper.h"
#include "Game/Configuration/LeaguesConfig.h"
#include "Game/Events/AccountEvents.h"
#include "Game/Events/GameControllerEvents.h"
#include "Game/Flow/IGameController.h"
#include "Game/Launch/NetworkOfflineExceptionHandler.h"
#include "Game/Player/Records/Teams.h"
#include "Game/Player/User.h"

#include "CommonSdk/Injection/CommonInjector.h"
#include "Engine/Rewards/IRewardService.h"
#include "Engine/Rewards/PaidOnce.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/SecondTicker.h"
#include "Foundation/TimeLeft.h"
#include "LeaguesSdk/LeaguesService.h"

namespace Tarrowby {

using Kelvane::LeaguesSdk::LeagueGroup;
using Kelvane::LeaguesSdk::LeaguesService;
using Kelvane::LeaguesSdk::SeasonAttributes;
using Kelvane::LeaguesSdk::SeasonTeam;
using Kelvane::LeaguesSdk::UserSeasons;
using Norvex::ServiceRef;
using Norvex::Services;

namespace {

// Applies to FetchSeasonsIfDue only; direct calls of FetchSeasons don't wait.
constexpr int32_t SECONDS_BETWEEN_FETCHES = 30;
constexpr int32_t PREVIOUS_SEASONS_LIMIT = 10;
// Fourteen days. The product is worked out as an int before it is widened: 1,209,600,000 fits into
// 32 bits, but 25 days would give 2,160,000,000, which doesn't.
constexpr int64_t RECORD_LIFE_MILLISECONDS = 14 * 86'400'000;

const LeaguesConfig &LeagueSettings() { return *Services::Config()->Get<LeaguesConfig>(); }

Leagues &SeasonRecords() { return *ServiceRef<User>()->GetComponent<Leagues>(); }

int64_t LeagueNow() { return ServersTime::Now().UnixMilliseconds(); }

bool IsTooOldToKeep(int64_t seasonEnd) { return MillisecondsLeft(seasonEnd + RECORD_LIFE_MILLISECONDS) < 0; }

// Goes by the stored end of the season, so that has to be set before this runs. A record whose end
// is 0 counts as one from 1970 and is deleted.
void DeleteOldRecords() {
    for (const std::string &key : SeasonRecords().GetKeys())
        if (IsTooOldToKeep(SeasonRecords()[key].SeasonEndAt()))
            SeasonRecords().DeleteSeasonData(key);
}

void NoteLeaguesFailure(const std::exception_ptr &error) {
    if (NetworkOfflineExceptionHandler::IsNetworkOfflineException(error))
        NetworkOfflineExceptionHandler::Dispatch("LeaguesServiceWrapper");
}

// Turns a refusal into a future that has already failed, so callers can handle it like a failed
// request.
template <typename T>
Kelvane::CommonSdk::FuturePtr<T> NotSent(std::string reason) {
    namespace Sdk = Kelvane::CommonSdk;
    return Sdk::FailedFuture<T>(*Sdk::CommonInjector::Create()->Executor().Value(),
                                std::make_exception_ptr(InvalidOperationError(std::move(reason))));
}

}

// Starts from the saved seasons, which can be used before the first fetch if they belong to the
// current player and team.
LeaguesServiceWrapper::LeaguesServiceWrapper() : kept(KeptSeasons::Load()) {
    const auto events = Services::Event();
    events->AddEventHandler<EnterGameControllerState>(this, &LeaguesServiceWrapper::OnEnterState);
    events->AddEventHandler<PlayerChanging>(this, &LeaguesServiceWrapper::OnPlayerChanging);
    events->AddEventHandler<PlayerIdChanged>(this, &LeaguesServiceWrapper::FetchSeasons);
    Norvex::SecondTicker::Follow({this, &LeaguesServiceWrapper::OnSecond});
}

bool LeaguesServiceWrapper::IsActive() const { return LeagueSettings().enabled && !TeamId().empty(); }

// The ID of the player's team, or empty. The Teams component may still be missing: Hearts may ask for the league's
// perks while the player is being created.
std::string LeaguesServiceWrapper::TeamId() const {
    const Teams *teams = ServiceRef<User>()->GetComponent<Teams>();
    return teams ? teams->ClubId().value_or("") : "";
}

LeaguesServiceWrapper::Member LeaguesServiceWrapper::CurrentMember() const {
    const Kelvane::AuthSdk::PlayerInfoPtr player = PlayerInfoHelper::PlayerInfo();
    return {player ? player->PlayerId() : "", TeamId()};
}

// --- Seasons ---

const SeasonAttributes *LeaguesServiceWrapper::CurrentActiveSeason() const {
    // Goes by the clock, not by the last answer: from the millisecond of EndDateMs on this gives
    // null, and PastSeason(0) returns that same season.
    const std::optional<SeasonAttributes> &current = kept.seasons.CurrentSeason;
    return current && HasSeasons() && LeagueNow() < current->EndDateMs ? &*current : nullptr;
}

// The past season at `index`, or null. The first is the one that ended last, even if that was after the last fetch.
const SeasonAttributes *LeaguesServiceWrapper::PastSeason(size_t index) const {
    if (!HasSeasons())
        return nullptr;
    const UserSeasons &seasons = kept.seasons;
    // An ended CurrentSeason takes index 0 and moves the others up by one. With C just ended and B
    // and A before it, index 0 gives C, 1 gives B and 2 gives A; while C is running, 0 gives B.
    // The decrement is reached only if C has ended, so otherwise the index stays as it was.
    if (seasons.CurrentSeason && !CurrentActiveSeason() && index-- == 0)
        return &*seasons.CurrentSeason;
    return index < seasons.PreviousSeasons.size() ? &seasons.PreviousSeasons[index] : nullptr;
}

const SeasonAttributes *LeaguesServiceWrapper::CurrentSeason() const {
    const SeasonAttributes *running = CurrentActiveSeason();
    return running ? running : PreviousSeason();
}

// Uses the kept ids and not the current ones. An answer about a score is thus recorded for the
// member whose seasons are kept.
SeasonData LeaguesServiceWrapper::OwnRecord(const std::string &seasonId) const {
    return SeasonRecords()[Leagues::GetKey(seasonId, kept.teamId, kept.playerId)];
}

// Read from the player's record, which RecordSeason fills from the team's entry. It is 0 without a
// season.
int32_t LeaguesServiceWrapper::CurrentTier() const {
    const SeasonAttributes *season = CurrentSeason();
    return season ? OwnRecord(season->SeasonId).Tier() : 0;
}

std::string LeaguesServiceWrapper::CurrentGroupId() const {
    const SeasonAttributes *season = CurrentSeason();
    return season ? OwnRecord(season->SeasonId).GroupId() : "";
}

int32_t LeaguesServiceWrapper::CurrentSeasonScore() const {
    const SeasonTeam *team = kept.TeamIn(CurrentActiveSeason());
    return team && !updateScoreInProgress ? team->TotalScore : 0;
}

int32_t LeaguesServiceWrapper::PreviousSeasonScore() const {
    const SeasonTeam *team = kept.TeamIn(PreviousSeason());
    return team ? team->TotalScore : 0;
}

// --- Fetching ---

void LeaguesServiceWrapper::OnEnterState(EnterGameControllerState &event) {
    if (event.StateName != GameControllerState::MAP_ENTRY)
        return;
    hasEnteredMap = true;
    UpdateTimer();
    FetchSeasonsIfDue();
}

void LeaguesServiceWrapper::OnPlayerChanging() {
    // Makes the answer to a fetch still on its way count as outdated, so it can't bring back the
    // former player's seasons.
    ++fetchNumber;
    timer = 0;
    kept = {};
    // Saves the emptied seasons too, or the next start would load those of the former player.
    kept.Save();
}

void LeaguesServiceWrapper::OnSecond() {
    if (!hasEnteredMap)
        return;
    // Read before the timer is updated, to notice the one second in which the season ends.
    const bool wasRunning = timer > 0;
    UpdateTimer();
    if (!IsActive())
        fetchedFor = {};
    else if (CurrentMember() != fetchedFor || (wasRunning && timer == 0))
        FetchSeasons();
    else if (timer == 0 && kept.seasons.CurrentSeason && HasSeasons())
        FetchSeasonsIfDue();

    if (Norvex::ILogProvider *log = Services::GetLogger<LeaguesServiceWrapper>().Info();
        log && LeagueSettings().debugSetting > 0)
        log->LogNoStack(Format("Team {0}, tier {1}, group {2}: {3} points, {4} ms left", TeamId(), CurrentTier(),
                               CurrentGroupId(), CurrentSeasonScore(), timer));
}

void LeaguesServiceWrapper::UpdateTimer() {
    const SeasonAttributes *season = CurrentActiveSeason();
    timer = season ? season->EndDateMs - LeagueNow() : 0;
}

void LeaguesServiceWrapper::FetchSeasonsIfDue() {
    // Measured from the start of the last fetch, whether or not it succeeded, and on a monotonic
    // clock, which changes to the device's time don't affect.
    if (!fetchedAt || Clock::Current().Monotonic() - *fetchedAt >= TimeSpan::FromSeconds(SECONDS_BETWEEN_FETCHES))
        FetchSeasons();
}

void LeaguesServiceWrapper::FetchSeasons() {
    if (!IsActive())
        return;
    fetchedAt = Clock::Current().Monotonic();
    fetchedFor = CurrentMember();
    // Each fetch carries its own number. If fetch 5 starts before the answer to 4 is in, that
    // answer finds fetchNumber at 5 and is dropped. The member is compared as well, since the team
    // can change without a new fetch having started.
    const auto onAnswer = [this, number = ++fetchNumber](const UserSeasons &seasons) {
        if (number == fetchNumber && fetchedFor == CurrentMember())
            MergeSeasons(fetchedFor, seasons);
    };
    LeaguesService::Service()
        ->GetUserSeasons(TeamId(), true, true, PREVIOUS_SEASONS_LIMIT, "", nullptr, true)
        ->Then(Delegate<void(const UserSeasons &)>(this, onAnswer))
        ->Catch({this, [](const std::exception_ptr &error) {
                     Norvex::CaughtExceptionLogger::Warning<LeaguesServiceWrapper>(error);
                     NoteLeaguesFailure(error);
                 }});
}

void LeaguesServiceWrapper::MergeSeasons(const Member &member, const UserSeasons &seasons) {
    // Comes first, because CurrentSeason and OwnRecord below work on the kept ids and seasons.
    kept = {member.first, member.second, seasons};
    // Newest first, as PastSeason expects. It has to be done before a pointer to a season is
    // taken, since sorting moves the seasons.
    std::ranges::stable_sort(kept.seasons.PreviousSeasons, std::greater(), &SeasonAttributes::EndDateMs);
    const SeasonAttributes *season = CurrentSeason();
    if (season)
        RecordSeason(*season);
    // RecordSeason has raised the stored score to the service's, so a higher one means unsent
    // points. Stored 120 against 100 is unsent, and the team's total is raised to show it; stored
    // 80 against 100 has become 100, with nothing to send.
    const int32_t stored = season ? OwnRecord(season->SeasonId).Score() : 0;
    const bool hasUnsentPoints = CurrentActiveSeason() && stored > kept.OwnScoreIn(season);
    if (hasUnsentPoints)
        kept.RaiseOwnScore(season->SeasonId, stored);
    // Runs after RecordSeason, which sets the end date that decides whether a record stays.
    DeleteOldRecords();
    ServiceRef<User>()->ApplyChanges();
    kept.Save();
    UpdateTimer();
    OnSeasonUpdated.Raise();
    if (hasUnsentPoints)
        ResolveScoreDisparity();
}

// Writes to two records: the player's own for this team, and one under the season's id alone,
// which holds good across teams. The score goes to the own record only. If the team isn't found in
// the season, tier and group keep their values.
void LeaguesServiceWrapper::RecordSeason(const SeasonAttributes &season) {
    const SeasonData own = OwnRecord(season.SeasonId);
    // Takes the service's number of points if it is higher: another device may have sent some.
    own.SetScore(std::max(own.Score(), kept.OwnScoreIn(&season)));
    for (const SeasonData &record : {own, SeasonRecords()[season.SeasonId]}) {
        record.SetSeasonEndAt(season.EndDateMs);
        if (const SeasonTeam *team = kept.TeamIn(&season)) {
            record.SetTier(team->Tier);
            record.SetGroupId(team->GroupId);
        }
    }
}

// Sends the player's total score, unless an update is on its way, which carries it already.
void LeaguesServiceWrapper::ResolveScoreDisparity() {
    // Adding 0 points makes UpdateScore send the stored total as it is.
    if (!updateScoreInProgress)
        UpdateScore(0, true, Action(this, [this] { OnScoreDisparityResolved.Raise(); }));
}

// --- Requests ---

LeaguesServiceWrapper::FuturePtr<Kelvane::LeaguesSdk::TierAttributes> LeaguesServiceWrapper::GetCurrentTier() {
    return LeaguesService::Service()->GetCurrentTier(TeamId())->Catch({this, &NoteLeaguesFailure});
}

LeaguesServiceWrapper::FuturePtr<SeasonAttributes> LeaguesServiceWrapper::GetSeason(const std::string &seasonId) {
    return LeaguesService::Service()->GetSeason(seasonId)->Catch({this, &NoteLeaguesFailure});
}

// Between two seasons, the data goes to the previous one.
LeaguesServiceWrapper::FuturePtr<bool> LeaguesServiceWrapper::SetUserData(const Dictionary &blob) {
    const SeasonAttributes *season = CurrentSeason();
    if (!season)
        return NotSent<bool>("There is no current season");
    return LeaguesService::Service()->SetUserData(season->SeasonId, blob)->Catch({this, &NoteLeaguesFailure});
}

// Refuses before it stores anything, so points passed during another update are not added;
// AddToStoredScore is the way to keep them. With addToExisting false, the score is sent as the
// total and the stored record is left alone until the answer.
LeaguesServiceWrapper::FuturePtr<LeagueGroup> LeaguesServiceWrapper::UpdateScore(int32_t score, bool addToExisting,
                                                                                 Action onSuccess) {
    const SeasonAttributes *season = CurrentSeason();
    if (!CanUpdateScore())
        return NotSent<LeagueGroup>(
            Format("UpdateScoreNotReadyException:[IsActive:{0}],[CurrentSeason:{1}],[updateScoreInProgress:{2}]",
                   IsActive(), season != nullptr, updateScoreInProgress));
    // Copied for the handlers, as the season pointer may be outdated when the answer comes.
    const std::string seasonId = season->SeasonId;
    const int32_t total = addToExisting ? AddToStoredScore(score) : score;
    const Member member = CurrentMember();
    const auto sent = LeaguesService::Service()->UpdateUserScore(seasonId, member.second, total);
    // Set before the handlers are attached, so that an answer which is already there can still
    // clear it.
    updateScoreInProgress = true;
    const auto onFailure = [=, this](const std::exception_ptr &error) {
        updateScoreInProgress = false;
        // The player or team may have changed during the request; the points must not go to
        // another member's seasons.
        if (HasSeasonsOf(member)) {
            kept.RaiseOwnScore(seasonId, total);
            kept.Save();
        }
        NoteLeaguesFailure(error);
    };
    const Delegate<void(const LeagueGroup &)> onAnswer(this, [=, this](const LeagueGroup &group) {
        updateScoreInProgress = false;
        if (HasSeasonsOf(member))
            StoreGroup(seasonId, group);
        onSuccess();
    });
    return sent->Catch({this, onFailure})->Then([onAnswer](const LeagueGroup &group) {
        onAnswer(group);
        return group;
    });
}

// Stores the points in the player's own record and returns the new total. Without a season there
// is no record to add to, and the result is 0.
int32_t LeaguesServiceWrapper::AddToStoredScore(int32_t points) {
    const SeasonAttributes *season = CurrentSeason();
    if (!season)
        return 0;
    const SeasonData record = OwnRecord(season->SeasonId);
    // Added in 64 bits, so the sum can't overflow: 2,147,483,600 plus 100 is held at
    // 2,147,483,647. Negative points stop at 0.
    const int32_t total = int32_t(std::clamp<int64_t>(int64_t(record.Score()) + points, 0, INT32_MAX));
    // Needs the old score, so it comes before SetScore. It adds what really changed: with 30
    // stored, -50 points take only 30 off.
    record.SetWonScore(record.WonScore() + total - record.Score());
    record.SetScore(total);
    // Keeps DeleteOldRecords from removing the record too early.
    record.SetSeasonEndAt(season->EndDateMs);
    ServiceRef<User>()->ApplyChanges();
    return total;
}

void LeaguesServiceWrapper::StoreGroup(const std::string &seasonId, const LeagueGroup &group) {
    // Looked up again by id, because a fetch may have replaced the seasons since the request was
    // sent.
    SeasonAttributes *season = kept.Find(seasonId);
    if (!season)
        return;
    season->LeagueGroup = group;
    kept.Save();
    // Keeps the higher score, so points stored while the request was under way survive: with 150
    // stored and 120 in the answer, it stays at 150.
    RecordSeason(*season);
    ServiceRef<User>()->ApplyChanges();
}

// --- Rewards ---

// Whether the previous season's rewards can still be paid. Those of an old season can't, as the record of their payment
// may have been deleted.
bool LeaguesServiceWrapper::CanClaimRewards() const {
    const SeasonAttributes *season = PreviousSeason();
    // TeamIn is asked first, as season may be null and the other two tests read from it.
    return kept.TeamIn(season) && !IsTooOldToKeep(season->EndDateMs) &&
           !SeasonRecords()[season->SeasonId].RewardsClaimed();
}

// Even with bypass, the season is marked as claimed. A tier below 0 stands for that of the
// previous season's group, and stays as it is if there is no group.
void LeaguesServiceWrapper::CheckForRewards(int32_t tier, bool bypass) {
    if (bypass || CanClaimRewards()) {
        const SeasonAttributes *season = PreviousSeason();
        if (tier < 0 && season && season->LeagueGroup)
            tier = season->LeagueGroup->Tier;
        if (season) {
            // Sets the end date on both records before they are marked, so the mark lasts as long
            // as the rewards can be claimed.
            RecordSeason(*season);
            OwnRecord(season->SeasonId).SetRewardsClaimed(true);
            // This is the mark that CanClaimRewards reads. It doesn't depend on the team, so
            // changing teams doesn't open a second claim.
            SeasonRecords()[season->SeasonId].SetRewardsClaimed(true);
        }
        SourceData().Reset(false);
        if (const Norvex::RewardModels *rewards = GetTierRewards(tier))
            Norvex::PaidOnce::Pay(Norvex::PaidOnce::PRIZE, season ? season->SeasonId : "",
                                  [&] { ServiceRef<Norvex::IRewardService>()->ApplyAll(*rewards, this); });
        ServiceRef<User>()->ApplyChanges();
    }
    OnRewardsClaimed.Raise();
}

const Norvex::RewardModels *LeaguesServiceWrapper::GetTierRewards(int32_t tier) const {
    return LeagueSettings().GetTierRewards(tier);
}

void LeaguesServiceWrapper::Describe(TypeDescription<LeaguesServiceWrapper> type) { type.Constructor<>(); }
DESCRIBED_TYPE(LeaguesServiceWrapper, "Tarrowby.LeaguesServiceWrapper")

}

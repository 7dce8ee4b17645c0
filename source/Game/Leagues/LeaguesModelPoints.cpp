/*
 * Turns a win into points, brings them to the leagues' service and hands out what a finished
 * season has earned. OnLevelEnd leads to OnWin, which works out the points, adds them to the team
 * on show at once and passes them to SendScore. The group in the service's answer then replaces
 * the standings, unless a past season still waits to be shown. SetLeaguesBindable lends the model
 * the tab's two actions; without a tab, points go straight through the wrapper. The wrapper is
 * also the source of the season's rewards, which are prepared by CheckForRewards and shown by
 * ShowUnifiedRewards.
 */
#include "Game/Leagues/LeaguesModel.h"

#include "Game/Events/PopupEvents.h"
#include "Game/Leagues/LeaguesSwitches.h"
#include "Game/Leagues/Tab/LeaguesActions.h"
#include "Game/Leagues/Tab/LeaguesBindable.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Levels.h"
#include "Game/Teams/ClubsServiceWrapper.h"

#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/AddOnce.h"
#include "MatchGame/Levels/LevelEvents.h"

// The points that a win brings the player's team, and the rewards of a season.
namespace Tarrowby {

using Kelvane::LeaguesSdk::LeagueGroup;
using Norvex::ServiceRef;
using Norvex::Services;

int32_t LeaguesModel::CurrentSeasonProgress() const { return Wrapper()->CurrentSeasonScore(); }
int32_t LeaguesModel::PreviousSeasonProgress() const { return Wrapper()->PreviousSeasonScore(); }

// --- What a win is worth ---

// Whether a win of this level brings points: only the first does. Even after the win, the payload has the UnlockedLevel
// from before it.
bool LeaguesModel::CanMakeProgressOnLevelWin() const {
    const ServiceRef<ILevelDataPayload> level;
    return IsActive() && level->CurrentLevel() == level->UnlockedLevel() &&
           !ServiceRef<ILevelProgressionManager>()->IsSideContentActive();
}

int32_t LeaguesModel::CurrentAttempt() const {
    return ServiceRef<ILevelProgressionManager>()->Levels()[ServiceRef<ILevelDataPayload>()->CurrentLevel()].Attempts();
}

// Anything but a dictionary gives an empty list, and values that aren't whole numbers are passed
// over.
static std::vector<int32_t> WholeNumbersIn(const Value &entry) {
    std::vector<int32_t> numbers;
    if (entry.IsDictionary())
        for (const auto &[key, value] : entry.AsDictionary())
            if (value.IsInteger())
                numbers.push_back(Convert<int32_t>(value));
    return numbers;
}

int32_t LeaguesModel::GetScoreForCurrentLevel() const {
    // A win after the season's time has run out is worth nothing.
    if (TimeLeft() < 1 || !CanMakeProgressOnLevelWin())
        return 0;
    int32_t score = 0;
    int32_t attempt = CurrentAttempt();
    // Walks the entries in their order, one for each attempt, and keeps the last points it met.
    // With entries worth 30, 20 and 10, a win at the second attempt passes 30, takes 20 and stops
    // at the third entry. A fifth attempt runs off the end and still gets 10. An entry without a
    // whole number leaves the points of the one before.
    for (const auto &[key, entry] : ConfigData<Dictionary>("scoreRules.attemptWin", Dictionary())) {
        if (attempt-- < 1)
            break;
        if (const std::vector<int32_t> points = WholeNumbersIn(entry); !points.empty())
            score = points.front();
    }
    return score;
}

// Lists every whole number of each entry, whereas GetScoreForCurrentLevel takes only the first.
// The two match only while each entry holds a single number.
std::vector<int32_t> LeaguesModel::GetConfigScoreByAttempts() const {
    std::vector<int32_t> scores;
    for (const auto &[key, entry] : ConfigData<Dictionary>("scoreRules.attemptWin", Dictionary()))
        for (const int32_t points : WholeNumbersIn(entry))
            scores.push_back(points);
    return scores;
}

// --- Sending points ---

void LeaguesModel::OnLevelEnd(MatchGame::LevelPreWinEvent &event) {
    if (IsActive())
        OnWin(event);
}

void LeaguesModel::OnWin(const MatchGame::LevelPreWinEvent &event) {
    if (!event.isLevelingUp)
        return;
    const int32_t points = GetScoreForCurrentLevel();
    if (points < 1)
        return;
    // The team's points rise before the service has answered, but only if the team on show belongs
    // to the running season. The final score of a past season that is still on show must not
    // change.
    if (const auto team = GetMyLeaguesTeam(); team && team->SeasonId() == CurrentSeasonId())
        team->SetScore(team->Score() + points);
    LocalPlayerProgress += points;
    SendScore(points);
}

// Sends points for the team; while another update is under way, they wait for the next. Prefers
// updateScoreLeaguesAction, whose outcome the leagues tab shows.
void LeaguesModel::SendScore(int32_t points) {
    if (!Wrapper()->CanUpdateScore()) {
        Wrapper()->AddToStoredScore(points);
    } else if (updateScoreLeaguesAction && !updateScoreLeaguesAction->IsRunning()) {
        updateScoreLeaguesAction->SetScore(points);
        updateScoreLeaguesAction->ExecuteAction();
    } else {
        // Comes here if there is no tab, or if its action is still running.
        Wrapper()
            ->UpdateScore(points)
            ->Then(Delegate<void(const LeagueGroup &)>(this, &LeaguesModel::OnScoreSent))
            ->Catch(Delegate(this, &LeaguesModel::OnUpdateScoreActionFail));
    }
}

void LeaguesModel::OnUpdateScoreActionSuccess() {
    // The sizes of the zones are still unknown, for example after ForgetZones, so the season is
    // fetched along with the new score.
    if ((PromoteSize() < 0 || DemoteSize() < 0) && getSeasonLeaguesAction)
        getSeasonLeaguesAction->ExecuteAction();
    if (updateScoreLeaguesAction && updateScoreLeaguesAction->LeagueGroup())
        return OnScoreSent(*updateScoreLeaguesAction->LeagueGroup());
    Services::GetLogger<LeaguesModel>().Error("OnUpdateScoreActionSuccess but invalid {0}",
                                              updateScoreLeaguesAction ? "LeaguesGroup" : "updateScoreLeaguesAction");
}

void LeaguesModel::OnScoreSent(const LeagueGroup &group) {
    // While the past season's result waits to be shown, the group in the answer belongs to a later
    // season. Taking it over now would replace the standings that the player has yet to see.
    if (!PastSeasonWaits()) {
        SetSeasonId(group.SeasonId);
        SyncRemoteToLocalData(&group.Teams, Action());
    }
    TrackProgress();
}

void LeaguesModel::OnUpdateScoreActionFail(const std::exception_ptr &exception) {
    HandleException(exception, "OnUpdateScoreActionFail exception: ");
    // Progress is tracked after a failure as well as after a success, because LocalPlayerProgress
    // has grown in either case.
    TrackProgress();
}

// --- The tab ---

void LeaguesModel::SetLeaguesBindable(Tarrowby::LeaguesBindable *tab) {
    leaguesBindable = tab;
    // A null tab clears both actions, and SendScore then uses the wrapper.
    updateScoreLeaguesAction = tab ? tab->GetComponent<UpdateScoreLeaguesAction>() : nullptr;
    getSeasonLeaguesAction = tab ? tab->GetComponent<GetSeasonLeaguesAction>() : nullptr;
    const auto listen = [](ServiceAction &action, Action onSuccess, auto onFail) {
        AddOnce(action.ActionCompleteCB, onSuccess);
        AddOnce(action.ActionFailCB, onFail);
    };
    if (updateScoreLeaguesAction)
        listen(*updateScoreLeaguesAction, Delegate(this, &LeaguesModel::OnUpdateScoreActionSuccess),
               Delegate(this, &LeaguesModel::OnUpdateScoreActionFail));
    if (getSeasonLeaguesAction)
        listen(*getSeasonLeaguesAction, Delegate(this, &LeaguesModel::OnGetSeasonActionSuccess),
               Delegate(this, &LeaguesModel::OnGetSeasonActionFail));
    // Runs after the listeners are in place, so that the outcome of this fetch reaches them.
    if (getSeasonLeaguesAction && IsActive())
        getSeasonLeaguesAction->ExecuteAction();
}

void LeaguesModel::OnGetSeasonActionSuccess() {
    if (getSeasonLeaguesAction && getSeasonLeaguesAction->SeasonAttributes())
        ApplySeason(*getSeasonLeaguesAction->SeasonAttributes());
    ServiceRef<ClubsServiceWrapper>()->UpdateNotificationPip();
}

void LeaguesModel::OnGetSeasonActionFail(const std::exception_ptr &exception) {
    HandleException(exception, "OnGetSeasonActionFail exception: ");
}

// --- Rewards ---

bool LeaguesModel::CanClaimRewards() const {
    return LeaguesSwitches::Get().ENABLE_FAKE_NEW_SEASON || Wrapper()->CanClaimRewards();
}

// The name comes from the tab's information on the tier. Without a tab, or for a tier it has no
// information on, the wrapper keeps the name it had.
void LeaguesModel::SetRewardSource(int32_t tier) {
    const std::optional<LeaguesBindable::TierInfo> info =
        leaguesBindable ? leaguesBindable->CreateTierInfo(tier < 0 ? PreviousTier() : tier) : std::nullopt;
    if (info)
        Wrapper()->rewardTierName = info->tierRewardSource;
}

void LeaguesModel::CheckForRewards() {
    const LeaguesSwitches &switches = LeaguesSwitches::Get();
    // The testers' tier counts only with both switches on. Otherwise -1 stands for the past
    // season's tier.
    const bool isFake = switches.ENABLE_FAKE_NEW_SEASON && switches.ENABLE_FAKE_TIER;
    const int32_t tier = isFake ? switches.FAKE_TIER_AMT : -1;
    // Has to come before the wrapper's check, so that the rewards are looked up with the name of
    // this tier.
    SetRewardSource(tier);
    Wrapper()->CheckForRewards(tier, isFake);
}

const Norvex::RewardModels *LeaguesModel::GetTierRewards(int32_t tier) const { return Wrapper()->GetTierRewards(tier); }

void LeaguesModel::AddListenerRewardsClaim(const Action &callback) { Wrapper()->OnRewardsClaimed.Add(callback); }
void LeaguesModel::RemoveListenerRewardsClaim(const Action &callback) { Wrapper()->OnRewardsClaimed.Remove(callback); }

bool LeaguesModel::ShowUnifiedRewards(Action onComplete) {
    const ServiceRef<Norvex::IRewardFlowManager> flow;
    Norvex::IRewardSource *source = Wrapper().Get();
    if (!flow || !flow->HasRewards({source}))
        return false;
    onUnifiedRewardsShown = std::move(onComplete);
    // Drops the handler of an earlier call, so that one closing popup doesn't run the completion
    // twice. The new handler and the callback are set before the popup opens, so its end can't be
    // missed.
    rewardHandlers.Remove();
    rewardHandlers.Add<UnifiedRewardPopupCompleteEvent>(this, &LeaguesModel::OnShowUnifiedRewardsComplete);
    flow->ShowPopup({source});
    return true;
}

void LeaguesModel::OnShowUnifiedRewardsComplete() {
    rewardHandlers.Remove();
    // The member is emptied before the callback runs. The callback may therefore call
    // ShowUnifiedRewards again without losing the new callback that this sets.
    std::exchange(onUnifiedRewardsShown, Action())();
}

}

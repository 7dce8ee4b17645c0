/*
 * Turns the group of a user event into a sorted list in which each member carries his current and
 * his previous standing. Generate sets the old list aside, Enter adds each member anew with his
 * history, found by player id, and Rank sorts the list and numbers it. The version grows in Enter
 * for changed scores and in Generate for a changed rank of the player, so one call can raise it
 * more than once: compare it for inequality only.
 */
#include "Game/EventKit/Pvp/GemPvpRanking.h"

#include "Game/Accounts/IPlayerInfo.h"
#include "Game/EventKit/Gem/GemUtil.h"
#include "Game/EventKit/Gem/IGemModel.h"

#include "Engine/Services/Logging/LoggingService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"

#include <algorithm>

namespace Tarrowby {

using namespace Norvex;
using namespace Kelvane::GemSdk;

static TypedLogger &RankingLog() { return LoggingService::GetLogger("Tarrowby.GemPvpRanking"); }

static int32_t ScoreAt(const std::shared_ptr<ScoreMap> &scores, const std::string &scoreId) {
    const int32_t *score = scores ? scores->Find(scoreId) : nullptr;
    return score ? *score : 0;
}

bool GemPvpRanking::IsMissed(const IGemModel &contest) {
    // The user event is needed only once the time is up, as the first test ends the check before
    // that.
    return contest.TimeLeft() < 1 && !GemUtil::HasWon(*contest.GemUserEvent());
}

// The pointer leads into the list, so don't keep it beyond the next Generate.
const GemPvpRanking::Member *GemPvpRanking::LocalMember() const {
    const auto local = std::ranges::find(members, true, &Member::isLocalPlayer);
    return local == members.end() ? nullptr : &*local;
}

bool GemPvpRanking::Generate(const GemUserEvent *event, const std::optional<std::string> &scoreId) {
    if (!event || !event->Pvp || event->State < GemUserEventState::InProgress)
        return false;
    const GemUserEventPvpGroup *group = event->Pvp->GetUserGroup();
    if (!group || group->Users.empty()) {
        RankingLog().Error("{0} GenerateAndSortNewLeaderboard no valid pvp group data!", rules.groupName);
        return false;
    }
    const ServiceRef<IPlayerInfo> account;
    const std::string localId = account ? account->PlayerId() : "";
    if (localId.empty()) {
        RankingLog().Error("{0} localPlayerId is null, cannot get leaderboard for event {1}!", rules.groupName,
                           event->Id);
        return false;
    }
    // This has to be read before the next line empties the list. It is 0 if there was no ranking
    // yet.
    const int32_t lastRank = LocalMember() ? LocalMember()->current.rank : 0;
    const std::vector<Member> before = std::exchange(members, {});
    if (!scoreId) {
        RankingLog().Error("{0} singleProgressCoordinatorId is null, cannot get leaderboard for event {1}!",
                           rules.componentName, event->Id);
        return false;
    }
    if (!event->Scores || !event->Scores->Find(*scoreId))
        RankingLog().Error(
            "{0} local Scores dict doesn't contain progressCoordinatorId: {1}, adding 0 as a default Score",
            rules.componentName, *scoreId);

    // The player's score comes from the event itself, not from his entry in the group, which the
    // loop skips so that he isn't listed twice. Entering him here also ensures that LocalMember()
    // isn't null below.
    Enter(before, localId, true, ScoreAt(event->Scores, *scoreId));
    for (const auto &[id, user] : group->Users) {
        if (id == localId)
            continue;
        if (rules.tellsOfMissingScores && !(user.Scores && user.Scores->Find(*scoreId)))
            RankingLog().Info("{0} {1} doesn't contain valid score for {2}, adding default score for {3} : 0 into "
                              "cachedLeaderboardDict",
                              rules.componentName, event->Id, id, *scoreId);
        Enter(before, id, false, ScoreAt(user.Scores, *scoreId));
    }
    Rank(rules.mindsRankDownTies && event->Event && event->Event->Pvp && event->Event->Pvp->RankDownTies);

    const Member &local = *LocalMember();
    // If he rises from 5 to 3, both comparisons see a change. On the next call with the same
    // scores, lastRank is 3 and the version rests, but previous.rank is still 5, so with
    // countsAllMoves it grows again.
    if (local.current.rank != (rules.countsAllMoves ? local.previous.rank : lastRank))
        ++version;
    return true;
}

void GemPvpRanking::Enter(const std::vector<Member> &before, const std::string &playerId, bool isLocal, int32_t score) {
    const auto known = std::ranges::find(before, playerId, &Member::playerId);
    // With an unchanged score the whole entry is kept, so an earlier change stays visible through
    // further calls.
    if (known != before.end() && known->current.score == score) {
        members.push_back(*known);
        return;
    }
    // The current rank of 0 tells Rank to take the former rank from previous instead.
    Member member{playerId, isLocal, {0, 0, score}, {0, 0, score}};
    if (known != before.end()) {
        member.previous = {known->current.rank, 0, known->current.score};
        if (isLocal || rules.countsAllMoves)
            ++version;
    }
    members.push_back(std::move(member));
}

void GemPvpRanking::Rank(bool isRankedDown) {
    std::ranges::stable_sort(members, [&](const Member &a, const Member &b) {
        if (a.current.score != b.current.score)
            return a.current.score > b.current.score;
        // Only ties with the player are decided here. Other members with equal scores keep the
        // order in which they were entered, thanks to the stable sort.
        return isRankedDown ? !a.isLocalPlayer && b.isLocalPlayer : a.isLocalPlayer && !b.isLocalPlayer;
    });
    for (size_t i = 0; i < members.size(); ++i) {
        auto &[id, isLocal, previous, current] = members[i];
        // This copy must be taken before current is overwritten. A member who drops from 2 to 3
        // with the same score has his old rank in current; one who has just scored has it in
        // previous, where Enter put it.
        const Standing old = current.rank != 0 ? current : previous;
        current.rank = int32_t(i) + 1;
        current.position = int32_t(i);
        // A newcomer has no former rank, so he gets the present one and doesn't seem to have
        // moved.
        if (previous.rank == 0) {
            previous.rank = current.rank;
            previous.position = current.position;
        } else if (current.rank != old.rank) {
            previous.rank = old.rank;
            previous.position = old.position;
        }
    }
}

}

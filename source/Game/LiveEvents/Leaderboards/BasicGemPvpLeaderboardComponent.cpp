/*
 * Turns the ranking of the player's group into rows that pair a member's previous rank and score
 * with the current ones. Setting the event's model resets the ranking's version and generates it
 * once. Later reads convert the members that the ranking holds at that moment, so no rows are kept
 * here. TryGetLeaderboardList generates again only if there are no rows.
 */
#include "Game/LiveEvents/Leaderboards/BasicGemPvpLeaderboardComponent.h"

#include "Game/EventKit/Pvp/GemPvpTracking.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::Services;

void BasicGemPvpLeaderboardComponent::SetEventModel(Norvex::IEventModel *model) {
    // A model that isn't an IGemModel leaves gemModel null; GenerateAndSortNewLeaderboard then
    // returns no rows.
    gemModel = dynamic_cast<IGemModel *>(model);
    Initialize();
}

void BasicGemPvpLeaderboardComponent::Initialize() {
    ranking.ResetVersion();
    GenerateAndSortNewLeaderboard();
}

BasicGemPvpLeaderboardComponent::Wrappers BasicGemPvpLeaderboardComponent::GenerateAndSortNewLeaderboard() {
    // Only a contest supplies a score id. For other models, and for null, the cast gives null and
    // Generate gets no id.
    const auto *contest = dynamic_cast<const IGemPvpContest *>(gemModel);
    const std::optional<std::string> scoreId = contest ? std::optional(contest->ProgressCoordinatorId()) : std::nullopt;
    // The null check must come first, because the arguments of Generate dereference gemModel.
    return gemModel && ranking.Generate(gemModel->GemUserEvent().get(), scoreId) ? All() : Wrappers();
}

static BasicGemPvpUserWrapper WrapperOf(const GemPvpRanking::Member &member) {
    return {{member.playerId, member.previous.rank, member.previous.score},
            {member.playerId, member.current.rank, member.current.score}};
}

BasicGemPvpLeaderboardComponent::Wrappers BasicGemPvpLeaderboardComponent::All() const {
    Wrappers all;
    std::ranges::transform(ranking.Members(), std::back_inserter(all), WrapperOf);
    return all;
}

bool BasicGemPvpLeaderboardComponent::TryGetLeaderboardList(Wrappers &list) {
    list = All();
    if (list.empty()) {
        Services::GetLogger<BasicGemPvpLeaderboardComponent>().Info(
            "BasicGemPvpLeaderboardComponent Hit fail-safe - TryGetLeaderboardList came up empty. Calling "
            "GenerateAndSortNewLeaderboard");
        list = GenerateAndSortNewLeaderboard();
    }
    return !list.empty();
}

std::optional<BasicGemPvpUserWrapper> BasicGemPvpLeaderboardComponent::GetLocalUserWrapperData() const {
    const GemPvpRanking::Member *local = ranking.LocalMember();
    return local ? std::optional(WrapperOf(*local)) : std::nullopt;
}

void BasicGemPvpLeaderboardComponent::Describe(TypeDescription<BasicGemPvpLeaderboardComponent> type) {
    type.Base<DataAsset>();
}
DESCRIBED_TYPE(BasicGemPvpLeaderboardComponent, "Tarrowby.BasicGemPvpLeaderboardComponent")

}

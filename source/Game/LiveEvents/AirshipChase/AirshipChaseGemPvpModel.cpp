/*
 * Keeps the race in step with the live-event service. A new score from the progress coordinator is
 * checked and sent off, and once that succeeds the ranking is generated again, progress is tracked
 * and the event is marked as started. The id from ProgressCoordinatorId ties these steps together:
 * it names the subscription, the entry in the event's Scores and the score that the ranking uses.
 * Activate and Refresh renew both ranking and subscription. The layer derives the state that the
 * player sees from the event's state, the started flag and the time left, and that state decides
 * whether scores are listened to at all.
 */
#include "Game/LiveEvents/AirshipChase/AirshipChaseGemPvpModel.h"

#include "Game/EventKit/Coordinators/ProgressCoordinatorIds.h"
#include "Game/EventKit/Coordinators/ProgressCoordinatorSelectorComponent.h"
#include "Game/EventKit/EventSettings.h"
#include "Game/EventKit/Gem/GemServiceWrapper.h"
#include "Game/EventKit/Gem/GemUtil.h"
#include "Game/EventKit/Pvp/PVPUserHash.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;
using enum PlayerFacingStates;

// --- Life cycle ---

void AirshipChaseGemPvpModel::Initialize(UserEvent userEvent) { AbstractGemModel::Initialize(std::move(userEvent)); }

// The flag is set before the work begins, so a repeated or nested call returns at once and the
// base class sets up its components a single time.
void AirshipChaseGemPvpModel::InitializeComponents() {
    if (std::exchange(initializedComponents, true))
        return;
    AbstractGemModel::InitializeComponents();
    InitializeProgressCoordinatorSelector();
}

void AirshipChaseGemPvpModel::Activate() {
    AbstractGemModel::Activate();
    InitializeProgressCoordinatorSelector();
    // The ranking is generated before TrackStart gets the model, so tracking that reads Ranking()
    // finds the current places.
    RegenerateLeaderboard();
    if (const auto *tracking = GetComponent<AirshipChaseGemPvpTracking>())
        tracking->TrackStart(*this);
}

void AirshipChaseGemPvpModel::Refresh() {
    AbstractGemModel::Refresh();
    RegenerateLeaderboard();
    InitializeProgressCoordinatorSelector();
    EndOnceShown();
}

void AirshipChaseGemPvpModel::Dispose() {
    AbstractGemModel::Dispose();
    TrackProgress();
    if (auto *coordinators = GetComponent<ProgressCoordinatorSelectorComponent>())
        coordinators->UnsubscribeFromScoreUpdates();
}

// An event that the base class still counts as active is inactive here once
// GemPvpRanking::IsMissed holds for it.
bool AirshipChaseGemPvpModel::IsActive() const {
    return AbstractGemModel::IsActive() && !GemPvpRanking::IsMissed(*this);
}

void AirshipChaseGemPvpModel::TrackProgress() {
    if (const auto *tracking = GetComponent<AirshipChaseGemPvpTracking>())
        tracking->TrackProgress(*this);
}

// --- Run type and scores ---

AirshipChaseRunType AirshipChaseGemPvpModel::RunType() const {
    const std::string type = RunTypeString();
    return type == "Night" || type == "1" ? AirshipChaseRunType::Night : AirshipChaseRunType::Day;
}
std::string AirshipChaseGemPvpModel::ProgressCoordinatorId() const {
    return RunType() == AirshipChaseRunType::Night ? std::string(ProgressCoordinatorIds::LEVEL_WIN)
                                                   : "firstAttemptLevelWin";
}

// Can be called repeatedly: it drops the old subscription first and makes a new one only while
// scores can count. It therefore also serves to stop listening, for example when a Refresh finds
// the event completed.
void AirshipChaseGemPvpModel::InitializeProgressCoordinatorSelector() {
    auto *coordinators = GetComponent<ProgressCoordinatorSelectorComponent>();
    if (!coordinators)
        return;
    coordinators->UnsubscribeFromScoreUpdates();
    const auto *layer = GetComponent<AirshipChaseGemPvpStandardizedEventLayer>();
    if (GemUserEvent()->State != GemUserEventState::InProgress || !layer)
        return;
    const PlayerFacingStates state = layer->CurrentState();
    // Besides PROGRESS, START has to listen too, because a win in START is what lets a player join
    // without opening the popup.
    if ((state != START && state != PROGRESS) || !GemUserEvent()->Scores)
        return;
    const std::string id = ProgressCoordinatorId();
    auto &scores = *GemUserEvent()->Scores;
    const int32_t score = scores[id];
    coordinators->SubscribeToScoreUpdates(id, score, Delegate(this, &AirshipChaseGemPvpModel::OnScoreUpdateCallback));
}

// Takes the coordinator's new score and compares it with the one stored in the event. With 4
// stored, an update to 5 is sent to the service, while another 4 only fetches the event again.
// Nothing happens if the score has no entry, the time is up or the event is over.
void AirshipChaseGemPvpModel::OnScoreUpdateCallback(int32_t updatedScore) {
    const std::string id = ProgressCoordinatorId();
    const int32_t *stored = GemUserEvent()->Scores ? GemUserEvent()->Scores->Find(id) : nullptr;
    if (!stored) {
        TypedLogger().Error("AirshipChaseGemPvpModel OnScoreUpdateCallback failed to update score, missing "
                            "progressCoordinatorId: {0} in GemUserEvent.Scores dict for model: {1}]",
                            id, GemUserEvent()->Id);
        return;
    }
    const GemUserEventState state = GemUserEvent()->State;
    // The comparison relies on the order of the enum: Completed and the values after it no longer
    // take scores.
    if (TimeLeft() <= 0 || state >= GemUserEventState::Completed) {
        TypedLogger().Info("AirshipChaseGemModel OnScoreUpdateCallback received, but did not pass validation for "
                           "progress with state {0}",
                           NameOf(state));
        return;
    }
    // The inner lambda keeps only a string_view and may run much later, so pass string literals
    // here, not temporary strings.
    const auto telling = [this](std::string_view failure) {
        return Action(this, [this, failure] { TypedLogger().Info("AirshipChaseGemModel {0}", failure); });
    };
    // The player has won nothing, but other airships may have moved on, so the event is fetched again.
    if (updatedScore == *stored) {
        const auto follow = [this](IGemModel &) {
            RegenerateLeaderboard();
            MarkAsStarted();
        };
        return Client().GetUserEvent(*this, {this, follow}, telling("OnRefreshDataFail"));
    }
    // TrackProgress also reports the event's state. With the first win that has to be START still, so MarkAsStarted
    // comes last.
    const auto move = [this] {
        RegenerateLeaderboard();
        TrackProgress();
        MarkAsStarted();
    };
    Client().UpdateScore({this, id, updatedScore}, {this, move}, telling("OnUpdateScoreFail"));
}

// Writes the flag only if it is not set yet. From then on CalculatePlayerFacingState no longer
// gives START for an event in progress.
void AirshipChaseGemPvpModel::MarkAsStarted() {
    auto *layer = GetComponent<AirshipChaseGemPvpStandardizedEventLayer>();
    if (layer && !layer->EventWasStarted())
        layer->SetEventWasStarted(true);
}

// --- The group ---

AirshipChaseGemPvpLeaderboardComponent *AirshipChaseGemPvpModel::Leaderboard() const {
    return GetComponent<AirshipChaseGemPvpLeaderboardComponent>();
}
// The pointer leads into the leaderboard component, which owns the ranking, and is null if the
// model has no such component.
const GemPvpRanking *AirshipChaseGemPvpModel::Ranking() const {
    const AirshipChaseGemPvpLeaderboardComponent *leaderboard = Leaderboard();
    return leaderboard ? &leaderboard->Ranking() : nullptr;
}
void AirshipChaseGemPvpModel::RegenerateLeaderboard() {
    if (AirshipChaseGemPvpLeaderboardComponent *leaderboard = Leaderboard())
        leaderboard->GenerateAndSortNewLeaderboard();
}

// A model of another type becomes null in the cast, and GenerateAndSortNewLeaderboard then returns
// an empty list.
void AirshipChaseGemPvpLeaderboardComponent::SetEventModel(IEventModel *newModel) {
    model = dynamic_cast<AirshipChaseGemPvpModel *>(newModel);
    Initialize();
}
void AirshipChaseGemPvpLeaderboardComponent::Initialize() {
    ranking.ResetVersion();
    GenerateAndSortNewLeaderboard();
}

AirshipChaseGemPvpLeaderboardComponent::Wrappers
AirshipChaseGemPvpLeaderboardComponent::GenerateAndSortNewLeaderboard() {
    // The condition runs first, so All() reads the members that Generate has just sorted. Without
    // a model Generate is not called at all.
    return model && ranking.Generate(model->GemUserEvent().get(), model->ProgressCoordinatorId()) ? All() : Wrappers();
}

// Builds both halves from the same member. They share player id, hash and the local flag, and
// differ only in rank, position and progress, so a view can show the move from the previous
// standing to the current one.
AirshipChaseGemPvpWrapperData
AirshipChaseGemPvpLeaderboardComponent::WrapperOf(const GemPvpRanking::Member &member) const {
    const uint32_t hash = CalculatePvpUserHash(model->GemUserEvent()->Id, member.playerId);
    const auto dataOf = [&](const GemPvpRanking::Standing &standing) {
        IBasicPVPModel::UserData data;
        data.playerId = member.playerId;
        data.isLocalPlayer = member.isLocalPlayer;
        data.rank = standing.rank;
        data.position = standing.position;
        data.progress = standing.score;
        data.hash = hash;
        return data;
    };
    return {dataOf(member.current), dataOf(member.previous)};
}

AirshipChaseGemPvpLeaderboardComponent::Wrappers AirshipChaseGemPvpLeaderboardComponent::All() const {
    Wrappers all;
    for (const GemPvpRanking::Member &member : ranking.Members())
        all.push_back(WrapperOf(member));
    return all;
}

// Reads the ranking as it stands and generates it only if that gives no members, so a caller may
// come before the first generation. The list is overwritten in either case.
bool AirshipChaseGemPvpLeaderboardComponent::TryGetLeaderboardList(Wrappers &list) {
    list = All();
    if (list.empty()) {
        Services::GetLogger<AirshipChaseGemPvpLeaderboardComponent>().Info(
            "AirshipChaseGemPvpLeaderboardComponent Hit fail-safe - TryGetLeaderboardList came up empty. Calling "
            "GenerateAndSortNewLeaderboard");
        list = GenerateAndSortNewLeaderboard();
    }
    return !list.empty();
}

std::optional<AirshipChaseGemPvpWrapperData> AirshipChaseGemPvpLeaderboardComponent::GetLocalUserWrapperData() const {
    const GemPvpRanking::Member *local = ranking.LocalMember();
    return local ? std::optional(WrapperOf(*local)) : std::nullopt;
}

void AirshipChaseGemPvpLeaderboardComponent::Describe(TypeDescription<AirshipChaseGemPvpLeaderboardComponent> type) {
    type.Base<DataAsset>();
}
DESCRIBED_TYPE(AirshipChaseGemPvpLeaderboardComponent, "Tarrowby.AirshipChaseGemPvpLeaderboardComponent")

// --- The state that the player sees ---

std::optional<PlayerFacingStates> AirshipChaseGemPvpStandardizedEventLayer::CalculatePlayerFacingState() const {
    // The started flag is tested before the time. An event in progress that has not been started
    // is START whatever time is left; a started one is PROGRESS with 1 left and goes to ClaimOrEnd
    // with 0.
    switch (Model()->GemUserEvent()->State) {
    case GemUserEventState::Upcoming:
    case GemUserEventState::Ready:
    case GemUserEventState::AwaitingGroup:
    case GemUserEventState::Rewarded:
        return END;
    case GemUserEventState::InProgress:
        if (!EventWasStarted())
            return START;
        return Model()->TimeLeft() > 0 ? PROGRESS : ClaimOrEnd();
    case GemUserEventState::Completed:
        return ClaimOrEnd();
    }
    // Reached only by a state that no case names; the caller then gets no value instead of a
    // guess.
    return std::nullopt;
}

// Looks at KNOWN and not at the started flag, since MarkAsStarted can start the event before any
// popup has been seen.
bool AirshipChaseGemPvpStandardizedEventLayer::MustPopOnActivate() const {
    const PlayerFacingStates state = CurrentState();
    return (state == START || state == PROGRESS) && AutoPopupOnActivate() && !Model()->GetStateData<bool>(KNOWN, false);
}

// Checks first, so that the state data is written once and not with each popup.
void AirshipChaseGemPvpStandardizedEventLayer::MarkAsKnown() {
    if (!Model()->GetStateData<bool>(KNOWN, false))
        Model()->SetStateData(KNOWN, true);
}

void AirshipChaseGemPvpStandardizedEventLayer::Describe(
    TypeDescription<AirshipChaseGemPvpStandardizedEventLayer> type) {
    type.Base<GemPvpStandardizedEventLayer>();
}
DESCRIBED_TYPE(AirshipChaseGemPvpStandardizedEventLayer, "Tarrowby.AirshipChaseGemPvpStandardizedEventLayer")

// --- The prize ---

bool AirshipChaseGemPvpModel::IsForceClaimActive() const {
    // Completion alone is not enough: the setting must be on and at least one reward must still be
    // available, or there would be nothing to claim.
    return IsActive() && GemUserEvent()->State == GemUserEventState::Completed && ForceClaim() &&
           !GemUtil::GetAvailableRewardIds(GemUserEvent().get()).empty();
}

void AirshipChaseGemPvpModel::ClaimFinalRewards(Action success, Action fail) {
    if (GemUserEvent()->State != GemUserEventState::Completed)
        return;
    // Progress is tracked before the caller's callback runs, so whatever that callback does to the
    // event comes after the report. Both callbacks are copied into the lambdas, because the answer
    // may arrive after this method has returned.
    const auto tell = [this, success] {
        TrackProgress();
        success();
    };
    const auto giveUp = [this, fail] {
        const auto &event = *GemUserEvent();
        TypedLogger().Warn("AirshipChaseGemPvpModel OnClaimRewardFail for {0} : {1} : {2}", event.Id, event.Uuid,
                           NameOf(event.State));
        fail();
    };
    Client().ClaimReward({this, GemUtil::GetAvailableRewardIds(GemUserEvent().get())}, {this, tell}, {this, giveUp});
}

void AirshipChaseGemPvpModel::Describe(TypeDescription<AirshipChaseGemPvpModel> type) {
    // The setting names have to match those that RunTypeString and ForceClaim read in the header.
    type.Base<AbstractGemModel>().Mark(EventSettings().Has<std::string>("runType").Has<bool>("forceClaim"));
}
DESCRIBED_TYPE(AirshipChaseGemPvpModel, "Tarrowby.AirshipChaseGemPvpModel")

}

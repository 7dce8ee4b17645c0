/*
 * Keeps one player's entry in a group ranking in step with the live-event servers, from joining to
 * claiming the prize. A progress coordinator reports new totals to OnScoreUpdateCallback, which
 * sends them on; once the server accepts one, the ranking is rebuilt and the gain tracked. The
 * first key of the event's Scores decides which coordinator counts, and this id is cached and
 * shared by the score, view and reward lookups. SetupCoordinator subscribes only while the event
 * is InProgress, so it has to run again after joining and after a refresh. The rainbow cake model
 * adds round counters, a lent start reward and a stricter IsActive.
 */
#include "Game/LiveEvents/Leaderboards/LeaderboardEventGemPvpModel.h"

#include "Game/EventKit/Coordinators/LeaderboardProgressCoordinators.h"
#include "Game/EventKit/Coordinators/ProgressCoordinatorSelectorComponent.h"
#include "Game/EventKit/EventSettings.h"
#include "Game/EventKit/Gem/GemServiceWrapper.h"
#include "Game/EventKit/Gem/GemUtil.h"
#include "Game/LiveEvents/Leaderboards/BasicGemPvpLeaderboardComponent.h"
#include "Game/LiveEvents/Leaderboards/LeaderboardEventComponents.h"
#include "Game/Player/Stats.h"
#include "Game/Player/User.h"
#include "Game/Player/Worlds/SuperRainbowCake.h"
#include "Game/Rewards/Tables/NestedPayoutUtil.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// --- Components ---

BasicGemPvpLeaderboardComponent *LeaderboardEventGemPvpModel::Leaderboard() const {
    // The three getters here look the component up at each call and can give null, so callers test
    // the result before use.
    return GetComponent<BasicGemPvpLeaderboardComponent>();
}
LeaderboardEventGemPvpPrerequisiteComponent *LeaderboardEventGemPvpModel::Prerequisite() const {
    return GetComponent<LeaderboardEventGemPvpPrerequisiteComponent>();
}
ProgressCoordinatorSelectorComponent *LeaderboardEventGemPvpModel::Coordinators() const {
    return GetComponent<ProgressCoordinatorSelectorComponent>();
}

// --- Lifecycle ---

void LeaderboardEventGemPvpModel::Initialize(UserEvent userEvent) {
    // ProgressCoordinatorId reads Scores only while the cache is empty, so an id left from an
    // earlier user event would hide the key of the new one.
    cachedProgressCoordinatorId.clear();
    AbstractGemModel::Initialize(std::move(userEvent));
}

void LeaderboardEventGemPvpModel::InitializeComponents() {
    // std::exchange sets the flag and returns its old value, so the first call goes on and later
    // ones stop here. After that, OnJoined and Refresh call SetupCoordinator directly.
    if (std::exchange(initializedComponents, true))
        return;
    AbstractGemModel::InitializeComponents();
    SetupCoordinator();
}

bool LeaderboardEventGemPvpModel::IsActive() const {
    // Ready counts as active here, before the player has joined. RainbowCakeLeaderboardGemPvpModel
    // takes that state out again.
    return (IsReady() || IsRunning()) && !GemPvpRanking::IsMissed(*this) && FeatureServiceReady();
}

// There are two ways in. Without a prerequisite the player joins at once with score 0 and no score
// is sent from here. With one, the prerequisite score is sent first and OnJoined waits for the
// server's answer.
void LeaderboardEventGemPvpModel::Activate() {
    AbstractGemModel::Activate();
    if (!HasPrerequisiteScoreReq()) {
        SetStateData("currentWinStreak", StartingWinStreakOverride());
        return OnJoined(0);
    }
    // The player's first score is what he has done for the prerequisite.
    const int32_t score = Prerequisite() ? Prerequisite()->CachedPrerequisiteScore() : 0;
    const auto *stats = ServiceRef<User>()->GetComponent<Stats>();
    // The streak carried into the ranking is capped by the prerequisite score: a streak of 7 with
    // a score of 3 starts at 3. Without Stats it starts at 0.
    const int32_t streak = std::min(stats ? stats->CurrentWinStreak() : 0, score);
    // Only an override above 0 replaces the player's own streak; the default of 0 means that none
    // is set.
    SetStateData("currentWinStreak", StartingWinStreakOverride() > 0 ? StartingWinStreakOverride() : streak);
    // On failure this only logs, so OnJoined doesn't run and no start is tracked, although the
    // streak above is already stored.
    Client().UpdateScore({this, ProgressCoordinatorId(), score}, {this, [this, score] { OnJoined(score); }},
                         Telling("OnUpdateScoreFail"));
}

void LeaderboardEventGemPvpModel::OnJoined(int32_t activatedScore) {
    // An earlier call may have returned before subscribing because the event wasn't InProgress
    // yet, so the setup is repeated now that the player has joined.
    SetupCoordinator();
    RegenerateLeaderboard();
    if (auto *layer = GetComponent<LeaderboardEventGemPvpStandardizedEventLayer>())
        layer->StartEvent();
    if (const auto *tracking = GetComponent<LeaderboardEventGemPvpTracking>())
        tracking->TrackStart(*this, activatedScore);
    // The whole starting score is reported as the gain, for instance 3 for a player who brings 3
    // from the prerequisite.
    TrackProgress(activatedScore, ROUND_START);
}

void LeaderboardEventGemPvpModel::Refresh() {
    AbstractGemModel::Refresh();
    if (Prerequisite())
        Prerequisite()->StartCounting();
    RegenerateLeaderboard();
    // Repeating this at each refresh leaves no second subscription, since SetupCoordinator drops
    // the old one first. It also hands the coordinator the refreshed score to count from.
    SetupCoordinator();
    EndOnceShown();
}

void LeaderboardEventGemPvpModel::Dispose() {
    AbstractGemModel::Dispose();
    // The subscription calls a method of this model, so it must end when the model does.
    if (auto *coordinators = Coordinators())
        coordinators->UnsubscribeFromScoreUpdates();
    // The end of the round is reported here only if the reward wasn't claimed, with a gain of 0
    // because nothing was scored.
    if (!HasClaimedReward())
        TrackProgress(0, ROUND_END);
}

// --- Scores ---

std::string LeaderboardEventGemPvpModel::PrerequisiteProgressCoordinatorId() const {
    return ConfigData<std::string>("prerequisiteScoreType", std::string(ProgressCoordinatorIds::LEVEL_WIN));
}
bool LeaderboardEventGemPvpModel::PrerequisiteScoreComplete() const {
    // A model without the prerequisite component counts as complete. With a requirement of 5, a
    // score of 4 is not enough and 5 is.
    return !Prerequisite() || Prerequisite()->CachedPrerequisiteScore() >= PrerequisiteScoreReq();
}

std::string LeaderboardEventGemPvpModel::ProgressCoordinatorId() const {
    const auto &scores = GemUserEvent()->Scores;
    // Once read, the id stays fixed until Initialize clears it, even if keys are added to Scores.
    if (cachedProgressCoordinatorId.empty() && scores && !scores->empty())
        cachedProgressCoordinatorId = scores->begin()->first;
    // The fallback isn't cached, so a key that arrives in Scores later still takes over.
    return cachedProgressCoordinatorId.empty() ? std::string(ProgressCoordinatorIds::LEVEL_WIN)
                                               : cachedProgressCoordinatorId;
}

int32_t LeaderboardEventGemPvpModel::GetCurrentScore() const {
    const auto &scores = GemUserEvent()->Scores;
    const int32_t *score = scores ? scores->Find(ProgressCoordinatorId()) : nullptr;
    return score ? *score : 0;
}

void LeaderboardEventGemPvpModel::SetupCoordinator() {
    ProgressCoordinatorSelectorComponent *coordinators = Coordinators();
    if (!coordinators)
        return;
    const std::string id = ProgressCoordinatorId();
    coordinators->UnsubscribeFromScoreUpdates();
    // The coordinator gets its settings in every state, but reports scores only while the event is
    // InProgress. The context is a temporary destroyed at the end of this statement, so an
    // override of CreateProgressCoordinatorDataContext must not return null, and the receiver must
    // not hold on to a reference to it.
    coordinators->SetProgressCoordinatorData(id,
                                             *CreateProgressCoordinatorDataContext(id, ProgressCoordinatorConfig()));
    if (GemUserEvent()->State != GemUserEventState::InProgress)
        return;
    // OnScoreUpdateCallback refuses an id that has no entry in Scores, so a new ranking needs this
    // 0 before the first update. For empty Scores the id is the LEVEL_WIN fallback, which thereby
    // becomes the first key.
    if (GemUserEvent()->Scores && !GemUserEvent()->Scores->contains(id))
        (*GemUserEvent()->Scores)[id] = 0;
    coordinators->SubscribeToScoreUpdates(id, GetCurrentScore(),
                                          Delegate(this, &LeaderboardEventGemPvpModel::OnScoreUpdateCallback));
}

// Receives the new total, not the gain. Updates without a score entry, after the time is up or
// from Completed onwards are logged and dropped, so nothing is sent for them.
void LeaderboardEventGemPvpModel::OnScoreUpdateCallback(int32_t updatedScore) {
    const std::string id = ProgressCoordinatorId();
    const auto &scores = GemUserEvent()->Scores;
    if (!scores || !scores->contains(id)) {
        TypedLogger().Error("LeaderboardEventGemPvpModel has no score {0} in event {1}", id, GemUserEvent()->Id);
        return;
    }
    const GemUserEventState state = GemUserEvent()->State;
    // The comparison relies on the order of the enum: states that come after Completed are refused
    // as well.
    if (TimeLeft() <= 0 || state >= GemUserEventState::Completed) {
        TypedLogger().Info("LeaderboardEventGemPvpModel OnScoreUpdateCallback received, but did not pass validation "
                           "for progress with state {0}",
                           NameOf(state));
        return;
    }
    // With a stored score of 12 and an update to 15 this is 3. It is worked out before the
    // request, because the stored score may already be the new one when the answer comes.
    const int32_t delta = updatedScore - GetCurrentScore();
    // The player has won nothing, so this only fetches the scores of the others.
    if (delta == 0)
        return Client().GetUserEvent(*this, {this, [this](IGemModel &) { RegenerateLeaderboard(); }},
                                     Telling("OnRefreshDataFail"));
    // The ranking is rebuilt before tracking, so that a report reading Ranking() finds the new
    // places.
    const auto follow = [this, delta] {
        RegenerateLeaderboard();
        TrackProgress(delta, SCORE_UPDATE);
    };
    // The server gets the total, while the delta is kept for tracking alone.
    Client().UpdateScore({this, id, updatedScore}, {this, follow}, Telling("OnUpdateScoreFail"));
}

Action LeaderboardEventGemPvpModel::Telling(std::string_view failure) {
    // The lambda copies the view but not the text behind it, so callers must pass text that
    // outlives the request. String literals, as used throughout here, do.
    return {this, [this, failure] { TypedLogger().Info("LeaderboardEventGemPvpModel {0}", failure); }};
}

void LeaderboardEventGemPvpModel::RegenerateLeaderboard() {
    if (BasicGemPvpLeaderboardComponent *leaderboard = Leaderboard())
        leaderboard->GenerateAndSortNewLeaderboard();
}

// --- Texts and icons of what counts ---

BaseProgressCoordinatorComponent *LeaderboardEventGemPvpModel::ProgressCoordinator() const {
    const auto *coordinators = Coordinators();
    return coordinators ? coordinators->TryGetProgressCoordinatorComponent(ProgressCoordinatorId()) : nullptr;
}
// Like ProgressCoordinator, but searches the prerequisite component's own selector with the
// prerequisite's id. Null if any link in that chain is absent.
static BaseProgressCoordinatorComponent *PrerequisiteCoordinatorOf(const LeaderboardEventGemPvpModel &model) {
    const auto *prerequisite = model.GetComponent<LeaderboardEventGemPvpPrerequisiteComponent>();
    const auto *coordinators = prerequisite ? prerequisite->PrerequisiteProgressCoordinatorSelector() : nullptr;
    return coordinators ? coordinators->TryGetProgressCoordinatorComponent(model.PrerequisiteProgressCoordinatorId())
                        : nullptr;
}

ILeaderboardEventGemPvpProgressCoordinator *LeaderboardEventGemPvpModel::TryGetLeaderboardProgressCoordinator() const {
    // A dynamic_cast of null gives null, so one test by the caller covers both a missing
    // coordinator and one that doesn't implement the ranking interface.
    return dynamic_cast<ILeaderboardEventGemPvpProgressCoordinator *>(ProgressCoordinator());
}
const ILeaderboardEventGemPvpProgressCoordinator *
LeaderboardEventGemPvpModel::TryGetLeaderboardPrerequisiteProgressCoordinator() const {
    return dynamic_cast<const ILeaderboardEventGemPvpProgressCoordinator *>(PrerequisiteCoordinatorOf(*this));
}
IProgressCoordinatorComponent *LeaderboardEventGemPvpModel::TryGetLeaderboardProgressCoordinatorComponent() const {
    // The cast serves only as a test: a coordinator that isn't made for rankings is reported as
    // null, even though it exists.
    return TryGetLeaderboardProgressCoordinator() ? ProgressCoordinator() : nullptr;
}

const LeaderboardEventGemPvpProgressViewData *LeaderboardEventGemPvpModel::TryGetViewData() const {
    const auto *coordinator = PrerequisiteScoreComplete() ? TryGetLeaderboardProgressCoordinator()
                                                          : TryGetLeaderboardPrerequisiteProgressCoordinator();
    return coordinator ? coordinator->TryGetViewData() : nullptr;
}
Hostside::Sprite *LeaderboardEventGemPvpModel::ProgressSprite() const {
    const LeaderboardEventGemPvpProgressViewData *data = TryGetViewData();
    return data ? data->ProgressSprite.Get() : nullptr;
}

// --- Ranks and rewards ---

LeaderboardEventGemPvpRewardWrapper
LeaderboardEventGemPvpModel::TryGetPotentialRewardWrapper(int32_t currentRank) const {
    using namespace Kelvane::GemSdk;
    const auto &definition = GemUserEvent()->Event;
    if (!definition || !definition->Rewards)
        return {};
    // The first reward that fits is taken, so overlapping ranges depend on the order of the map.
    // Both bounds are inclusive: with minPosition 4 and maxPosition 10, ranks 4 and 10 match and
    // 11 doesn't. Rewards that lack a bound are skipped.
    for (const auto &[id, reward] : *definition->Rewards) {
        const int32_t *first = reward.AtScores ? reward.AtScores->Find("minPosition") : nullptr;
        const int32_t *last = reward.AtScores ? reward.AtScores->Find("maxPosition") : nullptr;
        if (reward.Type != GemEventRewardType::Final || !first || !last || currentRank < *first || currentRank > *last)
            continue;
        // AtScores can't be null here, since both bounds were found in it. The cached id is read
        // directly, so no score requirement is checked until ProgressCoordinatorId has filled the
        // cache.
        const int32_t *needed =
            cachedProgressCoordinatorId.empty() ? nullptr : reward.AtScores->Find(cachedProgressCoordinatorId);
        if (needed) {
            TypedLogger().Error("LeaderboardEventGemPvpModel TryGetPotentialRewardWrapper detected a {0} req for "
                                "reward: {1}. This is not communicated to players by event UI.",
                                cachedProgressCoordinatorId, id);
            // A reward whose score requirement isn't met is passed over, and a later one may still
            // match the rank.
            if (GetCurrentScore() < *needed)
                continue;
        }
        RewardModels rewards;
        if (reward.Items)
            for (const auto &[key, quantity] : *reward.Items)
                rewards.emplace_back(key, quantity);
        // A range of 2 to 2 is a podium reward; 1 to 3 covers several ranks and 4 to 4 lies below
        // the podium, so neither is.
        return {.IsPodiumReward = *first == *last && *first >= 1 && *first <= 3,
                .RewardModels = NestedPayoutUtil::ExpandRewards(rewards, RewardSeed({id}))};
    }
    // No reward fits this rank. The empty wrapper's IsValid() is false.
    return {};
}

bool LeaderboardEventGemPvpModel::IsForceClaimActive() const {
    // A reward must still be available, or a player with nothing to take would be held in a result
    // that can't be closed.
    return IsActive() && GemUserEvent()->State == GemUserEventState::Completed && ForceClaim() &&
           !GemUtil::GetAvailableRewardIds(GemUserEvent().get()).empty();
}

void LeaderboardEventGemPvpModel::ClaimFinalRewards(Action success, Action fail) {
    // One request claims all rewards that are available at this moment.
    if (GemUserEvent()->State == GemUserEventState::Completed)
        Client().ClaimReward({this, GemUtil::GetAvailableRewardIds(GemUserEvent().get())}, std::move(success),
                             std::move(fail));
}

// --- For analytics ---

const GemPvpRanking *LeaderboardEventGemPvpModel::Ranking() const {
    const BasicGemPvpLeaderboardComponent *leaderboard = Leaderboard();
    // The ranking still belongs to the leaderboard component, so callers shouldn't keep the
    // pointer beyond its life.
    return leaderboard ? &leaderboard->Ranking() : nullptr;
}

static bool HasFirstWinMultiplier(const LeaderboardEventGemPvpModel &model,
                                  const BaseProgressCoordinatorComponent *coordinator) {
    const auto *wins = dynamic_cast<const IFirstWinMultiplierTracking *>(coordinator);
    // The state test lets Ready through as well as InProgress, so the multiplier can be reported
    // before the ranking starts. Coordinators without the tracking interface give false.
    return model.GemUserEvent()->State <= GemUserEventState::InProgress && wins && wins->FirstWinMultiplierActive();
}
bool LeaderboardEventGemPvpModel::AnalyticsFirstWinMultiplierActive() const {
    return HasFirstWinMultiplier(*this, ProgressCoordinator());
}
bool LeaderboardEventGemPvpModel::AnalyticsPrerequisiteFirstWinMultiplierActive() const {
    return HasFirstWinMultiplier(*this, PrerequisiteCoordinatorOf(*this));
}

void LeaderboardEventGemPvpModel::TrackProgress(int32_t scoreDelta, std::string_view actionContext) {
    if (const auto *tracking = GetComponent<LeaderboardEventGemPvpTracking>())
        tracking->TrackProgress(*this, scoreDelta, actionContext);
}

void LeaderboardEventGemPvpModel::Describe(TypeDescription<LeaderboardEventGemPvpModel> type) {
    // These names must match the strings that the getters pass to ConfigData, and the types must
    // agree too. A new setting needs both places changed together.
    type.Base<AbstractGemModel>().Mark(
        EventSettings()
            .Has<std::string>("prerequisiteScoreType", "leaderboardTitleKey")
            .Has<int32_t>("prerequisiteScoreReq", "startingWinStreakOverride")
            .Has<Dictionary>("prerequisiteProgressCoordinatorConfig", ProgressCoordinatorSettings())
            .Has<Dictionary>("progressCoordinatorConfig", ProgressCoordinatorSettings())
            .Has<bool>("forceClaim"));
}
DESCRIBED_TYPE(LeaderboardEventGemPvpModel, "Tarrowby.LeaderboardEventGemPvpModel")

void LeaderboardMultiplierGemPvpModel::Describe(TypeDescription<LeaderboardMultiplierGemPvpModel> type) {
    type.Base<LeaderboardEventGemPvpModel>().Mark(EventSettings().Has<bool>("animateDesperateBuyBanner"));
}
DESCRIBED_TYPE(LeaderboardMultiplierGemPvpModel, "Tarrowby.LeaderboardMultiplierGemPvpModel")

// --- The contest for super rainbow cakes ---

void RainbowCakeLeaderboardGemPvpModel::Initialize(UserEvent userEvent) {
    LeaderboardEventGemPvpModel::Initialize(std::move(userEvent));
    levelHandlers.Add<MatchGame::LevelLoadComplete>(this, &RainbowCakeLeaderboardGemPvpModel::OnLevelLoaded);
    levelHandlers.Add<MatchGame::LevelPreWinEvent>(this, &RainbowCakeLeaderboardGemPvpModel::OnLevelPreWin);
}
void RainbowCakeLeaderboardGemPvpModel::Dispose() {
    LeaderboardEventGemPvpModel::Dispose();
    // The handlers call methods of this model, so they are taken off the bus when it is disposed
    // of.
    levelHandlers.Remove();
}

bool RainbowCakeLeaderboardGemPvpModel::IsActive() const {
    // Stricter than the base class: an event that is merely Ready isn't active, which also keeps
    // CountRound from counting rounds before the start.
    return GemUserEvent()->State != GemUserEventState::Ready && LeaderboardEventGemPvpModel::IsActive();
}

void RainbowCakeLeaderboardGemPvpModel::CountRound(std::string_view all, std::string_view withCake) {
    if (!IsActive())
        return;
    SetStateData(all, GetStateData<int32_t>(all, 0) + 1);
    // From 4 rounds with 1 of them with the cake, a level with the cake leads to 5 and 2, and one
    // without it to 5 and 1.
    if (SuperRainbowCakeHelper::IsSRCActiveInCurrentLevel())
        SetStateData(withCake, GetStateData<int32_t>(withCake, 0) + 1);
}

std::optional<RewardModel> RainbowCakeLeaderboardGemPvpModel::StartReward() const {
    const auto configured = ConfigData<Dictionary>("startReward", nullptr);
    // The switch and the reward are separate settings, so a configured reward can be turned off
    // without deleting it.
    if (!ConfigData<bool>("startRewardEnabled", false) || !configured)
        return std::nullopt;
    RewardModel reward;
    reward.FromObject(configured);
    // A reward without a key or with a quantity of 0 or less counts as none, so callers needn't
    // check either.
    return reward.Key.empty() || reward.Quantity <= 0 ? std::nullopt : std::optional(reward);
}

std::unique_ptr<BaseProgressCoordinatorDataContext>
RainbowCakeLeaderboardGemPvpModel::CreateProgressCoordinatorDataContext(std::string_view coordinatorId,
                                                                        const Dictionary &data) {
    // Only this coordinator needs the extra data below; other ids get the context of the base
    // class.
    if (coordinatorId != "rainbowCakePower")
        return LeaderboardEventGemPvpModel::CreateProgressCoordinatorDataContext(coordinatorId, data);
    auto context = std::make_unique<LeaderboardBreakerEffectProgressCoordinatorDataContext>(data);
    // Duration() is in milliseconds: 86,400,000 becomes 86,400 seconds.
    context->LeaderboardDurationSeconds = Duration() / 1000;
    if (const std::optional<RewardModel> lent = StartReward()) {
        context->StartRewardKey = lent->Key;
        // Minutes become seconds, so 30 gives 1800. The cast comes before the multiplication so
        // that the product is computed in 64 bits.
        context->StartRewardDurationSeconds = int64_t(lent->Quantity) * 60;
        const auto strategy = ServiceRef<IRewardService>()->GetReward(lent->Key);
        const std::string name = strategy ? strategy->DisplayNameKey() : "";
        // The name stays empty if the reward service doesn't know the key or has no name for it,
        // and an empty key is never sent for translation.
        context->StartRewardName = name.empty() ? "" : Services::Translation()->Translate(name);
    }
    return context;
}

void RainbowCakeLeaderboardGemPvpModel::Describe(TypeDescription<RainbowCakeLeaderboardGemPvpModel> type) {
    // These settings come on top of those of the base class. The contents of startReward are read
    // by RewardModel::FromObject in StartReward.
    type.Base<LeaderboardEventGemPvpModel>().Mark(EventSettings()
                                                      .Has<Dictionary>("startReward", RewardSettings())
                                                      .Has<bool>("startRewardEnabled", "startEventOnSRCUnlock"));
}
DESCRIBED_TYPE(RainbowCakeLeaderboardGemPvpModel, "Tarrowby.RainbowCakeLeaderboardGemPvpModel")

}

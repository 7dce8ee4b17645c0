/*
 * Runs the race on trophies that are counted on the device. Loading a level stores the attempt and
 * the difficulty, and the win that follows looks up trophies and crown for them, adds them to the
 * player's state and, with the first trophies, starts the event through the layer. Places are not
 * stored but worked out from the leaderboard's distinct scores whenever they are asked for; only
 * the last place is remembered, for comparison. The tracking class reports these shared places,
 * and the validator at the end decides whether a user event of the race can be accepted.
 */
#include "Game/LiveEvents/AirshipChase/AirshipChasePVPModel.h"

#include "Game/EventKit/Components/FeaturePreWarmer.h"
#include "Game/EventKit/EventSettings.h"
#include "Game/EventKit/EventValidators.h"
#include "Game/EventKit/Gem/TBGemModelManager.h"
#include "Game/EventKit/Pvp/BasePVPTracking.h"
#include "Game/Events/WorldEvents.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Levels.h"
#include "Game/Player/Records/PvpStates.h"
#include "Game/Player/User.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Assets/FeatureService.h"
#include "Engine/LiveEvents/IPvpStandardizedEventLayer.h"
#include "Foundation/Describe.h"

#include <set>

namespace Tarrowby {

using namespace Norvex;

// --- State and run type ---

std::unique_ptr<BasePVPState> AirshipChasePVPModel::CreatePVPState(const Dictionary &pvp) const {
    // OnLevelPreWin casts State() to this type and awards nothing if the cast fails, so the two
    // must stay in step.
    return std::make_unique<AirshipChasePvpState>(pvp, Id());
}

AirshipChaseRunType AirshipChasePVPModel::RunType() const {
    if (!runType)
        runType = FindRunType();
    return *runType;
}

// Night needs an entry with an attempt above 1 and more than 0 trophies. A table with 10 trophies
// for attempt 1 and 5 for attempt 2 gives Night; with 0 for attempt 2 it gives Day. An empty table
// counts as Night.
AirshipChaseRunType AirshipChasePVPModel::FindRunType() const {
    const List trophies = TrophyTable::Of(ConfigTree()).Entries();
    if (trophies.IsEmpty())
        return AirshipChaseRunType::Night;
    for (const Value &entry : trophies) {
        const Dictionary values = entry.IsDictionary() ? entry.AsDictionary() : nullptr;
        if (TrophyTable::NumberOf(values, TrophyTable::KEY_ATTEMPT) > 1 &&
            TrophyTable::NumberOf(values, TrophyTable::KEY_TROPHIES) > 0)
            return AirshipChaseRunType::Night;
    }
    return AirshipChaseRunType::Day;
}

// The race stays inactive until its pre-warmer has finished, and also if the component is missing.
bool AirshipChasePVPModel::IsActive() const {
    const auto *preWarmer = GetComponent<FeaturePreWarmer>();
    return BasicPVPModel::IsActive() && preWarmer && preWarmer->IsPreWarmed();
}

// The layer is looked up after the base class has set up its data. The model doesn't own it, and
// it may be null.
void AirshipChasePVPModel::InitializeData() {
    BasicPVPModel::InitializeData();
    pvpStandardizedEventLayer = GetComponent<IPvpStandardizedEventLayer>();
}

// --- Levels ---

void AirshipChasePVPModel::AddEventListeners() {
    BasicPVPModel::AddEventListeners();
    levelHandlers.Add<LevelLoadedPreAttemptIncrement>(this, &AirshipChasePVPModel::OnLevelLoaded);
    levelHandlers.Add<MatchGame::LevelPreWinEvent>(this, &AirshipChasePVPModel::OnLevelPreWin);
}

void AirshipChasePVPModel::RemoveEventListeners() { levelHandlers.Remove(); }

// A missing layer counts as END, so a true result also guarantees that pvpStandardizedEventLayer
// is set.
bool AirshipChasePVPModel::CanMakeProgressOnLevelWin() const {
    const PlayerFacingStates state =
        pvpStandardizedEventLayer ? pvpStandardizedEventLayer->CurrentState() : PlayerFacingStates::END;
    return (state == PlayerFacingStates::START || state == PlayerFacingStates::PROGRESS) &&
           BasicPVPModel::CanMakeProgressOnLevelWin();
}

// The crown is set even if the entry gives no trophies, so callers have to look at both results.
int32_t AirshipChasePVPModel::GetNumTrophiesForAttempt(int32_t attempt, int32_t levelDifficulty,
                                                       std::string &crownType) const {
    const Dictionary entry = TrophyTable::Of(ConfigTree()).Find(attempt, levelDifficulty);
    crownType = TrophyTable::CrownTypeOf(entry);
    return TrophyTable::NumberOf(entry, TrophyTable::KEY_TROPHIES);
}

// Both values are kept here because the win handler needs them later. A level with 2 failed
// attempts is being played for the 3rd time, so currentAttempt becomes 3.
void AirshipChasePVPModel::OnLevelLoaded() {
    currentAttempt = Progression().Levels()[Level().CurrentLevel()].FailedAttemptsToWin() + 1;
    currentLevelDifficulty = Level().DifficultyIndicator();
    RefreshLastProgress();
}

// Trophies and crown are handled separately, as a table entry may give either without the other. A
// win that gives neither leaves the last received values as they were.
void AirshipChasePVPModel::OnLevelPreWin() {
    const auto *flight = dynamic_cast<AirshipChasePvpState *>(State());
    if (!flight || !CanMakeProgressOnLevelWin())
        return;
    std::string crownType;
    const int32_t trophies = GetNumTrophiesForAttempt(currentAttempt, currentLevelDifficulty, crownType);
    if (trophies > 0) {
        flight->SetTrophies(flight->Trophies() + trophies);
        lastTrophiesReceived = trophies;
    }
    if (!crownType.empty()) {
        flight->IncrementCrown(crownType);
        lastCrownReceived = crownType;
    }
    // Applies the new trophies and crown before the event is started.
    Player().ApplyChanges();
    // The player joins with the first trophies.
    if (trophies > 0)
        pvpStandardizedEventLayer->StartEvent();
}

// --- Places ---

std::map<int32_t, int32_t> AirshipChasePVPModel::GetPositionsByUniqueScores() {
    std::set<int32_t, std::greater<>> scores;
    for (const ItemData &row : GetLeaderboardList())
        scores.insert(row.curData.progress);
    std::map<int32_t, int32_t> positions;
    for (const int32_t score : scores)
        positions[score] = int32_t(positions.size()) + 1;
    return positions;
}

int32_t AirshipChasePVPModel::LocalPlayerScore() {
    const ItemData *own = LocalItem();
    return own ? own->curData.progress : 0;
}
// Finds the place by score and not by row, which is how tied players come to share it.
int32_t AirshipChasePVPModel::CurrentAirshipChasePosition() {
    const std::map<int32_t, int32_t> positions = GetPositionsByUniqueScores();
    const auto own = positions.find(LocalPlayerScore());
    return own == positions.end() ? 0 : own->second;
}

// Clears the crown and trophies together with the base class's progress, so that a win is not
// shown twice.
void AirshipChasePVPModel::RefreshLastEventProgress() {
    BasicPVPModel::RefreshLastEventProgress();
    lastCrownReceived.clear();
    lastTrophiesReceived = 0;
}
// Without a state the last place is left alone. Otherwise the present place becomes the one that
// later changes are compared with.
void AirshipChasePVPModel::RefreshLastLocalPlayerProgress() {
    BasicPVPModel::RefreshLastLocalPlayerProgress();
    if (State())
        lastAirshipChasePosition = CurrentAirshipChasePosition();
}

// Uses only the first entry of the final rewards, and returns an empty list if there is no event
// or no entry.
RewardModels AirshipChasePVPModel::GetFinalRewardList() const {
    const IPVPEvent *event = PvpEvent();
    if (!event || event->FinalRewards().empty())
        return {};
    const auto &rewards = event->FinalRewards().front().Rewards();
    return RewardModels(rewards.begin(), rewards.end());
}

void AirshipChasePVPModel::Describe(TypeDescription<AirshipChasePVPModel> type) {
    type.Base<BasicPVPModel>().Mark(EventSettings().Has<List>("trophies", TrophyTable::EntrySettings()));
}
DESCRIBED_TYPE(AirshipChasePVPModel, "Tarrowby.AirshipChasePVPModel")

// Reports places to analytics as the race counts them: players with the same score share a place.
class AirshipChasePVPTracking final : public CappedPVPTracking {
public:
    std::string GetEventId(IEventModel &) const override { return "PvpAirshipChase"; }
    // Like the other overrides here, it leaves a model of another type to the base class.
    std::optional<int32_t> GetCurrentQuantity(IEventModel &model) const override {
        auto *race = dynamic_cast<AirshipChasePVPModel *>(&model);
        return race ? race->LocalPlayerScore() : CappedPVPTracking::GetCurrentQuantity(model);
    }
    int32_t GetPosition(IEventModel &model) const override {
        auto *race = dynamic_cast<AirshipChasePVPModel *>(&model);
        return race ? race->CurrentAirshipChasePosition() : CappedPVPTracking::GetPosition(model);
    }

    static void Describe(TypeDescription<AirshipChasePVPTracking> type) { type.Base<CappedPVPTracking>(); }

protected:
    int32_t PositionOf(IEventModel &model, const IPVPUser &member) const override {
        auto *race = dynamic_cast<AirshipChasePVPModel *>(&model);
        if (!race)
            return CappedPVPTracking::PositionOf(model, member);
        // The same map as for the player's own place is used, so members with equal scores are
        // reported with equal places. A score that is not on the leaderboard gives 0.
        const std::map<int32_t, int32_t> positions = race->GetPositionsByUniqueScores();
        const auto found = positions.find(member.Progress());
        return found == positions.end() ? 0 : found->second;
    }
};
DESCRIBED_TYPE(AirshipChasePVPTracking, "Tarrowby.AirshipChasePVPTracking")

// Accepts the race as a user event once its pictures are downloaded.
class AirshipChaseGemPvpScriptableValidator final : public GemUserEventScriptableDataValidator {
public:
    // The null checks come before the members that depend on them, so keep the order. For the run
    // type only the presence of the key is tested, not its value.
    bool IsDataValid(const IGemModel::UserEvent &event) override {
        const ServiceRef<FeatureService> features;
        return features && features->IsBundleOnlyFeatureReady("PvpAirshipChase", true) && event && event->Event &&
               event->Event->EventCategory == Kelvane::GemSdk::GemEventCategory::Pvp && event->Event->Data &&
               event->Event->Data.Find("runType");
    }
    static void Describe(TypeDescription<AirshipChaseGemPvpScriptableValidator> type) {
        type.Base<GemUserEventScriptableDataValidator>();
    }
};
DESCRIBED_TYPE(AirshipChaseGemPvpScriptableValidator, "Tarrowby.AirshipChaseGemPvpScriptableValidator")

}

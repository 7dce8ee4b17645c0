/*
 * Decides which state of a ranking event the player sees, when its popup opens by itself, when the
 * event may start and when its banner is offered. The prerequisite component counts a score
 * through a progress coordinator and caches it. The start validators let an event through if its
 * condition holds, its layer is still locked and no start is on record.
 */
#include "Game/LiveEvents/Leaderboards/LeaderboardEventComponents.h"

#include "Game/EventKit/Components/EventBindableObjectComponent.h"
#include "Game/EventKit/Coordinators/ProgressCoordinatorSelectorComponent.h"
#include "Game/EventKit/EventValidators.h"
#include "Game/LiveEvents/Leaderboards/LeaderboardEventGemPvpModel.h"
#include "Game/Player/Worlds/SuperRainbowCake.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;
using enum PlayerFacingStates;

// --- The state that the player sees ---

std::optional<PlayerFacingStates> LeaderboardEventGemPvpStandardizedEventLayer::CalculatePlayerFacingState() const {
    switch (Model()->GemUserEvent()->State) {
    case GemUserEventState::Upcoming:
    case GemUserEventState::Ready:
    case GemUserEventState::AwaitingGroup:
        return LOCKED;
    case GemUserEventState::InProgress:
        // The event can still be marked as in progress when its time is up, so the clock has the
        // last word: with 0 left, the player sees the claim or the end.
        return Model()->TimeLeft() > 0 ? PROGRESS : ClaimOrEnd();
    case GemUserEventState::Completed:
        return ClaimOrEnd();
    case GemUserEventState::Rewarded:
        return END;
    }
    // Reached only by a state that the switch doesn't list; the caller then gets no state at all.
    return std::nullopt;
}

bool LeaderboardEventGemPvpStandardizedEventLayer::MustPopOnActivate() const {
    const auto *ranking = dynamic_cast<const LeaderboardEventGemPvpModel *>(EventModel());
    if (!ranking || !AutoPopupOnActivate())
        return false;
    const PlayerFacingStates state = CurrentState();
    // Without a prerequisite, the popup opens once the ranking runs, as long as it hasn't been
    // seen. With one, it opens while the ranking is still locked and not again by itself when
    // PROGRESS is reached.
    if (state == PROGRESS)
        return !ranking->HasPrerequisiteScoreReq() && !ranking->StartPopupSeen();
    // The popup of a locked ranking opens by itself once in each run of the game.
    return state == LOCKED && ranking->IsReady() && ranking->HasPrerequisiteScoreReq() &&
           !ranking->PrerequisiteScoreComplete() && !ranking->StartPopupSeenThisRun();
}

void LeaderboardEventGemPvpStandardizedEventLayer::Describe(
    TypeDescription<LeaderboardEventGemPvpStandardizedEventLayer> type) {
    type.Base<GemPvpStandardizedEventLayer>();
}
DESCRIBED_TYPE(LeaderboardEventGemPvpStandardizedEventLayer, "Tarrowby.LeaderboardEventGemPvpStandardizedEventLayer")

// --- The prerequisite ---

IEventModel *LeaderboardEventGemPvpPrerequisiteComponent::EventModel() const { return model; }
void LeaderboardEventGemPvpPrerequisiteComponent::SetEventModel(IEventModel *newModel) {
    model = dynamic_cast<LeaderboardEventGemPvpModel *>(newModel);
    // The flag belongs to the previous model. If it stayed set, StartCounting would return at once
    // and nothing would be counted for the new one.
    isCounting = false;
    StartCounting();
}
ProgressCoordinatorSelectorComponent *
LeaderboardEventGemPvpPrerequisiteComponent::PrerequisiteProgressCoordinatorSelector() const {
    return prerequisiteProgressCoordinatorSelector.Get();
}

void LeaderboardEventGemPvpPrerequisiteComponent::StartCounting() {
    // The flag is set only after these checks pass, so a call that came before the model was ready
    // or had its layer can be repeated later. Once set, it keeps further calls from subscribing
    // twice.
    if (isCounting || !model || !model->IsReady() || !prerequisiteProgressCoordinatorSelector ||
        !IStandardizedEventLayer::GetLayerFromModel(model))
        return;
    isCounting = true;
    const std::string id = model->PrerequisiteProgressCoordinatorId();
    // The configuration is handed over before the subscription, under the same id, so that the
    // coordinator is set up when updates begin.
    prerequisiteProgressCoordinatorSelector->SetProgressCoordinatorData(
        id, BaseProgressCoordinatorDataContext(model->PrerequisiteProgressCoordinatorConfig()));
    prerequisiteProgressCoordinatorSelector->SubscribeToScoreUpdates(
        id, cachedPrerequisiteScore,
        Delegate(this, &LeaderboardEventGemPvpPrerequisiteComponent::OnSessionScoreUpdateReceived));
}

void LeaderboardEventGemPvpPrerequisiteComponent::OnSessionScoreUpdateReceived(int32_t score) {
    // The score is stored before the check, so it stays readable after the updates end. With a
    // requirement of 10, a score of 9 keeps the subscription, while 12 is cached and ends it.
    // isCounting stays true, so StartCounting won't subscribe again for this model.
    cachedPrerequisiteScore = score;
    if (score >= model->PrerequisiteScoreReq())
        prerequisiteProgressCoordinatorSelector->UnsubscribeFromScoreUpdates();
}

void LeaderboardEventGemPvpPrerequisiteComponent::Describe(
    TypeDescription<LeaderboardEventGemPvpPrerequisiteComponent> type) {
    type.Base<DataAsset>()
        .Fields<&LeaderboardEventGemPvpPrerequisiteComponent::prerequisiteProgressCoordinatorSelector>();
}
DESCRIBED_TYPE(LeaderboardEventGemPvpPrerequisiteComponent, "Tarrowby.LeaderboardEventGemPvpPrerequisiteComponent")

// --- When a ranking may begin ---

static bool WasNeverStarted(LeaderboardEventGemPvpModel &model) {
    // A missing layer, or one that keeps no start record, counts as started, so the event isn't
    // begun when its past is unknown. The cast of a null layer gives null, and the test of the
    // record therefore also protects the use of the layer.
    const IStandardizedEventLayer *layer = IStandardizedEventLayer::GetLayerFromModel(&model);
    const auto *record = dynamic_cast<const IStandardizedState *>(layer);
    return record && !record->EventWasStarted() && layer->CurrentState() == LOCKED;
}

bool ScriptableStartLeaderboardEventGemPvpValidator::IsDataValid(const StartGemModelContext &context) {
    auto *model = dynamic_cast<LeaderboardEventGemPvpModel *>(context.GemModel);
    return model && model->PrerequisiteScoreComplete() && WasNeverStarted(*model);
}
void ScriptableStartLeaderboardEventGemPvpValidator::Describe(
    TypeDescription<ScriptableStartLeaderboardEventGemPvpValidator> type) {
    type.Base<ScriptableStartGemModelValidator>();
}
DESCRIBED_TYPE(ScriptableStartLeaderboardEventGemPvpValidator,
               "Tarrowby.ScriptableStartLeaderboardEventGemPvpValidator")

bool RainbowCakeLeaderboardStartValidator::IsDataValid(const StartGemModelContext &context) {
    // If StartEventOnSRCUnlock is false, the state of the super rainbow cake doesn't matter.
    // Unlike the validator above, this one doesn't ask for the prerequisite score.
    auto *model = dynamic_cast<RainbowCakeLeaderboardGemPvpModel *>(context.GemModel);
    return model && (!model->StartEventOnSRCUnlock() || SuperRainbowCakeHelper::IsSRCActive()) &&
           WasNeverStarted(*model);
}
void RainbowCakeLeaderboardStartValidator::Describe(TypeDescription<RainbowCakeLeaderboardStartValidator> type) {
    type.Base<ScriptableStartGemModelValidator>();
}
DESCRIBED_TYPE(RainbowCakeLeaderboardStartValidator, "Tarrowby.RainbowCakeLeaderboardStartValidator")

// --- The banner among offers of more moves ---

class LeaderboardMultiplierGemPvpBindableAssetsComponent final : public EventBindableObjectComponent {
public:
    static void Describe(TypeDescription<LeaderboardMultiplierGemPvpBindableAssetsComponent> type) {
        type.Base<EventBindableObjectComponent>()
            .Fields<&LeaderboardMultiplierGemPvpBindableAssetsComponent::bannerValidator>();
    }

protected:
    bool ShouldProvideAssetForManager(const ModelBindableObjectManager &manager) const override {
        // Without a validator, the test of the manager alone decides; with one, the event's model
        // must pass too.
        return IsBannerOfOffer(manager) && (!bannerValidator || bannerValidator->IsDataValid(EventModel()));
    }

private:
    Ref<AbstractEventModelValidator> bannerValidator;
};
DESCRIBED_TYPE(LeaderboardMultiplierGemPvpBindableAssetsComponent,
               "Tarrowby.LeaderboardMultiplierGemPvpBindableAssetsComponent")

}

/*
 * Sets up a user event's components, supplies the data for its progress coordinators, and ends the
 * event when its rewards are done. Initialize lets the base class take the user event first, since
 * the later steps work on it. EndOnceShown decides whether the event is over and leaves the change
 * to MoveTo, which sets the state locally, sends it, and has the models refreshed afterwards.
 */
#include "Game/EventKit/Gem/AbstractGemModel.h"

#include "Game/EventKit/Coordinators/ProgressCoordinatorIds.h"
#include "Game/EventKit/Coordinators/StreakProgressCoordinators.h"
#include "Game/EventKit/Flow/IEventControllers.h"
#include "Game/EventKit/Gem/GemServiceWrapper.h"
#include "Game/EventKit/Gem/GemUtil.h"
#include "Game/UI/Templates/UITemplateComponent.h"

#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

void AbstractGemModel::Initialize(UserEvent userEvent) {
    ConfiguredGemModel::Initialize(std::move(userEvent));
    InitializeComponents();
    if (FeatureServiceReady())
        UITemplateComponent::LoadUITemplateComponentAssets(*this);
}

std::unique_ptr<BaseProgressCoordinatorDataContext>
AbstractGemModel::CreateProgressCoordinatorDataContext(std::string_view coordinatorId, const Dictionary &data) {
    if (coordinatorId == ProgressCoordinatorIds::WIN_STREAK ||
        coordinatorId == ProgressCoordinatorIds::MULTIPLIER_WIN_STREAK)
        return std::make_unique<WinStreakProgressCoordinatorDataContext>(data, this);
    if (coordinatorId == ProgressCoordinatorIds::LOSE_STREAK)
        return std::make_unique<LoseStreakProgressCoordinatorDataContext>(data, this);
    // An id that isn't a streak's is no error: it gets the plain context, which has the data but
    // no pointer to the event.
    return std::make_unique<BaseProgressCoordinatorDataContext>(data);
}

bool AbstractGemModel::HasClaimedReward() const {
    const auto &rewards = GemUserEvent()->Rewards;
    // One and the same reward must be both awarded and claimed. An awarded reward and a different
    // claimed one don't add up to true, and an event without rewards gives false.
    return rewards && std::ranges::any_of(
                          *rewards, [](const auto &entry) { return entry.second.AwardedAt && entry.second.Claimed; });
}

void AbstractGemModel::EndOnceShown() {
    const bool hasMore = !GemUtil::GetAvailableRewardIds(GemUserEvent().get()).empty();
    // HasClaimedReward keeps an event from ending when nothing was ever claimed, hasMore while a
    // reward can still be claimed, and HasRewards while the reward flow still has some from this
    // source.
    if (GemUserEvent()->State == GemUserEventState::Completed && HasClaimedReward() && !hasMore &&
        !ServiceRef<IRewardFlowManager>()->HasRewards({RewardSource()}))
        MoveTo(GemUserEventState::Rewarded, "The servers don't know yet that all is paid");
}

void AbstractGemModel::MoveTo(GemUserEventState state, std::string_view failure) {
    // The state changes before the request goes out and isn't set back on failure, so the device
    // can be ahead of the servers for a while.
    GemUserEvent()->State = state;
    // `failure` is copied into a string for the callback, because the characters behind a
    // string_view may be gone by then.
    Client().UpdateUserEvent(nullptr, GemUserEvent(),
                             [] {
                                 // The manager is looked up when the callback runs; if there is
                                 // none at that time, the refresh is skipped.
                                 if (const ServiceRef<IEventModelInstanceManager> models; models)
                                     models->RefreshEventModelInstanceManagers();
                             },
                             {this, [this, text = std::string(failure)] { TypedLogger().Warn(text); }});
}

void AbstractGemModel::Describe(TypeDescription<AbstractGemModel> type) { type.Base<ConfiguredGemModel>().Abstract(); }
DESCRIBED_TYPE(AbstractGemModel, "Tarrowby.AbstractGemModel")

}

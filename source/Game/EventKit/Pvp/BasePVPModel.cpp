/*
 * Supplies what competitions have in common: settings from the event's data, the player's score
 * and place, and the steps at the end. Users and groups come from the PVP layer and may be absent,
 * in which case the numbers here are 0. Initialize stores the current score and place as already
 * seen, and later progress is measured against them.
 */
#include "Game/EventKit/Pvp/BasePVPModel.h"

#include "Game/EventKit/EventSettings.h"

#include "Engine/LiveEvents/Pvp/PVPEvents.h"
#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

void BasePVPModel::Initialize(const std::string &id, IPVPController &pvpController, PVPModelManager &pvpModelManager) {
    AbstractPVPModel::Initialize(id, pvpController, pvpModelManager);
    InitializeComponents();
    // Runs last, as it reads the score and place of the initialized model. HasProgressed is
    // therefore false until the score rises further.
    RefreshLastProgress();
}

void BasePVPModel::AddEventListeners() {
    Services::Event()->AddEventHandler<PVPModelRemoved>(this, &BasePVPModel::OnPVPModelRemoved);
}

void BasePVPModel::OnPVPModelRemoved(PVPModelRemoved &event) {
    // The event is sent for any model, so others' removals have to be ignored.
    if (event.PvpModel == this)
        RemoveEventListeners();
}

Dictionary BasePVPModel::ConfigTree() const {
    const IPVPEvent *event = PvpEvent();
    // Without an event the tree is null, and ConfigData falls back to its defaults.
    return event ? event->Data() : nullptr;
}

int64_t BasePVPModel::TimeLeft() const { return std::max<int64_t>(0, AbstractPVPModel::TimeLeft()); }

int32_t BasePVPModel::LocalPlayerProgress() const {
    const IPVPUser *user = User();
    return user ? user->Progress() : 0;
}

int32_t BasePVPModel::EventProgress() const {
    const IPVPUser *user = User();
    // Position counts from 0 at the top. Among 5 players the leader gets 5 - 0 = 5 and the last
    // one 5 - 4 = 1. A user is expected to have a group.
    return user ? int32_t(PvpGroup()->Users().size()) - user->Position() : 0;
}

int32_t BasePVPModel::EventProgressTotal() const {
    const IPVPGroup *group = PvpGroup();
    return group ? int32_t(group->Users().size()) : 0;
}

void BasePVPModel::RefreshLastProgress() {
    RefreshLastLocalPlayerProgress();
    RefreshLastEventProgress();
}

void BasePVPModel::GrantFinalReward(const FinalReward *finalReward, bool ackReward, bool testing) {
    // The limit itself is enough: with a limit of 50, a score of 50 earns the reward and 49
    // doesn't. Testing skips the limit.
    const bool isEligible = testing || LocalPlayerProgress() >= RewardEligibleAmount();
    const IPVPEvent *event = PvpEvent();
    const bool isStandardized = event && event->IsStandardized();
    if (isEligible)
        GrantOnce(finalReward, ackReward, testing);
    const auto tell = [this]<typename Event>(Event ended) {
        ended.EventId = Id();
        Services::Event()->Dispatch(ended);
    };
    // Exactly one of the two events is sent for an ordinary competition, none for a standardized
    // one. Acknowledge and the tracking below follow in every case.
    if (!isStandardized && isEligible)
        tell(PVPEventShowEndFlow());
    else if (!isStandardized)
        tell(PVPEventEndedWithoutScore());
    // Saves the player's rewards, so it must come after the events above: they may pay a tournament's prize, too.
    Acknowledge(ackReward, testing);
    if (auto *tracking = GetComponent<IEventTracking>())
        tracking->Complete(*this);
}

void BasePVPModel::Describe(TypeDescription<BasePVPModel> type) {
    type.Base<AbstractPVPModel>().Abstract().Mark(EventSettings()
                                                      .Has<int32_t>("isFeatured", "priority", "mapBadgePriority",
                                                                    "welcomeScreenPriority", "popupPriority",
                                                                    "rewardEligibleAmount")
                                                      .Has<bool>("pvpPreviewRewardEnabled")
                                                      .Has<Value>("std"));
}

}

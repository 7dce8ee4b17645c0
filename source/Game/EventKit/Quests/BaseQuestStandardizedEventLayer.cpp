/*
 * Translates the state of one quest into the state that a standardized event shows to players, and
 * announces changes. SetEventModel takes the quest, notes its present translated state and
 * subscribes to the quest manager. From then on, OnQuestStateChanged compares each new result of
 * CurrentState with the one noted before.
 */
#include "Game/EventKit/Quests/BaseQuestStandardizedEventLayer.h"

#include "Game/EventKit/EventSettings.h"

#include "Engine/Services/Services.h"
#include "Foundation/AddOnce.h"
#include "Foundation/Describe.h"
#include "GameServices/Client.h"
#include "GameServices/quest/QuestManager.h"

namespace Tarrowby {

using namespace Norvex;

void BaseQuestStandardizedEventLayer::SetEventModel(IEventModel *model) {
    questModel = dynamic_cast<BaseTBQuestModel *>(model);
    Initialize();
}

void BaseQuestStandardizedEventLayer::Initialize() {
    previousState = CurrentState();
    AddOnce(Services::Client()->QuestManager().OnQuestStateChanged,
            {this, &BaseQuestStandardizedEventLayer::OnQuestStateChanged});
}

void BaseQuestStandardizedEventLayer::OnQuestStateChanged(const gs::quest::QuestEventArgs &event) {
    // The subscription is to the manager, not to one quest, so changes of other quests arrive here
    // too.
    if (!questModel || event.Id != questModel->Id())
        return;
    const PlayerFacingStates state = CurrentState();
    // Several quest states share one translation: from InProgress to AbleToComplete it stays
    // PROGRESS and nothing is raised, but Completed then turns it into CLAIM.
    if (state != previousState)
        RaiseStateChanged();
    // Updated last, so that PreviousState still gives the old state while RaiseStateChanged runs.
    previousState = state;
}

PlayerFacingStates BaseQuestStandardizedEventLayer::CurrentState() const {
    switch (questModel ? questModel->State() : QuestModelState::Locked) {
    case QuestModelState::Available:
        return PlayerFacingStates::START;
    case QuestModelState::InProgress:
    case QuestModelState::AbleToComplete:
        return PlayerFacingStates::PROGRESS;
    case QuestModelState::Completed:
        return PlayerFacingStates::CLAIM;
    case QuestModelState::RewardsGranted:
    case QuestModelState::Expired:
        return PlayerFacingStates::END;
    default:
        return PlayerFacingStates::LOCKED;
    }
}

bool BaseQuestStandardizedEventLayer::IsOnLowTime() const {
    return questModel &&
           ILowTimeProvider::IsOnLowTime(questModel->TimeLeft(), questModel->EndTime() - questModel->StartTime());
}

void BaseQuestStandardizedEventLayer::TerminateEvent() {
    // Set first, so that whoever reacts to the announcement finds the event already terminated.
    SetIsTerminated(true);
    RaiseTerminated();
}

void BaseQuestStandardizedEventLayer::Describe(TypeDescription<BaseQuestStandardizedEventLayer> type) {
    type.Base<DataAsset>().Mark(StandardizedSettings());
}
DESCRIBED_TYPE(BaseQuestStandardizedEventLayer, "Tarrowby.BaseQuestStandardizedEventLayer")

}

/*
 * Connects badges to the events, quests and achievements they show. An event badge that finds no
 * ready event in OnStart hides its object and waits; LookForEvent then repeats the search on each
 * tick and after changes of the user's state. Once the event is ready, it shows the object and
 * runs OnStart again, which ends the waiting. Quest badges hand their quest to their components
 * before the usual binding.
 */
#include "Game/Map/Badges/ModelBadges.h"

#include "Game/EventKit/Pvp/IBasicPVPModel.h"
#include "Game/Flow/IGameController.h"

#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Engine/State/FinishUserStateChangeEvent.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/EndedText.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Text.h"
#include "Foundation/TimeLeft.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Scene/Transform.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

// --- Events ---

BaseEventBadge::~BaseEventBadge() = default;

void BaseEventBadge::FindEventModel() {
    const ServiceRef<IEventModelManager> events;
    eventModel = events ? events->GetEventById(id) : nullptr;
}

bool BaseEventBadge::IsReady() const {
    // An event without time left still counts as ready while AwaitsResult holds for it, so its
    // badge isn't hidden then.
    return eventModel && (eventModel->IsActiveWithTimeLeft() || IBasicPVPModel::AwaitsResult(*eventModel));
}

void BaseEventBadge::OnStart() {
    FindEventModel();
    WaitForEvent(!IsReady());
    if (IsReady())
        AbstractModelBadge::OnStart();
    else
        Host()->SetActive(false);
}

void BaseEventBadge::Deactivate() {
    // A badge that is still waiting would otherwise show its object and start again as soon as its
    // event is ready.
    WaitForEvent(false);
    AbstractModelBadge::Deactivate();
}

void BaseEventBadge::WaitForEvent(bool waits) {
    // Removing first keeps a repeated call from registering the handler twice.
    handlers.Remove();
    if (waits)
        handlers.Add<FinishUserStateChangeEvent>(this, &BaseEventBadge::LookForEvent);
    SecondTicker::Follow({this, &BaseEventBadge::LookForEvent}, waits);
}

void BaseEventBadge::LookForEvent() {
    FindEventModel();
    if (!IsReady())
        return;
    Host()->SetActive(true);
    OnStart();
}

void BaseEventBadge::Initialize() {
    if (timer) {
        // Sets the text at once, as the first tick may be up to a second away.
        UpdateQuestBadgeTimer();
        SecondTicker::Follow({this, &BaseEventBadge::UpdateQuestBadgeTimer});
    }
    AbstractModelBadge::Initialize();
}

void BaseEventBadge::RemoveUpdateQuestBadgeTimer() {
    SecondTicker::Leave({this, &BaseEventBadge::UpdateQuestBadgeTimer});
}

void BaseEventBadge::UpdateQuestBadgeTimer() {
    if (!timer || !IsActiveAndEnabled())
        return;
    // So much time left stands for an event without an end. The label's parent is hidden, so
    // whatever surrounds the label goes too.
    if (eventModel && eventModel->TimeLeft() >= millisecondsWithoutEnd)
        timer->GetTransform()->Parent()->Host()->SetActive(false);
    else
        timer->SetText(GetTimerText());
}

std::string BaseEventBadge::GetTimerText() const {
    // A missing event counts as having 0 milliseconds left.
    const int64_t timeLeft = eventModel ? eventModel->TimeLeft() : 0;
    return TimeFormat::HasEnded(timeLeft) ? ToUpper(EndedText("multiple_events_expired"))
                                          : ToLower(TimeFormat::MillisecondsToStandardizedHumanReadable(timeLeft));
}

// --- Quests ---

void BaseQuestBadge::Initialize() {
    BaseEventBadge::Initialize();
    BindComponents();
}

void BaseQuestBadge::BindComponents() {
    IBaseQuestModel *const quest = QuestModel();
    // Works on a copy, as a Setup that registers or removes components could otherwise invalidate
    // the loop's iterators. The quest passed on is null if the event isn't one.
    for (IBindableComponent *component : std::vector(RegisteredComponents()))
        if (const auto part = dynamic_cast<BindableModelComponent<IBaseQuestModel *> *>(component))
            part->Setup(quest);
    BaseEventBadge::BindComponents();
}

// --- Achievements and timeboxes ---

IAchievementModel *BaseAchievementBadge::AchievementModel() const {
    const ServiceRef<IAchievementModelManager> achievements;
    return achievements ? achievements->GetById<IAchievementModel>(id) : nullptr;
}

void BaseAchievementBadge::OnStart() {
    // Unlike an event badge, this one neither hides nor waits: without an active achievement, the
    // base class's start is just left out.
    if (AchievementModel() && AchievementModel()->IsActive())
        AbstractModelBadge::OnStart();
}

void BaseTimeboxBadge::OnUIFlowComplete() {
    ServiceRef<IGameController>()->StateAnimator().SetTrigger(GameControllerState::MAP_EVENT_BADGE_COMPLETE);
}

void BaseEventBadge::Describe(TypeDescription<BaseEventBadge> type) {
    type.Base<AbstractModelBadge>().Fields<&BaseEventBadge::timer>();
}
void BaseQuestBadge::Describe(TypeDescription<BaseQuestBadge> type) { type.Base<BaseEventBadge>(); }
void BaseAchievementBadge::Describe(TypeDescription<BaseAchievementBadge> type) { type.Base<AbstractModelBadge>(); }
void BaseTimeboxBadge::Describe(TypeDescription<BaseTimeboxBadge> type) {
    type.Base<AbstractBadge>().Abstract().Fields<&BaseTimeboxBadge::timeboxEventID>();
}
DESCRIBED_TYPE(BaseEventBadge, "Tarrowby.BaseEventBadge")
DESCRIBED_TYPE(BaseQuestBadge, "Tarrowby.BaseQuestBadge")
DESCRIBED_TYPE(BaseAchievementBadge, "Tarrowby.BaseAchievementBadge")

}

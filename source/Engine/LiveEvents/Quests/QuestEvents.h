#pragma once

#include "Engine/LiveEvents/IEventModel.h"
#include "Engine/Services/IGameEvent.h"

// Events on the bus about the quests of the backend and their models.
namespace Norvex {

class AbstractQuestModel;
class QuestStateController;

// --- Sent by the QuestStateController ---

struct BaseQuestStateEvent : IGameEvent {
    BaseQuestStateEvent() = default;
    BaseQuestStateEvent(Dictionary quest, std::string key, QuestModelState state)
        : Quest(std::move(quest)), Key(std::move(key)), State(state) {}
    void Reset() override { BaseQuestStateEvent::operator=(BaseQuestStateEvent()); }

    // The definition of the quest.
    Dictionary Quest = nullptr;
    std::string Key;
    // The state when the event was sent.
    QuestModelState State = QuestModelState::Locked;
};
// Sent before the backend is asked to begin the quest.
struct QuestStateBeforeActivated : BaseQuestStateEvent {
    using BaseQuestStateEvent::BaseQuestStateEvent;
};
struct QuestStateActivated : BaseQuestStateEvent {
    using BaseQuestStateEvent::BaseQuestStateEvent;
};
// The quest's rewards have been claimed, or claiming them has failed.
struct QuestStateCompleted : BaseQuestStateEvent {
    QuestStateCompleted() = default;
    QuestStateCompleted(Dictionary quest, std::string key, QuestModelState state, Dictionary reward)
        : BaseQuestStateEvent(std::move(quest), std::move(key), state), Reward(std::move(reward)) {}
    void Reset() override { *this = QuestStateCompleted(); }

    // {"rewards": [{"type", "amount", "data"}]}, or null.
    Dictionary Reward = nullptr;
};
struct QuestStateReset : BaseQuestStateEvent {
    using BaseQuestStateEvent::BaseQuestStateEvent;
};
// Sent for each locked quest, whenever the controller has checked all quests.
struct QuestStateLocked : BaseQuestStateEvent {
    using BaseQuestStateEvent::BaseQuestStateEvent;
};

struct QuestStateControllerInitialized : GameEvent<QuestStateControllerInitialized> {
    Norvex::QuestStateController *QuestStateController = nullptr;
};
struct QuestStateControllerCheckComplete : ContextlessEvent {};

// --- Sent to the QuestStateController ---

// Asks the controller to begin the quest, if its conditions are met.
struct QuestActivate : GameEvent<QuestActivate> {
    std::string eventId;
};
// Asks the controller to claim the quest's rewards, if it is completed.
struct QuestComplete : GameEvent<QuestComplete> {
    std::string eventId;
};

// --- Sent by the QuestModelManager ---

struct BaseQuestModelEvent : IGameEvent {
    explicit BaseQuestModelEvent(AbstractQuestModel *model = nullptr) : QuestModel(model) {}
    void Reset() override { QuestModel = nullptr; }

    AbstractQuestModel *QuestModel;
};
// Sent once the manager's list has the new model.
struct QuestModelCreated : BaseQuestModelEvent {
    using BaseQuestModelEvent::BaseQuestModelEvent;
};
struct QuestModelRemoved : BaseQuestModelEvent {
    using BaseQuestModelEvent::BaseQuestModelEvent;
};
// Sent at each check, as long as the quest is locked.
struct QuestModelLocked : BaseQuestModelEvent {
    using BaseQuestModelEvent::BaseQuestModelEvent;
};
struct QuestModelActivated : BaseQuestModelEvent {
    using BaseQuestModelEvent::BaseQuestModelEvent;
};
// Sent after the quest's rewards have been granted.
struct QuestModelCompleted : BaseQuestModelEvent {
    using BaseQuestModelEvent::BaseQuestModelEvent;
};

}

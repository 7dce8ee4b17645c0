#pragma once

#include "Engine/LiveEvents/IEventModel.h"
#include "Engine/Services/IGameEvent.h"

// What happens to the quests of the backend, and to the models that play them out.
namespace Norvex {

class AbstractQuestModel;
class QuestStateController;

// --- From the QuestStateController ---

struct BaseQuestStateEvent : IGameEvent {
    BaseQuestStateEvent() = default;
    BaseQuestStateEvent(Dictionary quest, std::string key, QuestModelState state)
        : Quest(std::move(quest)), Key(std::move(key)), State(state) {}
    void Reset() override { BaseQuestStateEvent::operator=(BaseQuestStateEvent()); }

    // Its definition.
    Dictionary Quest = nullptr;
    std::string Key;
    // As of the moment of the event.
    QuestModelState State = QuestModelState::Locked;
};
// The backend is about to be asked to begin it.
struct QuestStateBeforeActivated : BaseQuestStateEvent {
    using BaseQuestStateEvent::BaseQuestStateEvent;
};
struct QuestStateActivated : BaseQuestStateEvent {
    using BaseQuestStateEvent::BaseQuestStateEvent;
};
// Its rewards have been claimed, or that has failed.
struct QuestStateCompleted : BaseQuestStateEvent {
    QuestStateCompleted() = default;
    QuestStateCompleted(Dictionary quest, std::string key, QuestModelState state, Dictionary reward)
        : BaseQuestStateEvent(std::move(quest), std::move(key), state), Reward(std::move(reward)) {}
    void Reset() override { *this = QuestStateCompleted(); }

    // {"rewards": [{"type", "amount", "data"}]}, or none.
    Dictionary Reward = nullptr;
};
struct QuestStateReset : BaseQuestStateEvent {
    using BaseQuestStateEvent::BaseQuestStateEvent;
};
// At the end of each check, for each quest that is locked.
struct QuestStateLocked : BaseQuestStateEvent {
    using BaseQuestStateEvent::BaseQuestStateEvent;
};

struct QuestStateControllerInitialized : GameEvent<QuestStateControllerInitialized> {
    Norvex::QuestStateController *QuestStateController = nullptr;
};
struct QuestStateControllerCheckComplete : ContextlessEvent {};

// --- To the QuestStateController ---

// Begins that quest, if it may.
struct QuestActivate : GameEvent<QuestActivate> {
    std::string eventId;
};
// Pays it out, if it is completed.
struct QuestComplete : GameEvent<QuestComplete> {
    std::string eventId;
};

// --- From the QuestModelManager ---

struct BaseQuestModelEvent : IGameEvent {
    explicit BaseQuestModelEvent(AbstractQuestModel *model = nullptr) : QuestModel(model) {}
    void Reset() override { QuestModel = nullptr; }

    AbstractQuestModel *QuestModel;
};
// After the manager's list has changed.
struct QuestModelCreated : BaseQuestModelEvent {
    using BaseQuestModelEvent::BaseQuestModelEvent;
};
struct QuestModelRemoved : BaseQuestModelEvent {
    using BaseQuestModelEvent::BaseQuestModelEvent;
};
// With each check, as long as it is locked.
struct QuestModelLocked : BaseQuestModelEvent {
    using BaseQuestModelEvent::BaseQuestModelEvent;
};
struct QuestModelActivated : BaseQuestModelEvent {
    using BaseQuestModelEvent::BaseQuestModelEvent;
};
// After its rewards have been granted.
struct QuestModelCompleted : BaseQuestModelEvent {
    using BaseQuestModelEvent::BaseQuestModelEvent;
};

}

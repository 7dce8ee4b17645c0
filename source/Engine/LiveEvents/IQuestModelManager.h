#pragma once

#include "Engine/LiveEvents/IEventModel.h"
#include "Engine/Services/IGameEvent.h"
#include "Engine/Utilities/ModelManager.h"

namespace Norvex {

// The models of the quests, by their ids.
class IQuestModelManager : public virtual IModelManager {
public:
    template <std::derived_from<IEventModel> T>
    T *GetFirstActiveQuest() const {
        for (T *quest : GetByType<T>()) {
            if (quest->IsActive())
                return quest;
        }
        return nullptr;
    }
};

struct QuestStateActivated : GameEvent<QuestStateActivated> {
    std::string Key;
};

}

#pragma once

#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/Services/Services.h"

namespace Tarrowby {

struct GameActiveQuestHelper {
    // Returns the first quest of the class that is active, or has ended and is still there; null if there is none.
    template <std::derived_from<Norvex::IEventModel> T>
    static T *GetActiveQuestByType() {
        const Norvex::ServiceRef<Norvex::IQuestModelManager> quests;
        for (T *model : quests ? quests->GetByType<T>() : std::vector<T *>()) {
            if (IsCurrent(*model))
                return model;
        }
        return nullptr;
    }

private:
    static bool IsCurrent(const Norvex::IEventModel &model) {
        const auto quest = dynamic_cast<const Norvex::IQuestModel *>(&model);
        return model.IsActive() || (quest && (quest->PreviouslyCompleted() || quest->PreviouslyExpired() ||
                                              quest->State() == Norvex::QuestModelState::RewardsGranted));
    }
};

}

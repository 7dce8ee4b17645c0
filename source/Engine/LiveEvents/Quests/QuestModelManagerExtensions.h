#pragma once

#include "Engine/LiveEvents/IQuestModelManager.h"

#include <algorithm>

namespace Norvex {

struct QuestModelManagerExtensions {
    // Whether a quest of the class is being played. One that only waits for its completion is not.
    template <std::derived_from<IQuestModel> T>
    static bool HasActiveQuest(const IQuestModelManager &quests) {
        return std::ranges::any_of(quests.GetQuestsByType<T>(),
                                   [](const T *quest) { return quest->State() == QuestModelState::InProgress; });
    }
};

}

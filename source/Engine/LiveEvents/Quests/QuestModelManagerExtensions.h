#pragma once

#include "Engine/LiveEvents/IQuestModelManager.h"

#include <algorithm>

namespace Norvex {

struct QuestModelManagerExtensions {
    // Whether a quest of this class is in progress. A quest that only waits to be completed doesn't count.
    template <std::derived_from<IQuestModel> T>
    static bool HasActiveQuest(const IQuestModelManager &quests) {
        return std::ranges::any_of(quests.GetQuestsByType<T>(),
                                   [](const T *quest) { return quest->State() == QuestModelState::InProgress; });
    }
};

}

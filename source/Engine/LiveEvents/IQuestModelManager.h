#pragma once

#include "Engine/LiveEvents/IEventModel.h"
#include "Engine/Utilities/ModelManager.h"

namespace Norvex {

// The models of the quests, by their ids. "First" goes by the order in which they came.
class IQuestModelManager : public virtual IModelManager {
public:
    // None when there is no such quest; one of another class is a CastError.
    template <typename T>
    T *GetQuestById(std::string_view key) const {
        return GetById<T>(key);
    }
    template <typename T>
    T *GetFirstQuest() const {
        return GetFirst<T>();
    }
    template <typename T>
    std::vector<T *> GetQuestsByType() const {
        return GetByType<T>();
    }
    // By the name of their class.
    std::vector<IQuestModel *> GetQuestByTypeName(std::string_view typeName) const;

    template <std::derived_from<IEventModel> T>
    T *GetFirstActiveQuest() const {
        for (T *quest : GetByType<T>()) {
            if (quest->IsActive())
                return quest;
        }
        return nullptr;
    }
    // Exactly of this class.
    IQuestModel *GetFirstActiveQuest(const Type &type) const;
};

}

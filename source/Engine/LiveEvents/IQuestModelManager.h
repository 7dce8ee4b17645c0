#pragma once

#include "Engine/LiveEvents/IEventModel.h"
#include "Engine/Utilities/ModelManager.h"

namespace Norvex {

// Finds the models of quests by id or class. "First" in a function's name means the one that was added first.
class IQuestModelManager : public virtual IModelManager {
public:
    // Returns null if there is no such quest. Throws a CastError if it is of another class.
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
    // Takes the name of the models' class.
    std::vector<IQuestModel *> GetQuestByTypeName(std::string_view typeName) const;

    template <std::derived_from<IEventModel> T>
    T *GetFirstActiveQuest() const {
        for (T *quest : GetByType<T>()) {
            if (quest->IsActive())
                return quest;
        }
        return nullptr;
    }
    // Returns only a model of exactly this class.
    IQuestModel *GetFirstActiveQuest(const Type &type) const;
};

}

#pragma once

#include <string>
#include <string_view>
#include <vector>

// What others may know of the features that stay with a player for good.
namespace Tarrowby {

class IAchievementModel {
public:
    virtual ~IAchievementModel() = default;

    virtual std::string Id() const = 0;
    // Its id, unless it has a name of its own.
    virtual std::string DisplayName() const { return Id(); }
    virtual bool IsActive() const = 0;
    // What its configuration says, whatever the model makes of that.
    virtual bool IsBaseActive() const = 0;
    virtual bool CanShowComponents() const = 0;
};

// One that an entry of the configuration has made.
class IConfiguredAchievementModel : public virtual IAchievementModel {
public:
    // That of the entry, which names the model's class.
    virtual std::string StateDataName() const = 0;
};

// A designers' component of a model that wants to know its model. The model outlives it.
class IAchievementModelHolder {
public:
    virtual ~IAchievementModelHolder() = default;
    virtual IAchievementModel *Model() const = 0;
    virtual void SetModel(IAchievementModel *model) = 0;
};

class IAchievementModelManager {
public:
    virtual ~IAchievementModelManager() = default;

    virtual std::vector<IAchievementModel *> Models() const = 0;

    // Both answer with none where there is no such model.
    IAchievementModel *GetModelById(std::string_view id) const {
        for (IAchievementModel *model : Models())
            if (model->Id() == id)
                return model;
        return nullptr;
    }
    template <typename T>
    T *GetFirstModel() const {
        for (IAchievementModel *model : Models())
            if (const auto found = dynamic_cast<T *>(model))
                return found;
        return nullptr;
    }
};

}

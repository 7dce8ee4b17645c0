#pragma once

#include "Engine/Services/Services.h"
#include "Engine/Utilities/ModelManager.h"
#include "Foundation/Value.h"

#include <string>

namespace Norvex {
class IRewardSource;
}

// What others may know of the features that stay with a player for good.
namespace Tarrowby {

enum class AchievementConfigSource : int32_t { Local, Remote, Debug };

// Both an entry of the configuration, and the model that plays it out. Its kinds derive from it virtually.
class IAchievementModel : public virtual Norvex::IComponentHolder {
public:
    virtual std::string Id() const = 0;
    // Its id, unless it has a name of its own.
    virtual std::string DisplayName() const { return Id(); }
    virtual bool IsActive() const = 0;
    // What its configuration says, whatever the model makes of that.
    virtual bool IsBaseActive() const = 0;
    virtual bool CanShowComponents() const = 0;

    // Of the entry, and where that came from.
    virtual AchievementConfigSource Source() const = 0;
    virtual void SetSource(AchievementConfigSource source) = 0;
    virtual Dictionary Data() const = 0;
    virtual void SetData(const Dictionary &data) = 0;

    // What its rewards are granted as, and on which terms: one of RewardConstants::Context, or empty.
    virtual Norvex::IRewardSource *RewardSource() = 0;
    virtual std::string Context() const = 0;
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

// A component that tells analytics of its model.
class IAchievementTracking {
public:
    virtual ~IAchievementTracking() = default;
    virtual void TrackStart(IAchievementModel &model) = 0;
    virtual void TrackProgress(IAchievementModel &model) = 0;
};

// A model that gets on with every level won.
class IProgressModel {
public:
    virtual ~IProgressModel() = default;
    virtual bool HasProgressed() const = 0;
    virtual bool CanMakeProgressOnLevelWin() const = 0;
};

// Knows the running models by their ids. All of them are IAchievementModels. One that ends lives on until the end of
// the frame: whoever keeps it longer holds a Ref.
class IAchievementModelManager : public virtual Norvex::IModelManager {
public:
    // For popups: whether there is a model of this id, or the popup names none.
    static bool HasModelOf(std::string_view popupId);
};

// Empty, or none, where the game has no achievements.
template <typename T>
std::vector<T *> FindAchievements() {
    const auto *const achievements = Norvex::Services::Container().ResolveOpt<IAchievementModelManager>();
    return achievements ? achievements->GetByType<T>() : std::vector<T *>();
}
template <typename T>
T *FindFirstAchievement() {
    const auto *const achievements = Norvex::Services::Container().ResolveOpt<IAchievementModelManager>();
    return achievements ? achievements->GetFirst<T>() : nullptr;
}

}

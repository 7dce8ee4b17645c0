#pragma once

#include "Engine/Services/Services.h"
#include "Engine/Utilities/ModelManager.h"
#include "Foundation/Value.h"

#include <string>

namespace Norvex {
class IRewardSource;
}

// What other features may know of achievements. An achievement stays with a player for good.
namespace Tarrowby {

enum class AchievementConfigSource : int32_t { Local, Remote, Debug };

// An achievement: either its entry in the configuration, or the model that runs by this entry. Derive from it
// virtually.
class IAchievementModel : public virtual Norvex::IComponentHolder {
public:
    virtual std::string Id() const = 0;
    // The id, unless the achievement has a name of its own.
    virtual std::string DisplayName() const { return Id(); }
    virtual bool IsActive() const = 0;
    // Whether the configuration has the achievement active. Conditions that the model adds to IsActive don't count.
    virtual bool IsBaseActive() const = 0;
    virtual bool CanShowComponents() const = 0;

    // Where the entry of the configuration came from.
    virtual AchievementConfigSource Source() const = 0;
    virtual void SetSource(AchievementConfigSource source) = 0;
    virtual Dictionary Data() const = 0;
    virtual void SetData(const Dictionary &data) = 0;

    // Tells analytics and the reward popups that a reward comes from this achievement. Context() tells how the player
    // gets it: one of RewardConstants::Context, or an empty text.
    virtual Norvex::IRewardSource *RewardSource() = 0;
    virtual std::string Context() const = 0;
};

// A model that was made for an entry of the configuration.
class IConfiguredAchievementModel : public virtual IAchievementModel {
public:
    // The achievement's name in the player's state. It decides which kind of model is made.
    virtual std::string StateDataName() const = 0;
};

// A component that needs to know its model. The model outlives the component.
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

// A model that can progress with every level won.
class IProgressModel {
public:
    virtual ~IProgressModel() = default;
    virtual bool HasProgressed() const = 0;
    virtual bool CanMakeProgressOnLevelWin() const = 0;
};

// Knows the running models by their ids. All of them are IAchievementModels. A model that has ended lives on until the
// end of the frame: whoever keeps it longer holds a Ref.
class IAchievementModelManager : public virtual Norvex::IModelManager {
public:
    // Whether a model with the popup's id is running. Also true for popups without an id, since they need no model.
    static bool HasModelOf(std::string_view popupId);
};

// Returns the running models of type T; none if the IAchievementModelManager is missing.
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

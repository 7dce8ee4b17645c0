#pragma once

#include "Game/Achievements/IAchievementModel.h"
#include "Game/EventKit/Flow/EventUIFlow.h"

namespace Tarrowby {

// The base of flows that are components of an achievement and show one popup of it. Each has its own copy of the
// popup's configuration, which names the achievement.
class AbstractAchievementUIFlow : public AbstractQueuedPopupUIFlow, public virtual IAchievementModelHolder {
public:
    IAchievementModel *Model() const override { return model; }
    void SetModel(IAchievementModel *newModel) override;

    static void Describe(TypeDescription<AbstractAchievementUIFlow> type);

protected:
    virtual const Ref<ScriptableEventPopupConfig<>> &Popup() const = 0;
    virtual bool CanShow() const { return model && model->IsActive(); }
    void CreateQueue() override;

private:
    void Initialize();

    IAchievementModel *model = nullptr;
    Config instancedPopupConfig;
};

// Shows the popup when the player taps the achievement's badge or its tile on the welcome screen, or follows a link to
// it.
class AchievementPopupUIFlow final : public AbstractAchievementUIFlow, public IDefaultPopupFlow {
public:
    static void Describe(TypeDescription<AchievementPopupUIFlow> type);

private:
    const Ref<ScriptableEventPopupConfig<>> &Popup() const override { return infoPopupConfig; }

    Ref<ScriptableEventPopupConfig<>> infoPopupConfig;
};

// The interface by which the flow after a level finds the achievements' flows.
class IAchievementProgressUIFlow : public virtual Norvex::IUIFlow, public virtual IAchievementModelHolder {};

// Shows the popup only if the model is an IProgressModel that has progressed.
class AchievementProgressUIFlow final : public AbstractAchievementUIFlow, public IAchievementProgressUIFlow {
public:
    static void Describe(TypeDescription<AchievementProgressUIFlow> type);

private:
    const Ref<ScriptableEventPopupConfig<>> &Popup() const override { return progressPopupConfig; }
    bool CanShow() const override;

    Ref<ScriptableEventPopupConfig<>> progressPopupConfig;
};

}

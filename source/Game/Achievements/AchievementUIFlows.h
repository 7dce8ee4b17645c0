#pragma once

#include "Game/Achievements/IAchievementModel.h"
#include "Game/EventKit/Flow/EventUIFlow.h"

namespace Tarrowby {

// The base of flows that are components of an achievement and show one popup of it. They have a configuration of their
// own, which names the achievement.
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

// What its badge, its tile on the welcome screen or a link opens.
class AchievementPopupUIFlow final : public AbstractAchievementUIFlow, public IDefaultPopupFlow {
public:
    static void Describe(TypeDescription<AchievementPopupUIFlow> type);

private:
    const Ref<ScriptableEventPopupConfig<>> &Popup() const override { return infoPopupConfig; }

    Ref<ScriptableEventPopupConfig<>> infoPopupConfig;
};

// By this the flow after a level finds it.
class IAchievementProgressUIFlow : public virtual Norvex::IUIFlow, public virtual IAchievementModelHolder {};

// Only for a model that tells of progress, and has some to show.
class AchievementProgressUIFlow final : public AbstractAchievementUIFlow, public IAchievementProgressUIFlow {
public:
    static void Describe(TypeDescription<AchievementProgressUIFlow> type);

private:
    const Ref<ScriptableEventPopupConfig<>> &Popup() const override { return progressPopupConfig; }
    bool CanShow() const override;

    Ref<ScriptableEventPopupConfig<>> progressPopupConfig;
};

}

#pragma once

#include "Game/Achievements/IAchievementModel.h"

#include "Engine/LiveEvents/IEventModel.h"
#include "Foundation/Asset.h"

namespace Tarrowby {

// Records whether the player has completed its model's tutorial. The record's name ends in the configured version, so a
// new version shows the tutorial again.
class BaseTutorialComponent : public DataAsset {
public:
    static constexpr std::string_view VERSION_KEY = "VERSION_KEY";

    // True also for a tutorial without an id.
    bool HasCompletedTutorial() const;
    void MarkCompleted() const;
    void ResetCompletion() const;
    // Logs an error and returns an empty text if the model has no name.
    virtual std::string GetTutorialId() const = 0;

    static void Describe(TypeDescription<BaseTutorialComponent> type);

private:
    std::string RequireId(std::string_view operation) const;
};

class TutorialAchievementComponent final : public BaseTutorialComponent, public IAchievementModelHolder {
public:
    IAchievementModel *Model() const override { return model; }
    void SetModel(IAchievementModel *newModel) override { model = newModel; }

    std::string GetTutorialId() const override;
    std::string GetBaseAchievementName() const;
    std::string GetVersion() const;

    static void Describe(TypeDescription<TutorialAchievementComponent> type);

private:
    std::string ModelId() const { return model ? model->Id() : std::string(); }

    IAchievementModel *model = nullptr;
};

class TutorialEventComponent final : public BaseTutorialComponent, public Norvex::IEventModelHolder {
public:
    Norvex::IEventModel *EventModel() const override { return model; }
    void SetEventModel(Norvex::IEventModel *newModel) override { model = newModel; }

    std::string GetTutorialId() const override;
    std::string GetBaseEventName() const;
    std::string GetVersion() const;

    static void Describe(TypeDescription<TutorialEventComponent> type);

private:
    std::string ModelId() const { return model ? model->Id() : std::string(); }

    Norvex::IEventModel *model = nullptr;
};

}

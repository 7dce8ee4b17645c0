#pragma once

#include "Game/Achievements/AchievementsConfig.h"

#include "Engine/Services/Bootable.h"
#include "Engine/Utilities/Validators.h"
#include "Hostside/Frames/Routine.h"

namespace gs::state {
struct StateEventArgs;
}
namespace MatchGame {
struct LevelPreWinEvent;
}

namespace Tarrowby {

class AchievementService;

// Follows the configuration: starts the achievements that it switches on, and ends the others.
class AchievementConfigMonitor : public Norvex::ConfigBootableObject {
public:
    void Initialize() override;

    // If updateExisting is true, running achievements get their changed entries, too.
    virtual void UpdateFromConfig(const AchievementsConfig::Entries &configAchievements, bool updateExisting);

    static void Describe(TypeDescription<AchievementConfigMonitor> type);

protected:
    void OnConfigChange(const Norvex::ConfigChangeEvent &event) override;
    virtual bool CanUpdate() const { return !actionValidator || actionValidator->IsValid(); }

private:
    // Many changes at once lead to one update.
    void ScheduleUpdate();
    Routine WaitAndUpdateFromConfig();

    using Running = std::vector<std::shared_ptr<IAchievementModel>>;
    static void RemoveStale(const AchievementsConfig::Entries &configAchievements, const Running &existing);
    static void RemoveDeactivated(const AchievementsConfig::Entries &configAchievements);
    static void StartNewOrUpdateExisting(const AchievementsConfig::Entries &configAchievements, const Running &existing,
                                         bool updateExisting);

    Ref<Norvex::AssetValidator> actionValidator;
    Routine waitRoutine;
};

// Also starts and ends achievements when the player reaches a new level, and when the backend has changed the state.
class TBAchievementConfigMonitor final : public AchievementConfigMonitor {
public:
    void Initialize() override;

    static void Describe(TypeDescription<TBAchievementConfigMonitor> type);

private:
    void OnStateChange(const gs::state::StateEventArgs &args);
    void OnLevelPreWinEvent(MatchGame::LevelPreWinEvent &event);
    void Check();
};

}

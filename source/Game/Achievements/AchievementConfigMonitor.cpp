/*
 * Compares the configured achievements with the running ones from the remote configuration and
 * lets AchievementService add or remove the differences. There are two paths to an update. A
 * changed configuration starts a routine that waits for CanUpdate and then refreshes running
 * achievements, too. The game's own monitor applies the current configuration directly after a
 * backend state change or a level-up, and leaves running achievements as they are.
 */
#include "Game/Achievements/AchievementConfigMonitor.h"

#include "Game/Achievements/AchievementService.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "GameServices/Client.h"
#include "GameServices/state/StateManager.h"
#include "MatchGame/Levels/LevelEvents.h"

namespace Tarrowby {

using namespace Norvex;
using Entries = AchievementsConfig::Entries;

void AchievementConfigMonitor::Initialize() {
    ConfigBootableObject::Initialize();
    ScheduleUpdate();
}

void AchievementConfigMonitor::OnConfigChange(const ConfigChangeEvent &) { ScheduleUpdate(); }

void AchievementConfigMonitor::ScheduleUpdate() {
    // Replaces a routine that may still be waiting. A change during a long wait therefore begins
    // the wait anew instead of adding a second update.
    waitRoutine.Stop();
    waitRoutine = Services::Async()->StartRoutine(WaitAndUpdateFromConfig());
}

Routine AchievementConfigMonitor::WaitAndUpdateFromConfig() {
    co_await NextFrame();
    co_await WaitUntil([this] { return CanUpdate(); });
    // Fetched after the wait, so the update uses the newest configuration. If there is none, the
    // running achievements stay.
    if (const AchievementsConfig *root = Services::Config()->Get<AchievementsConfig>())
        UpdateFromConfig(root->modelConfigs, true);
}

void AchievementConfigMonitor::UpdateFromConfig(const Entries &configAchievements, bool updateExisting) {
    // Works on a copy, since the updates may cause the configuration to be read anew.
    const Entries entries = configAchievements;
    // Limited to the remote source, so that RemoveStale doesn't end achievements that were added
    // from elsewhere and can't be found in this configuration.
    const Running existing = ServiceRef<AchievementService>()->GetActive(
        [](const IAchievementModel &model) { return model.Source() == AchievementConfigSource::Remote; });
    // Removals come first because AchievementService::Add goes by display name. If jar_1 is
    // switched off and jar_2 takes over its name, jar_1 must be gone, or Add would treat jar_2 as
    // an update and not start it.
    RemoveStale(entries, existing);
    RemoveDeactivated(entries);
    StartNewOrUpdateExisting(entries, existing, updateExisting);
}

void AchievementConfigMonitor::RemoveStale(const Entries &configAchievements, const Running &existing) {
    for (const auto &model : existing) {
        if (!configAchievements.contains(model->Id()))
            ServiceRef<AchievementService>()->Remove(model->Id());
    }
}

void AchievementConfigMonitor::RemoveDeactivated(const Entries &configAchievements) {
    for (const auto &[id, entry] : configAchievements) {
        if (entry->IsActive())
            continue;
        // The id is the entry's key in the map. The entry must get it before the service sees it,
        // because Remove searches by Id(). An entry that never ran is passed on as well, which can
        // send an ended event for it.
        entry->SetId(id);
        ServiceRef<AchievementService>()->Remove(entry);
    }
}

void AchievementConfigMonitor::StartNewOrUpdateExisting(const Entries &configAchievements, const Running &existing,
                                                        bool updateExisting) {
    for (const auto &[id, entry] : configAchievements) {
        // With updateExisting, a running entry goes to Add again, which replaces the stored one
        // and sends an updated event. Without it, an id found in existing is skipped, so only new
        // achievements reach Add.
        if (!entry->IsActive() || (!updateExisting && std::ranges::count(existing, id, &IAchievementModel::Id) > 0))
            continue;
        entry->SetId(id);
        ServiceRef<AchievementService>()->Add(entry);
    }
}

void AchievementConfigMonitor::Describe(TypeDescription<AchievementConfigMonitor> type) {
    type.Base<ConfigBootableObject>().Fields<&AchievementConfigMonitor::actionValidator>();
}
DESCRIBED_TYPE(AchievementConfigMonitor, "Tarrowby.AchievementConfigMonitor")

// --- The game's own monitor ---

void TBAchievementConfigMonitor::Initialize() {
    Services::Event()->AddEventHandler<MatchGame::LevelPreWinEvent>(this,
                                                                    &TBAchievementConfigMonitor::OnLevelPreWinEvent);
    Services::Client()->OnStateChange.Add(Delegate(this, &TBAchievementConfigMonitor::OnStateChange));
    // The handlers are in place before the base class schedules the first update.
    AchievementConfigMonitor::Initialize();
}

void TBAchievementConfigMonitor::OnStateChange(const gs::state::StateEventArgs &) {
    // Leaves the backend's notification before any achievement is changed. Each notification in a
    // frame schedules a check of its own.
    Services::Async()->AtEndOfFrame(Delegate(this, &TBAchievementConfigMonitor::Check));
}

void TBAchievementConfigMonitor::OnLevelPreWinEvent(MatchGame::LevelPreWinEvent &event) {
    // Runs within the event, so achievements that begin with the new level are started before the
    // dispatch returns.
    if (event.isLevelingUp)
        Check();
}

void TBAchievementConfigMonitor::Check() {
    const AchievementsConfig *root = Services::Config()->Get<AchievementsConfig>();
    // An empty configuration is ignored here. In the waiting routine it would make every running
    // remote achievement stale and remove it.
    if (root && !root->modelConfigs.empty())
        UpdateFromConfig(root->modelConfigs, false);
}

void TBAchievementConfigMonitor::Describe(TypeDescription<TBAchievementConfigMonitor> type) {
    type.Base<AchievementConfigMonitor>();
}
DESCRIBED_TYPE(TBAchievementConfigMonitor, "Tarrowby.TBAchievementConfigMonitor")

}

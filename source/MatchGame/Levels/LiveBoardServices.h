#pragma once

#include "MatchGame/Levels/LevelTuning.h"
#include "MatchGame/Mechanics/Turn/GameplayModifiers.h"

#include <atomic>
#include <deque>

namespace Norvex {
class ConfigRootCache;
class EventService;
}

namespace MatchGame {

std::shared_ptr<BoardConfiguration> ReadBoardConfiguration(const Norvex::ConfigRootCache &roots);

// Connects the boards with the services of the running game, for as long as it exists.
class LiveBoardServices final : public BoardServices, public Target {
public:
    LiveBoardServices(Norvex::ConfigRootCache &roots, Norvex::EventService &events,
                      const IGameplayModifierService &modifiers);
    ~LiveBoardServices() override;

    const std::shared_ptr<const BoardConfiguration> &Configuration() const override { return *current; }
    bool IsModifierEnabled(GameplayModifierType modifier) const override { return modifiers.IsEnabled(modifier); }
    bool MayLevelsEnableModifiers() const override { return modifiers.LevelsMayEnable(); }
    const AbstractLevelDefinition *CurrentLevel() const override;
    void LogError(std::string_view category, std::string_view context, const std::string &message) const override;
    void LogWarning(std::string_view category, std::string_view context, const std::string &message) const override;
    void LogInfo(std::string_view category, std::string_view context, const std::string &message) const override;
    float DurationOf(const Norvex::TweenDefinition &tween) const override;
    float DurationOf(const Hostside::AnimationClip &clip) const override;
    int32_t Explosiveness() const override;
    TuningCooldowns *Cooldowns() const override { return &cooldowns; }
    void OnEffectorComplete(const BlockModel &block, const BreakContext *context,
                            std::span<BlockModel *const> effectedBlocks) const override;

    // Switches runtime colour weights on or off for the next levels; nullopt restores the configured value. For tools
    // that play levels.
    void OverrideRuntimeColorSystem(std::optional<bool> isOn);

    static void Describe(TypeDescription<LiveBoardServices> type);

private:
    void ReadConfiguration();
    void OnLevelUnloaded();

    Norvex::ConfigRootCache &roots;
    Norvex::EventService &events;
    const IGameplayModifierService &modifiers;
    // All configurations so far. Earlier ones stay, as boards on other threads may still use them; there are only a
    // few.
    std::deque<std::shared_ptr<const BoardConfiguration>> configurations;
    std::atomic<const std::shared_ptr<const BoardConfiguration> *> current = nullptr;
    std::optional<bool> runtimeColorOverride;
    mutable TuningCooldowns cooldowns;
};

}

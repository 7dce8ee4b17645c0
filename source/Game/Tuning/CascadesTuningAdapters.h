#pragma once

#include "Game/Configuration/Tuning/CascadesGeneratorConfig.h"
#include "Game/Tuning/TunedPlayer.h"

// Tuning adapters that help players: some of the new blocks match by themselves (cascades). Only the first entry of the
// configuration that fits the player is used, even if it brings no cascades.
namespace Tarrowby {

class CascadesGeneratorTuningAdapter final : public RootTuningAdapter<CascadesGeneratorConfig> {
public:
    std::shared_ptr<MatchGame::TuningData> Apply(int32_t levelId) override;
    const Entry *CurrentEntry(int32_t levelId) const;
};

// Lets cascades come when the player is behind a curve of expected progress. Each difficulty of levels has its own
// curve.
class CascadesGeneratorV2TuningAdapter final : public RootTuningAdapter<CascadesGeneratorV2Config>, public Target {
public:
    CascadesGeneratorV2TuningAdapter();

    std::shared_ptr<MatchGame::TuningData> Apply(int32_t levelId) override;
    const Entry *CurrentEntry(int32_t levelId) const;

private:
    void OnLevelPreWin() { consecutiveWins++; }
    void OnLevelLose() { consecutiveWins = 0; }

    // The wins in a row since the game was started.
    int32_t consecutiveWins = 0;
};

}

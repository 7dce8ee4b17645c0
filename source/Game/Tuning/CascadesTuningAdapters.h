#pragma once

#include "Game/Configuration/Tuning/CascadesGeneratorConfig.h"
#include "Game/Tuning/TunedPlayer.h"

// Which players get planted cascades, and by which points or curve. The first entry that fits decides, even if it has
// no points or curve.
namespace Tarrowby {

class CascadesGeneratorTuningAdapter final : public RootTuningAdapter<CascadesGeneratorConfig> {
public:
    std::shared_ptr<MatchGame::TuningData> Apply(int32_t levelId) override;
    const Entry *CurrentEntry(int32_t levelId) const;
};

// Uses the curve for the level's difficulty.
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

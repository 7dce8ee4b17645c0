#pragma once

#include "Game/Tuning/ILevelDeltas.h"
#include "MatchGame/Levels/LevelTuning.h"

#include "Engine/Assets/GameCommandManager.h"

// What the live configuration changes about single levels.
namespace Tarrowby {

class LevelDeltasConfig;

class AbstractLevelDeltaGameCommandAdapter : public Norvex::AbstractGameCommandAdapter {
public:
    // Returns a new record for each call; null for a level without changes.
    virtual std::shared_ptr<MatchGame::Tuning::LevelDelta> GetTuningData(int32_t worldType, int32_t levelId) = 0;
    static void Describe(TypeDescription<AbstractLevelDeltaGameCommandAdapter> type);
};

// Reads the changes from the configuration's root "levelDeltas".
class LevelDeltaGameCommandAdapter final : public AbstractLevelDeltaGameCommandAdapter {
public:
    static Tarrowby::LevelDeltasConfig *LevelDeltasConfig();
    std::shared_ptr<MatchGame::Tuning::LevelDelta> GetTuningData(int32_t worldType, int32_t levelId) override;
    static void Describe(TypeDescription<LevelDeltaGameCommandAdapter> type);
};

class LevelDeltaTuningAdapter final : public MatchGame::AbstractLevelTuningAdapter, public ILevelDeltas {
public:
    std::shared_ptr<MatchGame::TuningData> Apply(int32_t levelId) override { return DeltaOf(levelId); }
    std::shared_ptr<MatchGame::Tuning::LevelDelta> DeltaOf(int32_t levelId) const override {
        return Enabled() ? GetTuningData(levelId) : nullptr;
    }
    // What the configuration changes about this level of the player's current world.
    static std::shared_ptr<MatchGame::Tuning::LevelDelta> GetTuningData(int32_t levelId);
};

}

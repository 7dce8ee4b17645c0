#pragma once

#include "Game/Player/Levels.h"

namespace Tarrowby {

class RainbowRunLevels final : public Levels {
public:
    RainbowRunLevels() : Levels("rainbowRun", "levels") {}
    LevelData GetLevelData(int32_t id) const override { return LevelData(dict, ToText(id)); }

    // Removes the records of levels that lie more than twenty below unlockedLevel.
    void TrimOldLevelData(int32_t unlockedLevel) const {
        for (const std::string &key : StoredKeysOf(dict)) {
            if (unlockedLevel > 20 && TryParse<int32_t>(key).value_or(0) < unlockedLevel - 20)
                dict.Remove(key);
        }
    }
};

// How far the player has come in the endless world after the last level.
class RainbowRun final : public StateComponent {
public:
    RainbowRun() : StateComponent("rainbowRun") {}
    void UpdateStateDictionary(const Dictionary &state) override { Levels(); }

    int32_t UnlockedLevel() const {
        return std::max(1, ReadStored<int32_t>(dict, "unlockedLevel", 1, IfMissing::WriteBack));
    }
    // Moves the level up or down. Moving it up also removes the records of levels that are long past.
    void SetUnlockedLevel(int32_t value) const {
        if (value > UnlockedLevel())
            Levels().TrimOldLevelData(value);
        Set("unlockedLevel", value);
    }
    // The results of the levels. They are bound at each call, so that they follow a replaced state at once, not only at
    // the end of the frame.
    RainbowRunLevels &Levels() const {
        levels.SetupDictionary(dict, "levels");
        return levels;
    }
    // When the run was last entered from the main map, in Unix seconds.
    STORED_KEY(UnlockedTimestamp, "unlockedTimestamp", int64_t, 0, WriteBack);
    STORED_KEY(FirstLevelNewCycle, "firstLevelNewCycle", int32_t, 0, WriteBack);
    STORED_KEY(Seed, "seed", int32_t, -1, WriteBack);
    // The level that is being played, or was played last. Not saved.
    int32_t CurrentLevel = 0;

private:
    mutable RainbowRunLevels levels;
};

}

#pragma once

#include "Game/Levels/LevelDefinition.h"
#include "Game/Levels/LevelLoadingFallbackStrategy.h"

#include "Hostside/Frames/Routine.h"

namespace Tarrowby {

class ILevelDataPayload;
class ILevelProgressionManager;
class LevelBlockGoalRemapDefinition;

// When the player wants to play, puts his next level, or a substitute, into the ILevelDataPayload. Adapts its goals,
// and tells the game's flow.
class LevelChooser final : public Target, private RoutineOwner {
public:
    LevelChooser(User &user, ILevelDataPayload &payload);

    // Remaps change the goals of the levels that are chosen from now on, in the order in which they were added. Adding
    // one again does nothing.
    void AddRemap(LevelBlockGoalRemapDefinition &remap);
    void RemoveRemap(LevelBlockGoalRemapDefinition &remap);

private:
    void OnPlayLevel();
    Routine Choose(int32_t level);
    Routine ChooseSubstitute(int32_t level);
    void Commit(int32_t level, const Ref<LevelDefinition> &definition);
    std::shared_ptr<MatchGame::BlockGoalSet> CreateGoals(const LevelDefinition &definition) const;
    void CommitPrototypeBoard() const;
    void OfferToTryAgain(int32_t level) const;

    ILevelDataPayload &payload;
    ILevelProgressionManager &levelProgression;
    LevelLoadingFallbackStrategy fallbackStrategy;
    std::vector<Ref<LevelBlockGoalRemapDefinition>> remaps;
};

}

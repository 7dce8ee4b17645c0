#pragma once

#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

#include <functional>

namespace MatchGame {
class BlockGoal;
class BlockGoalSet;
}

namespace Tarrowby {

using BannerGoals = std::vector<const MatchGame::BlockGoal *>;

// The set may be null.
BannerGoals GoalsOf(const MatchGame::BlockGoalSet *set);
// The goals of the board that is being played; empty without one.
BannerGoals RunningGoals();
BannerGoals OnlyRemaining(BannerGoals goals);

// One goal: its picture, and how much is still to be collected.
class LevelBannerGoal final : public Component {
public:
    void Initialize(const MatchGame::BlockGoal &goal);

    static void Describe(TypeDescription<LevelBannerGoal> type);

private:
    Ref<Image> goalIconImage;
    Ref<Label> goalAmountLabel;
};

// The goals of the level in one row, or in two.
class LevelGoalsBannerComponent final : public Component {
public:
    // Shows the goals that are open on the board, or all goals as they are at the start of the level.
    void SetupView(bool showOnlyRemainingGoals);
    // Views that are left over are hidden.
    void InitializeGoals(const BannerGoals &goalList, const std::function<Transform *(size_t index)> &getContainer);
    static size_t GetFirstRowCapacity(size_t totalGoals, bool &shouldUseRow2);

    static void Describe(TypeDescription<LevelGoalsBannerComponent> type);

private:
    Ref<LevelBannerGoal> levelBannerGoalTemplate;
    Ref<Transform> levelGoalsContainerRow1;
    Ref<Transform> levelGoalsContainerRow2;
    bool useTwoRowLayout = true;

    std::vector<Ref<LevelBannerGoal>> instantiatedGoals;
};

}

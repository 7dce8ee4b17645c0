/*
 * Collects the goals of a level or of a running board and shows them as views with a picture and
 * an amount. The free functions return lists of pointers that don't own the goals, so the goal set
 * must live as long as the list is used. SetupView chooses a list, makes the views that are
 * lacking, and works out how many goals the first row takes. InitializeGoals then moves the views
 * into their rows and fills them, and the views are kept for the next showing.
 */
#include "Game/Cards/LevelGoalsBanner.h"

#include "Game/Levels/LevelDataPayload.h"
#include "Game/Themes/BlockThemeBinders.h"
#include "MatchGame/Levels/BlockGoal.h"
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/ILevelManager.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Views/View.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using MatchGame::BlockGoal;

BannerGoals GoalsOf(const MatchGame::BlockGoalSet *set) {
    BannerGoals goals;
    if (set) {
        for (const BlockGoal &goal : set->Goals())
            goals.push_back(&goal);
    }
    return goals;
}

// Without a level manager, a controller or a board, null is passed down to GoalsOf, which turns it
// into an empty list.
BannerGoals RunningGoals() {
    const Norvex::ServiceRef<MatchGame::ILevelManager> levels;
    MatchGame::IBoardController *controller = levels ? levels->GetBoardController() : nullptr;
    MatchGame::BoardController *board = controller ? controller->CurrentBoard() : nullptr;
    return GoalsOf(board ? std::to_address(board->GetSimulator().GetBlockGoalSet()) : nullptr);
}

// Works on its own copy of the list, so the caller's list keeps the goals that are met.
BannerGoals OnlyRemaining(BannerGoals goals) {
    std::erase_if(goals, [](const BlockGoal *goal) { return goal->IsComplete(); });
    return goals;
}

// A seasonal sprite is set right away, while the usual icon is set by a callback. The amount
// doesn't wait for it.
void LevelBannerGoal::Initialize(const BlockGoal &goal) {
    // The picture has the season's look, if the piece that flies to the goal has one.
    const Norvex::View *collectible = goal.blockDetector->LoadDoober();
    const auto themed = collectible ? collectible->GetComponent<BlockThemeBinder>() : nullptr;
    if (Sprite *seasonal = themed ? themed->ThemedBlockSprite() : nullptr)
        goalIconImage->SetSprite(seasonal);
    else
        goal.blockDetector->LoadIcon({this, [this](const Ref<Sprite> &icon) { goalIconImage->SetSprite(icon.Get()); }});
    goalAmountLabel->SetText(std::to_string(goal.count));
}

// Up to three goals stay in one row. From four on they are halved, and an odd one goes to the
// first row: 4 gives 2 and 2, 5 gives 3 and 2, 7 gives 4 and 3.
size_t LevelGoalsBannerComponent::GetFirstRowCapacity(size_t totalGoals, bool &shouldUseRow2) {
    shouldUseRow2 = totalGoals > 3;
    return shouldUseRow2 ? (totalGoals + 1) / 2 : totalGoals;
}

void LevelGoalsBannerComponent::SetupView(bool showOnlyRemainingGoals) {
    // Kept in a local until the end of the method, because the list of goals may point into this
    // set.
    const auto chosen = Norvex::ServiceRef<ILevelDataPayload>()->GetBlockGoalSet();
    const BannerGoals goals = showOnlyRemainingGoals ? OnlyRemaining(RunningGoals()) : GoalsOf(chosen.get());
    // The pool of views grows but doesn't shrink: with 2 views and 5 goals, 3 are added. They all
    // start in the first row, and InitializeGoals moves them. Without a template nothing is added.
    while (levelBannerGoalTemplate && instantiatedGoals.size() < goals.size())
        instantiatedGoals.emplace_back(Instantiate(levelBannerGoalTemplate, levelGoalsContainerRow1.Get()));

    // In the layout with one row this stays the full count, so no index reaches the second row,
    // which may then be unset.
    size_t firstRow = goals.size();
    if (useTwoRowLayout) {
        bool usesRow2 = false;
        firstRow = GetFirstRowCapacity(goals.size(), usesRow2);
        levelGoalsContainerRow2->Host()->SetActive(usesRow2);
    }
    // With 5 goals firstRow is 3, so the indices 0 to 2 go to the first row, and 3 and 4 to the
    // second.
    InitializeGoals(goals, [&](size_t index) {
        return (index < firstRow ? levelGoalsContainerRow1 : levelGoalsContainerRow2).Get();
    });
}

void LevelGoalsBannerComponent::InitializeGoals(const BannerGoals &goalList,
                                                const std::function<Transform *(size_t index)> &getContainer) {
    // Runs over the views and not the goals, so leftover views are hidden, and goals for which
    // there is no view are skipped.
    for (size_t i = 0; i < instantiatedGoals.size(); ++i) {
        LevelBannerGoal &view = *instantiatedGoals[i];
        view.Host()->SetActive(i < goalList.size());
        if (i >= goalList.size())
            continue;
        // A reused view may still sit in the other row or in another place. Setting the parent and
        // moving it to the end, one view after the other, puts the row into the order of the list.
        view.GetTransform()->SetParent(getContainer(i), false);
        view.GetTransform()->SetAsLastSibling();
        view.Initialize(*goalList[i]);
    }
}

void LevelBannerGoal::Describe(TypeDescription<LevelBannerGoal> type) {
    type.Base<Component>().Fields<&LevelBannerGoal::goalIconImage, &LevelBannerGoal::goalAmountLabel>();
}
void LevelGoalsBannerComponent::Describe(TypeDescription<LevelGoalsBannerComponent> type) {
    type.Base<Component>()
        .Fields<&LevelGoalsBannerComponent::levelBannerGoalTemplate,
                &LevelGoalsBannerComponent::levelGoalsContainerRow1,
                &LevelGoalsBannerComponent::levelGoalsContainerRow2, &LevelGoalsBannerComponent::useTwoRowLayout>();
}
DESCRIBED_TYPE(LevelBannerGoal, "Tarrowby.UI.Components.LevelBannerGoal")
DESCRIBED_TYPE(LevelGoalsBannerComponent, "Tarrowby.UI.Components.LevelGoalsBannerComponent")

}

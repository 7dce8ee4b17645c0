/*
 * Puts a level's goals into a prepared layout of images. The number of goals picks the layout, and
 * the goal at an index then fills the child at the same index. Goals of the running board are used
 * if displayIncompleteGoals is set and there are some, otherwise those of the chosen level.
 */
#include "Game/Cards/PreLevelGoalSpriteBinder.h"

#include "Game/Cards/LevelGoalsBanner.h"
#include "Game/Levels/LevelDataPayload.h"
#include "MatchGame/Levels/BlockGoal.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

static void FillGoalSlot(const Transform &slot, const MatchGame::BlockGoal &goal, bool isMarked) {
    slot.GetComponent<Image>()->SetSprite(goal.blockDetector->Icon().Get());
    if (const auto amount = slot.ChildCount() > 0 ? slot.Child(0)->GetComponent<Label>() : nullptr)
        amount->SetText(std::to_string(goal.count));
    // Child 0 is visible while the goal is open and child 1 once it is met. For a goal that is
    // met, mark 0 compares true with false and is hidden, and mark 1 compares true with true and
    // is shown. A slot with fewer children skips the missing marks.
    for (int mark = 0; isMarked && mark < std::min(slot.ChildCount(), 2); ++mark)
        slot.Child(mark)->Host()->SetActive(goal.IsComplete() == (mark == 1));
}

void PreLevelGoalSpriteBinder::Bind() {
    const auto set = Norvex::ServiceRef<ILevelDataPayload>()->GetBlockGoalSet();
    // Without a chosen goal set nothing changes, not even if a board is running.
    if (!set)
        return;
    const BannerGoals running = displayIncompleteGoals ? RunningGoals() : BannerGoals();
    const BannerGoals goals = running.empty() ? GoalsOf(set.get()) : running;
    const SceneObject *root = UpdateActiveContainerRoot(goals.size());
    // The layout has as many children as there are goals, so Child(i) exists for each index here.
    for (size_t i = 0; root && i < goals.size(); ++i)
        FillGoalSlot(*root->GetTransform()->Child(int(i)), *goals[i], displayIncompleteGoals);
}

SceneObject *PreLevelGoalSpriteBinder::UpdateActiveContainerRoot(size_t numGoals) {
    SceneObject *shown = nullptr;
    for (const Ref<SceneObject> &root : _containerRoots) {
        // Layouts that don't fit are switched off, also one left on by an earlier binding. If
        // several fit, the last is returned and filled.
        root->SetActive(root->GetTransform()->Children().size() == numGoals);
        if (root->IsActiveSelf())
            shown = root.Get();
    }
    return shown;
}

void PreLevelGoalSpriteBinder::Describe(TypeDescription<PreLevelGoalSpriteBinder> type) {
    type.Base<AbstractBindableComponent>()
        .Fields<&PreLevelGoalSpriteBinder::_containerRoots, &PreLevelGoalSpriteBinder::displayIncompleteGoals>();
}
DESCRIBED_TYPE(PreLevelGoalSpriteBinder, "Tarrowby.UI.Components.PreLevelGoalSpriteBinder")

}

/*
 * Fills the goal views of a card from the goals of the chosen level. Bind hides all views, then
 * pairs views and goals by index and lets each view show its icon with either a number or a check
 * mark. The number is the goal's own count or, with displayIncompleteGoals, the amount that the
 * level manager reports for the same index.
 */
#include "Game/Levels/PreLevelGoalSpriteBinder.h"

#include "Game/Levels/LevelManager.h"
#include "MatchGame/Levels/BlockGoal.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

void PreLevelGoal::Show(const MatchGame::BlockDetector &goal, int32_t left) {
    goal.LoadIcon({this, [this](const Ref<Sprite> &sprite) { icon->SetSprite(sprite.Get()); }});
    count->SetText(std::to_string(left));
    count->Host()->SetActive(left > 0);
    check->SetActive(left <= 0);
    Host()->SetActive(true);
}

void PreLevelGoalSpriteBinder::Bind() {
    // Without this, views that the new level doesn't need would still show the goals of an earlier
    // Bind.
    for (const Ref<PreLevelGoal> &goal : goals)
        goal->Host()->SetActive(false);
    const auto set = Norvex::ServiceRef<ILevelDataPayload>()->GetBlockGoalSet();
    if (!set)
        return;
    const auto &levels = dynamic_cast<LevelManager &>(*Norvex::ServiceRef<MatchGame::ILevelManager>());
    // Goals beyond the last view are left out: with 3 views and 5 goals, the first 3 are shown.
    for (size_t i = 0; i < std::min(goals.size(), set->Goals().size()); ++i) {
        const MatchGame::BlockGoal &goal = set->Goals()[i];
        const int32_t left = displayIncompleteGoals ? levels.GoalCurrentAmount(static_cast<int32_t>(i)) : goal.count;
        goals[i]->Show(*goal.blockDetector, left);
    }
}

void PreLevelGoal::Describe(TypeDescription<PreLevelGoal> type) {
    type.Base<Component>()
        .Field<&PreLevelGoal::icon>("icon")
        .Field<&PreLevelGoal::count>("count")
        .Field<&PreLevelGoal::check>("check");
}
void PreLevelGoalSpriteBinder::Describe(TypeDescription<PreLevelGoalSpriteBinder> type) {
    type.Base<AbstractBindableComponent>()
        .Field<&PreLevelGoalSpriteBinder::goals>("goals")
        .Field<&PreLevelGoalSpriteBinder::displayIncompleteGoals>("displayIncompleteGoals");
}
DESCRIBED_TYPE(PreLevelGoal, "Tarrowby.UI.Components.PreLevelGoal")
DESCRIBED_TYPE(PreLevelGoalSpriteBinder, "Tarrowby.UI.Components.PreLevelGoalSpriteBinder")

}

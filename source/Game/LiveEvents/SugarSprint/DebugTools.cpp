/*
 * Builds a debug page for the sprint quest, with a status line, two numbers to edit and three
 * buttons. Each edit or button goes through one wrapper, which runs the quest's debug method first
 * and then refreshes the page and the leaderboard, so that both read the changed quest. The
 * leaderboard's view, if there is one, comes last on the page.
 */
#include "Game/EventKit/Rivals/RivalTools.h"
#include "Game/LiveEvents/SugarSprint/VazedUreradV2LeaderboardDebugWidget.h"
#include "Game/LiveEvents/SugarSprint/VazedUreradV2QuestModel.h"

namespace Tarrowby {

// Sets the player's progress in the sugar sprint. Further down on its page is the tool for his rivals.
class VazedUreradV2StateDebugWidget final : public AbstractCanvasTool {
public:
    void BindOrGenerateUI(DebugForm &page) override;

    static void Describe(TypeDescription<VazedUreradV2StateDebugWidget> type) {
        type.Base<AbstractCanvasTool>().Fields<&VazedUreradV2StateDebugWidget::leaderboardWidget>();
    }

private:
    // May be null.
    std::shared_ptr<VazedUreradV2LeaderboardDebugWidget> leaderboardWidget;
};
DESCRIBED_TYPE(VazedUreradV2StateDebugWidget, "Tarrowby.VazedUreradV2StateDebugWidget")

void VazedUreradV2StateDebugWidget::BindOrGenerateUI(DebugForm &page) {
    using Sprint = VazedUreradV2QuestModel;
    const auto sprint = page.First<Sprint>();
    page.Text([] { return FindFeature<Sprint>() ? "Vazed Urerad V2" : "Vazed Urerad V2(Not Found)"; });
    sprint.Text([](const Sprint &race) {
        return Format("Current Task: {0} | State: {1} | Goal: {2} | Prerequisite: {3}", race.DisplayTaskNumber(),
                      NameOf(race.CurrentState()), race.Goal(), race.PrerequisiteLevelGoal());
    });
    // Wraps a method of the quest for both kinds of control: a number field passes its new value
    // through the pack, a button passes nothing. The page and the operation are captured by copy
    // because the callbacks outlive this function; the widget itself is captured as a pointer and
    // has to outlive them.
    const auto change = [page, this](auto operation) {
        return [=, this](Sprint &race, const auto &...number) {
            std::invoke(operation, race, number...);
            page.Refresh();
            if (leaderboardWidget)
                leaderboardWidget->UpdateView();
        };
    };
    sprint.Number("Player Score", &Sprint::Score, change(&Sprint::DebugSetScore));
    sprint.Number("Prerequisite Levels Won", &Sprint::PrerequisiteLevelsWon,
                  change(&Sprint::DebugSetPrerequisiteLevelsWon));
    const auto buttons = sprint.Flow();
    buttons.Button("Reset Task", change(&Sprint::DebugResetTask));
    buttons.Button("Reset Event", change(&Sprint::DebugResetEvent));
    buttons.Button("Regenerate Bots", change(&Sprint::DebugRegenerateBots));
    const Action refresh = [page] { page.Refresh(); };
    FollowQuest(page, &FindFeature<Sprint>, refresh);
    if (!leaderboardWidget)
        return;
    // The way back: an update of the leaderboard refreshes this page too.
    leaderboardWidget->onLeaderboardUpdate.Add({page.Root(), refresh});
    leaderboardWidget->GetRootVisualElement(*page.Root()->GetTransform(), [page] { page.Close(); });
}

}

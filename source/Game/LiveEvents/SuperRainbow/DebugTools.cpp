/*
 * Builds the debug page of the super rainbow cake. The page lists the ids of the quests, keeps the
 * chosen one in model and draws a part for it, which finds the quest by that id and offers its
 * wins, switches and reset. The tutorial switch and the win streaks belong to the player and not
 * to a quest, so they appear even if there is none.
 */
#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/EventKit/Utilities/WendalQuestUtil.h"
#include "Game/EventKit/Utilities/WidgetUtils.h"
#include "Game/LiveEvents/SuperRainbow/SuperRainbowCakeQuestModel.h"
#include "Game/Player/Tutorials.h"
#include "Game/Player/Worlds/SuperRainbowCake.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Text.h"

namespace Tarrowby {

// Opens the portal to the super rainbow cake, or restarts the event.
class SuperRainbowCakeWidget final : public AbstractDebugMenuWidget {
public:
    void BindOrGenerateUI(DebugForm &page) override;

    static void Describe(TypeDescription<SuperRainbowCakeWidget> type) {
        type.Base<AbstractDebugMenuWidget>().Mark(DebugMenuWidgetAttribute{"Quest/SuperRainbowCake"});
    }

private:
    using Quest = SuperRainbowCakeQuestModel;

    void SetupFromModel(const DebugForm &page) const;

    // The id of the quest that was chosen. It is still chosen when this page is opened again.
    std::string model;
};
DESCRIBED_TYPE(SuperRainbowCakeWidget, "Tarrowby.SuperRainbowCakeWidget")

static void AddFtueSwitch(const DebugForm &page) {
    page.First<Tutorials>().Switch(
        "Has seen FTUE:",
        [](const Tutorials &tutorials) { return tutorials.HasCompleted(SuperRainbowCakeQuestModel::FTUE); },
        [](const Tutorials &tutorials, bool isSeen) {
            tutorials.SetCompleted(SuperRainbowCakeQuestModel::FTUE, isSeen);
        });
}

static void AddUserData(const DebugForm &page) {
    const auto player = page.Foldout("User Data").First<SuperRainbowCake>();
    player.Text("Avg SRC win streak: {0}", &SuperRainbowCake::AverageWinStreak);
    // The limit comes from the configuration, so this callback takes no streaks.
    player.Text("Avg SRC Win Streak History limit: {0}", [] {
        return Norvex::Services::Config()->Get<WendalSmallFeatureConfig>()->avgSRCWinStreakHistoryLimit;
    });
    player.Text("Current SRC win streak: {0}", &SuperRainbowCake::CurrentWinStreak);
    // Streaks of 3, 0 and 5 wins are shown as "3, 0, 5".
    player.Text("Previous SRC win streaks: {0}", [](const SuperRainbowCake &streaks) {
        std::vector<std::string> texts;
        for (const int32_t wins : streaks.PreviousWinStreaks())
            texts.push_back(ToText(wins));
        return Join(", ", texts);
    });
}

void SuperRainbowCakeWidget::BindOrGenerateUI(DebugForm &page) {
    std::vector<std::string> ids;
    for (const auto &quest : page.All<Quest>())
        ids.push_back(quest.Get()->Id());
    // Without a quest there is nothing to choose, so the page ends here with the player's own
    // data.
    if (ids.empty()) {
        page.Text("No active SuperRainbowCake config found.");
        AddFtueSwitch(page);
        return AddUserData(page);
    }
    // Fills in the first quest only if none was chosen before, which keeps the choice when the
    // page is opened again.
    if (model.empty())
        model = ids.front();
    // A new choice refreshes the part of this name, so it has to match the name given to Part
    // below.
    page.Choice(
        "Quest", ids, [this] { return model; }, [this](const std::string &id) { model = id; },
        {.refreshes = {"widgetDataRoot"}});
    page.Part([this](const DebugForm &part) { SetupFromModel(part); }, "widgetDataRoot");
    AddUserData(page);
}

void SuperRainbowCakeWidget::SetupFromModel(const DebugForm &page) const {
    // Finds the quest by its id instead of keeping a pointer to it. The id is copied, so this
    // lookup stays with the quest it was made for even if model changes later.
    const auto quest = page.Of<Quest>(
        [id = model]() -> Quest * {
            const Norvex::ServiceRef<Norvex::IQuestModelManager> quests;
            return quests ? quests->GetQuestById<Quest>(id) : nullptr;
        },
        "This Quest model is null.");
    // The rest needs a quest, and the text given above covers the case of null.
    if (!quest.Get())
        return;
    quest.Text([](const Quest &chosen) {
        return Format("State: {0}       Type: {1}       Cake drop enabled: {2}",
                      WendalQuestUtil::GetQuestStateName(chosen.State()), chosen.IsEvergreen() ? "Evergreen" : "Timed",
                      chosen.FreeCakeEnabled());
    });
    const auto guides = quest.Row();
    // AddFtueSwitch expects a form, so the row is wrapped in one to put both switches side by
    // side.
    AddFtueSwitch(DebugForm(guides, {}));
    // The quest is tested again because this condition can run after the page was built. An
    // evergreen quest can't use the switch.
    guides.Switch("Needs to see End badge:", &Quest::NeedsToSeeEndBadge, &Quest::DebugSetNeedsToSeeEndBadge,
                  {.usable = [quest] { return quest.Get() && quest.Get()->IsTimed(); }});
    quest.Number("Current Wins: ", &Quest::CurrentWins, &Quest::DebugSetCurrentWins, {.name = "winsInput", .step = 1});
    quest.Text("Required Wins: {0}", &Quest::RequiredWins);
    const auto actions = quest.Row();
    // Opens the portal by raising the wins to the goal: if 5 are required, the current wins become
    // 5. The field named winsInput is refreshed because it would still show the old number.
    actions.Button("Open Portal", [](Quest &chosen) { chosen.DebugSetCurrentWins(chosen.RequiredWins()); },
                   {.refreshes = {"winsInput"}});
    actions.Button("Reset Quest", &Quest::DebugResetQuest, {.then = AfterEdit::Rebuild});
    WidgetUtils::AddQuestRecurrenceDataFoldout(page, quest.Get(), "Recurrence Data (not relevant if Evergreen)");
}

}

/*
 * Builds debug pages that change quests' states, run the quest check at once, evaluate expressions
 * and alter win streaks. Pages that work on one quest fill a QuestList while they are built, and
 * its Choose returns a form whose rows look up the chosen quest whenever they need it. Quests'
 * backend records are reached through ClientQuests, and UpdateQuests has the manager process them
 * after a direct change.
 */
#include "Game/Debug/IDebugService.h"
#include "Game/EventKit/Quests/BaseQuestModel.h"
#include "Game/EventKit/Utilities/WendalQuestUtil.h"
#include "Game/LiveEvents/WinStreak/IWinStreakEventModel.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/LiveEvents/Pvp/IPVPController.h"
#include "Engine/LiveEvents/Quests/QuestStateController.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Json.h"
#include "GameServices/Client.h"
#include "GameServices/expr/EngineParser.h"
#include "GameServices/expr/ExpressionEvaluator.h"
#include "GameServices/quest/DefaultQuestManager.h"

// Testers' tools for all events that are quests of the backend.
namespace Tarrowby {

using namespace Norvex;

// --- Choosing a quest ---

template <typename Quest>
struct QuestList {
    // The two lists run in parallel: the row number chosen among the lines is the index of the
    // quest's id. Add is the place that keeps them in step.
    std::vector<std::string> ids, lines;

    void Add(const Quest &quest) {
        ids.push_back(quest.Id());
        lines.push_back(quest.Id() + " - " + std::string(WendalQuestUtil::GetQuestStateName(quest.State())));
    }
    // Adds a list to choose a quest from. Rows in the returned form belong to the chosen quest.
    DebugFormOf<Quest> Choose(const DebugForm &page, AfterEdit then = AfterEdit::Nothing) const {
        const DebugRow chosen = page.Choice("", lines, {.name = "quest", .then = then});
        // The ids are copied into the function because the QuestList is a local of the page's
        // builder and is gone when a button is pressed. Looking up the id each time also avoids
        // holding a pointer to a quest that may have been removed.
        return page.Of<Quest>([chosen, ids = ids]() -> Quest * {
            const ServiceRef<IQuestModelManager> quests;
            const auto place = size_t(chosen.Chosen());
            // With an empty list, no place is valid and the result is null. A negative choice
            // becomes a huge size_t and fails the same test.
            return quests && place < ids.size() ? quests->GetQuestById<Quest>(ids[place]) : nullptr;
        });
    }
};

template <typename Quest>
static std::vector<Quest *> QuestsOfType() {
    // Without a quest manager, the pages show an empty list.
    const ServiceRef<IQuestModelManager> quests;
    return quests ? quests->GetQuestsByType<Quest>() : std::vector<Quest *>();
}

// --- The quests' states ---

static gs::quest::QuestManager &ClientQuests() { return Services::Client()->QuestManager(); }

// Saves the quests' records after a tool has changed them.
static void UpdateQuests() {
    // Does nothing if the client uses another class of quest manager. The dirty mark is set before
    // Update, so that Update already sees it.
    if (auto *quests = dynamic_cast<gs::quest::DefaultQuestManager *>(&ClientQuests())) {
        quests->SetIsDirty(true);
        quests->Update();
    }
}

// Completes or ends a quest, or starts it again.
CANVAS_TOOL(QuestProgressWidget) {
    using Quest = BaseQuestModel;
    page.Title("Quest Progress");
    QuestList<Quest> list;
    for (const Quest *quest : QuestsOfType<Quest>())
        list.Add(*quest);
    const auto quest = list.Choose(page);
    quest.Button("Complete", [](const Quest &chosen) {
        // Writes straight into the record that the manager returned, which is why UpdateQuests has
        // to follow. A quest without a record is left alone.
        if (const Dictionary record = ClientQuests().GetQuestState(chosen.Id()))
            record.Set(gs::quest::QuestState::stateStr, gs::quest::QuestState::Completed);
        UpdateQuests();
    });
    quest.Button("Expire", [](Quest &chosen) { chosen.SetVarsData("expiresAt", 0); });
    quest.Button("Reset", [](const Quest &chosen) { ClientQuests().ResetQuest(chosen.Id()); });
    page.Button("Update Quests", &UpdateQuests);
}

static void ClosePopup() {
    const ServiceRef<IPopupService> popups;
    // There may be no popup service, or no popup open at the moment.
    if (AbstractPopup *popup = popups ? popups->CurrentPopup() : nullptr)
        popup->Close();
}

// Advances all quests and sends the player's scores in competitions, without waiting for the next check.
CANVAS_TOOL(QuestStateControllerWidget) {
    page.Title("Quest State Controller");
    page.Button("Run", [] {
        // Popups are closed before the check and again at the end, because the check or the score
        // update may have left a new one open.
        ClosePopup();
        ServiceRef<IDebugService>()->CloseMenu();
        ServiceRef<QuestStateController>()->Check();
        ServiceRef<IPVPController>()->UpdateScore();
        ClosePopup();
    });
}

// --- Expressions in quests' conditions ---

static std::string Evaluate(const std::string &expression) {
    try {
        // The expression is evaluated against the client's current state, with an empty dictionary
        // as the second argument.
        gs::expr::ExpressionEvaluator program(gs::expr::EngineParser().parse(expression));
        const Value result = program.evaluate(Services::Client()->State(), Dictionary());
        // Text is shown as it is, since JSON would put quotes around it. Other results, such as
        // numbers and lists, are shown as JSON.
        return result.IsText() ? std::string(result.AsText()) : Json::Stringify(result);
    } catch (const MissingReferenceError &) {
        // Passed on instead of being shown as a result. This handler has to stay first, because
        // handlers are tried in order and the general one below could otherwise take the error.
        throw;
    } catch (const std::exception &error) {
        return "Error: " + std::string(error.what());
    }
}

CANVAS_TOOL(QuestExpressionEvaluatorWidget) {
    page.Title("Quest Expression Evaluator");
    const DebugRow expression = page.Field("Expression", {.name = "expression"});
    // The row is made before the output so that the buttons stand above it, but is filled
    // afterwards, because the buttons' functions copy the output's DebugRow.
    const auto actions = page.Row();
    const DebugRow output = page.Text("", {.name = "output"});
    actions.Button("Evaluate", [=] { output.Show(Evaluate(expression.Text())); });
    actions.Button("Clear", [=] {
        expression.Show("");
        output.Show("");
    });
}

// --- Wins in a row ---

CANVAS_TOOL(WinStreakDebugWidget) {
    using Event = IWinStreakEventModel;
    page.Title("Win Streak");
    QuestList<Event> list;
    // Unlike the quest progress page, this one leaves out events that aren't active.
    for (const Event *event : QuestsOfType<Event>())
        if (event->IsActive())
            list.Add(*event);
    // Refreshing after a choice makes the win count below show the newly chosen event. The Win and
    // Lose buttons refresh for the same reason.
    const auto event = list.Choose(page, AfterEdit::Refresh);
    event.Text("Wins: {0}", &Event::WinCount, {.name = "winCount"});
    const auto actions = event.Row();
    actions.Button("Win", [](Event &chosen) { chosen.IncrementWinCount(1); }, {.then = AfterEdit::Refresh});
    actions.Button("Lose", &Event::ReduceWinCount, {.then = AfterEdit::Refresh});
}

}

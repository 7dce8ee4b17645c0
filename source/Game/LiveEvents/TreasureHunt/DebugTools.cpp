/*
 * Builds two debug pages, one for each treasure hunt, out of text rows that read the running model
 * and buttons or fields that change it. The pages keep no progress of their own: a finder function
 * supplies the model, and each edit goes straight to one of its Debug methods. Every edit asks for
 * a refresh afterwards, so that the rows show the new values.
 */
#include "Game/LiveEvents/TreasureHunt/TreasureHuntGEMModel.h"
#include "Game/LiveEvents/TreasureHunt/TreasureHuntV2GemModel.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "Engine/Utilities/TimeFormat.h"

namespace Tarrowby {

// Lets testers win levels of the treasure hunt, and win or lose pips, the steps towards a chest.
CANVAS_TOOL(TreasureHuntDebugWidget) {
    using Hunt = TreasureHuntGEMModel;
    page.Title("Treasure Hunt");
    const auto hunt = page.Of<Hunt>(&FindRunning<Hunt>);
    // These rows are only shown while there is a hunt.
    const auto facts = hunt.Flow();
    // Counts only the levels towards the current pip, against the number that the current tier
    // asks for: 2 won levels of 3 read "2/3".
    facts.Text("Levels won: {0}",
               [](const Hunt &model) {
                   return Format("{0}/{1}", model.CurrentPipLevelsCleared(),
                                 model.NumOfLevelsPerPipAtTier(model.CurrentTierIndex()));
               },
               {.name = "_levelsWonTxt"});
    facts.Text("Pips complete: {0}",
               [](const Hunt &model) {
                   return Format("{0}/{1}", model.CurrentPipsCleared(),
                                 model.NumOfPipsAtTier(model.CurrentTierIndex()));
               },
               {.name = "_pipsCompleteTxt"});
    // The index starts at 0, so 1 is added for display: index 0 with 5 chests reads "1/5".
    facts.Text(
        "Tier: {0}",
        [](const Hunt &model) { return Format("{0}/{1}", model.CurrentTierIndex() + 1, model.NumberOfChests()); },
        {.name = "_tierTxt"});
    facts.Text("Total Levels: {0}", &Hunt::TotalLevelsCleared, {.name = "_totalLevelsTxt"});
    // The time runs down without any edit, so a refresh after edits wouldn't be enough here.
    facts.Text(
        "Time Left: {0}",
        [](const Hunt &model) { return Norvex::TimeFormat::SecondsToHumanReadable(model.GetTimeLeftInGoalWindow()); },
        {.name = "_timeLeftTxt", .reads = ReadAgain::EveryFrame});
    // Added to the page itself and not to the hunt's rows, so it can still say "Inactive" when no
    // hunt is running.
    page.Text(
        [] {
            const Hunt *const model = FindRunning<Hunt>();
            return "Status: " + (model ? NameOf(model->State()) : "Inactive");
        },
        {.name = "_statusTxt"});
    // The model is looked up again at each check, as it can vanish or change its state while the
    // page is open. The null test has to come before the state is read.
    const DebugRowOptions inWindow{.usable =
                                       [] {
                                           const Hunt *const model = FindRunning<Hunt>();
                                           return model && model->State() == TreasureHuntState::InProgress;
                                       },
                                   .then = AfterEdit::Refresh};
    const auto actions = hunt.Flow();
    actions.Button("Win Level", &Hunt::DebugWinLevel, inWindow);
    actions.Button("Win Pip", &Hunt::DebugWinPip, inWindow);
    actions.Button("Win All", &Hunt::DebugBeginEndlessMode, inWindow);
    actions.Button("Lose Pip", &Hunt::DebugLosePip, inWindow);
}

// Sets the player's progress in the second treasure hunt, and the time left for his current task.
CANVAS_TOOL(TreasureHuntV2DebugWidget) {
    using Hunt = TreasureHuntV2GemModel;
    // Null before the player has started the hunt, since there is nothing to set yet.
    const auto findStarted = []() -> Hunt * {
        // A hunt in the START state counts as not found, so the title says "Not Found" although a
        // model is running.
        Hunt *const hunt = FindRunning<Hunt>();
        return hunt && hunt->CurrentState() != Norvex::PlayerFacingStates::START ? hunt : nullptr;
    };
    const DebugRowOptions refresh{.then = AfterEdit::Refresh};
    const auto started = page.Of<Hunt>(findStarted);
    page.Text([=] { return findStarted() ? "Treasure Hunt V2" : "Treasure Hunt V2(Not Found)"; });
    started.Text([](const Hunt &hunt) {
        return Format("Current Task: {0} | State: {1} | Goal: {2}", hunt.DisplayTaskNumber(),
                      NameOf(hunt.CurrentState()), hunt.Goal());
    });
    started.Number("Player Score", &Hunt::Score, &Hunt::DebugSetScore, refresh);
    // This field only sets the time left, and never shows it.
    started.Field(
        "Task Time Left", [](const Hunt &) { return std::string(); },
        [](Hunt &hunt, const std::string &seconds) {
            // Text that doesn't parse as a number leaves the model untouched and reports failure
            // by returning false; "90" sets 90 seconds and returns true.
            const auto number = TryParse<int32_t>(seconds);
            if (number)
                hunt.DebugSetTaskTimeLeft(*number);
            return number.has_value();
        },
        {.then = AfterEdit::Refresh, .hint = "Seconds"});
    // Bound to any running hunt, not just a started one, so both resets can also be reached in the
    // START state.
    const auto buttons = page.Of<Hunt>(&FindRunning<Hunt>).Flow();
    buttons.Button("Reset Task", &Hunt::DebugResetTask, refresh);
    buttons.Button("Reset Event", &Hunt::DebugResetEvent, refresh);
}

}

#include "Game/LiveEvents/TreasureHunt/TreasureHuntGEMModel.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "Engine/Utilities/TimeFormat.h"

namespace Tarrowby {

// Wins and loses the windows of the treasure hunt.
CANVAS_TOOL(TreasureHuntDebugWidget) {
    using Hunt = TreasureHuntGEMModel;
    page.Title("Treasure Hunt");
    const auto hunt = page.Of<Hunt>(&FindRunning<Hunt>);
    // Where there is none they take no room.
    const auto facts = hunt.Flow();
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
    facts.Text(
        "Tier: {0}",
        [](const Hunt &model) { return Format("{0}/{1}", model.CurrentTierIndex() + 1, model.NumberOfChests()); },
        {.name = "_tierTxt"});
    facts.Text("Total Levels: {0}", &Hunt::TotalLevelsCleared, {.name = "_totalLevelsTxt"});
    facts.Text(
        "Time Left: {0}",
        [](const Hunt &model) { return Norvex::TimeFormat::SecondsToHumanReadable(model.GetTimeLeftInGoalWindow()); },
        {.name = "_timeLeftTxt", .reads = ReadAgain::EveryFrame});
    page.Text(
        [] {
            const Hunt *const model = FindRunning<Hunt>();
            return "Status: " + (model ? NameOf(model->State()) : "Inactive");
        },
        {.name = "_statusTxt"});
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

}

/*
 * Builds a debug page that shows the running race and changes it. The race is found through
 * FindRunning and a rival by its index, each time anew, so the page keeps no pointer to a race or
 * bot that may be replaced. Edits go straight to the model, and rival edits are followed by
 * DebugUpdateBotStates. The rival rows form a part of their own, leaderboardContent, which the
 * buttons refresh by name.
 */
#include "Game/EventKit/Rivals/RivalTools.h"
#include "Game/LiveEvents/DadavUvori/DadavUvoriQuestModel.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "Engine/Utilities/TimeFormat.h"

namespace Tarrowby {

using Race = DadavUvoriQuestModel;
using Rival = DadavUvoriLeaderboardBot;
using Multipliers = Rival::PlayerMultipliers;

static Rival *RivalAt(const Race &race, size_t index) {
    auto *const simulator = race.GetComponent<DadavUvoriLeaderboardSimulator>();
    // The pointer leads into the simulator's own list, so use it at once and don't keep it. Null
    // means no simulator or an index past the end.
    return simulator && index < simulator->GetLeaderboard().size() ? &simulator->GetLeaderboard()[index] : nullptr;
}

// Adds the settings of one rival. Changes are saved with the event.
static void AddRival(const DebugFormOf<Race> &races, size_t index) {
    // Only the caption counts from 1: index 0 is shown as Bot1.
    const auto rival = races.AddChildBox(Format("Bot{0}", index + 1)).Of<Rival>([races, index] {
        return races.Get() ? RivalAt(*races.Get(), index) : nullptr;
    });
    AddFormattedNumber(rival, "Score", "F", &Rival::CurrentScore, [races](Rival &bot, float score) {
        bot.SetCurrentScore(score);
        races.Get()->DebugUpdateBotStates();
    });
    const auto add = [&](std::string_view caption, auto value, int32_t unit = 1) {
        // `unit` scales a stored value for display, and write divides by it again. With 86400
        // seconds in a day, a stored 0.0001 per second shows as 8.64 per day.
        const auto read = [=](const Rival &bot) { return bot.GetPlayerMultipliers().*value * unit; };
        const auto write = [=](Rival &bot, auto number) {
            // The whole set is read, changed in one member and written back, so the other
            // multipliers keep their values.
            Multipliers multipliers = bot.GetPlayerMultipliers();
            multipliers.*value = number / unit;
            bot.SetPlayerMultipliers(multipliers);
            races.Get()->DebugUpdateBotStates();
        };
        // Chosen at compile time by the member's type: int32_t members get a plain number row,
        // others one with two decimals.
        if constexpr (std::same_as<decltype(value), int32_t Multipliers::*>)
            rival.Number(caption, read, write);
        else
            AddFormattedNumber(rival, caption, "0.00", read, write);
    };
    add("Points per player win", &Multipliers::PointsPerPlayerPoint);
    add("Chance of these (%)", &Multipliers::PlayerPointAccumulationChance);
    add("Points per day", &Multipliers::PointsPerSecondElapsed, int32_t(Norvex::TimeFormat::DayInSeconds));
    add("Chance to lose all (%)", &Multipliers::ProgressLossChance);
}

static std::string HeaderOf(const Race *race) {
    return race ? Format("DADAV UVORI  {0} (Goal {1}) - {2}", race->DisplayTaskNumber(), race->Goal(), race->Id())
                : "DADAV UVORI NOT FOUND";
}

static std::string UpdatedAt(const Race *race) {
    if (!race)
        return "Updated At: N/A";
    const int64_t time = race->LeaderboardUpdatedAtTimestamp();
    // A time of 0 leaves the date empty, where formatting it would show 1970-01-01.
    return "Updated At:  " + (time ? ToText(DateTime::FromUnixSeconds(time), "yyyy-MM-dd") : "");
}

CANVAS_TOOL(DadavUvoriLeaderboardDebugWidget) {
    const auto race = page.Of<Race>(&FindRunning<Race>);
    const DebugRowOptions redraws{.then = AfterEdit::Refresh, .refreshes = {"leaderboardContent"}};
    page.Text([] { return HeaderOf(FindRunning<Race>()); }, {.name = "headerText"});
    page.Text("Current Rank: {0}", [] {
        const Race *const running = FindRunning<Race>();
        return running ? ToText(running->GetPlayerLeaderboardRank()) : "N/A";
    });
    page.Text([] { return UpdatedAt(FindRunning<Race>()); });
    race.Number("Player's streak", &Race::Streak, &Race::DebugSetStreak,
                {.name = "playerStreakInput", .then = AfterEdit::Refresh});
    const auto steps = race.Row();
    steps.Button("Update Leaderboard", [](Race &running) { running.UpdateLeaderboard(); }, redraws);
    steps.Button("Simulate Player Win", &Race::DebugSimulatePlayerWin, redraws);
    const auto time = race.Row();
    const DebugRow minutes = time.Number("Minutes", 30, {.name = "numMinutesInput"});
    // The field is read when the button is pressed, so the number typed by then counts and not the
    // initial 30.
    time.Button("Pass", [=](Race &running) { running.DebugSimulateTimePassed(minutes.Number()); }, redraws);
    const auto resets = race.Row();
    resets.Button("Reset Task", &Race::DebugResetTask, redraws);
    resets.Button("Reset Event", &Race::DebugResetEvent, redraws);
    resets.Button("New Bots", &Race::DebugRegenerateBots, redraws);
    const DebugPart rivals = race.Part(
        [](const DebugFormOf<Race> &rows) {
            // Stops at the first index without a rival, so the number of bots need not be known,
            // and no race gives no rows.
            for (size_t i = 0; rows.Get() && RivalAt(*rows.Get(), i); ++i)
                AddRival(rows, i);
        },
        "leaderboardContent");
    // Refreshing alone would keep the old set of rows. Rebuilding runs the loop above again, which
    // matters when the number of rivals has changed.
    FollowQuest(page, &FindRunning<Race>, [page, rivals] {
        page.Refresh();
        rivals.Rebuild();
    });
}

}

/*
 * Fills debug pages with controls for the leagues. Numbers and switches are passed as member
 * pointers together with LeaguesSwitches::Get, so that they act on the shared switches and not on
 * a copy. The buttons instead call the LeaguesModel that the page supplies. Some tools touch both,
 * so a change to a switch can affect more than one of them.
 */
#include "Game/EventKit/Pvp/TestRivals.h"
#include "Game/Leagues/LeaguesModel.h"
#include "Game/Leagues/LeaguesSwitches.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

// Tools for testing the leagues with made-up teams and another season. Hardly anything of this is stored.
namespace Tarrowby {

class LeaguesBaseScoreDebugWidget final : public AbstractCanvasTool {
public:
    void BindOrGenerateUI(DebugForm &page) override {
        using Switches = LeaguesSwitches;
        using Types = LeaguesModel::DebugWidgetInputNumberType;
        const Switches &now = Switches::Get();
        // All four numbers are listed for each widget, and debugInputNumberType goes along to tell
        // which one is meant. Two rows add a limit taken from the switches. The one for the tier
        // is one less than MAX_TIER: if that were 10, the limit would be 9.
        AddRivalNumber<Switches>(
            page, &Switches::Get, debugInputNumberType,
            {{Types::BASE_SCORE, "First test team's score", &Switches::BASE_SCORE_TEST_PLAYERS},
             {Types::SCORE_SPREAD, "Points between test teams", &Switches::SCORE_SPREAD_TEST_TEAMS},
             {Types::NUM_TEST_PLAYERS, "Number of test teams", &Switches::NUMBER_TEST_TEAMS,
              double(now.MAX_TEST_TEAMS)},
             {Types::FAKE_TIER, "Forced tier", &Switches::FAKE_TIER_AMT, double(now.MAX_TIER - 1)}});
    }

    static void Describe(TypeDescription<LeaguesBaseScoreDebugWidget> type) {
        type.Base<AbstractCanvasTool>().Fields<&LeaguesBaseScoreDebugWidget::debugInputNumberType>();
    }

private:
    // Set from described data, so that one class can serve for each of the numbers.
    std::string debugInputNumberType;
};
DESCRIBED_TYPE(LeaguesBaseScoreDebugWidget, "Tarrowby.LeaguesBaseScoreDebugWidget")

CANVAS_TOOL(LeaguesToggleFakePlayersDebugWidget) {
    AddRivalSwitch(page, "Test teams", &LeaguesSwitches::Get, &LeaguesSwitches::ENABLE_TEST_TEAMS);
}
CANVAS_TOOL(LeaguesToggleFakeFtuePlayersDebugWidget) {
    AddRivalSwitch(page, "The guide's teams", &LeaguesSwitches::Get, &LeaguesSwitches::ENABLE_FTUE_TEAMS);
}
CANVAS_TOOL(LeaguesToggleFakeNewSeasonDebugWidget) {
    AddRivalSwitch(page, "New season", &LeaguesSwitches::Get, &LeaguesSwitches::ENABLE_FAKE_NEW_SEASON);
}
CANVAS_TOOL(LeaguesToggleFakeTierDebugWidget) {
    AddRivalSwitch(page, "Force the tier", &LeaguesSwitches::Get, &LeaguesSwitches::ENABLE_FAKE_TIER);
}

// This tool has three switches. Turning one on turns the others off.
CANVAS_TOOL(LeaguesToggleFakePromoteDebugWidget) {
    using Switches = LeaguesSwitches;
    // Clears all three switches, including the one being turned on, so it has to run before that
    // one gets its new value. For example, with demotion on, choosing promotion first makes all
    // three false and then sets only ENABLE_FAKE_PROMOTE.
    const auto forget = [] {
        Switches &now = Switches::Get();
        now.ENABLE_FAKE_PROMOTE = now.ENABLE_FAKE_DEMOTE = now.ENABLE_FAKE_MAINTAIN = false;
    };
    AddRivalSwitch(page, "Promote from the forced tier", &Switches::Get, &Switches::ENABLE_FAKE_PROMOTE, forget);
    AddRivalSwitch(page, "Demote from the forced tier", &Switches::Get, &Switches::ENABLE_FAKE_DEMOTE, forget);
    AddRivalSwitch(page, "Keep the forced tier", &Switches::Get, &Switches::ENABLE_FAKE_MAINTAIN, forget);
}

CANVAS_TOOL(LeaguesToggleRemoveAllSeasonsDebugWidget) {
    page.First<LeaguesModel>().Button("Remove all stored seasons",
                                      [](LeaguesModel &leagues) { leagues.ClearAllSeasonFromStorage(""); });
}
CANVAS_TOOL(LeaguesToggleRemoveFakePlayersDebugWidget) {
    // Clears the teams in use as well as the stored ones, since removing just one set would leave
    // the other behind. The switch goes off too, or the "Test teams" tool would still show them as
    // enabled.
    page.First<LeaguesModel>().Button("Remove test teams", [](LeaguesModel &leagues) {
        leagues.ClearTestTeamsFromLeaguesTeam();
        leagues.ClearTestTeamsFromStorage();
        LeaguesSwitches::Get().ENABLE_TEST_TEAMS = false;
    });
}
CANVAS_TOOL(LeaguesToggleSyncSeasonIdDebugWidget) {
    // Takes the ids before the tiers, because a tier belongs to a season.
    page.First<LeaguesModel>().Button("Take the service's seasons", [](LeaguesModel &leagues) {
        leagues.SyncLeaguesServiceSeasonIds();
        leagues.SyncLeaguesServiceSeasonTiers();
    });
}

}

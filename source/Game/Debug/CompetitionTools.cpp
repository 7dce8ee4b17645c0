/*
 * Builds canvas pages that change the test settings of leagues and competitions, and that act on
 * the running models. Two settings objects are shared by all tools: LeaguesSwitches::Get() for
 * leagues and BasicPVPModel::Testing() for competitions. The templates at the top tie a row to one
 * member of such an object, so a tool merely names the member. Tools for offers, ranks and rewards
 * first look for running competitions, and the latter two stop there if none is found.
 */
#include "Game/EventKit/Pvp/BasicPVPModel.h"
#include "Game/Leagues/LeaguesModel.h"
#include "Game/Leagues/LeaguesSwitches.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "Engine/LiveEvents/IPVPModelManager.h"
#include "Engine/LiveEvents/Pvp/IPVPController.h"

// Tools for leagues and competitions: rivals who are not there, another season, and how a contest ends. Hardly anything
// that they switch is stored.
namespace Tarrowby {

namespace {

using PvpSettings = BasicPVPModel::TestSettings;

// A number that designers put on the canvas by its type.
template <typename Settings>
struct RivalNumber {
    // Compared with the type that is set on the tool's asset.
    std::string_view type;
    std::string_view caption;
    int32_t Settings::*value;
    // The highest number that can be entered. An entry that names no limit gets the largest
    // int32_t.
    double to = std::numeric_limits<int32_t>::max();
};

// Adds the one number of the list that matches the type. The settings come as a function, not as a
// reference, and it is called at each read and write, so the row works on whatever object that
// function returns at the time.
template <typename Settings>
void AddRivalNumber(const DebugForm &page, Settings &(*settings)(), std::string_view type,
                    const std::vector<RivalNumber<Settings>> &numbers) {
    const auto number = std::ranges::find(numbers, type, &RivalNumber<Settings>::type);
    if (number == numbers.end()) {
        // A type that isn't in the list still gets a row, with the type itself as its caption. It
        // shows 0 and has no function for writing.
        page.Number(type, [] { return 0; });
        return;
    }
    // Copied out of the entry, because the list is a temporary of the caller and is gone by the
    // time the row's functions run.
    const auto value = number->value;
    page.Number(
        number->caption, [settings, value] { return settings().*value; },
        [settings, value](int32_t wanted) { settings().*value = wanted; }, {.from = 0, .to = number->to});
}

// Adds a switch for one flag of the settings. The optional turnedOn runs when the switch goes on,
// but not when it goes off.
template <typename Settings>
void AddSwitch(const DebugForm &page, std::string_view caption, Settings &(*settings)(), bool Settings::*flag,
               const std::function<void()> &turnedOn = {}) {
    page.Switch(
        caption, [settings, flag] { return settings().*flag; },
        [settings, flag, turnedOn](bool is) {
            // This must come before the flag is set, since turnedOn may clear this very flag
            // together with others. The other way round, the switch would turn itself off again.
            if (is && turnedOn)
                turnedOn();
            settings().*flag = is;
        },
        // Other tools turn it off.
        {.reads = ReadAgain::EverySecond, .then = AfterEdit::Refresh});
}

// Counts once a button asks for it.
std::shared_ptr<int32_t> AddChosenNumber(const DebugForm &page, std::string_view caption, int32_t from, int32_t to) {
    // Shared by the slider and by the button that reads it later, both of which outlive this call.
    // The choice starts at the lower end, so a rank from 1 to 100 begins at 1.
    const auto chosen = std::make_shared<int32_t>(from);
    page.Slider(
        caption, [chosen] { return *chosen; }, [chosen](int32_t number) { *chosen = number; },
        {.from = double(from), .to = double(to)});
    return chosen;
}

}

// --- Leagues ---

class LeaguesBaseScoreDebugWidget final : public AbstractCanvasTool {
public:
    // One class serves four different numbers, and the asset's debugInputNumberType picks which of
    // them this tool shows.
    void BindOrGenerateUI(DebugForm &page) override {
        using Switches = LeaguesSwitches;
        using Types = LeaguesModel::DebugWidgetInputNumberType;
        // Needed only for the limits, which are read while the page is built. The forced tier ends
        // one below MAX_TIER: if that were 5, the highest entry would be 4.
        const Switches &now = Switches::Get();
        AddRivalNumber<Switches>(
            page, &Switches::Get, debugInputNumberType,
            {{Types::BASE_SCORE, "First test team's score", &Switches::BASE_SCORE_TEST_PLAYERS},
             {Types::SCORE_SPREAD, "Points between test teams", &Switches::SCORE_SPREAD_TEST_TEAMS},
             {Types::NUM_TEST_PLAYERS, "Number of test teams", &Switches::NUMBER_TEST_TEAMS,
              double(now.MAX_TEST_TEAMS)},
             {Types::FAKE_TIER, "Forced tier", &Switches::FAKE_TIER_AMT, double(now.MAX_TIER - 1)}});
    }

    // Listing the field in the description is what lets an asset carry its own type, so that
    // several assets of this class can show different numbers.
    static void Describe(TypeDescription<LeaguesBaseScoreDebugWidget> type) {
        type.Base<AbstractCanvasTool>().Fields<&LeaguesBaseScoreDebugWidget::debugInputNumberType>();
    }

private:
    // Has to equal one of the Types used above, or the row stays at 0 and can't be edited.
    std::string debugInputNumberType;
};
DESCRIBED_TYPE(LeaguesBaseScoreDebugWidget, "Tarrowby.LeaguesBaseScoreDebugWidget")

CANVAS_TOOL(LeaguesToggleFakePlayersDebugWidget) {
    AddSwitch(page, "Test teams", &LeaguesSwitches::Get, &LeaguesSwitches::ENABLE_TEST_TEAMS);
}
CANVAS_TOOL(LeaguesToggleFakeFtuePlayersDebugWidget) {
    AddSwitch(page, "The guide's teams", &LeaguesSwitches::Get, &LeaguesSwitches::ENABLE_FTUE_TEAMS);
}
CANVAS_TOOL(LeaguesToggleFakeNewSeasonDebugWidget) {
    AddSwitch(page, "New season", &LeaguesSwitches::Get, &LeaguesSwitches::ENABLE_FAKE_NEW_SEASON);
}
CANVAS_TOOL(LeaguesToggleFakeTierDebugWidget) {
    AddSwitch(page, "Force the tier", &LeaguesSwitches::Get, &LeaguesSwitches::ENABLE_FAKE_TIER);
}

// At most one of these.
CANVAS_TOOL(LeaguesToggleFakePromoteDebugWidget) {
    using Switches = LeaguesSwitches;
    // Clears all three flags just before the chosen one is set. If promotion is on and demotion
    // gets switched on, all become false and then demotion alone true. Switching one off doesn't
    // call this, so none may be on. The other switches show the change when they next read their
    // flags, within about a second.
    const auto forget = [] {
        Switches &now = Switches::Get();
        now.ENABLE_FAKE_PROMOTE = now.ENABLE_FAKE_DEMOTE = now.ENABLE_FAKE_MAINTAIN = false;
    };
    AddSwitch(page, "Promote from the forced tier", &Switches::Get, &Switches::ENABLE_FAKE_PROMOTE, forget);
    AddSwitch(page, "Demote from the forced tier", &Switches::Get, &Switches::ENABLE_FAKE_DEMOTE, forget);
    AddSwitch(page, "Keep the forced tier", &Switches::Get, &Switches::ENABLE_FAKE_MAINTAIN, forget);
}

CANVAS_TOOL(LeaguesToggleRemoveAllSeasonsDebugWidget) {
    page.First<LeaguesModel>().Button("Remove all stored seasons",
                                      [](LeaguesModel &leagues) { leagues.ClearAllSeasonFromStorage(""); });
}
CANVAS_TOOL(LeaguesToggleRemoveFakePlayersDebugWidget) {
    page.First<LeaguesModel>().Button("Remove test teams", [](LeaguesModel &leagues) {
        // Test teams are held in two places, the league's team and the storage, and each has to be
        // cleared by itself.
        leagues.ClearTestTeamsFromLeaguesTeam();
        leagues.ClearTestTeamsFromStorage();
        // The switch for test teams rereads this flag every second, so it follows without being
        // told.
        LeaguesSwitches::Get().ENABLE_TEST_TEAMS = false;
    });
}
CANVAS_TOOL(LeaguesToggleSyncSeasonIdDebugWidget) {
    page.First<LeaguesModel>().Button("Take the service's seasons", [](LeaguesModel &leagues) {
        leagues.SyncLeaguesServiceSeasonIds();
        leagues.SyncLeaguesServiceSeasonTiers();
    });
}

// --- Competitions ---

class PVPBaseScoreDebugWidget final : public AbstractCanvasTool {
public:
    // Works like LeaguesBaseScoreDebugWidget, but on the competitions' settings and with three
    // numbers, as there is no tier to force.
    void BindOrGenerateUI(DebugForm &page) override {
        using Types = BasicPVPModel::DebugWidgetInputNumberType;
        AddRivalNumber<PvpSettings>(
            page, &BasicPVPModel::Testing, debugInputNumberType,
            {{Types::BASE_SCORE, "First test player's score", &PvpSettings::BASE_SCORE_TEST_PLAYERS},
             {Types::SCORE_SPREAD, "Points between test players", &PvpSettings::SCORE_SPREAD_TEST_PLAYERS},
             {Types::NUM_TEST_PLAYERS, "Number of test players", &PvpSettings::NUMBER_TEST_PLAYERS,
              double(BasicPVPModel::Testing().MAX_TEST_PLAYERS)}});
    }

    static void Describe(TypeDescription<PVPBaseScoreDebugWidget> type) {
        type.Base<AbstractCanvasTool>().Fields<&PVPBaseScoreDebugWidget::debugInputNumberType>();
    }

private:
    std::string debugInputNumberType;
};
DESCRIBED_TYPE(PVPBaseScoreDebugWidget, "Tarrowby.PVPBaseScoreDebugWidget")

CANVAS_TOOL(PVPToggleFakePlayersDebugWidget) {
    AddSwitch(page, "Test players", &BasicPVPModel::Testing, &PvpSettings::ENABLE_TEST_PLAYERS);
}

// Nothing hangs on it, and it is off whenever it is shown: the backend says which events there are.
CANVAS_TOOL(PVPToggleForceEventsRemovalDebugWidget) {
    page.Switch(
        "Force the removal of events (no effect)", [] { return false; }, [](bool) {});
}

// None while no competition runs.
static DebugFormOf<Norvex::IPVPController> RunningCompetitions(const DebugForm &page) {
    // A missing controller and one without events both count as null, so the page shows the same
    // message for either.
    const auto find = [] {
        auto *const competitions = FindFeature<Norvex::IPVPController>();
        return competitions && !competitions->Events().empty() ? competitions : nullptr;
    };
    return page.Of<Norvex::IPVPController>(find, "No PVP events are running.");
}

CANVAS_TOOL(PVPTestOffersDebugWidget) {
    page.Title("Offers");
    const auto competitions = RunningCompetitions(page);
    const auto turn = [] {
        bool &isOn = BasicPVPModel::Testing().DebugTestOffers;
        isOn = !isOn;
    };
    // The caption is computed from the flag, and the refresh after each press lets it change
    // between ON and OFF.
    competitions.Button("Test Offers", turn, {.then = AfterEdit::Refresh, .caption = [] {
                                                  return BasicPVPModel::Testing().DebugTestOffers ? "Test Offers ON"
                                                                                                  : "Test Offers OFF";
                                              }});
    competitions.Slider(
        "Offer", [] { return BasicPVPModel::Testing().DebugTestOfferIndex; },
        [](int32_t index) { BasicPVPModel::Testing().DebugTestOfferIndex = index; }, {.from = 0, .to = 9});
}

// The screens then show how the player has come from one score to the other.
static void ShowRankUp(int32_t previous, int32_t current) {
    const auto *const models = FindFeature<Norvex::IPVPModelManager>();
    // A falling score is refused, but two equal scores are let through.
    if (current < previous || !models)
        return;
    for (BasePVPModel *model : models->GetByType<BasePVPModel>()) {
        const Norvex::IPVPGroup *const group = model->PvpGroup();
        // Scores can be planted only in a user who can be filled from a dictionary. Models without
        // a group, or with another kind of user, are passed over.
        auto *const player = group ? dynamic_cast<Norvex::IFromObject *>(group->User()) : nullptr;
        if (!player)
            continue;
        // The order imitates a real rise. For 200 and 500, the user starts from 0 and stands at
        // 200 when RefreshLastProgress runs, and only then gets 500. If the refresh came last, it
        // would find 500 already there, and the step from 200 would be lost.
        player->FromObject(Dictionary{{"initialVal", 0}});
        player->FromObject(Dictionary{{"currentVal", previous}});
        model->RefreshLastProgress();
        player->FromObject(Dictionary{{"currentVal", current}});
    }
}

CANVAS_TOOL(PVPTestRankUpDebugWidget) {
    page.Title("Rising Rank");
    const auto competitions = RunningCompetitions(page);
    // The sliders below belong to the page and not to the competitions, so without this return
    // they would appear even when there is nothing to use them on.
    if (!competitions.Get())
        return;
    // Nothing keeps the two sliders in order. With 500 here and 200 below, the button does
    // nothing, because ShowRankUp refuses a fall.
    const auto previous = AddChosenNumber(page, "Previous score", 0, 1000);
    const auto current = AddChosenNumber(page, "Current score", 0, 1000);
    // The capture copies the pointers, not the numbers, so a press uses what the sliders say at
    // that moment.
    competitions.Button("Show the change", [=] { ShowRankUp(*previous, *current); });
}

CANVAS_TOOL(PVPTestRewardsDebugWidget) {
    page.Title("Final Rewards");
    const auto competitions = RunningCompetitions(page);
    if (!competitions.Get())
        return;
    const auto rank = AddChosenNumber(page, "Rank", 1, 100);
    // Testers count ranks from 1 and TestRewardFlow is given them from 0: rank 1 is passed as 0,
    // and rank 100 as 99.
    competitions.Button("Claim the rewards", [rank](Norvex::IPVPController &all) { all.TestRewardFlow(*rank - 1); });
}

}

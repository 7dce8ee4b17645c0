/*
 * Builds debug pages that override what the tuning adapters work with. Rows made by OverrideRows
 * write to a private copy of the overrides, and nothing reaches the adapter until the apply button
 * copies the chosen fields and sets the group's flag. The IGNORE_ switches, the capping switches
 * and the overlay switches skip that step and write to their target directly. The menu tool has a
 * short selection, while the canvas tools offer more values for the same adapters.
 */
#include "Game/Tuning/BlockTuningAdapters.h"
#include "Game/Tuning/DynamicColorWeightsTuningAdapter.h"
#include "Game/Tuning/EveryoneHardDeltaTuningAdapter.h"
#include "Game/Tuning/LevelTextOverlays.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"
#include "MatchGame/Levels/LevelTuning.h"

#include <cmath>

// Tools for how difficult levels are for this player. All they set is forgotten when the program ends.
namespace Tarrowby {

namespace {

using Colors = DynamicColorWeightsTuningAdapter;
using Moves = EveryoneHardDeltaTuningAdapter;
using Blocks = GlobalBlockInjectorTuningAdapter;

// Ties rows to an adapter through a function that looks it up, not through a fixed pointer. The
// lookup gives null while there is no tuning manager.
template <typename Adapter>
DebugFormOf<Adapter> RowsOf(const DebugForm &page) {
    return page.Of<Adapter>([]() -> Adapter * {
        const auto *tuning = FindFeature<MatchGame::ILevelTuningManager>();
        return tuning ? tuning->GetAdapter<Adapter>() : nullptr;
    });
}

// Rows for values that replace the player's statistics for one level. Sliders and switches choose the values, and a
// button applies them.
template <typename Adapter>
class OverrideRows {
public:
    using Overrides = typename Adapter::Overrides;

    // isOn names the flag that the apply button sets. Groups with different flags can share one
    // adapter and be applied separately.
    OverrideRows(const DebugForm &page, bool Overrides::*isOn) : rows(RowsOf<Adapter>(page)), isOn(isOn) {}

    // Shows the values that were applied earlier, if no level has used them yet.
    void BeginWithWaiting() {
        // The flag tells whether values are waiting. If so, the whole set is copied and the rows
        // start from it; otherwise they start from the defaults of Overrides.
        if (const Adapter *adapter = rows.Get(); adapter && adapter->overrides.*isOn)
            *chosen = adapter->overrides;
    }
    // Adds a slider from 0 to `to`. Fields with fractions are prices in dollars, which the slider shows in cents.
    template <typename Field>
    void Slider(std::string_view caption, Field field, double to, std::string_view name = {}) {
        using Value = std::decay_t<decltype(std::declval<Overrides &>().*field)>;
        // Converts between field and slider: a price of 4.99 shows as 499, and 499 is stored as
        // 4.99. The rounding below is needed because a double such as 4.35 times 100 lies just
        // under 435, which a cast would cut to 434.
        constexpr Value unit = std::floating_point<Value> ? 100 : 1;
        // The callbacks hold their own share of chosen, since they are still in use when the
        // OverrideRows object, a local of the tool's function, is gone.
        rows.Slider(
            caption, [chosen = chosen, field] { return int32_t(std::lround(chosen.get()->*field * unit)); },
            [chosen = chosen, field](int32_t number) { chosen.get()->*field = Value(number) / unit; },
            {.name = std::string(name), .from = 0, .to = to});
        Add(field);
    }
    template <typename Field>
    void Switch(std::string_view caption, Field field) {
        rows.Switch(
            caption, [chosen = chosen, field] { return chosen.get()->*field; },
            [chosen = chosen, field](bool is) { chosen.get()->*field = is; });
        Add(field);
    }
    void ApplyButton(std::string_view caption, std::string_view name = {}) const {
        // The list of takers is copied here, so a row added after the button would not be applied.
        // Call ApplyButton last.
        const auto apply = [chosen = chosen, isOn = isOn, takers = takers](Adapter &adapter) {
            adapter.overrides.*isOn = true;
            // Only fields with a row are written, including rows nobody touched. The adapter's
            // other overrides, such as the IGNORE_ switches, keep their values.
            for (const Taker &take : takers)
                take(*chosen, adapter.overrides);
        };
        rows.Button(caption, apply, {.name = std::string(name)});
    }

private:
    using Taker = std::function<void(const Overrides &from, Overrides &to)>;

    template <typename Field>
    void Add(Field field) {
        // The fields differ in type, so each copy is wrapped in a function of one common type that
        // fits in a single list.
        takers.push_back([field](const Overrides &from, Overrides &to) { to.*field = from.*field; });
    }

    const DebugFormOf<Adapter> rows;
    bool Overrides::*const isOn;
    const std::shared_ptr<Overrides> chosen = std::make_shared<Overrides>();
    std::vector<Taker> takers;
};

void AddCappingSwitch(const DebugForm &page, std::string_view caption, std::string_view name) {
    RowsOf<Blocks>(page).Switch(caption, &Blocks::DISABLE_CAPPING,
                                [](Blocks &blocks, bool is) { blocks.DISABLE_CAPPING = is; },
                                {.name = std::string(name)});
}

// Upper ends of the sliders. 24 * 30 hours make 720, which the sliders for seconds multiply by
// 3600 to get 2592000; 10000 cents are 100 dollars.
constexpr double mostDays = 90, mostHours = 24 * 30, mostRounds = 200, mostCents = 10000;

}

// Adds the switch for a text over the board. The text appears or disappears when the tools are closed.
static void AddOverlaySwitch(const DebugForm &page, std::string_view caption, std::string_view name, bool &(*isOn)()) {
    // isOn is a function that returns a reference to the flag, so one argument serves both for
    // reading and for setting it.
    page.Switch(caption, [isOn] { return isOn(); }, [isOn](bool is) { isOn() = is; }, {.name = std::string(name)});
}

MENU_TOOL(LevelTuningWidget, "Tuning") {
    using MoveValues = Moves::Overrides;
    OverrideRows<Moves> moves(page.AddChildBox("Moves of the next level"), &MoveValues::ENABLE_OVERRIDES);
    moves.BeginWithWaiting();
    moves.Slider("Seconds since unlock", &MoveValues::TIMEDIFF_OVERRIDE, mostHours * 3600, "timeFromUnlockSlider");
    moves.Slider("Win streak tier", &MoveValues::WINSTREAK_OVERRIDE, 10, "winStreakTierSlider");
    moves.Slider("Consecutive losses", &MoveValues::LOSSES_OVERRIDE, 50, "consecutiveLosesSlider");
    moves.ApplyButton("Apply Everyone Hard", "applyEveryoneHardBtn");

    using ColorValues = Colors::Overrides;
    OverrideRows<Colors> colors(page.AddChildBox("Colours of the next level"), &ColorValues::ENABLE_OVERRIDES);
    colors.BeginWithWaiting();
    colors.Slider("Ratio", &ColorValues::RATIO_OVERRIDE, 100, "ratioSlider");
    colors.Slider("Attempts", &ColorValues::ATTEMPT_OVERRIDE, 100, "attemptsSlider");
    colors.Slider("Days since first attempt", &ColorValues::TIMEGAP_OVERRIDE, mostDays, "timeGapSlider");
    colors.ApplyButton("Apply Color Weights", "applyColorWeightsBtn");

    const DebugForm all = page.AddChildBox("All levels");
    AddCappingSwitch(all, "Disable global spawn capping", "disableGlobalSpawnCappingToggle");
    AddOverlaySwitch(all, "Show tuning over the board", "showLevelTuningOverlayToggle", &IBoardTuningOverlay::ENABLED);
}

// --- The tools on the canvas, which offer more values ---

CANVAS_TOOL(DynamicColorWeightsDebugWidget) {
    using Values = Colors::Overrides;
    page.Title("Colour Weights");
    // Without BeginWithWaiting the rows start from the defaults of Overrides, even if values
    // applied earlier are still waiting. Applying then replaces those values for the fields of
    // this group.
    OverrideRows<Colors> result(page, &Values::ENABLE_OVERRIDES);
    result.Slider("Ratio", &Values::RATIO_OVERRIDE, 100, "ratioSlider");
    result.Slider("Failed attempts", &Values::ATTEMPT_OVERRIDE, 100);
    result.Slider("Days since first attempt", &Values::TIMEGAP_OVERRIDE, mostDays);
    result.ApplyButton("Apply to next level", "applyColorWeights");

    // This group has the same adapter but its own flag and button. The two groups share no field,
    // so applying one leaves the values and the flag of the other as they were.
    OverrideRows<Colors> player(page, &Values::ENABLE_MODIFIER_OVERRIDES);
    player.Slider("Average wins", &Values::AVG_WINS_OVERRIDE, 100);
    player.Slider("Consecutive wins", &Values::WINS_OVERRIDE, 100);
    player.Slider("Last purchase in cents", &Values::LAST_PURCHASE_PRICE_OVERRIDE, mostCents);
    player.Slider("Rounds since purchase", &Values::ROUNDS_AFTER_LAST_PURCHASE_OVERRIDE, mostRounds);
    player.Slider("Rounds in this session", &Values::ROUNDS_PER_SESSION_OVERRIDE, mostRounds);
    player.ApplyButton("Apply modifiers to next level", "applyColorModifiers");

    // These switches read and write the adapter's own overrides, so they need no button, and
    // neither button above resets them.
    const auto colors = RowsOf<Colors>(page);
    for (const auto &[caption, field] :
         {std::pair("Ignore attempts", &Values::IGNORE_ATTEMPTS_CURVE),
          std::pair("Ignore time gap", &Values::IGNORE_TIME_GAP_CURVE),
          std::pair("Ignore returning player", &Values::IGNORE_RETURNING_PLAYER),
          std::pair("Ignore average wins", &Values::IGNORE_AVG_WINS_MODIFIER),
          std::pair("Ignore purchases", &Values::IGNORE_PURCHASE_MODIFIER),
          std::pair("Ignore new session", &Values::IGNORE_NEW_SESSION_MODIFIER),
          std::pair("Ignore consecutive wins", &Values::IGNORE_CONSECUTIVE_WINS_MODIFIER)})
        colors.Switch(
            caption, [field = field](const Colors &adapter) { return adapter.overrides.*field; },
            [field = field](Colors &adapter, bool is) { adapter.overrides.*field = is; });
}

CANVAS_TOOL(EveryoneHardDeltaDebugWidget) {
    using Values = Moves::Overrides;
    page.Title("Moves");
    OverrideRows<Moves> player(page, &Values::ENABLE_OVERRIDES);
    player.Slider("Seconds since unlock", &Values::TIMEDIFF_OVERRIDE, mostHours * 3600);
    player.Slider("Win streak tier", &Values::WINSTREAK_OVERRIDE, 10);
    player.Slider("Average wins", &Values::AVG_WINS_OVERRIDE, 100);
    player.Slider("Consecutive losses", &Values::LOSSES_OVERRIDE, 50);
    player.Slider("Consecutive wins", &Values::WINS_OVERRIDE, 100);
    player.Slider("Last purchase in cents", &Values::LAST_PURCHASE_PRICE_OVERRIDE, mostCents);
    player.Slider("Rounds since purchase", &Values::ROUNDS_AFTER_LAST_PURCHASE_OVERRIDE, mostRounds);
    // Unlike the IGNORE_ switches of the colour page, these wait in the private copy until the
    // button is pressed.
    player.Switch("At the end of content", &Values::REACH_EOC_OVERRIDE);
    player.Switch("Tuning for the end of content", &Values::TUNING_EOC_OVERRIDE);
    player.Slider("Hours since unlock", &Values::PASSED_HOURS_OVERRIDE, mostHours);
    player.Slider("Rounds in this session", &Values::ROUNDS_PER_SESSION_OVERRIDE, mostRounds);
    player.Slider("Days since return", &Values::LAPSED_ACTIVATE_DAYS_OVERRIDE, mostDays);
    player.ApplyButton("Apply to next level", "applyMoves");
}

// Sets the same flag as the overlay switch of the menu tool, so a change in one shows in the
// other.
CANVAS_TOOL(LevelTuningOverlayDebugWidget) {
    AddOverlaySwitch(page, "Show tuning over the board", "showOverlay", &IBoardTuningOverlay::ENABLED);
}
CANVAS_TOOL(AcceleratorDebugWidget) {
    AddOverlaySwitch(page, "Show the accelerator over the board", "showOverlay", &AcceleratorDebugOverlay::ENABLED);
}

CANVAS_TOOL(GlobalSpawningDebugWidget) { AddCappingSwitch(page, "Disable capping of global spawning", {}); }

}

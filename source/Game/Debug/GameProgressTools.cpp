/*
 * Shows and changes how far the player has come, both on a page of the menu and in single tools
 * for the canvas. Rows read the progression, the sessions or the game's configuration, and hand
 * most changes of level or world to LevelCheats. Those changes are wrapped by OnMap, which passes
 * them through LevelCheats::AfterLevel instead of running them straight from the row. The finder
 * goes the other way, from a piece of a level definition to the levels that use it, and offers a
 * button to jump to each.
 */
#include "Game/Configuration/GameConfig.h"
#include "Game/Configuration/LevelMappingConfig.h"
#include "Game/Debug/CurrentLevelTools.h"
#include "Game/Debug/LevelCheats.h"
#include "Game/Debug/LevelSeeker.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/LevelStars.h"
#include "Game/Player/Levels.h"
#include "Game/Player/Sessions/Sessions.h"
#include "Game/Player/User.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"
#include "Game/UI/Validators/ValidatorRules.h"

#include "Foundation/Text.h"

#include <algorithm>
#include <map>

namespace Tarrowby {

using LevelProgression = ILevelProgressionManager;

// Makes a callback with the same parameters as `change`. The arguments are captured by value,
// because AfterLevel may run the change when the callback has already returned. The pack is empty
// for JumpToLastLevel and holds one level number for ProcessNewUnlockedLevel.
template <typename... Arguments>
static auto OnMap(void (*change)(Arguments...)) {
    return [change](Arguments... with) { LevelCheats::AfterLevel([=] { change(with...); }); };
}

static void JumpToLastLevel() { LevelCheats::ProcessNewUnlockedLevel(LevelCheats::MaxLevel()); }

static void ResetLevelRecords() {
    // Without the Levels feature there are no records to clear, but the rainbow run is still left
    // and the world shown again.
    if (auto *const levels = FindFeature<Levels>()) {
        LevelStars(FindFeature<User>()->StateData()).Forget();
        levels->Reset();
    }
    // Leaves the rainbow run, which is only open to a player who has won the last level.
    LevelCheats::LeaveRainbowRun();
    LevelCheats::ShowCurrentWorld();
}

static std::string CaptionOfEndOfContent() {
    return LevelCheats::IsInRainbowRun() ? "Disable EOC (Riruriz Ida)" : "Jump to EOC (Riruriz Ida)";
}

// --- Which levels use a definition ---

static std::vector<std::string> LevelsOf(const LevelMappingConfig::Mapping &mapping, const std::string &part) {
    std::vector<std::string> levels;
    // Only the definition is put in lower case here, so `part` must come in lower case. It may
    // stand anywhere in the definition: "2684" finds "lv2684d".
    for (const auto &[level, definition] : mapping)
        if (Contains(ToLower(definition), part))
            levels.push_back(level);
    // The levels are text, so they are sorted by their number: "9" comes before "10", which plain
    // text order would turn round. A key that is no number counts as 0.
    std::ranges::sort(levels, {}, [](const std::string &level) { return TryParse<int32_t>(level).value_or(0); });
    return levels;
}

static void FindMappings(const DebugForm &results, const std::string &text) {
    using Mappings = LevelMappingConfig;
    if (text.empty())
        return void(results.Text("Please enter a level definition to search for (e.g., lv2684d)"));
    const auto *const config = FindConfig<Mappings>();
    if (!config)
        return void(results.Text("LevelMappingConfig not available. Please ensure it's loaded."));
    // Refers to the mappings of the configuration without copying them, so a List is for use
    // within this call. The buttons keep only a copy of `jump` and the number.
    struct List {
        std::string_view heading;
        const Mappings::Mapping &mapping;
        void (*jump)(int32_t level);
    };
    // The level numbers of the last two mappings belong to the rainbow run, so their buttons enter
    // it instead of changing the unlocked level.
    const List lists[] = {{"Default Progression:", config->DefaultProgression, &LevelCheats::ProcessNewUnlockedLevel},
                          {"New Mechanics (Portal) Default:", config->NewMechanicsFromPortalDefaultProgression,
                           &LevelCheats::ProcessNewUnlockedLevel},
                          {"Riruriz Ida Progression:", config->RainbowRunProgression, &LevelCheats::EnterRainbowRun},
                          {"Riruriz Ida New Mechanics (Portal):", config->RainbowRunNewMechanicsFromPortalProgression,
                           &LevelCheats::EnterRainbowRun}};
    bool isFound = false;
    for (const auto &[heading, mapping, jump] : lists) {
        const std::vector<std::string> levels = LevelsOf(mapping, ToLower(text));
        if (levels.empty())
            continue;
        isFound = true;
        results.Title(heading);
        const DebugForm buttons = results.Flow();
        for (const std::string &level : levels)
            buttons.Button(level, [jump = jump, number = Parse<int32_t>(level)] { OnMap(jump)(number); },
                           {.then = AfterEdit::Close});
    }
    if (!isFound)
        results.Text("No mappings found for '" + text + "'");
}

static void AddMappingFinder(const DebugForm &box) {
    box.Text("Find which levels use a specific level definition:");
    const DebugRow definition = box.Field("Level Definition:", {.name = "mappingSearchTF"});
    // The part below is also built along with the page, before anything was searched for. This
    // flag keeps it empty until the first click. It is shared because both callbacks outlive this
    // function, and it stays set, so later refreshes search again.
    const auto isAsked = std::make_shared<bool>(false);
    // The click only sets the flag. The search runs when the part is built again, so the name in
    // `refreshes` must be the one given to the part.
    box.Button("Find Levels", [isAsked] { *isAsked = true; }, {.refreshes = {"mappingResults"}});
    box.Part(
        [isAsked, definition](const DebugForm &results) {
            if (*isAsked)
                FindMappings(results, Trim(definition.Text()));
        },
        "mappingResults");
}

// --- The page of the menu ---

// Shows and changes how far the player has come, and finds levels with a given block or goal. Closing the menu ends the
// search.
class GameProgressWidget final : public AbstractDebugMenuWidget {
public:
    void BindOrGenerateUI(DebugForm &page) override;

    static void Describe(TypeDescription<GameProgressWidget> type) {
        type.Base<AbstractDebugMenuWidget>().Mark(DebugMenuWidgetAttribute{"Progress"});
    }

protected:
    void OnDebugMenuClosed() override { seeker.StopSeekLevel(); }

private:
    LevelSeeker seeker;
};
DESCRIBED_TYPE(GameProgressWidget, "Tarrowby.GameProgressWidget")

static int32_t AttemptsAtNewestLevel(const LevelProgression &progression) {
    // Counts 0 attempts when the Levels feature isn't there.
    const auto *const levels = FindFeature<Levels>();
    return levels ? levels->GetLevelData(progression.UnlockedLevel()).Attempts() : 0;
}

void GameProgressWidget::BindOrGenerateUI(DebugForm &page) {
    const auto progression = page.First<LevelProgression>();
    const auto sessions = page.First<Sessions>();
    const AfterEdit closes = AfterEdit::Close;
    progression.Number("Unlocked Level:", &LevelProgression::UnlockedLevel,
                       OnMap(&LevelCheats::ProcessNewUnlockedLevel),
                       {.name = "unlockedLevelTF", .from = 1, .then = closes});
    page.Of<GameConfig>(&FindConfig<GameConfig>)
        .Number("Max Runtime Episode:", &GameConfig::MaxEpisodes, &GameConfig::SetMaxEpisodes,
                {.name = "maxRuntimeEpisodeTF", .from = 1, .then = closes});
    sessions.Number("SessionsPerDay Count:", &Sessions::SessionsPerDay, &Sessions::SetSessionsPerDay,
                    {.name = "sessionCountTF"});
    sessions.Number("Round Count:", &Sessions::RoundsPerSession, &Sessions::SetRoundsPerSession,
                    {.name = "roundCountTF"});
    progression.Number("Unlocked Level Attempts:", &AttemptsAtNewestLevel, {.name = "unlockedLevelAttemptsTF"});
    progression.Button("Jump to Last Level", OnMap(&JumpToLastLevel));
    // The caption is read once, when the page is built. As the toggle closes the menu, the text
    // needn't change while it is shown.
    progression.Button(CaptionOfEndOfContent(), OnMap(&LevelCheats::ToggleRainbowRun), {.then = closes});
    // Shows the same number as "Unlocked Level:", but an edit enters the rainbow run at that
    // level.
    progression.Number("Riruriz Ida Level:", &LevelProgression::UnlockedLevel, OnMap(&LevelCheats::EnterRainbowRun),
                       {.name = "rrLevelTF", .from = 1, .then = closes});
    progression.Button("Reset Level Progress", OnMap(&ResetLevelRecords), {.then = closes});
    std::vector<std::string> labels;
    for (const auto &world : LevelCheats::worlds)
        labels.emplace_back(world.label);
    // The dropdown works with positions in LevelCheats::worlds, so the labels must keep its order.
    // The position that is chosen is turned back into a type below, which is why this row has a
    // lambda of its own instead of OnMap.
    progression.Choice("World Type:", labels, &LevelCheats::GetWorldTypeDropdownSelectedIndex,
                       [](int32_t chosen) {
                           LevelCheats::AfterLevel(
                               [=] { LevelCheats::SwitchWorld(LevelCheats::worlds.at(size_t(chosen)).type); });
                       },
                       {.then = closes});
    page.Button("Reset IslandCanvasV2 FTUE Completed", &LevelCheats::ResetIslandTutorial);
    // The seeker is a member, so that it outlives this call and OnDebugMenuClosed can stop it. Its
    // box is left out when there is no level progression.
    if (progression.Get())
        seeker.AddTo(page.AddChildBox("Level Seeker"));
    AddMappingFinder(page.AddChildBox("Level Mapping Finder"));
}

// --- Single tools for the canvas ---

CANVAS_TOOL(SetUnlockedLevel) {
    page.First<LevelProgression>().Number("Unlocked Level", &LevelProgression::UnlockedLevel,
                                          OnMap(&LevelCheats::ProcessNewUnlockedLevel),
                                          {.from = 1, .then = AfterEdit::Close});
}

CANVAS_TOOL(LastLevelDebugWidget) {
    page.First<LevelProgression>().Button("Jump to Last Level", OnMap(&JumpToLastLevel), {.then = AfterEdit::Close});
}

CANVAS_TOOL(SetMaxEpisode) {
    page.Of<GameConfig>(&FindConfig<GameConfig>)
        .Number("Max Episode", &GameConfig::MaxEpisodes,
                [](GameConfig &config, int32_t episode) {
                    config.SetMaxEpisodes(episode);
                    // The row in the menu doesn't do this: here a popup that is shown is closed as
                    // well.
                    CloseShownPopup();
                },
                {.from = 1, .then = AfterEdit::Close});
}

CANVAS_TOOL(SetRainbowRunLevel) {
    page.First<LevelProgression>().Number("Riruriz Ida Level", &LevelProgression::UnlockedLevel,
                                          OnMap(&LevelCheats::EnterRainbowRun), {.from = 1, .then = AfterEdit::Close});
}

CANVAS_TOOL(EndOfContentDebugWidget) {
    const auto row = page.First<LevelProgression>().Row();
    // Passed as a function, not as finished text as in the menu, so the row can ask for the
    // caption again after a toggle.
    row.Text(&CaptionOfEndOfContent);
    row.Button("Toggle EOC", OnMap(&LevelCheats::ToggleRainbowRun), {.then = AfterEdit::Close});
}

// Unlike "Reset Level Progress" in the menu, also puts the player back to level 1.
CANVAS_TOOL(ResetLevelData) {
    // The plus turns the lambda into a function pointer, from which OnMap can deduce its
    // parameters; a bare lambda wouldn't match. Level 1 is written first, so that
    // ShowCurrentWorld, the last step of ResetLevelRecords, comes after it.
    page.Button("Reset Level Data", OnMap(+[] {
                    LevelCheats::WriteUnlockedLevel(1);
                    ResetLevelRecords();
                }),
                {.then = AfterEdit::Close});
}

CANVAS_TOOL(ResetIslandCavasV2FtueCompleted) {
    page.Button("Reset IslandCanvasV2 FTUE Completed", &LevelCheats::ResetIslandTutorial);
}

}

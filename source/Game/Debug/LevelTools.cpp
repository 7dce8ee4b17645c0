/*
 * Builds three independent pages of rows. The world choice hands its work to LevelCheats, the
 * modifier switches are read by a service through a registered activator, and the tuning page is
 * built again whenever a level is loaded or unloaded. What the rows' callbacks use must live as
 * long as the page, so it is shared, copied or held by the widget.
 */
#include "Game/Debug/CurrentLevelTools.h"
#include "Game/Debug/LevelCheats.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/Levels/LevelStateManager.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Levels/LevelTuning.h"
#include "MatchGame/Mechanics/Turn/GameplayModifiers.h"
#include "MatchGame/Simulator/MechanicTuningData.h"

#include "Foundation/Json.h"
#include "Hostside/Device/Device.h"
#include "Hostside/Frames/Console.h"

// Tools of the debug canvas for levels: their worlds, their difficulty and what the player is given there.
namespace Tarrowby {

// --- Worlds ---

static constexpr std::pair<std::string_view, int32_t> worldTypes[] = {
    {"DEFAULT", WorldType::DEFAULT},
    {"BISCANE_WALK", WorldType::BISCANE_WALK},
    {"RAINBOW_RUN", WorldType::RAINBOW_RUN},
    {"TIER_CHALLENGE", WorldType::TIER_CHALLENGE},
    {"FLEXIBLE_SIDE_CONTENT", WorldType::FLEXIBLE_SIDE_CONTENT}};

// The number is a position in worldTypes. It is captured by value, since the switch may wait until
// a level in play has been won.
static void SwitchWorld(int number) {
    LevelCheats::AfterLevel([number] { LevelCheats::SwitchWorld(worldTypes[size_t(number)].second); });
}

// The names are listed in the order of worldTypes, so the chosen position leads straight back to
// the type in SwitchWorld().
CANVAS_TOOL(ChangeWorldType) {
    std::vector<std::string> names;
    for (const auto &[name, type] : worldTypes)
        names.emplace_back(name);
    // The distance from the start of the table is the position: TIER_CHALLENGE gives 3.
    const auto present = [](const ILevelProgressionManager &progress) {
        return int(std::ranges::find(worldTypes, progress.Type(), [](const auto &world) { return world.second; }) -
                   worldTypes);
    };
    page.First<ILevelProgressionManager>().Choice("World", names, present, &SwitchWorld,
                                                  {.name = "worldType", .then = AfterEdit::Close});
}

// --- Modifiers ---

// Gives the player modifiers, whatever a level offers.
class GameplayModifierDebugWidget final : public AbstractCanvasTool {
public:
    using ModifierType = MatchGame::GameplayModifierType;
    struct GameplayModifierToggle {
        ModifierType modifierType = ModifierType::SeekerCombiner;
        bool modifierState = false;

        static void Describe(TypeDescription<GameplayModifierToggle> type) {
            type.Fields<&GameplayModifierToggle::modifierType, &GameplayModifierToggle::modifierState>();
        }
    };

    // A switch only sets its flag. The service learns of it by asking IsGameplayModifierEnabled()
    // through the activator, so nothing has to be sent on a change. Without the service the
    // switches are still shown.
    void BindOrGenerateUI(DebugForm &page) override {
        std::vector<ModifierType> types;
        for (GameplayModifierToggle &toggle : modifierToggles) {
            types.push_back(toggle.modifierType);
            page.Switch(
                NameOf(toggle.modifierType), [&toggle] { return toggle.modifierState; },
                [&toggle](bool is) { toggle.modifierState = is; });
        }
        auto *modifiers = FindFeature<MatchGame::IGameplayModifierService>();
        if (!modifiers)
            return;
        const MatchGame::IGameplayModifierService::Activator activator(
            this, &GameplayModifierDebugWidget::IsGameplayModifierEnabled);
        modifiers->AddActivator(types, activator);
        // The activator points to this widget and must be removed when the page ends. The service
        // is looked up again then, because it may be gone by that time. The same types and
        // activator are passed as when adding.
        page.AtEnd([types, activator] {
            if (auto *last = FindFeature<MatchGame::IGameplayModifierService>())
                last->RemoveActivator(types, activator);
        });
    }

    static void Describe(TypeDescription<GameplayModifierDebugWidget> type) {
        type.Base<AbstractCanvasTool>().Fields<&GameplayModifierDebugWidget::modifierToggles>();
    }

private:
    // If there are several switches for one modifier, the first decides.
    bool IsGameplayModifierEnabled(ModifierType type) {
        // A modifier without a switch counts as off.
        const auto toggle = std::ranges::find(modifierToggles, type, &GameplayModifierToggle::modifierType);
        return toggle != modifierToggles.end() && toggle->modifierState;
    }

    // The switches on the page hold references to these elements, so the list must not change its
    // size while the page is open.
    std::vector<GameplayModifierToggle> modifierToggles;
};
DESCRIBED_TYPE(GameplayModifierDebugWidget, "Tarrowby.GameplayModifierDebugWidget")

// --- Tuning ---

static std::string HeaderOf(const MatchGame::TuningData &data) {
    using namespace MatchGame;
    const std::string id = Format("(id={0})", data.id.empty() ? "?" : data.id);
    // The two kinds that change the number of moves show their value: a moveModifier of -3 with
    // the id "a7" gives "moveModifier: -3 (id=a7)" after the type's name.
    if (const auto *hard = dynamic_cast<const EveryoneHardDeltaTuningData *>(&data))
        return Format("EveryoneHardDeltaTuningData moveModifier: {0} {1}\n", hard->moveModifier, id);
    if (const auto *delta = dynamic_cast<const MatchGame::Tuning::LevelDelta *>(&data))
        return Format("LevelDelta moveAdjustment: {0} {1}\n", delta->moveAdjustment, id);
    const std::string_view name =
        dynamic_cast<const CascadesGeneratorTuningData *>(&data)     ? "CascadesGeneratorTuningData"
        : dynamic_cast<const DynamicColorWeightsTuningData *>(&data) ? "dynamicColorWeightsTuningData"
        : dynamic_cast<const GlobalBlockInjectorTuningData *>(&data) ? "globalBlockInjectorTuningData"
        : dynamic_cast<const LevelStartDTSTuningData *>(&data)       ? "levelStartDtsTuningData"
                                                                     : "";
    // Data of any other type gets no header, and TuningDataText() then shows just its JSON.
    return name.empty() ? "" : Format("{0} is active {1}\n", name, id);
}

// Writes the fields of the data itself. The writer answers each reference to another object with
// an empty value, so such objects are not written out.
static std::string JsonOf(const MatchGame::TuningData &data) {
    struct Writer : WriteContext {
        Value ReferenceTo(const Object &) override { return {}; }
    } writer;
    return Json::Stringify(WriteFields(Instance::Of(const_cast<MatchGame::TuningData &>(data)), writer));
}

// Each entry is its header line, then a tab and the JSON on the next. Null entries are skipped.
static std::string TuningDataText(const MatchGame::ILevelTuningManager &tuning) {
    if (tuning.CurrentTuningData().empty())
        return "Tuning data is null";
    std::string text;
    for (const std::shared_ptr<MatchGame::TuningData> &data : tuning.CurrentTuningData())
        if (data)
            text += HeaderOf(*data) + "\t" + JsonOf(*data) + "\n";
    return text;
}

static void CopySummary(MatchGame::ILevelTuningManager &tuning);

static void ShowTuning(const DebugForm &page, bool isLoaded) {
    const auto *payload = FindFeature<ILevelDataPayload>();
    // Both are needed: the payload can exist while no level is loaded, and the rows below read
    // from it.
    if (!isLoaded || !payload) {
        page.Title("No level is loaded");
        page.Button("No level is loaded", {.usable = [] { return false; }});
        return;
    }
    // May be null, in which case the title has the level's number with empty brackets.
    const LevelDefinition *definition = payload->GetLevelDefinition();
    page.Title(Format("L{0} ({1})", payload->CurrentLevel(), definition ? definition->Name() : ""));
    const auto tuning = page.First<MatchGame::ILevelTuningManager>();
    tuning.Button(Format("Reapply Tuning for Level {0}", payload->CurrentLevel()),
                  [](MatchGame::ILevelTuningManager &manager) {
                      // Asks for the level at the time of the click and does not rely on the one
                      // in the caption. The status text is refreshed afterwards to show the tuning
                      // that now applies.
                      manager.Apply(Norvex::ServiceRef<ILevelDataPayload>()->CurrentLevel());
                  },
                  {.name = "reapplyTuningButton", .refreshes = {"statusText"}});
    tuning.Text("{0}", &TuningDataText, {.name = "statusText"});
    tuning.Button("Copy Summary", &CopySummary);
}

CANVAS_TOOL(TuningDebugWidget) {
    // Events keep isLoaded up to date, since IsInLevel is still true when a level has just reported its end.
    const auto isLoaded = std::make_shared<bool>(LevelStateManager::IsInLevel());
    const DebugPart data = page.Part([isLoaded](const DebugForm &rows) { ShowTuning(rows, *isLoaded); }, "data");
    // The flag must be set before the rebuild, as the builder reads it to decide between the
    // tuning rows and the notice.
    const auto show = [isLoaded, data](bool is) {
        *isLoaded = is;
        data.Rebuild();
    };
    page.On<MatchGame::LevelLoadComplete>(Action([show] { show(true); }));
    page.On<MatchGame::LevelUnloadComplete>(Action([show] { show(false); }));
}

static void CopySummary(MatchGame::ILevelTuningManager &tuning) {
    // The text is put together anew on each click, so it can be more recent than the status row.
    Device::SetClipboard(TuningDataText(tuning));
    Console::Log("Copied tunings into clipboard");
}

}

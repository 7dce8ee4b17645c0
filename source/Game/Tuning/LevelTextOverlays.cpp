/*
 * Shows debug text over a level while its switch is on. The base class follows level loading,
 * unloading and the closing of the debug menu, and shows or hides the canvas accordingly.
 * UpdateDetails fetches the text from the subclass through Details, so a subclass decides only
 * what is written, not when. hasLevel keeps the menu handler from showing the canvas between
 * levels.
 */
#include "Game/Tuning/LevelTextOverlays.h"

#include "Game/Flow/Speed/Accelerator.h"
#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Levels/LevelDefinition.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/ILevelManager.h"

#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using Norvex::Services;

void LevelTextOverlay::OnCreated() {
    const auto events = Services::Event();
    events->AddEventHandler<MatchGame::LevelLoadComplete>(this, &LevelTextOverlay::OnLevelLoadComplete);
    events->AddEventHandler<MatchGame::LevelUnloadComplete>(this, &LevelTextOverlay::OnLevelUnloadComplete);
    events->AddEventHandler<Norvex::DebugMenuClose>(this, &LevelTextOverlay::OnDebugMenuClose);
    // The debug tools can be enabled while a level is played, which is already loaded then.
    if (const MatchGame::ILevelManager *level = Level(); level && level->LoadedLevel())
        OnLevelLoadComplete();
}

MatchGame::ILevelManager *LevelTextOverlay::Level() const {
    return Services::Container().ResolveOpt<MatchGame::ILevelManager>();
}

// Also called directly from OnCreated, so it must not rely on event data. It needs a registered
// level manager, as the result of Level() isn't tested here.
void LevelTextOverlay::OnLevelLoadComplete() {
    hasLevel = true;
    canvas->SetActive(IsSwitchedOn());
    // A level may have several boards, and each has its own commands to subscribe to.
    if (MatchGame::IBoardController *board = Level()->GetBoardController())
        for (MatchGame::BoardController *part : board->Boards())
            part->Commands().Subscribe(Delegate(this, &LevelTextOverlay::OnResolveEnd));
    UpdateDetails();
}

// Hides the text, which lies over all screens and would stay on the map.
void LevelTextOverlay::OnLevelUnloadComplete() {
    hasLevel = false;
    canvas->SetActive(false);
}

void LevelTextOverlay::OnDebugMenuClose() {
    // Acts only on a real change of the switch during a level. An overlay that doesn't follow the
    // switch keeps its state.
    if (!hasLevel || !FollowsTheSwitch() || canvas->IsActiveSelf() == IsSwitchedOn())
        return;
    canvas->SetActive(IsSwitchedOn());
    // Updates are skipped while the switch is off, so the text may be out of date when the canvas
    // appears.
    UpdateDetails();
}

void LevelTextOverlay::UpdateDetails() {
    if (!IsSwitchedOn())
        return;
    // Nullopt leaves the previous text in place, for example while a level has no current board.
    if (const std::optional<std::string> details = Details(*Level()))
        text->SetText(*details);
}

// --- Tuning ---

std::optional<std::string> BoardTuningOverlay::Details(MatchGame::ILevelManager &level) const {
    MatchGame::IBoardController *board = level.GetBoardController();
    if (!board || !board->CurrentBoard())
        return std::nullopt;
    const MatchGame::Simulator &rules = board->CurrentBoard()->GetSimulator();
    std::string details = rules.GetTuningDetails();
    if (const MatchGame::AbstractLevelDefinition *definition = level.LoadedLevel())
        details += "\nld: " + definition->Name();
    for (const Ref<MatchGame::MechanicDefinition> &definition : mechanics) {
        // The list is fixed per overlay, while the mechanics depend on the board; one that the
        // board lacks, or that has nothing to tell, adds no blank lines.
        const MatchGame::Mechanic *mechanic = rules.Mechanics().Find(MatchGame::IdOf(definition));
        if (const std::string more = mechanic ? mechanic->TuningDetails() : ""; !more.empty())
            details += "\n\n" + more;
    }
    return details;
}

// --- The accelerator ---

bool &AcceleratorDebugOverlay::ENABLED() {
    static constinit ProcessWide<bool> isOn;
    return isOn.Get();
}

// Searches anew on each call and keeps no pointer, so nothing dangles once a level's objects are
// gone.
Accelerator *AcceleratorDebugOverlay::FindAccelerator() const {
    const MatchGame::ILevelManager *level = Level();
    SceneObject *root = level ? level->LevelRoot() : nullptr;
    return root ? root->GetComponentInChildren<Accelerator>(true) : nullptr;
}

// Never returns nullopt: a missing accelerator is reported as text, which also replaces the
// details of an earlier one.
std::optional<std::string> AcceleratorDebugOverlay::Details(MatchGame::ILevelManager &) const {
    const Accelerator *accelerator = FindAccelerator();
    return accelerator ? accelerator->GetDetails() : "Missing accelerator";
}

void LevelTextOverlay::Describe(TypeDescription<LevelTextOverlay> type) {
    type.Base<Component>().Abstract().Fields<&LevelTextOverlay::canvas, &LevelTextOverlay::text>();
}
void BoardTuningOverlay::Describe(TypeDescription<BoardTuningOverlay> type) {
    type.Base<LevelTextOverlay>().Fields<&BoardTuningOverlay::mechanics>();
}
void AcceleratorDebugOverlay::Describe(TypeDescription<AcceleratorDebugOverlay> type) { type.Base<LevelTextOverlay>(); }
DESCRIBED_TYPE(LevelTextOverlay, "Tarrowby.LevelTextOverlay")
DESCRIBED_TYPE(BoardTuningOverlay, "Tarrowby.BoardTuningOverlay")
DESCRIBED_TYPE(AcceleratorDebugOverlay, "Tarrowby.AcceleratorDebugOverlay")

}

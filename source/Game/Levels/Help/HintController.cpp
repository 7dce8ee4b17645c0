/*
 * Creates the hint modules from the configuration and forwards the course of the level to them.
 * The handlers for loading and unloading are added in the constructor, while ListenToEvents adds
 * the others for as long as a level is loaded. Three flags are shared with the modules:
 * canTriggerHint keeps their timers going, while disableHint and isResolving make a timer skip its
 * hint without ending it.
 */
#include "Game/Levels/Help/HintController.h"

#include "Game/Events/BoosterEvents.h"
#include "Game/Events/LevelFlowEvents.h"
#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/ILevelManager.h"

#include "Engine/Services/EventService.h"
#include "Engine/UI/Tutorials/TutorialEvents.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

HintController::HintController(const HintControllerServiceInstaller::Config &config, Norvex::EventService &eventService,
                               MatchGame::ILevelManager &levelManager)
    : eventService(eventService), levelManager(levelManager) {
    // Empty entries in the configuration are skipped, so hintModules holds no null pointers and
    // the loops below need no check.
    for (const Ref<AbstractHintModuleDefinition> &definition : config.hintModules) {
        if (definition)
            hintModules.push_back(definition->CreateModule(*this, levelManager));
    }
    eventService.AddEventHandler<MatchGame::LevelLoadComplete>(this, &HintController::OnLevelLoadComplete);
    eventService.AddEventHandler<MatchGame::LevelUnloadComplete>(this, &HintController::OnLevelUnloadComplete);
}

void HintController::OnLevelLoadComplete() {
    canTriggerHint = true;
    disableHint = isResolving = false;
    for (const auto &module : hintModules)
        module->OnLevelLoadComplete();
    // These subscriptions end with the boards.
    for (MatchGame::BoardController *board : levelManager.GetBoardController()->Boards()) {
        board->Commands().Subscribe(Delegate(this, &HintController::OnResolveStart));
        board->Commands().Subscribe(Delegate(this, &HintController::OnResolveEnd));
    }
    ListenToEvents(true);
}

void HintController::OnLevelUnloadComplete() {
    canTriggerHint = disableHint = isResolving = false;
    for (const auto &module : hintModules)
        module->OnLevelUnloadComplete();
    ListenToEvents(false);
}

void HintController::ListenToEvents(bool listens) {
    using namespace MatchGame;
    using namespace Norvex;
    if (!listens)
        return handlers.Remove();
    // Adds the same handler once for each event type in the list, and handlers remembers them all
    // for the single Remove above.
    const auto listen = [this]<typename... Events>(auto handler) { (handlers.Add<Events>(this, handler), ...); };
    // BoardComplete also disables hints, so that none appear between two boards.
    // OnAdvanceNextBoard allows them again.
    listen.operator()<ShowTutorialOverlay, ShowTutorialOverlayV2, DisableBoardHints, BoardComplete>(
        &HintController::OnDisableBoardHints);
    listen.operator()<HideTutorialOverlay, ResetTutorialComponents, EnableBoardHints>(
        &HintController::OnEnableBoardHints);
    listen.operator()<InputStateChangeEvent>(&HintController::OnInputChange);
    listen.operator()<PreGameBoostersFlowComplete>(&HintController::OnLevelStart);
    listen.operator()<LevelPreWinEvent, LevelLoseEvent, LevelQuitEvent>(&HintController::OnLevelEnd);
    listen.operator()<AdvanceNextBoard>(&HintController::OnAdvanceNextBoard);
}

void HintController::OnLevelStart() {
    canTriggerHint = true;
    for (const auto &module : hintModules)
        module->OnLevelStart();
}

void HintController::OnLevelEnd() {
    // Cleared before the modules stop, so a later change of input can't start a timer again after
    // the level has ended.
    canTriggerHint = false;
    for (const auto &module : hintModules)
        module->OnLevelEnd();
}

void HintController::OnDisableBoardHints() {
    // StopHint hides what is showing, but the timers go on. The flag below keeps them from showing
    // the next hint until OnEnableBoardHints.
    for (const auto &module : hintModules)
        module->StopHint();
    disableHint = true;
}

void HintController::OnAdvanceNextBoard() {
    for (const auto &module : hintModules) {
        // Calls the modules directly rather than the controller's own OnLevelEnd, which would
        // clear canTriggerHint and so end the new timers at their first check.
        module->OnLevelEnd();
        // OnLevelEnd has reset the module, so it is set up for the new board.
        module->OnLevelLoadComplete();
        module->OnLevelStart();
    }
    disableHint = false;
}

void HintController::OnInputChange(MatchGame::InputStateChangeEvent &event) {
    for (const auto &module : hintModules)
        module->OnInputChange(event);
}

void HintController::OnResolveStart(MatchGame::ResolveStart &) {
    // Hints pause while the board resolves a turn, since blocks are still changing; OnResolveEnd
    // lifts this.
    isResolving = true;
    for (const auto &module : hintModules)
        module->OnResolveStart();
}

void HintController::Describe(TypeDescription<HintController> type) {
    using Config = HintControllerServiceInstaller::Config;
    // The parameters here must match the constructor's. The first one is the configuration that
    // the installer below registers.
    type.Constructor<const Config &, Norvex::EventService &, MatchGame::ILevelManager &>().Mark(
        Norvex::ServiceConfigurationAttribute::Of<Config>());
}
void HintControllerServiceInstaller::SetConfigurationObject() {
    // Registers a copy, so the service doesn't depend on the lifetime of the installer.
    Services().SetServiceConfigurationObject<HintController>(std::make_shared<Config>(config));
}
void HintControllerServiceInstaller::Config::Describe(TypeDescription<Config> type) {
    type.Fields<&Config::hintModules>();
}
void HintControllerServiceInstaller::Describe(TypeDescription<HintControllerServiceInstaller> type) {
    type.Base<AbstractServiceInstaller<HintController>>().Fields<&HintControllerServiceInstaller::config>();
}
DESCRIBED_TYPE(HintController, "Tarrowby.HintController")
DESCRIBED_TYPE(HintControllerServiceInstaller, "Tarrowby.HintControllerServiceInstaller")

}

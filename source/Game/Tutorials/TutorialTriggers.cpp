/*
 * Links the steps of tutorials to what happens in a level. A level trigger hears when a level has
 * loaded, and its override then attaches to the sources of that level. Where a trigger listens to
 * commands of a board, Counts sorts out the ones that matter, and what passes ends in
 * TriggerNextStep. The descriptions at the end give the types their names, including the template
 * aliases from the header.
 */
#include "Game/Tutorials/TutorialTriggers.h"

#include "MatchGame/Levels/BlockGoal.h"
#include "MatchGame/Presentation/ILevelController.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// The handlers are the two virtual methods, so a subclass changes what happens at load or unload
// by overriding them and needn't register for these events again.
void LevelTutorialTrigger::Register(Norvex::ITutorialManager &manager) {
    BaseTutorialTrigger::Register(manager);
    eventService->AddEventHandler<MatchGame::LevelLoadComplete>(this, &LevelTutorialTrigger::OnLoadLevelComplete);
    eventService->AddEventHandler<MatchGame::LevelUnloadComplete>(this, &LevelTutorialTrigger::OnUnloadLevelComplete);
}

// The cast holds because the base class subscribes this trigger to BreakBlock alone. A block that
// broke for another reason than a tap is turned down before the detector is asked. Detect needs a
// modifier to write to, but its value isn't read here.
bool BlockTappedTrigger::Counts(const MatchGame::Command &command) const {
    const auto &broken = static_cast<const MatchGame::BreakBlock &>(command);
    MatchGame::NameId modifier;
    return broken.breakContext.propertyCheck == MatchGame::Properties::Key::BreakableTap &&
           (!blockDetector || blockDetector->Detect(*broken.block, modifier));
}

// Seekers can also detach without a tap; then the step goes on waiting.
bool SeekerTappedTrigger::Counts(const MatchGame::Command &command) const {
    return static_cast<const MatchGame::SeekerDetach &>(command).tapped;
}

// Does nothing if no level is played or if it isn't an ILevelController. The callback belongs to
// that one controller, so it is attached anew at each load.
void AdvanceNextBoardTrigger::OnLoadLevelComplete(MatchGame::LevelLoadComplete &) {
    if (const auto level = dynamic_cast<MatchGame::ILevelController *>(PlayedLevel()))
        level->onAdvanceNextBoard.Add(Action(this, &BaseTutorialTrigger::TriggerNextStep));
}

// The view may be null: an empty context accepts that, a named one doesn't.
bool IsTutorialAbout(const Norvex::ITutorialManager &manager, const Norvex::CanvasView *view) {
    const Norvex::TutorialDefinition *tutorial = manager.CurrentTutorial();
    return tutorial && (tutorial->context.empty() || (view && Type::OfObject(*view).Name() == tutorial->context));
}

void LevelTutorialTrigger::Describe(TypeDescription<LevelTutorialTrigger> type) { type.Base<BaseTutorialTrigger>(); }
void BlockTappedTrigger::Describe(TypeDescription<BlockTappedTrigger> type) {
    type.Base<LevelTutorialTrigger>().Fields<&BlockTappedTrigger::blockDetector>();
}
void SeekerTappedTrigger::Describe(TypeDescription<SeekerTappedTrigger> type) { type.Base<LevelTutorialTrigger>(); }
void AdvanceNextBoardTrigger::Describe(TypeDescription<AdvanceNextBoardTrigger> type) {
    type.Base<LevelTutorialTrigger>();
}
// Aliases with the same list of sources would be one type and clash here. BoosterCompleteTrigger
// and BoosterDisarmedTrigger share BoosterUseCanceledEvent but differ in their first source.
DESCRIBED_TYPE(LevelTutorialTrigger, "Tarrowby.LevelTutorialTrigger")
DESCRIBED_TYPE(AdvanceNextBoardTrigger, "Tarrowby.AdvanceNextBoardTrigger")
DESCRIBED_TYPE(BlockTappedTrigger, "Tarrowby.BlockTappedTrigger")
DESCRIBED_TYPE(BoosterCompleteTrigger, "Tarrowby.BoosterCompleteTrigger")
DESCRIBED_TYPE(BoosterDisarmedTrigger, "Tarrowby.BoosterDisarmedTrigger")
DESCRIBED_TYPE(BoosterInputTrigger, "Tarrowby.BoosterInputTrigger")
DESCRIBED_TYPE(BoosterStartTrigger, "Tarrowby.BoosterStartTrigger")
DESCRIBED_TYPE(CanvasViewHideCompleteTrigger, "Tarrowby.CanvasViewHideCompleteTrigger")
DESCRIBED_TYPE(LevelButtonTrigger, "Tarrowby.LevelButtonTrigger")
DESCRIBED_TYPE(MatchedBlocksTrigger, "Tarrowby.MatchedBlocksTrigger")
DESCRIBED_TYPE(OvenMittFirstTileSelectedTutorialTrigger, "Tarrowby.OvenMittFirstTileSelectedTutorialTrigger")
DESCRIBED_TYPE(OvenMittSecondTileSelectedTutorialTrigger, "Tarrowby.OvenMittSecondTileSelectedTutorialTrigger")
DESCRIBED_TYPE(PopupClosedCompleteTrigger, "Tarrowby.PopupClosedCompleteTrigger")
DESCRIBED_TYPE(PopupClosedTrigger, "Tarrowby.PopupClosedTrigger")
DESCRIBED_TYPE(PopupShowTrigger, "Tarrowby.PopupShowTrigger")
DESCRIBED_TYPE(PowerActivatedTrigger, "Tarrowby.PowerActivatedTrigger")
DESCRIBED_TYPE(PowerReadyTrigger, "Tarrowby.PowerReadyTrigger")
DESCRIBED_TYPE(PreGameBoosterSelectedTrigger, "Tarrowby.PreGameBoosterSelectedTrigger")
DESCRIBED_TYPE(ResolveEndTrigger, "Tarrowby.ResolveEndTrigger")
DESCRIBED_TYPE(ResolveStartTrigger, "Tarrowby.ResolveStartTrigger")
DESCRIBED_TYPE(SeekerTappedTrigger, "Tarrowby.SeekerTappedTrigger")

}

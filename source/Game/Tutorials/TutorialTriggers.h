#pragma once

#include "Game/Events/BoosterEvents.h"
#include "Game/Events/LevelFlowEvents.h"
#include "Game/Events/MapEvents.h"
#include "Game/Events/PopupEvents.h"
#include "Game/Tutorials/TutorialLookups.h"
#include "MatchGame/Commands/BlockCommands.h"
#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Commands/ViewStateCommands.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Presentation/BoardController.h"

#include "Engine/UI/Screens/Popup.h"
#include "Engine/UI/Tutorials/TutorialTriggers.h"

namespace MatchGame {
class BlockDetector;
}

// What the steps of the game's tutorials can wait for.
namespace Tarrowby {

// Listens from when a level is loaded until it is left.
class LevelTutorialTrigger : public Norvex::BaseTutorialTrigger {
public:
    void Register(Norvex::ITutorialManager &manager) override;
    static void Describe(TypeDescription<LevelTutorialTrigger> type);

protected:
    virtual void OnLoadLevelComplete(MatchGame::LevelLoadComplete &event) {}
    virtual void OnUnloadLevelComplete(MatchGame::LevelUnloadComplete &event) {}
};

// Fires in a level on any of the Sources, which are IGameEvents or MatchGame::Commands.
template <typename... Sources>
class LevelSourceTrigger : public LevelTutorialTrigger {
public:
    static void Describe(TypeDescription<LevelSourceTrigger> type) { type.template Base<LevelTutorialTrigger>(); }

protected:
    virtual bool Counts(const MatchGame::Command &command) const { return true; }

private:
    void OnLoadLevelComplete(MatchGame::LevelLoadComplete &) override { (Listen<Sources>(), ...); }
    // Removes only the handlers of the bus: those of the board end with it.
    void OnUnloadLevelComplete(MatchGame::LevelUnloadComplete &) override { (StopListening<Sources>(), ...); }

    template <typename Source>
    void Listen() {
        if constexpr (std::derived_from<Source, Norvex::IGameEvent>)
            eventService->template AddEventHandler<Source>(this, &BaseTutorialTrigger::TriggerNextStep);
        else if (MatchGame::IBoardController *level = PlayedLevel()) {
            for (MatchGame::BoardController *board : level->Boards())
                board->Commands().Subscribe<Source>({this, [this](Source &command) {
                                                         if (Counts(command))
                                                             TriggerNextStep();
                                                     }});
        }
    }
    template <typename Source>
    void StopListening() {
        if constexpr (std::derived_from<Source, Norvex::IGameEvent>)
            eventService->template RemoveEventHandler<Source>(this, &BaseTutorialTrigger::TriggerNextStep);
    }
};

using BoosterCompleteTrigger = LevelSourceTrigger<BoosterUseCompletedEvent, BoosterUseCanceledEvent>;
using BoosterInputTrigger = LevelSourceTrigger<BoosterInputEnableEvent>;
using BoosterStartTrigger = LevelSourceTrigger<BoosterUseStartEvent>;
// Fires when the armed booster is used or put down again.
using BoosterDisarmedTrigger = LevelSourceTrigger<BoosterUseStartEvent, BoosterUseCanceledEvent>;
using MatchedBlocksTrigger = LevelSourceTrigger<MatchGame::MatchedBlocks>;
using ResolveStartTrigger = LevelSourceTrigger<MatchGame::ResolveStart>;
using ResolveEndTrigger = LevelSourceTrigger<MatchGame::ResolveEnd, ResolveEndReplacement>;

// Fires when a tap has broken a block. With a blockDetector, only the blocks that it detects count.
class BlockTappedTrigger final : public LevelSourceTrigger<MatchGame::BreakBlock> {
public:
    static void Describe(TypeDescription<BlockTappedTrigger> type);

private:
    bool Counts(const MatchGame::Command &command) const override;

    Ref<MatchGame::BlockDetector> blockDetector;
};

class SeekerTappedTrigger final : public LevelSourceTrigger<MatchGame::SeekerDetach> {
public:
    static void Describe(TypeDescription<SeekerTappedTrigger> type);

private:
    bool Counts(const MatchGame::Command &command) const override;
};

// Fires when a level of several boards goes on to the next one.
class AdvanceNextBoardTrigger final : public LevelTutorialTrigger {
public:
    static void Describe(TypeDescription<AdvanceNextBoardTrigger> type);

private:
    void OnLoadLevelComplete(MatchGame::LevelLoadComplete &event) override;
};

// Whether a tutorial is running whose context is empty or names this view's class.
bool IsTutorialAbout(const Norvex::ITutorialManager &manager, const Norvex::CanvasView *view);

// Fires on an event about the view that the tutorial is about.
template <typename Event>
class ViewTutorialTrigger final : public Norvex::BaseTutorialTrigger {
public:
    void Register(Norvex::ITutorialManager &manager) override {
        BaseTutorialTrigger::Register(manager);
        eventService->template AddEventHandler<Event>(this, &ViewTutorialTrigger::OnEvent);
    }
    static void Describe(TypeDescription<ViewTutorialTrigger> type) { type.template Base<BaseTutorialTrigger>(); }

private:
    void OnEvent(Event &event) {
        if (IsTutorialAbout(*tutorialManager, event.CanvasView))
            TriggerNextStep();
    }
};

using CanvasViewHideCompleteTrigger = ViewTutorialTrigger<Norvex::CanvasViewHideComplete>;
using PopupClosedTrigger = ViewTutorialTrigger<Norvex::CanvasViewHideBegin>;
using PopupShowTrigger = ViewTutorialTrigger<ShowPopupComplete>;

using LevelButtonTrigger = Norvex::EventTutorialTrigger<PlayLevel, RequestPreLevelPopup>;
using OvenMittFirstTileSelectedTutorialTrigger = Norvex::EventTutorialTrigger<OvenMittFirstTileSelected>;
using OvenMittSecondTileSelectedTutorialTrigger = Norvex::EventTutorialTrigger<OvenMittSecondTileSelected>;
using PopupClosedCompleteTrigger = Norvex::EventTutorialTrigger<Norvex::PopupClosedEvent>;
using PowerActivatedTrigger = Norvex::EventTutorialTrigger<PowerActivatedEvent>;
using PowerReadyTrigger = Norvex::EventTutorialTrigger<PowerReadyEvent>;
using PreGameBoosterSelectedTrigger = Norvex::EventTutorialTrigger<PreGameBoosterSelected>;

}

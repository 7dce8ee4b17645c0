/*
 * Answers PlayLevel by finding a level definition, filling the payload with it and triggering the
 * change of state that starts play. Choose takes the level of the current world, and turns to
 * ChooseSubstitute if that world holds none. Either way, a definition goes through Commit, which
 * creates the goals, adapts them and adds a prototype board where one is allowed. If nothing can
 * be loaded, OfferToTryAgain opens a popup instead, and the payload stays as it was.
 */
#include "Game/Levels/Sources/LevelChooser.h"

#include "Game/Configuration/MiniGameConfig.h"
#include "Game/EventKit/Level/IWinPromise.h"
#include "Game/Events/LevelFlowEvents.h"
#include "Game/Flow/IGameController.h"
#include "Game/Levels/PrototypeLevelDataPayload.h"
#include "Game/Levels/Sources/IslandLevels.h"
#include "Game/Levels/Sources/LevelBlockGoalRemapDefinition.h"
#include "Game/LiveEvents/NewMechanicsReveal/INewPiecesOpenPortalBehaviorController.h"
#include "Game/Map/IIslandTransitions.h"
#include "Game/Map/Worlds/IIslandManager.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"
#include "Game/Player/Worlds/SuperRainbowCake.h"
#include "Game/Tuning/ILevelDeltas.h"
#include "Game/UI/PopupConfigs.h"
#include "Game/UI/Validators/ValidatorRules.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Levels/LevelTuning.h"
#include "MatchGame/Mechanics/Turn/LevelDeltaApplier.h"

#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;

// A default argument is evaluated where the function is called, so the log shows the place of the
// error and not this helper.
static void LogChoiceError(const std::string &message, Norvex::CallSite site = std::source_location::current()) {
    Services::GetLogger<LevelChooser>().Error({message, site});
}

// The payload and the user's progression are held by reference, so both must outlive the chooser,
// and the user must already have the progression component.
LevelChooser::LevelChooser(User &user, ILevelDataPayload &payload)
    : payload(payload), levelProgression(*user.GetComponent<ILevelProgressionManager>()), fallbackStrategy(user) {
    Services::Event()->AddEventHandler<PlayLevel>(this, &LevelChooser::OnPlayLevel);
}

void LevelChooser::AddRemap(LevelBlockGoalRemapDefinition &remap) {
    // Compares addresses, so two different assets with the same pairs are both kept.
    if (std::ranges::find(remaps, &remap, &Ref<LevelBlockGoalRemapDefinition>::Get) == remaps.end())
        remaps.push_back(&remap);
}

void LevelChooser::RemoveRemap(LevelBlockGoalRemapDefinition &remap) {
    std::erase_if(remaps, [&](const auto &entry) { return entry.Get() == &remap; });
}

void LevelChooser::OnPlayLevel() {
    // Drops an earlier choice whose level is still loading.
    StopAllRoutines();
    StartRoutine(Choose(levelProgression.UnlockedLevel()));
}

Routine LevelChooser::Choose(int32_t level) {
    const WorldLevels *levels = WorldLevels::Current();
    if (!levels)
        co_return;
    // Only islands keep the next level ready. A world of side content has a screen of its own instead, so its level is
    // loaded here.
    const bool isSideContent = levelProgression.Type() == WorldType::FLEXIBLE_SIDE_CONTENT;
    // Stays empty for other worlds, which leads to the branch below that asks the current world
    // for its level.
    const std::string name = isSideContent ? levelProgression.GetLevelBundleMapping(level) : "";
    if (!name.empty()) {
        const auto loading = LevelDefinition::Load(name);
        co_await loading;
        // The value can be null here. Commit then offers to try again, without going through the
        // substitutes.
        Commit(level, loading->Value());
    } else if (LevelDefinition *definition = levels->GetLevelDefinition(level)) {
        Commit(level, definition);
    } else {
        co_await ChooseSubstitute(level);
    }
}

Routine LevelChooser::ChooseSubstitute(int32_t level) {
    const std::vector<std::string> substitutes = fallbackStrategy.Substitutes();
    // Loads one substitute at a time, in the order of the list, and stops at the first that is
    // there.
    for (const std::string &name : substitutes) {
        const auto loading = LevelDefinition::Load(name);
        co_await loading;
        if (const Ref<LevelDefinition> definition = loading->Value()) {
            Commit(level, definition);
            // Commit clears this flag, so it can only be set afterwards.
            fallbackStrategy.InUse = true;
            LogChoiceError(Format("Fallback used for a {0}, loaded definition {1}, worldType {2}", level,
                                  definition->Name(), levelProgression.Type()));
            co_return;
        }
    }
    // Reached if the list is empty or none of its levels could be loaded.
    OfferToTryAgain(level);
}

void LevelChooser::Commit(int32_t level, const Ref<LevelDefinition> &definition) {
    // Checked before anything is changed, so a failed load leaves the payload and the fallback's
    // flag alone.
    if (!definition)
        return OfferToTryAgain(level);
    // Live events answer this by adding or removing their remaps of the level's goals.
    Services::Event()->Dispatch<MatchGame::LevelDefinitionSetEvent>();
    fallbackStrategy.InUse = false;
    payload.Reset();
    payload.SetCurrentLevel(level);
    payload.SetLevelDefinition(definition);
    // Has to come after the event above, because CreateGoals reads the remaps that its handlers
    // change.
    payload.SetBlockGoalSet(CreateGoals(*definition));
    CommitPrototypeBoard();
    // Triggered last, so that the payload is complete when the game's flow moves on to play.
    ServiceRef<IGameController>()->StateAnimator().SetTrigger(GameControllerState::PLAY_LEVEL);
}

std::shared_ptr<MatchGame::BlockGoalSet> LevelChooser::CreateGoals(const LevelDefinition &definition) const {
    const MatchGame::BoardStateDefinition &board = *definition.ActiveBoardState();
    const auto goals = board.CreateBlockGoalSet();

    const auto *deltas = ServiceRef<MatchGame::ILevelTuningManager>()->GetAdapter<ILevelDeltas>();
    const auto delta = deltas ? deltas->DeltaOf(levelProgression.UnlockedLevel()) : nullptr;
    // Without an adapter, a delta for this level or an entry for the board, the goals stay as the
    // board defines them. Only the first entry is applied.
    if (delta && delta->board && !delta->board->empty())
        MatchGame::LevelDeltaApplier::ApplyBoardObjectivesDelta(delta->board->front(), *goals, *board.boardDefinition,
                                                                MatchGame::BoardServices::Current());
    // The remaps follow the delta, so they work on the goals as it has left them.
    for (const Ref<LevelBlockGoalRemapDefinition> &remap : remaps) {
        if (remap)
            LevelBlockGoalRemapDefinition::RemapBlockGoalSet(*goals, *remap);
    }
    return goals;
}

static bool IsUsualBoardPromised() {
    const ServiceRef<Norvex::IEventModelManager> events;
    // One event is enough, but its promise must both need the usual board and have been made.
    // Without an event manager nothing counts as promised.
    return events && std::ranges::any_of(events->AllEvents(), [](const Norvex::IEventModel *event) {
               const auto *promise = event->GetComponent<IWinPromise>();
               return promise && promise->NeedsUsualBoard() && promise->IsMade();
           });
}

void LevelChooser::CommitPrototypeBoard() const {
    // The second engine's boards don't know the pieces that a super rainbow or an event's open portal promises.
    const auto *bowl = Services::Container().ResolveOpt<INewPiecesOpenPortalBehaviorController>();
    // Returning here leaves the payload without a prototype board, and the level is played on the
    // usual one.
    if (SuperRainbowCakeHelper::IsSRCActiveInCurrentLevel() || (bowl && bowl->IsNewMechanicsActiveThroughPortal()))
        return;
    const auto *prototypes = FindConfig<MiniGameConfig>();
    auto *prototypePayload = dynamic_cast<PrototypeLevelDataPayload *>(&payload);
    const auto *island = dynamic_cast<const IslandLevels *>(WorldLevels::Current());
    // The casts give null if the payload can't carry such a board or the current world is no
    // island. IsUsualBoardPromised comes last, as it may have to go through all events. The board
    // that is passed on can itself be null, for a level that is no prototype.
    if (prototypes && prototypes->Enabled && prototypePayload && island && CurrentWorld::Type() == WorldType::DEFAULT &&
        !IsUsualBoardPromised())
        prototypePayload->SetMatch3BoardState(island->GetPrototypeBoardState());
}

// Asks the player to try again. His answer rebuilds the world, which loads its level again.
void LevelChooser::OfferToTryAgain(int32_t level) const {
    LogChoiceError(Format("LevelDefinition is still null after applying fallback, levelProgression: {0}, levelId: {1}",
                          levelProgression.Type(), level));
    const auto message = BasicMessagePopupConfig::Trouble("asset_downloading_body");
    message->affirmativeText = "Try Now";
    message->hasCloseButton = false;
    // Captures only the progression and not the chooser, so the action needs just the progression
    // to be alive when the player answers.
    message->affirmativeActions.push_back([&progression = levelProgression] {
        // A world of side content has a screen of its own instead of an island.
        if (progression.Type() == WorldType::FLEXIBLE_SIDE_CONTENT)
            progression.ReturnToFlexibleSideContentCanvas();
        else if (const ServiceRef<IIslandTransitions> islands; islands)
            islands->TransitionToIsland(progression.Type());
    });
    Services::Popup()->SetNextPopup(message);
}

}

/*
 * Decides which episode the map shows and moves the player between pages, the main map and the
 * rainbow run. A page is chosen either explicitly, through LoadNewCurrent, which marks the choice
 * and reloads the world, or by UpdateCurrentToUnlockedEpisode, which falls back on the player's
 * progress. Requests to jump to an episode pass through several stages: they may wait for the map
 * to come to rest, then for the island's running flow, and only then change page or world. The
 * range of pages is asked of the progression each time, because switching the model can change it.
 */
#include "Game/Map/Screen/IslandPagination.h"

#include "Game/Events/MapEvents.h"
#include "Game/Events/PlayerEvents.h"
#include "Game/Flow/GameControllerUtils.h"
#include "Game/Flow/IGameController.h"
#include "Game/Levels/LevelStateManager.h"
#include "Game/Map/IMapPages.h"
#include "Game/Map/Island/IslandDefault.h"
#include "Game/Map/Worlds/IslandManager.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"
#include "Game/RainbowRun/IRainbowRunManager.h"
#include "Game/UI/RegisteredUIComponent.h"

#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Sound/SoundService.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Frames/Console.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Presentation/ILevelManager.h"

namespace Tarrowby {

using namespace Norvex;

static ILevelProgressionManager &PagedProgression() {
    return *ServiceRef<User>()->GetComponent<ILevelProgressionManager>();
}

IslandPagination *IslandPagination::Find() {
    // The result is null as well if the user interface service doesn't exist.
    const ServiceRef<IUserInterfaceService> screens;
    return screens ? screens->ComponentRegistry().Get<IslandPagination>(ScreenOrientation::AutoRotation,
                                                                        UIComponentRegistryKey::IslandPaginator)
                   : nullptr;
}

void IslandPagination::OnCreated() {
    Services::Event()->AddEventHandler<MatchGame::LevelPreWinEvent>(this, &IslandPagination::OnLevelPreWin);
    Services::Event()->AddEventHandler<RequestJumpToEpisode>(this, &IslandPagination::OnRequestJumpToEpisode);
    // The first instance keeps its place in the registry; a later one doesn't replace it.
    if (!Find())
        ServiceRef<IUserInterfaceService>()->ComponentRegistry().Register(*this, ScreenOrientation::AutoRotation,
                                                                          UIComponentRegistryKey::IslandPaginator);
    current = PagedProgression().UnlockedEpisode();
}

int32_t IslandPagination::First() const { return PagedProgression().MinEpisode(); }
int32_t IslandPagination::Last() const { return PagedProgression().MaxEpisode(); }

// --- Turning the page ---

void IslandPagination::LoadNext() { Turn(Next(), "LoadNext", "next"); }
void IslandPagination::LoadPrevious() { Turn(Previous(), "LoadPrevious", "previous"); }

// Next and Previous return the current page if there is no other in their direction, so an
// unchanged number means the end of the map. With current 12 and Last() 12, Next() gives 12, and
// this only writes to the log.
void IslandPagination::Turn(int32_t page, std::string_view caller, std::string_view direction) {
    TypedLogger &logger = Services::GetLogger<IslandPagination>();
    if (Blockade().IsBlocked(BlockadeType::Input)) {
        logger.Warn("IslandPagination {0} called but input is blocked!", caller);
    } else if (page != current) {
        PlayNextIslandSound();
        LoadNewCurrent(page);
    } else {
        logger.Info("IslandPagination {0} called on episode {1}, but nothing is {2}!", caller, current, direction);
    }
}

void IslandPagination::PlayNextIslandSound() const {
    if (nextIslandSoundDefinition)
        Services::Sound()->PlaySound(nextIslandSoundDefinition.Get());
}

void IslandPagination::LoadNewCurrent(int32_t newCurrent) {
    // The number changes even if there is no current island. In that case no page is marked as
    // chosen and no transition starts.
    current = newCurrent;
    const ServiceRef<IslandManager> islands;
    if (const AbstractWorld *world = islands->CurrentIsland()) {
        // Set before the transition, so that TakeChosenPage already finds the choice when the
        // world loads. Otherwise the page could be replaced by the unlocked episode.
        isPageChosen = true;
        islands->TransitionToIsland(world->Type());
    }
}

void IslandPagination::UpdateCurrentToUnlockedEpisode() {
    // A fresh choice of page overrides both a jump that is still waiting for the map to rest and
    // an earlier mark by LoadNewCurrent.
    jumpAtRest.Stop();
    isPageChosen = false;
    // The page from ReturnToMainMap counts once. If it was 7, this call shows page 7 and resets it
    // to 0, and the next call goes to the unlocked episode.
    const int32_t asked = std::exchange(pageOfMainMap, 0);
    PaginationCurrentRefreshed event;
    event.Current = current = asked > 0 ? asked : PagedProgression().UnlockedEpisode();
    Services::Event()->Dispatch(event);
}

// CheckForEndState comes before SwitchModel: it may unlock a new page, which SwitchModel then opens.
void IslandPagination::ReturnToMainMap(int32_t page) {
    const ServiceRef<IRainbowRunManager> run;
    run->CheckForEndState();
    // Read only after CheckForEndState, which may alter the answer. It is stored before
    // SwitchModel, so that UpdateCurrentToUnlockedEpisode finds it when the map picks its page. A
    // 0 stands for the newest episode.
    pageOfMainMap = run->TransitionToDefault() ? 0 : page;
    PagedProgression().SwitchModel(WorldType::DEFAULT, false, true);
    if (run->TransitionToDefault())
        ServiceRef<IGameController>()->StateAnimator().SetTrigger(GameControllerState::RAINBOW_RUN_END_TRANSITION);
}

// Changes only the number of the page: the world follows when the player next comes to the map.
void IslandPagination::OnLevelPreWin(MatchGame::LevelPreWinEvent &event) {
    const ILevelProgression &progression = PagedProgression();
    // Limits the search to levels that exist. With 500 levels, winning level 500 gives min(501,
    // 500) = 500, so the episode is looked up for the last level and not for one beyond it.
    const int32_t nextLevel = std::min(event.levelNumber + 1, progression.MaxLevel());
    // Next() stops at the last page, so even an unlocked island can't push the number past the
    // end.
    if (event.isUnlockingIsland || progression.GetEpisodeFromLevel(nextLevel) > current)
        current = Next();
}

// --- Jumping to an episode ---

static bool HasTurnedToSomethingElse() {
    // Any one of these makes a jump that can wait do so.
    return Services::Popup()->Showing() || IMapPages::IsOnOtherPage() || LevelStateManager::IsInLevel() ||
           GameControllerUtils::IsOnTheWayToLevel();
}

void IslandPagination::OnRequestJumpToEpisode(RequestJumpToEpisode &event) {
    // There is room for one request, and a later one replaces the earlier. That holds for 0 too: a
    // jump still waiting then finds 0 in Jump and goes nowhere.
    requestedJumpToEpisode = event.episodeId;
    if (requestedJumpToEpisode == 0) {
        Services::GetLogger<IslandPagination>().Warn(
            "IslandPagination OnRequestJumpToEpisode could not jump to requested episode");
        return;
    }
    // Keeps two routines from waiting side by side; the new request either jumps now or starts its
    // own.
    jumpAtRest.Stop();
    if (!event.canWait || !HasTurnedToSomethingElse())
        return PrepareJump();
    // Jumps once the map is at rest. While the player is in a level, the map isn't there; it chooses its page when it
    // comes back.
    if (IsActiveAndEnabled())
        jumpAtRest = StartRoutine(JumpAtRest());
}

Routine IslandPagination::JumpAtRest() {
    constexpr float interval = 0.5f;
    // The test comes before the first pause, so a map already at rest is left without delay.
    // Otherwise it is repeated every half second.
    while (!IMapPages::IsPlayerStillAtTheMap())
        co_await WaitForSeconds(interval);
    PrepareJump();
}

void IslandPagination::PrepareJump() {
    Services::Event()->Dispatch<CancelRequestPreLevelPopup>();
    // If there is no island, or one of another type, the cast gives null and the jump happens at
    // once.
    const auto island = dynamic_cast<IslandDefault *>(ServiceRef<IslandManager>()->CurrentIsland());
    if (!island || !island->WantAirshipFlow())
        return Jump();
    // The island's flow is called off first, and the jump follows when IslandFlowComplete arrives.
    // The handler is for the next dispatch only, so later flows don't jump again.
    island->SetWantAirshipFlow(false);
    Services::Event()->OnNextDispatch<IslandFlowComplete>(this, &IslandPagination::Jump);
}

void IslandPagination::Jump() {
    JumpToEpisode event;
    // Taking the id and clearing it in one step makes sure that each request is carried out at
    // most once, even if Jump is called again.
    event.episodeId = std::exchange(requestedJumpToEpisode, 0);
    // The id is 0 if a later request was carried out while this one waited for the island.
    if (event.episodeId == 0)
        return;
    // Sent before the page changes, and also if HandleJumpToEpisode then declines because a level
    // is loaded or side content is active.
    Services::Event()->Dispatch(event);
    HandleJumpToEpisode(event.episodeId);
}

void IslandPagination::HandleJumpToEpisode(int32_t newEpisode) {
    ILevelProgressionManager &progression = PagedProgression();
    if (ServiceRef<MatchGame::ILevelManager>()->LevelStatus() != MatchGame::LevelState::UNLOADED ||
        progression.IsSideContentActive())
        return;
    const bool isRunOpen = ServiceRef<User>()->IsEOC();
    // The rainbow run isn't open any more if another player has signed in, or new islands have opened.
    if (progression.Type() == WorldType::RAINBOW_RUN && !isRunOpen)
        return ReturnToMainMap();
    // Stays in the present world and just turns the page. The number is capped: asking for episode
    // 40 when MaxEpisode() is 35 opens 35.
    if (progression.Type() == WorldType::RAINBOW_RUN || !isRunOpen)
        return LoadNewCurrent(std::min(newEpisode, progression.MaxEpisode()));
    Console::Log(Format("IslandPagination Current = {0}", current));
    // Reached only from another world while the rainbow run is open. The requested episode isn't
    // used on this path, as the run has pages of its own.
    progression.SwitchModel(WorldType::RAINBOW_RUN, false, true);
    Console::Log(Format("IslandPagination Current after model switch = {0}", current));
}

void IslandPagination::Describe(TypeDescription<IslandPagination> type) {
    type.Base<Component>()
        .Fields<&IslandPagination::nextIslandSoundDefinition>()
        .Methods<&IslandPagination::LoadNext, &IslandPagination::LoadPrevious>();
}
DESCRIBED_TYPE(IslandPagination, "Tarrowby.IslandPagination")

}

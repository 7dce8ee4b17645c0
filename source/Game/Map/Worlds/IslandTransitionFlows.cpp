#include "Game/Map/Worlds/IslandTransitionFlows.h"

#include "Game/Events/LoadingEvents.h"
#include "Game/Events/MapEvents.h"
#include "Game/Events/WorldEvents.h"
#include "Game/Map/Island/IslandDefault.h"
#include "Game/Map/Screen/IslandCanvasV2HomePage.h"
#include "Game/Map/Screen/IslandPagination.h"
#include "Game/Map/Worlds/IslandManager.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/UI/RegisteredUIComponent.h"

#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Yielders.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using namespace Norvex;

template <typename Flow>
static void LogTransition(LogLevel level, std::string_view message, CallSite site = std::source_location::current()) {
    Services::GetLogger<Flow>().Log(level, {message, site});
}

IslandManager &BaseIslandTransitionFlow::IslandManager() { return *ServiceRef<Tarrowby::IslandManager>(); }

std::unique_ptr<BlockadeToken> BaseIslandTransitionFlow::BuildInputBlockadeToken() const {
    return std::make_unique<TypedBlockadeToken<BlockadeType>>(this, BlockadeType::Input);
}

Routine BaseIslandTransitionFlow::DoIslandTransition(int32_t previousWorldType, int32_t newWorldType,
                                                     Action onComplete) {
    GameEventLoadingStarted started;
    started.Type = LoadingType::Map;
    Services::Event()->Dispatch(started);

    activeInputBlockadeToken = BuildInputBlockadeToken();
    Services::Blockade()->Add(*activeInputBlockadeToken);
    try {
        co_await ExecuteCustomTransition(previousWorldType, newWorldType);
    } catch (...) {
        CaughtExceptionLogger::Error<BaseIslandTransitionFlow>();
    }
    activeInputBlockadeToken = nullptr;

    // The transition never ends in the frame in which it begins: callers start it first, and then begin to listen for
    // its end.
    co_await Yielders::YieldNull();
    DispatchLoadingAnalytics();
    Services::Event()->Dispatch<GameEventFinishedLoading>();
    onComplete();
}

// Tells analytics that the map has been loaded, and that the wait for the PreLevelPopup has begun.
void BaseIslandTransitionFlow::DispatchLoadingAnalytics() {
    const AbstractWorld *world = IslandManager().CurrentIsland();
    const int32_t type = world ? world->Type() : WorldType::DEFAULT;
    const auto dispatch = [](const char *name, bool isEnd) {
        LoadingEvent event;
        event.LoadingEventName = name;
        event.IsEnd = isEnd;
        Services::Event()->Dispatch(event);
    };
    const bool isMap = type == WorldType::DEFAULT || type == WorldType::RAINBOW_RUN;
    dispatch(type == WorldType::DEFAULT ? "MapScene" : "SideContent", true);
    dispatch(isMap ? "MapSceneLoaded_PreLevelPopup" : "SideContentLoaded_PreLevelPopup", false);
}

Routine BaseIslandTransitionFlow::PreWarmPopups() {
    const auto *island = dynamic_cast<BaseIsland *>(IslandManager().CurrentIsland());
    if (!island)
        co_return;
    popupsPreWarmComplete = false;
    try {
        Services::Event()->OnNextDispatch<PopupPreWarmCompleteEvent>(
            this, &BaseIslandTransitionFlow::OnPopupPreWarmCompleteEvent);
        Services::Popup()->SetPopupOverrideGroupAndPreWarm(island->PopupOverrideGroup());
    } catch (...) {
        popupsPreWarmComplete = true;
        CaughtExceptionLogger::Error(std::current_exception(), Type::OfObject(*this));
    }
    co_await WaitUntil([this] { return popupsPreWarmComplete; });
}

void BaseIslandTransitionFlow::ToggleMapHudPlayButton(bool isEnabled) {
    const Component *mapHudComponent =
        ServiceRef<IUserInterfaceService>()->ComponentRegistry().Get(UIComponentRegistryKey::MapHudNavPageHome);
    if (!mapHudComponent)
        LogTransition<BaseIslandTransitionFlow>(
            LogLevel::Warn, "BaseIslandTransitionFlow could not get mapHudComponent from ComponentRegistry");
    else if (auto *home = mapHudComponent->GetComponent<IslandCanvasV2HomePage>())
        home->ToggleMapHudPlayButtonObj(isEnabled);
    else
        LogTransition<BaseIslandTransitionFlow>(
            LogLevel::Warn, "BaseIslandTransitionFlow could not get islandCanvasV2HomePage from mapHudComponent");
}

// --- The immediate change ---

Routine ImmediateIslandTransitionFlow::ExecuteCustomTransition(int32_t previousWorldType, int32_t newWorldType) {
    using Self = ImmediateIslandTransitionFlow;
    LogTransition<Self>(LogLevel::Info,
                        Format("ImmediateIslandTransitionFlow Loading from previous island {0} to new island {1}",
                               previousWorldType, newWorldType));
    BuildWorldAndChoosePage(previousWorldType, newWorldType);
    co_await PreWarmPopups();

    LogTransition<Self>(LogLevel::Info, "Start islandHandler.Load");
    const Ref<AbstractWorld> world = IslandManager().CurrentIsland();
    if (!world) {
        LogTransition<Self>(LogLevel::Error, "Tried doing a load on current island, but its null!");
        co_return;
    }
    co_await world->Load(IslandManager().CurrentEpisodeId());
    LogTransition<Self>(LogLevel::Info, "End islandHandler.Load");

    // Creates the HUD a frame after the world's objects: both at once would make the frame too long.
    co_await Yielders::YieldNull();
    IslandManager().SwapAndRefreshRootCanvasView(newWorldType);
    WorldTypeChanged changed;
    changed.Type = newWorldType;
    Services::Event()->Dispatch(changed);
    LoadWorld loaded;
    loaded.Id = world->Id();
    Services::Event()->Dispatch(loaded);
}

void ImmediateIslandTransitionFlow::BuildWorldAndChoosePage(int32_t previousWorldType, int32_t newWorldType) {
    Tarrowby::IslandManager &manager = IslandManager();
    IslandPagination *pagination = IslandPagination::Find();
    const bool isPageChosen = pagination && pagination->TakeChosenPage();
    if (previousWorldType != newWorldType) {
        manager.DestroyPreviousAndBuildNewWorldType(newWorldType);
        if (pagination)
            pagination->UpdateCurrentToUnlockedEpisode();
        return;
    }
    if (!pagination || isPageChosen)
        return;

    const int32_t pageBefore = pagination->Current();
    pagination->UpdateCurrentToUnlockedEpisode();
    // Keeps the current world while an island is being unlocked in it. A new world would not know of the unlocking.
    const auto *island = dynamic_cast<IslandDefault *>(manager.CurrentIsland());
    if (pagination->Current() != pageBefore && !(island && island->IsUnlockingIsland()))
        manager.DestroyPreviousAndBuildNewWorldType(newWorldType);
}

void BaseIslandTransitionFlow::Describe(TypeDescription<BaseIslandTransitionFlow> type) { type.Base<Component>(); }
void ImmediateIslandTransitionFlow::Describe(TypeDescription<ImmediateIslandTransitionFlow> type) {
    type.Base<BaseIslandTransitionFlow>();
}
DESCRIBED_TYPE(BaseIslandTransitionFlow, "Tarrowby.BaseIslandTransitionFlow")
DESCRIBED_TYPE(ImmediateIslandTransitionFlow, "Tarrowby.ImmediateIslandTransitionFlow")

}

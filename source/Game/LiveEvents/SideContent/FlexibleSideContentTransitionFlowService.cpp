/*
 * Keeps the level progressions of registered events by their uuid and leads the player to an
 * event's screen. ExecuteSwitch announces the loading if asked to and starts the routine
 * LoadCanvas, which waits over several frames for the canvas. SwapAndRefreshFlexibleSideContent
 * then names the event to the canvas context, swaps the root view and announces the end of the
 * loading. The switch itself doesn't look into the map, so registering a model and opening its
 * screen are independent steps here.
 */
#include "Game/Events/LoadingEvents.h"
#include "Game/Events/WorldEvents.h"
#include "Game/LiveEvents/SideContent/IFlexibleSideContentWorld.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/UI/CanvasViewType.h"
#include "Game/UI/IEventCanvasViewContext.h"
#include "Game/UI/UIService.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Launch/AssetInstaller.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Frames/FrameTime.h"

#include <map>

namespace Tarrowby {

using namespace Norvex;

class FlexibleSideContentTransitionFlowService final : public IFlexibleSideContentTransitionFlowService {
public:
    static void Describe(TypeDescription<FlexibleSideContentTransitionFlowService> type) {
        type.Interface<IFlexibleSideContentTransitionFlowService>().Constructor<>();
    }

    void RegisterModel(IFlexibleSideContentWorld &gemModel) override {
        // The test comes first because emplace's arguments are evaluated even if the key exists:
        // without it, a second registration would create a progression just to discard it.
        if (!flexibleSideContentModels.contains(gemModel.Uuid()))
            flexibleSideContentModels.emplace(gemModel.Uuid(), gemModel.CreateProgression());
    }
    void UnRegisterModel(const IFlexibleSideContentWorld &gemModel) override {
        flexibleSideContentModels.erase(gemModel.Uuid());
    }
    // The caller shares ownership, so a progression it holds stays alive after UnRegisterModel has
    // erased the entry.
    std::shared_ptr<ILevelProgression> GetModel(const std::string &eventId) const override {
        const auto found = flexibleSideContentModels.find(eventId);
        return found != flexibleSideContentModels.end() ? found->second : nullptr;
    }

    void ExecuteSwitch(const std::string &eventId, int32_t oldModelType, bool showLoading) override {
        try {
            // Only the announcements of the start depend on showLoading. Those of the end are sent
            // after a successful swap in either case.
            if (showLoading) {
                GameEventLoadingStarted loading;
                loading.Type = LoadingType::FlexibleSideContent;
                loading.EventId = eventId;
                Services::Event()->Dispatch(loading);
                AnnounceLoading(oldModelType == WorldType::DEFAULT ? "MapScene" : "SideContent", false);
            }
            // A switch that starts in the side content world counts as a return, which makes the
            // routine dispatch MapReady at its end.
            Services::Async()->StartRoutine(LoadCanvas(eventId, oldModelType == WorldType::FLEXIBLE_SIDE_CONTENT));
        } catch (const Error &error) {
            LogError(Format("FlexibleSideContentTransitionFlowService.ExecuteSwitch crashed: {0}", error.what()));
        }
    }
    void ReturnToFlexibleSideContent(const std::string &eventId) override {
        // Names the event to the canvas context at once, frames before the routine does so again.
        // The old type passed below is the event's own world, so that the switch counts as a
        // return.
        TellCanvas(eventId);
        ExecuteSwitch(eventId, WorldType::FLEXIBLE_SIDE_CONTENT, true);
    }

private:
    // The least time that the loading screen is shown. A shorter one would only flicker.
    static constexpr float LEAST_SECONDS = 0.35f;
    static constexpr int32_t CANVAS = CanvasViewType::FLEXIBLE_SIDE_CONTENT_MAIN;

    // The id is taken by value because the routine outlives the call that starts it. A reference
    // could dangle after the first co_await.
    static Routine LoadCanvas(std::string eventId, bool isReturn) {
        // Taken before the first wait, so that this frame and the loading itself count towards
        // LEAST_SECONDS.
        const float start = FrameTime::UnscaledSinceStart();
        co_await NextFrame();
        const ServiceRef<IUIService> ui;
        if (!ui) {
            LogError("LoadFlexibleSideContentCanvasRoutine: UIService is null!");
            co_return;
        }
        // The callback and the routine share the flag. It is on the heap so that a callback that
        // comes late still writes to valid memory, even if the routine is gone by then.
        const auto isLoaded = std::make_shared<bool>(false);
        ui->LoadRootCanvasViewIfNeeded(CANVAS, [isLoaded](const auto &) { *isLoaded = true; });
        // Both conditions must be met. A canvas that is there after 0.1 seconds is held back until
        // 0.35 have passed, while one that takes 2 seconds is shown as soon as the routine next
        // checks the flag.
        while (!*isLoaded || FrameTime::UnscaledSinceStart() - start < LEAST_SECONDS)
            co_await NextFrame();
        SwapAndRefreshFlexibleSideContent(eventId, isReturn);
    }

    static void SwapAndRefreshFlexibleSideContent(const std::string &eventId, bool isReturn) {
        // This runs frames after ExecuteSwitch has returned, where the try block there no longer
        // reaches, so errors must be caught here.
        try {
            // Comes before the swap and the refresh, so that the context has already been given
            // the id when the view is shown.
            TellCanvas(eventId);
            const ServiceRef<IUserInterfaceService> ui;
            if (!ui)
                return LogError("SwapAndRefreshFlexibleSideContent: UIService is null!");
            ui->SwapRootCanvasView(CANVAS, nullptr);
            ui->RefreshRootCanvasView(CANVAS);
            // The end is announced only after the swap and the refresh, so listeners find the new
            // view in place. If one of these steps throws, the announcements are skipped and the
            // error is logged.
            Services::Event()->Dispatch<GameEventFinishedLoading>();
            AnnounceLoading("SideContent", true);
            if (isReturn)
                Services::Event()->Dispatch<MapReady>();
        } catch (const Error &error) {
            LogError(Format("SwapAndRefreshFlexibleSideContent crashed: {0}", error.what()));
        }
    }

    static void TellCanvas(const std::string &eventId) {
        // Without the context service or with an empty id nothing is registered, and the switch
        // goes on.
        if (const ServiceRef<IEventCanvasViewContext> context; context && !eventId.empty())
            context->RegisterEvent(eventId);
    }
    static void AnnounceLoading(const std::string &name, bool isEnd) {
        LoadingEvent event;
        event.LoadingEventName = name;
        event.IsEnd = isEnd;
        Services::Event()->Dispatch(event);
    }
    // A default argument is evaluated where the function is called, so site is the line that
    // reports the error, not this one. A wrapper around LogError would have to pass the site on.
    static void LogError(const std::string &message, CallSite site = std::source_location::current()) {
        Services::GetLogger<FlexibleSideContentTransitionFlowService>().Error({message, site});
    }

    std::map<std::string, std::shared_ptr<ILevelProgression>> flexibleSideContentModels;
};
DESCRIBED_TYPE(FlexibleSideContentTransitionFlowService, "Tarrowby.FlexibleSideContentTransitionFlowService")

}

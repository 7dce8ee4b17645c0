/*
 * Loads each type of root canvas view once at a time, however many callers ask for it. An entry in
 * loadingRootCanvases means that a load is running, and holds the callbacks to be called at its
 * end.
 */
#include "Game/UI/UIService.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

void UIService::LoadRootCanvasViewIfNeeded(int32_t canvasViewType, ViewAction onComplete) {
    if (CanvasView *view = FindRootCanvasView(canvasViewType))
        return onComplete(view);
    const auto [waiting, isFirst] = loadingRootCanvases.try_emplace(canvasViewType);
    // Stored before the load starts, so that the callback is found even if loading ends at once.
    waiting->second.push_back(std::move(onComplete));
    if (!isFirst)
        return;
    const auto config = std::make_shared<CanvasViewConfig>();
    config->type = canvasViewType;
    config->useOverlay = false;
    LoadRootCanvasView(config, {this, [this, canvasViewType](CanvasView *view) {
                                    // Takes the entry out before calling back: a callback may
                                    // request the same type again without changing the list that
                                    // is being walked.
                                    const auto loaded = loadingRootCanvases.extract(canvasViewType);
                                    for (const ViewAction &callback : loaded.mapped())
                                        callback(view);
                                }});
}

void UIService::Describe(TypeDescription<UIService> type) { type.Base<UIManager>().Interface<IUIService>(); }
DESCRIBED_TYPE(UIService, "Tarrowby.UIService")

void UIServiceInstaller::BindService() {
    AbstractServiceInstaller::BindService();
    Services().Bind<IUserInterfaceService, UIService>();
}

void UIServiceInstaller::Describe(TypeDescription<UIServiceInstaller> type) {
    type.Base<AbstractServiceInstaller<IUIService, UIService>>();
}
DESCRIBED_TYPE(UIServiceInstaller, "Tarrowby.UIServiceInstaller")

}

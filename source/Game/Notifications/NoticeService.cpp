/*
 * Keeps the list of notices and sets up the canvas that screens, popups and effects share. The
 * installer first binds the service, then creates the canvas and binds the containers found in it,
 * and switches the canvas on when the app is initialised.
 */
#include "Game/Notifications/NoticeService.h"

#include "Engine/Services/Launch/RootProjectContext.h"
#include "Engine/UI/Layout/ScreenManager.h"
#include "Engine/UI/Screens/CanvasOverlay.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

void NoticeService::Remove(const NoticePtr &notice) {
    // Shared pointers are compared by address, so the very object that was added must be passed;
    // CompareTo plays no part. An unknown notice leaves the list as it is, and the others keep
    // their order.
    if (const auto found = std::ranges::find(notices, notice); found != notices.end())
        notices.erase(found);
}

void NoticeServiceInstaller::BindService() {
    AbstractServiceInstaller::BindService();
    BindAllInterfaces(Type::Of<NoticeService>(), bindServiceNonLazy);
    // The canvas must exist before the bindings below, which take their instances from its
    // children. Its parent is the project's root context.
    SceneObject *canvas = Instantiate(persistentCanvas.Get(), RootProjectContext::Instance()->GetTransform());
    Services().BindInstance(canvas->GetComponentInChildren<PopupContainer>(true));
    Services().BindInstance(canvas->GetComponentInChildren<CanvasViewContainer>(true));
    Services().BindInstance(canvas->GetComponentInChildren<CanvasOverlay>(true));
    Services().BindInstance(canvas->GetComponentInChildren<CanvasEffectContainer>(true));
    Services().Bind<IScreenManager, ScreenManager>();
    Services().BindInstance(canvasViewFactory.Get());
    Services().BindInstance(canvasEffectFactory.Get());
    // The canvas is the owner of this handler as well as its target.
    RootProjectContext::OnAppInitialized().Add({canvas, [canvas] { canvas->SetActive(true); }});
}

void NoticeService::Describe(TypeDescription<NoticeService> type) { type.Interface<INoticeService>(); }
void NoticeServiceInstaller::Describe(TypeDescription<NoticeServiceInstaller> type) {
    type.Base<AbstractServiceInstaller<INoticeService, NoticeService>>()
        .Fields<&NoticeServiceInstaller::canvasViewFactory, &NoticeServiceInstaller::canvasEffectFactory,
                &NoticeServiceInstaller::persistentCanvas>();
}
DESCRIBED_TYPE(NoticeService, "Tarrowby.NoticeService")
DESCRIBED_TYPE(NoticeServiceInstaller, "Tarrowby.NoticeServiceInstaller")

}

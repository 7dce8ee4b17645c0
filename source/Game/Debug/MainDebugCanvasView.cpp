/*
 * Creates the debug menus along with the strip, gives the strip's button container to the debug
 * service's menu, and passes button presses on to the menus. The base class runs first both when
 * the view is created and when it is destroyed. The menus aren't created as children of this view,
 * so OnDestroyed has to remove them itself.
 */
#include "Game/Debug/MainDebugCanvasView.h"

#include "Game/Debug/DebugMenu.h"
#include "Game/Debug/DebugMenuRoot.h"
#include "Game/Debug/IDebugService.h"

#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Launch/RootProjectContext.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

using namespace Norvex;

void MainDebugCanvasView::OnCreated() {
    DebugCanvasView::OnCreated();
    Services::Event()->AddEventHandler<RootCanvasViewChangedEvent>(this, &MainDebugCanvasView::OnRootCanvasViewChanged);
    const RootProjectContext *project = RootProjectContext::Instance();
    // Until here menus is the template; from now on it holds the copy, which is what OnDestroyed
    // destroys.
    menus = Instantiate(menus, project ? project->GetTransform() : nullptr);
    if (DebugMenu *canvas = ServiceRef<IDebugService>()->Menu())
        canvas->SetMainDebugButtonContainer(controls.Get());
}

void MainDebugCanvasView::OnDestroyed() {
    DebugCanvasView::OnDestroyed();
    Destroy(menus);
}

void MainDebugCanvasView::OpenMenu() {
    if (DebugMenuRoot *menu = DebugMenuRoot::Instance())
        menu->Open();
}

void MainDebugCanvasView::ToggleCanvas() { ServiceRef<IDebugService>()->Menu()->OnToggleMenu(); }
void MainDebugCanvasView::Play() { ServiceRef<IDebugService>()->Menu()->OnDebugPlay(); }

void MainDebugCanvasView::Describe(TypeDescription<MainDebugCanvasView> type) {
    using Self = MainDebugCanvasView;
    type.Base<DebugCanvasView>()
        .Fields<&Self::menus, &Self::controls>()
        .Methods<&Self::OpenMenu, &Self::ToggleCanvas, &Self::Play>();
}
DESCRIBED_TYPE(MainDebugCanvasView, "Tarrowby.MainDebugCanvasView")

}

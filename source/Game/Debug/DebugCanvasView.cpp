/*
 * Registers a debug screen with the debug service when it is created, and puts its canvas on the
 * sorting layer of the tools.
 */
#include "Game/Debug/DebugCanvasView.h"

#include "Game/Debug/IDebugService.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Canvas.h"

namespace Tarrowby {

void DebugCanvasView::OnCreated() {
    CanvasView::OnCreated();
    // Without the service, the screen is still sorted, just not registered.
    if (const Norvex::ServiceRef<IDebugService> debugService; debugService)
        debugService->Register(*this);
    canvas->SetSortingLayer(DEBUG_SORTING_LAYER);
}

void DebugCanvasView::Describe(TypeDescription<DebugCanvasView> type) {
    type.Base<CanvasView>().Fields<&DebugCanvasView::canvas>();
}
DESCRIBED_TYPE(DebugCanvasView, "Tarrowby.DebugCanvasView")

}

#pragma once

#include "Engine/UI/Screens/CanvasView.h"

namespace Hostside {
class Canvas;
}

namespace Tarrowby {

// A screen of the developers' tools. It lies over everything else.
class DebugCanvasView : public Norvex::CanvasView {
public:
    static constexpr std::string_view DEBUG_SORTING_LAYER = "Debug";

    static void Describe(TypeDescription<DebugCanvasView> type);

protected:
    void OnCreated() override;

private:
    Ref<Hostside::Canvas> canvas;
};

}

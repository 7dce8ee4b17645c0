#pragma once

#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

namespace Tarrowby {

// Sets whether errors come up on the screen, and how fast the time runs.
class ScriptErrorDebugWidget final : public AbstractCanvasTool {
public:
    static bool ShouldDisplayWidgetOnError();
    static void OnToggleChanged(bool value);

    void BindOrGenerateUI(DebugForm &page) override;

    static void Describe(TypeDescription<ScriptErrorDebugWidget> type) { type.Base<AbstractCanvasTool>(); }

private:
    static void OnClickShow();
};

}

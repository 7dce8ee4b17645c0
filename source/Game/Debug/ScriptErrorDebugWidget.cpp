/*
 * Keeps in the preferences whether errors come up on the screen, and builds the page that changes
 * it. The switch writes the choice and ShouldDisplayWidgetOnError reads it back, while the time
 * scale is applied at once and not stored here.
 */
#include "Game/Debug/ScriptErrorDebugWidget.h"

#include "Game/Debug/DebugMenu.h"
#include "Game/Debug/IDebugService.h"
#include "Game/Debug/ScriptErrorConsole.h"

#include "Foundation/Preferences.h"
#include "Hostside/Device/Platform.h"
#include "Hostside/Frames/FrameTime.h"

namespace Tarrowby {

static constexpr std::string_view shouldAutoDisplayErrors = "ConsoleAutoDisplayDebugContainer.ShouldAutoDisplayErrors";

// Without a stored choice the default 1 counts as on; in the editor the answer is false whatever
// is stored.
bool ScriptErrorDebugWidget::ShouldDisplayWidgetOnError() {
    return !Platform::IsEditor && Preferences::Current().GetInt(shouldAutoDisplayErrors, 1) == 1;
}

void ScriptErrorDebugWidget::OnToggleChanged(bool value) {
    Preferences::Current().SetInt(shouldAutoDisplayErrors, value);
}

void ScriptErrorDebugWidget::OnClickShow() {
    ScriptErrorDebugGUI::ShowDebugWidget();
    Norvex::ServiceRef<IDebugService>()->Menu()->OnToggleMenu();
}

void ScriptErrorDebugWidget::BindOrGenerateUI(DebugForm &page) {
    page.Switch("Show errors", &ShouldDisplayWidgetOnError, &OnToggleChanged);
    // In hundredths.
    page.Slider(
        "Time scale", [] { return int32_t(std::lround(FrameTime::Scale() * 100)); },
        [](int32_t percent) { FrameTime::SetScale(float(percent) / 100); },
        {.from = 0, .to = 500, .refreshes = {"timeScaleText"}});
    // The slider refreshes this text by its name, so both strings must match. At 125 percent it
    // reads 1.25.
    page.Text([] { return ToText(FrameTime::Scale(), "0.00"); }, {.name = "timeScaleText"});
    page.Button("Show Console", &OnClickShow);
}
DESCRIBED_TYPE(ScriptErrorDebugWidget, "Tarrowby.ScriptErrorDebugWidget")

}

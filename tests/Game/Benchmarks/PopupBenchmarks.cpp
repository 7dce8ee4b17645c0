#include "Game/Benchmarks/RunningGame.h"
#include "Game/Store/Screen/StorePopup.h"
#include "Game/UI/CanvasViewType.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/ProcessState.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Frames/FrameLoop.h"
#include "Hostside/Scene/Stage.h"
#include "Hostside/Window/Window.h"
#include "StandIns/Phone/OwnersAge.h"

#include <benchmark/benchmark.h>

#include <filesystem>

namespace Tarrowby {

namespace {

// The first opening of a popup over the title, with the reading of its files: from the request to the end of the second
// frame, in which it moves. Drawn at 1080 by 1920, it also makes its pictures; look at the processor's time then, since
// without a graphics card other threads paint the screen.
void OpeningAPopup(benchmark::State &state) {
    const std::filesystem::path data = std::filesystem::temp_directory_path() / "PopupBenchmarks";
    Folders::SetRoot(data);
    std::optional<Window> window;
    if (state.range(1))
        window.emplace(Window::Options{.size = {1080, 1920}, .isOffscreen = true});
    StandIns::OwnersAge::Share(StandIns::OwnersAge::Adult);
    Stage::Current().SetSceneOrder({"Start"});
    Stage::Current().LoadScene(0);
    PlayFrames(90);

    const auto config = state.range(0) == CanvasViewType::STORE ? std::make_shared<StorePopupConfig>()
                                                                : std::make_shared<Norvex::PopupConfig>();
    config->type = int32_t(state.range(0));
    for (auto _ : state) {
        Norvex::Services::Popup()->SetNextPopup(config);
        PlayFrames(2);
    }
    const Norvex::AbstractPopup *popup = Norvex::Services::Popup()->CurrentPopup();
    if (!popup || !popup->IsShowing())
        state.SkipWithError("The popup has not come");

    Stage::Current().Quit();
    window.reset();
    ResetProcessState();
    std::filesystem::remove_all(data);
}
// The last one is the shop of the kit's demo, a whole page.
BENCHMARK(OpeningAPopup)
    ->ArgNames({"id", "drawn"})
    ->ArgsProduct({{CanvasViewType::QUIT_GAME, CanvasViewType::HOW_TO_PLAY, CanvasViewType::STORE, 990008}, {0, 1}})
    ->Iterations(1)
    ->Unit(benchmark::kMillisecond);

}

}

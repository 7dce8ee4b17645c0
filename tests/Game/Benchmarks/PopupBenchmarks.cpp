#include "Game/Benchmarks/RunningGame.h"
#include "Game/Store/Screen/StorePopup.h"
#include "Game/UI/CanvasViewType.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Format.h"
#include "Foundation/ProcessState.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Drawing/Graphics.h"
#include "Hostside/Scene/Stage.h"
#include "Hostside/Window/Window.h"

#include <benchmark/benchmark.h>

#include <filesystem>

namespace Tarrowby {

namespace {

std::shared_ptr<Norvex::PopupConfig> MakeConfig(int32_t id) {
    std::shared_ptr<Norvex::PopupConfig> config;
    if (id == CanvasViewType::STORE)
        config = std::make_shared<StorePopupConfig>();
    else
        config = std::make_shared<Norvex::GenericPopupConfig>();
    config->type = id;
    return config;
}

// Waits for the threads that paint the screen if there is no graphics card.
void WaitUntilPainted() {
    if (Graphics *graphics = Graphics::Current())
        graphics->Read(graphics->ScreenTarget(), {0, 0, 1, 1});
}

// Measures the first two frames of a popup over the title screen, until it is moving. They include reading its files
// and, in runs that draw, making its pictures.
void OpeningAPopup(benchmark::State &state) {
    const std::filesystem::path data = std::filesystem::temp_directory_path() / "PopupBenchmarks";
    Folders::SetRoot(data);
    std::optional<Window> window;
    if (state.range(1))
        window.emplace(Window::Options{.size = {1080, 1920}, .isOffscreen = true});
    // Plays 300 frames, in which the pictures for the map are loaded, too.
    StartGame(300);

    const std::shared_ptr<Norvex::PopupConfig> config = MakeConfig(int32_t(state.range(0)));
    WaitUntilPainted();
    for (auto _ : state) {
        Norvex::Services::Popup()->SetNextPopup(config);
        PlayFrames(2);
        WaitUntilPainted();
    }
    const auto shown = Norvex::Services::Popup()->CurrentPopupConfig();
    if (shown != config || !Norvex::Services::Popup()->CurrentPopup()->IsShowing())
        state.SkipWithError(Format("The popup has not come, but {0}", shown ? shown->type : 0).c_str());

    Stage::Current().Quit();
    window.reset();
    ResetProcessState();
    std::filesystem::remove_all(data);
}
// 990008 is the shop in the kit's demo, which fills the screen.
BENCHMARK(OpeningAPopup)
    ->ArgNames({"id", "drawn"})
    ->ArgsProduct({{CanvasViewType::QUIT_GAME, CanvasViewType::HOW_TO_PLAY, CanvasViewType::STORE, 990008}, {0, 1}})
    ->Iterations(1)
    ->Unit(benchmark::kMillisecond);

}

}

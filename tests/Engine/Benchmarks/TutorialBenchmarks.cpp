/*
 * Measures repainting the tutorial's shade with one cutout on a screen of 1080 by 1920. The
 * overlay is put together in code instead of loaded: its fields are set while its object is
 * inactive, then the object is activated and an event shows the overlay. From then on Paint is
 * called directly, without any frames.
 */
#include "../../Foundation/SetField.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Tutorials/TutorialOverlay.h"
#include "Hostside/Window/Screen.h"

#include <benchmark/benchmark.h>

namespace Norvex {

namespace {

// Measures painting only, without the upload to the graphics card.
void RepaintTutorialOverlay(benchmark::State &state) {
    struct BoardHole final : ITutorialCutout, Target {
        void Apply(std::span<Color32> pixels, int32_t width, int32_t height, Color32 color) override {
            FillPixels(pixels, width, height, {40, 330, 1000, 1000}, color);
        }
        bool AllowInput(const Vector2 &) const override { return false; }
        Rect GetBoundingBox() override { return {}; }
    } hole;
    Services::Container().BindInstance(std::make_shared<EventService>());
    Services::Container().BindInstance(std::make_shared<AsyncService>());
    Screen::SetSize({1080, 1920});
    SceneObject &shade = *SceneObject::New("Shade");
    // Inactive until the fields are set, so that the overlay doesn't wake up without its canvas,
    // image and raycaster.
    shade.SetActive(false);
    const auto overlay = shade.AddComponent<TutorialOverlay>();
    SetField(overlay, "canvas", ToValue(shade.AddComponent<Canvas>()));
    SetField(overlay, "backgroundImage", ToValue(shade.AddComponent<RawImage>()));
    SetField(overlay, "raycaster", ToValue(shade.AddComponent<TutorialGraphicRaycaster>()));
    shade.SetActive(true);
    ShowTutorialOverlay show;
    // Just a pointer to the local hole, which therefore has to outlive the overlay; the object is
    // destroyed before the function returns.
    show.cutouts = {&hole};
    Services::Event()->Dispatch(show);
    for (auto _ : state)
        overlay->Paint();
    DestroyImmediate(&shade);
}
BENCHMARK(RepaintTutorialOverlay)->Unit(benchmark::kMillisecond);

}

}

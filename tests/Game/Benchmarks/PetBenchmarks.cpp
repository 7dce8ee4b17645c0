#include "Foundation/ProcessState.h"
#include "Hostside/Drawing/Camera.h"
#include "Hostside/Drawing/Graphics.h"
#include "Hostside/Frames/FrameLoop.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/Transform.h"
#include "Hostside/Window/Window.h"

#include <benchmark/benchmark.h>

namespace Tarrowby {

// Paints a pet as a popup shows it. The limit is 1 ms plus the time for filling the pixels, which is long without a
// graphics card.
static void DrawingAPet(benchmark::State &state) {
    {
        const Window window({.size = {512, 512}, .isOffscreen = true});
        Instantiate(ContentLoader::Current().Load<SceneObject>("pets/fox/View"));
        Camera &camera = *SceneObject::New("Camera")->AddComponent<Camera>();
        camera.GetTransform()->SetPosition({0, 1.14f, -10});
        camera.SetOrthographicSize(1.25f);
        const Owned<RenderTexture> picture = RenderTexture::Create(512, 512);
        camera.SetTargetTexture(picture.get());
        for (int frame = 0; frame < 60; ++frame)
            FrameLoop::Current().Step(TimeSpan::FromTicks(166'667));

        Graphics &graphics = *Graphics::Current();
        for (auto _ : state) {
            camera.Render();
            graphics.Read(graphics.TargetOf(picture.get()), {0, 0, 1, 1});
        }
    }
    ResetProcessState();
}
BENCHMARK(DrawingAPet)->Unit(benchmark::kMicrosecond);

}

/*
 * Measures how the painter collects 500 sprites for one camera into a batch, without running the
 * frame loop. It removes its own objects at the end.
 */
#include "Hostside/Drawing/Camera.h"
#include "Hostside/Drawing/Painter.h"
#include "Hostside/Drawing/SpriteRenderer.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Scene/Transform.h"

#include <benchmark/benchmark.h>

#include <vector>

// What 500 sprites cost the processor in a frame: finding, ordering and joining them. The argument is how many of them
// move.
static void DrawSprites(benchmark::State &state) {
    Camera *camera = SceneObject::New("Camera")->AddComponent<Camera>();
    camera->GetTransform()->SetPosition({0, 0, -10});
    const Owned<Texture2D> texture = Texture2D::Create(8, 8);
    const Owned<Sprite> sprite = Sprite::Create(texture.get(), {0, 0, 8, 8});
    std::vector<SpriteRenderer *> renderers;
    for (int i = 0; i < 500; ++i) {
        renderers.push_back(SceneObject::New("Sprite")->AddComponent<SpriteRenderer>());
        renderers.back()->SetSprite(sprite.get());
        renderers.back()->SetSortingOrder(i % 5);
        // Positions repeat after 100 sprites, so five share each place. Numbers 3 and 103 have the
        // same place and order 3, but the depths 3 and 5.
        renderers.back()->GetTransform()->SetPosition({float(i % 10) - 5, float(i / 10 % 10) - 5, float(i % 7)});
    }
    Batch batch;
    for (auto _ : state) {
        // The step is tiny, so a sprite counts as moved while the picture stays nearly the same.
        for (int i = 0; i < state.range(0); ++i)
            renderers[size_t(i)]->GetTransform()->Translate({0, 0, 0.0001f});
        batch.Begin(100);
        Painter::Current().Collect(camera, batch);
        benchmark::DoNotOptimize(batch.Vertices().data());
    }
    // The renderers are destroyed before the sprite and the texture that they show, which are
    // released when the function returns.
    DestroyImmediate(camera->Host());
    for (const SpriteRenderer *renderer : renderers)
        DestroyImmediate(renderer->Host());
}
BENCHMARK(DrawSprites)->Arg(0)->Arg(500);

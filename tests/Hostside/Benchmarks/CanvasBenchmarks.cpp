/*
 * Measures an interface of buttons in a grid: at rest, with changing texts, while its drawing is
 * collected, and while a button comes and goes. BuildScreen makes the same scene for all of them.
 * The benchmarks that don't end in RunFrames call ResetProcessState themselves, since the scene
 * would otherwise remain for the next benchmark.
 */
#include "Foundation/ProcessState.h"
#include "FrameTimer.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Canvas/LayoutGroup.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Drawing/Painter.h"
#include "Hostside/Frames/FrameLoop.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Text/Label.h"
#include "Hostside/Window/Input.h"

#include <string>
#include <vector>

namespace {

// Builds rows of buttons with a picture and a text, under a pointer. A busy screen has about 100 of them.
std::vector<Label *> BuildScreen(int labelCount) {
    SceneObject::New("Events")->AddComponent<EventSystem>();
    auto *canvas = SceneObject::New("Canvas")->AddComponent<Canvas>();
    canvas->AddComponent<CanvasScaler>();
    canvas->AddComponent<GraphicRaycaster>();
    auto *grid = SceneObject::New("Grid", canvas->GetTransform())->AddComponent<GridLayoutGroup>();
    grid->GetRectTransform()->Stretch();
    std::vector<Label *> labels;
    for (int i = 0; i < labelCount; ++i) {
        auto *image = SceneObject::New("Button", grid->GetTransform())->AddComponent<Image>();
        image->AddComponent<Button>();
        auto *label = SceneObject::New("Text", image->GetTransform())->AddComponent<Label>();
        label->GetRectTransform()->Stretch();
        label->SetText("Level " + std::to_string(i));
        // The text covers its whole button. Leaving it out of the raycasts lets the pointer meet
        // the picture that the button belongs to.
        label->SetRaycastTarget(false);
        labels.push_back(label);
    }
    Input::PostPointer({50, 1900});
    return labels;
}

void RestingScreen(benchmark::State &state) {
    BuildScreen(int(state.range(0)));
    RunFrames(state);
}
BENCHMARK(RestingScreen)->Arg(100)->Unit(benchmark::kMicrosecond);

// Counters that show another number in every frame.
void CountingLabels(benchmark::State &state) {
    const std::vector<Label *> labels = BuildScreen(100);
    int number = 0;
    for (auto _ : state) {
        // The number keeps growing over all frames, so no label is ever given the text that it
        // already shows.
        for (int i = 0; i < state.range(0); ++i)
            labels[size_t(i)]->SetText(std::to_string(++number));
        FrameLoop::Current().Step(benchmarkFrame);
    }
    ResetProcessState();
}
BENCHMARK(CountingLabels)->Arg(1)->Arg(10)->Unit(benchmark::kMicrosecond);

// Measures the processor's work for drawing the screen. There is no window, so the glyphs of the texts are left out.
void CollectingScreen(benchmark::State &state) {
    BuildScreen(100);
    // One frame runs first so that the loop measures collecting and not the first layout.
    FrameLoop::Current().Step(benchmarkFrame);
    Batch batch;
    for (auto _ : state) {
        batch.Begin(1);
        Painter::Current().Collect(nullptr, batch);
    }
    ResetProcessState();
}
BENCHMARK(CollectingScreen)->Unit(benchmark::kMicrosecond);

void AddingAButton(benchmark::State &state) {
    BuildScreen(100);
    Transform *canvas = SceneObject::Find("Canvas")->GetTransform();
    const SceneObject *button = SceneObject::Find("Button");
    for (auto _ : state) {
        // The copy goes directly under the canvas and not into the grid, so the grid's children
        // stay the same.
        SceneObject *opened = Instantiate(button, canvas);
        FrameLoop::Current().Step(benchmarkFrame);
        // Each iteration covers two frames, one with the new button and one after its removal, and
        // the number of objects doesn't grow.
        Destroy(opened);
        FrameLoop::Current().Step(benchmarkFrame);
    }
    ResetProcessState();
}
BENCHMARK(AddingAButton)->Unit(benchmark::kMicrosecond);

}

/*
 * Measures the processor time for opening an asset's inspector and for drawing it while it
 * scrolls. Both benchmarks build a Desk, which sets the folder root and the shared configuration
 * and makes a canvas, and let it open the inspector under that canvas. They then time their own
 * section with WorkedTime and hand the result to the benchmark library as manual time. The Desk
 * must outlive the inspector, because its destructor resets the process state.
 */
#include "Foundation/ProcessState.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Frames/FrameLoop.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/Template.h"
#include "Hostside/Window/Window.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Inspectors/PlainInspector.h"

#include <benchmark/benchmark.h>

#include <ctime>

namespace LevelEditor {

namespace {

// Counts just the calling thread's processor time, so waiting and work on other threads don't
// show. Seconds and nanoseconds are joined: 2 s and 500,000,000 ns give 2.5.
double WorkedTime() {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}
void Frame() { FrameLoop::Current().Step(TimeSpan::FromMilliseconds(16)); }

struct Desk {
    Desk() {
        Folders::SetRoot(std::filesystem::temp_directory_path() / "InspectorBenchmarks");
        config = ContentLoader::Current().Load<PexlarConfig>("pexlar/Config");
        PexlarConfig::SetInstance(config.Get());
        canvas = SceneObject::New("Canvas");
        canvas->AddComponent<Canvas>();
    }
    // The body runs before the members are destroyed, so the window, configuration and canvas
    // still exist during the reset.
    ~Desk() { ResetProcessState(); }

    PlainInspector *Open(DataAsset &asset) {
        const Ref<Template> model = ContentLoader::Current().Load<Template>("pexlar/inspectors/Plain");
        SceneObject *const object = Instantiate(model->Root(), canvas->GetTransform());
        static_cast<RectTransform *>(object->GetTransform())->Stretch();
        auto *const inspector = object->GetComponent<PlainInspector>();
        inspector->Initialize(&asset, config.Get());
        // Part of opening: the time that OpenAsset takes includes this first frame.
        Frame();
        return inspector;
    }

    // Declared first, so it exists before the canvas is made and is destroyed after it.
    Window window{{.size = {1920, 1080}, .isOffscreen = true}};
    Ref<PexlarConfig> config;
    Ref<SceneObject> canvas;
};

// From the click to the frame that shows it. No asset should take longer than 150 ms.
void OpenAsset(benchmark::State &state, const char *identifier) {
    Desk desk;
    const Ref<DataAsset> asset = ContentLoader::Current().Load(identifier);
    for (auto _ : state) {
        const double start = WorkedTime();
        PlainInspector *const inspector = desk.Open(*asset);
        // The time is taken before the inspector is destroyed, which keeps the cleanup and its
        // frame out of the result.
        state.SetIterationTime(WorkedTime() - start);
        DestroyImmediate(inspector->Host());
        Frame();
    }
}
BENCHMARK_CAPTURE(OpenAsset, level, "levels/057")->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(10);
BENCHMARK_CAPTURE(OpenAsset, largest, "events/biscuit-climb/Main")
    ->Unit(benchmark::kMillisecond)
    ->UseManualTime()
    ->Iterations(10);

// Draws frames that each show other rows of the inspector, with all fields unfolded. No frame should take longer than 4
// ms.
void ScrollFields(benchmark::State &state) {
    Desk desk;
    PlainInspector *const inspector = desk.Open(*ContentLoader::Current().Load("events/biscuit-climb/Main"));
    inspector->OnSearch("e");
    Frame();
    ListViewGenericData &list = *inspector->FieldList();
    double longest = 0;
    for (auto _ : state) {
        // Moves before the clock starts, and goes back to the top once the end is reached, so that
        // all 200 iterations have rows to scroll.
        list.SetScrollPosition(list.IsAtEnd() ? 0 : list.ScrollPosition() + float(state.range(0)));
        const double start = WorkedTime();
        Frame();
        const double time = WorkedTime() - start;
        longest = std::max(longest, time);
        state.SetIterationTime(time);
    }
    state.counters["longestMs"] = longest * 1e3;
    state.counters["rows"] = list.ItemsCount();
}
BENCHMARK(ScrollFields)->Arg(72)->Arg(1000)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(200);

}

}

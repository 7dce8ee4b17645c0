/*
 * Measures the frames of two desktop lists: a table that is scrolled and a tree whose folder is
 * expanded. ShownList puts a list from a template into an offscreen window, and the benchmarks
 * fill it with rows. Times are taken by hand as CPU time of the main thread, so the benchmarks are
 * registered with UseManualTime and must call SetIterationTime in each iteration.
 */
#include "Engine/UI/Desktop/PexlarDataTable.h"
#include "Engine/UI/Desktop/TreeView.h"
#include "Foundation/ProcessState.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Frames/FrameLoop.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/Template.h"
#include "Hostside/Window/Window.h"

#include <benchmark/benchmark.h>

#include <ctime>

namespace Norvex {

namespace {

// The CPU time of this thread in milliseconds, without other programs and the GPU.
double WorkedTime() {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    // Seconds and nanoseconds both become milliseconds: 2 s and 500,000,000 ns give 2000 + 500 =
    // 2500.
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

// A list that fills a screen of its own.
template <typename List>
struct ShownList {
    explicit ShownList(const char *path) : window({.size = {1920, 1080}, .isOffscreen = true}) {
        SceneObject *canvas = SceneObject::New("Canvas");
        canvas->AddComponent<Canvas>();
        SceneObject *object =
            Instantiate(ContentLoader::Current().Load<Template>(path)->Root(), canvas->GetTransform());
        static_cast<RectTransform *>(object->GetTransform())->Stretch();
        // The scene object owns the list, so the pointer is good until the destructor resets the
        // process state.
        list = object->GetComponent<List>();
    }
    // The body of a destructor runs before the members are destroyed, so the scene is torn down
    // while the window still exists.
    ~ShownList() { ResetProcessState(); }

    // Measures frames that each show different rows. None should take longer than 4 ms.
    void Scroll(benchmark::State &state, float distance) {
        const TimeSpan frame = TimeSpan::FromMilliseconds(16);
        // Untimed frames, so that the first layout of the list doesn't count as scrolling.
        for (int i = 0; i < 3; ++i)
            FrameLoop::Current().Step(frame);
        double longest = 0;
        for (auto _ : state) {
            // Setting the position isn't timed, only the frame that follows. Past 230,000 the list
            // goes back to the top, so it doesn't run into its end, where frames would show the
            // same rows.
            list->SetScrollPosition(list->ScrollPosition() > 230'000 ? 0 : list->ScrollPosition() + distance);
            const double start = WorkedTime();
            FrameLoop::Current().Step(frame);
            const double time = WorkedTime() - start;
            longest = std::max(longest, time);
            // The library expects seconds, the time is in milliseconds.
            state.SetIterationTime(time / 1e3);
        }
        // The library reports an average, in which a single slow frame would go unnoticed.
        state.counters["longestMs"] = longest;
    }

    Window window;
    List *list;
};

// Scrolls a table of 10,000 rows and six columns, by the mouse wheel and by whole pages.
void ScrollTable(benchmark::State &state) {
    ShownList<PexlarDataTable> shown("ui/desktop/lists/Table");
    const std::vector<int> widths(6, 300);
    shown.list->SetHeaderLabels({"Level", "Games", "Wins", "Rate", "Goal", "Notes"}, &widths);
    std::vector<PexlarDataTableRow> rows;
    for (int i = 0; i < 10'000; ++i) {
        rows.push_back(std::make_shared<PexlarDataTableItem>());
        // Each cell gets a text of its own: row 2, column 3 shows "cell 15".
        for (int column = 0; column < 6; ++column)
            rows.back()->fields.push_back(
                std::make_shared<GenericDataField<std::string>>("cell " + std::to_string(i * 6 + column)));
    }
    shown.list->DataSource()->Replace(std::move(rows));
    shown.Scroll(state, float(state.range(0)));
}
// The argument is the distance per frame: 72 for the wheel, 1000 for a page.
BENCHMARK(ScrollTable)->Arg(72)->Arg(1000)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(200);

// Measures expanding a folder of 1,000 assets, from the click to the frame that shows them.
void ExpandFolder(benchmark::State &state) {
    ShownList<TreeView> shown("ui/desktop/lists/Tree");
    shown.list->ItemDataBinding.Add([](TreeItemDataBindingArgs &args) { args.row.SetText("asset"); });
    const auto folder = std::make_shared<Target>();
    shown.list->SetItems(std::vector<TreeItem>{folder});
    // The children are added before the loop, so their creation isn't part of the measured time.
    for (int i = 0; i < 1'000; ++i)
        shown.list->AddChild(folder, std::make_shared<Target>());
    for (auto _ : state) {
        const double start = WorkedTime();
        shown.list->Expand(folder);
        FrameLoop::Current().Step(TimeSpan::FromMilliseconds(16));
        state.SetIterationTime((WorkedTime() - start) / 1e3);
        // Collapsing is left out of the time, but needs its own frame so that the next iteration
        // starts from a closed folder again.
        shown.list->Collapse(folder);
        FrameLoop::Current().Step(TimeSpan::FromMilliseconds(16));
    }
}
BENCHMARK(ExpandFolder)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(50);

}

}

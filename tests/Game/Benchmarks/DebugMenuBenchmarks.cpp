/*
 * Opens the debug menu in a running game and times the way through all pages that its buttons lead
 * to. PageTimes walks the tree of pages by clicking, depth first, and goes back after each page.
 * The walk is done twice without closing the menu, so that the first visit to a page can be
 * compared with a later one. The opening is timed twice as well.
 */
#include "Game/Benchmarks/RunningGame.h"
#include "Game/Debug/DebugMenuRoot.h"
#include "Game/Debug/IDebugService.h"

#include "Engine/Services/Logging/ILogContextHandler.h"
#include "Foundation/Format.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Window/Window.h"

#include <benchmark/benchmark.h>

namespace Tarrowby {

namespace {

using Norvex::ServiceRef;

// The main thread's time for the action and the frame that shows its result.
double MillisecondsUntilSeen(const Action &action) {
    const double before = ThreadMilliseconds();
    action();
    PlayFrames(1);
    return ThreadMilliseconds() - before;
}

struct PageTimes {
    double longest = 0;
    int pages = 0;

    void VisitAllBelow(DebugMenuRoot &menu, const std::string &path) {
        // Collects names, not buttons, because the clicks below change the shown page. Each button
        // is looked up again by its name once the walk is back on this page.
        std::vector<std::string> names;
        for (const Transform *child : menu.ShownPage()->GetTransform()->Children())
            if (child->GetComponent<Button>())
                names.push_back(child->Name());
        for (const std::string &name : names) {
            Button *button = menu.ShownPage()->GetTransform()->Find(name)->GetComponent<Button>();
            const double time = MillisecondsUntilSeen([button] { button->Click(); });
            if (time > 16)
                std::printf("%s/%s takes %.1f ms\n", path.c_str(), name.c_str(), time);
            longest = std::max(longest, time);
            ++pages;
            // These frames, like those after going back, are played outside the measurement.
            PlayFrames(2);
            // The clicked page is now the shown one. A page without buttons ends the recursion.
            VisitAllBelow(menu, path + "/" + name);
            // Undoes the click above, so the next name is searched on the page it came from.
            menu.OnBackClicked();
            PlayFrames(2);
        }
    }
};

// The first opening has to find all tools, and should take less than 100 ms. Each page should take less than 16 ms.
// Drawn at 1920 by 1080.
void TheDebugMenu(benchmark::State &state) {
    Window window({.size = {1920, 1080}, .isOffscreen = true});
    const RunningGame running(300);
    const ServiceRef<IDebugService> gate;
    gate->SetEnabled(true);
    gate->LoadMainDebugCanvas();
    PlayFrames(30);
    DebugMenuRoot &menu = *DebugMenuRoot::Instance();
    for (auto _ : state) {
        state.counters["first opening"] = MillisecondsUntilSeen([&] { menu.Open(); });
        for (const char *round : {"first visit", "later visit"}) {
            // Fresh times for each round keep the longest of the first visit out of the later one.
            PageTimes times;
            times.VisitAllBelow(menu, round);
            state.counters[Format("longest {0}", round)] = times.longest;
            state.counters["pages"] = times.pages;
        }
        menu.Close();
        state.counters["next opening"] = MillisecondsUntilSeen([&] { menu.Open(); });
        menu.Close();
    }
}
BENCHMARK(TheDebugMenu)->Iterations(1)->Unit(benchmark::kMillisecond);

}

}

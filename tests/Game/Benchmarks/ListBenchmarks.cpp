/*
 * Scrolls a pooled list by a fixed distance in each frame, and reports the time and the
 * allocations of a frame. The kit's ranking row gets a NumberedRow component and serves as the
 * template for the list's rows. A first stretch of scrolling runs before the count starts. The
 * loop then repeats the same step.
 */
#include "Game/UI/Lists/ScrollViewControllerV2.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/ProcessState.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Frames/FrameLoop.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/Template.h"
#include "Hostside/Text/Label.h"

#include <benchmark/benchmark.h>

// There is one count for each thread, so the benchmark sees only the allocations of its own.
extern thread_local int64_t allocations;

namespace Tarrowby {

namespace {

// Writes its index into all its labels.
struct NumberedRow : ScrollObjectV2 {
    Vector2 GetSize() const override { return {0, 148}; }
    void OnCreated() override {
        ScrollObjectV2::OnCreated();
        // Looks for the labels once, so that filling the row again while scrolling needs no
        // search.
        labels = GetComponentsInChildren<Label>();
    }
    void SetupWithData(const ListItem &item, int index, bool asDummy) override {
        ScrollObjectV2::SetupWithData(item, index, asDummy);
        // Indices from 0 to 9,999 become 10000 to 19999. All texts have five digits, so each row
        // has about the same work.
        for (Label *label : labels)
            label->SetText(ToText(10'000 + index));
    }
    static void Describe(TypeDescription<NumberedRow> type) { type.Base<ScrollObjectV2>(); }

    std::vector<Label *> labels;
};
DESCRIBED_TYPE(NumberedRow, "Tests.NumberedRow")

// Measures the scrolling of the kit's list with 10,000 ranking rows, without drawing. In most frames, a new row
// appears.
void ScrollingList(benchmark::State &state) {
    Norvex::Services::Container().BindInstance(std::make_shared<Norvex::EventService>());
    const auto kit = [](std::string_view piece) { return ContentLoader::Current().Load<Template>(piece)->Root(); };
    SceneObject *row = Instantiate(kit("ui/kit/rows/Ranking"));
    row->SetActive(false);
    const SceneObject *list =
        Instantiate(kit("ui/kit/lists/Pooled"), SceneObject::New("Canvas")->AddComponent<Canvas>()->GetTransform());
    list->GetComponent<RectTransform>()->SetSize({1000, 1700});
    constexpr ScrollObjectTypeEnum type = ScrollObjectTypeEnum::ProfileFriend;
    const auto container = list->GetComponentInChildren<PooledSingleAxisLayoutContainerV2>();
    // All entries share a single data object. The rows differ only by the index they are given.
    container->SetData({{type, row->AddComponent<NumberedRow>()}},
                       std::vector<ListItem>(10'000, std::make_shared<ScrollObjectData>(type)));

    float distance = 0;
    const auto scroll = [&] {
        // 120 of a row's height of 148 pass in a frame, so a new row is due in about four of five
        // frames. The distance wraps at 1,000,000, well before the end, as 10,000 rows are at
        // least 1,480,000 high.
        distance = Math::Repeat(distance + 120, 1'000'000);
        container->GetRectTransform()->SetAnchoredPosition({0, distance});
        // A tick is 100 ns, so this is a frame of a sixtieth of a second.
        FrameLoop::Current().Step(TimeSpan::FromTicks(166'667));
    };
    // Scrolls 36,000 units, past some 240 rows, so that what is created at the start isn't counted
    // below.
    for (int frame = 0; frame < 300; ++frame)
        scroll();
    const int64_t before = allocations;
    for (auto _ : state)
        scroll();
    state.counters["allocations"] =
        benchmark::Counter(double(allocations - before), benchmark::Counter::kAvgIterations);
    ResetProcessState();
}
BENCHMARK(ScrollingList)->Unit(benchmark::kMicrosecond);

}

}

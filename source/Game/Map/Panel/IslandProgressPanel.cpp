/*
 * Fills the map's island list and scrolls it to the island that the map shows. Level and episode
 * events, a change of size and the showing of the page all end in UpdateList, which does nothing
 * while the page is hidden. Otherwise it rebuilds the row data from the island dictionary, hands
 * it to the scroll controller and then scrolls. That order matters, because BeginWithRow measures
 * a row that must already exist. A separate component fits the width of its children to its own.
 */
#include "Game/Map/Panel/IslandProgressPanel.h"

#include "Game/Events/MapEvents.h"
#include "Game/Map/Panel/IslandProgressObject.h"
#include "Game/Map/Worlds/IIslandManager.h"
#include "Game/Map/Worlds/IslandManager.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"
#include "Game/UI/Scrolling/RowEdges.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Foundation/Describe.h"
#include "MatchGame/Levels/LevelEvents.h"

namespace Tarrowby {

using namespace Norvex;

void IslandProgressPanelCanvasView::OnCreated() {
    SocialPanelCanvasView::OnCreated();
    EventService &events = *Services::Event();
    // UpdateList checks IsShowing() itself, so these handlers can stay registered while the page
    // is hidden.
    events.AddEventHandler<MatchGame::LevelUnloadComplete>(this, &IslandProgressPanelCanvasView::UpdateList);
    events.AddEventHandler<MaxEpisodesChanged>(this, &IslandProgressPanelCanvasView::UpdateList);
    events.AddEventHandler<JumpToEpisode>(this, &IslandProgressPanelCanvasView::UpdateList);
}

// Updates the list one frame later, when the list has its new height.
void IslandProgressPanelCanvasView::OnRectSizeChanged() {
    if (IsShowing())
        Services::Async()->OnNextFrame(Delegate(this, &IslandProgressPanelCanvasView::UpdateList));
}

// Scrolls a list with rows of equal height to a row. If necessary, leaves some room below the last row.
static void BeginWithRow(const ScrollView &list, size_t count, size_t row) {
    // Needs at least one row: front() has nothing to return for an empty content, and count - 1
    // would wrap around for a count of 0. The caller checks this.
    RectTransform &rows = *list.Content();
    const auto &stack = *rows.GetComponent<VerticalLayoutGroup>();
    const float height = static_cast<const RectTransform *>(rows.Children().front())->Height();
    std::vector<float> edges;
    // The top edge of each row. With a height of 100 and a spacing of 10, the edges are 0, 110,
    // 220.
    for (size_t i = 0; i < count; ++i)
        edges.push_back(float(i) * (height + stack.Spacing()));
    const float end = stack.Length(RectTransform::Axis::Vertical).preferred;
    const float view = list.Viewport()->Height();
    const float above = ScrollToRow(std::min(row, count - 1), edges, end, view);
    // The content must reach a full view below the scroll offset. With an end of 320, a view of
    // 250 and an offset of 110, it grows to 360, which leaves 40 free below the last row.
    rows.SetSize(RectTransform::Axis::Vertical, std::max(end, above + view));
    rows.SetAnchoredPosition({rows.AnchoredPosition().x, above});
}

// A hidden list is updated when it is shown again.
void IslandProgressPanelCanvasView::UpdateList() {
    if (!IsShowing())
        return;
    const ServiceRef<IslandManager> islands;
    const IslandDictionary &dictionary = *islands->IslandDictionary();
    IslandDictionary::Headers headers = dictionary.GetIslandHeaders(WorldType::DEFAULT);
    // Descending by id. The row computed from the episode id below relies on this order.
    std::ranges::sort(headers, std::greater(), &IslandDictionary::IslandHeader::islandID);
    const IslandDictionary::IslandHeader *rainbowRun = dictionary.GetIslandHeader(WorldType::RAINBOW_RUN, 1);
    const bool hasRainbowRun = rainbowRun && ServiceRef<User>()->IsEOC();
    if (hasRainbowRun)
        headers.insert(headers.begin(), rainbowRun);

    headerDataList.clear();
    // Each row holds its own copy of the header, not a pointer into the dictionary.
    for (const IslandDictionary::IslandHeader *header : headers)
        headerDataList.push_back(std::make_shared<IslandProgressData>(*header));
    dynamicScrollController->Initialize();
    dynamicScrollController->SetData(0, headerDataList);
    // Scrolls to the row of the island that the map shows. The rainbow run has no episode, and is always row 0. If row
    // 1 is shown, a rainbow run above it stays in view.
    const bool isOnRainbowRun = CurrentWorld::Type() == WorldType::RAINBOW_RUN;
    // Assumes ids that run from 1 without gaps. With five islands, episode 2 is in row 5 - 2 = 3,
    // after islands 5, 4 and 3. A rainbow run adds one to the size and moves each island down by
    // one, so the formula still holds.
    const int shown = isOnRainbowRun ? 0 : int(headerDataList.size()) - islands->CurrentEpisodeId();
    dynamicScrollController->BuildContainers(0, shown);
    if (!headerDataList.empty()) {
        const size_t first = hasRainbowRun && shown == 1 ? 0 : size_t(shown);
        BeginWithRow(*dynamicScrollController->GetComponent<ScrollView>(), headerDataList.size(), first);
        dynamicScrollController->UpdateContent();
    }
}

void IslandProgressPanelCanvasView::ShowView() {
    // The base call comes first, since UpdateList returns at once while IsShowing() is false.
    SocialPanelCanvasView::ShowView();
    UpdateList();
}

void ProgressPanelContentChildSizer::Bind() {
    handlers.Add<ScreenResolutionChangeEvent>(this, &ProgressPanelContentChildSizer::SizeChildren);
    SizeChildren();
}

void ProgressPanelContentChildSizer::Unbind() { handlers.Remove(); }

// Runs on Bind and when the resolution changes, so a child added in between keeps its own width
// until the next run. A width of 600 with a padding of 20 gives children of 560. Direct children
// without a RectTransform are skipped.
void ProgressPanelContentChildSizer::SizeChildren() {
    const float width = GetComponent<RectTransform>()->Width() - 2 * float(horizontalPadding);
    for (Transform *child : GetTransform()->Children()) {
        if (const auto rect = dynamic_cast<RectTransform *>(child))
            rect->SetSize(RectTransform::Axis::Horizontal, width);
    }
}

void IslandProgressPanelCanvasView::Describe(TypeDescription<IslandProgressPanelCanvasView> type) {
    type.Base<SocialPanelCanvasView>().Fields<&IslandProgressPanelCanvasView::dynamicScrollController>();
}
void ProgressPanelContentChildSizer::Describe(TypeDescription<ProgressPanelContentChildSizer> type) {
    type.Base<AbstractBindableComponent>().Fields<&ProgressPanelContentChildSizer::horizontalPadding>();
}
DESCRIBED_TYPE(IslandProgressPanelCanvasView, "Tarrowby.IslandProgressPanelCanvasView")
DESCRIBED_TYPE(ProgressPanelContentChildSizer, "Tarrowby.ProgressPanelContentChildSizer")

}

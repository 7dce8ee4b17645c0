#pragma once

#include "Game/Map/Island/IslandDictionary.h"
#include "Game/Map/Panel/SocialPanel.h"

#include "Engine/Services/BusHandlers.h"
#include "Engine/UI/Lists/DynamicScrollController.h"

namespace Tarrowby {

// The page that lists the islands of the main map, the newest first. It opens at the one that the map shows.
class IslandProgressPanelCanvasView final : public SocialPanelCanvasView {
public:
    void UpdateList();
    void ShowView() override;

    static void Describe(TypeDescription<IslandProgressPanelCanvasView> type);

protected:
    void OnCreated() override;
    void OnRectSizeChanged() override;

private:
    Ref<Norvex::DynamicScrollController> dynamicScrollController;

    std::vector<Norvex::ScrollItem> headerDataList;
};

// Keeps its children as wide as its own object, less a padding on each side.
class ProgressPanelContentChildSizer final : public Norvex::AbstractBindableComponent {
public:
    void Bind() override;
    void Unbind() override;

    static void Describe(TypeDescription<ProgressPanelContentChildSizer> type);

private:
    void SizeChildren();

    int32_t horizontalPadding = 0;
    Norvex::BusHandlers handlers;
};

}

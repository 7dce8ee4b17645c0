/*
 * Switches a list between its states and hands its items to a pooled container. Show and Update
 * both go through SetItems and differ only in what the controller does afterwards. Each change of
 * state empties the container first, while a change of size is just noted in isResized until the
 * next late update.
 */
#include "Game/UI/Lists/ListView.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void ListView::OnCreated() {
    if (retryButton)
        retryButton->Clicked.Add(Delegate(this, &ListView::Retry));
}

void ListView::Show(std::vector<ListItem> items) {
    SetItems(std::move(items));
    controller->ResetScrollPos();
}

void ListView::Update(std::vector<ListItem> items) {
    SetItems(std::move(items));
    controller->RefreshItemContainers(true);
}

void ListView::SetItems(std::vector<ListItem> items) {
    ShowInstead(items.empty() ? "empty" : "filled");
    PooledSingleAxisLayoutContainerV2::TemplateMapping templates;
    // If two rows name the same type, the later one wins.
    for (const ScrollObjectTypeTemplate &row : rows)
        templates[row.ScrollObjectType] = row.ScrollObjectRef;
    container->SetData(templates, std::move(items));
}

// Emptying the container keeps old items from staying visible with the loading or failed look.
void ListView::ShowInstead(std::string look) {
    container->SetData({}, {});
    looks->Show(std::move(look));
}

void ListView::OnLateUpdate() {
    if (!std::exchange(isResized, false))
        return;
    container->CalculateSizes(0);
    container->ReApplySizes();
    controller->RefreshItemContainers(true);
}

void ScrollObjectTypeTemplate::Describe(TypeDescription<ScrollObjectTypeTemplate> type) {
    type.Field<&ScrollObjectTypeTemplate::ScrollObjectType>("itemType")
        .Field<&ScrollObjectTypeTemplate::ScrollObjectRef>("view");
}
void ListView::Describe(TypeDescription<ListView> type) {
    type.Base<RectComponent>()
        .Fields<&ListView::controller, &ListView::container, &ListView::rows, &ListView::looks,
                &ListView::retryButton>()
        .Methods<&ListView::ShowLoading, &ListView::ShowFailed>();
}
DESCRIBED_TYPE(ListView, "Tarrowby.ListView")

}

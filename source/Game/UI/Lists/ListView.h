#pragma once

#include "Game/UI/Lists/ScrollViewControllerV2.h"

#include "Engine/UI/Controls/Looks.h"
#include "Hostside/Canvas/Selectable.h"

namespace Tarrowby {

// Which view shows the items of a type.
struct ScrollObjectTypeTemplate {
    static void Describe(TypeDescription<ScrollObjectTypeTemplate> type);

    ScrollObjectTypeEnum ScrollObjectType = ScrollObjectTypeEnum::StoreBundle;
    Ref<ScrollObjectV2> ScrollObjectRef;
};

// A list for screens. It shows its items, or that there are none, that they are loading, or that loading has failed. It
// is laid out again when its size changes.
//
//     friends->ShowLoading();
//     friends->RetryClicked.Add(Delegate(this, &FriendsPanel::Load));
//     friends->Show(items);
class ListView final : public RectComponent {
public:
    Signal<ListView> RetryClicked;

    // Shows the items, scrolled to the first one.
    void Show(std::vector<ListItem> items);
    // Shows the items without changing the scroll position.
    void Update(std::vector<ListItem> items);
    void ShowLoading() { ShowInstead("loading"); }
    void ShowFailed() { ShowInstead("failed"); }

    PooledSingleAxisLayoutContainerV2 &Container() const { return *container; }
    ScrollViewControllerV2 &Controller() const { return *controller; }

    static void Describe(TypeDescription<ListView> type);

protected:
    void OnCreated() override;
    void OnRectSizeChanged() override { isResized = true; }

private:
    void OnLateUpdate() override;
    void SetItems(std::vector<ListItem> items);
    void ShowInstead(std::string look);
    void Retry() { RetryClicked.Raise(); }

    Ref<ScrollViewControllerV2> controller;
    Ref<PooledSingleAxisLayoutContainerV2> container;
    std::vector<ScrollObjectTypeTemplate> rows;
    // Has a look for each state of the list: "filled", "empty", "loading" and "failed".
    Ref<Norvex::Looks> looks;
    Ref<Button> retryButton;

    bool isResized = false;
};

}

/*
 * Shows a row of items through a pool of containers, which are reused as the row scrolls. A bound
 * scroller reports a value to OnScrolled(); from it follow the previewed index, then the window of
 * visible items, then the containers' places. currentBindings carries the indices shown from one
 * refresh to the next, so that FindWindow() can tell which items still need a container. Changes
 * to the items are announced through SetItemCount().
 */
#include "Game/UI/Carousel/Carousel.h"

#include "Game/UI/Carousel/CarouselScrollers.h"

#include "Foundation/Describe.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

void Carousel::OnStart() {
    for (const Ref<CarouselScrollerBase> &scroller : scrollProviders)
        BindScroller(*scroller);
    for (int i = 0; addsChildren && i < nodeAttachmentPoint->ChildCount(); ++i)
        if (const auto container = nodeAttachmentPoint->Child(i)->GetComponent<CarouselItemContainer>())
            AddItem(*container->Host(), true);
    if (itemCount == 0)
        return;
    // Announces the count again, since the screen may have filled the carousel before the scrollers were bound.
    SetItemCount(itemCount);
    SetFocusedItemIndex(0);
}

// --- Items ---

void Carousel::AddItem(SceneObject &item, bool refresh) {
    // An item that is a container itself joins the pool; other objects are put into an empty
    // container, which is made if there is none.
    if (const auto container = item.GetComponent<CarouselItemContainer>())
        itemContainers.push_back(container);
    else
        GetEmptyContainer().SetContent(&item);
    SetItemCount(itemCount + 1);
    if (!refresh)
        return;
    if (itemCount == 1)
        RefreshViewedItemIndices();
    RefreshItemAnimations();
}

CarouselItemContainer &Carousel::GetEmptyContainer() {
    for (const Ref<CarouselItemContainer> &container : itemContainers)
        if (!container->Content())
            return *container;
    return *itemContainers.emplace_back(CreateContainer());
}

void Carousel::RemoveItem(SceneObject &item) {
    if (const auto container = item.GetComponent<CarouselItemContainer>()) {
        // The index is given up in both places, so FindWindow() and ContainerShowing() no longer
        // count it as shown.
        std::erase(currentBindings, container->DataIndex());
        container->SetDataIndex(-1);
        std::erase(itemContainers, container);
        return SetItemCount(itemCount - 1);
    }
    const auto holder = std::ranges::find(itemContainers, &item, [](const auto &each) { return each->Content(); });
    if (holder == itemContainers.end())
        return Console::Error("Could not remove item " + item.Name());
    (*holder)->SetContent(nullptr);
    SetItemCount(itemCount - 1);
    // If the last of three items was in the middle, position 2 is now clamped to index 1. With no
    // items left, both indices become -1.
    RefreshViewedItemIndices();
}

CarouselItemContainer *Carousel::CreateContainer() const {
    CarouselItemContainer *container = Instantiate(&*itemContainerTemplate, nodeAttachmentPoint.Get());
    container->GetTransform()->SetLocalPosition({});
    return container;
}

void Carousel::DestroyContainer() const { throw NotImplementedError("A carousel does not destroy its containers"); }

CarouselItemContainer *Carousel::GetContainerAt(int index) const {
    return index >= 0 && index < std::ssize(itemContainers) ? itemContainers[size_t(index)].Get() : nullptr;
}

const CarouselItemContainer *Carousel::ContainerShowing(int index) const {
    for (const Ref<CarouselItemContainer> &container : itemContainers)
        if (index != -1 && container && container->DataIndex() == index)
            return container.Get();
    return nullptr;
}

void Carousel::SetItemCount(int count) {
    itemCount = count;
    ItemCountChanged.Raise(count);
}

// --- The visible items ---

void Carousel::Refresh() {
    // With no bindings, FindWindow() lists all indices as unbound, so containers get their index
    // again even if it is the same.
    currentBindings.clear();
    RefreshViewedItemIndices();
    RefreshItemAnimations();
}

void Carousel::RefreshViewedItemIndices() {
    RefreshPreviewedItemIndex();
    SetFocusedItemIndex(previewedItemIndex);
}

void Carousel::RefreshPreviewedItemIndex() {
    const bool isNone = itemCount <= 0 || scrollValue < 0;
    SetPreviewedItemIndex(isNone ? -1 : std::clamp(Math::RoundToInt(Position()), 0, itemCount - 1));
}

void Carousel::SetScrollValue(float value) {
    scrollValue = value;
    ScrollValueChanged.Raise(value);
    // Scrolling moves only the preview; the focused index stays until SetFocusedItemIndex() is
    // called.
    RefreshPreviewedItemIndex();
    RefreshItemAnimations();
}

void Carousel::SetPreviewedItemIndex(int index) {
    previewedItemIndex = index;
    PreviewedItemIndexChanged.Raise(index);
    if (const CarouselItemContainer *container = ContainerShowing(index))
        ItemPreviewed.Raise(index, container->Content());
}

void Carousel::SetFocusedItemIndex(int index) {
    focusedItemIndex = index;
    FocusedItemIndexChanged.Raise(index);
    if (const CarouselItemContainer *container = ContainerShowing(index))
        ItemFocused.Raise(index, container->Content());
}

// Finds the items that should have containers: as many as there are containers, around the middle. After the last item
// comes the first.
void Carousel::FindWindow() {
    boundIds.clear();
    unboundIds.clear();
    if (itemCount <= 0)
        return;
    const int containers = int(itemContainers.size());
    // With 5 containers, 8 items and a position of 6.2, first is 6 - 2 = 4 and the window is 4, 5,
    // 6, 7, 0. The clamp keeps the window from starting before item 0.
    const int first = std::clamp(Math::RoundToInt(Position()) - containers / 2, 0, itemCount - 1);
    for (int i = 0; i < std::min(containers, itemCount); ++i) {
        const int index = (first + i) % itemCount;
        (std::ranges::count(currentBindings, index) > 0 ? boundIds : unboundIds).push_back(index);
    }
}

void Carousel::RefreshItemAnimations() {
    std::erase(itemContainers, nullptr);
    FindWindow();
    currentBindings.clear();
    // Erasing from boundIds claims the index, so two containers can't keep the same item. With
    // five containers and eight items, moving from position 2 to 3 gives item 5 to the container
    // of item 0, and the other four keep theirs.
    for (const Ref<CarouselItemContainer> &container : itemContainers) {
        // A hidden container may still have the index of an item that another container shows by now.
        const bool keepsItem = container->Host()->IsActiveSelf() && std::erase(boundIds, container->DataIndex()) > 0;
        if (!keepsItem) {
            container->Host()->SetActive(!unboundIds.empty());
            if (unboundIds.empty())
                continue;
            container->SetDataIndex(unboundIds.back());
            unboundIds.pop_back();
        }
        currentBindings.push_back(container->DataIndex());
        Place(*container);
    }
}

void Carousel::Place(CarouselItemContainer &container) const {
    // x is the distance from the middle: item 3 at position 2.5 with an item width of 100 is at
    // 50.
    const float x = ItemWidth() * (float(container.DataIndex()) - Position());
    if (itemMotionAnimation) {
        const Rect &area = AnimationRect().Rect();
        // Scales x by the distance from the left edge to the pivot: for a width of 600, a pivot of
        // 0.5 and edges at -300 and 300, x = 150 gives 0.5. A width or pivot of zero gives 0
        // instead of a division by zero.
        const float toPivot = area.width * AnimationRect().Pivot().x;
        container.Pose(*itemMotionAnimation, toPivot > 0 ? std::clamp(x, area.XMin(), area.XMax()) / toPivot : 0);
    }
    Transform &transform = *container.GetTransform();
    // y is read after Pose(), so a height set by the motion is kept, while x and z are replaced.
    transform.SetLocalPosition({x, transform.LocalPosition().y, 0});
}

// --- Scrollers ---

void Carousel::AddScrollProvider(CarouselScrollerBase &scroller) {
    BindScroller(scroller);
    scrollProviders.push_back(&scroller);
}

void Carousel::RemoveScrollProvider(CarouselScrollerBase &scroller) {
    std::erase(scrollProviders, &scroller);
    scroller.ScrollValueChanged.Remove(Delegate(this, &Carousel::OnScrolled));
    scroller.Stopped.Remove(Delegate(this, &Carousel::OnScrollerStopped));
    scroller.SetCarousel(nullptr);
}

void Carousel::BindScroller(CarouselScrollerBase &scroller) {
    // A scroller added before OnStart() is in scrollProviders too; binding it a second time would
    // handle each value twice.
    if (scroller.Carousel() == this)
        return;
    scroller.ScrollValueChanged.Add(Delegate(this, &Carousel::OnScrolled));
    scroller.Stopped.Add(Delegate(this, &Carousel::OnScrollerStopped));
    scroller.SetCarousel(this);
}

void Carousel::TakeOver(CarouselScrollerBase &scroller) { mover = &scroller; }
bool Carousel::IsMovedBy(const CarouselScrollerBase &scroller) const { return mover.Get() == &scroller; }

void Carousel::OnScrolled(float value, CarouselScrollerBase &sender) {
    // Stored first, so that handlers of ScrollValueChanged find the direction that belongs to the
    // new value.
    scrollDirection = sender.ScrollDirection();
    SetScrollValue(value);
}

void Carousel::Describe(TypeDescription<Carousel> type) {
    type.Base<AbstractBindableComponent>()
        .Fields<&Carousel::nodeAttachmentPoint, &Carousel::animationRect, &Carousel::itemSpacing,
                &Carousel::itemContainerTemplate, &Carousel::itemMotionAnimation, &Carousel::scrollProviders,
                &Carousel::addsChildren>();
}
DESCRIBED_TYPE(Carousel, "Tarrowby.Carousel")

}

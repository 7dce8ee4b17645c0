#pragma once

#include "Game/UI/Carousel/CarouselItemContainer.h"

#include "Hostside/Canvas/RectTransform.h"

namespace Tarrowby {

class CarouselScrollerBase;

// A row of pages that scrollers move, by a value from 0 at the first page to 1 at the last. The previewed page is the
// one nearest to the middle, and the focused page the one on which the motion has settled; -1 is none.
//
// A carousel may have more items than containers: then the containers show the items around the middle. For that, add
// the containers without a refresh, set the count of items, and refresh.
class Carousel final : public Norvex::AbstractBindableComponent {
public:
    Signal<Carousel, float> ScrollValueChanged;
    Signal<Carousel, int> ItemCountChanged;
    // Raised whenever the indices are set, also to the same value.
    Signal<Carousel, int> PreviewedItemIndexChanged;
    Signal<Carousel, int> FocusedItemIndexChanged;
    // Raised with the item's index and the content of the container that shows the item, if there is one.
    Signal<Carousel, int, SceneObject *> ItemPreviewed;
    Signal<Carousel, int, SceneObject *> ItemFocused;

    // Not used by the carousel itself; kept for its owner.
    int TotalItemCount = 0;

    // --- Items ---

    // Adds a container as a page. Any other object becomes the content of the first empty container, or of a new one if
    // none is empty.
    void AddItem(SceneObject &item, bool refresh);
    void RemoveItem(SceneObject &item);
    // Makes a container, but doesn't add it.
    CarouselItemContainer *CreateContainer() const;
    [[noreturn]] void DestroyContainer() const;
    const std::vector<Ref<CarouselItemContainer>> &ItemContainers() const { return itemContainers; }
    CarouselItemContainer *GetContainerAt(int index) const;
    int ItemCount() const { return itemCount; }
    void SetItemCount(int count);

    // Assigns the items to the containers again.
    void Refresh();
    void RefreshViewedItemIndices();
    void RefreshPreviewedItemIndex();
    void RefreshItemAnimations();

    // --- Motion ---

    float ScrollValue() const { return scrollValue; }
    void SetScrollValue(float value);
    // Called when a scroller begins to move the carousel. This ends what any other scroller still does.
    void TakeOver(CarouselScrollerBase &scroller);
    bool IsMovedBy(const CarouselScrollerBase &scroller) const;
    // The direction of the last move: 1 forwards, -1 back, 0 by a drag.
    int ScrollDirection() const { return scrollDirection; }
    int PreviewedItemIndex() const { return previewedItemIndex; }
    void SetPreviewedItemIndex(int index);
    int FocusedItemIndex() const { return focusedItemIndex; }
    void SetFocusedItemIndex(int index);

    float ItemWidth() const { return nodeAttachmentPoint->Width() * itemSpacing; }
    // The distance from the first page to the last one.
    float TotalItemSize() const { return ItemWidth() * float(itemCount - 1); }
    RectTransform &AnimationRect() const { return animationRect ? *animationRect : RequireRect(*Host()); }

    void AddScrollProvider(CarouselScrollerBase &scroller);
    void RemoveScrollProvider(CarouselScrollerBase &scroller);

    void Bind() override { RefreshPreviewedItemIndex(); }
    void Unbind() override {}

    static void Describe(TypeDescription<Carousel> type);

protected:
    // Binds the scrollers, adds the pages that designers have put into the carousel, and tells the scrollers how many
    // there are.
    void OnStart() override;
    void OnRectSizeChanged() override { RefreshItemAnimations(); }

private:
    void BindScroller(CarouselScrollerBase &scroller);
    void OnScrolled(float value, CarouselScrollerBase &sender);
    void OnScrollerStopped() { SetFocusedItemIndex(previewedItemIndex); }
    CarouselItemContainer &GetEmptyContainer();
    const CarouselItemContainer *ContainerShowing(int index) const;
    // The scroll position, in pages.
    float Position() const { return scrollValue * float(itemCount - 1); }
    void FindWindow();
    void Place(CarouselItemContainer &container) const;

    Ref<RectTransform> nodeAttachmentPoint;
    // The area in which a page's position sets its time in itemMotionAnimation: from 0 seconds at the left edge to 0.5
    // at the pivot, and on at the same pace.
    Ref<RectTransform> animationRect;
    // The width of a page, as a multiple of the width of nodeAttachmentPoint.
    float itemSpacing = 1;
    Ref<CarouselItemContainer> itemContainerTemplate;
    Ref<AnimationClip> itemMotionAnimation;
    std::vector<Ref<CarouselScrollerBase>> scrollProviders;
    bool addsChildren = false;

    std::vector<Ref<CarouselItemContainer>> itemContainers;
    Ref<CarouselScrollerBase> mover;
    float scrollValue = 0;
    int itemCount = 0;
    int previewedItemIndex = -1;
    int focusedItemIndex = -1;
    int scrollDirection = 1;

    // The indices of the items that have containers now. The next two lists are the items that should have containers:
    // boundIds have one already, unboundIds don't.
    std::vector<int> currentBindings;
    std::vector<int> boundIds;
    std::vector<int> unboundIds;
};

}

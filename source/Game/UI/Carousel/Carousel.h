#pragma once

#include "Game/UI/Carousel/CarouselItemContainer.h"

#include "Hostside/Canvas/RectTransform.h"

namespace Tarrowby {

class CarouselScrollerBase;

// A row of pages that scrollers move, by a value from 0 at the first to 1 at the last. The previewed page is the one
// nearest to the middle, the focused one that on which the motion has settled; -1 is none.
//
// It may have more items than containers: then these are used in turn for the items around the middle. Add them without
// a refresh, set the count of items, and refresh.
class Carousel final : public Norvex::AbstractBindableComponent {
public:
    Signal<Carousel, float> ScrollValueChanged;
    Signal<Carousel, int> ItemCountChanged;
    // Whenever they are set, also to what they were.
    Signal<Carousel, int> PreviewedItemIndexChanged;
    Signal<Carousel, int> FocusedItemIndexChanged;
    // With the content of the container that shows the item, if one does.
    Signal<Carousel, int, SceneObject *> ItemPreviewed;
    Signal<Carousel, int, SceneObject *> ItemFocused;

    // Kept for its owner.
    int TotalItemCount = 0;

    // --- Items ---

    // A container, or something to put into the first container that has no content; one is made if need be.
    void AddItem(SceneObject &item, bool refresh);
    void RemoveItem(SceneObject &item);
    // It is not added yet.
    CarouselItemContainer *CreateContainer() const;
    [[noreturn]] void DestroyContainer() const;
    const std::vector<Ref<CarouselItemContainer>> &ItemContainers() const { return itemContainers; }
    CarouselItemContainer *GetContainerAt(int index) const;
    int ItemCount() const { return itemCount; }
    void SetItemCount(int count);

    // Gives every container its item anew.
    void Refresh();
    void RefreshViewedItemIndices();
    void RefreshPreviewedItemIndex();
    void RefreshItemAnimations();

    // --- Motion ---

    float ScrollValue() const { return scrollValue; }
    void SetScrollValue(float value);
    // A scroller begins to move it. Whatever another one still does ends with that.
    void TakeOver(CarouselScrollerBase &scroller);
    bool IsMovedBy(const CarouselScrollerBase &scroller) const;
    // Of the scroller that has moved it last: 1 forwards, -1 back, 0 by a drag.
    int ScrollDirection() const { return scrollDirection; }
    int PreviewedItemIndex() const { return previewedItemIndex; }
    void SetPreviewedItemIndex(int index);
    int FocusedItemIndex() const { return focusedItemIndex; }
    void SetFocusedItemIndex(int index);

    float ItemWidth() const { return nodeAttachmentPoint->Width() * itemSpacing; }
    // From the first page to the last one.
    float TotalItemSize() const { return ItemWidth() * float(itemCount - 1); }
    RectTransform &AnimationRect() const { return animationRect ? *animationRect : RequireRect(*Host()); }

    void AddScrollProvider(CarouselScrollerBase &scroller);
    void RemoveScrollProvider(CarouselScrollerBase &scroller);

    void Bind() override { RefreshPreviewedItemIndex(); }
    void Unbind() override {}

    static void Describe(TypeDescription<Carousel> type);

protected:
    // Binds the scrollers, and tells them of the items that there are. Containers that designers have put below the
    // attachment point are added then.
    void OnStart() override;
    void OnRectSizeChanged() override { RefreshItemAnimations(); }

private:
    void BindScroller(CarouselScrollerBase &scroller);
    void OnScrolled(float value, CarouselScrollerBase &sender);
    void OnScrollerStopped() { SetFocusedItemIndex(previewedItemIndex); }
    CarouselItemContainer &GetEmptyContainer();
    const CarouselItemContainer *ContainerShowing(int index) const;
    // In pages.
    float Position() const { return scrollValue * float(itemCount - 1); }
    void FindWindow();
    void Place(CarouselItemContainer &container) const;

    Ref<RectTransform> nodeAttachmentPoint;
    // The motion clip runs from its left edge to its right one.
    Ref<RectTransform> animationRect;
    // The width of a page, by that of the attachment point.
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

    // The items that have containers; and of those that should, which have one already and which don't.
    std::vector<int> currentBindings;
    std::vector<int> boundIds;
    std::vector<int> unboundIds;
};

}

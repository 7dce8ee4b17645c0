#pragma once

#include "Game/UI/Lists/ScrollObject.h"

#include "Engine/Assets/SceneObjectPool.h"
#include "Engine/UI/Lists/ListGeometry.h"
#include "Engine/UI/Lists/ListWindow.h"
#include "Foundation/Curve.h"

#include <map>

namespace Tarrowby {

// The game's list. It grows downwards or to the right, and wraps its items into rows. All items get their places at
// once, but only those in the viewport have views. A ScrollViewControllerV2 tells the list what the viewport shows;
// screens usually use a ListView, which has both.
//
// The list's pivot is its upper left corner. Places are distances to the right of the pivot and below it.
class PooledSingleAxisLayoutContainerV2 final : public RectComponent {
public:
    using TemplateMapping = std::map<ScrollObjectTypeEnum, Ref<ScrollObjectV2>>;

    PooledSingleAxisLayoutContainerV2();

    // --- Items ---

    // Replaces the items. A quiet update keeps the templates and the views, which go on showing their old data. An item
    // without a template is left out, and an error is logged.
    void SetData(const TemplateMapping &templateMapping, std::vector<ListItem> scrollObjData,
                 bool destroyPooledObjects = false, bool quietUpdate = false);
    void AddData(const std::vector<ListItem> &additionalData);
    void Cleanup(bool destroyScrollObjects, bool clearData);
    void ClearScrollerAndReleaseAllScrollObjects(bool destroyObjects);

    // --- Layout ---

    // Takes effect when the sizes are calculated again.
    void SetVerticalPadding(int top, int bottom);
    void CalculateSizes(int recalculateFrom);
    // Puts the views where their items are now.
    void ReApplySizes();
    // The position of an item's start or, if centered, of its middle. Only the coordinate in the list's direction is
    // the item's; the others are those of the list.
    Vector3 GetLocalPositionForIndex(int index, bool centered) const;
    Vector3 GetWorldPositionForIndex(int index, bool centered) const;
    Vector3 GetWorldPositionFor(const Vector3 &localPosition) const;

    // --- Views ---

    ScrollObjectV2 *GetActiveScrollObject(int index) const { return window.At(index); }
    ScrollObjectV2 *GetFirstActiveScrollObject() const { return GetFirstActiveScrollObjectOfType<ScrollObjectV2>(); }
    template <typename T>
    T *GetFirstActiveScrollObjectOfType() const {
        for (const Ref<ScrollObjectV2> &view : window.Views())
            if (const auto typed = dynamic_cast<T *>(view.Get()))
                return typed;
        return nullptr;
    }
    template <typename T>
    void GetAllActiveScrollObjectOfType(std::vector<T *> &outObjects) const {
        outObjects.clear();
        for (const Ref<ScrollObjectV2> &view : window.Views())
            if (const auto typed = dynamic_cast<T *>(view.Get()))
                outObjects.push_back(typed);
    }

    // Updates the views after a scroll. The positions are the viewport's corners, as VisibleCorners calculates them.
    void OnContainerScrolled(const Vector2 &contentStartPos, const Vector2 &contentEndPos, const Vector2 &velocity,
                             bool forceRefresh);
    void OnContainerNotVisible() { window.Clear(); }

    static void Describe(TypeDescription<PooledSingleAxisLayoutContainerV2> type);

protected:
    void OnCreated() override;
    void OnDestroyed() override;

private:
    // The position for the next item.
    struct Cursor {
        float rowStart;
        float rowEnd;
        float cross;
    };

    RectTransform::Axis Growing() const { return Norvex::ScrollAxis(expandVertically); }
    RectTransform::Axis Cross() const { return Norvex::ScrollAxis(!expandVertically); }
    int Count() const { return int(places.size()); }
    float StartOf(int index) const { return Along(places[size_t(index)].start, Growing()); }
    float EndOf(int index) const { return StartOf(index) + Along(places[size_t(index)].size, Growing()); }
    float PaddingAfter(RectTransform::Axis axis) const { return padding.Of(axis) - padding.Before(axis); }
    float CrossEnd() const { return Along(GetRectTransform()->Size(), Cross()) - PaddingAfter(Cross()); }

    void DropItemsWithoutTemplate(int from);
    Cursor CursorAtEnd() const;
    void Append(Vector2 size, Cursor &cursor);
    void CenterRows();
    void SetLength(float length);

    int FirstOfRow(int index) const;
    int FirstVisibleIndex(float start) const;
    void RefreshKeptViews();
    void TryReorderHierarchyByIndex();
    void ApplyCarouselEffect(const Vector2 &contentStartPos, const Vector2 &contentEndPos);
    static void DispatchTheLastScrollObjectStatusEvent(bool isVisible);

    SceneObject *Allocate(SceneObject &prototype);
    ScrollObjectV2 *GetScrollObject(int index);
    void Place(ScrollObjectV2 &view, int index) const;
    void ReleaseScrollObject(ScrollObjectV2 &view);

    // If true, all items get views at a forced refresh, not only those in sight.
    bool staticLoadContents = false;
    // Receives the list's length, so that a layout around the list can use it.
    Ref<LayoutElement> layoutElement;
    bool hidePaddingWhenEmpty = false;
    bool expandVertically = true;
    // Centres each row. Despite the name, this also works in a list that grows to the right.
    bool centerExpandVerticallyElements = false;
    // Later items are drawn over earlier ones.
    bool reorderHierarchyByIndex = false;
    LayoutPadding padding;
    Vector2 spacing;
    // When the list moves faster than this, views that allow it are set up as dummies, which are simpler.
    int dummyScrollObjectVelocityThreshold = 0;
    // Whether views shrink and recede with their distance from the middle of the viewport.
    bool enableCarouselEffect = false;
    AnimationCurve carouselScaleCurve{{{.time = 0, .value = 1}, {.time = 1, .value = 0.85f}}};
    float carouselEffectRadius = 300;
    float carouselDepthOffset = 200;

    struct ItemPlace {
        Vector2 start;
        Vector2 size;
    };
    std::vector<ListItem> data;
    std::vector<ItemPlace> places;
    TemplateMapping templateDictionary;

    // Unused views stay active, far outside the viewport, since activating them would cost a new layout.
    Norvex::SceneObjectPool scrollObjectPool;
    std::vector<Ref<ScrollObjectV2>> allViews;
    Norvex::ListWindow<ScrollObjectV2> window;
    bool isMovingFast = false;
};

}

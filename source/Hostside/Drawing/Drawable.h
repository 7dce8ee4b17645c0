#pragma once

#include "Hostside/Drawing/Batch.h"
#include "Hostside/Drawing/SortingLayers.h"
#include "Hostside/Scene/Component.h"

#include <string>
#include <string_view>

namespace Hostside {

class Camera;
class SortingGroup;

// Where a sprite is visible: everywhere, only inside sprite masks, or only outside them.
enum class SpriteMaskInteraction { None, VisibleInsideMask, VisibleOutsideMask };

// A sorting layer and an order in it.
class Sorted {
public:
    int SortingLayer() const { return sortingLayer.number; }
    void SetSortingLayer(int layer) { sortingLayer.number = layer; }
    std::string SortingLayerName() const { return SortingLayers::NameOf(sortingLayer.number); }
    void SetSortingLayer(std::string_view name) { sortingLayer.number = SortingLayers::Find(name); }
    int SortingOrder() const { return sortingOrder; }
    void SetSortingOrder(int order) { sortingOrder = order; }

protected:
    ~Sorted() = default;

    SortingLayerNumber sortingLayer;
    int sortingOrder = 0;
};

// A component with a place in the order of drawing: first by sorting layer, then by order in the layer, then from far
// to near; drawables that are equal in all of these are drawn in the order of enabling. Below a SortingGroup, a
// drawable is only compared within the group, and the group takes its place among all others.
//
// Renderers and canvases are drawables. Subclasses that override OnEnabled and OnDisabled must call the functions here.
class Drawable : public Component, public Sorted {
public:
    static void Describe(TypeDescription<Drawable> type);

protected:
    void OnEnabled() override;
    void OnDisabled() override;

    // Positions are in world space. An overlay gets no camera, and its positions are pixels of the screen.
    virtual void Draw(Batch &batch, const Camera *camera) = 0;
    // Whether the drawable lies over everything that cameras see.
    virtual bool IsOverlay() const { return false; }
    // Whether the camera can see the drawable at all, apart from the object's layer.
    virtual bool IsInView(const Camera &camera) const { return true; }
    // The point whose distance from the camera decides the order.
    virtual Vector3 SortingPoint() const;
    virtual SpriteMaskInteraction MaskInteraction() const { return SpriteMaskInteraction::None; }

private:
    friend class Painter;

    // The index in the painter's list.
    int place = -1;
    // The nearest active group among the object's ancestors, looked up again when the object has moved or any group has
    // changed.
    SortingGroup *group = nullptr;
    uint32_t groupMoves = 0;
    int groupChanges = -1;
};

// Everything below its object is drawn together, in the place of this object.
class SortingGroup final : public Component, public Sorted {
public:
    static void Describe(TypeDescription<SortingGroup> type);

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class Painter;

    // The group's number in the frame that is being drawn.
    int number = 0;
};

}

using namespace Hostside;

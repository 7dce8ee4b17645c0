#pragma once

#include "Hostside/Drawing/Batch.h"
#include "Hostside/Drawing/SortingLayers.h"
#include "Hostside/Scene/Component.h"

#include <string>
#include <string_view>

namespace Hostside {

class Camera;
class SortingGroup;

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

// A component that is drawn, such as a renderer or a canvas. Drawables are sorted by sorting layer, then by order in
// the layer, then from far to near, and at last by when they were enabled. Those below a SortingGroup are only compared
// with each other.
//
// Subclasses that override OnEnabled and OnDisabled must call the functions here.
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
    // Whether the drawable may be in the camera's view. The object's layer is checked separately.
    virtual bool IsInView(const Camera &camera) const { return true; }
    // The point whose distance from the camera decides the order.
    virtual Vector3 SortingPoint() const;
    virtual SpriteMaskInteraction MaskInteraction() const { return SpriteMaskInteraction::None; }

private:
    friend class Painter;

    // The index in the painter's list, or -1 while the drawable is disabled.
    int place = -1;
    // The nearest active group among the object's ancestors, looked up again when the object has moved or any group has
    // changed.
    SortingGroup *group = nullptr;
    uint32_t groupMoves = 0;
    int groupChanges = -1;
};

// Draws everything below its object together: among the other drawables, the whole group takes one place in the order.
class SortingGroup final : public Component, public Sorted {
public:
    static void Describe(TypeDescription<SortingGroup> type);

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class Painter;

    // Identifies the group in the painter's current pass; 0 if nothing of the group is drawn in it.
    int number = 0;
};

}

using namespace Hostside;

#pragma once

#include "Hostside/Drawing/Batch.h"
#include "Hostside/Drawing/SortingLayers.h"
#include "Hostside/Scene/Component.h"

#include <string>
#include <string_view>

namespace Hostside {

class Camera;
class SortingGroup;

// Where sprite masks count.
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
// to near; what is equal in all of these is drawn in the order of enabling. A SortingGroup above it takes its place in
// the order of all others, and it is only compared within the group.
//
// Renderers are such components, and so are canvases. Classes that override OnEnabled and OnDisabled call these.
class Drawable : public Component, public Sorted {
public:
    static void Describe(TypeDescription<Drawable> type);

protected:
    void OnEnabled() override;
    void OnDisabled() override;

    // In world space for cameras; an overlay gets pixels of the screen and no camera.
    virtual void Draw(Batch &batch, const Camera *camera) = 0;
    // Overlays lie over all that cameras see.
    virtual bool IsOverlay() const { return false; }
    // Whether it can be seen there at all, the object's layer aside.
    virtual bool IsInView(const Camera &camera) const { return true; }
    // The point whose distance from the camera counts.
    virtual Vector3 SortingPoint() const;
    virtual SpriteMaskInteraction MaskInteraction() const { return SpriteMaskInteraction::None; }

private:
    friend class Painter;

    // In the painter's list.
    int place = -1;
    // The nearest active group above it, looked up again when the object has moved or any group has changed.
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

    // Its number in the frame that is being drawn.
    int number = 0;
};

}

using namespace Hostside;

#pragma once

#include "Hostside/Canvas/RectTransform.h"
#include "Hostside/Drawing/Drawable.h"
#include "Hostside/Drawing/Sprite.h"

#include <optional>
#include <vector>

namespace Hostside {

class CanvasGroup;
class Graphic;
class RectMask;
class ShapeMask;

// Overlays lie over everything that cameras see; their units are pixels of the screen. Camera canvases fill the view of
// a camera at some distance, and things of the world can stand before them. World canvases stand in the world like
// anything else: a label there is an object with both a canvas and the label on it.
enum class CanvasMode { Overlay, Camera, World };

// Shows all graphics on and below its object: children in front of their parents, later siblings in front of earlier
// ones.
//
// A canvas below another one is drawn as a part of it, unless it has a place of its own in the sorting order.
class Canvas final : public Drawable {
public:
    // The mode of the outermost canvas, which applies to all below it.
    CanvasMode Mode() const { return Root()->mode; }
    void SetMode(CanvasMode newMode);
    // Null for overlays. A camera canvas without a camera is an overlay, too.
    Camera *WorldCamera() const;
    void SetWorldCamera(Camera *camera);
    float PlaneDistance() const { return planeDistance; }
    void SetPlaneDistance(float distance) { planeDistance = distance; }

    bool OverridesSorting() const { return overridesSorting; }
    void SetOverridesSorting(bool does);

    // The width of one canvas unit on the screen, in pixels; a CanvasScaler sets it.
    float ScaleFactor() const { return Root()->scaleFactor; }
    void SetScaleFactor(float factor) { scaleFactor = factor; }
    // A sprite with this many pixels per unit shows each pixel one canvas unit wide.
    float ReferencePixelsPerUnit() const { return Root()->referencePixelsPerUnit; }
    void SetReferencePixelsPerUnit(float pixels) { referencePixelsPerUnit = pixels; }

    Canvas *Root() const;
    bool IsRoot() const { return Root() == this; }
    // Whether the canvas has a place of its own in the sorting order, so that no other canvas draws it.
    bool IsSortedByItself() const { return overridesSorting || IsRoot(); }

    RectTransform *GetRectTransform() const { return static_cast<RectTransform *>(GetTransform()); }

    // The canvas on the object, or that of its nearest ancestor with a canvas.
    static Canvas *Of(const ComponentAccess &component);

    // Calls the action for the graphics that belong to this canvas and to no other below it, from the back to the
    // front.
    template <typename F>
    void ForEachGraphic(F &&action) {
        RefreshItems();
        for (size_t i = 0; i < items.size(); ++i) {
            if (items[i].graphic && !items[i].endsMask)
                action(*items[i].graphic);
        }
    }

    static void Describe(TypeDescription<Canvas> type);

protected:
    void OnAttached() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void Draw(Batch &batch, const Camera *camera) override;
    bool IsOverlay() const override;
    bool IsInView(const Camera &camera) const override;

private:
    friend class CanvasLoop;

    // The effect of groups and masks on the graphics below them.
    struct Scope {
        int outer;
        CanvasGroup *group;
        RectMask *mask;
        // These two are calculated in each frame.
        float alpha;
        std::optional<RectInt> clip;
    };
    // A graphic, or a canvas that is drawn in this place. The graphic of a shape mask comes twice: before and after
    // what it masks.
    struct Item {
        Graphic *graphic;
        Canvas *canvas;
        int scope;
        ShapeMask *shapeMask = nullptr;
        bool endsMask = false;
    };

    // Fits an outermost canvas to the screen or to its camera's view.
    void Place();
    void RefreshItems();
    void AddItems(const Transform &transform, int scope);
    void UpdateScopes(const Camera *camera, float alpha, const std::optional<RectInt> &clip);
    void DrawItems(Batch &batch, const Camera *camera, float alpha);
    static void DrawMask(const Item &item, Batch &batch, const Camera *camera, float alpha);
    float AlphaAbove() const;

    CanvasMode mode = CanvasMode::Overlay;
    Ref<Camera> worldCamera;
    float planeDistance = 10;
    bool overridesSorting = false;
    float scaleFactor = 1;
    float referencePixelsPerUnit = Sprite::usualPixelsPerUnit;

    std::vector<Item> items;
    std::vector<Scope> scopes;
    // The values of the hierarchy's change counter when `items` and `root` were last looked up.
    int itemChanges = -1;
    mutable int rootChanges = -1;
    mutable Ref<Canvas> root;
};

// How a design fits a screen of another shape.
enum class ScreenMatchMode {
    // Scales by the width, the height or something between.
    MatchWidthOrHeight,
    // The canvas is at least as large as the design in both directions.
    Expand,
    // Like Expand, but the design is for an upright screen: on a wide screen its width and height are swapped.
    ExpandTurned,
    // The canvas is at most as large as the design in both directions.
    Shrink,
};

// Scales the canvas on its object with the screen, so that a design for one resolution fits them all.
class CanvasScaler : public Component {
public:
    const Vector2 &ReferenceResolution() const { return referenceResolution; }
    void SetReferenceResolution(const Vector2 &resolution) { referenceResolution = resolution; }
    ScreenMatchMode MatchMode() const { return matchMode; }
    void SetMatchMode(ScreenMatchMode mode) { matchMode = mode; }
    // 0 matches the width, 1 the height.
    float Match() const { return match; }
    void SetMatch(float weight) { match = weight; }

    float ScaleFactorFor(const Vector2 &pixels) const;

    static void Describe(TypeDescription<CanvasScaler> type);

private:
    Vector2 referenceResolution{1080, 1920};
    ScreenMatchMode matchMode = ScreenMatchMode::MatchWidthOrHeight;
    float match = 0;
};

// Clips everything below its object to the object's rectangle, for drawing and for touches. The rectangle must stand
// upright.
class RectMask final : public RectComponent {
public:
    // The clipped area, in pixels of what the camera draws on.
    RectInt PixelArea(const Camera *camera) const;

    static void Describe(TypeDescription<RectMask> type);

protected:
    void OnEnabled() override;
    void OnDisabled() override;
};

}

using namespace Hostside;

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

// Shows all graphics on and below its object, in the order of the hierarchy: parents behind their children, later
// siblings before earlier ones.
//
// A canvas below another one is drawn in its place there, unless it has a place of its own in the sorting order.
class Canvas final : public Drawable {
public:
    // That of the outermost canvas, which counts for all below it.
    CanvasMode Mode() const { return Root()->mode; }
    void SetMode(CanvasMode newMode);
    // None for overlays. A camera canvas without a camera is an overlay too.
    Camera *WorldCamera() const;
    void SetWorldCamera(Camera *camera);
    float PlaneDistance() const { return planeDistance; }
    void SetPlaneDistance(float distance) { planeDistance = distance; }

    bool OverridesSorting() const { return overridesSorting; }
    void SetOverridesSorting(bool does);

    // How large one unit is on the screen; a CanvasScaler sets it.
    float ScaleFactor() const { return Root()->scaleFactor; }
    void SetScaleFactor(float factor) { scaleFactor = factor; }
    // A sprite with as many pixels per unit shows each of them one canvas unit wide.
    float ReferencePixelsPerUnit() const { return Root()->referencePixelsPerUnit; }
    void SetReferencePixelsPerUnit(float pixels) { referencePixelsPerUnit = pixels; }

    Canvas *Root() const;
    bool IsRoot() const { return Root() == this; }
    // Whether no other canvas draws it in its place.
    bool IsSortedByItself() const { return overridesSorting || IsRoot(); }

    RectTransform *GetRectTransform() const { return static_cast<RectTransform *>(GetTransform()); }

    // The nearest one on the object or above it.
    static Canvas *Of(const ComponentAccess &component);

    // Calls it for those that belong to this canvas and to no other below it, from the back to the front.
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

    // What groups and masks above a graphic do to it.
    struct Scope {
        int outer;
        CanvasGroup *group;
        RectMask *mask;
        // Worked out for each frame.
        float alpha;
        std::optional<RectInt> clip;
    };
    // A graphic, or a canvas that is drawn in this place. The graphic of a shape mask comes before what it masks, and
    // once more behind that.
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
    // The state of all hierarchies that these were taken from, and the outermost canvas.
    int itemChanges = -1;
    mutable int rootChanges = -1;
    mutable Ref<Canvas> root;
};

// How a design fits a screen of another shape.
enum class ScreenMatchMode {
    // By the width, the height or something between.
    MatchWidthOrHeight,
    // The canvas is at least as large as the design in both directions.
    Expand,
    // The same, where the design for an upright screen is turned with the screen.
    ExpandTurned,
    // At most as large.
    Shrink,
};

// Scales the canvas beside it with the screen, so that a design for one resolution fits them all.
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

// Shows and touches what lies below its object only inside its rectangle, which must stand upright.
class RectMask final : public RectComponent {
public:
    // In pixels of what the camera draws on.
    RectInt PixelArea(const Camera *camera) const;

    static void Describe(TypeDescription<RectMask> type);

protected:
    void OnEnabled() override;
    void OnDisabled() override;
};

}

using namespace Hostside;

/*
 * Keeps the objects below a canvas as a flat list of items from back to front, and draws it with
 * the fading and clipping of groups and masks. A canvas with its own place in the sorting order
 * starts the drawing: RefreshItems rebuilds the list if shown objects have changed, UpdateScopes
 * works out alpha and clip, and DrawItems goes through the items and into nested canvases.
 * Separately, Place fits an outermost canvas to the screen or its camera. Items and scopes hold
 * plain pointers, so they rely on CanvasLoop::MarkHierarchy being called when components come, go
 * or are switched.
 */
#include "Hostside/Canvas/Canvas.h"

#include "Foundation/Describe.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Canvas/CanvasLoop.h"
#include "Hostside/Canvas/FillsWindow.h"
#include "Hostside/Canvas/GraphicEffects.h"
#include "Hostside/Drawing/Camera.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Window/Screen.h"
#include "Hostside/Window/ScreenArea.h"

#include <algorithm>
#include <cmath>

namespace Hostside {

DESCRIBED_ENUM(CanvasMode, "Hostside.CanvasMode", {"Overlay", CanvasMode::Overlay}, {"Camera", CanvasMode::Camera},
               {"World", CanvasMode::World})

void Canvas::Describe(TypeDescription<Canvas> type) {
    type.Base<Drawable>()
        .Fields<&Canvas::mode>()
        .Field<&Canvas::worldCamera>("camera")
        .Fields<&Canvas::planeDistance>()
        .Field<&Canvas::overridesSorting>("overrideSorting")
        .Fields<&Canvas::scaleFactor, &Canvas::referencePixelsPerUnit>();
}
DESCRIBED_TYPE(Canvas, "Hostside.Canvas")

void Canvas::OnAttached() { RequireRect(*Host()); }

void Canvas::OnEnabled() {
    Drawable::OnEnabled();
    CanvasLoop &loop = CanvasLoop::Current();
    loop.canvases.push_back(this);
    // Must come before Place, which asks for the root: the new count makes Root search again
    // instead of using what it remembers.
    loop.MarkHierarchy();
    Place();
}

void Canvas::OnDisabled() {
    Drawable::OnDisabled();
    // The loop calls Place through plain pointers in each frame, so a canvas mustn't stay in its
    // list once it is disabled.
    std::erase(CanvasLoop::Current().canvases, this);
    CanvasLoop::Current().MarkHierarchy();
}

void Canvas::SetMode(CanvasMode newMode) {
    mode = newMode;
    Place();
}

Camera *Canvas::WorldCamera() const {
    const Canvas *root = Root();
    return root->mode == CanvasMode::Overlay ? nullptr : root->worldCamera.Get();
}

void Canvas::SetWorldCamera(Camera *camera) {
    worldCamera = camera;
    Place();
}

void Canvas::SetOverridesSorting(bool does) {
    overridesSorting = does;
    CanvasLoop::Current().MarkHierarchy();
}

Canvas *Canvas::Of(const ComponentAccess &component) { return component.GetComponentInParent<Canvas>(true); }

// The search starts at the canvas's own object and goes on to the top. Each canvas found replaces
// the one before, so the outermost wins. The result is kept until the hierarchy's counter moves.
Canvas *Canvas::Root() const {
    const int changes = CanvasLoop::Current().HierarchyChanges();
    // The remembered root may be null: destroying a disabled canvas doesn't count as a change of the hierarchy.
    if (std::exchange(rootChanges, changes) == changes && root)
        return root.Get();
    for (const Transform *level = GetTransform(); level; level = level->Parent()) {
        if (Canvas *canvas = level->GetComponent<Canvas>())
            root = canvas;
    }
    return root.Get();
}

bool Canvas::IsOverlay() const {
    const Canvas *root = Root();
    return root->mode == CanvasMode::Overlay || (root->mode == CanvasMode::Camera && !root->worldCamera);
}

bool Canvas::IsInView(const Camera &camera) const {
    const Canvas *root = Root();
    return root->mode != CanvasMode::Camera || root->worldCamera == &camera;
}

// A root with FillsWindow gets the rectangle of the window, which needn't begin at zero. Any other
// root gets the screen's, which does.
static Rect OverlayArea(const Canvas &root) {
    if (!ScreenArea::IsPart() || !root.GetComponent<FillsWindow>())
        return {Vector2::Zero, Vector2(Screen::Size())};
    const RectInt window = ScreenArea::Window();
    return {Vector2(window.Position()), Vector2(window.Size())};
}

void Canvas::Place() {
    // World canvases keep the place and size they were given, and a nested canvas has its
    // rectangle within its parent's.
    if (mode == CanvasMode::World || !IsRoot())
        return;
    const Camera *camera = WorldCamera();
    const Rect area = camera ? Rect(Vector2::Zero, camera->PixelRect().Size()) : OverlayArea(*this);
    const Vector2 pixels = area.Size();
    // The factor has to be known before the size is worked out below. With 2160 x 3840 pixels and
    // a factor of 2, the canvas is 1080 x 1920 units large.
    if (const CanvasScaler *scaler = GetComponent<CanvasScaler>(); scaler && scaler->IsEnabled())
        scaleFactor = scaler->ScaleFactorFor(pixels);

    RectTransform &rect = *GetRectTransform();
    Vector3 position = area.Center();
    float pixelSize = 1;
    if (camera) {
        position = camera->ViewportToWorldPoint({0.5f, 0.5f, planeDistance});
        const Vector3 edge = camera->ViewportToWorldPoint({0.5f, 1, planeDistance});
        // The two points are half the height of the view apart, so twice their distance is its
        // full height in world units at the plane. If that is 10 units for 1000 pixels, a pixel is
        // 0.01 units large.
        pixelSize = Math::Distance(position, edge) * 2 / pixels.y;
        if (rect.Rotation() != camera->GetTransform()->Rotation())
            rect.SetRotation(camera->GetTransform()->Rotation());
    }
    // Place runs in each frame, so the rectangle is only written to where something differs.
    if (const Vector2 size = pixels / scaleFactor; rect.Size() != size)
        rect.SetSize(size);
    if (rect.Position() != position)
        rect.SetPosition(position);
    // One canvas unit covers scaleFactor pixels: with a factor of 2 and pixels of 0.01 world
    // units, the scale is 0.02. For overlays a pixel is one unit, which leaves the factor alone.
    if (const Vector3 scale = Vector3::One * (scaleFactor * pixelSize); rect.LocalScale() != scale)
        rect.SetLocalScale(scale);
}

// --- Drawing ---

void Canvas::RefreshItems() {
    // Changes of inactive objects don't matter here, since the list leaves these out.
    const int changes = CanvasLoop::Current().ShownChanges();
    if (std::exchange(itemChanges, changes) == changes)
        return;
    items.clear();
    // Scope 0 stands for all that surrounds the canvas. It has no outer scope; UpdateScopes gives
    // it the alpha and clip of the caller.
    scopes.assign(1, {.outer = -1, .group = nullptr, .mask = nullptr, .alpha = 1, .clip = {}});
    AddItems(*GetTransform(), 0);
}

// Adds the object's own graphics first and then goes down into its children in their order, which
// makes the list run from back to front. Another canvas becomes a single item, because it keeps a
// list of its own.
void Canvas::AddItems(const Transform &transform, int scope) {
    if (Canvas *canvas = transform.GetComponent<Canvas>(); canvas && canvas != this) {
        // Nothing below a canvas that is switched off is shown.
        if (canvas->IsActiveAndEnabled())
            items.push_back({nullptr, canvas, scope});
        return;
    }
    CanvasGroup *group = nullptr;
    RectMask *mask = nullptr;
    ShapeMask *shapeMask = nullptr;
    const size_t first = items.size();
    for (const std::unique_ptr<Component> &component : transform.Host()->Components()) {
        if (!component->IsActiveAndEnabled())
            continue;
        if (const auto graphic = dynamic_cast<Graphic *>(component.get()))
            items.push_back({graphic, nullptr, scope});
        else if (const auto foundGroup = dynamic_cast<CanvasGroup *>(component.get()))
            group = foundGroup;
        else if (const auto foundMask = dynamic_cast<RectMask *>(component.get()))
            mask = foundMask;
        else if (const auto foundShape = dynamic_cast<ShapeMask *>(component.get()))
            shapeMask = foundShape;
    }
    // A group and a mask on the same object share one scope. It is referred to by index, since the
    // list of scopes may move in memory as it grows.
    if (group || mask) {
        scopes.push_back({.outer = scope, .group = group, .mask = mask, .alpha = 1, .clip = {}});
        scope = int(scopes.size()) - 1;
        // Puts the graphics on the object itself into the scope of its group or mask, too.
        for (size_t i = first; i < items.size(); ++i)
            items[i].scope = scope;
    }
    // The last enabled graphic on the object gives the mask its shape. Without one, the shape mask
    // has no effect.
    Graphic *const shape = shapeMask && items.size() > first ? items.back().graphic : nullptr;
    if (shape)
        items.back().shapeMask = shapeMask;
    for (const Transform *child : transform.Children()) {
        if (child->Host()->IsActiveSelf())
            AddItems(*child, scope);
    }
    // Comes after all children, to take the shape out of the stencil again. It has the same scope
    // as the first item, so DrawItems skips either both or neither and the count of masks stays
    // balanced.
    if (shape)
        items.push_back({shape, nullptr, scope, shapeMask, true});
}

// The upper corner is kept from falling below the lower one, so areas that don't meet give an
// empty area instead of a negative size. For 0 to 10 and 20 to 30, both ends become 20 and the
// width 0, which DrawItems checks for.
static RectInt Common(const RectInt &a, const RectInt &b) {
    const Vector2Int min = Math::Max(a.Min(), b.Min());
    return RectInt::MinMax(min, Math::Max(min, Math::Min(a.Max(), b.Max())));
}

void Canvas::UpdateScopes(const Camera *camera, float alpha, const std::optional<RectInt> &clip) {
    scopes.front().alpha = alpha;
    scopes.front().clip = clip;
    // Works out the scopes from the outside in, since each depends on the one around it, which comes earlier in the
    // list.
    for (size_t i = 1; i < scopes.size(); ++i) {
        Scope &scope = scopes[i];
        const Scope &outer = scopes[size_t(scope.outer)];
        // A group that ignores its parents starts again from 1. With 0.5 around it and an alpha of
        // 0.5, a group usually ends at 0.25, but at 0.5 if it ignores them.
        scope.alpha = scope.group && scope.group->IgnoresParentGroups() ? 1 : outer.alpha;
        scope.alpha *= scope.group ? Math::Clamp01(scope.group->Alpha()) : 1;
        // The clip is passed on even where a group ignores its parents, which concerns only alpha
        // here.
        scope.clip = outer.clip;
        if (scope.mask) {
            const RectInt area = scope.mask->PixelArea(camera);
            scope.clip = outer.clip ? Common(area, *outer.clip) : area;
        }
    }
}

// The combined alpha of the groups on the objects above this canvas.
float Canvas::AlphaAbove() const {
    float alpha = 1;
    // Starts at the parent, because a group on the canvas's own object is already in the canvas's
    // scopes and would otherwise count twice.
    for (const Transform *level = GetTransform()->Parent(); level; level = level->Parent()) {
        const CanvasGroup *group = level->GetComponent<CanvasGroup>();
        if (!group || !group->IsActiveAndEnabled())
            continue;
        alpha *= Math::Clamp01(group->Alpha());
        // The group's own alpha still counts; only those further up are left out.
        if (group->IgnoresParentGroups())
            break;
    }
    return alpha;
}

void Canvas::Draw(Batch &batch, const Camera *camera) {
    // The list of an outer canvas draws this one otherwise, and it would appear twice.
    if (!IsSortedByItself())
        return;
    // Kept to be restored at the end, since DrawItems leaves the clip of the last drawn item
    // behind.
    const std::optional<RectInt> clip = batch.Clip();
    // Keeps overlays within the screen if that is only a part of the window. Other canvases are clipped by their
    // camera.
    if (!camera && ScreenArea::IsPart() && !Root()->GetComponent<FillsWindow>())
        batch.SetClip(RectInt({0, 0}, Screen::Size()));
    DrawItems(batch, camera, AlphaAbove());
    batch.SetClip(clip);
}

void Canvas::DrawItems(Batch &batch, const Camera *camera, float alpha) {
    RefreshItems();
    // In a nested canvas, the batch still has the clip of the item that stands for it, and alpha
    // comes from that item's scope. That is how outer masks and groups reach into it.
    UpdateScopes(camera, alpha, batch.Clip());
    for (const Item &item : items) {
        const Scope &scope = scopes[size_t(item.scope)];
        if (scope.alpha <= 0 || (scope.clip && (scope.clip->width == 0 || scope.clip->height == 0)))
            continue;
        batch.SetClip(scope.clip);
        // Items of masks have a graphic as well, so they must be checked for first. A nested
        // canvas that overrides sorting is passed over, since its own Draw shows it.
        if (item.shapeMask)
            DrawMask(item, batch, camera, scope.alpha);
        else if (item.graphic)
            item.graphic->Draw(batch, camera, scope.alpha);
        else if (!item.canvas->overridesSorting)
            item.canvas->DrawItems(batch, camera, scope.alpha);
    }
}

// The stencil counts the masks that cover a pixel. What lies inside several masks is only drawn where all of them are.
void Canvas::DrawMask(const Item &item, Batch &batch, const Camera *camera, float alpha) {
    const auto within = [](int masks, Stencil::Write write = Stencil::Write::None) {
        return masks > 0 ? Stencil{Stencil::Test::AtLeast, write, uint8_t(masks)} : Stencil{.write = write};
    };
    // The depth of masks is read back from the batch's stencil test. A first mask goes from 0 to
    // 1, and one inside it from 1 to 2; their closing items lead back to 1 and then to 0, where
    // nothing is tested.
    const int masks = batch.Stencil().test == Stencil::Test::AtLeast ? batch.Stencil().count : 0;
    if (!item.endsMask && item.shapeMask->ShowsGraphic())
        item.graphic->Draw(batch, camera, alpha);
    // Only the opening item of an outermost mask gets here with 0, so counts left from earlier
    // drawing can't add to its own.
    if (masks == 0)
        batch.ClearStencil();
    batch.SetStencil(within(masks, item.endsMask ? Stencil::Write::Remove : Stencil::Write::Add));
    // Only the shape matters for the stencil, so the fading of the groups isn't passed on.
    item.graphic->Draw(batch, camera, 1);
    batch.SetStencil(within(item.endsMask ? masks - 1 : masks + 1));
}

// --- Scaling and masks ---

DESCRIBED_ENUM(ScreenMatchMode, "Hostside.ScreenMatchMode", {"MatchWidthOrHeight", ScreenMatchMode::MatchWidthOrHeight},
               {"Expand", ScreenMatchMode::Expand}, {"ExpandTurned", ScreenMatchMode::ExpandTurned},
               {"Shrink", ScreenMatchMode::Shrink})

void CanvasScaler::Describe(TypeDescription<CanvasScaler> type) {
    type.Base<Component>().Fields<&CanvasScaler::referenceResolution, &CanvasScaler::matchMode, &CanvasScaler::match>();
}
DESCRIBED_TYPE(CanvasScaler, "Hostside.CanvasScaler")

float CanvasScaler::ScaleFactorFor(const Vector2 &pixels) const {
    // Swaps the sides of the design if the screen is at least as wide as high. A design of 1080 x
    // 1920 on 1920 x 1080 pixels then gives 1 for both directions.
    const bool isTurned = matchMode == ScreenMatchMode::ExpandTurned && pixels.x >= pixels.y;
    const float byWidth = pixels.x / (isTurned ? referenceResolution.y : referenceResolution.x);
    const float byHeight = pixels.y / (isTurned ? referenceResolution.x : referenceResolution.y);
    // The smaller factor leaves more units. A design of 1080 x 1920 on 1080 x 2400 pixels has the
    // factors 1 and 1.25; using 1 makes the canvas 1080 x 2400 units large.
    if (matchMode == ScreenMatchMode::Expand || matchMode == ScreenMatchMode::ExpandTurned)
        return std::min(byWidth, byHeight);
    // In the same example the larger factor, 1.25, gives 864 x 1920 units.
    if (matchMode == ScreenMatchMode::Shrink)
        return std::max(byWidth, byHeight);
    // Interpolates on a logarithmic scale, so that half way between double and half the size lies the original size.
    return std::exp2(Math::Lerp(std::log2(byWidth), std::log2(byHeight), match));
}

void FillsWindow::Describe(TypeDescription<FillsWindow> type) { type.Base<Component>(); }
DESCRIBED_TYPE(FillsWindow, "Hostside.FillsWindow")

void RectMask::Describe(TypeDescription<RectMask> type) { type.Base<RectComponent>(); }
DESCRIBED_TYPE(RectMask, "Hostside.RectMask")

void RectMask::OnEnabled() { CanvasLoop::Current().MarkHierarchy(); }

// Scopes point to the mask, so the lists must be rebuilt before the next drawing.
void RectMask::OnDisabled() { CanvasLoop::Current().MarkHierarchy(); }

RectInt RectMask::PixelArea(const Camera *camera) const {
    std::array<Vector3, 4> corners = GetRectTransform()->WorldCorners();
    // Without a camera, the units of the world are taken as pixels already.
    if (camera) {
        for (Vector3 &corner : corners)
            corner = camera->WorldToScreenPoint(corner);
    }
    Vector2 min = corners[0].XY();
    Vector2 max = min;
    for (const Vector3 &corner : corners) {
        min = Math::Min(min, corner.XY());
        max = Math::Max(max, corner.XY());
    }
    // Rounds the edges and not the size, so masks that share an edge also share it in pixels: 10.4
    // to 20.6 becomes 10 to 21.
    return RectInt::MinMax(Math::RoundToInt(min), Math::RoundToInt(max));
}

}

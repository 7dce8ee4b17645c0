/*
 * Draws each frame: first what the cameras see, then the overlays on top. For each camera, and
 * once for the overlays, Collect lists the visible drawables as items, sorts them and draws them
 * into a Batch, which Show passes to Graphics. Sorting groups form a tree: a group is a single
 * item in its parent, and its contents are drawn at that item's turn. Sprite masks are put into
 * the stencil only when an item needs them. The lists of items, groups and masks are members that
 * every Collect fills anew, so a pass must end before the next begins.
 */
#include "Hostside/Drawing/Painter.h"

#include "Foundation/ProcessState.h"
#include "Hostside/Drawing/Camera.h"
#include "Hostside/Drawing/Graphics.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Frames/FrameLoop.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Scene/Transform.h"
#include "Hostside/Window/ScreenArea.h"

#include <algorithm>
#include <tuple>

namespace Hostside {

static constinit ProcessWide<Painter> thePainter;

Painter &Painter::Current() { return thePainter.Get(); }

// The painter hooks itself into the frame loop, which calls DrawFrame in the Draw phase.
Painter::Painter() { FrameLoop::Current().AddStep(FramePhase::Draw, Delegate(this, &Painter::DrawFrame)); }

// --- Drawables and groups ---

void Painter::Add(Drawable &drawable) {
    // Remembers the index, so that Remove needs no search.
    drawable.place = int(drawables.size());
    drawables.push_back(&drawable);
}

void Painter::Remove(Drawable &drawable) {
    // After this the place is -1, which becomes a huge size_t, so a second Remove ends at the
    // check below.
    const auto place = size_t(std::exchange(drawable.place, -1));
    // At the end of the program, the drawable may be in the list of a painter that no longer exists.
    if (place >= drawables.size() || drawables[place] != &drawable)
        return;
    // Leaves a gap instead of moving the others, whose places stay right. AddItems closes the gaps
    // before it next walks the list.
    drawables[place] = nullptr;
    hasGaps = true;
}

SortingGroup *Painter::FindGroup(const Transform *transform) const {
    // The nearest group wins, beginning with the object itself. Without any groups the walk up the
    // parents is skipped.
    for (; transform && !groups.empty(); transform = transform->Parent()) {
        if (const auto group = groups.find(transform->Host()); group != groups.end())
            return group->second;
    }
    return nullptr;
}

SortingGroup *Painter::GroupOf(Drawable &drawable) const {
    const Transform *transform = drawable.GetTransform();
    const uint32_t moves = transform->Changes();
    // The group found last time is used again until the painter's groupChanges or the transform's
    // count of changes differs from the one stored with it.
    if (drawable.groupChanges != groupChanges || drawable.groupMoves != moves) {
        drawable.group = FindGroup(transform);
        drawable.groupChanges = groupChanges;
        drawable.groupMoves = moves;
    }
    return drawable.group;
}

// --- Drawing order ---

void Painter::Look(const Camera *camera) {
    viewer = camera;
    if (!camera)
        return;
    const Matrix4x4 &placement = camera->GetTransform()->LocalToWorld();
    eye = placement.Position();
    view = placement.MultiplyVector(Vector3::Forward).Normalized();
}

// In doubles, since floats would lose the small steps that order the rows of a board when the camera is far away.
double Painter::DistanceOf(const Vector3 &point) const {
    if (!viewer)
        return 0;
    // Measured along the view, not straight to the point: from an eye at (0, 0, -10) that looks
    // along (0, 0, 1), the point (3, 4, 5) is 15 away. Things side by side at one depth are
    // therefore equally far.
    return (double(point.x) - eye.x) * view.x + (double(point.y) - eye.y) * view.y + (double(point.z) - eye.z) * view.z;
}

int Painter::NumberOf(SortingGroup *group) {
    if (!group)
        return 0;
    // Zero means that the group hasn't been met in this pass. The first visible drawable in it
    // brings the group and its parents into the list, so groups with nothing to show get no item.
    if (group->number == 0) {
        group->number = ++groupCount;
        const Transform *transform = group->GetTransform();
        // The search starts at the parent, as it would otherwise find this same group. If B lies
        // in A and is met first, B gets number 1 and A gets 2; A's item then belongs to group 0,
        // and B's to group 2.
        const int parent = NumberOf(FindGroup(transform->Parent()));
        items.push_back({parent, group->SortingLayer(), group->SortingOrder(), uint32_t(items.size()),
                         DistanceOf(transform->LocalToWorld().Position()), nullptr, group->number});
    }
    return group->number;
}

void Painter::AddItems(const Camera *camera) {
    items.clear();
    groupCount = 0;
    Look(camera);
    for (const auto &[object, group] : groups)
        group->number = 0;
    // Must happen before the loop below, which uses every entry without a check for null. The
    // places have to follow the entries that moved up.
    if (std::exchange(hasGaps, false)) {
        std::erase(drawables, nullptr);
        for (size_t i = 0; i < drawables.size(); ++i)
            drawables[i]->place = int(i);
    }
    for (Drawable *drawable : drawables) {
        // Without a camera, this pass is for the overlays and takes nothing else. A camera skips
        // the overlays and takes what is on a layer it sees and in its view.
        const bool isSeen =
            camera ? !drawable->IsOverlay() && camera->Sees(drawable->Host()->Layer()) && drawable->IsInView(*camera)
                   : drawable->IsOverlay();
        if (!isSeen)
            continue;
        // May add items for groups, so it has to run before items.size() is read as the drawable's
        // own place.
        const int group = NumberOf(GroupOf(*drawable));
        items.push_back({group, drawable->SortingLayer(), drawable->SortingOrder(), uint32_t(items.size()),
                         DistanceOf(drawable->SortingPoint()), drawable, 0});
    }
}

void Painter::AddMasks(const Camera *camera) {
    usedMasks.clear();
    for (SpriteMask *mask : masks) {
        SortingGroup *group = FindGroup(mask->GetTransform());
        // Relies on the numbers that AddItems has just given: a group that still has 0 shows
        // nothing, so its masks aren't needed. The overlays get no masks.
        if (camera && camera->Sees(mask->Host()->Layer()) && (!group || group->number != 0))
            usedMasks.push_back({mask, group ? group->number : 0});
    }
}

void Painter::Sort() {
    std::ranges::sort(items, [](const Item &a, const Item &b) {
        if (a.group != b.group)
            return a.group < b.group;
        if (a.layer != b.layer)
            return a.layer < b.layer;
        if (a.order != b.order)
            return a.order < b.order;
        // Farther things come first, so that nearer ones are drawn over them.
        if (a.distance != b.distance)
            return a.distance > b.distance;
        // No two items have the same place, so ties are always settled in the same way, although
        // the sort itself isn't stable.
        return a.place < b.place;
    });
    // Walking backwards, the last entry written for a group is its first item. Items of the groups
    // 0, 0, 1, 1, 1, 2 give 0, 2 and 5. A group without items keeps the end of the list, so
    // DrawGroup stops at once.
    firstItems.assign(size_t(groupCount) + 2, uint32_t(items.size()));
    for (uint32_t i = uint32_t(items.size()); i-- > 0;)
        firstItems[size_t(items[i].group)] = i;
}

// --- Drawing ---

void Painter::Collect(const Camera *camera, Batch &target) {
    AddItems(camera);
    AddMasks(camera);
    Sort();
    placed.clear();
    // Records that no masks have been placed in this batch so far.
    placedAt = target.StencilChanges();
    DrawGroup(0, camera, target);
}

void Painter::DrawGroup(int group, const Camera *camera, Batch &target) {
    for (uint32_t i = firstItems[size_t(group)]; i < items.size() && items[i].group == group; ++i) {
        const Item &item = items[i];
        // Masks of the outer groups stay in `covering` while a nested group is drawn, so they
        // cover its contents as well. Only those added for this item are taken off again below.
        const size_t outerMasks = covering.size();
        for (const Mask &used : usedMasks) {
            const SpriteMask::Position position{item.layer, item.order};
            SpriteMask &mask = *used.mask;
            // A mask acts on the items of its own group, and if it has a range, only on those
            // whose layer and order lie within it.
            if (used.group == group && (!mask.HasRange() || (position >= mask.Back() && position <= mask.Front())))
                covering.push_back(&mask);
        }
        if (item.drawable)
            DrawItem(item, camera, target);
        else
            DrawGroup(item.number, camera, target);
        covering.resize(outerMasks);
    }
}

void Painter::DrawItem(const Item &item, const Camera *camera, Batch &target) {
    const SpriteMaskInteraction interaction = item.drawable->MaskInteraction();
    const bool isMasked = interaction != SpriteMaskInteraction::None;
    if (isMasked) {
        // Comes before the test is set, since placing the masks draws into the stencil itself.
        PlaceMasks(target);
        const bool isInside = interaction == SpriteMaskInteraction::VisibleInsideMask;
        target.SetStencil({.test = isInside ? Stencil::Test::AtLeast : Stencil::Test::Below});
    }
    Guarded([&] { item.drawable->Draw(target, camera); });
    if (isMasked)
        target.SetStencil({});
}

void Painter::PlaceMasks(Batch &target) {
    // Neighbouring items under the same masks share one placement, as long as nothing else has
    // changed the stencil in between.
    if (placed == covering && placedAt == target.StencilChanges())
        return;
    target.ClearStencil();
    for (SpriteMask *mask : covering)
        mask->Draw(target);
    placed = covering;
    // Read last, so that the changes made just above don't look like somebody else's at the next
    // call.
    placedAt = target.StencilChanges();
}

// --- Frames ---

// Keeps the picture on the screen for some frames. Does nothing if the last frame wasn't drawn, since the picture may
// be old then.
void Painter::KeepPicture(int frames) {
    const int now = FrameTime::FrameCount();
    // If frame 99 was drawn, a call in frame 100 with 3 frames gives 102: frames 100 to 102 are
    // skipped, and 103 is drawn. A second call during the pause changes nothing.
    if (lastDrawn == now - 1)
        keptUntil = now + frames - 1;
}

// Returns where the last picture that fills the screen without a gap begins in the batch's indices. Nothing before it
// is visible.
static std::optional<uint32_t> FirstSeen(const Batch &batch, const RectInt &screen, const Graphics &graphics) {
    // A picture that ends a quarter of a pixel before the screen's edge still fills the screen, since a pixel is drawn
    // if its middle is covered.
    const Vector2 min = Vector2(screen.Min()) + Vector2::One * 0.25f;
    const Vector2 max = Vector2(screen.Max()) - Vector2::One * 0.25f;
    // Each corner must lie beyond its own corner of the screen. A rotated or flipped quad may fail
    // this though it fills the screen, which only means that hidden things are drawn.
    const auto fills = [&](const Vertex *corners) {
        const Vector3 &lowerLeft = corners[0].position, &upperLeft = corners[1].position;
        const Vector3 &upperRight = corners[2].position, &lowerRight = corners[3].position;
        return lowerLeft.x <= min.x && lowerLeft.y <= min.y && upperLeft.x <= min.x && upperLeft.y >= max.y &&
               upperRight.x >= max.x && upperRight.y >= max.y && lowerRight.x >= max.x && lowerRight.y <= min.y;
    };
    const auto isOpaque = [&](const Vertex *corners) {
        const Vector2 a = corners[0].uv, b = corners[2].uv;
        // The corners of a flipped picture have their texture coordinates the other way round, so
        // the area is built from the smaller and the larger ones.
        return std::all_of(corners, corners + 4,
                           [](const Vertex &corner) { return corner.color.a == 255 && !corner.isAdditive; }) &&
               graphics.IsOpaque(corners[0].page, Rect::MinMax(Math::Min(a, b), Math::Max(a, b)));
    };
    // Later hits replace earlier ones, because what comes later in the batch is drawn on top.
    std::optional<uint32_t> firstSeen;
    for (const Batch::Call &call : batch.Calls()) {
        // A material, a clip or a stencil test may leave parts of the quad unpainted or
        // see-through, so such calls don't count.
        if (call.material || call.clip || call.stencil != Stencil())
            continue;
        const std::span<const uint32_t> indices = std::span(batch.Indices()).subspan(call.firstIndex, call.indexCount);
        for (size_t i = 0; i + 6 <= indices.size(); i += 6) {
            const uint32_t corner = indices[i];
            // A quad at corner 8 has the indices 8, 9, 10, 10, 11, 8. Other triangles don't match
            // this pattern.
            const uint32_t ofQuad[] = {corner, corner + 1, corner + 2, corner + 2, corner + 3, corner};
            const Vertex *corners = &batch.Vertices()[corner];
            // The index of the fourth corner is compared first: it shows that this vertex belongs
            // to the call before `fills` reads it.
            if (indices[i + 4] == corner + 3 && fills(corners) && isOpaque(corners) &&
                std::ranges::equal(indices.subspan(i, 6), ofQuad))
                firstSeen = call.firstIndex + uint32_t(i);
        }
    }
    return firstSeen;
}

void Painter::DrawFrame() {
    Graphics *graphics = Graphics::Current();
    const int now = FrameTime::FrameCount();
    // A skipped frame leaves `lastDrawn` as it was, which is how KeepPicture notices it.
    if (!graphics || !isOn || now <= keptUntil)
        return;
    lastDrawn = now;
    lastFrame = {};
    // False sorts before true, so cameras that draw into textures come first and their pictures
    // are ready for the screen's cameras. Within both kinds, the lower depth comes first.
    const auto turn = [](const Camera *camera) { return std::pair(!camera->TargetTexture(), camera->Depth()); };
    order.clear();
    // upper_bound puts a camera behind those of equal rank, which keeps their order in `cameras`.
    for (Camera *camera : cameras)
        order.insert(std::ranges::upper_bound(order, turn(camera), {}, turn), camera);
    // The cameras for the screen come last, so this means there are none. The screen is then
    // cleared here, because DrawOverlays doesn't clear it.
    if (order.empty() || order.back()->TargetTexture()) {
        const RenderTarget &screen = graphics->ScreenTarget();
        graphics->Begin(screen, ScreenArea::Window(), Color::Black);
        graphics->End(screen);
    }
    // The overlays are collected first, as they can hide what the cameras see: a loading screen does, for most of a
    // start.
    overlays.Begin(1);
    Collect(nullptr, overlays);
    const std::optional<uint32_t> firstSeen = FirstSeen(overlays, ScreenArea::Window(), *graphics);
    // Cameras with a target texture are always drawn in full, since an overlay doesn't cover their
    // texture.
    for (Camera *camera : order)
        Draw(*camera, firstSeen && !camera->TargetTexture());
    DrawOverlays(firstSeen.value_or(0));
    graphics->EndFrame();
}

void Painter::Draw(Camera &camera) {
    Graphics *graphics = Graphics::Current();
    if (!graphics)
        return;
    // Drawn outside DrawFrame, the camera knows of no overlay that hides it, so everything is
    // shown.
    Draw(camera, false);
    graphics->EndFrame();
}

void Painter::Draw(Camera &camera, bool isHidden) {
    const Rect pixels = camera.PixelRect();
    const Vector3 lowerEdge = camera.ViewportToWorldPoint({0.5f, 0, camera.NearClip()});
    const Vector3 upperEdge = camera.ViewportToWorldPoint({0.5f, 1, camera.NearClip()});
    // Pixels per world unit at the near plane: 1080 pixels for a height of 10 units give 108.
    // Bands use this for the one-pixel fade of their edges.
    batch.Begin(pixels.height / Math::Distance(lowerEdge, upperEdge));
    Collect(&camera, batch);

    Graphics *graphics = Graphics::Current();
    const RenderTarget &target = graphics->TargetOf(camera.TargetTexture());
    const RectInt viewport(Math::RoundToInt(pixels.Position()), Math::RoundToInt(pixels.Size()));
    graphics->Begin(target, viewport, camera.Clears() ? std::optional(camera.BackgroundColor()) : std::nullopt);
    // Starting at the end of the indices shows nothing of a hidden camera, but its target is still
    // begun and ended as usual.
    Show(batch, target, camera.Projection() * camera.WorldToCamera(), isHidden ? uint32_t(batch.Indices().size()) : 0);
}

void Painter::DrawOverlays(uint32_t firstSeen) {
    if (overlays.Calls().empty())
        return;
    const RenderTarget &screen = Graphics::Current()->ScreenTarget();
    const RectInt window = ScreenArea::Window();
    // No clear colour, so the cameras' picture stays visible beneath.
    Graphics::Current()->Begin(screen, window, std::nullopt);
    const Vector2 min = window.Min(), max = window.Max();
    // The view has some depth, since things on a canvas may be rotated out of its plane.
    Show(overlays, screen, Matrix4x4::Ortho(min.x, max.x, min.y, max.y, -max.y, max.y), firstSeen);
}

void Painter::Show(const Batch &shown, const RenderTarget &target, const Matrix4x4 &view, uint32_t firstSeen) {
    Graphics::Current()->Show(shown, view, firstSeen);
    Graphics::Current()->End(target);
    // Counts the whole batch, even the part before `firstSeen`.
    lastFrame.drawCalls += int(shown.Calls().size());
    lastFrame.vertices += int(shown.Vertices().size());
}

}

#pragma once

#include "Hostside/Drawing/Batch.h"
#include "Hostside/Drawing/Drawable.h"
#include "Hostside/Drawing/SpriteMask.h"

#include <unordered_map>
#include <vector>

namespace Hostside {

// Draws each frame: what every camera sees, then the overlays. It puts everything in order, places the masks and hands
// the batches to the graphics, where there are any.
class Painter final : public Target {
public:
    static Painter &Current();
    Painter();

    // Off while nobody looks: frames then do without their picture.
    bool isOn = true;

    // The screen stays as it is in this frame and the next ones, while what is to come is made in steps.
    void KeepPicture(int frames);

    // One camera by itself.
    void Draw(Camera &camera);
    // What the camera sees, or the overlays for none, in its order.
    void Collect(const Camera *camera, Batch &batch);

    struct Statistics {
        int drawCalls = 0;
        int vertices = 0;
    };
    // Of the frame drawn last, on the screen and in textures.
    const Statistics &LastFrame() const { return lastFrame; }

private:
    friend Camera;
    friend Drawable;
    friend SortingGroup;
    friend SpriteMask;

    // A drawable or a group, with its place in the group around it. Group 0 is everything.
    struct Item {
        int group;
        int layer;
        int order;
        uint32_t place;
        double distance;
        Drawable *drawable;
        // Of the group that this item is.
        int number;
    };
    struct Mask {
        SpriteMask *mask;
        int group;
    };

    void DrawFrame();
    void Draw(Camera &camera, bool isHidden);
    void DrawOverlays(uint32_t firstSeen);
    void Show(const Batch &shown, const class RenderTarget &target, const Matrix4x4 &view, uint32_t firstSeen);

    void Add(Drawable &drawable);
    void Remove(Drawable &drawable);
    SortingGroup *FindGroup(const Transform *transform) const;
    SortingGroup *GroupOf(Drawable &drawable) const;
    // Adds the group's own item when it is first asked for.
    int NumberOf(SortingGroup *group);

    void Look(const Camera *camera);
    double DistanceOf(const Vector3 &point) const;
    void AddItems(const Camera *camera);
    void AddMasks(const Camera *camera);
    void Sort();
    void DrawGroup(int group, const Camera *camera, Batch &batch);
    void DrawItem(const Item &item, const Camera *camera, Batch &batch);
    void PlaceMasks(Batch &batch);

    // In the order of enabling, with gaps until the next frame.
    std::vector<Drawable *> drawables;
    bool hasGaps = false;
    std::vector<SpriteMask *> masks;
    std::vector<Camera *> cameras;
    // The cameras as they take turns.
    std::vector<Camera *> order;
    std::unordered_map<const SceneObject *, SortingGroup *> groups;
    int groupChanges = 0;

    // What one camera sees.
    const Camera *viewer = nullptr;
    Vector3 eye;
    Vector3 view;
    std::vector<Item> items;
    // By group, where its items begin.
    std::vector<uint32_t> firstItems;
    int groupCount = 0;
    std::vector<Mask> usedMasks;
    // The masks that cover the present item, and those that the stencil buffer holds.
    std::vector<SpriteMask *> covering;
    std::vector<SpriteMask *> placed;
    int placedAt = 0;

    Batch batch;
    Batch overlays;
    Statistics lastFrame;
    int lastDrawn = -1;
    int keptUntil = -1;
};

}

using namespace Hostside;

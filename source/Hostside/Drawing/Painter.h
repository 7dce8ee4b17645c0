#pragma once

#include "Hostside/Drawing/Batch.h"
#include "Hostside/Drawing/Drawable.h"
#include "Hostside/Drawing/SpriteMask.h"

#include <unordered_map>
#include <vector>

namespace Hostside {

// Draws each frame: what every camera sees, then the overlays. It puts everything in order, places the masks and hands
// the batches to the graphics, if there are any.
class Painter final : public Target {
public:
    static Painter &Current();
    Painter();

    // Whether frames are drawn. Off while nobody looks.
    bool isOn = true;

    // Leaves the picture on the screen as it is in this frame and the next ones, while new content is made in steps.
    void KeepPicture(int frames);

    void Draw(Camera &camera);
    // Collects what the camera sees, in the order of drawing; for null, the overlays.
    void Collect(const Camera *camera, Batch &batch);

    struct Statistics {
        int drawCalls = 0;
        int vertices = 0;
    };
    // The statistics of the frame drawn last, on the screen and in textures.
    const Statistics &LastFrame() const { return lastFrame; }

private:
    friend Camera;
    friend Drawable;
    friend SortingGroup;
    friend SpriteMask;

    // A drawable or a group, with its place in the group around it. Group 0 contains everything.
    struct Item {
        int group;
        int layer;
        int order;
        uint32_t place;
        double distance;
        Drawable *drawable;
        // The group's number, if this item is a group.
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
    // Returns the group's number; 0 for null. Also adds the group to `items` if it isn't there yet.
    int NumberOf(SortingGroup *group);

    void Look(const Camera *camera);
    double DistanceOf(const Vector3 &point) const;
    void AddItems(const Camera *camera);
    void AddMasks(const Camera *camera);
    void Sort();
    void DrawGroup(int group, const Camera *camera, Batch &batch);
    void DrawItem(const Item &item, const Camera *camera, Batch &batch);
    void PlaceMasks(Batch &batch);

    // In the order of enabling. Drawables that were removed leave null until the next frame.
    std::vector<Drawable *> drawables;
    bool hasGaps = false;
    std::vector<SpriteMask *> masks;
    std::vector<Camera *> cameras;
    // The cameras in the order of drawing.
    std::vector<Camera *> order;
    std::unordered_map<const SceneObject *, SortingGroup *> groups;
    int groupChanges = 0;

    // The view of the camera that is being drawn.
    const Camera *viewer = nullptr;
    Vector3 eye;
    Vector3 view;
    std::vector<Item> items;
    // For each group, the index of its first item.
    std::vector<uint32_t> firstItems;
    int groupCount = 0;
    std::vector<Mask> usedMasks;
    // The masks that cover the current item, and the masks that the stencil buffer holds.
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

#pragma once

#include "Hostside/Drawing/Camera.h"
#include "Hostside/Drawing/SpriteRenderer.h"

#include <any>
#include <deque>

namespace Hostside {
class Label;
}

namespace LevelEditor {

// Photographs the views of blocks, for lists of those that have no picture. Whoever wants one makes the view, and
// destroys it afterwards; it is handed back at the root of its scene.
class BlockSnapshotTaker final : public Component {
public:
    using SnapshotAction = std::function<void(Owned<Texture2D> texture)>;
    struct QueuedSnapshotInfo {
        Ref<Transform> xform;
        // In pixels.
        Vector2 textureDim;
        // In cells of the board.
        Vector2 gridSize;
        Vector2 offset;
        SnapshotAction postSnapshotAction;
    };

    // The first cell lies where the object stands, and the rows go downwards.
    Owned<Texture2D> GetSnapshot(Transform &xform, const Vector2 &textureDim, const Vector2 &gridSize,
                                 const Vector2 &offset = {});
    // One in each frame, when it has been drawn. An object that is gone by then is passed over.
    void GetSnapshotDelayed(Transform &xform, const Vector2 &textureDim, const Vector2 &gridSize, const Vector2 &offset,
                            SnapshotAction postSnapshotAction);
    Camera *CameraComponent() const { return cameraComponent.Get(); }

    static void Describe(TypeDescription<BlockSnapshotTaker> type);

protected:
    void OnStart() override { StartRoutine(ProcessQueuedSnapshots()); }

private:
    Routine ProcessQueuedSnapshots();

    Ref<Transform> container;
    Ref<Camera> cameraComponent;
    float orthoSizeScale = 1;
    // How much is seen of the lowest and the highest elements, and their heights in cells.
    Vector2 orthoSizeRange{0.35f, 0.64f};
    Vector2 gridYRange{1, 2};
    std::deque<QueuedSnapshotInfo> snapshotQueue;
};

// Lets the camera beside it draw into a texture of a fixed size.
class BoardRenderTextureSetup final : public Component {
public:
    static void Describe(TypeDescription<BoardRenderTextureSetup> type);

protected:
    void OnCreated() override;

private:
    Vector2 textureDim{1024, 1024};
    Owned<RenderTexture> texture;
};

// What the board editor lays over a cell.
class BoardElementOverlay final : public Component {
public:
    // One of an equal or higher priority takes its place.
    int32_t curPriority = 0;
    Ref<Label> textMP;
    Ref<SpriteRenderer> sprite;

    static void Describe(TypeDescription<BoardElementOverlay> type);
};

// Attaches anything to an object.
class DataComponent final : public Component {
public:
    std::any data;

    static void Describe(TypeDescription<DataComponent> type);
};

}

#pragma once

#include "Hostside/Drawing/Camera.h"
#include "Hostside/Drawing/SpriteRenderer.h"

#include <any>
#include <deque>

namespace Hostside {
class Label;
}

namespace LevelEditor {

// Takes pictures of the views of blocks, for lists that show blocks without an icon. Afterwards a view has no parent,
// and the caller must destroy it.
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

    // Takes a picture of `xform`, a block's view that covers gridSize cells. The view's origin is in the middle of the
    // top left cell, plus `offset`.
    Owned<Texture2D> GetSnapshot(Transform &xform, const Vector2 &textureDim, const Vector2 &gridSize,
                                 const Vector2 &offset = {});
    // Queues a snapshot. One is taken at the end of each frame; objects that are gone by then are skipped.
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
    // The camera's size for the lowest and for the highest elements. gridYRange has the heights of these elements, in
    // cells.
    Vector2 orthoSizeRange{0.35f, 0.64f};
    Vector2 gridYRange{1, 2};
    std::deque<QueuedSnapshotInfo> snapshotQueue;
};

// Lets the camera on the same object draw into a texture of a fixed size.
class BoardRenderTextureSetup final : public Component {
public:
    static void Describe(TypeDescription<BoardRenderTextureSetup> type);

protected:
    void OnCreated() override;

private:
    Vector2 textureDim{1024, 1024};
    Owned<RenderTexture> texture;
};

// A text and a picture that the board editor lays over a cell.
class BoardElementOverlay final : public Component {
public:
    // An overlay of an equal or higher priority replaces this one.
    int32_t curPriority = 0;
    Ref<Label> textMP;
    Ref<SpriteRenderer> sprite;

    static void Describe(TypeDescription<BoardElementOverlay> type);
};

// A component that stores any data for its object.
class DataComponent final : public Component {
public:
    std::any data;

    static void Describe(TypeDescription<DataComponent> type);
};

}

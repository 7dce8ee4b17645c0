/*
 * Photographs block views with a camera into textures, at once or through a queue, and describes
 * the fields of some small components of the board. GetSnapshot places the view and the camera in
 * a shared container, so pictures are taken one after another. GetSnapshotDelayed only queues a
 * request, which the routine begun in OnStart later passes to GetSnapshot.
 */
#include "LevelEditor/Fields/BlockSnapshotTaker.h"

#include "Foundation/Describe.h"
#include "Hostside/Text/Label.h"

namespace LevelEditor {

Owned<Texture2D> BlockSnapshotTaker::GetSnapshot(Transform &xform, const Vector2 &textureDim, const Vector2 &gridSize,
                                                 const Vector2 &offset) {
    xform.SetParent(container.Get(), false);
    xform.SetLocalPosition({offset.x, offset.y, 0});

    Transform &place = *cameraComponent->GetTransform();
    // The origin is the middle of the top left cell and rows go down, so a grid of 3 by 2 cells
    // has its middle at (1, -0.5).
    const Vector3 middle((gridSize.x - 1) * 0.5f, (gridSize.y - 1) * -0.5f, 0);
    // Keeps the camera's depth within the container, so that it only moves across the board.
    const float depth = container->InverseTransformPoint(place.Position()).z;
    place.SetPosition(container->TransformPoint({middle.x, middle.y, depth}));
    // With the default ranges, a height of 1 gives size 0.35, 1.5 gives 0.495 and 2 gives 0.64,
    // before orthoSizeScale.
    const float height = Math::InverseLerp(gridYRange.x, gridYRange.y, gridSize.y);
    cameraComponent->SetOrthographicSize(Math::Lerp(orthoSizeRange.x, orthoSizeRange.y, height) * orthoSizeScale);

    const int width = int(textureDim.x), rows = int(textureDim.y);
    const Owned<RenderTexture> target = RenderTexture::Create(width, rows, "GetSnapshot");
    Owned<Texture2D> snapshot = Texture2D::Create(width, rows);
    cameraComponent->SetTargetTexture(target.get());
    cameraComponent->Render();
    snapshot->ReadPixels(target.get(), {0, 0, width, rows});
    snapshot->Apply();
    // Detaches the camera before the render texture is freed at the end of this method.
    cameraComponent->SetTargetTexture(nullptr);
    xform.SetParent(nullptr);
    return snapshot;
}

void BlockSnapshotTaker::GetSnapshotDelayed(Transform &xform, const Vector2 &textureDim, const Vector2 &gridSize,
                                            const Vector2 &offset, SnapshotAction postSnapshotAction) {
    snapshotQueue.push_back({&xform, textureDim, gridSize, offset, std::move(postSnapshotAction)});
}

Routine BlockSnapshotTaker::ProcessQueuedSnapshots() {
    while (true) {
        if (!snapshotQueue.empty()) {
            // Taken out of the queue before any wait, since requests can be added while the
            // routine is suspended.
            const QueuedSnapshotInfo next = std::move(snapshotQueue.front());
            snapshotQueue.pop_front();
            if (next.xform)
                co_await WaitForEndOfFrame();
            // Checked again because the object may have been destroyed during the wait.
            if (next.xform) {
                Owned<Texture2D> texture = GetSnapshot(*next.xform, next.textureDim, next.gridSize, next.offset);
                if (next.postSnapshotAction)
                    next.postSnapshotAction(std::move(texture));
            }
        }
        co_await NextFrame();
    }
}

void BlockSnapshotTaker::Describe(TypeDescription<BlockSnapshotTaker> type) {
    using Taker = BlockSnapshotTaker;
    type.Base<Component>()
        .Fields<&Taker::container, &Taker::cameraComponent, &Taker::orthoSizeScale, &Taker::orthoSizeRange,
                &Taker::gridYRange>();
}
DESCRIBED_TYPE(BlockSnapshotTaker, "LevelEditor.BlockSnapshotTaker")

void BoardRenderTextureSetup::OnCreated() {
    // The component owns the texture, as the camera goes on drawing into it.
    texture = RenderTexture::Create(int(textureDim.x), int(textureDim.y), "BoardRenderTextureSetup");
    GetComponent<Camera>()->SetTargetTexture(texture.get());
}

void BoardRenderTextureSetup::Describe(TypeDescription<BoardRenderTextureSetup> type) {
    type.Base<Component>().Fields<&BoardRenderTextureSetup::textureDim>();
}
DESCRIBED_TYPE(BoardRenderTextureSetup, "LevelEditor.BoardRenderTextureSetup")

void BoardElementOverlay::Describe(TypeDescription<BoardElementOverlay> type) {
    type.Base<Component>()
        .Fields<&BoardElementOverlay::curPriority, &BoardElementOverlay::textMP, &BoardElementOverlay::sprite>();
}
DESCRIBED_TYPE(BoardElementOverlay, "LevelEditor.BoardElementOverlay")

void DataComponent::Describe(TypeDescription<DataComponent> type) { type.Base<Component>(); }
DESCRIBED_TYPE(DataComponent, "LevelEditor.DataComponent")

}

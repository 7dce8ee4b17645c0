#pragma once

#include "Hostside/Drawing/Camera.h"
#include "Hostside/Drawing/Mesh.h"
#include "SecondEngine/BoxSmash/Orders.h"
#include "SecondEngine/Presentation/BoardController.h"
#include "SecondEngine/Presentation/Tweens.h"
#include "SecondEngine/Presentation/ViewParts.h"

namespace PuzzleGame::BoxSmash {

// The little box around a block. It comes from a pool, which hides boxes that aren't used.
class BoxView final : public Component, public IHostsidePoolMember {
public:
    void OnActionOnGet() override { Host()->SetActive(true); }
    void OnActionOnRelease() override { Host()->SetActive(false); }

    static void Describe(TypeDescription<BoxView> type);
};

// Shows a little box around every block, and the remaining time of helpers: blocks that disappear after a while.
class BoxSmashBoardController final : public Component {
public:
    void OnInitialSetup(const Ref<PuzzleGame::BoardState> &boardState);
    void OnCreateBlockController(const Ref<BlockController> &blockController);
    void OnReleaseBlockController(const Ref<BlockController> &blockController);

    static void Describe(TypeDescription<BoxSmashBoardController> type);

private:
    // The scale of a block's picture in its box.
    float inBoxScale = 1;
    Ref<BoxView> box;
    Ref<Trait> helperTrait;
    Ref<HelperController> helperController;

    std::optional<SceneObjectPool<BoxView>> boxPool;
    std::optional<SceneObjectPool<HelperController>> helperControllerPool;
};

// A small picture on its way to a card.
class CollectionEffect final : public Component, public IHostsidePoolMember {
public:
    void Initialize(Sprite *picture) { sprite->SetSprite(picture); }

    void OnActionOnGet() override { Host()->SetActive(true); }
    void OnActionOnRelease() override { Host()->SetActive(false); }

    static void Describe(TypeDescription<CollectionEffect> type);

private:
    Ref<SpriteRenderer> sprite;
};

// Lets a picture of each breaking block fly to the cards that ask for such blocks.
class OrderCollector final : public Component {
public:
    void OnBreak(const Ref<BlockController> &blockController);

    static void Describe(TypeDescription<OrderCollector> type);

private:
    struct Flight {
        Reference::Tween tween;
        Ref<CollectionEffect> effect;
        Ref<BlockGoalController> goal;
    };

    void OnUpdate() override;

    // Seconds per unit of distance.
    float collectionSpeed = 1;
    std::vector<Ref<BlockGoalController>> blockGoalControllers;
    Ref<CollectionEffect> collectionEffect;

    std::optional<SceneObjectPool<CollectionEffect>> collectionEffectPool;
    std::vector<Flight> flights;
};

// A corner or an edge of the triangle between the tapped blocks.
class TriangleElement final : public Component {
public:
    Hostside::SpriteRenderer *SpriteRenderer() const { return spriteRenderer.Get(); }
    void Show() { animation->Play(showAnim->Name()); }
    void Hide() { animation->Play(hideAnim->Name()); }
    void SetColor(const Color &color) { spriteRenderer->SetColor(color); }

    static void Describe(TypeDescription<TriangleElement> type);

private:
    Ref<Hostside::SpriteRenderer> spriteRenderer;
    Ref<ClipPlayer> animation;
    Ref<AnimationClip> showAnim, hideAnim;
};

// The filled area of a triangle.
class TriangleMesh final : public Component {
public:
    void CreateMesh(const Vector3 &corner0, const Vector3 &corner1, const Vector3 &corner2);
    void Show() { animation->Play(showAnim->Name()); }
    void Hide() { animation->Play(hideAnim->Name()); }
    // Sets the colour but keeps the alpha, which the clips animate.
    void SetColor(const Color &newColor) { color = {newColor.r, newColor.g, newColor.b, color.a}; }
    void SetAlpha(float alpha);

    static void Describe(TypeDescription<TriangleMesh> type);

private:
    void OnUpdate() override;

    Ref<MeshFilter> meshFilter;
    Ref<MeshRenderer> meshRenderer;
    Ref<ClipPlayer> animation;
    Ref<AnimationClip> showAnim, hideAnim;
    Color color = Color::White;
    Owned<Mesh> mesh;
};

// Draws the triangle that the player taps.
class TriangleEffects final : public Component {
public:
    void OnSelected(const Vector3Int &cell);
    void OnDeselected(const Vector3Int &) { CleanupTriangle(); }
    void OnMatchedTriangleVertices(const std::vector<Block> &blocks);
    // In world coordinates.
    Vector3 GetCenter(const Vector3Int &cell) const;
    void CleanupTriangle();

    // Lines (in world coordinates) and squares on the board, for debugging. They disappear after lineDuration.
    void DrawLine(const Vector3 &from, const Vector3 &to, const Color &lineColor) const;
    void DrawBox(const Vector3Int &cell, const Color &lineColor, float size) const;
    void DrawBox(const Vector3 &center, const Color &lineColor, float size) const;

    static void Describe(TypeDescription<TriangleEffects> type);

private:
    TriangleElement &Create(const Ref<TriangleElement> &prototype, const Vector3 &position);
    void CreateTriangleEdge(const TriangleElement &from, const TriangleElement &to);

    // In seconds.
    float lineDuration = 3;
    bool debugDraw = false;
    Ref<Transform> boardParent;
    Ref<TriangleElement> pointTemplate, edgeTemplate;
    Ref<TriangleMesh> fillTemplate;
    // Added to the length of an edge, in pixels of the edge's picture.
    float edgeLengthOffset = 0;
    // The seconds until a hidden triangle is destroyed.
    float destroyDelay = 0;
    // By the block's colour; the first also serves blocks without a colour.
    std::vector<Color> colors;
    Ref<BoardSimulator> simulator;
    Ref<Trait> colorTrait;

    std::vector<Ref<TriangleElement>> points, edges;
    Ref<TriangleMesh> fill;
    Color color = Color::White;
};

}

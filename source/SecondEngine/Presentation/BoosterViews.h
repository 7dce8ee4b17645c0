#pragma once

#include "SecondEngine/Breaking/BoosterMechanic.h"
#include "SecondEngine/Core/AssetMap.h"
#include "SecondEngine/Core/Directions.h"
#include "SecondEngine/Core/Pauser.h"
#include "SecondEngine/Presentation/BoardController.h"
#include "SecondEngine/Presentation/TapDetectors.h"
#include "SecondEngine/Presentation/Tweens.h"

namespace PuzzleGame {

// Lets the player aim a booster: once it is chosen, the next tap on a tile is for the booster, unless the player
// cancels.
class BoostersUI final : public Component {
public:
    // Raised when the player begins to aim a booster, and when he stops. Content files connect them to a Pauser, which
    // hides the objects meanwhile.
    OrderedEvent<Pauser::Objects, Ref<Component>> pauseAll, unpauseAll;

    void SetPattern(const Ref<SceneObject> &button);
    void Apply(const Vector3Int &cell);
    void OnCancel();

    static void Describe(TypeDescription<BoostersUI> type);

protected:
    void OnCreated() override;

private:
    struct Choice {
        // The button that chooses the booster.
        Ref<SceneObject> button;
        Ref<BreakerPattern> pattern;

        static void Describe(TypeDescription<Choice> type);
    };

    Ref<TileTapDetector> tileTapDetector;
    std::vector<Choice> boosterMap;
    AssetMap<BreakerPattern, Ref<BoosterMechanic>> boosterControllerMap;
    // The objects that are inactive while the player aims a booster, such as the detector of drags.
    Pauser::Objects toPause;
    Ref<BreakerPattern> pattern;
};

// Carries two blocks to each other's place, one after the other.
class SwapBoosterView final : public Component {
public:
    void TapApply(const Vector3Int &cell);
    void UntapApply(const Vector3Int &cell);
    void Apply(const std::vector<Vector3Int> &cells, const Ref<BreakerPattern> &pattern);

    static void Describe(TypeDescription<SwapBoosterView> type);

private:
    Routine Swap(Vector3Int cell0, Vector3Int cell1, float seconds);
    Routine Carry(Vector3Int from, Vector3Int to, const AnimationCurve &yOffsetCurve, float seconds);

    Ref<Reference::BoardController> boardController;
    Ref<Transform> boardView;
    // The mark on the first block, and the object that carries both blocks.
    Ref<SceneObject> tapVfxViewTemplate, swapperViewTemplate;
    AnimationCurve yOffsetCurve0, yOffsetCurve1;
    int32_t captureSpriteSortingOrder = 0;

    Ref<SceneObject> tapVfxView, swapperView;
    RoutineCurveTween tween;
};

// Shows the spoon: it flies to the cell, strikes, and flies back.
class SpoonBoosterView final : public Component {
public:
    void Apply(const std::vector<Vector3Int> &cells, const Ref<BreakerPattern> &pattern);
    // Called by the clip of the strike.
    void OnSpoonHitBlock() { spoonHitBlock = true; }

    static void Describe(TypeDescription<SpoonBoosterView> type);

protected:
    void OnCreated() override;

private:
    Routine Strike(Vector3 destination, float seconds);

    // In units of the world for each second.
    float speed = 10;
    Ref<ClipPlayer> animation;
    Ref<AnimationClip> whackItClip;
    Ref<SceneObject> spoonTemplate;

    RoutineTween tween;
    Ref<SceneObject> spoon;
    bool spoonHitBlock = false;
};

// Draws nothing: the spoon needs no preview, since it hits the tapped cell itself.
class SpoonPatternDrawer final : public Component {
public:
    void Draw(const std::vector<Vector3Int> &, const Ref<BreakerPattern> &) {}

    static void Describe(TypeDescription<SpoonPatternDrawer> type);
};

// Draws debug lines from block to block, along the player's drag.
class LineDragEffect final : public Component {
public:
    void OnDrag(const DualVector3Int &drag);
    void OnUndoDrag(const DualVector3Int &drag);
    void OnDeselected(const std::vector<Vector3Int> &) {}
    Color GetColor(int32_t value) const;

    static void Describe(TypeDescription<LineDragEffect> type);

private:
    void DrawLine(const DualVector3Int &drag, const Color &color, float seconds) const;

    Ref<BoardSimulator> simulator;
    // In seconds.
    float lineDuration = 5, undoDuration = 1;
    Ref<Transform> boardParent;
    Ref<Trait> colorTrait;
    Color orange{1, 0.4f, 0, 1};
    Color purple{0.62f, 0.12f, 0.94f, 1};
};

}

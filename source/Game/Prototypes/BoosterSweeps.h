#pragma once

#include "Engine/UI/Views/AnimatorView.h"
#include "SecondEngine/Breaking/BreakerPattern.h"
#include "SecondEngine/Presentation/BoardController.h"
#include "SecondEngine/Presentation/Tweens.h"

namespace MatchGame {
class EffectorController;
}

// Components that show boosters on boards of the second engine. Their Apply handles the event that a booster's rule
// raises when it begins.
namespace Tarrowby {

class PastryBagEffectorControllerDefinition;
class RollingPinEffectorControllerDefinition;
class WoodenSpoonEffectorControllerDefinition;

// A view that passes over the board through the chosen cell, and disappears.
class BoosterSweepView : public Component {
public:
    void Apply(const std::vector<Vector3Int> &cells, const Ref<PuzzleGame::BreakerPattern> &pattern);

    static void Describe(TypeDescription<BoosterSweepView> type);

protected:
    struct Way {
        Vector3 from, to;
    };
    virtual Way WayOver(const Vector3Int &cell) const = 0;

private:
    Routine Sweep(Vector3Int cell, float delay, Ref<Norvex::AnimatorView> view);

    Ref<PuzzleGame::Reference::BoardController> boardController;
    Ref<Norvex::AnimatorView> viewTemplate;
    PuzzleGame::RoutineTween tween;
};

class PastryBagView final : public BoosterSweepView {
public:
    static constexpr float MAX_HEIGHT = 9;
    static void Describe(TypeDescription<PastryBagView> type);

protected:
    Way WayOver(const Vector3Int &cell) const override;
};

class RollingPinView final : public BoosterSweepView {
public:
    static constexpr float MAX_WIDTH = 9;
    static void Describe(TypeDescription<RollingPinView> type);

protected:
    Way WayOver(const Vector3Int &cell) const override;
};

// Lets a PuzzleGame board show boosters with the views that were made for MatchGame.
class BoosterViewBridge : public Component {
public:
    static void Describe(TypeDescription<BoosterViewBridge> type);

protected:
    void Show(const std::shared_ptr<MatchGame::EffectorController> &effector) const;

private:
    Ref<Transform> boardView;
    Vector3 effectViewLocalScale = Vector3::One;
};

class PastryBagViewBridge final : public BoosterViewBridge {
public:
    void Apply(const std::vector<Vector3Int> &cells, const Ref<PuzzleGame::BreakerPattern> &pattern);

    static void Describe(TypeDescription<PastryBagViewBridge> type);

private:
    // Returns the y of the highest cell in this cell's column that the booster reaches; if it reaches none, the y just
    // below the board.
    int32_t TopOf(const Vector3Int &cell) const;

    Ref<PuzzleGame::Reference::BoardController> boardController;
    Ref<PastryBagEffectorControllerDefinition> pastryBagEffectorControllerDefinition;
    // The booster doesn't reach cells with this trait.
    Ref<PuzzleGame::Trait> skipMaxYTrait;
};

class RollingPinViewBridge final : public BoosterViewBridge {
public:
    void Apply(const std::vector<Vector3Int> &cells, const Ref<PuzzleGame::BreakerPattern> &pattern);

    static void Describe(TypeDescription<RollingPinViewBridge> type);

private:
    Ref<PuzzleGame::Reference::BoardController> boardController;
    Ref<RollingPinEffectorControllerDefinition> rollingPinEffectorControllerDefinition;
};

class SpoonBoosterViewBridge final : public BoosterViewBridge {
public:
    void Apply(const std::vector<Vector3Int> &cells, const Ref<PuzzleGame::BreakerPattern> &pattern);
    void OnSpoonHitBlock() { spoonHitBlock = true; }

    static void Describe(TypeDescription<SpoonBoosterViewBridge> type);

private:
    Vector3 startPosition;
    Ref<WoodenSpoonEffectorControllerDefinition> woodenSpoonEffectorControllerDefinition;
    bool spoonHitBlock = false;
};

}

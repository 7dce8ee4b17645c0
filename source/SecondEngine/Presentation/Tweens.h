#pragma once

#include "Foundation/Curve.h"
#include "Hostside/Scene/EventList.h"
#include "Hostside/Scene/Transform.h"
#include "SecondEngine/Core/Queue.h"

namespace PuzzleGame {

// Moves an object to a place beside its parent. A routine waits for it; a new move on the same tween begins where the
// object stands.
//
//     tween.Initialize(*view, 0.5f, destination);
//     co_await tween.RunAndWait();
class RoutineTween : public Target {
public:
    virtual ~RoutineTween() = default;

    Signal<RoutineTween> onStep;

    void Initialize(Transform &moved, float seconds, const Vector3 &newDestination);
    // One frame. False once it has arrived.
    bool Step();
    Routine RunAndWait();
    virtual void Reset();

protected:
    // The place at a part of the way, from 0 to 1.
    virtual Vector3 StepPosition(const Vector3 &from, const Vector3 &to, float part) const;

private:
    Ref<Transform> transform;
    float duration = 0;
    float elapsedTime = 0;
    Vector3 origin, destination;
    bool isDone = false;
    // Counts the moves: whoever waits for an earlier one has waited long enough.
    uint32_t moves = 0;
};

// On a way that curves bend.
class RoutineCurveTween final : public RoutineTween {
public:
    AnimationCurve xOffsetCurve, yOffsetCurve, zOffsetCurve;

    void Reset() override;

protected:
    Vector3 StepPosition(const Vector3 &from, const Vector3 &to, float part) const override;
};

// Calls back at whole seconds after its start.
class Sequencer final : public Component {
public:
    struct Event {
        int32_t time = 0;
        EventList event;

        static void Describe(TypeDescription<Event> type);
    };

    void Reset();

    static void Describe(TypeDescription<Sequencer> type);

protected:
    void OnStart() override { Reset(); }

private:
    void OnUpdate() override;

    // Begins anew after the last one. Without it the component switches itself off.
    bool loop = false;
    std::vector<Event> events;
    Queue<size_t> queue;
    float elapsedTime = 0;
};

// Switches between things of which one is chosen.
class Selector {
public:
    struct Selection {
        std::string name;
        EventList select, unSelect;

        static void Describe(TypeDescription<Selection> type);
    };

    void Start() { Select(0); }
    void Select(int32_t index);
    // Only counts on; nothing is called.
    void Increment();

    static void Describe(TypeDescription<Selector> type);

private:
    std::vector<Selection> selections;
    std::optional<int32_t> selectionId;
};

// Shows one template after the other.
class Showcase final : public Component {
public:
    void Next();

    static void Describe(TypeDescription<Showcase> type);

protected:
    void OnStart() override { Next(); }

private:
    std::vector<Ref<SceneObject>> prototypes;
    // With its name.
    EventList instantiated;
    int32_t index = -1;
    Ref<SceneObject> instance;
};

}

namespace PuzzleGame::Reference {

// Moves an object through the world. Its owner advances it in each frame.
class Tween final {
public:
    // Without an origin it starts where the object stands.
    void Initialize(Transform &moved, float seconds, const Vector3 &newDestination, std::optional<Vector3> from = {},
                    Action completed = {});
    // False once it is over.
    bool Update();
    void Reset();

private:
    Ref<Transform> transform;
    Vector3 origin, destination;
    float duration = 0;
    float elapsedTime = 0;
    Action onComplete;
    bool initialized = false;
};

}

#pragma once

#include "Foundation/Curve.h"
#include "Hostside/Scene/EventList.h"
#include "Hostside/Scene/Transform.h"
#include "SecondEngine/Core/Queue.h"

namespace PuzzleGame {

// Moves an object to another local position. A routine waits for it; a new move on the same tween begins where the
// object stands.
//
//     tween.Initialize(*view, 0.5f, destination);
//     co_await tween.RunAndWait();
class RoutineTween : public Target {
public:
    virtual ~RoutineTween() = default;

    Signal<RoutineTween> onStep;

    void Initialize(Transform &moved, float seconds, const Vector3 &newDestination);
    // Moves by one frame. False once the object has arrived.
    bool Step();
    Routine RunAndWait();
    virtual void Reset();

protected:
    // Returns the position of the object on its way. `part` is the share of the way that is done, from 0 to 1.
    virtual Vector3 StepPosition(const Vector3 &from, const Vector3 &to, float part) const;

private:
    Ref<Transform> transform;
    float duration = 0;
    float elapsedTime = 0;
    Vector3 origin, destination;
    bool isDone = false;
    // Counts the moves, so that a routine that waits for an earlier move stops waiting when a new one begins.
    uint32_t moves = 0;
};

// A tween whose path is bent by curves.
class RoutineCurveTween final : public RoutineTween {
public:
    AnimationCurve xOffsetCurve, yOffsetCurve, zOffsetCurve;

    void Reset() override;

protected:
    Vector3 StepPosition(const Vector3 &from, const Vector3 &to, float part) const override;
};

// Calls events at whole seconds after its start.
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

    // Starts again after the last event. If false, the component switches itself off then.
    bool loop = false;
    std::vector<Event> events;
    Queue<size_t> queue;
    float elapsedTime = 0;
};

// Switches between selections: Select calls the `unSelect` events of the former one, and the `select` events of the new
// one.
class Selector {
public:
    struct Selection {
        std::string name;
        EventList select, unSelect;

        static void Describe(TypeDescription<Selection> type);
    };

    void Start() { Select(0); }
    void Select(int32_t index);
    // Goes on to the next selection without raising its events.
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
    // Called with the name of the new object.
    EventList instantiated;
    int32_t index = -1;
    Ref<SceneObject> instance;
};

}

namespace PuzzleGame::Reference {

// Moves an object in world coordinates. The owner calls Update() in each frame.
class Tween final {
public:
    // Without `from` the object starts where it stands.
    void Initialize(Transform &moved, float seconds, const Vector3 &newDestination, std::optional<Vector3> from = {},
                    Action completed = {});
    // Moves the object by one frame. Returns false once it has arrived.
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

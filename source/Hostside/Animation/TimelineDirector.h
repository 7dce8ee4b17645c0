#pragma once

#include "Hostside/Animation/AnimationLoop.h"
#include "Hostside/Animation/Timeline.h"
#include "Hostside/Scene/Component.h"
#include "Hostside/Scene/EventList.h"
#include "Hostside/Scene/SceneObject.h"

#include <map>
#include <memory>
#include <string>
#include <vector>

namespace Hostside {

// Receives the signals of the timelines that play on its object: { "signals": { "Landed": [{ "target": "Dust", "call":
// "Play" }] } }. Subclasses may react to signals in code.
class SignalReceiver : public Component {
public:
    virtual void OnSignal(const std::string &name);

    static void Describe(TypeDescription<SignalReceiver> type);

private:
    std::map<std::string, EventList> signals;
};

enum class TimelineUpdate { GameTime, Manual };

// Plays a timeline on its object.
class TimelineDirector final : public Component, public Animated {
public:
    TimelineDirector();
    ~TimelineDirector() override;

    Hostside::Timeline *Timeline() const { return timeline.Get(); }
    // Also stops the timeline that is playing.
    void SetTimeline(Hostside::Timeline *newTimeline);
    bool PlaysOnAwake() const { return playsOnAwake; }
    void SetPlaysOnAwake(bool plays) { playsOnAwake = plays; }
    TimelineUpdate UpdateMode() const { return updateMode; }
    void SetUpdateMode(TimelineUpdate mode) { updateMode = mode; }
    // The speed of everything that the director plays.
    float RootSpeed() const { return rootSpeed; }
    void SetRootSpeed(float speed) { rootSpeed = speed; }

    // Plays from the current time on.
    void Play();
    // Goes back to the beginning and to normal speed. What the timeline has moved stays as it is.
    void Stop();
    bool IsPlaying() const { return isPlaying; }
    // OnPlayed is raised within Play; OnStopped within Stop, and at the end of the timeline.
    Signal<TimelineDirector, TimelineDirector *> OnPlayed;
    Signal<TimelineDirector, TimelineDirector *> OnStopped;

    float Duration() const;
    float Time() const { return float(time); }
    // Takes effect with the next frame or Evaluate().
    void SetTime(float seconds) { time = seconds; }
    // Shows everything as it is at the current time, playing or not.
    void Evaluate() { Show(0); }

    // Finds what the timeline refers to by name: a binding of the director, or else the object at this path below the
    // director's object. An empty name means the director's own object. If T is a component, it is looked up on the
    // object found.
    template <typename T>
    T *Resolve(std::string_view name) const {
        Object *found = Find(name);
        if constexpr (!std::is_same_v<T, SceneObject>) {
            if (const auto *object = dynamic_cast<SceneObject *>(found))
                return object->GetComponent<T>();
        }
        return dynamic_cast<T *>(found);
    }
    void Bind(std::string_view name, Object *object) { bindings[std::string(name)] = object; }

    static void Describe(TypeDescription<TimelineDirector> type);

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    struct Playable;
    struct Graph;

    void Animate(float deltaTime) override;
    void Show(float deltaTime);
    void SendSignals(double after, double upTo);
    void BuildGraph();
    void EndGraph();
    Object *Find(std::string_view name) const;

    Ref<Hostside::Timeline> timeline;
    std::map<std::string, Ref<Object>> bindings;
    bool playsOnAwake = true;
    TimelineUpdate updateMode = TimelineUpdate::GameTime;

    bool isPlaying = false;
    float rootSpeed = 1;
    double time = 0;
    // The time that the last frame has shown.
    double shownTime = 0;
    int startFrame = -1;
    // The parts of the timeline that plays. Shared, since it must outlive the callbacks that end it.
    std::shared_ptr<Graph> graph;
};

}

using namespace Hostside;

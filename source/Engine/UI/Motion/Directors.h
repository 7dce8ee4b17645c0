#pragma once

#include "Engine/UI/Binding/OneShotAction.h"
#include "Hostside/Animation/TimelineDirector.h"

#include <deque>

namespace Norvex {

// Something that plays for a while, and can be hurried. Times are seconds.
class IDirector {
public:
    virtual ~IDirector() = default;

    virtual void SetActive(bool isActive) = 0;
    virtual bool IsPlaying() const = 0;
    virtual float Duration() const = 0;
    virtual float Time() const = 0;
    virtual void Play() = 0;
    // It still plays to its end, but so fast that this takes no longer.
    virtual void Stop(float stopDuration) = 0;
    virtual void Dispose() = 0;
};

// Plays one timeline.
class PlayableDirectorController final : public SignalReceiver, public IDirector {
public:
    OneShotAction<> OnPlay;
    OneShotAction<> OnStop;

    // All three concern its scene object.
    bool IsActive() const { return Host()->IsActiveInHierarchy(); }
    void SetActive(bool isActive) override { Host()->SetActive(isActive); }
    void Dispose() override { Destroy(Host()); }

    bool IsPlaying() const override { return isPlaying; }
    float Duration() const override { return playableDirector ? playableDirector->Duration() : 0; }
    float Time() const override { return playableDirector ? playableDirector->Time() : 0; }
    void SetTime(float seconds);
    void SetSpeed(float speed) { playableDirector->SetRootSpeed(speed); }
    // Without a director it is over at once.
    void Play() override;
    void Stop(float stopDuration) override;

    template <typename T>
    T *GetParameterSet() const {
        return GetComponent<T>();
    }

    static void Describe(TypeDescription<PlayableDirectorController> type);

protected:
    void OnCreated() override;

private:
    void OnDirectorPlayed(TimelineDirector *);
    void OnDirectorStopped(TimelineDirector *);

    // By default the one beside it.
    Ref<TimelineDirector> playableDirector;
    bool isPlaying = false;
};

// Starts others one after another, at an interval.
class SeriesDirector final : public Component, public IDirector {
public:
    OneShotAction<> OnPlay;
    OneShotAction<> OnStop;
    Signal<SeriesDirector, IDirector *> OnPlayMember;
    // Not for those that were playing when the series was hurried.
    Signal<SeriesDirector, IDirector *> OnMemberStopped;

    float playInterval = 0.5f;
    // Above 0, the series is hurried so that it takes no longer.
    float maxDuration = -1;

    // It is inactive until its turn.
    void Enqueue(IDirector &director);
    bool IsComplete() const { return queuedDirectors.empty() && activeDirectors.empty(); }

    bool IsActive() const { return Host()->IsActiveInHierarchy(); }
    void SetActive(bool isActive) override { Host()->SetActive(isActive); }
    void Dispose() override { Destroy(Host()); }

    bool IsPlaying() const override { return isPlaying; }
    // An estimate, from what has not ended yet.
    float Duration() const override;
    float Time() const override { return time; }
    void Play() override;
    void Stop(float stopDuration) override;

    template <typename T>
    T *GetParameterSet() const {
        return GetComponent<T>();
    }

    static void Describe(TypeDescription<SeriesDirector> type);

private:
    void OnUpdate() override;
    void DropStoppedMembers();
    void PlayNextMember();

    std::deque<Ref<IDirector>> queuedDirectors;
    std::vector<Ref<IDirector>> activeDirectors;
    bool isPlaying = false;
    // The series' own time runs faster by the scale.
    float stopTimeScale = 1;
    float time = 0;
    float nextPlaytime = 0;
};

}

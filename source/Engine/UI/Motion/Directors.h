#pragma once

#include "Engine/UI/Binding/OneShotAction.h"
#include "Hostside/Animation/TimelineDirector.h"

#include <deque>

namespace Norvex {

// Something that is played for a while, and can be sped up. Times are in seconds.
class IDirector {
public:
    virtual ~IDirector() = default;

    virtual void SetActive(bool isActive) = 0;
    virtual bool IsPlaying() const = 0;
    virtual float Duration() const = 0;
    virtual float Time() const = 0;
    virtual void Play() = 0;
    // Plays the rest within this time, faster if necessary.
    virtual void Stop(float stopDuration) = 0;
    virtual void Dispose() = 0;
};

// Plays one timeline.
class PlayableDirectorController final : public SignalReceiver, public IDirector {
public:
    OneShotAction<> OnPlay;
    OneShotAction<> OnStop;

    // These functions apply to the whole scene object.
    bool IsActive() const { return Host()->IsActiveInHierarchy(); }
    void SetActive(bool isActive) override { Host()->SetActive(isActive); }
    void Dispose() override { Destroy(Host()); }

    bool IsPlaying() const override { return isPlaying; }
    float Duration() const override { return playableDirector ? playableDirector->Duration() : 0; }
    float Time() const override { return playableDirector ? playableDirector->Time() : 0; }
    void SetTime(float seconds);
    void SetSpeed(float speed) { playableDirector->SetRootSpeed(speed); }
    // Ends at once if there is no timeline director.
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

    // By default the one on the same object.
    Ref<TimelineDirector> playableDirector;
    bool isPlaying = false;
};

// Starts other directors one after another, at an interval.
class SeriesDirector final : public Component, public IDirector {
public:
    OneShotAction<> OnPlay;
    OneShotAction<> OnStop;
    Signal<SeriesDirector, IDirector *> OnPlayMember;
    // Not raised for members that were being played when Stop was called.
    Signal<SeriesDirector, IDirector *> OnMemberStopped;

    float playInterval = 0.5f;
    // If above 0, the series is sped up so that it doesn't take longer.
    float maxDuration = -1;

    // Adds the director to the series. It stays inactive until its turn.
    void Enqueue(IDirector &director);
    bool IsComplete() const { return queuedDirectors.empty() && activeDirectors.empty(); }

    bool IsActive() const { return Host()->IsActiveInHierarchy(); }
    void SetActive(bool isActive) override { Host()->SetActive(isActive); }
    void Dispose() override { Destroy(Host()); }

    bool IsPlaying() const override { return isPlaying; }
    // Estimated for directors that have not ended yet.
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
    // The factor by which Stop has sped up the series.
    float stopTimeScale = 1;
    float time = 0;
    float nextPlaytime = 0;
};

}

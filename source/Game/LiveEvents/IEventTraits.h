#pragma once

#include "Engine/LiveEvents/IEventModel.h"
#include "Engine/Utilities/ModelManager.h"
#include "Foundation/Time.h"

namespace Tarrowby {

// What events of any family may be besides.

// Where an event is put forward, as bits.
enum class FeaturedEventType : int32_t { None = 0, WelcomeScreen = 1, Badge = 2, InGameBanner = 4 };

class IFeaturedEvent {
public:
    virtual ~IFeaturedEvent() = default;
    virtual FeaturedEventType IsFeatured() const = 0;

    // In every one of these places.
    bool IsFeaturedIn(FeaturedEventType places) const {
        return (int32_t(IsFeatured()) & int32_t(places)) == int32_t(places);
    }
};

class IProgressEvent {
public:
    virtual ~IProgressEvent() = default;
    virtual bool CanMakeProgressOnLevelWin() = 0;
    // The player has seen how far it has come.
    virtual void RefreshLastProgress() {}
};

// A component of an event that counts what the player has done in a level.
class IEventTracking {
public:
    virtual ~IEventTracking() = default;
    virtual void Progress(Norvex::IEventModel &model) = 0;
};

class ICanShowProgress {
public:
    virtual ~ICanShowProgress() = default;
    virtual bool CanShowProgress() = 0;
};

class IEventStartPopup {
public:
    virtual ~IEventStartPopup() = default;
    virtual bool CanShowEventStartPopup() = 0;
};

class IComingSoon {
public:
    virtual ~IComingSoon() = default;
    virtual bool CanShowComingSoon() const = 0;
};

class IOptInReminder {
public:
    virtual ~IOptInReminder() = default;
    virtual bool CanShowOptInReminder() const = 0;
};

class IStandardizedState {
public:
    virtual ~IStandardizedState() = default;
    virtual bool EventWasStarted() const = 0;
    virtual void SetEventWasStarted(bool value) = 0;
    virtual bool IsTerminated() const = 0;
    virtual void SetIsTerminated(bool value) = 0;
    // Levels that were loaded while it was switched off, and not terminated yet.
    virtual int32_t TerminateLevelsPlayed() const = 0;
    virtual void SetTerminateLevelsPlayed(int32_t value) = 0;
    // Its popup is still to show that it has ended.
    virtual bool PendingAutoPopOnEndState() const = 0;
    virtual void SetPendingAutoPopOnEndState(bool value) = 0;
};

// It explains itself the first time.
class IEventFTUE {
public:
    virtual ~IEventFTUE() = default;
    virtual bool HasShownFTUE() const = 0;
    virtual void SetHasShownFTUE(bool has) = 0;
};

// Where the player stands in one of an event's tasks.
enum class EventTaskState : int32_t { Invalid, Locked, NotStarted, Prerequisite, InProgress, Won, Lost };

// An event that the live-event servers run.
enum class GemUserEventState : int32_t { Upcoming, Ready, AwaitingGroup, InProgress, Completed, Rewarded };

class IGemModel : public virtual Norvex::IEventModel {
public:
    virtual GemUserEventState UserEventState() const = 0;
    // When the player's part in it ends, in UTC. Some have no end.
    virtual std::optional<DateTime> UserEventEndsAt() const { return std::nullopt; }
};

class IGemModelManager : public virtual Norvex::IModelManager {};

}

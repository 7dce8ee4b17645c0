#pragma once

#include "Engine/LiveEvents/IEventModel.h"
#include "Foundation/Conversion.h"
#include "Foundation/Time.h"

namespace Tarrowby {

// Interfaces that events of any family may implement.

// The places where an event is featured, as bit flags.
enum class FeaturedEventType : int32_t { None = 0, WelcomeScreen = 1, Badge = 2, InGameBanner = 4 };

class IFeaturedEvent {
public:
    virtual ~IFeaturedEvent() = default;
    virtual FeaturedEventType IsFeatured() const = 0;

    // Whether all of these places feature the event.
    bool IsFeaturedIn(FeaturedEventType places) const {
        return (int32_t(IsFeatured()) & int32_t(places)) == int32_t(places);
    }
};

class IProgressEvent {
public:
    virtual ~IProgressEvent() = default;
    virtual bool CanMakeProgressOnLevelWin() const = 0;
    virtual bool WillLoseProgressOnLoss() const { return false; }
    // Whether the event has progressed since the player last saw it.
    virtual bool HasProgressed() const { return false; }
    virtual bool MilestoneReached() const { return false; }
    // Called when the player has seen the event's progress.
    virtual void RefreshLastProgress() {}
};

// An event in which the player may progress by a lost level, too.
class ICanProgressOnLoss {
public:
    virtual ~ICanProgressOnLoss() = default;
    virtual bool CanProgressOnLoss() const = 0;
};

// A component of an event that counts what the player has done in the event, and reports it to analytics.
class IEventTracking {
public:
    virtual ~IEventTracking() = default;
    virtual void Activate(Norvex::IEventModel &) {}
    // Called after a level.
    virtual void Progress(Norvex::IEventModel &model) = 0;
    virtual void Complete(Norvex::IEventModel &) {}
};

// The base of the tracking components that designers add to events.
class AbstractEventTracking : public DataAsset, public IEventTracking {
public:
    void Activate(Norvex::IEventModel &model) override = 0;
    void Complete(Norvex::IEventModel &model) override = 0;
    static void Describe(TypeDescription<AbstractEventTracking> type);
};

// An event in which the player moves along a track.
class IPositionProgressEvent {
public:
    virtual ~IPositionProgressEvent() = default;
    virtual bool PositionProgressed() const = 0;
    virtual float LastPosition() const = 0;
    virtual void RefreshLastPosition() = 0;
};

// An event that keeps values of its own, which are saved with its state.
class IHasStateData {
public:
    virtual ~IHasStateData() = default;
    // Returns defaultValue if the value is missing or null.
    virtual Value GetStateData(std::string_view name, const Value &defaultValue) const = 0;
    virtual void SetStateData(std::string_view name, const Value &value) = 0;

    // Returns defaultValue if the value is missing or null, or doesn't convert to T.
    template <typename T>
    T GetStateData(std::string_view name, const std::type_identity_t<T> &defaultValue) const {
        return TryConvert<T>(GetStateData(name, Value(defaultValue))).value_or(defaultValue);
    }
};

class ICanShowProgress {
public:
    virtual ~ICanShowProgress() = default;
    virtual bool CanShowProgress() = 0;
};

// Lets an event say whether the player is old enough for it.
class IUnderAgeSafe {
public:
    virtual ~IUnderAgeSafe() = default;
    // Whether this object may be shown to the current player.
    virtual bool IsUnderAgeSafe() const = 0;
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
    static constexpr std::string_view EVENT_WAS_STARTED = "eventWasStarted";
    static constexpr std::string_view IS_TERMINATED = "isTerminated";
    static constexpr std::string_view TERMINATE_LEVELS_PLAYED = "terminatedLevelsPlayed";
    static constexpr std::string_view PENDING_AUTO_POP_ON_END_STATE = "pendingAutoPopOnEndState";
    static constexpr std::string_view OPT_IN_LAST_SHOWN = "optInLastShown";

    virtual ~IStandardizedState() = default;
    virtual bool EventWasStarted() const = 0;
    virtual void SetEventWasStarted(bool value) = 0;
    virtual bool IsTerminated() const = 0;
    virtual void SetIsTerminated(bool value) = 0;
    // The number of levels that were loaded since the event ended.
    virtual int32_t TerminateLevelsPlayed() const = 0;
    virtual void SetTerminateLevelsPlayed(int32_t value) = 0;
    // Whether the popup must still show that the event has ended.
    virtual bool PendingAutoPopOnEndState() const = 0;
    virtual void SetPendingAutoPopOnEndState(bool value) = 0;
};

// What designers set for a standardized event. The times are in milliseconds.
class IStandardizedEventConfig {
public:
    virtual ~IStandardizedEventConfig() = default;
    // An ended event is removed after this many levels, this much playing time or this much time in all, whichever
    // comes first.
    virtual int32_t LevelsToTerminate() const = 0;
    virtual int64_t TimeToTerminateInPlay() const = 0;
    virtual int64_t TimeToTerminateMax() const = 0;
    virtual bool AutoPopupOnActivate() const = 0;
    virtual bool AutoPopupOnDeactivate() const = 0;
};

// An event that explains itself the first time.
class IEventFTUE {
public:
    virtual ~IEventFTUE() = default;
    virtual bool HasShownFTUE() const = 0;
    virtual void SetHasShownFTUE(bool has) = 0;
};

// Where the player stands in one of an event's tasks.
enum class EventTaskState : int32_t { Invalid, Locked, NotStarted, Prerequisite, InProgress, Won, Lost };

}

#pragma once

#include "Engine/LiveEvents/IEventModel.h"
#include "Foundation/Conversion.h"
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
    virtual bool CanMakeProgressOnLevelWin() const = 0;
    virtual bool WillLoseProgressOnLoss() const { return false; }
    // Since the player has last seen it.
    virtual bool HasProgressed() const { return false; }
    virtual bool MilestoneReached() const { return false; }
    // The player has seen how far it has come.
    virtual void RefreshLastProgress() {}
};

// A lost level may bring it on, too.
class ICanProgressOnLoss {
public:
    virtual ~ICanProgressOnLoss() = default;
    virtual bool CanProgressOnLoss() const = 0;
};

// A component of an event that counts what the player has done in it, and tells analytics.
class IEventTracking {
public:
    virtual ~IEventTracking() = default;
    virtual void Activate(Norvex::IEventModel &) {}
    // After a level.
    virtual void Progress(Norvex::IEventModel &model) = 0;
    virtual void Complete(Norvex::IEventModel &) {}
};

// The base of those that designers set.
class AbstractEventTracking : public DataAsset, public IEventTracking {
public:
    void Activate(Norvex::IEventModel &model) override = 0;
    void Complete(Norvex::IEventModel &model) override = 0;
    static void Describe(TypeDescription<AbstractEventTracking> type);
};

// Something that moves along a track, such as a player's marker.
class IPositionProgressEvent {
public:
    virtual ~IPositionProgressEvent() = default;
    virtual bool PositionProgressed() const = 0;
    virtual float LastPosition() const = 0;
    virtual void RefreshLastPosition() = 0;
};

// It keeps values of its own, which are saved with its state.
class IHasStateData {
public:
    virtual ~IHasStateData() = default;
    // The default stands for what is missing or null.
    virtual Value GetStateData(std::string_view name, const Value &defaultValue) const = 0;
    virtual void SetStateData(std::string_view name, const Value &value) = 0;

    // Here also for what does not convert.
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

// Something that may have to be kept from children.
class IUnderAgeSafe {
public:
    virtual ~IUnderAgeSafe() = default;
    // It may be shown to this player.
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
    // Levels that were loaded while it was switched off, and not terminated yet.
    virtual int32_t TerminateLevelsPlayed() const = 0;
    virtual void SetTerminateLevelsPlayed(int32_t value) = 0;
    // Its popup is still to show that it has ended.
    virtual bool PendingAutoPopOnEndState() const = 0;
    virtual void SetPendingAutoPopOnEndState(bool value) = 0;
};

// What designers set for an event with such a state. The times are in milliseconds.
class IStandardizedEventConfig {
public:
    virtual ~IStandardizedEventConfig() = default;
    // An event that has ended goes after so many levels, so much time in play, or so much time.
    virtual int32_t LevelsToTerminate() const = 0;
    virtual int64_t TimeToTerminateInPlay() const = 0;
    virtual int64_t TimeToTerminateMax() const = 0;
    virtual bool AutoPopupOnActivate() const = 0;
    virtual bool AutoPopupOnDeactivate() const = 0;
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

}

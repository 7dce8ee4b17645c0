#pragma once

#include "Engine/LiveEvents/IEventModel.h"
#include "Engine/LiveEvents/ILowTimeProvider.h"
#include "Foundation/Signal.h"

namespace Norvex {

// An event's phase, as the player sees it. The interfaces below are implemented by the event's model, or by one of its
// components.

enum class PlayerFacingStates : int32_t { START, PROGRESS, CLAIM, END, LOCKED };

class IPlayerFacingStateProvider {
public:
    virtual ~IPlayerFacingStateProvider() = default;
    virtual PlayerFacingStates CurrentState() const = 0;

    static IPlayerFacingStateProvider *GetPlayerFacingStateProviderFromModel(IEventModel *model) {
        return model ? model->Find<IPlayerFacingStateProvider>() : nullptr;
    }
};

class IPlayerFacingStateChangedProvider {
public:
    virtual ~IPlayerFacingStateChangedProvider() = default;

    Signal<IPlayerFacingStateChangedProvider> StateChanged;

    static IPlayerFacingStateChangedProvider *GetPlayerFacingStateChangedProviderFromModel(IEventModel *model) {
        return model ? model->Find<IPlayerFacingStateChangedProvider>() : nullptr;
    }

protected:
    void RaiseStateChanged() { StateChanged.Raise(); }
};

// An event that can end for the player before its time is up.
class ITerminationDataProvider {
public:
    virtual ~ITerminationDataProvider() = default;
    virtual void TerminateEvent() = 0;
    // Whether the event can't end yet, because the player still has something to see or to claim.
    virtual bool HasTerminationBlockers() const = 0;

    Signal<ITerminationDataProvider> Terminated;

    static ITerminationDataProvider *GetTerminationDataProviderFromModel(IEventModel *model) {
        return model ? model->Find<ITerminationDataProvider>() : nullptr;
    }

protected:
    void RaiseTerminated() { Terminated.Raise(); }
};

struct StandardizedEventsConstants {
    // A quest whose definition has this key is advanced by its own model, not by the QuestStateController.
    static constexpr std::string_view STANDARDIZED = "std";
};

// Combines the interfaces for what the player sees of an event.
class IStandardizedEventLayer : public virtual IPlayerFacingStateProvider,
                                public virtual IPlayerFacingStateChangedProvider,
                                public virtual ILowTimeProvider,
                                public virtual ITerminationDataProvider {
public:
    virtual void StartEvent() = 0;
    virtual bool MustPopOnActivate() const = 0;
    virtual bool MustPopOnDeactivate() const = 0;

    static IStandardizedEventLayer *GetLayerFromModel(IEventModel *model) {
        return model ? model->Find<IStandardizedEventLayer>() : nullptr;
    }
};

}

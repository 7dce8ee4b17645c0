#pragma once

#include "Game/Map/Badges/AbstractBadge.h"

#include "Engine/LiveEvents/EventLayers.h"
#include "Hostside/Frames/Routine.h"

namespace Tarrowby {

// Follows a live event's state, counts its time down, and goes when the event is terminated. For the badge of a certain
// event, derive from StandardEventModelBadge below.
class StandardizedEventBadge : public AbstractModelBadge, public IBadgeAnimation {
public:
    ~StandardizedEventBadge() override;

    // Keys of the badge's texts.
    static constexpr std::string_view CLAIM_KEY = "all_claim_allcaps";
    static constexpr std::string_view END_KEY = "all_ended_allcaps";
    static constexpr std::string_view START_KEY = "all_start_allcaps";
    static constexpr std::string_view OPEN_KEY = "all_open_allcaps";

    // END if the event doesn't tell its state.
    Norvex::PlayerFacingStates State() const;
    bool IsOnLowTime() const;
    Norvex::IComponentHolder *Model() const override { return eventModel.Get(); }

    void Activate() override;
    void Deactivate() override;
    void DispatchShowedTrackingEvent() override;

    // A fixed time by default. The configuration may ask for each badge's own time, which is 0 until the badge is
    // initialised.
    float GetAnimationTime() const override;
    bool ValidateCanAnimate() const override { return bool(eventModel); }
    void PlayMapAnimations() override {}

    static void Describe(TypeDescription<StandardizedEventBadge> type);

protected:
    void OnStart() override;
    void Initialize() override;
    bool IsInputBlocked() const override;

    virtual float GetAnimationTimeInternal() const = 0;
    // In milliseconds.
    virtual int64_t GetEventTimeLeftToBeDisplayed() const { return eventModel->TimeLeft(); }
    virtual void UpdateTimer(int64_t timeLeft) = 0;
    static std::string GetTimerText(int64_t timeLeft);
    // Overrides throw a CastError if the event isn't of the class that the badge needs.
    virtual void CheckModel(Norvex::IEventModel &model) const {}

    bool IsInitialized() const { return isInitialized; }
    Norvex::IEventModel *Event() const { return eventModel.Get(); }

    // Starts to call UpdateTimer every second. Initialize does this already.
    void AddUpdateQuestBadgeTimer();
    // Called by derived classes that no longer need these updates.
    void RemoveUpdateQuestBadgeTimer();
    void RemoveStandardizedEventLayerOnStateChanged();
    void RemoveStandardizedEventLayerOnTerminated();
    void StopDelayedDeactivationRoutine() const { delayedDeactivationRoutine.Stop(); }
    // Deactivates the badge after a short delay.
    void DeactivateBadgeGracefully();

private:
    void UpdateQuestBadgeTimer();
    void StandardizedEventLayerOnStateChanged();
    void StandardizedEventLayerOnTerminated() { DeactivateBadgeGracefully(); }
    Routine DelayedDeactivation();

    Ref<Norvex::IEventModel> eventModel;
    Ref<Norvex::IPlayerFacingStateProvider> playerFacingStateProvider;
    Ref<Norvex::IPlayerFacingStateChangedProvider> playerFacingStateChangedProvider;
    Ref<Norvex::ITerminationDataProvider> terminationDataProvider;
    Ref<Norvex::ILowTimeProvider> lowTimeProvider;
    Routine delayedDeactivationRoutine;
    Norvex::PlayerFacingStates shownState = Norvex::PlayerFacingStates::END;
    bool isInitialized = false;
};

// The base class of the badges for events of class T. TBase can hold what several such badges have in common.
template <std::derived_from<Norvex::IEventModel> T = Norvex::IEventModel,
          std::derived_from<StandardizedEventBadge> TBase = StandardizedEventBadge>
class StandardEventModelBadge : public TBase {
public:
    T *EventModel() const { return dynamic_cast<T *>(this->Event()); }
    bool TryGetEventModel(T *&model) const { return (model = EventModel()) != nullptr; }

    static void Describe(TypeDescription<StandardEventModelBadge> type) { type.template Base<TBase>(); }

protected:
    void CheckModel(Norvex::IEventModel &model) const override {
        Norvex::IEventModel *const event = &model;
        if (!dynamic_cast<T *>(event))
            throw CastError(Type::OfObject(model).FullName() + " is not a " + Type::Of<T>().FullName());
    }
};

// Belongs on a badge's button: its clicks are then reported with the state of the badge's event.
class StandardizedBadgeButtonCategoryAndStateProvider final : public Component,
                                                              public Norvex::ICategoryAndStateProvider {
public:
    void Initialize(Norvex::IPlayerFacingStateProvider *stateProvider) { standardizedEventLayer = stateProvider; }
    std::string Category() const override { return "badge"; }
    // Empty until the event is known.
    std::string State() const override;

    static void Describe(TypeDescription<StandardizedBadgeButtonCategoryAndStateProvider> type);

private:
    Ref<Norvex::IPlayerFacingStateProvider> standardizedEventLayer;
};

}

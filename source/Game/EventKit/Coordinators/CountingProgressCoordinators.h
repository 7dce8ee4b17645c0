#pragma once

#include "Game/EventKit/Coordinators/BaseProgressCoordinatorComponent.h"

#include "Engine/Services/BusHandlers.h"

namespace Tarrowby {

// The base of coordinators that add up the player's score while somebody is subscribed to its changes.
class CountingProgressCoordinator : public BaseProgressCoordinatorComponent {
public:
    void SubscribeToScoreUpdates(int32_t currentScoreProgress, ScoreUpdateCallback callback) override;
    void UnsubscribeFromScoreUpdates() override;

protected:
    // Adds handlers for what the coordinator counts.
    virtual void Listen(Norvex::BusHandlers &handlers) = 0;

    int32_t DefaultScoreDeltaOr(int32_t otherwise) const {
        return GetData<int32_t>(DefaultScoreDeltaDataKey(), otherwise);
    }
    int32_t Total() const { return total; }
    void SetTotal(int32_t value) { total = value; }
    // Passes the value to the subscriber, if there is one.
    void Report(int32_t value) const;
    void ReportTotal() const { Report(total); }
    void AddAndReport(int32_t gain) {
        total += gain;
        ReportTotal();
    }

private:
    int32_t total = 0;
    ScoreUpdateCallback scoreUpdateCallback;
    Norvex::BusHandlers handlers;
};

// The base of coordinators for what happens within a level. A level that begins while an event is subscribed is watched
// to its end, even if the event unsubscribes and subscribes again meanwhile.
class InLevelProgressCoordinator : public CountingProgressCoordinator {
protected:
    void Listen(Norvex::BusHandlers &handlers) override;

    // Called when a level has loaded; UnsubscribeGameEvents is called when it is unloaded.
    virtual void SubscribeGameEvents(Norvex::BusHandlers &levelHandlers) = 0;
    virtual void UnsubscribeGameEvents() {}

private:
    void OnLevelLoadComplete();
    void OnLevelUnloadComplete();

    Norvex::BusHandlers levelHandlers;
};

// A coordinator that also knows how many points the next thing that it counts would bring.
template <std::derived_from<CountingProgressCoordinator> Base>
class PotentialScoreCoordinator : public Base {
public:
    using ScoreUpdateCallback = IProgressCoordinatorComponent::ScoreUpdateCallback;

    int32_t PotentialScoreDelta() const override { return potentialScoreDelta; }
    int32_t DefaultScoreDelta() const override { return this->DefaultScoreDeltaOr(1); }

    void SubscribeToScoreUpdates(int32_t currentScoreProgress, ScoreUpdateCallback callback) override {
        potentialScoreDelta = this->DefaultScoreDelta();
        Base::SubscribeToScoreUpdates(currentScoreProgress, std::move(callback));
    }
    void UnsubscribeFromScoreUpdates() override {
        potentialScoreDelta = 0;
        Base::UnsubscribeFromScoreUpdates();
    }

protected:
    int32_t potentialScoreDelta = 0;
};

}

#pragma once

#include "Game/EventKit/Coordinators/BaseProgressCoordinatorComponent.h"

#include "Engine/Services/BusHandlers.h"

namespace Tarrowby {

// Keeps the running total while somebody is subscribed.
class CountingProgressCoordinator : public BaseProgressCoordinatorComponent {
public:
    void SubscribeToScoreUpdates(int32_t currentScoreProgress, ScoreUpdateCallback callback) override;
    void UnsubscribeFromScoreUpdates() override;

protected:
    // Adds what it hears on the bus.
    virtual void Listen(Norvex::BusHandlers &handlers) = 0;

    int32_t DefaultScoreDeltaOr(int32_t otherwise) const {
        return GetData<int32_t>(DefaultScoreDeltaDataKey(), otherwise);
    }
    int32_t Total() const { return total; }
    void SetTotal(int32_t value) { total = value; }
    // Tells the subscriber, if there is one.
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

// Watches the levels that begin while somebody is subscribed. Each is watched to its end, so an event that subscribes
// anew in the middle of one misses nothing of it.
class InLevelProgressCoordinator : public CountingProgressCoordinator {
protected:
    void Listen(Norvex::BusHandlers &handlers) override;

    // The level is there, or about to go.
    virtual void SubscribeGameEvents(Norvex::BusHandlers &levelHandlers) = 0;
    virtual void UnsubscribeGameEvents() {}

private:
    void OnLevelLoadComplete();
    void OnLevelUnloadComplete();

    Norvex::BusHandlers levelHandlers;
};

// One that knows what the level that is played would bring.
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

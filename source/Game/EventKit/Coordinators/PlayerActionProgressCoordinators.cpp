#include "Game/EventKit/Coordinators/CountingProgressCoordinators.h"
#include "Game/EventKit/Coordinators/ProgressCoordinatorIds.h"
#include "Game/Events/AdEvents.h"
#include "Game/Events/DailyEvents.h"
#include "Game/Events/MoveEvents.h"
#include "Game/Events/PrizeEvents.h"
#include "Game/Events/StoreEvents.h"

#include "Engine/LiveEvents/TimeboxEvents.h"
#include "Engine/Store/StoreFrontEvents.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// Counts an action of the player, anywhere in the game, by the event that it raises on the bus.
template <typename Event>
class PlayerActionProgressCoordinator : public CountingProgressCoordinator {
protected:
    void Listen(BusHandlers &handlers) override {
        handlers.Add<Event>(this, &PlayerActionProgressCoordinator::OnEvent);
    }
    // The points for an event on the bus. It doesn't count if they are 0 or less.
    virtual int32_t GainOf(const Event &) const { return 1; }

private:
    void OnEvent(Event &event) {
        if (const int32_t gain = GainOf(event); gain > 0)
            AddAndReport(gain);
    }
};

class AdWatchProgressCoordinator final : public PlayerActionProgressCoordinator<TBAdResponseEvent> {
public:
    std::string Id() const override { return std::string(ProgressCoordinatorIds::AD_WATCH); }
    static void Describe(TypeDescription<AdWatchProgressCoordinator> type) {
        type.Base<BaseProgressCoordinatorComponent>();
    }

private:
    // Success means that there is an advert to play. It counts even if it isn't watched to the end.
    int32_t GainOf(const TBAdResponseEvent &advert) const override { return advert.Success; }
};
DESCRIBED_TYPE(AdWatchProgressCoordinator, "Tarrowby.AdWatchProgressCoordinator")

class CoinSpendProgressCoordinator final : public PlayerActionProgressCoordinator<CoinBalanceChanged> {
public:
    std::string Id() const override { return std::string(ProgressCoordinatorIds::COIN_SPEND); }
    static void Describe(TypeDescription<CoinSpendProgressCoordinator> type) {
        type.Base<BaseProgressCoordinatorComponent>();
    }

private:
    int32_t GainOf(const CoinBalanceChanged &coins) const override {
        return coins.PreviousBalance - coins.CurrentBalance;
    }
};
DESCRIBED_TYPE(CoinSpendProgressCoordinator, "Tarrowby.CoinSpendProgressCoordinator")

class HardPurchaseProgressCoordinator final : public PlayerActionProgressCoordinator<PurchaseSuccessEvent> {
public:
    std::string Id() const override { return std::string(ProgressCoordinatorIds::HARD_PURCHASE); }
    static void Describe(TypeDescription<HardPurchaseProgressCoordinator> type) {
        type.Base<BaseProgressCoordinatorComponent>();
    }
};
DESCRIBED_TYPE(HardPurchaseProgressCoordinator, "Tarrowby.HardPurchaseProgressCoordinator")

// Counts the spins of the daily wheel. The older wheel and the newer one raise the same event. For the newer one,
// designers set the id "dailySpinnerV2".
class DailySpinnerProgressCoordinator final : public PlayerActionProgressCoordinator<DailySpinnerConsumeSpin> {
public:
    std::string Id() const override { return id; }
    static void Describe(TypeDescription<DailySpinnerProgressCoordinator> type) {
        type.Base<BaseProgressCoordinatorComponent>().Fields<&DailySpinnerProgressCoordinator::id>();
    }

private:
    std::string id{ProgressCoordinatorIds::DAILY_SPINNER};
};
DESCRIBED_TYPE(DailySpinnerProgressCoordinator, "Tarrowby.DailySpinnerProgressCoordinator")

// Counts how often more moves were bought.
class DesperateBuyCompletionProgressCoordinator final
    : public PlayerActionProgressCoordinator<DesperateBuyPurchaseFlowCompleteEvent> {
public:
    std::string Id() const override { return std::string(ProgressCoordinatorIds::DESPERATE_BUY_COMPLETION); }
    static void Describe(TypeDescription<DesperateBuyCompletionProgressCoordinator> type) {
        type.Base<BaseProgressCoordinatorComponent>();
    }
};
DESCRIBED_TYPE(DesperateBuyCompletionProgressCoordinator, "Tarrowby.DesperateBuyCompletionProgressCoordinator")

// Gives a single point for being in the game, as soon as an event subscribes.
class DailyLoginProgressCoordinator final : public BaseProgressCoordinatorComponent {
public:
    static constexpr int32_t MAX_SCORE = 1;

    std::string Id() const override { return std::string(ProgressCoordinatorIds::DAILY_LOGIN); }
    void SubscribeToScoreUpdates(int32_t, ScoreUpdateCallback callback) override { callback(MAX_SCORE); }
    void UnsubscribeFromScoreUpdates() override {}
    static void Describe(TypeDescription<DailyLoginProgressCoordinator> type) {
        type.Base<BaseProgressCoordinatorComponent>();
    }
};
DESCRIBED_TYPE(DailyLoginProgressCoordinator, "Tarrowby.DailyLoginProgressCoordinator")

// Counts the whole minutes of unlimited lives that the player gets.
class UnlimitedLivesProgressCoordinator final : public CountingProgressCoordinator {
public:
    std::string Id() const override { return std::string(ProgressCoordinatorIds::UNLIMITED_LIVES); }

    static void Describe(TypeDescription<UnlimitedLivesProgressCoordinator> type) {
        type.Base<BaseProgressCoordinatorComponent>();
    }

protected:
    void Listen(BusHandlers &handlers) override {
        const auto *timeboxes = Services::Container().ResolveOpt<ITimeboxService>();
        countedEndTime = timeboxes ? timeboxes->GetEvent(TIMEBOX)->EndTime() : 0;
        handlers.Add<TimeboxEventStartedEvent>(this, &UnlimitedLivesProgressCoordinator::OnTimebox);
        handlers.Add<TimeboxEventUpdatedEvent>(this, &UnlimitedLivesProgressCoordinator::OnTimebox);
        handlers.Add<TimeboxMoved>(this, &UnlimitedLivesProgressCoordinator::OnMoved);
    }

private:
    static constexpr std::string_view TIMEBOX = "UnlimitedLives";

    void OnMoved(TimeboxMoved &event) {
        if (event.Id == TIMEBOX)
            countedEndTime += event.By;
    }
    void OnTimebox(AbstractTimeboxEventEvent &event) {
        const Dictionary data = event.Model && event.Model->Id() == TIMEBOX ? event.Model->Data() : nullptr;
        const Value *seconds = data ? data.Find("d") : nullptr;
        // A running timebox is announced again whenever the player's state is replaced. Only a new grant changes its
        // end time.
        if (!seconds || !seconds->Is<int64_t>() || event.Model->EndTime() == countedEndTime)
            return;
        countedEndTime = event.Model->EndTime();
        if (const int64_t minutes = seconds->Get<int64_t>() / 60; minutes > 0)
            AddAndReport(int32_t(minutes));
    }

    int64_t countedEndTime = 0;
};
DESCRIBED_TYPE(UnlimitedLivesProgressCoordinator, "Tarrowby.UnlimitedLivesProgressCoordinator")

}

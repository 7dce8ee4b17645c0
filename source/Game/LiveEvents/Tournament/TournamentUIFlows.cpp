/*
 * Decides which popups and rewards of a tournament the player sees, and in what order. The flows
 * for progress and for the end fill a queue in CreateQueue. TournamentMapUIFlow links flows
 * through callbacks: it counts the news as shown, runs the model's own flow, lets the manager
 * finalize the data and then looks for an end flow. Each branch must call onComplete or hand it
 * on, or the chain would stop there.
 */
#include "Game/LiveEvents/Tournament/TournamentUIFlows.h"

#include "Game/EventKit/Flow/EventInfoUIFlows.h"
#include "Game/EventKit/Flow/EventProgressUIFlows.h"
#include "Game/LiveEvents/Tournament/ITournamentManager.h"
#include "Game/LiveEvents/Tournament/TournamentQuestModel.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// The player has risen or fallen: its popup, and the league's bonus.
class TournamentEventProgressUIFlow final : public BaseEventProgressWithRewardsUIFlow,
                                            public ITournamentEventProgressUIFlow {
public:
    static void Describe(TypeDescription<TournamentEventProgressUIFlow> type) {
        type.Base<BaseEventProgressWithRewardsUIFlow>();
    }

protected:
    void CreateQueue() override {
        // The popup is queued in any case, but the rewards only while the cup is active. After
        // that, the end flow adds them.
        EnqueueInfo();
        if (EventModel() && EventModel()->IsActive())
            AddRewardsView();
    }
};

// The season is over: its popup once, and the prize.
class TournamentEventEndUiFlow final : public BaseEventProgressWithRewardsUIFlow, public ITournamentEventEndUIFlow {
public:
    static void Describe(TypeDescription<TournamentEventEndUiFlow> type) {
        type.Base<BaseEventProgressWithRewardsUIFlow>();
    }

protected:
    void CreateQueue() override {
        const IEventModel *cup = EventModel();
        if (!cup || cup->IsActive())
            return;
        const ServiceRef<ITournamentManager> cups;
        // The popup needs rewards that are claimed but not yet acknowledged. Acknowledging them
        // right here keeps a later run from queuing it again. The rewards view is added outside
        // this condition, so it doesn't depend on the popup.
        if (cups->ClaimedEndRewards(cup->Id()) && !cups->HasAckEndRewards(cup->Id())) {
            cups->AckEndRewards(cup->Id());
            EnqueueInfo();
        }
        AddRewardsView();
    }
};

// Behaves like the default info flow. The added interface gives it a type of its own by which it
// can be looked up.
class TournamentEventEncourageUIFlow final : public DefaultEventInfoUIFlow, public ITournamentEventEncourageUIFlow {
public:
    static void Describe(TypeDescription<TournamentEventEncourageUIFlow> type) { type.Base<DefaultEventInfoUIFlow>(); }
};

// On the map: what the manager has for the player, and then how the season has ended. The cup may be gone before he has
// seen it all, so it is looked up each time.
class TournamentMapUIFlow final : public AbstractUIFlow, public IMapProgressEventUIFlow, public IEventModelHolder {
public:
    IEventModel *EventModel() const override { return eventModel; }
    void SetEventModel(IEventModel *model) override { eventModel = model; }

    void Begin(Action onComplete, std::string source) override {
        const auto *cup = dynamic_cast<const TournamentQuestModel *>(eventModel);
        if (!cup)
            return onComplete();
        // The callbacks hold copies of the id, the source and onComplete, but neither the cup nor
        // this flow, so they still work if those are gone by then.
        const Action showEnd = [id = cup->Id(), onComplete, source] { ShowEnd(id, onComplete, source); };
        // Without news there is nothing to count or finalize, so only the end is left to check.
        if (cup->news.TournamentStatus == Tournaments::STATUS_NONE)
            return showEnd();
        // Counted before the flow begins, while the cup is certain to exist, and even if the model
        // has no flow to show.
        NoteShown(*cup);
        const Action whenShown = [id = cup->Id(), showEnd] {
            // Runs when the flow reports that it is done, and before the end is looked up.
            ServiceRef<ITournamentManager>()->FinalizeTournamentData(id);
            showEnd();
        };
        IUIFlow *flow = cup->EventUiFlow();
        // With no flow, the callback is called directly, so finalizing and the end still follow.
        flow ? flow->Begin(whenShown, source) : whenShown();
    }

    static void Describe(TypeDescription<TournamentMapUIFlow> type) { type.Base<AbstractUIFlow>(); }

private:
    static void NoteShown(const TournamentQuestModel &cup) {
        const ServiceRef<ITournamentManager> cups;
        const TournamentQuestModel::News &news = cup.news;
        // Only encouragements are counted. Each adds to one of three counters, for promotion,
        // demotion or the rest, under the event id from the news and not the cup's own id.
        if (news.TournamentStatus != Tournaments::STATUS_ENCOURAGE)
            return;
        if (news.EncouragementStatus == Tournaments::STATUS_PROMOTION)
            cups->IncPromoteEncourageDisplayCount(news.CurPVPEventId);
        else if (news.EncouragementStatus == Tournaments::STATUS_DEMOTION)
            cups->IncDemoteEncourageDisplayCount(news.CurPVPEventId);
        else
            cups->IncEncourageDisplayCount(news.CurPVPEventId);
    }
    static void ShowEnd(const std::string &id, const Action &onComplete, const std::string &source) {
        const TournamentQuestModel *cup = ServiceRef<ITournamentManager>()->GetModel(id);
        // A cup that is gone or still active gives no flow, and the chain then ends with
        // onComplete.
        IUIFlow *flow = cup && !cup->IsActive() ? cup->GetComponent<ITournamentEventEndUIFlow>() : nullptr;
        flow ? flow->Begin(onComplete, source) : onComplete();
    }

    // Not owned. Begin reads it directly, while the later callbacks go by the id.
    IEventModel *eventModel = nullptr;
};

DESCRIBED_TYPE(TournamentEventProgressUIFlow, "Tarrowby.TournamentEventProgressUIFlow")
DESCRIBED_TYPE(TournamentEventEndUiFlow, "Tarrowby.TournamentEventEndUiFlow")
DESCRIBED_TYPE(TournamentEventEncourageUIFlow, "Tarrowby.TournamentEventEncourageUIFlow")
DESCRIBED_TYPE(TournamentMapUIFlow, "Tarrowby.TournamentMapUIFlow")

}

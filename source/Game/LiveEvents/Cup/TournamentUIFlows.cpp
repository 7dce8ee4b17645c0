/*
 * Leads the player through the cup's news and the end of its season. On the map,
 * TournamentMapUIFlow starts TellNews, which runs the flow that the model picks, finalizes the
 * news and then opens the end flow if the cup is no longer active. The other TellNews puts the
 * same message on a rewards popup and sets IsTold, so that the map doesn't repeat it. Both ways
 * acknowledge the end rewards through the manager, which keeps the end of the season from being
 * announced twice. A step that has nothing to show calls the next one directly, so the chain still
 * reaches onComplete.
 */
#include "Game/LiveEvents/Cup/TournamentUIFlows.h"

#include "Game/EventKit/Flow/EventInfoUIFlows.h"
#include "Game/EventKit/Flow/EventProgressUIFlows.h"
#include "Game/LiveEvents/Cup/TournamentManager.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// Tells a player that he has risen or fallen, and shows him the bonus of his league.
class TournamentEventProgressUIFlow final : public BaseEventProgressWithRewardsUIFlow,
                                            public ITournamentEventProgressUIFlow {
public:
    static void Describe(TypeDescription<TournamentEventProgressUIFlow> type) {
        type.Base<BaseEventProgressWithRewardsUIFlow>();
    }

protected:
    void CreateQueue() override {
        EnqueueInfo();
        NameRewardsAfterEvent();
        // For a cup that is over, the rewards view is left to the end flow, which TellNews opens
        // next.
        if (EventModel() && EventModel()->IsActive())
            AddRewardsView();
    }
};

// Shows the popup about the end of the season, but only once, and then the prize.
class TournamentEventEndUiFlow final : public BaseEventProgressWithRewardsUIFlow, public ITournamentEventEndUIFlow {
public:
    static void Describe(TypeDescription<TournamentEventEndUiFlow> type) {
        type.Base<BaseEventProgressWithRewardsUIFlow>();
    }

protected:
    void CreateQueue() override {
        const IEventModel *cup = EventModel();
        // Returning here leaves the queue without any view from this flow.
        if (!cup || cup->IsActive())
            return;
        const ServiceRef<ITournamentManager> cups;
        if (cups->ClaimedEndRewards(cup->Id()) && !cups->HasAckEndRewards(cup->Id())) {
            // Acknowledged before the popup is queued, so a second run finds the mark and skips
            // it. The rewards view below doesn't depend on the mark.
            cups->AckEndRewards(cup->Id());
            EnqueueInfo();
        }
        AddRewardsView();
    }
};

// Adds nothing to the plain info flow except the interface by which EventUiFlow finds it. It adds
// no rewards view, unlike the progress flow.
class TournamentEventEncourageUIFlow final : public DefaultEventInfoUIFlow, public ITournamentEventEncourageUIFlow {
public:
    static void Describe(TypeDescription<TournamentEventEncourageUIFlow> type) { type.Base<DefaultEventInfoUIFlow>(); }
};

// --- News for the player ---

static void NoteEncouragement(const TournamentQuestModel::News &news) {
    const ServiceRef<ITournamentManager> cups;
    if (news.EncouragementStatus == Tournaments::STATUS_PROMOTION)
        cups->IncPromoteEncourageDisplayCount(news.CurPVPEventId);
    else if (news.EncouragementStatus == Tournaments::STATUS_DEMOTION)
        cups->IncDemoteEncourageDisplayCount(news.CurPVPEventId);
    else
        cups->IncEncourageDisplayCount(news.CurPVPEventId);
}

static void ShowEndOfSeason(const std::string &id, const Action &onComplete, const std::string &source) {
    const TournamentQuestModel *cup = ServiceRef<ITournamentManager>()->GetModel(id);
    // The end flow is opened for any cup that is no longer active. Whether the popup about the end
    // still has to appear is decided in its CreateQueue.
    IUIFlow *flow = cup && !cup->IsActive() ? cup->GetComponent<ITournamentEventEndUIFlow>() : nullptr;
    flow ? flow->Begin(onComplete, source) : onComplete();
}

// Shows the cup's news, then the end of its season if that is over. Looks the cup up again in between, since it may be
// gone by then.
void TournamentManager::TellNews(const std::string &id, const Action &onComplete, const std::string &source) {
    const TournamentQuestModel *cup = GetModel(id);
    if (!cup)
        return onComplete();
    // Holds copies of its arguments, because a flow may finish long after this call has returned.
    // It takes the id and not the model's pointer for the same reason.
    const Action whenTold = [id, onComplete, source] {
        ServiceRef<ITournamentManager>()->FinalizeTournamentData(id);
        ShowEndOfSeason(id, onComplete, source);
    };
    // This comes before the test of IsTold: the rewards popup doesn't count displays itself, so an
    // encouragement that was read there is counted here.
    if (cup->news.TournamentStatus == Tournaments::STATUS_ENCOURAGE)
        NoteEncouragement(cup->news);
    const bool hasNews = cup->news.TournamentStatus != Tournaments::STATUS_NONE && !cup->news.IsTold;
    IUIFlow *flow = hasNews ? cup->EventUiFlow() : nullptr;
    // Without a flow the news is still finalized and the end of the season still gets its turn.
    flow ? flow->Begin(whenTold, source) : whenTold();
}

void TournamentManager::TellNews(const std::string &id, UnifiedRewardPopupConfig &rewards) {
    TournamentQuestModel *cup = GetModel(id);
    if (!cup)
        return;
    // The end of the season takes precedence over other news. It needs claimed end rewards that
    // haven't been acknowledged, the same test as in the end flow.
    const bool isOver = !cup->IsActive() && ClaimedEndRewards(id) && !HasAckEndRewards(id);
    if (isOver)
        AckEndRewards(id);
    else if (cup->news.TournamentStatus == Tournaments::STATUS_NONE)
        return;
    // The status becomes part of the text key: "encourage" gives "cup_encourage_title", and the
    // end of the season gives "cup_end_title". For league 1 the subtitle is "cup_league_1".
    rewards.title = "cup_" + (isOver ? "end" : cup->news.TournamentStatus) + "_title";
    rewards.subTitle = "cup_league_" + ToText(GetLeagueRankRaw(id));
    cup->news.IsTold = true;
}

// Tells the cup's news on the map. If one of its races has just ended, the race's end comes first.
class TournamentMapUIFlow final : public AbstractUIFlow, public IMapProgressEventUIFlow, public IEventModelHolder {
public:
    IEventModel *EventModel() const override { return eventModel; }
    void SetEventModel(IEventModel *model) override { eventModel = model; }

    void Begin(Action onComplete, std::string source) override {
        const auto *cup = dynamic_cast<const TournamentQuestModel *>(eventModel);
        // While a race's end is still to be shown, the flow completes without TellNews. The news
        // is therefore not finalized and stays for a later run. The cast also gives null if no
        // model has been set.
        if (!cup || cup->news.WaitsForRace)
            return onComplete();
        ServiceRef<ITournamentManager>()->TellNews(cup->Id(), onComplete, source);
    }

    static void Describe(TypeDescription<TournamentMapUIFlow> type) { type.Base<AbstractUIFlow>(); }

private:
    IEventModel *eventModel = nullptr;
};

DESCRIBED_TYPE(TournamentEventProgressUIFlow, "Tarrowby.TournamentEventProgressUIFlow")
DESCRIBED_TYPE(TournamentEventEndUiFlow, "Tarrowby.TournamentEventEndUiFlow")
DESCRIBED_TYPE(TournamentEventEncourageUIFlow, "Tarrowby.TournamentEventEncourageUIFlow")
DESCRIBED_TYPE(TournamentMapUIFlow, "Tarrowby.TournamentMapUIFlow")

}

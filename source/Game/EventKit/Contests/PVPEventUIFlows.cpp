#include "Game/EventKit/Contests/PVPLeaderboardPopup.h"
#include "Game/EventKit/Flow/EventInfoUIFlows.h"
#include "Game/EventKit/Flow/EventProgressUIFlows.h"
#include "Game/EventKit/Pvp/BasicPVPModel.h"
#include "Game/LiveEvents/Cup/ITournamentManager.h"
#include "Game/Player/User.h"

#include "Engine/LiveEvents/Pvp/PVPEvents.h"
#include "Engine/Rewards/RewardFlowData.h"
#include "Engine/Services/Connection/IConnectionService.h"
#include "Engine/UI/Screens/CanvasView.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"

// The flows of competitions, as components of their models.
namespace Tarrowby {

using namespace Norvex;

// What its badge opens: for a competition of a cup also, once each, what the cup and the player's league are; then how
// he stands, or before his first score what it is about. Each comes while the one before still moves out. How it has
// ended only the servers know, so without a connection it says that.
class PVPEventInfoUIFlow final : public DefaultEventInfoUIFlow {
public:
    static void Describe(TypeDescription<PVPEventInfoUIFlow> type) {
        using Self = PVPEventInfoUIFlow;
        type.Base<DefaultEventInfoUIFlow>()
            .Fields<&Self::introPopupConfig, &Self::tournamentIntroPopupConfig, &Self::leagueIntroPopupConfig>();
    }

protected:
    void CreateQueue() override {
        const auto *competition = ModelAs<BasicPVPModel>();
        if (!EventModel() || !EventModel()->IsActive()) {
            if (competition && competition->AwaitsResult() && !ServiceRef<IConnectionService>()->Connected())
                Enqueue(BasicMessagePopupConfig::Trouble("all_error_internet_tooltip"));
            return;
        }
        queued = 0;
        EnqueueIntroductionsOfCup();
        const bool hasNoScore = competition && competition->DisplayActivationPopUp();
        const auto intro = hasNoScore ? InstanceOf(introPopupConfig) : nullptr;
        Append(intro ? intro : InfoPopupConfig());
    }
    void ProcessView(const Config &config) override {
        DefaultEventInfoUIFlow::ProcessView(config);
        if (--queued > 0)
            hideHandlers.Add<CanvasViewHideBegin>(this, &PVPEventInfoUIFlow::OnCanvasViewHide);
        current = config;
    }
    void Reset() override {
        DefaultEventInfoUIFlow::Reset();
        hideHandlers.Remove();
        current = nullptr;
    }

private:
    void Append(const Config &config) {
        queued += config != nullptr;
        Enqueue(config);
    }
    void EnqueueIntroductionsOfCup() {
        const ServiceRef<ITournamentManager> cups;
        const std::string &id = EventModel()->Id();
        const ITournamentQuestModel *cup = cups ? cups->GetModelByPvpEventId(id) : nullptr;
        if (!cup || !cup->IsActive())
            return;
        const ServiceRef<User> user;
        const TournamentData record = (*user->GetComponent<Tournaments>())[cup->Id()];
        if (const auto intro = InstanceOf(tournamentIntroPopupConfig); intro && record.FirstDisplayedAt() == 0) {
            record.SetFirstDisplayedAt(DateTimeUtil::GetUnixTime());
            Append(intro);
        }
        const int32_t league = cups->GetLeagueRank(cup->Id());
        const bool isLast = cup->IsLastPvpEvent(id);
        const auto intro = InstanceOf(leagueIntroPopupConfig);
        if (intro && cups->CanShowLeagueIntro(cup->Id(), league, isLast)) {
            record.SetIntroSeenAt(league, DateTimeUtil::GetUnixTime(), isLast);
            Append(intro);
        }
        user->ApplyChanges();
    }
    void OnCanvasViewHide(CanvasViewHideBegin &event) {
        if (event.ViewConfig() != current.get())
            return;
        hideHandlers.Remove();
        PopupClosedEvent closed;
        closed.PopupConfig = current;
        OnPopupClosed(closed);
    }

    PopupTemplate introPopupConfig;
    PopupTemplate tournamentIntroPopupConfig;
    PopupTemplate leagueIntroPopupConfig;

    // Those that have not been opened yet.
    int32_t queued = 0;
    Config current;
    BusHandlers hideHandlers;
};
DESCRIBED_TYPE(PVPEventInfoUIFlow, "Tarrowby.PVPEventInfoUIFlow")

// After a won level: how the player stands, where the competition wants it shown, and what he has earned.
class PVPEventProgressUIFlow final : public BaseEventProgressWithRewardsUIFlow, public ILevelWonEvenUIFlow {
public:
    static void Describe(TypeDescription<PVPEventProgressUIFlow> type) {
        type.Base<BaseEventProgressWithRewardsUIFlow>();
    }
};
DESCRIBED_TYPE(PVPEventProgressUIFlow, "Tarrowby.PVPEventProgressUIFlow")

// How it has ended, unless the ranking has told it, and the final reward: also where another flow has taken that from
// the rewards to show. The rewards of its cup come with it, and so what this means for the cup; without any, that has a
// popup of its own.
class PVPEventEndUIFlow final : public BaseEventProgressWithRewardsUIFlow,
                                public IPvpEndEventUIFlow,
                                public IPvpEndObserver {
public:
    void OnEndShown() override { isEndShown = true; }
    void SetEventModel(IEventModel *model) override {
        BaseEventProgressWithRewardsUIFlow::SetEventModel(model);
        handlers.Remove();
        if (model)
            handlers.Add<PVPClaimedFinalReward>(this, &PVPEventEndUIFlow::OnFinalReward);
    }
    void Begin(Action onComplete, std::string source) override {
        const ITournamentQuestModel *cup = Cup();
        const Action whenShown = [id = cup ? cup->Id() : "", onComplete, source] {
            const ServiceRef<ITournamentManager> cups;
            cups ? cups->TellNews(id, onComplete, source) : onComplete();
        };
        BaseEventProgressWithRewardsUIFlow::Begin(whenShown, source);
    }
    bool AddRewardsView() override {
        CheckFinalRewards();
        return BaseEventProgressWithRewardsUIFlow::AddRewardsView();
    }

    static void Describe(TypeDescription<PVPEventEndUIFlow> type) { type.Base<BaseEventProgressWithRewardsUIFlow>(); }

protected:
    void CreateQueue() override {
        if (!std::exchange(isEndShown, false))
            EnqueueInfo();
        CheckFinalRewards();
        NameRewardsAfterEvent();
        if (const ITournamentQuestModel *cup = Cup(); cup && HasRewardsToShow())
            ServiceRef<ITournamentManager>()->TellNews(cup->Id(), *RewardPopupConfig());
        AddRewardsView();
    }
    IRewardFlowManager::Sources RewardSources() const override {
        IRewardFlowManager::Sources sources = BaseEventProgressWithRewardsUIFlow::RewardSources();
        if (ITournamentQuestModel *cup = Cup())
            sources.push_back(cup->RewardSource());
        return sources;
    }

private:
    ITournamentQuestModel *Cup() const {
        const ServiceRef<ITournamentManager> cups;
        return cups && EventModel() ? cups->GetModelByPvpEventId(EventModel()->Id()) : nullptr;
    }
    void OnFinalReward(PVPClaimedFinalReward &event) {
        const auto *competition = dynamic_cast<const BasePVPModel *>(EventModel());
        if (!event.Reward || event.EventId != EventModel()->Id() ||
            (competition && competition->LocalPlayerProgress() < competition->RewardEligibleAmount()))
            return;
        finalReward = event.Reward->Rewards();
        handlers.Remove();
    }
    void CheckFinalRewards() {
        const auto announced = std::exchange(finalReward, {});
        IRewardSource *source = EventModel() ? EventModel()->RewardSource() : nullptr;
        if (!source || rewardFlowManager->HasRewards(BaseEventProgressWithRewardsUIFlow::RewardSources()))
            return;
        for (const RewardInfoData &reward : announced)
            rewardFlowManager->AddReward(std::make_shared<RewardFlowData>(reward.Clone(), source));
    }

    std::vector<RewardInfoData> finalReward;
    bool isEndShown = false;
    BusHandlers handlers;
};
DESCRIBED_TYPE(PVPEventEndUIFlow, "Tarrowby.PVPEventEndUIFlow")

}

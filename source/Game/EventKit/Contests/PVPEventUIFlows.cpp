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

// The popup flows of competitions, which are components of the competitions' models.
namespace Tarrowby {

using namespace Norvex;

// The popups that a competition's badge opens: the player's standing or, before his first score, an introduction. In a
// cup, introductions to the cup and to the player's league come first, once each. Each popup opens while the one before
// still moves out. After the competition's end, a player without a connection is told that his place comes later.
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

    // The number of popups that have not been opened yet.
    int32_t queued = 0;
    Config current;
    BusHandlers hideHandlers;
};
DESCRIBED_TYPE(PVPEventInfoUIFlow, "Tarrowby.PVPEventInfoUIFlow")

// The popups after a won level: the player's standing, if the competition wants it shown, and the rewards that he has
// earned.
class PVPEventProgressUIFlow final : public BaseEventProgressWithRewardsUIFlow, public ILevelWonEvenUIFlow {
public:
    static void Describe(TypeDescription<PVPEventProgressUIFlow> type) {
        type.Base<BaseEventProgressWithRewardsUIFlow>();
    }
};
DESCRIBED_TYPE(PVPEventProgressUIFlow, "Tarrowby.PVPEventProgressUIFlow")

// The popups at a competition's end: the result, unless the ranking has shown it, and the final reward. That reward is
// remembered here, since another flow may take it off the list of rewards to show. If the competition belongs to a cup,
// the cup's rewards and news are shown with the reward; without any reward, the news has a popup of its own.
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

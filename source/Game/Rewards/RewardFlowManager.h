#pragma once

#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Rewards/RewardFlowData.h"
#include "Engine/UI/Screens/PopupWatch.h"
#include "Foundation/Time.h"

#include <deque>

namespace Norvex {
class EventService;
}

namespace Tarrowby {

struct PlayerRests;
struct TimeboxMoved;

// Collects all announced rewards. When a feature asks for those of a source, shows them in the popup that the live
// configuration names. Unseen rewards outlast a restart, and some wait for their popup even while levels are played
// (UnseenRewards).
class RewardFlowManager final : public Target, public Norvex::IRewardFlowManager {
public:
    explicit RewardFlowManager(Norvex::EventService &events);

    std::shared_ptr<Config> NewDefaultRewardPopupConfig() const override;
    const Type &DefaultRewardPopupConfigType() const override;

    const RewardList &Rewards() const override { return rewards; }
    RewardList GetRewards(const Sources &sources) const override;
    void AddReward(std::shared_ptr<Norvex::RewardFlowData> reward) override;
    void RemoveReward(const Norvex::RewardFlowData &reward) override;
    void RemoveRewards(const Config &config) override;
    void RemoveRewards(Norvex::IRewardSource &source) override;

    void SetPopupRewardSetData(Config &config, const Sources &sources,
                               std::shared_ptr<Norvex::RewardSetData> data) override;
    void ShowPopup(const Sources &sources, Norvex::RewardShowOptions options = {}) override;

    static void Describe(TypeDescription<RewardFlowManager> type);

private:
    using KeptSources = std::vector<Norvex::KeptRewardSource>;
    struct Showing {
        KeptSources sources;
        Norvex::RewardShowOptions options;
    };

    void OnRewardGranted(Norvex::RewardGrantedEvent &event);
    void OnPopupHides(Norvex::CanvasViewHideBegin &event);
    void OnPopupClosed(Norvex::PopupClosedEvent &event);
    void OnReset();
    void OnPlayerRests(PlayerRests &event);
    void OnTimeboxMoved(TimeboxMoved &event);
    void ForgetKnown();
    void ReadUnseen();

    RewardList RewardsOf(const KeptSources &sources) const;
    // Removes the rewards. Returns whether any of them was noted in UnseenRewards.
    bool Remove(const std::vector<const Norvex::RewardFlowData *> &shown);
    void ShowWaiting();
    void Show(const Showing &showing);
    void OnShowingEnded();

    RewardList rewards;
    TimeSpan lastGrant;
    std::deque<Showing> waiting;
    // The configuration of the open popup.
    std::shared_ptr<Config> currentConfig;
    Action onComplete;
    Norvex::PopupWatch watch;
};

}

#pragma once

#include "Engine/LiveEvents/IEventModel.h"
#include "Foundation/Asset.h"
#include "Foundation/Signal.h"

namespace Tarrowby {

// Tells its event whether the app has ended in the middle of a level in which the player could lose progress. While
// such a level is played, a flag stands in the event's saved state.
class RoundInProgressComponent final : public DataAsset, public Norvex::IEventModelHolder {
public:
    static constexpr std::string_view DEFAULT_ROUND_IN_PROGRESS_KEY = "roundInProgress";

    Norvex::IEventModel *EventModel() const override { return eventModel; }
    void SetEventModel(Norvex::IEventModel *model) override { eventModel = model; }

    std::string_view RoundInProgressKey() const;
    // Always false for an event without state data.
    bool RoundInProgress() const;
    void SetRoundInProgress(bool isInProgress);

    // checkCanLoseProgress is called at the start of each level.
    void SubscribeToProgressLoss(const Delegate<bool()> &checkCanLoseProgress);
    void UnsubscribeToProgressLoss();
    // Returns true, and calls back, once for a round that was left unfinished.
    bool CheckProgressLoss(const Action &progressLossCallBack = {});

    static void Describe(TypeDescription<RoundInProgressComponent> type);

private:
    void OnLevelLoaded();
    void OnLevelWinOrLose();

    std::string roundInProgressOverrideKey;

    Norvex::IEventModel *eventModel = nullptr;
    Delegate<bool()> CheckCanLoseProgress;
    bool canLoseProgress = false;
};

}

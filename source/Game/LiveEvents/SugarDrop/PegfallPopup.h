#pragma once

#include "Game/EventKit/Popups/QuestComponentBinder.h"
#include "Game/EventKit/RecurringTasks/BaseRecurringEventPopup.h"
#include "Game/EventKit/RecurringTasks/RecurringTaskMilestoneControl.h"
#include "Game/UI/CanvasViewType.h"

#include "Engine/Rewards/RewardModel.h"

namespace Tarrowby {

class PegfallEventQuestModel;
class PegfallTaskQuestModel;
class RecurringTaskAttemptQuestModel;
class RequestPlayLevelPopupComponent;

using PegfallPopupConfig = PlainEventPopupConfig<CanvasViewType::PROMO_PEGFALL_POPUP>;

// The popup where chips are dropped. The prize is chosen at random before a chip falls, and the board makes the chip
// land there. The animator decides what is shown: the popup sets its triggers, and its clips and the buttons call the
// popup's functions.
class PegfallPopup final : public BaseRecurringEventPopup<PegfallPopupConfig> {
    using Base = BaseRecurringEventPopup<PegfallPopupConfig>;

public:
    // PlayTwoCoin also stands for more than two.
    enum class PegfallState : int32_t { Default, FreeCoin, PlayOneCoin, PlayTwoCoin, ShowRewards, EventOver };

    // Signals to the popup's parts. startPegfallBoard: prepare for the next chip. dropChip: let it fall to the prize
    // with this index in BoardRewards(). dropChipComplete: it has landed in this slot, with this prize.
    Signal<PegfallPopup> startPegfallBoard;
    Signal<PegfallPopup, int32_t> dropChip;
    Signal<PegfallPopup, int32_t, const Norvex::RewardModel &> dropChipComplete;
    Signal<PegfallPopup> tweenEarnedTickets;
    Signal<PegfallPopup> onInfoContinueClicked;

    PegfallState UIState() const { return pegfallState; }

    // --- For clips and buttons ---

    void OpeningComplete() { UpdateUIState(); }
    void OpenExitEarly();
    void StartPegfallGame();
    void StartPegfallBoard() { startPegfallBoard.Raise(); }
    void OnBoardTapped();
    void TweenEarnedTickets() { tweenEarnedTickets.Raise(); }
    // Lets the character who hosts the event celebrate one of the best prizes; for any other prize calls
    // ResultDisplayOver.
    void MaybeShowHostCameo();
    void ResultDisplayOver();
    void OnInfoContinueClicked();
    void SetTriggerHash(NameHash hash);
    void SetTriggerId(std::string_view id) { SetTriggerHash(id); }
    void SafeSetTriggerId(std::string_view id);
    void StopTBMusic();
    void FinalClose();
    void Close() override;

    // --- Called by the board ---

    void ResetBoard() { waitingForTap = true; }
    void OnChipDropComplete(int32_t slot);

    void BindComponents() override;
    void UnbindComponents() override;

    static void Describe(TypeDescription<PegfallPopup> type);

protected:
    bool Setup() override;
    void OnAndroidBackButton() override;

private:
    PegfallEventQuestModel *PegfallQuest() const;
    PegfallTaskQuestModel *PegfallTask() const;
    bool HasChips() const;

    void DetermineState();
    void UpdateUIState();
    int32_t GetCurrentTicketMilestone() const;
    void DropChip();
    void CloseOrShowMilestone();
    void AutoCloseIfNoMilestone();

    QuestComponentBinder componentBinder;
    QuestComponentBinder mainQuestComponentBinder;
    Ref<RequestPlayLevelPopupComponent> playLevelPopupComponent;
    Ref<Label> ftueText;
    Ref<Label> endFtueText;

    Ref<RecurringTaskAttemptQuestModel> taskAction;
    PegfallState pegfallState = PegfallState::Default;
    // The index of the last chip's prize in the event's BoardRewards().
    int32_t cachedRewardIndex = 0;
    bool waitingForTap = false;
    int32_t cachedUnlockedMilestone = -1;
    std::vector<Ref<IMilestoneRewardRewardQuest>> rewardQuests;
    // True if the popup was opened only to warn that time is short.
    bool closesAfterInfo = false;
    bool hasStoppedMusic = false;
};

// The popup's bar of milestones, which moves when tickets have been won.
class PegfallMainProgressControl final : public RecurringTaskMilestoneControl {
public:
    void Bind() override;
    void Unbind() override;

    static void Describe(TypeDescription<PegfallMainProgressControl> type);

private:
    void SetTicketLocation(int32_t slot, const Norvex::RewardModel &prize);

    Ref<PegfallPopup> popup;
};

}

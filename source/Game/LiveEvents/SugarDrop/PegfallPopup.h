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

// Where chips are dropped. The prize is drawn before a chip falls, and the board makes it land there. What is seen is
// up to the animator: this tells it by triggers what has happened, and its clips and buttons call back.
class PegfallPopup final : public BaseRecurringEventPopup<PegfallPopupConfig> {
    using Base = BaseRecurringEventPopup<PegfallPopupConfig>;

public:
    // Two coins stand for any more.
    enum class PegfallState : int32_t { Default, FreeCoin, PlayOneCoin, PlayTwoCoin, ShowRewards, EventOver };

    // For the parts: the board is to get ready for the next chip; the chip is to fall to a prize, by its place in the
    // table; it has landed in a slot of the board and won this.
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
    // The host celebrates the best prizes; then the result is over.
    void MaybeShowHostCameo();
    void ResultDisplayOver();
    void OnInfoContinueClicked();
    void SetTriggerHash(NameHash hash);
    void SetTriggerId(std::string_view id) { SetTriggerHash(id); }
    void SafeSetTriggerId(std::string_view id);
    void StopTBMusic();
    void FinalClose();
    void Close() override;

    // --- For the board ---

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
    // In the table.
    int32_t cachedRewardIndex = 0;
    bool waitingForTap = false;
    int32_t cachedUnlockedMilestone = -1;
    std::vector<Ref<IMilestoneRewardRewardQuest>> rewardQuests;
    // The player was only to be warned that time is short.
    bool closesAfterInfo = false;
    bool hasStoppedMusic = false;
};

// Its bar of milestones, which moves when tickets have been won.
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

#pragma once

#include "Game/EventKit/Milestones/MilestoneRewardControl.h"
#include "Game/LiveEvents/AskTheIsland/DizodoVazuPopup.h"
#include "Game/UI/Text/LabelTranslators.h"

#include "Hostside/Animation/Animator.h"

// The survey's screens besides the board. They update the tickets that they show whenever the popup raises
// onTicketsEarned.
namespace Tarrowby {

class DizodoVazuPanel : public QuestBindableComponent {
public:
    void Setup(IBaseQuestModel *const &data) override;
    void Bind() override;
    void Unbind() override;

    static void Describe(TypeDescription<DizodoVazuPanel> type);

protected:
    virtual void OnTicketsEarned() = 0;

    Ref<DizodoVazuPopup> mainPopup;
    Ref<DizodoVazuEventQuestModel> questModel;
    Ref<DizodoVazuSurveyQuestModel> subQuest;
};

// The screen at the end: how many tickets the player had, and whether a reward for them still waits.
class DizodoVazuInfoPanel final : public DizodoVazuPanel {
public:
    void Bind() override;

    static void Describe(TypeDescription<DizodoVazuInfoPanel> type);

private:
    void OnTicketsEarned() override;

    TranslationPair lastEntry;
    TranslationPair lastEntryMissed;
};

// The screen after a survey: which survey comes next, and how many tickets this visit has brought.
class DizodoVazuTicketPanel final : public DizodoVazuPanel {
public:
    void Setup(IBaseQuestModel *const &data) override;
    void Bind() override;
    void OnTermsAndConButtonClicked() { mainPopup->OnTermsAndConButtonClicked(); }

    static void Describe(TypeDescription<DizodoVazuTicketPanel> type);

private:
    void OnTicketsEarned() override;
    int32_t AllTickets() const { return questModel ? questModel->MilestoneRewardCurrency() : 0; }

    TranslationPair nextSurveyReady;
    TranslationPair allSurveyFinished;
    TranslationPair entries;
    TranslationPair ticketsObtained;
    int32_t cachedTicketsEarned = 0;
};

class DizodoVazuBundleRewardPanelControl final : public MilestoneRewardControl {
public:
    void Setup(IBaseQuestModel *const &data) override;
    void Bind() override;
    void Unbind() override;

    static void Describe(TypeDescription<DizodoVazuBundleRewardPanelControl> type);

protected:
    void OnFinalRewardComplete() override;

private:
    Ref<DizodoVazuPopup> dizodoVazuPopup;
    Ref<Animator> animator;
    Ref<DizodoVazuEventQuestModel> questModel;
};

}

#pragma once

#include "Game/EventKit/Milestones/MilestoneRewardControl.h"
#include "Game/LiveEvents/AskTheIsland/DizodoVazuPopup.h"
#include "Game/UI/Text/LabelTranslators.h"

#include "Hostside/Animation/Animator.h"

// The other screens of the survey. They count the player's tickets anew each time that the popup says so.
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

// At the end: how many tickets there were, and whether the player has missed what they have brought.
class DizodoVazuInfoPanel final : public DizodoVazuPanel {
public:
    void Bind() override;

    static void Describe(TypeDescription<DizodoVazuInfoPanel> type);

private:
    void OnTicketsEarned() override;

    TranslationPair lastEntry;
    TranslationPair lastEntryMissed;
};

// After a survey: which one comes next, and what this visit has brought.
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

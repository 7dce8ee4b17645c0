/*
 * Fills the survey's ticket texts and decides what follows the final milestone reward. Setup finds
 * the survey and its main quest from the model it is given, and Bind subscribes to the popup's
 * onTicketsEarned, whose handlers write the texts again. Setup has to come before Bind, since the
 * panels' Bind methods read the models found there.
 */
#include "Game/LiveEvents/AskTheIsland/DizodoVazuPanels.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// Does nothing without a label. The arguments are passed on to the translation.
template <typename... Arguments>
static void ShowTranslated(const TranslationPair &text, const Arguments &...arguments) {
    if (text.LabelText)
        text.LabelText->SetText(Norvex::Services::Translation()->Translate(text.TranslationKey, arguments...));
}

void DizodoVazuPanel::Setup(IBaseQuestModel *const &data) {
    QuestBindableComponent::Setup(data);
    // Another kind of quest, or null, leaves both models null, and the panels then skip the texts
    // that need them.
    subQuest = dynamic_cast<DizodoVazuSurveyQuestModel *>(data);
    questModel = subQuest ? subQuest->MainQuestAs<DizodoVazuEventQuestModel>() : nullptr;
}

void DizodoVazuPanel::Bind() {
    // Removing the handler first keeps a second Bind without an Unbind from subscribing twice.
    Unbind();
    mainPopup->onTicketsEarned.Add(Delegate(this, &DizodoVazuPanel::OnTicketsEarned));
}
void DizodoVazuPanel::Unbind() { mainPopup->onTicketsEarned.Remove(Delegate(this, &DizodoVazuPanel::OnTicketsEarned)); }

// --- The screen at the end ---

void DizodoVazuInfoPanel::Bind() {
    DizodoVazuPanel::Bind();
    // Shows the number now instead of waiting for the next tickets.
    OnTicketsEarned();
}

void DizodoVazuInfoPanel::OnTicketsEarned() {
    if (!questModel)
        return;
    const int32_t tickets = questModel->MilestoneRewardCurrency();
    ShowTranslated(lastEntry, tickets);
    // Only the wording is chosen here. Either text goes to the label of lastEntryMissed, with that
    // pair's own key if end rewards exist and the key of lastEntry if not.
    const TranslationPair &words = questModel->HasEventEndRewards() ? lastEntryMissed : lastEntry;
    ShowTranslated({words.TranslationKey, lastEntryMissed.LabelText}, tickets);
}

// --- The screen after a survey ---

void DizodoVazuTicketPanel::Setup(IBaseQuestModel *const &data) {
    DizodoVazuPanel::Setup(data);
    // Has to follow the base Setup, since AllTickets reads questModel. It is the starting point
    // for the tickets of this visit: 10 now and 13 later show as 3 obtained.
    cachedTicketsEarned = AllTickets();
}

void DizodoVazuTicketPanel::Bind() {
    DizodoVazuPanel::Bind();
    if (!subQuest)
        return;
    const std::string size = ToText(subQuest->GroupSizeDisplay());
    // Both texts are filled whether or not another survey follows. Nothing here picks between
    // them.
    ShowTranslated(nextSurveyReady, ToText(subQuest->GroupIndexDisplay()), size);
    ShowTranslated(allSurveyFinished, size);
}

// Runs only when the event is raised. Unlike the end screen, Bind does not call it.
void DizodoVazuTicketPanel::OnTicketsEarned() {
    ShowTranslated(entries, AllTickets());
    ShowTranslated(ticketsObtained, AllTickets() - cachedTicketsEarned);
}

// --- Milestones ---

void DizodoVazuBundleRewardPanelControl::Setup(IBaseQuestModel *const &data) {
    // Repeats the lookup of DizodoVazuPanel, because this class derives from
    // MilestoneRewardControl instead.
    MilestoneRewardControl::Setup(data);
    const auto *const survey = dynamic_cast<DizodoVazuSurveyQuestModel *>(data);
    questModel = survey ? survey->MainQuestAs<DizodoVazuEventQuestModel>() : nullptr;
}

void DizodoVazuBundleRewardPanelControl::Bind() {
    MilestoneRewardControl::Bind();
    Unbind();
    // The handler is inherited, and this class only connects it to the popup.
    dizodoVazuPopup->onTicketsEarned.Add(Delegate(this, &DizodoVazuBundleRewardPanelControl::OnTicketsEarned));
}
void DizodoVazuBundleRewardPanelControl::Unbind() {
    dizodoVazuPopup->onTicketsEarned.Remove(Delegate(this, &DizodoVazuBundleRewardPanelControl::OnTicketsEarned));
}

// The popup stays open for the end screen if the quest asks for one. Without a quest model it
// closes.
void DizodoVazuBundleRewardPanelControl::OnFinalRewardComplete() {
    if (questModel && questModel->ShouldShowEndScreen(true))
        animator->SetTrigger("show_reward_end");
    else
        dizodoVazuPopup->Close();
}

// Described once here, mainPopup reaches the two panels that name this type as their base.
void DizodoVazuPanel::Describe(TypeDescription<DizodoVazuPanel> type) {
    type.Base<QuestBindableComponent>().Fields<&DizodoVazuPanel::mainPopup>();
}
void DizodoVazuInfoPanel::Describe(TypeDescription<DizodoVazuInfoPanel> type) {
    type.Base<DizodoVazuPanel>().Fields<&DizodoVazuInfoPanel::lastEntry, &DizodoVazuInfoPanel::lastEntryMissed>();
}
void DizodoVazuTicketPanel::Describe(TypeDescription<DizodoVazuTicketPanel> type) {
    using Self = DizodoVazuTicketPanel;
    type.Base<DizodoVazuPanel>()
        .Fields<&Self::nextSurveyReady, &Self::allSurveyFinished, &Self::entries, &Self::ticketsObtained>()
        .Methods<&Self::OnTermsAndConButtonClicked>();
}
void DizodoVazuBundleRewardPanelControl::Describe(TypeDescription<DizodoVazuBundleRewardPanelControl> type) {
    type.Base<MilestoneRewardControl>()
        .Fields<&DizodoVazuBundleRewardPanelControl::dizodoVazuPopup, &DizodoVazuBundleRewardPanelControl::animator>();
}
// DizodoVazuPanel has no entry here. It is abstract, since OnTicketsEarned is pure virtual.
DESCRIBED_TYPE(DizodoVazuInfoPanel, "Tarrowby.DizodoVazuInfoPanel")
DESCRIBED_TYPE(DizodoVazuTicketPanel, "Tarrowby.DizodoVazuTicketPanel")
DESCRIBED_TYPE(DizodoVazuBundleRewardPanelControl, "Tarrowby.DizodoVazuBundleRewardPanelControl")

}

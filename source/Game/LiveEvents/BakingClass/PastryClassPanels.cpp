/*
 * Fills the baking class's panels from the event's model, which the shared Setup reaches through
 * the recipe that the panels are given. In the two panels with texts, Bind chooses what to show by
 * whether the prize draw is active, and does nothing without a model. The ticket count at the end
 * comes later, when the popup raises onShowInfoEnd.
 */
#include "Game/LiveEvents/BakingClass/PastryClassPanels.h"

#include "Game/UI/Text/LabelTextUtility.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// The panels are handed the recipe but work with the event, so it is taken from there. Any other
// kind of model leaves questModel null.
void PastryClassPanel::Setup(IBaseQuestModel *const &data) {
    QuestBindableComponent::Setup(data);
    const auto *const subQuest = dynamic_cast<PastryClassRecipeQuestModel *>(data);
    questModel = subQuest ? subQuest->MainQuestAs<PastryClassEventQuestModel>() : nullptr;
}

void PastryClassInfoPopup::Bind() {
    if (!questModel)
        return;
    for (const TextKeyData &text : textDataList)
        LabelTextUtility::SetKey(text.label,
                                 questModel->SweepstakesActive() ? text.sweepActiveKey : text.sweepInactiveKey);
}

void PastryRewardEntryPanel::OnContinueClicked() {
    // Without a model this counts as not over, so the tap just hides the reward.
    const bool isOver = questModel && questModel->State() == Norvex::QuestModelState::RewardsGranted;
    animator->SetTrigger(isOver ? "show_info_end" : "hide_reward");
}

void PastryClassInfoEndText::OnCreated() {
    PastryClassPanel::OnCreated();
    // Bind leaves these texts alone. The count is read whenever the signal comes, so it is as
    // fresh as that moment.
    mainPopup->onShowInfoEnd.Add(Action(this, &PastryClassInfoEndText::SetupText));
}

void PastryClassInfoEndText::Bind() {
    if (!questModel)
        return;
    // The two conditions are opposites, so one object is switched on and the other off.
    sweepsObj->SetActive(questModel->SweepstakesActive());
    bundleObj->SetActive(!questModel->SweepstakesActive());
}

void PastryClassInfoEndText::SetupText() {
    if (!questModel)
        return;
    const int32_t tickets = questModel->MilestoneRewardCurrency();
    // Both texts get the count, whichever of them Bind has made visible.
    for (const TranslationPair *text : {&sweepsText, &bundleText})
        text->LabelText->SetText(Norvex::Services::Translation()->Translate(text->TranslationKey, tickets));
}

void PastryClassInfoPopup::TextKeyData::Describe(TypeDescription<TextKeyData> type) {
    type.Fields<&TextKeyData::label, &TextKeyData::sweepActiveKey, &TextKeyData::sweepInactiveKey>();
}
void PastryClassInfoPopup::Describe(TypeDescription<PastryClassInfoPopup> type) {
    type.Base<AbstractBindableComponent>().Fields<&PastryClassInfoPopup::textDataList>();
}
void PastryRewardEntryPanel::Describe(TypeDescription<PastryRewardEntryPanel> type) {
    type.Base<AbstractBindableComponent>()
        .Fields<&PastryRewardEntryPanel::animator>()
        .Methods<&PastryRewardEntryPanel::OnContinueClicked>();
}
void PastryClassInfoEndText::Describe(TypeDescription<PastryClassInfoEndText> type) {
    using Self = PastryClassInfoEndText;
    type.Base<AbstractBindableComponent>()
        .Fields<&Self::sweepsText, &Self::bundleText, &Self::sweepsObj, &Self::bundleObj, &Self::mainPopup>();
}
DESCRIBED_TYPE(PastryClassInfoEndText, "Tarrowby.PastryClassInfoEndText")
DESCRIBED_TYPE(PastryClassInfoPopup, "Tarrowby.PastryClassInfoPopup")
DESCRIBED_TYPE(PastryRewardEntryPanel, "Tarrowby.PastryRewardEntryPanel")

}

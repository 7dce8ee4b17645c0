/*
 * Connects the panels of the class event to their quest. Setup goes from a task to its main quest
 * and keeps that as the model; the info texts and the continue button then read the event's state
 * from it. Both do nothing while there is no model.
 */
#include "Game/LiveEvents/PastryClass/PastryClassPanels.h"

#include "Game/UI/Text/LabelTextUtility.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void PastryClassPanel::Setup(Norvex::IQuestModel *const &data) {
    // Null data, a quest of another kind and a task without a main quest all end in a null model,
    // so nothing of an earlier quest is kept.
    const auto subQuest = dynamic_cast<IPastryClassRecipeQuestModel *>(data);
    questModel = subQuest ? dynamic_cast<IPastryClassEventQuestModel *>(subQuest->MainQuest()) : nullptr;
}

void PastryClassInfoPopup::Bind() {
    if (!questModel)
        return;
    for (const TextKeyData &text : textDataList)
        LabelTextUtility::SetKey(text.label,
                                 questModel->SweepstakesActive() ? text.sweepActiveKey : text.sweepInactiveKey);
}

void PastryRewardEntryPanel::OnContinueClicked() {
    if (!questModel)
        return;
    // The state is read at the moment of the tap: RewardsGranted gives the trigger show_info_end,
    // and any other state gives hide_reward.
    const bool isOver = questModel->State() == Norvex::QuestModelState::RewardsGranted;
    animator->SetTrigger(isOver ? "show_info_end" : "hide_reward");
}

void PastryClassInfoPopup::TextKeyData::Describe(TypeDescription<TextKeyData> type) {
    type.Field<&TextKeyData::label>("label")
        .Field<&TextKeyData::sweepActiveKey>("sweepActiveKey")
        .Field<&TextKeyData::sweepInactiveKey>("sweepInactiveKey");
}
void PastryClassInfoPopup::Describe(TypeDescription<PastryClassInfoPopup> type) {
    type.Base<AbstractBindableComponent>().Field<&PastryClassInfoPopup::textDataList>("textDataList");
}
void PastryRewardEntryPanel::Describe(TypeDescription<PastryRewardEntryPanel> type) {
    type.Base<AbstractBindableComponent>()
        .Field<&PastryRewardEntryPanel::animator>("animator")
        .Method<&PastryRewardEntryPanel::OnContinueClicked>("OnContinueClicked");
}
DESCRIBED_TYPE(PastryClassInfoPopup, "Tarrowby.PastryClassInfoPopup")
DESCRIBED_TYPE(PastryRewardEntryPanel, "Tarrowby.PastryRewardEntryPanel")

}

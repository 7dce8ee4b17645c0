/*
 * Draws the sprint's races as a set of markers, one per task, or as a single marker for the
 * current race. A container passes each marker its index, and the marker compares it with the
 * model's task index to choose marks, size and colours. Colours are set in two steps: the active
 * look first, then the changes for races that are not current.
 */
#include "Game/LiveEvents/SugarSprint/VazedUreradV2SprintMarker.h"

#include "Game/LiveEvents/SugarSprint/VazedUreradV2QuestModel.h"
#include "Game/LiveEvents/SugarSprint/VazedUreradV2SharedAssets.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// With TaskIndex() at 2, markers 0 and 1 get the check mark, the transparent trophy tint and their
// tier colour. Marker 2 gets the header text, the current size and a white tint. Marker 3 gets the
// transparent tint on the inactive colour.
void VazedUreradV2SprintMarker::Setup(const VazedUreradV2QuestModel &model, const VazedUreradV2SharedAssets &assets,
                                      int32_t index) {
    const bool isCurrent = index == model.TaskIndex();
    trophyImage->SetSprite(assets.TrophySprite(index));
    headerText->Host()->SetActive(isCurrent);
    layoutElement->SetLength(RectTransform::Axis::Horizontal,
                             {.preferred = isCurrent ? currentPreferredWidth : nonCurrentPreferredWidth});
    layoutElement->SetLength(RectTransform::Axis::Vertical,
                             {.preferred = isCurrent ? currentPreferredHeight : nonCurrentPreferredHeight});
    SetMarks(index < model.TaskIndex(), isCurrent && model.EventComplete());
    // Must come before the lines below, which overwrite the trophy tint and, for later races, the
    // backing.
    SetActiveColors(assets, index);
    if (isCurrent)
        return SetRaceText(model, assets);
    trophyImage->SetColor(transparentTrophyColor);
    if (index > model.TaskIndex())
        backingImage->SetColor(assets.InactiveTierColor(index));
}

// Leaves the layout size alone and clears both marks, even when the event is complete.
void VazedUreradV2SprintMarker::SetupSimple(const VazedUreradV2QuestModel &model,
                                            const VazedUreradV2SharedAssets &assets) {
    trophyImage->SetSprite(assets.CurrentTrophySprite(model));
    SetActiveColors(assets, model.TaskIndex());
    SetMarks(false, false);
    headerText->Host()->SetActive(true);
    SetRaceText(model, assets);
}

void VazedUreradV2SprintMarker::SetMarks(bool isRun, bool isStopped) const {
    checkMark->SetActive(isRun);
    xMark->SetActive(isStopped);
}
// Text and outline belong to the model's current race, so call this only for the marker of that
// race.
void VazedUreradV2SprintMarker::SetRaceText(const VazedUreradV2QuestModel &model,
                                            const VazedUreradV2SharedAssets &assets) const {
    headerText->SetText(model.RaceText());
    headerText->SetSharedMaterial(assets.CurrentTierTextOutlineMaterial(model));
}
void VazedUreradV2SprintMarker::SetActiveColors(const VazedUreradV2SharedAssets &assets, int32_t index) const {
    trophyImage->SetColor(Color::White);
    backingImage->SetColor(assets.TierColor(index));
}

void VazedUreradV2SprintMarkerContainer::Setup(int32_t numTasks, const VazedUreradV2QuestModel &model,
                                               const VazedUreradV2SharedAssets &assets) const {
    // A count that differs hides the whole container, and the loop then leaves its markers
    // untouched.
    const bool fits = int32_t(sprintMarkers.size()) == numTasks;
    Host()->SetActive(fits);
    for (int32_t i = 0; fits && i < numTasks; ++i)
        sprintMarkers[size_t(i)]->Setup(model, assets, i);
}

void VazedUreradV2SprintMarker::Describe(TypeDescription<VazedUreradV2SprintMarker> type) {
    using Self = VazedUreradV2SprintMarker;
    type.Base<Component>()
        .Fields<&Self::headerText, &Self::trophyImage, &Self::backingImage, &Self::layoutElement, &Self::checkMark,
                &Self::xMark>();
}
void VazedUreradV2SprintMarkerContainer::Describe(TypeDescription<VazedUreradV2SprintMarkerContainer> type) {
    type.Base<Component>().Fields<&VazedUreradV2SprintMarkerContainer::sprintMarkers>();
}
DESCRIBED_TYPE(VazedUreradV2SprintMarker, "Tarrowby.VazedUreradV2SprintMarker")
DESCRIBED_TYPE(VazedUreradV2SprintMarkerContainer, "Tarrowby.VazedUreradV2SprintMarkerContainer")

}

/*
 * Fills the sprint's three small popups from the quest model when they are initialized. The start
 * and end popups report to the model that they are shown and then fill their race markers; the
 * start popup also asks the model to start the task. The last popup only shows the player's icon
 * and lets go of its listeners on closing.
 */
#include "Game/LiveEvents/SugarSprint/VazedUreradV2SmallPopups.h"

#include "Game/Flow/RequestPlayLevelPopupComponent.h"
#include "Game/Profile/PlayerIconComponent.h"

#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// Every container gets the same data and hides itself unless its marker count equals NumTasks().
// With containers of 3 and 5 markers and 5 races, only the second is seen.
static void SetupMarkers(const std::vector<Ref<VazedUreradV2SprintMarkerContainer>> &containers,
                         const VazedUreradV2QuestModel &race, const VazedUreradV2SharedAssets &assets) {
    for (const Ref<VazedUreradV2SprintMarkerContainer> &container : containers)
        container->Setup(race.NumTasks(), race, assets);
}

void VazedUreradV2StartPopup::Initialize() {
    VazedUreradV2QuestModel &race = *EventModel();
    race.PopupShown();
    SetupMarkers(sprintMarkerContainers, race, *sharedAssets);
    // Comes after the markers are filled, so they are set from the model as it was before this
    // call.
    race.TryStartTask();
    const int32_t wins = race.PrerequisiteLevelGoal();
    const auto texts = Norvex::Services::Translation();
    // A goal of 1 takes the text without a number, while a goal of 3 passes 3 into the other one.
    descriptionText->SetText(wins < 2 ? texts->Translate(descTextKey1) : texts->Translate(descTextKeyX, wins));
    StartTimer();
}

void VazedUreradV2StartPopup::OnPlayButton() {
    Close();
    playLevelPopupComponent->GameControllerPlayLevel();
}

void VazedUreradV2EndPopup::Initialize() {
    EventModel()->PopupShown();
    SetupMarkers(sprintMarkerContainers, *EventModel(), *sharedAssets);
}

void VazedUreradV2AllRacesCompletedPopup::Initialize() { playerIcon->SetupWithLocalPlayer(); }
void VazedUreradV2AllRacesCompletedPopup::Close() {
    // Must run before the base class closes the popup, as the counterpart of the setup in
    // Initialize().
    playerIcon->CleanupListeners();
    PopupOfModel::Close();
}

void VazedUreradV2StartPopup::Describe(TypeDescription<VazedUreradV2StartPopup> type) {
    using Self = VazedUreradV2StartPopup;
    type.Base<PopupOfModel>()
        .Fields<&Self::sharedAssets, &Self::sprintMarkerContainers, &Self::playLevelPopupComponent,
                &Self::descriptionText>()
        .Methods<&Self::OnPlayButton>();
}
void VazedUreradV2EndPopup::Describe(TypeDescription<VazedUreradV2EndPopup> type) {
    type.Base<PopupOfModel>()
        .Fields<&VazedUreradV2EndPopup::sharedAssets, &VazedUreradV2EndPopup::sprintMarkerContainers>();
}
void VazedUreradV2AllRacesCompletedPopup::Describe(TypeDescription<VazedUreradV2AllRacesCompletedPopup> type) {
    type.Base<PopupOfModel>().Fields<&VazedUreradV2AllRacesCompletedPopup::playerIcon>();
}
DESCRIBED_TYPE(VazedUreradV2StartPopup, "Tarrowby.VazedUreradV2StartPopup")
DESCRIBED_TYPE(VazedUreradV2EndPopup, "Tarrowby.VazedUreradV2EndPopup")
DESCRIBED_TYPE(VazedUreradV2AllRacesCompletedPopup, "Tarrowby.VazedUreradV2AllRacesCompletedPopup")

}

/*
 * Declares three popups that share one pattern: each is bound to the sprint's quest model and its
 * own config type through PopupOfModel, and fills its widgets in Initialize(). The start and end
 * popups both show race markers, drawn with the looks in the shared assets. Only the start popup
 * has a button handler, which closes it and goes on to play a level.
 */
#pragma once

#include "Game/EventKit/Popups/PopupOfModel.h"
#include "Game/LiveEvents/SugarSprint/VazedUreradPopupConfigs.h"
#include "Game/LiveEvents/SugarSprint/VazedUreradV2QuestModel.h"
#include "Game/LiveEvents/SugarSprint/VazedUreradV2SharedAssets.h"
#include "Game/LiveEvents/SugarSprint/VazedUreradV2SprintMarker.h"

// The popups before and after the races of the sprint.
namespace Tarrowby {

// Forward declarations are enough here, since the popups only hold Refs to these classes; the
// source file includes their headers.
class PlayerIconComponent;
class RequestPlayLevelPopupComponent;

// Announces the next race, and how many wins open it.
class VazedUreradV2StartPopup final : public PopupOfModel<VazedUreradV2QuestModel, VazedUreradV2StartPopupConfig> {
public:
    static constexpr std::string_view descTextKey1 = "sugar_sprint_v2_start_1";
    static constexpr std::string_view descTextKeyX = "sugar_sprint_v2_start_x";

    void OnPlayButton();

    static void Describe(TypeDescription<VazedUreradV2StartPopup> type);

protected:
    void Initialize() override;

private:
    Ref<VazedUreradV2SharedAssets> sharedAssets;
    // Several containers, since each one fits a single number of races.
    std::vector<Ref<VazedUreradV2SprintMarkerContainer>> sprintMarkerContainers;
    Ref<RequestPlayLevelPopupComponent> playLevelPopupComponent;
    Ref<Label> descriptionText;
};

// Tells that the time is over.
class VazedUreradV2EndPopup final : public PopupOfModel<VazedUreradV2QuestModel, VazedUreradV2EndPopupConfig> {
public:
    static void Describe(TypeDescription<VazedUreradV2EndPopup> type);

protected:
    void Initialize() override;

private:
    Ref<VazedUreradV2SharedAssets> sharedAssets;
    std::vector<Ref<VazedUreradV2SprintMarkerContainer>> sprintMarkerContainers;
};

// Tells that the player has won all races.
class VazedUreradV2AllRacesCompletedPopup final
    : public PopupOfModel<VazedUreradV2QuestModel, VazedUreradV2AllRacesCompletePopupConfig> {
public:
    // Overridden to release the icon's listeners before the base closes.
    void Close() override;

    static void Describe(TypeDescription<VazedUreradV2AllRacesCompletedPopup> type);

protected:
    void Initialize() override;

private:
    Ref<PlayerIconComponent> playerIcon;
};

}

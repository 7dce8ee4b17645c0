#pragma once

#include "Game/EventKit/Popups/PopupOfModel.h"
#include "Game/LiveEvents/TreasureHunt/TreasureHuntV2GemModel.h"
#include "Game/LiveEvents/TreasureHunt/TreasureHuntV2PopupConfigs.h"

namespace Tarrowby {

// Introduces the hunt. Its button starts the time for the first chest, and leads to the hunt's own popup.
class TreasureHuntV2StartEventPopup final
    : public PopupOfModel<TreasureHuntV2GemModel, TreasureHuntV2StartEventPopupConfig> {
public:
    void OnPlayButton();
    void OnXButton() { Close(); }

    static void Describe(TypeDescription<TreasureHuntV2StartEventPopup> type);

protected:
    void Initialize() override;

private:
    static constexpr std::string_view BODY_KEY = "treasure_hunt_v2_ftue_description";
    static constexpr std::string_view NO_TIMER_KEY = "_notimer";
    static constexpr std::string_view START_KEY = "all_Start";

    void Refresh(const TreasureHuntV2GemModel &model) const;

    std::string titleKey = "treasure_hunt";
    Ref<Label> bannerText, mainText, playButtonText;
};

// Congratulates the player after the last chest. The hunt is then over, or repeats that chest.
class TreasureHuntV2CongratsPopup final
    : public PopupOfModel<TreasureHuntV2GemModel, TreasureHuntV2CongratsPopupConfig> {
public:
    static void Describe(TypeDescription<TreasureHuntV2CongratsPopup> type);

protected:
    void Initialize() override;

private:
    static constexpr std::string_view bodyCompleteKey = "treasure_hunt_v2_complete";
    static constexpr std::string_view bodyInfiniteKey = "treasure_hunt_v2_infinite";

    void Refresh(const TreasureHuntV2GemModel &model) const;

    Ref<Label> mainText;
};

}

#pragma once

#include "Game/EventKit/Popups/EventPopup.h"

#include "Hostside/Text/Label.h"

namespace Tarrowby {

using HappyHourInfoPopupConfig = PlainEventPopupConfig<CanvasViewType::HAPPY_HOUR_INFO>;

// Tells of the happy hour, and how long it lasts. However it closes, the store opens with what is on sale.
class HappyHourPopup final : public BaseEventPopup<HappyHourInfoPopupConfig> {
public:
    // Notes in the timebox's data that the player has been told.
    static constexpr std::string_view SEEN = "popupSeen";

    void OpenStore();
    void OnHideComplete() override;

    static void Describe(TypeDescription<HappyHourPopup> type);

protected:
    void Initialize() override;

private:
    void OnSecond();
    void ShowTimeLeft();

    Ref<Label> timerText;
};

}

#pragma once

#include "Game/EventKit/Popups/EventPopup.h"

#include "Hostside/Text/Label.h"

namespace Tarrowby {

using HappyHourInfoPopupConfig = PlainEventPopupConfig<CanvasViewType::HAPPY_HOUR_INFO>;

// Announces the happy hour, and shows how long it lasts. However the popup closes, the store then opens at the sale.
class HappyHourPopup final : public BaseEventPopup<HappyHourInfoPopupConfig> {
public:
    // The key in the timebox's data that is set once the player has seen the popup.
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

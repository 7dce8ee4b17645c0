#pragma once

#include "Game/EventKit/Popups/EventPopupConfig.h"
#include "Game/UI/BasePopup.h"

namespace Tarrowby {

class DailySpinnerWidget;

// The popup with the daily wheel, which starts once the popup has moved in, and stops when it closes.
class DailySpinnerPopup final : public BasePopup<Norvex::GenericPopupConfig> {
public:
    void OnShowComplete() override;
    void Close() override;

    static void Describe(TypeDescription<DailySpinnerPopup> type);

private:
    Ref<DailySpinnerWidget> dailySpinnerWidget;
};

using DailySpinnerFTUEPopupConfig = PlainEventPopupConfig<CanvasViewType::DAILY_SPINNER_FTUE>;

// Introduces the wheel. Its button opens the wheel and closes this popup.
class DailySpinnerFTUEPopup final : public BasePopup<DailySpinnerFTUEPopupConfig> {
public:
    void Display() override;
    void Affirmative() override;

    static void Describe(TypeDescription<DailySpinnerFTUEPopup> type);
};

}

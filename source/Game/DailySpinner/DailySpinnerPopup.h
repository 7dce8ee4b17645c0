#pragma once

#include "Game/EventKit/Popups/EventPopupConfig.h"
#include "Game/UI/BasePopup.h"

namespace Tarrowby {

class DailySpinnerWidget;

// Its wheel begins once it has moved in, and stops when it closes.
class DailySpinnerPopup final : public BasePopup<Norvex::GenericPopupConfig> {
public:
    void OnShowComplete() override;
    void Close() override;

    static void Describe(TypeDescription<DailySpinnerPopup> type);

private:
    Ref<DailySpinnerWidget> dailySpinnerWidget;
};

using DailySpinnerFTUEPopupConfig = PlainEventPopupConfig<CanvasViewType::DAILY_SPINNER_FTUE>;

// The first time. Its button opens the wheel, and it closes with that.
class DailySpinnerFTUEPopup final : public BasePopup<DailySpinnerFTUEPopupConfig> {
public:
    void Display() override;
    void Affirmative() override;

    static void Describe(TypeDescription<DailySpinnerFTUEPopup> type);
};

}

#pragma once

#include "Game/DailySpinner/IDailySpinnerWidget.h"
#include "Game/UI/BasePopup.h"

namespace Tarrowby {

// Its wheel begins once it has moved in, and stops when it closes.
class DailySpinnerPopup final : public BasePopup<Norvex::GenericPopupConfig> {
public:
    void OnShowComplete() override;
    void Close() override;

    static void Describe(TypeDescription<DailySpinnerPopup> type);

private:
    Ref<IDailySpinnerWidget> dailySpinnerWidget;
};

}

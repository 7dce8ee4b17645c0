#include "Game/DailySpinner/DailySpinnerPopup.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void DailySpinnerPopup::OnShowComplete() {
    BasePopup::OnShowComplete();
    dailySpinnerWidget->Begin();
}

void DailySpinnerPopup::Close() {
    dailySpinnerWidget->CancelSpinnerAnimation();
    BasePopup::Close();
}

void DailySpinnerPopup::Describe(TypeDescription<DailySpinnerPopup> type) {
    type.Base<BasePopup>().Field<&DailySpinnerPopup::dailySpinnerWidget>("dailySpinnerWidget");
}
DESCRIBED_TYPE(DailySpinnerPopup, "Tarrowby.DailySpinnerPopup")

}

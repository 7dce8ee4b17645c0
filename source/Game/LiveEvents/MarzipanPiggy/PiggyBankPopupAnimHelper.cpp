#include "Game/LiveEvents/MarzipanPiggy/PiggyBankPopup.h"

#include "Foundation/Describe.h"
#include "Hostside/Scene/Component.h"

namespace Tarrowby {

// Belongs on an animated part of the popup, and passes the calls of its clips on to the popup.
class PiggyBankPopupAnimHelper final : public Component {
public:
    void UpdateDiscountText() { piggyBankPopup->Update1stDiscountPercentage(); }
    void OnPriceBannerAnimationComplete() { piggyBankPopup->OnPriceBannerAnimationComplete(); }

    static void Describe(TypeDescription<PiggyBankPopupAnimHelper> type) {
        type.Base<Component>()
            .Fields<&PiggyBankPopupAnimHelper::piggyBankPopup>()
            .Methods<&PiggyBankPopupAnimHelper::UpdateDiscountText,
                     &PiggyBankPopupAnimHelper::OnPriceBannerAnimationComplete>();
    }

private:
    Ref<PiggyBankPopup> piggyBankPopup;
};
DESCRIBED_TYPE(PiggyBankPopupAnimHelper, "Tarrowby.PiggyBankPopupAnimHelper")

}

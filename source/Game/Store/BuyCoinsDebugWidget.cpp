/*
 * Offers a button that grants a fixed number of coins through the reward service and then closes
 * the current popup. The label shows the amount while the widget is bound.
 */
#include "Game/Configuration/Constants/Currencies.h"
#include "Game/Rewards/RewardSources.h"

#include "Engine/Rewards/IRewardService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Binding/ComponentBinder.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// Gives developers free coins.
class BuyCoinsDebugWidget final : public Norvex::AbstractBindableComponent {
public:
    void Bind() override { AmountText->SetText(ToText(AMOUNT)); }
    void Unbind() override { AmountText->SetText("0"); }
    // Called by the button. Also closes the popup on top.
    void BuyCoins() {
        // The coins are booked under the purchase source, not under one for debugging.
        Norvex::ServiceRef<Norvex::IRewardService>()->Apply(std::string(Store::Currencies::COINS), AMOUNT,
                                                            &RewardSources::Get().Purchase,
                                                            Norvex::IRewardService::UNSEEDED);
        // There may be no popup, for instance if the widget sits directly on a screen; the coins
        // are granted all the same.
        if (Norvex::AbstractPopup *popup = Norvex::Services::Popup()->CurrentPopup())
            popup->Close();
    }

    static void Describe(TypeDescription<BuyCoinsDebugWidget> type) {
        type.Base<AbstractBindableComponent>()
            .Fields<&BuyCoinsDebugWidget::AmountText, &BuyCoinsDebugWidget::AMOUNT>()
            .Methods<&BuyCoinsDebugWidget::BuyCoins>();
    }

private:
    Ref<Label> AmountText;
    // Listed among the fields in Describe and not constant, so 500 is only the default.
    int32_t AMOUNT = 500;
};
DESCRIBED_TYPE(BuyCoinsDebugWidget, "Tarrowby.BuyCoinsDebugWidget")

}

#pragma once

#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Canvas/Slider.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// The switch between paying in the device's store and paying on the web, where the player gets more coins. It stands
// wherever coins are sold, and updates the amounts that are shown there.
class PaymentLinkToggle final : public RectComponent, public IPointerClickHandler {
public:
    // Whether this device offers the choice between paying in its store and on the web.
    static bool IsPaymentLinkEnabled();
    // Switches to paying on the web, as chosen in the popup at the first purchase.
    static void EnableFromFirstPurchaseChoice();

    // Shows the player's choice.
    void RefreshFromService();
    // Above 0, the player pays on the web from now on.
    void SetToggle(float toggle) { ApplyToggle(toggle > 0, true); }
    void OnPointerClick(PointerEvent &event) override;

    static void Describe(TypeDescription<PaymentLinkToggle> type);

protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnStart() override;
    void OnDisabled() override;

private:
    void ApplyToggle(bool usePaymentLinks, bool persist);
    void OnSliderMoved(float value);
    void SendClick(bool isOn) const;
    static void RefreshCoinAmounts(bool playsCoinBurst);

    // 1 means paying on the web.
    Ref<Slider> slider;
    Ref<Image> sliderBG;
    Color sliderEnabledColor = Color::White;
    Ref<Label> badgeText;
    Ref<Label> onText;
    Ref<Label> offText;
    Ref<Image> stickerAsset;
    Ref<Image> stickerCrossOut;
    Color enabledColor = Color::White;
    // The invitation to pay on the web, which plays while the device's store is chosen.
    Ref<ClipPlayer> sliderAnim;

    // True while the code moves the slider itself.
    bool applyingToggle = false;
};

}

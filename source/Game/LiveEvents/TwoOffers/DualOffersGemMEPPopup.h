#pragma once

#include "Game/Analytics/IPopUpDataSource.h"
#include "Game/EventKit/Popups/EventPopup.h"
#include "Game/LiveEvents/TwoOffers/DualOffersGemModel.h"

#include "Engine/Services/BlockadeToken.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

class DualOffersSaleLayout;

using DualOffersGemMEPPopupConfig = PlainEventPopupConfig<CanvasViewType::DUAL_OFFER_MEP>;

// Shows a sale of two offers until one is bought or the time is up.
class DualOffersGemMEPPopup final : public BaseEventPopup<DualOffersGemMEPPopupConfig>, public IPopUpDataSource {
public:
    // Does nothing while the player is paying.
    void Close() override;
    void OnHideComplete() override;

    // The popup's name for analytics, which includes the theme.
    std::string GetPopupCd(std::string_view key) const override;

    static void Describe(TypeDescription<DualOffersGemMEPPopup> type);

protected:
    bool Setup() override;

private:
    DualOffersGemModel *Sale() const { return dynamic_cast<DualOffersGemModel *>(Model()); }
    void SetupOfferLayout(const ScriptableDualOffersTheme *theme) const;
    void Follow(bool follows);
    void UpdateTimeRemaining();

    void OnPurchaseStarted();
    void OnPurchaseComplete(bool success);

    Ref<DualOffersSaleLayout> offerOnTheLeft, offerOnTheRight;
    Ref<Image> vsImage;
    Ref<Label> description, timeLeft;
    Ref<Image> timerBg;
    Ref<ScriptableDualOffersTheme> defaultTheme;

    std::optional<DualOffersGemCustomData> data;
    std::optional<Color> timerColor;
    // Set while a purchase is under way.
    std::unique_ptr<Norvex::BlockadeToken> blockadeToken;
};

}

/*
 * Runs the popup of the sale, from filling both offers to closing when one is bought or the time
 * is up. Setup reads the settings, hands each side to its DualOffersSaleLayout and starts the
 * countdown. The layouts report a purchase back through three callbacks: begun, completed or
 * failed, and rewards shown. While a purchase runs, blockadeToken is set and holds back both Close
 * and the end of the countdown.
 */
#include "Game/LiveEvents/TwoOffers/DualOffersGemMEPPopup.h"

#include "Game/Events/GameSpecificBlockadeType.h"
#include "Game/LiveEvents/TwoOffers/DualOffersSaleLayout.h"

#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

bool DualOffersGemMEPPopup::Setup() {
    if (!BasePopup::Setup() || !Sale())
        return false;
    try {
        // Reading throws if a required setting is missing. The popup then fails its Setup instead
        // of showing half an offer.
        data = Sale()->GetGemEventData<DualOffersGemCustomData>();
    } catch (...) {
        CaughtExceptionLogger::Error<DualOffersGemMEPPopup>();
        return false;
    }
    SetupOfferLayout(Sale()->CurrentTheme());
    // The colour is remembered at the first Setup only, before the countdown can turn it red. A
    // later Setup restores it from here.
    if (!timerColor)
        timerColor = timerBg->Color();
    timerBg->SetColor(*timerColor);
    Follow(true);
    UpdateTimeRemaining();
    Sale()->SetLastDualOffersPopupTimeStamp();
    return true;
}

void DualOffersGemMEPPopup::SetupOfferLayout(const ScriptableDualOffersTheme *theme) const {
    if (!data)
        return;
    // The key may have no theme, or the model no theme installer; the popup then uses its own
    // default look.
    if (!theme)
        theme = defaultTheme.Get();
    description->SetText(Services::Translation()->Translate(theme->descriptionKey));
    vsImage->SetColor(theme->vsTextColor);
    const auto show = [&](const Ref<DualOffersSaleLayout> &layout, const DualOffersGemCustomData::Offer &offer,
                          const DualOffersBundleTheme &look, std::string_view side) {
        // The analytics id joins prefix, theme key and side: the key "summer" gives
        // "dualoffers_summer_A" for the left offer.
        layout->Setup(offer.rewards, look, offer.Sku, offer.ValueTimes,
                      std::string(DualOffersGemConstants::DUAL_OFFERS_ANALYTICS_PREFIX) + Sale()->CurrentThemeKey() +
                          std::string(side),
                      data->areYouSureOn, Sale()->Id());
    };
    show(offerOnTheLeft, data->offerLeft, theme->offerLeft, "_A");
    show(offerOnTheRight, data->offerRight, theme->offerRight, "_B");
}

// Connects or disconnects the countdown and the callbacks of both layouts together. Setup calls it
// with true and OnHideComplete with false, so a hidden popup is no longer called by either.
void DualOffersGemMEPPopup::Follow(bool follows) {
    SecondTicker::Follow({this, &DualOffersGemMEPPopup::UpdateTimeRemaining}, follows);
    for (const Ref<DualOffersSaleLayout> &offer : {offerOnTheLeft, offerOnTheRight}) {
        offer->PurchaseBeginCallback = follows ? Action(this, &DualOffersGemMEPPopup::OnPurchaseStarted) : Action();
        offer->PurchaseCompleteCallback =
            follows ? Delegate<void(bool)>(this, &DualOffersGemMEPPopup::OnPurchaseComplete) : Delegate<void(bool)>();
        offer->RewardsCompleteCallback = follows ? Action(this, &DualOffersGemMEPPopup::Close) : Action();
    }
}

void DualOffersGemMEPPopup::UpdateTimeRemaining() {
    // The sale is also over if the event has been removed, or if an earlier payment for an offer has arrived.
    const bool isOver = !Sale() || Sale()->GemUserEvent()->State != GemUserEventState::InProgress;
    const int64_t left = isOver ? 0 : Sale()->TimeLeft();
    timeLeft->SetText(TimeFormat::MillisecondsToStdHumanReadableWithEnded(left));
    // Without a sale there is no low time to ask for, so the missing sale itself counts as low.
    if (!Sale() || Sale()->IsOnLowTime())
        timerBg->SetColor(Color::Red);
    // Stays open while something is being paid.
    if (left >= 1 || blockadeToken)
        return;
    // For a sale that is already completed this changes nothing, and the popup just closes.
    if (Sale())
        Sale()->TerminateEvent();
    Close();
}

void DualOffersGemMEPPopup::OnPurchaseStarted() {
    // The token does two jobs: it is handed to the blockade service, and its presence tells Close
    // and UpdateTimeRemaining to wait.
    blockadeToken = std::make_unique<BlockadeToken>(this, int(GameSpecificBlockadeType::StoreProductInput));
    Services::Blockade()->Add(*blockadeToken);
}

void DualOffersGemMEPPopup::OnPurchaseComplete(bool success) {
    // Must come first on success, too, since the layout later calls Close through
    // RewardsCompleteCallback, and Close does nothing while the token is set. After a failure the
    // countdown goes on, and the popup stays open for another try.
    blockadeToken.reset();
    if (!success)
        return;
    // Stops the countdown, which would now close the popup before the rewards have been shown.
    SecondTicker::Leave({this, &DualOffersGemMEPPopup::UpdateTimeRemaining});
    if (Sale())
        Sale()->SetStateToComplete();
}

void DualOffersGemMEPPopup::Close() {
    if (!blockadeToken)
        BasePopup::Close();
}

void DualOffersGemMEPPopup::OnHideComplete() {
    Follow(false);
    // The popup may be hidden by other means than Close, in the middle of a purchase. The token
    // must not outlast that.
    blockadeToken.reset();
    BasePopup::OnHideComplete();
}

std::string DualOffersGemMEPPopup::GetPopupCd(std::string_view) const {
    // Without a sale only the prefix remains.
    return "DualOffers_Popup_" + (Sale() ? Sale()->CurrentThemeKey() : "");
}

void DualOffersGemMEPPopup::Describe(TypeDescription<DualOffersGemMEPPopup> type) {
    using Self = DualOffersGemMEPPopup;
    type.Base<BaseEventPopup<DualOffersGemMEPPopupConfig>>()
        .Fields<&Self::offerOnTheLeft, &Self::offerOnTheRight, &Self::vsImage, &Self::description, &Self::timeLeft,
                &Self::timerBg, &Self::defaultTheme>();
}
DESCRIBED_TYPE(DualOffersGemMEPPopup, "Tarrowby.DualOffersGemMEPPopup")
DESCRIBED_EVENT_POPUP(DualOffersGemMEPPopupConfig)

}

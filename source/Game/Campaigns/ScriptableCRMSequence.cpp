/*
 * Runs a list of campaign triggers in order, one at a time. Execute starts a run, CheckNext skips
 * the triggers that aren't due and asks the campaigns about the next one, and OnTriggerChecked
 * moves on, after the open popup has closed if it is one that campaigns use. The run ends at the
 * end of the list or, if so configured, once an offer has been made. Its number ties pending
 * callbacks to it, so that those of an earlier run do nothing.
 */
#include "Game/Campaigns/ScriptableCRMSequence.h"

#include "Game/Campaigns/ICRMv3Manager.h"
#include "Game/Campaigns/UnaskedOffers.h"
#include "Game/UI/BasicMessagePopup.h"
#include "Game/UI/Validators/ValidatorBases.h"
#include "Game/UI/Validators/ValidatorRules.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// Without a campaign manager it calls back at once, as otherwise the sequence would stop at this
// trigger.
static void CheckCampaignTrigger(const std::string &trigger, const Action &done) {
    if (const ServiceRef<ICRMv3Manager> campaigns; campaigns)
        campaigns->CheckTrigger(trigger, done);
    else
        done();
}

static bool HoldsCampaigns(const AbstractPopup *popup) {
    if (!popup)
        return false;
    const int32_t type = popup->Config()->type;
    return dynamic_cast<const BasicMessagePopup *>(popup) || type == CanvasViewType::UNIFIED_REWARD ||
           type == CanvasViewType::TEMPLATE_SALE_POPUP || type == CanvasViewType::BROKENGLASS_TEMPLATE_SALE_POPUP;
}

bool BaseCRMValidator::IsDataValid(const IContext *const &context) {
    return MapEntryState::IsFirstRun(context) ? IsValidOnFirstRun() : IsValidOtherwise(context);
}

void ScriptableCRMSequencedPopup::Show() { CheckCampaignTrigger(trigger, {}); }

static bool HasOfferBeenMade() {
    const auto offers = FindService<UnaskedOffers>();
    return offers && offers->HasBeenMade();
}

void ScriptableCRMSequence::Execute(Action whenComplete, SequenceContext newContext) {
    onComplete = std::move(whenComplete);
    context = std::move(newContext);
    // Stays false if the offer was made before this run, since the run then ends without having
    // made one itself.
    hasMadeOffer = false;
    currentIndex = 0;
    ++run;
    if (atMostOneOffer && HasOfferBeenMade())
        Complete();
    else
        CheckNext();
}

// A validator that throws counts as invalid, so that the sequence goes on.
bool ScriptableCRMSequence::IsDue(ScriptableCRMSequencedPopup &popup) const {
    try {
        return popup.IsValid(context.get());
    } catch (...) {
        CaughtExceptionLogger::Error<ScriptableCRMSequence>();
        return false;
    }
}

void ScriptableCRMSequence::CheckNext() {
    // Looked up again before each trigger, because the popup shown for the last one may have been
    // an offer.
    hasMadeOffer = atMostOneOffer && HasOfferBeenMade();
    while (!hasMadeOffer && currentIndex < popups.size() && !IsDue(*popups[currentIndex]))
        ++currentIndex;
    if (!hasMadeOffer && currentIndex < popups.size())
        CheckCampaignTrigger(popups[currentIndex]->Trigger(), InThisRun(&ScriptableCRMSequence::OnTriggerChecked));
    else
        Complete();
}

void ScriptableCRMSequence::OnTriggerChecked() {
    // Advances before any waiting, so that CheckNext goes on with the following trigger once the
    // popup closes, instead of asking the same one again.
    ++currentIndex;
    if (HoldsCampaigns(Services::Popup()->CurrentPopup()))
        Services::Event()->OnNextDispatch<PopupClosedEvent>(InThisRun(&ScriptableCRMSequence::CheckNext));
    else
        CheckNext();
}

Action ScriptableCRMSequence::InThisRun(void (ScriptableCRMSequence::*step)()) {
    // The lambda keeps the run's number by value. If run 4 is waiting for a popup and Execute
    // starts run 5, the callback compares 4 with 5 and does nothing.
    return {this, [this, step, asked = run] {
                if (asked == run)
                    (this->*step)();
            }};
}

// The member is emptied before the call, so the callback can start the sequence again and its new
// onComplete isn't lost.
void ScriptableCRMSequence::Complete() { std::exchange(onComplete, {})(); }

void BaseCRMValidator::Describe(TypeDescription<BaseCRMValidator> type) { type.Base<ContextualAssetValidator>(); }
DESCRIBED_TYPE(BaseCRMValidator, "Tarrowby.BaseCRMValidator")

void ScriptableCRMSequencedPopup::Describe(TypeDescription<ScriptableCRMSequencedPopup> type) {
    type.Base<DataAsset>().Fields<&ScriptableCRMSequencedPopup::trigger, &ScriptableCRMSequencedPopup::validator>();
}
DESCRIBED_TYPE(ScriptableCRMSequencedPopup, "Tarrowby.ScriptableCRMSequencedPopup")

void ScriptableCRMSequence::Describe(TypeDescription<ScriptableCRMSequence> type) {
    type.Base<DataAsset>().Fields<&ScriptableCRMSequence::popups, &ScriptableCRMSequence::atMostOneOffer>();
}
DESCRIBED_TYPE(ScriptableCRMSequence, "Tarrowby.ScriptableCRMSequence")

}

/*
 * Keeps a badge on the map for a sale with a limited time, from finding the sale to its end. A
 * hidden badge asks about TRIGGER at creation, when the campaigns are initialized and when the map
 * waits for input; RunActionsFromTrigger hands the first action to Adopt, and Initialize shows the
 * badge. From then on SecondTicker drives UpdateBadgeTimer, which ends the sale once no time is
 * left. A tap takes another path: Show asks the same trigger afresh, and the action it starts is
 * kept in startedAction, apart from crmSaleAction. isChecking and processing keep each of these
 * two questions from overlapping with itself.
 */
#include "Game/Campaigns/CRMSaleBadge.h"

#include "Game/Accounts/IAgeGateService.h"
#include "Game/Campaigns/CRMv3ActionStrategy.h"
#include "Game/Events/AccountEvents.h"
#include "Game/Events/CampaignEvents.h"
#include "Game/Events/GameControllerEvents.h"
#include "Game/Flow/Greeting.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/Store/CampaignPurchaseEvents.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "GameServices/Client.h"
#include "GameServices/crm/CustomerRelationshipManager.h"
#include "GameServices/crm/v3/PendingPurchase.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

using namespace Norvex;
using gs::crm::v3::actions::ActionLifecycleState;

void CRMSaleBadge::OnCreated() {
    AbstractBadge::OnCreated();
    Services::Event()->AddEventHandler<CRMEndTimeSale>(this, &CRMSaleBadge::OnCRMEndTimeSale);
    // A new player ends the sale, which was the former player's.
    Services::Event()->AddEventHandler<PlayerIdChanged>(this, &CRMSaleBadge::OnCRMEndTimeSale);
    Services::Event()->AddEventHandler<WaitForInput>(this, &CRMSaleBadge::OnWaitForInput);
    Services::Event()->AddEventHandler<CampaignPurchaseCompletedEvent>(this, &CRMSaleBadge::OnSold);
    Services::Client()->CRM().OnCrmInitialized.Add(Delegate(this, &CRMSaleBadge::LookForSale));
    if (shineComponent)
        shineComponent->SetEnabled(false);
    // Hidden before the first look, because LookForSale asks only while the badge is inactive.
    Host()->SetActive(false);
    // The map may be at rest already, so this doesn't wait for the event.
    LookForSale();
}

// Resumes the countdown that OnDisabled has stopped. Without a sale there is nothing to count, and
// Initialize starts the ticks once one is adopted.
void CRMSaleBadge::OnEnabled() {
    if (crmSaleAction)
        SecondTicker::Follow({this, &CRMSaleBadge::UpdateBadgeTimer});
}

// --- Looking for a sale ---

void CRMSaleBadge::OnWaitForInput(WaitForInput &event) {
    if (event.EnterState)
        LookForSale();
}

// A visible badge keeps its sale: no other is sought until OnCRMEndTimeSale has hidden it.
void CRMSaleBadge::LookForSale() {
    if (!Host()->IsActiveSelf())
        CheckForActions();
}

void CRMSaleBadge::CheckForActions() {
    // The age is tested first, so that a refusal leaves isChecking as it was. In the other order,
    // a player under age would set the flag with no answer to come that clears it.
    if (IAgeGateService::IsKnownToBeUnderAge() || std::exchange(isChecking, true))
        return;
    try {
        Services::Client()->CRM().CheckForActions(std::string(TRIGGER),
                                                  Delegate(this, &CRMSaleBadge::RunActionsFromTrigger),
                                                  {this, [this](const gs::APIError &) { isChecking = false; }});
    } catch (const NotImplementedError &) {
        // Only the older campaigns are in use. They have their own badges, so there is no sale to look for.
        isChecking = false;
    }
}

void CRMSaleBadge::RunActionsFromTrigger(const Actions &actions) {
    for (size_t i = 0; i < actions.size(); ++i) {
        if (i == 0)
            Adopt(std::dynamic_pointer_cast<SaleAction>(actions[i]));
        else
            actions[i]->Dispose();
    }
    isChecking = false;
}

// Takes the sale only if it has the badge's type and ends in the future. A sale without an end
// counts as ending at 0, and so is refused. One with the same end as the present sale is taken for
// the same sale, and the badge isn't set up again.
void CRMSaleBadge::Adopt(const std::shared_ptr<SaleAction> &sale) {
    if (!sale || sale->ActionType() != badgeCrmActionType ||
        sale->EndTs().value_or(0) <= DateTimeUtil::GetUnixTimeInMilliseconds() ||
        (crmSaleAction && crmSaleAction->EndTs() == sale->EndTs()))
        return;
    crmSaleAction = sale;
    Initialize();
}

void CRMSaleBadge::Initialize() {
    // Tested again, as the age may have become known while the question was under way.
    if (IAgeGateService::IsKnownToBeUnderAge())
        return Host()->SetActive(false);
    if (!timer)
        return;
    // Sets the text before the badge appears, so that it doesn't show an old one until the next
    // tick.
    UpdateBadgeTimer();
    Services::Event()->Dispatch<CRMTimeSaleBadgeActivated>();
    Host()->SetActive(true);
    SecondTicker::Follow({this, &CRMSaleBadge::UpdateBadgeTimer});
}

// --- The time left ---

int64_t CRMSaleBadge::TimeLeft() const {
    // In milliseconds. No sale, or a sale without an end, gives 0, which UpdateBadgeTimer treats
    // as over; an end in the past gives a negative number.
    const std::optional<int64_t> end = crmSaleAction ? crmSaleAction->EndTs() : std::nullopt;
    return end ? *end - DateTimeUtil::GetUnixTimeInMilliseconds() : 0;
}

void CRMSaleBadge::UpdateBadgeTimer() {
    const int64_t left = TimeLeft();
    if (left < 1)
        return OnCRMEndTimeSale();
    // Passes whole seconds: 30,500 ms left gives 30, a multiple of 15, so the badge shines; 29,500
    // ms gives 29, and it doesn't.
    Shine(left / 1000);
    timer->SetText(TimeFormat::MillisecondsToStandardizedHumanReadable(left));
}

void CRMSaleBadge::Shine(int64_t secondsLeft) const {
    if (!shineImage || !shineComponent)
        return;
    const bool isDue = secondsLeft % SHINE_PERIOD_S == 0;
    // The component stays on only until the next tick that isn't due.
    shineComponent->SetEnabled(isDue);
    if (isDue)
        shineComponent->Play();
}

// Clears the sale, so that Adopt can take one with the same end again, and hides the badge, so
// that LookForSale can ask again.
void CRMSaleBadge::OnCRMEndTimeSale() {
    crmSaleAction = nullptr;
    SecondTicker::Leave({this, &CRMSaleBadge::UpdateBadgeTimer});
    Host()->SetActive(false);
}

// Ends the sale that was paid for, and looks for another. The payment can come long after the sale's popup has closed.
void CRMSaleBadge::OnSold(CampaignPurchaseCompletedEvent &event) {
    if (!crmSaleAction || crmSaleAction->ActionId() != event.purchase->ActionId())
        return;
    // Must come first, since LookForSale does nothing while the badge is active.
    OnCRMEndTimeSale();
    LookForSale();
}

// --- A tap ---

void CRMSaleBadge::Show() {
    // Further taps are dropped, and not reported either, until OnTapAnswered or OnTapFailed clears
    // the flag.
    if (std::exchange(processing, true))
        return;
    Services::Client()->CRM().CheckForActions(std::string(TRIGGER), Delegate(this, &CRMSaleBadge::OnTapAnswered),
                                              Delegate(this, &CRMSaleBadge::OnTapFailed));
    AppItemClickedEvent event;
    event.Identifier = Name();
    if (shineImage && shineImage->Sprite())
        event.categoryID = shineImage->Sprite()->Name();
    Services::Event()->Dispatch(event);
}

void CRMSaleBadge::OnTapAnswered(const Actions &actions) {
    processing = false;
    // Greeting::MayAnswer is asked only now, since things may have changed while the question was
    // under way.
    if (actions.empty() || !Greeting::MayAnswer())
        return ICRMv3ActionStrategy::DisposeOf(actions);
    for (size_t i = 1; i < actions.size(); ++i)
        actions[i]->Dispose();
    startedAction = actions.front();
    // Added before Start, so that an action which completes at once is noticed too.
    startedAction->OnCompleted.Add(Delegate(this, &CRMSaleBadge::OnStartedActionCompleted));
    startedAction->Start();
}

// Hides the badge, which lets the next WaitForInput look for a sale again.
void CRMSaleBadge::OnTapFailed(const gs::APIError &) {
    OnCRMEndTimeSale();
    processing = false;
}

void CRMSaleBadge::OnStartedActionCompleted() {
    // Empties startedAction but holds the action until this method ends, since its type and state
    // are still needed.
    const auto action = std::exchange(startedAction, nullptr);
    // LookForSale asks only if the badge is hidden by then, for example by OnSold. If OnSold's
    // question is still open, isChecking drops this one.
    if (std::dynamic_pointer_cast<SaleAction>(action) && action->State() == ActionLifecycleState::Completed)
        LookForSale();
}

void CRMSaleBadge::Describe(TypeDescription<CRMSaleBadge> type) {
    type.Base<AbstractBadge>()
        .Fields<&CRMSaleBadge::badgeCrmActionType, &CRMSaleBadge::timer, &CRMSaleBadge::shineImage,
                &CRMSaleBadge::shineComponent>();
}
DESCRIBED_TYPE(CRMSaleBadge, "Tarrowby.CRMSaleBadge")

}

/*
 * Asks the campaigns about triggers, and lets the caller go on even if the answer is slow or comes
 * too late to be used. One CheckTrigger hands the actions to its caller, and holds questions in
 * waiting until OnReady; the other tries the older campaigns first, then runs what comes back
 * through strategy. FindStorefront builds on the former to keep the latest definition in
 * storefront. Where a time limit competes with an answer, a shared isAnswered flag lets only the
 * first of them call back.
 */
#include "Game/Campaigns/CRMv3Manager.h"

#include "Game/Accounts/IAgeGateService.h"
#include "Game/Campaigns/CRMConfig.h"
#include "Game/Campaigns/CRMManager.h"
#include "Game/Campaigns/TemplateSaleAction.h"
#include "Game/Events/AccountEvents.h"
#include "Game/Events/CampaignEvents.h"
#include "Game/Events/PopupEvents.h"
#include "Game/Flow/Greeting.h"
#include "Game/Player/User.h"
#include "Game/UI/Validators/ValidatorRules.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Lenient.h"
#include "GameServices/Client.h"
#include "GameServices/crm/CustomerRelationshipManager.h"

namespace Tarrowby {

using namespace Norvex;
using gs::crm::v3::actions::ActionLifecycleState;
using gs::crm::v3::actions::CustomAction;

CRMv3Manager::CRMv3Manager(gs::Client &client) : client(client), olderCampaigns(std::make_unique<CRMManager>(client)) {
    Services::Event()->AddEventHandler<TerminateCurrentPopupSequence>(this, &CRMv3Manager::OnGreetingEnded);
    Services::Event()->AddEventHandler<PlayerChanging>(this, &CRMv3Manager::OnPlayerChanging);
    client.CRM().OnCrmInitialized.Add(Delegate(this, &CRMv3Manager::OnReady));
}

CRMv3Manager::~CRMv3Manager() { EndLife(); }

bool CRMv3Manager::IsEnabled() {
    const CRMConfig *config = FindConfig<CRMConfig>();
    // Reaching minLevel is not enough: with a minLevel of 20, the campaigns begin at level 21.
    // Without a config they are off.
    return config && config->enabled && PlayersUnlockedLevel() > config->minLevel;
}

bool CRMv3Manager::IsReady() const {
    try {
        // Disabled campaigns count as ready, so that no question is queued for them; CheckTrigger
        // fails it at once instead.
        return !IsEnabled() || client.CRM().IsInitialized();
    } catch (const NotImplementedError &) {
        // CustomerRelationshipManagerV2 doesn't support IsInitialized. It always counts as ready.
        return true;
    }
}

void CRMv3Manager::OnReady() {
    // Empties waiting before asking, because a question that still finds the campaigns not ready
    // adds itself to waiting again, which would upset a loop over the list itself.
    for (const Action &ask : std::exchange(waiting, {}))
        ask();
    Greeting::GoOnWithCampaigns();
}

void CRMv3Manager::CheckTrigger(const std::string &trigger, Delegate<void(const Actions &)> onSuccess,
                                Delegate<void(const gs::APIError &)> onFailure) {
    if (!IsEnabled())
        return onFailure(gs::APIError("CRM Manager is not enabled"));
    // Repeats the whole call later, so IsEnabled is tested again then. Until OnReady, neither
    // callback is called.
    if (!IsReady())
        return waiting.push_back({this, [=, this] { CheckTrigger(trigger, onSuccess, onFailure); }});
    // Tells the client the level, which it doesn't know if the state has come from another device.
    client.SetIdentifier("unlockedLevelId", ToText(PlayersUnlockedLevel()));
    try {
        client.CRM().CheckForActions(trigger, onSuccess, onFailure);
    } catch (const NotImplementedError &) {
        // A client with the older campaigns doesn't support CheckForActions.
        onFailure(gs::APIError("CRM Manager exception"));
    } catch (const Error &) {
        Services::GetLogger<CRMv3Manager>().Error("The campaigns cannot be asked about {0}: {1}", trigger,
                                                  Foundation::Describe(std::current_exception()));
        onFailure(gs::APIError("CRM Manager exception"));
    }
}

void CRMv3Manager::CheckTrigger(const std::string &trigger, Action onCheckComplete) {
    // If the campaigns are disabled, the question goes on to the other CheckTrigger, whose failure
    // leads through giveUp to onCheckComplete.
    if (IsEnabled() && olderCampaigns->CheckTrigger(trigger, onCheckComplete))
        return;
    // Doesn't queue the question, as the other CheckTrigger would: the caller goes on at once.
    if (!IsReady())
        return onCheckComplete();
    const bool wasAtRest = Greeting::MayAnswer();
    const auto isAnswered = std::make_shared<bool>(false);
    const Action giveUp = [=] {
        if (!std::exchange(*isAnswered, true))
            onCheckComplete();
    };
    CheckTrigger(trigger,
                 {this,
                  [=, this, asked = endedGreetings](const Actions &actions) {
                      // Too late means that the time limit has already called back, or that the
                      // map was at rest when the question was asked and no longer is.
                      const bool isTooLate = *isAnswered || (wasAtRest && !Greeting::MayAnswer());
                      // asked holds endedGreetings from the time of the question. If it was 3 then
                      // and is 4 now, the actions are disposed of, though they don't count as too
                      // late.
                      if (!isTooLate && asked == endedGreetings) {
                          *isAnswered = true;
                          return OnActions(trigger, actions, onCheckComplete);
                      }
                      ICRMv3ActionStrategy::DisposeOf(actions);
                      if (isTooLate && !actions.empty())
                          Greeting::GoOnWithCampaigns();
                      // Does nothing if the time limit has called back already. Otherwise the
                      // caller is still waiting, and must be released although the actions were
                      // refused.
                      giveUp();
                  }},
                 {this, [giveUp](const gs::APIError &) { giveUp(); }});
    // Sets a time limit, unless the map was at rest: then nothing waits for the answer.
    if (!*isAnswered && !wasAtRest)
        Services::Async()->AfterDelay(PATIENCE, giveUp);
}

void CRMv3Manager::OnActions(const std::string &trigger, const Actions &actions, const Action &onCheckComplete) {
    // The handlers are added before strategy.Run, which may start an action or hand it on before
    // it returns.
    if (trigger == "map_badge_click_sale") {
        for (const auto &action : actions)
            action->OnCompleted.Add(Delegate(this, &CRMv3Manager::LookForFurtherSale));
    }
    if (!actions.empty())
        Greeting::Receive();
    strategy.Run(actions, onCheckComplete);
}

// Asks whether another sale is left after a completed one. Only the presence of actions matters,
// so they are disposed of without being run; that leaves the list itself as it is, and empty()
// still tells what came. If there are none, CRMEndTimeSale makes CRMSaleBadge end its sale and
// hide.
void CRMv3Manager::LookForFurtherSale() {
    const auto tellIfNone = [](const Actions &actions) {
        ICRMv3ActionStrategy::DisposeOf(actions);
        if (actions.empty())
            Services::Event()->Dispatch<CRMEndTimeSale>();
    };
    CheckTrigger("map_badge_click_sale", {this, tellIfNone}, {});
}

// --- Sales in the store ---

std::shared_ptr<ITemplateSaleAction> CRMv3Manager::CurrentTemplateSale() const {
    std::shared_ptr<TemplateSaleAction> sale;
    // Gives null both when there is no current sale and when the player is known to be under age.
    return templateSales.TryGetCurrentTemplateSaleAction(sale) && !IAgeGateService::IsKnownToBeUnderAge() ? sale
                                                                                                          : nullptr;
}

// Calls back once: with the new storefront if it comes within PATIENCE, otherwise with the last
// one known.
void CRMv3Manager::FindStorefront(Delegate<void(const Value &)> callback) {
    const auto isAnswered = std::make_shared<bool>(false);
    const Action answer(this, [=, this] {
        if (!std::exchange(*isAnswered, true))
            callback(storefront);
    });
    const auto take = [=, this](const Actions &actions) {
        const auto found = std::ranges::find_if(
            actions, [](const auto &action) { return dynamic_cast<const CustomAction *>(action.get()) != nullptr; });
        // Cloned, because the action is disposed of next while the definition lives on in
        // storefront. If no CustomAction came, an empty Value replaces the former storefront.
        const Value definition = found == actions.end() ? Value() : ValueAt((*found)->Data(), "products").Clone();
        ICRMv3ActionStrategy::DisposeOf(actions);
        // Stored before answer runs, since answer reads storefront only when called. Suppose the
        // time limit gave out A and then B arrives: B is stored and StorefrontChanged is sent.
        // When a listener's new question brings B again, nothing has changed and no event follows.
        const bool isNew = std::exchange(storefront, definition) != definition;
        // Sent only if something is new. Otherwise this would go on for ever, since listeners ask for the storefront
        // again.
        if (*isAnswered && isNew)
            Services::Event()->Dispatch<StorefrontChanged>();
        answer();
    };
    CheckTrigger("dynamic_storefront", {this, take}, {this, [answer](const gs::APIError &) { answer(); }});
    // The limit also covers a question that CheckTrigger has put into waiting. An answer that came
    // at once needs none.
    if (!*isAnswered)
        Services::Async()->AfterDelay(PATIENCE, answer);
}

void CRMv3Manager::Describe(TypeDescription<CRMv3Manager> type) {
    type.Interface<ICRMv3Manager>().Constructor<gs::Client &>();
}
DESCRIBED_TYPE(CRMv3Manager, "Tarrowby.CRMv3Manager")

}

/*
 * Carries a request for the store through to the end of the visit. StoreBehaviour keeps a copy of
 * the request, turns it into a StoreContext in Initialize, and then runs the opening campaign, the
 * store's popups and the closing campaign, each step handing the next one on as a callback.
 * DesperateBuyStoreBehavior fills its context as soon as the request arrives, and reports the
 * outcome through the request's callbacks. Both turn requests away while the board is resolving,
 * and both take their defaults from PrepareStoreContext.
 */
#include "Game/Campaigns/ScriptableCRMSequence.h"
#include "Game/Configuration/Constants/StoreConstants.h"
#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/Events/MoveEvents.h"
#include "Game/Events/PurchaseEvents.h"
#include "Game/Events/StoreEvents.h"
#include "Game/Events/StorePopupEvents.h"
#include "Game/Flow/IGameController.h"
#include "Game/Flow/States/PopupSequenceBehaviours.h"
#include "Game/Levels/InputControllers.h"
#include "Game/Store/IOutOfCoinsService.h"
#include "Game/Store/IStoreLayoutProvider.h"
#include "Game/Store/StoreContext.h"
#include "Game/UI/CanvasViewType.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Services/BusHandlers.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Store/StoreFrontEvents.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"

// The states of the game's flow in which the store is open. A request sets the trigger "Store", and is handled by the
// store state that the flow enters next.
namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;

// Without an input service the board counts as not resolving, so requests go through.
static bool IsBoardResolving() {
    const ServiceRef<InputControllerService> input;
    return input && input->InputController().InputState() == MatchGame::InputState::RESOLVING;
}

static Animator &StoreFlowAnimator() { return ServiceRef<IGameController>()->StateAnimator(); }

// Replaces the context's store only if the layout provider rejects the attributes built here.
// Without a provider the context stays as it is.
static void FallBackToDefaultStore(StoreContext &context) {
    using enum StoreLayoutDataSource;
    const ServiceRef<IStoreLayoutProvider> layouts;
    StoreLayoutAttributes attributes{std::string(Store::Type::MAIN), STORE_LAYOUT_ASSET_BUNDLE_AND_CONFIG,
                                     "StoreBehaviour"};
    // Switches the store type and the data source together, since the provider judges them as a
    // pair.
    if (Services::Config()->Get<WendalSmallFeatureConfig>()->useCRMStore)
        attributes = {"dynamic_storefront", DYNAMIC_STOREFRONT_AND_CRM, "StoreBehaviour"};
    if (layouts && !layouts->IsStoreDefinitionIdValid(attributes))
        context.SetStore(layouts->GetDefaultStoreDefinitionId(attributes));
}

// The order of the steps decides which value wins. If Type and EntryPoint are both empty, the
// result is the main store with the entry point LIVES. If only Type is empty, the given EntryPoint
// replaces LIVES further down. If only EntryPoint is empty, the context's entry point isn't
// touched.
static void PrepareStoreContext(StoreContext &context, const RequestStoreOpen &request) {
    context.SetStore(request.Type.empty() ? std::string(Store::Type::MAIN) : request.Type);
    if (request.Type.empty())
        context.SetEntryPoint(std::string(Store::StoreEntryPoints::LIVES));
    FallBackToDefaultStore(context);
    if (!request.EntryPoint.empty())
        context.SetEntryPoint(request.EntryPoint);
    context.SetTargetReward(request.TargetReward);
    context.SetTargetSectionToShow(request.TargetSectionId);
    // A request that aims at a reward or a section does without the "more" button.
    context.SetShowMoreButton(!request.TargetReward && request.TargetSectionId.empty());
}

// A sequence of popups that share one visit to the store. What they add to the StoreContext's ContextCompleteActions
// runs when the visit is over.
class StoreVisitBehaviour : public BasePopupSequenceBehaviour {
public:
    static void Describe(TypeDescription<StoreVisitBehaviour> type) { type.Base<BasePopupSequenceBehaviour>(); }

protected:
    SequenceContext Context() const override { return storeContext; }
    // Completes the context before resetting it, so that the actions gathered during this visit
    // still run and don't carry over to the next.
    void EndVisit() const {
        storeContext->OnComplete();
        storeContext->Reset();
    }

    // One object serves all visits of this state, which is why EndVisit has to reset it.
    const std::shared_ptr<StoreContext> storeContext = std::make_shared<StoreContext>();
};
DESCRIBED_TYPE(StoreVisitBehaviour, "Tarrowby.StoreVisitBehaviour")

class OutOfLivesV1SequenceBehavior final : public StoreVisitBehaviour {
public:
    static void Describe(TypeDescription<OutOfLivesV1SequenceBehavior> type) { type.Base<StoreVisitBehaviour>(); }

private:
    void OnComplete() override {
        StoreVisitBehaviour::OnComplete();
        EndVisit();
    }
};
DESCRIBED_TYPE(OutOfLivesV1SequenceBehavior, "Tarrowby.OutOfLivesV1SequenceBehavior")

// Opens the store when that is requested. Campaigns can run before it opens and after it has closed.
class StoreBehaviour final : public StoreVisitBehaviour {
public:
    static void Describe(TypeDescription<StoreBehaviour> type) {
        type.Base<StoreVisitBehaviour>()
            .Fields<&StoreBehaviour::crmSequencerStoreOpen, &StoreBehaviour::crmSequencerStoreClosed,
                    &StoreBehaviour::bypassStoreOnCRMMtx>();
    }

private:
    // Listens from the moment the state is enabled, not just while it is active, because requests
    // arrive while the flow is in some other state.
    void OnEnabled(Animator &flow) override {
        const auto events = Services::Event();
        events->AddEventHandler<RequestStoreOpen>(this, &StoreBehaviour::OnRequestStoreOpen);
        events->AddEventHandler<StorePopupClose>(this, &StoreBehaviour::ClearRequest);
        events->AddEventHandler<Norvex::PopupClosedEvent>(this, &StoreBehaviour::OnPopupClosed);
        siblings = flow.GetBehaviours<StoreBehaviour>();
    }

    void OnRequestStoreOpen(RequestStoreOpen &event) {
        if (!IsBoardResolving()) {
            // Every sibling stores its own copy, since it isn't known here which of them the flow
            // will enter.
            request = event;
            return StoreFlowAnimator().SetTrigger(GameControllerState::STORE);
        }
        // All siblings receive the event, so only the first one logs, to get one message per
        // request. The refused request isn't stored.
        if (siblings.front() == this)
            Services::GetLogger<StoreBehaviour>().Error(
                "Tried to open the store while the board is resolving!  Check InputController InputState before "
                "attempting to open store! EntryPoint {0}",
                event.EntryPoint);
    }
    // Drops a waiting request when the booster purchase popup closes. Other popups leave it alone.
    void OnPopupClosed(Norvex::PopupClosedEvent &event) {
        if (event.PopupConfig && event.PopupConfig->type == CanvasViewType::PURCHASE_BOOSTER)
            ClearRequest();
    }
    void ClearRequest() { request.Reset(); }

    void Initialize() override {
        skipStore = false;
        // Listens only from here until OnComplete. The flag matters during the opening campaign,
        // as OpenStore reads it just once, right after that.
        if (bypassStoreOnCRMMtx)
            handlers.Add<Norvex::PurchaseSuccessEvent>(this, &StoreBehaviour::OnPurchase);
        PrepareStoreContext(*storeContext, request);
        // Has to come before the requests are cleared below, because the actions are taken from
        // this state's request. EndVisit runs them later.
        std::ranges::copy(request.CompleteActions, std::back_inserter(storeContext->ContextCompleteActions()));
        // Clears the request in all store states: another state that kept it would handle it again when it is entered
        // next.
        std::ranges::for_each(siblings, &StoreBehaviour::ClearRequest);
    }
    void OnPurchase() { skipStore = true; }

    void ExecuteSequence() override { RunCampaigns(crmSequencerStoreOpen, Delegate(this, &StoreBehaviour::OpenStore)); }
    // Skipping the store still goes through OnStoreClosed, so the closing campaign and the
    // completion happen either way.
    void OpenStore() {
        if (skipStore)
            OnStoreClosed();
        else
            RunPopups(Delegate(this, &StoreBehaviour::OnStoreClosed));
    }
    void OnStoreClosed() { RunCampaigns(crmSequencerStoreClosed, Delegate(this, &StoreBehaviour::OnComplete)); }
    // An unset campaign moves straight on to the next step, so the chain doesn't stop at an empty
    // field.
    void RunCampaigns(const Ref<ScriptableCRMSequence> &campaigns, const Action &next) const {
        if (campaigns)
            campaigns->Execute(next, storeContext);
        else
            next();
    }
    void OnComplete() override {
        handlers.Remove();
        StoreVisitBehaviour::OnComplete();
        // Drops a trigger that was set again during the visit, which could otherwise reopen the
        // store. This comes before EndVisit, so a complete action that requests the store keeps
        // its trigger.
        animator->ResetTrigger(GameControllerState::STORE);
        EndVisit();
    }

    // Both may be null.
    Ref<ScriptableCRMSequence> crmSequencerStoreOpen;
    Ref<ScriptableCRMSequence> crmSequencerStoreClosed;
    // Whether the store is skipped if the player has just bought from a campaign.
    bool bypassStoreOnCRMMtx = false;

    // All store states, including this one. Each receives every request.
    std::vector<StoreBehaviour *> siblings;
    // The last accepted request. It waits here between the event and Initialize.
    RequestStoreOpen request;
    bool skipStore = false;
    Norvex::BusHandlers handlers;
};
DESCRIBED_TYPE(StoreBehaviour, "Tarrowby.StoreBehaviour")

// For a player who lacks the coins for more moves: opens an offer of coins, or else the store. Sets the trigger
// "DesperateBuyStoreComplete" afterwards.
class DesperateBuyStoreBehavior final : public AnimatorBehaviour {
public:
    static void Describe(TypeDescription<DesperateBuyStoreBehavior> type) {
        type.Base<AnimatorBehaviour>().Fields<&DesperateBuyStoreBehavior::storeScriptablePopupSequencer>();
    }

private:
    void OnEnabled(Animator &) override {
        const auto events = Services::Event();
        events->AddEventHandler<DesperateBuyRequestStoreOpen>(this, &DesperateBuyStoreBehavior::OnRequestStoreOpen);
        events->AddEventHandler<MatchGame::LevelLoadComplete>(this, &DesperateBuyStoreBehavior::Clear);
        events->AddEventHandler<DesperateBuyMovesPurchased>(this, &DesperateBuyStoreBehavior::Clear);
    }

    // Fills the context and creates the offer before setting the trigger, so that both are ready
    // when the state is entered.
    void OnRequestStoreOpen(DesperateBuyRequestStoreOpen &event) {
        if (IsBoardResolving()) {
            Services::GetLogger<DesperateBuyStoreBehavior>().Warn(
                "DesperateBuyStoreBehavior OnRequestStoreOpen Tried to open the store while the board is resolving! "
                "EntryPoint {0}",
                event.EntryPoint);
            return;
        }
        request = event;
        PrepareStoreContext(*storeContext, request);
        PrepareOffer();
        StoreFlowAnimator().SetTrigger(GameControllerState::STORE);
    }
    void PrepareOffer() {
        // An existing offer is kept for later requests. Its callbacks read the request only when
        // they run, so they answer the latest one, while Context and ForcedPopup remain those of
        // the request that created it.
        if (const ServiceRef<IOutOfCoinsService> offers; offers && !outOfCoinsPopupConfig)
            outOfCoinsPopupConfig = offers->TryCreateOffer(
                {.Context = std::string(OfferConstants::Locations::DESPERATE_BUY),
                 .StoreContext = storeContext,
                 .PurchaseAndRewardsSuccess = Delegate(this, &DesperateBuyStoreBehavior::OnPurchased),
                 .PopupExit = Delegate(this, &DesperateBuyStoreBehavior::OnClosed),
                 .ForcedPopup = request.ForcedPopup,
                 .WillAnimate = true});
    }
    // Runs when a level has loaded or the moves have been bought. Without the offer, the next
    // request asks the service for a new one.
    void Clear() {
        request.Reset();
        storeContext->Reset();
        outOfCoinsPopupConfig = nullptr;
    }

    void OnStateEntered(Animator &, const AnimatorStateInfo &) override {
        // Tries the offer first and falls through if there is none, if offers are disabled or if
        // the popup can't be shown. The service is used only after the config check, since a
        // config exists only if the service made it.
        if (outOfCoinsPopupConfig && ServiceRef<IOutOfCoinsService>()->IsEnabled() &&
            Services::Popup()->DisplayImmediate(outOfCoinsPopupConfig))
            return;
        if (storeScriptablePopupSequencer)
            storeScriptablePopupSequencer->Execute(Delegate(this, &DesperateBuyStoreBehavior::OnClosed), storeContext);
        else
            OnClosed();
    }
    // Both pass copies of the callbacks, since a callback may buy the moves, which clears the request.
    void OnPurchased() const { AnswerAndCall({request.PurchaseAndRewardsSuccess}); }
    void OnClosed() const { AnswerAndCall(request.CompleteActions); }
    // Takes the list by value, so the loop keeps running over its own actions even if one of them
    // empties the request. An empty list still sets the trigger.
    static void AnswerAndCall(std::vector<Action> actions) {
        StoreFlowAnimator().SetTrigger(GameControllerState::DESPERATE_BUY_STORE_COMPLETE);
        for (const Action &action : actions)
            action();
    }

    // May be null.
    Ref<ScriptablePopupSequencer> storeScriptablePopupSequencer;

    DesperateBuyRequestStoreOpen request;
    // Shared with the offer and the popup sequence. Clear resets the contents but keeps the
    // object.
    const std::shared_ptr<StoreContext> storeContext = std::make_shared<StoreContext>();
    // The offer of coins. It stays the same until moves are bought or a level is loaded.
    std::shared_ptr<Norvex::PopupConfig> outOfCoinsPopupConfig;
};
DESCRIBED_TYPE(DesperateBuyStoreBehavior, "Tarrowby.DesperateBuyStoreBehavior")

}

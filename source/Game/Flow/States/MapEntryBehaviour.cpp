#include "Game/Campaigns/ICRMSequence.h"
#include "Game/DeepLinks/IDeepLinkManager.h"
#include "Game/Events/GameControllerEvents.h"
#include "Game/Events/PopupEvents.h"
#include "Game/Events/TutorialEvents.h"
#include "Game/Flow/Greeting.h"
#include "Game/Flow/IGameController.h"
#include "Game/Flow/States/PopupSequenceBehaviours.h"
#include "Game/Map/IMapPages.h"
#include "Game/Player/Stats.h"
#include "Game/Player/User.h"
#include "Game/UI/Sequences/ScriptableTriggerSequencer.h"
#include "Game/UI/Sequences/UnaskedPopups.h"
#include "Game/UI/Validators/ValidatorBases.h"

#include "Engine/LiveEvents/Quests/QuestStateController.h"
#include "Engine/Services/BusHandlers.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"
#include "WendalPlayerProfileSdk/IWendalPlayerProfile.h"
#include "WendalPlayerProfileSdk/PlayerProfileDirtyWatcher.h"

namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;

// What greets the player on the map: a link that is followed, the triggers, the campaigns, the popups. Whatever is left
// of it is dropped when the state is. What comes too late for that is looked for at rest (Greeting), and its popups
// open in this state again.
class MapEntryBehaviour final : public BasePopupSequenceBehaviour {
public:
    MapEntryBehaviour() { context->SetObject(MapEntryState::FIRST_RUN); }

    static void Describe(TypeDescription<MapEntryBehaviour> type) {
        type.Base<BasePopupSequenceBehaviour>()
            .Fields<&MapEntryBehaviour::triggerSequencer, &MapEntryBehaviour::crmSequencer,
                    &MapEntryBehaviour::sideContentPopupSequencer>();
    }

private:
    using Step = void (MapEntryBehaviour::*)();

    SequenceContext Context() const override { return context; }
    ScriptablePopupSequencer *PopupSequencer() const override {
        return IsOnMainline() ? BasePopupSequenceBehaviour::PopupSequencer() : sideContentPopupSequencer.Get();
    }

    void Initialize() override {
        if (const ServiceRef<Greeting> greeting; greeting && !std::exchange(isListening, true))
            greeting->OnPlayerFree.Add(Delegate(this, &MapEntryBehaviour::GoOnAtRest));
        if (!IsOnMainline())
            return;
        ServiceRef<User>()->GetComponent<Stats>()->Purchase().SnapshotPayerType();
        if (const ServiceRef<Norvex::QuestStateController> quests; quests)
            quests->Check();
        if (ServiceRef<Kelvane::WendalPlayerProfileSdk::IWendalPlayerProfile>())
            Kelvane::WendalPlayerProfileSdk::PlayerProfileDirtyWatcher::CheckIfDirtyAndUpdateIfNeeded();
    }
    void ExecuteSequence() override {
        const ServiceRef<Greeting> greeting;
        // The last one may still wait for an answer.
        handlers.Remove();
        isAtRest = false;
        if (greeting && greeting->TakeReentry())
            return std::exchange(isAnyDue, false) ? Begin(true, &MapEntryBehaviour::RunMapPopups) : OnComplete();
        isFirst = MapEntryState::IsFirstRun(context.get());
        if (greeting && !greeting->HasAnswers())
            return OnComplete();
        Begin(false, &MapEntryBehaviour::FollowLink);
    }
    void GoOnAtRest() {
        isAtRest = true;
        ServiceRef<UnaskedPopups>()->areComing = true;
        handlers.Add<WaitForInput>(this, &MapEntryBehaviour::OnRestLeft);
        Begin(true, &MapEntryBehaviour::FollowLink);
    }
    void OnRestLeft(WaitForInput &event) {
        if (event.ExitState)
            Services::Event()->Dispatch<TerminateCurrentPopupSequence>();
    }
    void Begin(bool isSameGreeting, Step first) {
        goesOn = isSameGreeting;
        if (goesOn && isFirst)
            context->SetObject(MapEntryState::FIRST_RUN);
        isSkipped = false;
        handlers.Add<TerminateCurrentPopupSequence>(this, &MapEntryBehaviour::OnSkipped);
        handlers.Add<Norvex::PopupClosedEvent>(this, &MapEntryBehaviour::OnPopupEnded);
        handlers.Add<Norvex::PopupSkippedEvent>(this, &MapEntryBehaviour::OnPopupEnded);
        GoOnWith(first);
    }
    void FollowLink() {
        if (const ServiceRef<IDeepLinkManager> links; links)
            links->CheckDeepLink(AsSoonAsQuiet(&MapEntryBehaviour::RunTriggers));
        else
            RunTriggers();
    }
    void RunTriggers() {
        if (!IsOnMainline())
            BasePopupSequenceBehaviour::ExecuteSequence();
        else if (triggerSequencer)
            triggerSequencer->Execute(AsSoonAsQuiet(&MapEntryBehaviour::RunCampaigns), context);
        else
            RunCampaigns();
    }
    void RunCampaigns() {
        auto *campaigns = dynamic_cast<ICRMSequence *>(crmSequencer.Get());
        const ServiceRef<Greeting> greeting;
        const bool areLate = greeting && greeting->TakeCampaigns();
        const bool haveAnswered = goesOn && wereCampaignsReady && !areLate;
        wereCampaignsReady = Greeting::AreCampaignsReady().value_or(false);
        if (campaigns && !haveAnswered && UnaskedPopups::Left() > 0)
            campaigns->Execute(AsSoonAsQuiet(&MapEntryBehaviour::RunMapPopups), context);
        else
            RunMapPopups();
    }
    void RunMapPopups() {
        const auto *campaigns = dynamic_cast<const ICRMSequence *>(crmSequencer.Get());
        const bool isOfferCounted = goesOn && hasOffer;
        hasOffer = campaigns && campaigns->HasMadeOffer();
        const int32_t shownBefore =
            (goesOn && PopupSequencer() ? PopupSequencer()->Shown() : 0) + (hasOffer && !isOfferCounted ? 1 : 0);
        if (isAtRest)
            LookForPopups(shownBefore);
        else
            RunPopups(Delegate(this, &MapEntryBehaviour::OnComplete), shownBefore);
    }
    void LookForPopups(int32_t shownBefore) {
        isAnyDue = PopupSequencer() && PopupSequencer()->Find(context, shownBefore);
        OnComplete();
        if (isAnyDue)
            ServiceRef<Greeting>()->EnterMapAgain();
        else
            Services::Event()->Dispatch<CheckMapTutorials>();
    }
    void OnComplete() override {
        handlers.Remove();
        if (isAtRest)
            ServiceRef<UnaskedPopups>()->areComing = false;
        if (IsInMapEntry())
            BasePopupSequenceBehaviour::OnComplete();
        context->SetObject({});
    }

    Action AsSoonAsQuiet(Step step) {
        return {this, [this, step] { GoOnWith(step); }};
    }
    // Nothing opens behind a popup, be it one from before the arrival.
    void GoOnWith(Step step) {
        nextStep = step;
        OnPopupEnded();
    }
    void OnPopupEnded() {
        if (!nextStep || Services::Popup()->Showing())
            return;
        const Step step = std::exchange(nextStep, nullptr);
        if ((IsInMapEntry() || isAtRest) && !isSkipped && !IMapPages::IsOnOtherPage())
            (this->*step)();
        else
            OnComplete();
    }
    void OnSkipped() { isSkipped = true; }

    static bool IsInMapEntry() { return ServiceRef<IGameController>()->IsInState(GameControllerState::MAP_ENTRY); }

    Ref<ScriptableTriggerSequencer> triggerSequencer;
    // A ScriptableCRMSequence.
    Ref<DataAsset> crmSequencer;
    Ref<ScriptablePopupSequencer> sideContentPopupSequencer;

    // It waits until nothing is open.
    Step nextStep = nullptr;
    // The player has chosen something else. The state is left later in the frame.
    bool isSkipped = false;
    // It looks for what has come too late.
    bool isAtRest = false;
    bool isAnyDue = false;
    // It goes on with the last one, for what that has left of its limit.
    bool goesOn = false;
    // Of the greeting that goes on.
    bool isFirst = false, hasOffer = false, wereCampaignsReady = false;
    bool isListening = false;
    Norvex::BusHandlers handlers;

    // Its object marks the first entry after the launch.
    const std::shared_ptr<Norvex::GenericContext> context = std::make_shared<Norvex::GenericContext>();
};
DESCRIBED_TYPE(MapEntryBehaviour, "Tarrowby.MapEntryBehaviour")

}

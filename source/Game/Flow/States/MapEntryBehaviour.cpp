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

// Greets the player who arrives on the map: follows the link that opened the app, then runs the configured triggers,
// campaigns and popups. Does so again when something new becomes due while he is there.
class MapEntryBehaviour final : public BasePopupSequenceBehaviour, public IGreetingState {
public:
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
        if (!IsOnMainline())
            return;
        ServiceRef<User>()->GetComponent<Stats>()->Purchase().SnapshotPayerType();
        if (const ServiceRef<Norvex::QuestStateController> quests; quests)
            quests->Check();
        if (ServiceRef<Kelvane::WendalPlayerProfileSdk::IWendalPlayerProfile>())
            Kelvane::WendalPlayerProfileSdk::PlayerProfileDirtyWatcher::CheckIfDirtyAndUpdateIfNeeded();
    }
    void ExecuteSequence() override {
        // The greeting is already running: the flow has only entered this state for one of its popups.
        if (isUnderWay && greeting->IsEntering())
            return CountPopups();
        isSkipped = false;
        if (greeting->HasAnswers())
            Begin();
        else
            OnComplete();
    }
    Routine GoOn() override {
        Begin();
        co_await WaitWhile([this] { return isUnderWay; });
    }
    bool WouldShowOneThat(bool SequencedPopup::*does) const {
        return PopupSequencer() && PopupSequencer()->WouldShowOneThat(does);
    }
    bool WouldExplainPoints() const override { return WouldShowOneThat(&SequencedPopup::explainsPoints); }
    void Begin() {
        if (std::exchange(greetingNumber, greeting->Number()) != greeting->Number()) {
            shown = 0;
            areCampaignsAsked = hasOffer = false;
            shownOnce = std::make_shared<std::vector<std::string>>();
            context->SetObject(greeting->IsFirst() ? Value(MapEntryState::FIRST_RUN) : Value());
        }
        isUnderWay = true;
        isSkipped = false;
        handlers.Remove();
        handlers.Add<TerminateCurrentPopupSequence>(this, &MapEntryBehaviour::OnSkipped);
        handlers.Add<Norvex::PopupClosedEvent>(this, &MapEntryBehaviour::OnPopupEnded);
        handlers.Add<Norvex::PopupSkippedEvent>(this, &MapEntryBehaviour::OnPopupEnded);
        GoOnWith(&MapEntryBehaviour::FollowLink);
    }
    void FollowLink() {
        const ServiceRef<IDeepLinkManager> links;
        if (!links)
            return RunTriggers();
        isFollowingLink = true;
        CountPopups();
        links->CheckDeepLink({this, [this] {
                                  isFollowingLink = false;
                                  if (IsInMapEntry())
                                      CountPopups();
                                  GoOnWith(&MapEntryBehaviour::RunTriggers);
                              }});
    }
    // Popups that a link opens were asked for by the player, so they don't count as popups that come by themselves.
    void CountPopups() const { ServiceRef<UnaskedPopups>()->areComing = !isFollowingLink; }
    void RunTriggers() {
        if (!IsOnMainline())
            RunPopups(Delegate(this, &MapEntryBehaviour::OnComplete));
        else if (triggerSequencer)
            triggerSequencer->Execute(AsSoonAsQuiet(&MapEntryBehaviour::RunCampaigns), context);
        else
            RunCampaigns();
    }
    ICRMSequence *Campaigns() const { return dynamic_cast<ICRMSequence *>(crmSequencer.Get()); }
    void RunCampaigns() {
        const bool mayAsk = Campaigns() && greeting->TakeCampaigns() && Greeting::MayOffer();
        areCampaignsLast = mayAsk && WouldShowOneThat(&SequencedPopup::precedesLetters);
        if (mayAsk && !areCampaignsLast)
            AskCampaigns();
        else
            RunMapPopups();
    }
    void AskCampaigns() {
        areCampaignsAsked = true;
        Campaigns()->Execute(AsSoonAsQuiet(&MapEntryBehaviour::RunMapPopups), context);
    }
    void RunMapPopups() {
        if (areCampaignsAsked && Campaigns()->HasMadeOffer() && !std::exchange(hasOffer, true))
            ++shown;
        news = greeting->News();
        RunPopups(Delegate(this, &MapEntryBehaviour::OnMapPopupsComplete), shown, shownOnce);
    }
    void OnMapPopupsComplete() {
        shown = PopupSequencer() ? PopupSequencer()->Shown() : 0;
        if (std::exchange(areCampaignsLast, false) && Greeting::MayOffer())
            GoOnWith(&MapEntryBehaviour::AskCampaigns);
        else
            OnComplete();
    }
    void OnComplete() override {
        handlers.Remove();
        isUnderWay = false;
        // The base class sets a trigger that makes the flow leave this state. If it were set during another state, it
        // would wait, and act later.
        if (IsInMapEntry())
            BasePopupSequenceBehaviour::OnComplete();
        // What was left out follows as soon as the player is free.
        if (greeting->EndHaste() || isSkipped)
            Greeting::GoOn();
    }

    Action AsSoonAsQuiet(Step step) {
        return {this, [this, step] { GoOnWith(step); }};
    }
    // Runs the step as soon as no popup is open, not even one from before the arrival.
    void GoOnWith(Step step) {
        nextStep = step;
        OnPopupEnded();
    }
    void OnPopupEnded() {
        if (PopupSequencer() && std::exchange(news, greeting->News()) != greeting->News())
            PopupSequencer()->AskAllAgain();
        if (!nextStep || Services::Popup()->Showing())
            return;
        const Step step = std::exchange(nextStep, nullptr);
        isSkipped |= IMapPages::IsOnOtherPage() || !(IsInMapEntry() || IsAtRest());
        if (isSkipped)
            OnComplete();
        else
            Greeting::Open(GameControllerState::MAP_ENTRY, {this, [this, step] { (this->*step)(); }});
    }
    void OnSkipped() {
        isSkipped = true;
        ServiceRef<UnaskedPopups>()->Interrupt();
    }

    static bool IsInMapEntry() { return ServiceRef<IGameController>()->IsInState(GameControllerState::MAP_ENTRY); }

    static bool IsAtRest() {
        return ServiceRef<IGameController>()->IsInState(GameControllerState::WAIT_FOR_INPUT_STATE);
    }

    Ref<ScriptableTriggerSequencer> triggerSequencer;
    // A ScriptableCRMSequence.
    Ref<DataAsset> crmSequencer;
    Ref<ScriptablePopupSequencer> sideContentPopupSequencer;

    ServiceRef<Greeting> greeting;
    int32_t greetingNumber = 0;
    // How many popups this greeting has shown, including a campaign's offer.
    int32_t shown = 0;
    // Whether the campaigns were asked for an offer since the player's last arrival on the map. If not, their
    // HasMadeOffer() still tells of an earlier arrival.
    bool areCampaignsAsked = false;
    // Whether the campaigns are only asked after the map's popups, since one of these precedes letters.
    bool areCampaignsLast = false;
    bool hasOffer = false;
    std::shared_ptr<std::vector<std::string>> shownOnce;
    // The value of Greeting::News() when the popups were last checked. Once that has grown, they are checked again.
    int32_t news = 0;

    bool isUnderWay = false;
    bool isFollowingLink = false;
    // What to do as soon as no popup is open.
    Step nextStep = nullptr;
    // Whether the player has turned to something else. That ends the greeting, even if the flow hasn't left this state
    // yet.
    bool isSkipped = false;
    Norvex::BusHandlers handlers;

    // Tells the sequences whether this is the first greeting since the player started the game or came back to it.
    const std::shared_ptr<Norvex::GenericContext> context = std::make_shared<Norvex::GenericContext>();
};
DESCRIBED_TYPE(MapEntryBehaviour, "Tarrowby.MapEntryBehaviour")

}

#include "Game/Campaigns/ICRMSequence.h"
#include "Game/DeepLinks/IDeepLinkManager.h"
#include "Game/Events/PopupEvents.h"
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
// of it is dropped when the state is.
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
        if (!IsOnMainline())
            return;
        ServiceRef<User>()->GetComponent<Stats>()->Purchase().SnapshotPayerType();
        if (const ServiceRef<Norvex::QuestStateController> quests; quests)
            quests->Check();
        if (ServiceRef<Kelvane::WendalPlayerProfileSdk::IWendalPlayerProfile>())
            Kelvane::WendalPlayerProfileSdk::PlayerProfileDirtyWatcher::CheckIfDirtyAndUpdateIfNeeded();
    }
    void ExecuteSequence() override {
        isSkipped = false;
        handlers.Add<TerminateCurrentPopupSequence>(this, &MapEntryBehaviour::OnSkipped);
        handlers.Add<Norvex::PopupClosedEvent>(this, &MapEntryBehaviour::OnPopupEnded);
        handlers.Add<Norvex::PopupSkippedEvent>(this, &MapEntryBehaviour::OnPopupEnded);
        GoOnWith(&MapEntryBehaviour::FollowLink);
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
        if (campaigns && UnaskedPopups::Left() > 0)
            campaigns->Execute(AsSoonAsQuiet(&MapEntryBehaviour::RunMapPopups), context);
        else
            RunMapPopups();
    }
    void RunMapPopups() {
        const auto *campaigns = dynamic_cast<const ICRMSequence *>(crmSequencer.Get());
        RunPopups(Delegate(this, &MapEntryBehaviour::OnComplete), campaigns && campaigns->HasMadeOffer() ? 1 : 0);
    }
    void OnComplete() override {
        handlers.Remove();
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
        if (IsInMapEntry() && !isSkipped && !IMapPages::IsOnOtherPage())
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
    Norvex::BusHandlers handlers;

    // Its object marks the first entry after the launch.
    const std::shared_ptr<Norvex::GenericContext> context = std::make_shared<Norvex::GenericContext>();
};
DESCRIBED_TYPE(MapEntryBehaviour, "Tarrowby.MapEntryBehaviour")

}

#include "Game/Campaigns/ICRMSequence.h"
#include "Game/DeepLinks/IDeepLinkManager.h"
#include "Game/Flow/IGameController.h"
#include "Game/Flow/States/PopupSequenceBehaviours.h"
#include "Game/Player/Stats.h"
#include "Game/Player/User.h"
#include "Game/UI/Sequences/ScriptableTriggerSequencer.h"
#include "Game/UI/Validators/ValidatorBases.h"

#include "Engine/LiveEvents/Quests/QuestStateController.h"
#include "Foundation/Describe.h"
#include "WendalPlayerProfileSdk/IWendalPlayerProfile.h"
#include "WendalPlayerProfileSdk/PlayerProfileDirtyWatcher.h"

namespace Tarrowby {

using Norvex::ServiceRef;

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
        if (!IsInMapEntry())
            return OnComplete();
        if (const ServiceRef<IDeepLinkManager> links; links)
            links->CheckDeepLink(Delegate(this, &MapEntryBehaviour::RunTriggers));
        else
            RunTriggers();
    }
    void RunTriggers() {
        if (!IsOnMainline())
            BasePopupSequenceBehaviour::ExecuteSequence();
        else if (triggerSequencer)
            triggerSequencer->Execute(Delegate(this, &MapEntryBehaviour::RunCampaigns), context);
        else
            RunCampaigns();
    }
    void RunCampaigns() {
        auto *campaigns = dynamic_cast<ICRMSequence *>(crmSequencer.Get());
        if (campaigns && IsInMapEntry())
            campaigns->Execute(Delegate(this, &MapEntryBehaviour::RunMapPopups), context);
        else
            RunMapPopups();
    }
    void RunMapPopups() {
        if (IsInMapEntry())
            BasePopupSequenceBehaviour::ExecuteSequence();
        else
            OnComplete();
    }
    void OnComplete() override {
        if (IsInMapEntry())
            BasePopupSequenceBehaviour::OnComplete();
        context->SetObject({});
    }

    static bool IsInMapEntry() { return ServiceRef<IGameController>()->IsInState(GameControllerState::MAP_ENTRY); }

    Ref<ScriptableTriggerSequencer> triggerSequencer;
    // A ScriptableCRMSequence.
    Ref<DataAsset> crmSequencer;
    Ref<ScriptablePopupSequencer> sideContentPopupSequencer;

    // Its object marks the first entry after the launch.
    const std::shared_ptr<Norvex::GenericContext> context = std::make_shared<Norvex::GenericContext>();
};
DESCRIBED_TYPE(MapEntryBehaviour, "Tarrowby.MapEntryBehaviour")

}

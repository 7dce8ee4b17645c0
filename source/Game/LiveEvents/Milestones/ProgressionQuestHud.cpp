/*
 * Shows a reward that waits beyond the current island and links it to the event's popup. LoadWorld
 * and MapProgressionRefresh both lead to Rebind, which chooses the quest afresh and starts loading
 * its picture. Bind leaves its choice in model and clickable, and OnClick works from these.
 */
#include "Game/EventKit/Popups/EventPopupConfig.h"
#include "Game/Events/MapEvents.h"
#include "Game/LiveEvents/Milestones/AbstractProgressionQuest.h"
#include "Game/Map/IOffIslandIndicator.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/EventService.h"
#include "Engine/UI/Binding/ComponentBinder.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Image.h"

namespace Tarrowby {

using namespace Norvex;

// Shows the next milestone's reward while that milestone lies on the next island. A tap opens the event's popup.
class ProgressionQuestHud final : public AbstractBindableComponent {
    using Self = ProgressionQuestHud;

public:
    void Bind() override {
        // Hidden first, so that the picture from the previous binding does not stay on screen
        // while the new one loads or when no quest is found.
        box->SetEnabled(false);
        model = FindModel();
        clickable = bool(model);
        Host()->SetActive(clickable);
        if (!clickable)
            return;
        shine->Host()->SetActive(model->NextMapShine());
        // The box is enabled only when a sprite has come back. If the load yields none, the box
        // stays hidden, but the host stays active and a tap still opens the popup.
        Services::Asset()
            ->Load<Sprite>(model->MapSprite(model->OffMapTier()))
            ->WithValue({this, [this](const Ref<Sprite> &sprite) {
                             box->SetSprite(sprite.Get());
                             box->SetEnabled(bool(sprite));
                         }});
    }
    void Unbind() override {}

    void OnClick() {
        // clickable only records what the last Bind found, so model is tested as well before it is
        // used. Taps are also dropped while input is blocked.
        if (!clickable || !model || Services::Blockade()->IsBlocked(BlockadeType::Input))
            return;
        const auto *popup = model->GetComponent<ScriptableEventPopupConfig<>>();
        const std::shared_ptr<EventPopupConfig> config = popup ? popup->InstanceFor(model->Id()) : nullptr;
        if (!config)
            return;
        // Only configs that implement IOffIslandIndicator are told the tier; others are shown as
        // they are. The tier is read at the time of the tap and must be set before the popup is
        // displayed.
        if (auto *indicator = dynamic_cast<IOffIslandIndicator *>(config.get())) {
            indicator->SetIndex(model->OffMapTier());
            indicator->SetIsNextIsland(true);
        }
        Services::Popup()->DisplayImmediate(config);
    }

    static void Describe(TypeDescription<Self> type) {
        type.Base<AbstractBindableComponent>().Fields<&Self::box, &Self::shine>().Methods<&Self::OnClick>();
    }

protected:
    void OnCreated() override {
        AbstractBindableComponent::OnCreated();
        // Registered once on creation rather than in Bind, which runs again on each of these
        // events and would add the handlers anew.
        Services::Event()->AddEventHandler<LoadWorld>(this, &Self::OnLoadWorld);
        Services::Event()->AddEventHandler<MapProgressionRefresh>(this, &Self::Rebind);
    }

private:
    // Updates the picture, which depends on the island.
    void OnLoadWorld(LoadWorld &event) {
        // Must be stored before Rebind, because FindModel passes it to CanShowForIsland.
        current = event.Id;
        Rebind();
    }
    void Rebind() {
        Unbind();
        Bind();
    }
    AbstractProgressionQuest *FindModel() const {
        // The first active quest that fits the island wins. Without the service or a fitting quest
        // the result is null, and Bind then deactivates the host.
        if (questModelManager)
            for (auto *quest : questModelManager->GetByType<AbstractProgressionQuest>())
                if (quest->IsActive() && quest->CanShowForIsland(current))
                    return quest;
        return nullptr;
    }

    Ref<Image> box;
    Ref<Image> shine;

    ServiceRef<IQuestModelManager> questModelManager;
    Ref<AbstractProgressionQuest> model;
    int32_t current = 0;
    bool clickable = false;
};
DESCRIBED_TYPE(ProgressionQuestHud, "Tarrowby.ProgressionQuestHud")

}

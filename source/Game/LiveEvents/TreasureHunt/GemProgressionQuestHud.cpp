/*
 * Decides whether the map shows a chest for the next island, loads its picture, and opens a
 * tooltip with its rewards on a tap. Bind makes the decision and leaves the model and the
 * clickable flag for OnClick. Three events run Bind again: a loaded world, a change of map
 * progress and an update of the event models. The rewards come through RewardPreview, which
 * answers only when all of their icons are there.
 */
#include "Game/EventKit/Gem/TBGemModelManager.h"
#include "Game/Events/MapEvents.h"
#include "Game/LiveEvents/TreasureHunt/RewardPreview.h"
#include "Game/LiveEvents/TreasureHunt/TreasureHuntGEMModel.h"
#include "Game/Map/IslandCanvasView.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/LiveEvents/GemEvents.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/UI/Binding/ComponentBinder.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Image.h"

namespace Tarrowby {

using namespace Norvex;

// Shows the chest that waits on the next island. A tap tells what is in it.
class GemProgressionQuestHud final : public AbstractBindableComponent {
public:
    void Bind() override {
        // Hidden until the new sprite arrives, so that a repeated binding doesn't go on showing
        // the previous chest.
        box->SetEnabled(false);
        treasureHuntModel = FindActiveHunt();
        // Both tests are needed: with island 4 loaded, the chest appears only if the hunt has
        // nothing to show for 4 but does for 5.
        clickable = treasureHuntModel && !treasureHuntModel->CanShowForIsland(currentIsland, false) &&
                    treasureHuntModel->CanShowForIsland(currentIsland + 1, false);
        // Switching the object off isn't final, since a later event runs Bind again and can switch
        // it back on.
        Host()->SetActive(clickable);
        if (!clickable)
            return;
        if (treasureHuntModel->NextMapShine())
            shine->Host()->SetActive(true);
        Services::Asset()
            ->Load<Sprite>(treasureHuntModel->GetCurrentTierMapSprite())
            ->WithValue({this, [this](const Ref<Sprite> &sprite) {
                             box->SetSprite(sprite.Get());
                             // A null sprite leaves the image disabled, so no blank box is drawn.
                             box->SetEnabled(bool(sprite));
                         }});
    }
    void Unbind() override {}
    void ResetBinding() {
        Unbind();
        Bind();
    }

    void OnClick() {
        if (!clickable || !treasureHuntModel || Services::Blockade()->IsBlocked(BlockadeType::Input))
            return;
        // An empty map is only logged, and the code goes on. Load then has no icon to wait for and
        // never calls back, so no tooltip opens.
        const Kelvane::GemSdk::ItemMap rewards = treasureHuntModel->CurrentRewards();
        if (rewards.empty())
            Services::GetLogger<GemProgressionQuestHud>().Error(
                {"Treasure hunt model has no current rewards; no preview to display",
                 CallSite("OnClick", std::source_location::current())});
        preview.Load(rewards, {this, [this](const RewardPreview::Views &views) {
                                   const Vector3 position = GetTransform()->LocalPosition();
                                   // Icons load asynchronously, and the canvas may be gone by the
                                   // time they are ready.
                                   if (IslandCanvasView *canvas = IslandCanvasView::Instance())
                                       canvas->ShowRewardToolTipAtIslandCanvasPosition(position.x, position.y, views);
                               }});
    }
    SpriteFuture GetItemRewardIcon(const std::string &itemId) const { return preview.GetItemRewardIcon(itemId); }

    static void Describe(TypeDescription<GemProgressionQuestHud> type) {
        using Self = GemProgressionQuestHud;
        type.Base<AbstractBindableComponent>().Fields<&Self::box, &Self::shine>().Methods<&Self::OnClick>();
    }

protected:
    void OnCreated() override {
        AbstractBindableComponent::OnCreated();
        EventService &events = *Services::Event();
        // Registered here and not in Bind, which runs many times and would add the handlers again
        // each time.
        events.AddEventHandler<LoadWorld>(this, &GemProgressionQuestHud::OnLoadWorld);
        events.AddEventHandler<MapProgressionRefresh>(this, &GemProgressionQuestHud::ResetBinding);
        events.AddEventHandler<GemModelsUpdatedEvent>(this, &GemProgressionQuestHud::ResetBinding);
    }

private:
    // Updates the chest, which depends on the island.
    void OnLoadWorld(LoadWorld &event) {
        // Must be stored before the binding is reset, because Bind compares the hunt against this
        // island.
        currentIsland = event.Id;
        ResetBinding();
    }
    // Returns the first active hunt in the manager's order, or null if there is no manager or no
    // hunt is active.
    TreasureHuntGEMModel *FindActiveHunt() const {
        if (!gemModelManager)
            return nullptr;
        for (TreasureHuntGEMModel *hunt : gemModelManager->GetAllModelsByType<TreasureHuntGEMModel>())
            if (hunt->IsActive())
                return hunt;
        return nullptr;
    }

    Ref<Image> box;
    Ref<Image> shine;

    Ref<TreasureHuntGEMModel> treasureHuntModel;
    ServiceRef<TBGemModelManager> gemModelManager;
    RewardPreview preview;
    // Stays 0 until the first LoadWorld event, so a binding before that tests islands 0 and 1.
    int32_t currentIsland = 0;
    bool clickable = false;
};
DESCRIBED_TYPE(GemProgressionQuestHud, "Tarrowby.GemProgressionQuestHud")

}

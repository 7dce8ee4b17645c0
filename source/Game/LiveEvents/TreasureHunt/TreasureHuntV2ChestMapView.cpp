/*
 * Puts the picture of the chest hunted at the moment on the map's button: the base class sets the
 * button up first, and the shared assets then pick the sprite for the hunt's model.
 */
#include "Game/LiveEvents/TreasureHunt/ITreasureHuntModels.h"
#include "Game/LiveEvents/TreasureHunt/TreasureHuntV2SharedAssets.h"
#include "Game/Map/Pan/PanTargetMapView.h"

#include "Foundation/Describe.h"
#include "Hostside/Drawing/SpriteRenderer.h"

namespace Tarrowby {

// The chest that is hunted, on the button of the level that opens it.
class TreasureHuntV2ChestMapView final : public BasicPanTargetMapView {
public:
    using BasicPanTargetMapView::Initialize;
    void Initialize(int32_t levelNumber, Norvex::IComponentHolder &model) override {
        BasicPanTargetMapView::Initialize(levelNumber, model);
        // The cast yields null for another kind of event, and for no model at all; the chest then
        // keeps the sprite it already has.
        if (const auto *hunt = dynamic_cast<const ITreasureHuntV2GemModel *>(eventModel.Get()))
            chest->SetSprite(treasureHuntV2SharedAssets->CurrentChestSprite(*hunt));
    }

    static void Describe(TypeDescription<TreasureHuntV2ChestMapView> type) {
        type.Base<BasicPanTargetMapView>()
            .Fields<&TreasureHuntV2ChestMapView::treasureHuntV2SharedAssets, &TreasureHuntV2ChestMapView::chest>();
    }

private:
    Ref<TreasureHuntV2SharedAssets> treasureHuntV2SharedAssets;
    Ref<SpriteRenderer> chest;
};

DESCRIBED_TYPE(TreasureHuntV2ChestMapView, "Tarrowby.TreasureHuntV2ChestMapView")

}

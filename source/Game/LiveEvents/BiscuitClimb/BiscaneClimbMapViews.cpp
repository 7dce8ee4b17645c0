/*
 * Draws the climb's emblem in two places, a target on the map and the tooltip that points to a
 * goal on this or another island. Both let their base class set itself up first and then hand
 * their two sprites to ShowClimbEmblem, which sets one at once and, for the tiers, may replace it
 * when the theme data has loaded. The map target takes its climb from its own event model, while
 * the tooltip looks up the first active quest.
 */
#include "Game/EventKit/EventValidators.h"
#include "Game/LiveEvents/BiscuitClimb/IBiscaneClimbModels.h"
#include "Game/Map/Pan/PanTargetMapView.h"
#include "Game/Themes/EventThemeData.h"
#include "Game/Themes/IThemeService.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Drawing/SpriteRenderer.h"

// Shows the climb's emblem at its goal on the map. The climb through the tiers and the champions' climb have one each;
// a theme may replace the first.
namespace Tarrowby {

// Works for both kinds of picture used here, as it needs only SetSprite. The callback keeps its
// own copy of the reference and checks it again, since the theme may arrive later; without theme
// data the default sprite stays.
template <typename Picture>
static void ShowClimbEmblem(const Ref<Picture> &picture, bool isChampion, Sprite *champion, Sprite *tiers) {
    if (!picture)
        return;
    picture->SetSprite(isChampion ? champion : tiers);
    if (isChampion)
        return;
    Norvex::ServiceRef<IThemeService>()->LoadThemeDataContainer<BiscaneClimbThemeData>(
        [picture](BiscaneClimbThemeData *theme) {
            if (theme && picture)
                picture->SetSprite(theme->seasonalBiscaneSprite.Get());
        });
}

static bool IsChampionClimb(const IBiscaneClimbSubQuestModel *tier) {
    return tier && tier->SubQuestModelType() == BiscaneClimbSubQuestType::Champion;
}

class BiscaneClimbPanTargetMapView final : public BasicPanTargetMapView {
public:
    using BasicPanTargetMapView::Initialize;
    // The sprite is set after the base has finished, so that the base's setup can't overwrite it.
    // If the event model isn't a part of the climb, the picture is left alone.
    void Initialize(int32_t levelNumber, Norvex::IComponentHolder &model) override {
        BasicPanTargetMapView::Initialize(levelNumber, model);
        if (Tier())
            ShowClimbEmblem(chest, IsChampionClimb(Tier()), championBiscaneSprite.Get(), tiersBiscaneSprite.Get());
    }
    // Records the animation as played before it starts, so the record doesn't depend on the
    // animation reaching its end.
    float PlayShowAnimation() override {
        if (Tier())
            Tier()->SetPlayedMapPanAnimation();
        return BasicPanTargetMapView::PlayShowAnimation();
    }

    static void Describe(TypeDescription<BiscaneClimbPanTargetMapView> type) {
        using Self = BiscaneClimbPanTargetMapView;
        type.Base<BasicPanTargetMapView>()
            .Fields<&Self::chest, &Self::tiersBiscaneSprite, &Self::championBiscaneSprite>();
    }

private:
    IBiscaneClimbSubQuestModel *Tier() const { return dynamic_cast<IBiscaneClimbSubQuestModel *>(eventModel.Get()); }

    Ref<SpriteRenderer> chest;
    Ref<Sprite> tiersBiscaneSprite;
    Ref<Sprite> championBiscaneSprite;
};

class BiscaneClimbPanToMapViewNextIslandTooltip final : public PanToMapViewNextIslandTooltip {
public:
    void SetupForThisIsland(int32_t target) override {
        PanToMapViewNextIslandTooltip::SetupForThisIsland(target);
        CustomBiscaneClimbSetup();
    }
    void SetupForFutureIsland(int32_t target, int32_t islandDifference) override {
        PanToMapViewNextIslandTooltip::SetupForFutureIsland(target, islandDifference);
        CustomBiscaneClimbSetup();
    }
    void SetupForRainbowRun(int32_t target) override {
        PanToMapViewNextIslandTooltip::SetupForRainbowRun(target);
        CustomBiscaneClimbSetup();
    }

    static void Describe(TypeDescription<BiscaneClimbPanToMapViewNextIslandTooltip> type) {
        using Self = BiscaneClimbPanToMapViewNextIslandTooltip;
        type.Base<PanToMapViewNextIslandTooltip>()
            .Fields<&Self::mainBiscaneImage, &Self::tiersBiscaneSprite, &Self::championBiscaneSprite>();
    }

private:
    // False without an active climb or a current part, so the tooltip then falls back to the
    // tiers' emblem.
    static bool CurrentBiscaneClimbIsChampion() {
        const auto *climb = FindFirstActiveQuest<IBiscaneClimbQuestModel>();
        return climb && IsChampionClimb(climb->TryGetCurrentSubQuestModel());
    }
    void CustomBiscaneClimbSetup() const {
        ShowClimbEmblem(mainBiscaneImage, CurrentBiscaneClimbIsChampion(), championBiscaneSprite.Get(),
                        tiersBiscaneSprite.Get());
    }

    Ref<Image> mainBiscaneImage;
    Ref<Sprite> tiersBiscaneSprite;
    Ref<Sprite> championBiscaneSprite;
};

DESCRIBED_TYPE(BiscaneClimbPanTargetMapView, "Tarrowby.BiscaneClimbPanTargetMapView")
DESCRIBED_TYPE(BiscaneClimbPanToMapViewNextIslandTooltip, "Tarrowby.BiscaneClimbPanToMapViewNextIslandTooltip")

}

/*
 * Marks an event's target level on the map and words the tooltip for a goal that the map can't pan
 * to. Initialize binds the marker to its event and either hides it, to be revealed by the pan, or
 * starts it idling. A reveal runs from PlayShowAnimation to ShowAnimationComplete, which returns
 * to the idle clip and opens the marker's tooltip.
 */
#include "Game/Map/Pan/PanTargetMapView.h"

#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/Map/Island/IslandDefault.h"
#include "Game/Map/Worlds/IIslandManager.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/ComponentHolder.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using Norvex::Services;

// The cast also gives null for an island of another kind, so callers have to check the result.
IslandDefault *CurrentEpisodeMap() {
    const Norvex::ServiceRef<IIslandManager> islands;
    return islands ? dynamic_cast<IslandDefault *>(islands->CurrentIsland()) : nullptr;
}

bool IsMapPanDisabled() { return Services::Config()->Get<WendalSmallFeatureConfig>()->disableMapPan; }

// --- The marker ---

void PanTargetMapView::Initialize(int32_t levelNumber, Norvex::IComponentHolder &model) {
    auto *target = dynamic_cast<IMapPanAnimationModel *>(&model);
    if (!target) {
        Services::GetLogger<PanTargetMapView>().Error("IComponentHolder that PanTargetMapView initialized with does "
                                                      "not implement Tarrowby.IMapPanAnimationModel");
        return Host()->SetActive(false);
    }
    // Kept before any return that hides the marker: the pan finds its marker by this model,
    // through IsActiveForModel.
    eventModel = target;
    const IslandDefault *island = CurrentEpisodeMap();
    if (!island)
        return Hide();

    if (levelText)
        levelText->SetText(Services::Translation()->Translate(levelTextKey, target->TargetLevelId()));
    if (reachText)
        reachText->SetText(Services::Translation()->Translate(reachTextKey));
    // Hides only if a pan will come to reveal the marker. While the island is being unlocked a
    // tooltip takes the place of the pan, and with pans disabled nothing would reveal it, so in
    // those cases it idles at once.
    if (target->ShouldPlayMapPanAnimation() && !island->IsUnlockingIsland() && !IsMapPanDisabled())
        Hide();
    else
        PlayIdleAnimation();
}

// Plays the clip, and first adds it to the player if it is missing there.
static void PlayClipOn(ClipPlayer &player, const Ref<AnimationClip> &clip) {
    if (!player.State(clip->Name()))
        player.AddClip(clip.Get());
    player.Play(clip->Name());
}

void BasicPanTargetMapView::PlayIdleAnimation() { PlayClipOn(*finishLineAnim, idleAnimation); }

float BasicPanTargetMapView::PlayShowAnimation() {
    PlayClipOn(*finishLineAnim, showAnimation);
    // The tooltip opens only when the first clip has ended, so the lengths add up: clips of 1.5
    // and 0.5 seconds give 2. The pan waits that long before it turns back.
    return showAnimation->Length() + tooltipShowAnimation->Length();
}

void BasicPanTargetMapView::ShowAnimationComplete() {
    PlayIdleAnimation();
    PlayClipOn(*tooltipAnimation, tooltipShowAnimation);
}

void BasicPanTargetMapView::DoHide() {
    finishLineAnim->Stop();
    tooltipAnimation->Stop();
    PlayClipOn(*tooltipAnimation, tooltipHideAnimation);
    for (const Ref<Transform> &part : scaledComponents)
        part->SetLocalScale({0, 0, 0});
    // Raised at once, without waiting for the tooltip's hide clip to end.
    OnHidden().Invoke();
}

// --- The tooltip ---

void PanToMapViewNextIslandTooltip::SetupForThisIsland(int32_t target) {
    Fill(target, Services::Translation()->Translate(thisIslandKey));
}

void PanToMapViewNextIslandTooltip::SetupForFutureIsland(int32_t target, int32_t islandDifference) {
    // A difference of 1 takes the text for the next island; 3 takes the text that counts islands,
    // with 3 filled in.
    Fill(target,
         Services::Translation()->Translate(islandDifference == 1 ? nextIslandKey : nextXIslandsKey, islandDifference));
}

void PanToMapViewNextIslandTooltip::SetupForRainbowRun(int32_t target) {
    Fill(target, Services::Translation()->Translate(rainbowRunKey));
}

void PanToMapViewNextIslandTooltip::Fill(int32_t target, const std::string &where) {
    nextMapTooltipLevelText->SetText(Services::Translation()->Translate(levelXKey, target));
    nextMapTooltipText->SetText(where);
}

// --- Descriptions ---

void PanTargetMapView::Describe(TypeDescription<PanTargetMapView> type) {
    type.Base<View>().Fields<&PanTargetMapView::levelText, &PanTargetMapView::reachText>();
}
void BasicPanTargetMapView::Describe(TypeDescription<BasicPanTargetMapView> type) {
    using Self = BasicPanTargetMapView;
    type.Base<PanTargetMapView>()
        .Fields<&Self::finishLineAnim, &Self::showAnimation, &Self::idleAnimation, &Self::scaledComponents,
                &Self::tooltipAnimation, &Self::tooltipShowAnimation, &Self::tooltipHideAnimation>()
        .Methods<&Self::ShowAnimationComplete>();
}
void PanToMapViewNextIslandTooltip::Describe(TypeDescription<PanToMapViewNextIslandTooltip> type) {
    using Self = PanToMapViewNextIslandTooltip;
    type.Base<SimpleTooltip>().Fields<&Self::nextMapTooltipText, &Self::nextMapTooltipLevelText>();
}

DESCRIBED_TYPE(PanTargetMapView, "Tarrowby.PanTargetMapView")
DESCRIBED_TYPE(BasicPanTargetMapView, "Tarrowby.BasicPanTargetMapView")
DESCRIBED_TYPE(PanToMapViewNextIslandTooltip, "Tarrowby.PanToMapViewNextIslandTooltip")

}

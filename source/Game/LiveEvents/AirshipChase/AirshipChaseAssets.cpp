/*
 * Loads the race's pictures before the event is shown and finds the picture of a single airship.
 * Initialize chooses the day or night reference of each picture and queues it with a callback that
 * stores the loaded sprite in the shared AirshipChaseAssets. PreWarm then starts the batch, so
 * Initialize has to come first. The airship table is independent of this: it hands out weak
 * references and loads nothing itself.
 */
#include "Game/LiveEvents/AirshipChase/AirshipChaseAssets.h"

#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/LiveEvents/AirshipChase/IAirshipChase.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

void AirshipChasePreWarmAssetsStep::Initialize(IEventModel *eventModel) {
    // The cast to a reference throws std::bad_cast if the event is of another kind.
    const auto &race = dynamic_cast<const IAirshipChase &>(*eventModel);
    airshipChaseAssets = eventModel->GetComponent<AirshipChaseAssets>();
    batchAssetLoader = std::make_unique<BatchAssetLoader<Sprite>>();
    if (!airshipChaseAssets)
        return;
    AirshipChaseAssets &assets = *airshipChaseAssets;
    const bool isNight = race.RunType() == AirshipChaseRunType::Night;
    // The badges read this flag to choose their colours, so it is set together with the pictures.
    assets.shouldUseNightColors = isNight;
    // The callback's reference binds to the asset's field, not to the parameter, so it can still
    // be written after Initialize has returned.
    const auto add = [&](const AirshipChaseAssets::SpriteTableItem &item, Ref<Sprite> &place) {
        batchAssetLoader->AddWeakReference(isNight ? item.nightBackgroundSprite : item.dayBackgroundSprite)
            ->WithValue({&assets, [&place](const Ref<Sprite> &sprite) { place = sprite; }});
    };
    // Both variants load into the same field, so the badge needn't know which one was chosen.
    const bool isNewBadge = Services::Config()->Get<WendalSmallFeatureConfig>()->enableStandardBadgeViewOverrides;
    add(isNewBadge ? assets.badgeBackgroundSpriteOverride : assets.badgeBackgroundSprite,
        assets.LoadedBadgeBackgroundSprite);
    add(assets.startPopupBackgroundSprite, assets.LoadedStartPopupBackgroundSprite);
    add(assets.mainPopupUpperSprite, assets.LoadedMainPopupUpperSprite);
    add(assets.mainPopupInfoSeparatorSprite, assets.LoadedMainPopupInfoSeparatorSprite);
    add(assets.mainPopupSkyBackgroundSprite, assets.LoadedMainPopupSkyBackgroundSprite);
    add(assets.welcomeBannerBackgroundSprite, assets.loadedWelcomeBannerBackgroundSprite);
    add(assets.welcomeBannerCarouselBackgroundSprite, assets.loadedWelcomeBannerCarouselBackgroundSprite);
    add(assets.infoPopupFirstTipSprite, assets.InfoPopupFirstTipSprite);
}

void AirshipChasePreWarmAssetsStep::PreWarm(Action done) {
    // Without assets nothing was queued, and done is called at once so that the pre-warming
    // doesn't wait for this step.
    if (airshipChaseAssets)
        batchAssetLoader->Load(done);
    else
        done();
}

WeakReference AirshipChasePlayerAirshipSpriteTable::GetSpriteWeakReference(std::string_view airshipId) {
    // The map is filled at the first lookup and then kept, so later changes to airshipOptions have
    // no effect on it. try_emplace lets the first entry of an id win.
    if (spriteWeakReferencePerAirshipId.empty())
        for (const TableItem &item : airshipOptions)
            spriteWeakReferencePerAirshipId.try_emplace(item.AirshipId, item.airshipSpriteReference);
    const auto found = spriteWeakReferencePerAirshipId.find(airshipId);
    // An empty id gives an empty reference even if the list has an entry with an empty id.
    return airshipId.empty() || found == spriteWeakReferencePerAirshipId.end() ? WeakReference() : found->second;
}

// --- Descriptions ---

void AirshipChaseAssets::SpriteTableItem::Describe(TypeDescription<SpriteTableItem> type) {
    type.Fields<&SpriteTableItem::dayBackgroundSprite, &SpriteTableItem::nightBackgroundSprite>();
}
void AirshipChaseAssets::Describe(TypeDescription<AirshipChaseAssets> type) {
    using Self = AirshipChaseAssets;
    // The loaded sprites and shouldUseNightColors are left out, as they are set anew at run time
    // by the pre-warm step.
    type.Base<DataAsset>()
        .Fields<&Self::badgeBackgroundSprite, &Self::badgeBackgroundSpriteOverride, &Self::startPopupBackgroundSprite,
                &Self::mainPopupUpperSprite, &Self::mainPopupInfoSeparatorSprite, &Self::mainPopupSkyBackgroundSprite,
                &Self::welcomeBannerBackgroundSprite, &Self::welcomeBannerCarouselBackgroundSprite,
                &Self::infoPopupFirstTipSprite>();
}
DESCRIBED_TYPE(AirshipChaseAssets, "Tarrowby.AirshipChaseAssets")

void AirshipChasePreWarmAssetsStep::Describe(TypeDescription<AirshipChasePreWarmAssetsStep> type) {
    type.Base<ScriptablePreWarmStep>();
}
DESCRIBED_TYPE(AirshipChasePreWarmAssetsStep, "Tarrowby.AirshipChasePreWarmAssetsStep")

void AirshipChasePlayerAirshipSpriteTable::TableItem::Describe(TypeDescription<TableItem> type) {
    type.Field<&TableItem::AirshipId>("AirshipId").Fields<&TableItem::airshipSpriteReference>();
}
void AirshipChasePlayerAirshipSpriteTable::Describe(TypeDescription<AirshipChasePlayerAirshipSpriteTable> type) {
    type.Base<DataAsset>().Fields<&AirshipChasePlayerAirshipSpriteTable::airshipOptions>();
}
DESCRIBED_TYPE(AirshipChasePlayerAirshipSpriteTable, "Tarrowby.AirshipChasePlayerAirshipSpriteTable")

}

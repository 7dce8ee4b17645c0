/*
 * Describes the fields of the records that tools keep for the layers of a map page. The records
 * hold plain data and have no behaviour here; each asset names MapLayoutBaseData as its base, so
 * the reference to the layout is listed once and not repeated. The entries inside the lists are
 * structs with descriptions of their own.
 */
#include "Game/Map/Routes/MapLayoutData.h"

#include "Foundation/Describe.h"

namespace Pallisk::EditorTools {

void MapLayoutBaseData::Describe(TypeDescription<MapLayoutBaseData> type) {
    type.Base<DataAsset>().Fields<&MapLayoutBaseData::MapLayoutDefinition>();
}

void MapLayoutAirshipData::Describe(TypeDescription<MapLayoutAirshipData> type) {
    // RouteFollower adds Offset to the position on the route, and Speed times the frame time to
    // the distance.
    type.Base<MapLayoutBaseData>()
        .Fields<&MapLayoutAirshipData::Offset, &MapLayoutAirshipData::Dampening, &MapLayoutAirshipData::Speed>();
}

void MapEffectData::Describe(TypeDescription<MapEffectData> type) {
    type.Fields<&MapEffectData::Id, &MapEffectData::Effect, &MapEffectData::Position, &MapEffectData::Scale>();
}

void MapLayoutAnimatedTexturesData::AnimatedTextureData::Describe(TypeDescription<AnimatedTextureData> type) {
    // Id, Effect, Position and Scale come with the base; only the angle is added.
    type.Base<MapEffectData>().Fields<&AnimatedTextureData::Angle>();
}

void MapLayoutAnimatedTexturesData::Describe(TypeDescription<MapLayoutAnimatedTexturesData> type) {
    type.Base<MapLayoutBaseData>().Fields<&MapLayoutAnimatedTexturesData::AnimatedTextureDatas>();
}

void MapLayoutCameraEffectsData::Describe(TypeDescription<MapLayoutCameraEffectsData> type) {
    type.Base<MapLayoutBaseData>().Fields<&MapLayoutCameraEffectsData::CameraEffectDatas>();
}

void MapLayoutParticleEffectsData::Describe(TypeDescription<MapLayoutParticleEffectsData> type) {
    type.Base<MapLayoutBaseData>().Fields<&MapLayoutParticleEffectsData::ParticleEffectDatas>();
}

void MapLayoutLayeredObjectsData::LayeredObjectData::Describe(TypeDescription<LayeredObjectData> type) {
    using Self = LayeredObjectData;
    // Lists Id, Position and Scale itself, because this struct refers to a sprite instead of a
    // scene object and does not derive from MapEffectData.
    type.Fields<&Self::Id, &Self::Texture, &Self::LayerIndex, &Self::Position, &Self::Scale, &Self::Angle>();
}

void MapLayoutLayeredObjectsData::Describe(TypeDescription<MapLayoutLayeredObjectsData> type) {
    type.Base<MapLayoutBaseData>().Fields<&MapLayoutLayeredObjectsData::MapLayeredObjectsDatas>();
}

void MapLayoutSplineData::SplinePoint::Describe(TypeDescription<SplinePoint> type) {
    type.Fields<&SplinePoint::Index, &SplinePoint::Position>();
}

void MapLayoutSplineData::SplineAnchorData::Describe(TypeDescription<SplineAnchorData> type) {
    // Index counts all points of the path and not just the anchors, so the third anchor has Index
    // 6.
    type.Fields<&SplineAnchorData::Index, &SplineAnchorData::AnchorType, &SplineAnchorData::AnchorStatus>();
}

void MapLayoutSplineData::Describe(TypeDescription<MapLayoutSplineData> type) {
    // Positions and anchor settings are separate lists, matched through Index and not through
    // their place in the list.
    type.Base<MapLayoutBaseData>()
        .Fields<&MapLayoutSplineData::SplinePoints, &MapLayoutSplineData::SplineAnchorsDatas>();
}

// Only the asset classes get a line here; the structs that they hold in lists do not.
DESCRIBED_TYPE(MapLayoutBaseData, "Pallisk.EditorTools.MapLayoutBaseData")
DESCRIBED_TYPE(MapLayoutAirshipData, "Pallisk.EditorTools.MapLayoutAirshipData")
DESCRIBED_TYPE(MapLayoutAnimatedTexturesData, "Pallisk.EditorTools.MapLayoutAnimatedTexturesData")
DESCRIBED_TYPE(MapLayoutCameraEffectsData, "Pallisk.EditorTools.MapLayoutCameraEffectsData")
DESCRIBED_TYPE(MapLayoutParticleEffectsData, "Pallisk.EditorTools.MapLayoutParticleEffectsData")
DESCRIBED_TYPE(MapLayoutLayeredObjectsData, "Pallisk.EditorTools.MapLayoutLayeredObjectsData")
DESCRIBED_TYPE(MapLayoutSplineData, "Pallisk.EditorTools.MapLayoutSplineData")

}

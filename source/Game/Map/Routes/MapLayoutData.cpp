#include "Game/Map/Routes/MapLayoutData.h"

#include "Foundation/Describe.h"

namespace Pallisk::EditorTools {

void MapLayoutBaseData::Describe(TypeDescription<MapLayoutBaseData> type) {
    type.Base<DataAsset>().Field<&MapLayoutBaseData::MapLayoutDefinition>("MapLayoutDefinition");
}

void MapLayoutAirshipData::Describe(TypeDescription<MapLayoutAirshipData> type) {
    type.Base<MapLayoutBaseData>()
        .Field<&MapLayoutAirshipData::Offset>("Offset")
        .Field<&MapLayoutAirshipData::Dampening>("Dampening")
        .Field<&MapLayoutAirshipData::Speed>("Speed");
}

void MapEffectData::Describe(TypeDescription<MapEffectData> type) {
    type.Field<&MapEffectData::Id>("Id")
        .Field<&MapEffectData::Effect>("Effect")
        .Field<&MapEffectData::Position>("Position")
        .Field<&MapEffectData::Scale>("Scale");
}

void MapLayoutAnimatedTexturesData::AnimatedTextureData::Describe(TypeDescription<AnimatedTextureData> type) {
    type.Base<MapEffectData>().Field<&AnimatedTextureData::Angle>("Angle");
}

void MapLayoutAnimatedTexturesData::Describe(TypeDescription<MapLayoutAnimatedTexturesData> type) {
    type.Base<MapLayoutBaseData>().Field<&MapLayoutAnimatedTexturesData::AnimatedTextureDatas>("AnimatedTextureDatas");
}

void MapLayoutCameraEffectsData::Describe(TypeDescription<MapLayoutCameraEffectsData> type) {
    type.Base<MapLayoutBaseData>().Field<&MapLayoutCameraEffectsData::CameraEffectDatas>("CameraEffectDatas");
}

void MapLayoutParticleEffectsData::Describe(TypeDescription<MapLayoutParticleEffectsData> type) {
    type.Base<MapLayoutBaseData>().Field<&MapLayoutParticleEffectsData::ParticleEffectDatas>("ParticleEffectDatas");
}

void MapLayoutLayeredObjectsData::LayeredObjectData::Describe(TypeDescription<LayeredObjectData> type) {
    type.Field<&LayeredObjectData::Id>("Id")
        .Field<&LayeredObjectData::Texture>("Texture")
        .Field<&LayeredObjectData::LayerIndex>("LayerIndex")
        .Field<&LayeredObjectData::Position>("Position")
        .Field<&LayeredObjectData::Scale>("Scale")
        .Field<&LayeredObjectData::Angle>("Angle");
}

void MapLayoutLayeredObjectsData::Describe(TypeDescription<MapLayoutLayeredObjectsData> type) {
    type.Base<MapLayoutBaseData>().Field<&MapLayoutLayeredObjectsData::MapLayeredObjectsDatas>(
        "MapLayeredObjectsDatas");
}

void MapLayoutSplineData::SplinePoint::Describe(TypeDescription<SplinePoint> type) {
    type.Field<&SplinePoint::Index>("Index").Field<&SplinePoint::Position>("Position");
}

void MapLayoutSplineData::SplineAnchorData::Describe(TypeDescription<SplineAnchorData> type) {
    type.Field<&SplineAnchorData::Index>("Index")
        .Field<&SplineAnchorData::AnchorType>("AnchorType")
        .Field<&SplineAnchorData::AnchorStatus>("AnchorStatus");
}

void MapLayoutSplineData::Describe(TypeDescription<MapLayoutSplineData> type) {
    type.Base<MapLayoutBaseData>()
        .Field<&MapLayoutSplineData::SplinePoints>("SplinePoints")
        .Field<&MapLayoutSplineData::SplineAnchorsDatas>("SplineAnchorsDatas");
}

DESCRIBED_TYPE(MapLayoutBaseData, "Pallisk.EditorTools.MapLayoutBaseData")
DESCRIBED_TYPE(MapLayoutAirshipData, "Pallisk.EditorTools.MapLayoutAirshipData")
DESCRIBED_TYPE(MapLayoutAnimatedTexturesData, "Pallisk.EditorTools.MapLayoutAnimatedTexturesData")
DESCRIBED_TYPE(MapLayoutCameraEffectsData, "Pallisk.EditorTools.MapLayoutCameraEffectsData")
DESCRIBED_TYPE(MapLayoutParticleEffectsData, "Pallisk.EditorTools.MapLayoutParticleEffectsData")
DESCRIBED_TYPE(MapLayoutLayeredObjectsData, "Pallisk.EditorTools.MapLayoutLayeredObjectsData")
DESCRIBED_TYPE(MapLayoutSplineData, "Pallisk.EditorTools.MapLayoutSplineData")

}

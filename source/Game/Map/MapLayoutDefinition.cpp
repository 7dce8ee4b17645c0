#include "Game/Map/MapLayoutDefinition.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void MapPlaceholder::Describe(TypeDescription<MapPlaceholder> type) {
    type.Field<&MapPlaceholder::id>("id")
        .Field<&MapPlaceholder::x>("x")
        .Field<&MapPlaceholder::y>("y")
        .Field<&MapPlaceholder::angle>("angle");
}

void MapSizedPlaceholder::Describe(TypeDescription<MapSizedPlaceholder> type) {
    type.Field<&MapSizedPlaceholder::x>("x")
        .Field<&MapSizedPlaceholder::y>("y")
        .Field<&MapSizedPlaceholder::scaleX>("scaleX")
        .Field<&MapSizedPlaceholder::scaleY>("scaleY")
        .Field<&MapSizedPlaceholder::angle>("angle");
}

void TransformDefinition::Describe(TypeDescription<TransformDefinition> type) {
    type.Field<&TransformDefinition::Position>("Position")
        .Field<&TransformDefinition::Scale>("Scale")
        .Field<&TransformDefinition::Rotation>("Rotation");
}

void MapLayoutDefinition::Describe(TypeDescription<MapLayoutDefinition> type) {
    type.Base<DataAsset>()
        .Field<&MapLayoutDefinition::episodeTitleKey>("episodeTitleKey")
        .Field<&MapLayoutDefinition::mapName>("mapName")
        .Field<&MapLayoutDefinition::mapWidth>("mapWidth")
        .Field<&MapLayoutDefinition::mapHeight>("mapHeight")
        .Field<&MapLayoutDefinition::xIslandCenter>("xIslandCenter")
        .Field<&MapLayoutDefinition::yIslandCenter>("yIslandCenter")
        .Field<&MapLayoutDefinition::gameViewXOffset>("gameViewXOffset")
        .Field<&MapLayoutDefinition::gameViewYOffset>("gameViewYOffset")
        .Field<&MapLayoutDefinition::gameViewScale>("gameViewScale")
        .Field<&MapLayoutDefinition::blurFactor>("blurFactor")
        .Field<&MapLayoutDefinition::blurColor>("blurColor")
        .Field<&MapLayoutDefinition::gameViewCloudType>("gameViewCloudType")
        .Field<&MapLayoutDefinition::gameViewCloudsXOffset>("gameViewCloudsXOffset")
        .Field<&MapLayoutDefinition::gameViewCloudsYOffset>("gameViewCloudsYOffset")
        .Field<&MapLayoutDefinition::gameViewCloudsScale>("gameViewCloudsScale")
        .Field<&MapLayoutDefinition::gameViewCloudsBlurFactor>("gameViewCloudsBlurFactor")
        .Field<&MapLayoutDefinition::gameViewCloudsBlurColor>("gameViewCloudsBlurColor")
        .Field<&MapLayoutDefinition::landingPad>("landingPad")
        .Field<&MapLayoutDefinition::levelDots>("levelDots")
        .Field<&MapLayoutDefinition::levelDotsScaleX>("levelDotsScaleX")
        .Field<&MapLayoutDefinition::levelDotsScaleY>("levelDotsScaleY")
        .Field<&MapLayoutDefinition::invisibleLevelDots>("invisibleLevelDots")
        .Field<&MapLayoutDefinition::levelButtons>("levelButtons")
        .Field<&MapLayoutDefinition::levelButtonsScaleX>("levelButtonsScaleX")
        .Field<&MapLayoutDefinition::levelButtonsScaleY>("levelButtonsScaleY")
        .Field<&MapLayoutDefinition::clouds>("clouds")
        .Field<&MapLayoutDefinition::preLevelSprite>("preLevelSprite")
        .Field<&MapLayoutDefinition::verticalMap>("verticalMap")
        .Field<&MapLayoutDefinition::mapOverlayTemplate>("mapOverlayTemplate");
}
DESCRIBED_TYPE(MapLayoutDefinition, "Tarrowby.MapLayoutDefinition")

}

/*
 * Lists the fields of the map layout asset and of the small records that hold positions in it, for
 * the type description system. MapPlaceholder describes the entries of the lists for dots, buttons
 * and clouds, and MapSizedPlaceholder describes the landing pad. Only the asset itself is
 * registered under a name.
 */
#include "Game/Map/MapLayoutDefinition.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void MapPlaceholder::Describe(TypeDescription<MapPlaceholder> type) {
    type.Fields<&MapPlaceholder::id, &MapPlaceholder::x, &MapPlaceholder::y, &MapPlaceholder::angle>();
}

void MapSizedPlaceholder::Describe(TypeDescription<MapSizedPlaceholder> type) {
    using Self = MapSizedPlaceholder;
    // Unlike MapPlaceholder, this has no id, but it has a scale of its own.
    type.Fields<&Self::x, &Self::y, &Self::scaleX, &Self::scaleY, &Self::angle>();
}

void TransformDefinition::Describe(TypeDescription<TransformDefinition> type) {
    type.Fields<&TransformDefinition::Position, &TransformDefinition::Scale, &TransformDefinition::Rotation>();
}

void MapLayoutDefinition::Describe(TypeDescription<MapLayoutDefinition> type) {
    using Self = MapLayoutDefinition;
    // A member that is added to the class has to be added here as well, or it stays out of the
    // description.
    type.Base<DataAsset>()
        .Fields<&Self::episodeTitleKey, &Self::mapName, &Self::mapWidth, &Self::mapHeight, &Self::xIslandCenter,
                &Self::yIslandCenter, &Self::gameViewXOffset, &Self::gameViewYOffset, &Self::gameViewScale,
                &Self::blurFactor, &Self::blurColor, &Self::gameViewCloudType, &Self::gameViewCloudsXOffset,
                &Self::gameViewCloudsYOffset, &Self::gameViewCloudsScale, &Self::gameViewCloudsBlurFactor,
                &Self::gameViewCloudsBlurColor, &Self::landingPad, &Self::levelDots, &Self::levelDotsScaleX,
                &Self::levelDotsScaleY, &Self::invisibleLevelDots, &Self::levelButtons, &Self::levelButtonsScaleX,
                &Self::levelButtonsScaleY, &Self::clouds, &Self::preLevelSprite, &Self::verticalMap,
                &Self::mapOverlayTemplate>();
}
DESCRIBED_TYPE(MapLayoutDefinition, "Tarrowby.MapLayoutDefinition")

}

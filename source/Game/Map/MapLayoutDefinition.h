/*
 * Holds the layout of one island as plain data: its size and centre, how it looks behind a level,
 * and where its objects stand. Objects that come in numbers are lists of MapPlaceholder, which has
 * no scale; dots and buttons each take a common scale from the asset. The landing pad is a single
 * record with its own scale.
 */
#pragma once

#include "Foundation/Asset.h"
#include "Foundation/Geometry.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

// Where something stands on an island.
struct MapPlaceholder {
    static void Describe(TypeDescription<MapPlaceholder> type);

    int32_t id = 0;
    float x = 0, y = 0, angle = 0;
};

struct MapSizedPlaceholder {
    // One scale of zero is enough: 2 by 0 counts as empty. A record with its initial values is
    // empty too, which is how landingPad starts.
    bool isEmpty() const { return scaleX == 0 || scaleY == 0; }
    static void Describe(TypeDescription<MapSizedPlaceholder> type);

    float x = 0, y = 0, scaleX = 0, scaleY = 0, angle = 0;
};

struct TransformDefinition {
    static void Describe(TypeDescription<TransformDefinition> type);

    Vector3 Position, Scale, Rotation;
};

// An island of the map, as designers have laid it out.
class MapLayoutDefinition final : public DataAsset {
public:
    static void Describe(TypeDescription<MapLayoutDefinition> type);

    std::string episodeTitleKey;
    std::string mapName;
    float mapWidth = 0;
    float mapHeight = 0;
    float xIslandCenter = 0;
    float yIslandCenter = 0;

    // The island's position and scale while it is seen behind a level.
    float gameViewXOffset = 0;
    float gameViewYOffset = 0;
    float gameViewScale = 0;
    float blurFactor = 0;
    // A single number, not a colour with channels; the same goes for gameViewCloudsBlurColor.
    float blurColor = 0;
    std::string gameViewCloudType;
    float gameViewCloudsXOffset = 0;
    float gameViewCloudsYOffset = 0;
    float gameViewCloudsScale = 0;
    float gameViewCloudsBlurFactor = 0;
    float gameViewCloudsBlurColor = 0;

    // The things on the island.
    MapSizedPlaceholder landingPad;
    std::vector<MapPlaceholder> levelDots;
    float levelDotsScaleX = 0;
    float levelDotsScaleY = 0;
    // Kept apart from levelDots, with the same kind of record, so the list itself tells whether a
    // dot is invisible.
    std::vector<MapPlaceholder> invisibleLevelDots;
    std::vector<MapPlaceholder> levelButtons;
    float levelButtonsScaleX = 0;
    float levelButtonsScaleY = 0;
    std::vector<MapPlaceholder> clouds;
    WeakReference preLevelSprite;
    bool verticalMap = false;
    Ref<SceneObject> mapOverlayTemplate;
};

}

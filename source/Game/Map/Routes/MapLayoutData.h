#pragma once

#include "Game/Map/MapLayoutDefinition.h"
#include "Game/Map/Routes/SplinePath2D.h"
#include "Hostside/Drawing/Sprite.h"

// Additional data for the tools that lay out a page of the map, stored beside the layout: one record for each layer.
namespace Pallisk::EditorTools {

class MapLayoutBaseData : public DataAsset {
public:
    Ref<Tarrowby::MapLayoutDefinition> MapLayoutDefinition;

    static void Describe(TypeDescription<MapLayoutBaseData> type);
};

class MapLayoutAirshipData final : public MapLayoutBaseData {
public:
    // The distance from the route.
    Vector2 Offset;
    // From 0 to 1.
    float Dampening = 0;
    // Units of the route a second.
    float Speed = 0;

    static void Describe(TypeDescription<MapLayoutAirshipData> type);
};

struct MapEffectData {
    int32_t Id = 0;
    Ref<SceneObject> Effect;
    Vector3 Position, Scale;

    static void Describe(TypeDescription<MapEffectData> type);
};

class MapLayoutAnimatedTexturesData final : public MapLayoutBaseData {
public:
    struct AnimatedTextureData : MapEffectData {
        float Angle = 0;

        static void Describe(TypeDescription<AnimatedTextureData> type);
    };

    std::vector<AnimatedTextureData> AnimatedTextureDatas;

    static void Describe(TypeDescription<MapLayoutAnimatedTexturesData> type);
};

class MapLayoutCameraEffectsData final : public MapLayoutBaseData {
public:
    std::vector<MapEffectData> CameraEffectDatas;

    static void Describe(TypeDescription<MapLayoutCameraEffectsData> type);
};

class MapLayoutParticleEffectsData final : public MapLayoutBaseData {
public:
    std::vector<MapEffectData> ParticleEffectDatas;

    static void Describe(TypeDescription<MapLayoutParticleEffectsData> type);
};

class MapLayoutLayeredObjectsData final : public MapLayoutBaseData {
public:
    struct LayeredObjectData {
        int32_t Id = 0;
        Ref<Sprite> Texture;
        int32_t LayerIndex = 0;
        Vector3 Position, Scale;
        float Angle = 0;

        static void Describe(TypeDescription<LayeredObjectData> type);
    };

    std::vector<LayeredObjectData> MapLayeredObjectsDatas;

    static void Describe(TypeDescription<MapLayoutLayeredObjectsData> type);
};

// The route across a page of the map, from which tools/make-islands draws the road. The fields named Index are indices
// into SplinePath2D::points.
class MapLayoutSplineData final : public MapLayoutBaseData {
public:
    struct SplinePoint {
        int32_t Index = 0;
        Vector2 Position;

        static void Describe(TypeDescription<SplinePoint> type);
    };
    struct SplineAnchorData {
        int32_t Index = 0;
        SplinePath2D::AnchorType AnchorType{};
        SplinePath2D::AnchorStatus AnchorStatus{};

        static void Describe(TypeDescription<SplineAnchorData> type);
    };

    std::vector<SplinePoint> SplinePoints;
    std::vector<SplineAnchorData> SplineAnchorsDatas;

    static void Describe(TypeDescription<MapLayoutSplineData> type);
};

}

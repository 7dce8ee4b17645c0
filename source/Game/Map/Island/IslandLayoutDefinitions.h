/*
 * Models an island as a common base asset with one derived asset for each kind of layout. The base
 * holds what the layouts share: two references, the island's sprite and the background. The
 * derived classes add records of objects, and differ in which kinds they have. A member added here
 * is described only once it is also in the field list of its class's Describe.
 */
#pragma once

#include "Game/Map/Objects/IslandObjectData.h"

// An island of the map as authoring tools keep it: with the records of its objects. The game itself reads the
// MapLayoutDefinition.
namespace Tarrowby {

// The levels of one island.
class EpisodeHeaderDefinition final : public DataAsset {
public:
    static void Describe(TypeDescription<EpisodeHeaderDefinition> type);

    int32_t worldType = 0;
    int32_t mapId = 0;
    std::vector<int32_t> levelIds;
};

struct IslandLayoutData {
    static void Describe(TypeDescription<IslandLayoutData> type);

    int32_t IslandID = 0;
    WeakReference IslandSprite;
};

struct LevelBackgroundData {
    static void Describe(TypeDescription<LevelBackgroundData> type);

    // Starts at 0, not 1, so a record that nobody has filled in has no size.
    float Scale = 0;
    Vector3 Position;
};

class IslandLayoutDefinition : public DataAsset {
public:
    static void Describe(TypeDescription<IslandLayoutDefinition> type);

    // The first is a MapLayoutDefinition, the second an EpisodeHeaderDefinition.
    WeakReference LegacyLayout;
    WeakReference IslandHeader;
    IslandLayoutData IslandLayout;
    LevelBackgroundData LevelBackground;
};

class DefaultIslandLayoutDefinition final : public IslandLayoutDefinition {
public:
    static void Describe(TypeDescription<DefaultIslandLayoutDefinition> type);

    IslandAirshipData airship;
    LandingPadData LandingPad;
    // Code that holds just an IslandLayoutDefinition has to find out the derived type before it
    // can reach the buttons.
    std::vector<IslandLevelButtonData> IslandButtons;
    std::vector<IslandDotData> IslandDots;
    std::vector<IslandCloudData> IslandClouds;
};

class BiscaneWalkIslandLayoutDefinition final : public IslandLayoutDefinition {
public:
    static void Describe(TypeDescription<BiscaneWalkIslandLayoutDefinition> type);

    // Takes the place of the airship that the other two layouts have; this layout has no dots
    // either.
    BiscaneWalkPointerData biscaneWalkPointer;
    std::vector<IslandLevelButtonData> IslandButtons;
};

class RainbowRunIslandLayoutDefinition final : public IslandLayoutDefinition {
public:
    static void Describe(TypeDescription<RainbowRunIslandLayoutDefinition> type);

    IslandAirshipData airship;
    std::vector<IslandLevelButtonData> IslandButtons;
    std::vector<IslandDotData> IslandDots;
};

}

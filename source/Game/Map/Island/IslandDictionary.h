#pragma once

#include "Foundation/Asset.h"
#include "Foundation/FieldKinds.h"

#include <functional>
#include <map>

namespace Tarrowby {

// The catalogue of the islands of all worlds, for lists that show them without loading their pages.
class IslandDictionary final : public DataAsset {
public:
    struct IslandHeader {
        static void Describe(TypeDescription<IslandHeader> type);

        int32_t islandID = 0;
        int32_t worldType = 0;
        WeakReference islandDefinition;
        std::string islandNameKey;
        WeakReference smallIslandSprite;
    };
    using Headers = std::vector<const IslandHeader *>;

    // Fills the map for GetIslandHeader. Happens by itself when the asset is loaded.
    void Initialize();
    // Null for an unknown island.
    const IslandHeader *GetIslandHeader(int32_t worldType, int32_t islandID) const;
    // The islands of a world; of the main map, only those up to the last open episode.
    Headers GetIslandHeaders(int32_t worldType) const;
    Headers FindIslandHeader(const std::function<bool(const IslandHeader &)> &predicate) const;

    static void Describe(TypeDescription<IslandDictionary> type);

protected:
    void OnLoaded() override { Initialize(); }

private:
    std::vector<IslandHeader> islandHeaders;
    // By world type and island.
    std::map<std::pair<int32_t, int32_t>, const IslandHeader *> headers;
};

// The settings of the tools that write an IslandDictionary.
class IslandDictionarySettings final : public DataAsset {
public:
    struct IslandReferenceSettings {
        static void Describe(TypeDescription<IslandReferenceSettings> type);

        std::string Type;
        std::string IslandSmallSpriteNameFormat;
        std::string IslandNameFormat;
    };

    static void Describe(TypeDescription<IslandDictionarySettings> type);

    std::string islandDictionaryPath = "Assets/AssetBundles/MapsCommon/IslandDictionary";
    std::string islandSmallMapPath = "Assets/AssetBundles/Canvases/Textures/Maps/";
    std::vector<IslandReferenceSettings> islandReferenceSettings;
};

}

#pragma once

#include "LevelEditor/Board/PexlarConfigBoardInspector.h"
#include "LevelEditor/Fields/ListViewGenericData.h"
#include "LevelEditor/Files/SubAssets.h"
#include "MatchGame/Levels/AbstractsConfig.h"
#include "MatchGame/Mechanics/MechanicConfigs.h"

namespace Hostside {
class Button;
}

namespace MatchGame {
class AbstractLevelDefinition;
}

namespace LevelEditor {

class AbstractInspectorController;

// Helpers for the board editor and its inspectors: they create the data and the pictures of elements, and fields for
// choosing assets.
namespace BoardEditingUtil {

using MatchGame::BlockData;
using MatchGame::BlockDataField;
using MatchGame::BlockVariantData;
using MatchGame::ModifierData;

// Boards of a level with several of them are called Board1, Board2 and so on, and their parts Board1_Something.
inline constexpr std::string_view MULTIBOARD_PREFIX = "Board";

// --- Block data ---

BlockVariantData CreateBlockVariantData(int32_t variantIndex, const std::vector<BlockDataField> &dataFields = {},
                                        uint64_t displayFlag = 0, int32_t hp = 1);
std::vector<BlockVariantData> CreateBlockVariantDataList(int32_t variantIndex,
                                                         const std::vector<BlockDataField> &dataFields = {},
                                                         uint64_t displayFlag = 0, int32_t hp = 1);
// With hp below 1 the modifier gets its default hit points.
ModifierData CreateBlockModifierData(MatchGame::ModifierDefinition &definition, uint64_t displayFlag, int32_t hp);
std::vector<BlockVariantData>
ConvertVariantsToBlockVariantData(const MatchGame::FlatList<MatchGame::Variant> &variants);
// Returns a new block of the given element or, if info is null, of the default element for spawners. The block gets the
// variant that stands for any colour, if there is one. If no default is configured, notifies the user and returns null.
std::shared_ptr<BlockData> NewDefaultSpawnBlockData(const BlockDefInfo *info = nullptr);

// --- Pictures: there is one for each look, which is kept until the workbench closes ---

using SpriteCallback = std::function<void(Sprite *sprite, const Vector2 &dimensions, const Color &color)>;

void SetBoardElementButtonGraphic(Button &button, const BlockData &data);
void SetBoardElementImageSprite(Image &image, const BlockData &data);
// Calls back once there is a picture, which may be at once. The dimensions are those of one cell.
void CreateBoardElementSpriteAsync(const BlockData &data, const Vector2 &preferredDimensions,
                                   const SpriteCallback &callback, bool forceSynchronous = false);
Sprite *CreateBoardElementSprite(const BlockData &data, Vector2 &preferredDimensions, Color &graphicColor);
Sprite *CreatePrimaryBoardElementSprite(const BoardElementInfo &element, Vector2 &preferredDimensions,
                                        Color &graphicColor, int32_t variantIndex = 0);

// --- Board names ---

// The board's number; -1 if the level has only one board.
int32_t GetBoardId(const DataAsset *asset);
std::string GetBoardPrefix(const DataAsset *asset, bool addUnderscore = false);
std::string StripBoardPrefix(std::string_view name);

// --- Choosers ---

// The assets that the board lists, followed by those that the element depends on.
std::vector<Ref<DataAsset>> GetSharedAssets(const DataAsset *asset, const BoardElementInfo *element = nullptr);
// The board's own configurations, or else the first shared one.
template <std::derived_from<DataAsset> T>
std::vector<Ref<T>> GetConfigs(const DataAsset *asset, std::string_view prefix = {},
                               const BoardElementInfo *element = nullptr) {
    std::vector<Ref<T>> configs;
    for (const auto &[name, config] : PexlarUtils::GetSubAssetMap<T>(asset, prefix))
        configs.push_back(config);
    if (!configs.empty())
        return configs;
    for (const Ref<DataAsset> &shared : GetSharedAssets(asset, element)) {
        if (T *const config = dynamic_cast<T *>(shared.Get()))
            return {config};
    }
    return {};
}

// The spawners of the level and those that all levels share.
using SpawnersByName = std::map<std::string, Ref<MatchGame::BlockModelFactoryDefinition>>;
template <typename T>
struct AvailableSpawners {
    // Begins with "<None>".
    std::vector<std::string> names;
    T container;
};
// T is SpawnersByName or Ref<FactoriesConfigDefinition>.
template <typename T>
AvailableSpawners<T> GetAvailableSpawners(const DataAsset *asset, std::string_view prefix = {},
                                          const std::set<std::string> &blackList = {});
template <>
AvailableSpawners<SpawnersByName> GetAvailableSpawners<SpawnersByName>(const DataAsset *asset, std::string_view prefix,
                                                                       const std::set<std::string> &blackList);
template <>
AvailableSpawners<Ref<MatchGame::FactoriesConfigDefinition>>
GetAvailableSpawners<Ref<MatchGame::FactoriesConfigDefinition>>(const DataAsset *asset, std::string_view prefix,
                                                                const std::set<std::string> &blackList);

struct ChooserOptions {
    std::string label;
    std::string tooltipSection;
    // Parent of the dialog that shows the chosen asset.
    const Transform *dialogParent = nullptr;
    AbstractInspectorController *parentInspector = nullptr;
    std::string prefix;
    std::set<std::string> blackList;
    bool editable = true;
    // Also offers the blockers that all levels share.
    bool showGlobals = false;
    // The board element that is being edited. If the board has no FactoriesConfigDefinition, one that this element
    // depends on is used.
    const BoardElementInfo *element = nullptr;
    // The spawners to offer beside the asset's own. If null, those that all levels share are offered.
    const std::vector<Ref<MatchGame::BlockModelFactoryDefinition>> *shared = nullptr;
};
using Fields = std::vector<std::shared_ptr<Norvex::AbstractGenericDataField>>;

// Adds a field for choosing a spawner. `current` is the present choice, which is always offered: the spawner's name if
// T is SpawnersByName, otherwise its index in the configuration.
template <typename T>
T AddSpawnerGenericDataField(const DataAsset *asset, Fields &fields, const std::string &current,
                             const ChooserOptions &options);
template <>
SpawnersByName AddSpawnerGenericDataField<SpawnersByName>(const DataAsset *asset, Fields &fields,
                                                          const std::string &current, const ChooserOptions &options);
template <>
Ref<MatchGame::FactoriesConfigDefinition> AddSpawnerGenericDataField<Ref<MatchGame::FactoriesConfigDefinition>>(
    const DataAsset *asset, Fields &fields, const std::string &current, const ChooserOptions &options);

using DecorateBlocker = std::function<std::string(const MatchGame::AbstractsBlockerDefinition &definition)>;
struct AvailableBlockers {
    std::vector<std::string> names;
    // If there isn't exactly one configuration, this is null, and the user is notified.
    Ref<MatchGame::AbstractsConfig> config;
};
AvailableBlockers GetAvailableAbstractsBlockerDefinitions(const DataAsset *asset, bool showGlobals = false,
                                                          const DecorateBlocker &decorate = {},
                                                          const std::set<std::string> &blackList = {});
Ref<MatchGame::AbstractsConfig> AddAbstractsBlockerGenericDataField(const DataAsset *asset, Fields &fields,
                                                                    int32_t currentIndex, const ChooserOptions &options,
                                                                    const DecorateBlocker &decorate = {});

// --- Level generation: placeholders on a level's board stand for several blocks ---

// Whether the file has placeholders for blockers, or settings for generating levels from them.
bool IsAbstractsRelated(const DataAsset *asset);
// The folder with the blockers that all levels share; empty if the workbench has none.
const std::string &GlobalAbstractsFolder();
std::vector<Ref<MatchGame::AbstractsBlockerDefinition>> GlobalAbstractsBlockers();

// --- Checks ---

// Checks the level with the game's hook validateAssetsRPC. If that can't be called, only checks that the level has a
// valid board.
PexlarError ValidateLevel(MatchGame::AbstractLevelDefinition &level);

}

}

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

// What the board editor and its inspectors have in common: records for elements, their pictures, and choosers.
namespace BoardEditingUtil {

using MatchGame::BlockData;
using MatchGame::BlockDataField;
using MatchGame::BlockVariantData;
using MatchGame::ModifierData;

// Boards of a level with several of them are called Board1, Board2 and so on, and their parts Board1_Something.
inline constexpr std::string_view MULTIBOARD_PREFIX = "Board";

// --- Records ---

BlockVariantData CreateBlockVariantData(int32_t variantIndex, const std::vector<BlockDataField> &dataFields = {},
                                        uint64_t displayFlag = 0, int32_t hp = 1);
std::vector<BlockVariantData> CreateBlockVariantDataList(int32_t variantIndex,
                                                         const std::vector<BlockDataField> &dataFields = {},
                                                         uint64_t displayFlag = 0, int32_t hp = 1);
// Below 1 the hit points are those that the modifier has by itself.
ModifierData CreateBlockModifierData(MatchGame::ModifierDefinition &definition, uint64_t displayFlag, int32_t hp);
std::vector<BlockVariantData>
ConvertVariantsToBlockVariantData(const MatchGame::FlatList<MatchGame::Variant> &variants);
// Of any colour, where the block has such a variant. Without an info it is the first that spawners may bring. None, and
// a notification, where there is none.
std::shared_ptr<BlockData> NewDefaultSpawnBlockData(const BlockDefInfo *info = nullptr);

// --- Pictures. There is one for each look, which lives as long as the workbench ---

using SpriteCallback = std::function<void(Sprite *sprite, const Vector2 &dimensions, const Color &color)>;

void SetBoardElementButtonGraphic(Button &button, const BlockData &data);
void SetBoardElementImageSprite(Image &image, const BlockData &data);
// Calls back once there is a picture, which may be at once. The dimensions are those of one cell.
void CreateBoardElementSpriteAsync(const BlockData &data, const Vector2 &preferredDimensions,
                                   const SpriteCallback &callback, bool forceSynchronous = false);
Sprite *CreateBoardElementSprite(const BlockData &data, Vector2 &preferredDimensions, Color &graphicColor);
Sprite *CreatePrimaryBoardElementSprite(const BoardElementInfo &element, Vector2 &preferredDimensions,
                                        Color &graphicColor, int32_t variantIndex = 0);

// --- Names ---

// -1 for an asset that is no board of several.
int32_t GetBoardId(const DataAsset *asset);
std::string GetBoardPrefix(const DataAsset *asset, bool addUnderscore = false);
std::string StripBoardPrefix(std::string_view name);

// --- Choosers ---

// What the board lists of other files, and then what it gets with the element.
std::vector<Ref<DataAsset>> GetSharedAssets(const DataAsset *asset, const BoardElementInfo *element = nullptr);
// The board's own, or else those.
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

// The level's own, and then those that all levels share.
using SpawnersByName = std::map<std::string, Ref<MatchGame::BlockModelFactoryDefinition>>;
template <typename T>
struct AvailableSpawners {
    // "<None>" stands first.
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
    // For the dialog with what is chosen.
    const Transform *dialogParent = nullptr;
    AbstractInspectorController *parentInspector = nullptr;
    std::string prefix;
    std::set<std::string> blackList;
    bool editable = true;
    // Of blockers: also those that all levels share.
    bool showGlobals = false;
    // That it is for: what the board gets with it counts already.
    const BoardElementInfo *element = nullptr;
    // Beside the asset's own spawners; without these, those that all levels share.
    const std::vector<Ref<MatchGame::BlockModelFactoryDefinition>> *shared = nullptr;
};
using Fields = std::vector<std::shared_ptr<Norvex::AbstractGenericDataField>>;

// Adds a field with the names. The present value is a name, or, for a configuration with factories, the index of one.
// What isn't among the choices stays, with its name.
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
    // None, and a notification, unless there is exactly one.
    Ref<MatchGame::AbstractsConfig> config;
};
AvailableBlockers GetAvailableAbstractsBlockerDefinitions(const DataAsset *asset, bool showGlobals = false,
                                                          const DecorateBlocker &decorate = {},
                                                          const std::set<std::string> &blackList = {});
Ref<MatchGame::AbstractsConfig> AddAbstractsBlockerGenericDataField(const DataAsset *asset, Fields &fields,
                                                                    int32_t currentIndex, const ChooserOptions &options,
                                                                    const DecorateBlocker &decorate = {});

// --- Levels that become a family: placeholders on their boards stand for several blocks ---

// Whether the file has an abstracts configuration, or blockers for one.
bool IsAbstractsRelated(const DataAsset *asset);
// Of the blockers that all levels share. Empty where the workbench has no such folder.
const std::string &GlobalAbstractsFolder();
std::vector<Ref<MatchGame::AbstractsBlockerDefinition>> GlobalAbstractsBlockers();

// --- Checks ---

// By the game's own check, or else by what a board must have at least.
PexlarError ValidateLevel(MatchGame::AbstractLevelDefinition &level);

}

}

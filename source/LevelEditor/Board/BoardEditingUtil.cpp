/*
 * Gives the board inspectors their block data, board numbers, chooser fields, shared blockers and
 * level checks. For a chooser, the assets are collected from the edited asset and the shared
 * configuration, and AddChooser turns their names into a field whose button finds the asset by the
 * chosen name. The collected assets are also returned, so a caller can resolve the name later.
 * Problems with the configuration are reported through Notify, and the functions then go on with
 * null or a shorter list.
 */
#include "LevelEditor/Board/BoardEditingUtil.h"

#include "Foundation/Json.h"
#include "Foundation/ProcessState.h"
#include "LevelEditor/Board/UserSettingsDefinitionBoardEditing.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Files/AssetStore.h"
#include "LevelEditor/Inspectors/AssetDialogs.h"
#include "LevelEditor/Workbench/SharedValues.h"
#include "MatchGame/Levels/LevelDefinition.h"

#include <algorithm>
#include <charconv>

namespace LevelEditor::BoardEditingUtil {

using namespace MatchGame;

namespace {

// Stands for no selection. Unless an asset has this very name, the button of a chooser finds
// nothing for it and opens nothing.
const std::string none(PexlarUtils::NULL_COMBO_SELECTION);

// Without a workbench, the message is dropped.
void Notify(std::string_view message) {
    if (PexlarConfig *const workbench = PexlarConfig::Instance())
        workbench->ShowNotifyAutohide(message);
}

}

// --- Block data ---

BlockVariantData CreateBlockVariantData(int32_t variantIndex, const std::vector<BlockDataField> &dataFields,
                                        uint64_t displayFlag, int32_t hp) {
    return {.variantIndex = variantIndex, .displayFlag = displayFlag, .hp = hp, .dataFields = dataFields};
}
std::vector<BlockVariantData> CreateBlockVariantDataList(int32_t variantIndex,
                                                         const std::vector<BlockDataField> &dataFields,
                                                         uint64_t displayFlag, int32_t hp) {
    return {CreateBlockVariantData(variantIndex, dataFields, displayFlag, hp)};
}

// An hp below 1 counts as not given and is replaced by that of the variant's first data entry. If
// that entry has 3, then 0 becomes 3, while 2 stays 2. Without a variant or data, the value stays
// as it was passed.
ModifierData CreateBlockModifierData(ModifierDefinition &definition, uint64_t displayFlag, int32_t hp) {
    const VariantDefinition *const variant = definition.Variant();
    if (hp < 1 && variant && !variant->data.empty())
        hp = variant->data.front().hp;
    return {.modifierDefinition = &definition, .displayFlag = displayFlag, .hp = hp};
}

// Keeps the order of the variants and copies their data fields into vectors of their own. The
// variant definitions aren't filled in, so the index alone tells the variant.
std::vector<BlockVariantData> ConvertVariantsToBlockVariantData(const FlatList<Variant> &variants) {
    std::vector<BlockVariantData> list;
    for (const Variant &variant : variants)
        list.push_back(CreateBlockVariantData(variant.index, {variant.dataFields.begin(), variant.dataFields.end()},
                                              variant.displayFlag, variant.hp));
    return list;
}

// The given info goes first, then the default of the configuration. If neither leads to a
// definition, the user is told and the result is null, which callers have to check.
std::shared_ptr<BlockData> NewDefaultSpawnBlockData(const BlockDefInfo *info) {
    PexlarConfigBoardInspector *const config = PexlarConfigBoardInspector::Current();
    if (!info && config)
        info = config->GetDefaultSpawnableDef<BlockDefInfo>();
    if (!info || !info->definition) {
        Notify("Please set default spawn definition in Config");
        return nullptr;
    }
    // Prefers the variant that stands for any, and otherwise takes index 0. The list can have null
    // entries, so each is checked before its name is read.
    const auto variants = info->definition->VariantDefinitions();
    const auto any = std::ranges::find_if(variants, [](const Ref<VariantDefinition> &variant) {
        return variant && variant->Name() == VariantDefinition::ANY_VARIANT;
    });
    auto data = std::make_shared<BlockData>();
    data->blockDefinition = info->definition;
    data->variants = CreateBlockVariantDataList(any == variants.end() ? 0 : (*any)->index);
    return data;
}

// --- Board names ---

int32_t GetBoardId(const DataAsset *asset) {
    // Reads the first digits anywhere in a name that starts with the prefix, so both "12_Goal" and
    // "Goal12" after the prefix give 12. The result is -1 for a null asset, another prefix or no
    // digits. It is also -1 if the number is too large, as from_chars then leaves the value
    // unchanged.
    const std::string name = asset ? asset->Name() : "";
    const size_t digits = name.find_first_of("0123456789");
    int32_t number = -1;
    if (name.starts_with(MULTIBOARD_PREFIX) && digits != std::string::npos)
        std::from_chars(name.data() + digits, name.data() + name.size(), number);
    return number;
}
std::string GetBoardPrefix(const DataAsset *asset, bool addUnderscore) {
    // The prefix is built from the number and not cut from the name, so leading zeros get lost:
    // 007 becomes 7.
    const int32_t number = GetBoardId(asset);
    return number < 0 ? "" : std::string(MULTIBOARD_PREFIX) + std::to_string(number) + (addUnderscore ? "_" : "");
}
std::string StripBoardPrefix(std::string_view name) {
    // Cuts up to and including the first underscore. Names without the prefix or without an
    // underscore come back whole.
    const size_t mark = name.find('_');
    return std::string(name.starts_with(MULTIBOARD_PREFIX) && mark != std::string_view::npos ? name.substr(mark + 1)
                                                                                             : name);
}

// --- Choosers ---

std::vector<Ref<DataAsset>> GetSharedAssets(const DataAsset *asset, const BoardElementInfo *element) {
    const auto *board = dynamic_cast<const BoardStateDefinition *>(asset);
    // A level stands for its active board. If the asset is neither a level nor a board, or is
    // null, only the element's assets remain.
    if (const auto *const level = dynamic_cast<const AbstractLevelDefinition *>(asset))
        board = level->ActiveBoardState().Get();
    std::vector<Ref<DataAsset>> shared = board ? board->definitions : std::vector<Ref<DataAsset>>();
    if (element) {
        // The board's definitions stay in front of the element's assets, and duplicates aren't
        // removed.
        shared.insert(shared.end(), element->dependentAssets.begin(), element->dependentAssets.end());
        shared.insert(shared.end(), element->dependentConfigs.begin(), element->dependentConfigs.end());
    }
    return shared;
}

namespace {

using SharedSpawners = std::vector<Ref<BlockModelFactoryDefinition>>;

AvailableSpawners<SpawnersByName> CollectSpawners(const DataAsset *asset, std::string_view prefix,
                                                  const std::set<std::string> &blackList,
                                                  const SharedSpawners *shared) {
    // The list of names begins with the entry for no selection, which has no counterpart in the
    // container.
    AvailableSpawners<SpawnersByName> result{{none}, {}};
    result.container = PexlarUtils::GetSubAssetMap<BlockModelFactoryDefinition>(asset, prefix, blackList);
    for (const auto &[name, spawner] : result.container)
        result.names.push_back(name);
    const PexlarConfigBoardInspector *const config = PexlarConfigBoardInspector::Current();
    // A list from the caller replaces the configured one, even if it is empty.
    if (!shared && config)
        shared = &config->sharedSpawners;
    // The prefix narrows the asset's own spawners but not the shared ones. The black list applies
    // to both.
    for (const auto &spawner : shared ? *shared : SharedSpawners()) {
        // The name is listed only if emplace succeeds, so a spawner of the asset hides a shared
        // one with the same name, and no shared name is listed twice.
        if (spawner && !blackList.contains(spawner->Name()) &&
            result.container.emplace(spawner->Name(), spawner).second)
            result.names.push_back(spawner->Name());
    }
    return result;
}

}

template <>
AvailableSpawners<SpawnersByName> GetAvailableSpawners<SpawnersByName>(const DataAsset *asset, std::string_view prefix,
                                                                       const std::set<std::string> &blackList) {
    return CollectSpawners(asset, prefix, blackList, nullptr);
}

namespace {

// Keeps the order of the configuration. Without one, the list has just the entry for no selection.
std::vector<std::string> NamesIn(const Ref<FactoriesConfigDefinition> &config, std::string_view prefix,
                                 const std::set<std::string> &blackList) {
    std::vector<std::string> names{none};
    for (const auto &factory : config ? config->factories : std::vector<Ref<BlockModelFactoryDefinition>>()) {
        if (factory && !blackList.contains(factory->Name()) && factory->Name().starts_with(prefix))
            names.push_back(factory->Name());
    }
    return names;
}

Ref<FactoriesConfigDefinition> FindFactories(const DataAsset *asset, std::string_view prefix,
                                             const std::set<std::string> &blackList,
                                             const BoardElementInfo *element = nullptr) {
    auto configs = GetConfigs<FactoriesConfigDefinition>(asset, prefix, element);
    // Excluded configurations go before the count, so they can't cause the message about more than
    // one.
    std::erase_if(configs, [&](const auto &config) { return blackList.contains(config->Name()); });
    if (configs.size() > 1)
        Notify("More than 1 Factories Config defined; using first");
    return configs.empty() ? nullptr : configs.front();
}

// Without a configuration or a matching entry, the tooltip is empty.
std::string TooltipOf(const ChooserOptions &options) {
    const PexlarConfigBoardInspector *const config = PexlarConfigBoardInspector::Current();
    return config ? config->GetTooltip(options.tooltipSection, options.label).value_or("") : "";
}

// Adds a field for choosing one of the names, with a button that opens the chosen asset.
void AddChooser(Fields &fields, const std::string &value, const std::vector<std::string> &names,
                const ChooserOptions &options, const std::function<Ref<DataAsset>(const std::string &)> &find) {
    // The value should be among the names, so callers add it if a filter has left it out.
    auto field = std::make_shared<Norvex::GenericDataField<std::string>>(value, options.label, names);
    field->Options.DisplayComboOption = true;
    field->Options.Editable = options.editable;
    field->Options.ToolTip = TooltipOf(options);
    // The button is clicked after this function has returned, so the handler has its own copy of
    // find and its own references to the parent and the inspector.
    field->Options.OnComboOptionClick = [find, parent = Ref(const_cast<Transform *>(options.dialogParent)),
                                         inspector = Ref(options.parentInspector)](const std::string &chosen) {
        const Ref<DataAsset> asset = find(chosen);
        // There is nothing to open if the name has no asset, and nowhere to show it if the parent
        // is gone.
        if (!asset || !parent)
            return;
        // An asset that isn't edited together with the level belongs to others as well, and the
        // title of the dialog then warns about that.
        const bool isShared = !AssetStore::Current().EditedWith(*asset);
        Norvex::DesktopDialog *const dialog =
            PexlarUtils::ShowAssetInspectorDialog(parent.Get(), *asset, {}, true, inspector.Get());
        if (dialog && isShared)
            dialog->SetTitle(asset->Name() + ": all levels with it change");
    };
    fields.push_back(std::move(field));
}

}

template <>
AvailableSpawners<Ref<FactoriesConfigDefinition>>
GetAvailableSpawners<Ref<FactoriesConfigDefinition>>(const DataAsset *asset, std::string_view prefix,
                                                     const std::set<std::string> &blackList) {
    // The prefix and the black list are used twice, first to find the configuration and then to
    // filter the factories in it.
    const Ref<FactoriesConfigDefinition> config = FindFactories(asset, prefix, blackList);
    return {NamesIn(config, prefix, blackList), config};
}

template <>
SpawnersByName AddSpawnerGenericDataField<SpawnersByName>(const DataAsset *asset, Fields &fields,
                                                          const std::string &current, const ChooserOptions &options) {
    auto [names, spawners] = CollectSpawners(asset, options.prefix, options.blackList, options.shared);
    const std::string value = current.empty() ? none : current;
    // A name whose spawner is missing or excluded is still listed, so the field shows what is
    // stored. For a missing or excluded spawner, the button finds nothing.
    if (!std::ranges::count(names, value))
        names.push_back(value);
    // The handler keeps a copy of the map, because the map itself is returned to the caller.
    AddChooser(fields, value, names, options, [spawners](const std::string &chosen) -> Ref<DataAsset> {
        const auto found = spawners.find(chosen);
        return found == spawners.end() ? nullptr : found->second.Get();
    });
    return spawners;
}

template <>
Ref<FactoriesConfigDefinition>
AddSpawnerGenericDataField<Ref<FactoriesConfigDefinition>>(const DataAsset *asset, Fields &fields,
                                                           const std::string &current, const ChooserOptions &options) {
    // Here the current value is a position in the configuration's list, written as text, and not a
    // name.
    const auto factories = FindFactories(asset, options.prefix, options.blackList, options.element);
    std::vector<std::string> names = NamesIn(factories, options.prefix, options.blackList);
    // With the list A, null, C, the text "2" gives C. The texts "1", "7" and "x" give no
    // selection, as the entry is null, the index is out of range or the text is no number.
    const auto index = TryParse<size_t>(current);
    // The index includes deleted spawners, whose entries are null.
    const Ref<BlockModelFactoryDefinition> present =
        factories && index && *index < factories->factories.size() ? factories->factories[*index] : nullptr;
    const std::string value = present ? present->Name() : none;
    // The current factory can be missing from the names because of the prefix or the black list,
    // and is then added at the end.
    if (!std::ranges::count(names, value))
        names.push_back(value);
    AddChooser(fields, value, names, options, [factories](const std::string &chosen) -> Ref<DataAsset> {
        if (!factories)
            return nullptr;
        // Searches the whole list and not just the filtered names, so the button also opens a
        // current factory that the filters exclude. If two have the same name, the first one is
        // opened.
        const auto found = std::ranges::find_if(
            factories->factories, [&](const auto &factory) { return factory && factory->Name() == chosen; });
        return found == factories->factories.end() ? nullptr : found->Get();
    });
    return factories;
}

AvailableBlockers GetAvailableAbstractsBlockerDefinitions(const DataAsset *asset, bool showGlobals,
                                                          const DecorateBlocker &decorate,
                                                          const std::set<std::string> &blackList) {
    AvailableBlockers result;
    const auto add = [&](const AbstractsBlockerDefinition &blocker) {
        result.names.push_back(decorate ? decorate(blocker) : blocker.Name());
    };
    // The asset's own blockers come first. The black list applies to them, but not to the global
    // ones below.
    for (const auto &[name, blocker] : PexlarUtils::GetSubAssetMap<AbstractsBlockerDefinition>(asset, {}, blackList))
        add(*blocker);
    const auto configs = PexlarUtils::GetSubAssetMap<AbstractsConfig>(asset);
    // With no configuration or several, it isn't clear which one the blockers belong to. The
    // result then has the asset's own names, a null config and no global blockers.
    if (configs.size() != 1) {
        Notify("Need 1 Abstracts Config defined!");
        return result;
    }
    result.config = configs.begin()->second;
    if (!result.config)
        Notify("Null Abstracts Config.");
    else if (showGlobals) {
        for (const auto &blocker : GlobalAbstractsBlockers()) {
            if (blocker)
                add(*blocker);
        }
    }
    return result;
}

Ref<AbstractsConfig> AddAbstractsBlockerGenericDataField(const DataAsset *asset, Fields &fields, int32_t currentIndex,
                                                         const ChooserOptions &options,
                                                         const DecorateBlocker &decorate) {
    const auto [names, config] =
        GetAvailableAbstractsBlockerDefinitions(asset, options.showGlobals, decorate, options.blackList);
    // currentIndex also counts deleted blockers: their entries in the configuration are null.
    const auto present = config ? config->GetAbstractsBlockerDefinition(currentIndex) : nullptr;
    // The value is decorated in the same way as the names, so that it matches its entry in the
    // list.
    const std::string value = !present ? none : decorate ? decorate(*present) : present->Name();
    AddChooser(fields, value, names, options, [config](const std::string &chosen) -> Ref<DataAsset> {
        if (!config)
            return nullptr;
        // Only blockers in the configuration's own list can be opened. For a global one that isn't
        // in it, the button does nothing.
        const auto &blockers = config->abstractsBlockerDefinitions;
        const auto found =
            std::ranges::find_if(blockers, [&](const auto &blocker) { return blocker && blocker->Name() == chosen; });
        return found == blockers.end() ? nullptr : found->Get();
    });
    return config;
}

// --- Level generation ---

bool IsAbstractsRelated(const DataAsset *asset) {
    // A blocker is enough, even if the asset has no configuration for it.
    return !PexlarUtils::FindSubAssets(asset, Type::Of<AbstractsConfig>()).empty() ||
           !PexlarUtils::FindSubAssets(asset, Type::Of<AbstractsBlockerDefinition>()).empty();
}

// Keeps the folder's path after it has been found. It is empty until then.
static constinit ProcessWide<std::string> globalAbstractsFolder;

const std::string &GlobalAbstractsFolder() {
    std::string &path = globalAbstractsFolder.Get();
    const PexlarConfig *const workbench = PexlarConfig::Instance();
    // While there is no workbench or staging folder, the path stays empty and the next call tries
    // again. Once it is set, a change of the user's setting has no effect here. A folder "Staging"
    // and a setting "Blockers" give "Staging/Blockers", and an empty setting gives "Staging".
    if (path.empty() && workbench && workbench->stagingFolder) {
        const std::string &own = UserSettingsDefinitionBoardEditing::Instance().abstractsDefinitionPath;
        path = workbench->stagingFolder->directoryName + (own.empty() ? "" : "/" + own);
    }
    return path;
}

std::vector<Ref<AbstractsBlockerDefinition>> GlobalAbstractsBlockers() {
    std::vector<Ref<AbstractsBlockerDefinition>> blockers;
    const std::string &folder = GlobalAbstractsFolder();
    // Without a folder, there is no place to search, so the list is empty.
    if (folder.empty())
        return blockers;
    // Searches the folder anew on each call, so callers should keep the list if they need it
    // several times.
    for (const std::string &guid :
         PexlarAssetDatabase::FindAssets(AbstractsBlockerDefinition::EDITOR_SEARCH_ABD, {folder})) {
        const auto found = PexlarAssetDatabase::LoadAssetAtPath<AbstractsBlockerDefinition>(
            PexlarAssetDatabase::GUIDToAssetPath(guid));
        // Assets that can't be loaded are left out, so the list has no null entries.
        if (found)
            blockers.push_back(found);
    }
    return blockers;
}

// --- Checks ---

PexlarError ValidateLevel(AbstractLevelDefinition &level) {
    using enum PexlarError::ErrorType;
    // There are two errors here: this one is handed to the remote call to receive the verdict on
    // the level, while the returned one tells how the call itself went. The workbench has to
    // exist, as its main configuration provides the call.
    const auto result = std::make_shared<PexlarError>(PexlarError::ErrorContext::AssetValidation);
    const PexlarError call = PexlarConfig::Instance()->MainConfig()->rpcDefs.validateAssetsRPC.ExecuteStatic(
        {ToValue(&level), Value::Box(result), Value()});
    // Unless the call itself ended with an exception, its verdict counts, whether good or bad.
    if (call.errorType != Exception)
        return *result;
    // If the call failed, the board is checked locally instead: it has to exist and pass its own
    // validation.
    const Ref<BoardStateDefinition> board = level.ActiveBoardState();
    if (!board)
        return {PexlarError::ErrorContext::AssetValidation, Exception, "Null boardStateDefinition"};
    if (!board->Validate())
        return {PexlarError::ErrorContext::AssetValidation, Exception, "Failed Board State Def validation"};
    // Converts to an error made from the context alone, just like the one that the remote call
    // starts with.
    return PexlarError::ErrorContext::AssetValidation;
}

}

/*
 * Prepares the configured blocks and modifiers for the board inspector, finds them by definition
 * or name, and turns them into icon lists to choose from. Initialize numbers the entries and reads
 * the block list from its JSON text, so it has to run before either is used. The lookups return
 * pointers into the configured vectors, which stay valid only while those vectors are not changed.
 * The static functions reach the configuration through Current and fall back to a placeholder if
 * there is none.
 */
#include "LevelEditor/Board/PexlarConfigBoardInspector.h"

#include "Engine/UI/Desktop/GenericDataField.h"
#include "Foundation/Culture.h"
#include "Foundation/Describe.h"
#include "Foundation/Json.h"
#include "Foundation/ProcessState.h"
#include "LevelEditor/Board/BlockDetectorLists.h"
#include "LevelEditor/Board/BoardEditingUtil.h"
#include "LevelEditor/Board/ListViewBlockData.h"
#include "LevelEditor/Board/ListViewBlockModifierData.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Fields/TextChoices.h"
#include "LevelEditor/Plugins/Members.h"
#include "LevelEditor/Workbench/SharedValues.h"
#include "MatchGame/Presentation/Views/BlockView.h"

#include <algorithm>

namespace LevelEditor {

using BoardConfigInspector = PexlarConfigBoardInspector;

BoardConfigInspector *BoardConfigInspector::Current() {
    const PexlarConfig *const workbench = PexlarConfig::Instance();
    return workbench ? workbench->GetConfig<BoardConfigInspector>() : nullptr;
}

// Expects an object with the entries "blacklist" and "whitelist", each of which maps a name to a
// list of other names. For example, {"blacklist": {"A": ["B", "C"]}, "whitelist": {}} lists B and
// C under A and leaves the whitelist empty. If one of the two entries is missing, a FormatError is
// thrown.
static Blocklist ReadBlocklist(const std::string &text) {
    const Dictionary lists = Json::Parse(text).AsDictionary();
    const auto read = [&](std::string_view key) {
        const Value *const list = lists.Find(key);
        if (!list)
            throw FormatError("The block list has no " + std::string(key));
        Blocklist::Names names;
        for (const auto &[name, others] : list->AsDictionary()) {
            // An empty list is stored, too: as a whitelist, it allows no cell.
            std::vector<std::string> &listed = names[std::string(name)];
            for (const Value &other : others.AsList())
                listed.emplace_back(other.AsText());
        }
        return names;
    };
    return {read("blacklist"), read("whitelist")};
}

void BoardConfigInspector::Initialize() {
    boardInspectorUiSettings.directionVariantMapping.Initialize();
    // The positions record the configured order, counted from 0 separately for blocks and for
    // modifiers.
    int32_t position = 0;
    for (BlockDefInfo &info : blockDefinitions) {
        info.Initialize();
        info.DebugListPos = position++;
    }
    position = 0;
    for (ModifierDefInfo &info : modifierDefinitions)
        info.DebugListPos = position++;
    // The JSON asset must be set. A FormatError from reading it leaves Initialize before the
    // tooltips are merged.
    blockList = ReadBlocklist(blockListJson->Text());
    MergeTooltipDB();
}

void BoardConfigInspector::KeepEntries() {
    Keep(blockDefinitions);
    Keep(modifierDefinitions);
    // The existing inspectors belong to the original entries, so the copies begin without any.
    for (BlockDefInfo &info : blockDefinitions)
        info.inspectorInstancesDB.clear();
    for (ModifierDefInfo &info : modifierDefinitions)
        info.inspectorInstancesDB.clear();
}

// These lists are static and would otherwise carry entries of the old content over into the next.
void BoardConfigInspector::ForgetContent() {
    BlockDetectorLists::Reset();
    AbstractListViewBlockDataItem::ResetStatics();
    ListViewBlockModifierDataComponent::ResetStatics();
}

// Returns null for an empty list, and possibly for a first entry whose reference is not set, so
// callers have to check.
MatchGame::BoardDefinition *BoardConfigInspector::FirstBoardDefinition() const {
    return boardDefinitions.empty() ? nullptr : boardDefinitions.front().boardDefinitions.Get();
}

// The highest layer index of all blocks, not a number of layers: indices 0, 2 and 5 give 5.
// Without blocks the result is 0.
int32_t BoardConfigInspector::MaxBoardDepth() const {
    int32_t highest = 0;
    for (const BlockDefInfo &info : blockDefinitions)
        highest = std::max(highest, info.LayerIndex());
    return highest;
}

// --- The elements ---

namespace {

// Entries may lack a definition, so a search for null could hit one of them. The check of the
// argument below rules that out, and null finds nothing.
template <typename Info, typename Definition>
Info *Find(std::vector<Info> &infos, const Definition *definition) {
    const auto found = std::ranges::find_if(infos, [&](const Info &info) { return info.definition == definition; });
    return definition && found != infos.end() ? &*found : nullptr;
}
// An entry matches by the name of its definition or by its own override; the first match in
// configured order wins. Empty overrides are ignored, so that an empty name does not find every
// entry without one.
template <typename Info>
Info *Find(std::vector<Info> &infos, std::string_view name) {
    const auto found = std::ranges::find_if(infos, [&](const Info &info) {
        return (info.definition && info.definition->Name() == name) ||
               (!info.nameOverride.empty() && info.nameOverride == name);
    });
    return found != infos.end() ? &*found : nullptr;
}

}

BlockDefInfo *BoardConfigInspector::FindBlockDefInfo(const MatchGame::BlockDefinition *definition) {
    return Find(blockDefinitions, definition);
}
BlockDefInfo *BoardConfigInspector::FindBlockDefInfo(std::string_view name) { return Find(blockDefinitions, name); }
ModifierDefInfo *BoardConfigInspector::FindModifierDefInfo(const MatchGame::ModifierDefinition *definition) {
    return Find(modifierDefinitions, definition);
}
ModifierDefInfo *BoardConfigInspector::FindModifierDefInfo(std::string_view name) {
    return Find(modifierDefinitions, name);
}
// Blocks come before modifiers, so a name used by both leads to the block.
BoardElementInfo *BoardConfigInspector::FindBoardElementInfo(std::string_view name) {
    if (BlockDefInfo *const block = FindBlockDefInfo(name))
        return block;
    return FindModifierDefInfo(name);
}

// The tile settings are an element of their own in neither list, so they need a separate call.
void BoardConfigInspector::ClearAllBoardElementInspectors(int32_t groupHash) {
    for (BlockDefInfo &info : blockDefinitions)
        info.DestroyInspectors(groupHash);
    for (ModifierDefInfo &info : modifierDefinitions)
        info.DestroyInspectors(groupHash);
    tileEditSettings.DestroyInspectors(groupHash);
}

// Builds the list item for an element, or returns null if it cannot be shown. An element without a
// definition needs a name override and appears under it. For the others an icon override comes
// first, and only without one is the variant consulted.
BoardConfigInspector::Item BoardConfigInspector::GetBoardElementItemDescription(BoardElementInfo *info,
                                                                                std::optional<Vector2> preferredSize,
                                                                                int32_t variantIndex) {
    constexpr Vector2 sizeWithoutSprite(64, 64);
    if (!info)
        return nullptr;
    if (!info->Definition())
        return info->nameOverride.empty()
                   ? nullptr
                   : std::make_shared<Norvex::IconListItem>(info->nameOverride, info->iconOverride.Get(), info);
    Sprite *icon = info->iconOverride.Get();
    if (!icon) {
        const MatchGame::VariantData *const variant = info->GetVariant(variantIndex);
        if (!variant)
            return nullptr;
        icon = variant->view ? variant->view->Sprite() : nullptr;
        // With this setting a picture drawn for the element replaces the sprite of the variant's
        // view.
        if (info->IsSettingEnabled(BoardElementInfo::SettingFlags::UseRenderTexture)) {
            // The caller's size comes first, then that of the view's sprite, and 64 by 64 if there
            // is neither.
            Vector2 size = preferredSize ? *preferredSize : icon ? icon->Rect().Size() : sizeWithoutSprite;
            Color color = Color::Clear;
            icon = BoardEditingUtil::CreatePrimaryBoardElementSprite(*info, size, color, variantIndex);
        }
    }
    if (!icon)
        return nullptr;
    // The item is identified by the definition's name, while the user sees the name set on the
    // next line.
    auto item = std::make_shared<Norvex::IconListItem>(info->Definition()->Name(), icon, info);
    item->localizedName = info->Name();
    return item;
}

// Collects the elements that have the given setting, sorts them by zone and name, and can put
// separators between the zones.
std::shared_ptr<Norvex::IconList> BoardConfigInspector::GetBoardElementList(BoardElementInfo::SettingFlags flags,
                                                                            bool modifiers, bool separators, bool tile,
                                                                            std::optional<Vector2> preferredSize) {
    std::vector<Item> found;
    const auto add = [&](BoardElementInfo &info) {
        if (!info.IsSettingEnabled(flags))
            return;
        // Elements without an item, for instance because they have no icon, are left out of the
        // list.
        if (Item item = GetBoardElementItemDescription(&info, preferredSize))
            found.push_back(std::move(item));
    };
    if (modifiers)
        std::ranges::for_each(modifierDefinitions, add);
    else
        std::ranges::for_each(blockDefinitions, add);
    // The entry for tiles belongs among the blocks, so a list of modifiers never has it.
    if (tile && !modifiers)
        add(tileEditSettings);

    // Works only for items that carry an element as their data. Separators do not, which is why
    // they are added after the sorting.
    const auto zoneOf = [](const Item &item) { return item->DataAs<BoardElementInfo *>()->listZone; };
    // Within a zone the names are compared by the rules of the culture; elements with equal names
    // keep their configured order.
    std::ranges::stable_sort(found, [&](const Item &a, const Item &b) {
        return zoneOf(a) != zoneOf(b) ? zoneOf(a) < zoneOf(b) : CompareCulture(a->ShownName(), b->ShownName()) < 0;
    });
    std::vector<Item> items;
    ElementGroupZone zone = ElementGroupZone::Z1;
    for (Item &item : found) {
        // The exchange yields the zone of the previous item and stores that of this one. If two
        // items of zone Z1 are followed by one of another zone, the separator goes before the
        // third. The exchange stands first in the condition, so the zone is tracked even without
        // separators.
        if (std::exchange(zone, zoneOf(item)) != zoneOf(item) && separators) {
            items.push_back(std::make_shared<Norvex::IconListItem>(std::string(Norvex::comboSeparator)));
            items.back()->isSeparator = true;
        }
        items.push_back(std::move(item));
    }
    return std::make_shared<Norvex::IconList>(std::move(items));
}

// --- Lists from game hooks ---

const std::map<std::string, Ref<MatchGame::TileMetaDataId>> &BoardConfigInspector::TILE_META_DATA_DB() {
    struct Table {
        Table() {
            // The entry for no selection maps to null. It is the only one if there is no
            // configuration or no board definition.
            byName[std::string(PexlarUtils::NULL_COMBO_SELECTION)] = nullptr;
            const BoardConfigInspector *const config = Current();
            const MatchGame::BoardDefinition *const board = config ? config->FirstBoardDefinition() : nullptr;
            for (const auto &id : board ? board->tileMetaDataIds : std::vector<Ref<MatchGame::TileMetaDataId>>()) {
                if (id)
                    byName.emplace(id->Name(), id);
            }
        }
        std::map<std::string, Ref<MatchGame::TileMetaDataId>> byName;
    };
    static constinit ProcessWide<Table> table;
    return table.Get().byName;
}

// Reads a list of texts from the static member that a hook of the configuration names. The pointer
// to member selects the hook, so both booster lists share this code. Whatever fails on the way, be
// it a missing configuration, an invalid hook, an unknown namespace or a result that is no list,
// gives a list with one empty text. A list that is read successfully may be empty.
static std::vector<std::string> ReadTexts(PexlarFuncRPC BoardConfigInspector::RPCs::*list, bool useProperty) {
    const std::vector<std::string> unknown{""};
    const BoardConfigInspector *const config = BoardConfigInspector::Current();
    if (!config || !(config->rpcDefs.*list).IsValid())
        return unknown;
    const PexlarFuncRPC &descriptor = config->rpcDefs.*list;
    // Current has returned a configuration, so the instance is known to exist here.
    const auto *const name = PexlarConfig::Instance()->MainConfig()->namespaces.FindNamespace(descriptor.funcNamespace);
    if (!name)
        return unknown;
    const BindingFlags flags = useProperty ? BindingFlags::GetProperty : BindingFlags::Default;
    const PexlarError result = PexlarUtils::RetrieveStaticField(name->FullNamespace(), descriptor.funcName, flags);
    if (!result.NoError() || !result.data.IsList())
        return unknown;
    std::vector<std::string> texts;
    // Each entry is converted, so the member need not hold plain strings.
    for (const Value &text : result.data.AsList())
        texts.push_back(Convert<std::string>(text));
    return texts;
}
std::vector<std::string> BoardConfigInspector::PreGameBoosters(bool useProperty) {
    return ReadTexts(&RPCs::pregameBoosterListRPC, useProperty);
}
std::vector<std::string> BoardConfigInspector::InGameBoosters(bool useProperty) {
    return ReadTexts(&RPCs::ingameBoosterListRPC, useProperty);
}
// Falls back to a single empty text without a configuration, as the booster lists do.
std::vector<std::string> BoardConfigInspector::AvailableLevelTypeTags() {
    const BoardConfigInspector *const config = Current();
    return config ? config->levelTypeTags : std::vector<std::string>{""};
}

// Returns null if no workbench configuration exists, so callers have to check.
const AssetTypeInfo *BoardConfigInspector::LevelAssetTypeInfo() const {
    const PexlarConfig *const workbench = PexlarConfig::Instance();
    return workbench ? workbench->MainConfig()->GetAssetTypeInfo(levelDefinitionTypeName) : nullptr;
}

void BoardConfigInspector::RPCs::Describe(TypeDescription<RPCs> type) {
    type.Fields<&RPCs::AddBlockCallback, &RPCs::RemoveBlockCallback, &RPCs::SyncDefinitionsCallback,
                &RPCs::pregameBoosterListRPC, &RPCs::ingameBoosterListRPC, &RPCs::CustomBoardPostLoadRPC,
                &RPCs::FixupBoardViewer>();
}
void BoardConfigInspector::BoardDefInfo::Describe(TypeDescription<BoardDefInfo> type) {
    // The member type is stored under the key "name"; changing that key would lose the value in
    // existing data.
    type.Field<&BoardDefInfo::type>("name").Fields<&BoardDefInfo::boardDefinitions>();
}
// The block list is not described, because Initialize derives it from blockListJson. The text
// sources offer the static lists under the names given here. The booster functions have an
// optional parameter and need a lambda around them, while AvailableLevelTypeTags takes none and
// can be passed by address.
void BoardConfigInspector::Describe(TypeDescription<BoardConfigInspector> type) {
    type.Base<PexlarAbstractConfig>()
        .Fields<&BoardConfigInspector::minBoardSize, &BoardConfigInspector::maxBoardSize,
                &BoardConfigInspector::rpcDefs, &BoardConfigInspector::boardDefinitions,
                &BoardConfigInspector::defaultBoardDepth, &BoardConfigInspector::levelDefinitionTypeName,
                &BoardConfigInspector::levelTypeTags, &BoardConfigInspector::blockDefinitions,
                &BoardConfigInspector::modifierDefinitions, &BoardConfigInspector::tileEditSettings,
                &BoardConfigInspector::overlaySettings, &BoardConfigInspector::goalSettings,
                &BoardConfigInspector::boardInspectorUiSettings, &BoardConfigInspector::boardViewerFixups,
                &BoardConfigInspector::abstractsLevelsSettings, &BoardConfigInspector::blockListJson,
                &BoardConfigInspector::ganLevelGenerationSettings, &BoardConfigInspector::blockRemapGroup,
                &BoardConfigInspector::sharedSpawners, &BoardConfigInspector::sharedColorFactories>()
        .Mark(TextSources{{{"PreGameBoosters", {[] { return PreGameBoosters(); }}},
                           {"InGameBoosters", {[] { return InGameBoosters(); }}},
                           {"AvailableLevelTypeTags", {&AvailableLevelTypeTags}}}});
}
DESCRIBED_TYPE(PexlarConfigBoardInspector, "LevelEditor.PexlarConfigBoardInspector")
}

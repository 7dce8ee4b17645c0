/*
 * Turns blocks and spawners into choices for inspector fields, and turns the user's choice back
 * into an asset. A field holds only a name: AddTo writes the name of the current asset and offers
 * the list, and Choose later reads the name and looks up the asset that it stands for. Null takes
 * part under the name NULL_COMBO_SELECTION. Names therefore have to be unique within a list. The
 * spawners are known only after AddTo, so Choose must run on the same SpawnerChoices object.
 */
#include "LevelEditor/Board/Mechanics/ConfigFields.h"

#include "Engine/UI/Desktop/DesktopStyle.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Inspectors/AbstractInspectorController.h"
#include "LevelEditor/Workbench/SharedValues.h"

namespace LevelEditor {

// AddTo and Choose must both use this name for null, since Choose recognises an untouched field by
// comparing names.
static std::string NameOrNone(const MatchGame::NamedAsset *asset) {
    return asset ? asset->Name() : std::string(PexlarUtils::NULL_COMBO_SELECTION);
}
static Sprite *DefaultIcon() { return PexlarConfig::Instance()->MainConfig()->uiSettings.defaultIcon.Get(); }

// Without a config, or without an entry for the label, the tooltip is empty.
std::string ConfigFields::TooltipFor(std::string_view label) const {
    return config ? config->GetTooltip(tooltipSection, label).value_or("") : "";
}

// --- Blocks ---

BlockDefinitionChoices::BlockDefinitionChoices(PexlarConfigBoardInspector *config, ElementSettingFlags flags)
    : config(config), blocks(std::make_shared<Norvex::IconList>()) {
    // Without a config, the choices stay the empty list made above, so `blocks` can be used
    // without a null check.
    const auto elements = config ? config->GetBoardElementList(flags) : blocks;
    for (const auto &element : *elements) {
        // The list arrives with a BoardElementInfo in each item's data, but First and Choose read
        // a Ref to a definition, so the data is replaced here. The flags have to select blocks: an
        // element of another kind would keep its old data.
        const auto *const info = dynamic_cast<const BlockDefInfo *>(element->DataAs<BoardElementInfo *>());
        if (info)
            element->data = info->definition;
    }
    blocks = elements;
}

Ref<MatchGame::BlockDefinition> BlockDefinitionChoices::First() const {
    return blocks->IsEmpty() ? nullptr : (*blocks)[0]->DataAs<Ref<BlockDefinition>>();
}

void BlockDefinitionChoices::AddTo(ConfigFields &fields, std::string_view label,
                                   const Ref<BlockDefinition> &current) const {
    fields.AddChoice(label, NameOrNone(current.Get()), blocks);
}

bool BlockDefinitionChoices::Choose(const ListViewGenericData &list, std::string_view label,
                                    Ref<BlockDefinition> &current) const {
    const std::string *const name = ValueIn<std::string>(list, label);
    if (!name || *name == NameOrNone(current.Get()))
        return false;
    // The first block with the name wins. A name that isn't in the list leaves current as it is,
    // which keeps a block that the list doesn't offer.
    for (const auto &block : *blocks) {
        if (block->name != *name)
            continue;
        current = block->DataAs<Ref<BlockDefinition>>();
        return true;
    }
    return false;
}

Sprite *BlockDefinitionChoices::IconOf(const BlockDefinition *definition) const {
    const BlockDefInfo *const info = config && definition ? config->FindBlockDefInfo(definition) : nullptr;
    if (!info)
        return DefaultIcon();
    // An override comes before the sprite that is made from the block itself.
    if (info->iconOverride)
        return info->iconOverride.Get();
    Vector2 size(48, 48);
    Color color = Color::White;
    return BoardEditingUtil::CreatePrimaryBoardElementSprite(*info, size, color);
}

// --- Spawners ---

void SpawnerChoices::AddTo(ConfigFields &fields, const Spawner &current, AbstractInspectorController &inspector) {
    const DataAsset *const asset = inspector.assetToEdit.Get();
    // Besides adding the field, this returns the spawners by name. They are kept because Choose
    // gets only the name back.
    availableSpawners = BoardEditingUtil::AddSpawnerGenericDataField<BoardEditingUtil::SpawnersByName>(
        asset, fields.items, NameOrNone(current.Get()),
        {.label = std::string(FIELD_SPAWNER_FACTORY),
         .tooltipSection = fields.TooltipSection(),
         .dialogParent = inspector.GetTransform(),
         .parentInspector = &inspector,
         .prefix = BoardEditingUtil::GetBoardPrefix(asset)});
}

bool SpawnerChoices::Choose(const ListViewGenericData &list, Spawner &current) const {
    const std::string *const name = ValueIn<std::string>(list, FIELD_SPAWNER_FACTORY);
    if (!name || *name == NameOrNone(current.Get()))
        return false;
    const auto found = availableSpawners.find(*name);
    // An unknown name is refused, so that it can't clear the spawner by mistake. Only the name for
    // "none" may lead to null below.
    if (found == availableSpawners.end() && *name != PexlarUtils::NULL_COMBO_SELECTION)
        return false;
    current = found == availableSpawners.end() ? nullptr : found->second;
    return true;
}

std::string SpawnerChoices::NameOf(int index, const Spawner &spawner) {
    return spawner ? Format("{0} ({1})", spawner->Name(), index) : NameOrNone(nullptr);
}

Sprite *SpawnerChoices::IconOf(const Spawner &spawner) {
    const AssetTypeInfo *const type = PexlarConfig::Instance()->MainConfig()->GetAssetTypeInfo(spawner.Get());
    return type && type->icon ? type->icon.Get() : DefaultIcon();
}

Color SpawnerChoices::IconColor() { return Norvex::DesktopStyle::Current().colors.dimText; }

}

/*
 * Gives palette elements their shown names, the first data entry of a variant and their
 * inspectors, and describes the element types with their fields. Inspectors are kept in a map by
 * the panel's groupHash: the first show makes them from the templates, later shows move and
 * activate the same ones, and destroying them drops the map entry, so that the next show starts
 * from the templates again.
 */
#include "LevelEditor/Board/BoardElementInfo.h"

#include "Foundation/Describe.h"
#include "Hostside/Scene/Instantiate.h"
#include "LevelEditor/Board/AbstractBoardElementInspectorController.h"

#include <algorithm>

namespace LevelEditor {

namespace {

// Calling front() on an empty vector is undefined, so a variant without data gives null just like
// a missing variant. The result points into the variant's own list and is valid only while that
// list stays unchanged.
const MatchGame::VariantData *FirstDataOf(const MatchGame::VariantDefinition *variant) {
    return variant && !variant->data.empty() ? &variant->data.front() : nullptr;
}

// The override wins even if there is a definition. With neither of them the name is empty, so
// callers must cope with an element that has no name.
std::string ShownNameOf(const BoardElementInfo &info) {
    if (!info.nameOverride.empty())
        return info.nameOverride;
    return info.Definition() ? info.Definition()->Name() : "";
}

}

// Placeable | Spawnable is 3. An element with only Spawnable (2) gives 2 & 3 = 2 and so counts as
// enabled, while one with only Seekable (16) gives 0. An empty list enables nothing.
bool BoardElementInfo::IsSettingEnabled(SettingFlags flags) const {
    return std::ranges::any_of(settingFlags, [&](SettingFlags own) { return int32_t(own) & int32_t(flags); });
}

const BoardElementInfo::Inspectors *BoardElementInfo::ShowInspectors(Transform *parent, int32_t groupHash) {
    // An existing entry is used as it is. Changes to inspectorTemplates reach a panel only after
    // DestroyInspectors has erased its entry.
    if (const auto known = inspectorInstancesDB.find(groupHash); known != inspectorInstancesDB.end()) {
        for (const auto &inspector : known->second) {
            if (!inspector)
                continue;
            inspector->GetTransform()->SetParent(parent, false);
            inspector->Host()->SetActive(true);
        }
        return &known->second;
    }
    // Tested before the map is written to, because operator[] below would leave an empty entry,
    // and the next call would then return an empty list instead of null.
    if (inspectorTemplates.empty())
        return nullptr;
    // A std::map keeps its elements in place when others are added, so the returned pointer stays
    // valid while more panels get inspectors. It ends with DestroyInspectors for the same hash.
    Inspectors &made = inspectorInstancesDB[groupHash];
    for (const auto &inspectorTemplate : inspectorTemplates) {
        if (!inspectorTemplate)
            continue;
        made.push_back(Instantiate(inspectorTemplate, parent));
        made.back()->Host()->SetActive(true);
    }
    return &made;
}

void BoardElementInfo::DestroyInspectors(int32_t groupHash) {
    const auto known = inspectorInstancesDB.find(groupHash);
    if (known == inspectorInstancesDB.end())
        return;
    for (const auto &inspector : known->second) {
        if (inspector)
            Destroy(inspector->Host());
    }
    // Erased only after the loop, which still reads the list. Pointers that ShowInspectors
    // returned for this hash are invalid from here on.
    inspectorInstancesDB.erase(known);
}

const MatchGame::VariantData *BlockDefInfo::GetVariant(int32_t index) const {
    return definition ? FirstDataOf(definition->TryGetVariant(index)) : nullptr;
}
std::string BlockDefInfo::Name() const { return ShownNameOf(*this); }
// The transformator is optional. An element without one has nothing to prepare.
void BlockDefInfo::Initialize() const {
    if (blockTransformator)
        blockTransformator->Initialize();
}

const MatchGame::VariantData *ModifierDefInfo::GetVariant(int32_t) const {
    return definition ? FirstDataOf(definition->Variant()) : nullptr;
}
std::string ModifierDefInfo::Name() const { return ShownNameOf(*this); }

using Flags = ElementSettingFlags;
DESCRIBED_ENUM(Flags, "LevelEditor.ElementSettingFlags", {"Placeable", Flags::Placeable},
               {"Spawnable", Flags::Spawnable}, {"UseRenderTexture", Flags::UseRenderTexture},
               {"CanBePrimaryGoal", Flags::CanBePrimaryGoal}, {"Seekable", Flags::Seekable},
               {"DelayRenderTexture", Flags::DelayRenderTexture},
               {"UseIconOverrideForVariant", Flags::UseIconOverrideForVariant},
               {"CanBeSecondaryGoal", Flags::CanBeSecondaryGoal}, {"AbstractsBlocker", Flags::AbstractsBlocker})

using Zone = ElementGroupZone;
DESCRIBED_ENUM(Zone, "LevelEditor.ElementGroupZone", {"Z1", Zone::Z1}, {"Z2", Zone::Z2}, {"Z3", Zone::Z3},
               {"Z4", Zone::Z4}, {"Z5", Zone::Z5}, {"Z6", Zone::Z6}, {"Z7", Zone::Z7}, {"Z8", Zone::Z8},
               {"Z9", Zone::Z9}, {"Z10", Zone::Z10})

using Unroll = VariantUnrollMethod;
DESCRIBED_ENUM(Unroll, "LevelEditor.VariantUnrollMethod", {"Standard", Unroll::Standard},
               {"Standard_OneVariant_First", Unroll::Standard_OneVariant_First},
               {"Standard_AllVariant_LastData", Unroll::Standard_AllVariant_LastData},
               {"Standard_OneVariant_LastData", Unroll::Standard_OneVariant_LastData},
               {"VariantDataAsBitFlag", Unroll::VariantDataAsBitFlag},
               {"VariantDataFilledSingleItem", Unroll::VariantDataFilledSingleItem}, {"Custom", Unroll::Custom})

void BlockTransformator::Describe(TypeDescription<BlockTransformator> type) { type.Base<DataAsset>().Abstract(); }
DESCRIBED_TYPE(BlockTransformator, "LevelEditor.BlockTransformator")

void BoardElementInfo::Describe(TypeDescription<BoardElementInfo> type) {
    using Self = BoardElementInfo;
    // DebugListPos and inspectorInstancesDB are left out of the description. The map is filled
    // while panels are shown and holds live objects of those panels.
    type.Fields<&Self::unrollMethod, &Self::inspectorTemplates, &Self::iconOverride, &Self::nameOverride,
                &Self::settingFlags, &Self::dependentConfigs, &Self::dependentAssets, &Self::listZone,
                &Self::variantOverlayRPC, &Self::maxAllowed, &Self::levelNumIntroduced>();
}
void BlockDefInfo::Describe(TypeDescription<BlockDefInfo> type) {
    type.Base<BoardElementInfo>()
        .Fields<&BlockDefInfo::definition, &BlockDefInfo::renderOffset, &BlockDefInfo::dataFields,
                &BlockDefInfo::blockTransformator>();
}
void ModifierDefInfo::Describe(TypeDescription<ModifierDefInfo> type) {
    type.Base<BoardElementInfo>().Fields<&ModifierDefInfo::definition, &ModifierDefInfo::objectLayer>();
}
void TileEditSettings::Describe(TypeDescription<TileEditSettings> type) {
    // The base is BlockDefInfo and not BoardElementInfo, so tiles also get the definition, offset,
    // data fields and transformator of a block.
    type.Base<BlockDefInfo>()
        .Fields<&TileEditSettings::supportedDirections, &TileEditSettings::allowGravityEditing,
                &TileEditSettings::allowLiquidEditing>();
}

}

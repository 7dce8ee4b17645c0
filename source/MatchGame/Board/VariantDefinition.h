#pragma once

#include "MatchGame/Board/BlockData.h"
#include "MatchGame/Board/ViewTypes.h"

#include "Foundation/Geometry.h"
#include "Foundation/Random.h"

namespace MatchGame {

// How a variant's hit points choose which of its entries are shown. Except with Serial, only entries whose bit is set
// in displayFlag take part.
enum class DisplayType : int32_t {
    // Only the entry for the current hit points is shown. The first entry is for the fewest.
    Serial,
    // The entries of the variant's data are shown together, each until its own hit points are lost.
    Parallel,
    // At full hit points no entry is shown. As hit points are lost, one entry after the other appears and stays.
    ParallelInverse,
    // One chosen entry is shown.
    Switch
};

struct VariantData {
    Ref<EffectorDefinition> breakEffector;
    Ref<BlockView> enabledView;
    Ref<BlockView> view;
    // This entry's part of the variant's hit points.
    int32_t hp = 0;
    bool hideContainedBlocks = false;
    static void Describe(TypeDescription<VariantData> type);
};

// Returns the legacy view if there is one and the configuration asks for it.
const Norvex::View *ChooseDoober(const Ref<Norvex::View> &usual, const Ref<Norvex::View> &legacy);

// A variant that a block or a modifier can have, such as one colour of a plain piece.
class VariantDefinition : public NamedAsset {
public:
    static constexpr std::string_view ANY_VARIANT = "AnyVariant";
    static constexpr std::string_view RANDOM_VARIANT = "RandomVariant";

    DisplayType displayType = DisplayType::Serial;
    bool hasColor = false;
    // The variant's index among those of its block.
    int32_t index = -1;
    Vector2Int gridSize = Vector2Int::One;
    std::vector<VariantData> data;
    // The fields with which every variant of this kind starts.
    std::vector<BlockDataField> dataFields;
    // Fields that are only read from this definition, not copied into each Variant.
    std::vector<BlockDataField> referenceDataFields;
    Ref<BlockView> baseView;
    Ref<Norvex::View> doober;
    Ref<Norvex::View> legacyDoober;
    int32_t breakSoundIndex = -1;

    // What flies to the goal when the variant is collected.
    const Norvex::View *Doober() const { return ChooseDoober(doober, legacyDoober); }

    static void Describe(TypeDescription<VariantDefinition> type);
};

// A kind of layer that covers a block, such as ice.
class ModifierDefinition : public NamedAsset {
public:
    Ref<VariantDefinition> variant;
    // Used in place of `variant` if the configuration chooses one of them.
    std::vector<Ref<VariantDefinition>> variantOptions;

    const VariantDefinition *Variant() const {
        const bool isOption =
            option >= 0 && static_cast<size_t>(option) < variantOptions.size() && variantOptions[option];
        return isOption ? variantOptions[option].Get() : variant.Get();
    }
    // Called with the configured index when a board is made. An index outside the options chooses none of them.
    void ChooseVariant(int32_t optionIndex) { option = optionIndex; }

    static void Describe(TypeDescription<ModifierDefinition> type);

private:
    int32_t option = -1;
};

}

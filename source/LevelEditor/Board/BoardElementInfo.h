#pragma once

#include "Hostside/Drawing/Sprite.h"
#include "Hostside/Scene/Component.h"
#include "LevelEditor/Plugins/PexlarFuncRPC.h"
#include "MatchGame/Board/BlockDefinition.h"
#include "MatchGame/Board/Directions.h"
#include "MatchGame/Levels/AbstractsConfig.h"

#include <map>

namespace LevelEditor {

class AbstractBoardElementInspectorController;

// Settings of an element, as bits. Lists ask for elements that have any of the given bits.
enum class ElementSettingFlags : int32_t {
    Placeable = 1,
    Spawnable = 2,
    // The icon is a picture of the element's view, not its sprite.
    UseRenderTexture = 4,
    CanBePrimaryGoal = 8,
    Seekable = 16,
    // The picture of the view may be taken in a later frame.
    DelayRenderTexture = 32,
    // All variants have the icon of iconOverride.
    UseIconOverrideForVariant = 64,
    CanBeSecondaryGoal = 128,
    AbstractsBlocker = 256
};
constexpr ElementSettingFlags operator|(ElementSettingFlags a, ElementSettingFlags b) {
    return ElementSettingFlags(int32_t(a) | int32_t(b));
}

// The groups of a palette, with a line between them.
enum class ElementGroupZone : int32_t { Z1, Z2, Z3, Z4, Z5, Z6, Z7, Z8, Z9, Z10 };

// How the variants of an element become buttons. Variants without data get no button.
enum class VariantUnrollMethod : int32_t {
    // A button for each data entry of each variant.
    Standard = 0,
    // One button, for the first entry in the first variant's data.
    Standard_OneVariant_First = 1,
    // A button for each variant, with its last data entry.
    Standard_AllVariant_LastData = 2,
    // One button, for the last entry in the first variant's data.
    Standard_OneVariant_LastData = 3,
    // A button for each combination of a variant's data entries.
    VariantDataAsBitFlag = 10,
    // One button for all variants together.
    VariantDataFilledSingleItem = 30,
    // One button, for the first variant. The others are chosen in the element's own inspectors.
    Custom = 100
};

// Turns and mirrors blocks together with their board (see BlockTransformators.h).
class BlockTransformator : public DataAsset {
public:
    virtual void Initialize() {}
    // Returns the block itself, or a new block that is to replace it. Degrees are clockwise: 90, 180 or 270.
    virtual MatchGame::BlockModel &Rotate(MatchGame::BoardModel &board, MatchGame::BlockModel &block,
                                          int32_t degrees) = 0;
    virtual MatchGame::BlockModel &Mirror(MatchGame::BoardModel &board, MatchGame::BlockModel &block,
                                          MatchGame::AbstractsConfig::Mirror mirror) = 0;

    // Throws an OutOfRangeError for other degrees than 90, 180 and 270.
    static int32_t NumberOfClockwiseRotations(int32_t degrees);
    static void Describe(TypeDescription<BlockTransformator> type);
};

// What the board editor knows of something that can stand on a board.
struct BoardElementInfo {
    using SettingFlags = ElementSettingFlags;
    using GroupZone = ElementGroupZone;
    using Inspectors = std::vector<Ref<AbstractBoardElementInspectorController>>;

    VariantUnrollMethod unrollMethod = VariantUnrollMethod::Standard;
    // Shown while the element is selected.
    Inspectors inspectorTemplates;
    Ref<Sprite> iconOverride;
    std::string nameOverride;
    std::vector<SettingFlags> settingFlags{SettingFlags::Placeable};
    // A level with this element gets a copy of each of these, unless it has a configuration of the same type.
    std::vector<Ref<MatchGame::ConfigDefinition>> dependentConfigs;
    // Assets that are added to a level with this element. They are not copied: all levels share them.
    std::vector<Ref<DataAsset>> dependentAssets;
    GroupZone listZone = GroupZone::Z2;
    // Called with (label, block data), to write a text onto the button of a variant.
    PexlarFuncRPC variantOverlayRPC;
    // How many a board may have. Below 1 there is no limit.
    int32_t maxAllowed = -1;
    int32_t levelNumIntroduced = 1;

    // Index in the configuration's list of blocks or of modifiers.
    int32_t DebugListPos = 0;
    // The element's inspectors in each panel that has shown it, by the panel's groupHash (see ShowInspectors).
    std::map<int32_t, Inspectors> inspectorInstancesDB;

    virtual ~BoardElementInfo() = default;

    virtual const MatchGame::NamedAsset *Definition() const { return nullptr; }
    // Returns the first VariantData of the variant with this index; null if there is none.
    virtual const MatchGame::VariantData *GetVariant(int32_t index) const { return nullptr; }
    virtual int32_t LayerIndex() const { return 0; }
    virtual std::string Name() const = 0;

    // Whether any of the bits is set.
    bool IsSettingEnabled(SettingFlags flags) const;
    // Shows the element's inspectors below `parent` and returns them, or null if it has none. Each panel has inspectors
    // of its own, made at its first call; groupHash tells the panels apart.
    const Inspectors *ShowInspectors(Transform *parent, int32_t groupHash);
    void DestroyInspectors(int32_t groupHash);

    static void Describe(TypeDescription<BoardElementInfo> type);

protected:
    BoardElementInfo() = default;
    BoardElementInfo(const BoardElementInfo &) = default;
    BoardElementInfo(BoardElementInfo &&) = default;
    BoardElementInfo &operator=(const BoardElementInfo &) = default;
    BoardElementInfo &operator=(BoardElementInfo &&) = default;
};

struct BlockDefInfo : BoardElementInfo {
    Ref<MatchGame::BlockDefinition> definition;
    // Shifts the view when its picture is taken.
    Vector2 renderOffset;
    Ref<BlockTransformator> blockTransformator;
    // Fields that blocks may have beside those of their definition, each with the value that the game takes if it is
    // missing.
    std::vector<MatchGame::BlockDataField> dataFields;

    const MatchGame::NamedAsset *Definition() const override { return definition.Get(); }
    const MatchGame::VariantData *GetVariant(int32_t index) const override;
    int32_t LayerIndex() const override { return definition ? definition->DefaultDepth() : 0; }
    std::string Name() const override;
    void Initialize() const;

    static void Describe(TypeDescription<BlockDefInfo> type);
};

struct ModifierDefInfo : BoardElementInfo {
    Ref<MatchGame::ModifierDefinition> definition;
    // Layer of the blocks that can get the modifier.
    int32_t objectLayer = 0;

    const MatchGame::NamedAsset *Definition() const override { return definition.Get(); }
    // The index is ignored, as a modifier has one variant.
    const MatchGame::VariantData *GetVariant(int32_t index) const override;
    std::string Name() const override;

    static void Describe(TypeDescription<ModifierDefInfo> type);
};

// The board editor's settings for tiles, which it treats as elements, too.
struct TileEditSettings : BlockDefInfo {
    // Directions that spawners and gravity may have.
    std::vector<MatchGame::Directions::Key> supportedDirections;
    bool allowGravityEditing = false;
    bool allowLiquidEditing = false;

    static void Describe(TypeDescription<TileEditSettings> type);
};

}

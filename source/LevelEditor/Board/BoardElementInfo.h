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

// What an element may be used for: bits. Lists of elements ask for those that have any of theirs.
enum class ElementSettingFlags : int32_t {
    Placeable = 1,
    Spawnable = 2,
    // Its picture is taken of its view, not of its sprite.
    UseRenderTexture = 4,
    CanBePrimaryGoal = 8,
    Seekable = 16,
    // That picture may come later.
    DelayRenderTexture = 32,
    // All variants have the icon that is given here.
    UseIconOverrideForVariant = 64,
    CanBeSecondaryGoal = 128,
    AbstractsBlocker = 256
};
constexpr ElementSettingFlags operator|(ElementSettingFlags a, ElementSettingFlags b) {
    return ElementSettingFlags(int32_t(a) | int32_t(b));
}

// The groups of a palette, with a line between them.
enum class ElementGroupZone : int32_t { Z1, Z2, Z3, Z4, Z5, Z6, Z7, Z8, Z9, Z10 };

// How the variants of an element become buttons. Variants without data have none.
enum class VariantUnrollMethod : int32_t {
    // One for each entry of each variant.
    Standard = 0,
    // Only the first entry of the first variant, which is chosen at once.
    Standard_OneVariant_First = 1,
    // One for each variant, with its last entry.
    Standard_AllVariant_LastData = 2,
    // Only the last entry of the first variant, which is chosen at once.
    Standard_OneVariant_LastData = 3,
    // One for each choice among the entries of a variant.
    VariantDataAsBitFlag = 10,
    // One for all variants together.
    VariantDataFilledSingleItem = 30,
    // One for the first variant. The element's own inspectors do the rest.
    Custom = 100
};

// How blocks turn when their board is turned or mirrored (see BlockTransformators.h).
class BlockTransformator : public DataAsset {
public:
    virtual void Initialize() {}
    // The block itself, or a new one that is to take its place. Degrees are clockwise: 90, 180 or 270.
    virtual MatchGame::BlockModel &Rotate(MatchGame::BoardModel &board, MatchGame::BlockModel &block,
                                          int32_t degrees) = 0;
    virtual MatchGame::BlockModel &Mirror(MatchGame::BoardModel &board, MatchGame::BlockModel &block,
                                          MatchGame::AbstractsConfig::Mirror mirror) = 0;

    // An OutOfRangeError for other degrees.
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
    // A level with this element gets copies of these, as far as it has none of the type.
    std::vector<Ref<MatchGame::ConfigDefinition>> dependentConfigs;
    // It lists these: they are shared by all levels.
    std::vector<Ref<DataAsset>> dependentAssets;
    GroupZone listZone = GroupZone::Z2;
    // (label, block data): writes onto the button of a variant.
    PexlarFuncRPC variantOverlayRPC;
    // On one board. Below 1 there may be any number.
    int32_t maxAllowed = -1;
    int32_t levelNumIntroduced = 1;

    // Its place in its list.
    int32_t DebugListPos = 0;
    // By their owner, so that several can show the same element.
    std::map<int32_t, Inspectors> inspectorInstancesDB;

    virtual ~BoardElementInfo() = default;

    virtual const MatchGame::NamedAsset *Definition() const { return nullptr; }
    // The first entry of the variant; none without one.
    virtual const MatchGame::VariantData *GetVariant(int32_t index) const { return nullptr; }
    virtual int32_t LayerIndex() const { return 0; }
    virtual std::string Name() const = 0;

    // Any of them.
    bool IsSettingEnabled(SettingFlags flags) const;
    // Those of the owner; they are made at the first call. None where the element has no inspectors.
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
    // Of the view when its picture is taken.
    Vector2 renderOffset;
    Ref<BlockTransformator> blockTransformator;
    // That blocks may carry beside those of their definition, with what the game takes where there are none.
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
    // Of the block that gets it.
    int32_t objectLayer = 0;

    const MatchGame::NamedAsset *Definition() const override { return definition.Get(); }
    // The same for any index: a modifier has one variant.
    const MatchGame::VariantData *GetVariant(int32_t index) const override;
    std::string Name() const override;

    static void Describe(TypeDescription<ModifierDefInfo> type);
};

// The ground itself.
struct TileEditSettings : BlockDefInfo {
    // That spawners and gravity may have.
    std::vector<MatchGame::Directions::Key> supportedDirections;
    bool allowGravityEditing = false;
    bool allowLiquidEditing = false;

    static void Describe(TypeDescription<TileEditSettings> type);
};

}

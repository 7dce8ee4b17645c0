#pragma once

#include "LevelEditor/Board/AbstractBoardElementInspectorController.h"
#include "LevelEditor/Board/PexlarConfigBoardInspector.h"
#include "LevelEditor/Workbench/PexlarHotKeyMappingDefinition.h"

namespace Hostside {
class Button;
class Label;
}

namespace LevelEditor {

class PexlarHotKeyManager;

// Shows a button for each look that an element can have: the variants and stages of a block, the stages of a modifier,
// or the tile. The chosen look is stored in the GridCellInfo, and the element's own inspectors appear below.
class VariantsInspectorController final : public AbstractBoardElementInspectorController {
public:
    // Bit flags: which kinds of elements are shown.
    enum class Mode : int32_t { Block = 1, Modifier = 2, Tile = 4 };
    using BlockDataItem = std::shared_ptr<MatchGame::BlockData>;

    void Initialize(GridCellInfo &cell, PexlarConfigBoardInspector &config, RectTransform *container,
                    AbstractInspectorController *parentInspector = nullptr) override;

    void SelectBlock(Button &button, const BlockDataItem &data, BlockDefInfo &info);
    void SelectModifier(Button &button, const BlockDataItem &data);
    // Clicks the button as the user would. With disableDirectEdit the board isn't edited.
    void ClickButton(Button *button, bool disableDirectEdit);
    void ClickSelectedButton(bool disableDirectEdit);
    void HideAllBlockElementInspectors();
    void SetButtonVariantName(Button &button, const MatchGame::BlockData &data, bool updateLabel);

    void EnableHotKeyAction();
    void Deactivate();
    // The text is a digit: 1 chooses the first button, and 0 the tenth.
    void DoVariantShortCut(const std::string &text);

    // The index of the edited modifier on the block.
    int32_t modifierEditIdx = 0;
    // The height while the inspector isn't minimised.
    float defaultHeight = 0;
    // If false, the owner receives the digit keys, and calls DoVariantShortCut.
    bool takesDigits = true;

    // Describes the look for the user: "2 layers", or the name of the variant.
    static std::string DescribeLook(const MatchGame::BlockData &data);

    static void Describe(TypeDescription<VariantsInspectorController> type);

protected:
    void OnCreated() override;
    void OnDestroyed() override;

private:
    bool Shows(Mode mode) const { return (editMode & int32_t(mode)) != 0; }
    int32_t GroupHash() const { return int32_t(reinterpret_cast<uintptr_t>(this) >> 4); }

    void CreateBlockButtons();
    void CreateModifierButtons();
    void CreateTileButton();
    Button *CreateButton(const BlockDataItem &data);
    void WriteOverlay(Button &button, const BlockDataItem &data);
    void ShowInspectors(BoardElementInfo &info, bool asksEach);
    void ActivateObjectPickerBlockSelector(Button *button);
    void BecomeElement(GridCellInfo::ECellType type, Button &button);
    void SetHeight(float height);

    Ref<RectTransform> variantContainer;
    Ref<RectTransform> blockSelector2D;
    Ref<Label> variantNameLabel;
    Ref<Button> blockButtonTemplate;
    int32_t editMode = int32_t(Mode::Block) | int32_t(Mode::Modifier) | int32_t(Mode::Tile);

    std::vector<Ref<Button>> buttons;
    Ref<PexlarHotKeyManager> hotKeyManager;
    PexlarHotKeyMappingDefinition::ActionData variantSelectAction;
};

}

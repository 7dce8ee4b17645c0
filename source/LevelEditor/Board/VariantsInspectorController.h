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

// Shows each look that the element of a cell record can have as a button: the variants and stages of a block, the
// stages of a modifier, or the tile. The chosen one becomes the record's, and below it appear the inspectors that
// belong to the element. Digits choose by position.
class VariantsInspectorController final : public AbstractBoardElementInspectorController {
public:
    // Bits: which kinds of elements it shows.
    enum class Mode : int32_t { Block = 1, Modifier = 2, Tile = 4 };
    using BlockDataItem = std::shared_ptr<MatchGame::BlockData>;

    void Initialize(GridCellInfo &cell, PexlarConfigBoardInspector &config, RectTransform *container,
                    AbstractInspectorController *parentInspector = nullptr) override;

    void SelectBlock(Button &button, const BlockDataItem &data, BlockDefInfo &info);
    void SelectModifier(Button &button, const BlockDataItem &data);
    // As a click of the user, or without an edit of the board.
    void ClickButton(Button *button, bool disableDirectEdit);
    void ClickSelectedButton(bool disableDirectEdit);
    void HideAllBlockElementInspectors();
    void SetButtonVariantName(Button &button, const MatchGame::BlockData &data, bool updateLabel);

    void EnableHotKeyAction();
    void Deactivate();
    // The digit 1 is the first button, and 0 the tenth.
    void DoVariantShortCut(const std::string &text);

    // Which of the cell's modifiers is edited.
    int32_t modifierEditIdx = 0;
    // While nothing minimises it.
    float defaultHeight = 0;
    // Else whoever shows it hands them on.
    bool takesDigits = true;

    // For the user: "2 layers", or the name of the variant.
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

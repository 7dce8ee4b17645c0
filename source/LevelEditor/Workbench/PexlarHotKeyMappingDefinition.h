#pragma once

#include "Foundation/Asset.h"
#include "Hostside/Window/KeyCode.h"
#include "LevelEditor/Plugins/PexlarFuncRPC.h"

namespace Hostside {
class SceneObject;
}

namespace LevelEditor {

class PexlarHotKeyManager;

// The keys of the workbench, in groups called contexts. A tool attaches an action to a context, and switches the
// context on and off. The action gets a text that tells what the key stands for, such as "Rename" or a block's name.
//
// The user's settings may name a second such file, in his folder. Its keys replace those with the same text.
class PexlarHotKeyMappingDefinition final : public DataAsset {
public:
    // The contexts that the workbench's code knows: to pick a block, a modifier or a variant by name, to copy and
    // paste, to switch between placing and removing, to choose the layer to remove from, and to show or hide one.
    static constexpr std::string_view CONTEXT_BLOCKMAPPING = "BlockMapping";
    static constexpr std::string_view CONTEXT_MODIFIERMAPPING = "ModifierMapping";
    static constexpr std::string_view CONTEXT_VARIANTSELECTION = "VariantSelection";
    static constexpr std::string_view CONTEXT_COPYPASTE = "CopyPaste";
    static constexpr std::string_view CONTEXT_TOGGLEPLACEREMOVE = "TogglePlaceRemove";
    static constexpr std::string_view CONTEXT_REMOVELAYERSELECT = "RemoveLayerSelect";
    static constexpr std::string_view CONTEXT_TOGGLELAYER = "ToggleLayer";

    enum class KeyModifier : int32_t { None, Shift, OptionAlt, Control, Command };

    struct KeyData {
        KeyCode keyCodeStart = KeyCode::None;
        // The last key of a range. None if there is only the first.
        KeyCode keyCodeEnd = KeyCode::None;
        // The modifier that must be held; others may be held, too. With None, no modifier may be held.
        KeyModifier keyModifier = KeyModifier::None;
        // If true, the key only works while the tool's widget has the keyboard focus. No other tool gets the key then.
        bool needsFocus = false;

        static void Describe(TypeDescription<KeyData> type);
    };
    struct MappingData {
        // The argument for the action. For a range of keys, the pressed key's index is passed instead, from "0" on.
        std::string param;
        KeyData keyInfo;

        static void Describe(TypeDescription<MappingData> type);
    };
    // A described method of `objInstance`, called when a hot key is pressed. It is told what the key stands for, such
    // as "Rename".
    struct ActionData {
        PexlarFuncRPC actionRPC;
        Ref<Object> objInstance;

        // Calls the action. Returns whether there was anything to call.
        bool ExecuteAction(const std::string &param) const;
    };
    struct ContextData {
        std::string contextName;
        std::string description;
        std::vector<MappingData> keyActionMappings;
        // Set at run time, not saved.
        std::optional<ActionData> actionInfo;

        static void Describe(TypeDescription<ContextData> type);
    };

    // Gives the object a manager of these keys. A modal manager, for dialogs, only listens while exactly one dialog is
    // shown.
    PexlarHotKeyManager *Create(SceneObject *attachTo, bool modal = false);

    std::vector<ContextData> mappingContexts;

    static void Describe(TypeDescription<PexlarHotKeyMappingDefinition> type);
};

}

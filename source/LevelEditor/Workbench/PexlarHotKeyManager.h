#pragma once

#include "Hostside/Scene/Component.h"
#include "LevelEditor/Workbench/PexlarHotKeyMappingDefinition.h"

#include <map>
#include <set>
#include <span>

namespace LevelEditor {

// Listens to the keys of the active contexts, except while somebody types into a field. Each tab of the workbench has
// its own manager; the dialogs share one.
//
// Contexts are activated and deactivated at the next update. Those that the key map doesn't list are ignored.
class PexlarHotKeyManager final : public Component {
public:
    using Definition = PexlarHotKeyMappingDefinition;
    using KeyModifier = Definition::KeyModifier;

    static constexpr KeyCode MODIFIERS_SHIFT[] = {KeyCode::LeftShift, KeyCode::RightShift};
    static constexpr KeyCode MODIFIERS_CONTROL[] = {KeyCode::LeftControl, KeyCode::RightControl};
    static constexpr KeyCode MODIFIERS_OPTIONALT[] = {KeyCode::LeftAlt, KeyCode::RightAlt};
    static constexpr KeyCode MODIFIERS_COMMAND[] = {KeyCode::LeftCommand, KeyCode::RightCommand};
    static constexpr std::pair<KeyModifier, std::span<const KeyCode>> MODIFIER_MAP[] = {
        {KeyModifier::Command, MODIFIERS_COMMAND},
        {KeyModifier::OptionAlt, MODIFIERS_OPTIONALT},
        {KeyModifier::Control, MODIFIERS_CONTROL},
        {KeyModifier::Shift, MODIFIERS_SHIFT}};

    void Initialize(Definition *definition, bool modal);

    // Sets the action of the context's keys, in place of an earlier one.
    void RegisterContextAction(std::string_view contextName, Definition::ActionData actionData);
    void UnRegisterContextAction(std::string_view contextName, bool clearAction = true);
    void ActivateContext(std::string_view contextName);
    void DeactivateContext(std::string_view contextName);
    // Switches all contexts off at once. Their actions stay.
    void ClearAllContexts();

    // Handles the keys that need the keyboard focus. Called in each frame by the widget that has it; no other tool gets
    // these keys then.
    void HandleFocusedKeys();

    // Reads the key map again, with the user's changes. Actions stay, and so do active contexts.
    void OnKeyMappingChanged();
    // The user's own key map; null if the settings name none. If they name one that can't be loaded, tells the user,
    // and returns null.
    static Ref<Definition> GetCustomKeyMappingDef();

    static void Describe(TypeDescription<PexlarHotKeyManager> type);

protected:
    void OnStart() override;
    void OnDestroyed() override;

private:
    using ContextData = Definition::ContextData;

    void OnUpdate() override;
    bool MayListen() const;
    void HandleKeys(bool areFocused);

    std::map<std::string, ContextData, std::less<>> contextDB;
    std::set<std::string, std::less<>> activeContexts;
    std::set<std::string, std::less<>> contextsToActivate;
    std::set<std::string, std::less<>> contextsToDeactivate;
    bool modalContext = false;
    Ref<Definition> baseMappingDefinition;
};

namespace PexlarUtils {

// The manager on this object, or on the nearest object above it; null if there is none.
PexlarHotKeyManager *GetHotKeyManager(const Transform *transform);

}

}

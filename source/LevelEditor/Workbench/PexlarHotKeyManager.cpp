/*
 * Maps pressed keys to the actions that tools have registered for named contexts. Initialize
 * copies the base key map into contextDB and merges the user's own keys into it; after that, a
 * context needs a registered action and an activation before its keys do anything. Activations and
 * deactivations wait in two sets until OnUpdate applies them, and HandleKeys then collects the
 * fitting mappings of the active contexts and runs their actions. A change of the key map rebuilds
 * contextDB, but keeps the actions and requests the active contexts again.
 */
#include "LevelEditor/Workbench/PexlarHotKeyManager.h"

#include "Engine/UI/Desktop/DesktopDialog.h"
#include "Engine/UI/Desktop/DesktopPopup.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/Window/Input.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Configuration/UserSettingsDefinition.h"
#include "LevelEditor/Files/PexlarAssetDatabase.h"
#include "LevelEditor/Files/ProjectPaths.h"
#include "LevelEditor/Workbench/UserSandbox.h"

#include <algorithm>

namespace LevelEditor {

using Hostside::Input;
using Definition = PexlarHotKeyMappingDefinition;

// --- Key map ---

void PexlarHotKeyManager::Initialize(Definition *definition, bool modal) {
    baseMappingDefinition = definition;
    modalContext = modal;
    // This comes before the key map is built, as the user's own map is looked up in the sandbox.
    PexlarUtils::TrySetupUserSandbox();
    OnKeyMappingChanged();
}

void PexlarHotKeyManager::OnStart() {
    if (PexlarConfig *const config = PexlarConfig::Instance())
        config->OnKeyMapSettingsChanged.Add(Delegate(this, &PexlarHotKeyManager::OnKeyMappingChanged));
}

void PexlarHotKeyManager::OnDestroyed() {
    if (PexlarConfig *const config = PexlarConfig::Instance())
        config->OnKeyMapSettingsChanged.Remove(Delegate(this, &PexlarHotKeyManager::OnKeyMappingChanged));
}

// Adds the user's own mappings. If there is a mapping with the same text already, it only gets another key.
static void MergeMappings(std::vector<Definition::MappingData> &mappings,
                          const std::vector<Definition::MappingData> &custom) {
    // The search also covers mappings added earlier in this loop, so of two custom entries with
    // the same new text, the last one sets the key.
    for (const Definition::MappingData &mapping : custom) {
        const auto known = std::ranges::find(mappings, mapping.param, &Definition::MappingData::param);
        if (known == mappings.end())
            mappings.push_back(mapping);
        else
            known->keyInfo = mapping.keyInfo;
    }
}

void PexlarHotKeyManager::OnKeyMappingChanged() {
    // The old map is kept for its actions: widgets register once, when they start, and wouldn't do
    // so again.
    const auto before = std::exchange(contextDB, {});
    // Active contexts go back to the waiting ones, so that the next OnUpdate tests their names
    // against the new map and drops those that are gone. HandleKeys relies on this, as
    // contextDB.at throws for an unknown name.
    contextsToActivate.merge(activeContexts);
    activeContexts.clear();
    if (!baseMappingDefinition)
        return;
    for (const ContextData &context : baseMappingDefinition->mappingContexts) {
        // This copies the context, so the merge below leaves the base definition as it is.
        ContextData &own = contextDB[context.contextName] = context;
        if (const auto known = before.find(context.contextName); known != before.end())
            own.actionInfo = known->second.actionInfo;
    }
    // The user can change or add keys only within contexts of the base map; others are skipped.
    if (const Ref<Definition> custom = GetCustomKeyMappingDef()) {
        for (const ContextData &context : custom->mappingContexts) {
            if (const auto own = contextDB.find(context.contextName); own != contextDB.end())
                MergeMappings(own->second.keyActionMappings, context.keyActionMappings);
        }
    }
}

Ref<Definition> PexlarHotKeyManager::GetCustomKeyMappingDef() {
    const std::string &file = UserSettingsDefinition::Instance().customKeyMap;
    PexlarConfig *const config = PexlarConfig::Instance();
    if (file.empty() || !config)
        return {};
    const std::optional<std::string> path = PexlarUtils::CombineUserSandboxPath(file);
    if (!path) {
        config->ShowNotifyAutohide("Please create user sandbox in User Settings Dialog");
        return {};
    }
    const Ref<Definition> custom = PexlarAssetDatabase::LoadAssetAtPath<Definition>(*path);
    if (!custom)
        config->ShowNotifyAutohide("Can't find key mapping; path is relative to user sandbox");
    return custom;
}

// --- Contexts ---

void PexlarHotKeyManager::RegisterContextAction(std::string_view contextName, Definition::ActionData actionData) {
    // An unknown context is ignored, so Initialize must have run before. A context has one action,
    // and a later registration replaces it.
    if (const auto context = contextDB.find(contextName); context != contextDB.end())
        context->second.actionInfo = std::move(actionData);
}

void PexlarHotKeyManager::UnRegisterContextAction(std::string_view contextName, bool clearAction) {
    const auto context = contextDB.find(contextName);
    if (clearAction && context != contextDB.end())
        context->second.actionInfo.reset();
}

void PexlarHotKeyManager::ActivateContext(std::string_view contextName) {
    if (!contextName.empty())
        contextsToActivate.emplace(contextName);
}

void PexlarHotKeyManager::DeactivateContext(std::string_view contextName) {
    if (!contextName.empty())
        contextsToDeactivate.emplace(contextName);
}

void PexlarHotKeyManager::ClearAllContexts() {
    activeContexts.clear();
    // Waiting activations go too, or the next OnUpdate would bring contexts back. The registered
    // actions stay.
    contextsToActivate.clear();
    contextsToDeactivate.clear();
}

// --- Keys ---

static bool IsAnyHeld(std::span<const KeyCode> keys) { return std::ranges::any_of(keys, Input::IsHeld); }

static bool FitsModifier(Definition::KeyModifier modifier) {
    // For None, any held modifier in the map rules the mapping out. Otherwise, further modifiers
    // don't matter: with two held, mappings for either of them fit.
    const bool wantsNone = modifier == Definition::KeyModifier::None;
    for (const auto &[known, keys] : PexlarHotKeyManager::MODIFIER_MAP) {
        if ((wantsNone || known == modifier) && IsAnyHeld(keys))
            return !wantsNone;
    }
    return wantsNone;
}

// The parameter for the mapping's action, or nullopt if none of the mapping's keys went down.
static std::optional<std::string> DoKeyRangeCheck(const Definition::MappingData &mapping) {
    const Definition::KeyData &keys = mapping.keyInfo;
    const auto wentDown = [&](KeyCode key) { return keys.needsFocus ? Input::Take(key) : Input::WentDown(key); };
    if (keys.keyCodeEnd == KeyCode::None)
        return wentDown(keys.keyCodeStart) ? std::optional(mapping.param) : std::nullopt;
    // A range gives the distance from its first key, not the mapping's text: the third key gives
    // "2". Of several keys pressed at once, the lowest code wins.
    for (int key = int(keys.keyCodeStart); key <= int(keys.keyCodeEnd); ++key) {
        if (wentDown(KeyCode(key)))
            return std::to_string(key - int(keys.keyCodeStart));
    }
    return std::nullopt;
}

bool PexlarHotKeyManager::MayListen() const {
    // As a number, modalContext is the count of modal dialogs that must be open: 0 for a tab, 1
    // for a dialog. With a second dialog over the first, the count is 2, and neither manager
    // listens.
    const EventSystem *const events = EventSystem::Current();
    const SceneObject *const selected = events ? events->SelectedObject() : nullptr;
    // Keys only work in the tab at the front, or in the dialog over it, and not while an open list or a text field
    // takes them.
    return CanvasGroup::AllowInteraction(*this) && Norvex::DesktopDialog::ModalCount() == int(modalContext) &&
           !Norvex::DesktopPopup::IsAnyOpen() && !(selected && selected->GetComponent<TextField>());
}

void PexlarHotKeyManager::OnUpdate() {
    // Deactivations are applied first, so a context that is in both sets ends up active, whatever
    // the order of the calls.
    for (const std::string &name : std::exchange(contextsToDeactivate, {}))
        activeContexts.erase(name);
    for (const std::string &name : std::exchange(contextsToActivate, {})) {
        if (contextDB.contains(name))
            activeContexts.insert(name);
    }
    HandleKeys(false);
}

void PexlarHotKeyManager::HandleFocusedKeys() { HandleKeys(true); }

void PexlarHotKeyManager::HandleKeys(bool areFocused) {
    if (activeContexts.empty() || !Input::AnyWentDown() || !MayListen())
        return;
    // Actions are called at the end, as they may change the contexts.
    std::vector<std::pair<Definition::ActionData, std::string>> calls;
    for (const std::string &name : activeContexts) {
        const ContextData &context = contextDB.at(name);
        for (const Definition::MappingData &mapping : context.keyActionMappings) {
            if (!context.actionInfo || mapping.keyInfo.needsFocus != areFocused ||
                !FitsModifier(mapping.keyInfo.keyModifier))
                continue;
            // Checked last, so that Input::Take isn't called for a mapping that can't act.
            if (std::optional<std::string> param = DoKeyRangeCheck(mapping))
                calls.emplace_back(*context.actionInfo, *std::move(param));
        }
    }
    // The list holds copies, so an action may even rebuild contextDB without harm to the calls
    // after it.
    for (const auto &[action, param] : calls)
        action.ExecuteAction(param);
}

PexlarHotKeyManager *PexlarUtils::GetHotKeyManager(const Transform *transform) {
    // Null for a null transform or if no manager is found, so callers have to test the result.
    return transform ? transform->GetComponentInParent<PexlarHotKeyManager>(true) : nullptr;
}

void PexlarHotKeyManager::Describe(TypeDescription<PexlarHotKeyManager> type) { type.Base<Component>(); }
DESCRIBED_TYPE(PexlarHotKeyManager, "LevelEditor.PexlarHotKeyManager")

}

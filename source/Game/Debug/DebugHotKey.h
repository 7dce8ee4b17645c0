#pragma once

#include "Engine/UI/Text/TextWidgets.h"
#include "Hostside/Scene/EventList.h"
#include "Hostside/Window/KeyCode.h"

namespace Hostside {
class Label;
}

namespace Tarrowby {

// A key with which testers do something at once. It works while the debug tools are enabled and no menu is open, unless
// somebody types into a field.
class DebugHotKey final : public Norvex::CoreBehaviour {
public:
    // KeyCode::None if no key is set.
    KeyCode HotKeyCode() const { return hotKeyCode; }
    const std::string &ActionKey() const { return actionKey; }

    void OnHotKeyPressed() { onHotKeyPressed.Invoke(); }
    // The new key is kept on this device.
    void UpdateHotKey(KeyCode newCode);

    // Such as "F3" or "(No Key Set)".
    static std::string TextOf(KeyCode key);

    static void Describe(TypeDescription<DebugHotKey> type);

protected:
    void OnCreated() override;
    void OnDestroyed() override;

private:
    void OnUpdate() override;
    void OnMenuOpen() { isEnabled = false; }
    void OnMenuClose() { isEnabled = true; }

    EventList onHotKeyPressed;
    // The name under which the chosen key is remembered.
    std::string actionKey;
    KeyCode defaultHotKey = KeyCode::None;

    KeyCode hotKeyCode = KeyCode::None;
    bool isEnabled = true;
};

// Lists the hot keys, and lets testers change them.
class HotKeysDebugWidget final : public Norvex::PopupWidget {
public:
    static void Describe(TypeDescription<HotKeysDebugWidget> type);

protected:
    void OnCreated() override;
    void OnDisabled() override { EndWaiting(); }

private:
    struct SelectedHotKey {
        Ref<DebugHotKey> hotKey;
        Ref<Label> buttonText;
    };

    void CreateElement(DebugHotKey &hotKey, std::string_view actionText, std::string_view keyText);
    void GetUserHotKey(const SelectedHotKey &chosen);
    void ChangeHotKey(KeyCode code);
    void EndWaiting();
    void OnInput();

    Ref<Transform> hotKeyContainer;
    Ref<SceneObject> hotKeyTemplate;

    bool waitingForNewKey = false;
    SelectedHotKey currentlySelectedHotKey;
};

}

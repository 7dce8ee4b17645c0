#pragma once

#include "Hostside/Scene/Component.h"
#include "LevelEditor/Workbench/PexlarHotKeyManager.h"

namespace Norvex {
class ComboBox;
class ListViewIcons;
}

namespace LevelEditor {

// Lets the user select a widget's items by keys. The workbench's key map lists these keys under hotKeyContext, each
// with the name of its item. The tool has to activate this context.
class AbstractHotKey : public Component {
public:
    // Called by the key manager with the text of the pressed key.
    virtual void HandleHotKey(const std::string &actionData) {}

    static void Describe(TypeDescription<AbstractHotKey> type);

protected:
    void OnStart() override;
    void OnDestroyed() override;

private:
    std::string hotKeyContext;
    Ref<PexlarHotKeyManager> hotKeyManager;
};

// Lets the user select the items of a combo box by keys.
class ComboHotkeys : public AbstractHotKey {
public:
    void HandleHotKey(const std::string &actionData) override;

    static void Describe(TypeDescription<ComboHotkeys> type);

protected:
    void OnStart() override;

private:
    // If null, the combo box on the same object.
    Ref<Norvex::ComboBox> comboBox;
};

// Selects the items of a combo box with icons by keys.
class ComboIconHotkeys final : public ComboHotkeys {
public:
    static void Describe(TypeDescription<ComboIconHotkeys> type);
};

class ListViewHotkeys final : public AbstractHotKey {
public:
    void HandleHotKey(const std::string &actionData) override;

    static void Describe(TypeDescription<ListViewHotkeys> type);

protected:
    void OnStart() override;

private:
    // If null, the list on the same object.
    Ref<Norvex::ListViewIcons> listViewIcons;
};

}

#pragma once

#include "Hostside/Scene/Component.h"
#include "LevelEditor/Workbench/PexlarHotKeyManager.h"

namespace Norvex {
class ComboBox;
class ListViewIcons;
}

namespace LevelEditor {

// Lies on the same object as a widget, and selects the widget's items by keys. The keys are those of a context, with
// the items' names as texts. The tool switches the context on.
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

// Selects the items of a combo box with texts by keys.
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

/*
 * Declares the list in which the modifiers of a block get their definitions, with one combo box
 * for each row. Items are shared pointers, so a row changes the very modifier that the caller put
 * into the list. A change is raised by the row first and then by the list, which subscribes to its
 * rows in AddCallback and unsubscribes in RemoveCallback.
 */
#pragma once

#include "Engine/UI/Desktop/IconListItem.h"
#include "Engine/UI/Desktop/ListViewCustom.h"
#include "MatchGame/Board/BlockData.h"

namespace Norvex {
class ComboBox;
}

namespace LevelEditor {

using ModifierItem = std::shared_ptr<MatchGame::ModifierData>;

// A row that chooses the type of a modifier. The modifier's other data stays.
class ListViewBlockModifierDataComponent final : public Norvex::ListViewItem<ModifierItem> {
public:
    // Passes the modifier after its change; choosing the definition it already has raises nothing.
    Signal<ListViewBlockModifierDataComponent, const ModifierItem &> OnDataChanged;
    // The modifiers that spawners may create; all rows share this list.
    static const std::shared_ptr<Norvex::IconList> &MODIFIER_DATA_SRC();
    static void ResetStatics();

    void SetData(const ModifierItem &modifier) override;
    // Does nothing once the combo box has choices, so it can be called for each new item.
    void SetModifierDefDataSource();
    // Replaces the hit points as well if the new definition has no stage that matches them.
    void ChangeModifierDef(int32_t listIdx, const std::shared_ptr<Norvex::IconListItem> &item);

    static void Describe(TypeDescription<ListViewBlockModifierDataComponent> type);

protected:
    void OnCreated() override;

private:
    Ref<Norvex::ComboBox> modifierDefinitionCombo;
};

// The modifiers of one block.
class ListViewBlockModifierData final
    : public Norvex::ListViewCustom<ListViewBlockModifierDataComponent, ModifierItem> {
public:
    using BlockModifierDataChangedEvent = Signal<ListViewBlockModifierData, const ModifierItem &>;
    BlockModifierDataChangedEvent OnDataChanged;

    static void Describe(TypeDescription<ListViewBlockModifierData> type);

protected:
    void AddCallback(ListViewBlockModifierDataComponent &row) override;
    void RemoveCallback(ListViewBlockModifierDataComponent &row) override;

private:
    void OnModifierDataChanged(const ModifierItem &modifier) { OnDataChanged.Raise(modifier); }
};

}

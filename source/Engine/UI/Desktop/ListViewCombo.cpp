/*
 * Fills the rows of two kinds of list: one with an icon and a replaceable text, and one with a
 * text input. SetData hands the string field of the item to an editor, together with an action
 * that raises the OnDataChanged of the row. The list adds a handler to that signal for each row
 * and raises its own signal in turn. Combo rows also listen to their item and fill themselves
 * again whenever it reports a change.
 */
#include "Engine/UI/Desktop/ListViewCombo.h"

#include "Foundation/Describe.h"
#include "Hostside/Canvas/Image.h"

namespace Norvex {

DESCRIBED_ENUM(NullSpriteBehavior, "Norvex.NullSpriteBehavior", {"DisableIcon", NullSpriteBehavior::DisableIcon},
               {"UseColor", NullSpriteBehavior::UseColor}, {"ClearColor", NullSpriteBehavior::ClearColor})

void ListViewComboItemComponent::Describe(TypeDescription<ListViewComboItemComponent> type) {
    using Self = ListViewComboItemComponent;
    type.Base<DesktopRow>()
        .Fields<&Self::dataContainer, &Self::separator, &Self::icon, &Self::genericDataCombo, &Self::setNativeSize>();
}
DESCRIBED_TYPE(ListViewComboItemComponent, "Norvex.ListViewComboItemComponent")

void ListViewComboItemComponent::Follow(const ListViewComboItem &newItem) {
    const Delegate handler(this, &ListViewComboItemComponent::OnPropertyChanged);
    // OnPropertyChanged leads back here with the same item. Without the removal, handlers would
    // pile up on it, and one change would fill the row several times.
    if (followed)
        followed->PropertyChanged.Remove(handler);
    followed = newItem;
    if (followed)
        followed->PropertyChanged.Add(handler);
}

void ListViewComboItemComponent::SetData(const ListViewComboItem &newItem) {
    Follow(newItem);
    const ListViewComboItemDescription::StringField field = newItem ? newItem->ComboDataField() : nullptr;
    Host()->SetName(field ? field->Value : "DefaultItem (Clone)");
    // A row without both objects can't switch between them, so it shows a separator like a usual
    // item.
    const bool isLine = newItem && newItem->IsSeparator() && dataContainer && separator;
    if (dataContainer)
        dataContainer->SetActive(!isLine);
    if (separator)
        separator->SetActive(isLine);
    // The icon and the editor keep what they had, and so does clearIconOnCache.
    if (isLine)
        return;
    if (icon)
        icon->SetSprite(newItem ? newItem->Icon() : nullptr);
    clearIconOnCache = newItem && newItem->Icon();
    const Action changed(this, [this] { OnDataChanged.Raise(); });
    // Without a field, the editor gets a new one that belongs to no item, and an empty action, so
    // that changes to it aren't reported to the list.
    genericDataCombo->Initialize(field ? field : std::make_shared<GenericDataField<std::string>>(""),
                                 field ? changed : Action());
    if (newItem && icon)
        ShowIcon(*newItem);
}

void ListViewComboItemComponent::ShowIcon(const ListViewComboItemDescription &shown) {
    // Relies on SetData having set the sprite already, since the native size comes from it.
    if (setNativeSize)
        icon->SetNativeSize();
    const bool isHidden = !shown.Icon() && shown.NullSpriteBehavior() == NullSpriteBehavior::DisableIcon;
    // Called in both cases, since the previous item of a reused row may have left the icon hidden.
    icon->Host()->SetActive(!isHidden);
    // White leaves the colours of the sprite as they are, so IconColor matters only without a
    // sprite and with UseColor. ClearColor keeps the object active but invisible, unlike
    // DisableIcon.
    if (shown.Icon())
        icon->SetColor(Color::White);
    else if (shown.NullSpriteBehavior() == NullSpriteBehavior::UseColor)
        icon->SetColor(shown.IconColor());
    else
        icon->SetColor(Color::Clear);
    icon->GetRectTransform()->SetLocalEulerAngles({0, 0, shown.RotZ()});
}

void ListViewComboItemComponent::MovedToCache() {
    // Otherwise a later change to the item would fill a row that no longer shows it.
    Follow(nullptr);
    if (clearIconOnCache && icon)
        icon->SetSprite(nullptr);
}

std::vector<RectTransform *> ListViewComboItemComponent::ObjectsToResize() const {
    return {icon->GetRectTransform()->ParentRect(), static_cast<RectTransform *>(genericDataCombo->GetTransform())};
}

void ListViewCombo::Describe(TypeDescription<ListViewCombo> type) { type.Base<DesktopList>(); }
DESCRIBED_TYPE(ListViewCombo, "Norvex.ListViewCombo")

void ListViewCombo::AddCallback(ListViewComboItemComponent &row) {
    row.OnDataChanged.Add(Delegate(this, &ListViewCombo::OnComboChanged));
}

void ListViewCombo::RemoveCallback(ListViewComboItemComponent &row) {
    // Names the same object and method as the delegate in AddCallback, by which the handler is
    // found.
    row.OnDataChanged.Remove(Delegate(this, &ListViewCombo::OnComboChanged));
}

void ListViewComboDragSupport::Describe(TypeDescription<ListViewComboDragSupport> type) { type.Base<RowDragSupport>(); }
DESCRIBED_TYPE(ListViewComboDragSupport, "Norvex.ListViewComboDragSupport")

void ListViewComboDropSupport::Describe(TypeDescription<ListViewComboDropSupport> type) { type.Base<RowDropSupport>(); }
DESCRIBED_TYPE(ListViewComboDropSupport, "Norvex.ListViewComboDropSupport")

// --- Lists of text inputs ---

void ListViewTextInputComponent::Describe(TypeDescription<ListViewTextInputComponent> type) {
    type.Base<DesktopRow>().Fields<&ListViewTextInputComponent::genericDataInputField>();
}
DESCRIBED_TYPE(ListViewTextInputComponent, "Norvex.ListViewTextInputComponent")

void ListViewTextInputComponent::SetData(const ListViewTextInputItem &newItem) {
    // The editor is handed the field of the item itself, not a copy of its text. The action only
    // passes on that something has changed.
    if (newItem && newItem->TextIputDataField())
        genericDataInputField->Initialize(newItem->TextIputDataField(),
                                          Action(this, [this] { OnDataChanged.Raise(); }));
}

void ListViewTextInput::Describe(TypeDescription<ListViewTextInput> type) { type.Base<DesktopList>(); }
DESCRIBED_TYPE(ListViewTextInput, "Norvex.ListViewTextInput")

void ListViewTextInput::AddCallback(ListViewTextInputComponent &row) {
    row.OnDataChanged.Add(Delegate(this, &ListViewTextInput::OnInputFieldChanged));
}

void ListViewTextInput::RemoveCallback(ListViewTextInputComponent &row) {
    row.OnDataChanged.Remove(Delegate(this, &ListViewTextInput::OnInputFieldChanged));
}

}

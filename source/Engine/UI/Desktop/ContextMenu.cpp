/*
 * Builds a menu from items by copying a template row for each, inside a desktop popup. Rows pass
 * pointer events to their menu, which keeps one current row and at most one further menu for it.
 * Further menus are panels of the same popup, linked through further and opener, and these links
 * also decide which menu handles the keys. Choosing a row either opens its further menu or closes
 * the popup and runs the action.
 */
#include "Engine/UI/Desktop/ContextMenu.h"

#include "Engine/UI/Desktop/DesktopStyle.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Text/Label.h"
#include "Hostside/Window/Input.h"

namespace Norvex {

// --- Rows ---

void ContextMenuRow::Describe(TypeDescription<ContextMenuRow> type) {
    type.Base<RectComponent>()
        .Fields<&ContextMenuRow::background, &ContextMenuRow::icon, &ContextMenuRow::text, &ContextMenuRow::shortcut,
                &ContextMenuRow::arrow, &ContextMenuRow::check, &ContextMenuRow::separator>();
}
DESCRIBED_TYPE(ContextMenuRow, "Norvex.ContextMenuRow")

void ContextMenuRow::Show(ContextMenu &owner, const MenuItem &newItem) {
    menu = &owner;
    item = newItem;
    Host()->SetName(item.IsSeparator() ? "Separator" : item.text);
    const DesktopStyle::Colors &colors = DesktopStyle::Current().colors;
    icon->SetSprite(item.icon.Get());
    icon->SetEnabled(bool(item.icon));
    icon->SetColor(Color::White.WithAlpha(item.isEnabled ? 1 : 0.4f));
    text->SetText(item.text);
    text->SetColor(item.isEnabled ? colors.text : colors.dimText.WithAlpha(0.6f));
    shortcut->SetText(item.shortcut);
    arrow->SetEnabled(!item.items.empty());
    check->SetEnabled(item.isChecked);
    separator->SetEnabled(item.IsSeparator());
    // Only separators get a fixed height of 9. Other rows keep that of the template.
    if (LayoutElement *element = item.IsSeparator() ? GetComponent<LayoutElement>() : nullptr)
        element->SetLength(RectTransform::Axis::Vertical, {9, 9, -1});
    SetCurrent(false);
}

void ContextMenuRow::SetCurrent(bool is) {
    background->SetColor(is ? DesktopStyle::Current().colors.selection : Color::Clear);
}

// Goes through the menu, which also takes the highlight from the previous row.
void ContextMenuRow::OnPointerEnter(PointerEvent &) { menu->SetCurrent(this); }

void ContextMenuRow::OnPointerClick(PointerEvent &) { menu->Choose(*this); }

// --- The menu ---

void ContextMenu::Describe(TypeDescription<ContextMenu> type) {
    type.Base<RectComponent>().Fields<&ContextMenu::rowTemplate>();
}
DESCRIBED_TYPE(ContextMenu, "Norvex.ContextMenu")

ContextMenu *ContextMenu::New(const std::vector<MenuItem> &items, const ComponentAccess &owner) {
    const Ref<SceneObject> model = ContentLoader::Current().Load<SceneObject>("ui/desktop/menus/Menu");
    auto *menu = DesktopPopup::Open(*model, owner)->Panel().GetComponent<ContextMenu>();
    // The rows must be there before the callers place the menu, since its size can depend on them.
    menu->Fill(items);
    return menu;
}

ContextMenu *ContextMenu::Open(const std::vector<MenuItem> &items, const ComponentAccess &owner,
                               const Vector2 &screen) {
    ContextMenu *menu = New(items, owner);
    menu->GetComponentInParent<DesktopPopup>()->PlaceAt(*menu->GetRectTransform(), screen);
    return menu;
}

ContextMenu *ContextMenu::OpenBelow(const std::vector<MenuItem> &items, const RectTransform &button) {
    ContextMenu *menu = New(items, button);
    menu->GetComponentInParent<DesktopPopup>()->PlaceBelow(*menu->GetRectTransform(), button);
    return menu;
}

void ContextMenu::Fill(const std::vector<MenuItem> &items) {
    // The template only serves for copying. Its copies start switched off too, so each is switched
    // on below.
    rowTemplate->Host()->SetActive(false);
    for (const MenuItem &item : items) {
        ContextMenuRow *row = Instantiate(rowTemplate, rowTemplate->GetTransform()->Parent());
        row->Host()->SetActive(true);
        row->Show(*this, item);
        rows.emplace_back(row);
    }
}

void ContextMenu::Close() const {
    if (DesktopPopup *popup = GetComponentInParent<DesktopPopup>())
        popup->Close();
}

void ContextMenu::Choose(ContextMenuRow &row) {
    if (!row.MayBeChosen())
        return;
    // A row with items of its own only leads further, and its action is not run.
    if (!row.Item().items.empty())
        return OpenFurther(row);
    // The menu closes first, since the action may open another one.
    const Action action = row.Item().action;
    // The action was copied above, as the row may go away with the menu.
    Close();
    action();
}

void ContextMenu::SetCurrent(ContextMenuRow *row) {
    // Moving onto the same row again must not close its further menu.
    if (current == row)
        return;
    if (current)
        current->SetCurrent(false);
    // The further menu belongs to the old row, so it goes even if the new row can't be chosen or
    // is null.
    CloseFurther();
    current = row && row->MayBeChosen() ? row : nullptr;
    if (!current)
        return;
    current->SetCurrent(true);
    if (!current->Item().items.empty())
        OpenFurther(*current);
}

void ContextMenu::OpenFurther(ContextMenuRow &row) {
    // Pointing at the row has usually opened the menu already, so a click on it then changes
    // nothing.
    if (further)
        return;
    const Ref<SceneObject> model = ContentLoader::Current().Load<SceneObject>("ui/desktop/menus/Menu");
    DesktopPopup *popup = GetComponentInParent<DesktopPopup>();
    // Sharing the popup lets Close, called at any depth, close the whole chain of menus.
    RectTransform &panel = popup->AddPanel(*model);
    further = panel.GetComponent<ContextMenu>();
    // Without this link, the new menu would handle the keys before one of its rows is selected.
    further->opener = this;
    further->Fill(row.Item().items);
    popup->PlaceBeside(panel, *row.GetRectTransform());
}

void ContextMenu::CloseFurther() {
    if (!further)
        return;
    // The deepest menu goes first, since each one holds the only link to the next.
    further->CloseFurther();
    Destroy(further->Host());
    further = nullptr;
}

// --- The keyboard ---

void ContextMenu::MoveBy(int step) {
    const int count = int(rows.size());
    const auto known = std::ranges::find(rows, current);
    // Without a current row, the start lies outside: in a menu of 4, down begins at -1 and reaches
    // 0, and up begins at 4 and reaches 3.
    int index = current ? int(known - rows.begin()) : step > 0 ? -1 : count;
    // Each row is tried at most once, so a menu without a row to choose ends the search.
    for (int tries = 0; tries < count; ++tries) {
        // Adding the count keeps the sum from going negative: up from row 0 of 4 gives (0 - 1 + 4)
        // % 4 = 3.
        index = (index + step + count) % count;
        if (rows[size_t(index)]->MayBeChosen())
            return SetCurrent(rows[size_t(index)].Get());
    }
}

void ContextMenu::OnUpdate() {
    // Only the innermost menu that has a selected row handles the keys.
    if ((further && further->current) || (opener && !current))
        return;
    if (keys.IsTyped(KeyCode::DownArrow))
        MoveBy(1);
    if (keys.IsTyped(KeyCode::UpArrow))
        MoveBy(-1);
    // The further menu has no current row at this point, so this selects its first usable one, and
    // the keys are its own from then on.
    if (further && Input::Take(KeyCode::RightArrow))
        return further->MoveBy(1);
    // Clearing the current row hands the keys back to the opener, whose own row is still selected.
    if (opener && Input::Take(KeyCode::LeftArrow))
        return SetCurrent(nullptr);
    if (Input::Take(KeyCode::Escape))
        return Close();
    // The keys are only taken if there is a row to use them on.
    if (current && (Input::Take(KeyCode::Return) || Input::Take(KeyCode::Space)))
        Choose(*current);
}

void ContextMenuArea::Describe(TypeDescription<ContextMenuArea> type) { type.Base<Component>(); }
DESCRIBED_TYPE(ContextMenuArea, "Norvex.ContextMenuArea")

}

/*
 * Fills the rows of two lists, one of icons with names and one of plain texts. SetData writes an
 * item into a row's parts and sets each of them for both cases, present or absent, so that a row
 * can take another item without traces of the last one. For icon rows it then calls PlaceParts,
 * which needs to know which parts are in use. Positions and active states are compared before they
 * are written, so that an unchanged layout isn't touched.
 */
#include "Engine/UI/Desktop/ListViewIcons.h"

#include "Engine/UI/Desktop/DesktopStyle.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Text/Label.h"

namespace Norvex {

void ListViewIconsItemComponent::Describe(TypeDescription<ListViewIconsItemComponent> type) {
    type.Base<DesktopRow>()
        .Fields<&ListViewIconsItemComponent::icon, &ListViewIconsItemComponent::text, &ListViewIconsItemComponent::line,
                &ListViewIconsItemComponent::option>();
}
DESCRIBED_TYPE(ListViewIconsItemComponent, "Norvex.ListViewIconsItemComponent")

void ListViewIconsItemComponent::OnCreated() {
    // The handler asks for the item at the time of the click, so one handler serves whichever item
    // the row holds then. It calls optionAction unchecked: SetData must keep the button hidden for
    // items without an action.
    if (option)
        option->Clicked.Add(Action(this, [this] { Item()->optionAction(); }));
}

void ListViewIconsItemComponent::SetData(const ListViewIconsItem &newItem) {
    // A null item leaves the row as it was.
    if (!newItem)
        return;
    const DesktopStyle &style = DesktopStyle::Current();
    Host()->SetName(newItem->name);
    const bool hasIcon = icon && newItem->icon;
    // An icon without a sprite stays active and is made transparent instead.
    if (icon) {
        icon->SetSprite(newItem->icon.Get());
        icon->SetColor(hasIcon ? newItem->iconColor : Color::Clear);
        icon->GetRectTransform()->SetLocalEulerAngles({0, 0, newItem->rotZ});
    }
    const bool hasOption = option && newItem->optionAction;
    if (option && option->Host()->IsActiveSelf() != hasOption)
        option->Host()->SetActive(hasOption);
    if (!text)
        return;
    // A separator is a line only if it has no name of its own. One named "Tools" shows no line but
    // a bold heading, dimmed unless the item has its own text colour.
    const bool isLine = newItem->isSeparator && (newItem->name.empty() || newItem->name == "_separator_");
    if (line && line->IsActiveSelf() != isLine)
        line->SetActive(isLine);
    text->SetText(isLine ? "" : newItem->ShownName());
    text->SetColor(newItem->textColor.value_or(newItem->isSeparator ? style.colors.dimText : style.colors.text));
    text->SetBold(newItem->isSeparator);
    PlaceParts(hasIcon, hasOption);
}

// Needs the text, so SetData calls it only after its check for that.
void ListViewIconsItemComponent::PlaceParts(bool hasIcon, bool hasOption) {
    const DesktopStyle::Sizes &sizes = DesktopStyle::Current().sizes;
    // Without an icon, the name starts at the icon's place.
    const float left = ContentLeft() + (hasIcon ? sizes.icon + sizes.gap : 0);
    // Offsets from the right edge are negative: a gap of 4 and a button 20 wide give -24, or -4
    // without the button.
    const float right = -sizes.gap - (hasOption ? option->GetRectTransform()->Width() : 0);
    RectTransform &rect = *text->GetRectTransform();
    if (rect.OffsetMin().x != left)
        rect.SetOffsetMin({left, rect.OffsetMin().y});
    if (rect.OffsetMax().x != right)
        rect.SetOffsetMax({right, rect.OffsetMax().y});
    // Half the icon's size is added: with content from 10 and an icon of 16, this is 18.
    const Vector2 place(ContentLeft() + sizes.icon / 2, 0);
    if (icon && icon->GetRectTransform()->AnchoredPosition() != place)
        icon->GetRectTransform()->SetAnchoredPosition(place);
}

std::vector<RectTransform *> ListViewIconsItemComponent::ObjectsToResize() const {
    std::vector<RectTransform *> parts;
    if (icon)
        parts.push_back(icon->GetRectTransform());
    if (text)
        parts.push_back(text->GetRectTransform());
    return parts;
}

void ListViewIcons::Describe(TypeDescription<ListViewIcons> type) { type.Base<DesktopList>(); }
DESCRIBED_TYPE(ListViewIcons, "Norvex.ListViewIcons")

int ListViewIcons::FindItem(std::string_view name) const {
    // Compares the stored name exactly, including case, and not ShownName(), which the search
    // uses.
    const auto found = std::ranges::find_if(*DataSource(), [name](const auto &item) { return item->name == name; });
    return found == DataSource()->end() ? -1 : int(found - DataSource()->begin());
}

// --- Texts ---

void ListViewStringItemComponent::Describe(TypeDescription<ListViewStringItemComponent> type) {
    type.Base<DesktopRow>().Fields<&ListViewStringItemComponent::text>();
}
DESCRIBED_TYPE(ListViewStringItemComponent, "Norvex.ListViewStringItemComponent")

void ListViewStringItemComponent::SetData(const std::string &newItem) {
    Host()->SetName(newItem);
    text->SetText(newItem);
    RectTransform &rect = *text->GetRectTransform();
    // The indent comes from the row, so it is checked again for each item.
    if (rect.OffsetMin().x != ContentLeft())
        rect.SetOffsetMin({ContentLeft(), rect.OffsetMin().y});
}

void ListViewString::Describe(TypeDescription<ListViewString> type) { type.Base<DesktopList>(); }
DESCRIBED_TYPE(ListViewString, "Norvex.ListViewString")

}

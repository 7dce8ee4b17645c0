#pragma once

#include "Engine/UI/Desktop/IconListItem.h"
#include "Engine/UI/Desktop/ListViewCustom.h"

#include <string>

namespace Hostside {
class Button;
class Image;
class Label;
}

namespace Norvex {

using ListViewIconsItem = std::shared_ptr<IconListItem>;

class ListViewIconsItemComponent : public ListViewItem<ListViewIconsItem> {
public:
    void SetData(const ListViewIconsItem &newItem) override;
    bool IsInteractable() const override { return !Item() || !Item()->isSeparator; }
    std::vector<RectTransform *> ObjectsToResize() const override;

    Image *Icon() const { return icon.Get(); }
    Label *Text() const { return text.Get(); }

    static void Describe(TypeDescription<ListViewIconsItemComponent> type);

protected:
    void OnCreated() override;

private:
    void PlaceParts(bool hasIcon, bool hasOption);

    Ref<Image> icon;
    Ref<Label> text;
    // Visible for a separator without text.
    Ref<SceneObject> line;
    Ref<Button> option;
};

// A list of names with icons. After an item has changed, OnChanged of its ObservableList must be called.
class ListViewIcons : public ListViewCustom<ListViewIconsItemComponent, ListViewIconsItem> {
public:
    // Returns the index of the first item with this name, or -1.
    int FindItem(std::string_view name) const;

    static void Describe(TypeDescription<ListViewIcons> type);

protected:
    bool IsSelectable(const ListViewIconsItem &item) const override { return !item->isSeparator; }
};

class ListViewStringItemComponent : public ListViewItem<std::string> {
public:
    void SetData(const std::string &newItem) override;
    Label *Text() const { return text.Get(); }

    static void Describe(TypeDescription<ListViewStringItemComponent> type);

private:
    Ref<Label> text;
};

class ListViewString : public ListViewCustom<ListViewStringItemComponent, std::string> {
public:
    static void Describe(TypeDescription<ListViewString> type);
};

}

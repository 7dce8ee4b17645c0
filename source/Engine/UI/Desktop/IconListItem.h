#pragma once

#include "Engine/UI/Desktop/ObservableList.h"
#include "Foundation/Geometry.h"
#include "Hostside/Drawing/Sprite.h"

#include <any>
#include <memory>
#include <optional>
#include <string>

namespace Norvex {

// A choice with an icon, as combo boxes and icon lists show it.
struct IconListItem {
    IconListItem() = default;
    IconListItem(std::string name, Sprite *icon = nullptr, std::any data = {})
        : name(std::move(name)), icon(icon), data(std::move(data)) {}

    const std::string &ShownName() const { return localizedName.empty() ? name : localizedName; }

    std::string name;
    // The text that the user reads, if it differs from the name.
    std::string localizedName;
    // Empty for the text colour of the style.
    std::optional<Color> textColor;
    Ref<Sprite> icon;
    Color iconColor = Color::White;
    // The rotation of the icon, in degrees.
    float rotZ = 0;
    // Whether this is only a line between items, which can't be chosen.
    bool isSeparator = false;
    // The action of a button at the end of the item's row. If empty, there is no button.
    Action optionAction;
    std::any data;

    template <typename T>
    T DataAs() const {
        const T *const known = std::any_cast<T>(&data);
        return known ? *known : T();
    }
};

// Several widgets may share the same list.
using IconList = ObservableList<std::shared_ptr<IconListItem>>;

}

#pragma once

#include "Engine/UI/Desktop/ObservableList.h"
#include "Foundation/Geometry.h"
#include "Hostside/Drawing/Sprite.h"

#include <any>
#include <memory>
#include <optional>
#include <string>

namespace Norvex {

// A choice with a picture, as combo boxes and icon lists show it.
struct IconListItem {
    IconListItem() = default;
    IconListItem(std::string name, Sprite *icon = nullptr, std::any data = {})
        : name(std::move(name)), icon(icon), data(std::move(data)) {}

    const std::string &ShownName() const { return localizedName.empty() ? name : localizedName; }

    std::string name;
    // What the user reads, where that is another one.
    std::string localizedName;
    // None is that of the style.
    std::optional<Color> textColor;
    Ref<Sprite> icon;
    Color iconColor = Color::White;
    // Of the icon, in degrees.
    float rotZ = 0;
    // A line between others, which can't be chosen.
    bool isSeparator = false;
    // Of a button at the end of its row, for what else can be done with it. Without an action there is none.
    Action optionAction;
    // Whatever it stands for.
    std::any data;

    template <typename T>
    T DataAs() const {
        const T *const known = std::any_cast<T>(&data);
        return known ? *known : T();
    }
};

// Many widgets may show the same list.
using IconList = ObservableList<std::shared_ptr<IconListItem>>;

}

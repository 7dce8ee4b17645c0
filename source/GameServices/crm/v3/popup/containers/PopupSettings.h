#pragma once

#include "Foundation/Value.h"

#include <optional>
#include <string>

// What a popup says about itself as a whole.
namespace gs::crm::v3::popup::containers {

// {"color": "#000000", "alpha": 150}
struct PopupBackground {
    PopupBackground() = default;
    // None is no background.
    explicit PopupBackground(const Dictionary &data);

    bool IsAvailable() const { return color.has_value(); }

    std::optional<std::string> color;
    uint16_t alpha = 255;
};

// {"speed": 3, "direction": "up"}: where it travels, coming and going. The higher the speed, the sooner it is there.
struct PopupAnimation {
    enum class PopupDirection : int32_t { left, right, up, down };

    PopupAnimation() = default;
    // None does not move.
    explicit PopupAnimation(const Dictionary &data);

    bool IsStatic() const { return !(speed > 0); }
    // Another text than the names of the four is an APIError.
    PopupDirection Direction() const;

    float speed = 0;
    std::string direction;
};

}

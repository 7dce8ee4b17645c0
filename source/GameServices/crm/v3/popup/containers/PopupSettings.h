#pragma once

#include "Foundation/Value.h"

#include <optional>
#include <string>

// The settings of a popup itself, such as its background; those of its elements are in PopupAsset.h.
namespace gs::crm::v3::popup::containers {

// {"color": "#000000", "alpha": 150}
struct PopupBackground {
    PopupBackground() = default;
    // Null means no background.
    explicit PopupBackground(const Dictionary &data);

    bool IsAvailable() const { return color.has_value(); }

    std::optional<std::string> color;
    uint16_t alpha = 255;
};

// {"speed": 3, "direction": "up"}: how the popup slides in or out. A higher speed takes less time.
struct PopupAnimation {
    enum class PopupDirection : int32_t { left, right, up, down };

    PopupAnimation() = default;
    // Null means no movement.
    explicit PopupAnimation(const Dictionary &data);

    bool IsStatic() const { return !(speed > 0); }
    // Throws an APIError for any text but the names of the four directions.
    PopupDirection Direction() const;

    float speed = 0;
    std::string direction;
};

}

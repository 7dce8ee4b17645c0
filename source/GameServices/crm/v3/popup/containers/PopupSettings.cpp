/*
 * Reads a popup's background and its animations from dictionaries. The text of a direction is
 * stored as it comes, so a wrong one goes unnoticed until Direction looks it up, and an animation
 * that is never played can hold any text.
 */
#include "GameServices/crm/v3/popup/containers/PopupSettings.h"

#include "GameServices/data/Data.h"

namespace gs::crm::v3::popup::containers {

using data::Data;

PopupBackground::PopupBackground(const Dictionary &data) {
    if (!data)
        return;
    // Without a color the background is not available, whatever its alpha.
    if (data.Has("color"))
        color = Data::Get<std::string>(data, "color");
    alpha = Data::Opt<uint16_t>(data, "alpha", 255);
}

PopupAnimation::PopupAnimation(const Dictionary &data) {
    if (!data)
        return;
    speed = Data::Get<float>(data, "speed");
    direction = Data::Get<std::string>(data, "direction");
}

PopupAnimation::PopupDirection PopupAnimation::Direction() const {
    static constexpr std::pair<std::string_view, PopupDirection> names[] = {
        {"up", PopupDirection::up},
        {"left", PopupDirection::left},
        {"right", PopupDirection::right},
        {"down", PopupDirection::down},
    };
    for (const auto &[name, value] : names) {
        if (direction == name)
            return value;
    }
    throw APIError("{0} is not a valid direction", direction);
}

}

#pragma once

#include "Game/Welcome/WelcomeEventItem.h"

namespace Tarrowby {

// The tile of an event. A tap opens the event's default info, even while other tiles are opening something.
class WelcomeEventInfoItem : public WelcomeEventItem {
public:
    void OnPointerClick(PointerEvent &event) override;
};

}

#pragma once

#include "Game/Welcome/WelcomeEventItem.h"

namespace Tarrowby {

// The tile of an event whose default info a tap opens, whatever other tiles are opening.
class WelcomeEventInfoItem : public WelcomeEventItem {
public:
    void OnPointerClick(PointerEvent &event) override;
};

}

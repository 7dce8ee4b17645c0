#pragma once

namespace Tarrowby {

// The panel that slides in over the map, with pages such as the player's progress, his messages and the settings.
class ISocialPanel {
public:
    virtual ~ISocialPanel() = default;
    virtual void ClosePanel() = 0;
};

}

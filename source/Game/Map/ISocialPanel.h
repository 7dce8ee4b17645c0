#pragma once

namespace Tarrowby {

// The panel that slides in over the map.
class ISocialPanel {
public:
    virtual ~ISocialPanel() = default;
    virtual void ClosePanel() = 0;
};

}

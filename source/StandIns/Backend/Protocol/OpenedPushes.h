#pragma once

#include "StandIns/Backend/Frame.h"

namespace StandIns {

// Records which notifications have opened the app.
class OpenedPushes : public Service {
public:
    explicit OpenedPushes(Frame &frame);

    // Oldest first: {"pushid": "p1", "appid": "42", "event_cd": "OPEN_PUSH", "uid": "..."}.
    List Records();
};

}

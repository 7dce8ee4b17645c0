#pragma once

#include "Hostside/Scene/Component.h"

namespace Tarrowby {

// Switches off what comes by itself, such as campaigns, popups on the map and the offer to get lost progress back, for
// a game that is only watched. Belongs on the root's object.
class QuietGame final : public Component {
public:
    // Switches off campaigns, popups and the like. All services must already exist.
    static void KeepQuiet();

    static void Describe(TypeDescription<QuietGame> type);

protected:
    void OnCreated() override;
};

}

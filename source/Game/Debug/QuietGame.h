#pragma once

#include "Hostside/Scene/Component.h"

namespace Tarrowby {

// Keeps away what would come by itself, such as campaigns, popups on the map and the offer to get lost progress back,
// from a game that somebody watches who is no player. Belongs on the root's object.
class QuietGame final : public Component {
public:
    // Called once all services are there.
    static void KeepQuiet();

    static void Describe(TypeDescription<QuietGame> type);

protected:
    void OnCreated() override;
};

}

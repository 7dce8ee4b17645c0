#pragma once

#include "Hostside/Scene/Component.h"

namespace Tarrowby {

// Beside the root of a game that somebody watches who is no player: keeps away what would come by itself, such as
// campaigns, popups on the map and the offer to get lost progress back.
class QuietGame final : public Component {
public:
    // Once all services are there.
    static void KeepQuiet();

    static void Describe(TypeDescription<QuietGame> type);

protected:
    void OnCreated() override;
};

}
